/*
 * Builds a card's thumbnail from one "Piece" clip and reuses it through a pool. Create takes an
 * idle thumbnail or makes one, Update stores the card and Reload passes its data to the overlays,
 * while the figure is drawn later by a routine once its material has loaded. Destroy empties the
 * thumbnail, resets its look and returns it to the pool, so whatever a setter changes must be
 * undone there or set anew in Create. Tint, click sound and reason labels depend on the checked
 * state, the enabled state and the disable reason together.
 */
#include "game/ui/thumbnails/card_thumbnail.h"

#include <deque>

#include "engine/run/loop_state.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/thumbnails/card_overlays.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Icon = CardThumbnailRightTopIcon::Icon;

// Loading, the cache test and unloading must use the same kind, or they would speak of different
// materials.
constexpr const char* PIECE = "Piece";
constexpr float MIDDLE = 85;

// Thumbnails are taken from the front and returned at the back.
struct CardThumbnailPool {
  std::deque<std::shared_ptr<CardThumbnailSwf>> idle;
};

// The id is held by value because the routine outlives the call that started it. The delay applies
// only to figures not yet cached, so quick scrolling needn't load each one it passes.
Steps DrawChara(Handle<Sprite> canvas, std::string assetId, float delay) {
  if (delay > 0 && !AssetBundleUtils::IsCharaCached(assetId, PIECE)) co_yield WaitForSeconds(delay);
  const auto load = AssetBundleUtils::LoadCharaMaterial(assetId, PIECE);
  // A material that is already there is drawn without waiting.
  if (!load->GetMaterial()) co_yield load;
  // The sprite may be gone after the wait, and a load may end without a material; in both cases
  // nothing is drawn.
  if (canvas && load->GetMaterial()) SwfUtils::DrawMaterial(load->GetMaterial(), canvas.Get());
}

// The others explain themselves by the screen on which they occur.
bool HasLabel(CardDisableReason reason) {
  using enum CardDisableReason;
  // These reasons still darken the card and refuse it, but put no text on it.
  constexpr std::array SILENT{OK, SHORT_GOLD, MAX_SELECTED, MISMATCH_ITEM, REINFORCE_CARDTYPE, USELESS};
  return std::ranges::find(SILENT, reason) == SILENT.end();
}

}  // namespace

// The clips and views of one thumbnail. Those under container share its tint and vanish when the
// back is shown; the right icon and the reasons lie outside it and do neither.
struct CardThumbnailSwf::Parts {
  explicit Parts(CardThumbnailSwf& owner);
  void ShowFlag(bool isProtect);

  std::shared_ptr<MovieClip> container, statuses, tribe, base, reasons, flag;
  std::shared_ptr<CardRarityBadge> rarityBadge;
  std::shared_ptr<Sprite> chara;
  std::shared_ptr<CardThumbnailBlinkIcon> leftIcon;
  std::shared_ptr<CardThumbnailRightTopIcon> rightIcon;
  std::shared_ptr<CardThumbnailStatusLabelSwf> statusLabel;
  std::shared_ptr<UIButtonSwf> button;

  // Made when they are needed.
  std::shared_ptr<PieceBack> back;
  std::shared_ptr<MovieClip> disableReason;
  std::shared_ptr<RotationLabelView> warnings;
  std::shared_ptr<CardThumbnailSpecialInfo> specialInfo;
  std::shared_ptr<CardSelectCountView> selectCount;
  std::shared_ptr<DisplayObject> custom;
  // Starts at OK, in line with there being no disableReason clip.
  CardDisableReason reason = CardDisableReason::OK;
};

CardThumbnailSwf::Parts::Parts(CardThumbnailSwf& owner) {
  container = PartOf(*owner.Asset(), "container_mc");
  container->StopAll();
  statuses = PartOf(*container, "statuses_mc");
  const auto piece = PartOf(*container, "piece_mc");
  tribe = PartOf(*piece, "tribe_mc");
  base = PartOf(*piece, "bw_mc");
  chara = AddAt(*piece, Untouchable(std::make_shared<Sprite>()), -60, -64);
  Scale(*chara, 1.12f);
  leftIcon = AddAt(*statuses, std::make_shared<CardThumbnailBlinkIcon>(), 9, 8);
  rightIcon = AddAt(owner, std::make_shared<CardThumbnailRightTopIcon>(), 156, 15);  // where no tint reaches it
  statusLabel = statuses->AddChild(std::make_shared<CardThumbnailStatusLabelSwf>(PartOf(*statuses, "statusLabel_mc")));
  rarityBadge = statuses->AddChild(std::make_shared<CardRarityBadge>(PartOf(*statuses, "rarityBadge_mc")));
  // A layer of its own, so that SetReasonsHidden hides disable and warning labels at once without
  // touching their own visibility.
  reasons = owner.Asset()->AddChild(std::make_shared<MovieClip>());
}

