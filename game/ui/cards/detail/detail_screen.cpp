/*
 * Drives one card detail from loading its background to handing itself back through the close
 * callback. Appear starts Enter, which awaits Load and then runs ShowDetail; that takes the shared
 * view, or a new one if the shared view already has a parent, and fills it with content and button
 * callbacks. A stack of cards says what is shown: the front is the card it was opened with, the
 * back the one on display. Moving along the stack, or letting another screen cover this one, goes
 * through Disappear and a later Appear, so the view is released and filled again while the stack
 * and offers stay.
 */
#include "game/ui/cards/detail/detail_screen.h"

#include "engine/run/container.h"
#include "engine/run/loop_state.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/decks/deck_store.h"
#include "game/models/decks/mode_rules.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/material_manager.h"
#include "game/services/data/paying.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/detail/evolution_branch.h"
#include "game/ui/cards/detail/zoom_view.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/views/bundle_picture.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Null until Create has run, and again after ClearCache.
struct SharedCardDetail {
  std::shared_ptr<CardDetailView> view;
};

const ReferenceMetaCardUseCase& CardsOfMaster() {
  return *Application::Services().Resolve<ReferenceMetaCardUseCase>();
}

// The main scene holds these anyway.
std::vector<LinkageSWF::Entry> DetailArtwork() {
  using namespace LinkageSWF;
  return {CARD_DETAIL, MAIN_PIECE, MAIN_ASSETS, COMMON_ICON, COMMON_CARDTYPE, COMMON_SKILL_ICON, COMMON_NUMBER};
}

// Looked up afresh on each call, in the box and in the bank, so the page shows what is owned when
// it opens and not when its button was made.
CardDetailPosessionService::Owned OwnedOfLine(const MetaCards& line) {
  const UserManager& users = UserManager::Instance();
  return CardDetailPosessionService::GetPosessionEvolutionCards(line, users.CardBoxPossession.CardIdsInPosession(),
                                                                users.CardBank);
}

// An empty function is how a footer button learns that it is not offered, so the action must not
// be wrapped in something that is always set.
std::function<void()> OfferedIf(bool isOffered, std::function<void()> action) {
  return isOffered ? action : nullptr;
}

}  // namespace

void CardDetailViewController::Create() {
  auto& view = LoopState<SharedCardDetail>().view;
  if (!view) view = std::make_shared<CardDetailView>();
}

void CardDetailViewController::ClearCache() {
  auto& view = LoopState<SharedCardDetail>().view;
  // Without a parent no detail is showing the view, so it has to be ended here. One that is shown
  // no longer equals the shared one after the next line, and by that ReleaseView knows that it
  // must end it.
  if (view && !view->parent()) EndView(view);
  view = nullptr;  // one that is shown is ended by its detail
}

MetaCard CardDetailViewController::ReferenceCard(const std::string& cardId, bool isMax) {
  return CardsOfMaster().CreateReferenceMetaCard(cardId, isMax);
}

// The card is cloned, so the marks changed here don't reach the caller's model; CheckCard and
// SwitchCardProtect hand them to the UserManager themselves. The stack starts with one card
// because FirstCard and DisplayCard need it never to be empty.
CardDetailViewController::CardDetailViewController(DisplayObjectContainer& container, CardDetailType detailType,
                                                   const MetaCardModel& card,
                                                   std::optional<CardSpecialInfo> specialInfo,
                                                   CloseCallback closeCallback, unsigned skillUnInvokableFlag)
    : AppViewController(container),
      detailType_(detailType),
      cards_{card.Clone()},
      specialInfo_(std::move(specialInfo).value_or(CardSpecialInfo())),
      skillUnInvokableFlag_(skillUnInvokableFlag),
      closeCallback_(std::move(closeCallback)) {}

// --- Coming

void CardDetailViewController::Appear(bool animated, game::Content::Name destinationContent,
                                      const NavigationOptions& navigationOptions) {
  AppViewController::Appear(animated, destinationContent, navigationOptions);
  voices_.StopVoice(false);
  Run(Enter(animated), OnFailure::STAY);
}

