// Reads the descriptions of content/symbols. Its README.md says what they look like.
#include <charconv>
#include <functional>

#include "engine/base/text.h"
#include "engine/display/symbol.h"
#include "engine/display/symbols.h"

namespace engine {

namespace {

struct Line {
  int number = 0, depth = 0;
  std::vector<std::string> words;
  std::vector<bool> isQuoted;
};

class Reader {
 public:
  using Pictures = std::function<std::shared_ptr<Texture>(const std::string&)>;
  Reader(std::string_view source, std::string_view description, const Pictures& pictures)
      : source_(source), pictures_(pictures) {
    int number = 0;
    for (size_t start = 0; start <= description.size();) {
      size_t end = std::min(description.find('\n', start), description.size());
      AddLine(description.substr(start, end - start), ++number);
      start = end + 1;
    }
  }

  std::vector<std::shared_ptr<const Symbol>> Read() {
    // First where each symbol begins, so that "like" may name a later one.
    for (size_t i = 0; i < lines_.size(); ++i) {
      if (lines_[i].depth != 0) continue;
      at_ = &lines_[i];
      word_ = 0;
      if (Word("a symbol") != "symbol") Fail("A description begins with \"symbol NAME\"");
      std::string name = Word("the symbol's name");
      if (!places_.emplace(name, i).second) Fail("The symbol " + name + " is there twice");
      order_.push_back(name);
    }
    std::vector<std::shared_ptr<const Symbol>> symbols;
    for (const std::string& name : order_) symbols.push_back(Get(name));
    return symbols;
  }

 private:
  [[noreturn]] void Fail(const std::string& what) const {
    throw SymbolError(source_ + ", line " + std::to_string(at_ ? at_->number : 1) + ": " + what + ".");
  }

  void AddLine(std::string_view text, int number) {
    Line line;
    line.number = number;
    size_t i = text.find_first_not_of(' ');
    if (i == std::string_view::npos || text[i] == '#' || text[i] == '\r') return;
    at_ = &line;
    if (i % 2 != 0) Fail("Lines are indented by two spaces for each level");
    line.depth = static_cast<int>(i / 2);
    if (line.depth > (lines_.empty() ? 0 : lines_.back().depth + 1)) Fail("This line is indented too far");
    while (i < text.size()) {
      if (text[i] == ' ' || text[i] == '\r' || text[i] == '\t') {
        ++i;
      } else if (text[i] == '"') {
        size_t end = text.find('"', i + 1);
        if (end == std::string_view::npos) Fail("A quotation mark is missing");
        line.words.push_back(Replace(text.substr(i + 1, end - i - 1), "\\n", "\n"));
        line.isQuoted.push_back(true);
        i = end + 1;
      } else {
        size_t end = std::min(text.find_first_of(" \r\t", i), text.size());
        line.words.emplace_back(text.substr(i, end - i));
        line.isQuoted.push_back(false);
        i = end;
      }
    }
    lines_.push_back(std::move(line));
    at_ = nullptr;
  }

  // --- Words of the line at hand

