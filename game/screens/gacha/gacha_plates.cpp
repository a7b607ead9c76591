/*
 * Lays the gachas out as a scrolling column of plates and builds each plate when it first comes
 * near the window. Show picks a template for each gacha and computes heights and positions without
 * cloning anything; OnUpdate then clones what is near through Build, and later just switches it on
 * and off. Plate knows a single gacha: its Has decides which parts count, both for Height and for
 * Fill, so the reserved room and the visible parts agree. Show has to come first, as the other
 * methods work on the entries it leaves.
 */
#include "game/screens/gacha/gacha_plates.h"

#include <algorithm>
#include <array>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/gacha/gacha_bingo.h"
#include "game/models/gacha/pick_up.h"
#include "game/services/assets/asset_name.h"
#include "game/ui/chrome/banner_view.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_paging.h"

namespace game {
namespace {

constexpr float GAP = 20;      // between two plates
constexpr float MARGIN = 400;  // beyond the window, in which plates are built already
const Color SALE = Color::FromHex(0xFF8AB4);

// The name must be that of a node under "Plates", otherwise Show leaves the gacha out. The first
// three questions go before the type: a gacha with FromTime gets the special plate while it is
// locked and the anniversary one once UnlockTime has nothing more to give.
std::string TemplateOf(const GachaModel& gacha, double now) {
  if (gacha.IsStartGacha) return "GachaTopStartPlate";
  if (gacha.Game) return "GachaTopPremiumSpecialPlate";
  if (gacha.FromTime)
    return gacha.UnlockTime(now) ? "GachaTopEventCoinSpecialPlate" : "GachaTopEventCoinAnnivMiraclePlate";
  // Miracle beats Special: a PREMIUM gacha with both gets "GachaTopPremiumMiraclePlate".
  const std::string kind = gacha.IsMiracle() ? "MiraclePlate" : gacha.Special ? "SpecialPlate" : "Plate";
  switch (gacha.Type) {
    case GachaType::GOLD:
      return "GachaTopClassPlate";
    case GachaType::BONUSGOLD:
      return "GachaTopBonusGoldPlate";
    case GachaType::PREMIUM:
      return "GachaTopPremium" + kind;
    case GachaType::EVENTCOIN:
      return "GachaTopEventCoin" + kind;
    default:
      return "";
  }
}

// One plate: which parts it has, and what they say.
class Plate {
 public:
  // Enough for Has and Height. What needs the cloned nodes has to wait for Fill.
  Plate(Gacha gacha, EventCoin coin, double now) : gacha_(std::move(gacha)), coin_(std::move(coin)), now_(now) {}

  // The nodes that a plate always has, and those that this one needs.
  bool Has(std::string_view part) const {
    // A name not listed below counts as present. A new optional node therefore needs its own line
    // here, or it takes up room and shows on each plate whose template has it.
    const GachaModel& gacha = *gacha_;
    const bool isGame = gacha.Game && !gacha.Game->IsGacha, isLocked = gacha.UnlockTime(now_).has_value();
    // A locked miracle gacha has no faces yet, so it passes for an ordinary one and gets the lock.
    const bool hasFaces = gacha.IsMiracle() && !isLocked;
    const bool isDrawn = !isGame && !hasFaces;  // with the buttons of an ordinary gacha, or its lock
    if (part == "Banner") return !gacha.Banners.empty();
    if (part == "BingoBanner") return isDrawn && gacha.Bingo && !gacha.Bingo->Banner1URL.empty();
    if (part == "Circular") return isDrawn && gacha.Circular.IsCircularConfirm();
    // Zero draws are still worth a line; a negative count hides it.
    if (part == "MessageLarge") return isDrawn && gacha.ExecTimes >= 0;
    if (part == "BalloonMessage") return isDrawn && gacha.GachaTicket && gacha.GachaTicket->GachaTicketStep;
    if (part == "Recommend") return isDrawn && !gacha.RecommendCards.empty();
    if (part == "PickUp") return isDrawn && (gacha.PSCharaList || gacha.PSGroupList);
    // A coin is shown on game and face plates as well, a ticket on ordinary ones alone.
    if (part == "Holding") return coin_ || (isDrawn && gacha.GachaTicket);
    if (part == "Lock") return isDrawn && isLocked;
    // The row goes when both buttons are disabled. With one disabled it stays, and ShowButtons
    // hides that button.
    if (part == "Buttons") return isDrawn && !isLocked && !(gacha.Disable_1 && gacha.Disable_11);
    if (part == "Faces") return hasFaces;
    if (part == "Game") return isGame;
    // Zero is shown, as the words that nothing is left today. A negative number hides the line.
    if (part == "RemainTimeText") return isDrawn && gacha.GachaTodayRemainTimes() >= 0;
    return true;
  }