// The lock covers loading and showing, and goes when the coroutine ends, by an exception too.
// Cancelling is passed on, as it is no failure to tell the player about; anything else is shown,
// and the alert is given Close because there may be no detail to return to.
Task<> CardDetailViewController::Enter(bool animated) {
  const InputLock lock;
  try {
    co_await Load();
    ShowDetail(animated);
  } catch (const Cancelled&) {
    throw;
  } catch (...) {
    ShowFailure(std::current_exception(), WhileAlive([this] { Close(); }));
  }
}

// Without its land a card stands before black.
Task<> CardDetailViewController::Load() {
  UserManager& users = UserManager::Instance();
  // The page of the deck limit dereferences the last deck store without asking, so it has to be
  // there before the detail is shown.
  if (!users.LastDeckStore()) {
    co_await users.RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
  }
  if (!MainScene::Instance()) {
    co_await LoadSwfBundles(DetailArtwork());
  }
  const AssetName land = AssetNameTable::CardDetailBackground(DisplayCard()->Tribe);
  // The new load begins before the old operation is swapped out and released. Appear can come
  // several times in the life of one detail, so land_ may still hold the one from the time before.
  ReleaseMaterial(std::exchange(land_, MaterialManager::LoadMaterialAsync(land.Bundle, land.Asset)));
  if (land_->keepWaiting()) {
    co_await land_;
  }
}

// The order matters: evolutionLine_ must be filled before HeaderButtons counts it, and the view
// must have its content before the variant's hook or a reopened page touches the footer.
void CardDetailViewController::ShowDetail(bool animated) {
  Create();
  if (LoopState<SharedCardDetail>().view->parent()) {  // a detail below this one has it
    view_ = std::make_shared<CardDetailView>();
  } else {
    view_ = LoopState<SharedCardDetail>().view;
  }
  View().AddChild(view_);
  evolutionLine_ = CardsOfMaster().CreateAllEvolutionMetaCards(DisplayCard()->Id, true, APIClock::Now());
  CheckCard();
  const auto close = [this] { StepBack(); };
  view_->Show(CreateContent(), {close, [this] { OnShown(); }, HeaderButtons(), FooterCallbacks()}, animated);
  OnCardDetailShowDidStart(Footer());
  ListenToBackKey();
  // Taken out before it is called, so a page is reopened once, after the return from the detail
  // that was opened from it, and not at each later Appear.
  if (const Reopen reopen = std::exchange(reopen_, nullptr)) (this->*reopen)();
}

// Skills are adjusted only if the special info asks for it; otherwise adjustOf gives null for each
// card. The factory for generated cards starts from the first card's skills and gets the cards
// before the shown one. With A, B and C on the stack, C is shown, the step is 2, and the factory
// gets A and B.
std::shared_ptr<const CardDetailContent> CardDetailViewController::CreateContent() const {
  const auto adjustOf = [this](const ICard& card) -> std::shared_ptr<const CardSkillAdjust> {
    if (!specialInfo_.HasSkillAdjust()) return nullptr;
    return ModeRules::SkillAdjustsOf(specialInfo_.DeckKind).CreateCardSkillAdjust(card, MetaCardModel::Generator());
  };
  const MetaCard& card = DisplayCard();
  const auto adjust = adjustOf(*card);
  SkillBadgeRegistry badges;
  for (const auto& skill : {card->Skill_Primary, card->Skill_Secondary})
    badges.RegisterBadgeInfo(card.get(), skill, adjust.get(), false, adjustOf);

  const CardSkillsDTO firstSkills(*FirstCard(), adjustOf(*FirstCard()).get(), skillUnInvokableFlag_);
  return std::make_shared<CardDetailContent>(CardDetailContent{
      detailType_, card, specialInfo_, Protectable(), static_cast<int>(cards_.size()) - 1,
      CardSkillsDTO(*card, adjust.get(), skillUnInvokableFlag_),
      GenerativeCardFactory(firstSkills, MetaCards(cards_.begin(), cards_.end() - 1)), std::move(badges)});
}

