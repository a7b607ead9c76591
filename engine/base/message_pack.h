// MessagePack records: arrays whose elements are the members in the order of the record's Describe, without names.
//
// An absent record, list, text or number is nil: use std::optional or a pointer where absent differs from empty.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <vector>

#include "engine/base/describe.h"

namespace engine {

// Bytes that end early or hold something else than the record asks for.
class MessagePackError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

std::vector<std::uint8_t> WriteMessagePack(const void* record, const ValueType& type);
void ReadMessagePack(std::span<const std::uint8_t> bytes, void* record, const ValueType& type);

template <class T>
std::vector<std::uint8_t> WriteMessagePack(const T& record) {
  return WriteMessagePack(&record, ValueTypeOf<T>());
}

// Elements beyond the last member are skipped, members without an element are emptied, and whatever follows the first
// value is ignored. A wrong type or an integer that does not fit raises a MessagePackError.
template <class T>
T ReadMessagePack(std::span<const std::uint8_t> bytes) {
  T record{};
  ReadMessagePack(bytes, &record, ValueTypeOf<T>());
  return record;
}

}  // namespace engine
