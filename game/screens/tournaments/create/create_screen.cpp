// A player opens a tournament of his own: a long form, a menu for each of its rules, and the checks before it is sent.
#include "engine/run/container.h"
#include "engine/run/loop_state.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/cards/card_sort.h"
#include "game/models/decks/mode_rules.h"
#include "game/screens/tournaments/create/concept_menu.h"
#include "game/screens/tournaments/create/form_view.h"
#include "game/screens/tournaments/create/option_menus.h"
#include "game/screens/tournaments/create/pickers.h"
#include "game/screens/tournaments/custom_battle_screen.h"
#include "game/screens/tournaments/term_view.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/catalogue.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr int MAX_BOARDS = 3, LEAST_BATTLES = 5, MOST_BATTLES = 20;

const CardMasterRegistry& CardMaster() {
  return Application::Services().Resolve<MasterRegistries>()->Cards;
}

std::vector<std::string> IdsOf(const MetaCards& cards) {
  std::vector<std::string> ids;
  for (const MetaCard& card : cards) ids.push_back(card->Id);
  return ids;
}

// Collects the official ban lists once, when the screen is built. The mode rules are brought to
// the present time before the active glory rule is read; without an active rule that list stays
// empty.
CustomBattleBanCard OfficialBans(const CustomBattleInfoModel& info) {
  const double now = APIClock::Now();
  ModeRules::Update(now);
  const GloryMode* gloryMode = GloryModeSetting::ActiveRule();
  return {.ClassMatchCardIds = SkarvelSetting::GetBanCardIds(),
          .CupCardIds = info.SkarvelRound2BanCardIds,
          .GloryModeCardIds = gloryMode ? gloryMode->BanCardRule.AllBanCardIds(CardMaster().GetReferenceCardDTOs(now))
                                        : std::vector<std::string>()};
}

// What the player has filled in. It stays while the program runs, until it has become a tournament.
struct Draft {
  CustomBattleInput input;
  CustomBattleReserveTimeService times;
  std::string hashTag, defaultHashTag;  // as typed; what stands there while none is
  FriendList invited;
};
struct LastDraft {
  std::weak_ptr<UserManager> player;  // whoever has logged in anew begins anew
  std::shared_ptr<Draft> draft;
};

// A name "Cup" gives "Cup_" and fourteen digits of date and time; an empty name gives the digits
// alone, without the underscore.
std::string GetDefaultHashTag(const std::string& name) {
  return (name.empty() ? "" : name + "_") + DateTimeUtils::FormatFromUnixTime(APIClock::Now(), true, "yyyyMMddHHmmss");
}

// The times offered now, with the chosen one as far as it is still among them.
CustomBattleReserveTimeService TimesFromNow(const CustomBattleReserveTimeService& chosen) {
  CustomBattleReserveTimeService times(APIClock::Now());
  // Compares whole days. If the chosen day is no longer offered, its hour and minute are dropped
  // with it and the fresh times are returned as they are.
  const auto date = std::ranges::find(times.Dates(), chosen.CurrentDate().Date(), &DateTime::Date);
  if (date == times.Dates().end()) return times;
  times.UpdateDate(static_cast<int>(date - times.Dates().begin()));
  // The hour is checked after the day is set and the minute after the hour, so each is compared
  // with what is offered once the choice before it stands.
  if (std::ranges::count(times.ActiveHours(), chosen.CurrentHour()) > 0) times.UpdateHour(chosen.CurrentHour());
  if (std::ranges::count(times.ActiveMinutes(), chosen.CurrentMinute()) > 0) times.UpdateMinute(chosen.CurrentMinute());
  return times;
}

