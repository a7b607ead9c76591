/*
 * Builds the alerts for powering up and evolving cards, and runs the two checks that decide
 * whether a card may go on. Fixed refusals and questions are single calls of Tell or Ask. Where
 * several reasons can apply at once, JoinNotes looks each one up in a table and merges them into
 * one title and one text. The two checks answer through a callback that takes a bool: at once, or
 * through Refusing when an alert has to be closed first.
 */
#include "game/ui/alerts/growth_alerts.h"

#include "game/models/decks/deck_store.h"
#include "game/models/growth/evolution.h"
#include "game/models/growth/power_up.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

// One line of the overflow list, or nothing if the excess is 0 or negative. The line brings its
// own line break in front, so lines can be appended without separators: an excess of 5 gives a
// line ending in a bracket with 5, and 0 adds no blank line.
std::string Overflow(const std::string& status, int excess) {
  return excess < 1 ? "" : "\n・" + status + "プラス値(" + NumberText(excess) + "超過)";
}

// What a reason says, and the title that it gives the alert; none leaves the title.
struct GrowthNote {
  // title may be null, but line may not, since JoinNotes appends it unchecked.
  const char *title, *line;
};

// Titles that several rows of the tables below share. Both tables are indexed by enum value, so a
// reason added to an enum needs its row at the same place.
constexpr const char *POWER_UP_SKILL = "スキル強化", *POWER_UP_PLUS = "プラス値強化";

// In the order of DisableUselessReason.
constexpr GrowthNote USELESS_NOTES[] = {
    {"強化", "レベルがMAXです。\n"},
    {POWER_UP_SKILL, "スキルレベルがMAXです。\n"},
    {POWER_UP_SKILL, "スキルレベルアップ確率が既に100%です。\n"},
    {POWER_UP_SKILL, "コンボスキルレベルがMAXです。\n"},
    {POWER_UP_SKILL, "コンボスキルレベルアップ確率が既に100%です。\n"},
    {POWER_UP_PLUS, "HPプラス値がMAXです。\n"},
    {POWER_UP_PLUS, "ATKプラス値がMAXです。\n"},
    {POWER_UP_PLUS, "この駒で強化しても、HPプラス値は増加しません。\n"},
    {POWER_UP_PLUS, "この駒で強化しても、ATKプラス値は増加しません。\n"},
};

// In the order of PowerUpMaterialStatus. {0}: a deck's name; {1}, {2}: the overflows.
constexpr GrowthNote MATERIAL_NOTES[] = {
    {POWER_UP_SKILL, "スキルレベルアップ確率が既に100%です。\n"},
    {POWER_UP_SKILL, "コンボスキルレベルアップ確率が既に100%です。\n"},
    {POWER_UP_SKILL, "スキルレベルがMAXです。\n"},
    {POWER_UP_SKILL, "コンボスキルレベルがMAXです。\n"},
    {POWER_UP_SKILL, "この駒で強化しても、スキルレベル・コンボスキルレベルは上がりません。"},
    {POWER_UP_PLUS, "この駒で強化しても、プラス値は増加しません。"},
    {nullptr, "{0}で使用中です。\n"},
    {nullptr, "助っ人駒に指定中です。\n"},
    {POWER_UP_PLUS, "この駒にはプラス値が付与されています。\n"},
    {POWER_UP_PLUS, "HPプラス値がMAXです。\n"},
    {POWER_UP_PLUS, "ATKプラス値がMAXです。\n"},
    {POWER_UP_PLUS, "HPプラス値が最大値を{1}超過します。\n"},
    {POWER_UP_PLUS, "ATKプラス値が最大値を{2}超過します。\n"},
};

// The last title and all lines.
template <class Reason>
std::pair<std::string, std::string> JoinNotes(const std::vector<Reason>& reasons, std::span<const GrowthNote> notes) {
  // This title stays if there are no reasons, or if none of their notes has a title.
  std::string title = "強化", lines;
  for (const Reason reason : reasons) {
    // A reason beyond the table is passed over. A negative value is caught as well, because the
    // cast makes it a huge unsigned number.
    if (static_cast<std::size_t>(reason) >= notes.size()) continue;
    const GrowthNote& note = notes[static_cast<std::size_t>(reason)];
    // A later title replaces an earlier one, while a null one changes nothing. With
    // MATERIAL_NOTES, status 0 followed by 6 keeps the skill title, but 0 followed by 8 ends with
    // the title for plus values.
    if (note.title) title = note.title;
    // Lines are joined in the order of the reasons, and a reason given twice appears twice.
    // Placeholders stay in the text and are filled by the caller.
    lines += note.line;
  }
  return {title, lines};
}

