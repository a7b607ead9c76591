#include "game/ui/chrome/profile_header.h"

#include "engine/base/number_text.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/base/date_time_utils.h"
#include "game/models/profile/login_user.h"
#include "game/models/profile/player_tags.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/chrome/user_name.h"

namespace game {

namespace {

template <class T>
T& Part(const SceneObject& header, std::string_view name) {
  return header.GetComponent<UIContainer>()->GetObject<CanvasRect>(name)->Object().GetOrAddComponent<T>();
}

void Show(const SceneObject& header, std::string_view name, bool isShown) {
  header.GetComponent<UIContainer>()->GetObject(name)->SetActive(isShown);
}

void Fill(const SceneObject& header, std::string_view bar, float share) {
  Part<CanvasRect>(header, bar).SetAnchors({0, 0}, {std::clamp(share, 0.0f, 1.0f), 1});
  Show(header, bar, share > 0.02f);
}

void ShowStamina(const SceneObject& header, const LoginUserModel& user) {
  CanvasText& current = Part<CanvasText>(header, "StaminaCurrentTxt");
  current.text = NumberText(user.CurrentStamina);
  current.color = user.CurrentStamina > user.MaxStamina ? CorvaneText::COLOR_STAMINA_OVER : Color{1, 1, 1, 1};
  Part<CanvasText>(header, "StaminaMaxTxt").text = "/" + NumberText(user.MaxStamina);
  Fill(header, "StaminaProgressBar",
       static_cast<float>(user.CurrentStamina) / static_cast<float>(std::max(user.MaxStamina, 1)));
}

void ShowExp(const SceneObject& header, const LoginUserModel& user) {
  const bool isTop = user.Rank == user.MaxRank;
  Show(header, "ExpMax", isTop);
  Show(header, "ExpTxt", !isTop);
  Part<CanvasText>(header, "ExpTxt").text = "あと " + NumberText(user.NextRankExp);
  Fill(header, "ExpProgressBar", isTop ? 1 : static_cast<float>(user.ExpProgress) * 0.01f);
}

}  // namespace

void ProfileHeaderView::OnUserDataUpdated(const LoginUserModel& user, double now, double nextStaminaRecoveryTime) {
  Part<UsernameStatusView>(Object(), "UserNameStatus")
      .UpdateStatus(UserStatusTransformer::HighestClassWithIgnoreDeleted(user));
  Part<CanvasText>(Object(), "RankTxt").text = NumberText(user.Rank);
  Part<CanvasText>(Object(), "GoldText").text = NumberText(user.Gold);
  Part<CanvasText>(Object(), "StarPieceTxt").text = NumberText(user.VC);
  ShowStamina(Object(), user);
  ShowExp(Object(), user);
  OnTick(user, now, nextStaminaRecoveryTime);
  Part<TagLabel>(Object(), "Tag1").UpdateTag(user.Tag1 ? &user.Tag1->Tag : nullptr, 15, 28);
  Part<TagLabel>(Object(), "Tag2").UpdateTag(user.Tag2 ? &user.Tag2->Tag : nullptr, 15, 28);
}

void ProfileHeaderView::OnTick(const LoginUserModel& user, double now, double nextStaminaRecoveryTime) {
  const std::optional<std::string> rest = DateTimeUtils::Span(now, nextStaminaRecoveryTime);
  Part<CanvasText>(Object(), "RecoveryRestTimeTxt").text = rest && !user.IsMaxStamina() ? "あと " + *rest : "";
}

void ProfileHeaderView::SetShadow(bool isShown) {
  Show(Object(), "Shadow", isShown);
}

}  // namespace game
