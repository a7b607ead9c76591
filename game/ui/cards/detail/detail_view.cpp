/*
 * Builds the full-screen picture of a card and plays its entrance. The constructor wraps the
 * artwork's header and footer, lays the land behind them and scales it all to the stage, and each
 * later Show first resets what the previous card left. Show then sizes land and figure to the
 * space between the bars, fills the bars, and starts the Play routine, which slides the view in,
 * shows the title and loads the figure. The free space is computed from the bars' scales, so they
 * must be placed before anything is measured. Buttons look up their callbacks at the moment of a
 * tap, so emptying the callbacks is enough to silence them.
 */
#include "game/ui/cards/detail/detail_view.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/assets/sounds.h"
#include "game/services/server/api_clock.h"
#include "game/ui/cards/detail/detail_parts.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/character_display.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

constexpr float BACKGROUND_TEXTURE_WIDTH = 1850, BACKGROUND_TEXTURE_HEIGHT = 1200;
constexpr float CHARACTER_TEXTURE_SIZE = 881, CHARACTER_POSITION_X = 485, CHARACTER_POSITION_Y = 161;
constexpr float DETAIL_NAME_WIDTH = 700;  // the number stands behind it

// From the top.
using DetailSideButtons = CardDetailViewHeader::SideButtons;
// Ties each button's part in the artwork to its member in SideButtons. The constructor and Show
// both walk this table by index, so the position here is also the position in buttons_, and the
// two sizes must stay equal.
constexpr std::array<std::pair<const char*, CardDetailViewHeader::SideButton DetailSideButtons::*>, 4>
    DETAIL_SIDE_BUTTONS{{
        {"branch_btn", &DetailSideButtons::branch},
        {"posession_btn", &DetailSideButtons::posession},
        {"flavorText_btn", &DetailSideButtons::flavorText},
        {"zoom_btn", &DetailSideButtons::zoom},
    }};

}  // namespace

// --- The header

CardDetailViewHeader::CardDetailViewHeader(std::shared_ptr<MovieClip> clip)
    : AppDisplayObjectContainer(std::move(clip)), column_(PartOf(*Asset(), "buttons_mc")) {
  AssetAsMovieClip()->StopAll();
  Asset()->y = -2;
  for (const auto& part : Asset()->Children()) {
    // The column is spared because the four side buttons lie within it.
    if (part != column_) Untouchable(std::dynamic_pointer_cast<MovieClip>(part));
  }
  for (std::size_t i = 0; i < buttons_.size(); ++i) {
    const auto [name, button] = DETAIL_SIDE_BUTTONS[i];
    // The tap goes through the member pointer to whatever sideButtons_ holds then, so Show can
    // swap the callbacks without making the buttons anew.
    buttons_[i] = AddDestroyableItem(
        MakeButton(*PartOf(*column_, name), [this, button = button] { CallIfSet((sideButtons_.*button).selected); }));
  }
  // Type 1 only gives the icon something to start with; ShowMarks sets the card's own type.
  cardType_ = PartOf(*Asset(), "type_mc")->AddChild(IconFactory::CardType(1));
  const auto typeName = PartOf(*cardType_, "name_jp_mc");  // below its mark, to leave the card's name its room
  Scale(*AddAt(*cardType_, typeName, 9, 69), 0.75f);

  title_ = Asset()->AddChild(Untouchable(std::make_shared<MovieClip>()));
  name_ = AddDestroyableItem(AddAt(*title_, std::make_shared<CharacterNameText>(DETAIL_NAME_WIDTH), 125, 0));
  const auto reading =
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT2, 24, TextFormat::LEFT);
  reading->letterSpacing = 2;
  kanaName_ = AddAt(*title_, CorvaneText::CreateField(reading), 130, 23);
  kanaName_->SetWidth(LayoutUtils::PSD_W - kanaName_->x);
  number_ = AddDestroyableItem(AddNumber(*title_, NumberStyle::CREAM100, BitmapFontDisplay::Align::RIGHT, 38, 981, 0));
  Reset();
}

