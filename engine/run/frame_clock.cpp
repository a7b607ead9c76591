/*
 * Paces the frame loop. After a frame that showed a picture it sleeps out the full frame time;
 * otherwise news from another thread can cut the wait short, and a run of frames after news does
 * not wait at all.
 */
#include "engine/run/frame_clock.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {
namespace {

// Never destroyed: threads may still have news when the program ends.
struct News {
  std::mutex lock;
  std::condition_variable changed;
  bool hasCome = false;

  static News& Get() {
    static auto& news = *new News;
    return news;
  }
};

bool hasShown = false;  // since the last frame began

}  // namespace

void TellShown() {
  hasShown = true;
}

void TellNews() {
  News& news = News::Get();
  {
    const std::lock_guard guard(news.lock);
    news.hasCome = true;
  }
  news.changed.notify_one();
}

void FrameClock::AwaitFrame(int framesPerSecond) {
  using Clock = std::chrono::steady_clock;
  // Counts from the end of the last wait: 60 frames per second give 16,666,666 ns. A rate below 1
  // is taken as 1, which also avoids a division by zero.
  const Clock::time_point due(std::chrono::nanoseconds(last_ + 1'000'000'000 / std::max(framesPerSecond, 1)));
  const bool isSeen = std::exchange(hasShown, false);
  if (isSeen) std::this_thread::sleep_until(due);
  News& news = News::Get();
  {
    std::unique_lock guard(news.lock);
    const auto hasCome = [&] { return news.hasCome; };
    // The predicate is checked before waiting, so news that came earlier is not missed.
    if (!isSeen && framesAtOnce_ == 0) news.changed.wait_until(guard, due, hasCome);
    // News refills the count to 10; a frame without news takes one off, down to 0.
    framesAtOnce_ = std::exchange(news.hasCome, false) ? FRAMES_FOR_NEWS : std::max(framesAtOnce_ - 1, 0);
  }
  last_ = std::chrono::nanoseconds(Clock::now().time_since_epoch()).count();
}

}  // namespace engine
