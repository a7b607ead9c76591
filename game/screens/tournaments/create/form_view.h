// The form of a new tournament, a row for each setting. It shows what it is given and tells what is tapped; only the
// three texts are its own.
#pragma once

#include "game/models/modes/custom_battle_input.h"
#include "game/screens/tournaments/create/card_list_view.h"

namespace game {

class BattleBoardView;
class CustomBattleConceptBannerView;
class CustomBattleCreatePulldownView;
class CustomBattleInputView;
class TabView;

// Only the control maps tell which kind of control a row has. Update hands all the settings over
// in one go, and the taps go out through Actions.
class CustomBattleCreateView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void()> battleDuration, entryDuration, battleCount, deckCost, deckType, deckKind, banner, boards,
        requiredCards, banCards, friends, startDate, startHour, startMinute;
    std::function<void(int tab)> betType, timing, participation, seasonRule, rankingBonus;
    std::function<void()> nameChanged;
  };
  // Four of the five members are references, so what they refer to must live until Update returns.
  // Build it for the call and don't keep it.
  struct Contents {
    const CustomBattleInput& input;
    const CustomBattleReserveTimeService& times;
    std::optional<ConceptBannerInfo> banner;  // none: there is no concept to choose
    const BoardDetailListModel& boards;
    const FriendList& invited;
  };

  explicit CustomBattleCreateView(const Actions& actions);

  void Update(const Contents& contents);

  std::string Name() const;
  std::string Password() const;
  std::string HashTag() const;  // without its "#"
  void SetTexts(const std::string& name, const std::string& password, const std::string& hashTag);
  bool IsNameValid() const;
  void SetHashTagPlaceholder(std::string_view text);
  void CloseKeyboard();
  void Destroy() override;

 private:
  // Declared without its values, which the source file gives. Its underlying type is int and thus
  // known, so it can already be a map key and be cast to an index here.
  enum class Row;
  struct RowArt {
    const char *row, *control;
  };
  static const RowArt& ArtOf(Row row);
  // The value of a Row is its index in rows_, so the clips must have been added in the order of
  // the enum before this is called; the index is not checked.
  const std::shared_ptr<MovieClip>& Clip(Row row) const { return rows_[static_cast<std::size_t>(row)]; }
  template <class View, class... Arguments>
  std::shared_ptr<View> AddControl(Row row, Arguments&&... arguments);
  void AddTabs(Row row, std::function<void(int)> selected);
  void AddPulldown(Row row, std::function<void()> selected);
  void AddTimes(const Actions& actions);
  void AddBanner(std::function<void()> selected);
  void AddBoards(std::function<void()> selected);
  void AddCardList(Row row, std::function<void()> selected);

  void UpdateTab(Row row, bool isSecond);
  void UpdateBoards(const std::vector<BattleBoardModel>& chosen, const BoardDetailListModel& boards);
  void UpdateFriends(const FriendList& invited);
  void LockWhatTheRulesFix(const CustomBattleInput& input);
  void LayoutView();

  struct BoardCell {
    std::shared_ptr<MovieClip> clip;
    std::shared_ptr<TextField> number;
    std::shared_ptr<BattleBoardView> preview;
  };

  std::vector<std::shared_ptr<MovieClip>> rows_;
  // These maps hold just the rows that have such a control. Look up with find or at, since
  // operator[] would insert a null pointer for any other row.
  std::map<Row, std::shared_ptr<TabView>> tabs_;
  std::map<Row, std::shared_ptr<CustomBattleCreatePulldownView>> pulldowns_;
  std::map<Row, std::shared_ptr<CustomBattleCardListView>> lists_;
  std::map<Row, std::shared_ptr<UIButtonSwf>> buttons_;
  std::shared_ptr<CustomBattleInputView> name_, password_, hashTag_;
  std::vector<std::shared_ptr<CustomBattleCreatePulldownView>> times_;  // date, hour, minute
  std::shared_ptr<MovieClip> startTime_, comment_;
  std::shared_ptr<TextField> bannerName_;
  std::shared_ptr<CustomBattleConceptBannerView> banner_;
  std::vector<BoardCell> boards_;
  Subscription nameChanges_;
};

}  // namespace game
