// One counter beside a HUD. It makes room for the status icons and for the counter plate of the bar.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/stage/hud/hud_types.h"
#include "game/stage/hud/hud_view.h"

namespace game {

// The first node of its template is what moves; its first slots are its texts. Its animator answers "SHOW", "HIDE" and
// the triggers of its changes, and raises an event where new texts are to appear.
class TokenCounter : public HudView {
 public:
  static float GetLocation(bool isPlayer, TokenLocation obstacles);  // its height
  static float GetLayoutDelay(TokenLocation current, TokenLocation next);

  void Initilize(bool isPlayer, bool seesObstaclesWhenHidden);
  float Width() const;
  void PlaceAt(float x);  // in its side's row
  bool IsVisible() const { return isVisible_; }

  // A hidden counter appears with these texts instead; so does one without a trigger to change them.
  void Change(std::vector<std::string> texts, const std::vector<std::string>& triggers = {});
  void ShowUI();
  void HideUI();
  void UpdateAnchor(TokenLocation uiType, bool visiblity);

  using HudView::Slot;

 private:
  void SetReference() override;
  void OnUpdate() override;
  void WriteTexts();
  void SetHeight(float height);

  bool isPlayer_ = false, isVisible_ = false, seesObstaclesWhenHidden_ = false;
  TokenLocation obstacles_ = TokenLocation::None;
  float height_ = 0, wait_ = 0;
  std::vector<std::string> texts_;
};

}  // namespace game
