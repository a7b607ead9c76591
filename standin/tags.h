// The tags that players collect (content/world/tags.txt). How many of one somebody has lies in his purse, as "tag", and
// decides its level.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "standin/call.h"

namespace standin {

struct TagKind {
  static constexpr int MAX_LEVEL = 5;

  std::string id;
  int rarity, achievement;  // 0: none
  std::string rarityName, name, description;
  std::string deed;  // that earns one each so many times; empty: it is a reward
  int times = 0;
  int most = 0;  // that can be had; 0: any number

  int MaxLevel() const { return most > 0 ? LevelOf(most) : MAX_LEVEL; }

  bool IsForVictories() const { return deed == "online_win"; }  // one each
  static int LevelOf(std::int64_t count);
  JsonNode Json(std::int64_t count) const;  // as records of players tell it
  JsonNode LevelJson(int level) const;      // the tag alone

  static std::vector<TagKind> All(const Catalog& catalog);
  static TagKind Find(const Catalog& catalog, std::string_view id);  // refuses an unknown one
};

// Gives the caller those that he has earned since the last time.
void SettleTags(Call& call);

// The caller is about to get that many more: remembers when, and whether its level rises.
void NoteNewTag(Call& call, std::string_view id, std::int64_t count);

}  // namespace standin
