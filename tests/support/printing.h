// How a failing test shows what it compares: in the words of its ToString, an enumerator by its name.
#pragma once

#include <concepts>
#include <cstdint>
#include <ostream>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

template <class T>
concept TellsItself = requires(const T& value) {
  { value.ToString() } -> std::convertible_to<std::string>;
};

template <TellsItself T>
void PrintTo(const T& value, std::ostream* out) {
  *out << value.ToString();
}

template <NamedEnum T>
void PrintTo(const T& value, std::ostream* out) {
  const std::string_view name = EnumName(value);
  name.empty() ? *out << static_cast<std::int64_t>(value) : *out << name;
}

}  // namespace game
