// The catalogue, and its cards that a mode adjusts or bans.
#include "game/screens/cards/catalogue.h"

#include "engine/base/number_text.h"
#include "engine/run/container.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/menu.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/cards/card_filter.h"
#include "game/models/decks/mode_rules.h"
#include "game/screens/cards/cards.h"
#include "game/services/app/application.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/frame/card_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// The condition picks which of the two counters is incremented, and both start at 0. Three cards,
// one of them of a reinforce type, give Normal 2 and Reinforce 1. A card that occurs twice in the
// list counts twice.
BoxCounts::BoxCounts(const MetaCards& cards) {
  for (const MetaCard& card : cards) ++(CardReference::IsReinforceCardType(card.get()) ? Reinforce : Normal);
}

namespace {

// Cards that are nobody's.
class CatalogueListViewController : public AbstractSectionCardListViewController {
 protected:
  using AbstractSectionCardListViewController::AbstractSectionCardListViewController;

 private:
  // Each call makes a new state, so this class carries no filter or sort over from an earlier
  // visit. There is no deck store behind these lists, hence the empty filter argument and the null
  // below.
  State CreateState(int) const override { return std::make_shared<CardBoxState>(); }
  CardFilterList CreateFilterInfoList(int) const override { return CardFilterFactory::CreateReference({}); }
  const game::DeckStore* DeckStore() const override { return nullptr; }
};

// Shows either the notice of maintenance or the cards, as Enter decides. Under maintenance cards_
// stays as it was, which is empty on a first visit.
class ReferenceViewController : public CatalogueListViewController {
 public:
  explicit ReferenceViewController(DisplayObjectContainer& container)
      : CatalogueListViewController(container, Content::REFERENCE, "図鑑") {}

  void Disappear(bool animated) override {
    CatalogueListViewController::Disappear(animated);
    EndView(maintenance_);
  }

  void Destroy() override {
    // The notice is ended on both ways out, since a screen may be destroyed without this class
    // having seen it disappear. Here it goes before the base's teardown.
    EndView(maintenance_);
    CatalogueListViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    const MaintenanceStatus& status = StaticData::Instance().ReferenceMaintenance;
    // Asked before anything is loaded, so that maintenance costs neither artwork nor a request.
    if (status.IsMaintenance()) co_return AddMaintenance(status);
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
    // The list of possessed cards is requested once and then kept with the user. Later visits find
    // it there and go straight on to the cards. OnAppearCard reads it, so it has to be there
    // before the box is added.
    if (!UserManager::Instance().CardBoxPossession.ReferenceExists()) {
      CardBoxReference reference = co_await CardBoxAPIRepository::Reference();
      UserManager::Instance().CardBoxPossession.SetLoadedReference(std::move(reference));
    }
    // Rental cards are left out. GetAllCards hands out cards_, so they must be set before the box
    // view is added.
    cards_ = FilterHelper::Where(CurrentCatalogue().GenerateAllCards(), std::not_fn(&MetaCardModel::IsTavelabRental));
    AddCardBoxView();
  }

  void AddMaintenance(const MaintenanceStatus& status) {
    // Entering again under maintenance replaces the notice instead of laying a second one over it.
    EndView(maintenance_);
    maintenance_ = View().AddChild(std::make_shared<MaintenanceView>(status.Title, status.Message, 800.0f));
    maintenance_->SetContentRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, false);
  }

  int NumOfTabs() const override { return 1; }
  std::vector<MetaCards> GetAllCards(int) const override { return {cards_}; }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::GetReference(); }
  float PieceLoadDelaySeconds() const override { return 1; }

  void OnAppearCard(CardThumbnailSwf& thumbnail) override {
    // Darkening marks a card that the player lacks. It does not block the tap: OnSelectCard opens
    // the detail in either case.
    thumbnail.ToDarken(!UserManager::Instance().CardBoxPossession.Possessed(thumbnail.Card->Id));
  }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    CardDetailFactory::PresentReference(thumbnail.Card->Id, std::nullopt, nullptr);
  }

  MetaCards cards_;
  std::shared_ptr<MaintenanceView> maintenance_;
};

