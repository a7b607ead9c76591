// Reads the tags of rich texts.
#include <array>
#include <optional>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"

namespace engine {
namespace {

constexpr std::array<std::pair<std::string_view, uint32_t>, 12> COLORS{{{"red", 0xFF0000},
                                                                        {"green", 0x008000},
                                                                        {"blue", 0x0000FF},
                                                                        {"black", 0x000000},
                                                                        {"white", 0xFFFFFF},
                                                                        {"yellow", 0xFFFF00},
                                                                        {"orange", 0xFF8000},
                                                                        {"purple", 0xA020F0},
                                                                        {"cyan", 0x00FFFF},
                                                                        {"magenta", 0xFF00FF},
                                                                        {"grey", 0x808080},
                                                                        {"gray", 0x808080}}};

std::string_view Unquoted(std::string_view value) {
  // The size is tested because a single quote mark is both front and back, and must stay as it is.
  if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
  return value;
}

std::optional<Color> ReadColor(std::string_view value) {
  if (value.starts_with('#')) {
    uint32_t number = 0;
    for (char digit : value.substr(1)) {
      // Setting bit 0x20 makes capital letters small and leaves the digits as they are; the place
      // in the string is then the digit's value.
      const size_t place = std::string_view("0123456789abcdef").find(static_cast<char>(digit | 0x20));
      if (place == std::string_view::npos) return std::nullopt;
      number = number * 16 + static_cast<uint32_t>(place);
    }
    // The length is checked only here. A longer number may have wrapped by then, but it is thrown
    // away.
    if (value.size() == 7) return Color::FromHex(number);
    if (value.size() == 9) return Color::FromHex(number >> 8, static_cast<float>(number & 0xFF) / 255);
    return std::nullopt;
  }
  // Names must match exactly, so "Red" is not found.
  for (const auto& [name, rgb] : COLORS)
    if (name == value) return Color::FromHex(rgb);
  return std::nullopt;
}

// A length in the text's units: "36", "90%" of the usual size, "0.1em" of the present one.
std::optional<float> ReadLength(std::string_view value, float usual, float present) {
  // With a usual size of 40 and a present one of 20, "90%" gives 36, "0.5em" gives 10 and "36"
  // stays 36.
  float unit = 1;
  if (value.ends_with('%')) {
    value.remove_suffix(1);
    unit = usual / 100;
  } else if (value.ends_with("em")) {
    value.remove_suffix(2);
    unit = present;
  } else if (value.ends_with("px")) {
    value.remove_suffix(2);
  }
  const std::optional<double> number = TryReadNumber<double>(value);
  if (!number) return std::nullopt;
  return static_cast<float>(*number) * unit;
}

// The value behind `key=` in a tag such as `sprite="BattleUI" name=cup_ranking`.
std::string_view Attribute(std::string_view tag, std::string_view key) {
  for (size_t at = tag.find(key); at != std::string_view::npos; at = tag.find(key, at + 1)) {
    const size_t equals = at + key.size();
    // The key counts only at the start or after a space, and with '=' right behind it. In
    // `sprite="name" name=cup` the first "name" follows a quote mark and is skipped.
    if ((at > 0 && tag[at - 1] != ' ') || equals >= tag.size() || tag[equals] != '=') continue;
    const std::string_view value = tag.substr(equals + 1);
    // Without a closing quote the count becomes huge, and substr returns all that is left.
    if (value.starts_with('"')) return value.substr(1, value.find('"', 1) - 1);
    return value.substr(0, value.find(' '));
  }
  return {};
}

// Good for one text, as Read moves the result out. The present style changes from tag to tag, and
// the stacks hold the outer values that closing tags bring back.
class RichTextReader {
 public:
  explicit RichTextReader(const TextRun& style) : usual_(style), present_(style) {}

