// Three cuts: the machine with its lever, the light inside it, and the belt that brings the prizes. What it shows was
// decided before it began.
#include "game/screens/gacha/machine/machine.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/canvas/controls.h"
#include "engine/draw/renderers.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/motion.h"
#include "game/base/scene_objects.h"
#include "game/screens/gacha/machine/lever.h"
#include "game/screens/gacha/motions.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_name.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/static_data.h"
#include "game/services/sdk/device_bridges.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/cameras/camera_fitters.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {
namespace {

using Result = std::shared_ptr<const ImmutableGachaResultModel>;

// How much the show makes of the best prize.
enum class Tier { PLAIN, FINE, GREAT, GRAND };

// Relies on the grades of RarityType being declared in rising order; what is above S counts as S.
Tier TierOf(RarityType rarity) {
  if (rarity >= RarityType::S) return Tier::GRAND;
  if (rarity >= RarityType::A) return Tier::GREAT;
  return rarity >= RarityType::B ? Tier::FINE : Tier::PLAIN;
}

// The names stand in the order of Tier, whose value is the index; a new tier needs its name at the
// same place.
std::string_view PieceOf(RarityType rarity) {
  constexpr std::string_view PIECES[] = {"tavelin_b", "tavelin_s", "tavelin_g", "tavelin_sr"};
  return PIECES[static_cast<int>(TierOf(rarity))];
}

// The order decides: a special gacha of type GOLD still gets the gold lever, but a special one of
// type EVENTCOIN gets "Lever_Special".
std::string LeverOf(const GachaModel& gacha) {
  if (gacha.Type == GachaType::GOLD) return "Lever_Gold";
  if (gacha.Type == GachaType::BONUSGOLD) return "Lever_BonusGold";
  if (gacha.Special) return "Lever_Special";
  return gacha.Type == GachaType::EVENTCOIN ? "Lever_EventCoin" : "Lever_Premium";
}

constexpr const char* BUNDLE = "gacha/gacha";
constexpr const char* STONES = "gacha/gachastone2d";

class Show;
// The cues of a table must stand in order of time, since RunCut stops at the first that is not yet
// due. The action is a plain function pointer: it can't capture, and gets what it needs through
// `show`.
struct Cue {
  float time;  // seconds since the cut began
  void (*action)(Show& show);
};

// Everything that the machine puts on the screen. It stands in for the main scene, which comes back with its end.
class Show {
 public:
  // result_ is declared before tier_ and so is filled first; the parameter is already moved from
  // and must not be read for the tier.
  explicit Show(Result result) : result_(std::move(result)), tier_(TierOf(result_->BestRartiyType)) {}
  Show(const Show&) = delete;
  // Runs however the show ends, also by an exception, and undoes just what was reached: the bank
  // if it was loaded, the rest if there is a scene. The bundles are members, so they are released
  // after this body, when the scene has been told to go.
  ~Show() {
    if (hasSounds_) AudioUtils::UnloadBank(AudioBankType::MAIN_GACHA);
    if (!scene_) return;
    FPSManager::ChangeFPS(FPS::LOW);
    scene_->SetActive(false);
    scene_->Destroy();
    if (MainScene::Instance()) CameraHelper::ActivateMain(true);
  }

  Task<> Load();
  Task<> Play();

  // --- What the cuts do

  void Sound(SE::Name name) const { AudioManager::PlayAudioEvent(name); }
  void MoveCamera(const Vector3& way, float seconds, EaseType::Curve curve);
  void Darken(float seconds) { Fade(*black_, 1, seconds, EaseType::easeInQuart); }
  void Flash(float rise, float hold, float fall);
  void Highlight(float seconds, float to);
  void Swing(float strength, float seconds);
  void Jolt();
  void ColourCore(int step);
  void ShowColour(const std::string& part, int colour);
  void VibrateIfDue() const {
    if (isVibrating_) VibrateService::Start(3);
  }
  void Burst(std::string_view name) { Part(name).SetActive(true); }
  void Hide(std::string_view name) { Part(name).SetActive(false); }
  // At least this tier, not exactly this one.
  bool Is(Tier tier) const { return tier_ >= tier; }
  // Kept in a member and not awaited, so the clock of the cut runs on while the pieces come.
  void StartPieces() { pieces_ = RunPieces(); }

