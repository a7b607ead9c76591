// Records: described objects as plain JSON for other programs, without ids and type names. Zeros, false and empty texts
// are written; null pointers, absent optionals and members whose own test fails are left out. Decimals keep their scale
// and always have a point: 2 is 2.0.
//
// Values without pointers can be read again. A member that the text lacks keeps what it is, and one that nobody
// describes is passed over: so a record may grow, and an older one still reads.
#pragma once

#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/base/describe.h"

namespace engine {

// The name under which a record shows a member that `owner` calls `name`. A name that begins or ends with "_" drops the
// member.
using RecordNaming = std::string_view (*)(const std::type_info& owner, std::string_view name);

std::string WriteRecord(const void* root, const ValueType& type, RecordNaming naming);

template <class T>
std::string WriteRecord(const T& root, RecordNaming naming = nullptr) {
  return WriteRecord(&root, ValueTypeOf<T>(), naming);
}

// Raise a JsonError, FormatError or OverflowError when a member is of another kind.
void ReadRecord(const JsonNode& json, void* root, const ValueType& type);

template <class T>
T ReadRecord(const JsonNode& json) {
  T root;
  ReadRecord(json, &root, ValueTypeOf<T>());
  return root;
}

}  // namespace engine
