/*
 * Turns described values into JSON text and fills them from JSON again. Both directions are a
 * Members: an object's describe function calls Visit for its members, and Visit goes back into the
 * recursive switch over the kinds of values. The writer appends everything to one string, while
 * the reader looks up members by name in the JSON object it is in at the moment. Both keep track
 * of the current object in a field that is exchanged on entering a nested object and put back on
 * leaving it. Each call of WriteRecord or ReadRecord uses a new writer or reader, so nothing is
 * carried over between calls.
 */
#include "engine/base/record_text.h"

#include "engine/base/decimal.h"
#include "engine/base/json.h"
#include "engine/base/json_text.h"
#include "engine/base/stored_values.h"

namespace engine {
namespace {

// Only objects count, not the lists and maps between them: 200 nested objects are written, the
// 201st raises an error.
constexpr std::size_t DEEPEST_RECORD = 200;  // a record that holds itself ends here

// Members and elements are each followed by a comma, and Close replaces the last one with the
// bracket, so no step needs to know whether it is the first or the last.
class RecordWriter final : public Members {
 public:
  explicit RecordWriter(RecordNaming naming) : naming_(naming) {}

  std::string Write(void* root, const ValueType& type) {
    WriteValue(root, type);
    // The text is moved out, so a writer serves for one record.
    return std::move(out_);
  }

  bool IsRecord() const override { return true; }

 private:
  void Visit(std::string_view name, void* value, const ValueType& type, bool inRecord) override {
    // An absent member loses its name as well. Absent elements of lists and values of maps do not
    // pass through here; WriteValue writes them as null, which keeps their place.
    if (!inRecord || IsAbsent(value, type)) return;
    // The naming sees the member's own name and the class being written, and the tests below apply
    // to the name it returns.
    if (naming_) name = naming_(*owner_, name);
    if (name.empty() || name.front() == '_' || name.back() == '_') return;
    AppendJsonString(out_, name);
    out_ += ':';
    WriteValue(value, type);
    out_ += ',';
  }

  static bool IsAbsent(void* value, const ValueType& type) {
    // Only these kinds are asked whether they are empty; a zero or an empty text is therefore
    // written like any other value.
    bool canBeAbsent =
        type.kind == ValueKind::Optional || type.kind == ValueKind::Pointer || type.kind == ValueKind::Json;
    return canBeAbsent && IsEmptyValue(value, type);
  }

  void WriteValue(void* value, const ValueType& type) {
    if (IsAbsent(value, type)) {
      out_ += "null";
      return;
    }
    switch (type.kind) {
      case ValueKind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        return WriteValue(optional.get(value), *optional.element);
      }
      case ValueKind::List:
        return WriteList(value, static_cast<const ListType&>(type));
      case ValueKind::Map:
        return WriteMap(value, static_cast<const MapType&>(type));
      case ValueKind::Object: {
        const auto& object = static_cast<const ObjectType&>(type);
        return WriteObject(value, *object.type, object.describe);
      }
      case ValueKind::Pointer:
        return WritePointee(value, static_cast<const PointerType&>(type));
      case ValueKind::Decimal:  // readers tell rates from counts by the point
        AppendScalar(out_, value, type);
        if (static_cast<const Decimal*>(value)->Scale() == 0) out_ += ".0";
        return;
      default:
        return AppendScalar(out_, value, type);
    }
  }

  void WritePointee(void* pointer, const PointerType& type) {
    void* object = type.get(pointer);
    // When the pointer type knows its target, that description is used. Otherwise the object is
    // asked through Described, and typeid gives its actual class, so that the naming gets the
    // derived class as owner and not the base.
    if (type.target) return WriteObject(object, *type.target->type, type.target->describe);
    Described* described = type.described(object);
    if (!described)
      throw std::logic_error("A record holds a class with virtual functions that does not derive from Described.");
    WriteObject(described, typeid(*described),
                [](void* base, Members& m) { static_cast<Described*>(base)->Describe(m); });
  }

  void WriteObject(void* object, const std::type_info& type, void (*describe)(void*, Members&)) {
    if (++depth_ > DEEPEST_RECORD) throw std::logic_error("The objects of a record hold each other too deeply.");
    // The outer owner must come back after the nested object, or the members that follow it would
    // be named as if they belonged to the inner class.
    const std::type_info* outer = std::exchange(owner_, &type);
    out_ += '{';
    describe(object, *this);
    Close('}');
    owner_ = outer;
    --depth_;
  }

  // The callbacks of lists and maps capture nothing and get a bare context pointer; this carries
  // what they need. It lives on the stack, just as long as the call of each.
  struct Place {
    RecordWriter& writer;
    const ValueType& type;
  };

  void WriteList(void* list, const ListType& type) {
    out_ += '[';
    Place place{*this, *type.element};
    type.each(list, &place, [](void* context, void* element) {
      auto& [writer, elementType] = *static_cast<Place*>(context);
      writer.WriteValue(element, elementType);
      writer.out_ += ',';
    });
    Close(']');
  }