// The first value of each pair tells whether the shown card has anything for that button, the
// second is what a tap does. A line of one card has no branch, so the flag is true from two cards
// on.
CardDetailViewHeader::SideButtons CardDetailViewController::HeaderButtons() {
  const auto showFlavorText = [this] {
    Footer().TogglePage(CardDetailViewFooter::Page::FLAVOR_TEXT,
                        [this](auto& panel) { panel.ShowFloaverText(DisplayCard()->Document); });
  };
  return {
      .branch = {evolutionLine_.size() > 1, OfferedIf(offers_.evolutionBranch, [this] { PresentEvolutionBranch(); })},
      .posession = {!OwnedOfLine(evolutionLine_).Empty(),
                    OfferedIf(offers_.posessionCards, [this] { ShowPosessionCardPanel(); })},
      .flavorText = {!DisplayCard()->Document.empty(), showFlavorText},
      .zoom = {true, [this] { Run(ShowZoomView(), OnFailure::STAY); }},
  };
}

// The menu is held back while a generated card is shown, because its entries act on the first
// card. Hiding a page also stops the voice, which may have been started from it.
CardDetailViewFooter::Callbacks CardDetailViewController::FooterCallbacks() {
  return {
      .protect = [this] { Run(SwitchCardProtect(), OnFailure::STAY); },
      .voice = [this] { Run(SelectVoiceActorButton(), OnFailure::STAY); },
      .menu = OfferedIf(MenuEnabled() && !IsGenerativedCardDisplay(),
                        [this] { Footer().ToggleMenu(GetMenuType(), AllMenuEntries()); }),
      .deckLimitCount = OfferedIf(offers_.deckLimit, [this] { ShowDeckLimitCountView(); }),
      .contentPanelHidden = [this] { voices_.StopVoice(false); },
      .generatedCard = [this](const MetaCard& card) { ShowOtherLevel(card); },
  };
}

// The voice loads in a task of its own, so the variant's hook doesn't wait for it.
void CardDetailViewController::OnShown() {
  Run(LoadVoice(), OnFailure::STAY);
  OnCardDetailShowCompleted(Footer());
}

// The player has now seen it.
void CardDetailViewController::CheckCard() {
  // The request is not awaited, and the mark is cleared at once. That keeps a later Appear of the
  // same card from sending it again.
  MetaCardModel& card = *DisplayCard();
  if (!Protectable() || !card.IsNew) return;
  Endpoints::CardBoxCheckAPI(card.UqId).Send();
  card.IsNew = false;
  UserManager::Instance().ReadCard(card);
}

// On to a card that a skill brings; without one, back.
void CardDetailViewController::ShowOtherLevel(MetaCard generatedCard) {
  // The view is let go before the stack changes, and Appear then loads the land and content of the
  // new last card. From A, a skill that brings B gives A, B; null takes B off again. Null needs a
  // stack of at least two, which StepBack checks.
  Disappear(false);
  generatedCard ? cards_.push_back(generatedCard->Clone()) : cards_.pop_back();
  Appear(true, Content::UNKNOWN, {});
}

// --- Going

void CardDetailViewController::ListenToBackKey() {
  backKey_ = HardKeyInputService::RegisterOneShot([this] {
    // Registered again before stepping back, because StepBack may destroy this detail. ReleaseView
    // then clears the new registration; the other way round, a closed detail would be listening.
    ListenToBackKey();
    StepBack();
  });
}

// Closes what lies on top: the enlarged figure, the menu or a page, a card that a skill brings, and at last the detail.
void CardDetailViewController::StepBack() {
  // The zoom comes before the lock is asked, so the back key can hide it even while something
  // holds the lock.
  if (zoom_ && zoom_->Visible()) return zoom_->Hide();
  if (ApplicationLock::IsLocked() || Footer().CloseOverlay()) return;
  IsGenerativedCardDisplay() ? ShowOtherLevel(nullptr) : Close();
}

