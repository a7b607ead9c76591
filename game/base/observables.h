// Values that screens watch.
//
//   ValueSubject<std::string> error("");
//   subscriptions_.Add(error.Skip(1).Subscribe([this](const std::string& text) { Show(text); }));
//
// The callback of a subscription that has ended is not called again, not even with a value that is just being sent.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game {

// A stream of values; it never ends and carries no errors. Copies are the same stream.
template <class T>
class Observable {
 public:
  using Observer = std::function<void(const T&)>;
  using Source = std::function<Subscription(Observer)>;

  explicit Observable(Source source) : source_(std::move(source)) {}

  [[nodiscard]] Subscription Subscribe(Observer observer) const { return source_(std::move(observer)); }

  // Without the first `count` values after each subscription.
  Observable Skip(int count) const {
    return Observable([source = source_, count](Observer observer) {
      return source([observer = std::move(observer), remaining = count](const T& value) mutable {
        if (remaining < 1) return observer(value);
        --remaining;
      });
    });
  }

  Observable Where(std::function<bool(const T&)> predicate) const {
    return Observable([source = source_, predicate = std::move(predicate)](Observer observer) {
      return source([observer = std::move(observer), predicate](const T& value) {
        if (predicate(value)) observer(value);
      });
    });
  }

 private:
  Source source_;
};

// Holds the current value and gives it to each new subscriber at once. Copies are the same subject.
template <class T>
class ValueSubject : public Observable<T> {
 public:
  explicit ValueSubject(T value) : ValueSubject(std::make_shared<State>(State{std::move(value), {}})) {}

  const T& Value() const { return state_->value; }

  // Tells everyone in order of subscription, also when the value is the same as before.
  void Send(T value) {
    auto state = state_;  // an observer may destroy this subject
    state->value = value;
    std::erase_if(state->observers, [](auto& observer) { return observer.expired(); });
    for (auto& observer : std::vector(state->observers)) {
      if (auto alive = observer.lock()) (*alive)(value);
    }
  }

 private:
  using Observer = typename Observable<T>::Observer;
  struct State {
    T value;
    std::vector<std::weak_ptr<Observer>> observers;
  };

  explicit ValueSubject(std::shared_ptr<State> state)
      : Observable<T>([state](Observer observer) -> Subscription {
          auto subscription = std::make_shared<Observer>(std::move(observer));
          state->observers.push_back(subscription);
          (*subscription)(T(state->value));
          return subscription;
        }),
        state_(std::move(state)) {}

  std::shared_ptr<State> state_;
};

// The subscriptions of a screen, ended together and in the order in which they were added.
class CompositeDisposable {
 public:
  CompositeDisposable() = default;
  CompositeDisposable(const CompositeDisposable&) = delete;
  CompositeDisposable& operator=(const CompositeDisposable&) = delete;
  ~CompositeDisposable() { Clear(); }

  // Once disposed, it ends the subscription at once.
  void Add(Subscription subscription) {
    if (!isDisposed_) subscriptions_.push_back(std::move(subscription));
  }
  void Clear() {
    auto subscriptions = std::exchange(subscriptions_, {});
    for (Subscription& subscription : subscriptions) subscription = nullptr;
  }
  void Dispose() {
    if (std::exchange(isDisposed_, true)) throw std::logic_error("CompositeDisposable was already disposed.");
    Clear();
  }
  std::size_t Count() const { return subscriptions_.size(); }

 private:
  std::vector<Subscription> subscriptions_;
  bool isDisposed_ = false;
};

}  // namespace game