  void WriteMap(void* map, const MapType& type) {
    out_ += '{';
    Place place{*this, type};
    type.each(map, &place, [](void* context, void* key, void* value) {
      auto& [writer, itsType] = *static_cast<Place*>(context);
      const auto& mapType = static_cast<const MapType&>(itsType);
      AppendMapKey(writer.out_, key, *mapType.key);
      writer.out_ += ':';
      writer.WriteValue(value, *mapType.value);
      writer.out_ += ',';
    });
    Close('}');
  }

  void Close(char bracket) {
    // "[1,2," becomes "[1,2]", while an empty "[" becomes "[]". A comma at the end is always a
    // separator, since a text ends with its quotation mark, and the opening bracket makes sure
    // that there is a last character.
    if (out_.back() == ',')
      out_.back() = bracket;
    else
      out_ += bracket;
  }

  RecordNaming naming_;
  std::string out_;
  const std::type_info* owner_ = nullptr;  // the class whose members are being written
  std::size_t depth_ = 0;
};

// Reads into values that exist already and changes just what the JSON mentions. An error on the
// way leaves the members read before it changed.
class RecordReader final : public Members {
 public:
  bool IsReading() const override { return true; }

  void Read(const JsonNode& json, void* value, const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        // A null empties the optional. A member that the JSON lacks does not get here, because
        // Visit skips it, and so keeps its value.
        if (!json || json.Kind() == JsonKind::Null) return optional.reset(value);
        return Read(json, optional.emplace(value), *optional.element);
      }
      case ValueKind::List:
        return ReadList(json, value, static_cast<const ListType&>(type));
      case ValueKind::Map:
        return ReadMap(json, value, static_cast<const MapType&>(type));
      case ValueKind::Object: {
        Require(json, JsonKind::Object);
        // Visit looks names up in object_, so it has to be the nested object during describe and
        // the outer one again for the members after it.
        const JsonNode outer = std::exchange(object_, json);
        static_cast<const ObjectType&>(type).describe(value, *this);
        object_ = outer;
        return;
      }
      case ValueKind::Json:
        *static_cast<JsonNode*>(value) = json;
        return;
      case ValueKind::Pointer:
        throw std::logic_error("A record with pointers cannot be read again.");
      default:
        if (json.IsContainer()) throw JsonError("A record has a list or an object in place of a value.", 0);
        // ReadScalar gets only the text of the node, not whether it was a JSON string or a number.
        return ReadScalar(json.Value(), value, type);
    }
  }

 private:
  // Names are looked up as the class describes them, without any RecordNaming: a record written
  // under other names does not find its members again. The last argument is ignored, so a member
  // that is kept out of records is still read if the JSON has it.
  void Visit(std::string_view name, void* value, const ValueType& type, bool) override {
    if (const JsonNode member = object_[name]) Read(member, value, type);
  }

  static void Require(const JsonNode& json, JsonKind kind) {
    if (json.Kind() != kind) throw JsonError("A list or an object is missing in a record.", 0);
  }

  struct Place {
    RecordReader& reader;
    const JsonNode& json;
    const ValueType& type;
    std::size_t next = 0;
  };

  void ReadList(const JsonNode& json, void* list, const ListType& type) {
    Require(json, JsonKind::Array);
    Place place{*this, json, *type.element};
    // The list is told the number of items first and then asks for its elements one by one; next
    // counts along to give each the item at the same place. A list that refuses the number returns
    // false.
    const bool isFilled = type.fill(list, json.Count(), &place, [](void* context, void* element) {
      auto& [reader, items, elementType, next] = *static_cast<Place*>(context);
      reader.Read(items[next++], element, elementType);
    });
    if (!isFilled) throw JsonError("A list in a record has another length.", 0);
  }

  void ReadMap(const JsonNode& json, void* map, const MapType& type) {
    Require(json, JsonKind::Object);
    // Unlike the members of an object, old entries do not survive: the map holds afterwards what
    // the JSON holds.
    type.clear(map);
    for (const JsonMember& member : json.Members()) {
      // Here the node in Place is the key, which the callback turns into the map's key type. When
      // insert returns no place, the value is passed over.
      Place place{*this, member.key, *type.key};
      void* value = type.insert(map, &place, [](void* context, void* key) {
        const Place& here = *static_cast<Place*>(context);
        ReadMapKey(here.json.Value(), key, here.type);
      });
      if (value) Read(member.value, value, *type.value);
    }
  }

  JsonNode object_;  // whose members are being read
};

}  // namespace

void ReadRecord(const JsonNode& json, void* root, const ValueType& type) {
  RecordReader().Read(json, root, type);
}

std::string WriteRecord(const void* root, const ValueType& type, RecordNaming naming) {
  // Describing serves reading and writing alike and so takes a pointer that is not const.
  return RecordWriter(naming).Write(const_cast<void*>(root), type);
}

}  // namespace engine
