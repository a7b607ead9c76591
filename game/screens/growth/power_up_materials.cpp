/*
 * Lets the player pick the cards to be spent on a power-up and hands them back through the
 * request's callback. A tap is validated, then changes the picks through Replace(), which calls
 * ShowPicks() to renew the validator, the thumbnails, the bar and the footer message. A pick that
 * would waste something is added first and taken back if he declines. The screen has two forms:
 * two tabs for all cards and for reinforce cards, or one list of cards with the same skill. The
 * validator depends on the card and the picks, so it has to be renewed whenever either changes.
 */
#include "game/screens/growth/power_up_materials.h"

#include "engine/run/container.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/growth.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/lent_cards.h"
#include "game/screens/growth/material_list.h"
#include "game/screens/growth/material_status_view.h"
#include "game/screens/growth/refusals.h"
#include "game/services/app/application.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/menus/tutorial_view.h"
#include "game/ui/widgets/lists/section_table_view.h"

namespace game {
namespace {

// Decides which cards of the bank appear in the reinforce tab.
bool IsReinforceCard(const MetaCardModel& card) {
  return CardTypeInfoList::Instance().IsReinforceCardType(card.CardType);
}

class PowerUpMaterialCardBoxViewController : public MaterialListViewController {
 public:
  // A request for REINFORCE opens the second tab, and the others open the first. The base class
  // reads only the box kind, so the rest can be moved into the members afterwards.
  PowerUpMaterialCardBoxViewController(DisplayObjectContainer& container, PowerUpMaterialsRequest request)
      : MaterialListViewController(container, Content::CARD_BOX_POWER_UP_MATERIALS, "強化 駒選択",
                                   request.box == PowerUpMaterialCardBox::REINFORCE ? 1 : 0, LinkageSWF::CARD_POWERUP),
        isSameSkillCardBox_(request.box == PowerUpMaterialCardBox::SAME_SKILL),
        check_(std::move(request.check)),
        complete_(std::move(request.complete)),
        card_(std::move(request.card)),
        materials_(std::move(request.materials)) {}

  bool BackableByAndroidBackButton() const override { return !IsTutorialShown(); }

  void Destroy() override {
    // The same-skill list has one tab, so its state would not fit the two tabs stored under this
    // key. Empty states, from a screen closed before its lists were made, must not replace the
    // stored ones.
    if (!isSameSkillCardBox_ && !AllTabStates().empty())
      CardBoxStateCache::Set(CardBoxCacheKey::POWER_UP_MATERIAL, AllTabStates());
    MaterialListViewController::Destroy();
  }

 private:
  Bar CreateBar() override {
    // Clearing is a replacement by no picks at all, so it refreshes the screen the same way as a
    // single tap. A tap on the card in the bar opens its detail.
    status_ = std::make_shared<PowerUpMaterialsStatusView>(
        [this] { Complete(); }, [this] { Replace(PowerUpMaterials()); }, [this] { PresentCardDetail(card_); });
    return {status_, PowerUpMaterialsStatusView::PSD_HEIGHT};
  }

  // --- The lists

  CardBoxStateType TypeOfTab(int tab) const {
    using enum CardBoxStateType;
    // The same-skill list ignores the tab. Otherwise tab 0 is NORMAL and tab 1 REINFORCE.
    return isSameSkillCardBox_ ? SAME_SKILL : tab == 0 ? NORMAL : REINFORCE;
  }
  // Decides the sections, their titles and the folding alike, so those can't disagree.
  bool HasBankSection(int tab) const { return TypeOfTab(tab) != CardBoxStateType::NORMAL; }

  int NumOfTabs() const override { return isSameSkillCardBox_ ? 1 : 2; }
  int NumOfSections(int tab) const override { return HasBankSection(tab) ? 2 : 1; }
  bool HeaderHidden(int) const override { return isSameSkillCardBox_; }
  bool SortEnabled(int, int) const override { return !isSameSkillCardBox_; }
  bool FilterEnabled(int, int) const override { return !isSameSkillCardBox_; }

