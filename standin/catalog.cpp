/*
 * Reads the master's cards and the world's files, and answers from what it has read. A file's name
 * goes through PathOf, where the variant added last wins, and Json and Table keep the parsed
 * result in caches that share one mutex. Use changes the stack of variants, drops the cached files
 * that this affects and has DressCards rebuild the costumes and the index of cards by id. The
 * constructor applies its variants before it reads the fixed answers, which a later Use does not
 * read again.
 */
#include "standin/catalog.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/words.h"

namespace standin {
namespace {

constexpr std::string_view BESIDES = "besides";

// The folders below it whose files can take the place of its own.
std::string VariantsIn(const std::string& folder) {
  std::set<std::string> names;
  for (const char* ending : {".json", ".txt"}) {
    for (const std::string& file : ListFiles(folder, ending, Depth::Anywhere))
      names.insert(std::filesystem::path(file).parent_path().lexically_relative(folder));
  }
  names.erase(".");
  names.erase("answers");
  return Join(std::vector(names.begin(), names.end()), ", ");
}

}  // namespace

Catalog::Catalog(const std::string& content, std::string host, const std::vector<std::string>& variants)
    : folder_(content + "/world/"),
      host_(std::move(host)),
      master_(ReadMasterTables(content + "/master")),
      skins_(ReadProfileCardTables(content + "/master")),
      ownCards_(master_.Cards.size()) {
  for (const std::string& variant : variants) Use(variant);
  // Use has done this for each variant, but without any the index of cards would still be empty.
  DressCards();
  for (const std::string& file : ListFiles(folder_ + "answers", ".json")) {
    for (const JsonMember& answer : Json("answers" + file.substr(file.rfind('/'))).Members()) {
      if (!fixedAnswers_.emplace(answer.Key(), answer.value).second) {
        throw std::invalid_argument(Format("{0} answers {1} a second time", {file, answer.Key()}));
      }
    }
  }
}

// The reference points into the card table, which Use rebuilds, so it must not be kept across that
// call.
const CardDTO& Catalog::Card(std::string_view id) const {
  const auto found = cards_.find(id);
  if (found == cards_.end()) throw std::out_of_range(Format("The master has no card {0}", {id}));
  return *found->second;
}

JsonNode Catalog::Item(std::string_view kind, std::string_view id) const {
  const JsonNode& known = Json("items.json")[kind][id];
  // A clone, since Set on the node itself would change the cached document for everybody.
  return (known ? known.Clone() : JsonNode::Object()).Set(std::string(kind) + "_id", id);
}

bool Catalog::IsMaterial(std::string_view cardId) const {
  constexpr int materialType = 2;  // of content/data/cardtype
  return Card(cardId).Type == materialType;
}

std::int64_t Catalog::ExpOfLevel(std::string_view cardId, int level) const {
  const int table = Card(cardId).ExpTableType;
  for (const CardLevelDTO& row : master_.CardLevels) {
    if (row.ExpTableType == table && row.Level == level) return row.IncreaseExp;
  }
  throw std::out_of_range(Format("The master has no level {0} for the card {1}", {NumberText(level), cardId}));
}

void Catalog::Use(const std::string& variant) {
  if (Contains(variant, ".") || !DirectoryExists(folder_ + variant)) {
    throw std::invalid_argument(Format("There is no variant {0}. These are: {1}", {variant, VariantsIn(folder_)}));
  }
  if (variant.empty())
    variants_.clear();
  else
    variants_.push_back(variant + "/");
  const auto isReplaced = [&](const auto& known) {
    return variant.empty() || FileExists(folder_ + variants_.back() + known.first);
  };
  // A file that the new variant lacks is found where it was, so its cached content stays.
  // References to the erased ones end here.
  std::erase_if(documents_, isReplaced);
  std::erase_if(tables_, isReplaced);
  DressCards();
}

// With a file costumes.txt each card is there in so many costumes too, as variants of it: "c01_2" is the second of c01.
void Catalog::DressCards() {
  constexpr int NUMBERS_A_COSTUME = 500;  // in the catalogue
  master_.Cards.resize(ownCards_);
  const int costumes = FileExists(PathOf("costumes.txt")) ? ReadNumber<int>(Table("costumes.txt").at(0).at(0)) : 0;
  for (int costume = 1; costume <= costumes; ++costume) {
    // By index and up to the own cards, since push_back may move the table and costumes must not
    // get costumes themselves. With two costumes, number 7 comes back as 507 and 1007.
    for (std::size_t i = 0; i < ownCards_; ++i) {
      CardDTO card = master_.Cards[i];
      card.OriginalId = card.Id;
      card.Id += "_" + NumberText(costume);
      card.Name += "・衣装" + NumberText(costume);
      card.No += NUMBERS_A_COSTUME * costume;
      master_.Cards.push_back(std::move(card));
    }
  }
  // After the last push_back, as the index holds pointers into the table.
  cards_.clear();
  for (const CardDTO& card : master_.Cards) cards_[card.Id] = &card;
}

std::string Catalog::PathOf(const std::string& file) const {
  const auto variant = std::ranges::find_if(variants_.rbegin(), variants_.rend(),
                                            [&](const std::string& one) { return FileExists(folder_ + one + file); });
  return variant == variants_.rend() ? folder_ + file : folder_ + *variant + file;
}

const JsonNode& Catalog::Json(const std::string& file) const {
  std::lock_guard guard(reading_);
  // If reading fails, the entry stays empty and the next call tries again.
  JsonNode& document = documents_[file];
  if (document) return document;
  const auto read = [this](const std::string& path) {
    return JsonNode::Parse(Replace(ReadFile(path), "{host}", host_));
  };
  try {
    const JsonNode own = read(PathOf(file));
    if (!own.Has(BESIDES)) return document = own;
    // From the world folder itself, not from an earlier variant. Members are replaced whole, so a
    // nested object must be given completely.
    document = read(folder_ + file);
    for (const JsonMember& unusual : own.Members())
      if (unusual.Key() != BESIDES) document.Set(unusual.Key(), unusual.value);
    return document;
  } catch (const JsonError& error) {
    throw std::invalid_argument(file + ": " + error.what());
  }
}

const Catalog::Rows& Catalog::Table(const std::string& file) const {
  std::lock_guard guard(reading_);
  if (const auto known = tables_.find(file); known != tables_.end()) return known->second;
  Rows rows;
  for (const std::string& line : Split(ReadFile(PathOf(file)), "\n")) {
    std::vector<std::string> words = WordsOf(line);
    if (words.empty() || words[0].starts_with('#')) continue;
    if (words[0] == "times") {
      // A copy, because rows cannot be inserted into the vector they come from. Two rows and
      // "times 3" make six.
      const Rows above = rows;
      for (int i = ReadNumber<int>(words.at(1)); i > 1; --i) rows.insert(rows.end(), above.begin(), above.end());
    } else {
      rows.push_back(std::move(words));
    }
  }
  return tables_[file] = std::move(rows);
}

void AddCopies(JsonNode& list, const std::string& idKey) {
  // Added records are visited too, but have lost their "copies" and so add nothing. The id 5 with
  // 3 copies stays and gets 6 and 7 at the end of the list.
  for (std::size_t i = 0; i < list.Count(); ++i) {
    JsonNode record = list[i];
    const int copies = TryReadNumber<int>(record["copies"].Value()).value_or(1);
    const int id = TryReadNumber<int>(record[idKey].Value()).value_or(0);
    record.Remove("copies");
    for (int copy = 1; copy < copies; ++copy) list.Add(record.Clone().Set(idKey, id + copy));
  }
}

}  // namespace standin
