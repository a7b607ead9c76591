/*
 * Opens a zip file of assets, finds them through its index and makes objects from their bytes with
 * the maker registered for the type. Content holds the file and its index; AssetBundle adds weak
 * references to the objects made, so that an asset still in use is shared. Load goes from Find to
 * Read to Make on the spot. LoadAsync splits this path: a worker reads, and makes what any thread
 * may make, and a function posted to the main thread makes the rest and remembers it.
 */
#include "engine/bundles/asset_bundle.h"

#include <zip.h>

#include <mutex>

#include "engine/base/compress.h"
#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/bundles/manifest.h"
#include "engine/run/workers.h"

namespace engine {
namespace {

// An empty list of kinds fits any kind, so any asset can be loaded as text. JsonNode takes
// manifests too, which gives their plain data.
std::map<AssetBundle::TypeKey, std::shared_ptr<const AssetBundle::TypeEntry>> KnownTypes() {
  const auto text = [](AssetSource& source) { return std::make_shared<std::string>(std::move(source.bytes)); };
  const auto data = [](AssetSource& source) { return std::make_shared<JsonNode>(JsonNode::Parse(source.bytes)); };
  const auto manifest = [](AssetSource& source) {
    return std::make_shared<AssetBundleManifest>(JsonNode::Parse(source.bytes));
  };
  using Entry = AssetBundle::TypeEntry;
  return {{AssetBundle::KeyOf<std::string>(), std::make_shared<Entry>(Entry{{}, text, true, {}, {}})},
          {AssetBundle::KeyOf<JsonNode>(), std::make_shared<Entry>(Entry{{"data", "manifest"}, data, true, {}, {}})},
          {AssetBundle::KeyOf<AssetBundleManifest>(),
           std::make_shared<Entry>(Entry{{"manifest"}, manifest, true, {}, {}})}};
}

auto& Types() {
  static auto types = KnownTypes();
  return types;
}

const std::shared_ptr<const AssetBundle::TypeEntry>& TypeOf(AssetBundle::TypeKey key) {
  const auto found = Types().find(key);
  if (found == Types().end()) throw std::logic_error("Assets of this type were never registered.");
  return found->second;
}

// Without a dot, rfind gives npos, and npos + 1 is 0, so the whole name serves as extension.
// "Hero.PNG" gives "picture"; an unlisted extension such as "csv" is itself the kind.
std::string KindOf(std::string_view file) {
  const std::string extension = ToLower(file.substr(std::min(file.size(), file.rfind('.') + 1)));
  static const std::map<std::string, std::string, std::less<>> kinds = {
      {"png", "picture"}, {"jpg", "picture"}, {"jpeg", "picture"}, {"ogg", "sound"},
      {"wav", "sound"},   {"json", "data"},   {"txt", "text"},
  };
  const auto found = kinds.find(extension);
  return found == kinds.end() ? extension : found->second;
}

// The message that libzip returns belongs to the error, so Get copies it before the destructor
// releases it.
struct ErrorText {
  zip_error_t error;
  ErrorText() { zip_error_init(&error); }
  ~ErrorText() { zip_error_fini(&error); }
  std::string Get() { return zip_error_strerror(&error); }
};

}  // namespace

// The file's bytes are kept, so that it may be replaced or deleted while the bundle is open.
struct AssetBundle::Content {
  struct Entry {
    std::string name, kind;
    std::string parent;  // in lower case
    uint64_t file;
    JsonNode json;
  };

  std::string path, bytes;
  std::string name, standIns;
  zip_t* zip = nullptr;
  // Held while a file is read, since workers and the main thread can share one Content and its
  // zip.
  std::mutex reading;
  std::vector<Entry> entries;
  // The number is the entry's index in `entries`. Names may repeat, as with a picture and a sound
  // of the same name.
  std::multimap<std::string, size_t, std::less<>> byName;  // in lower case

  // Picks the constructor for an unloaded bundle, which has a path but no zip and no entries.
  struct Nothing {};
  Content(std::string file, Nothing) : path(std::move(file)) {}

