// Snapshots: whole graphs of objects as one text, read back with the identity of every object.
//
// The text is JSON. Objects begin with "$id" and "$type"; where an object stands again, it is {"$ref": id}. Lists are
// {"$type", "$values"}. Members that are null, empty, 0 or false are left out, and a member that is missing reads as
// that. Enumerations are integers; as map keys they go by name where they are a NAMED_ENUM.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "engine/base/describe.h"

namespace engine {

// Text that is no snapshot, does not fit the classes, or names a type that the table lacks.
class SnapshotError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The classes that may stand behind a pointer to a base, by the tag under which snapshots store them. Nothing else is
// ever created because a text names it.
class DescribedTypes {
 public:
  struct Entry {
    std::string tag;
    std::function<std::shared_ptr<Described>()> share;
    Described* (*create)();  // for std::unique_ptr; null where `share` is the caller's own
  };

  template <std::derived_from<Described> T>
  DescribedTypes& Add(std::string_view tag) {
    return Add(typeid(T),
               {std::string(tag), [] { return std::make_shared<T>(); }, []() -> Described* { return new T; }});
  }

  // For classes that need arguments, and for the one shared object of a class.
  template <std::derived_from<Described> T>
  DescribedTypes& Add(std::string_view tag, std::function<std::shared_ptr<T>()> make) {
    return Add(typeid(T), {std::string(tag), std::move(make), nullptr});
  }

  const Entry* Find(std::string_view tag) const;
  const Entry* Find(const std::type_info& type) const;

 private:
  DescribedTypes& Add(const std::type_info& type, Entry entry);

  std::unordered_map<std::type_index, std::shared_ptr<const Entry>> byType_;
  std::unordered_map<std::string_view, std::shared_ptr<const Entry>> byTag_;
};

std::string WriteSnapshot(const void* root, const ValueType& type, const DescribedTypes& types);
void ReadSnapshot(std::string_view text, void* root, const ValueType& type, const DescribedTypes& types);

// `root` is a described object or a pointer that owns one. A class that `types` lacks, or a pointer to something that
// no owner within the snapshot stores, raises std::logic_error.
template <class T>
std::string WriteSnapshot(const T& root, const DescribedTypes& types) {
  return WriteSnapshot(&root, ValueTypeOf<T>(), types);
}

// Fills `root`. Raises a SnapshotError or JsonError; `root` is then partly filled and fit only to be thrown away.
template <class T>
void ReadSnapshot(std::string_view text, T& root, const DescribedTypes& types) {
  ReadSnapshot(text, &root, ValueTypeOf<T>(), types);
}

}  // namespace engine