// The flag is kept while it stays protected, and sent to the back of the statuses so that it
// covers none of them.
void CardThumbnailSwf::Parts::ShowFlag(bool isProtect) {
  if (!isProtect) return RemoveClip(flag);
  if (!flag) flag = AddAt(*statuses, PieceSymbol("PieceProtected"), 48, 159);
  if (flag) statuses->SetChildIndex(flag.get(), 0);
}

// --- The pool

CardThumbnailSwf::CardThumbnailSwf() : ThumbnailSwf(PieceSymbol("Piece")), parts_(std::make_unique<Parts>(*this)) {
  Reload();
}

// Defined here because the unique_ptr needs the full Parts to delete it.
CardThumbnailSwf::~CardThumbnailSwf() = default;

// Position, visibility, mouse, flags and lock are set on each use, as Destroy doesn't reset them.
// The look needs no work here: Destroy has already put it back.
std::shared_ptr<CardThumbnailSwf> CardThumbnailSwf::Create(SelectedCallback selectedCallback, bool enabledFlag,
                                                           bool enabledHole) {
  auto& idle = LoopState<CardThumbnailPool>().idle;
  // Filling the empty pool first lets new and reused thumbnails take the same path below.
  if (idle.empty()) idle.push_back(std::make_shared<CardThumbnailSwf>());
  auto thumbnail = std::move(idle.front());
  idle.pop_front();
  thumbnail->x = thumbnail->y = 0;
  thumbnail->visible = thumbnail->mouseEnabled = thumbnail->mouseChildrenEnabled = true;
  thumbnail->showsFlags_ = enabledFlag;
  thumbnail->Lock(false);
  if (enabledHole) thumbnail->AddHole();
  thumbnail->Listen(std::move(selectedCallback));
  return thumbnail;
}

// Drops the idle thumbnails; those in use are unaffected and enter the pool when they are
// destroyed.
void CardThumbnailSwf::ClearCache() {
  LoopState<CardThumbnailPool>().idle.clear();
}

// Without a callback the button is removed and the card takes no taps. Otherwise an existing
// button is kept and gets the new callback.
void CardThumbnailSwf::Listen(SelectedCallback selectedCallback) {
  auto& button = parts_->button;
  if (!selectedCallback) {
    if (button) std::exchange(button, nullptr)->Destroy();
    return;
  }
  if (!button) button = std::make_shared<UIShiftDownButtonSwf>(*Asset());
  button->EnabledLongTouch = true;
  // Captures a plain pointer: a shared one would form a cycle through parts_ and the button, and
  // keep the thumbnail alive forever.
  button->SetUp([this, callback = std::move(selectedCallback)](UIButtonSwf&) { callback(*this); });
}

void CardThumbnailSwf::Destroy() {
  // Keeps the thumbnail alive, since leaving its parent may drop the last other reference. It must
  // therefore be owned by a shared_ptr.
  const auto self = std::static_pointer_cast<CardThumbnailSwf>(shared_from_this());
  // An empty card also stops a running load, clears the figure and removes the right icons.
  Update(nullptr, CardSort::GETTIME);
  ResetLook();
  if (parts_->button) parts_->button->Reset();
  RemoveFromParent();
  ThumbnailSwf::Destroy();
  auto& idle = LoopState<CardThumbnailPool>().idle;
  // A second Destroy must not add it twice, or Create would hand the same thumbnail to two owners.
  if (std::ranges::find(idle, self) == idle.end()) idle.push_back(self);
}

void CardThumbnailSwf::ResetLook() {
  ShowFront();
  UpdatePieceColor(false);
  SetHiddenCharacter(false);
  SetStatusHidden(false);
  SetChecked(false);
  parts_->leftIcon->Reset();
  // Comes after SetChecked, which still darkens by the old enabled state; this enables the card
  // again and so lifts the tint.
  SetDisableReason(CardDisableReason::OK);
  RemoveWarningReasons();
  RemoveSpecialInfo();
  RemoveCustomAsset();
  RemoveSelectCount();
  RemoveTweens();
  scaleX = scaleY = alpha = 1;
  rotation = 0;
  colorTransform = ThumbnailColor::NORMAL_COLOR;
}

