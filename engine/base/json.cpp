#include "engine/base/json.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <limits>
#include <memory>
#include <new>
#include <vector>

#include "engine/base/json_text.h"
#include "engine/base/number_text.h"

namespace engine {
namespace {

constexpr std::size_t DEEPEST_JSON = 512;
constexpr std::size_t MOST_WITHOUT_INDEX = 16;  // members that are looked through one by one

std::uint32_t HashOf(std::string_view text) {
  std::uint64_t hash = text.size() * 0x9E3779B97F4A7C15;
  const char* at = text.data();
  std::size_t rest = text.size();
  for (; rest >= 8; at += 8, rest -= 8) {
    std::uint64_t bytes;
    std::memcpy(&bytes, at, 8);
    hash = (hash ^ bytes) * 0xD6E8FEB86659FD93;
    hash ^= hash >> 32;
  }
  std::uint64_t bytes = 0;
  if (rest > 0) std::memcpy(&bytes, at, rest);
  hash = (hash ^ bytes) * 0xD6E8FEB86659FD93;
  return static_cast<std::uint32_t>(hash ^ (hash >> 32));
}

std::string PositionText(std::size_t position) {
  return " (byte " + NumberText(position) + ")";
}

}  // namespace

JsonError::JsonError(const std::string& what, std::size_t position)
    : std::runtime_error(what + PositionText(position)), position_(position) {}

struct JsonNode::Node {
  explicit Node(JsonKind nodeKind) : kind(nodeKind) {}

  std::atomic<std::uint32_t> references{1};
  const JsonKind kind;
};

// The characters follow the node. Scalars of a parsed text stand side by side in blocks; a block lives until its last
// scalar is gone.
struct JsonNode::Scalar : Node {
  struct Block {
    std::atomic<std::uint32_t> uses;
  };

  static std::size_t SizeFor(std::string_view text) { return (sizeof(Scalar) + text.size() + 3) / 4 * 4; }

  static Scalar* Make(JsonKind kind, std::string_view text, std::uint32_t hash = 0) {
    if (text.size() > std::numeric_limits<std::uint32_t>::max())
      throw std::length_error("The text is too long for JSON.");
    return new (::operator new(SizeFor(text))) Scalar(kind, text, hash, 0);
  }

  Scalar(JsonKind kind, std::string_view text, std::uint32_t keyHash, std::uint32_t distance)
      : Node(kind), size(static_cast<std::uint32_t>(text.size())), hash(keyHash), distanceToBlock(distance) {
    if (!text.empty()) std::memcpy(static_cast<void*>(this + 1), text.data(), text.size());
  }

  void Free() {
    if (distanceToBlock == 0) return ::operator delete(this);
    auto* block = reinterpret_cast<Block*>(reinterpret_cast<char*>(this) - distanceToBlock);
    if (block->uses.fetch_sub(1, std::memory_order_acq_rel) == 1) ::operator delete(block);
  }

  std::string_view Text() const { return {reinterpret_cast<const char*>(this + 1), size}; }

  const std::uint32_t size;
  const std::uint32_t hash;             // of member names only
  const std::uint32_t distanceToBlock;  // 0 for a scalar on its own
};

struct JsonNode::ArrayNode : Node {
  ArrayNode() : Node(JsonKind::Array) {}
  std::vector<JsonNode> items;
};

struct JsonNode::ObjectNode : Node {
  ObjectNode() : Node(JsonKind::Object) {}

  static std::uint32_t HashOfKey(const JsonNode& key) { return static_cast<const Scalar*>(key.node_)->hash; }
  static const Scalar& KeyOf(const JsonMember& member) { return static_cast<const Scalar&>(*member.key.node_); }

  static bool IsKey(const JsonMember& member, std::string_view key, std::uint32_t hash) {
    const Scalar& own = KeyOf(member);
    return own.hash == hash && own.Text() == key;
  }

  // The position of a member, or the number of members.
  std::size_t Find(std::string_view key, std::uint32_t hash) const {
    if (slots.empty()) {
      std::size_t i = 0;
      while (i < members.size() && !IsKey(members[i], key, hash)) ++i;
      return i;
    }
    for (std::size_t slot = hash & (slots.size() - 1); slots[slot]; slot = (slot + 1) & (slots.size() - 1)) {
      if (IsKey(members[slots[slot] - 1], key, hash)) return slots[slot] - 1;
    }
    return members.size();
  }