  bool HasWord() const { return word_ < at_->words.size(); }
  const std::string& Word(const char* what) {
    if (!HasWord()) Fail(Format("Here {0} is missing", {what}));
    return at_->words[word_++];
  }
  static std::optional<float> ToNumber(std::string_view word) {
    float value = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    return error == std::errc() && end == word.data() + word.size() ? std::optional(value) : std::nullopt;
  }
  float Number(const char* what) {
    const std::string& word = Word(what);
    auto value = ToNumber(word);
    if (!value) Fail(Format("\"{0}\" is no number for {1}", {word, what}));
    return *value;
  }
  int Whole(const char* what, int least, int most) {
    float value = Number(what);
    if (value != static_cast<float>(static_cast<int>(value)) || value < static_cast<float>(least) ||
        value > static_cast<float>(most))
      Fail(std::string("For ") + what + " only whole numbers from " + std::to_string(least) + " to " +
           std::to_string(most) + " will do");
    return static_cast<int>(value);
  }
  Color ReadColor() {
    const std::string& word = Word("a colour");
    uint32_t value = 0;
    const char* end = word.data() + word.size();
    if ((word.size() != 7 && word.size() != 9) || word[0] != '#' ||
        std::from_chars(word.data() + 1, end, value, 16).ptr != end)
      Fail("\"" + word + "\" is no colour such as #e6deca or #e6deca80");
    return word.size() == 7 ? Color::FromHex(value)
                            : Color::FromHex(value >> 8, static_cast<float>(value & 255) / 255.0f);
  }
  int ReadAlign() {
    const std::string& word = Word("left, center or right");
    if (word == "left") return TextFormat::LEFT;
    if (word == "center") return TextFormat::CENTER;
    if (word == "right") return TextFormat::RIGHT;
    Fail("\"" + word + "\" is neither left, center nor right");
  }
  std::string ReadFont() {
    const std::string& word = Word("gothic, mincho or numbers");
    if (word == "gothic") return "Rodin";
    if (word == "mincho") return "ModeMin";
    if (word == "numbers") return "Maverick";
    Fail("\"" + word + "\" is neither gothic, mincho nor numbers");
  }
  FrameRange ReadFrames(const Symbol& owner) {
    const std::string& word = Word("a frame");
    size_t dash = word.find('-');
    std::optional<float> first, last;
    if (auto label = owner.labels.find(word); label != owner.labels.end()) {
      first = last = static_cast<float>(label->second);
    } else {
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
    if (auto made = made_.find(name); made != made_.end()) {
      if (!made->second) Fail("The symbol " + name + " contains itself");
      return made->second;
    }
    auto place = places_.find(name);
    if (place == places_.end()) {
      if (auto standard = FindStandardSymbol(name)) return standard;
      Fail("There is no symbol " + name);
    }
    made_.emplace(name, nullptr);
    const Line* lineBefore = at_;
    size_t wordBefore = word_;
    at_ = &lines_[place->second];
    word_ = 2;
    auto symbol = std::make_shared<Symbol>();
    symbol->name = name;
    symbol->source = source_;
    while (HasWord()) {
      const std::string& option = Word("an option");
      if (!ReadSymbolOption(*symbol, option)) Fail("A symbol has no \"" + option + "\"");
    }
    ReadBody(*symbol, place->second);
    at_ = lineBefore;
    word_ = wordBefore;
    return made_[name] = symbol;
  }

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
    size_t next = ReadBody(*inner, place);
    if (part.clip && next > place + 1) {
      at_ = &lines_[place + 1];
      Fail("A clip that is like a symbol has nothing of its own inside");
    }
    if (!part.clip) part.clip = inner;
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
    part.format->size = 30;
    part.format->lineHeight = 1.2f;
    part.name = Word("the part's name");
    part.x = Number("x");
    part.y = Number("y");
    part.width = Number("the width");
    part.height = Number("the height");
    while (HasWord()) {
      if (at_->isQuoted[word_]) {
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
        part.format->align = ReadAlign();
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
        if (pictures_) art.picture = pictures_(file);
        if (!art.picture) LogMissingArt(source_ + ": no picture " + file);
      } else {
        art.kind = kind == "oval" ? Art::Kind::OVAL : Art::Kind::PLATE;
        art.top = art.bottom = ReadColor();
      }
    } else if (kind == "words") {
      art.kind = Art::Kind::WORDS;
      art.area.x = Number("x");
      art.area.y = Number("y");
      art.area.width = Number("the width");
      art.size = Number("the size");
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
        art.align = ReadAlign();
      else
        Fail("A " + kind + " has no \"" + option + "\"");
    }
    owner.art.push_back(std::move(art));
  }

  std::string source_;
  const Pictures& pictures_;
  std::vector<Line> lines_;
  std::map<std::string, size_t, std::less<>> places_;
  std::vector<std::string> order_;
  std::map<std::string, std::shared_ptr<const Symbol>, std::less<>> made_;  // null while it is being read
  const Line* at_ = nullptr;
  size_t word_ = 0;
};

}  // namespace

std::vector<std::shared_ptr<const Symbol>> ParseSymbols(
    std::string_view source, std::string_view description,
    const std::function<std::shared_ptr<Texture>(const std::string&)>& pictures) {
  return Reader(source, description, pictures).Read();
}

}  // namespace engine
