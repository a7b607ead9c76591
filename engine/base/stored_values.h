// What the writers and readers of described classes share: single values, as text and emptied.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/describe.h"

namespace engine {

std::int64_t LoadInteger(const void* value, const ValueType& type);
bool StoreInteger(void* value, const ValueType& type, std::int64_t integer);  // false when it does not fit
bool StoreInteger(void* value, const ValueType& type, std::uint64_t integer);

// Null, 0, false, an empty text or container. Objects held by value are never empty.
bool IsEmptyValue(void* value, const ValueType& type);
void EmptyValue(void* value, const ValueType& type);  // not for objects held by value

// Boolean to StoredText, as JSON.
void AppendScalar(std::string& out, const void* value, const ValueType& type);
void AppendMapKey(std::string& out, const void* key, const ValueType& type);

// Raise a FormatError or OverflowError when the text is none of the type.
void ReadScalar(std::string_view text, void* value, const ValueType& type);
void ReadMapKey(std::string_view text, void* key, const ValueType& type);

}  // namespace engine