  // Does the layout group's sum on the template, before there is a copy. It starts one spacing
  // short, as n parts have n - 1 gaps: with padding 10 + 10, spacing 8 and parts of 100 and 50 it
  // is 12 + 108 + 58 = 178.
  float Height(const SceneObject& original) const {
    const auto& column = *original.GetComponent<LayoutGroup>();
    float height = column.padding.top + column.padding.bottom - column.spacing;
    for (SceneObject* part : original.Children())
      if (Has(part->name)) height += RectOf(*part).sizeDelta.y + column.spacing;
    return height;
  }

  // The three pointers are borrowed for this call, and Build uses a temporary Plate. Handlers set
  // here must therefore copy the gacha and the action they need and never capture this.
  void Fill(SceneObject& plate, const GachaPlateActions& actions, const SceneObject& cardTemplate) {
    plate_ = &plate;
    actions_ = &actions;
    cardTemplate_ = &cardTemplate;
    for (SceneObject* part : plate.Children()) part->SetActive(Has(part->name));
    SetText("Head/Name", gacha_->Name);
    OnTap("Head/DetailButton", [gacha = gacha_, show = actions.showDetail] { show(gacha); });
    NodeAt(plate, "Head/DetailButton").SetActive(!gacha_->DescriptionURL.empty());
    ShowBanners();
    ShowWords();
    if (Has("BingoBanner")) {
      NodeAt<MaterialImage>(plate, "BingoBanner/Picture").Load(gacha_->Bingo->Banner1URL);
      OnTap("BingoBanner", [gacha = gacha_, show = actions.showBingo] { show(gacha); });
    }
    if (Has("Recommend")) {
      for (size_t i = 0; i < gacha_->RecommendCards.size(); ++i)
        AddCard("Recommend/Charas", gacha_->RecommendCards[i], static_cast<int>(i), 0.62f);
    }
    // Asks for the list itself, not for Has("PickUp"), so the cards are also made on plates where
    // that part is hidden.
    if (gacha_->PSCharaList) ShowPickUps(*gacha_->PSCharaList);
    if (gacha_->PSGroupList) ShowPickUps(*gacha_->PSGroupList);
    if (Has("Holding")) ShowHolding();
    if (Has("Buttons")) ShowButtons();
    if (Has("Faces")) ShowFaces();
    if (Has("Game")) OnSelect("Game/Play", 0);
  }

 private:
  void SetText(std::string_view path, std::string words) const {
    NodeAt<CanvasText>(*plate_, path).text = std::move(words);
  }
  void OnTap(std::string_view path, std::function<void()> action) const {
    NodeAt<Button>(*plate_, path).onClick = std::move(action);
  }
  void OnSelect(std::string_view path, int button) const {
    OnTap(path, [gacha = gacha_, button, select = actions_->select] { select(gacha, button); });
  }

  void ShowBanners() const {
    auto& banners = NodeAt<UIBannerView>(*plate_, "Banner");
    // A tap on a banner does nothing; the page of a movie that ends is reported through movieLeft.
    banners.Show(gacha_->Banners, [](int) {});
    banners.movieLeft = [gacha = gacha_, ended = actions_->movieEnded](int page) { ended(gacha, page); };
  }

