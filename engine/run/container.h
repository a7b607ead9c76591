// Finds services by type.
//
//   container.BindSingle<CardMasterRegistry, ICardAssets, ICardMasterRegistry>(
//       [](Container&) { return std::make_shared<CardMasterRegistry>(); });
//   std::shared_ptr<ICardAssets> assets = container.Resolve<ICardAssets>();
//
// An installer is a function that takes a Container& and binds what belongs together.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

class Container {
 public:
  // What is not bound here is looked for in the parent, which must outlive this one.
  explicit Container(Container* parent = nullptr) : parent_(parent) {}
  Container(const Container&) = delete;
  Container& operator=(const Container&) = delete;

  template <class T>
  using Factory = std::function<std::shared_ptr<T>(Container&)>;

  // One shared instance, made at the first request and found under T and all the interfaces.
  template <class T, class... Interfaces>
  void BindSingle(Factory<T> make) {
    BindAll<T, Interfaces...>(std::move(make), true);
  }
  // A new instance at every request.
  template <class T, class... Interfaces>
  void BindEach(Factory<T> make) {
    BindAll<T, Interfaces...>(std::move(make), false);
  }
  template <class T, class... Interfaces>
  void BindInstance(std::shared_ptr<T> instance) {
    BindSingle<T, Interfaces...>([instance](Container&) { return instance; });
  }
  // Binding a type again replaces its binding; what has been resolved before stays as it is.

  template <class T>
  bool Has() const {
    return Find(Key<T>()) != nullptr;
  }
  // Throws when T is not bound, or needs itself to be made.
  template <class T>
  std::shared_ptr<T> Resolve() {
    return std::static_pointer_cast<T>(Make(Key<T>(), __PRETTY_FUNCTION__));
  }

 private:
  using TypeKey = const void*;
  template <class T>
  static TypeKey Key() {
    static char mark;
    return &mark;
  }

  // One for each bound class, shared by its interfaces.
  struct Source {
    std::function<std::shared_ptr<void>(Container&)> make;
    bool isSingle = false;
    bool isBeingMade = false;
    std::shared_ptr<void> instance;
  };
  struct Binding {
    std::shared_ptr<Source> source;
    std::shared_ptr<void> (*cast)(const std::shared_ptr<void>&);
  };

  template <class T, class... Interfaces>
  void BindAll(Factory<T> make, bool isSingle) {
    auto source = std::make_shared<Source>();
    source->make = [make = std::move(make)](Container& container) -> std::shared_ptr<void> { return make(container); };
    source->isSingle = isSingle;
    bindings_[Key<T>()] = {source, [](const std::shared_ptr<void>& made) { return made; }};
    ((bindings_[Key<Interfaces>()] = {source,
                                      [](const std::shared_ptr<void>& made) -> std::shared_ptr<void> {
                                        return std::shared_ptr<Interfaces>(std::static_pointer_cast<T>(made));
                                      }}),
     ...);
  }

  const Binding* Find(TypeKey key) const;
  std::shared_ptr<void> Make(TypeKey key, const char* request);

  Container* parent_;
  std::unordered_map<TypeKey, Binding> bindings_;
};

}  // namespace engine
