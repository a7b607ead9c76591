// How a stored class names its members. It does so once; snapshots (snapshot.h), records (record_text.h) and
// MessagePack (message_pack.h) are written and read by that list.
//
//   class Skill : public Described {
//     void Describe(Members& m) override { m("SerialNo", serialNo_)("SkillDef", definition_)("Owner", owner_); }
//   };
//   struct Stamp {
//     void Describe(Members& m) { m("u", user)("t", turn); }
//   };
//   void Describe(Members& m, Rectangle& r);              // for a type that cannot have the member function
//
// Members may be: bool, numbers, enumerations, std::string, Decimal, JsonNode; std::optional, std::vector, std::array,
// std::deque, std::list, sets, maps, std::pair of what may be a member; described classes by value; and
//   std::shared_ptr, std::unique_ptr   own what they point to, and it is stored with them,
//   plain pointers, std::weak_ptr      point to something that is stored elsewhere in the same snapshot.
// Further types are stored as text once `std::string StoredText(const T&)` and `void ReadStoredText(std::string_view,
// T&)` stand beside them.
//
// A derived class calls its base's Describe first. A class held by pointer to a base derives from Described.
#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/base/enum_names.h"

namespace engine {

class Decimal;
class JsonNode;
class Members;

class Described {
 public:
  virtual ~Described() = default;
  virtual void Describe(Members& m) = 0;
};

struct ValueType;

template <class T>
const ValueType& ValueTypeOf();

class Members {
 public:
  // `inRecord` is the member's own test for records: where it is false, the record leaves the member out.
  template <class T>
  Members& operator()(std::string_view name, T& value, bool inRecord = true) {
    Visit(name, const_cast<std::remove_const_t<T>*>(&value), ValueTypeOf<std::remove_const_t<T>>(), inRecord);
    return *this;
  }

  // A value worked out for records alone: snapshots neither store nor read it.
  template <class T>
  Members& Computed(std::string_view name, const T& value, bool inRecord = true) {
    if (IsRecord()) (*this)(name, value, inRecord);
    return *this;
  }

  virtual bool IsReading() const { return false; }
  virtual bool IsRecord() const { return false; }

  // When reading: run once all objects are filled and all pointers set, in the order asked for. Else: never run.
  virtual void AfterReading(std::function<void()>) {}

 protected:
  ~Members() = default;
  virtual void Visit(std::string_view name, void* value, const ValueType& type, bool inRecord) = 0;
};

}  // namespace engine

#include "engine/base/describe_types.h"
