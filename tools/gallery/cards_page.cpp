// What stands for goods and values of cards, and the shows of cards that are new or grow.
#include <map>

#include "game/base/view/swf_utils.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/models/profile/stamps.h"
#include "game/models/shop/shop_items.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/ui/cards/growth/animation_scene.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/thumbnails/canvas_status.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/character_display.h"
#include "game/ui/thumbnails/goods_thumbnails.h"
#include "game/ui/thumbnails/profile_cells.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/motion/loops.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Adds the outer braces, so callers write only the fields, separated by commas.
JsonNode Fields(const std::string& fields) {
  return JsonNode::Parse("{" + fields + "}");
}

// A card of level 8 with the given id. The pages call UseContentMaster before they come here, and
// that order has to stay, as the card is built from master data.
MetaCard MasterCard(const std::string& id) {
  return MetaCardModel::FromMaster(Fields(R"("level": 8, "card_id": ")" + id + "\""));
}

// The start of the name picks the kind: "jewel_god" becomes an evolution item, while "c29" becomes
// a card of level 1. Both texts end in an opened quote, which the id and the last quote complete.
std::shared_ptr<EvolutionNeedItemModel> Need(const std::string& what, int held, int needed) {
  const std::string fields = what.starts_with("jewel")
                                 ? R"("item_type": "evoitem", "type": "jewel", "rarity": 3, "evoitem_id": ")"
                                 : R"("item_type": "card", "level": 1, "card_id": ")";
  auto need = std::make_shared<EvolutionNeedItemModel>(Fields(fields + what + "\""), 0);
  // The two counts are set directly, as the fields above carry neither.
  need->Count = held, need->NeedCount = needed;
  return need;
}

// Makes a reward whose kind is told by one text field. The pointer to member says which field
// takes the value, so one function serves tickets, boxes and coins.
template <class Item>
ImmutableRewardModel RewardOf(RewardType type, std::string Item::*name, std::string value) {
  const auto item = std::make_shared<Item>();
  (*item).*name = std::move(value);
  item->Amount = 3;
  return {item, type};
}

// One reward of each of five kinds, enough for one row. Each call makes new ones, so the rows that
// show them share no models. The skin coin needs no value of its own and uses the plain IReward.
std::vector<ImmutableRewardModel> PicturedRewards() {
  const auto card = std::make_shared<CardReward>();
  card->Card = MasterCard("c92");
  return {{card, RewardType::CARD},
          RewardOf(RewardType::GACHA_TICKET, &GachaTicketReward::GachaTicketDesign, "standard"),
          RewardOf(RewardType::PROFILE_CARD_BOX, &ProfileCardBoxReward::BoxDesign, "standard"),
          RewardOf(RewardType::EVENT_COIN, &EventCoinReward::EventCoinId, "star_festival"),
          {std::make_shared<IReward>(), RewardType::SKIN_COIN}};
}

// --- On the vector screens

class GoodsSheet {
 public:
  // Runs before the first Add, so the synchronizer is already started when thumbnails with looping
  // parts are made.
  GoodsSheet() { LoopAnimationSynchronizer::Start(); }

  // top_ starts at -275, so the first row lands at 0, the second at 275 and the seventh at 1650.
  // x_ goes back to the left edge.
  void Row(const std::string& heading) {
    page_.Heading(heading, top_ += 275);
    x_ = 40;
  }
  // Makes the view, puts it at the current place and moves that place 193 to the right: 40, 233,
  // 426 and so on. It returns the view so that the caller can fill it at once. Nothing wraps, so a
  // row must be kept short by hand.
  template <class View, class... Arguments>
  View& Add(Arguments... arguments) {
    return *page_.Add(std::make_shared<View>(arguments...), std::exchange(x_, x_ + 193), top_ + 56);
  }
  // Extra room after a wide view, on top of the 193 that Add has already moved: after one view at
  // 40, Skip(360) puts the next at 593.
  void Skip(float width) { x_ += width; }

 private:
  // The 7 has to match the number of Row calls in FillGoods.
  Column page_{1800, 7};
  float top_ = -275, x_ = 0;
};

void AddShopGoods(GoodsSheet& sheet) {
  // One set of fields serves the five models below, which are all built from it. Adding another
  // kind of item may mean adding its fields here.
  const JsonNode goods = Fields(R"("amount": 3, "card_id": "c91", "tag_icon": "crown", "tag_base": "red_3",
                                   "gacha_ticket_design": "standard", "evoitem_id": "jewel_god", "rarity": 4)");
  const auto add = [&](const AbstractShopItemModel& item) { sheet.Add<ShopThumbnailSwf>(nullptr).Update(item); };
  add(ShopItemCardModel(goods, 0));
  add(EvoItemModel(goods, 0, 0));
  add(ShopItemCoinModel(goods, ShopItemType::BATTLE_COIN, 0));
  add(ShopItemPlayerTagModel(goods, 0));
  add(ShopItemSetModel(goods, 0));
}

