#include "game/ui/alerts/growth_alerts.h"

#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

std::string Overflow(const std::string& status, int excess) {
  return excess < 1 ? "" : "\n・" + status + "プラス値(" + NumberText(excess) + "超過)";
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
  return Ask("進化", message + "\n本当に" + typeName + "の素材にしますか？", callback);
}

}  // namespace EvolutionAlertFactory

}  // namespace game