  void Add(JsonMember member) {
    members.push_back(std::move(member));
    if (members.size() <= MOST_WITHOUT_INDEX) return;
    if (members.size() * 2 > slots.size())
      Index();
    else
      Enter(members.size() - 1);
  }

  void Remove(std::size_t position) {
    members.erase(members.begin() + static_cast<std::ptrdiff_t>(position));
    if (!slots.empty()) Index();
  }

  std::vector<JsonMember> members;

 private:
  void Index() {
    slots.clear();
    if (members.size() <= MOST_WITHOUT_INDEX) return;
    std::size_t size = 64;
    while (size < members.size() * 4) size *= 2;
    slots.resize(size);
    for (std::size_t i = 0; i < members.size(); ++i) Enter(i);
  }

  void Enter(std::size_t position) {
    std::size_t slot = KeyOf(members[position]).hash & (slots.size() - 1);
    while (slots[slot]) slot = (slot + 1) & (slots.size() - 1);
    slots[slot] = static_cast<std::uint32_t>(position + 1);
  }

  // A hash table over `members`: positions from 1 on, 0 for a free slot. Kept up to date by changes, never by reads, so
  // that several threads may read.
  std::vector<std::uint32_t> slots;
};

void JsonNode::Hold() const noexcept {
  node_->references.fetch_add(1, std::memory_order_relaxed);
}

void JsonNode::Release() noexcept {
  if (node_->references.load(std::memory_order_acquire) != 1 &&
      node_->references.fetch_sub(1, std::memory_order_acq_rel) != 1) {
    return;
  }
  switch (node_->kind) {
    case JsonKind::Array:
      delete static_cast<ArrayNode*>(node_);
      break;
    case JsonKind::Object:
      delete static_cast<ObjectNode*>(node_);
      break;
    default:
      static_cast<Scalar*>(node_)->Free();
  }
}

JsonNode::JsonNode(std::string_view text) : node_(Scalar::Make(JsonKind::String, text)) {}
JsonNode::JsonNode(bool value) : node_(Scalar::Make(JsonKind::Boolean, value ? "true" : "false")) {}
JsonNode::JsonNode(long long value) : JsonNode(Number(NumberText(value))) {}
JsonNode::JsonNode(unsigned long long value) : JsonNode(Number(NumberText(value))) {}
JsonNode::JsonNode(float value) : JsonNode(Number(NumberText(value))) {}
JsonNode::JsonNode(double value) : JsonNode(Number(NumberText(value))) {}

JsonNode JsonNode::Null() {
  return JsonNode(Scalar::Make(JsonKind::Null, "null"));
}
JsonNode JsonNode::Number(std::string_view digits) {
  return JsonNode(Scalar::Make(JsonKind::Number, digits));
}

JsonNode JsonNode::Array(std::initializer_list<JsonNode> items) {
  JsonNode array(new ArrayNode);
  for (const JsonNode& item : items) array.Add(item);
  return array;
}

JsonNode JsonNode::Object(std::initializer_list<std::pair<std::string_view, JsonNode>> members) {
  JsonNode object(new ObjectNode);
  for (const auto& [key, value] : members) object.Set(key, value);
  return object;
}

JsonKind JsonNode::Kind() const {
  return node_ ? node_->kind : JsonKind::Missing;
}

std::string_view JsonNode::Value() const& {
  return node_ && !IsContainer() ? static_cast<const Scalar*>(node_)->Text() : std::string_view();
}

namespace {
constinit const JsonNode kMissing;
}

const JsonNode& JsonNode::operator[](std::string_view key) const& {
  if (Kind() != JsonKind::Object) return kMissing;
  const auto& object = static_cast<const ObjectNode&>(*node_);
  std::size_t position = object.Find(key, HashOf(key));
  return position < object.members.size() ? object.members[position].value : kMissing;
}

const JsonNode& JsonNode::operator[](std::size_t index) const& {
  std::span<const JsonNode> items = Items();
  return index < items.size() ? items[index] : kMissing;
}

std::size_t JsonNode::Count() const {
  return Kind() == JsonKind::Object ? Members().size() : Items().size();
}

std::span<const JsonNode> JsonNode::Items() const& {
  if (Kind() != JsonKind::Array) return {};
  return static_cast<const ArrayNode*>(node_)->items;
}

std::span<const JsonMember> JsonNode::Members() const& {
  if (Kind() != JsonKind::Object) return {};
  return static_cast<const ObjectNode*>(node_)->members;
}

std::vector<JsonNode> JsonNode::Items() && {
  std::span<const JsonNode> items = Items();
  return {items.begin(), items.end()};
}

std::vector<JsonMember> JsonNode::Members() && {
  std::span<const JsonMember> members = Members();
  return {members.begin(), members.end()};
}

JsonNode& JsonNode::Set(std::string_view key, JsonNode value) {
  if (Kind() != JsonKind::Object) throw std::logic_error("Only a JSON object has members to set.");
  if (value == nullptr) {
    Remove(key);
    return *this;
  }
  auto& object = static_cast<ObjectNode&>(*node_);
  std::uint32_t hash = HashOf(key);
  std::size_t position = object.Find(key, hash);
  if (position < object.members.size())
    object.members[position].value = std::move(value);
  else
    object.Add({JsonNode(Scalar::Make(JsonKind::String, key, hash)), std::move(value)});
  return *this;
}

JsonNode& JsonNode::Set(std::size_t index, JsonNode value) {
  if (index >= Items().size()) throw std::logic_error("There is no such item in this JSON node.");
  static_cast<ArrayNode*>(node_)->items[index] = value == nullptr ? Null() : std::move(value);
  return *this;
}

JsonNode& JsonNode::Add(JsonNode value) {
  if (Kind() != JsonKind::Array) throw std::logic_error("Only a JSON array takes items.");
  static_cast<ArrayNode*>(node_)->items.push_back(value == nullptr ? Null() : std::move(value));
  return *this;
}

bool JsonNode::Remove(std::string_view key) {
  if (Kind() != JsonKind::Object) return false;
  auto& object = static_cast<ObjectNode&>(*node_);
  std::size_t position = object.Find(key, HashOf(key));
  if (position == object.members.size()) return false;
  object.Remove(position);
  return true;
}

void JsonNode::Remove(std::size_t index) {
  if (index >= Items().size()) throw std::logic_error("There is no such item in this JSON node.");
  auto& items = static_cast<ArrayNode*>(node_)->items;
  items.erase(items.begin() + static_cast<std::ptrdiff_t>(index));
}

JsonNode JsonNode::Clone() const {
  if (!IsContainer()) return *this;
  if (Kind() == JsonKind::Array) {
    auto* array = new ArrayNode;
    JsonNode clone(array);
    array->items.reserve(Items().size());
    for (const JsonNode& item : Items()) array->items.push_back(item.Clone());
    return clone;
  }
  auto* object = new ObjectNode;
  JsonNode clone(object);
  object->members.reserve(Members().size());
  for (const JsonMember& member : Members()) object->Add({member.key, member.value.Clone()});
  return clone;
}

// Makes trees of tokens. Member names that return again and again, as in lists of records, share one node.
class JsonBuilder {
 public:
  JsonBuilder(std::string_view text, const std::vector<JsonToken>& tokens, bool dropsEmptyTexts)
      : text_(text),
        tokens_(tokens),
        dropsEmptyTexts_(dropsEmptyTexts),
        blockSize_(std::min(kBlockSize, sizeof(JsonNode::Scalar::Block) + text.size() +
                                            tokens.size() * (sizeof(JsonNode::Scalar) + 3))) {}
  JsonBuilder(const JsonBuilder&) = delete;
  ~JsonBuilder() { CloseBlock(); }