CanvasAlert::Callback Refusing(std::function<void(bool)> callback) {
  // Takes whatever arguments the alert passes and ignores them, so any way of closing that reports
  // to the callback counts as a no. The callback is held by value, as the alert outlasts the call
  // that created it.
  return [callback = std::move(callback)](auto&&...) { callback(false); };
}

}  // namespace

namespace PowerUpAlertFactory {

Alert& CreatePowerUpReinforeceType(const CanvasAlert::Callback& callback) {
  return Tell("強化", "強化印駒は強化することができません。", callback);
}

Alert& CreatePowerUpMaxLevelAlready(const CanvasAlert::Callback& callback) {
  return Tell("強化", "全てのステータスがMAXに達しています。", callback);
}

Alert& CreateMaxLevelAfterPowerUp(const CanvasAlert::Callback& callback) {
  return Tell("強化", "全てのステータスがMAXです。", callback);
}

Alert& CreatePowerUpARankNormalCards(const CanvasAlert::Callback& callback) {
  return Ask("強化確認", "A以上の通常駒が含まれています。強化してもよろしいですか？", callback);
}

Alert& CreateOverflowPlus(int overflowHpPlus, int overflowAtkPlus, const CanvasAlert::Callback& callback) {
  // The overflow lines follow the question. With 5 for HP and 0 for ATK only the HP line appears,
  // and with neither the text ends at the question.
  return Ask("",
             "強化すると、以下の項目で最大値を\n超える分の駒が選択されています。\n"
             "(強化しても最大値は超えません)\n強化しますか?\n" +
                 Overflow("HP", overflowHpPlus) + Overflow("ATK", overflowAtkPlus),
             callback);
}

Alert& CreateCantPowerUpForTooMany(int maxCount, const CanvasAlert::Callback& callback) {
  return Tell("強化", {"最大{0}個まで選択できます。", maxCount}, callback);
}

Alert& CreateCantPowerUpForUsingLeaderCard(const std::string& usingDeckName, const CanvasAlert::Callback& callback) {
  return Tell("強化", usingDeckName + "でリーダーとして使用中なので強化の素材にできません。", callback);
}

Alert& CreateCantPowerUpForFavoriteCard(const CanvasAlert::Callback& callback) {
  return Tell("強化", "お気に入り駒は強化の素材にできません。", callback);
}

Alert& CreateCantPowerUpForDeckCreate(const CanvasAlert::Callback& callback) {
  return Tell("強化", "デッキを1つも作成できなくなるので強化の素材にできません。", callback);
}

Alert& CreateCantPowerUpForTarget(const CanvasAlert::Callback& callback) {
  return Tell("強化", "強化対象の駒です。", callback);
}

Alert& CreateCantPowerUpForProtectedMaterial(const CanvasAlert::Callback& callback) {
  return Tell("強化", "保護されている駒は強化の素材にできません。", callback);
}

Alert& CreatePowerUpToEvolution(const CanvasAlert::Callback& callback) {
  return Ask("進化確認", "続けて、この駒を進化しますか?", callback);
}

Alert& CreateCantPowerUpUseless(const std::vector<DisableUselessReason>& reasons,
                                const CanvasAlert::Callback& callback) {
  // None of these notes has a placeholder, so the joined lines can be used as they are.
  const auto [title, lines] = JoinNotes(reasons, USELESS_NOTES);
  return Tell(title, "以下の理由で選択できません。\n" + lines, callback);
}

Alert& CreatePowerUpStateCheck(const IDeckStore& deckStore, const std::vector<PowerUpMaterialStatus>& statuses,
                               const MetaCardModel& material, int overflowHPPlus, int overflowATKPlus,
                               const CanvasAlert::Callback& callback) {
  // The lines may still contain {0}, {1} and {2}, which are filled when the alert is made.
  const auto [title, lines] = JoinNotes(statuses, MATERIAL_NOTES);
  // Only the first deck is named, even if the card is in several. Without a deck the name is
  // empty, which does not show unless the status for a card in use is among the statuses.
  const std::string deckName = deckStore.FirstDeckNameContainingCard(material).value_or("");
  // The values must stay in this order, since {0} is the deck, {1} the HP overflow and {2} the ATK
  // overflow. All three are passed even when no line uses them.
  return Ask(title, {lines + "\n本当に強化の素材にしますか？", deckName, overflowHPPlus, overflowATKPlus}, callback);
}

void ShowDisablePowerUpCheckAlertIfRequired(const MetaCardModel& card, const std::function<void(bool)>& callback) {
  // Two reasons have an alert, and their answer of false comes when it reports back. OK answers
  // true at once, and any other reason answers false at once without telling the player why. The
  // callback must not be empty, as calling an empty std::function throws.
  const CardDisableReason reason = PowerUpValidator::GetPowerUpDisableReason(card);
  if (reason == CardDisableReason::REINFORCE_CARDTYPE)
    CreatePowerUpReinforeceType(Refusing(callback));
  else if (reason == CardDisableReason::MAX_LEVEL)
    CreatePowerUpMaxLevelAlready(Refusing(callback));
  else
    callback(reason == CardDisableReason::OK);
}

}  // namespace PowerUpAlertFactory

