// Profile cards: the player's own, what they wear, the boxes with more of it, and the likes of others. A new player
// begins with what world/profile_cards.json says; the others in lists have cards by their ids. With "copies_of_items"
// he is told of each item so often.
//
// What is kept about each: {"cards": [{"skins": {"base": ["sea", 1]}, "chara": {}, "panel": []}], "items": {"base":
// {"sea": {}}}, "boxes": [], "opened": 0, "likes": {"ID": time}}
#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/cups.h"
#include "standin/features/features.h"
#include "standin/features/royal_battle.h"
#include "standin/gifts.h"
#include "standin/terms.h"

namespace standin {
namespace {

// The order matters: CardOfOther counts on by one with each entry, so moving them changes the
// looks of cards that are not kept. The names are also keys in world/profile_cards.json and parts
// of the routes.
constexpr std::string_view SKINS[] = {"base", "name", "profile", "frame"};

// Facts of the panel that come from honours. Panel offers them and ValueOf shows them, both by the
// `best` of the function beside the key.
constexpr std::pair<std::string_view, Honours (*)(Records& records, std::int64_t playerId)> RANKINGS[] = {
    {"skarvel_highest_ranking", ChampionshipHonoursOf},
    {"class_match_highest_ranking", ClassMatchHonoursOf},
    {"glory_mode_highest_ranking", GloryHonoursOf},
    {"cup_highest_ranking", CupHonoursOf},
    {"royal_battle_highest_ranking", RoyalHonoursOf}};

// Missing or unreadable text counts as 0, so callers need not ask first whether a count or a
// counter has been kept.
int NumberIn(const JsonNode& node) {
  return TryReadNumber<int>(node.Value()).value_or(0);
}

// The cards of one owner, over his kept document. It is made anew for each use and holds nothing
// of its own that must be saved: nodes are handles, so a change made through one, even one handed
// out by Kept or CardAt, reaches the document. That is why many callers can have a const object
// and still change cards.
class ProfileCards {
 public:
  // Making the object also brings the document up to date: it is begun if it has no cards, likes
  // of those who no longer exist are dropped, and a player without a noted face gets one if he
  // can. UpdateLikes relies on this and does nothing else.
  ProfileCards(Records& records, std::int64_t owner)
      : records_(records),
        world_(Held(records, records.catalog.Json("profile_cards.json"))),
        owner_(owner),
        kept_(records.DocumentOf("profilecards", owner)) {
    if (!kept_.Has("cards")) Begin();
    JsonNode likes = kept_["likes"];
    // The loop goes over a clone because it removes members from the original.
    const JsonNode known = likes.Clone();
    for (const JsonMember& like : known.Members())
      if (!records.Exists(ReadNumber<std::int64_t>(like.Key()))) likes.Remove(like.Key());
    if (const Player* player = records.Find(owner); player && !kept_.Has("face")) AddFace(*player);
  }

  // --- As answers tell them. `user` is the owner's record.

  JsonNode Cards(const JsonNode& user, std::int64_t viewer) const {
    JsonNode cards = JsonNode::Array();
    // A kept player shows his own cards. Anybody else has a single one, made from his record at
    // each call and not stored.
    const JsonNode own = records_.Find(owner_) ? kept_["cards"] : JsonNode::Array({CardOfOther(user)});
    for (const JsonNode& card : own.Items()) cards.Add(CardJson(card, user, viewer));
    return cards;
  }

  // Tells what can stand on the panel and what stands there now. The keys of `profile_panel_item`
  // are at the same time the list of facts that SetPanel accepts, so a fact added here can be
  // chosen at once.
  JsonNode Panel(const JsonNode& card, const JsonNode& user) const {
    JsonNode items = JsonNode::Object();
    for (const std::string_view key :
         {"join_time", "login_count", "user_uqid", "user_comment", "battle_won_count", "battle_count"})
      items.Set(key, user[key]);
    items.Set("tag", TagsOf(user));
    for (const auto& [key, honoursOf] : RANKINGS) items.Set(key, honoursOf(records_, owner_).best);
    // The world's file has each choice as a pair of id and name; here they become objects, under
    // the fact they belong to.
    for (const JsonMember& fact : world_["choices"].Members()) {
      JsonNode choices = JsonNode::Array();
      for (const JsonNode& choice : fact.value.Items())
        choices.Add(JsonNode::Object({{"id", choice[0]}, {"name", choice[1]}}));
      items.Set(fact.Key(), choices);
    }
    return JsonNode::Object({{"profile_panel_item", items}, {"profile_panel", card["panel"]}});
  }

