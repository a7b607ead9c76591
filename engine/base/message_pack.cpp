/*
 * Packs described records into MessagePack bytes and reads them back. Both directions are Members
 * visitors: a record's describe calls Visit member by member, Visit hands the value to WriteValue
 * or ReadValue, and these enter describe again for nested records. Since no names are stored, the
 * order of the visits is the format, and inserting a member in the middle changes what existing
 * bytes mean. The writer picks the shortest code for integers, texts and array heads; the reader
 * takes longer ones too and raises a MessagePackError at the first mismatch.
 */
#include "engine/base/message_pack.h"

#include <bit>
#include <cstring>
#include <limits>
#include <string>

#include "engine/base/stored_values.h"

namespace engine {
namespace {

// In the families that begin with an 8, the codes are consecutive and the size doubles from one to
// the next, so 1 << (code - first) is the number of bytes that follow: kUnsigned32 is two behind
// kUnsigned8, hence 4 bytes. The reader relies on this. The codes with Fix in their names that
// stand for maps, arrays, texts and negative integers begin ranges whose low bits hold the size or
// the value itself.
enum Code : std::uint8_t {
  kFixMap = 0x80,
  kFixArray = 0x90,
  kFixText = 0xA0,
  kNil = 0xC0,
  kNeverUsed = 0xC1,
  kFalse = 0xC2,
  kTrue = 0xC3,
  kBytes8 = 0xC4,
  kBytes32 = 0xC6,
  kExtension8 = 0xC7,
  kExtension32 = 0xC9,
  kFloat32 = 0xCA,
  kFloat64 = 0xCB,
  kUnsigned8 = 0xCC,
  kUnsigned16,
  kUnsigned32,
  kUnsigned64,
  kSigned8 = 0xD0,
  kSigned16,
  kSigned32,
  kSigned64,
  kFixExtension1 = 0xD4,
  kFixExtension16 = 0xD8,
  kText8 = 0xD9,
  kText16,
  kText32,
  kArray16 = 0xDC,
  kArray32,
  kMap16 = 0xDE,
  kMap32,
  kNegativeFix = 0xE0
};

constexpr std::size_t DEEPEST_PACK = 200;      // of records in records
constexpr std::size_t MOST_RECORDS = 1 << 18;  // a byte can stand for one, which takes a thousand in memory

// The head of an array states its length before the elements, so the members are counted in a run
// of their own.
class MemberCounter final : public Members {
 public:
  std::size_t Count() const { return count_; }

 private:
  void Visit(std::string_view, void*, const ValueType&, bool) override { ++count_; }
  std::size_t count_ = 0;
};

class PackWriter final : public Members {
 public:
  std::vector<std::uint8_t> Write(void* root, const ValueType& type) {
    WriteValue(root, type);
    return std::move(out_);
  }

 private:
  void Visit(std::string_view, void* value, const ValueType& type, bool) override { WriteValue(value, type); }

  void WriteValue(void* value, const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Boolean:
        return Put(*static_cast<bool*>(value) ? kTrue : kFalse);
      case ValueKind::Signed:
        // An integer that is not negative takes the unsigned codes even in a signed member, so 5
        // is the single byte 0x05 for both kinds.
        if (std::int64_t integer = LoadInteger(value, type); integer < 0) return WriteNegative(integer);
        [[fallthrough]];
      case ValueKind::Unsigned:
        return WriteUnsigned(static_cast<std::uint64_t>(LoadInteger(value, type)));
      case ValueKind::Float:
        return Put(kFloat32, std::bit_cast<std::uint32_t>(*static_cast<float*>(value)), 4);
      case ValueKind::Double:
        return Put(kFloat64, std::bit_cast<std::uint64_t>(*static_cast<double*>(value)), 8);
      case ValueKind::Text:
        return WriteText(*static_cast<std::string*>(value));
      case ValueKind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        void* held = optional.get(value);
        return held ? WriteValue(held, *optional.element) : Put(kNil);
      }
      case ValueKind::List:
        return WriteList(value, static_cast<const ListType&>(type));
      case ValueKind::Object:
        return WriteRecord(value, static_cast<const ObjectType&>(type));
      case ValueKind::Pointer: {
        const auto& pointer = static_cast<const PointerType&>(type);
        void* object = pointer.get(value);
        if (!object) return Put(kNil);
        if (pointer.target) return WriteRecord(object, *pointer.target);
        break;
      }
      default:
        break;
    }
    // Reached by kinds that have no case above and by pointers without a target. That is a mistake
    // in the record's description and not in its data, hence a logic_error.
    throw std::logic_error("MessagePack records hold no member of this type.");
  }

