/*
 * Brings up the game's asset system against a content server run by the program itself, and lets
 * pages build once the bundles they need are held. Artwork starts the server and then a chain of
 * awaited steps; its owner polls IsReady and calls Check, which turns a failure into an exception.
 * BuildWithArtwork and BuildWithTemplates put a Loaded component on a new scene object, whose
 * routine holds the bundles and then runs the page's build function.
 */
#include "tools/gallery/artwork.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/display/stage.h"
#include "engine/draw/camera.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/definitions/cards/content_master.h"
#include "game/services/assets/assets_initializer.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/skill_assets.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"
#include "game/ui/widgets/canvas/canvas_view.h"
#include "tools/folders.h"
#include "tools/gallery/gallery.h"

namespace gallery {

using namespace engine;

namespace {

// A file of the cache that proves broken has left it when the set-up fails: the second one brings it anew.
Task<> SetUpBundles() {
  Task<> first = game::AssetBundleSetup::Setup();
  try {
    co_await first;
    co_return;
  } catch (const game::AssetBundleSetupDownloadManifestException& problem) {
    LogWarning(problem.what());
  }
  // A handler cannot contain co_await, so the second attempt stands after it; a first success has
  // already returned. A failure here is not caught and ends Start.
  co_await game::AssetBundleSetup::Setup();
}

}  // namespace

void UseContentMaster() {
  // Made on the first call and kept until the program ends; a later call injects a new facade from
  // the same master.
  static const game::ContentMaster master(ContentPath("master"));
  game::MetaCardModel::Inject(std::make_shared<game::CardGeneratorFacade>(master.Generator()));
}

// server_ is declared before start_, so it exists when Start is given its address. Swapping the
// two members would break this.
Artwork::Artwork() : server_(ContentPath("server")), start_(Start(server_.Url())) {}

void Artwork::Check() const {
  const std::string folder = "The program cannot keep its files in " + DataDirectory() + ".";
  try {
    start_.Operation()->ThrowIfFailed();
  } catch (const game::AssetBundleSetupCacheException&) {
    throw std::runtime_error(folder);
  } catch (const game::AssetBundleUnauthlizedAccessException&) {
    throw std::runtime_error(folder);
  }
}

// The address comes by value, so that the coroutine keeps its own copy across the awaits. An
// exception from one step skips those after it.
Task<> Artwork::Start(std::string server) {
  const JsonNode path = JsonNode::Object({{"path", server}, {"suffix", ""}});
  const JsonNode settings = JsonNode::Object({{"asset_bundle_paths_2022", JsonNode::Array({path})}});
  game::RegisterCanvasWidgets();
  game::StaticData::RegisterStaticData(settings, game::APIClock::Now());
  co_await game::AssetsInitializer::Initialize(ContentPath("shipped"));
  co_await SetUpBundles();
  co_await game::AudioManager::Initialize();
  using enum game::AudioBankType;
  Task<> taps = game::AudioUtils::LoadBanks({EMBED_GLOBAL, GLOBAL, BGM});
  co_await taps;
}

namespace {

// What a page has loaded goes with it.
struct Loaded : Component {
  std::vector<std::string> bundles;
  bool hasStage = false;

  // A file of the cache that proves broken fails once, and comes anew the next time.
  Steps Load(std::function<void()> build) {
    // Allows one attempt more than there are bundles: two bundles get three tries, an empty list
    // gets one, so held_ is set before it is read below.
    for (std::size_t tries = 0; tries <= bundles.size(); ++tries) {
      held_ = game::AssetBundleManager::HoldAll(bundles);
      co_yield held_;
      if (!held_->HasError()) break;
    }
    if (held_->HasError()) throw std::runtime_error(held_->error());
    build();
  }

 private:
  void OnDestroy() override {
    // Set where SwfUtils was initialised; a page of templates has no stage to dispose of.
    if (hasStage) game::SwfUtils::DisposeStage();
  }
  std::shared_ptr<game::AssetBundleSearchAssetsOperation> held_;
};

}  // namespace

void BuildWithArtwork(std::vector<game::LinkageSWF::Entry> artwork, std::function<void()> build) {
  SceneObject& object = SceneObject::Create(std::string(game::SwfUtils::CAMERA_FOR_SWF));
  auto& camera = object.AddComponent<Camera>();
  camera.depth = 10;
  camera.cullingMask = 0;
  object.AddComponent<StageCamera>();
  game::SwfUtils::Initialize();
  game::LayoutUtils::SetUp();
  auto& loaded = object.AddComponent<Loaded>();
  loaded.hasStage = true;
  for (const auto& entry : artwork) loaded.bundles.push_back(game::LinkageSWF::GetSwfBundleName(entry));
  // The build function moves into the routine, which can outlast this call, so it must own
  // whatever it captures.
  loaded.StartRoutine(loaded.Load(std::move(build)));
}

void BuildWithTemplates(std::vector<std::string> bundles, std::function<void()> build) {
  auto& loaded = SceneObject::Create("Templates").AddComponent<Loaded>();
  loaded.bundles = std::move(bundles);
  loaded.StartRoutine(loaded.Load(std::move(build)));
}

}  // namespace gallery
