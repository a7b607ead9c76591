// The home and the versus menu, as world/home.json and world/versus.json describe them.

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/colosseum.h"
#include "standin/features/cups.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/features/tournaments.h"
#include "standin/numbers.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

// The menu marks each mode once, when the player has reached the rank from which it is for him. True if one is new.
bool MarkModes(Player& me) {
  constexpr struct {
    std::size_t flag;  // of the tutorials
    int rank;
  } MODES[] = {{20, 4}, {21, 6}, {22, 5}, {23, 8}, {24, 10}, {26, 12}, {61, 15}, {69, 20}};
  bool hasNew = false;
  for (const auto& mode : MODES) {
    char& flag = me.tutorialStatus.at(mode.flag - 1);
    if (me.Rank() < mode.rank || flag >= '2') continue;
    flag = '2';
    hasNew = true;
  }
  return hasNew;
}

// What stands under "once" is added to a player's first answer alone.
JsonNode TopInfo(Call& call) {
  JsonNode info = Held(call, call.catalog.Json("home.json"));
  const JsonNode once = info["once"];
  info.Remove("once");
  info.Remove("settings");
  JsonNode cards = ProfileCardNews(call);
  for (const JsonMember& member : info["profile_card_info"].Members()) cards.Set(member.Key(), member.value);
  info.Set("profile_card_info", cards);
  // Some greet a newcomer for so many "days", while his gifts wait for him.
  for (JsonNode banner : info["bannerlist"].Items()) {
    const double days = HasFirstGifts(call) ? NumberOf(banner, "days") : 0;
    if (banner.Remove("days")) banner.Set("to_time", call.Me().joinTime + days * 86'400'000);
  }
  JsonNode told = call.Document("home");
  for (const JsonMember& member : once.Members()) {
    if (told.Has(member.Key())) continue;
    told.Set(member.Key(), true);
    info.Set(member.Key(), member.value);
  }
  TellLastSeason(call, info);
  TellLastRoyalBattle(call, info);
  TellLastCup(call, info);
  TellChampionship(call, info);
  TellOfPartners(call, info);
  TellTournamentNews(call, info);
  TellOfNotifiedCards(call, info);
  TellOfKeptCards(call, info);
  TellOfNewFriends(call, info);
  TellOfStamps(call, info);
  // He knows of his lessons before the home welcomes him.
  constexpr std::size_t welcome = 33;
  const std::string& lessons = call.Me().tutorialStatus;
  if (MarkModes(call.Me()) || lessons.at(welcome - 1) == '1') info.Set("tutorial_status", lessons);
  return info.Set("mission", MissionInfo(call))
      .Set("tag_info", TagNews(call))
      .Set("gift_box", GiftBoxInfo(call))
      .Set("panelmission", PanelMissionInfo(call))
      .Set("guide", GuideInfoJson(call));
}

JsonNode VersusPart(Call& call, std::string_view part) {
  return Held(call, call.catalog.Json("versus.json")[part]);
}

JsonNode VersusMenu(Call& call) {
  JsonNode menu = VersusPart(call, "menu");
  if (!menu) return menu;  // during a maintenance
  if (menu.Has("class_match")) AddSeason(call, menu["class_match"]);
  if (menu["cup"]["event"].Count() > 0) AddCup(call, menu["cup"]["event"][0]);
  if (menu.Has("royal_battle") && !menu["royal_battle"].Has("schedule")) AddRoyalBattle(call, menu["royal_battle"]);
  DropClosed(menu["colosseum"]["event"], call.now);
  for (const JsonNode& event : menu["colosseum"]["event"].Items()) AddColosseum(call, event);
  return menu.Set("skarvel", ChampionshipSeason(call));
}

JsonNode PracticeInfo(Call& call) {
  constexpr std::size_t FULL_DECK = 16;
  JsonNode info = VersusPart(call, "practice"), valid = JsonNode::Array();
  for (const JsonNode& kind : info["can_choose_deck_kind"].Items()) {
    const auto isFull = [&](const OwnedDeck& deck) {
      return deck.kind == kind.Value() && deck.cardUqIds.size() == FULL_DECK &&
             std::ranges::count(deck.cardUqIds, "") == 0;
    };
    if (std::ranges::any_of(call.Me().decks, isFull)) valid.Add(kind);
  }
  return info.Set("valid_deck_kind", valid);
}

}  // namespace

void AddMessages(JsonNode answer, const JsonNode& messages) {
  if (messages.Count() == 0) return;
  if (!answer.Has("message")) answer.Set("message", JsonNode::Array());
  JsonNode all = answer["message"];
  for (const JsonNode& message : messages.Items()) all.Add(message.Clone());
  for (JsonNode message : all.Items())
    if (all.Count() > 1) message.Remove("button");
}

// With what the home's events need, which stands under "settings".
JsonNode StaticSettings(Call& call) {
  JsonNode settings = call.catalog.FixedAnswers().at("/common/getstaticdata").Clone();
  const JsonNode& more = call.catalog.Json("home.json")["settings"];
  for (const JsonMember& member : Held(call, more).Members()) settings.Set(member.Key(), member.value);
  // The next term of a mode may begin while somebody plays.
  for (const char* mode : {"royal_battle", "glory_mode"})
    if (const auto end = TryReadNumber<double>(settings[mode][std::size_t{0}]["to_time"].Value()))
      JsonNode(settings[mode]).Add(Held(call.store, *end + 1, more[mode])[std::size_t{0}]);
  if (!settings.Has("skarvel"))
    settings.Set("skarvel", JsonNode::Array({ChampionshipSeason(call), NextChampionshipSeason(call)}));
  return settings;
}

void AddMenuRoutes(Routes& routes) {
  routes["/common/getstaticdata"] = {StaticSettings, false};
  routes["/top/info"] = {TopInfo};
  routes["/pvpbattle/status"] = {[](Call& call) { return VersusPart(call, "status"); }};
  routes["/battle/vsplayer"] = {VersusMenu};
  routes["/trainingbattle/info"] = {PracticeInfo};
}

}  // namespace standin
