// Turns folders of content into bundles as a content server has them.
#include "engine/bundles/pack.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <thread>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/bundles/manifest.h"
#include "engine/draw/description.h"
#include "engine/draw/drawing.h"

namespace {

// One name a line; "#" begins a remark.
std::vector<std::string> ReadNames(const std::string& file) {
  std::vector<std::string> names;
  for (const std::string& line : engine::Split(engine::ReadFile(file), "\n")) {
    // Without a "#" find gives npos, and substr then takes the whole line. "ui/pages # later"
    // becomes "ui/pages", and a line with nothing but a remark becomes empty and is dropped.
    std::string name(engine::Trim(line.substr(0, line.find('#'))));
    if (!name.empty()) names.push_back(std::move(name));
  }
  return names;
}

// Encodes each picture as a PNG file and puts its borders beside it in the order left, top, right,
// bottom. The widths are cut to whole numbers, so 4.7 is written as 4.
std::vector<engine::PackOptions::Picture> Files(const std::vector<engine::SpriteImage>& pictures) {
  using engine::JsonNode;
  std::vector<engine::PackOptions::Picture> files;
  for (const engine::SpriteImage& picture : pictures) {
    const engine::Borders& b = picture.borders;
    JsonNode borders = JsonNode::Array();
    for (float width : {b.left, b.top, b.right, b.bottom}) borders.Add(static_cast<int>(width));
    files.push_back({picture.name + ".png", picture.texture->EncodePng(), JsonNode::Object({{"borders", borders}})});
  }
  return files;
}

// One picture file of signs, of which every bundle gets those that its descriptions name; pictures can be stamped with
// them all.
class Signs {
 public:
  using Pictures = std::vector<engine::PackOptions::Picture>;

  explicit Signs(const std::string& file)
      : stamps_(engine::DrawPictures(file, engine::ReadFile(file))), signs_(Files(stamps_)) {}

  Pictures Draw(const std::string& bundle, const std::string& description) const {
    return Files(engine::DrawPictures(bundle, description, stamps_));
  }

  Pictures NamedIn(const std::string& bundle, const std::string& description) const {
    const Words words(bundle, description);
    Pictures named;
    // Keeps the order of the signs file, whatever the order in which the description names them.
    std::ranges::copy_if(signs_, std::back_inserter(named), [&](const auto& sign) { return words.Have(sign.file); });
    return named;
  }

 private:
  // A symbol names the file, a template the picture.
  class Words : engine::DescriptionReader {
   public:
    // Takes the words of all lines, whatever their place in the line. A word that happens to be
    // called like a sign therefore brings that sign along too.
    Words(const std::string& bundle, const std::string& description) : DescriptionReader(bundle, description) {
      for (const Line& line : lines_) words_.insert(line.words.begin(), line.words.end());
    }
    bool Have(const std::string& file) const {
      // A sign "star.png" is found by the word "star.png" as well as by "star".
      return words_.contains(file) || words_.contains(file.substr(0, file.rfind('.')));
    }

   private:
    std::set<std::string> words_;
  };

  // Must stay declared before signs_: members are initialized in this order, and signs_ is made
  // from the stamps.
  std::vector<engine::SpriteImage> stamps_;
  Pictures signs_;
};

// Patterns and looks that all descriptions share; each gets those that it names and has not itself.
class SharedLooks {
 public:
  // Cuts the file into blocks, each from its "pattern" or "look" line up to the next one. The
  // heading line is part of its block, since it is appended after block has been set. Lines before
  // the first heading belong to nothing and are dropped, as are lines that begin with "#". The
  // pointer stays good while blocks are added, because a map does not move its values.
  explicit SharedLooks(const std::string& file) {
    std::string* block = nullptr;
    for (const std::string& line : engine::Split(engine::ReadFile(file), "\n")) {
      if (line.starts_with("pattern ")) block = &blocks_[engine::Split(line, " ")[1]];
      // The "@" keeps a look apart from a pattern of the same name, and makes the key equal to the
      // word by which a description names the look.
      if (line.starts_with("look ")) block = &blocks_["@" + engine::Split(line, " ")[1]];
      if (block && !line.starts_with('#')) *block += line + "\n";
    }
  }

  // Gives the text to add to a description, or an empty one when it names nothing that is shared,
  // so that the heading line does not stand there alone.
  std::string NamedIn(const std::string& description) const {
    std::string named = "#file looks.txt\n";
    std::set<std::string> known;
    AddNamedIn(description, known, named);
    return known.empty() ? "" : named;
  }

