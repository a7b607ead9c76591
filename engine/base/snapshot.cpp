/*
 * Turns a graph of objects into JSON text and back by walking descriptions of their types. A class
 * names its members to a visitor; the writer and the reader are two such visitors. The writer goes
 * through the graph once, numbers objects by address and checks at the end that whatever
 * non-owning pointers lead to was stored. The reader works on the tokens of the text and fills
 * values in place. It sets non-owning pointers once the root has been read, and runs the steps
 * that classes left for the end after that.
 */
#include "engine/base/snapshot.h"

#include <atomic>
#include <charconv>
#include <cstdint>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/json_text.h"
#include "engine/base/number_text.h"
#include "engine/base/stored_values.h"

namespace engine {

const DescribedTypes::Entry* DescribedTypes::Find(std::string_view tag) const {
  auto found = byTag_.find(tag);
  return found == byTag_.end() ? nullptr : found->second.get();
}

const DescribedTypes::Entry* DescribedTypes::Find(const std::type_info& type) const {
  auto found = byType_.find(type);
  return found == byType_.end() ? nullptr : found->second.get();
}

DescribedTypes& DescribedTypes::Add(const std::type_info& type, Entry entry) {
  // Both maps hold this one entry. The keys of byTag_ are views of its tag, so it must stay on the
  // heap, unchanged, for as long as the table lives.
  auto shared = std::make_shared<const Entry>(std::move(entry));
  if (!byType_.emplace(type, shared).second || !byTag_.emplace(shared->tag, shared).second) {
    throw std::logic_error("The type '" + shared->tag + "' is in the table already.");
  }
  return *this;
}

namespace {

constexpr std::size_t DEEPEST_SNAPSHOT = 1000;  // of the text's JSON

// --- Writing

// The ids of objects by where they are. An object and its first member share an address, so the class counts too.
class ObjectIds {
 public:
  struct Entry {
    const void* object = nullptr;
    std::uint32_t type = 0;  // tells classes at one address apart
    std::uint32_t id : 31 = 0;
    std::uint32_t isStored : 1 = false;
  };

  // Good until the next call.
  Entry& Get(const void* object, const void* type) {
    // Grows before the search, since growing moves the entries: 4096 slots double once 3072 are
    // taken. Some slot must stay free, because Slot stops only at a match or a free one.
    if (count_ * 4 >= slots_.size() * 3) Grow();
    Entry& entry = Slot(object, static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(type)));
    if (!entry.object) {
      entry.object = object;
      entry.type = static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(type));
      entry.id = NewId();
      ++count_;
    }
    return entry;
  }

  // Ids begin at 1 because the reader takes 0 for no id. Maps draw theirs here without an entry.
  std::uint32_t NewId() { return ++lastId_; }

 private:
  Entry& Slot(const void* object, std::uint32_t type) {
    // Alignment leaves the lowest bits of addresses alike, so the slot comes from bit 32 of the
    // product upwards. The mask needs a table whose size is a power of two; past the last slot the
    // search goes on at 0.
    std::uint64_t hash = (reinterpret_cast<std::uintptr_t>(object) + type) * 0x9E3779B97F4A7C15;
    std::size_t slot = hash >> 32 & (slots_.size() - 1);
    while (slots_[slot].object && (slots_[slot].object != object || slots_[slot].type != type)) {
      slot = (slot + 1) & (slots_.size() - 1);
    }
    return slots_[slot];
  }

  void Grow() {
    std::vector<Entry> old(slots_.size() * 2);
    old.swap(slots_);
    for (const Entry& entry : old) {
      if (entry.object) Slot(entry.object, entry.type) = entry;
    }
  }

  std::vector<Entry> slots_ = std::vector<Entry>(4096);
  std::size_t count_ = 0;
  std::uint32_t lastId_ = 0;
};

// One writer makes one text, as Write moves out_ away. Describing an object calls Visit for its
// members, Visit calls WriteValue, and that describes parts and owned objects in turn.
class SnapshotWriter final : public Members {
 public:
  explicit SnapshotWriter(const DescribedTypes& types) : types_(types) { out_.reserve(usualSize); }