// Leaves the title hidden, since Play calls ShowTitle once the view has arrived. The callbacks are
// stored first because the loop below reads them back.
void CardDetailViewHeader::Show(const MetaCardModel& card, SideButtons buttons) {
  sideButtons_ = std::move(buttons);
  for (std::size_t i = 0; i < buttons_.size(); ++i) {
    const SideButton& button = sideButtons_.*DETAIL_SIDE_BUTTONS[i].second;
    buttons_[i]->SetVisible(button.isVisible);
    buttons_[i]->SetEnabled(button.selected != nullptr);
  }
  ShowMarks(card);
  UpdateRightIconPosition();
}

void CardDetailViewHeader::ShowMarks(const MetaCardModel& card) {
  ShowFrame(*Asset(), "bases_mc", card.Tribe);
  ShowFrame(*Asset(), "rarity_mc", card.RarityType());
  ShowFrame(*Asset(), "evolutionState_mc", card.EvolutionState);
  // The frame is set even for UNKNOWN, so hiding the part is what keeps a meaningless mark off the
  // screen.
  PartOf(*Asset(), "evolutionState_mc")->visible = card.EvolutionState != EvolutionType::UNKNOWN;
  // Asked against the server's clock, so the same card may gain a label from one showing to the
  // next.
  for (const auto& [label, type] :
       {std::pair("evolveLabel_mc", EvolutionType::NORMAL), std::pair("combatLabel_mc", EvolutionType::COMBAT),
        std::pair("hyperLabel_mc", EvolutionType::HYPER)})
    PartOf(*Asset(), label)->visible = card.ExistEvolutionCardByType(APIClock::Now(), type);
  IconFactory::UpdateCardType(*cardType_, card.CardType);
}

void CardDetailViewHeader::UpdateRightIconPosition() {
  const auto mark = [this](const char* name) { return PartOf(*Asset(), name); };
  // Two stacks, one after the other: the marks run down to the column, which is the last item and
  // so moves with them, and then the buttons are stacked inside the column.
  LayoutUtils::LayoutVertical({mark("rarity_mc")}, {{mark("evolutionState_mc"), 5, 5},
                                                    {mark("evolveLabel_mc"), 1, -4},
                                                    {mark("combatLabel_mc"), -4, 1},
                                                    {mark("hyperLabel_mc"), -4, 1},
                                                    {column_, 20, 0}});
  const auto button = [this](const char* name) {
    return LayoutUtils::VerticalLayoutInfo{PartOf(*column_, name), 20, 5};
  };
  LayoutUtils::LayoutVertical(button("branch_btn"),
                              {button("posession_btn"), button("flavorText_btn"), button("zoom_btn")});
}

// A card without a reading has its name and number moved up by 15, from 63 to 48 and from 75 to
// 60, to close the gap that the empty line would leave.
void CardDetailViewHeader::ShowTitle(const MetaCardModel& card) {
  const bool hasReading = !NoFuriganaCardIds::IsNoFurigana(card.Id);
  name_->SetText(card.Name_JP, card.Id);
  name_->y = hasReading ? 63 : 48;
  // The fitting below must start from the natural width, or a long reading's squeeze would carry
  // over to the next card.
  kanaName_->scaleX = 1;
  kanaName_->SetText(hasReading ? KatakanaToHiragana(card.KanaName) : "");
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*kanaName_, DETAIL_NAME_WIDTH);
  number_->SetString("No." + NumberText(card.ReferenceNo));
  number_->y = hasReading ? 75 : 60;
  number_->visible = !card.IsTavelabRental();
  title_->visible = true;
}

// The caller measures in the units of the whole view, while the column lies inside the scaled
// header, so the scale is handed along.
void CardDetailViewHeader::ShrinkRightButtonsHeight(float heightToShrink) {
  ShrinkColumn(*column_, heightToShrink, scaleX);
}