  std::vector<TextRun> Read(std::string_view text) {
    size_t begin = 0;  // of what has not become a run yet
    for (size_t at = text.find('<'); at != std::string_view::npos; at = text.find('<', at + 1)) {
      const size_t end = text.find('>', at);
      if (end == std::string_view::npos) break;
      // Style and place are noted before Take, which may change the style and append a run of its
      // own. In `a<sprite name=b>c` Take adds "b" first; "a" is then inserted in front of it, and
      // "c" follows at the end.
      const TextRun before = present_;
      const size_t runs = read_.size();
      // A tag that is not understood stays in the text as it is written, because begin does not
      // move. The search goes on right behind its '<', so in `1 < 2 <color=red>x` the colour is
      // still found.
      if (!Take(text.substr(at + 1, end - at - 1))) continue;
      Add(text.substr(begin, at - begin), before, runs);
      begin = end + 1;
      at = end;
    }
    Add(text.substr(begin), present_, read_.size());
    return std::move(read_);
  }

 private:
  void Add(std::string_view text, TextRun style, size_t place) {
    // Neighbouring tags have nothing between them and must not leave empty runs.
    if (text.empty()) return;
    style.text = text;
    read_.insert(read_.begin() + static_cast<std::ptrdiff_t>(place), style);
  }

  bool Take(std::string_view tag) {
    if (tag == "/color") return Close(colors_, present_.color, usual_.color);
    if (tag == "/size") return Close(sizes_, present_.size, usual_.size);
    // Letter spacing has no stack: the closing tag goes straight back to the usual value.
    if (tag == "/cspace") {
      present_.letterSpacing = usual_.letterSpacing;
      return true;
    }
    const size_t equals = tag.find('=');
    if (equals == std::string_view::npos) return false;
    const std::string_view name = tag.substr(0, equals), value = Unquoted(tag.substr(equals + 1));
    if (name == "color") return Open(colors_, present_.color, ReadColor(value));
    // Percent refers to the usual size and em to the one in force, so at a usual size of 40,
    // `<size=50%><size=2em>` goes to 20 and then back up to 40.
    if (name == "size") return Open(sizes_, present_.size, ReadLength(value, usual_.size, present_.size));
    if (name == "cspace") {
      const std::optional<float> space = ReadLength(value, usual_.size, present_.size);
      if (space) present_.letterSpacing = *space;
      return space.has_value();
    }
    // The name is all that stands before the first '=', so `sprite name=cup` arrives as "sprite
    // name" and `sprite="BattleUI" name=cup` as "sprite". AddName therefore reads the whole tag
    // again.
    if (name == "sprite" || name == "sprite name") return AddName(tag);
    return false;
  }

  template <class T>
  static bool Open(std::vector<T>& before, T& present, const std::optional<T>& value) {
    // A value that could not be read refuses the tag, which then remains visible as text, and
    // leaves the stack alone.
    if (!value) return false;
    before.push_back(present);
    present = *value;
    return true;
  }
  template <class T>
  static bool Close(std::vector<T>& before, T& present, const T& usual) {
    // A closing tag without an opening one is taken as well, and sets the usual value.
    present = before.empty() ? usual : before.back();
    if (!before.empty()) before.pop_back();
    return true;
  }

  bool AddName(std::string_view tag) {
    // The name goes before the sprite: `sprite="BattleUI" name=cup` adds "cup", while `sprite=cup`
    // alone also adds "cup".
    std::string_view name = Attribute(tag, "name");
    if (name.empty()) name = Attribute(tag, "sprite");
    if (name.empty()) return false;
    Add(name, present_, read_.size());
    return true;
  }

  // Stays fixed while reading, as percentages and surplus closing tags refer to it.
  const TextRun usual_;
  TextRun present_;
  std::vector<Color> colors_;
  std::vector<float> sizes_;
  std::vector<TextRun> read_;
};

}  // namespace

std::vector<TextRun> ParseRichText(std::string_view text, const TextRun& style) {
  return RichTextReader(style).Read(text);
}

}  // namespace engine
