/*
 * Packs small folders into bundles in a temporary directory and loads them again, covering both
 * the packer and the reader. The fixture writes the source folders and registers Sound as an asset
 * type; Pack then makes the bundles, a manifest with hashes and dependencies, and a list of
 * checksums. From there the tests follow the output: whether it is repeatable and made anew only
 * where needed, how assets are found, directly or over several frames, and what happens to bundles
 * that are damaged.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/compress.h"
#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/manifest.h"
#include "engine/bundles/pack.h"
#include "engine/run/frame_loop.h"
#include "tests/temporary_directory.h"

using namespace engine;

namespace {

// Keeps the bytes as they came, so a test can see which file an asset was made from.
struct Sound {
  std::string data;
};

class Bundles : public testing::Test {
 protected:
  void SetUp() override {
    // The capitals in the folder name matter: the bundle is expected as "canvas/main_tab".
    WriteFile(root_ + "/in/Canvas/Main_Tab/tab.json", R"({"size":5})");
    WriteFile(root_ + "/in/Canvas/Main_Tab/Icons.png", "all icons");
    WriteFile(root_ + "/in/Canvas/Main_Tab/star.png", "star");
    WriteFile(root_ + "/in/Canvas/Main_Tab/moon.png", "moon");
    // Shares its name with the picture, so a request for "Icons" has to be settled by type. Its
    // 5000 letters are recognised by their number in the test of damage.
    WriteFile(root_ + "/in/Canvas/Main_Tab/Icons.txt", std::string(5000, 'i'));
    WriteFile(root_ + "/in/Canvas/Main_Tab/README.md", "for people");
    // Makes star and moon parts of Icons. The moon also gets a kind that Sound does not accept, so
    // it is missing wherever sounds are asked for.
    WriteFile(root_ + "/in/Canvas/Main_Tab/bundle.json",
              R"({"dependencies":["swf/icon.atc8"],
                  "assets":{"star.png":{"parent":"Icons"},"moon.png":{"parent":"Icons","kind":"lamp"}}})");
    WriteFile(root_ + "/in/swf/icon.atc8/icon.swf", "flash");
    WriteFile(root_ + "/in/swf/icon.atc8/bundle.json", R"({"dependencies":["swf/base"]})");
    WriteFile(root_ + "/sounds/swf/base/base.ogg", "ogg");
    // Closes a circle, as swf/icon.atc8 depends on swf/base. Following dependencies has to end all
    // the same.
    WriteFile(root_ + "/sounds/swf/base/bundle.json", R"({"dependencies":["swf/icon.atc8"]})");
    // Sound takes pictures and sounds. The maker fails on the bytes "bad", which one test uses on
    // purpose, and the last function is what unloading with the loaded objects calls.
    RegisterAssetType<Sound>({.kinds = {"picture", "sound"},
                              .make =
                                  [](AssetSource& source) {
                                    if (source.bytes == "bad") throw std::runtime_error("not a sound");
                                    return std::make_shared<Sound>(Sound{source.bytes});
                                  },
                              .empty = [](Sound& sound) { sound.data.clear(); }});
  }

  // The suffix ends up in file names, as in "Android-2022" and "crc-2022.json". The returned path
  // ends in a slash, so callers simply append the name of a bundle.
  std::string Pack(const std::string& target = "out") {
    PackFolders({root_ + "/in", root_ + "/sounds"}, root_ + "/" + target, {.suffix = "2022"});
    return root_ + "/" + target + "/Android/";
  }

  // Declared before the path taken from it, as members are initialised in this order.
  TemporaryDirectory directory_;
  const std::string root_ = directory_.Path();
};

using Names = std::vector<std::string>;

TEST_F(Bundles, APackedFolderIsWhatAContentServerHas) {
  const std::string out = Pack();
  const auto bundle = AssetBundle::LoadFromFile(out + "Android-2022");
  const auto manifest = bundle->LoadAsset<AssetBundleManifest>("AssetBundleManifest");
  bundle->Unload(false);
  // This small file holds the hash of the bundle with the manifest as text.
  EXPECT_EQ(ReadFile(out + "manifesthash"), Hash128::Of(ReadFile(out + "Android-2022")).Text());

  EXPECT_EQ(manifest->GetAllAssetBundles(), (Names{"canvas/main_tab", "swf/base", "swf/icon.atc8"}));
  // The part after the dot, "atc8", makes this bundle a variant.
  EXPECT_EQ(manifest->GetAllAssetBundlesWithVariant(), Names{"swf/icon.atc8"});
  EXPECT_EQ(manifest->GetDirectDependencies("canvas/main_tab"), Names{"swf/icon.atc8"});
  EXPECT_EQ(manifest->GetAllDependencies("canvas/main_tab"), (Names{"swf/icon.atc8", "swf/base"}));
  // The circle leads back to swf/base itself, which must not be listed among its own dependencies.
  EXPECT_EQ(manifest->GetAllDependencies("swf/base"), Names{"swf/icon.atc8"});
  // An unknown name gives the empty hash and no exception.
  EXPECT_EQ(manifest->GetAssetBundleHash("unknown"), Hash128());
  std::string checksums = "{";
  for (const std::string& name : manifest->GetAllAssetBundles()) {
    const std::string file = ReadFile(out + name);
    EXPECT_EQ(manifest->GetAssetBundleHash(name).Text(), ToHex(Md5(file)));
    // Builds the expected JSON by hand. The text starts as "{" with size 1, so the comma is put in
    // only from the second entry on. The packed list must therefore use the order of the manifest
    // and have no spaces.
    checksums += (checksums.size() > 1 ? ",\"" : "\"") + name + "\":" + std::to_string(Crc32(file));
  }
  EXPECT_EQ(Gunzip(ReadFile(out + "crc-2022.json")), checksums + "}");
}

TEST_F(Bundles, PackingIsRepeatable) {
  const std::string first = Pack("first");
  for (const std::string& file : ListFiles(root_ + "/in", {}, Depth::Anywhere)) {
    // Changes the file times but not the contents. If the times went into the bundles, the second
    // packing would differ.
    std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(9999));
  }
  setenv("TZ", "Asia/Tokyo", 1);
  // A change of TZ counts for the C library's local time only after this call, and the same holds
  // below when the variable is removed.
  tzset();
  const std::string second = Pack("second");
  unsetenv("TZ");
  tzset();
  for (const std::string& file : ListFiles(first, {}, Depth::Anywhere)) {
    EXPECT_EQ(ReadFile(file), ReadFile(second + file.substr(first.size()))) << file;
  }
}

TEST_F(Bundles, PackingAgainMakesOnlyWhatHasChanged) {
  // Packs with a description of the makers. The same text lets unchanged bundles stay, another one
  // has them made again.
  const auto pack = [&](const std::string& target, const std::string& makers) {
    PackFolders({root_ + "/in", root_ + "/sounds"}, root_ + "/" + target, {.makers = makers});
    return root_ + "/" + target + "/Android/";
  };
  const auto expect_as_packed_anew = [&](const std::string& out) {
    const std::string anew = pack("anew", "");
    const auto files = ListFiles(anew, {}, Depth::Anywhere);
    // The number of files gives away leftovers, such as a bundle whose folder is gone. The loop
    // then compares the contents.
    EXPECT_EQ(ListFiles(out, {}, Depth::Anywhere).size(), files.size());
    for (const std::string& file : files) EXPECT_EQ(ReadFile(out + file.substr(anew.size())), ReadFile(file)) << file;
    DeleteDirectory(root_ + "/anew");
  };
  const std::string out = pack("out", "one way of drawing");
  // The time of writing is the evidence: it stays the same if the packer left the bundle alone.
  const auto made = [&](const std::string& bundle) { return std::filesystem::last_write_time(out + bundle); };
  const auto base = made("swf/base"), icon = made("swf/icon.atc8");

  WriteFile(root_ + "/sounds/swf/base/base.ogg", "other");
  // The new content gets a time far older than the bundle, so looking for newer files would miss
  // the change.
  std::filesystem::last_write_time(root_ + "/sounds/swf/base/base.ogg", base - std::chrono::hours(9999));
  DeleteDirectory(root_ + "/in/Canvas/Main_Tab");
  // "canvas" was a directory in the output and now has to become a file, so the old directory must
  // go first.
  WriteFile(root_ + "/in/Canvas/tab.json", "{}");  // where there was a folder of bundles is a bundle
  pack("out", "one way of drawing");
  EXPECT_NE(made("swf/base"), base);
  EXPECT_EQ(made("swf/icon.atc8"), icon);
  expect_as_packed_anew(out);

  // Spoils the output and not the source. The packer has to notice that the file is no longer what
  // it made, although nothing else has changed.
  WriteFile(out + "swf/icon.atc8", "broken off");
  pack("out", "one way of drawing");
  expect_as_packed_anew(out);
  const auto again = made("swf/icon.atc8");
  pack("out", "another way");
  EXPECT_NE(made("swf/icon.atc8"), again);
}

TEST_F(Bundles, WhatCannotBePackedIsNamed) {
  // Gives the message of the error, or an empty text if packing succeeds.
  const auto problem = [&] {
    try {
      Pack();
    } catch (const BundleError& error) {
      return std::string(error.what());
    }
    return std::string();
  };
  WriteFile(root_ + "/sounds/swf/base/bundle.json", R"({"dependencies":["swf/gone"]})");
  EXPECT_NE(problem().find("swf/gone"), std::string::npos);
  WriteFile(root_ + "/sounds/swf/base/bundle.json", R"({"assets":{"gone.png":{}}})");
  EXPECT_NE(problem().find("gone.png"), std::string::npos);
  WriteFile(root_ + "/sounds/swf/base/bundle.json", "{");
  EXPECT_NE(problem().find("bundle.json"), std::string::npos);
  // Without this file everything packs again, so the failures above came from its contents alone.
  DeleteFile(root_ + "/sounds/swf/base/bundle.json");
  EXPECT_EQ(problem(), "");
  // Bundle names are in small letters, so SWF/base and swf/base collide.
  WriteFile(root_ + "/sounds/SWF/base/x.txt", "x");
  EXPECT_NE(problem().find("same bundle"), std::string::npos);
}

TEST_F(Bundles, AssetsAreFoundByNameAndType) {
  const std::string path = Pack() + "canvas/main_tab";
  const auto bundle = AssetBundle::LoadFromFile(path);
  DeleteFile(path);  // the cache may replace a bundle that is in use
  // Both files called Icons are listed, but star and moon are not, being parts of another asset.
  // The README was never packed.
  EXPECT_EQ(bundle->AssetNames(), (Names{"Icons", "Icons", "tab"}));
  EXPECT_TRUE(bundle->Contains("icons"));
  EXPECT_FALSE(bundle->Contains("README"));
  EXPECT_EQ((*bundle->LoadAsset<JsonNode>("TAB"))["size"].Value(), "5");
  // An asset that exists but does not fit the type gives null, just like a name that is missing.
  EXPECT_EQ(bundle->LoadAsset<JsonNode>("Icons"), nullptr);
  EXPECT_EQ(bundle->LoadAsset<Sound>("gone"), nullptr);

  const auto icons = bundle->LoadAsset<Sound>("Icons");
  EXPECT_EQ(icons->data, "all icons");
  // Asking again, in any letter case, gives the same object and not a second copy.
  EXPECT_EQ(bundle->LoadAsset<Sound>("icons"), icons);
  const auto family = bundle->LoadAssetWithSubAssets<Sound>("Icons");
  // The main asset comes first, then its parts. The moon has the wrong kind for a sound, while the
  // request for strings below takes it too and finds three.
  ASSERT_EQ(family.size(), 2u);
  EXPECT_EQ(family[0], icons);
  EXPECT_EQ(family[1]->data, "star");
  EXPECT_EQ(bundle->LoadAssetWithSubAssets<std::string>("Icons").size(), 3u);
  EXPECT_EQ(bundle->LoadAllAssets<Sound>().size(), 2u);

  const auto star = bundle->LoadAsset<Sound>("star");
  // Objects already loaded stay usable, but the bundle gives out nothing more.
  bundle->Unload(false);
  EXPECT_EQ(star->data, "star");
  EXPECT_EQ(bundle->LoadAsset<Sound>("star"), nullptr);
  // No maker is registered for int. That is a mistake in the program and not in the data, so it
  // throws where other misses give null.
  EXPECT_THROW(bundle->LoadAsset<int>("star"), std::logic_error);
}

TEST_F(Bundles, UnloadingWithTheLoadedObjectsEmptiesThem) {
  const auto bundle = AssetBundle::LoadFromFile(Pack() + "swf/base");
  const auto sound = bundle->LoadAsset<Sound>("base");
  // The caller still holds the sound, so the object lives on and only its data is cleared.
  bundle->Unload(true);
  EXPECT_EQ(sound->data, "");
}

TEST_F(Bundles, LoadBesideTheMainThread) {
  const std::string out = Pack();
  // With no threads at all the results have to be the same as with two.
  for (int threads : {0, 2}) {
    FrameLoop loop(threads);
    const auto finish = [&](AsyncOperation& operation) {
      // Waits at most 5000 frames with a millisecond of sleep in each, so an operation that never
      // ends fails the checks instead of blocking the run.
      for (int frame = 0; !operation.IsDone() && frame < 5000; ++frame) {
        usleep(1000);
        loop.Frame();
      }
    };
    const auto opened = AssetBundle::LoadFromFileAsync(out + "canvas/main_tab");
    // Holds without threads as well: an operation is not done before a frame has passed.
    EXPECT_FALSE(opened->IsDone());
    finish(*opened);
    ASSERT_NE(opened->Bundle(), nullptr) << opened->Error();
    const auto icons = opened->Bundle()->LoadAssetWithSubAssetsAsync<Sound>("Icons");
    const auto text = opened->Bundle()->LoadAssetAsync<std::string>("icons");
    const auto none = opened->Bundle()->LoadAssetAsync<Sound>("gone");
    // The requests are already under way, and unloading must not take the bundle from under them.
    opened->Bundle()->Unload(false);
    finish(*icons);
    finish(*text);
    finish(*none);
    ASSERT_EQ(icons->Assets<Sound>().size(), 2u) << icons->Error();
    EXPECT_EQ(icons->Asset<Sound>()->data, "all icons");
    EXPECT_EQ(icons->Asset<std::string>(), nullptr);
    EXPECT_EQ(*text->Asset<std::string>(), "all icons");
    // A name that is not found gives null without an error, whereas the missing file below gives
    // an error that names it.
    EXPECT_EQ(none->Asset<Sound>(), nullptr);
    EXPECT_EQ(none->Error(), "");

    const auto missing = AssetBundle::LoadFromFileAsync(out + "gone");
    finish(*missing);
    EXPECT_EQ(missing->Bundle(), nullptr);
    EXPECT_NE(missing->Error().find("gone"), std::string::npos);
  }
}

TEST_F(Bundles, DamageIsToldAndNeverMore) {
  WriteFile(root_ + "/sounds/swf/base/base.ogg", "bad");
  const std::string out = Pack();
  // The maker throws a plain runtime_error, which has to reach the caller as BundleError.
  EXPECT_THROW(AssetBundle::LoadFromFile(out + "swf/base")->LoadAsset<Sound>("base"), BundleError);
  EXPECT_THROW(AssetBundle::LoadFromFile(out + "manifesthash"), BundleError);

  const std::string whole = ReadFile(out + "canvas/main_tab");
  const std::string path = root_ + "/damaged";
  int refused = 0;
  // Damaged bytes may be refused, or harmlessly hit something that does not matter, but an asset
  // that is handed out must have its old contents.
  const auto expectOldOrNothing = [&](const std::string& bytes) {
    WriteFile(path, bytes);
    try {
      const auto bundle = AssetBundle::LoadFromFile(path);
      for (const auto& asset : bundle->LoadAllAssets<std::string>()) {
        const bool isOld = *asset == "all icons" || *asset == "star" || *asset == "moon" || asset->size() == 5000 ||
                           *asset == R"({"size":5})";
        EXPECT_TRUE(isOld) << *asset;
      }
    } catch (const BundleError&) {
      ++refused;
    }
  };
  for (size_t at = 0; at < whole.size(); ++at) {
    std::string damaged = whole;
    // Flips one bit in each byte, and a different one each time: bit 0 in byte 0, bit 1 in byte 1,
    // and bit 0 again in byte 8.
    damaged[at] ^= 1 << at % 8;
    expectOldOrNothing(damaged);
    // Also tries the bundle cut short at every eighth length, starting with an empty file.
    if (at % 8 == 0) expectOldOrNothing(whole.substr(0, at));
  }
  // Makes sure that the loop has really met refusals; otherwise a reader that returned no assets
  // at all would pass.
  EXPECT_GT(refused, static_cast<int>(whole.size()) / 2);

  std::string grown = whole;  // its list of files says that the last one unpacks to 2 GB
  constexpr int TO_SIZE = 24;
  // "PK\1\2" begins an entry in the central directory of a zip file, and rfind takes the last one.
  // The unpacked size stands 24 bytes further on, lowest byte first, so adding 3 reaches its
  // highest byte. Opening must refuse this before anything is loaded.
  grown[grown.rfind("PK\1\2") + TO_SIZE + 3] = 0x7F;
  WriteFile(path, grown);
  EXPECT_THROW(AssetBundle::LoadFromFile(path), DamagedBundleError);

  struct Label {};  // refers to a picture of its bundle
  const auto make = [](AssetSource& source) {
    // Ignores its own bytes and loads a second asset from the same bundle while the first is still
    // being made.
    source.bundle->LoadAsset<Sound>("icons");
    return std::make_shared<Label>();
  };
  RegisterAssetType<Label>({.kinds = {"data"}, .make = make});
  std::string damaged = whole;
  // The bytes of this picture can be found in the bundle as they are, so one changed letter
  // damages it and leaves "tab" intact. The failure of the inner load must pass through the maker
  // and still arrive as DamagedBundleError.
  damaged[damaged.find("all icons")] = 'A';
  WriteFile(path, damaged);
  EXPECT_THROW(AssetBundle::LoadFromFile(path)->LoadAsset<Label>("tab"), DamagedBundleError);
}

}  // namespace