  std::string Write(void* root, const ValueType& type) {
    WriteValue(root, type);
    // An owner may come after a pointer to its object, so this can be judged only when the whole
    // graph is written. The key is the one that WritePointer used.
    for (const Awaited& awaited : awaited_) {
      if (ids_.Get(awaited.object, awaited.type).isStored) continue;
      throw std::logic_error("A pointer leads to a " + std::string(awaited.name) +
                             " that nothing in the snapshot owns.");
    }
    usualSize = out_.size() + out_.size() / 8;
    return std::move(out_);
  }

 private:
  void Visit(std::string_view name, void* value, const ValueType& type, bool) override {
    if (IsEmptyValue(value, type)) return;
    // The comma may stand first because OpenObject has already written two members. The name goes
    // in unescaped, so it must hold no quotes or backslashes.
    out_ += ",\"";
    out_ += name;
    out_ += "\":";
    WriteValue(value, type);
  }

  // Leaves nothing out, unlike Visit: elements of lists and values of maps need their place, so a
  // null pointer there becomes null and a zero 0.
  void WriteValue(void* value, const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        void* held = optional.get(value);
        return held ? WriteValue(held, *optional.element) : WriteNull();
      }
      case ValueKind::List:
        return WriteList(value, static_cast<const ListType&>(type));
      case ValueKind::Map:
        return WriteMap(value, static_cast<const MapType&>(type));
      case ValueKind::Object:
        return WriteHeld(value, static_cast<const ObjectType&>(type));
      case ValueKind::Pointer:
        return WritePointer(value, static_cast<const PointerType&>(type));
      default:
        return AppendScalar(out_, value, type);
    }
  }

  // Writing stops where reading would.
  struct Nesting {
    Nesting(SnapshotWriter& owner, std::size_t count) : writer(owner), levels(count) {
      writer.depth_ += levels;
      if (writer.depth_ > DEEPEST_SNAPSHOT)
        throw std::logic_error("The objects of a snapshot hold each other too deeply.");
    }
    ~Nesting() { writer.depth_ -= levels; }

    SnapshotWriter& writer;
    // Counted in JSON brackets: an object or a map takes one, a list two, for its own object and
    // the array inside. An object with a list of objects reaches 1 + 2 + 1 = 4.
    std::size_t levels;
  };

  void WriteNull() { out_ += "null"; }

  struct ListPlace {
    SnapshotWriter& writer;
    const ValueType& element;
  };

  void WriteList(void* list, const ListType& type) {
    Nesting nesting(*this, 2);
    out_ += R"({"$type":"list","$values":[)";
    ListPlace place{*this, *type.element};
    type.each(list, &place, [](void* context, void* element) {
      auto& [writer, elementType] = *static_cast<ListPlace*>(context);
      writer.WriteValue(element, elementType);
      writer.out_ += ',';
    });
    Close(']');
    out_ += '}';
  }

  struct MapPlace {
    SnapshotWriter& writer;
    const MapType& type;
  };

  void WriteMap(void* map, const MapType& type) {
    Nesting nesting(*this, 1);
    OpenObject(ids_.NewId(), "map");
    MapPlace place{*this, type};
    type.each(map, &place, [](void* context, void* key, void* value) {
      auto& [writer, mapType] = *static_cast<MapPlace*>(context);
      writer.out_ += ',';
      AppendMapKey(writer.out_, key, *mapType.key);
      writer.out_ += ':';
      writer.WriteValue(value, *mapType.value);
    });
    out_ += '}';
  }

  // An object that is part of another one. Copies that share their content until one of them changes store it once
  // each: the second time it is an object of its own.
  void WriteHeld(void* object, const ObjectType& type) {
    // WritePointer uses the same keys, the Described address with null or the object's address
    // with its class, so that a pointer to this part finds its entry.
    ObjectIds::Entry& entry = type.described ? ids_.Get(type.described(object), nullptr) : ids_.Get(object, type.type);
    const std::uint32_t id = entry.isStored ? ids_.NewId() : entry.id;
    entry.isStored = true;
    WriteObject(id, type.name, object, type.describe);
  }

  // Id and address are taken out before the members are written: nested objects may grow the table
  // and leave `entry` dangling.
  void WritePlain(ObjectIds::Entry& entry, const ObjectType& type) {
    entry.isStored = true;
    WriteObject(entry.id, type.name, const_cast<void*>(entry.object), type.describe);
  }

  // An owner writes the whole object if nothing has stored it yet, and a reference otherwise. A
  // pointer that does not own writes references only.
  void WritePointer(void* pointer, const PointerType& type) {
    void* object = type.get(pointer);
    if (!object) return WriteNull();
    Described* described = nullptr;
    if (!type.target && !(described = type.described(object))) {
      throw std::logic_error("A snapshot holds a class with virtual functions that does not derive from Described.");
    }
    // Pointers to different bases of one object can hold different addresses; going by its
    // Described part gives them one entry.
    const void* place = described ? described : object;
    const void* classKey = described ? nullptr : type.target->type;
    ObjectIds::Entry& entry = ids_.Get(place, classKey);
    bool isOwner = type.ownership == PointerType::Shared || type.ownership == PointerType::Unique;
    // The id is settled before the body exists: if the object gets 7 here, its owner later writes
    // the body under the id 7. Write checks that this happened.
    if (!isOwner && !entry.isStored) {
      awaited_.push_back({place, classKey, described ? typeid(*described).name() : type.target->name});
    }
    if (!isOwner || entry.isStored) {
      out_ += R"({"$ref":")";
      AppendId(entry.id);
      out_ += "\"}";
    } else if (described) {
      // Set before the members are written, so that a child leading back here gets a reference;
      // otherwise a ring of owners would run into the depth limit.
      entry.isStored = true;
      WriteObject(entry.id, TagOf(*described), described,
                  [](void* base, Members& m) { static_cast<Described*>(base)->Describe(m); });
    } else {
      WritePlain(entry, *type.target);
    }
  }

  std::string_view TagOf(const Described& object) const {
    const DescribedTypes::Entry* entry = types_.Find(typeid(object));
    if (entry) return entry->tag;
    throw std::logic_error(std::string("The table of described types lacks ") + typeid(object).name() + ".");
  }

  void WriteObject(std::uint32_t id, std::string_view tag, void* object, void (*describe)(void*, Members&)) {
    Nesting nesting(*this, 1);
    OpenObject(id, tag);
    describe(object, *this);
    out_ += '}';
  }

  void OpenObject(std::uint32_t id, std::string_view tag) {
    out_ += R"({"$id":")";
    AppendId(id);
    out_ += R"(","$type":")";
    out_ += tag;
    out_ += '"';
  }

  void AppendId(std::uint32_t id) {
    char buffer[12];
    out_.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, id).ptr);
  }

  // Elements leave a comma behind them: "[1,2," becomes "[1,2]", while the "[" of an empty list
  // just gets its bracket.
  void Close(char bracket) {
    if (out_.back() == ',')
      out_.back() = bracket;
    else
      out_ += bracket;
  }

  // What a pointer leads to before its owner has stored it.
  struct Awaited {
    const void* object;
    const void* type;
    std::string_view name;
  };

  // A battle is stored after each action and hardly grows: what its last text took will do for the next.
  static inline std::atomic<std::size_t> usualSize = 1 << 16;

  const DescribedTypes& types_;
  std::string out_;
  ObjectIds ids_;
  std::vector<Awaited> awaited_;
  std::size_t depth_ = 0;
};