// Waits for the first to finish before it starts the second. Both pages run this before they fill
// their sheets, since those show skills.
Steps LoadSkillLooks() {
  co_yield SkillAssetMapper::Initialize();
  co_yield RenderSkillNameManager::Initialize();
}

void FillGoods() {
  // First, because the rewards, needs and cards below are built from master data.
  UseContentMaster();
  GoodsSheet sheet;
  sheet.Row("ショップの品");
  AddShopGoods(sheet);
  sheet.Row("報酬");
  for (const auto& reward : PicturedRewards()) sheet.Add<RewardThumbnailSwf>(true, false, false).Update(reward);
  sheet.Row("ストック報酬");
  for (const auto& reward : PicturedRewards()) sheet.Add<ClassMatchStockEventThumbnailSwf>().Update(reward);
  sheet.Row("進化素材");
  // Enough and too few of each kind: 12 of 5 and 3 of 5 jewels, then 2 of 1 and 0 of 1 cards.
  for (const auto& need :
       {Need("jewel_demon", 12, 5), Need("jewel_dragon", 3, 5), Need("c29", 2, 1), Need("c45", 0, 1)})
    sheet.Add<EvolutionNeedItemThumbnailSwf>().Update(need);
  sheet.Row("ガチャの結果、プロフィールカード");
  sheet.Add<GachaResultItemThumbnailSwf>(RarityType::S, false, nullptr).ShowItem(false);
  sheet.Add<GachaResultItemThumbnailSwf>(RarityType::A, true, nullptr).ShowBack(false);
  sheet.Add<ProfileCardBoxThumbnailSwf>(nullptr).OpenBox("standard");
  auto& skin = sheet.Add<ProfileCardSkinItemThumbnailSwf>(nullptr);
  skin.Update(AssetNameTable::EventCoinIcon("star_festival", "l"), 2);
  skin.UpdateAmount(3, false);
  auto& chara = sheet.Add<ProfileCardSkinItemCharaThumbnailSwf>(nullptr);
  chara.Update("c92", 5, 0.1f);
  chara.SetIsNew(true);
  chara.Price(1200);

  sheet.Row("駒の値");
  const MetaCard card = MasterCard("c91");
  // Set through the handle before the card is shown, so that the thumbnail has a bonus to display.
  // The skill row below uses the same card.
  card->HPPlus = 24;
  sheet.Add<CardThumbnailExtend>().Update(card);
  sheet.Skip(360);
  // One factor below 1 and one above, to show a weakened and a strengthened value.
  for (const float factor : {0.8f, 1.25f}) sheet.Add<ElementCorrectionText>(factor);
  sheet.Row("スキル");
  sheet.Add<SkillTitleView>(SkillDetailStyle::CARD_DETAIL)
      .Update(card->Skill_Primary, SkillAdjustType::PLUS, false, true);
  sheet.Skip(720);
  sheet.Add<PlusNumberView>(12);
}

// Gives the loading a component to run on: the function that builds the page returns at once,
// while a routine can wait until the skill assets are there.
struct GoodsPage : Component {
  void OnStart() override { StartRoutine(Load()); }

  static Steps Load() {
    co_yield LoadSkillLooks();
    FillGoods();
  }
};

// --- On canvases

using LoadedTemplates = std::map<std::string, std::shared_ptr<AssetBundleLoadAssetOperation>>;

class CellSheet {
 public:
  // Takes over the finished load operations, from which Add fetches the templates.
  explicit CellSheet(LoadedTemplates templates) : templates_(std::move(templates)) {}

  void Row(const std::string& heading) {
    // Reads the place back from the heading instead of using top_, because the sheet shifts its
    // headings on high screens. Up is positive here, so the cells lie 140 below the heading.
    rowY_ = RectOf(sheet_.AddHeading(heading, top_ += 260).Object()).AnchoredPosition().y - 140;
    x_ = -490;
  }
  // Clones a loaded template into the row and puts the cell's component on the copy. The name must
  // be one that CellsPage has loaded, as at() throws for others. The width only says how far to
  // move on; it doesn't resize the cell.
  template <class Cell>
  Cell& Add(const std::string& name, float width = 196) {
    SceneObject& copy = templates_.at(name)->GetAsset<SceneTemplate>()->Object().Clone(&sheet_.Object());
    CanvasRect& rect = RectOf(copy);
    // Replaces the template's own anchors with the middle of the sheet's upper edge, so that the
    // position below means the same for each template.
    rect.anchorMin = rect.anchorMax = {0.5f, 1};
    // Half the width is added to reach the middle of the cell: the first of width 196 stands at
    // -392 and the next at -196. Five of them span -490 to 490.
    rect.SetAnchoredPosition({std::exchange(x_, x_ + width) + width / 2, rowY_, 0});
    copy.SetActive(true);
    return copy.AddComponent<Cell>();
  }