  explicit Content(const std::string& file) : path(file) {
    try {
      bytes = ReadFile(path);
    } catch (const FileError& error) {
      throw BundleError(error.what());
    }
    ErrorText text;
    // The 0 leaves the bytes in our ownership; the zip reads them in place, so `bytes` must not
    // change while it is open.
    zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &text.error);
    zip = source ? zip_open_from_source(source, ZIP_RDONLY, &text.error) : nullptr;
    if (!zip) {
      // zip_open_from_source takes the source over only when it succeeds.
      if (source) zip_source_free(source);
      Fail("is no bundle: " + text.Get());
    }
    try {
      ReadIndex();
    } catch (...) {
      // The destructor does not run for a constructor that throws, so the zip is closed here.
      zip_discard(zip);
      throw;
    }
  }
  Content(const Content&) = delete;
  ~Content() { zip_discard(zip); }

  [[noreturn]] void Fail(const std::string& what) const { throw BundleError("The file " + path + " " + what); }
  [[noreturn]] void FailDamaged(const std::string& what) const {
    throw DamagedBundleError("The file " + path + " is damaged" + what);
  }

  uint64_t Locate(const std::string& file) const {
    const zip_int64_t place = zip_name_locate(zip, file.c_str(), ZIP_FL_ENC_RAW);
    if (place < 0) Fail("lacks " + file + ".");
    return place;
  }

  // The index and all files it names must fit into `room` together, a file named twice counting
  // twice. With room for 100, sizes of 60 and 50 fail at the second, as 40 are left. These sizes
  // are the zip's own claims; Read holds the data to them.
  void ReadIndex() {
    uint64_t room = bytes.size() + decompressLimit;
    const auto fitting = [&](uint64_t place) {
      const uint64_t size = StatOf(place).size;
      if (size > room) FailDamaged(": it would grow too large.");
      room -= size;
      return place;
    };
    JsonNode index;
    try {
      index = JsonNode::Parse(Read(fitting(Locate("index.json"))));
    } catch (const JsonError& error) {
      Fail(std::string("has a damaged index: ") + error.what());
    }
    name = index["name"].Value();
    standIns = index["standIns"].Value();
    for (const JsonNode& json : index["assets"].Items()) {
      const std::string file(json["file"].Value());
      Entry entry = {std::string(json["name"].Value()), std::string(json["kind"].Value()),
                     ToLower(json["parent"].Value()), fitting(Locate(file)), json};
      if (entry.kind.empty()) entry.kind = KindOf(file);
      // Before push_back, entries.size() is the index that this entry is about to get, and its
      // name has not been moved away yet.
      byName.emplace(ToLower(entry.name), entries.size());
      entries.push_back(std::move(entry));
    }
  }

  // Takes no lock: Read calls it with `reading` held, ReadIndex before the Content is shared.
  zip_stat_t StatOf(uint64_t place) const {
    zip_stat_t stat;
    if (zip_stat_index(zip, place, 0, &stat) < 0) FailDamaged(std::string(": ") + zip_strerror(zip));
    return stat;
  }

  std::string Read(uint64_t place) {
    std::lock_guard guard(reading);
    const zip_stat_t stat = StatOf(place);
    const std::string name = stat.name ? stat.name : "a nameless file";
    zip_file_t* file = zip_fopen_index(zip, place, 0);
    if (!file) FailDamaged(" at " + name + ": " + zip_strerror(zip));
    // The size is only what the bundle says: memory is taken as the data come.
    std::string content;
    zip_int64_t got = 0;
    do {
      const size_t size = content.size();
      // At least one byte is asked for even when all have come, to notice a file longer than
      // stated. For a size of 10, a read of 10 is followed by a read of 1 that must give nothing;
      // otherwise the loop ends with got > 0 and the file is refused. One step adds at most 8 MiB.
      const uint64_t wanted = std::clamp<uint64_t>(stat.size - std::min<uint64_t>(size, stat.size), 1, 8 << 20);
      content.resize(size + wanted);
      got = zip_fread(file, content.data() + size, wanted);
      content.resize(size + std::max<zip_int64_t>(got, 0));
    } while (got > 0 && content.size() <= stat.size);
    // Copied before zip_fclose, as the message belongs to the open file.
    const std::string problem = got < 0                                  ? zip_file_strerror(file)
                                : got > 0 || content.size() != stat.size ? "wrong size"
                                                                         : "";
    zip_fclose(file);
    if (!problem.empty()) FailDamaged(" at " + name + ": " + problem);
    return content;
  }

