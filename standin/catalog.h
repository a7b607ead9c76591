// What is the same for all players: the card master, and what content/world holds. Never changes once it is read.
// Several threads may read at once, but not while Use changes it.
#pragma once

#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/services/data/master_file.h"
#include "standin/names.h"

namespace standin {

class Catalog {
 public:
  // `host` is our own address. A mistake in a file raises std::invalid_argument, which names the file.
  Catalog(const std::string& content, std::string host, const std::vector<std::string>& variants = {"experienced"});

  const MasterRows& Master() const { return master_; }
  const ProfileCardMaster& Skins() const { return skins_; }  // what profile cards are dressed with
  std::string MasterFolder() const { return folder_ + "../master"; }
  const CardDTO& Card(std::string_view id) const;  // raises std::out_of_range for an unknown one
  bool HasCard(std::string_view id) const { return cards_.contains(id); }
  bool IsMaterial(std::string_view cardId) const;  // it has no use but to strengthen others
  std::int64_t ExpOfLevel(std::string_view cardId, int level) const;

  const std::string& Host() const { return host_; }
  // By path, from world/answers.
  const std::map<std::string, JsonNode, std::less<>>& FixedAnswers() const { return fixedAnswers_; }

  // Files of content/world, read when first asked for. In JSON "{host}" stands for our address; a table has the words
  // of each line that is neither blank nor begins with "#". After the line "times 40" all lines above are there 40
  // times. A variant's JSON that says "besides": "as usual" has all other members of the file whose place it takes.
  using Rows = std::vector<std::vector<std::string>>;
  const JsonNode& Json(const std::string& file) const;
  const Rows& Table(const std::string& file) const;

  // How answers describe an item, from world/items.json: at least its id.
  JsonNode Item(std::string_view kind, std::string_view id) const;

  // From now on the files of content/world/VARIANT take the place of those with their names, also those of the variants
  // before it. Without a name there are no variants.
  void Use(const std::string& variant);

 private:
  std::string PathOf(const std::string& file) const;
  void DressCards();

  std::string folder_, host_;
  std::vector<std::string> variants_;
  MasterRows master_;
  ProfileCardMaster skins_;
  std::size_t ownCards_;  // of the master; behind these come their costumes
  std::map<std::string, const CardDTO*, std::less<>> cards_;
  std::map<std::string, JsonNode, std::less<>> fixedAnswers_;
  mutable std::mutex reading_;  // for the next two
  mutable std::map<std::string, JsonNode> documents_;
  mutable std::map<std::string, Rows> tables_;
};

// A record with "copies" stands for so many in the list, with the ids that follow under that key.
void AddCopies(JsonNode& list, const std::string& idKey);

}  // namespace standin
