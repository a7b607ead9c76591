/*
 * Fills copies of the thumbnail templates for cards, rewards and packs, and loads such a copy on
 * demand for a stage's cell. Each method wraps its own object in a short-lived ThumbnailParts,
 * which finds nodes below "Base/" and shows or hides them. Initialize comes first, since it wires
 * the button and sets which labels are allowed; Display can then be repeated with other content.
 * The button also carries the tint that darkens what is complete.
 */
#include "game/ui/thumbnails/canvas_thumbnails.h"

#include "engine/base/number_text.h"
#include "engine/canvas/ui_container.h"
#include "game/base/scene_objects.h"
#include "game/base/view/ray_cast_target.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/ui/thumbnails/canvas_status.h"
#include "game/ui/thumbnails/reward_looks.h"
#include "game/ui/thumbnails/thumbnail.h"
#include "game/ui/thumbnails/thumbnail_texture.h"
#include "game/ui/widgets/buttons/canvas_button.h"

namespace game {
namespace {

// The nodes of a thumbnail's template, and what they show.
class ThumbnailParts {
 public:
  // Keeps only a reference to the thumbnail's object, so it is made on the spot and not stored.
  explicit ThumbnailParts(const Component& thumbnail) : root_(thumbnail.Object()) {}

  SceneObject& operator[](const std::string& path) const { return OptionalNode(root_, "Base/" + path); }
  ThumbnailTexture& Picture(const std::string& path = "ThumbnailTexture/Thumbnail") const {
    return (*this)[path].GetOrAddComponent<ThumbnailTexture>();
  }
  CanvasText& Text(const std::string& path) const { return (*this)[path].GetOrAddComponent<CanvasText>(); }

  void SetSprite(const std::string& path, const std::string& name) const { ShowSpriteAt(root_, "Base/" + path, name); }

  void ShowPiece(const std::string& assetId, Tribe tribe) const {
    // An empty id becomes no name at all, rather than the name of a card without an id.
    const auto name = assetId.empty() ? std::nullopt : std::optional(AssetNameTable::Card(assetId));
    Picture().Load(name, ThumbnailRect::Offset(RewardType::CARD), ThumbnailRect::Scale(RewardType::CARD));
    ShowTribe(tribe);
  }

  void ShowTribe(Tribe tribe) const {
    (*this)["CardThumbnailBase"].SetActive(tribe != Tribe::UNKNOWN);
    // The icon lies inside the base, so for UNKNOWN it is hidden along with it, whatever sprite is
    // set.
    SetSprite("CardThumbnailBase/TribeIcon", "tribe_" + NumberText(static_cast<int>(tribe)));
  }

  void ShowRarity(const MetaCardModel* card, CardSort sort) const {
    // These two sorts leave the rarity out even when there is a card. UNKNOWN then switches the
    // icon off.
    const bool isShown = card && sort != CardSort::TYPE && sort != CardSort::SKILL_AND_COMBO;
    const RarityType rarity = isShown ? card->RarityType() : RarityType::UNKNOWN;
    (*this)["RarityLabel/RarityIcon"].SetActive(rarity != RarityType::UNKNOWN);
    (*this)["RarityLabel/SrEffect"].SetActive(rarity >= RarityType::S);
    SetSprite("RarityLabel/RarityIcon", "rarity_" + NumberText(static_cast<int>(rarity)));
  }