 private:
  LoadedTemplates templates_;
  // Five headings, one for each Row call in FillCells.
  CanvasSheet sheet_{1300, 5};
  float top_ = -260, x_ = 0, rowY_ = 0;
};

void FillCells(CellSheet sheet) {
  UseContentMaster();
  sheet.Row("駒");
  using enum CardSort;
  // The same card under five sort orders, since the order decides which value the piece shows. The
  // first also gets a deck type.
  for (const CardSort sort : {LEVEL, TYPE, SKILL_AND_COMBO, PLUS, CARD_BANK_COUNT}) {
    auto& piece = sheet.Add<CardThumbnail>("CardThumbnail");
    piece.Initialize(true, nullptr);
    piece.Display(*MasterCard("c91"), sort);
    if (sort == LEVEL) piece.SetDeckType(DeckType::CONTROL);
  }
  sheet.Row("報酬");
  for (const auto& reward : PicturedRewards()) {
    auto& thumbnail = sheet.Add<RewardThumbnail>("RewardThumbnail");
    thumbnail.Initialize(true, false, false, nullptr);
    thumbnail.Display(reward, false);
  }
  sheet.Row("プロフィールカード");
  sheet.Add<ProfileCardUncheckThumbnail>("ProfileCardUncheckThumbnail").Initialize(nullptr);
  // One example for each rarity, with ids c22, c33, c44 and c55. Rarity 3 also shows a number, 4
  // is checked and 5 is marked as new. A tap turns the check over.
  for (int rarity = 2; rarity <= 5; ++rarity) {
    auto& chara = sheet.Add<ProfileCardCharaThumbnail>("ProfileCardCharaThumbnail");
    chara.Initialize([](ProfileEditThumbnail& cell) { cell.SetIsChecked(!cell.IsChecked()); });
    chara.UpdateNumView("c" + std::to_string(rarity * 11), rarity, rarity == 3 ? std::optional(12) : std::nullopt);
    chara.SetIsChecked(rarity == 4);
    chara.CheckNewExtra(rarity == 5);
  }
  sheet.Row("スタンプ");
  // Each stamp shows one thing: the first its tab number, the second a check, the third the
  // disabled look.
  for (const std::string id : {"hello", "nice", "wow"}) {
    StampModel stamp(Fields(R"("get_time": 1, "stamp_id": ")" + id + "\""));
    stamp.SetIndex = StampSetIndex{1, 0};
    auto& cell = sheet.Add<StampThumbnail>("StampThumbnail", 250);
    cell.Initialize(nullptr);
    cell.ShowTabNum = id == "hello";
    cell.UpdateStampInfo(&stamp);
    cell.UpdateStampChecked(id == "nice");
    cell.UpdateEnabled(id != "wow");
  }
  auto& complete = sheet.Add<CompleteStamp>("CompleteStamp");
  // The routine is started on the component that it animates, so it belongs to that cell and not
  // to the page.
  complete.StartRoutine(complete.DoComplete());
  sheet.Row("駒の値");
  // The three widths, 150, 260 and 570, add up to 980, the same span as five cells of 196.
  sheet.Add<CardTypeIconView>("CardTypeIconView", 150).Set("戦士", "fighter");
  sheet.Add<StatusParamView>("StatusParamView", 260).Set(2385, 24, false);
  sheet.Add<StatusSkillView>("StatusSkillView", 570).Set(MasterCard("c91")->Skill_Primary.get(), true, false);
}

struct CellsPage : Component {
  void OnStart() override { StartRoutine(Load()); }

  // Loads the templates one after another, waiting for each, and then the skill assets. Only then
  // are the cells made, because CellSheet::Add expects its templates to be there.
  Steps Load() {
    for (const std::string name : NAMES)
      co_yield templates[name] = AssetBundleLoader::Load(AssetNameTable::Thumbnail(name), true);
    co_yield LoadSkillLooks();
    FillCells(CellSheet(templates));
  }