// Shrinking by zero undoes the previous card's shrink. ResizeButtons measures the header later,
// and a column still shortened would give it too small an overlap.
void CardDetailViewHeader::Reset() {
  title_->visible = false;
  sideButtons_ = {};
  ShrinkRightButtonsHeight(0);
}

// --- The whole

CardDetailView::CardDetailView() {
  AddChild(std::make_shared<BackgroundView>(0.0f));  // keeps touches from the screens below
  AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_DETAIL, "CardDetailView_9_0_0"));
  // Checked before the parts are looked up, so missing artwork ends in this message and not in a
  // failure at some part.
  if (!LinkageSWF::IsLoadedSwf(LinkageSWF::CARD_DETAIL))
    throw std::logic_error("The card detail's artwork is not loaded.");
  header_ = AddDestroyableItem(WrapPart<CardDetailViewHeader>(*Asset(), "header_mc"));
  footer_ = AddDestroyableItem(WrapPart<CardDetailViewFooter>(*Asset(), "footer_mc"));
  AddDestroyableItem(MakeButton(*PartOf(*Asset(), "back_btn"), [this] { CallIfSet(callbacks_.close); }));
  // Where the cut is as wide as the stage there are no sides to cover; sideWall_ then stays null,
  // and ShowBackground has to test it.
  if (LayoutUtils::SIDE_CUT_WIDTH < LayoutUtils::STAGE_W)
    sideWall_ = Asset()->AddChild(Untouchable(std::make_shared<SideWallView>(DetailSymbol("CardDetailViewSideWall"))));
  AddBackground();
  LayoutUtils::AddSafeAreaHeaderAt(Asset().get());
  LayoutUtils::AddSafeAreaFooterAt(Asset().get());
  PlaceBars();
}

// Index 0 puts the ground behind the bars and the back button. Within it the black lies lowest and
// the land above, while the indicator is added to the artwork itself and so stands in front.
void CardDetailView::AddBackground() {
  ground_ = Asset()->AddChildAt(std::make_shared<MovieClip>(), 0);
  ground_->name = "land_mc";
  ground_->AddChild(std::make_shared<BackgroundView>(BackgroundStyle::BLACK));
  land_ = AddDestroyableItem(ground_->AddChild(std::make_shared<BundlePicture>()));
  indicator_ = Asset()->AddChild(std::make_shared<ActivityIndicator>(ActivityIndicatorStyle::LOADING));

  // A long touch turns on the highest level and does not close. The listener below answers every
  // release, also after a short tap; the mode is then unchanged and SetMaxDisplayMode does
  // nothing.
  const auto button = AddDestroyableItem(std::make_shared<UIButtonSwf>(*ground_, [this](UIButtonSwf& touched) {
    touched.IsLongTouch() ? SetMaxDisplayMode(true) : CallIfSet(callbacks_.close);
  }));
  button->SeClickEnabled = SE::TAP_CANCEL;
  button->SeLongTouch = "";
  button->EnabledLongTouch = true;
  button->PressedColor = UIButtonColor::DEFAULT_COLOR;
  // Wherever the finger has strayed meanwhile.
  addEventListener(Event::MOUSE_UP, [this] { SetMaxDisplayMode(CardDefinition::IsCardDetailMaxDisplay(detailType_)); });
}