  void ShowStatus(const MetaCardModel* card, CardSort sort) const {
    // Without a card every text is emptied, so nothing of an earlier card remains. The plates
    // follow their texts: sorting by ATTACK with 1200 gives "ATK." and "1200" on the first plate
    // and hides the second.
    const Status status = card ? StatusOf(*card, sort) : Status();
    (*this)["StatusLabel/Plate"].SetActive(!status.first.empty());
    (*this)["StatusLabel/SecondPlate"].SetActive(!status.second.empty());
    Text("StatusLabel/Label").text = status.label;
    Text("StatusLabel/Value1").text = status.first;
    Text("StatusLabel/Value2").text = status.second;

    const bool showsType =
        card && card->CardType > 0 && (sort == CardSort::TYPE || sort == CardSort::TYPE_IN_CARD_BANK);
    (*this)["StatusLabel/CardType"].SetActive(showsType);
    // Type 1 is the fighter and every other positive type gets "reinforce"; zero and below show no
    // icon.
    if (showsType) SetSprite("StatusLabel/CardType", card->CardType == 1 ? "fighter" : "reinforce");
    // Both skills appear for each of these sorts, even for SKILL1 or SKILL2. StatusOf has no value
    // for them, so the plates are hidden meanwhile.
    const bool showsSkills =
        card && (sort == CardSort::SKILL1 || sort == CardSort::SKILL2 || sort == CardSort::SKILL_AND_COMBO);
    ShowSkillLabel((*this)["StatusLabel/PrimarySkill"], showsSkills ? card->Skill_Primary.get() : nullptr);
    ShowSkillLabel((*this)["StatusLabel/SecondarySkill"], showsSkills ? card->Skill_Secondary.get() : nullptr);
  }

  void SetStatusShown(bool isShown) const {
    (*this)["StatusLabel"].SetActive(isShown);
    (*this)["RarityLabel"].SetActive(isShown);
  }

  // Darkens all but the mark.
  void ShowComplete(UIButton& button, bool isComplete) const {
    SceneObject& mark = (*this)["Complete"];
    mark.SetActive(isComplete);
    mark.transform.SetLocalScale({1.15f, 1.15f, 1});
    // The search starts at the mark's parent and includes inactive parts, so those shown later
    // have the right tint too. Only the mark and its direct children are spared; anything nested
    // deeper in it would be darkened. Calling with false takes the same path and gives the parts
    // their normal tint back.
    for (const CanvasElement* element : mark.Parent()->GetComponentsInChildren<CanvasElement>(true)) {
      const bool isOfMark = &element->Object() == &mark || element->Object().Parent() == &mark;
      if (!isOfMark && !IsRayCastTarget(*element)) button.OverrideNormalColor(*element, ThumbnailColor::Of(isComplete));
    }
  }

 private:
  struct Status {
    std::string label{}, first{}, second{};
  };

  // Chooses the label and up to two values for a sort; an empty value hides its plate.
  static Status StatusOf(const MetaCardModel& card, CardSort sort) {
    using enum CardSort;
    switch (sort) {
      case ATTACK:
        return {"ATK.", NumberText(card.ATK)};
      case HP:
        return {"HP.", NumberText(card.HP)};
      case COST:
        return {"Cost.", NumberText(card.Cost)};
      case REF_NO:
      case REQUEST_CARD:
        // A rental card has its number masked.
        return {"No.", card.IsTavelabRental() ? "---" : NumberText(card.ReferenceNo)};
      case PLUS:
        // The one case that fills both plates, HP first and attack second.
        return {"Plus", "+" + NumberText(card.HPPlus), "+" + NumberText(card.AttackPlus)};
      case CARD_BANK_COUNT:
      case TYPE_IN_CARD_BANK:
        return {"", "x" + NumberText(card.CardCount)};
      case GETTIME:
      case RARITY:
      case ELEMENT:
      case LEVEL:
      case TYPE:
      case FAVORITE:
      case ROOT_CARD_ID:
      case EVENT_NOTIFICATION:
      case LEND_CARD:
        // Sorts without a number of their own fall back to the level. The colour tag is part of
        // the text, so the label must understand such markup.
        return {"Lv.", card.IsMaxLevel() ? "<color=#ffd850>Max</color>" : NumberText(card.Level)};
      default:
        // UNKNOWN ends here too, which is how Initialize gets an empty status.
        return {};
    }
  }