  void WriteRecord(void* record, const ObjectType& type) {
    // describe runs twice and must visit the same members both times, or the head would not match
    // the elements behind it. A nested record counts as one member, because it becomes an array of
    // its own.
    MemberCounter counter;
    type.describe(record, counter);
    WriteArrayHead(counter.Count());
    type.describe(record, *this);
  }

  struct ListPlace {
    PackWriter& writer;
    const ValueType& element;
  };

  void WriteList(void* list, const ListType& type) {
    WriteArrayHead(type.count(list));
    ListPlace place{*this, *type.element};
    // The callback captures nothing, so the writer and the element type travel through the context
    // pointer. The place on the stack lives until each returns.
    type.each(list, &place, [](void* context, void* element) {
      auto& [writer, elementType] = *static_cast<ListPlace*>(context);
      writer.WriteValue(element, elementType);
    });
  }

  void WriteArrayHead(std::size_t count) {
    if (count < 16)
      Put(static_cast<std::uint8_t>(kFixArray | count));
    else if (count <= 0xFFFF)
      Put(kArray16, count, 2);
    else
      Put(kArray32, count, 4);
  }

  void WriteText(const std::string& text) {
    if (text.size() < 32)
      Put(static_cast<std::uint8_t>(kFixText | text.size()));
    else if (text.size() <= 0xFF)
      Put(kText8, text.size(), 1);
    else if (text.size() <= 0xFFFF)
      Put(kText16, text.size(), 2);
    else
      Put(kText32, text.size(), 4);
    out_.insert(out_.end(), text.begin(), text.end());
  }

  void WriteUnsigned(std::uint64_t integer) {
    if (integer < 0x80)
      Put(static_cast<std::uint8_t>(integer));
    else if (integer <= 0xFF)
      Put(kUnsigned8, integer, 1);
    else if (integer <= 0xFFFF)
      Put(kUnsigned16, integer, 2);
    else if (integer <= 0xFFFFFFFF)
      Put(kUnsigned32, integer, 4);
    else
      Put(kUnsigned64, integer, 8);
  }

  // Only for integers below 0. Cutting off the upper bytes keeps the value, because they hold
  // nothing but copies of the sign: -32 becomes the single byte 0xE0, -33 becomes 0xD0 0xDF, and
  // -200 becomes 0xD1 0xFF 0x38.
  void WriteNegative(std::int64_t integer) {
    auto bits = static_cast<std::uint64_t>(integer);
    if (integer >= -32)
      Put(static_cast<std::uint8_t>(bits));
    else if (integer >= std::numeric_limits<std::int8_t>::min())
      Put(kSigned8, bits, 1);
    else if (integer >= std::numeric_limits<std::int16_t>::min())
      Put(kSigned16, bits, 2);
    else if (integer >= std::numeric_limits<std::int32_t>::min())
      Put(kSigned32, bits, 4);
    else
      Put(kSigned64, bits, 8);
  }

  void Put(std::uint8_t byte) { out_.push_back(byte); }

  // Writes the highest byte first, as MessagePack demands: 300 as kUnsigned16 becomes 0xCD 0x01
  // 0x2C.
  void Put(std::uint8_t code, std::uint64_t bits, int size) {
    Put(code);
    while (size-- > 0) Put(static_cast<std::uint8_t>(bits >> (8 * size)));
  }

