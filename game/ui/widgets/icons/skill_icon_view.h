// The icons of skills on canvases, and the letters in their colours.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/names.h"

namespace game {

// An icon: pictures one above the other. Each picture of the bundle "ui/common/skillicon" is the icon of its name,
// and of those that continue it after an underscore and have none of their own.
struct SkillIconInfo {
  struct SpriteInfo {
    std::shared_ptr<const SpriteImage> sprite;
    Vector2 offset, scale;  // no scale: as large as the view
  };
  std::string name;
  std::vector<SpriteInfo> spriteInfos;
};

// Fills its node. The bundle stays loaded, and its icons known, as long as any view lives.
class SkillIconView : public Component {
 public:
  static constexpr std::size_t MAX_LAYERS = 5;
  static constexpr std::string_view BUNDLE = "ui/common/skillicon";

  // Shown as soon as the bundle is there. For one that the bundle lacks, and for an empty id: none.
  void SetSkillIconID(std::string_view assetId);
  const std::string& SkillIconID() const { return id_; }
  static Steps Cache(std::string assetId);  // for the views that live

  void UpdateSkillIcon(const SkillIconInfo& info);
  void ResetAllSkillIcon() { UpdateSkillIcon({}); }
  void SetIce() { Tint(Color::FromHex(0x9CD8FF)); }
  void RemoveIce() { Tint({}); }
  Animator& animator() const { return Object().GetOrAddComponent<Animator>(); }

 private:
  class Icons;
  void OnCreate() override;
  void OnEnable() override { ShowWanted(); }
  void OnLateUpdate() override { ShowWanted(); }
  void ShowWanted();
  void Tint(const Color& color);

  std::shared_ptr<Icons> icons_;
  std::vector<Handle<CanvasImage>> layers_;
  std::string id_;
  bool isWaiting_ = false;
  Color tint_;
};

// One icon of a side's lasting skills, with the number of those that share it.
class SkillStatusIconView : public Component {
 public:
  int Amount() const { return amount_; }
  void SetAmount(int amount);
  void ResetAmount() { SetAmount(1); }
  void SetIcon(std::string_view assetId);
  void Show() { Trigger("Show", "NumShow"); }
  void ShowFlash() { Trigger("Light", "NumShow"); }
  void Hide() { Trigger("Fade", "NumHide"); }
  void SetPrevent(bool isPrevented);

 private:
  void Trigger(std::string_view icon, std::string_view number);
  int amount_ = 1;
};

}  // namespace game