// --- Reading

class SnapshotReader final : public Members {
 public:
  SnapshotReader(std::string_view text, const DescribedTypes& types)
      : text_(text), types_(types), tokens_(ScanJson(text, DEEPEST_SNAPSHOT)) {}

  void Read(void* root, const ValueType& type) {
    ReadValue(root, type, 0);
    // By now all objects of the text are known, so references may lead forwards as well as back.
    // For an id that no object carried, ObjectOf gives an empty entry, which shows the gap.
    for (const LatePointer& late : latePointers_) {
      const StoredObject& object = ObjectOf(late.id);
      if (!object.described && !object.object)
        Fail("it refers to the object " + NumberText(late.id) + " that it lacks");
      if (!late.type->set(late.pointer, object)) FailClass(late.id);
    }
    // These come last so that they find the late pointers set. They run in the order in which they
    // were added, and a step must not add another, as that may move the vector under the loop.
    for (const std::function<void()>& step : lastSteps_) step();
  }

  bool IsReading() const override { return true; }
  void AfterReading(std::function<void()> step) override { lastSteps_.push_back(std::move(step)); }

 private:
  // The members of the object that is being read; `next` is where the next one is expected.
  struct Frame {
    std::uint32_t begin = 0, end = 0, next = 0;
    std::uint64_t names = 0;
  };