  // Read has let go of `reading` by now, so a maker can load further assets from the same bundle.
  // Its exceptions become a BundleError that names the asset, but damage passes unchanged, so that
  // Load and LoadAsync can tell it apart.
  std::shared_ptr<void> Make(const TypeEntry& type, size_t entry, const std::shared_ptr<AssetBundle>& bundle,
                             std::string content) const {
    const Entry& e = entries[entry];
    AssetSource source = {bundle, e.name, e.kind, e.json, std::move(content)};
    try {
      return type.make(source);
    } catch (const DamagedBundleError&) {  // at something that the asset refers to
      throw;
    } catch (const std::exception& error) {
      Fail("has an asset that cannot be used, " + e.name + ": " + error.what());
    }
  }
};

AssetBundle::AssetBundle(std::shared_ptr<Content> content) : content_(std::move(content)) {}
AssetBundle::~AssetBundle() = default;

void AssetBundle::Register(TypeKey type, TypeEntry entry) {
  // Puts in a new entry instead of changing the old one, so a request under way keeps the entry it
  // started with.
  Types()[type] = std::make_shared<TypeEntry>(std::move(entry));
}

std::shared_ptr<AssetBundle> AssetBundle::LoadFromFile(const std::string& path) {
  return std::shared_ptr<AssetBundle>(new AssetBundle(std::make_shared<Content>(path)));
}

std::shared_ptr<BundleRequest> AssetBundle::LoadFromFileAsync(const std::string& path) {
  auto request = std::make_shared<BundleRequest>();
  // The worker leaves the request alone; the posted function fills it in and sets isDone_ last. A
  // failure is not thrown but ends up as text in error_.
  GameWorkers().Run([request, path, home = MainThread()] {
    std::shared_ptr<Content> content;
    std::string problem;
    try {
      content = std::make_shared<Content>(path);
    } catch (const std::exception& error) {
      problem = error.what();
    }
    home->Post([request, content = std::move(content), problem = std::move(problem)] {
      if (content) request->bundle_.reset(new AssetBundle(content));
      request->error_ = problem;
      request->isDone_ = true;
    });
  });
  return request;
}

const std::string& AssetBundle::Name() const {
  return content_->name;
}

bool AssetBundle::Contains(std::string_view name) const {
  return content_->byName.contains(ToLower(name));
}

std::vector<std::string> AssetBundle::AssetNames() const {
  std::vector<std::string> names;
  for (const auto& entry : content_->entries) {
    if (entry.parent.empty()) names.push_back(entry.name);
  }
  return names;
}

// One gives the first fitting asset of that name in index order, and All ignores the name. The
// remaining case gives the asset of that name and then those whose parent has it. If "Hero" is a
// sound and a picture, asking for the picture passes over the sound.
std::vector<size_t> AssetBundle::Find(TypeKey type, Want want, std::string_view name) const {
  const auto& kinds = TypeOf(type)->kinds;
  const auto fits = [&](size_t entry) {
    return kinds.empty() || std::find(kinds.begin(), kinds.end(), content_->entries[entry].kind) != kinds.end();
  };
  std::vector<size_t> found;
  const std::string key = ToLower(name);
  if (want != Want::All) {
    const auto [begin, end] = content_->byName.equal_range(key);
    const auto hit = std::find_if(begin, end, [&](const auto& entry) { return fits(entry.second); });
    if (hit != end) found.push_back(hit->second);
    if (want == Want::One) return found;
  }
  for (size_t entry = 0; entry < content_->entries.size(); ++entry) {
    if ((want == Want::All || content_->entries[entry].parent == key) && fits(entry)) found.push_back(entry);
  }
  return found;
}

// Gives null once nobody holds the object any more, so that it is made afresh.
std::shared_ptr<void> AssetBundle::FindLoaded(TypeKey type, size_t entry) const {
  for (const Loaded& loaded : loaded_) {
    if (loaded.type != type || loaded.entry != entry) continue;
    if (auto object = loaded.object.lock()) return object;
  }
  return nullptr;
}

void AssetBundle::Remember(TypeKey type, size_t entry, const std::shared_ptr<void>& object) {
  // Drops the records of objects that are gone, so that the list does not grow with every load.
  std::erase_if(loaded_, [](const Loaded& loaded) { return loaded.object.expired(); });
  loaded_.push_back({type, entry, object});
}

// Steps in when an asset asked for by name was not found, provided that the index names `standIns`
// and the type has makeUp. These objects are held strongly, so the same name gives the same object
// until Unload.
std::shared_ptr<void> AssetBundle::MakeUp(TypeKey type, Want want, std::string_view name) {
  const auto& makeUp = TypeOf(type)->makeUp;
  if (want == Want::All || name.empty() || content_->standIns.empty() || !makeUp) return nullptr;
  auto& object = madeUp_[{type, ToLower(name)}];
  if (!object) {
    LogInfo("Art to be described: " + std::string(name) + " of " + content_->name);
    object = makeUp(std::string(name), content_->standIns);
  }
  return object;
}

