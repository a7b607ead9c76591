// Reads the descriptions of content/symbols. Its README.md says what they look like.
#include <functional>

#include "engine/base/text.h"
#include "engine/display/symbol.h"
#include "engine/display/symbols.h"
#include "engine/draw/description.h"

namespace engine {

namespace {

// Applies a symbol's "scale" after its body has been read. Clips inside are enlarged through their
// part's place and scale, and their own symbols stay untouched, since others may share them. With
// a scale of 2, a clip at x 10 with scale 0.5 ends at x 20 with scale 1.
void Enlarge(Symbol& symbol, float scale) {
  const auto enlarge = [scale](auto&... sizes) { ((sizes *= scale), ...); };
  enlarge(symbol.grid.left, symbol.grid.top, symbol.grid.right, symbol.grid.bottom);
  for (Art& art : symbol.art)
    enlarge(art.area.x, art.area.y, art.area.width, art.area.height, art.cornerRadius, art.edge, art.size);
  for (Part& part : symbol.parts) {
    enlarge(part.x, part.y, part.width, part.height, part.scale);
    if (part.format) enlarge(part.format->size);
  }
}

// Works with a cursor from its base: the current line in at_ and the next word in word_. Each
// reading method takes its words from there, in the order in which the description has them. The
// code counts on Fail not returning: what follows it uses values that would be invalid otherwise.
class Reader : DescriptionReader {
 public:
  using Pictures = std::function<std::shared_ptr<Texture>(const std::string&)>;
  Reader(std::string_view source, std::string_view description, const Pictures& pictures)
      : DescriptionReader(source, description), pictures_(pictures) {}

  std::vector<std::shared_ptr<const Symbol>> Read() {
    // First where each symbol begins, so that "like" may name a later one.
    for (size_t i = 0; i < lines_.size(); ++i) {
      if (lines_[i].depth != 0) continue;
      at_ = &lines_[i];
      word_ = 0;
      if (Word("a symbol") != "symbol") Fail("A description begins with \"symbol NAME\"");
      std::string name = Word("the symbol's name");
      if (!places_.emplace(name, i).second) Fail("The symbol " + name + " is there twice");
      // Kept beside the map, which is sorted by name, so that the result has the order of the
      // description.
      order_.push_back(name);
    }
    std::vector<std::shared_ptr<const Symbol>> symbols;
    for (const std::string& name : order_) symbols.push_back(Get(name));
    return symbols;
  }

 private:
  FrameRange ReadFrames(const Symbol& owner) {
    const std::string& word = Word("a frame");
    size_t dash = word.find('-');
    std::optional<float> first, last;
    // A label is tried before a range, so a label that has a dash in it is found whole. Labels
    // must stand above the lines that use them, because they are entered as the body is read.
    if (auto label = owner.labels.find(word); label != owner.labels.end()) {
      first = last = static_cast<float>(label->second);
    } else {
      // "3-8" is split at the dash into 3 and 8, and both ends belong to the range. Without a dash
      // the whole word is the first frame and the last.
      first = ToNumber(std::string_view(word).substr(0, dash));
      last = dash == std::string::npos ? first : ToNumber(std::string_view(word).substr(dash + 1));
    }
    if (!first || !last || *first < 1 || *last < *first || *last > static_cast<float>(owner.frames))
      Fail("\"" + word + "\" is no label, frame or range within the " + std::to_string(owner.frames) + " frames of " +
           owner.name);
    return {static_cast<int>(*first), static_cast<int>(*last)};
  }

  // --- Symbols

  std::shared_ptr<const Symbol> Get(const std::string& name) {
    // A symbol is read once and then shared by whoever names it. An entry that is still null
    // belongs to a symbol further up the chain of calls, as when A holds a clip like B and B one
    // like A; going on would never end.
    if (auto made = made_.find(name); made != made_.end()) {
      if (!made->second) Fail("The symbol " + name + " contains itself");
      return made->second;
    }
    auto place = places_.find(name);
    // The description's own symbols come first, so one of them may take the name of a standard
    // symbol and replace it here.
    if (place == places_.end()) {
      if (auto standard = FindStandardSymbol(name)) return standard;
      Fail("There is no symbol " + name);
    }
    // Must be entered before the body is read, or a symbol that contains itself would not be
    // noticed.
    made_.emplace(name, nullptr);
    // A "like" can call this in the middle of another line. The cursor is put back at the end so
    // that the options behind the "like" are read next.
    const Line* lineBefore = at_;
    size_t wordBefore = word_;
    at_ = &lines_[place->second];
    // Skips "symbol" and the name, which Read has already checked.
    word_ = 2;
    auto symbol = std::make_shared<Symbol>();
    symbol->name = name;
    symbol->source = source_;
    float scale = 1;
    while (HasWord()) {
      const std::string& option = Word("an option");
      if (option == "scale")
        scale = Number("the scale");
      else if (!ReadSymbolOption(*symbol, option))
        Fail("A symbol has no \"" + option + "\"");
    }
    ReadBody(*symbol, place->second);
    // Waits until the body is there, as the scale stands on the first line, before there is
    // anything to enlarge.
    Enlarge(*symbol, scale);
    at_ = lineBefore;
    word_ = wordBefore;
    return made_[name] = symbol;
  }