  struct LatePointer {
    const PointerType* type;
    // The address of the pointer member itself, which has to stay where it is until Read sets it.
    void* pointer;
    std::uint32_t id;
  };

  [[noreturn]] static void Fail(const std::string& reason) {
    throw SnapshotError("The snapshot is damaged: " + reason + ".");
  }
  [[noreturn]] static void FailClass(std::uint32_t id) {
    Fail("the object " + NumberText(id) + " stands where its class does not fit");
  }

  void Visit(std::string_view name, void* value, const ValueType& type, bool) override {
    // 0 can mean absent because token 0 is the root and so never a member's value.
    std::uint32_t at = FindMember(name);
    if (at)
      ReadValue(value, type, at);
    else
      ReadMissing(value, type);
  }

  // The result may lie in buffer_, which all calls share: copy it if it must last beyond the next
  // call.
  std::string_view Text(std::uint32_t at) { return TokenText(text_, tokens_[at], buffer_); }
  std::string_view RawText(std::uint32_t at) const { return text_.substr(tokens_[at].begin, tokens_[at].length); }

  // The value of a member, or 0. Members come in the order in which their class names them, but need not.
  std::uint32_t FindMember(std::string_view name) {
    if (!(frame_.names & NameBit(name))) return 0;
    // Searches from the expected place to the end, then from the start up to that place. Where the
    // text keeps the class's order, the first comparison hits.
    std::uint32_t found = FindMember(name, frame_.next, frame_.end);
    if (!found) found = FindMember(name, frame_.begin, frame_.next);
    if (found) frame_.next = NextToken(tokens_, found);
    return found;
  }

  std::uint32_t FindMember(std::string_view name, std::uint32_t begin, std::uint32_t end) const {
    // `at` stands on names and at + 1 on their values. NextToken passes over a value with all it
    // holds, so names inside nested objects are not compared.
    for (std::uint32_t at = begin; at < end; at = NextToken(tokens_, at + 1)) {
      if (RawText(at) == name) return at + 1;
    }
    return 0;
  }

  // Most members of most objects are left out: one look at these bits tells for nearly all of them.
  static std::uint64_t NameBit(std::string_view name) {
    if (name.empty()) return 1;
    // For "id" the sum is 2 * 37 + 105 * 5 + 100 * 11 = 1699, and 1699 & 63 = 35, so its bit is
    // 35.
    return std::uint64_t{1} << ((name.size() * 37 + static_cast<unsigned char>(name.front()) * 5 +
                                 static_cast<unsigned char>(name.back()) * 11) &
                                63);
  }

  void ReadMissing(void* value, const ValueType& type) {
    if (type.kind != ValueKind::Object) return EmptyValue(value, type);
    // An object is emptied member by member: the fresh frame has no name bits, so each FindMember
    // gives 0 and Visit comes back here for every member.
    Frame outer = std::exchange(frame_, Frame());
    static_cast<const ObjectType&>(type).describe(value, *this);
    frame_ = outer;
  }

