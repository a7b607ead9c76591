/*
 * Builds the dialogs for editing decks, storing them in the deck warehouse and showing deck rules.
 * Most functions choose a wording and pass it with the callback to Tell or Ask; naming and comment
 * dialogs go through InputAlert::Create. For stored decks, the pair of stockType and isDeckSet
 * selects the title or the noun, and RECIPE also switches the sentence to deck IDs. Both rule
 * dialogs end in ShowRule, which takes the regulation text and a flag for special decks. Saving,
 * deleting and copying are left to the callbacks.
 */
#include "game/ui/alerts/deck_alerts.h"

#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_kind_info.h"
#include "game/models/decks/stock_deck.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;
using StockDeckDefinition::SaveAlertTitle;
using StockDeckDefinition::StockDeckName;

namespace {

// Explains why a deck type can't be chosen. Four types get their description followed by a reason;
// the other values get a general sentence without a description. The limit of 6 cards is part of
// the wording and is not computed, so it has to be changed by hand if the rule changes.
std::string WhyNotOfType(DeckType type) {
  // The description is turned into a std::string first so that the reason can be appended with +.
  const auto after = [type](const char* reason) { return std::string(DeckDefinition::Description(type)) + reason; };
  switch (type) {
    case DeckType::COMBINATION:
      return after("すでに神駒以外が6体以上選択されているため、選択できません。");
    case DeckType::CONTROL:
      return after("すでに魔駒以外が6体以上選択されているため、選択できません。");
    case DeckType::BEATDOWN:
      return after("すでに竜駒以外が6体以上選択されているため、選択できません。");
    case DeckType::DECK:
      return after("現在選択されている駒では構成できないため選択できません。");
    default:
      return "デッキ属性制限のため選択できません。";
  }
}

// Both callers decide for themselves whether the rule is special. The flag controls two things
// here: the colour of the regulation and whether a footer is set.
Alert& ShowRule(const DeckKindInfoModel& info, bool isSpecial, const std::string& regulation, bool hasDetailButton,
                const CanvasAlert::Callback& callback) {
  // The detail entry gets its label only if the caller asks for it and the kind has a Url; if
  // either is missing, the label is empty. The entry reports POSITIVE, and opening the page is up
  // to the callback.
  const std::vector<AlertButton> buttons{
      {hasDetailButton && !info.Url.empty() ? "詳細ルール" : "", DARK_BROWN_1, AlertIndex::POSITIVE},
      AlertButton::Close()};
  Alert& alert = Alert::Create("デッキルール", isSpecial ? "<color=#a84800>" + regulation + "</color>" : regulation,
                               callback, buttons);
  // The note that HP/ATK corrections do not apply in practice battles depends on the deck kind
  // alone, even when the regulation comes from an area.
  const std::string practice = DeckDefinition::IgnoreElementCorrectionWithPracticeBattle(info.DeckKind())
                                   ? "練習バトルではHP/ATK補正は適用されません。\n"
                                   : "";
  // The practice note goes in front of the footer sentence, so it appears only for special rules;
  // for an ordinary deck no footer is set.
  if (isSpecial) alert.SetFooterMessage(practice + "上記デッキルールに沿ったデッキを組む必要があります。");
  return alert;
}

}  // namespace

namespace AlertsFactory {

// Only the cup deck is announced as paused; each other kind is titled as under maintenance. The
// message itself comes from the caller.
Alert& CreateDeckKindUnavailable(DeckKind deckKind, const std::string& message, const CanvasAlert::Callback& callback) {
  return Tell(deckKind == DeckKind::CUP ? "休止中" : "メンテナンス中", message, callback, "戻る");
}

Alert& CreatePracticeBattleDeckNotExist(const CanvasAlert::Callback& callback) {
  return Tell("", "このバトルに使うことができるデッキがありません。\n必要なデッキを作成してください。", callback,
              "戻る");
}

Alert& CreateRemoveDeckConfirm(const std::string& deckName, const CanvasAlert::Callback& callback) {
  return Ask("デッキ編成", deckName + "をクリアします。\nよろしいですか？", callback);
}

// The number is shown as given, with no shift from a zero-based index, so pass the one the player
// knows.
Alert& CreateInvalidDeckNo(int no, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", {INVALID_DECK_NO, no}, callback);
}

Alert& CreateCantEditDeckReasonMaxCostMax(const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", CANT_EDIT_DECK_REASON_COST_MAX, callback);
}

Alert& CreateCantEditDeckReasonBan(const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", CANT_EDIT_DECK_REASON_BAN, callback);
}

Alert& CreateCantSelectLeaderOnlyCard(const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", "リーダー以外に指定できない駒は2体以上選択することができません。", callback);
}

// limitCount is the largest number still allowed: with 3, the sentence says that no more than 3
// can be chosen.
Alert& CreateCantEditDeckReasonAuraLimit(int limitCount, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", {"オーラスキルは{0}枚より多く選択することができません。", limitCount}, callback);
}

// The sentence continues straight after ruleTitle with "more than", so the title has to end in the
// limit it stands for.
Alert& CreateCantEditDeckReasonRarityRule(const std::string& ruleTitle, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", ruleTitle + "より多く選択することができません。", callback);
}

Alert& CreateCantEditDeckLimitCardPairRule(const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", "同デッキ使用制限がかかっているため選択することができません。", callback);
}

Alert& CreateCantEditDeckReasonDeckType(DeckType deckType, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", WhyNotOfType(deckType), callback);
}

// The message is shown unchanged, so the caller supplies the whole sentence.
Alert& CreateInvalidDeckAssist(const std::string& message, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", message, callback);
}

Alert& CreateIncompleteDeckReasonCostOver(const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", INCOMPLETE_DECK_REASON_COSTOVER, callback);
}

Alert& CreateCantEditDeckReasonBusy(const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", CANT_EDIT_DECK_REASON_BUSY, callback);
}

Alert& CreateCantEditDeckReasonSameCardLimit(int sameCardLimit, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成",
              {"駒の使用制限数を超えるため追加できません。この駒は、{0}個まで使用可能です。", sameCardLimit}, callback);
}