// The last one as far as the server still offers what it holds, or a new one.
std::shared_ptr<Draft> TakeUpDraft(const CustomBattleInfoModel& info,
                                   const std::vector<CustomBattleConceptModel>& concepts) {
  LastDraft& last = LoopState<LastDraft>();
  const std::shared_ptr<UserManager> player = UserManager::Instance().shared_from_this();
  const CustomBattleInput fresh(player->User().MaxCost, info.Boards);
  // The same login takes its draft up again, with the times renewed. A first visit or another
  // login gets a new draft, which replaces the old one.
  if (last.draft && last.player.lock() == player) {
    last.draft->times = TimesFromNow(last.draft->times);
  } else {
    last = {player, std::make_shared<Draft>(
                        Draft{fresh, CustomBattleReserveTimeService(APIClock::Now()), "", GetDefaultHashTag(""), {}})};
  }
  CustomBattleInput& input = last.draft->input;
  // Boards are matched by id. If none of the chosen ones is left, the list of the fresh input
  // takes their place.
  std::erase_if(input.BoardList, [&](const BattleBoardModel& board) {
    return std::ranges::count(info.Boards, board.BoardId, &BattleBoardModel::BoardId) == 0;
  });
  if (input.BoardList.empty()) input.BoardList = fresh.BoardList;
  if (std::ranges::count(concepts, input.ConceptId, &CustomBattleConceptModel::Id) == 0)
    input.ConceptId = concepts.empty() ? CustomBattleConceptId() : concepts.front().Id;
  return last.draft;
}

// Keeps the form's state in the draft rather than in the view: a menu changes the draft through
// Changing, and Show then writes all of it to the view again. The password and the hash tag are
// different, as they live in the view until ReadTexts fetches them. ConfirmCreate runs the checks,
// and Create sends the result.
class CustomBattleCreateViewController : public AbstractCustomBattleViewController {
 public:
  // The order counts: concepts_, bans_ and draft_ are made from info_, which is moved in first,
  // and the body already works on input_, which is bound to the draft.
  CustomBattleCreateViewController(DisplayObjectContainer& container, CustomBattleInfoPtr info,
                                   CustomBattleReservations reservations)
      : AbstractCustomBattleViewController(container, game::Content::CUSTOM_BATTLE_CREATE),
        info_(std::move(info)),
        reservations_(std::move(reservations)),
        concepts_(info_->ChoosableConcepts()),
        bans_(OfficialBans(*info_)),
        draft_(TakeUpDraft(*info_, concepts_)) {
    // Comes before the Ikusa reset, which sets the deck kind itself and so has the last word.
    ReplaceUnusableDeckKind();
    if (input_.ConceptId.IsIkusaRule()) ApplyIkusaRule();  // the first concept, or with boards that are gone
  }

 private:
  // --- The form

  Task<> Enter() override {
    std::vector<LinkageSWF::Entry> artwork = TOURNAMENT_ARTWORK;
    artwork.push_back(LinkageSWF::CARD_BOX);
    co_await LoadSwfBundles(std::move(artwork));
    CurrentCatalogue();  // this and its artwork are here already when cards are chosen
    footer_ = View().AddChild(std::make_shared<CustomBattlePriceFooterView>(
        CustomBattlePriceFooterView::TextType::CREATE, [this] { Run(ConfirmCreate(), OnFailure::STAY); }));
    AddScrollView();
    // Show writes to both footer_ and view_, so the footer and the scroll content must exist by
    // now.
    Show();
  }

  std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() override {
    view_ = std::make_shared<CustomBattleCreateView>(FormActions());
    // Puts the draft's texts into the new view. The name equals input_.Name, so OnNameChanged
    // returns at once and the default tag keeps its time.
    view_->SetTexts(input_.Name, input_.Password, draft_->hashTag);
    return view_;
  }

  void RemoveViews() override {
    // The texts are saved to the draft before the view goes, so that a rebuilt form can show them
    // again.
    if (view_) ReadTexts();
    view_ = nullptr;
    EndView(footer_);
    AbstractCustomBattleViewController::RemoveViews();
  }

  float GetScrollTopPadding() const override { return 20 * GetResizedScale() + 35; }
  float GetContentBottomMargin() const override {
    return LayoutUtils::TAB_BAR_H + (footer_ ? footer_->BaseHeight() : 0);
  }