  void ReadValue(void* value, const ValueType& type, std::uint32_t at) {
    const JsonToken& token = tokens_[at];
    // Comes before the test for null, because a JsonNode takes any token as it is, null and
    // containers included.
    if (type.kind == ValueKind::Json) {
      *static_cast<JsonNode*>(value) = TreeOfTokens(text_, tokens_, at);
      return;
    }
    if (token.kind == JsonKind::Null) return ReadMissing(value, type);
    switch (type.kind) {
      case ValueKind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        return ReadValue(optional.emplace(value), *optional.element, at);
      }
      case ValueKind::List:
        return ReadList(value, static_cast<const ListType&>(type), at);
      case ValueKind::Map:
        return ReadMap(value, static_cast<const MapType&>(type), at);
      case ValueKind::Object:
        return ReadHeld(value, static_cast<const ObjectType&>(type), at);
      case ValueKind::Pointer:
        return ReadPointer(value, static_cast<const PointerType&>(type), at);
      default:
        if (token.IsContainer()) Fail("a list or object stands where a single value belongs");
        ReadScalar(Text(at), value, type);
    }
  }

  // What stands before an object's members.
  struct Head {
    std::uint32_t id = 0;   // 0 for none
    std::uint32_t ref = 0;  // 0 for an object with a body
    std::uint32_t tag = 0;  // the token, or 0
    std::uint32_t members = 0;
  };

  Head ReadHead(std::uint32_t at) {
    if (tokens_[at].kind != JsonKind::Object) Fail("an object is missing");
    Head head;
    head.members = at + 1;
    // Moves on only when the expected name is next. With the object at token 10, "$id" at 11 and
    // "$type" at 13, `members` ends at 15.
    auto take = [&](std::string_view name) -> std::uint32_t {
      if (head.members >= tokens_[at].End() || RawText(head.members) != name) return 0;
      std::uint32_t value = head.members + 1;
      if (tokens_[value].kind != JsonKind::String) Fail("'" + std::string(name) + "' is no text");
      head.members = value + 1;
      return value;
    };
    if (std::uint32_t ref = take("$ref")) {
      head.ref = ReadId(ref);
      return head;
    }
    if (std::uint32_t id = take("$id")) head.id = ReadId(id);
    head.tag = take("$type");
    return head;
  }

  std::uint32_t ReadId(std::uint32_t at) {
    std::uint64_t id = ReadNumber<std::uint64_t>(Text(at));
    if (id == 0 || id > tokens_.size()) Fail("an id is out of range");  // each object takes tokens of its own
    return static_cast<std::uint32_t>(id);
  }

  StoredObject& ObjectOf(std::uint32_t id) {
    // With 8 places, id 8 makes 16 and id 40 makes 41. Resizing moves the entries, so a reference
    // lasts only until the next call.
    if (id >= objects_.size()) objects_.resize(std::max<std::size_t>(id + 1, objects_.size() * 2));
    return objects_[id];
  }

  void Remember(std::uint32_t id, StoredObject object) {
    if (id == 0) return;
    StoredObject& place = ObjectOf(id);
    if (place.described || place.object) Fail("two objects have the id " + NumberText(id));
    place = std::move(object);
  }

  void ReadMembers(std::uint32_t at, const Head& head, void* object, void (*describe)(void*, Members&)) {
    // Nested objects swap in frames of their own; putting the outer one back lets its search go on
    // where it stopped.
    Frame outer = std::exchange(frame_, Frame{head.members, tokens_[at].End(), head.members, 0});
    for (std::uint32_t name = frame_.begin; name < frame_.end; name = NextToken(tokens_, name + 1)) {
      frame_.names |= NameBit(RawText(name));
    }
    describe(object, *this);
    frame_ = outer;
  }

  // The object exists already as part of its holder, so nothing is created and "$type" is not
  // consulted. It is remembered before its members, which may refer to it.
  void ReadHeld(void* object, const ObjectType& type, std::uint32_t at) {
    Head head = ReadHead(at);
    if (head.ref) Fail("a part of an object is stored elsewhere");
    if (type.described)
      Remember(head.id, {type.described(object), nullptr, nullptr, nullptr});
    else
      Remember(head.id, {nullptr, object, type.type, nullptr});
    ReadMembers(at, head, object, type.describe);
  }

  void ReadPointer(void* pointer, const PointerType& type, std::uint32_t at) {
    type.reset(pointer);
    Head head = ReadHead(at);
    bool isOwner = type.ownership == PointerType::Shared || type.ownership == PointerType::Unique;
    if (!isOwner) {
      if (!head.ref) Fail("an object stands where only a reference belongs");
      latePointers_.push_back({&type, pointer, head.ref});
    } else if (head.ref) {
      // An owner's reference is not put off: the writer stores the body at the first owner, and
      // objects are remembered before their members are read.
      if (!type.set(pointer, ObjectOf(head.ref))) FailClass(head.ref);
    } else if (type.make) {
      StoredObject made = type.make(pointer);
      void* object = made.object;
      Remember(head.id, std::move(made));
      ReadMembers(at, head, object, type.target->describe);
    } else {
      ReadByTag(pointer, type, at, head);
    }
  }

  // An object whose class only the text knows: the table decides what may be created.
  void ReadByTag(void* pointer, const PointerType& type, std::uint32_t at, const Head& head) {
    std::string tag(head.tag ? Text(head.tag) : std::string_view());
    const DescribedTypes::Entry* entry = types_.Find(tag);
    if (!entry) Fail("the type '" + tag + "' is unknown");
    Described* object = nullptr;
    if (type.ownership == PointerType::Shared) {
      std::shared_ptr<Described> shared = entry->share();
      object = shared.get();
      StoredObject stored{object, nullptr, nullptr, std::move(shared)};
      if (!type.set(pointer, stored)) FailClass(head.id);
      // The table keeps a share of its own, from which later owners of the same id can take
      // theirs.
      Remember(head.id, std::move(stored));
    } else {
      if (!entry->create) Fail("the type '" + tag + "' stands where it cannot be owned");
      std::unique_ptr<Described> owned(entry->create());
      object = owned.get();
      // Until adopt has accepted the object, `owned` keeps it, so that a class that does not fit
      // is deleted on the throw. After success, release prevents a second deletion.
      if (!type.adopt(pointer, object)) FailClass(head.id);
      owned.release();
      Remember(head.id, {object, nullptr, nullptr, nullptr});
    }
    ReadMembers(at, head, object, [](void* base, Members& m) { static_cast<Described*>(base)->Describe(m); });
  }

  struct ListPlace {
    SnapshotReader& reader;
    const ValueType& element;
    std::uint32_t at;
  };

  void ReadList(void* list, const ListType& type, std::uint32_t at) {
    Head head = ReadHead(at);
    std::uint32_t values = head.members + 1;
    if (head.members >= tokens_[at].End() || RawText(head.members) != "$values" ||
        tokens_[values].kind != JsonKind::Array) {
      Fail("a list has no values");
    }
    ListPlace place{*this, *type.element, values + 1};
    // The count goes in ahead of the elements, so that a list which cannot take that many answers
    // false.
    bool isFilled = type.fill(list, tokens_[values].Count(), &place, [](void* context, void* element) {
      auto& [reader, elementType, next] = *static_cast<ListPlace*>(context);
      reader.ReadValue(element, elementType, next);
      next = NextToken(reader.tokens_, next);
    });
    if (!isFilled) Fail("a list has the wrong length");
  }

  struct KeyPlace {
    SnapshotReader& reader;
    const ValueType& key;
    std::uint32_t at;
  };

  void ReadMap(void* map, const MapType& type, std::uint32_t at) {
    type.clear(map);
    Head head = ReadHead(at);
    if (head.ref) Fail("a part of an object is stored elsewhere");
    for (std::uint32_t key = head.members; key < tokens_[at].End(); key = NextToken(tokens_, key + 1)) {
      KeyPlace place{*this, *type.key, key};
      // insert gets its key through the callback and returns the place for the value, or null for
      // a key that is there already. The value is then read in place.
      void* value = type.insert(map, &place, [](void* context, void* read) {
        auto& [reader, keyType, token] = *static_cast<KeyPlace*>(context);
        ReadMapKey(reader.Text(token), read, keyType);
      });
      if (!value) Fail("a map has the same key twice");
      ReadValue(value, *type.value, key + 1);
    }
  }

  std::string_view text_;
  const DescribedTypes& types_;
  std::vector<JsonToken> tokens_;
  std::string buffer_;
  Frame frame_;
  std::vector<StoredObject> objects_;      // by id
  std::vector<LatePointer> latePointers_;  // what they point to may be read after them
  std::vector<std::function<void()>> lastSteps_;
};

}  // namespace

std::string WriteSnapshot(const void* root, const ValueType& type, const DescribedTypes& types) {
  return SnapshotWriter(types).Write(const_cast<void*>(root), type);
}

void ReadSnapshot(std::string_view text, void* root, const ValueType& type, const DescribedTypes& types) {
  // Failures of the JSON, number and range checks reach the caller as one type; exceptions of
  // other types pass unchanged.
  try {
    SnapshotReader(text, types).Read(root, type);
  } catch (const JsonError& error) {
    throw SnapshotError(error.what());
  } catch (const FormatError& error) {
    throw SnapshotError(error.what());
  } catch (const OverflowError& error) {
    throw SnapshotError(error.what());
  }
}

}  // namespace engine
