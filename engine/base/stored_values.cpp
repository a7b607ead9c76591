/*
 * Loads, stores, empties and spells values behind untyped pointers, guided by a ValueType that
 * must match what lies there. Integers and enumerations pass through 64 bits, and StoreInteger
 * refuses what their size cannot hold. AppendScalar and ReadScalar are the two directions for
 * single values, AppendMapKey and ReadMapKey those for keys, which JSON wants as strings.
 * IsEmptyValue and EmptyValue belong together: what the first calls empty can be left out of a
 * text, because the second restores it.
 */
#include "engine/base/stored_values.h"

#include <bit>
#include <charconv>
#include <cstring>

#include "engine/base/decimal.h"
#include "engine/base/json.h"
#include "engine/base/json_text.h"
#include "engine/base/number_text.h"

namespace engine {
namespace {

template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}

template <class T>
T& As(void* value) {
  return *static_cast<T*>(value);
}

// Integers and enumerations of every size, without regard to which C++ type they are.
static_assert(std::endian::native == std::endian::little);

// The lowest byte comes first, so a smaller value fills the low end and the rest stays 0. Sizes go
// up to 8.
std::uint64_t LoadUnsigned(const void* value, std::size_t size) {
  std::uint64_t bits = 0;
  std::memcpy(&bits, value, size);
  return bits;
}

void StoreBits(void* value, std::size_t size, std::uint64_t bits) {
  std::memcpy(value, &bits, size);
}

template <class Integer>
void AppendInteger(std::string& out, Integer integer) {
  // The longest 64-bit integers take 20 characters, sign included.
  char buffer[24];
  out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, integer).ptr);
}

// JSON has no infinities: they become texts.
template <class T>
void AppendFloating(std::string& out, T number) {
  std::string text = NumberText(number);
  // The last letter tells words such as Infinity and NaN from numbers, which end in a digit.
  if (text.back() == 'y' || text.back() == 'N')
    AppendJsonString(out, text);
  else
    out += text;
}

}  // namespace

std::int64_t LoadInteger(const void* value, const ValueType& type) {
  std::uint64_t bits = LoadUnsigned(value, type.size);
  if (type.kind != ValueKind::Signed) return static_cast<std::int64_t>(bits);
  // Shifting up and back copies the sign bit into the unused ones: a single byte of 254 is moved
  // by 56 bits each way and becomes -2.
  int unused = 64 - 8 * type.size;
  return static_cast<std::int64_t>(bits << unused) >> unused;
}

bool StoreInteger(void* value, const ValueType& type, std::int64_t integer) {
  // The cast picks the unsigned overload; without it this function would call itself for ever.
  if (integer >= 0) return StoreInteger(value, type, static_cast<std::uint64_t>(integer));
  if (type.kind != ValueKind::Signed) return false;
  // The lower end of the range: for one byte the shift by 57 leaves 127, and -1 - 127 = -128.
  if (integer < -1 - static_cast<std::int64_t>(~std::uint64_t{0} >> (65 - 8 * type.size))) return false;
  StoreBits(value, type.size, static_cast<std::uint64_t>(integer));
  return true;
}

bool StoreInteger(void* value, const ValueType& type, std::uint64_t integer) {
  // The upper end: for one byte 127 if signed and 255 if not, as the sign costs one more bit of
  // shift.
  if (integer > ~std::uint64_t{0} >> (64 - 8 * type.size + (type.kind == ValueKind::Signed))) return false;
  StoreBits(value, type.size, integer);
  return true;
}

bool IsEmptyValue(void* value, const ValueType& type) {
  switch (type.kind) {
    case ValueKind::Boolean:
      return !As<bool>(value);
    case ValueKind::Signed:
    case ValueKind::Unsigned:
      return LoadUnsigned(value, type.size) == 0;
    case ValueKind::Float:
      // Negative zero equals 0 and counts as empty too; NaN does not.
      return As<float>(value) == 0;
    case ValueKind::Double:
      return As<double>(value) == 0;
    case ValueKind::Text:
      return As<std::string>(value).empty();
    case ValueKind::Decimal:
      // A zero with decimals, such as 0.00, is kept, because EmptyValue would bring it back
      // without its scale.
      return As<Decimal>(value) == 0 && As<Decimal>(value).Scale() == 0;
    case ValueKind::Json:
      return As<JsonNode>(value) == nullptr;
    case ValueKind::Optional:
      return !static_cast<const OptionalType&>(type).get(value);
    case ValueKind::List:
      return static_cast<const ListType&>(type).count(value) == 0;
    case ValueKind::Map:
      return static_cast<const MapType&>(type).count(value) == 0;
    case ValueKind::Pointer:
      return !static_cast<const PointerType&>(type).get(value);
    // These two never count as empty, so the snapshot writer puts them in the text each time.
    case ValueKind::StoredText:
    case ValueKind::Object:
      break;
  }
  return false;
}