  void ReadTexts() {
    input_.Name = view_->Name();
    input_.Password = view_->Password();
    draft_->hashTag = view_->HashTag();
  }

  void Show() {
    view_->SetHashTagPlaceholder(draft_->defaultHashTag);
    view_->Update({input_, times_, SelectedBanner(), info_->BattleArea->AllBoardDetailList, draft_->invited});
    footer_->UpdatePrice(input_.BetBattleCoin);
    footer_->ToDarken(!view_->IsNameValid());
    // Measured after Update, which hides some rows and lays out the others, so the height fits
    // what is now shown.
    UpdateScrollContentHeight(view_->GetHeight());
  }

  // What a menu has chosen goes into the form, which then shows itself anew.
  template <class Change>
  auto Changing(Change change) {
    // The change goes into the draft even when the views have been removed; Show, which needs
    // view_, is then skipped, and the next view picks the change up.
    return WhileAlive([this, change](auto&&... chosen) {
      change(std::forward<decltype(chosen)>(chosen)...);
      if (view_) Show();
    });
  }

  CustomBattleCreateView::Actions FormActions() {
    using namespace CustomBattleMenus;
    CustomBattleCreateView::Actions actions;
    actions.nameChanged = [this] { OnNameChanged(); };
    // The tab index is the stake itself: the first tab bets nothing, the second one coin.
    actions.betType = Changing([this](int tab) { input_.BetBattleCoin = tab; });
    // Here the second tab means yes, while in the three switches below the first one does.
    // CustomBattleCreateView::Update maps the values back to tabs in the same way.
    actions.timing = Changing([this](int tab) { input_.SetReservation(tab == 1); });
    actions.participation = Changing([this](int tab) { input_.AllowJoinAfterStart = tab == 0; });
    actions.seasonRule = Changing([this](int tab) { input_.AppliedClassMatchMastersRule = tab == 0; });
    actions.rankingBonus = Changing([this](int tab) { input_.ExistsRankingDiffPoint = tab == 0; });
    actions.startDate = [this] {
      PresentReserveDate(times_, Changing([this](int index) { times_.UpdateDate(index); }));
    };
    actions.startHour = [this] { PresentReserveHour(times_, Changing([this](int hour) { times_.UpdateHour(hour); })); };
    actions.startMinute = [this] {
      PresentReserveMinute(times_, Changing([this](int minute) { times_.UpdateMinute(minute); }));
    };
    actions.battleDuration = [this] {
      const auto& all = CustomBattleInput::BATTLE_DURATIONS;
      PresentBattleDuration({all.begin(), all.end()}, input_.BattleDuration,
                            Changing([this](int minutes) { input_.BattleDuration = minutes; }));
    };
    actions.entryDuration = [this] {
      const auto& all = CustomBattleInput::ENTRY_DURATIONS;
      PresentEntryDuration({all.begin(), all.end()}, input_.EntryDuration(),
                           Changing([this](int minutes) { input_.SetEntryDuration(minutes); }));
    };
    actions.battleCount = [this] {
      PresentBattleCount(input_.BattleCountLimit, LEAST_BATTLES, MOST_BATTLES,
                         Changing([this](int count) { input_.BattleCountLimit = count; }));
    };
    actions.deckCost = [this] {
      PresentDeckCost(CustomBattleInput::LIMIT_COST, input_.MaxDeckCost,
                      Changing([this](int cost) { input_.SetMaxDeckCost(cost); }));
    };
    actions.deckType = [this] {
      PresentDeckTypes(input_.DeckTypes,
                       Changing([this](std::vector<DeckType> types) { input_.DeckTypes = std::move(types); }));
    };
    actions.deckKind = [this] { OpenDeckKinds(); };
    actions.banner = [this] { OpenConcepts(); };
    actions.boards = [this] { OpenBoards(); };
    actions.requiredCards = [this] { OpenRequiredCards(); };
    actions.banCards = [this] { OpenBanCards(); };
    actions.friends = [this] {
      PresentFriendPicker(
          {"", draft_->invited, Changing([this](FriendList chosen) { draft_->invited = std::move(chosen); })});
    };
    return actions;
  }

