// JSON documents as trees of shared nodes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A text that is no JSON; `Position` is the byte at which reading stopped.
class JsonError : public std::runtime_error {
 public:
  JsonError(const std::string& what, std::size_t position);
  std::size_t Position() const { return position_; }

 private:
  std::size_t position_;
};

class JsonNode;
struct JsonMember;

enum class JsonKind : std::uint8_t { Missing, Null, Boolean, Number, String, Array, Object };

// How scalars are written: all as strings, as the game's servers want them, or each as what it is.
enum class JsonScalars { Quoted, Typed };

// A handle to a node; copies share the node, so a change made through one is seen through all.
//
// Scalars never change and keep the text in which they stood: 12.0 stays "12.0", null is "null", and "12" reads
// like 12. A missing node is an empty handle and equals nullptr; a JSON null is present. Members keep the order in
// which they were first set. Trees that nobody changes may be read, copied and dropped by several threads at once.
//
//   JsonNode data = JsonNode::Object({{"id", 5}, {"list", JsonNode::Array({1, 2})}});
//   if (data["name"] != nullptr) Show(data["name"].Value());
//   for (const JsonNode& item : data["list"].Items()) ...
//   for (const JsonMember& member : data.Members()) ...
//
// References and spans into a container hold until that container is changed.
class JsonNode {
 public:
  JsonNode() = default;
  JsonNode(std::nullptr_t) {}
  JsonNode(std::string_view text);
  JsonNode(const char* text) : JsonNode(std::string_view(text)) {}
  JsonNode(const std::string& text) : JsonNode(std::string_view(text)) {}
  JsonNode(bool value);
  JsonNode(int value) : JsonNode(static_cast<long long>(value)) {}
  JsonNode(unsigned value) : JsonNode(static_cast<long long>(value)) {}
  JsonNode(long value) : JsonNode(static_cast<long long>(value)) {}
  JsonNode(unsigned long value) : JsonNode(static_cast<unsigned long long>(value)) {}
  JsonNode(long long value);
  JsonNode(unsigned long long value);
  JsonNode(float value);
  JsonNode(double value);
  JsonNode(const void*) = delete;  // else any pointer would be a boolean

  static JsonNode Null();
  static JsonNode Number(std::string_view digits);  // a number that already is text
  static JsonNode Array(std::initializer_list<JsonNode> items = {});
  static JsonNode Object(std::initializer_list<std::pair<std::string_view, JsonNode>> members = {});

  // Strict JSON, at most 512 levels deep. Members whose value is "" are dropped; of members with the same name the last
  // one's value counts. Raises a JsonError.
  static JsonNode Parse(std::string_view text);

  JsonNode(const JsonNode& other) noexcept : node_(other.node_) {
    if (node_) Hold();
  }
  JsonNode(JsonNode&& other) noexcept : node_(std::exchange(other.node_, nullptr)) {}
  JsonNode& operator=(JsonNode other) noexcept {
    std::swap(node_, other.node_);
    return *this;
  }
  ~JsonNode() {
    if (node_) Release();
  }

  JsonKind Kind() const;
  bool IsContainer() const { return Kind() >= JsonKind::Array; }
  explicit operator bool() const { return node_ != nullptr; }
  bool operator==(std::nullptr_t) const { return node_ == nullptr; }
  bool IsSameNode(const JsonNode& other) const { return node_ == other.node_; }

  // The text of a scalar; "" for arrays, objects and missing nodes.
  std::string_view Value() const&;
  std::string Value() && { return std::string(std::as_const(*this).Value()); }

  // The member or item, or a missing node: also for any key of an array, and any key or index of a scalar.
  const JsonNode& operator[](std::string_view key) const&;
  const JsonNode& operator[](std::size_t index) const&;
  JsonNode operator[](std::string_view key) && { return std::as_const(*this)[key]; }
  JsonNode operator[](std::size_t index) && { return std::as_const(*this)[index]; }
  bool Has(std::string_view key) const { return (*this)[key] != nullptr; }

  std::size_t Count() const;                     // members or items; 0 for scalars and missing nodes
  std::span<const JsonNode> Items() const&;      // of an array, else empty
  std::span<const JsonMember> Members() const&;  // of an object, else empty
  // Of a temporary: `for (const JsonNode& item : Parse(text)["list"].Items())` must not outlive its list.
  std::vector<JsonNode> Items() &&;
  std::vector<JsonMember> Members() &&;

  // Changes; on a node of another kind they raise std::logic_error. A missing node given as value stands for "nothing
  // there": it removes the member, and in an array it becomes a JSON null.
  JsonNode& Set(std::string_view key, JsonNode value);  // a new member comes last, a replaced one keeps its place
  JsonNode& Set(std::size_t index, JsonNode value);
  JsonNode& Add(JsonNode value);
  bool Remove(std::string_view key);  // false when there is no such member
  void Remove(std::size_t index);

  JsonNode Clone() const;  // shares nothing that can change

  // One line without blanks, members in their order. A missing node is written as null.
  std::string Write(JsonScalars scalars = JsonScalars::Quoted) const;

 private:
  friend class JsonBuilder;
  struct Node;
  struct Scalar;
  struct ArrayNode;
  struct ObjectNode;

  explicit JsonNode(Node* node) : node_(node) {}
  void Hold() const noexcept;
  void Release() noexcept;

  Node* node_ = nullptr;
};

struct JsonMember {
  JsonNode key;  // a string
  JsonNode value;

  std::string_view Key() const { return key.Value(); }
};

}  // namespace engine