  // Serves symbol lines and clip lines. False means that no further word was taken, so the caller
  // can try its own options with the same word. "scale" is left to the callers because it differs:
  // on a symbol it enlarges the contents, on a clip it sets the scale of the part.
  bool ReadSymbolOption(Symbol& symbol, const std::string& option) {
    if (option == "frames") {
      symbol.frames = Whole("the number of frames", 1, 100000);
    } else if (option == "grid") {
      symbol.grid.left = Number("the grid's left border");
      symbol.grid.top = Number("the grid's top border");
      symbol.grid.right = Number("the grid's right border");
      symbol.grid.bottom = Number("the grid's bottom border");
    } else {
      return false;
    }
    return true;
  }

  // Reads the lines below the one at `place` that are indented further. Returns the first behind them.
  size_t ReadBody(Symbol& symbol, size_t place) {
    int depth = lines_[place].depth + 1;
    size_t i = place + 1;
    while (i < lines_.size() && lines_[i].depth >= depth) {
      at_ = &lines_[i];
      word_ = 0;
      const std::string& kind = Word("a word");
      if (kind == "clip") {
        // A clip reads its own inner lines and returns the first line behind them, so the step to
        // the next line below must be skipped.
        i = ReadClip(symbol, i);
        continue;
      }
      if (kind == "label") {
        std::string label = Word("the label");
        symbol.labels[label] = Whole("the label's frame", 1, symbol.frames);
      } else if (kind == "text") {
        ReadText(symbol);
      } else {
        ReadArt(symbol, kind);
      }
      // The other kinds fill one line. The cursor moves to the indented line before failing, so
      // that it is the current one when the error is raised.
      if (++i < lines_.size() && lines_[i].depth > depth) {
        at_ = &lines_[i];
        Fail("Only symbols and clips have anything inside");
      }
    }
    return i;
  }

  size_t ReadClip(Symbol& owner, size_t place) {
    Part part;
    part.name = Word("the part's name");
    part.x = Number("x");
    part.y = Number("y");
    // Collects what the clip itself describes: its frames, its grid and the lines inside. It
    // becomes the part's symbol unless "like" names another.
    auto inner = std::make_shared<Symbol>();
    inner->name = part.name;
    inner->source = source_ + ": " + owner.name;
    while (HasWord()) {
      const std::string& option = Word("an option");
      if (option == "like")
        part.clip = Get(Word("the name of a symbol"));
      else if (!ReadSymbolOption(*inner, option) && !ReadPartOption(owner, part, option))
        Fail("A clip has no \"" + option + "\"");
    }
    // Read even for a clip with "like", since a result beyond the next line is how lines inside
    // are noticed.
    size_t next = ReadBody(*inner, place);
    if (part.clip && next > place + 1) {
      at_ = &lines_[place + 1];
      Fail("A clip that is like a symbol has nothing of its own inside");
    }
    // From here on a clip's part has a symbol. A part without one is a text field.
    if (!part.clip) part.clip = inner;
    // Adds the whole count of the part, since "like" multiplies quickly. A symbol with 10 plain
    // clips counts 11, one with 10 clips like that counts 111, and one more such level counts
    // 1111. Checking after each addition stops the sum before it can grow far beyond the limit.
    owner.clips += part.clip->clips;
    if (owner.clips > MOST_THINGS) Fail("The symbol " + owner.name + " is made of more clips than anybody can use");
    owner.parts.push_back(std::move(part));
    return next;
  }