 private:
  SceneObject& Part(std::string_view path) const { return NodeAt(*machine_, path); }
  Task<ObjectRef> LoadPart(std::string bundle, std::string name, SceneObject* parent);
  Task<> LoadStones();
  Task<> LoadPieces();
  struct Stone {
    std::string name{}, picture{};  // no name: there is none; no picture: it keeps its own
  };
  Stone MixedStone() const;
  static Task<> SetPicture(ParticleSystem& stones, std::string bundle, std::string name);
  void SetUpScene();
  void SetUpCamera(const Vector3& position, float tilt);

  Task<> PlayCuts();
  Task<> RunCut(std::span<const Cue> cues, float until);
  void BeginCut(int cut);
  Task<> RunPieces();
  Task<> Skip();
  void Fade(SceneObject& mask, float to, float seconds, EaseType::Curve curve);
  CanvasGroup& GroupOf(SceneObject& mask) const { return mask.GetOrAddComponent<CanvasGroup>(); }
  bool DrawsVibration() const;

  Result result_;
  Tier tier_;
  std::vector<BundleReference> bundles_;
  bool hasSounds_ = false, isVibrating_ = false;
  ObjectRef scene_, machine_, overlay_, black_, white_, skipWhite_;
  Handle<Camera> camera_;
  Handle<Light> light_;
  Handle<GachaMotions> motions_;
  Handle<GachaMachineLever> lever_;
  // stones_ has the ordinary ones first and perhaps the special one second; prizes_ has one piece
  // for each item, in the order of the result.
  std::vector<ObjectRef> stones_, prizes_;
  CompletionSource<> skipped_;
  Task<> pieces_;
  // Cut time and next cue outlive a call of RunCut, so a cut can pause and go on.
  float cutTime_ = 0;
  size_t nextCue_ = 0;
};

// --- The cuts

constexpr Cue CUT_1[] = {
    {1.3f, [](Show& show) { show.Sound(SE::GACHA_INSERT_5); }},
    {1.5f, [](Show& show) { show.Sound(SE::GACHA_ENV_COUNTER); }},
    {2.0f, [](Show& show) { show.Sound(SE::GACHA_ENV_NOISE); }},
    {2.0f,
     [](Show& show) {
       show.Hide("SceneObject_Cut1/Balls");  // they tumble now
       show.Burst("SceneObject_Cut1/Tumble");
     }},
    {2.1f, [](Show& show) { show.Jolt(); }},
    {2.5f,
     [](Show& show) {
       show.Burst("SceneObject_Cut1/Capsule");
       // This and the darkening start at 2.5 and take 2 seconds, so both end at 4.5 with the cut,
       // and the change to the next happens in the dark.
       show.MoveCamera({0, -1.8f, 0}, 2, EaseType::easeInExpo);
       show.Darken(2);
     }},
    {2.7f, [](Show& show) { show.Sound(SE::GACHA_ENV_STEAM); }},
};

// The light inside changes its colour with each flash, as far as the best prize allows.
constexpr Cue CUT_2[] = {
    {0.01f, [](Show& show) { show.Sound(SE::GACHA_ENV_NOISE); }},
    {0.5f, [](Show& show) { show.Sound(SE::GACHA_ENV_NOISE); }},
    {0.75f, [](Show& show) { show.Sound(SE::GACHA_ENV_PULSE); }},
    {0.8f, [](Show& show) { show.Sound(SE::GACHA_ENV_NOISE); }},
    {1.34f,
     [](Show& show) {
       show.Highlight(1.5f, 0.65f);
       show.Swing(0.07f, 0.2f);
       show.Flash(0.05f, 0.0334f, 0.05f);
       show.ColourCore(1);
       // Up to FINE the core keeps its colour here, hence the other sound; from GREAT on it
       // changes from 0 to 1.
       show.Sound(show.Is(Tier::GREAT) ? SE::GACHA_COLOR_COPER_SILVER : SE::GACHA_COLOR_TRANS_NONE);
     }},
    {2.4f, [](Show& show) { show.Sound(SE::GACHA_ENV_PULSE); }},
    {2.99f,
     [](Show& show) {
       show.Highlight(1.5f, 0.65f);
       show.Swing(0.09f, 0.2f);
       show.Flash(0.05f, 0.0334f, 0.05f);
       // ColourCore caps the step: GREAT reaches 2, GRAND reaches 3.
       show.ColourCore(3);
       if (show.Is(Tier::GRAND)) show.Burst("SceneObject_Cut2/Core/Grand");
       show.Sound(show.Is(Tier::GRAND)   ? SE::GACHA_COLOR_SILVER_GOLD2
                  : show.Is(Tier::GREAT) ? SE::GACHA_COLOR_SILVER_GOLD
                                         : SE::GACHA_COLOR_TRANS_NONE);
     }},
    {3.3f, [](Show& show) { show.VibrateIfDue(); }},
    {5.4f,
     [](Show& show) {
       show.Highlight(4, 2);
       show.Swing(0.1f, 0.2f);
       // White is full from 6.07 to 6.75, and the cut ends at 6.7, so the change happens behind
       // it; the third cut then starts from white by itself.
       show.Flash(0.67f, 0.68f, 0.67f);
       show.Sound(SE::GACHA_WHITE_OUT);
     }},
};

constexpr Cue CUT_3[] = {
    {0.2f,
     [](Show& show) {
       show.Sound(SE::GACHA_ENV_STEAM);
       show.Sound(SE::GACHA_ENV_NOISE);
       show.Burst("SceneObject_Cut3/Steam");
     }},
    {1.5f, [](Show& show) { show.StartPieces(); }},
};

constexpr float BRIGHTEST = 2, DIM = 1;  // of the light
constexpr int OWN_LIGHT = 8;             // the layer of what shines by itself
constexpr float UNTIL_LEVER = 1.8f;
// The first two cuts; the length of the third depends on the number of prizes, see below.
constexpr float CUT_SECONDS[] = {4.5f, 6.7f};

// Long enough for the pieces, which start at 1.5. With 11 of them the last one stops after 10 *
// 0.25 + 0.5625 seconds, at about 4.6 of 6.2.
float SecondsOfCut3(int count) {
  return count == 1 ? 3.5f : count == 10 ? 5.8f : 6.2f;
}

// --- Loading

Task<ObjectRef> Show::LoadPart(std::string bundle, std::string name, SceneObject* parent) {
  TemplateCopy copy = co_await LoadTemplateCopy(bundle, name);
  // The reference is kept for as long as the show lives, since the copy goes on using what the
  // bundle holds.
  bundles_.push_back(std::move(copy.bundle));
  copy.view->SetParent(parent, false);  // else it would vanish with the main scene
  copy.view->SetActive(true);
  co_return copy.view;
}

Task<> Show::Load() {
  const auto sounds = AudioUtils::LoadBank(AudioBankType::MAIN_GACHA);
  co_await sounds;
  // Without its sounds the show goes on, and the destructor then has no bank to unload.
  hasSounds_ = !sounds->HasError();

  scene_ = &SceneObject::Create("GachaMachine");
  // Off until Play, so that nothing is seen half loaded.
  scene_->SetActive(false);
  machine_ = co_await LoadPart(BUNDLE, "GachaMachine", scene_.Get());
  overlay_ = co_await LoadPart("canvas/gacha", "GachaMachineOverlay", scene_.Get());
  // Needs the machine and the overlay, and makes the camera and the motions that SetupArm takes
  // below.
  SetUpScene();
  const ObjectRef lever = co_await LoadPart(BUNDLE, LeverOf(*result_->Gacha), &Part("SceneObject_Cut1/Lever"));
  lever_ = &NodeAt<GachaMachineLever>(*overlay_, "Touch");
  lever_->SetupArm(*lever, *camera_, *motions_);
  co_await LoadStones();
  co_await LoadPieces();
}

void Show::SetUpScene() {
  motions_ = &scene_->AddComponent<GachaMotions>();
  SceneObject& camera = SceneObject::Create("Camera", scene_.Get());
  camera_ = &camera.AddComponent<Camera>();
  camera_->depth = 60;
  // Layer 0 and the layer of what shines by itself: 1 | 256.
  camera_->cullingMask = 1 | 1 << OWN_LIGHT;
  camera_->fieldOfView = 40;
  camera_->nearClip = 0.05f;
  camera_->clearsColor = true;
  camera_->backgroundColor = Color{0, 0, 0, 1};
  camera.AddComponent<CameraFieldOfViewFitterWithRatio>().referenceAspectRatio = 1024.0f / 1536;

  // Lights only dim: what is to flash later has to be as bright once before.
  light_ = &Part("Light").GetOrAddComponent<Light>();
  light_->SetIntensity(BRIGHTEST);
  for (const char* part : {"SceneObject_Cut2/Core", "SceneObject_Cut3/Glow", "SceneObject_Cut3/Opening"})
    EngineUtils::SetLayer(Part(part), OWN_LIGHT);

  // At 61 it lies just above the camera of the machine at 60, so that the masks cover the scene.
  ShowCanvas(*overlay_, CameraHelper::AddCanvasCamera("Canvas", 61, scene_.Get()));
  black_ = &NodeAt(*overlay_, "Black");
  white_ = &NodeAt(*overlay_, "White");
  skipWhite_ = &NodeAt(*overlay_, "SkipWhite");
  GroupOf(*white_).alpha = 0;
  // Holds the source and the overlay themselves, not `this`, so a click doesn't depend on the Show
  // being alive. The button hides on the first click.
  NodeAt<Button>(*overlay_, "Safe/SkipButton").onClick = [skipped = skipped_, button = overlay_] {
    if (button) NodeAt(*button, "Safe/SkipButton").SetActive(false);
    skipped.SetResult();
  };
  for (const int count : {1, 10, 11})
    Part("SceneObject_Cut1/Counter/counter0" + NumberText(count, 2)).SetActive(count == result_->Count());
  // Drawn once in advance; the cue in the second cut just reads it.
  isVibrating_ = DrawsVibration();
}

bool Show::DrawsVibration() const {
  const JsonNode& ratio = StaticData::Instance().Gacha.VibeRatio;
  const bool isGrand = tier_ == Tier::GRAND;
  // Without ratios in the data, the best tier vibrates and no other does.
  if (!ratio) return isGrand;
  // A ratio that is missing or can't be read counts as 0.
  return MathUtils::RandomShare() < TryReadNumber<float>(ratio[isGrand ? "s" : "not_s"].Value()).value_or(0);
}

// --- What pours in

// A special stone among the others: from the bag of a prize, or by chance.
Show::Stone Show::MixedStone() const {
  constexpr std::string_view OWN = "original";
  for (const auto& item : result_->Items) {
    // The first item whose bag gives something other than OWN decides; the chances further down
    // are then not used.
    std::string drawn = item->BagId.empty() ? "" : result_->MixingItems.GetRandomItem(item->BagId);
    if (!drawn.empty() && drawn != OWN) return {"Star3", std::move(drawn)};
  }
  if (result_->Gacha->Type != GachaType::PREMIUM) return {};
  // Ten at once also use the table for eleven.
  const JsonNode& ratios = StaticData::Instance().Gacha.MixItemRatio[result_->Count() == 1 ? "single" : "eleven"];
  const JsonNode& ratio = ratios[tier_ == Tier::GRAND ? "s" : "not_s"];
  ImmutableGachaMixingItemModel::Weights weights;
  for (const std::string_view stone : {"Star3", "Star2"}) {
    // Matched by position, not by key: the first number in the data is the weight of "Star3", the
    // second that of "Star2". With fewer numbers the rest get no weight.
    if (weights.size() < ratio.Members().size())
      weights.emplace_back(stone, TryReadNumber<float>(ratio.Members()[weights.size()].value.Value()).value_or(0));
  }
  Stone stone{ImmutableGachaMixingItemModel::GetRandomKey(weights, MathUtils::RandomShare())};
  if (!stone.name.empty()) stone.picture = result_->MixingItems.GetRandomItem(stone.name);
  // OWN means that the stone keeps its picture, which an empty name stands for.
  if (stone.picture == OWN) stone.picture.clear();
  return stone;
}

// One that does not come is done without.
Task<> Show::SetPicture(ParticleSystem& stones, std::string bundle, std::string name) {
  // The stones may be gone by the time the picture has come, so they are held by a handle and
  // tested after the wait.
  const Handle<ParticleSystem> shown(&stones);
  const auto picture = AssetBundleManager::LoadAssetAsync<Texture>(bundle, name, LoadAssetType::Asset, true);
  co_await picture;
  if (const auto texture = picture->GetAsset<Texture>(); texture && shown) shown->OwnMaterial().SetMainTexture(texture);
}

// From when it is shown: `atOnce` of them, and the others within a second.
void Pour(ParticleSystem& stones, int count, int atOnce) {
  stones.Stop();
  stones.Clear();
  // Of 20 with 5 at once, 5 come in the burst and 15 at an even rate during the one second; of a
  // single one there is a burst and a rate of 0.
  stones.burst = std::min(count, atOnce);
  stones.rate = static_cast<float>(count - stones.burst);
  stones.duration = 1;
}

Task<> Show::LoadStones() {
  const GachaModel& gacha = *result_->Gacha;
  const bool isStars = gacha.Type == GachaType::PREMIUM;
  // For 10 and 11 draws alike it asks for a ticket worth 10.
  const bool isTicket = isStars && gacha.GetUseGachaTicket(result_->Count() == 1 ? 1 : 10);
  SceneObject& inlet = Part("SceneObject_Cut1/Inlet");
  Task<ObjectRef> loading = !isStars   ? LoadPart(BUNDLE, "GachaStone_Coin", &inlet)
                            : isTicket ? LoadPart(STONES, "GachaStone2D_Ticket", &inlet)
                                       : LoadPart(STONES, "GachaStone2D_Star0", &inlet);
  stones_.push_back(co_await loading);
  auto& stones = *stones_.front()->GetComponentInChildren<ParticleSystem>(true);
  // Tickets and the coins of an event fall with their own picture.
  if (isTicket || !gacha.EventCoinId.empty()) {
    const AssetName name = isTicket ? AssetNameTable::GachaTicket(gacha.GachaTicket->GachaTicketDesign)
                                    : AssetNameTable::EventCoinIcon(gacha.EventCoinId, "s");
    co_await SetPicture(stones, name.Bundle, name.Asset);
  }
  constexpr int FEW = 5, MANY = 20;
  // The first match wins: a ticket is one piece even for many draws, and a day sale at a price of
  // 1 counts for a single draw.
  const int count = isTicket || gacha.IsAnnivGacha ? 1
                    : result_->Count() > 1         ? MANY
                    : gacha.DaySalePrice == 1      ? 1
                                                   : FEW;
  Stone mixed;
  if (!isTicket) mixed = MixedStone();
  // The special stone takes the place of an ordinary one, so the total stays the same: 20 become
  // 19 and 1. With a count of 1 it falls alone.
  Pour(stones, count - (mixed.name.empty() ? 0 : 1), FEW);
  if (mixed.name.empty()) co_return;
  stones_.push_back(co_await LoadPart(STONES, "GachaStone2D_" + mixed.name, &inlet));
  auto& single = *stones_.back()->GetComponentInChildren<ParticleSystem>(true);
  Pour(single, 1, 1);
  if (count > FEW) {
    single.delay = 1.05f;  // amid the many
    single.duration = 2;
  }
  if (mixed.picture.empty()) co_return;
  co_await SetPicture(single, STONES, "Stone_" + mixed.picture);
}

Task<> Show::LoadPieces() {
  std::map<std::string_view, ObjectRef> originals;
  for (const auto& item : result_->Items) {
    // Loads each kind of piece once and clones it for every item of that kind. The reference stays
    // good across the wait, as a std::map doesn't move its entries. Clones are made from a hidden
    // original, so they stay hidden until RunPieces.
    ObjectRef& original = originals[PieceOf(item->RarityType())];
    if (!original) {
      original = co_await LoadPart(BUNDLE, std::string(PieceOf(item->RarityType())), machine_.Get());
      original->SetActive(false);
    }
    prizes_.emplace_back(&original->Clone(machine_.Get()));
  }
}

// --- Playing

Task<> Show::Play() {
  CameraHelper::ActivateMain(false);
  FPSManager::ChangeFPS(FPS::HIGH);
  // Pouring starts when they are shown, so PlayCuts turns them on after the black has cleared.
  for (const ObjectRef& stone : stones_) stone->SetActive(false);
  // Before the scene is turned on, or parts of the later cuts would show for a moment.
  BeginCut(0);
  scene_->SetActive(true);
  ApplicationLock::Unlock();
  Task<> cuts = PlayCuts(), skipping = skipped_.GetTask();
  // 0 is the index of the cuts: they ended before the player skipped.
  if (co_await WhenAny(cuts, skipping) == 0) {
    co_await cuts;  // which tells what has gone wrong
    co_return;
  }
  co_await Skip();
}

void Show::BeginCut(int cut) {
  // Motions left from the last cut would go on writing to camera, masks and light. So a cut begins
  // with this call, and sets its own values after it.
  motions_->CompleteAll();
  cutTime_ = 0;
  nextCue_ = 0;
  for (int i = 0; i < 3; ++i) Part("SceneObject_Cut" + NumberText(i + 1)).SetActive(i == cut);
}

// Goes on from where cutTime_ stands. The first cut calls it twice with one table, and its clock
// rests while the player is at the lever.
Task<> Show::RunCut(std::span<const Cue> cues, float until) {
  while (cutTime_ <= until) {
    co_await NextFrame();
    // A long frame may carry the time past `until`. From 1.75 to 2.05 with an end of 1.8, the cues
    // at 2.0 are held back and fire at the first frame of the next call, after the lever is
    // pulled.
    cutTime_ += GameTime().DeltaTime();
    while (nextCue_ < cues.size() && cues[nextCue_].time <= std::min(cutTime_, until)) cues[nextCue_++].action(*this);
  }
}

Task<> Show::PlayCuts() {
  SetUpCamera({0, 1.05f, -2.75f}, 0);
  GroupOf(*black_).alpha = 1;
  Task<> opening =
      motions_->Begin(0.7f, EaseType::easeOutQuart, [this](float share) { GroupOf(*black_).alpha = 1 - share; });
  // Awaited, unlike the later fades, so that the stones fall in full view.
  co_await opening;
  for (const ObjectRef& stone : stones_) stone->SetActive(true);
  co_await RunCut(CUT_1, UNTIL_LEVER);
  co_await lever_->StartAttention();
  // Comes back at once if the lever pulled itself while it was rising.
  co_await lever_->WaitUntilPulled();
  co_await RunCut(CUT_1, CUT_SECONDS[0]);

  BeginCut(1);
  ColourCore(0);
  // The light still has the full brightness from SetUpScene, which would leave Highlight no room
  // above it.
  light_->SetIntensity(DIM);
  Fade(*black_, 0, 1, EaseType::easeOutQuart);
  SetUpCamera({0, 0.78f, -2.6f}, 0);
  // Meant for 10.05 seconds, it is cut off at 6.7, so the camera is still moving when the white
  // comes.
  MoveCamera({0, 0, 0.7f}, 1.5f * CUT_SECONDS[1], EaseType::linear);
  co_await RunCut(CUT_2, CUT_SECONDS[1]);

  BeginCut(2);
  // BeginCut has just completed the flash, which leaves it at 0; from full white the cut opens
  // without a jump.
  GroupOf(*white_).alpha = 1;
  Fade(*white_, 0, 0.6f, EaseType::easeOutQuad);
  light_->SetIntensity(DIM);
  Highlight(2, 1.6f);
  constexpr float TILT = 11.42119f;
  SetUpCamera({0, 0.72f, -2.4f}, TILT);
  MoveCamera({0, -0.1f, 0}, 1, EaseType::easeOutBounce);
  Burst(Is(Tier::GREAT) ? "SceneObject_Cut3/LastParticles_S" : "SceneObject_Cut3/LastParticles_ABC");
  ShowColour("SceneObject_Cut3/Glow", static_cast<int>(tier_));
  constexpr float OPENING = 0.5f;
  // Stops half a second before the end, so that the fade to white fills exactly what is left.
  co_await RunCut(CUT_3, SecondsOfCut3(result_->Count()) - OPENING);
  Burst("SceneObject_Cut3/Opening");
  Fade(*white_, 1, OPENING, EaseType::easeInQuart);
  co_await RunCut(CUT_3, SecondsOfCut3(result_->Count()));
}

// One after the other; the last one stops before the player.
Task<> Show::RunPieces() {
  constexpr float APART = 0.25f, LAST_Z = -0.78f, LAST_SECONDS = 0.5625f, GONE_Z = -2.6f, GONE_SECONDS = 1.5f;
  Sound(SE::GACHA_ENV_BELT);
  Part("SceneObject_Cut3/Belt/Running").SetActive(true);
  for (const ObjectRef& piece : prizes_) {
    piece->SetActive(true);
    // Every piece is a clone of its own, so just one is equal to the last.
    const bool isLast = piece == prizes_.back();
    Task<> moving =
        motions_->Begin(isLast ? LAST_SECONDS : GONE_SECONDS, EaseType::linear, [piece, isLast](float share) {
          // The camera stands at -2.4 in this cut: a piece that goes to -2.6 passes it, and the
          // last one stops in front of it.
          if (piece) piece->transform.SetPosition({0, 0, (isLast ? LAST_Z : GONE_Z) * share});
        });
    if (isLast) {
      co_await moving;
    } else {
      co_await Delay(APART);
    }
  }
  Part("SceneObject_Cut3/Belt/Running").SetActive(false);
  if (tier_ == Tier::GRAND) Swing(0.05f, 0.3f);
}

// The lever has to be pulled in any case, if only by itself. The cuts go on below the white.
Task<> Show::Skip() {
  if (!lever_->IsPulled()) {
    // Before the arm has risen this leaves a request, and the cuts, which are still running, bring
    // the lever to the point where it falls.
    lever_->PullByItself();
    co_await lever_->WaitUntilPulled();
    co_await Delay(1);
  }
  skipWhite_->SetActive(true);
  constexpr float SECONDS = 0.7f;
  // Counted here and not left to motions_, where the CompleteAll of a cut that begins meanwhile
  // would end the fade at once. It also has its own mask, since the cuts still use the white one.
  for (float time = 0; time < SECONDS; time += GameTime().DeltaTime()) {
    GroupOf(*skipWhite_).alpha = EaseType::easeOutQuart(0, 1, time / SECONDS);
    co_await NextFrame();
  }
}

// --- Movements

void Show::SetUpCamera(const Vector3& position, float tilt) {
  camera_->GetTransform().SetPosition(position);
  camera_->GetTransform().SetEuler({tilt, 0, 0});
}

void Show::MoveCamera(const Vector3& way, float seconds, EaseType::Curve curve) {
  static_cast<void>(motions_->Begin(seconds, curve, [camera = camera_, way, done = 0.0f](float share) mutable {
    // Adds just the step since the last call, 0.35 of the way from a share of 0.25 to 0.6. So a
    // swing or a jolt can act at the same time, and their moves add up.
    if (camera) camera->GetTransform().SetPosition(camera->GetTransform().Position() + way * (share - done));
    done = share;
  }));
}

void Show::Fade(SceneObject& mask, float to, float seconds, EaseType::Curve curve) {
  const Handle<CanvasGroup> group(&GroupOf(mask));
  // Starts from the present alpha, so one that follows another on the same mask makes no jump.
  static_cast<void>(motions_->Begin(seconds, curve, [group, from = group->alpha, to](float share) {
    if (group) group->alpha = from + (to - from) * share;
  }));
}

void Show::Flash(float rise, float hold, float fall) {
  const Handle<CanvasGroup> group(&GroupOf(*white_));
  const float total = rise + hold + fall;
  static_cast<void>(motions_->Begin(total, EaseType::linear, [=](float share) {
    const float time = share * total;
    // The lower of two ramps, cut off at 1: with 0.05, 0.0334 and 0.05 it is 0.5 after 0.025
    // seconds, full from 0.05 to 0.0834, and 0 at the end. The curve must be linear for the share
    // to stand for seconds.
    if (group) group->alpha = std::clamp(std::min(time / rise, (total - time) / fall), 0.0f, 1.0f);
  }));
}

// It jumps above what it is to be, and settles.
void Show::Highlight(float seconds, float to) {
  constexpr float ABOVE = 0.7f;
  static_cast<void>(
      motions_->Begin(seconds, EaseType::easeOutExpo, [light = light_, from = light_->Intensity(), to](float share) {
        // ABOVE is added throughout: from 1 to 0.65 the light runs from 1.7 to 1.35. The next call
        // starts from that value, and the cap keeps it within what the light was first set to.
        if (light) light->SetIntensity(std::min(from + (to - from) * share + ABOVE, BRIGHTEST));
      }));
}

void Show::Swing(float strength, float seconds) {
  static_cast<void>(
      motions_->Begin(seconds, EaseType::linear, [camera = camera_, strength, offset = 0.0f](float share) mutable {
        constexpr float TURNS = 10;
        // Ten half turns are five swings to and fro, each weaker than the last. At a share of 1
        // the offset is 0, so the camera keeps no trace of it.
        const float next = strength * (1 - share) * std::sin(share * TURNS * 3.14159f);
        if (camera)
          camera->GetTransform().SetPosition(camera->GetTransform().Position() + Vector3{0, 0, next - offset});
        offset = next;
      }));
}

void Show::Jolt() {
  constexpr float DEPTH = 0.01f;
  Transform& camera = camera_->GetTransform();
  // Drops at once and is brought back by the same depth, so the camera ends where it was.
  camera.SetPosition(camera.Position() - Vector3{0, DEPTH, 0});
  MoveCamera({0, DEPTH, 0}, 0.2f, EaseType::easeOutBounce);
}

// From stone over bronze and silver to gold, as the grades are marked everywhere.
void Show::ColourCore(int step) {
  // FINE starts at colour 1 and stays there, as it has nothing higher to reach. Over the steps 0,
  // 1 and 3, PLAIN stays at 0, GREAT shows 0, 1, 2 and GRAND 0, 1, 3.
  const int first = tier_ == Tier::FINE ? 1 : 0;
  ShowColour("SceneObject_Cut2/Core", std::min(std::max(step, first), static_cast<int>(tier_)));
}

void Show::ShowColour(const std::string& part, int colour) {
  // Turns one of the four children on and the others off, so it can be called again at each step.
  for (int i = 0; i < 4; ++i) Part(part + "/Colour" + NumberText(i)).SetActive(i == colour);
}

}  // namespace

Task<> GachaMachine::Play(Result result) {
  // Lives in the frame of this coroutine, so its destructor brings the main scene back whether
  // Play ends, is skipped or throws.
  Show show(result);
  co_await show.Load();
  co_await show.Play();
}

}  // namespace game
