// Names of enumeration members, as servers, stored files and content write them.
//
//   enum class Tribe { UNKNOWN, GOD, DEMON, GIANT = 4 };
//   ENUM_NAMES(Tribe, UNKNOWN, GOD, DEMON, GIANT)     // right below the enumeration, in its namespace
//
//   EnumName(Tribe::GOD)                 "GOD"
//   EnumNamed<Tribe>("GOD")              Tribe::GOD; nothing for "god"
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

class EnumTable {
 public:
  struct Member {
    std::string_view name;
    std::int64_t value;
  };

  // `names` lists the members as the macro below was given them, parted by commas.
  EnumTable(std::string_view names, std::span<const std::int64_t> values);

  std::span<const Member> Members() const { return members_; }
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

#define ENUM_NAMES(Type, ...)                                                                    \
  inline const ::engine::EnumTable& EnumTableOf(Type) {                                          \
    using enum Type;                                                                             \
    static const ::engine::EnumTable table = [] {                                                \
      constexpr Type members[] = {__VA_ARGS__};                                                  \
      constexpr std::size_t count = sizeof(members) / sizeof(Type);                              \
      std::int64_t values[count];                                                                \
      for (std::size_t i = 0; i < count; ++i) values[i] = static_cast<std::int64_t>(members[i]); \
      return ::engine::EnumTable(#__VA_ARGS__, values);                                          \
    }();                                                                                         \
    return table;                                                                                \
  }
