// What a player shows of himself: tags, their achievements, titles, and his page as others see it.
#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/time/happened.h"
#include "game/models/profile/display_titles.h"
#include "game/services/server/request_values.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/cups.h"
#include "standin/features/features.h"
#include "standin/features/royal_battle.h"
#include "standin/quests.h"
#include "standin/rivals.h"
#include "standin/tags.h"

namespace standin {
namespace {

// --- Who has how many

// Of those in lists: the tags beside their names, and some others by their ids.
std::int64_t CountOfRival(const Records& records, const Rival& rival, std::int64_t place, const TagKind& kind) {
  // Victories are not made up: this count is that of the battles he has won, and the limit of
  // `most` below does not touch it.
  if (kind.IsForVictories()) return rival.BattlesWon(records);
  for (const Rival::Tag& tag : rival.tags)
    if (tag.id == kind.id) return tag.count;
  // Any other count is worked out from his id and the place of the kind, so it is the same at each
  // call and need not be kept. Id 7 at place 2 gives 31, remainder 9, so 4 tags; a remainder of 5
  // or less gives none. Moving kinds about in their list changes these counts.
  const std::int64_t some = std::max<std::int64_t>(0, (rival.id * 3 + place * 5) % 11 - 5);
  // A kind whose `most` is 0 has no upper limit.
  return kind.most > 0 ? std::min<std::int64_t>(some, kind.most) : some;
}

// Of each kind, in their order.
std::vector<std::int64_t> CountsOf(Records& records, std::int64_t owner, const std::vector<TagKind>& kinds) {
  // The answer runs parallel to `kinds`, and TagsOf and OwnersOf index it that way, so no kind may
  // be skipped here. The rivals are searched first and the kept players only if he isn't among
  // them; an id that neither knows is refused.
  std::vector<std::int64_t> counts;
  const std::optional<Rival> rival = Rivals::Find(records.catalog, owner);
  const Player* player = rival ? nullptr : records.Find(owner);
  if (!rival && !player) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  // Before the push, the size of `counts` is the place of this very kind, which CountOfRival
  // needs.
  for (const TagKind& kind : kinds)
    counts.push_back(player ? player->purse.Of("tag", kind.id)
                            : CountOfRival(records, *rival, std::ssize(counts), kind));
  return counts;
}

// Himself as well.
std::vector<std::pair<std::int64_t, std::int64_t>> OwnersOf(Records& records, const TagKind& kind) {
  std::vector<std::pair<std::int64_t, std::int64_t>> owners;  // count, player
  const std::vector<TagKind> kinds = TagKind::All(records.catalog);
  // A kind that is not in the list would get the place behind the last one, and `at` below throws
  // for it.
  const auto place = static_cast<std::size_t>(std::ranges::find(kinds, kind.id, &TagKind::id) - kinds.begin());
  const auto add = [&](std::int64_t id) {
    // Whoever has none of the kind is no owner, so callers can take the length of the list as the
    // number of owners.
    if (const std::int64_t count = CountsOf(records, id, kinds).at(place); count > 0) owners.emplace_back(count, id);
  };
  for (const Rival& rival : Rivals::All(records.catalog)) add(rival.id);
  for (const std::string& key : records.store.Keys("player")) add(ReadNumber<std::int64_t>(key));
  // Most first. The sort is stable, so equal counts stay as they were added: rivals in their
  // order, then players in the order of their keys.
  std::ranges::stable_sort(owners, std::greater(), &std::pair<std::int64_t, std::int64_t>::first);
  return owners;
}

// --- Tags

// Those that he has come first.
JsonNode TagsOf(Call& call, std::int64_t owner) {
  const std::vector<TagKind> kinds = TagKind::All(call.catalog);
  const std::vector<std::int64_t> counts = CountsOf(call, owner, kinds);
  // Times are told to the caller about his own tags alone; for anybody else the node stays empty
  // and the block below is skipped.
  const JsonNode times = owner == call.Me().id ? call.Document("tags") : JsonNode();
  JsonNode tags = JsonNode::Array();
  // Two passes over the same kinds: first those with a count above 0, then the others. Within each
  // pass the order of the kinds is kept, and every kind ends up in the list exactly once.
  for (const bool isOwned : {true, false}) {
    for (std::size_t i = 0; i < kinds.size(); ++i) {
      if ((counts[i] > 0) != isOwned) continue;
      JsonNode tag = kinds[i].Json(counts[i]);
      if (times && isOwned) {
        // The time he joined stands in for tags without noted times; whatever the document has for
        // this kind then overwrites it, so the order of these two lines matters.
        tag.Set("from_time", call.Me().joinTime).Set("latest_get_time", call.Me().joinTime);
        for (const JsonMember& time : times[kinds[i].id].Members()) tag.Set(time.Key(), time.value);
      }
      tags.Add(tag);
    }
  }
  return tags;
}

JsonNode TagList(Call& call) {
  const Player& me = call.Me();
  // Looking at the list is what makes tags old: TagNews counts only what came after this moment.
  // It lies in the same document as the times of the tags, beside their ids.
  call.Document("tags").Set("seen", call.now);
  const JsonNode user = me.UserJson(call.catalog);
  JsonNode answer = JsonNode::Object({{"tag", TagsOf(call, me.id)}, {"login_count", me.loginCount}});
  for (const char* key : {"tag1", "tag2"})
    if (user.Has(key)) answer.Set(key, user[key]);
  return answer.Set("battle_won_count", BattleTallyOf(call, me.id)["battle_won_count"]);
}

// A slot that is left out becomes empty.
JsonNode SetTags(Call& call) {
  // Holds the two slots in order, tag1 then tag2, with empty text for a slot that was left out.
  // The profile is written after all checks, so a refusal leaves the earlier choice as it was.
  std::vector<std::string> chosen;
  for (const char* key : {"tag1_id", "tag2_id"}) {
    chosen.push_back(call.Text(key, ""));
    if (!chosen.back().empty() && call.Me().purse.Of("tag", chosen.back()) == 0)
      throw Refusal{APIStatus::ERRORS_TAG_INCLUDENOTHELD};
  }
  // Two empty slots are equal as well, but allowed: that is how he takes off both tags.
  if (!chosen[0].empty() && chosen[0] == chosen[1]) throw Refusal{APIStatus::PARAMETER_INVALID};
  call.Me().profileTags = chosen;
  return {};
}

// Serves the caller's own tags and those of others. The owner's entry for the kind is the base of
// each level, and the members of that level are laid over it. TagsOf also lists kinds he has none
// of, so there is an entry even then.
JsonNode TagLevels(Call& call, std::int64_t owner) {
  const TagKind kind = TagKind::Find(call.catalog, call.Text("tag_id"));
  JsonNode own;
  for (const JsonNode& tag : TagsOf(call, owner).Items())
    if (tag["tag_id"].Value() == kind.id) own = tag;
  const std::vector<std::pair<std::int64_t, std::int64_t>> owners = OwnersOf(call, kind);
  JsonNode levels = JsonNode::Array();
  for (int level = 1; level <= kind.MaxLevel(); ++level) {
    // Without the clone all levels would write into the same node, and into `own`, whose tag_level
    // is read at the end.
    JsonNode entry = own.Clone();
    for (const JsonMember& member : kind.LevelJson(level).Members()) entry.Set(member.Key(), member.value);
    // Levels count upwards: an owner at level 3 is counted in `user_num` of levels 1, 2 and 3, so
    // the number can't grow from one level to the next.
    const auto hasReached = [level](const auto& owner) { return TagKind::LevelOf(owner.first) >= level; };
    entry.Set("desc", kind.description).Set("user_num", std::ranges::count_if(owners, hasReached));
    if (kind.rarity > 0) entry.Set("tag_rarity_name", kind.rarityName).Set("rarity_level", kind.rarity);
    if (kind.achievement > 0) entry.Set("tag_display_id", kind.achievement);
    levels.Add(entry);
  }
  return JsonNode::Object({{"own_tag_level", own["tag_level"]}, {"max_level", kind.MaxLevel()}, {"tag", levels}});
}

// --- Achievements

JsonNode AchievementJson(Call& call, const TagKind& kind) {
  // The level shown follows from the rarity: rarity 1 gives level 3. The time is when the caller
  // joined, not when anybody got the tag.
  return kind.LevelJson(kind.rarity + 2)
      .Set("tag_display_id", kind.achievement)
      .Set("name", kind.name)
      .Set("desc", "「" + kind.name + "」を多く獲得したプレイヤーの記録です。")
      .Set("from_time", call.Me().joinTime);
}

JsonNode AchievementList(Call& call) {
  JsonNode achievements = JsonNode::Array();
  for (const TagKind& kind : TagKind::All(call.catalog))
    if (kind.achievement > 0) achievements.Add(AchievementJson(call, kind));
  return JsonNode::Object({{"tag_display", achievements}});
}

// Both routes for achievements end here. The ranking of friends is always in the answer, that of
// all players only if `ofFriendsAlone` is false.
JsonNode Achievement(Call& call, bool ofFriendsAlone) {
  constexpr std::size_t MOST = 100;
  const int id = call.Int("tag_display_id");
  const std::vector<TagKind> kinds = TagKind::All(call.catalog);
  const auto kind = std::ranges::find(kinds, id, &TagKind::achievement);
  // Kinds without an achievement are left out by AchievementList, and an id of 0 could match one
  // of them, so it is refused before the result of the search counts.
  if (id <= 0 || kind == kinds.end()) throw Refusal{APIStatus::ERRORS_TAG_NOSUCHTAG};

  const std::vector<std::int64_t> friends = FriendsOf(call, call.Me().id);
  const std::vector<std::pair<std::int64_t, std::int64_t>> owners = OwnersOf(call, *kind);
  // Filters the sorted owners, so places come from the order alone: equal counts get different
  // numbers, and among friends the places count friends only. The total goes on after the list is
  // full; 250 owners give 100 entries and a total of 250.
  const auto list = [&](bool friendsAlone) {
    JsonNode players = JsonNode::Array();
    int total = 0;
    for (const auto& [count, player] : owners) {
      if (friendsAlone && std::ranges::count(friends, player) == 0) continue;
      ++total;
      if (players.Count() < MOST) players.Add(PersonJson(call, player).Set("count", count).Set("order_no", total));
    }
    return JsonNode::Object({{"tag_display_player", players}, {"total_count", total}});
  };
  JsonNode answer = AchievementJson(call, *kind).Set("friend", list(true));
  if (!ofFriendsAlone) answer.Set("all", list(false));
  // Left out, rather than 0, if he has none.
  if (const std::int64_t own = call.Me().purse.Of("tag", kind->id); own > 0) answer.Set("own_count", own);
  return answer;
}

// --- Titles

constexpr std::pair<std::string_view, Honours (*)(Records& records, std::int64_t playerId)> TITLES[] = {
    {"cup_title_id", CupHonoursOf},
    {"skarvel_title_id", ChampionshipHonoursOf},
    {"last_class_rank_id", ClassMatchHonoursOf},
    {"glory_mode_rank_id", GloryHonoursOf},
    {"royal_battle_grade_id", RoyalHonoursOf}};

// The names are checked by building the game's own titles from them. If fewer or more come out
// than went in, some name was not accepted as it stands. Only a list that passes is stored, and it
// replaces the old one whole.
JsonNode ChangeTitles(Call& call) {
  const std::vector<std::string> names = call.Texts("display_title");
  try {
    if (std::ssize(ImmutableDisplayTitles::FromJSON(Endpoints::ArrayOf(names)).Titles()) != std::ssize(names))
      throw Refusal{APIStatus::PARAMETER_INVALID};
  } catch (const std::runtime_error&) {  // too many, or too long
    throw Refusal{APIStatus::ERRORS_CHANGETITLE_REACHLIMITTITLE};
  }
  call.Me().displayTitles = names;
  return {};
}

// --- His page

JsonNode PlayerPage(Call& call) {
  const auto id = call.Id("user_id");
  const JsonNode user = PersonJson(call, id);
  // The clone keeps `user` as it was, since the cards are made from it too.
  return user.Clone().Set("profile_card", ProfileCardsOf(call, user)).Set("tag", TagsOf(call, id));
}

}  // namespace

// Of a player others know this much.
static JsonNode RecordOf(Records& records, const Player& player) {
  // Works by a list of what may be told: a new member of UserJson stays unknown to others until
  // its key is added below.
  const JsonNode own = player.UserJson(records.catalog), tally = BattleTallyOf(records, player.id);
  JsonNode record = JsonNode::Object();
  const auto tell = [&](std::string_view key) {
    if (own.Has(key)) record.Set(key, own[key]);
  };
  for (const char* key : {"user_id", "user_uqid", "user_name", "user_comment", "join_time", "login_count", "rank",
                          "leader_card", "helper", "tag1", "tag2", "display_title"})
    tell(key);
  SetMembers(record, tally);
  AddClass(records, player.id, record);
  // What he has set himself is told first, then a title from his honours overwrites it, unless
  // that title is empty.
  for (const auto& [key, honoursOf] : TITLES) {
    tell(key);
    if (const std::string title = honoursOf(records, player.id).title; !title.empty()) record.Set(key, title);
  }
  // Where the clock was ahead, he has played all the same.
  return record.Set("last_play_time", std::min(std::max(player.lastLogin, player.joinTime), records.now));
}

// Never refuses: an unknown id gets a record marked as deleted, so lists that still name him can
// be shown.
JsonNode RecordOf(Records& records, std::int64_t id) {
  if (const Player* player = records.Find(id)) return RecordOf(records, *player);
  if (const std::optional<Rival> rival = Rivals::Find(records.catalog, id)) return rival->UserJson(records);
  return JsonNode::Object({{"user_id", id}, {"user_name", "存在しないアカウント"}, {"deleted", true}});
}

JsonNode TagNews(Call& call) {
  const JsonNode times = call.Document("tags");
  const auto moment = [&](const JsonNode& noted) { return Happened(ReadNumber<double>(noted.Value()), call.now); };
  // Whoever has not opened his list yet is measured from the time he joined.
  const double seen = times.Has("seen") ? moment(times["seen"]) : call.Me().joinTime;
  double latest = call.Me().joinTime;
  int badge = 0;
  for (const TagKind& kind : TagKind::All(call.catalog)) {
    if (!times.Has(kind.id)) continue;
    const JsonNode& known = times[kind.id];  // one more of the same is no news, unless it raises the level
    // A level reached later counts rather than the first time he got the tag, if one is noted.
    const double news = moment(known[known.Has("latest_levelup_time") ? "latest_levelup_time" : "from_time"]);
    latest = std::max(latest, news);
    // Strictly later: with the list seen at 200, news at 150, 200 and 250 give a badge of 1.
    badge += news > seen;
  }
  return JsonNode::Object(
      {{"badge", badge}, {"tag_latest_time", latest}, {"tag_display_latest_time", call.Me().joinTime}});
}

void AddProfileRoutes(Routes& routes) {
  routes["/tag/list"] = {TagList};
  routes["/tag/settag"] = {SetTags};
  routes["/tag/detail"] = {[](Call& call) { return TagLevels(call, call.Me().id); }};
  routes["/tag/memberdetail"] = {[](Call& call) { return TagLevels(call, call.Id("user_id")); }};
  routes["/tag/achievementdisplaylist"] = {AchievementList};
  routes["/tag/achievement"] = {[](Call& call) { return Achievement(call, false); }};
  routes["/tag/achievementfriend"] = {[](Call& call) { return Achievement(call, true); }};
  routes["/member/changetitle"] = {ChangeTitles};
  routes["/friend/getuserdata"] = {PlayerPage};
}

}  // namespace standin
