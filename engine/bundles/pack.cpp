/*
 * Turns source folders into zip bundles and writes them below a target, with a manifest or a list
 * of names. PackFolders gathers the folders of all sources first, then lets PackInto decide for
 * each whether the file in the target still fits; if not, PackOne builds the index and MakeBundle
 * the zip. The Record carries that decision from one run to the next by hashes of what went in and
 * what came out. With several processes, PackAhead makes the bundles beforehand, and the main loop
 * then mostly finds them ready.
 */
#include "engine/bundles/pack.h"

#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <map>

#include "engine/base/compress.h"
#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/manifest.h"

namespace engine {
namespace {

constexpr std::string_view SETTINGS = "bundle.json";

// What is compressed already only costs time to open.
bool IsCompressed(std::string_view file) {
  // Letter case counts: "icon.PNG" is deflated, which is only slower to open.
  for (std::string_view ending : {".png", ".jpg", ".jpeg", ".ogg", ".mp4"}) {
    if (file.ends_with(ending)) return true;
  }
  return false;
}

// The files of one bundle, which may come from folders of the same name in several sources.
struct Folder {
  // The folder seen last; empty for a bundle that has no folder. FindFolders compares it to find
  // clashes within one source.
  std::string path;
  std::map<std::string, std::string> files;  // their paths by their names
};

using Files = std::vector<std::pair<std::string, std::string>>;  // names and contents

// Joins "KIND.txt" and every "KIND_*.txt" into one "KIND.txt", in which a remark says where each begins.
void JoinDescriptions(Files& files, const std::string& kind, const PackOptions& options) {
  std::string joined;
  // The predicate also collects the text. The files come sorted by name, so "symbols.txt" stands
  // before "symbols_b.txt", and a "symbols_b.txt" that holds "x" adds "#file symbols_b.txt", "x"
  // and a line break.
  std::erase_if(files, [&](const auto& file) {
    const auto& [name, content] = file;
    if (name != kind + ".txt" && !(name.starts_with(kind + "_") && name.ends_with(".txt"))) return false;
    joined += "#file " + name + "\n" + content + "\n";
    return true;
  });
  // Even an empty file adds its remark, so this is empty only when no file matched.
  if (joined.empty()) return;
  if (options.complete) joined += options.complete(joined);
  files.emplace_back(kind + ".txt", std::move(joined));
}

// Adds the folders below the source under the names of their bundles.
void FindFolders(const std::string& source, std::map<std::string, Folder>& folders) {
  for (const std::string& file : ListFiles(source, {}, Depth::Anywhere)) {
    // Skips the source and the slash behind it: "src/ui/shop/a.png" in "src" becomes
    // "ui/shop/a.png".
    const std::string relative = file.substr(source.size() + 1);
    const size_t slash = relative.rfind('/');
    // Without a slash, npos + 1 is 0 and the name is the whole text. So the next line can pass
    // over a "README.md" at the top before the missing folder becomes an error.
    const std::string name = relative.substr(slash + 1);
    if (relative.starts_with('.') || Contains(relative, "/.") || name.ends_with(".md")) continue;
    if (slash == std::string::npos) throw BundleError(file + " lies in no folder, so it belongs to no bundle.");

    const std::string bundle = ToLower(relative.substr(0, slash));
    if (bundle.find_first_of("{},:\"\\") != std::string::npos) {
      throw BundleError("The folder of " + file + " has a name that no bundle can bear.");
    }
    Folder& folder = folders[bundle];
    const std::string path = file.substr(0, file.rfind('/'));
    // Two folders of one source clash when only their letter case differs, such as "UI/a" and
    // "ui/a". A folder from another source usually begins differently and is merged; for a new
    // bundle the path is still empty.
    if (folder.path.starts_with(source + "/") && folder.path != path) {
      throw BundleError(folder.path + " and " + path + " would be the same bundle.");
    }
    folder.path = path;
    if (!folder.files.emplace(name, file).second) throw BundleError(bundle + " has two files named " + name + ".");
  }
}

// The names on the lines that begin a template.
std::vector<std::string> TemplatesIn(const std::string& description) {
  std::vector<std::string> names;
  for (const std::string& line : Split(description, "\n")) {
    // Only lines that start at the very left count: "template door" gives "door".
    if (line.starts_with("template ") || line.starts_with("thing ")) names.push_back(Split(line, " ")[1]);
  }
  return names;
}

// Bundles of the canvas make up elements of it, all others things of the world.
JsonNode NewIndex(const std::string& bundle, JsonNode assets, bool hasStandIns) {
  JsonNode index = JsonNode::Object({{"name", bundle}, {"assets", std::move(assets)}});
  // The slash belongs to the test: "ui/shop" is of the canvas, a bundle named just "ui" is of the
  // world.
  const bool isCanvas = bundle.starts_with("canvas/") || bundle.starts_with("ui/") || bundle.starts_with("battletop/");
  if (hasStandIns) index.Set("standIns", isCanvas ? "canvas" : "world");
  return index;
}

// Builds the final list of files from the sources, the drawn pictures and the shared ones, then an
// index entry for each file and each template.
std::string PackOne(const std::string& bundle, const Folder& folder, Files files, const JsonNode& settings,
                    const PackOptions& options) {
  // Pictures must come last: the joined file goes to the end of the list, and the test for
  // "pictures.txt" below looks only there.
  for (const char* kind : {"symbols", "templates", "pictures"}) JoinDescriptions(files, kind, options);
  std::vector<PackOptions::Picture> shared, pictures;
  for (const auto& [name, content] : files) {
    if (!options.share || (name != "symbols.txt" && name != "templates.txt")) continue;
    for (PackOptions::Picture& picture : options.share(bundle, content)) shared.push_back(std::move(picture));
  }
  if (options.draw && !files.empty() && files.back().first == "pictures.txt") {
    pictures = options.draw(bundle, files.back().second);
    files.pop_back();
  }
  std::map<std::string, JsonNode> drawn;
  for (PackOptions::Picture& picture : pictures) {
    // A drawn picture may replace neither a source file nor another drawn one.
    if (folder.files.contains(picture.file) || !drawn.emplace(picture.file, picture.settings).second)
      throw BundleError(bundle + " has two pictures named " + picture.file + ".");
    files.emplace_back(picture.file, std::move(picture.bytes));
  }
  for (PackOptions::Picture& picture : shared) {
    // A shared picture gives way instead: a file of the folder or a drawn one of that name wins.
    // The emplace also drops repeats, so a "coin.png" named by both symbols and templates is added
    // once.
    const bool isNew = !folder.files.contains(picture.file) && drawn.emplace(picture.file, picture.settings).second;
    if (isNew) files.emplace_back(picture.file, std::move(picture.bytes));
  }

  JsonNode assets = JsonNode::Array();
  for (const auto& [name, content] : files) {
    // Cuts at the last dot: "icon.2.png" is named "icon.2". A name without a dot stays whole.
    JsonNode entry = JsonNode::Object({{"name", name.substr(0, name.rfind('.'))}, {"file", name}});
    for (const JsonMember& member : settings["assets"][name].Members()) entry.Set(member.Key(), member.value);
    // Comes after the settings, so what the drawing says is set last. For a file that was not
    // drawn, the lookup makes an empty node without members.
    for (const JsonMember& member : drawn[name].Members()) entry.Set(member.Key(), member.value);
    assets.Add(entry);
    if (name != "templates.txt") continue;
    for (const std::string& made : TemplatesIn(content))
      assets.Add(JsonNode::Object({{"name", made}, {"file", name}, {"kind", "template"}}));
  }
  // Settings must name files as they are in the bundle. "templates_a.txt" has gone into
  // "templates.txt" by now and raises this error, while a drawn picture may be named.
  for (const JsonMember& member : settings["assets"].Members()) {
    if (std::none_of(files.begin(), files.end(), [&](const auto& file) { return file.first == member.Key(); })) {
      throw BundleError(folder.path + " has no file " + std::string(member.Key()) + ", which its settings name.");
    }
  }
  return MakeBundle(NewIndex(bundle, assets, options.hasStandIns), files);
}

// What the bundles in a target were made of, so that only those are made again for which that has changed.
class Record {
 public:
  // Hashes of the inputs and of the finished file. Both are zero for a bundle not made before.
  struct Entry {
    Hash128 madeOf, bundle;
  };
  std::map<std::string, Entry> entries;