  // Also told when the text comes back into a new view.
  void OnNameChanged() {
    // Without a real change nothing happens, which keeps the time in the default tag. A new name
    // gives a new tag and settles anew whether the footer is darkened.
    if (!view_ || view_->Name() == input_.Name) return;
    input_.Name = view_->Name();
    draft_->defaultHashTag = GetDefaultHashTag(input_.Name);
    view_->SetHashTagPlaceholder(draft_->defaultHashTag);
    footer_->ToDarken(!view_->IsNameValid());
  }

  // --- Rules that settle others

  std::vector<DeckKind> UsableDeckKinds() const {
    return CustomBattleMenus::FilterUsableDeckKinds(input_.IsReservation(), info_->CanChooseDeckKinds);
  }

  // Tries the correction on a copy, so that a new kind goes through ChangeDeckKind with its
  // effects on cost and cards, while an unchanged kind has none.
  void ReplaceUnusableDeckKind() {
    CustomBattleInput adjusted = input_;
    adjusted.CheckChoosableDeckKind(UsableDeckKinds());
    if (adjusted.DeckKind != input_.DeckKind) ChangeDeckKind(adjusted.DeckKind);
  }

  // Which kinds are usable depends on whether the tournament is reserved, and the timing tab may
  // have changed that. So the kind is settled and the form shown again before the menu marks the
  // current one.
  void OpenDeckKinds() {
    ReplaceUnusableDeckKind();
    Show();
    CustomBattleMenus::PresentDeckKind(
        input_.IsReservation(), GloryModeMaintenance::Message(APIClock::Now(), info_->GloryModeStatus.Message),
        UsableDeckKinds(), input_.DeckKind, Changing([this](DeckKind kind) { ChangeDeckKind(kind); }));
  }

  // A cup removes required cards that it bans, and the glory mode sets its own cost. Going back to
  // another kind leaves cards and cost as they then are.
  void ChangeDeckKind(DeckKind kind) {
    input_.DeckKind = kind;
    if (kind == DeckKind::CUP) input_.RemoveBanCardsFromRequiredCards(info_->CupBanCardIdsAsRequiredCard);
    if (kind == DeckKind::GLORY_MODE) input_.SetMaxDeckCost(CustomBattleInput::GLORY_MODE_DECK_COST);
  }

  ConceptBannerInfo BannerOf(const CustomBattleConceptModel& concept_) const {
    // The banner gets a card just for a concept built on required cards, and then the first in the
    // list, which the picker's result leaves sorted by rarity.
    const bool hasCard = concept_.Id.IsRequiredCard() && !input_.RequiredCards.empty();
    return {concept_, hasCard ? input_.RequiredCards.front() : nullptr};
  }

  std::optional<ConceptBannerInfo> SelectedBanner() const {
    const auto selected = std::ranges::find(concepts_, input_.ConceptId, &CustomBattleConceptModel::Id);
    return selected == concepts_.end() ? std::nullopt : std::optional(BannerOf(*selected));
  }

  void OpenConcepts() {
    std::vector<ConceptBannerInfo> banners;
    for (const CustomBattleConceptModel& each : concepts_) banners.push_back(BannerOf(each));
    // If nothing matches, the index is concepts_.size(), one past the last entry, and the menu
    // marks none. The banners keep the order of concepts_, so an index from the menu can be used
    // there too.
    const auto selected = std::ranges::find(concepts_, input_.ConceptId, &CustomBattleConceptModel::Id);
    const auto menu = std::make_shared<ConceptBannerSelectMenuViewController>(
        std::move(banners), static_cast<int>(selected - concepts_.begin()));
    conceptMenu_ = menu;
    menu->CompleteCallback = WhileAlive([this] { Run(ChangeConcept(), OnFailure::STAY); });
    Present(menu);
  }