  // The order of the groups is that of the sections: his own cards first, those of the bank
  // second, which is what BANK_SECTION = 1 relies on. The number of groups has to equal
  // NumOfSections().
  std::vector<MetaCards> GetAllCards(int tab) const override {
    const MetaCards& owned = store_->GetAllPosessionCards();
    const CardBankModel& bank = UserManager::Instance().CardBank;
    auto& converter = *Application::Services().Resolve<CardBankCardConverter>();
    if (isSameSkillCardBox_) {
      auto found = PowerUpMaterialSameSkillService(converter).SameSkillCards(card_, owned, bank);
      return {std::move(found.CardBox), std::move(found.CardBank)};
    }
    if (!HasBankSection(tab)) return {owned};
    return {owned, converter.ToMetaCards(bank.Cards(), IsReinforceCard)};
  }

  State CreateState(int tab) const override {
    const CardBoxStateCache::States known = CardBoxStateCache::Get(CardBoxCacheKey::POWER_UP_MATERIAL);
    // Stored states are used only if there is one for each tab, so the index can't run past the
    // end. Otherwise the tab starts with a fresh state.
    if (!isSameSkillCardBox_ && std::ssize(known) == NumOfTabs()) return known[static_cast<std::size_t>(tab)];
    return std::make_shared<CardBoxState>(isSameSkillCardBox_   ? SameSkillCardBoxState(card_)
                                          : HasBankSection(tab) ? CardBoxReinforceState()
                                                                : CardBoxNormalState());
  }

  std::shared_ptr<ICardSortInfo> CreateSortInfo(int tab) const override {
    return CardSortInfoFactory::GetPowerUpMaterialCardBox(TypeOfTab(tab));
  }

  // Reads the tab's checked filters, so the states of the tabs must have been made before. A
  // missing one throws.
  CardFilterList CreateFilterInfoList(int tab) const override {
    return CardFilterFactory::CreatePowerUpMaterialCardBox(
        card_, *store_, AllTabStates().at(static_cast<std::size_t>(tab))->CheckedFilterIndexList, TypeOfTab(tab));
  }

  // --- Their titles. A tap on those of the reinforce tab folds the section.

  float SectionTitleHeight(int tab, int) const override { return HasBankSection(tab) ? 150 : 0; }

  Clip SectionTitle(int tab, int section) override {
    // The normal tab has a title height of 0 and therefore no clip either.
    if (!HasBankSection(tab)) return nullptr;
    const auto create = [](std::string_view symbol) {
      return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, symbol);
    };
    const bool isBank = section == BANK_SECTION;
    if (isSameSkillCardBox_) return create(isBank ? "SectionTitleCardBank" : "SectionTitlePosessionCard");
    const Clip symbol = create(isBank ? "SectionTitleCardBank2" : "SectionTitlePosessionCard2");
    const Clip title = AppDisplayObjectContainer::AsMovieClip(symbol, "Title");
    const auto index = static_cast<std::size_t>(section);
    // Frame 1 stands for an open section, frame 2 for a folded one.
    AppDisplayObjectContainer::AsMovieClip(title, "Button")->gotoAndStop(sectionVisible_.at(index) ? 1 : 2);
    // The button is kept in a member for as long as its title is in use, and a title made again
    // replaces it. A tap flips the flag before the cells are updated, since they ask for it
    // through DelegateSectionVisible().
    sectionButtons_.at(index) = ChromeParts::ButtonOn(*title, [this, index] {
      sectionVisible_.at(index) = !sectionVisible_.at(index);
      TableView()->UpdateVisibleCells();
    });
    return symbol;
  }