  SceneObject& root_;
};

// Their pictures are drawn for the vector screens, which show them unscaled.
bool HasWideMargin(RewardType type) {
  using enum RewardType;
  return type == EVOITEM || type == GACHA_TICKET || type == EVENT_COIN || type == PROFILE_CARD_BOX;
}

// Gives the number in the plate's sprite name, from 1 to 5. Rewards without a rarity keep 1, and
// values outside are pulled in: 0 gives 1 and 7 gives 5.
int PlateOf(const ImmutableRewardModel& reward) {
  int rarity = 1;
  if (const auto* item = reward.ToItem<EvolutionItemReward>(); item && item->EvoItem) rarity = item->EvoItem->Rarity;
  if (const auto* item = reward.ToItem<SkinItemReward>()) rarity = item->Rarity;
  if (const auto* item = reward.ToItem<SkinCharaReward>()) rarity = item->Rarity;
  return std::clamp(rarity, 1, 5);
}

}  // namespace

// The first call adds the button and later ones return the same. The return type is qualified
// because the method's name hides the class's.
game::UIButton& CanvasThumbnail::UIButton() const {
  return Object().GetOrAddComponent<UIShiftDownButton>();
}

void CanvasThumbnail::AddButton(SelectCallback selectCallback) {
  // The button tints only what is there before it.
  if (Object().Find("Base/ThumbnailTexture")) ThumbnailParts(*this).Picture().Image();
  // The button alone says whether a finger stops here, whichever parts are shown later.
  for (CanvasElement* part : Object().GetComponentsInChildren<CanvasElement>(true)) part->takesPointer = false;
  UIButton().EnabledLongTouch = true;
  // Has to be noted before the callback is moved into the lambda, after which it can no longer be
  // tested.
  const bool takesTaps = selectCallback != nullptr;
  UIButton().Initialize([this, callback = std::move(selectCallback)](game::UIButton&) {
    // IndexPath is read at the tap, not now, so a thumbnail that is given another index reports
    // the new one.
    if (callback) callback(IndexPath);
  });
  // Without a callback the button still exists for tinting but lets taps through.
  UIButton().SetRaycast(takesTaps);
}

// --- Cards

void CardThumbnail::Initialize(bool enabledHole, SelectCallback selectCallback) {
  AddButton(std::move(selectCallback));
  const ThumbnailParts parts(*this);
  parts["Hole"].SetActive(enabledHole);
  // With no card the plates, the type, the skills and the rarity are all off until the first
  // Display.
  parts.ShowStatus(nullptr, CardSort::UNKNOWN);
  parts.ShowRarity(nullptr, CardSort::UNKNOWN);
}

// Shows the bare piece of a card that is known only by its picture and tribe, so status and rarity
// are hidden.
void CardThumbnail::Display(const std::string& assetId, Tribe tribe) {
  ThumbnailParts(*this).ShowPiece(assetId, tribe);
  SetStatusHidden(true);
}

// Fills the labels but does not switch them on. After the other Display they stay hidden until
// SetStatusHidden(false).
void CardThumbnail::Display(const MetaCardModel& card, CardSort sort) {
  const ThumbnailParts parts(*this);
  parts.ShowPiece(card.AssetId, card.Tribe);
  parts.ShowStatus(&card, sort);
  parts.ShowRarity(&card, sort);
  parts["ProtectIcon"].SetActive(card.IsProtect);
}

bool CardThumbnail::StatusHidden() const {
  // One label answers for both, since SetStatusHidden switches status and rarity together.
  return !ThumbnailParts(*this)["StatusLabel"].ActiveSelf();
}

void CardThumbnail::SetStatusHidden(bool hidden) {
  ThumbnailParts(*this).SetStatusShown(!hidden);
}

void CardThumbnail::SetDeckType(DeckType deckType) {
  const ThumbnailParts parts(*this);
  parts["DeckType"].SetActive(deckType != DeckType::UNKNOWN);
  parts.SetSprite("DeckType", "deck_type_" + NumberText(static_cast<int>(deckType)));
}

void CardThumbnail::SetWhite(bool isWhite) {
  ThumbnailParts(*this).SetSprite("CardThumbnailBase", isWhite ? "piece_bw_w" : "piece_bw_b");
}

void CardThumbnail::AnchorLeftTop() {
  CanvasRect& rect = RectOf(Object());
  // With anchors and pivot in the same corner, positions count from the parent's top left to the
  // thumbnail's own.
  rect.anchorMin = rect.anchorMax = rect.pivot = {0, 1};
}

// --- Rewards

void RewardThumbnail::Initialize(bool displayAmount, bool displayCardStatus, bool displayHole,
                                 SelectCallback selectCallback) {
  displayAmount_ = displayAmount;
  // Display needs this later, and it must be read before the callback is moved away below.
  takesTaps_ = selectCallback != nullptr;
  const ThumbnailParts parts(*this);
  // The tag's pictures are created before AddButton because the button would not tint those added
  // afterwards.
  for (const char* path : {"TagThumbnail/Plate", "TagThumbnail/Icon"}) {
    parts.Picture(path).HasOwnSize = false;
    parts.Picture(path).Image();
  }
  AddButton(std::move(selectCallback));
  parts["Amount"].SetActive(displayAmount);
  // Amount and card status exclude each other, and the amount wins when both are asked for.
  parts.SetStatusShown(displayCardStatus && !displayAmount);
  parts["Hole"].SetActive(displayHole);
}

void RewardThumbnail::Display(const ImmutableRewardModel& reward, bool isComplete) {
  const ThumbnailParts parts(*this);
  const bool isSkin = reward.Type == RewardType::SKIN_ITEM;  // its picture is small and has no margin
  // The zoom applies to the offset as well as to the scale, so the picture keeps its place as it
  // grows. A skin item takes 1.7 with no offset, the types with a wide margin 1.65, and the rest
  // are left as they are.
  const float zoom = isSkin ? 1.7f : HasWideMargin(reward.Type) ? 1.65f : 1;
  parts.Picture().Load(RewardPicture(reward), isSkin ? Vector2() : ThumbnailRect::Offset(reward.Type) * zoom,
                       ThumbnailRect::Scale(reward.Type) * zoom);

  const auto* cardReward = reward.ToItem<CardReward>();
  // Stays null for other rewards and for a card reward without its card; the calls below then
  // clear the card parts.
  const MetaCardModel* card = cardReward ? cardReward->Card.get() : nullptr;
  // The coloured plate is for what is neither a card, which stands on its tribe's base, nor
  // DECISIVE, which has a base of its own.
  parts["ThumbnailBase"].SetActive(!card && reward.Type != RewardType::DECISIVE);
  parts.SetSprite("ThumbnailBase", "plate_" + NumberText(PlateOf(reward)));
  parts["DecisiveThumbnailBase"].SetActive(reward.Type == RewardType::DECISIVE);
  parts.ShowTribe(card ? card->Tribe : Tribe::UNKNOWN);
  parts.ShowStatus(card, CardSort::LEVEL);
  parts.ShowRarity(card, CardSort::LEVEL);

  const auto* tag = reward.ToItem<TagReward>();
  parts["TagThumbnail"].SetActive(tag && tag->Tag);
  if (tag && tag->Tag) {
    parts.Picture("TagThumbnail/Plate").Load(AssetNameTable::TagBase(tag->Tag->IconBaseName()));
    parts.Picture("TagThumbnail/Icon").Load(AssetNameTable::TagIcon(tag->Tag->Icon));
  }

  // A tap needs both a callback and a detail page for this type, so it is decided anew with each
  // reward.
  UIButton().SetRaycast(takesTaps_ && CommonDefinition::DetailPageExists(reward.Type));
  // An amount of 3 reads "x3" or "3" depending on the type; a reward without an item clears the
  // text.
  parts.Text("Amount").text =
      reward.Item ? (ThumbnailAmountCross::UseCross(reward.Type) ? "x" : "") + NumberText(reward.Item->Amount) : "";
  parts["Amount/GradeIcon"].SetActive(reward.Type == RewardType::SKIN_ITEM);
  SetDarkness(isComplete);
}

void RewardThumbnail::CardStatusHidden(bool hidden) {
  // Touches the status alone, and the rarity stays as Initialize left it. A thumbnail that
  // displays the amount never gets its status back this way.
  ThumbnailParts(*this)["StatusLabel"].SetActive(!hidden && !displayAmount_);
}

void RewardThumbnail::SetDarkness(bool isDarkness) {
  UIButton().UpdateNormalColor(ThumbnailColor::Of(isDarkness));
}

void CompleteableRewardThumbnail::Initialize(bool displayAmount, bool displayCardStatus, bool displayHole,
                                             SelectCallback selectCallback) {
  thumbnail_ = &ThumbnailParts(*this)["RewardThumbnail"].GetOrAddComponent<RewardThumbnail>();
  // Copied once, so IndexPath has to be set before Initialize for the inner thumbnail to have it.
  thumbnail_->IndexPath = IndexPath;
  // The inner thumbnail gets no callback and so takes no taps; the outer button below receives
  // them for the whole.
  thumbnail_->Initialize(displayAmount, displayCardStatus, displayHole, nullptr);
  AddButton(std::move(selectCallback));
}

void CompleteableRewardThumbnail::UpdateComplete(bool isComplete) {
  // The mark sits beside the inner thumbnail under "Base", so the outer button darkens the inner
  // one's parts as well.
  ThumbnailParts(*this).ShowComplete(UIButton(), isComplete);
}

void BeginnerPackThumbnail::Display(const std::string& assetName) {
  ThumbnailParts(*this).Picture().Load(ThumbnailIcon(assetName));
}

void BeginnerPackThumbnail::UpdateComplete(bool isComplete) {
  ThumbnailParts(*this).ShowComplete(UIButton(), isComplete);
}

// --- The place in a stage's cell

void QuestRewardThumbnail::UpdateView(const ImmutableRewardModel* reward, bool isComplete) {
  if (shown_) shown_->DestroyNow();
  // Counts even when there is no reward, so that a load still under way finds itself outdated and
  // shows nothing.
  ++lastRequest_;
  if (reward) RunTask(Show(*reward, isComplete, lastRequest_));
}

// The reward is taken by value because the coroutine goes on after UpdateView has returned, when
// the caller's object may be gone.
Task<> QuestRewardThumbnail::Show(ImmutableRewardModel reward, bool isComplete, int request) {
  const auto* pack = reward.ToItem<GachaPackReward>();
  const AssetName name = AssetNameTable::Thumbnail(pack ? "BeginnerPackThumbnail" : "CompleteableRewardThumbnail");
  // Held from the first request on, and later requests reuse the same reference.
  if (!bundle_) bundle_ = std::make_shared<BundleReference>(AssetBundleManager::Hold(name.Bundle));
  const auto load = AssetBundleLoader::Load(name, true);
  co_await load;
  if (load->HasError()) throw std::runtime_error(load->error());
  const auto original = load->GetAsset<SceneTemplate>();
  // The cell may have been given another reward during the wait. If request 1 finishes after
  // request 2 was made, it stops here and cannot put a second thumbnail into the cell.
  if (!original || request != lastRequest_) co_return;

  shown_ = &original->Object().Clone(&Object());
  EngineUtils::SetLayer(*shown_, Object().layer);
  shown_->transform.SetLocalScale({0.85f, 0.85f, 1});
  CanvasThumbnail::SelectCallback selected;
  // The clone's own index is ignored and the cell's is passed on. Without a callback this stays
  // empty, and the thumbnail takes no taps.
  if (callback_) selected = [this](const game::IndexPath&) { callback_(IndexPath); };
  if (pack) {
    auto& thumbnail = shown_->AddComponent<BeginnerPackThumbnail>();
    thumbnail.Initialize(selected);
    thumbnail.Display(pack->PackAsset);
    thumbnail.UpdateComplete(isComplete);
  } else {
    auto& thumbnail = shown_->AddComponent<CompleteableRewardThumbnail>();
    // Has to precede the calls below, since it creates the inner thumbnail that they fill.
    thumbnail.Initialize(DisplayAmount, true, false, selected);
    thumbnail.CardStatusHidden(true);
    thumbnail.Display(reward);
    thumbnail.UpdateComplete(isComplete);
  }
  // Switched on last, when the content and the tint have been set.
  shown_->SetActive(true);
}

}  // namespace game