Alert& CreateCantEditDeckReasonFull(int maxCount, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", {CANT_EDIT_DECK_REASON_FULL, maxCount}, callback);
}

Alert& CreateCantEditDeckReasonShortCard(int maxDeckCount, const CanvasAlert::Callback& callback) {
  return Tell("デッキ編成", {CANT_EDIT_DECK_REASON_SHORT_CARD, maxDeckCount}, callback);
}

Alert& CreateCantChangeLeader(const CanvasAlert::Callback& callback) {
  return Tell("リーダー変更", CANT_CHANGE_LEADER, callback);
}

// name is the oldest entry that is not a favourite, the one to be deleted to make room. The caller
// finds it beforehand and deletes it on a positive answer. If every entry is a favourite there is
// no such name, and CreateStockDeckAllFavorite is the alert to use.
Alert& CreateStockDeckMax(StockType stockType, bool isDeckSet, const std::string& name,
                          const CanvasAlert::Callback& callback) {
  return Ask(SaveAlertTitle(stockType, isDeckSet),
             stockType == StockType::RECIPE
                 ? "デッキ倉庫(デッキID)が最大数に達しています。お気に入りにしていない一番古い「" + name +
                       "」を削除してこのデッキIDを保存しますか？"
                 : "デッキ倉庫が最大数に達しています。お気に入りにしていない一番古いデッキ倉庫「" + name +
                       "」を削除してこのデッキを保存しますか?",
             callback);
}

// Nothing can be deleted automatically here, so the positive button offers the list instead of a
// replacement.
Alert& CreateStockDeckAllFavorite(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback) {
  return Ask(SaveAlertTitle(stockType, isDeckSet),
             stockType == StockType::RECIPE
                 ? "デッキ倉庫(デッキID)が全てお気に入りのデッキIDになっており削除できません。"
                 : "デッキ倉庫が全てお気に入りのデッキになっており削除できません。",
             callback, "一 覧", "閉じる");
}

// For RECIPE the body is the same for a single deck and a deck set; isDeckSet then matters only to
// the title.
Alert& CreateStockDeckSaved(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback) {
  return Tell(SaveAlertTitle(stockType, isDeckSet),
              stockType == StockType::RECIPE ? Words("このデッキIDをデッキ倉庫(デッキID)に保存しました。")
                                             : Words(isDeckSet ? "このデッキセットをデッキ倉庫に保存しました。"
                                                               : "このデッキをデッキ倉庫に保存しました。"),
              callback);
}

// The stored deck overwrites the one named by deckKind and deckName. Swapping the two names would
// announce the opposite direction.
Alert& CreateStockDeckLoad(const std::string& title, const std::string& deckKind, const std::string& deckName,
                           const std::string& stockDeckname, const CanvasAlert::Callback& callback) {
  return Ask(title,
             deckKind + "「" + deckName + "」をデッキ倉庫の「" + stockDeckname + "」デッキで上書きして読み込みますか？",
             callback);
}

// Though the title speaks of loading, the positive answer means deleting the stored deck, since
// none of its cards are owned. A callback shared with CreateStockDeckLoad would misread it.
Alert& CreateAllCardsUnposession(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback) {
  return Ask(StockDeckName(stockType, isDeckSet) + "を読込",
             "この" + StockDeckName(stockType, isDeckSet) +
                 "の駒を1枚も所持していないため、読み込むことができません。デッキを削除しますか？",
             callback, "削 除", "閉じる");
}

Alert& CreateStockDeckRemove(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback) {
  return Ask(StockDeckName(stockType, isDeckSet) + "削除",
             "この" + StockDeckName(stockType, isDeckSet) + "を削除しますか？", callback);
}