  // Used both to find the asset and as the key of the map. A cell added in FillCells needs its
  // name here too.
  static constexpr const char* NAMES[] = {"CardThumbnail",
                                          "RewardThumbnail",
                                          "ProfileCardUncheckThumbnail",
                                          "ProfileCardCharaThumbnail",
                                          "StampThumbnail",
                                          "CompleteStamp",
                                          "CardTypeIconView",
                                          "StatusParamView",
                                          "StatusSkillView"};
  // Keeps the load operations for as long as the page's component lives. The sheet gets a copy of
  // the map that shares them.
  LoadedTemplates templates;
};

// --- Shows

Task<> ShowPowerUp(MainAnimationScene& scene) {
  PowerUpResultModel result;
  // The degree can be chosen from outside through a setting. EXCELLENT is passed as its default,
  // and NORMAL as the value for a name that ParseEnum doesn't know.
  result.SuccessDegree = AppModel::ParseEnum(Setting("degree", "EXCELLENT"), PowerUpDegree::NORMAL);
  result.Coefficient = 1.5f;
  // Each pair holds the value before and after. The level starts at 8 because MasterCard makes
  // cards of level 8; change one and the other must follow.
  result.Level = {8, 11}, result.EXPProgress = {40, 65}, result.NextLevelEXP = 1280;
  result.PrimarySkillLevel = {1, 2}, result.SecondarySkillLevel = {3, 4};
  return scene.StartPowerUp(MasterCard("c91"), {MasterCard("c10"), MasterCard("c29"), MasterCard("c45")}, result);
}

Task<> ShowEvolution(MainAnimationScene& scene) {
  // Turns card c91 into c97. Each of the four materials is held in just the amount needed, 1 of 1.
  return scene.StartEvolution(
      EvolutionType::HYPER,
      {Need("jewel_god", 1, 1), Need("jewel_demon", 1, 1), Need("jewel_dragon", 1, 1), Need("c29", 1, 1)},
      EvolutionResultModel(Fields(R"("card_id": "c97")"), *MasterCard("c91"), false));
}

// Common frame of both shows: first the artwork, then the master data, then the scene. The show is
// called only inside, since it builds cards. Its task runs on the scene component, so the two live
// together.
void BuildShow(Task<> (*show)(MainAnimationScene&)) {
  BuildWithArtwork({LinkageSWF::MAIN_PIECE, LinkageSWF::MAIN_ASSETS}, [show] {
    UseContentMaster();
    auto& scene = SceneObject::Create("Show").AddComponent<MainAnimationScene>();
    scene.RunTask(show(scene));
  });
}

void BuildNewCard() {
  constexpr int FRONT_LAYER = 10, BACK_LAYER = 11;
  // The numbers 20 to 23 interleave stages and cameras: lower stage, back layer, upper stage,
  // front layer. Parts of the view can thus stand behind and before the vector drawing, so the
  // order of the four must be kept.
  CameraHelper::AddLayerCamera("Behind", 21, BACK_LAYER);
  CameraHelper::AddLayerCamera("Before", 23, FRONT_LAYER);
  // The view goes on the upper stage and is given the lower one as well. Its rarity comes from a
  // setting, with A as the default.
  AddStage(22)->AddChild(std::make_shared<CharacterRarityView>(
      *AddStage(20), "c92", AppModel::ParseEnum(Setting("rarity", "A"), RarityType::A), FRONT_LAYER, BACK_LAYER,
      nullptr));
}

const Page GOODS{"goods", "品物と駒の値", [] {
                   using namespace LinkageSWF;
                   // Artwork for both the thumbnails and the skill rows. The component is made in
                   // the callback, so its loading starts only when this artwork is there.
                   BuildWithArtwork({MAIN_PIECE, MAIN_ASSETS, COMMON_ICON, EMBED_NUMBERS, COMMON_NUMBER,
                                     COMMON_SKILL_ICON, CARD_EVOLVE, GACHA},
                                    [] { SceneObject::Create("Goods").AddComponent<GoodsPage>(); });
                 }};
// Uses canvas templates, not vector artwork, so it waits for their bundle before the component
// starts its own loading.
const Page CELLS{
    "cells", "キャンバスの駒と報酬",
    [] { BuildWithTemplates({"canvas/thumbnail"}, [] { SceneObject::Create("Cells").AddComponent<CellsPage>(); }); }};
const Page POWER_UP{"powerup", "強化の演出", [] { BuildShow(ShowPowerUp); }};
const Page EVOLUTION{"evolution", "進化の演出", [] { BuildShow(ShowEvolution); }};
const Page NEW_CARD{
    "newcard", "新しい駒", [] {
      BuildWithArtwork({LinkageSWF::CHARACTER, LinkageSWF::CARD_DETAIL, LinkageSWF::GACHA}, BuildNewCard);
    }};

}  // namespace
}  // namespace gallery