 private:
  // Goes through the words of a description, appends the blocks they name, and then does the same
  // for the text of each block, as a pattern may use others. known holds the names met so far,
  // over all levels.
  void AddNamedIn(const std::string& description, std::set<std::string>& known, std::string& named) const {
    for (const std::string& line : engine::Split(description, "\n")) {
      const std::vector<std::string> words = engine::Split(engine::Trim(line), " ");
      for (const std::string& word : words) {
        // A pattern counts as named only on a line that begins with "use"; a look counts on any
        // line, by its "@".
        if (words[0] != "use" && !word.starts_with('@')) continue;  // a pattern can be given to another one, too
        const auto block = blocks_.find(word);
        // insert tells whether the name is new. It is entered before the block is searched, so two
        // patterns that use each other do not go on for ever, and a block named twice is added
        // once.
        if (block == blocks_.end() || !known.insert(block->first).second) continue;
        // The line break in front lets a pattern on the very first line be found too. The space
        // behind keeps "pattern starry" from passing for "pattern star".
        if (engine::Contains("\n" + description, "\npattern " + block->first + " ")) continue;
        named += block->second;
        AddNamedIn(block->second, known, named);
      }
    }
  }

  std::map<std::string, std::string> blocks_;
};

}  // namespace

int main(int count, char** arguments) {
  engine::PackOptions options;
  // Draws without any stamps. It is what --pictures uses, as that is handled before the other
  // options are read; --signs replaces it.
  options.draw = [](const std::string& bundle, const std::string& description) {
    return Files(engine::DrawPictures(bundle, description));
  };
  std::vector<std::string> folders;
  try {
    if (count == 4 && std::string(arguments[1]) == "--pictures") {
      for (const auto& picture : options.draw(arguments[2], engine::ReadFile(arguments[2]))) {
        engine::WriteFile(engine::JoinPath(arguments[3], picture.file), picture.bytes);
      }
      return 0;
    }
    for (int i = 1; i < count; ++i) {
      const std::string argument = arguments[i];
      if (argument == "--shipped") {
        options.isShipped = true;
      } else if (argument == "--suffix" && i + 1 < count) {
        options.suffix = arguments[++i];
      } else if (argument == "--only" && i + 1 < count) {
        options.only.emplace_back(arguments[++i]);
      } else if (argument == "--signs" && i + 1 < count) {
        const auto signs = std::make_shared<const Signs>(arguments[++i]);
        // arguments[i] is the signs file by now, as the line above has moved i on. Its hash
        // becomes part of makers, so other signs give another makers text even if the path is the
        // same.
        options.makers += engine::Hash128::Of(engine::ReadFile(arguments[i])).Text();
        // Both functions hold the same shared Signs, which keeps it alive after this turn of the
        // loop.
        options.share = std::bind_front(&Signs::NamedIn, signs);
        options.draw = std::bind_front(&Signs::Draw, signs);
      } else if (argument == "--looks" && i + 1 < count) {
        options.complete = std::bind_front(&SharedLooks::NamedIn, std::make_shared<const SharedLooks>(arguments[++i]));
      } else if (argument == "--unfinished" && i + 1 < count) {
        options.hasStandIns = true;
        options.undescribed = ReadNames(arguments[++i]);
      } else {
        folders.push_back(argument);
      }
    }
    // "--help" is no option of the loop above and so lands among the folders, as does an option
    // whose value is missing.
    const bool wantsHelp = folders.size() == 1 && folders[0] == "--help";
    if (folders.size() < 2 || folders[0].starts_with("-")) {
      std::fputs(
          "pack SOURCE... TARGET [--suffix NAME] [--only PREFIX]... [--shipped] [--signs FILE] [--looks FILE]\n"
          "     [--unfinished FILE]\n"
          "Makes a bundle of every folder below the sources that holds files, and writes them below TARGET with\n"
          "their manifest and checksums. What is there already is made again only when it has changed.\n"
          "  --shipped          with the list that the program's own folder needs instead\n"
          "  --signs FILE       pictures of which each bundle gets those that it names\n"
          "  --looks FILE       patterns and looks of which each description gets those that it names\n"
          "  --unfinished FILE  the bundles make up what they lack; the file names those that no folder has yet\n"
          "pack --pictures FILE TARGET\n"
          "Draws the pictures that FILE describes as single files.\n",
          wantsHelp ? stdout : stderr);
      // Asked for, the text goes to stdout and counts as success; after a wrong command line it
      // goes to stderr with 2.
      return wantsHelp ? 0 : 2;
    }
    // The last folder is the target; the ones before it are the sources, of which there is at
    // least one here.
    const std::string target = folders.back();
    folders.pop_back();
    // On Linux this path is the running program's own file, so a rebuilt program that differs also
    // gives another makers text.
    options.makers += engine::Hash128::Of(engine::ReadFile("/proc/self/exe")).Text();  // how this program draws
    options.processes = static_cast<int>(std::thread::hardware_concurrency());
    const auto names = engine::PackFolders(folders, target, options);
    for (const std::string& file : engine::ListFiles(target, {}, engine::Depth::Anywhere)) {
      chmod(file.c_str(), 0644);  // a web server will read them
    }
    std::printf("%zu bundles\n", names.size());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
