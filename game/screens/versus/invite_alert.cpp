/*
 * Builds the alert that shows who invites the player and takes his yes or no. CreateAsync loads
 * the body and the card thumbnail, puts a copy of the body into an alert without buttons of its
 * own and adds PvPInviteConfirmView to it. Initialize has to come before Display, which starts the
 * countdown whose end Initialize has set. Both buttons and the countdown answer through the same
 * alert.
 */
#include "game/screens/versus/invite_alert.h"

#include "engine/canvas/ui_container.h"
#include "game/base/scene_objects.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/profile/player_tags.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game {
namespace {

class PvPInviteConfirmView : public Component {
 public:
  void Initialize(const std::function<void(int)>& answer, std::function<void()> runOut) {
    const auto answering = [answer](int index) { return [answer, index](auto&&...) { answer(index); }; };
    Part<UIShiftDownButton>("YesButton").Initialize(answering(AlertIndex::POSITIVE));
    Part<UIShiftDownButton>("NoButton").Initialize(answering(AlertIndex::NEGATIVE));
    Part<CountDownView>("CountDown").Initialize(std::move(runOut), [](int) {});
  }

  void Display(const PvPBattleOpponentModel& opponent, int timeoutSeconds, DeckKind deckKind,
               const SceneObject& thumbnail) {
    ShowOpponent(opponent, thumbnail);
    Part<CanvasText>("DeckKind").text = DeckDefinition::Name(deckKind);
    Part<CountDownView>("CountDown").StartCountDown(timeoutSeconds);
  }

 private:
  template <class T>
  T& Part(std::string_view name) const {
    return Object().GetComponent<UIContainer>()->GetObject(name)->GetOrAddComponent<T>();
  }

  void ShowOpponent(const PvPBattleOpponentModel& opponent, const SceneObject& thumbnail) const {
    constexpr float LEAST_TAG_LETTERS = 15, TAG_LETTERS = 26;
    using namespace UserDisplayConverter;
    Part<UsernameStatusView>("UserNameStatus").UpdateStatus(UserStatusTransformer::HighestClass(opponent));
    Part<CanvasText>("Rank").text = Rank(opponent);
    Part<CanvasText>("WonCount").text = BattleWonCount(opponent);
    // Switched off before the text is set, so that markup which the other player typed is shown as
    // plain letters.
    Part<CanvasText>("UserComment").isRich = false;
    Part<CanvasText>("UserComment").text = UserComment(opponent);
    for (const auto& [name, tag] : {std::pair("TagCell1", Tag1(opponent)), std::pair("TagCell2", Tag2(opponent))})
      Part<TagLabel>(name).UpdateTag(tag ? &tag->Tag : nullptr, LEAST_TAG_LETTERS, TAG_LETTERS);
    // The card comes last, as an opponent without a leader card needs nothing more.
    if (!opponent.LeaderCard) return;

    SceneObject& copy = thumbnail.Clone(&Part<CanvasRect>("CardThumbnail").Object());
    // The copy takes the layer of this view instead of the template's, and is switched on in case
    // the template is not active.
    EngineUtils::SetLayer(copy, Object().layer);
    copy.SetActive(true);
    auto& leader = copy.AddComponent<CardThumbnail>();
    leader.Initialize(false, nullptr);
    leader.Display(*opponent.LeaderCard, CardSort::GETTIME);
  }
};

}  // namespace

Task<Handle<Alert>> PvPInviteConfirmAlert::CreateAsync(PvPOpponentPtr opponent, int timeoutSeconds, DeckKind deckKind) {
  // Lives in the coroutine's frame, so its destructor runs on return, on the throw below and when
  // the task is dropped.
  const AlertShade shade;
  const auto load = [](const AssetName& name) { return AssetBundleLoader::Load(name, true); };
  // Both loads are requested before either is awaited.
  const auto body = load(AssetName("canvas/alert_pvp_invite", "PvPInviteConfirmView"));
  const auto thumbnail = load(AssetNameTable::Thumbnail("CardThumbnail"));
  for (const auto& operation : std::array{body, thumbnail}) {
    co_await operation;
    if (operation->HasError()) throw std::runtime_error("An invitation cannot be shown: " + operation->error());
  }

  // Made only after both loads have succeeded, so a failed one leaves no half-built alert behind.
  // The list of buttons is empty because the body brings its own.
  Alert& alert = Alert::Create("対戦の招待", "", nullptr, std::vector<AlertButton>());
  SceneObject& copy = alert.AddBody(body->GetAsset<SceneTemplate>()->Object());
  auto& view = copy.AddComponent<PvPInviteConfirmView>();
  view.Initialize([&alert](int index) { alert.OnButtonClick(index); },
                  [&alert] { alert.Answer(AlertIndex::NEGATIVE); });
  view.Display(*opponent, timeoutSeconds, deckKind, thumbnail->GetAsset<SceneTemplate>()->Object());
  co_return &alert;
}

}  // namespace game