  void ShowWords() const {
    constexpr double A_SECOND = 1000;
    // Set just where the lock is shown. A face or game plate gets the duration text instead.
    const std::optional<double> unlock = Has("Lock") ? gacha_->UnlockTime(now_) : std::nullopt;
    if (unlock) {
      SetText("Message", DateTimeUtils::Format24LongFromUnixTime(*unlock, true) + " 開始！");
      // Reckoned from the time given to Show and written once, so the text does not count down
      // while the plate stands.
      SetText("Lock/LockText", TimeTo(*unlock - now_));
    } else {
      SetText("Message", DateTimeUtils::CreateDurationText(gacha_->ToTime, "開催期間", "まで", -A_SECOND));
    }
    // This line, the next one and RemainTimeText are written even where Has hides the node; the
    // balloon's texts are not.
    SetText("Circular", gacha_->Circular.CircularConfirmText());
    SetText("MessageLarge", "引いた回数：" + NumberText(gacha_->ExecTimes) + "回");
    if (Has("BalloonMessage")) {
      SetText("BalloonMessage/BalloonText", gacha_->BalloonText);
      SetText("BalloonMessage/FirstGetTimeText",
              "権利を得た日時:" + DateTimeUtils::Format24LongFromUnixTime(gacha_->GachaTicket->FirstGetTime, true));
    }
    const int rest = gacha_->GachaTodayRemainTimes();
    const std::string words =
        rest < 1 ? "今日はもう引けません" : "今日はあと<color=#e6b720ff>" + NumberText(rest) + "回</color>引けます";
    SetText("RemainTimeText", words + "<color=#9b9683>" + gacha_->ResetTimeDesc + "</color>");
  }