Alert& CreateCompleteStockDeckRemove(StockType stockType, bool isDeckSet, const CanvasAlert::Callback& callback) {
  return Tell(StockDeckName(stockType, isDeckSet) + "削除", "削除しました。", callback);
}

// Uses the kind's own regulation, and lets the deck kind decide whether it counts as special.
Alert& CreateDeckKindRule(const DeckKindInfoModel& info, bool hasDetailButton, const CanvasAlert::Callback& callback) {
  return ShowRule(info, DeckDefinition::IsSpecialDeck(info.DeckKind()), info.DeckRule.DeckRegulation, hasDetailButton,
                  callback);
}

// A rule for the area takes precedence and is shown as special whatever the deck kind. Without
// one, or with an empty regulation, the kind's own rule is shown. The null test has to stay in
// front of the access to DeckRegulation.
Alert& CreateBattleDeckRule(const DeckKindInfoModel& info, const DeckRuleModel* areaRule, bool hasDetailButton,
                            const CanvasAlert::Callback& callback) {
  if (!areaRule || areaRule->DeckRegulation.empty()) return CreateDeckKindRule(info, hasDetailButton, callback);
  return ShowRule(info, true, areaRule->DeckRegulation, hasDetailButton, callback);
}

// Returns a pointer, unlike its neighbours, because without a bundle name no alert is created at
// all. Otherwise the alert has no title or text, just the picture.
Alert* CreateTrialDeckDescription(const std::string& assetBundleName) {
  if (assetBundleName.empty()) return nullptr;
  Alert& alert = Alert::Create(std::nullopt, "");
  AlertBodies::AddPicture(alert, AssetNameTable::TrialDeck(assetBundleName));
  return &alert;
}

// The callback receives 0 for copying and 1 for copying and sharing, and has to do both itself.
// The recipe goes into a text area, so the message stays empty.
Alert& CreateDeckRecipeCreateAlert(const std::string& deckRecipe, const CanvasAlert::Callback& callback) {
  const std::vector<AlertButton> buttons{
      {"デッキIDをコピー", DARK_BROWN_1, 0}, {"コピーしてシェア", DARK_BROWN_1, 1}, AlertButton::Close()};
  Alert& alert = Alert::Create("デッキIDを発行", "", callback, buttons);
  AlertBodies::AddTextArea(alert, deckRecipe);
  return alert;
}

// The field opens with the current name in it. The limit of 10 stands in the text and in
// characterLimit, so change both together.
InputAlert& CreateChangeDeckName(const std::string& deckType, const std::string& deckName,
                                 const InputAlert::Callback& callback) {
  return InputAlert::Create(deckType + "名変更", "新しい" + deckType + "名を入力してください。(10文字以内)",
                            {.text = deckName, .characterLimit = 10}, "保存", callback);
}

// Placeholder {0} takes the deck's name and {1} the warehouse it goes to, with RECIPE naming the
// one for deck IDs.
InputAlert& CreateInputStockDeckComment(StockType stockType, bool isDeckSet, const std::string& name,
                                        const InputAlert::Callback& callback) {
  const Words message("「{0}」\nをコメントを付けて{1}に保存できます。(30文字以内)", name,
                      stockType == StockType::RECIPE ? "デッキ倉庫(デッキID)" : "デッキ倉庫");
  InputAlert& alert = InputAlert::Create(SaveAlertTitle(stockType, isDeckSet), message.Text(),
                                         {.characterLimit = 30, .height = 200}, "保 存", callback);
  // The favourite check box is added once the alert exists, because Create takes only the text
  // field.
  alert.AddCheckBox("お気に入りにする");
  return alert;
}

// The 30 is passed twice, for the sentence and for the field, so that the stated limit is the one
// enforced.
InputAlert& CreateStockDeckChangeComment(const InputAlert::Callback& callback) {
  return InputAlert::Create("コメント変更", Words(STOCK_DECK_COMMENT_CHANGE, 30).Text(),
                            {.characterLimit = 30, .height = 260}, "保 存", callback);
}

InputAlert& CreateStockDeckRecipeNameAlert(const InputAlert::Callback& callback) {
  return InputAlert::Create("デッキ保存", "デッキ倉庫(デッキID)に保存するデッキ名を入力してください。\n(10文字以内)",
                            {.placeholder = "デッキID", .characterLimit = 10}, "保存", callback);
}

// The limit of 50 is not mentioned in the text, unlike in the other input dialogs here.
InputAlert& CreateInputDeckIdAlert(const InputAlert::Callback& callback) {
  return InputAlert::Create("デッキIDを読込", "デッキIDを入力してください。", {.characterLimit = 50, .height = 260},
                            "読込", callback);
}

}  // namespace AlertsFactory

}  // namespace game
