/*
 * Plays random actions on five bundles that need one another and compares what is in memory with
 * the test's own list of uses. In each round up to 39 actions load bundles, give them back, unload
 * them by force or remove their cached files, while the server may be failing. Settle then makes
 * the server answer again and runs frames until nothing is in progress, after which
 * CompareWithUses expects a bundle to be loaded if a use names or needs it, and otherwise not. The
 * fixed seed keeps the sequence of random numbers the same.
 */
#include <random>

#include "engine/net/fake_http.h"
#include "tests/game/services/assets/bundle_fixture.h"

namespace game {
namespace {

// Bundles that need one another, on a server that fails now and then.
struct BundleUses : BundleTest {
  BundleUses() {
    SetDataDirectory(folder / "data");
    for (const auto& [name, needs] : NEEDS) {
      JsonNode dependencies = JsonNode::Array();
      for (const std::string& needed : needs) dependencies.Add(needed);
      Write(name, name, JsonNode::Object({{"dependencies", dependencies}}).Write());
    }
    PackFolders({folder / "source"}, folder / "server");
    auto& http = StandIn<FakeHttpTransport>(platform.http);
    http.HostDirectory("/", folder / "server");
    AssetBundleManager::SetAssetBundleManifestInfo("http://content", "");
    Run(AssetBundleCacheManager::Initialize());
    EXPECT_EQ(Wait(AssetBundleManager::Initialize("")).error(), "");
    // The handlers are added after the manifests have come, and for the bundles alone, so the
    // start itself cannot fail.
    for (const auto& item : NEEDS) {
      const std::string path = "/Android/" + item.first;
      // The path is copied into the handler because the handler outlives this pass of the loop.
      http.Handle(path, [this, path](const HttpRequest&) {
        if (isFailing && Chance(2)) return FakeHttpAnswer{.status = 500};
        // Takes 1 to 3 polls, so that bundles requested together can arrive in different frames
        // and in another order.
        return FakeHttpAnswer{.body = ReadFile(folder.Path() + "/server" + path), .polls = 1 + Below(3)};
      });
    }
  }

  // Gives 0 to count - 1, so the count must be above zero.
  int Below(int count) { return static_cast<int>(random() % count); }
  bool Chance(int oneIn) { return Below(oneIn) == 0; }

  // What was held of this load of the bundle counts no more. Who still waits for it hears of that.
  void Void(const std::string& name) {
    // A use that still waits stays in the list until its own operation reports the error, and
    // Frame removes it then.
    std::erase_if(uses, [&](const Use& use) { return use.name == name && !use.IsWaiting(); });
  }
  void Frame() {
    loop.Frame();
    // A failed load holds nothing, so its use must not be expected in memory.
    std::erase_if(uses, [](const Use& use) { return use.load->HasError(); });
    for (const auto& [name, needs] : NEEDS) {
      std::string error;
      AssetBundleManager::GetLoadFinishedAssetBundle(name, &error);
      if (!error.empty()) Void(name);
    }
  }
  void GiveBack(size_t index) {
    const Use& use = uses[index];
    // Unloading by name does nothing during a load, so such a use cannot be given back yet and has
    // to stay in the list.
    if (use.IsWaiting()) return;
    if (use.isByName) AssetBundleManager::UnloadAssetBundle(use.name);
    // For a use from HoldAll this is the giving back itself, as its operation ends here.
    uses.erase(uses.begin() + static_cast<std::ptrdiff_t>(index));
  }

  void DoSomething() {
    const std::string name = std::next(NEEDS.begin(), Below(static_cast<int>(NEEDS.size())))->first;
    // Seven cases are written out and 7 and 8 fall to the default, so giving back comes up in two
    // of nine actions.
    switch (Below(9)) {
      case 0:
        return uses.push_back({name, AssetBundleManager::HoldAll({name}), false});
      case 1:
        return uses.push_back({name, AssetBundleManager::SearchAssetAsync(name, "", false), true});
      case 2:
        loads.push_back(AssetBundleManager::LoadAssetAsync<std::string>(name, "note", LoadAssetType::Asset, true));
        return;
      case 3:
        // Covers both ways in which such an operation ends its use: by handing out the asset, or
        // by being dropped without it.
        if (!loads.empty() && Chance(2)) loads.front()->GetAsset<std::string>();
        return loads.clear();
      case 4:
        if (!IsLoaded(name)) return;
        AssetBundleManager::UnloadAssetBundle(name, true);
        return Void(name);
      case 5:
        // Removes only what the cache knows of the bundle. The uses in the list stay as they are.
        return AssetBundleCacheManager::RemoveVersion(name);
      case 6:
        return Frame();
      default:
        if (!uses.empty()) GiveBack(random() % uses.size());
    }
  }

  void Settle() {
    isFailing = false;
    // These operations hold bundles that the list of uses does not mention, so they have to go
    // before the comparison.
    loads.clear();
    for (int i = 0; i < 3; ++i) {  // a look at a bundle brings back what it lacks
      do Frame();
      while (AssetOperationManager::inProgress());
    }
  }
  void CompareWithUses() {
    std::set<std::string> wanted;
    for (const Use& use : uses) {
      wanted.insert(use.name);
      // One step is enough because NEEDS already lists indirect needs. A use of "icons" wants the
      // icons, colours, plates and numbers, but not the screen.
      wanted.insert(NEEDS.at(use.name).begin(), NEEDS.at(use.name).end());
    }
    for (const auto& [name, needs] : NEEDS) {
      std::string error;
      const bool isLoaded = AssetBundleManager::GetLoadFinishedAssetBundle(name, &error) != nullptr;
      // A bundle that reports an error is passed over. For the others, being loaded and being
      // wanted must agree in both directions.
      ASSERT_TRUE(!error.empty() || isLoaded == wanted.contains(name)) << name;
    }
  }

  // With what they need in turn. Two need each other.
  const std::map<std::string, std::set<std::string>> NEEDS = {
      {"colours", {}},
      {"icons", {"colours", "plates", "numbers"}},
      {"numbers", {"colours"}},
      {"plates", {"colours", "icons", "numbers"}},
      {"screen", {"colours", "icons", "numbers", "plates"}},
  };
  struct Use {
    std::string name;
    std::shared_ptr<AssetAsyncOperation> load;
    bool isByName;  // how it is given back: only after the load, or with the operation
    bool IsWaiting() const { return isByName && load->keepWaiting(); }
  };
  std::vector<Use> uses;
  std::vector<std::shared_ptr<AssetBundleLoadAssetOperation>> loads;
  std::mt19937 random{13};
  bool isFailing = false;
};

TEST_F(BundleUses, KeepExactlyWhatSomeoneNeeds) {
  for (int round = 0; round < 60; ++round) {
    isFailing = Chance(2);
    for (int i = Below(40); i > 0; --i) DoSomething();
    // After the last round this also sees to it that no use is still waiting, which GiveBack(0)
    // below relies on to empty the list.
    Settle();
    // A failed ASSERT leaves only the function it stands in, so the wrapper is needed to end the
    // test as well.
    ASSERT_NO_FATAL_FAILURE(CompareWithUses()) << "in round " << round;
  }
  while (!uses.empty()) GiveBack(0);
  for (const auto& [name, needs] : NEEDS) EXPECT_FALSE(IsLoaded(name)) << name;
}

}  // namespace
}  // namespace game