  // Takes the largest unit that fits and drops the rest: 90,000,000 ms (25 hours) reads as 1 day,
  // 5,400,000 ms (an hour and a half) as 1 hour. Below a minute, or once the time is past, it says
  // that the start is near.
  static std::string TimeTo(double milliseconds) {
    constexpr std::pair<double, std::string_view> UNITS[] = {{86'400'000, "日"}, {3'600'000, "時間"}, {60'000, "分"}};
    for (const auto& [length, unit] : UNITS) {
      if (milliseconds >= length)
        return Format("あと<color=#ffc600ff><size=44>{0}{1}</size></color>で開始！！",
                      {NumberText(static_cast<int>(milliseconds / length)), unit});
    }
    return "まもなく開始！！";
  }

  // Puts a copy of the card template at the given place in the row. The index is also what
  // selectCard receives, so it must be the card's position in the list it came from.
  SceneObject& AddCard(std::string_view place, const MetaCard& card, int index, float scale) const {
    SceneObject& copy = cardTemplate_->Clone(&NodeAt(*plate_, place));
    copy.SetActive(true);
    auto& thumbnail = copy.GetOrAddComponent<CardThumbnail>();
    const Handle<CardThumbnail> tapped(&thumbnail);
    thumbnail.Initialize(false, [gacha = gacha_, index, tapped, select = actions_->selectCard](const IndexPath&) {
      // True for a long touch. An empty handle counts as a short one.
      select(gacha, index, tapped && tapped->UIButton().IsLongTouch());
    });
    thumbnail.Display(*card, CardSort::GETTIME);
    thumbnail.AnchorLeftTop();
    // CARD_WIDTH is the step between cards at scale 0.62, and other scales widen it in proportion:
    // at 0.7 the step is about 169, so card 2 stands at about 339.
    RectOf(copy).SetAnchoredPosition({static_cast<float>(index) * CARD_WIDTH * scale / 0.62f, 0, 0});
    copy.transform.SetLocalScale({scale, scale, 1});
    return copy;
  }

  // Serves characters and groups alike. A list needs Top, IsSelected and Count, and its elements a
  // CardOf overload.
  template <class List>
  void ShowPickUps(const List& list) const {
    constexpr float SCALE = 0.7f;
    const auto top = list.Top();
    SceneObject& mark = NodeAt(*plate_, "PickUp/Select");
    for (size_t i = 0; i < top.size(); ++i) {
      SceneObject& thumbnail = AddCard("PickUp/Charas", CardOf(*top[i]), static_cast<int>(i), SCALE);
      // With no selected card among the top ones, the mark stays as the template has it.
      if (!list.IsSelected(*top[i])) continue;
      // The mark joins the cards' parent as first child. Its anchors and pivot go to the top left
      // before it takes over the card's position, which is measured from there.
      mark.SetParent(thumbnail.Parent(), false);
      mark.SetSiblingIndex(0);
      mark.SetActive(true);
      RectOf(mark).SetAnchors({0, 1}, {0, 1});
      RectOf(mark).pivot = {0, 1};
      RectOf(mark).SetAnchoredPosition(RectOf(thumbnail).AnchoredPosition());
    }
    // Those that found no place in the row: 12 in the list with 5 on top leave 7. At 0 the node is
    // hidden.
    const int others = list.Count() - static_cast<int>(top.size());
    SceneObject& count = NodeAt(*plate_, "PickUp/Count");
    count.SetActive(others > 0);
    auto& words = NodeAt<CanvasText>(*plate_, "PickUp/Count");
    // The node's own text is the pattern, and filling it uses up the placeholder. This works once
    // per copy, which is enough as Build fills a plate once.
    words.text = Format(words.text, {NumberText(others)});
    OnTap("PickUp/SelectButton", [gacha = gacha_, choose = actions_->choosePickUp] { choose(gacha); });
  }
  // Both return a reference into the model, so no card is copied.
  static const MetaCard& CardOf(const PSCharaModel& character) { return character.PSChara; }
  static const MetaCard& CardOf(const PSGroupModel& group) { return group.PSChara(); }

  // The coin goes before the ticket, and with neither nothing is loaded. There are two paths
  // because a price has a separate picture for each, while the holding has one for both.
  void LoadCurrency(std::string_view coinPath, std::string_view ticketPath) const {
    if (coin_) {
      const AssetName name = AssetNameTable::EventCoinIcon(coin_->EventCoinId, "s");
      NodeAt<MaterialImage>(*plate_, coinPath).Load(name.Bundle, name.Asset);
    } else if (gacha_->GachaTicket) {
      const AssetName name = AssetNameTable::GachaTicket(gacha_->GachaTicket->GachaTicketDesign);
      NodeAt<MaterialImage>(*plate_, ticketPath).Load(name.Bundle, name.Asset);
    }
  }

  // Needs a coin or a ticket, which Has("Holding") has made sure of. A negative number of tickets
  // is shown as 0.
  void ShowHolding() const {
    LoadCurrency("Holding/Plate/Picture", "Holding/Plate/Picture");
    SetText("Holding/Plate/Name", coin_ ? coin_->CoinName : gacha_->GachaTicket->GachaTicketName);
    SetText("Holding/Plate/Number",
            GroupedText(coin_ ? coin_->EventCoin : std::max(0, gacha_->GachaTicket->GachaTicket)));
  }

  // Serves the ordinary buttons and the faces; the button is a path within the plate.
  void ShowPrice(const std::string& button, int price, bool isSale, bool isTicket) const {
    const std::string path = button + "/Price";
    // The first that holds wins, so something free has no icon and a ticket goes before a coin.
    // Except for the empty one, the names must match the children of "Icon", as the loop below
    // compares them.
    const std::string_view icon = price == 0                           ? ""
                                  : isTicket                           ? "ticket"
                                  : coin_                              ? "coin"
                                  : gacha_->Type == GachaType::PREMIUM ? "star"
                                  : gacha_->Type == GachaType::UNKNOWN ? ""
                                                                       : "gold";
    for (SceneObject* picture : NodeAt(*plate_, path + "/Icon").Children()) picture->SetActive(picture->name == icon);
    if (icon == "coin" || icon == "ticket") LoadCurrency(path + "/Icon/coin", path + "/Icon/ticket");
    // Not each button has this node. Without it a price of 0 is written as a number.
    SceneObject* free = plate_->Find(path + "/Free");  // a word in the number's place
    const bool isWord = free && price == 0;
    if (free) free->SetActive(isWord);
    SetText(path + "/Number", isWord ? "" : GroupedText(price));
    // Colours whichever of the two is visible.
    if (isSale) NodeAt<CanvasText>(*plate_, path + (isWord ? "/Free" : "/Number")).color = SALE;
    NodeAt(*plate_, button + "/Highlight").SetActive(isSale);
  }

  // Those that hold take turns. What the plate has no words for is not promised.
  struct Balloon {
    std::string name;
    std::string number{};  // as it was sent, within the balloon's words
  };
  // Switches on the balloons asked for and removes the rest. It tells them apart by their active
  // state, so those in the template have to be inactive to begin with.
  void ShowBalloons(const std::string& button, const std::vector<Balloon>& balloons) const {
    SceneObject& place = NodeAt(*plate_, button + "/Balloons");
    int count = 0;
    for (const Balloon& shown : balloons) {
      SceneObject* balloon = place.Find(shown.name);
      // Skipped before it is counted, so a missing balloon cannot set off the blinking.
      if (!balloon) continue;
      ++count;
      balloon->SetActive(true);
      auto& words = NodeAt<CanvasText>(*balloon, "Label");
      words.text = Format(words.text, {shown.number});
    }
    // Goes through a copy of the children, since DestroyNow changes the list itself.
    for (SceneObject* balloon : std::vector(place.Children().begin(), place.Children().end())) {
      if (!balloon->ActiveSelf()) balloon->DestroyNow();  // else they would have their turns
    }
    // A single balloon stays lit; turns need at least two.
    if (count > 1) place.AddComponent<BlinkChildren>().Setup();
  }

  void ShowButtons() const {
    const GachaModel& gacha = *gacha_;
    const std::string row = "Buttons/Row/";
    if (gacha.IsSummervacationGacha) {
      SetText(row + "Button1/Label", "答えは ①");
      SetText(row + "Button2/Label", "答えは ②");
    }
    const bool isSale1 = gacha.IsSalePriceNow_1();
    // No answer to a question looks better than the other.
    const bool isSale10 = !gacha.IsSummervacationGacha && (gacha.IsFreeNow_11() || gacha.IsSalePriceNow_11());
    ShowPrice(row + "Button1", gacha.GetRequiredPrice(1), isSale1, gacha.UseGachaTicket_1);
    ShowPrice(row + "Button2", gacha.GetRequiredPrice(10), isSale10, gacha.UseGachaTicket_11);
    // Sale, Special and, on the second button, IsSConfirm each suffice for this node.
    NodeAt(*plate_, row + "Button1/Special").SetActive(isSale1 || gacha.Special);
    NodeAt(*plate_, row + "Button2/Special").SetActive(isSale10 || gacha.Special || gacha.IsSConfirm);

    std::vector<Balloon> one, ten;
    // Within each if and else pair one balloon at most is added: the daily limit hides the daily
    // sale, a confirmed draw hides the sale count, and a draw that is free now hides the time to
    // the next free one.
    if (gacha.GachaLimitPerDay == 1)
      one.push_back({"DayLimit"});
    else if (gacha.IsSalePriceNow_1() && !gacha.IsStartGacha)
      one.push_back({"DaySale", NumberText(gacha.DaySalePrice)});
    if (gacha.IsSConfirm)
      ten.push_back({"Confirm" + NumberText(gacha.SConfirmType)});
    else if (gacha.IsSalePriceNow_11() && gacha.SaleCount_11 > 0)
      ten.push_back({"Sale", NumberText(gacha.SaleCount_11)});
    if (gacha.BagUp && gacha.BagUp->Up > 1)
      ten.push_back({"BagUp" + NumberText(gacha.BagUp->UpType), NumberText(gacha.BagUp->Up)});
    if (gacha.IsFreeNow_11())
      ten.push_back({"Free"});
    else if (gacha.TimeToFree_11 > 0)
      ten.push_back({"FreeTimeTo", NumberText(gacha.TimeToFree_11)});
    // Goes to the single draw, or to the second button if the first is disabled and would hide it.
    if (gacha.Game) (gacha.Disable_1 ? ten : one).push_back({"RemainCount", NumberText(gacha.Game->SpinRemainCount)});

    // The position in this array is the number handed to select, so the order must stay: 0 for one
    // draw, 1 for ten.
    const struct {
      std::string path;
      bool isDisabled;
      int times;
      const std::vector<Balloon>& balloons;
    } buttons[] = {{row + "Button1", gacha.Disable_1, 1, one}, {row + "Button2", gacha.Disable_11, 10, ten}};
    for (int i = 0; i < 2; ++i) {
      NodeAt(*plate_, buttons[i].path).SetActive(!buttons[i].isDisabled);
      // Disabled hides a button; a used up limit leaves it in sight but dead.
      NodeAt<Button>(*plate_, buttons[i].path).interactable = gacha.AvailableGacha(buttons[i].times);
      ShowBalloons(buttons[i].path, buttons[i].balloons);
      OnSelect(buttons[i].path, i);
    }
  }

  // Each button draws the gacha of its own face.
  void ShowFaces() const {
    for (SceneObject* face : NodeAt(*plate_, "Faces/Row").Children()) face->SetActive(false);
    // The value names the node, the position is what select gets. With faces 2 and 5, nodes "2"
    // and "5" are shown, and a tap on "5" selects 1.
    for (size_t i = 0; i < gacha_->MiracleFaces.size(); ++i) {
      const std::string path = "Faces/Row/" + NumberText(gacha_->MiracleFaces[i]);
      NodeAt(*plate_, path).SetActive(true);
      ShowPrice(path, gacha_->GetRequiredPrice(1), false, false);
      OnSelect(path, static_cast<int>(i));
    }
  }

  static constexpr float CARD_WIDTH = 150;
  Gacha gacha_;
  EventCoin coin_;
  double now_;
  // Null until Fill, so Has and Height must not touch them: Show calls Height on a Plate that is
  // never filled.
  SceneObject* plate_ = nullptr;
  const GachaPlateActions* actions_ = nullptr;
  const SceneObject* cardTemplate_ = nullptr;
};

}  // namespace

// Call it once per view: entries are added to those already there. The time given is kept and used
// for plates built much later, so their parts fit the heights reckoned here.
void GachaTopPlatesView::Show(const GachaListModel& list, double now, const SceneObject& cardTemplate,
                              GachaPlateActions actions) {
  now_ = now;
  // The member is not const, hence the cast. The template is just cloned from.
  cardTemplate_ = &const_cast<SceneObject&>(cardTemplate);
  actions_ = std::move(actions);
  SceneObject& originals = NodeAt(Object(), "Plates");
  for (const Gacha& gacha : list.Gachas) {
    // A gacha that is not valid now, or whose template does not exist, gets no entry and leaves no
    // gap.
    SceneObject* original = list.IsValidGacha(*gacha, now) ? originals.Find(TemplateOf(*gacha, now)) : nullptr;
    if (!original) continue;
    Entry entry{gacha, list.EventCoinOf(*gacha, now), original};
    entry.height = Plate(gacha, entry.coin, now).Height(*original);
    // Start gachas go to the front, so of two the later one in the list stands first. The others
    // keep their order.
    entries_.insert(gacha->IsStartGacha ? entries_.begin() : entries_.end(), std::move(entry));
  }
  SceneObject& law = NodeAt(originals, "GachaTopLawButton");
  // The law button closes the column. Its null gacha is how Build, ScrollTo and FirstPlatePart
  // tell it from a plate.
  entries_.push_back({.gacha = nullptr, .original = &law, .height = RectOf(law).sizeDelta.y});

  // Tops are measured downwards from the top of the content, with a gap at both ends: heights of
  // 300 and 200 give tops of 20 and 340 and a content of 560.
  float top = GAP;
  for (Entry& entry : entries_) {
    entry.top = top;
    top += entry.height + GAP;
  }
  NodeAt<ScrollRect>(Object(), "Safe/List").content->sizeDelta.y = top;
}

void GachaTopPlatesView::OnUpdate() {
  const ScrollRect& scroll = NodeAt<ScrollRect>(Object(), "Safe/List");
  const float from = scroll.content->AnchoredPosition().y, until = from + scroll.viewport->Size().y;
  bool hasChanged = false;
  for (Entry& entry : entries_) {
    // Overlap with the window, widened on both sides. Scrolled to 600 with a view of 1000, a plate
    // is near if it begins above 2000 and ends below 200.
    const bool isNear = entry.top < until + MARGIN && entry.top + entry.height > from - MARGIN;
    // Nothing to do if a built plate is already in the right state, or an unbuilt one is still far
    // away. Plates that leave are hidden, not destroyed, and come back without being filled again.
    if (entry.plate ? entry.plate->ActiveSelf() == isNear : !isNear) continue;
    if (!entry.plate) Build(entry);
    entry.plate->SetActive(isNear);
    hasChanged = true;
  }
  // Collected again just when a plate was built or switched, not in each frame.
  if (hasChanged) NodeAt<ScrollFocus>(Object(), "Safe/List").Collect();
}

// One that cannot be built is left empty; the others stand.
void GachaTopPlatesView::Build(Entry& entry) {
  CanvasRect& content = *NodeAt<ScrollRect>(Object(), "Safe/List").content;
  SceneObject& plate = entry.original->Clone(&content.Object());
  // Set before anything can throw. Otherwise OnUpdate would find no plate and clone another one in
  // the next frame.
  entry.plate = &plate;
  CanvasRect& rect = RectOf(plate);
  rect.sizeDelta.y = entry.height;
  // Tops count downwards, positions upwards, hence the minus.
  rect.SetAnchoredPosition({0, -entry.top, 0});
  plate.SetActive(true);
  if (!entry.gacha) {
    plate.GetComponent<Button>()->onClick = actions_.showLaw;
    return;
  }
  try {
    Plate(entry.gacha, entry.coin, now_).Fill(plate, actions_, *cardTemplate_);
  } catch (const std::exception& error) {
    ReportException(error);
  }
}

// False if no entry has this id, as when Show left the gacha out. It just moves the content;
// plates that come near are built by the next OnUpdate.
bool GachaTopPlatesView::ScrollTo(std::string_view gachaId) {
  const auto found =
      std::ranges::find_if(entries_, [&](const Entry& entry) { return entry.gacha && entry.gacha->Id == gachaId; });
  if (found == entries_.end()) return false;
  const ScrollRect& scroll = NodeAt<ScrollRect>(Object(), "Safe/List");
  // The furthest the content can go, or 0 if it is shorter than the view. With a content of 2400
  // and a view of 1000 that is 1400, so a plate at 1820 stops there instead of at 1800.
  const float most = std::max(0.0f, scroll.content->sizeDelta.y - scroll.viewport->Size().y);
  Vector3 place = scroll.content->AnchoredPosition();
  place.y = std::min(found->top - GAP, most);
  scroll.content->SetAnchoredPosition(place);
  return true;
}

std::optional<Rectangle> GachaTopPlatesView::FirstPlatePart(std::string_view path, const Camera& camera) {
  // A law button in front means that there are no plates.
  if (entries_.empty() || !entries_.front().gacha) return std::nullopt;
  // The caller may come before the first frame, when no plate has been built yet.
  OnUpdate();
  // An empty path means the whole plate. A part that is not found gives nothing.
  SceneObject* part = path.empty() ? entries_.front().plate.Get() : entries_.front().plate->Find(path);
  return part ? std::optional(RectOf(*part).ScreenArea(camera)) : std::nullopt;
}

}  // namespace game