std::vector<std::shared_ptr<void>> AssetBundle::Load(TypeKey type, Want want, std::string_view name) {
  std::vector<std::shared_ptr<void>> objects;
  const auto self = shared_from_this();
  // A maker or whenDamaged may unload the bundle, which replaces content_. The indices found stay
  // valid in this copy, and self keeps the bundle alive.
  const auto content = content_;
  for (size_t entry : Find(type, want, name)) {
    auto object = FindLoaded(type, entry);
    if (!object) {
      try {
        object = content->Make(*TypeOf(type), entry, self, content->Read(content->entries[entry].file));
      } catch (const DamagedBundleError&) {
        if (whenDamaged) whenDamaged();
        throw;
      }
      Remember(type, entry, object);
    }
    objects.push_back(std::move(object));
  }
  if (objects.empty()) {
    if (auto madeUp = MakeUp(type, want, name)) objects.push_back(std::move(madeUp));
  }
  return objects;
}

std::shared_ptr<AssetRequest> AssetBundle::LoadAsync(TypeKey type, Want want, std::string_view name) {
  // What a worker has got ready for the main thread: the object, or what it is made from.
  struct Part {
    size_t entry;
    std::shared_ptr<void> object;
    std::string bytes;
  };
  auto request = std::make_shared<AssetRequest>();
  request->type_ = type;
  auto parts = std::make_shared<std::vector<Part>>();
  for (size_t entry : Find(type, want, name)) parts->push_back({entry, FindLoaded(type, entry), {}});
  if (parts->empty()) {
    if (auto madeUp = MakeUp(type, want, name)) {
      MainThread()->Post([request, madeUp] {
        request->assets_.push_back(madeUp);
        request->isDone_ = true;
      });
      return request;
    }
  }

  // The type's entry and the content are taken along, so a later Register or Unload does not
  // disturb the request. With no parts the worker has nothing to do, and the request ends with
  // neither assets nor an error.
  GameWorkers().Run([=, self = shared_from_this(), content = content_, entryType = TypeOf(type), home = MainThread()] {
    std::string problem;
    bool isDamaged = false;
    try {
      for (Part& part : *parts) {
        if (part.object) continue;
        part.bytes = content->Read(content->entries[part.entry].file);
        if (entryType->anyThread) part.object = content->Make(*entryType, part.entry, self, std::move(part.bytes));
      }
    } catch (const DamagedBundleError& error) {
      problem = error.what();
      isDamaged = true;
    } catch (const std::exception& error) {
      ReportException(error);  // who waits only learns that it has failed
      problem = error.what();
    }
    home->Post([=] {
      request->error_ = problem;
      if (isDamaged && self->whenDamaged) self->whenDamaged();
      try {
        for (Part& part : *parts) {
          if (!problem.empty()) break;
          auto object = self->FindLoaded(type, part.entry);  // another request may have been faster
          if (!object) {
            object = part.object ? part.object : content->Make(*entryType, part.entry, self, std::move(part.bytes));
            self->Remember(type, part.entry, object);
          }
          request->assets_.push_back(std::move(object));
        }
      } catch (const DamagedBundleError& error) {
        request->error_ = error.what();
      } catch (const std::exception& error) {
        ReportException(error);
        request->error_ = error.what();
      }
      // All or nothing: after a failure, the assets gathered before it are not handed out.
      if (!request->error_.empty()) request->assets_.clear();
      request->isDone_ = true;
    });
  });
  return request;
}

// Objects still held elsewhere live on, but are emptied first if this is wanted and their type has
// `empty`. The new Content keeps just the path, so later searches find nothing. A request under
// way finishes with the old one, which is closed when its last user lets go.
void AssetBundle::Unload(bool loadedObjectsToo) {
  if (loadedObjectsToo) {
    for (const Loaded& loaded : loaded_) {
      const auto object = loaded.object.lock();
      const auto& empty = TypeOf(loaded.type)->empty;
      if (object && empty) empty(object.get());
    }
  }
  loaded_.clear();
  madeUp_.clear();
  content_ = std::make_shared<Content>(content_->path, Content::Nothing());
}

}  // namespace engine