// Those of the ids that are known and released.
MetaCards ReleasedCards(const std::vector<std::string>& cardIds) {
  // Release is judged at the moment of this call. The badge screens call it while they are being
  // built, so a card released while such a screen is open appears when the screen is next made.
  return Application::Services().Resolve<ReferenceMetaCardUseCase>()->CreateReferenceMetaCards(cardIds,
                                                                                               APIClock::Now());
}

// What one mode hands to the shared badge screen: adjusts fills the first tab and banCards the
// second. The maker of each screen puts it together, and the screen then keeps it unchanged.
struct ModeCardLists {
  Content::Name content;
  DeckKind kind;
  SkillAdjustCollection adjusts;
  MetaCards banCards;
  std::optional<int> banReferenceNoFrom{};  // all later cards are banned too
};

// One screen for several modes, with the adjusted cards on tab 0 and the banned ones on tab 1.
// Both lists are fixed on construction; switching tabs merely chooses between them.
class SkillBadgeListViewController : public CatalogueListViewController {
 public:
  // The base is initialised first and reads mode before mode_ moves from it, so the body must use
  // mode_ and no longer mode. A tab other than 1 opens the first one: 0 gives 0, 1 gives 1, and 5
  // gives 0.
  SkillBadgeListViewController(DisplayObjectContainer& container, ModeCardLists mode, int tab)
      : CatalogueListViewController(container, mode.content, std::string(DeckDefinition::SkillBadgeTitle(mode.kind)),
                                    tab == BAN_TAB ? BAN_TAB : 0),
        mode_(std::move(mode)) {
    Look.PreferredNavigationBarTitleIcon = DeckDefinition::NavigationTitleIcon(mode_.kind);
    Look.PreferredNavigationBarStyle =
        DeckDefinition::IsRoyalBattle(mode_.kind) ? NavigationBarStyle::GRAY : NavigationBarStyle::NAVY;
    // The tab lists clones that carry the mode's adjustment, not the catalogue's plain cards. Ids
    // that ReleasedCards drops get no clone, so the tab can be shorter than the mode's list of
    // ids.
    for (const MetaCard& card : ReleasedCards(mode_.adjusts.GetAllSkillAdjustCardIds()))
      badgeCards_.push_back(
          card->CloneWithSkillAdjust(mode_.adjusts.CreateCardSkillAdjust(*card, MetaCardModel::Generator()).get()));
  }

 private:
  static constexpr int BAN_TAB = 1;
  static Clip Symbol(std::string_view name) { return LinkageSWF::CreateMovieClip(LinkageSWF::SKILLBADGE, name); }

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX, LinkageSWF::SKILLBADGE);
    AddCardBoxView();
  }

  int NumOfTabs() const override { return 2; }
  std::vector<MetaCards> GetAllCards(int tab) const override { return {tab == BAN_TAB ? mode_.banCards : badgeCards_}; }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::GetSkillBadge(); }
  Clip TabAsset() const override { return Symbol("BadgeTab"); }
  bool TabCountVisible() const override { return false; }
  Clip CreateEmptyMessage() override {
    // No tab is passed in here, so the text follows the tab that is open now.
    return Symbol(TabIndex() == BAN_TAB ? "EmptyBanCardText" : "EmptyBadgeCardText");
  }

  // True if this is the ban tab and the mode also bans by number. SectionTitleHeight and
  // SectionTitle both ask it, so that the tall space and the notice come and go together.
  bool HasBanNotice(int tab) const { return tab == BAN_TAB && mode_.banReferenceNoFrom; }
  float SectionTitleHeight(int tab, int) const override { return HasBanNotice(tab) ? 160 : 20; }
  Clip SectionTitle(int tab, int) override {
    if (!HasBanNotice(tab)) return nullptr;
    const Clip notice = Symbol("BanReferenceNo");
    // The text says that, besides the cards listed below, those from the given catalogue number on
    // are banned too. With 1500 the card numbered 1500 is itself included. The dereference relies
    // on HasBanNotice having found a number.
    AppDisplayObjectContainer::AsTextField(notice, "message_txt")
        ->SetText("以下の他に、図鑑No." + NumberText(*mode_.banReferenceNoFrom) + "以降の駒も\n使用禁止となります。");
    return notice;
  }

  Rectangle GetCardBoxContentRect() const override {
    // The screen can also be shown where there is no tab bar. The area is then worked out from the
    // height of the navigation bar, with 0 as the second margin.
    return TabBarController() ? LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR
                              : LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, 0, true, true);
  }

  CardSpecialInfo GetSpecialInfo(const std::string& cardId) const {
    CardSpecialInfo info;
    info.DeckKind = mode_.kind;
    // On the ban tab the info names the mode alone. On the other it also carries the card's kind
    // of adjustment, looked up by id. Thumbnails and the card's detail both get their info from
    // here, so they agree.
    return TabIndex() == BAN_TAB ? info : info.CreateWithSkillAdjust(mode_.adjusts.GetSkillAdjustType(cardId));
  }

  void OnAppearCard(CardThumbnailSwf& thumbnail) override {
    const CardSpecialInfo info = GetSpecialInfo(thumbnail.Card->Id);
    thumbnail.UpdateSpecialInfo(&info);
    if (TabIndex() == BAN_TAB) thumbnail.SetWarningReasons({CardWarningReason::BAN});
  }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    CardDetailFactory::PresentReference(thumbnail.Card->Id, GetSpecialInfo(thumbnail.Card->Id), nullptr);
  }

  const ModeCardLists mode_;
  MetaCards badgeCards_;
};

