// Bundles of assets: zip files with an index, made by tools/pack.
//
//   std::shared_ptr<AssetBundle> bundle = AssetBundle::LoadFromFile(path);
//   std::shared_ptr<Texture> icon = bundle->LoadAsset<Texture>("icon");
//
// The index, "index.json", lists the assets: {"assets":[{"name":"icon","file":"icon.png"}]}. An entry may also name its
// "kind", its "parent" (then it is a sub-asset of that one) and whatever its type wants to know. Names are found in any
// letter case, and files of different kinds may share one.
//
// Content that is not finished says so with a "standIns" in the index. Such a bundle makes up the single assets that it
// lacks, where their type can, and logs each once.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "engine/run/routine.h"

namespace engine {

// A file that is no bundle or a damaged one; the text names the file and what is wrong.
struct BundleError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The file itself has suffered: another copy of the same bundle may be fine.
struct DamagedBundleError : BundleError {
  using BundleError::BundleError;
};

class AssetBundle;

// What an asset is made from.
struct AssetSource {
  const std::shared_ptr<AssetBundle>& bundle;  // for what the asset refers to
  std::string name;
  std::string kind;  // "picture", "sound", "data", "text", "manifest", or else the file's extension
  JsonNode entry;    // of the index
  std::string bytes;
};

// How a type is loaded from bundles. Several types can be made from one kind of file.
template <class T>
struct AssetType {
  std::vector<std::string> kinds;                        // none: every kind
  std::function<std::shared_ptr<T>(AssetSource&)> make;  // what it raises is reported with the asset's name
  bool anyThread = false;                                // make may run beside the main thread
  std::function<void(T&)> empty = {};                    // frees what an object holds although others still have it
  // Made up for a name that the bundle lacks; `standIns` is what its index says.
  std::function<std::shared_ptr<T>(const std::string& name, const std::string& standIns)> makeUp = {};
};

// Once for each type, at the start of the program. Known already: std::string, the bytes of any file; JsonNode; and
// AssetBundleManifest.
template <class T>
void RegisterAssetType(AssetType<T> type);

// The opening of a bundle, on a worker. Without threads it happens at once and is done with the next frame.
class BundleRequest : public AsyncOperation {
 public:
  bool IsDone() final { return isDone_; }
  const std::shared_ptr<AssetBundle>& Bundle() const { return bundle_; }  // null until done, and on failure
  const std::string& Error() const { return error_; }

 private:
  friend class AssetBundle;
  bool isDone_ = false;
  std::shared_ptr<AssetBundle> bundle_;
  std::string error_;
};

// The loading of assets of one type.
class AssetRequest : public AsyncOperation {
 public:
  bool IsDone() final { return isDone_; }
  const std::string& Error() const { return error_; }
  // Null until done, and when there is none of the type. T is the type that was asked for, else there is none either.
  template <class T>
  std::shared_ptr<T> Asset() const;
  template <class T>
  std::vector<std::shared_ptr<T>> Assets() const;

 private:
  friend class AssetBundle;
  const void* type_ = nullptr;
  bool isDone_ = false;
  std::vector<std::shared_ptr<void>> assets_;
  std::string error_;
};

// For the main thread. What is loaded outlives the bundle; as long as someone holds it, loading it again gives the same
// object.
class AssetBundle : public std::enable_shared_from_this<AssetBundle> {
 public:
  static std::shared_ptr<AssetBundle> LoadFromFile(const std::string& path);  // raises a BundleError
  static std::shared_ptr<BundleRequest> LoadFromFileAsync(const std::string& path);
  ~AssetBundle();

  const std::string& Name() const;  // by its index; the packer's bundles have one
  bool Contains(std::string_view name) const;
  std::function<void()> whenDamaged;            // hears of it when a load finds the file damaged
  std::vector<std::string> AssetNames() const;  // in the order of the index, without sub-assets

  // Null when there is no such asset of the type; a damaged one raises a BundleError.
  template <class T>
  std::shared_ptr<T> LoadAsset(std::string_view name);
  template <class T>
  std::vector<std::shared_ptr<T>> LoadAllAssets();
  template <class T>
  std::vector<std::shared_ptr<T>> LoadAssetWithSubAssets(std::string_view name);  // itself first