// The wanted content is set first, since the callback's receiver may ask for it. The callback is
// moved into a local, so a second call finds none and does nothing, and Destroy can clear the
// member while it runs. Touch no member after it.
void CardDetailViewController::CloseFor(game::Content::Name wantedContent) {
  wantedContent_ = wantedContent;
  if (const CloseCallback callback = std::exchange(closeCallback_, nullptr)) callback(*this);
}

// Reached from Disappear and again from Destroy, so the second pass must find nothing left to do;
// the null view_ stops it. The view leaves its parent before ClearCache, which would otherwise not
// end it.
void CardDetailViewController::ReleaseView() {
  backKey_ = {};
  if (std::exchange(zoom_, nullptr)) CardDetailZoomView::Unload();
  if (!view_) return;
  voices_.StopVoice(true);
  voices_.UnloadBanks();
  view_->Reset();
  view_->RemoveFromParent();
  if (view_ != LoopState<SharedCardDetail>().view) EndView(view_);
  view_ = nullptr;
  if (!MainScene::Instance()) ClearCache();
}

void CardDetailViewController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  ReleaseView();
}

// The covering screen is ended first, as this detail owns it. Dropping the close callback means
// that a late Close calls nobody.
void CardDetailViewController::Destroy() {
  if (cover_) std::exchange(cover_, nullptr)->Destroy();
  ReleaseView();
  ReleaseMaterial(std::exchange(land_, nullptr));
  closeCallback_ = nullptr;
  AppViewController::Destroy();
}

// --- Buttons

CardDetailViewController::MenuEntries CardDetailViewController::AllMenuEntries() {
  // The notification entry is set last and replaces whatever the variant put there.
  MenuEntries entries = GetMenuEntries();
  entries.notification = {FirstCard()->IsNotificationTarget(), [this] { OnEventNotificationSelected(); }};
  return entries;
}

void CardDetailViewController::OnEventNotificationSelected() {
  if (FirstCard()->IsNotificationTarget()) return CloseFor(Content::CARD_BOX_EVENT_NOTIFICATION_DETAIL);
  Alert::Create("", "この駒はイベント駒通知設定できません。", nullptr, "閉じる");
}

// It is the first card that is protected. Its mark changes only after the request has succeeded,
// so a failure leaves model and buttons as they were. An open menu gets its entries worked out
// again, as they were judged before the change.
Task<> CardDetailViewController::SwitchCardProtect() {
  const MetaCard card = FirstCard();
  const bool isProtect = !card->IsProtect;
  const InputLock lock;
  co_await SendPaying(Endpoints::CardBoxProtectAPI(card->UqId, isProtect));
  card->IsProtect = isProtect;
  UserManager::Instance().UpdateCardProtected(card);
  Footer().UpdateProtect();
  if (Footer().Menu().IsVisible()) Footer().Menu().SetMenuButtonsEnabled(AllMenuEntries());
}

// The zoom fetches the picture for itself, so nobody waits under the lock for one that may never come.
Task<> CardDetailViewController::ShowZoomView() {
  const InputLock lock;
  zoom_ = co_await CardDetailZoomView::Load();
  // The member keeps the handle too, so that StepBack can hide the zoom and ReleaseView knows to
  // unload it.
  zoom_->Show(DisplayCard()->AssetId, [zoom = zoom_] { zoom->Hide(); });
  Endpoints::CardBoxZoomInAPI(DisplayCard()->Id).SendLog();
}

// --- Other cards

void CardDetailViewController::PresentEvolutionBranch() {
  Cover(MakeEvolutionBranch(Container(), evolutionLine_, DisplayCard()->Id, [this] { Uncover(false, nullptr); }));
}

