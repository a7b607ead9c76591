// Names of enumeration members, as servers, stored files and content write them.
//
//   NAMED_ENUM(Tribe, UNKNOWN, GOD, DEMON, GIANT = 4);     an enum class; outside of classes, no comma at the end
//   NAMED_ENUM_OF(Side, std::uint8_t, BLACK, WHITE);       with its underlying type
//
//   EnumName(Tribe::GOD)                 "GOD"
//   EnumNamed<Tribe>("GOD")              Tribe::GOD; nothing for "god"
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

class EnumTable {
 public:
  struct Member {
    std::string_view name;
    std::int64_t value;
  };

  // The list of an enumeration's members also reads as a declaration of variables. Those of this type count as the
  // members do, and note their values for the table that is being made.
  class Counter {
   public:
    Counter();
    Counter(std::int64_t value);
    Counter(const Counter& other) : Counter(other.value_) {}
    operator std::int64_t() const { return value_; }

   private:
    std::int64_t value_;
  };

  // `list` is the text of the members' list, and `count` declares it as counters.
  EnumTable(std::string_view list, void (*count)());
  ~EnumTable();
  EnumTable(const EnumTable&) = delete;
  EnumTable& operator=(const EnumTable&) = delete;

  const std::vector<Member>& Members() const { return members_; }
  const std::int64_t* Find(std::string_view name) const;  // exact; null when no member has the name
  std::string_view NameOf(std::int64_t value) const;      // empty when no member has the value

 private:
  std::vector<Member> members_;        // as declared
  std::vector<std::uint16_t> byName_;  // positions in members_, sorted
  std::vector<std::uint16_t> byValue_;
};

template <class E>
concept NamedEnum = requires(E value) {
  EnumTableOf(value);
};

template <NamedEnum E>
std::string_view EnumName(E value) {
  return EnumTableOf(value).NameOf(static_cast<std::int64_t>(value));
}

template <NamedEnum E>
std::optional<E> EnumNamed(std::string_view name) {
  const std::int64_t* value = EnumTableOf(E{}).Find(name);
  return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

}  // namespace engine

#define NAMED_ENUM(Type, ...) NAMED_ENUM_OF(Type, int, __VA_ARGS__)

#define NAMED_ENUM_OF(Type, Underlying, ...)                                                                   \
  enum class Type : Underlying { __VA_ARGS__ };                                                                \
  inline const ::engine::EnumTable& EnumTableOf(Type) {                                                        \
    static const ::engine::EnumTable table(#__VA_ARGS__,                                                       \
                                           [] { [[maybe_unused]] ::engine::EnumTable::Counter __VA_ARGS__; }); \
    return table;                                                                                              \
  }                                                                                                            \
  static_assert(true)

// A table of only some members of an enumeration that has several names for one value.
#define NAMES_OF_SOME(Type, ...)                                                                         \
  inline const ::engine::EnumTable& EnumTableOf(Type) {                                                  \
    static const ::engine::EnumTable table(#__VA_ARGS__, [] {                                            \
      using enum Type;                                                                                   \
      for (Type member : {__VA_ARGS__}) ::engine::EnumTable::Counter{static_cast<std::int64_t>(member)}; \
    });                                                                                                  \
    return table;                                                                                        \
  }