// --- What it shows

void CardThumbnailSwf::Update(MetaCard card, CardSort sort, float pieceLoadDelaySeconds) {
  Card = std::move(card);
  sortOrder_ = sort;
  Reload(pieceLoadDelaySeconds);
}

// Card is left as it was, so a Reload would bring it back. The statuses stay hidden even after an
// Update with a card, until SetStatusHidden(false) or Destroy.
void CardThumbnailSwf::Update(const std::string& assetId, Tribe tribe) {
  SetStatusHidden(true);
  SetThumbnail(assetId, 0);
  ShowTribe(tribe);
}

// An invalid card is treated as none: no rarity, tribe, figure or flag.
void CardThumbnailSwf::Reload(float pieceLoadDelaySeconds) {
  const MetaCardModel* card = InvalidCard() ? nullptr : Card.get();
  Asset()->name = card ? card->Id : std::string();
  // These sorts put a card type or a skill icon at the label's left end, where the rarity badge
  // would be, so the badge gives way.
  const bool isCornerTaken = sortOrder_ == CardSort::TYPE || sortOrder_ == CardSort::SKILL_AND_COMBO ||
                             sortOrder_ == CardSort::TYPE_IN_CARD_BANK;
  parts_->rarityBadge->Update(card && !isCornerTaken ? card->RarityType() : RarityType::UNKNOWN);
  ShowTribe(card ? card->Tribe : Tribe::UNKNOWN);
  SetThumbnail(card ? card->AssetId : std::string(), pieceLoadDelaySeconds);
  SetSortOrder(sortOrder_);
  parts_->ShowFlag(card && showsFlags_ && card->IsProtect);
  // Without a card all right icons go, the check mark included. With one, only NEW is set and the
  // others stay as the screen left them.
  if (!card) return parts_->rightIcon->ResetAllIcons();
  SetIsNew(showsFlags_ && card->IsNew);
}

void CardThumbnailSwf::SetSortOrder(CardSort sort) {
  sortOrder_ = sort;
  parts_->statusLabel->Update(Card.get(), sort);
  // Shows the label again for a valid card, undoing an earlier LevelHidden.
  SetStatusLabelHidden(InvalidCard());
}

void CardThumbnailSwf::ShowTribe(Tribe tribe) {
  parts_->tribe->visible = tribe != Tribe::UNKNOWN;
  parts_->tribe->gotoAndStop(static_cast<int>(tribe));
}

// The old routine is stopped before a new one starts; otherwise a slow earlier load could draw its
// figure over the current one. An empty id leaves the place blank.
void CardThumbnailSwf::SetThumbnail(const std::string& assetId, float delay) {
  parts_->chara->graphics.Clear();
  StopLoadTask();
  if (!assetId.empty()) loadPieceTask_ = EngineUtils::StartAsyncRoutine(DrawChara(parts_->chara.get(), assetId, delay));
}

void CardThumbnailSwf::StopLoadTask() {
  // The handle is cleared as it is passed on, so a routine is stopped once at most.
  if (loadPieceTask_) EngineUtils::StopAsyncRoutine(std::exchange(loadPieceTask_, nullptr));
}

void CardThumbnailSwf::UnloadCharaMaterial() {
  if (!InvalidCard()) AssetBundleUtils::UnloadCharaMaterial(Card->AssetId, PIECE, false);
}

void CardThumbnailSwf::SetCount(int count) {
  parts_->statusLabel->SetCount(count);
}

void CardThumbnailSwf::SetRank(int rank) {
  parts_->statusLabel->SetRank(rank, Card.get());
}

// A null icon is passed on too, which clears the label. The next sort or Reload replaces the icon.
void CardThumbnailSwf::SetDeckType(DeckType deckType) {
  auto icon = IconFactory::CreateDeckType(deckType, 64);
  if (icon) icon->x = -65;
  parts_->statusLabel->SetCustomIconToFront(std::move(icon));
}

void CardThumbnailSwf::UpdateSpecialInfo(const CardSpecialInfo* info) {
  // Having something special is required here because the view needs at least one type to show.
  if (!info || !info->HasSpecial()) return RemoveSpecialInfo();
  if (!parts_->specialInfo)
    parts_->specialInfo = AddAt(*Asset(), std::make_shared<CardThumbnailSpecialInfo>(), 26, 6);  // beside the left icon
  parts_->specialInfo->Update(*info);
}

