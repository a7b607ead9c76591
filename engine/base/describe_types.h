// What the writers and readers know of a member's type: one small constant for each type, made here once and used
// through plain function pointers, so that a described class costs no template code of its own. Included by describe.h.
#pragma once

#include "engine/base/describe.h"

namespace engine {

// The kind also tells which struct a ValueType reference stands for: StoredText a StoredTextType,
// Optional an OptionalType, List a ListType, and so on for Map, Object and Pointer. The other
// kinds are a bare ValueType. Nothing here is virtual, so code must look at the kind before it
// casts down.
enum class ValueKind : std::uint8_t {
  Boolean,
  Signed,
  Unsigned,
  Float,
  Double,
  Text,
  Decimal,
  Json,
  StoredText,
  Optional,
  List,
  Map,
  Object,
  Pointer
};

struct ValueType {
  ValueKind kind;
  // Set by ScalarType for Signed and Unsigned, enumerations over such integers included; other
  // kinds leave it 0.
  std::uint8_t size = 0;                  // bytes of an integer
  const EnumTable& (*names)() = nullptr;  // of an enumeration that has them
};

// A type with a text form of its own.
struct StoredTextType : ValueType {
  std::string (*write)(const void* value);
  void (*read)(std::string_view text, void* value);
  void (*reset)(void* value);
};

struct OptionalType : ValueType {
  const ValueType* element;
  void* (*get)(void* value);  // null when absent
  // Destroys a value that is already there and builds a default one, so an address obtained from
  // `get` before is no longer good.
  void* (*emplace)(void* value);
  void (*reset)(void* value);
};

// For elements that sets and bit lists hold, `visit` and `read` meet a copy.
struct ListType : ValueType {
  using Visit = void(void* context, void* element);

  const ValueType* element;
  std::size_t (*count)(const void* list);
  void (*each)(void* list, void* context, Visit* visit);
  // Calls `read` once for each of the `count` elements, in order, with an element that exists
  // already.
  bool (*fill)(void* list, std::size_t count, void* context, Visit* read);  // false: it cannot hold `count` elements
};

struct MapType : ValueType {
  const ValueType* key;
  const ValueType* value;
  std::size_t (*count)(const void* map);
  void (*each)(void* map, void* context, void (*visit)(void* context, void* key, void* value));
  void (*clear)(void* map);
  // The key comes through a callback because a map can make room for a value only once the key is
  // known. The result is the address of a new, default value that the caller then fills.
  void* (*insert)(void* map, void* context,
                  void (*readKey)(void* context, void* key));  // null: the key is there already
};

struct ObjectType : ValueType {
  const std::type_info* type;
  std::string_view name;
  void (*describe)(void* object, Members& m);
  Described* (*described)(void* object);  // null for a class that does not derive from it
};

// An object that a snapshot's text holds, as its reader remembers it.
struct StoredObject {
  Described* described = nullptr;  // or, for a class that does not derive from it:
  void* object = nullptr;
  const std::type_info* type = nullptr;
  std::shared_ptr<void> owner;  // where it is shared
};

// A pointer type has either `target` or `described`, depending on whether its class has virtual
// functions. `make` and `adopt` are null wherever PointerMaker::Make does not set them, so test
// them before a call.
struct PointerType : ValueType {
  enum Ownership : std::uint8_t { Shared, Unique, Weak, Plain };

