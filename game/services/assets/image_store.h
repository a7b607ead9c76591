// Pictures that the server names by web address: each is fetched once, and some fifty are kept.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/material.h"
#include "engine/run/cancellation.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

struct ImageStoreEventArgs {
  std::string Url;
  std::shared_ptr<Material> Mat;  // null on failure
  std::string Error;
};

// The first component of this kind is the store; it outlives its scene. Later ones remove themselves.
class ImageStore : public Component {
 public:
  static constexpr int MAX_CACHE_COUNT = 50;
  static ImageStore* Instance();  // null: there is none

  // At once when it is here. Otherwise null, and it is fetched: the event tells when.
  std::shared_ptr<Material> GetImage(const std::string& url);
  // Waits for it. Null when it cannot be had, and at once when it is being fetched already. Who cancels ends only the
  // wait.
  Task<std::shared_ptr<Material>> GetImageAsync(std::string url, CancellationToken token);
  // The store forgets it; whoever shows it goes on.
  void RemoveImage(const std::string& url);
  void ClearAll();  // what is being fetched, too, without an event

  // Told about every picture that was fetched, and every one that could not be.
  [[nodiscard]] Subscription ImageStoreEvent(std::function<void(const ImageStoreEventArgs&)> handler);

 private:
  struct Entry {
    std::string url;
    std::shared_ptr<Material> material;  // null while it is fetched
  };
  using Handler = std::function<void(const ImageStoreEventArgs&)>;

  void OnCreate() override;
  std::vector<Entry>::iterator Find(const std::string& url);
  RoutineHandle Fetch(const std::string& url);  // null when it is here or on its way
  Steps Load(std::string url);
  void CheckCacheSize();
  void Raise(const ImageStoreEventArgs& event);

  std::vector<Entry> images_;  // the oldest first
  std::vector<std::weak_ptr<Handler>> handlers_;
};

}  // namespace game
