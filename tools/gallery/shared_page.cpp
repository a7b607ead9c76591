// What several features show: the sheet for a season's result, and the heads of shops and of friends' lists.
#include "engine/run/component.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/definitions/app/screens.h"
#include "game/definitions/battles/battle_category.h"
#include "game/models/shop/vc_items.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/menus/season_result.h"
#include "game/ui/players/friend_list_header.h"
#include "game/ui/shop/shop_top_header.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Again and again, as a tap or its time closes it.
class SeasonResults : public Component {
  // Run has no end, so its task is kept in a member and not left to a local that would go when
  // OnStart returns.
  void OnStart() override { showing_ = Run(); }

  Task<> Run() {
    for (;;) {
      // Each pass needs a sheet of its own, because the one before has been destroyed and taken
      // off the display list at the foot of the loop.
      const auto sheet = SwfUtils::AddToDisplayList(std::make_shared<SeasonResultSheet>());
      sheet->EffectDelay = 1000;  // its particles need the main scene
      sheet->SetArt(LinkageSWF::CUP, "CupResultDisplay");
      sheet->Part("title_mc", SheetEntrance::TITLE);
      sheet->Part("subTitle_mc", SheetEntrance::SUBTITLE);
      sheet->Part("cupTitleDetail_mc", SheetEntrance::FIGURE);
      sheet->Number(NumberStyle::GOLD164, "27R", 0, 1133);
      sheet->Number(NumberStyle::SILVER164, "1640P", 100, 1300);
      // This is the only place where the endless loop waits. Without it, sheets would be made and
      // destroyed without control ever going back to the program.
      co_await sheet->Show();
      sheet->Destroy();
      sheet->RemoveFromParent();
    }
  }

  Task<> showing_;
};

void BuildHeads() {
  Column column(700, 2);
  column.Heading("ショップとガチャ", 20);
  // The header reads its items from a list model, so a list of one item is parsed from JSON in the
  // form that the model takes.
  const ImmutableVCItemListModel items(
      JsonNode::Parse(R"({"item":[{"item_id":"addcardboxslot","price":1,"name":"駒箱拡張"}]})"));
  column.Add(std::make_shared<StarPieceHeaderView>(items, StarPieceHeaderActions{[] {}, [] {}}), 0, 90);
  column.Heading("戦友一覧", 300);
  const auto header = FriendListHeaderView::Create([] {}, [] {}, [](const std::string&) {}, [](bool) {});
  header->scaleX = header->scaleY = 1;
  column.Add(header, 0, 370);
}

// One sign, one colour and one name for each mode: on its button, in the navigation bar, and small.
void BuildModes() {
  Column column(1130, 1);
  column.Heading("モード", 20);
  // The menu itself is never added to the column. It only supplies the buttons that the second
  // loop takes out of it by name.
  const auto menu = LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "VsPlayerTopViewHeader");
  float y = 80;
  // Counts through the enum by its numbers, from 1 up to and including GLORY_MODE, so a mode
  // numbered above that one would not show.
  for (int number = 1; number <= static_cast<int>(BattleCategory::GLORY_MODE); ++number) {
    const auto category = static_cast<BattleCategory>(number);
    const IconType icon = BattleDefinition::GetIconType(category);
    // Leaves before y is moved on, so a number without content uses up no row and leaves no gap.
    if (BattleDefinition::GetContent(category) == Content::UNKNOWN) continue;
    const auto bar = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Icon_NavigationBar");
    bar->gotoAndStop(static_cast<int>(BattleDefinition::GetNavigationBarTitleIcon(category)));
    column.Add(bar, 30, y - 14);
    if (icon != IconType::UNKNOWN) column.Add(IconFactory::IconTypes(icon), 150, y);
    column.Text(std::string(BattleDefinition::GetName(category)), 260, y + 20, 34);
    y += 87;
  }
  const char* const buttons[] = {"classMatch_btn", "colosseum_btn",    "royalBattle_btn",
                                 "cup_btn",        "customBattle_btn", "skarvel_btn"};
  // Back to the height of the first mode, with the same step of 87. The buttons are listed by
  // hand, so nothing but their order ties them to the rows on their left.
  y = 80;
  for (const char* name : buttons) {
    const auto button = column.Add(menu->GetMovieClip(name), 640, y);
    button->scaleX = button->scaleY = 0.36f;
    y += 87;
  }
}

const Page MODES{"modes", "モードのしるし、色、名前", [] {
                   BuildWithArtwork({LinkageSWF::VS_TOP, LinkageSWF::COMMON_ICON}, BuildModes);
                 }};
// The component is added inside the callback, so its loop cannot begin before BuildWithArtwork
// makes the call.
const Page SEASON_RESULT{"seasonresult", "シーズンの結果", [] {
                           BuildWithArtwork({LinkageSWF::CUP, LinkageSWF::EMBED_NUMBERS, LinkageSWF::COMMON_NUMBER},
                                            [] { SceneObject::Create("Results").AddComponent<SeasonResults>(); });
                         }};
const Page HEADS{"heads", "ショップと一覧の見出し", [] {
                   BuildWithArtwork({LinkageSWF::GACHA, LinkageSWF::MAIN_ASSETS, LinkageSWF::CARD_BOX}, BuildHeads);
                 }};

}  // namespace
}  // namespace gallery