// To be run only once: the back button's new place is computed from its old one, so a second run
// would scale it again.
void CardDetailView::PlaceBars() {
  using namespace LayoutUtils;
  // Artwork units to stage units. With a cut of 1080 on a stage of 1200, the bars also start at
  // (1200 - 1080) / 2 = 60.
  const float scale = SIDE_CUT_WIDTH / PSD_W;
  Scale(*header_, scale);
  Scale(*footer_, scale);
  header_->x = footer_->x = (STAGE_W - SIDE_CUT_WIDTH) / 2;
  header_->y = SAFE_AREA_TOP_HEIGHT;
  const auto back = PartOf(*Asset(), "back_btn");  // below the header's left end
  Scale(*back, scale);
  back->x = header_->x + back->x * scale;
  back->y = header_->y + back->y * scale;
  // Puts the lower edge of the plate on the upper edge of the bottom safe area. PlateTop is in the
  // footer's own units, so it is added before scaling.
  footer_->y = STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - (footer_->PlateTop() + CardDetailViewFooter::PSD_HEIGHT) * scale;
  // Has an effect only while clipEnabled is set, which Play does for the slide.
  Asset()->clipRect = {0, 0, STAGE_W, STAGE_H};

  const Rectangle area = FreeArea();
  Scale(*indicator_, MIN_SCALE);
  indicator_->x = STAGE_W / 2;
  indicator_->y = area.y + area.height / 2;
}

// The header counts with its bar of 135 units only, so the column of buttons at the right reaches
// into this area.
Rectangle CardDetailView::FreeArea() const {
  using namespace LayoutUtils;
  return CalculateContentRect(header_->scaleX * CardDetailViewHeader::PSD_HEIGHT + SAFE_AREA_TOP_HEIGHT,
                              footer_->scaleX * CardDetailViewFooter::PSD_HEIGHT + SAFE_AREA_BOTTOM_HEIGHT, false,
                              false);
}

// The order matters: Reset empties callbacks_, so the new ones are stored after it; the columns
// can be measured only when both bars are filled; and Play comes last because it needs the figure
// that ShowBackground makes.
void CardDetailView::Show(const std::shared_ptr<const CardDetailContent>& content, Callbacks callbacks,
                          bool isAnimated) {
  Reset();
  callbacks_ = std::move(callbacks);
  detailType_ = content->detailType;
  isMaxDisplayMode_ = CardDefinition::IsCardDetailMaxDisplay(detailType_);
  ShowBackground(content->card->Tribe);
  header_->Show(*content->card, callbacks_.header);
  footer_->SetCard(content, callbacks_.footer, isMaxDisplayMode_);
  ResizeButtons();
  playing_ = EngineUtils::StartAsyncRoutine(Play(this, content->card, isAnimated));
}

// The figure's square stands in the middle of what the bars leave free. The land grows around it until it covers that.
void CardDetailView::ShowBackground(Tribe tribe) {
  const Rectangle area = FreeArea();
  // The square takes 93% of the free height, or 95% of the width if that is too narrow. A height
  // of 1000 gives a square of 930; with a width of only 900 it becomes 855, a scale of about 0.97.
  float scale = area.height / CHARACTER_TEXTURE_SIZE * 0.93f;
  if (area.width < scale * CHARACTER_TEXTURE_SIZE) scale = area.width / CHARACTER_TEXTURE_SIZE * 0.95f;

  // The figure's middle is 601.5 below the land's top and 598.5 above its bottom, so the lower
  // part is the shorter one and decides the growth.
  constexpr float HALF = CHARACTER_TEXTURE_SIZE / 2, LAND_ABOVE = CHARACTER_POSITION_Y + HALF;
  constexpr float LAND_BELOW = BACKGROUND_TEXTURE_HEIGHT - LAND_ABOVE;
  // Only the height is looked at. In an area 900 wide and 1500 high the scale is about 0.97, half
  // the height is then 773 land units, and 773 / 598.5 gives a growth of 1.29. Below 1 the land
  // keeps its size.
  const float growth = std::max(1.0f, area.height / 2 / scale / std::min(LAND_ABOVE, LAND_BELOW));
  const Vector2 size{BACKGROUND_TEXTURE_WIDTH * growth, BACKGROUND_TEXTURE_HEIGHT * growth};
  const Vector2 middle{(CHARACTER_POSITION_X + HALF) * growth, LAND_ABOVE * growth};

  land_->Load(AssetNameTable::CardDetailBackground(tribe), size);
  // The middle moves with the growth but HALF does not, so the figure keeps its size on a larger
  // land. Without growth it stands at 485, 161.
  character_ = AddAt(*land_, std::make_shared<CharacterView>(), middle.x - HALF, middle.y - HALF);
  if (sideWall_) sideWall_->UpdateFrame(static_cast<int>(tribe));
  Scale(*land_, scale);
  // Centred by the land's width, which also centres the figure: its middle is at 925.5 of 1850. In
  // height the figure's middle is what is aligned.
  land_->x = (LayoutUtils::STAGE_W - size.x * scale) / 2;
  land_->y = area.y + area.height / 2 - middle.y * scale;
}