  // Without a file the record is empty and everything counts as changed. Lines that do not have
  // three parts, such as the empty one at the end, are passed over.
  explicit Record(std::string file) : file_(std::move(file)) {
    if (!FileExists(file_)) return;
    for (const std::string& line : Split(ReadFile(file_), "\n")) {
      const auto words = Split(line, "\t");
      if (words.size() == 3) entries[words[2]] = {Hash128::Parse(words[0]), Hash128::Parse(words[1])};
    }
  }
  void Write() const {
    std::string text;
    for (const auto& [name, entry] : entries) {
      text += entry.madeOf.Text() + "\t" + entry.bundle.Text() + "\t" + name + "\n";
    }
    WriteFile(file_, text);
  }

 private:
  std::string file_;
};

struct Packed {
  std::string bytes;
  std::vector<std::string> dependencies;
};

// Writes the bundle to the file, unless the one that is there was made of the same.
Packed PackInto(const std::string& file, const std::string& bundle, const Folder& folder, const PackOptions& options,
                Record& record) {
  JsonNode settings;
  Files files;
  // Gathers all that decides over the bundle's bytes. An input that is not added here can change
  // without the bundle being made again.
  std::string madeOf = options.makers + "\n" + (options.hasStandIns ? "unfinished\n" : "\n");
  for (const auto& [name, path] : folder.files) {
    std::string content = ReadFile(path);
    madeOf += name + "\n" + Hash128::Of(content).Text() + "\n";
    // The completion may change although the file does not, so its result counts too.
    if (options.complete && name.ends_with(".txt")) madeOf += options.complete(content);
    if (name == SETTINGS) {
      try {
        settings = JsonNode::Parse(content);
      } catch (const JsonError& error) {
        throw BundleError(folder.path + "/" + name + ": " + error.what());
      }
    } else {
      files.emplace_back(name, std::move(content));
    }
  }
  Packed packed;
  // Read on each run, even if the bundle is reused, because the record does not keep dependencies.
  for (const JsonNode& name : settings["dependencies"].Items()) packed.dependencies.emplace_back(name.Value());

  Record::Entry& entry = record.entries[bundle];
  const Hash128 hash = Hash128::Of(madeOf);
  // Reuse needs both hashes to fit: this one shows that the inputs are the same, the next that the
  // file is still the one that was written. A file cut short or altered since is made again.
  if (entry.madeOf == hash && FileExists(file)) packed.bytes = ReadFile(file);
  if (packed.bytes.empty() || Hash128::Of(packed.bytes) != entry.bundle) {
    packed.bytes = PackOne(bundle, folder, std::move(files), settings, options);
    if (DirectoryExists(file)) DeleteDirectory(file);  // it held bundles that are gone
    WriteFile(file, packed.bytes);
    entry = {hash, Hash128::Of(packed.bytes)};
  }
  return packed;
}

// Each process makes a share of the bundles. What one of them cannot make, the caller finds missing, and says why.
void PackAhead(const std::string& target, const std::string& folder, const std::map<std::string, Folder>& folders,
               const PackOptions& options, Record& record) {
  // After fork the processes share no memory, so each hands back its entries in a file of its own.
  const auto noteOf = [&](int process) { return target + "/.made." + NumberText(process); };
  std::vector<pid_t> makers;
  for (int i = 0; i < options.processes; ++i) {
    const pid_t maker = fork();
    // If fork fails, no process takes this share, and the caller makes those bundles itself.
    if (maker > 0) makers.push_back(maker);
    if (maker != 0) continue;
    try {
      Record share(noteOf(i));
      // A note left by an earlier run may have been read; its entries must not pass for results of
      // this one.
      share.entries.clear();
      int place = 0;
      for (const auto& [name, contents] : folders) {
        // Every process counts through the same sorted map, so the shares do not overlap: of three
        // processes, number 1 takes places 1, 4 and 7.
        if (place++ % options.processes != i) continue;
        if (const auto known = record.entries.find(name); known != record.entries.end()) share.entries.insert(*known);
        PackInto(folder + name, name, contents, options, share);
      }
      // Not reached if a bundle failed. The caller then lacks these entries, tries the bundles
      // again and raises the error where it can be seen.
      share.Write();
    } catch (const std::exception&) {
    }
    // Leaves without running exit handlers or flushing output buffers, both copied from the
    // parent, which would otherwise act twice.
    _exit(0);
  }
  // The notes are complete only when their writers have ended.
  for (const pid_t maker : makers) waitpid(maker, nullptr, 0);
  for (int i = 0; i < options.processes; ++i) {
    for (const auto& [name, entry] : Record(noteOf(i)).entries) record.entries[name] = entry;
    DeleteFile(noteOf(i));
  }
}

}  // namespace

std::string MakeBundle(const JsonNode& index, const std::vector<std::pair<std::string, std::string>>& files) {
  const std::string indexText = index.Write(JsonScalars::Typed);
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
  zip_t* zip = target ? zip_open_from_source(target, ZIP_CREATE | ZIP_TRUNCATE, &error) : nullptr;
  if (!zip) throw BundleError(std::string("The bundle cannot be made: ") + zip_error_strerror(&error));
  // zip_close gives up the archive's hold on the target; this second one keeps it for reading the
  // bytes back.
  zip_source_keep(target);

  const auto add = [&](const std::string& name, const std::string& content) {
    // The 0 leaves the memory with the caller. libzip reads it only in zip_close, so the index
    // text and contents must live until then.
    zip_source_t* source = zip_source_buffer(zip, content.data(), content.size(), 0);
    const zip_int64_t place = zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (place < 0) throw BundleError("The bundle cannot take " + name + ": " + zip_strerror(zip));
    zip_set_file_compression(zip, place, IsCompressed(name) ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 9);
    // A fixed date, because the current time would change the bytes, and so the hashes, on each
    // run. The value is 33: day 1 in the low five bits, month 1 above them, year 0 for 1980.
    zip_file_set_dostime(zip, place, 0, 1 << 5 | 1, 0);  // the first day that the format knows
  };
  // Takes the name first; a source file that is also called "index.json" is then refused as a
  // duplicate.
  add("index.json", indexText);
  for (const auto& [name, content] : files) add(name, content);
  // Compressing and writing happen here, so the size can be asked for only afterwards.
  if (zip_close(zip) < 0) throw BundleError(std::string("The bundle cannot be made: ") + zip_strerror(zip));

  zip_stat_t stat;
  zip_source_stat(target, &stat);
  std::string bytes(stat.size, '\0');
  zip_source_open(target);
  const bool isRead = zip_source_read(target, bytes.data(), bytes.size()) == static_cast<zip_int64_t>(bytes.size());
  zip_source_close(target);
  zip_source_free(target);
  // Raised only after the target is closed and freed, so that a short read does not leak it.
  if (!isRead) throw BundleError("The bundle cannot be made.");
  return bytes;
}

std::vector<std::string> PackFolders(const std::vector<std::string>& sources, const std::string& target,
                                     const PackOptions& options) {
  const std::string folder = target + "/" + options.platform + "/";
  std::map<std::string, AssetBundleManifest::Bundle, std::less<>> bundles;
  std::vector<std::string> names;
  JsonNode nameList = JsonNode::Array(), checksums = JsonNode::Object();
  std::map<std::string, Folder> folders;
  for (const std::string& source : sources) {
    if (!DirectoryExists(source)) throw BundleError("There is no folder " + source + ".");
    FindFolders(source, folders);
  }
  // Leaves a folder that was found as it is; otherwise adds one without files, whose bundle holds
  // little but its index.
  for (const std::string& name : options.undescribed) folders.try_emplace(ToLower(name));
  const auto isWanted = [&](const std::string& name) {
    const auto fits = [&](const std::string& beginning) { return name.starts_with(beginning); };
    return options.only.empty() || std::ranges::any_of(options.only, fits);
  };
  std::erase_if(folders, [&](const auto& entry) { return !isWanted(entry.first); });

  Record record(target + "/.made");
  // Cleared before PackAhead, so nothing from earlier runs is reused, but what the processes make
  // in this run still is.
  if (options.makers.empty()) record.entries.clear();
  // Folders left out by `only` count as gone too, and their recorded files are deleted. This comes
  // before any packing, since an old file "ui" would stand in the way of a new "ui/shop".
  std::erase_if(record.entries, [&](const auto& entry) {
    const bool isGone = !folders.contains(entry.first);
    if (isGone) DeleteFile(folder + entry.first);
    return isGone;
  });
  if (options.processes > 1) PackAhead(target, folder, folders, options, record);
  for (const auto& [name, contents] : folders) {
    Packed packed = PackInto(folder + name, name, contents, options, record);
    bundles[name] = {Hash128::Of(packed.bytes), std::move(packed.dependencies)};
    checksums.Set(name, Crc32(packed.bytes));
    nameList.Add(name);
    names.push_back(name);
  }
  // Stands before the check of dependencies, so a missing one does not cost the next run the
  // bundles already made.
  if (!options.makers.empty()) record.Write();
  // Needs the full list, as a bundle may depend on one that sorts after it. Names must match
  // exactly, in lower case, and one that `only` leaves out is missing here.
  for (const auto& [name, bundle] : bundles) {
    for (const std::string& dependency : bundle.dependencies) {
      if (!bundles.contains(dependency))
        throw BundleError(name + " depends on " + dependency + ", which is not there.");
    }
  }
  if (options.isShipped) {
    WriteFile(folder + "embedsettings.txt", JsonNode::Object({{"AssetBundleNames", nameList}}).Write());
    return names;
  }

  // With the suffix "b", "Android" becomes "Android-b" and "crc.json" becomes "crc-b.json".
  const std::string ending = options.suffix.empty() ? "" : "-" + options.suffix;
  const std::string manifest = AssetBundleManifest(std::move(bundles)).ToJson().Write();
  const JsonNode entry =
      JsonNode::Object({{"name", "AssetBundleManifest"}, {"file", "AssetBundleManifest.json"}, {"kind", "manifest"}});
  // The manifest is packed as a bundle with one asset, so it can be loaded like any other. The
  // hash below is of this zip, not of the JSON in it.
  const std::string bundle =
      MakeBundle(JsonNode::Object({{"assets", JsonNode::Array({entry})}}), {{"AssetBundleManifest.json", manifest}});
  WriteFile(folder + options.platform + ending, bundle);
  WriteFile(folder + "manifesthash", Hash128::Of(bundle).Text());
  WriteFile(folder + "crc" + ending + ".json", Gzip(checksums.Write(JsonScalars::Typed)));
  return names;
}

}  // namespace engine