  // The menu stays until he agrees to what the official rules reset, or chooses something else.
  Task<> ChangeConcept() {
    const auto menu = conceptMenu_.lock();
    if (!menu || menu->IsDestroyed()) co_return;
    const CustomBattleConceptId chosen = concepts_.at(static_cast<std::size_t>(menu->SelectedIndex())).Id;
    // Asks when the official rules are newly chosen. Choosing them again while they apply skips
    // both the question and the reset. A refusal returns before the draft or the menu is touched.
    if (chosen != input_.ConceptId && chosen.IsIkusaRule()) {
      if (const int answer = co_await AlertsFactory::IkusaRuleAlert().WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
      ApplyIkusaRule();
    }
    input_.ConceptId = chosen;
    menu->Destroy();
    Show();
  }

  // Overwrites the rules that the form locks under this concept. The kind is set directly, since
  // ChangeDeckKind has further effects for the cup and the glory mode alone. One board stays, the
  // first offered; when none is offered, the chosen list is kept.
  void ApplyIkusaRule() {
    const auto& types = CustomBattleInput::DECK_TYPE_LIST;
    input_.SetMaxDeckCost(CustomBattleInput::GLORY_MODE_DECK_COST);
    input_.DeckTypes.assign(types.begin(), types.end());
    input_.DeckKind = DeckKind::CLASS_MATCH;
    input_.AppliedClassMatchMastersRule = false;
    input_.RequiredCards.clear();
    input_.BanCards.clear();
    if (!info_->Boards.empty()) input_.BoardList.assign(1, info_->Boards.front());
  }

  // --- Boards and cards

  void OpenBoards() {
    PresentBoardPicker(
        {MAX_BOARDS, input_.BoardList, info_->Boards, info_->BattleArea->AllBoardDetailList,
         Changing([this](std::vector<BattleBoardModel> boards) { input_.BoardList = std::move(boards); })});
  }

  // Each of the two card pickers is given the other list as well: this one the ids of the required
  // cards, the next one the current bans.
  void OpenBanCards() {
    PresentCardLimitationPicker(
        {CardLimitation::BAN,
         CustomBattleCardSelectService::ForBanCards(CardMaster(), input_.BanCards, IdsOf(input_.RequiredCards),
                                                    bans_.KindCardIds(input_.DeckKind)),
         input_.DeckKind, Changing([this](MetaCards cards) {
           input_.BanCards = CardSorter::Sort(std::move(cards), CardSort::RARITY);
         })});
  }

  void OpenRequiredCards() {
    PresentCardLimitationPicker(
        {CardLimitation::REQUIRED,
         CustomBattleCardSelectService::ForRequiredCards(CardMaster(), input_.RequiredCards,
                                                         bans_.CurrentCardIds(input_.DeckKind, input_.BanCards),
                                                         input_.DeckKind, info_->CupBanCardIdsAsRequiredCard),
         input_.DeckKind, Changing([this](MetaCards cards) {
           input_.RequiredCards = CardSorter::Sort(std::move(cards), CardSort::RARITY);
         })});
  }

  // --- Sending it. Each check that fails says why and ends the attempt.

  Task<> ConfirmCreate() {
    view_->CloseKeyboard();
    ReadTexts();
    // With nothing typed, the placeholder on show is sent. A typed "abc" becomes "#abc", an empty
    // field becomes "#" and the default tag.
    input_.HashTag = "#" + (draft_->hashTag.empty() ? draft_->defaultHashTag : draft_->hashTag);
    input_.BattleFromTime = times_.BattleStartUnixTime();
    // The draft may still hold the ids of an earlier attempt, so the list is built anew.
    input_.InviteUserIds.clear();
    for (const auto& player : draft_->invited) input_.InviteUserIds.push_back(player->UserId);
    // After an attempt without an answer his coin may be gone because it is paid already.
    const bool mayBePaid = IsUnanswered(Endpoints::CustomBattleCreateAPI(FormOf(input_)));
    // IsUnanswered is asked about the request as it would be sent now, so the input has to be
    // filled in above. With a bet of 1, a balance of 0 and such an attempt open, the check below
    // is given 1 coin instead of 0.
    const std::int64_t coins = mayBePaid ? input_.BetBattleCoin : UserManager::Instance().User().BattleCoin;
    if (const auto reason = input_.GetInvalidReasons(coins)) {
      Alert::Create("設定エラー", *reason);
      co_return;
    }
    if (!ConfirmRequiredCards()) co_return;
    const double now = APIClock::Now();
    // An overlap with another reservation is a question that he may answer with yes; an overlap
    // with maintenance, further down, ends the attempt.
    if (reservations_->ReservationList().OverlapReservation("", input_.BattleSchedule(now))) {
      if (const int answer = co_await AlertsFactory::CreateConfirmOverlapSchedule(nullptr).WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
    }
    if (input_.OverlapReservationWithMaintenance(now)) {
      AlertsFactory::CreateEndOfMonthError(nullptr);
      co_return;
    }
    if (const int answer = co_await Alert::Create("カスタム大会設定", input_.GetConfirmMessage(), AlertLabel::POSITIVE,
                                                  AlertLabel::NEGATIVE)
                               .WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    co_await Create();
  }

  // A concept that needs a card fails without one; otherwise an empty list passes at once. Cards
  // that are there must pass the ban test and then the possession test. The bans are tested again
  // because the deck kind may have changed since the cards were picked.
  bool ConfirmRequiredCards() const {
    if (input_.IsRequiredCardConceptButCardEmpty()) {
      AlertsFactory::CreateConceptErrorAlert();
    } else if (input_.RequiredCards.empty()) {
      return true;
    } else if (bans_.ContainsRequiredCards(input_.DeckKind, input_.BanCards, input_.RequiredCards)) {
      AlertsFactory::CreateBanRequiredCardAlert();
    } else if (input_.PosessionCardsEmptyInRequiredCards(
                   UserManager::Instance().CardBoxPossession.CardIdsInPosession())) {
      AlertsFactory::CreateRequiredCardNoPossessionAlert();
    } else {
      return true;
    }
    return false;
  }

  Task<> Create() {
    // Held until the coroutine ends, so it spans both waits below.
    const InputLock lock;
    try {
      co_await CustomBattleAPIRepository::Create(Endpoints::CustomBattleCreateAPI(FormOf(input_)));
      co_await SettlePossessions();  // it may be the answer to an earlier attempt
    } catch (const APIErrorException& failure) {
      // Just this status is turned into a message that leads back to the top; other errors go on
      // to the caller. Either way the draft is kept, since it is cleared further down.
      if (failure.APIError.Status != APIStatus::ERRORS_CUSTOMBATTLE_ALREADYJOIN) throw;
      co_return ShowAPIError(failure.APIError, false, [this] { PopToTop(); });
    }
    // Forgets the draft after success. This screen still holds it through draft_, so input_ and
    // times_ stay valid while the views are removed.
    LoopState<LastDraft>() = {};
    PopToTop(game::Content::CUSTOM_BATTLE_ENTRY_TERM);
  }

  const CustomBattleInfoPtr info_;
  const CustomBattleReservations reservations_;
  const std::vector<CustomBattleConceptModel> concepts_;
  const CustomBattleBanCard bans_;  // of each kind of deck
  const std::shared_ptr<Draft> draft_;
  // This and times_ refer into the draft, so they must be declared after draft_. Changes made
  // through them reach the kept draft without being copied back.
  CustomBattleInput& input_ = draft_->input;
  CustomBattleReserveTimeService& times_ = draft_->times;
  std::shared_ptr<CustomBattleCreateView> view_;
  std::shared_ptr<CustomBattlePriceFooterView> footer_;
  std::weak_ptr<ConceptBannerSelectMenuViewController> conceptMenu_;
};

}  // namespace

ScreenPtr MakeCustomBattleCreate(DisplayObjectContainer& container, CustomBattleInfoPtr info,
                                 CustomBattleReservations reservations) {
  return std::make_shared<CustomBattleCreateViewController>(container, std::move(info), std::move(reservations));
}

}  // namespace game
