// Makes bundles from folders.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/json.h"

namespace engine {

// A bundle's file. The same content always gives the same bytes.
std::string MakeBundle(const JsonNode& index, const std::vector<std::pair<std::string, std::string>>& files);

struct PackOptions {
  std::string platform = "Android";    // the folder's name below the target, and the manifest's
  std::string suffix = {};             // of the manifest's name, after a hyphen: for a server with several manifests
  bool isShipped = false;              // for the program's own folder: a list of names instead of a manifest
  std::vector<std::string> only = {};  // what the names of the bundles begin with; none: all bundles
  // Content that is not finished: every bundle makes up what it lacks, and for each of these names that no folder has
  // there is an empty one.
  bool hasStandIns = false;
  std::vector<std::string> undescribed = {};
  // Gives the patterns and looks that all descriptions share and this one names.
  std::function<std::string(const std::string& description)> complete = {};
  // Makes the files that take the place of a "pictures.txt".
  struct Picture {
    std::string file, bytes;
    JsonNode settings;  // what its entry in the index says besides
  };
  std::function<std::vector<Picture>(const std::string& bundle, const std::string& description)> draw = {};
  // Gives the pictures that a "symbols.txt" or "templates.txt" names and that all bundles share.
  std::function<std::vector<Picture>(const std::string& bundle, const std::string& description)> share = {};
  // Whoever packs into the same target again makes only the bundles whose files or options have changed. This text
  // stands for what else decides over them, such as what `draw` and `share` do; without it all are made anew.
  std::string makers = {};
  int processes = 1;  // share the work; more than one only for a program without threads
};

// Every folder below `source` that holds files itself becomes a bundle; its path in lower case is the bundle's name,
// and an ending such as ".atc8" its variant. Each file is an asset. A "bundle.json" beside them can say more:
//
//   {"dependencies":["swf/common/icon"], "assets":{"icon.png":{"kind":"sheet","parent":"icons"}}}
//
// Of a "templates.txt" every template in it is an asset. Files named "templates_*.txt" are joined to it, and so it is
// with "symbols" and "pictures". Folders of the same name in several sources make one bundle.
//
// Beside the bundles come their manifest, its hash ("manifesthash") and the checksum list ("crc.json"). Hidden files
// and those in Markdown are left out. What cannot be packed raises a BundleError. Returns the names of the bundles.
std::vector<std::string> PackFolders(const std::vector<std::string>& sources, const std::string& target,
                                     const PackOptions& options = {});

}  // namespace engine