  Ownership ownership;
  const ObjectType* target;                         // null for a class with virtual functions
  void* (*get)(void* pointer);                      // the object, as the pointer sees it, or null
  Described* (*described)(void* object);            // for a class with virtual functions
  bool (*set)(void* pointer, const StoredObject&);  // false when the object is none of the pointer's class
  void (*reset)(void* pointer);
  StoredObject (*make)(void* pointer);              // a new object of just the pointer's class; owners of plain classes
  bool (*adopt)(void* pointer, Described* object);  // std::unique_ptr of classes with virtual functions
};

namespace describing {

// Both functions are needed: a type with only one of them is treated as an object and must have a
// Describe. They are looked up in the namespace of T, which is why they have to stand beside it.
template <class T>
concept HasStoredText = requires(const T& from, T& to, std::string_view text) {
  { StoredText(from) } -> std::convertible_to<std::string>;
  ReadStoredText(text, to);
};

template <class T>
concept DescribesItself = requires(T& object, Members& m) {
  object.Describe(m);
};

template <class T>
concept DescribedBeside = requires(T& object, Members& m) {
  Describe(m, object);
};

// The member function wins where a type has both forms. `object` must have been a T* when it
// became a void*.
template <class T>
void DescribeObject(void* object, Members& m) {
  if constexpr (DescribesItself<T>)
    static_cast<T*>(object)->Describe(m);
  else
    Describe(m, *static_cast<T*>(object));
}

template <class T>
constexpr std::string_view NameOfType() {
  std::string_view text = __PRETTY_FUNCTION__;  // "... [with T = game::Stamp; ...]"
  // Skips to just behind "T = ", leaving "game::Stamp; ...]" in the example. The first ';' or ']'
  // is then at 11, which gives "game::Stamp". The view points into a string that lives as long as
  // the program, so it may be kept.
  text.remove_prefix(text.find("T = ") + 4);
  return text.substr(0, text.find_first_of(";]"));
}

// The cast to T* has to come first: the Described part may lie at another address than the T, and
// a void* knows nothing of that. Without a known base the class is asked at run time, which needs
// virtual functions in T and gives null when the object is no Described.
template <class T>
Described* AsDescribed(void* object) {
  if constexpr (std::is_base_of_v<Described, T>)
    return static_cast<T*>(object);
  else
    return dynamic_cast<Described*>(static_cast<T*>(object));
}

template <class T>
constexpr ValueType ScalarType() {
  if constexpr (std::is_same_v<T, bool>)
    return {ValueKind::Boolean};
  else if constexpr (std::is_same_v<T, float>)
    return {ValueKind::Float};
  else if constexpr (std::is_same_v<T, double>)
    return {ValueKind::Double};
  else if constexpr (std::is_enum_v<T>) {
    // An enumeration is stored like its underlying integer: ValueKind itself, over std::uint8_t,
    // would become Unsigned with size 1.
    ValueType type = ScalarType<std::underlying_type_t<T>>();
    // Kept as a function, so that the table is fetched when somebody asks for names and need not
    // be a compile-time constant.
    if constexpr (NamedEnum<T>) type.names = []() -> const EnumTable& { return EnumTableOf(T{}); };
    return type;
  } else {
    return {std::is_signed_v<T> ? ValueKind::Signed : ValueKind::Unsigned, sizeof(T)};
  }
}

// The return type is `auto` because the two branches make different structs. Stored text is tried
// first, so a type that has both a text form and a Describe is stored as text.
template <class T>
constexpr auto ObjectOrText() {
  if constexpr (HasStoredText<T>) {
    return StoredTextType{{ValueKind::StoredText},
                          [](const void* value) -> std::string { return StoredText(*static_cast<const T*>(value)); },
                          [](std::string_view text, void* value) { ReadStoredText(text, *static_cast<T*>(value)); },
                          [](void* value) { *static_cast<T*>(value) = T{}; }};
  } else {
    static_assert(DescribesItself<T> || DescribedBeside<T>, "This type has no Describe and cannot be stored.");
    ObjectType type{{ValueKind::Object}, &typeid(T), NameOfType<T>(), DescribeObject<T>, nullptr};
    if constexpr (std::is_base_of_v<Described, T>) type.described = AsDescribed<T>;
    return type;
  }
}

// The fallback for whatever no specialisation below matches: numbers, enumerations and classes. A
// further specialisation must be declared before the first use of `type` for its T, or the program
// is ill-formed.
template <class T>
struct Maker {
  static constexpr auto Make() {
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
      return ScalarType<T>();
    else
      return ObjectOrText<T>();
  }
};

// Being inline, there is one constant per T in the whole program, and others may keep its address.
// A class's constant holds only a function pointer to its Describe and not its members' types, so
// a class with pointers to itself does not lead in a circle.
template <class T>
inline constexpr auto type = Maker<T>::Make();

// clang-format off
template <> struct Maker<std::string> { static constexpr ValueType Make() { return {ValueKind::Text}; } };
// These do not look into the type, so the forward declarations of Decimal and JsonNode in
// describe.h are enough.
template <> struct Maker<Decimal> { static constexpr ValueType Make() { return {ValueKind::Decimal}; } };
template <> struct Maker<JsonNode> { static constexpr ValueType Make() { return {ValueKind::Json}; } };
// clang-format on

template <class T>
struct Maker<std::optional<T>> {
  using Value = std::optional<T>;
  static constexpr OptionalType Make() {
    return {{ValueKind::Optional},
            &type<T>,
            [](void* value) -> void* {
              Value& optional = *static_cast<Value*>(value);
              return optional ? &*optional : nullptr;
            },
            [](void* value) -> void* { return &static_cast<Value*>(value)->emplace(); },
            [](void* value) { static_cast<Value*>(value)->reset(); }};
  }
};

template <class List, class Element>
struct ListMaker {
  static std::size_t Count(const void* list) { return static_cast<const List*>(list)->size(); }