void EmptyValue(void* value, const ValueType& type) {
  switch (type.kind) {
    case ValueKind::Boolean:
      As<bool>(value) = false;
      break;
    case ValueKind::Signed:
    case ValueKind::Unsigned:
      StoreBits(value, type.size, 0);
      break;
    case ValueKind::Float:
      As<float>(value) = 0;
      break;
    case ValueKind::Double:
      As<double>(value) = 0;
      break;
    case ValueKind::Text:
      As<std::string>(value).clear();
      break;
    case ValueKind::Decimal:
      As<Decimal>(value) = Decimal();
      break;
    case ValueKind::Json:
      As<JsonNode>(value) = nullptr;
      break;
    case ValueKind::StoredText:
      static_cast<const StoredTextType&>(type).reset(value);
      break;
    case ValueKind::Optional:
      static_cast<const OptionalType&>(type).reset(value);
      break;
    case ValueKind::List:
      static_cast<const ListType&>(type).fill(value, 0, nullptr, nullptr);
      break;
    case ValueKind::Map:
      static_cast<const MapType&>(type).clear(value);
      break;
    case ValueKind::Pointer:
      static_cast<const PointerType&>(type).reset(value);
      break;
    // Left as it is: the snapshot reader empties an object by visiting its members.
    case ValueKind::Object:
      break;
  }
}

void AppendScalar(std::string& out, const void* value, const ValueType& type) {
  switch (type.kind) {
    case ValueKind::Boolean:
      out += As<bool>(value) ? "true" : "false";
      break;
    case ValueKind::Signed:
      AppendInteger(out, LoadInteger(value, type));
      break;
    case ValueKind::Unsigned:
      AppendInteger(out, LoadUnsigned(value, type.size));
      break;
    case ValueKind::Float:
      AppendFloating(out, As<float>(value));
      break;
    case ValueKind::Double:
      AppendFloating(out, As<double>(value));
      break;
    case ValueKind::Text:
      AppendJsonString(out, As<std::string>(value));
      break;
    case ValueKind::Decimal:
      out += NumberText(As<Decimal>(value));
      break;
    case ValueKind::Json:
      AppendJsonNode(out, As<JsonNode>(value), JsonScalars::Typed);
      break;
    // The cast is unchecked, so lists, maps, objects, pointers and optionals must be dealt with
    // before this call.
    default:
      AppendJsonString(out, static_cast<const StoredTextType&>(type).write(value));
  }
}

void AppendMapKey(std::string& out, const void* key, const ValueType& type) {
  // A named enumeration goes by name. A number without a name falls through and is written in
  // quotes, such as "3".
  std::string_view name = type.names ? type.names().NameOf(LoadInteger(key, type)) : std::string_view();
  if (!name.empty()) return AppendJsonString(out, name);
  bool isText = type.kind == ValueKind::Text || type.kind == ValueKind::StoredText;
  if (!isText) out += '"';
  AppendScalar(out, key, type);
  if (!isText) out += '"';
}

void ReadScalar(std::string_view text, void* value, const ValueType& type) {
  switch (type.kind) {
    case ValueKind::Boolean:
      As<bool>(value) = ReadNumber<bool>(text);
      break;
    case ValueKind::Signed:
      // The number is read with 64 bits and then checked, so 300 for a signed byte raises an error
      // instead of being cut to 44.
      if (StoreInteger(value, type, ReadNumber<std::int64_t>(text))) break;
      throw OverflowError("The number '" + std::string(text) + "' does not fit its member.");
    case ValueKind::Unsigned:
      if (StoreInteger(value, type, ReadNumber<std::uint64_t>(text))) break;
      throw OverflowError("The number '" + std::string(text) + "' does not fit its member.");
    case ValueKind::Float:
      As<float>(value) = ReadNumber<float>(text);
      break;
    case ValueKind::Double:
      As<double>(value) = ReadNumber<double>(text);
      break;
    case ValueKind::Text:
      As<std::string>(value) = text;
      break;
    case ValueKind::Decimal:
      As<Decimal>(value) = ReadNumber<Decimal>(text);
      break;
    default:
      static_cast<const StoredTextType&>(type).read(text, value);
  }
}

void ReadMapKey(std::string_view text, void* key, const ValueType& type) {
  // Names are tried first; other text is read as a plain value, which brings back enumeration keys
  // written as numbers.
  const std::int64_t* named = type.names ? type.names().Find(text) : nullptr;
  if (named)
    StoreInteger(key, type, *named);
  else
    ReadScalar(text, key, type);
}

}  // namespace engine
