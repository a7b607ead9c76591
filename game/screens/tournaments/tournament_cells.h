// One tournament, as all lists and pages of this feature show it. Whoever builds these holds TOURNAMENT_ARTWORK.
#pragma once

#include "game/models/modes/custom_battle_lists.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {

class BannerView;
class CardThumbnailSwf;
class DropshadowTextView;
class RotationLabelView;
class TagCellSwf;
struct UserModel;
class UsernameStatusViewSwf;
struct CustomBattleRuleLabelView;

inline const std::vector<LinkageSWF::Entry> TOURNAMENT_ARTWORK = {
    LinkageSWF::CUSTOM_BATTLE_DETAIL, LinkageSWF::COMMON_SELECT_MENU, LinkageSWF::BATTLE_COMMON, LinkageSWF::PVP_READY,
    LinkageSWF::TAG_CELL};

// A symbol of this feature's own artwork.
inline std::shared_ptr<MovieClip> DetailClip(std::string_view symbol) {
  return BattleClip(symbol, LinkageSWF::CUSTOM_BATTLE_DETAIL);
}

MetaCard FindReferenceCard(const std::string& cardId);  // null for an empty id, and for a card that the master lacks

// The picture of a tournament's idea. That of the required cards has one of them on it.
class CustomBattleConceptBannerView : public AppDisplayObjectContainer {
 public:
  static constexpr float DEFAULT_WIDTH = 804, DEFAULT_HEIGHT = 186;

  CustomBattleConceptBannerView();
  void Update(const CustomBattleConceptId& id, const MetaCard& card, float width, float height);
  void Destroy() override;

 private:
  void UpdateCardThumbnail(const MetaCard& card);
  void ShowThumbnailIfLoaded();
  void RemoveThumbnail();

  std::shared_ptr<BannerView> banner_;
  std::shared_ptr<CardThumbnailSwf> thumbnail_;
};

// The badge of a term, with a bar for the last hour of it.
class CustomBattleTermButtonView : public AppDisplayObjectContainer {
 public:
  explicit CustomBattleTermButtonView(std::shared_ptr<MovieClip> asset);
  void UpdateTerm(BattleScheduleTerm term);
  void ShowReserved();
  void UpdateTimeBar(double now, double toTime);

 private:
  std::shared_ptr<MovieClip> bar_;
  float fullWidth_;
};

class AbstractCustomBattleCell : public AbstractCell {
 public:
  virtual void Update(double now, const CustomBattleAreaModel& battle);
  void UpdateEntryNum(int current, int need, int battleMinutes);
  void UpdateReservationNum(int count);
  Rectangle GetRect() const override;
  float GetCellHeight() const;
  void Layout() override;
  void Destroy() override;

 protected:
  explicit AbstractCustomBattleCell(std::string_view symbol);
  void UpdateRestTime(double now, double toTime);

  std::shared_ptr<MovieClip> base_, footer_;
  std::shared_ptr<TextField> restTime_;

 private:
  void UpdateBalloon(const CustomBattleAreaModel& battle);

  std::shared_ptr<MovieClip> header_, entryLabel_;
  std::shared_ptr<DropshadowTextView> name_;
  std::shared_ptr<CustomBattleConceptBannerView> banner_;
  std::shared_ptr<CustomBattleRuleLabelView> rules_;
  std::shared_ptr<TextField> entryNum_, battleTime_, duration_;
  std::shared_ptr<RotationLabelView> balloon_;
};

class CustomBattleCell : public AbstractCustomBattleCell {
 public:
  static constexpr Vector2 CELL_SIZE{966, 714};
  using Action = std::function<void(int index)>;   // none: it takes no taps
  enum class Footer { REST_TIME, JOIN_AS, NONE };  // what stands there beside its end

  explicit CustomBattleCell(Action termSelected = nullptr, Action memberSelected = nullptr,
                            Footer footer = Footer::REST_TIME);

  void Update(double now, const CustomBattleAreaModel& battle) override;
  void ShowAlreadyReservation() { term_->ShowReserved(); }
  void UpdateJoinAs(CustomBattleJoinAs joinAs);  // with that footer
  void Destroy() override;

 private:
  void UpdateTags(const UserModel& promoter);

  std::shared_ptr<CustomBattleTermButtonView> term_;
  std::shared_ptr<MovieClip> allowJoin_, lock_, member_, entryFrom_, joinAs_;
  std::shared_ptr<TextField> entryFromText_;
  std::shared_ptr<UsernameStatusViewSwf> promoter_;
  std::vector<std::shared_ptr<TagCellSwf>> tags_;
  double toTime_ = 0;
  TimmingSync clock_;
};

// Without its promoter.
class CustomBattlePickupCell : public AbstractCustomBattleCell {
 public:
  CustomBattlePickupCell() : AbstractCustomBattleCell("CustomBattlePickupCell") {}
  CustomBattleAreaPtr Item;  // that it shows
};

class CustomBattlePickUpSlideView : public AbstractSlideItemView {
 public:
  CustomBattlePickUpSlideView(std::vector<CustomBattleAreaPtr> battles,
                              std::function<void(CustomBattleAreaPtr)> select);

 private:
  std::shared_ptr<AppDisplayObjectContainer> CreateItemView(Vector2 size) override;
  void UpdateItemView(int index, AppDisplayObjectContainer& view) override;

  std::vector<CustomBattleAreaPtr> battles_;
  std::function<void(CustomBattleAreaPtr)> select_;
};

}  // namespace game