// The detail opened here offers neither the branch nor the owned cards, so the player can't circle
// within one line.
void CardDetailViewController::ShowPosessionCardPanel() {
  Footer().TogglePage(CardDetailViewFooter::Page::POSESSION_CARDS, [this](auto& panel) {
    panel.ShowPosessionCard(OwnedOfLine(evolutionLine_), [this](const MetaCard& card) {
      ShowCardDetail(card->Id, {false, false, true}, &CardDetailViewController::ShowPosessionCardPanel);
    });
  });
}

// Passes on the offers of this detail but withdraws its own. From a detail with all three, an
// owned card gets only the deck limit, and a card opened from that one's limit page gets none.
void CardDetailViewController::ShowDeckLimitCountView() {
  Footer().TogglePage(CardDetailViewFooter::Page::DECK_LIMIT_COUNT, [this](auto& panel) {
    const DeckLimitCountDTO limits(DisplayCard()->DeckLimitCardId(), APIClock::Now(),
                                   UserManager::Instance().LastDeckStore()->ColosseumDeckLimitCardTypeMap(),
                                   CardsOfMaster());
    panel.ShowDeckLimitCount(DisplayCard()->DeckLimitCount, limits, [this](const MetaCard& card) {
      ShowCardDetail(card->Id, {offers_.evolutionBranch, offers_.posessionCards, false},
                     &CardDetailViewController::ShowDeckLimitCountView);
    });
  });
}

// The offers must be set before Cover, because Appear builds the buttons from them.
void CardDetailViewController::ShowCardDetail(const std::string& cardId, const Offers& offers, Reopen reopen) {
  const auto detail = std::make_shared<ReferenceCardDetailViewController>(
      Container(), cardId, std::nullopt, [this, reopen](CardDetailViewController&) { Uncover(true, reopen); });
  detail->offers_ = offers;
  Cover(detail);
}

// Disappearing first frees the shared view for the screen that comes.
void CardDetailViewController::Cover(ScreenPtr screen) {
  Disappear(false);
  cover_ = screen;
  screen->AppearAndEnter(true, Content::UNKNOWN, {});
}

// The cover is destroyed before Appear, so the shared view has no parent when ShowDetail asks. The
// page is only noted here, since the footer has no content until then.
void CardDetailViewController::Uncover(bool animated, Reopen reopen) {
  std::exchange(cover_, nullptr)->Destroy();
  reopen_ = reopen;
  Appear(animated, Content::UNKNOWN, {});
}

// --- The voice

Task<> CardDetailViewController::LoadVoice() {
  if (const bool hasVoice = co_await voices_.LoadAndPlayFirstVoice(DisplayCard(), APIClock::Now()); hasVoice)
    Footer().UpdateVoiceButton(DisplayCard()->VoiceActor);
}

// Without a list of voices the button plays or stops the first one; with a list it opens the page.
Task<> CardDetailViewController::SelectVoiceActorButton() {
  const InputLock lock;
  const bool isAvailable = co_await voices_.VoiceListAvailable(FirstCard()->Id, StaticData::Instance().CollaboCardIds);
  if (!isAvailable) co_return voices_.ToggleFirstVoicePlaying();
  Footer().TogglePage(CardDetailViewFooter::Page::VOICE, [this](auto& panel) {
    panel.ShowVoice(voices_.VoiceStatuses(), voices_.VoiceTitles(),
                    [this](int index) { Run(PlayVoice(index), OnFailure::STAY); });
  });
}

// The page is told twice, at the start and once this index no longer plays, whether it ran out or
// was stopped. In between, the voice is asked once a frame.
Task<> CardDetailViewController::PlayVoice(int index) {
  voices_.PlayVoice(index);
  Footer().ContentPanel().UpdateVoicePlayStatus(voices_.VoiceStatuses());
  while (voices_.IsVoicePlaying(index)) {
    co_await NextFrame();
  }
  Footer().ContentPanel().UpdateVoicePlayStatus(voices_.VoiceStatuses());
}

}  // namespace game