  static void Each(void* list, void* context, ListType::Visit* visit) {
    // `auto&&` because std::vector<bool> hands out temporary proxies, which a plain reference
    // could not bind to. Their bits have no address, hence the copy; what a visitor writes to it
    // is lost.
    for (auto&& element : *static_cast<List*>(list)) {
      if constexpr (std::is_same_v<List, std::vector<bool>>) {
        bool copy = element;
        visit(context, &copy);
      } else {
        // Elements of a set are const, and the cast gives all containers one signature. A visitor
        // must not change such an element, as the set's order or hashing rests on it.
        visit(context, const_cast<Element*>(&element));
      }
    }
  }

  // Lists get their length first, so that elements never move once something points to them.
  static bool Fill(void* target, std::size_t count, void* context, ListType::Visit* read) {
    List& list = *static_cast<List*>(target);
    // Only sets can insert a value without a position, so this picks them out from vectors, deques
    // and lists. Equal elements fall together: reading 3, 3, 5 into a std::set leaves two, though
    // `read` ran three times.
    if constexpr (requires { list.insert(std::declval<Element>()); }) {
      static_assert(!std::is_pointer_v<Element>, "Plain pointers cannot be stored in a set: they are set late.");
      list.clear();
      for (std::size_t i = 0; i < count; ++i) {
        Element element{};
        read(context, &element);
        list.insert(std::move(element));
      }
    } else if constexpr (requires { list.resize(count); }) {
      // Without the clear, resize would keep old elements, and `read` would meet their former
      // contents instead of fresh ones.
      list.clear();
      list.resize(count);
      if constexpr (std::is_same_v<List, std::vector<bool>>) {
        for (std::size_t i = 0; i < count; ++i) {
          bool element = false;
          read(context, &element);
          list[i] = element;
        }
      } else {
        for (Element& element : list) read(context, &element);
      }
    } else {
      // What can neither insert nor resize has a fixed length, as std::array does. With three
      // elements, a count of 3 fills them in place over their old values, 0 resets them all, and 2
      // returns false before anything is read or changed.
      if (count != 0 && count != list.size()) return false;
      if (count == 0)
        list = List{};
      else
        for (Element& element : list) read(context, &element);
    }
    return true;
  }

  static constexpr ListType Make() { return {{ValueKind::List}, &type<Element>, Count, Each, Fill}; }
};

// std::array has no clear(), so ListLike does not match it and it needs a line of its own.
template <class T, std::size_t N>
struct Maker<std::array<T, N>> : ListMaker<std::array<T, N>, T> {};

template <class Map, class Key, class Value>
struct MapMaker {
  static_assert(std::is_arithmetic_v<Key> || std::is_enum_v<Key> || std::is_same_v<Key, std::string> ||
                    std::is_same_v<Key, Decimal> || HasStoredText<Key>,
                "Maps are stored by keys that have a text.");

  static std::size_t Count(const void* map) { return static_cast<const Map*>(map)->size(); }

  static void Each(void* map, void* context, void (*visit)(void*, void*, void*)) {
    // Keys are const in the map; the cast only fits the signature, and a visitor must leave them
    // as they are.
    for (auto& [key, value] : *static_cast<Map*>(map)) visit(context, const_cast<Key*>(&key), &value);
  }

  static void Clear(void* map) { static_cast<Map*>(map)->clear(); }

  static void* Insert(void* map, void* context, void (*readKey)(void*, void*)) {
    Key key{};
    readKey(context, &key);
    // try_emplace leaves an entry with the same key untouched, so the first of two equal keys wins
    // and the second gets null. Values in std::map and std::unordered_map stay where they are
    // during later inserts, so the returned address holds while the map is filled.
    auto [place, isNew] = static_cast<Map*>(map)->try_emplace(std::move(key));
    return isNew ? &place->second : nullptr;
  }

