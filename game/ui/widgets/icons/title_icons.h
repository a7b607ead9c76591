// The title icons beside players' names. Each exists for both families of screens; whoever only updates one holds it as
// an ITitleIcon.
//
//   ITitleIcon<CupTitleId>& icon = *template.GetObject<CupTitleIdIconView>("Cup");
//   icon.UpdateIcon(CupTitleId::LEGEND);
#pragma once

#include <memory>
#include <vector>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/definitions/battles/match_results.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/view.h"

namespace game {

template <class... Id>
struct ITitleIcon : IVisible {
  virtual void UpdateIcon(Id... id) = 0;  // hidden without a title
};

// Which picture shows a title, from 1; without a title it is 0 or less.
template <class Id>
constexpr int TitleIconIndex(Id id) {
  return static_cast<int>(id);
}
// The classes from the lowest to the top one, then the ranks of the top class from the last to the first.
constexpr int TitleIconIndex(ClassMatchId lastHighestClassId, ClassRankId classRankId) {
  const int classIndex = static_cast<int>(lastHighestClassId) - 1;
  return classRankId == ClassRankId::UNKNOWN ? classIndex : classIndex + 13 - static_cast<int>(classRankId);
}

// --- Canvas screens: an image with a list of sprites for it (the first is not used), or a list of nodes

class TitleIconBase : public Component {
 protected:
  void Show(int index);
};

template <class... Id>
class TitleIconView : public TitleIconBase, public ITitleIcon<Id...> {
 public:
  void UpdateIcon(Id... id) override { Show(TitleIconIndex(id...)); }
  void SetActive(bool isActive) override { Object().SetActive(isActive); }
  bool ActiveSelf() const override { return Object().ActiveSelf(); }
};

using CupTitleIdIconView = TitleIconView<CupTitleId>;
using EventTitleIconView = TitleIconView<EventTitleId>;
using SkarvelTitleIconView = TitleIconView<SkarvelTitleId>;
using RoyalBattleGradeIconView = TitleIconView<RoyalBattleGrade>;
using SeasonMatchIconView = TitleIconView<ClassMatchId, ClassRankId>;
using GloryRankIconView = TitleIconView<GloryModeRankId>;

// Lets templates carry them, as "component CupTitleIdIconView" and so on. Once, at the start.
void RegisterTitleIcons();

// --- Vector screens

template <class... Id>
class TitleIconSwf : public AppDisplayObjectContainer, public ITitleIcon<Id...> {
 public:
  void SetActive(bool isActive) override { visible = isActive; }
  bool ActiveSelf() const override { return visible; }

 protected:
  using AppDisplayObjectContainer::AppDisplayObjectContainer;
  void ShowFrame(int index);  // hides the picture alone
};

class CupTitleIdIconViewSwf : public TitleIconSwf<CupTitleId> {
 public:
  explicit CupTitleIdIconViewSwf(CupTitleId id);
  CupTitleId Id() const { return id_; }
  void UpdateIcon(CupTitleId id) override;

 private:
  CupTitleId id_ = CupTitleId::UNKNOWN;
};

class EventTitleIconViewSwf : public TitleIconSwf<EventTitleId> {
 public:
  EventTitleIconViewSwf();
  void UpdateIcon(EventTitleId id) override;  // an unknown or blank one hides the view
};

class SkarvelTitleIconViewSwf : public TitleIconSwf<SkarvelTitleId> {
 public:
  SkarvelTitleIconViewSwf();
  void UpdateIcon(SkarvelTitleId id) override;
};

class RoyalBattleGradeIconViewSwf : public TitleIconSwf<RoyalBattleGrade> {
 public:
  RoyalBattleGradeIconViewSwf();  // as wide without a grade as with one
  void UpdateIcon(RoyalBattleGrade grade) override;
};

class SeasonMatchIconViewSwf : public TitleIconSwf<ClassMatchId, ClassRankId> {
 public:
  explicit SeasonMatchIconViewSwf(ClassMatchIconSize iconSize);
  void UpdateIcon(ClassMatchId classId, ClassRankId classRankId) override;
  void RemoveIcon();

 private:
  ClassMatchIconSize iconSize_;
  std::shared_ptr<MovieClip> classIcon_;
};

class GloryRankIconViewSwf : public TitleIconSwf<GloryModeRankId> {
 public:
  explicit GloryRankIconViewSwf(GloryModeRankIconSize size);
  void UpdateIcon(GloryModeRankId rankId) override;
};

// The large picture of a rank around its origin, which has to be loaded. Its name below it needs
// LinkageSWF::COMMON_CLASSMATCH_TEXT; without a rank it is a notice of LinkageSWF::CLASSMATCH.
class GloryRankIconViewSwf_L : public AppDisplayObjectContainer {
 public:
  static constexpr float WIDTH = 620, HEIGHT = 310;
  GloryRankIconViewSwf_L();
  Task<bool> Load(GloryModeRankId rankId, bool nameRequired);  // whether there is a picture
  bool IconEmpty() const { return icon_->width() <= 0; }

 private:
  std::shared_ptr<DisplayObjectContainer> icon_;
};

// A row of stars.
class RarityStarViewSwf : public AppDisplayObjectContainer {
 public:
  explicit RarityStarViewSwf(RarityStarStyle style) : style_(style) {}
  void Update(int newRarity);

 private:
  RarityStarStyle style_;
  int rarity_ = 0;
  std::vector<std::shared_ptr<MovieClip>> stars_;
};

// --- The same switch for anything else

class SceneObjectVisibleAdapter : public IVisible {
 public:
  explicit SceneObjectVisibleAdapter(SceneObject& target) : target_(&target) {}
  void SetActive(bool isActive) override { target_->SetActive(isActive); }
  bool ActiveSelf() const override { return target_->ActiveSelf(); }

 private:
  ObjectRef target_;
};

class DisplayObjectVisibleAdapter : public IVisible {
 public:
  explicit DisplayObjectVisibleAdapter(std::shared_ptr<DisplayObject> target) : target_(std::move(target)) {}
  void SetActive(bool isActive) override { target_->visible = isActive; }
  bool ActiveSelf() const override { return target_->visible; }

 private:
  std::shared_ptr<DisplayObject> target_;
};

}  // namespace game