  JsonNode Items() const {
    JsonNode answer = JsonNode::Object();
    for (const JsonMember& category : kept_["items"].Members()) {
      JsonNode items = JsonNode::Array();
      // The whole category is repeated, not each item in place: two copies of a and b come as a,
      // b, a, b. Without a number in the file, or with one below 1, there is one copy.
      for (int i = std::max(NumberIn(world_["copies_of_items"]), 1); i > 0; --i) {
        for (const JsonMember& item : category.value.Members())
          items.Add(item.value.Clone().Set(IdKeyOf(category.Key()), item.key));
      }
      answer.Set(category.Key(), items);
    }
    return answer;
  }

  // When he last got something of which he holds more than is of use, and which he can therefore
  // sell in part: 3 held where 2 are useful counts, 2 held does not. It is 0 if there is no such
  // item.
  double LatestSurplusTime() const {
    double latest = 0;
    for (const JsonMember& category : kept_["items"].Members()) {
      for (const JsonMember& item : category.value.Members()) {
        if (CountOf(category.Key(), item.Key()) > MostUseful(category.Key(), item.Key()))
          latest = std::max(latest, ReadNumber<double>(item.value["latest_get_time"].Value()));
      }
    }
    return latest;
  }

  // --- Changes

  JsonNode Kept() const { return kept_; }

  // The index starts at 0, and a negative one is refused before the cast could make it huge. The
  // node returned is the kept card itself, so setting a member on it changes the document.
  JsonNode CardAt(int index) const {
    if (index < 0 || index >= static_cast<int>(kept_["cards"].Count()))
      throw Refusal{APIStatus::ERRORS_PROFILECARD_INVALIDINDEX};
    return kept_["cards"][static_cast<std::size_t>(index)];
  }

  // An item he never had counts as 0, which ChangeCount needs for the first copy.
  int CountOf(std::string_view category, std::string_view id) const {
    return NumberIn(kept_["items"][category][id]["count"]);
  }

  // How many copies do something: for a skin as many as it has grades, for anything else, such as
  // a chara, one. Wearing, buying and selling all take their limit from here, so they agree about
  // which copies are surplus.
  int MostUseful(std::string_view category, std::string_view id) const {
    for (const ProfileCardSkinItemDTO& skin : records_.catalog.Skins().ProfileCardItems) {
      if (skin.Category == category && skin.ItemId == id) return skin.MaxGrade();
    }
    return 1;
  }

  // In skin coins: bought, and sold.
  std::pair<int, int> PricesOf(std::string_view category, std::string_view id) const {
    // Skins and charas lie in separate lists of the master, and a chara has no category there, so
    // "chara" is asked for by name. What is in neither list has no price and is refused.
    for (const ProfileCardSkinItemDTO& skin : records_.catalog.Skins().ProfileCardItems) {
      if (skin.Category == category && skin.ItemId == id) return {skin.SkinCoin, skin.SaleSkinCoin};
    }
    for (const ProfileCardCharaDTO& chara : records_.catalog.Skins().ProfileCardCharas) {
      if (category == "chara" && chara.CardId == id) return {chara.SkinCoin, chara.SaleSkinCoin};
    }
    throw Refusal{APIStatus::ERRORS_PROFILECARD_NOSUCHPROFILECARDITEM};
  }

  // Each with its category.
  std::vector<std::pair<std::string, std::string>> AllKinds() const {
    // The order is part of the contract: the shop uses the place in this list, counted from 1, as
    // goods_id, and BuyGoods finds the goods by it again. Both must see the same list.
    std::vector<std::pair<std::string, std::string>> kinds;
    for (const ProfileCardSkinItemDTO& skin : records_.catalog.Skins().ProfileCardItems)
      kinds.emplace_back(skin.Category, skin.ItemId);
    for (const ProfileCardCharaDTO& chara : records_.catalog.Skins().ProfileCardCharas)
      kinds.emplace_back("chara", chara.CardId);
    return kinds;
  }

