/*
 * Writes the player's data into named nodes of the header. OnUserDataUpdated refreshes all of it
 * and calls OnTick on the way; OnTick alone rewrites just the recovery countdown, which suits
 * calls made as time passes. Nodes are looked up by name on each call, so the view keeps no state
 * between updates.
 */
#include "game/ui/chrome/profile_header.h"

#include "engine/base/number_text.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/profile/login_user.h"
#include "game/models/profile/player_tags.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {

namespace {

void Show(const SceneObject& header, std::string_view name, bool isShown) {
  ListedNode(header, name).SetActive(isShown);
}

// The share becomes the bar's right anchor, held between 0 and 1 so that the bar can't outgrow its
// frame. At 0.02 or less the bar is hidden.
void Fill(const SceneObject& header, std::string_view bar, float share) {
  ListedNode<CanvasRect>(header, bar).SetAnchors({0, 0}, {std::clamp(share, 0.0f, 1.0f), 1});
  Show(header, bar, share > 0.02f);
}

void ShowStamina(const SceneObject& header, const LoginUserModel& user) {
  CanvasText& current = ListedNode<CanvasText>(header, "StaminaCurrentTxt");
  current.text = NumberText(user.CurrentStamina);
  // Stamina may lie above the maximum. With 130 of 100 the number changes colour, while the share
  // of 1.3 is cut to a full bar.
  current.color = user.CurrentStamina > user.MaxStamina ? CorvaneText::COLOR_STAMINA_OVER : Color{1, 1, 1, 1};
  ListedNode<CanvasText>(header, "StaminaMaxTxt").text = "/" + NumberText(user.MaxStamina);
  // The lower bound of 1 keeps a maximum of 0 from dividing by zero.
  Fill(header, "StaminaProgressBar",
       static_cast<float>(user.CurrentStamina) / static_cast<float>(std::max(user.MaxStamina, 1)));
}

void ShowExp(const SceneObject& header, const LoginUserModel& user) {
  const bool isTop = user.Rank == user.MaxRank;
  Show(header, "ExpMax", isTop);
  Show(header, "ExpTxt", !isTop);
  ListedNode<CanvasText>(header, "ExpTxt").text = "あと " + NumberText(user.NextRankExp);
  // ExpProgress is in percent: 45 fills 0.45 of the bar. At the top rank the bar is full whatever
  // it says.
  Fill(header, "ExpProgressBar", isTop ? 1 : static_cast<float>(user.ExpProgress) * 0.01f);
}

}  // namespace

void ProfileHeaderView::OnUserDataUpdated(const LoginUserModel& user, double now, double nextStaminaRecoveryTime) {
  ListedNode<UsernameStatusView>(Object(), "UserNameStatus")
      .UpdateStatus(UserStatusTransformer::HighestClassWithIgnoreDeleted(user));
  ListedNode<CanvasText>(Object(), "RankTxt").text = NumberText(user.Rank);
  ListedNode<CanvasText>(Object(), "GoldText").text = NumberText(user.Gold);
  ListedNode<CanvasText>(Object(), "StarPieceTxt").text = NumberText(user.VC);
  ShowStamina(Object(), user);
  ShowExp(Object(), user);
  OnTick(user, now, nextStaminaRecoveryTime);
  // A player without the tag passes null.
  ListedNode<TagLabel>(Object(), "Tag1").UpdateTag(user.Tag1 ? &user.Tag1->Tag : nullptr, 15, 28);
  ListedNode<TagLabel>(Object(), "Tag2").UpdateTag(user.Tag2 ? &user.Tag2->Tag : nullptr, 15, 28);
}

void ProfileHeaderView::OnTick(const LoginUserModel& user, double now, double nextStaminaRecoveryTime) {
  const std::optional<std::string> rest = DateTimeUtils::Span(now, nextStaminaRecoveryTime);
  // Blank both when Span gives nothing and when stamina is full, as there is then nothing to wait
  // for.
  ListedNode<CanvasText>(Object(), "RecoveryRestTimeTxt").text = rest && !user.IsMaxStamina() ? "あと " + *rest : "";
}

void ProfileHeaderView::SetShadow(bool isShown) {
  Show(Object(), "Shadow", isShown);
}

}  // namespace game