  template <class T>
  std::shared_ptr<AssetRequest> LoadAssetAsync(std::string_view name);
  template <class T>
  std::shared_ptr<AssetRequest> LoadAllAssetsAsync();
  template <class T>
  std::shared_ptr<AssetRequest> LoadAssetWithSubAssetsAsync(std::string_view name);

  // Afterwards it holds no assets. With the loaded objects too, those still held elsewhere are emptied if they can be.
  void Unload(bool loadedObjectsToo);

  // The untyped side, which the templates above use.
  using TypeKey = const void*;
  struct TypeEntry {
    std::vector<std::string> kinds;
    std::function<std::shared_ptr<void>(AssetSource&)> make;
    bool anyThread;
    std::function<void(void*)> empty;
    std::function<std::shared_ptr<void>(const std::string&, const std::string&)> makeUp;
  };
  template <class T>
  static TypeKey KeyOf() {
    static char mark;
    return &mark;
  }
  static void Register(TypeKey type, TypeEntry entry);

 private:
  enum class Want { One, All, WithSubAssets };
  struct Content;
  explicit AssetBundle(std::shared_ptr<Content> content);
  std::vector<size_t> Find(TypeKey type, Want want, std::string_view name) const;
  std::vector<std::shared_ptr<void>> Load(TypeKey type, Want want, std::string_view name);
  std::shared_ptr<AssetRequest> LoadAsync(TypeKey type, Want want, std::string_view name);
  std::shared_ptr<void> FindLoaded(TypeKey type, size_t entry) const;
  void Remember(TypeKey type, size_t entry, const std::shared_ptr<void>& object);
  std::shared_ptr<void> MakeUp(TypeKey type, Want want, std::string_view name);

  struct Loaded {
    TypeKey type;
    size_t entry;
    std::weak_ptr<void> object;
  };
  std::shared_ptr<Content> content_;
  std::vector<Loaded> loaded_;
  std::map<std::pair<TypeKey, std::string>, std::shared_ptr<void>> madeUp_;
};

// --- Templates

template <class T>
std::vector<std::shared_ptr<T>> TypedAssets(const std::vector<std::shared_ptr<void>>& assets) {
  std::vector<std::shared_ptr<T>> typed;
  for (const auto& asset : assets) typed.push_back(std::static_pointer_cast<T>(asset));
  return typed;
}

template <class T>
void RegisterAssetType(AssetType<T> type) {
  std::function<void(void*)> empty;
  if (type.empty) empty = [empty = std::move(type.empty)](void* object) { empty(*static_cast<T*>(object)); };
  AssetBundle::Register(AssetBundle::KeyOf<T>(), {std::move(type.kinds), std::move(type.make), type.anyThread,
                                                  std::move(empty), std::move(type.makeUp)});
}

template <class T>
std::shared_ptr<T> AssetRequest::Asset() const {
  const auto assets = Assets<T>();
  return assets.empty() ? nullptr : assets.front();
}
template <class T>
std::vector<std::shared_ptr<T>> AssetRequest::Assets() const {
  return type_ == AssetBundle::KeyOf<T>() ? TypedAssets<T>(assets_) : std::vector<std::shared_ptr<T>>();
}

template <class T>
std::shared_ptr<T> AssetBundle::LoadAsset(std::string_view name) {
  const auto assets = Load(KeyOf<T>(), Want::One, name);
  return assets.empty() ? nullptr : std::static_pointer_cast<T>(assets.front());
}
template <class T>
std::vector<std::shared_ptr<T>> AssetBundle::LoadAllAssets() {
  return TypedAssets<T>(Load(KeyOf<T>(), Want::All, {}));
}
template <class T>
std::vector<std::shared_ptr<T>> AssetBundle::LoadAssetWithSubAssets(std::string_view name) {
  return TypedAssets<T>(Load(KeyOf<T>(), Want::WithSubAssets, name));
}
template <class T>
std::shared_ptr<AssetRequest> AssetBundle::LoadAssetAsync(std::string_view name) {
  return LoadAsync(KeyOf<T>(), Want::One, name);
}
template <class T>
std::shared_ptr<AssetRequest> AssetBundle::LoadAllAssetsAsync() {
  return LoadAsync(KeyOf<T>(), Want::All, {});
}
template <class T>
std::shared_ptr<AssetRequest> AssetBundle::LoadAssetWithSubAssetsAsync(std::string_view name) {
  return LoadAsync(KeyOf<T>(), Want::WithSubAssets, name);
}

}  // namespace engine
