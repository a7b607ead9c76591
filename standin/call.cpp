#include "standin/call.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/crypt.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/record_text.h"
#include "standin/rivals.h"

namespace standin {
namespace {

// Adds what that list does not tell yet.
void AddMissing(JsonNode list, const JsonNode& items, const std::string& id) {
  for (const JsonNode& item : items.Items()) {
    const auto isSame = [&](const JsonNode& told) { return told[id].Value() == item[id].Value(); };
    if (std::ranges::none_of(list.Items(), isSame)) list.Add(item);
  }
}

}  // namespace

Player& Call::Me() {
  if (!me_) throw Refusal{APIStatus::ERRORS_SESSION_INVALID};
  return *me_;
}

std::string Records::StoredDocument(const std::string& feature, std::int64_t id) {
  return store.Get("document " + feature, NumberText(id)).value_or("{}");
}

JsonNode Records::DocumentOf(const std::string& feature, std::int64_t id) {
  Document& document = documents_[{feature, id}];
  // A document has one form per call. As JSON and as a record it would exist twice, and saving one
  // would lose the changes in the other.
  if (document.record) throw std::logic_error(feature + " is kept as a record.");
  if (!document.json) document.json = JsonNode::Parse(document.stored = StoredDocument(feature, id));
  return document.json;
}

void* Records::FindRecord(const std::string& feature, std::int64_t id, const ValueType& type,
                          const std::function<std::shared_ptr<void>()>& make) {
  Document& document = documents_[{feature, id}];
  if (document.json || (document.type && document.type != &type))
    throw std::logic_error(feature + " is kept in another way.");
  if (!document.record) {
    std::shared_ptr<void> record = make();
    ReadRecord(JsonNode::Parse(StoredDocument(feature, id)), record.get(), type);
    document.record = std::move(record);
    document.type = &type;
    document.stored = document.Write();  // what the text lacked is no change
  }
  return document.record.get();
}

std::string Records::Document::Write() const {
  return record ? WriteRecord(record.get(), *type, nullptr) : json.Write(JsonScalars::Typed);
}

Player* Records::Find(std::int64_t id) {
  if (const auto known = players_.find(id); known != players_.end()) return &known->second;
  const std::optional<std::string> stored = store.Get("player", NumberText(id));
  if (!stored) return nullptr;
  Player& player = players_[id] = ReadMessagePack<Player>(BytesOf(*stored));
  // Runs once per load, since a player already known has returned above.
  player.RecoverStamina(requestTime);
  return &player;
}

Player& Records::Get(std::int64_t id) {
  Player* player = Find(id);
  if (!player) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  return *player;
}

bool Records::Exists(std::int64_t id) {
  return players_.contains(id) || Rivals::Has(catalog, id) || store.Get("player", NumberText(id));
}

JsonNode Records::Existing(const JsonNode& people) {
  JsonNode existing = JsonNode::Array();
  for (const JsonNode& person : people.Items()) {
    // The list may hold objects with an id or bare ids.
    const JsonNode& id = person.Has("id") ? person["id"] : person;
    if (Exists(ReadNumber<std::int64_t>(id.Value()))) existing.Add(person);
  }
  return existing;
}

Player& Call::Add(Player player) {
  const std::int64_t id = player.id;
  return players_[id] = std::move(player);
}

void Call::Delete(std::int64_t id) {
  if (const Player* player = Find(id)) store.Put("deleted uqid", player->uqId, "");
  // me_ may point at the entry erased next; set to null, it makes Me refuse instead.
  if (me_ && me_->id == id) me_ = nullptr;
  players_.erase(id);
  // Otherwise Save would write the deleted player's documents again.
  std::erase_if(documents_, [id](const auto& document) { return document.first.second == id; });
  store.EraseAllOf(NumberText(id));
}

void Call::SetCaller(Player& player) {
  me_ = &player;
  before_ = player;
}

JsonNode Call::Changes() {
  JsonNode changes = Me().ChangesSince(before_.value(), catalog);
  // A noted list replaces one of the same name that ChangesSince has found.
  for (const JsonMember& list : given_.Members()) changes.Set(list.Key(), list.value.Clone());
  return changes;
}

void Call::NoteGiven(std::string_view list, const JsonNode& item) {
  if (!given_.Has(list)) given_.Set(list, JsonNode::Array());
  JsonNode(given_[list]).Add(item);
}

void Call::Tell(const Gains& earlier) {
  // The copy for comparison is altered and not the player, so gains taken out of it show up as
  // changes in the answer.
  before_ = earlier.Without(before_.value());
}

JsonNode Call::WithChanges(const JsonNode& answer) {
  const JsonNode changes = me_ ? Changes() : JsonNode::Object();
  if (changes.Count() == 0) return answer;
  JsonNode whole = answer.Clone();
  for (const JsonMember& change : changes.Members()) {
    const std::string key(change.Key());
    // What the answer already tells in a list stays, and only missing entries are added: those of
    // card are matched by card_uqid, those of another key by that key with _id. Where the answer
    // has no list, the change is set in its place.
    if (whole[key].Kind() == JsonKind::Array)
      AddMissing(whole[key], change.value, key + (key == "card" ? "_uqid" : "_id"));
    else
      whole.Set(key, change.value);
  }
  return whole;
}

std::vector<std::int64_t> Call::ChangedOthers() const {
  std::vector<std::int64_t> ids;
  for (const auto& [place, document] : documents_) {
    const std::int64_t id = place.second;
    const bool isOther = !me_ || id != me_->id;
    // Compares the texts as Save does, so this has to be asked before Save, which makes them
    // equal.
    if (isOther && std::ranges::count(ids, id) == 0 && document.Write() != document.stored) ids.push_back(id);
  }
  return ids;
}

void Call::Save() {
  // Players are written whether they have changed or not, documents only when their text differs.
  for (const auto& [id, player] : players_) store.Put("player", NumberText(id), TextOf(WriteMessagePack(player)));
  for (auto& [place, document] : documents_) {
    std::string text = document.Write();
    if (text == document.stored) continue;
    store.Put("document " + place.first, NumberText(place.second), text);
    document.stored = std::move(text);
  }
}

AsPlayer::AsPlayer(Call& call, Player& player)
    : call_(call), me_(call.me_), before_(std::move(call.before_)), given_(call.given_) {
  // The old state is kept by the initialisers above, before SetCaller overwrites it. A fresh
  // given_ keeps this player's notes apart from those of the caller before him.
  call.SetCaller(player);
  call.given_ = JsonNode::Object();
}

AsPlayer::~AsPlayer() {
  call_.me_ = me_;
  call_.before_ = before_;
  call_.given_ = given_;
}

}  // namespace standin
