/*
 * Builds alerts with pictures in them: rewards, a stamp, a card, a gift or the chosen gacha
 * pick-up. The coroutines await a thumbnail template behind a dimmed screen before they make the
 * alert, so a load that throws leaves no half-built alert. The template is then cloned into a node
 * of a row or header, a thumbnail component is added to the clone, and it is initialized before it
 * is given its data. A friend request goes on without its picture when the load fails, and a gacha
 * confirmation without a pick-up loads nothing.
 */
#include "game/ui/thumbnails/thumbnail_alerts.h"

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/base/scene_objects.h"
#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/profile/stamps.h"
#include "game/models/shared/shared_records.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/ui/alerts/alert_forms.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/thumbnails/profile_cells.h"
#include "game/ui/widgets/overlays/dialogs.h"

namespace game {

AlertShade::AlertShade() {
  AlertCanvas::ShowBackground();
}

// The background is shared with the alerts themselves, so it stays while one is active; hiding it
// here would take it away from that alert.
AlertShade::~AlertShade() {
  if (!CanvasAlert::IsActive()) AlertCanvas::HideBackground();
}

// The caller gets a template or an exception, never null: a load that reports no error but yields
// no template throws as well.
Task<std::shared_ptr<SceneTemplate>> AlertPictures::LoadBehindShade(AssetName name) {
  // As a named local it lives in the coroutine's frame through the wait; a temporary would end,
  // and lift the dimming, before the load begins.
  const AlertShade shade;
  const auto load = AssetBundleLoader::Load(name, true);
  co_await load;
  auto original = load->HasError() ? nullptr : load->GetAsset<SceneTemplate>();
  if (original) co_return original;
  throw std::runtime_error("The template " + name.Asset + " did not load: " + load->error());
}

SceneObject& AlertPictures::CopyInto(SceneObject& place, const SceneTemplate& original) {
  SceneObject& copy = original.Object().Clone(&place);
  // The clone comes with the layer of its template and takes that of its new place instead. It is
  // activated last, so that it shows even if the template was stored inactive.
  EngineUtils::SetLayer(copy, place.layer);
  copy.SetActive(true);
  return copy;
}

namespace {

// A plain function and no coroutine: the name is turned into an AssetName before it returns, so a
// temporary string may be passed.
Task<std::shared_ptr<SceneTemplate>> LoadBehindShade(const std::string& thumbnailName) {
  return AlertPictures::LoadBehindShade(AssetNameTable::Thumbnail(thumbnailName));
}

// A row of the alert with those words; the result is the copy of the thumbnail in it.
SceneObject& AddRow(Alert& alert, const SceneTemplate& thumbnail, std::string words) {
  // The row's template must have both nodes, "Words" and "Place", as the results are used without
  // a check.
  auto& row = alert.AddBody("AlertThumbnailRow").GetOrAddComponent<UIContainer>();
  row.GetObject<CanvasText>("Words")->text = std::move(words);
  return AlertPictures::CopyInto(*row.GetObject("Place"), thumbnail);
}

// Goes on top of the alert's body. One template serves both cases: a group shows its name and the
// card under "Group", a single card uses the outer "Place" and "Group" is switched off.
void AddPickUpHeader(Alert& alert, const SceneTemplate& original, const GachaPickUp& pickUp) {
  const bool isGroup = pickUp.GroupCount > 0;
  const SceneObject& header = alert.AddBodyTop("GachaPickUpConfirmHeader");
  header.Find("SubTitle/Text")->GetComponent<CanvasText>()->text = isGroup ? pickUp.PSGroupingName : "選択されている駒";
  header.Find("Group")->SetActive(isGroup);
  // One is taken off for the card on show, so a GroupCount of 5 reads 他4体. Without a group the
  // text is still written, but its parent is inactive.
  header.Find("Group/RemainCount")->GetComponent<CanvasText>()->text = "他" + NumberText(pickUp.GroupCount - 1) + "体";
  auto& thumbnail =
      AlertPictures::CopyInto(*header.Find(isGroup ? "Group/Place" : "Place"), original).AddComponent<CardThumbnail>();
  thumbnail.Initialize(false, nullptr);
  thumbnail.Display(*pickUp.PSChara, CardSort::GETTIME);
}

// An opened gift tells only when it was received; one that is not opened tells when it was given
// and until when it can be taken.
std::string GiftDates(const ImmutableGiftModel& gift) {
  const auto text = [](double time) { return DateTimeUtils::Format24LongFromUnixTime(time, true); };
  if (gift.IsOpen()) return "受取日時: " + text(gift.OpenTime);
  // A negative ExpireTime means no limit and reads なし. Otherwise 1000 is taken off before
  // formatting: 1700000000000 is shown as the time 1699999999000.
  return "配布日時: " + text(gift.ReceiveTime) +
         "\n受取期限: " + (gift.ExpireTime < 0 ? "なし" : text(gift.ExpireTime - 1000));
}

// Shared by the reward and gift alerts. A reward without an Item still gets its row and thumbnail,
// with no description beside it.
void AddReward(Alert& alert, const SceneTemplate& original, const ImmutableRewardModel& reward, bool withAmount) {
  std::string words = reward.Item ? RewardExtentions::TruncatedDescription(*reward.Item) : "";
  if (const auto* item = reward.ToItem<EvolutionItemReward>(); item && item->EvoItem) {
    words += "\n<color=#b9852c>";
    // At most ten stars, so a Rarity of 12 shows 10; a Rarity of 0 leaves the second line empty.
    for (int i = 0; i < std::min(item->EvoItem->Rarity, 10); ++i) words += "★";
    words += "</color>";
  }
  auto& thumbnail = AddRow(alert, original, std::move(words)).AddComponent<RewardThumbnail>();
  thumbnail.Initialize(withAmount, true, reward.Type != RewardType::CARD, nullptr);
  thumbnail.Display(reward, false);
}

}  // namespace

// The arguments are taken by value because they are read after the wait, when the caller's own may
// be gone. look.se is only a view, so its characters must live at least until the alert is made.
Task<Handle<Alert>> RewardAlert::CreateAsync(std::string title, std::vector<ImmutableRewardModel> rewards, Look look,
                                             CanvasAlert::Callback callback) {
  const auto original = co_await LoadBehindShade("RewardThumbnail");
  Alert& alert = Alert::Create(title, look.message, std::move(callback));
  alert.SE = look.se;
  alert.Object().GetOrAddComponent<UIContainer>().GetObject<CanvasText>("Title")->fontSize = look.titleSize;
  // One row for each reward, in the given order and with duplicates kept; an empty list leaves the
  // message alone.
  for (const ImmutableRewardModel& reward : rewards) AddReward(alert, *original, reward, look.withAmount);
  co_return &alert;
}

Task<Handle<Alert>> StampGetAlert::CreateAsync(std::string stampName, StampModel stamp,
                                               CanvasAlert::Callback callback) {
  const auto original = co_await LoadBehindShade("StampThumbnail");
  // The sentence takes the name as HtmlUtils returns it, while the row below the message gets
  // stampName as it is.
  const std::string words = HtmlUtils::StampName("スタンプ「" + stampName + "」");
  Alert& alert = Alert::Create("スタンプ獲得", "クリア報酬として" + words + "を獲得しました。", std::move(callback));
  auto& thumbnail = AddRow(alert, *original, stampName).AddComponent<StampThumbnail>();
  thumbnail.Initialize(nullptr);
  thumbnail.UpdateStamp(stamp);
  co_return &alert;
}

Task<Handle<Alert>> FriendApply::CreateAsync(std::string username, int wonCount, std::string leaderAssetId,
                                             Tribe tribe) {
  std::shared_ptr<SceneTemplate> original;
  // The picture is an extra here: a failed load is reported and original stays null, which leads
  // to the text form below. Exceptions of other types still end the task.
  try {
    original = co_await LoadBehindShade("CardThumbnail");
  } catch (const std::runtime_error& error) {
    ReportException(error);
  }
  Alert& alert = Alert::Create("このプレイヤーに\n戦友申請しますか？", "", AlertLabel::POSITIVE, AlertLabel::NEGATIVE);
  const std::string words = username + "\n" + NumberText(wonCount) + "勝";
  // Name and wins go into the message when there is no row to hold them, be it for a failed load
  // or a player without a leader card; otherwise the message stays empty and the row carries them.
  if (!original || leaderAssetId.empty()) {
    alert.SetMessage(words);
    co_return &alert;
  }
  auto& thumbnail = AddRow(alert, *original, words).AddComponent<CardThumbnail>();
  thumbnail.Initialize(false, nullptr);
  thumbnail.Display(leaderAssetId, tribe);
  co_return &alert;
}

Task<Handle<Alert>> CardConfirmAlert::CreateAsync(std::string title, std::string message, MetaCard card,
                                                  bool statusHidden, std::vector<AlertButton> buttons,
                                                  CanvasAlert::Callback callback) {
  const auto original = co_await LoadBehindShade("CardThumbnail");
  Alert& alert = Alert::Create(title, message, std::move(callback), buttons);
  auto& thumbnail = AddRow(alert, *original, card->Name_JP).AddComponent<CardThumbnail>();
  thumbnail.Initialize(false, nullptr);
  thumbnail.Display(card->AssetId, card->Tribe);
  thumbnail.SetStatusHidden(statusHidden);
  co_return &alert;
}

// Only prepares the buttons and hands on the task of the other overload, with the card's status
// not hidden. The buttons are copied into that call's parameter, so the local list may end here.
Task<Handle<Alert>> CardConfirmAlert::CreateAsync(std::string title, std::string message, MetaCard card,
                                                  std::string positiveLabel, std::string negativeLabel,
                                                  CanvasAlert::Callback callback) {
  const std::vector<AlertButton> buttons{
      AlertButton::Close(std::move(negativeLabel)),
      {std::move(positiveLabel), AlertButtonStyle::DARK_BROWN_2, AlertIndex::POSITIVE}};
  return CreateAsync(std::move(title), std::move(message), std::move(card), false, buttons, std::move(callback));
}

Task<Handle<Alert>> GiftAlert::CreateAsync(ImmutableGiftModel gift, CanvasAlert::Callback callback) {
  const auto original = co_await LoadBehindShade("RewardThumbnail");
  std::vector<AlertButton> buttons{AlertButton::Close()};
  // An opened gift has nothing left to receive, so it gets the closing button alone.
  if (!gift.IsOpen()) buttons.push_back({"受 取", AlertButtonStyle::DARK_BROWN_2, AlertIndex::POSITIVE});
  Alert& alert = Alert::Create(gift.Title, GiftDates(gift), std::move(callback), buttons);
  AddReward(alert, *original, gift.Reward, false);
  co_return &alert;
}

Task<Handle<Alert>> AlertsFactory::CreateGachaPickUpConfirmAlert(std::optional<GachaPickUp> pickUp, std::string title,
                                                                 std::string message, CanvasAlert::Callback callback) {
  // With no card to show there is no need of a template, so the plain question appears without a
  // wait and cannot fail on a load.
  if (!pickUp) co_return &AlertForms::Ask(title, message, callback);
  const auto original = co_await LoadBehindShade("CardThumbnail");
  Alert& alert = AlertForms::Ask(title, message, callback);
  AddPickUpHeader(alert, *original, *pickUp);
  co_return &alert;
}

Task<Handle<Alert>> AlertsFactory::CreateConfirmPremiumGacha(int requiredPrice, const std::string& gachaTicketName,
                                                             std::optional<GachaPickUp> pickUp,
                                                             CanvasAlert::Callback callback) {
  using AlertForms::Words;
  // The text is complete before the task is returned, so the names passed by reference need not
  // outlive this call.
  const Words message = gachaTicketName.empty()
                            ? Words(AlertForms::PREMIUM_GACHA_CONFIRM, requiredPrice)
                            : Words(AlertForms::TICKET_GACHA_CONFIRM, gachaTicketName, requiredPrice);
  return CreateGachaPickUpConfirmAlert(std::move(pickUp), "ガチャ確認", message.Text(), std::move(callback));
}

Task<Handle<Alert>> AlertsFactory::CreateConfirmEventCoinGacha(const std::string& eventCoinName, int requireEventCoin,
                                                               std::optional<GachaPickUp> pickUp,
                                                               CanvasAlert::Callback callback) {
  const AlertForms::Words message(AlertForms::EVENTCOIN_GACHA_CONFIRM, eventCoinName, requireEventCoin);
  return CreateGachaPickUpConfirmAlert(std::move(pickUp), "ガチャ確認", message.Text(), std::move(callback));
}

}  // namespace game
