/*
 * Lets the player tick which values should reach their maximum and has AutoPowerUpService choose
 * the materials. StartAutoSelect runs the whole dialogue as one coroutine: it ends early when
 * nothing is left to raise, asks for the values, may offer to drop earlier picks, then passes one
 * selection through the service step by step and measures the outcome. The selection that came in
 * is kept aside throughout, because closing or declining a question has to give it back unchanged.
 */
#include "game/screens/growth/auto_selection.h"

#include "engine/canvas/controls.h"
#include "engine/run/container.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/application.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game::AutoPowerUpUsecase {
namespace {

// "Lv", "HPプラス値" and "ATKプラス値", each ticked, or short of its highest value.
using Values = AutoPowerUpService::Maximized;

struct CheckBox {
  const char* label;
  bool isOffered, isTicked;
};

// A box that is not offered is greyed, cannot be pressed and starts unticked whatever isTicked
// says, so a value already at its maximum cannot be read back as chosen.
Toggle& AddCheckBox(Alert& alert, const CheckBox& box) {
  static const Color INACTIVE_LABEL_COLOR = Color::FromHex(0xA8A8A8);
  SceneObject& body = alert.AddBody("AlertCheckBox");
  auto& label = NodeAt<CanvasText>(body, "Label");
  label.text = box.label;
  if (!box.isOffered) label.color = INACTIVE_LABEL_COLOR;
  Toggle& toggle = *body.GetComponent<Toggle>();
  toggle.interactable = box.isOffered;
  toggle.SetIsOnWithoutNotify(box.isOffered && box.isTicked);
  return toggle;
}

Alert& TellMaximized() {
  return Alert::Create("強化", "Lv、HPプラス値、ATKプラス値は全てMAXに達しています。");
}

Alert& AskToReset() {
  return Alert::Create("",
                       "すでに選択している強化素材をリセットして、新しく強化素材を選択しますか?\n\n"
                       "※すでに選択している強化素材を残したまま一括強化する場合は『いいえ』を押してください。",
                       AlertLabel::POSITIVE, AlertLabel::NEGATIVE);
}

Alert& TellNothingFound() {
  return Alert::Create(
      "",
      "選択した項目に関して、以下のいずれかもしくは両方に該当するため、一括強化選択することが\n"
      "できません。\n\n・必要な強化駒やゴールドが不足している\n・必要な強化駒が選択できない状態にある");
}

Alert& AskWithShortage(const Values& missing) {
  std::string message = "お持ちの駒では以下の項目の値が\nMAXになりません。\n今ある駒で選択を続けますか?\n";
  if (missing.Level) message += "\n・Lv";
  if (missing.HPPlus) message += "\n・HPプラス値";
  if (missing.ATKPlus) message += "\n・ATKプラス値";
  return Alert::Create("", message, AlertLabel::POSITIVE, AlertLabel::NEGATIVE);
}

// Nothing when the player closes the question.
Task<std::optional<Values>> AskForValues(const MetaCardModel& target) {
  Alert& alert = Alert::Create(
      "おまかせ一括強化選択",
      "選択した値がMAXになるように\n自動で強化駒のみを選択します。\n"
      "<color=#c00010>※既に値がMAXの場合は\n選択できません。</color>",
      nullptr, {{"自動選択する", AlertButtonStyle::DARK_BROWN_1, AlertIndex::POSITIVE}, AlertButton::Close()});
  const Toggle& level = AddCheckBox(alert, {"Lv", !target.IsMaxLevel(), true});
  const Toggle& hpPlus = AddCheckBox(alert, {"HPプラス値", !target.IsMaxHPPlus(), false});
  const Toggle& atkPlus = AddCheckBox(alert, {"ATKプラス値", !target.IsMaxAttackPlus(), false});
  const int answer = co_await alert.WaitUntilSelected();
  std::optional<Values> chosen;
  if (answer == AlertIndex::POSITIVE) chosen = Values{level.IsOn(), hpPlus.IsOn(), atkPlus.IsOn()};
  co_return chosen;
}

}  // namespace

Task<PowerUpMaterials> StartAutoSelect(std::shared_ptr<const PowerUpCheckModel> check,
                                       std::shared_ptr<DeckStore> deckStore, MetaCard target,
                                       PowerUpMaterials materials) {
  // The picks already made count here: if they alone bring all three values to the maximum, the
  // player is told so and keeps them.
  if (AutoPowerUpService::CheckResultStatus(*check, *target, materials).All()) {
    co_await TellMaximized().WaitUntilSelected();
    co_return materials;
  }
  const std::optional<Values> chosen = co_await AskForValues(*target);
  if (!chosen) co_return materials;

  PowerUpMaterials start = materials;
  // Lv alone builds on the earlier picks without asking. Only a plus value raises the question,
  // and an answer other than the positive one keeps the picks and goes on; it does not cancel.
  if (!materials.Empty() && (chosen->HPPlus || chosen->ATKPlus)) {
    if (const int answer = co_await AskToReset().WaitUntilSelected(); answer == AlertIndex::POSITIVE)
      start = PowerUpMaterials();
  }
  const UserManager& users = UserManager::Instance();
  const AutoPowerUpService service(*check, *deckStore, users.User(), users.CardBank,
                                   *Application::Services().Resolve<CardBankCardConverter>());
  // Each step receives the selection that the one before returned. Experience comes last, so it
  // starts from a selection that already holds the plus materials.
  PowerUpMaterials result = start;
  if (chosen->HPPlus) result = service.SelectHPPlusMaterials(*target, std::move(result));
  if (chosen->ATKPlus) result = service.SelectATKPlusMaterials(*target, std::move(result));
  if (chosen->Level) result = service.SelectExpMaterials(*target, std::move(result));

  const Values reached = AutoPowerUpService::CheckResultStatus(*check, *target, result);
  // Only a ticked value can be missing. With Lv and HP ticked and only Lv reached, this gives
  // {false, true, false}.
  const Values missing{chosen->Level && !reached.Level, chosen->HPPlus && !reached.HPPlus,
                       chosen->ATKPlus && !reached.ATKPlus};
  if (!missing.Level && !missing.HPPlus && !missing.ATKPlus) co_return result;
  // After five picks were reset and five new ones found, 5 is compared with 0 and the shortage
  // question follows. Compared with the old selection, 5 and 5 would pass for nothing found.
  if (result.Count() == start.Count()) {  // not: as many as before a reset
    co_await TellNothingFound().WaitUntilSelected();
    co_return materials;
  }
  const int answer = co_await AskWithShortage(missing).WaitUntilSelected();
  co_return answer == AlertIndex::POSITIVE ? result : materials;
}

}  // namespace game::AutoPowerUpUsecase