// The overlap includes a gap of 10 and is split 85 to 15. If the header ends at 1500 and the
// footer starts at 1400, it is 110: the header gives up 93.5 and the footer 16.5. With room to
// spare the amounts are negative and passed on as they are.
void CardDetailView::ResizeButtons() {
  const float overlap = header_->GetBounds(Asset().get()).Bottom() - footer_->y + 10;
  header_->ShrinkRightButtonsHeight(0.85f * overlap);
  footer_->ShrinkRightButtonsHeight(0.15f * overlap);
}

// Static, with a handle in place of this, because the view may be gone whenever the routine
// resumes; hence the test after each wait. The card is taken by value so that it lives as long as
// the routine.
Steps CardDetailView::Play(Handle<CardDetailView> self, MetaCard card, bool isAnimated) {
  DisplayObjectContainer& whole = *self->Asset();
  whole.clipEnabled = true;
  whole.y = isAnimated ? 0.85f * LayoutUtils::STAGE_H : 0;
  if (isAnimated) co_yield UntilComplete(self->MoveTo(0, 0, 0.15f, &whole));
  if (!self) co_return;
  whole.clipEnabled = false;
  self->header_->ShowTitle(*card);
  self->footer_->UpdateDisplay();

  self->indicator_->StartAnimation();
  self->character_->visible = false;
  // Comes after Reset has ended the previous figure and before the next is loaded, so that the two
  // need not be held together.
  co_yield KWResources::UnloadUnusedAssets();
  if (!self) co_return;
  co_yield self->character_->Show(card->AssetId, true);
  if (!self) co_return;
  self->indicator_->StopAnimation();
  // Set after loading, so that a picture of another size still fills the square the land was laid
  // out for.
  self->character_->SetWidth(CHARACTER_TEXTURE_SIZE);
  self->character_->SetHeight(CHARACTER_TEXTURE_SIZE);
  co_yield UntilComplete(self->FadeIn(self->character_.get(), 0.2f));
  // Taken out before the call, so it runs at most once for each Show, and it survives if it resets
  // this view itself.
  if (self) CallIfSet(std::exchange(self->callbacks_.animated, nullptr));
}

// Without a figure, as before the first Show, nothing changes. The exchange tells the footer of
// real changes only, so repeated releases cost nothing.
void CardDetailView::SetMaxDisplayMode(bool isOn) {
  if (character_ && std::exchange(isMaxDisplayMode_, isOn) != isOn) footer_->ChangeMaxDisplayMode(isOn);
}

// The routine is stopped first, since it would otherwise go on to use the figure ended below.
// Removing the tweens also halts a slide under way.
void CardDetailView::Reset() {
  if (playing_) EngineUtils::StopAsyncRoutine(std::exchange(playing_, nullptr));
  RemoveTweens(Asset().get());
  header_->Reset();
  footer_->Reset();
  indicator_->StopAnimation();
  EndView(character_);
  land_->Destroy();
  callbacks_ = {};
}

// Reset works on the header, footer and land, so it must run before the base class destroys them.
void CardDetailView::Destroy() {
  Reset();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