  bool ReadPartOption(const Symbol& owner, Part& part, const std::string& option) {
    if (option == "in")
      part.frames = ReadFrames(owner);
    else if (option == "scale")
      part.scale = Number("the scale");
    else if (option == "turned")
      part.rotation = Number("the degrees");
    else if (option == "alpha")
      part.alpha = Number("the alpha");
    else if (option == "hidden")
      part.isHidden = true;
    else
      return false;
    return true;
  }

  void ReadText(Symbol& owner) {
    Part part;
    part.format = std::make_shared<TextFormat>();
    // What a text has when its line names no size. The line height cannot be set in a description.
    part.format->size = 30;
    part.format->lineHeight = 1.2f;
    part.name = Word("the part's name");
    part.x = Number("x");
    part.y = Number("y");
    part.width = Number("the width");
    part.height = Number("the height");
    while (HasWord()) {
      // Quotes are looked at before the word is taken, so a text that reads "size" is not mistaken
      // for the option. If there are several quoted texts, the last one stays.
      if (IsQuoted()) {
        part.text = Word("the text");
        continue;
      }
      const std::string& option = Word("an option");
      if (option == "size")
        part.format->size = Number("the size");
      else if (option == "color")
        part.format->color = ReadColor();
      else if (option == "font")
        part.format->font = ReadFont();
      else if (option == "align")
        part.format->align = static_cast<int>(ReadAlign());
      else if (option == "wraps")
        part.format->wordWrap = true;
      else if (!ReadPartOption(owner, part, option))
        Fail("A text has no \"" + option + "\"");
    }
    owner.parts.push_back(std::move(part));
  }

  void ReadArt(Symbol& owner, const std::string& kind) {
    Art art;
    if (kind == "plate" || kind == "oval" || kind == "picture") {
      art.area.x = Number("x");
      art.area.y = Number("y");
      art.area.width = Number("the width");
      art.area.height = Number("the height");
      if (kind == "picture") {
        art.kind = Art::Kind::PICTURE;
        std::string file = Word("the name of a picture");
        // The finder may be empty, as it is for the standard symbols. Art without a picture is
        // logged but kept, and PaintArt draws a thin frame in its place.
        if (pictures_) art.picture = pictures_(file);
        if (!art.picture) LogMissingArt(source_ + ": no picture " + file);
      } else {
        art.kind = kind == "oval" ? Art::Kind::OVAL : Art::Kind::PLATE;
        // One colour fills both ends and gives an even surface. A later "to" replaces the bottom
        // colour and makes it a gradient.
        art.top = art.bottom = ReadColor();
      }
    } else if (kind == "words") {
      art.kind = Art::Kind::WORDS;
      art.area.x = Number("x");
      art.area.y = Number("y");
      art.area.width = Number("the width");
      art.size = Number("the size");
      // Words have no height in the description; the size of the letters stands in for it.
      art.area.height = art.size;
      art.top = art.bottom = ReadColor();
      art.text = Word("the text");
    } else {
      Fail("There is no \"" + kind + "\"; a symbol holds label, clip, text, plate, oval, picture and words");
    }
    while (HasWord()) {
      const std::string& option = Word("an option");
      if (option == "in")
        art.frames = ReadFrames(owner);
      else if (option == "to" && art.kind < Art::Kind::PICTURE)
        art.bottom = ReadColor();
      else if (option == "round" && art.kind == Art::Kind::PLATE)
        art.cornerRadius = Number("the radius");
      else if (option == "edge" && art.kind == Art::Kind::PLATE)
        art.edge = Number("the edge's width"), art.edgeColor = ReadColor();
      else if (option == "font" && art.kind == Art::Kind::WORDS)
        art.font = ReadFont();
      else if (option == "align" && art.kind == Art::Kind::WORDS)
        art.align = static_cast<int>(ReadAlign());
      else
        Fail("A " + kind + " has no \"" + option + "\"");
    }
    owner.art.push_back(std::move(art));
  }

  // A reference, so the function must outlive the reader. ParseSymbols sees to that by using the
  // reader up within one expression.
  const Pictures& pictures_;
  // The number of the line on which each symbol begins, filled before the first body is read.
  std::map<std::string, size_t, std::less<>> places_;
  std::vector<std::string> order_;
  std::map<std::string, std::shared_ptr<const Symbol>, std::less<>> made_;  // null while it is being read
};

}  // namespace

std::vector<std::shared_ptr<const Symbol>> ParseSymbols(
    std::string_view source, std::string_view description,
    const std::function<std::shared_ptr<Texture>(const std::string&)>& pictures) {
  return Reader(source, description, pictures).Read();
}

}  // namespace engine