void CardThumbnailSwf::RemoveSpecialInfo() {
  EndView(parts_->specialInfo);
}

// No view is made just to show nothing; an existing one is hidden and kept for the next count.
void CardThumbnailSwf::UpdateSelectCount(std::optional<int> count) {
  if (count && !parts_->selectCount) parts_->selectCount = Asset()->AddChild(std::make_shared<CardSelectCountView>());
  if (parts_->selectCount) parts_->selectCount->Update(count);
}

void CardThumbnailSwf::RemoveSelectCount() {
  EndView(parts_->selectCount);
}

void CardThumbnailSwf::AddCustomAsset(std::shared_ptr<DisplayObject> clip) {
  // The former clip goes first, so there is one at most; null only removes it.
  RemoveClip(parts_->custom);
  if (clip) parts_->custom = Asset()->AddChild(std::move(clip));
}

// --- Marks

void CardThumbnailSwf::LeftIcon(CardIcon icon, bool enabled) {
  parts_->leftIcon->UpdateAt(icon, enabled);
}
void CardThumbnailSwf::EvolutionIcons(EvolutionType evolutionType, bool generalEvolutionEnabled) {
  parts_->rightIcon->EvolutionIcons(evolutionType, generalEvolutionEnabled);
}
bool CardThumbnailSwf::IsNotification() const {
  return parts_->rightIcon->Has(Icon::NOTIFICATION);
}
void CardThumbnailSwf::SetIsNotification(bool value) {
  parts_->rightIcon->UpdateAt(Icon::NOTIFICATION, value);
}
bool CardThumbnailSwf::IsNew() const {
  return parts_->rightIcon->Has(Icon::NEW);
}
void CardThumbnailSwf::SetIsNew(bool value) {
  parts_->rightIcon->UpdateAt(Icon::NEW, value);
}
bool CardThumbnailSwf::IsSkillWarning() const {
  return parts_->rightIcon->Has(Icon::SKILL_WARNING);
}
void CardThumbnailSwf::SetIsSkillWarning(bool value) {
  parts_->rightIcon->UpdateAt(Icon::SKILL_WARNING, value);
}
bool CardThumbnailSwf::Checked() const {
  return parts_->rightIcon->Has(Icon::CHECKED);
}

// A checked card is dark and hides its reasons. Unchecked, it returns to what isEnabled_ says.
void CardThumbnailSwf::SetChecked(bool value) {
  parts_->rightIcon->UpdateAt(Icon::CHECKED, value);
  ToDarken(value || !isEnabled_);
  SetReasonsHidden(value);
  // The refusing sound is for a disabled card that isn't checked; a checked one keeps the normal
  // sound because a tap on it can still take the check away.
  SetClickSound(!value && !isEnabled_);
}

void CardThumbnailSwf::ShowFront() {
  parts_->container->visible = true;
  EndView(parts_->back);
}

// The back is rebuilt only for another rarity. Reload doesn't touch it, so after a change of card
// ShowBack must be called again.
void CardThumbnailSwf::ShowBack() {
  const RarityType rarity = InvalidCard() ? RarityType::UNKNOWN : Card->RarityType();
  parts_->container->visible = false;
  if (parts_->back && parts_->back->RarityType == rarity) return;
  EndView(parts_->back);
  parts_->back = Asset()->AddChild(std::make_shared<PieceBack>(rarity));
}

void CardThumbnailSwf::UpdatePieceColor(bool toWhite) {
  parts_->base->gotoAndStop(toWhite ? 2 : 1);
}

// The figure is hidden while measuring, so that the bounds don't depend on whether it has loaded,
// and then gets its former visibility back.
Rectangle CardThumbnailSwf::GetBounds(const DisplayObject* container) const {
  const bool wasVisible = std::exchange(parts_->chara->visible, false);
  const Rectangle bounds = DisplayObject::GetBounds(container);
  parts_->chara->visible = wasVisible;
  return bounds;
}

// --- Enabled and disabled

void CardThumbnailSwf::SetEnabled(bool enabled) {
  isEnabled_ = enabled;
  ToDarken(!enabled);
  SetClickSound(!enabled);
}

// The button plays SeClickEnabled on a tap, so refusing swaps the other sound into it. Without a
// button there is nothing to set.
void CardThumbnailSwf::SetClickSound(bool isRefused) {
  if (const auto& button = parts_->button)
    button->SeClickEnabled = isRefused ? button->SeClickDisabled : UIButtonSwf::DEFAULT_ENABLED_SE;
}