  // The one place where counts change, by a gain or a loss. It checks no limits: callers make sure
  // beforehand that the new count is allowed. The entry is replaced as a whole, so a further
  // member would have to be carried over here.
  int ChangeCount(std::string_view category, std::string_view id, int change) {
    if (!kept_["items"].Has(category)) JsonNode(kept_["items"]).Set(category, JsonNode::Object());
    const int count = CountOf(category, id) + change;
    // Only a gain moves the time. After a sale the old one stays, or else LatestSurplusTime would
    // announce sold items as new.
    const JsonNode time = change > 0 ? JsonNode(records_.now) : kept_["items"][category][id]["latest_get_time"];
    JsonNode(kept_["items"][category]).Set(id, JsonNode::Object({{"count", count}, {"latest_get_time", time}}));
    return count;
  }

  void AddBox(const JsonNode& kind) {
    // The counter is kept apart from the boxes and only rises, so the name of an opened box isn't
    // given again: after box1 to box3, with box2 opened, the next is box4.
    const int no = NumberIn(kept_["last_box"]) + 1;
    kept_.Set("last_box", no);
    JsonNode(kept_["boxes"]).Add(JsonNode::Object({{"box_uqid", "box" + NumberText(no)}, {"box_id", kind}}));
  }

  static const char* IdKeyOf(std::string_view category) { return category == "chara" ? "card_id" : "item_id"; }

 private:
  // The empty parts must be there first, since the cards, items and boxes below are added into
  // them.
  void Begin() {
    kept_.Set("cards", JsonNode::Array()).Set("items", JsonNode::Object()).Set("boxes", JsonNode::Array());
    kept_.Set("likes", JsonNode::Object());
    // One who is not a kept player still gets a document, as others can like him, but no cards,
    // items or boxes.
    if (!records_.Find(owner_)) return;
    for (const JsonNode& card : world_["cards"].Items()) JsonNode(kept_["cards"]).Add(NewCard(card));
    for (const JsonMember& category : world_["items"].Members()) {
      for (const JsonMember& item : category.value.Members())
        ChangeCount(category.Key(), item.Key(), NumberIn(item.value));
    }
    for (const JsonNode& box : world_["boxes"].Items()) AddBox(box);
  }

  // Whoever is dearest to him as soon as somebody is, such as his companion, stands on his first card.
  void AddFace(const Player& owner) {
    // Without a favorite nothing is noted, so the next object made for him tries again.
    if (owner.favorites.empty()) return;
    const std::string& cardId = owner.Card(owner.favorites.front()).cardId;
    // Noted before the checks that follow, so this happens once, even if the character has no
    // picture for cards. Favorites chosen later leave the card alone.
    kept_.Set("face", cardId);
    if (std::ranges::none_of(records_.catalog.Skins().ProfileCardCharas,
                             [&](const ProfileCardCharaDTO& chara) { return chara.CardId == cardId; }))
      return;
    // He must hold what he wears, as SetChara demands, but one copy is enough.
    if (CountOf("chara", cardId) == 0) ChangeCount("chara", cardId, 1);
    JsonNode chara = kept_["cards"][std::size_t{0}]["chara"];
    // A first card whose chara differs from the one he began with has been changed by him, and
    // stays so.
    const bool isUntouched = chara["card_id"].Value() == world_["cards"][std::size_t{0}]["chara"].Value();
    if (isUntouched) chara.Set("card_id", cardId);
  }

  // Turns a short description into a card in the form that is kept. Used for a new player's cards
  // and for those of others, so both look the same to CardJson.
  JsonNode NewCard(const JsonNode& description) const {
    JsonNode skins = JsonNode::Object(), panel = JsonNode::Array();
    for (const std::string_view skin : SKINS) skins.Set(skin, description[skin]);
    for (const JsonNode& key : description["panel"].Items()) {
      JsonNode selection = JsonNode::Object({{"item_node", key}});
      // A fact begins with the first of its choices: the outer zero takes that choice, the inner
      // one its id.
      panel.Add(selection.Set("item_id", world_["choices"][key.Value()][std::size_t{0}][std::size_t{0}]));
    }
    return JsonNode::Object(
        {{"skins", skins},
         {"chara", JsonNode::Object({{"card_id", description["chara"]}, {"x", 0}, {"y", 0}, {"size", 1}})},
         {"panel", panel}});
  }

