/*
 * Works out which bundles and sound banks are wanted, fetches the bundles and then loads the
 * banks, in steps spread over many frames. Preload admits one run at a time and Run carries it
 * out: it takes its lists from OpeningContent or FullContent, reports progress while it waits, and
 * at the end tells the caller of success or failure. A token owned by the run and watched through
 * a weak pointer is what preloading() looks at. The lists draw on manifests, cache, static data
 * and the player's cards, so these must be ready before a run begins.
 */
#include "game/services/assets/asset_bundle_preloader.h"

#include <algorithm>
#include <set>

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/definitions/cards/master_registries.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_banks.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"

namespace game::AssetBundlePreloader {
namespace {

using enum AudioBankType;
using Names = std::vector<std::string>;

// Owns nothing: the strong pointer is a parameter of Run, so this one expires when Run clears it
// or its coroutine is destroyed. A run dropped halfway therefore does not block the next one.
struct PreloaderState {
  std::weak_ptr<void> run;  // the one in progress
};

struct Content {
  Names bundles, banks;  // what is only fetched, and the sounds that stay loaded
};

bool IsHere(std::string_view bundle) {
  return AssetBundleManager::IsVersionCached(bundle).isCached;
}

void AddIfMissing(Names& bundles, std::string bundle) {
  if (!IsHere(bundle)) bundles.push_back(std::move(bundle));
}

// The bank's bundle and its dependencies are checked one by one, so a bundle in the cache can
// still bring in a missing dependency. Names are not compared with those already listed: a
// dependency shared by two banks can stand there twice.
void MergeAudioAssetBundleNames(Names& bundles, std::string_view bankName) {
  const std::string bundle = AudioManager::GetAssetBundleNameFromBankName(ToLower(bankName));
  if (bundle.empty()) return;
  AddIfMissing(bundles, bundle);
  for (std::string& dependency : AssetBundleManager::GetAllDependencies(bundle)) {
    AddIfMissing(bundles, std::move(dependency));
  }
}

Content OpeningContent() {
  Content content;
  Names& bundles = content.bundles;
  for (const char* voiceId : {"g807b", "d804b", "d805b"}) {
    MergeAudioAssetBundleNames(bundles, GetBankName(voiceId, AudioDynamicBankType::BATTLE));
  }
  // These and the pictures below are listed without a look at the cache, unlike the voices above.
  for (const LinkageSWF::Entry& swf :
       {LinkageSWF::COMMON_SKILL_ICON, LinkageSWF::COMMON_NUMBER, LinkageSWF::COMMON_ICON, LinkageSWF::CARD_DETAIL,
        LinkageSWF::BATTLE_EFFECT, LinkageSWF::BATTLE_UI_COMMON}) {
    bundles.push_back(LinkageSWF::GetSwfBundleName(swf));
  }
  for (const char* picture : {"boss/g809b", "boss/e807b", "piece/g809b", "piece/e807b", "piece/g815b", "piece/d502b",
                              "piece/e512b", "512/g809b", "512/e807b", "512/g807b", "512/d804b", "512/d805b"}) {
    bundles.push_back(std::string("chara/") + picture);
  }
  bundles.push_back("battleparticle/battleparticle");
  bundles.push_back("battlegameboard/atlases");
  // The embedded banks are only loaded, not put on the list to fetch.
  for (AudioBankType bank : {EMBED_GLOBAL, EMBED_BGM, EMBED_OPENING}) content.banks.push_back(GetBankName(bank));
  return content;
}

// Pictures of the cards that the server names and of those that the player owns.
std::set<std::string> CardAssetIds(Container& container) {
  const Names owned = UserManager::Instance().CardBoxPossession.CardIdsInPosession();
  const Names ownedAssets = container.Resolve<MasterRegistries>()->Cards.GetAssetIds(owned);
  const Names& named = StaticData::Instance().Asset.PreloadCardAssets;
  // A set, because a card can be both named by the server and owned; its picture is then
  // considered once.
  std::set<std::string> ids(named.begin(), named.end());
  ids.insert(ownedAssets.begin(), ownedAssets.end());
  return ids;
}

Content FullContent(Container& container) {
  Content content;
  Names& bundles = content.bundles;
  // Fetching and loading are separate choices: MAIN_GACHA is only fetched here, EMBED_BGM below is
  // only loaded, and BGM is both.
  for (AudioBankType bank : {GLOBAL, BGM, MAIN_POWERUP, MAIN_EVOLUTION, MAIN_GACHA, BATTLE_BEGIN, BATTLE_MAIN,
                             BATTLE_END, BATTLE_PLAYBACK, MAIN_BATTLE}) {
    MergeAudioAssetBundleNames(bundles, GetBankName(bank));
  }
  for (AudioBankType bank : {EMBED_GLOBAL, GLOBAL, EMBED_BGM, BGM, MAIN_BATTLE}) {
    content.banks.push_back(GetBankName(bank));
  }
  for (const std::string& bank : StaticData::Instance().SpecialBanks) {
    MergeAudioAssetBundleNames(bundles, bank);
    content.banks.push_back(bank);
  }
  for (const std::string& id : CardAssetIds(container)) {
    const std::string bundle = AssetBundleManager::RemapVariantName("chara/piece/" + id);
    const auto known = AssetBundleManager::IsVersionCached(bundle);
    // An id without a version, such as one whose picture no manifest lists, is left out instead of
    // being requested in vain.
    if (known.version && !known.isCached) bundles.push_back(bundle);
  }

  // Each inner list is one path: "swf", "battle" stands for swf/battle, not for two folders.
  const std::vector<Names> directories{Names{"battlegameboard"}, Names{"battletop"},       Names{"cardtype"},
                                       Names{"canvas"},          Names{"evitem"},          Names{"swf", "battle"},
                                       Names{"swf", "common"},   Names{"swf", "main"},     Names{"tips"},
                                       Names{"battleparticle"},  Names{"gacha"},           Names{"stage"},
                                       Names{"stamp"},           Names{"tag", "baselevel"}};
  // Keeps the folders from adding again what the audio and card steps have listed.
  const std::set<std::string> listed(bundles.begin(), bundles.end());
  for (std::string& bundle : MissingBundles(directories)) {
    if (!listed.contains(bundle)) bundles.push_back(std::move(bundle));
  }
  return content;
}

// The run token is taken by value so that it lives in the coroutine. The container is a reference,
// used only before the first yield.
Steps Run(std::shared_ptr<void> run, bool isOpening, Container& container, ProgressCallback progress,
          FailureCallback failure) {
  Content content = isOpening ? OpeningContent() : FullContent(container);
  const auto fetch = AssetBundleManager::SearchAssetsAsync(std::move(content.bundles), true);
  while (fetch->keepWaiting()) {
    // Capped because the banks are still to come when all bundles are in: a full 1.0 is reported
    // as 0.99.
    if (progress) progress(std::min(fetch->progress(), 0.99f));
    co_yield NEXT_FRAME;
  }
  // The operation whose error decides the outcome: the fetch if that failed, in which case no bank
  // is loaded, else the loading of the banks. The card type table has no say in it.
  std::shared_ptr<AssetAsyncOperation> last = fetch;
  if (!fetch->HasError()) {
    last = AudioUtils::LoadBanks(std::move(content.banks));
    co_yield last;
    if (!isOpening) co_yield AssetBundleUtils::LoadCardTypeInfoList();
  }
  // Reached after a failure as well, before the caller is told.
  co_yield KWResources::UnloadUnusedAssets();

  run = nullptr;  // whoever is told may begin another one
  if (last->HasError()) {
    if (failure) failure(last->error(), last->errorType());
  } else if (progress) {
    progress(1);
  }
}

}  // namespace

Names MissingBundles(const std::vector<Names>& directories) {
  const Names& variants = AssetBundleManager::ActiveVariants();
  // Only the first active variant counts. Without one the requirement stays empty and bundles of
  // any variant pass.
  std::optional<std::string_view> variant;
  if (!variants.empty()) variant = variants.front();
  Names missing = AssetBundleUtils::GetFilteredAssetBundleNames(false, variant, directories);
  std::erase_if(missing, IsHere);
  return missing;
}

bool preloading() {
  return !LoopState<PreloaderState>().run.expired();
}

Steps Preload(bool isOpening, Container& container, ProgressCallback progressCallback,
              FailureCallback failureCallback) {
  // Neither callback is called in this case, so the caller has to check for null.
  if (preloading()) return nullptr;
  // The value of the bool is never read, only its lifetime matters. It is registered before Run is
  // called, so a second Preload is refused even if the first one's steps have not been advanced
  // yet.
  const auto run = std::make_shared<bool>();
  LoopState<PreloaderState>().run = run;
  return Run(run, isOpening, container, std::move(progressCallback), std::move(failureCallback));
}

}  // namespace game::AssetBundlePreloader