  JsonNode Build(std::uint32_t at) {
    const JsonToken& token = tokens_[at];
    if (token.kind == JsonKind::Array) return BuildArray(at);
    if (token.kind == JsonKind::Object) return BuildObject(at);
    return BuildScalar(token.kind, TokenText(text_, token, buffer_), 0);
  }

 private:
  static constexpr std::size_t kBlockSize = 8192;
  static constexpr std::uint32_t kOpen = 1u << 31;  // uses of a block that is still being filled

  JsonNode BuildScalar(JsonKind kind, std::string_view text, std::uint32_t hash) {
    std::size_t size = JsonNode::Scalar::SizeFor(text);
    if (size > kBlockSize / 8 || size + sizeof(JsonNode::Scalar::Block) > blockSize_)
      return JsonNode(JsonNode::Scalar::Make(kind, text, hash));
    if (!block_ || blockEnd_ + size > blockSize_) {
      CloseBlock();
      block_ = new (::operator new(blockSize_)) JsonNode::Scalar::Block{kOpen};
      blockEnd_ = sizeof(JsonNode::Scalar::Block);
    }
    auto* place = reinterpret_cast<char*>(block_) + blockEnd_;
    JsonNode node(new (place) JsonNode::Scalar(kind, text, hash, static_cast<std::uint32_t>(blockEnd_)));
    blockEnd_ += size;
    ++blockCount_;
    return node;
  }

