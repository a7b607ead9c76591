// The page of one tournament: its cell, and below it the parts that suit its term. Whoever builds these holds
// TOURNAMENT_ARTWORK.
//
//   auto page = std::make_shared<CustomBattleTermView>(area, TermPage{"CustomBattleBattleTermView",
//       {TermPart::PLATE_WITH_TICKER, TermPart::SNS, TermPart::TOP3, TermPart::RULES}}, actions);
#pragma once

#include "game/models/modes/custom_battle_lists.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {

class CustomBattleCell;
class UIShiftDownButtonSwf;

float BottomOf(const DisplayObject& clip);  // how far down it reaches from its own origin

// How a cell stands in such a frame.
inline constexpr float FRAMED_CELL_X = 58, FRAMED_CELL_SCALE = 0.94f;
// The dark frame that each part has behind it.
inline constexpr float FRAME_MARGIN = 38;
void AddFrameBehind(DisplayObjectContainer& clip, float height, int color);

// Short news about a tournament, one after another, on a clip with "icon_mc".
class CustomBattleTickerView : public AppDisplayObjectContainer {
 public:
  explicit CustomBattleTickerView(std::shared_ptr<MovieClip> asset);
  void StartRotation(std::vector<TickerModel> tickers);  // in place of the last ones; none: nothing changes
  void Destroy() override;

 private:
  void ShowNext();

  std::shared_ptr<DisplayObjectContainer> line_;
  std::shared_ptr<MovieClip> icon_;
  std::shared_ptr<TextField> text_;
  std::vector<TickerModel> tickers_;
  std::size_t next_ = 0;
  TimmingSync timer_;
};

// What the taps on a page do. A button without an action is left out.
struct TermActions {
  std::function<void()> members{}, ranking{}, share{}, search{}, ikusaPage{}, gloryModeBans{}, invite{}, cancel{};
};

enum class TermPart { TICKER, PLATE_WITH_TICKER, RESULT_PLATE, SNS, ADMIN, TOP3, RULES, BUTTONS, MESSAGE };

struct TermPage {
  const char* symbol;
  std::vector<TermPart> parts;  // from top to bottom
};

class CustomBattleTermView : public AppDisplayObjectContainer {
 public:
  // The report is that of the RESULT_PLATE.
  CustomBattleTermView(const CustomBattleAreaModel& area, const TermPage& page, TermActions actions,
                       const CustomBattleReportModel* report = nullptr);

  CustomBattleCell& HeaderCell() const { return *cell_; }
  void UpdateTicker(std::vector<TickerModel> tickers);
  void UpdateInviteButton(bool canInvite);

 private:
  float AddHeaderCell(const CustomBattleAreaModel& area);
  void Fill(TermPart part, const std::shared_ptr<MovieClip>& clip, const CustomBattleAreaModel& area,
            const CustomBattleReportModel* report);
  void AddTicker(const std::shared_ptr<MovieClip>& clip, const CustomBattleAreaModel& area);
  void AddPlate(MovieClip& plate, const CustomBattleAreaModel& area);
  void AddClimaxScore(MovieClip& clip, const CustomBattleReportModel& report);
  void AddSns(MovieClip& clip, const CustomBattleAreaModel& area);
  void AddAdmin(MovieClip& clip, const CustomBattleAreaModel& area);
  void AddTop3(MovieClip& clip, const CustomBattleAreaModel& area);
  void AddButtons(MovieClip& clip);

  TermActions actions_;
  std::shared_ptr<CustomBattleCell> cell_;
  std::shared_ptr<CustomBattleTickerView> ticker_;
  std::shared_ptr<UIShiftDownButtonSwf> invite_;
};

// The conditions of a tournament: boards, decks, and the cards that are required or banned.
class CustomBattleRuleListView : public AppDisplayObjectContainer {
 public:
  CustomBattleRuleListView(std::shared_ptr<MovieClip> asset, const CustomBattleAreaModel& area,
                           std::function<void()> ikusaPage, std::function<void()> gloryModeBans);

 private:
  void AddBoards(const CustomBattleAreaModel& area);
  void AddDeckRules(const CustomBattleAreaModel& area);
  void AddBans(const CustomBattleAreaModel& area, std::function<void()> ikusaPage);
  void AddGloryModeBans(std::function<void()> gloryModeBans);
  void AddHeader(std::string_view name);
  DisplayObjectContainer& AddRow(std::string_view text, std::shared_ptr<DisplayObject> icon = nullptr);
  void AddCards(const std::vector<std::string>& cardIds, const DeckRuleModel* reasons = nullptr);

  std::shared_ptr<MovieClip> content_;
  float x_, y_;  // where the next row goes
};

// A footer with buttons of its own, on the tab bar.
class CustomBattleFooterView : public AbstractFooterView {
 public:
  explicit CustomBattleFooterView(std::string_view symbol);
  std::shared_ptr<UIShiftDownButtonSwf> AddButton(std::string_view clip, std::function<void()> action);
  void AddDeckButton(DeckKind kind, std::function<void()> action);
  float BaseHeight() const override { return base_->height() * Asset()->scaleX; }  // on the stage
  void Layout() override;
};

// One large button with its price in battle coins.
class CustomBattlePriceFooterView : public AbstractFooterView {
 public:
  static constexpr float PSD_FOOTER_HEIGHT = 220;
  enum class TextType { CREATE = 1, JOIN };

  CustomBattlePriceFooterView(TextType type, std::function<void()> action);
  void UpdatePrice(int price);
  void UpdateLockIcon(bool isLocked) { lock_->visible = isLocked; }
  void ToDarken(bool isDark);                                                        // it still takes taps
  float BaseHeight() const override { return PSD_FOOTER_HEIGHT * Asset()->scaleX; }  // on the stage
  void Layout() override;

 private:
  std::shared_ptr<UIShiftDownButtonSwf> button_;
  std::shared_ptr<MovieClip> lock_;
  std::shared_ptr<BitmapFontDisplay> price_;
};

}  // namespace game