  // Only the reinforce tab can fold. The other lists ignore the flags, so a section folded there
  // never hides cards elsewhere.
  bool DelegateSectionVisible(int section) const override {
    return isSameSkillCardBox_ || !HasBankSection(TabIndex()) || sectionVisible_.at(static_cast<std::size_t>(section));
  }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    // Without a valid card there is nothing to validate, so the thumbnail is left as it is.
    if (thumbnail.InvalidCard()) return;
    thumbnail.SetDisableReason(Validate(thumbnail.Card));
    thumbnail.SetChecked(materials_.Contains(thumbnail.Card->UqId));
    thumbnail.LevelHidden(thumbnail.IndexPath.Section == BANK_SECTION);
  }

  // --- Picking

  CardDisableReason Validate(const MetaCard& card) const {
    // Relies on validator_ being set. FollowBox() does that on entry, before the first thumbnail
    // is made.
    return validator_->Validate(*store_, UserManager::Instance().User(), card);
  }

  // The order decides what a tap means. A long touch shows the detail even of a card that can't be
  // picked, and a picked card is taken out before any validation, so he can always undo a pick.
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.InvalidCard()) return;
    if (thumbnail.IsLongTouch()) return PresentCardDetail(card);
    if (materials_.Contains(card->UqId)) return Replace(materials_.Remove(*card));
    if (const CardDisableReason reason = Validate(card); reason != CardDisableReason::OK) return Refuse(reason, *card);
    // Taken before the card is added, because the warning compares the skill rates without it and
    // with it.
    const PowerUpForecast before(*check_, *card_, materials_.Cards());
    Replace(materials_.Add(card));
    ConfirmIfRequired(card, before);
  }

  void Refuse(CardDisableReason reason, const MetaCardModel& card) const {
    if (reason == CardDisableReason::USELESS) {
      PowerUpAlertFactory::CreateCantPowerUpUseless(validator_->GetDisableUselessReasons(card));
    } else if (reason == CardDisableReason::SHORT_GOLD) {
      // The alert names the gold that is missing, and his consent leads to the screen where cards
      // are sold.
      const std::int64_t missing =
          PowerUpValidator::ShortGold(*check_, *card_, materials_, UserManager::Instance().User().Gold);
      AlertsFactory::CreateShortGold(missing, CardParting::OnAnswer([](bool isAgreed) {
                                       if (isAgreed)
                                         MainSceneHelper::SelectTab(TabContent::CARD_BOX, Content::CARD_BOX_SALE);
                                     }));
    } else {
      TellWhyItStays(SpentFor::POWER_UP, reason, card, *store_, PowerUpMaterials::MAX_COUNT);
    }
  }

  // Warns of what would be lost or wasted. Only his consent keeps the pick.
  void ConfirmIfRequired(const MetaCard& material, const PowerUpForecast& before) {
    // The card is already among the picks here, so this forecast includes it.
    const PowerUpForecast now(*check_, *card_, materials_.Cards());
    const int hpPlus = check_->CalculateHPPlus(materials_.Cards(), *card_);
    const int atkPlus = check_->CalculateATKPlus(materials_.Cards(), *card_);
    std::vector<PowerUpMaterialStatus> statuses = PowerUpValidator::GetPowerUpMaterialStatusWhenChecked(
        *store_, UserManager::Instance().User(), *card_, *material, {before.SkillLevelUpRate, now.SkillLevelUpRate},
        {before.ComboSkillLevelUpRate, now.ComboSkillLevelUpRate});
    // Compares what this card alone adds with the sum of all picks, to tell whether its plus
    // values still count.
    for (const PowerUpMaterialStatus status : PowerUpValidator::GetPowerUpMaterialStatusWhenCheckedPlus(
             *card_, *material, check_->CalculateHPPlus({material}, *card_),
             check_->CalculateATKPlus({material}, *card_), hpPlus, atkPlus))
      statuses.push_back(status);
    if (statuses.empty()) return;
    const auto answered = [this, material](bool isAgreed) {
      // Declining removes just this card. The other picks stay as they are when he answers.
      if (!isAgreed) Replace(materials_.Remove(*material));
    };
    // Passes the part of the plus values that the forecast doesn't grant: if the materials add up
    // to 30 and the forecast gives 25, it is 5.
    PowerUpAlertFactory::CreatePowerUpStateCheck(*store_, statuses, *material, hpPlus - now.HPPlus,
                                                 atkPlus - now.ATKPlus, CardParting::OnAnswer(WhileAlive(answered)));
  }

  void Replace(PowerUpMaterials materials) {
    materials_ = std::move(materials);
    ShowPicks();
  }

  void ShowPicks() override {
    // Renewed before the thumbnails, which ask it whether they can be picked: one more pick
    // changes the gold needed and the room left.
    validator_.emplace(*check_, *card_, materials_);
    // Without the bar there is no view to update, for instance when an answer arrives after the
    // screen has disappeared. The validator is current all the same.
    if (!IsShown()) return;
    UpdateVisibleThumbnails();
    status_->Update(card_, PowerUpForecast(*check_, *card_, materials_.Cards()));
    const std::int64_t gold = UserManager::Instance().User().Gold;
    // One message at a time: a full selection goes before a lack of gold.
    UpdateFooterMessage(materials_.MaxSelected() ? std::optional("ErrorsMaxSelected_8")
                        : PowerUpValidator::IsShortGold(*check_, *card_, materials_, gold)
                            ? std::optional("ErrorsShortGold")
                            : std::nullopt);
  }

  std::optional<std::string> GetTutorialCardUqId() const override { return TutorialPowerUpModel::MATERIAL_CARD_UQID; }

  Task<> Teach() override {
    if (!IsLentForPowerUp(*card_)) co_return;
    Task<int> picking = ShowTutorial(TutorialStep::PowerUpSelectMaterial, {TableView()->GetCellRect({0, 0})});
    co_await picking;
    // Picks the lesson's material by its id, whichever cell was marked, and without validation.
    // The tutorial then marks the bar's button and completes for him.
    Replace(PowerUpMaterials({store_->CardBox().Item(TutorialPowerUpModel::MATERIAL_CARD_UQID)}));
    co_await ShowTutorial(TutorialStep::PowerUpFixMaterialCard, status_->CompleteArea());
    Complete();
  }

  void Complete() {
    // The callback pops this screen and may destroy it, so it runs from a local copy and not from
    // the member.
    const auto complete = complete_;
    complete(materials_);
  }

  bool FollowBox() override {
    // Null when the card has left the box. The screen then pops, and the caller must stop at once,
    // since card_ can no longer be read.
    card_ = store_->CardBox().Item(card_->UqId);
    if (!card_) {
      Pop();
      return false;
    }
    materials_ = materials_.Filter(store_->CardBox());
    // Needed here as well as in ShowPicks(), because on entry the list is built, and its
    // thumbnails validated, before that is called.
    validator_.emplace(*check_, *card_, materials_);
    return true;
  }

  const bool isSameSkillCardBox_;
  const std::shared_ptr<const PowerUpCheckModel> check_;
  const std::function<void(PowerUpMaterials)> complete_;
  MetaCard card_;
  PowerUpMaterials materials_;
  std::optional<PowerUpMaterialValidator> validator_;  // of these materials
  std::shared_ptr<PowerUpMaterialsStatusView> status_;
  // For the reinforce tab, by section. Both start open, and the flags last as long as the screen.
  std::array<bool, 2> sectionVisible_{true, true};
  std::array<std::shared_ptr<UIButtonSwf>, 2> sectionButtons_;
};

}  // namespace

ScreenPtr MakePowerUpMaterials(DisplayObjectContainer& container, PowerUpMaterialsRequest request) {
  return std::make_shared<PowerUpMaterialCardBoxViewController>(container, std::move(request));
}

}  // namespace game