  void CloseBlock() {
    std::uint32_t surplus = kOpen - std::exchange(blockCount_, 0);
    if (block_ && block_->uses.fetch_sub(surplus, std::memory_order_acq_rel) == surplus) ::operator delete(block_);
    block_ = nullptr;
  }

  JsonNode BuildArray(std::uint32_t at) {
    auto* array = new JsonNode::ArrayNode;
    JsonNode node(array);
    array->items.reserve(tokens_[at].Count());
    for (std::uint32_t item = at + 1; item < tokens_[at].End(); item = NextToken(tokens_, item)) {
      array->items.push_back(Build(item));
    }
    return node;
  }

  JsonNode BuildObject(std::uint32_t at) {
    auto* object = new JsonNode::ObjectNode;
    JsonNode node(object);
    object->members.reserve(tokens_[at].Count());
    std::uint64_t seen = 0;  // a bit for each name's hash, to rule out most repetitions
    for (std::uint32_t name = at + 1; name < tokens_[at].End(); name = NextToken(tokens_, name + 1)) {
      const JsonToken& value = tokens_[name + 1];
      if (dropsEmptyTexts_ && value.kind == JsonKind::String && value.length == 0) continue;
      JsonNode key = BuildKey(tokens_[name]);
      std::uint32_t hash = JsonNode::ObjectNode::HashOfKey(key);
      std::uint64_t bit = std::uint64_t{1} << (hash >> 26);
      std::size_t position = seen & bit ? object->Find(key.Value(), hash) : object->members.size();
      seen |= bit;
      JsonNode built = Build(name + 1);
      if (position < object->members.size())
        object->members[position].value = std::move(built);
      else
        object->Add({std::move(key), std::move(built)});
    }
    return node;
  }

  JsonNode BuildKey(const JsonToken& token) {
    std::string_view text = TokenText(text_, token, buffer_);
    std::uint32_t hash = HashOf(text);
    JsonNode& shared = keys_[hash % keys_.size()];
    if (shared == nullptr || shared.Value() != text) shared = BuildScalar(JsonKind::String, text, hash);
    // No other thread knows the node yet: one more use needs no locked addition, which would take longer than the rest.
    std::atomic<std::uint32_t>& references = shared.node_->references;
    references.store(references.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed);
    return JsonNode(shared.node_);
  }

  std::string_view text_;
  const std::vector<JsonToken>& tokens_;
  const bool dropsEmptyTexts_;
  const std::size_t blockSize_;  // a small text gets no more than it can fill
  std::string buffer_;
  JsonNode::Scalar::Block* block_ = nullptr;
  std::size_t blockEnd_ = 0;
  std::uint32_t blockCount_ = 0;
  std::array<JsonNode, 256> keys_;
};

JsonNode JsonNode::Parse(std::string_view text) {
  std::vector<JsonToken> tokens = ScanJson(text, DEEPEST_JSON);
  return JsonBuilder(text, tokens, true).Build(0);
}

JsonNode TreeOfTokens(std::string_view text, const std::vector<JsonToken>& tokens, std::uint32_t at) {
  return JsonBuilder(text, tokens, false).Build(at);
}

std::string JsonNode::Write(JsonScalars scalars) const {
  std::string out;
  AppendJsonNode(out, *this, scalars);
  return out;
}

void AppendJsonNode(std::string& out, const JsonNode& node, JsonScalars scalars) {
  switch (node.Kind()) {
    case JsonKind::Missing:
      out += "null";
      break;
    case JsonKind::Array: {
      out += '[';
      for (const JsonNode& item : node.Items()) {
        AppendJsonNode(out, item, scalars);
        out += ',';
      }
      if (out.back() == ',')
        out.back() = ']';
      else
        out += ']';
      break;
    }
    case JsonKind::Object: {
      out += '{';
      for (const JsonMember& member : node.Members()) {
        AppendJsonString(out, member.Key());
        out += ':';
        AppendJsonNode(out, member.value, scalars);
        out += ',';
      }
      if (out.back() == ',')
        out.back() = '}';
      else
        out += '}';
      break;
    }
    default:
      if (scalars == JsonScalars::Quoted || node.Kind() == JsonKind::String)
        AppendJsonString(out, node.Value());
      else
        out += node.Value();
  }
}

}  // namespace engine