namespace EvolutionAlertFactory {

Alert& CreateEvolutionToPowerUp(const CanvasAlert::Callback& callback) {
  return Ask("強化確認", "続けて、この駒を強化しますか?", callback);
}

Alert& CreateCannotEvolutionCard(const CanvasAlert::Callback& callback) {
  return Tell("進化", "この駒は進化できません。", callback);
}

Alert& CreateCantEvolutionForTooManyItem(int maxCount, const CanvasAlert::Callback& callback) {
  return Tell("進化", {"{0}個まで選択できます。", maxCount}, callback);
}

Alert& CreateCantEvolutionForTarget(const CanvasAlert::Callback& callback) {
  return Tell("進化", "進化の対象駒です。", callback);
}

Alert& CreateCantEvolutionForMismatchItem(const CanvasAlert::Callback& callback) {
  return Tell("進化", "進化素材に利用できません。", callback);
}

Alert& CreateCantEvolutionForUsingLeaderCard(const std::string& usingDeckName, const CanvasAlert::Callback& callback) {
  return Tell("進化", usingDeckName + "でリーダーとして使用中なので進化の素材にできません。", callback);
}

Alert& CreateCantEvolutionForFavoriteCard(const CanvasAlert::Callback& callback) {
  return Tell("進化", "お気に入り駒は進化の素材にできません。", callback);
}

Alert& CreateCantEvolutionForCreateDeck(const CanvasAlert::Callback& callback) {
  return Tell("進化", "デッキを1つも作成できなくなるので進化の素材にできません。", callback);
}

Alert& CreateCantEvolutionForProtect(const CanvasAlert::Callback& callback) {
  return Tell("進化", "保護されている駒は進化の素材にできません。", callback);
}

Alert& CreateEvolutionStateCheck(const std::string& message, const std::string& typeName,
                                 const CanvasAlert::Callback& callback) {
  // The caller supplies the reasons as one finished message; only the closing question is added
  // here.
  return Ask("進化", message + "\n本当に" + typeName + "の素材にしますか？", callback);
}

Alert& CreateConfirmEvolution(const MetaCardModel& targetCard, const EvolutionCardModel& evolutionCard,
                              const CanvasAlert::Callback& callback) {
  // The name of the evolution type is used in the question as well as in the title, so both follow
  // evolutionCard.EvoType.
  const std::string typeName(CardEvolutionDefinition::Name(evolutionCard.EvoType));
  // evolutionCard.Card is dereferenced here without a check, so it must be set.
  std::string message = targetCard.Name_JP + "を" + evolutionCard.Card->Name_JP + "に" + typeName + "させますか？";
  const std::optional<HelperModel>& helpers = UserManager::Instance().User().Helper;
  // The warning needs all three: the tribe changes, the user has helpers, and this card is one of
  // them. helpers is tested before it is dereferenced, because it may hold nothing; a card that
  // keeps its tribe gets no warning.
  if (targetCard.Tribe != evolutionCard.Card->Tribe && helpers && helpers->IsExist(targetCard)) {
    message += "\n※他属性に闘化すると、助っ人指定から外れます。";
  }
  // DowngradePlusText comes last, so that it follows the helper warning when there is one.
  return Ask(typeName + "確認", message + evolutionCard.DowngradePlusText(targetCard), callback);
}

void ShowEvolveCardCheckAlertIfRequired(const MetaCardModel& card, double now,
                                        const std::function<void(bool)>& callback) {
  // An evolvable card is answered before any alert is made, so the callback runs inside this call.
  // Otherwise it runs later with false. The result depends on now as well as on the card.
  if (EvolutionValidator::ExistEvolutionCard(card, now)) return callback(true);
  CreateCannotEvolutionCard(Refusing(callback));
}

}  // namespace EvolutionAlertFactory

}  // namespace game