  static constexpr MapType Make() { return {{ValueKind::Map}, &type<Key>, &type<Value>, Count, Each, Clear, Insert}; }
};

// Every standard container is one of these two, told apart by its member types.
template <class C>
concept MapLike = requires {
  typename C::mapped_type;
  typename C::key_type;
};
// Without the exclusion a map would match both specialisations and be ambiguous. A class of one's
// own with value_type, begin() and clear() counts as a list too, even if it has a Describe,
// because a matching specialisation goes before the fallback.
template <class C>
concept ListLike = !MapLike<C> && requires(C & c) {
  typename C::value_type;
  c.begin();
  c.clear();
};

template <MapLike C>
struct Maker<C> : MapMaker<C, typename C::key_type, typename C::mapped_type> {};
template <ListLike C>
requires(!std::is_same_v<C, std::string>) struct Maker<C> : ListMaker<C, typename C::value_type> {
};

template <class First, class Second>
void Describe(Members& m, std::pair<First, Second>& pair) {
  m("Key", pair.first)("Value", pair.second);
}

// The fallback would not find the Describe above: it is declared after DescribedBeside, and lookup
// by argument searches engine and std but not this inner namespace.
template <class First, class Second>
struct Maker<std::pair<First, Second>> {
  using Pair = std::pair<First, Second>;
  static constexpr ObjectType Make() {
    return {{ValueKind::Object},
            &typeid(Pair),
            "pair",
            [](void* p, Members& m) { Describe(m, *static_cast<Pair*>(p)); },
            nullptr};
  }
};

// With virtual functions, any base of the object that dynamic_cast reaches will do. Plain classes
// carry no such knowledge, so the type must match exactly: a pointer to a plain base does not
// accept a stored derived object.
template <class T>
T* CastStored(const StoredObject& stored) {
  if constexpr (std::is_polymorphic_v<T>)
    return dynamic_cast<T*>(stored.described);
  else
    return stored.type && *stored.type == typeid(T) ? static_cast<T*>(stored.object) : nullptr;
}

template <class Pointer, class Target, PointerType::Ownership ownership>
struct PointerMaker {
  using T = std::remove_const_t<Target>;

  static void* Get(void* field) {
    Pointer& pointer = *static_cast<Pointer*>(field);
    if constexpr (ownership == PointerType::Weak)
      return const_cast<T*>(pointer.lock().get());
    else
      return const_cast<T*>(std::to_address(pointer));
  }

  // Checks before it assigns, so the field keeps its value on false. A std::unique_ptr always
  // refuses, since the object has an owner already. Shared and weak pointers need `owner`: they
  // join its reference count while pointing at the T, which may be a base part at another address.
  // An object held by a std::unique_ptr has no such count and is refused.
  static bool Set(void* field, const StoredObject& stored) {
    T* object = CastStored<T>(stored);
    if (!object) return false;
    Pointer& pointer = *static_cast<Pointer*>(field);
    if constexpr (ownership == PointerType::Plain)
      pointer = object;
    else if constexpr (ownership == PointerType::Unique)
      return false;
    else if (!stored.owner)
      return false;
    else
      pointer = std::shared_ptr<T>(stored.owner, object);
    return true;
  }

  static void Reset(void* field) { *static_cast<Pointer*>(field) = Pointer{}; }

  static StoredObject MakePlain(void* field) {
    Pointer& pointer = *static_cast<Pointer*>(field);
    if constexpr (ownership == PointerType::Shared) {
      auto object = std::make_shared<T>();
      pointer = object;
      // Braced initialisers run from left to right, so get() still sees the object before the move
      // empties the pointer.
      return {nullptr, object.get(), &typeid(T), std::move(object)};
    } else {
      auto object = std::make_unique<T>();
      T* plain = object.get();
      pointer = std::move(object);
      return {nullptr, plain, &typeid(T), nullptr};
    }
  }

  // Ownership passes only on true; on false the caller still has to delete the object. A former
  // object of the field is deleted.
  static bool Adopt(void* field, Described* described) {
    T* object = dynamic_cast<T*>(described);
    if (object) static_cast<Pointer*>(field)->reset(object);
    return object != nullptr;
  }

  static constexpr PointerType Make() {
    // The values follow the order of PointerType's fields. A field put between them shifts the
    // nulls, which fit any pointer, so change both places together.
    PointerType pointer{{ValueKind::Pointer}, ownership, nullptr, Get, nullptr, Set, Reset, nullptr, nullptr};
    // This test needs the full definition of T, so a class must be included, not just declared,
    // where a pointer to it is described.
    if constexpr (std::is_polymorphic_v<T>) {
      pointer.described = AsDescribed<T>;
      if constexpr (ownership == PointerType::Unique) pointer.adopt = Adopt;
    } else {
      pointer.target = &type<T>;
      if constexpr (ownership == PointerType::Shared || ownership == PointerType::Unique) pointer.make = MakePlain;
    }
    return pointer;
  }
};

// clang-format off
template <class T> struct Maker<std::shared_ptr<T>> : PointerMaker<std::shared_ptr<T>, T, PointerType::Shared> {};
template <class T> struct Maker<std::unique_ptr<T>> : PointerMaker<std::unique_ptr<T>, T, PointerType::Unique> {};
template <class T> struct Maker<std::weak_ptr<T>> : PointerMaker<std::weak_ptr<T>, T, PointerType::Weak> {};
template <class T> struct Maker<T*> : PointerMaker<T*, T, PointerType::Plain> {};
// clang-format on

}  // namespace describing

// Stands last so that every Maker above is known. The result refers to the ValueType part of a
// larger constant; copying it as a ValueType would lose the rest, so pass it on by reference.
template <class T>
const ValueType& ValueTypeOf() {
  return describing::type<T>;
}

}  // namespace engine