ScreenPtr CreateSkarvelBadges(DisplayObjectContainer& container) {
  // This mode gives no number from which later cards are banned, so its ban tab has the low empty
  // section title and no notice.
  ModeCardLists mode{Content::SKILL_BADGE_LIST, DeckKind::UNKNOWN, SkarvelSetting::SkillAdjustCollection(),
                     ReleasedCards(SkarvelSetting::GetBanCardIds())};
  return std::make_shared<SkillBadgeListViewController>(container, std::move(mode), 0);
}

ScreenPtr CreateRoyalBattleBadges(DisplayObjectContainer& container) {
  ModeCardLists mode{Content::ROYAL_BATTLE_SKILL_BADGE_LIST, DeckKind::ROYAL_BATTLE,
                     RoyalBattleSetting::SkillAdjustCollection(), ReleasedCards(RoyalBattleSetting::GetBanCardIds())};
  return std::make_shared<SkillBadgeListViewController>(container, std::move(mode), 0);
}

// The cards that are banned for being new are not listed one by one.
ScreenPtr CreateGloryModeBadges(DisplayObjectContainer& container, const GloryModeSkillBadgeScreen& screen) {
  // Must come before ActiveRule, so that the rule read next is the one for the present time.
  GloryModeSetting::Update(APIClock::Now());
  const GloryMode* period = GloryModeSetting::ActiveRule();
  // Between periods there is no rule. A default one stands in, so the code below needs no check
  // for null.
  const GloryModeBanCardRule bans = period ? period->BanCardRule : GloryModeBanCardRule();
  const MetaCards listed = FilterHelper::Where(ReleasedCards(bans.BanCardIds), [&](const MetaCardModel& card) {
    // Keeps the cards released strictly before the date from which new ones are banned; without a
    // date it keeps them all. If that date is 1 June, a card of 31 May stays and one of 1 June
    // drops out, as the notice with the number speaks for it.
    return !bans.BanCardReleasedtFrom || card.ReleaseTime < *bans.BanCardReleasedtFrom;
  });
  ModeCardLists mode{Content::GLORY_MODE_SKILL_BADGE, DeckKind::GLORY_MODE, GloryModeSetting::SkillAdjustCollection(),
                     listed, bans.BanCardReferenceNoFrom};
  return std::make_shared<SkillBadgeListViewController>(container, std::move(mode), screen.tab);
}

}  // namespace

void RegisterCatalogueScreens() {
  Screens::Register(Content::REFERENCE, Screens::Maker<ReferenceViewController>);
  Screens::Register(Content::SKILL_BADGE_LIST, CreateSkarvelBadges);
  Screens::Register(Content::ROYAL_BATTLE_SKILL_BADGE_LIST, CreateRoyalBattleBadges);
  // Registered by its screen type and not by a content name, because its maker needs the tab that
  // the caller asked for.
  Screens::Register<GloryModeSkillBadgeScreen>(CreateGloryModeBadges);
}

}  // namespace game