  std::vector<std::uint8_t> out_;
};

// Reads one value from the start of the bytes. at_ must not pass the end, since the checks compute
// bytes_.size() - at_, which would wrap around; whatever moves at_ other than by Take has to look
// at the remaining bytes first. An exception leaves the record partly filled and the counters as
// they were, so a reader is of no use after one.
class PackReader final : public Members {
 public:
  explicit PackReader(std::span<const std::uint8_t> bytes) : bytes_(bytes) {}

  void ReadValue(void* value, const ValueType& type) {
    // Records are left out because ReadRecord takes nil itself, as an array without elements. For
    // an optional or a pointer, nil ends here, before anything is emplaced or made.
    if (Peek() == kNil && type.kind != ValueKind::Object) {
      ++at_;
      return EmptyUnlessNumber(value, type);
    }
    switch (type.kind) {
      case ValueKind::Boolean: {
        std::uint8_t code = Take();
        if (code != kTrue && code != kFalse) Fail("a boolean is missing");
        *static_cast<bool*>(value) = code == kTrue;
        return;
      }
      case ValueKind::Signed:
      case ValueKind::Unsigned:
        return ReadInteger(value, type);
      case ValueKind::Float:
        *static_cast<float*>(value) = ReadNumber<float>();
        return;
      case ValueKind::Double:
        *static_cast<double*>(value) = ReadNumber<double>();
        return;
      case ValueKind::Text:
        return ReadText(*static_cast<std::string*>(value));
      case ValueKind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        return ReadValue(optional.emplace(value), *optional.element);
      }
      case ValueKind::List:
        return ReadList(value, static_cast<const ListType&>(type));
      case ValueKind::Object:
        return ReadRecord(value, static_cast<const ObjectType&>(type));
      case ValueKind::Pointer: {
        const auto& pointer = static_cast<const PointerType&>(type);
        if (!pointer.make) break;
        return ReadRecord(pointer.make(value).object, *pointer.target);
      }
      default:
        break;
    }
    throw std::logic_error("MessagePack records hold no member of this type.");
  }

  bool IsReading() const override { return true; }

 private:
  [[noreturn]] static void Fail(const char* reason) {
    throw MessagePackError(std::string("These bytes are not the record: ") + reason + ".");
  }

  void Visit(std::string_view, void* value, const ValueType& type, bool) override {
    // Elements belong to members by position alone. When they have run out, the remaining members
    // are emptied, whatever they held before; a nested record is described with the count still at
    // 0, so its members are emptied one by one.
    if (elementsLeft_ > 0) {
      --elementsLeft_;
      ReadValue(value, type);
    } else if (type.kind == ValueKind::Object) {
      static_cast<const ObjectType&>(type).describe(value, *this);  // finds no elements either
    } else {
      EmptyValue(value, type);
    }
  }

  // Absent texts and lists read as empty ones; a number or boolean cannot be absent.
  void EmptyUnlessNumber(void* value, const ValueType& type) {
    // Depends on the order of ValueKind, in which the kinds up to Double have no empty state to
    // fall back on.
    if (type.kind <= ValueKind::Double) Fail("a number is missing");
    EmptyValue(value, type);
  }

  // elementsLeft_ belongs to the innermost record, so the outer count is put aside and restored.
  // With 5 elements for 3 members, describe uses 3 and Skip passes over 2, which leaves at_ at the
  // next element of the outer record. With 2 elements the third member is emptied and there is
  // nothing to skip.
  void ReadRecord(void* record, const ObjectType& type) {
    std::size_t count = 0;
    if (Peek() == kNil)
      ++at_;
    else
      count = ReadArrayHead();
    // Nested records are read by recursion, so the input could otherwise decide how much stack is
    // used.
    if (++depth_ > DEEPEST_PACK) Fail("they are nested too deeply");
    std::size_t outer = std::exchange(elementsLeft_, count);
    type.describe(record, *this);
    Skip(elementsLeft_);
    elementsLeft_ = outer;
    --depth_;
  }

  void ReadList(void* list, const ListType& type) {
    struct Place {
      PackReader& reader;
      const ValueType& element;
    } place{*this, *type.element};
    std::size_t count = ReadArrayHead();
    // The limit holds for the sum over the whole input, so many short lists count like one long
    // list. It is checked before fill gets the count. Because of the short circuit, lists of other
    // elements add nothing to the sum.
    if (type.element->kind == ValueKind::Object && (records_ += count) > MOST_RECORDS)
      Fail("they hold too many records");
    bool isFilled = type.fill(list, count, &place, [](void* context, void* element) {
      auto& [reader, elementType] = *static_cast<Place*>(context);
      reader.ReadValue(element, elementType);
    });
    if (!isFilled) Fail("a list has the wrong length");
  }

  std::size_t ReadArrayHead() {
    std::uint8_t code = Take();
    std::size_t count = 0;
    if ((code & 0xF0) == kFixArray)
      count = code & 0x0F;
    else if (code == kArray16)
      count = TakeBits(2);
    else if (code == kArray32)
      count = TakeBits(4);
    else
      Fail("an array is missing");
    // A head that promises four billion elements in an input of ten bytes fails here, before a
    // list is sized by it.
    if (count > bytes_.size() - at_) Fail("they end too early");  // an element takes a byte at least
    return count;
  }

  void ReadText(std::string& text) {
    std::uint8_t code = Take();
    std::size_t size = 0;
    // The low five bits are the size, so 0xA5 begins a text of 5 bytes. The longer codes are
    // followed by a size of 1, 2 or 4 bytes.
    if ((code & 0xE0) == kFixText)
      size = code & 0x1F;
    else if (code >= kText8 && code <= kText32)
      size = TakeBits(1 << (code - kText8));
    else
      Fail("a text is missing");
    if (size > bytes_.size() - at_) Fail("they end too early");
    text.assign(reinterpret_cast<const char*>(bytes_.data()) + at_, size);
    at_ += size;
  }

  // Any integer: as its bits, with a sign when it is negative.
  std::uint64_t ReadIntegerBits(std::uint8_t code, bool& isNegative) {
    // The flag separates values with equal bits: 64 ones are the largest unsigned integer without
    // it and -1 with it.
    isNegative = false;
    if (code < kFixMap) return code;
    if (code >= kUnsigned8 && code <= kUnsigned64) return TakeBits(1 << (code - kUnsigned8));
    std::int64_t integer = 0;
    if (code >= kNegativeFix) {
      integer = static_cast<std::int8_t>(code);
    } else if (code >= kSigned8 && code <= kSigned64) {
      int size = 1 << (code - kSigned8);
      // Extends the sign. For -33 the byte is 0xDF; moved up by 56 bits, its top bit becomes the
      // sign, and the signed shift back fills the upper bits with it. At 8 bytes both shifts are
      // 0.
      integer = static_cast<std::int64_t>(TakeBits(size) << (64 - 8 * size)) >> (64 - 8 * size);
    } else {
      Fail("an integer is missing");
    }
    isNegative = integer < 0;
    return static_cast<std::uint64_t>(integer);
  }

  void ReadInteger(void* value, const ValueType& type) {
    bool isNegative;
    std::uint64_t bits = ReadIntegerBits(Take(), isNegative);
    // The overload is chosen by the sign, so that StoreInteger gets the true value and a large
    // unsigned integer does not look negative.
    bool fits =
        isNegative ? StoreInteger(value, type, static_cast<std::int64_t>(bits)) : StoreInteger(value, type, bits);
    if (!fits) Fail("an integer does not fit its member");
  }

  template <class T>
  T ReadNumber() {
    // Takes either floating width and integers too, so a member that was once an integer can still
    // be read as a double.
    std::uint8_t code = Take();
    if (code == kFloat32) return static_cast<T>(std::bit_cast<float>(static_cast<std::uint32_t>(TakeBits(4))));
    if (code == kFloat64) return static_cast<T>(std::bit_cast<double>(TakeBits(8)));
    bool isNegative;
    std::uint64_t bits = ReadIntegerBits(code, isNegative);
    return isNegative ? static_cast<T>(static_cast<std::int64_t>(bits)) : static_cast<T>(bits);
  }

  // Passes over values of any kind, without recursion.
  void Skip(std::uint64_t values) {
    // `values` is how many are still to be passed over. A container adds its contents, and the
    // loop's own step takes off the container: 0x82, a map of two pairs, adds 4. However large the
    // counts are, the loop ends, since Take fails at the end of the bytes.
    for (; values > 0; --values) {
      std::uint8_t code = Take();
      if (code == kNeverUsed) Fail("no value begins with this byte");
      // Small integers, nil and the booleans are complete in this one byte. kNeverUsed lies
      // between kNil and kTrue, so it has to be refused before.
      if (code < kFixMap || code >= kNegativeFix || (code >= kNil && code <= kTrue)) continue;
      // The branches compare with rising upper bounds, so their order matters. Extensions have a
      // type byte besides their data: kFixExtension16 passes over (1 << 4) + 1 = 17 bytes.
      if (code < kFixArray)
        values += 2 * (code & 0x0F);
      else if (code < kFixText)
        values += code & 0x0F;
      else if (code < kNil)
        Pass(code & 0x1F);
      else if (code <= kBytes32)
        Pass(TakeBits(1 << (code - kBytes8)));
      else if (code <= kExtension32)
        Pass(TakeBits(1 << (code - kExtension8)) + 1);
      else if (code <= kFloat64)
        Pass(code == kFloat32 ? 4 : 8);
      else if (code <= kUnsigned64)
        Pass(1 << (code - kUnsigned8));
      else if (code <= kSigned64)
        Pass(1 << (code - kSigned8));
      else if (code <= kFixExtension16)
        Pass((1 << (code - kFixExtension1)) + 1);
      else if (code <= kText32)
        Pass(TakeBits(1 << (code - kText8)));
      else if (code <= kArray32)
        values += TakeBits(code == kArray16 ? 2 : 4);
      else
        values += 2 * TakeBits(code == kMap16 ? 2 : 4);
    }
  }

  void Pass(std::uint64_t count) {
    if (count > bytes_.size() - at_) Fail("they end too early");
    at_ += count;
  }

  std::uint8_t Peek() const {
    if (at_ == bytes_.size()) Fail("they end too early");
    return bytes_[at_];
  }

  std::uint8_t Take() {
    std::uint8_t byte = Peek();
    ++at_;
    return byte;
  }

  // The reverse of Put with a size: 0x01 0x2C gives 1 << 8 | 0x2C = 300. At most 8 bytes fit the
  // result.
  std::uint64_t TakeBits(int size) {
    std::uint64_t bits = 0;
    while (size-- > 0) bits = bits << 8 | Take();
    return bits;
  }

  std::span<const std::uint8_t> bytes_;
  std::size_t at_ = 0;
  std::size_t records_ = 0;       // in lists
  std::size_t elementsLeft_ = 0;  // of the record that is being read
  std::size_t depth_ = 0;
};

}  // namespace

std::vector<std::uint8_t> WriteMessagePack(const void* record, const ValueType& type) {
  // Visitors get pointers through which a reader can store, so the const has to go; PackWriter
  // itself only loads through them.
  return PackWriter().Write(const_cast<void*>(record), type);
}

void ReadMessagePack(std::span<const std::uint8_t> bytes, void* record, const ValueType& type) {
  PackReader(bytes).ReadValue(record, type);
}

}  // namespace engine
