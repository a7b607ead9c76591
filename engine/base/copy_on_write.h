// A value that copies share until one of them changes it, so that copying costs no more than a pointer.
#pragma once

#include <atomic>
#include <memory>

#include "engine/base/describe.h"

namespace engine {

template <class T>
class CopyOnWrite {
 public:
  const T& operator*() const { return value_ ? *value_ : Empty(); }
  const T* operator->() const { return &**this; }

  // For changes. Never keep the reference: the next copy shares the value again.
  T& Write() {
    if (!value_)
      value_ = std::make_shared<T>();
    else if (value_.use_count() != 1)
      value_ = std::make_shared<T>(*value_);
    else
      std::atomic_thread_fence(std::memory_order_acquire);  // another thread's copy may just have let go of it
    return *value_;
  }

  // Back to a fresh T.
  void Clear() { value_.reset(); }

  void Describe(Members& m) {
    if (m.IsReading()) {
      m("Value", Write());
    } else if (value_) {  // the fresh T that all others show would be stored many times
      m("Value", *value_);
    }
  }

 private:
  static const T& Empty() {
    static const T empty{};
    return empty;
  }

  std::shared_ptr<T> value_;
};

}  // namespace engine