  // Of one whom the world plays: with the face that his record has.
  JsonNode CardOfOther(const JsonNode& user) const {
    // Everything comes from the record and the id, so his card looks the same each time though it
    // isn't kept.
    JsonNode description = JsonNode::Object({{"chara", user["leader_card"]["card_id"]}});
    std::int64_t number = owner_;
    for (const std::string_view category : SKINS) {
      std::vector<const ProfileCardSkinItemDTO*> all;
      for (const ProfileCardSkinItemDTO& skin : records_.catalog.Skins().ProfileCardItems) {
        if (skin.Category == category) all.push_back(&skin);
      }
      // The number is raised before use and goes on through the categories. Owner 10 with 4 bases
      // gets the one at 11 % 4 = 3, then with 4 names the one at 12 % 4 = 0. The grade starts at
      // 1: with 3 grades he has 1 + 10 % 3 = 2.
      const ProfileCardSkinItemDTO& skin = *all[++number % all.size()];
      description.Set(category, JsonNode::Array({skin.ItemId, static_cast<int>(1 + owner_ % skin.MaxGrade())}));
    }
    return NewCard(description.Set("panel", JsonNode::Array({"user_comment", "battle_won_count", "playstyle"})));
  }

  static JsonNode TagsOf(const JsonNode& user) {
    return JsonNode::Object({{"tag1", user["tag1"]}, {"tag2", user["tag2"]}});
  }

  // Finds what a panel entry shows, from the special to the general: tags, the play style of a
  // rival, rankings, the name of a choice, and last the member of the record with the same key.
  JsonNode ValueOf(const JsonNode& selection, const JsonNode& user) const {
    const std::string_view key = selection["item_node"].Value();
    if (key == "tag") return TagsOf(user);
    // Play styles count from 1, the list in the file from 0. A player's own play style is instead
    // looked up among the choices below.
    if (const auto rival = Rivals::Find(records_.catalog, owner_); rival && key == "playstyle")
      return records_.catalog.Json(
          "colosseums.json")["playstyles"][static_cast<std::size_t>(rival->PlayStyles()[0] - 1)];
    // For a rival the rankings are passed over, and his value is taken from the record at the end.
    for (const auto& [ranking, honoursOf] : RANKINGS)
      if (key == ranking && records_.Find(owner_)) return honoursOf(records_, owner_).best;
    for (const JsonNode& choice : world_["choices"][key].Items()) {
      if (choice[0].Value() == selection["item_id"].Value()) return choice[1];
    }
    return user[key];
  }

  // One card as the viewer gets it. Likes belong to the owner and not to the card, so all his
  // cards tell the same number.
  JsonNode CardJson(const JsonNode& card, const JsonNode& user, std::int64_t viewer) const {
    JsonNode json = JsonNode::Object(), panel = JsonNode::Array();
    // The kept pair of id and grade is split into two members named after the skin. A frame that
    // was taken off has no pair, so neither member appears.
    for (const JsonMember& skin : card["skins"].Members()) {
      json.Set(std::string(skin.Key()) + "_item_id", skin.value[std::size_t{0}]);
      json.Set(std::string(skin.Key()) + "_item_grade", skin.value[1]);
    }
    for (const JsonNode& selection : card["panel"].Items())
      panel.Add(JsonNode::Object({{"item_node", selection["item_node"]}, {"value", ValueOf(selection, user)}}));
    // Hidden likes leave the number out for others, while the owner still sees it.
    if (!kept_.Has("hides_likes") || viewer == owner_) json.Set("like_cnt", static_cast<int>(kept_["likes"].Count()));
    json.Set("like_show", !kept_.Has("hides_likes"));
    json.Set("already_like", kept_["likes"].Has(NumberText(viewer)));
    return json.Set("chara", card["chara"]).Set("profile_panel", panel);
  }

