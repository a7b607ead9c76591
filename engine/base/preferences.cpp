/*
 * Keeps small texts and integers in a sorted map and stores them as one JSON object, together with
 * a counter of saves. The constructor reads the main file and a second copy and goes on with the
 * one whose counter is higher. Changes touch just the map and a flag; Save writes the main file
 * when that flag is set, while SaveForGood writes the same text to both. A file that does not
 * parse is moved aside, where HasLost can still search it.
 */
#include "engine/base/preferences.h"

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"

namespace engine {

namespace {

// Parse takes this member out of the values again, so that the counter does not show up as a
// preference.
constexpr std::string_view SAVES = "saves";

}  // namespace

Preferences::Preferences(std::string file) : file_(std::move(file)) {
  // A missing or damaged file counts as 0 saves. With 6 in the main file and 5 in the second the
  // main one wins, as it does when both are equal; a damaged main file (0) yields to the second
  // (5).
  Contents present = Read(file_), kept = Read(SecondFile());
  Contents& newer = present.saves < kept.saves ? kept : present;
  values_ = std::move(newer.values);
  saves_ = newer.saves;
}

Preferences::Contents Preferences::Read(const std::string& file) {
  if (!FileExists(file)) return {};
  // This stands outside the try: a file that cannot be read is no damaged one, so its error goes
  // on to the caller and the file stays where it is.
  const std::string text = ReadFile(file);
  try {
    return Parse(text);
  } catch (const std::exception& error) {
    ReportException(error);
    // Moved away, the damaged text is not overwritten by the next save.
    MoveFile(file, Damaged(file));
    return {};
  }
}

// Texts are JSON strings and integers JSON numbers. An empty text is a null, since JSON members that hold "" are
// dropped on reading.
Preferences::Contents Preferences::Parse(std::string_view text) {
  Contents contents;
  const JsonNode stored = JsonNode::Parse(text);
  if (stored.Kind() != JsonKind::Object) throw FormatError("The preferences are no JSON object.");
  for (const JsonMember& member : stored.Members()) {
    std::string key(member.Key());
    switch (member.value.Kind()) {
      case JsonKind::Null:
        contents.values[key] = "";
        break;
      case JsonKind::String:
        contents.values[key] = std::string(member.value.Value());
        break;
      case JsonKind::Number:
        // A fraction or a number beyond int raises an error here, and Read then treats the whole
        // file as damaged.
        contents.values[key] = ReadNumber<int>(member.value.Value());
        break;
      default:
        throw FormatError("The preferences hold something that is neither text nor integer.");
    }
  }
  if (const auto saves = contents.values.extract(std::string(SAVES))) {
    if (const int* number = std::get_if<int>(&saves.mapped())) contents.saves = *number;
  }
  return contents;
}
std::string Preferences::GetString(std::string_view key, std::string_view missing) const {
  auto found = values_.find(key);
  const auto* text = found == values_.end() ? nullptr : std::get_if<std::string>(&found->second);
  return text ? *text : std::string(missing);
}

int Preferences::GetInt(std::string_view key, int missing) const {
  auto found = values_.find(key);
  const auto* number = found == values_.end() ? nullptr : std::get_if<int>(&found->second);
  return number ? *number : missing;
}

bool Preferences::HasKey(std::string_view key) const {
  return values_.contains(key);
}

void Preferences::Set(std::string_view key, Value value) {
  // A new key starts as an empty text, which may equal the value being set. Hence isNew: without
  // it, setting a new key to "" would not count as a change and would not be saved.
  const auto [found, isNew] = values_.try_emplace(std::string(key));
  if (!isNew && found->second == value) return;
  found->second = std::move(value);
  isChanged_ = true;
}

bool Preferences::HasLost(std::string_view key) const {
  const std::string damaged = Damaged(file_);
  return !HasKey(key) && FileExists(damaged) && ReadFile(damaged).find(key) != std::string::npos;
}

void Preferences::DeleteKey(std::string_view key) {
  if (auto found = values_.find(key); found != values_.end()) {
    values_.erase(found);
    isChanged_ = true;
  }
}

void Preferences::DeleteAll(const std::function<bool(std::string_view key)>& stays) {
  // This happens at once, not at the next save, and from then on HasLost finds nothing.
  DeleteFile(Damaged(file_));
  std::erase_if(values_, [&](const auto& entry) { return !stays || !stays(entry.first); });
  isChanged_ = true;
}

std::string Preferences::NextText() {
  // The counter rises even if the write then fails. A gap does no harm, since just the order of
  // the numbers matters.
  JsonNode stored = JsonNode::Object({{SAVES, ++saves_}});
  for (const auto& [key, value] : values_) {
    const auto* text = std::get_if<std::string>(&value);
    stored.Set(key, !text ? JsonNode(std::get<int>(value)) : text->empty() ? JsonNode::Null() : JsonNode(*text));
  }
  return stored.Write(JsonScalars::Typed);
}

void Preferences::Save() {
  if (!isChanged_) return;
  WriteFile(file_, NextText());
  // Reached only when the write has succeeded; after an error the flag stays set and the next Save
  // tries again.
  isChanged_ = false;
}

void Preferences::SaveForGood() {
  // There is no test of isChanged_ here: an earlier Save may have cleared it while the second file
  // still holds older values. The text is made once, so that both files carry the same counter.
  const std::string text = NextText();
  WriteFileForGood(file_, text);
  isChanged_ = false;
  try {
    WriteFile(SecondFile(), text);
  } catch (const FileError& error) {  // the first one is as good
    ReportException(error);
  }
}

}  // namespace engine
