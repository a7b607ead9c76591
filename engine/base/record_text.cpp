#include "engine/base/record_text.h"

#include "engine/base/decimal.h"
#include "engine/base/json_text.h"
#include "engine/base/stored_values.h"

namespace engine {
namespace {

constexpr std::size_t kDeepestRecord = 200;  // a record that holds itself ends here

class RecordWriter final : public Members {
 public:
  explicit RecordWriter(RecordNaming naming) : naming_(naming) {}

  std::string Write(void* root, const ValueType& type) {
    WriteValue(root, type);
    return std::move(out_);
  }

  bool IsRecord() const override { return true; }

 private:
  void Visit(std::string_view name, void* value, const ValueType& type, bool inRecord) override {
    if (!inRecord || IsAbsent(value, type)) return;
    if (naming_) name = naming_(*owner_, name);
    if (name.empty() || name.front() == '_' || name.back() == '_') return;
    AppendJsonString(out_, name);
    out_ += ':';
    WriteValue(value, type);
    out_ += ',';
  }

  static bool IsAbsent(void* value, const ValueType& type) {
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
    if (type.target) return WriteObject(object, *type.target->type, type.target->describe);
    Described* described = type.described(object);
    if (!described)
      throw std::logic_error("A record holds a class with virtual functions that does not derive from Described.");
    WriteObject(described, typeid(*described),
                [](void* base, Members& m) { static_cast<Described*>(base)->Describe(m); });
  }

  void WriteObject(void* object, const std::type_info& type, void (*describe)(void*, Members&)) {
    if (++depth_ > kDeepestRecord) throw std::logic_error("The objects of a record hold each other too deeply.");
    const std::type_info* outer = std::exchange(owner_, &type);
    out_ += '{';
    describe(object, *this);
    Close('}');
    owner_ = outer;
    --depth_;
  }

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

}  // namespace

std::string WriteRecord(const void* root, const ValueType& type, RecordNaming naming) {
  return RecordWriter(naming).Write(const_cast<void*>(root), type);
}

}  // namespace engine