  // Held by reference: the records must outlive the object.
  Records& records_;
  const JsonNode world_;
  std::int64_t owner_;
  // A handle to the kept document and not a copy of it, so there is no step of saving.
  JsonNode kept_;
};

JsonNode CardList(Call& call) {
  const ProfileCards mine(call, call.Me().id);
  return JsonNode::Object({{"profile_card", mine.Cards(RecordOf(call, call.Me().id), call.Me().id)},
                           {"surplus_profile_card_item_latest_get_time", mine.LatestSurplusTime()}});
}

// The card that the request names by its index. The setters below write straight into what this
// returns.
JsonNode AskedCard(Call& call) {
  return ProfileCards(call, call.Me().id).CardAt(call.Int("profile_card_index"));
}

// The main card is simply the first one. With cards A, B and C, index 2 gives C, A, B; the others
// keep their order.
JsonNode SetMain(Call& call) {
  const ProfileCards mine(call, call.Me().id);
  const JsonNode chosen = AskedCard(call);
  JsonNode cards = JsonNode::Array({chosen});
  for (const JsonNode& card : mine.Kept()["cards"].Items()) {
    // Compared by node and not by content, since two cards may look alike and one of them would be
    // lost.
    if (!card.IsSameNode(chosen)) cards.Add(card);
  }
  mine.Kept().Set("cards", cards);
  return {};
}

JsonNode SetSkin(Call& call, const std::string& category) {
  const ProfileCards mine(call, call.Me().id);
  JsonNode skins = AskedCard(call)["skins"];
  // Only a frame can be taken off, by leaving out its id. The other skins need an id and a grade.
  if (category == "frame" && !call.Has("frame_item_id")) return skins.Remove(category), JsonNode();
  const std::string id = call.Text(category + "_item_id");
  const int grade = call.Int(category + "_item_grade");
  // The grade can't exceed the copies he holds nor the grades there are: with 2 copies of a skin
  // of 3 grades, 1 and 2 are allowed.
  if (grade < 1 || grade > std::min(mine.CountOf(category, id), mine.MostUseful(category, id)))
    throw Refusal{APIStatus::ERRORS_PROFILECARD_INVALIDITEM};
  skins.Set(category, JsonNode::Array({id, grade}));
  return {};
}

JsonNode SetChara(Call& call) {
  const std::string id = call.Text("card_id");
  if (ProfileCards(call, call.Me().id).CountOf("chara", id) < 1)
    throw Refusal{APIStatus::ERRORS_PROFILECARD_INVALIDITEM};
  JsonNode chara = JsonNode::Object({{"card_id", id}});
  constexpr double FARTHEST = 10'000, LARGEST = 3;  // as the card lets him be moved
  // Both directions are limited alike, from -10,000 to 10,000, and the size from 0 to 3. The card
  // is changed only after this.
  if (std::max(std::abs(call.Real("x")), std::abs(call.Real("y"))) > FARTHEST || call.Real("size") < 0 ||
      call.Real("size") > LARGEST)
    throw Refusal{APIStatus::PARAMETER_INVALID};
  for (const char* key : {"x", "y", "size"}) chara.Set(key, call.Real(key));
  AskedCard(call).Set("chara", chara);
  return {};
}

JsonNode PanelOfCard(Call& call) {
  return ProfileCards(call, call.Me().id).Panel(AskedCard(call), RecordOf(call, call.Me().id));
}

// Replaces the whole panel. The entries gather in a new list, and the card gets it once all are
// checked, so one bad entry leaves the old panel standing.
JsonNode SetPanel(Call& call) {
  const JsonNode offered = PanelOfCard(call)["profile_panel_item"];
  JsonNode panel = JsonNode::Array();
  for (const Request& item : call.Parts("profile_panel")) {
    const std::string fact = item.Text("item_node"), choice = item.Text("item_id", "");
    const auto isIt = [&](const JsonNode& each) { return each["id"].Value() == choice; };
    // The fact must be one that Panel offers, and a choice, if named, must be among the ids
    // offered for it.
    if (!offered.Has(fact) || (!choice.empty() && std::ranges::none_of(offered[fact].Items(), isIt)))
      throw Refusal{APIStatus::ERRORS_PROFILECARD_INVALIDPANELITEM};
    panel.Add(JsonNode::Object({{"item_node", fact}, {"item_id", choice.empty() ? JsonNode() : JsonNode(choice)}}));
  }
  // A panel has one to six entries.
  if (panel.Count() < 1 || panel.Count() > 6) throw Refusal{APIStatus::ERRORS_PROFILECARD_INVALIDPANELITEM};
  AskedCard(call).Set("panel", panel);
  return {};
}

JsonNode KindOf(const Call& call, const JsonNode& id) {
  return Held(call, call.catalog.Json("profile_cards.json")["kinds"][id.Value()]);
}

JsonNode BoxList(Call& call) {
  const JsonNode all = ProfileCards(call, call.Me().id).Kept()["boxes"];
  // The range counts from 1, the list from 0: a start of 11 with a count of 10 gives places 10 to
  // 19. No more than 100 boxes are told at once.
  const std::size_t from = std::max(call.Int("range_from"), 1) - 1,
                    until = from + std::clamp(call.Int("count"), 0, 100);
  JsonNode boxes = JsonNode::Array(), kinds = JsonNode::Object(), kindList = JsonNode::Array();
  for (std::size_t i = from; i < std::min(until, all.Count()); ++i) {
    boxes.Add(all[i]);
    // Set by id, so a kind that many boxes share is described once.
    kinds.Set(all[i]["box_id"].Value(), KindOf(call, all[i]["box_id"]));
  }
  for (const JsonMember& kind : kinds.Members()) {
    // The clone protects the world's data, from which OpenBox still needs what is inside; the
    // answer doesn't give it away.
    JsonNode told = kind.value.Clone();
    told.Remove("inside");
    kindList.Add(told.Set("box_id", kind.key));
  }
  return JsonNode::Object({{"profile_card_box_count", static_cast<int>(all.Count())},
                           {"profile_card_box", boxes},
                           {"profile_card_box_mast", kindList}});
}

// What is inside comes in turn.
JsonNode OpenBox(Call& call) {
  ProfileCards mine(call, call.Me().id);
  JsonNode boxes = mine.Kept()["boxes"];
  const auto all = boxes.Items();
  const auto box =
      std::ranges::find(all, call.Text("box_uqid"), [](const JsonNode& one) { return one["box_uqid"].Value(); });
  if (box == all.end()) throw Refusal{APIStatus::ERRORS_PROFILECARDBOX_NOSUCHBOX};
  const JsonNode inside = KindOf(call, (*box)["box_id"])["inside"];
  // Turns are counted for each kind of box separately, so opening one kind doesn't move another
  // along.
  const std::string opened = "opened_" + std::string((*box)["box_id"].Value());
  const int turn = NumberIn(mine.Kept()[opened]);
  mine.Kept().Set(opened, turn + 1);
  // After the last item it starts over: with 3 items, turn 4 gives the one at place 1.
  const JsonNode item = inside[turn % inside.Count()];
  // Read before the box is removed, since the answer tells the number before and after.
  const int held = static_cast<int>(boxes.Count());
  boxes.Remove(static_cast<std::size_t>(box - all.begin()));
  const std::string category(item[0].Value()), id(item[1].Value());
  const int count = mine.ChangeCount(category, id, 1);
  return JsonNode::Object({{"box_uqid", call.Text("box_uqid")},
                           {"category", category},
                           {ProfileCards::IdKeyOf(category), id},
                           {"count_before", count - 1},
                           {"count_after", count},
                           {"profile_card_box_count_before", held},
                           {"profile_card_box_count_after", held - 1}});
}

// A sale may never take a copy that counts.
JsonNode SellItems(Call& call) {
  ProfileCards mine(call, call.Me().id);
  JsonNode counts = JsonNode::Array();
  for (const Request& item : call.Parts("profile_card_item")) {
    const std::string category = item.Text("category"), id = item.Text(ProfileCards::IdKeyOf(category));
    // Counts are read anew for each part, so if an item is named twice, the second sale starts
    // from what the first has left.
    const int before = mine.CountOf(category, id), sold = item.Int("sale_count");
    // Of 5 held where 3 are useful, at most 2 can be sold. An item he doesn't hold fails here too,
    // as at least one copy counts as useful.
    if (sold < 1 || before - sold < mine.MostUseful(category, id))
      throw Refusal{APIStatus::ERRORS_SALEPROFILECARDITEM_SHORTCOUNT};
    counts.Add(JsonNode::Object({{"count_before", before}, {"count_after", mine.ChangeCount(category, id, -sold)}}));
    Give(call, "SKIN_COIN", sold * mine.PricesOf(category, id).second);
  }
  return call.Changes().Set("profile_card_item", counts);
}

// --- The skin shop sells all that the master has; some of it for a time alone.

JsonNode ShopTop(Call& call) {
  JsonNode times = JsonNode::Array();
  for (const char* category : {"base", "frame", "chara", "name", "profile"})
    times.Add(JsonNode::Object({{"category", category}, {"latest_time", call.Me().joinTime}}));
  return JsonNode::Object({{"skin_coin_shop_latest_time", times}});
}

JsonNode TermOf(const Call& call, std::string_view goods) {  // missing: it is always sold
  return Held(call, call.catalog.Json("profile_cards.json")["term_goods"][goods]);
}

JsonNode ShopGoods(Call& call) {
  const ProfileCards mine(call, call.Me().id);
  const std::string category = call.Text("category");
  JsonNode permanent = JsonNode::Array(), limited = JsonNode::Array();
  int no = 0;
  for (const auto& [kind, id] : mine.AllKinds()) {
    // Counted before the category is filtered, so the number is the place among all goods and fits
    // what BuyGoods expects, whichever category is shown.
    ++no;
    if (kind != category) continue;
    JsonNode goods = JsonNode::Object({{"goods_id", no}, {"item_id", id}, {"count", mine.CountOf(kind, id)}});
    const JsonNode period = TermOf(call, id);
    // Goods without a term go on as permanent; those with one are listed only while it is open.
    if (period && !IsOpen(period, call.now)) continue;
    if (period) goods.Set("from_time", period["from_time"]).Set("to_time", period["to_time"]);
    (period ? limited : permanent).Add(goods);
  }
  const auto list = [&call](const JsonNode& goods) {
    return JsonNode::Object({{"latest_time", call.Me().joinTime}, {"goods", goods}});
  };
  return JsonNode::Object({{"goods_permanent", list(permanent)}, {"goods_term", list(limited)}});
}

JsonNode BuyGoods(Call& call) {
  ProfileCards mine(call, call.Me().id);
  const std::vector<Request> wishes = call.Parts("goods");
  // One kind of goods for each purchase, though the request has a list.
  if (wishes.size() != 1) throw Refusal{APIStatus::PARAMETER_INVALID};
  const std::vector<std::pair<std::string, std::string>> all = mine.AllKinds();
  const int no = wishes[0].Int("goods_id"), bought = wishes[0].Int("buy_count");
  if (no < 1 || no > std::ssize(all) || bought < 1) throw Refusal{APIStatus::PARAMETER_INVALID};
  const auto& [category, id] = all[no - 1];
  // Checked again and not left to the list, because the term may have ended since he saw it.
  if (const JsonNode term = TermOf(call, id); term && !IsOpen(term, call.now))
    throw Refusal{APIStatus::PARAMETER_INVALID};
  const int before = mine.CountOf(category, id);
  // He can't buy past the useful copies: with 1 of 3 held, 2 more at most. This also bounds the
  // number before it is multiplied by the price.
  if (bought > mine.MostUseful(category, id) - before) throw Refusal{APIStatus::PARAMETER_INVALID};
  // Paid before the item is added, so a refused payment gives him nothing.
  call.Me().purse.Pay("skin_coin", bought * mine.PricesOf(category, id).first, "",
                      APIStatus::ERRORS_USEITEM_SHORTCOUNT);
  const JsonNode counts =
      JsonNode::Object({{"count_before", before}, {"count_after", mine.ChangeCount(category, id, bought)}});
  return call.Changes().Set("goods", JsonNode::Array({counts}));
}

// The like is kept with the one who is liked, under the id of the one who likes, so there can be
// one from each. If he had no document yet, asking for his cards begins one.
JsonNode Like(Call& call) {
  const std::int64_t liked = call.Id("user_id");
  if (liked == call.Me().id) throw Refusal{APIStatus::ERRORS_PROFILECARD_LIKETOMYSELF};
  if (!call.Exists(liked)) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  JsonNode likes = ProfileCards(call, liked).Kept()["likes"];
  if (likes.Has(NumberText(call.Me().id))) throw Refusal{APIStatus::ERRORS_PROFILECARD_ALREADYLIKE};
  likes.Set(NumberText(call.Me().id), call.now);
  return {};
}

// Those who no longer exist are already gone from the likes when the object has been made.
JsonNode ReceivedLikes(Call& call) {
  JsonNode users = JsonNode::Array();
  for (const JsonMember& like : ProfileCards(call, call.Me().id).Kept()["likes"].Members())
    users.Add(PersonJson(call, ReadNumber<std::int64_t>(like.Key())).Set("like_receive_time", like.value));
  return JsonNode::Object({{"like_receive", users}});
}

JsonNode ShowLikes(Call& call) {
  JsonNode kept = ProfileCards(call, call.Me().id).Kept();
  // Only the presence of the member counts, not its value, so showing likes means removing it.
  kept.Remove("hides_likes");
  if (!call.Flag("like_show")) kept.Set("hides_likes", true);
  return {};
}

}  // namespace

// The owner is taken from the record, the viewer is the caller: he decides whether a hidden number
// of likes is told and whether `already_like` is set.
JsonNode ProfileCardsOf(Call& call, const JsonNode& user) {
  return ProfileCards(call, ReadNumber<std::int64_t>(user["user_id"].Value())).Cards(user, call.Me().id);
}

// The badge is the number of boxes not yet opened. Without likes their latest time is 0.
JsonNode ProfileCardNews(Call& call) {
  const JsonNode kept = ProfileCards(call, call.Me().id).Kept();
  double latestLike = 0;
  for (const JsonMember& like : kept["likes"].Members())
    latestLike = std::max(latestLike, ReadNumber<double>(like.value.Value()));
  return JsonNode::Object({{"badge", static_cast<int>(kept["boxes"].Count())},
                           {"profile_card_item_latest_time", call.Me().joinTime},
                           {"like_receive_latest_time", latestLike}});
}

// The objects are made and dropped at once: it is the constructor that clears away the likes of
// those who are gone.
void UpdateLikes(Call& call) {
  for (const std::string& owner : call.store.Keys("document profilecards"))
    ProfileCards(call, ReadNumber<std::int64_t>(owner));
}

// The gift is noted once, however many boxes it has, while each box gets its own entry and name. A
// count of 0 or less adds no box.
void GiveProfileCardBoxes(Call& call, std::string_view boxId, std::int64_t count) {
  ProfileCards mine(call, call.Me().id);
  call.NoteGiven("profile_card_box", JsonNode::Object({{"box_id", boxId}}));
  for (; count > 0; --count) mine.AddBox(JsonNode(boxId));
}

void AddProfileCardRoutes(Routes& routes) {
  routes["/profilecard/list"] = {CardList};
  routes["/profilecard/setmain"] = {SetMain};
  // One route for each skin, all by SetSkin. The view may be captured because it points to a
  // literal, which lives as long as the program.
  for (const std::string_view skin : SKINS)
    routes["/profilecard/set" + std::string(skin)] = {[skin](Call& call) { return SetSkin(call, std::string(skin)); }};
  routes["/profilecard/setchara"] = {SetChara};
  routes["/profilecard/panel"] = {PanelOfCard};
  routes["/profilecard/setpanel"] = {SetPanel};
  routes["/profilecard/itemlist"] = {[](Call& call) { return ProfileCards(call, call.Me().id).Items(); }};
  routes["/profilecard/boxlist"] = {BoxList};
  routes["/profilecard/boxopen"] = {OpenBox};
  routes["/profilecard/itemsale"] = {SellItems};
  routes["/skincoinshop/top"] = {ShopTop};
  routes["/skincoinshop/goodslist"] = {ShopGoods};
  routes["/skincoinshop/buygoods"] = {BuyGoods};
  routes["/profilecard/like"] = {Like};
  routes["/profilecard/likereceivelist"] = {ReceivedLikes};
  routes["/member/setlikeshow"] = {ShowLikes};
}

}  // namespace standin