CardDisableReason CardThumbnailSwf::DisableReason() const {
  return parts_->reason;
}

// The label is rebuilt only when the reason changes, but the rest runs each time, so the same
// reason given again shows a hidden label. MAX_SELECTED, for one, has no label and yet darkens the
// card.
void CardThumbnailSwf::SetDisableReason(CardDisableReason reason) {
  if (std::exchange(parts_->reason, reason) != reason) {
    RemoveClip(parts_->disableReason);
    if (HasLabel(reason)) {
      parts_->disableReason =
          AddAt(*parts_->reasons, Untouchable(PieceSymbol("PieceDisableReason_" + std::string(EnumName(reason)))),
                MIDDLE, MIDDLE);
    }
  }
  SetDisableReasonHidden(false);
  SetEnabled(reason == CardDisableReason::OK);
  // Both labels stand at the same spot, so warnings wait until the card is usable.
  SetWarningReasonsHidden(reason != CardDisableReason::OK);
}

void CardThumbnailSwf::RemoveDisableReason() {
  // Skipped at OK, because setting OK again would enable a card that was disabled through
  // SetEnabled.
  if (DisableReason() != CardDisableReason::OK) SetDisableReason(CardDisableReason::OK);
}

// NONE entries stay in warningReasons_ but get no label; if nothing else is given, the view is
// removed.
void CardThumbnailSwf::SetWarningReasons(std::vector<CardWarningReason> reasons) {
  warningReasons_ = std::move(reasons);
  std::vector<std::string> symbols;
  for (const CardWarningReason reason : warningReasons_)
    if (reason != CardWarningReason::NONE) symbols.push_back("CardWarningReason_" + std::string(EnumName(reason)));
  if (symbols.empty()) return EndView(parts_->warnings);
  if (!parts_->warnings)
    parts_->warnings = AddAt(*parts_->reasons, Untouchable(std::make_shared<RotationLabelView>(1, 10)), MIDDLE, MIDDLE);
  parts_->warnings->Update(LinkageSWF::MAIN_PIECE, symbols);
  // A view just made is visible, so it must be hidden here if a disable reason already holds the
  // spot.
  SetWarningReasonsHidden(DisableReason() != CardDisableReason::OK);
}

void CardThumbnailSwf::ToDarken(bool value) {
  parts_->container->colorTransform = ThumbnailColor::Of(value);
}

bool CardThumbnailSwf::IsLongTouch() const {
  return parts_->button && parts_->button->IsLongTouch();
}

// --- Hiding parts

bool CardThumbnailSwf::HiddenCharacter() const {
  return !parts_->chara->visible;
}
void CardThumbnailSwf::SetHiddenCharacter(bool hidden) {
  parts_->chara->visible = !hidden;
}
bool CardThumbnailSwf::StatusHidden() const {
  return !parts_->statuses->visible;
}
void CardThumbnailSwf::SetStatusHidden(bool hidden) {
  parts_->statuses->visible = !hidden;
}
bool CardThumbnailSwf::StatusLabelHidden() const {
  return !parts_->statusLabel->visible;
}
void CardThumbnailSwf::SetStatusLabelHidden(bool hidden) {
  parts_->statusLabel->visible = !hidden;
}
// Hides the label only while it shows a level. With the ATTACK sort, hidden = true still leaves it
// visible, and it isn't applied to later sorts.
void CardThumbnailSwf::LevelHidden(bool hidden) {
  SetStatusLabelHidden(hidden && parts_->statusLabel->IsLevel());
}
// False also when there is no label at all, so it doesn't tell whether one is on show.
// WarningReasonsHidden works the same way.
bool CardThumbnailSwf::DisableReasonHidden() const {
  return parts_->disableReason && !parts_->disableReason->visible;
}
void CardThumbnailSwf::SetDisableReasonHidden(bool hidden) {
  if (parts_->disableReason) parts_->disableReason->visible = !hidden;
}
bool CardThumbnailSwf::WarningReasonsHidden() const {
  return parts_->warnings && !parts_->warnings->visible;
}
void CardThumbnailSwf::SetWarningReasonsHidden(bool hidden) {
  if (parts_->warnings) parts_->warnings->visible = !hidden;
}
bool CardThumbnailSwf::ReasonsHidden() const {
  return !parts_->reasons->visible;
}
void CardThumbnailSwf::SetReasonsHidden(bool hidden) {
  parts_->reasons->visible = !hidden;
}

}  // namespace game
