// Pictures that the server names by web address: each is fetched once, and some fifty are kept.
#pragma once

#include <functional>
#include <memory>
#include <string>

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
  Task<std::shared_ptr<Material>> GetImageAsync(std::string url, CancellationToken token);
  void RemoveImage(const std::string& url);
  void ClearAll();

  // Told about every picture that was fetched, and every one that could not be.
  [[nodiscard]] Subscription OnImageLoaded(std::function<void(const ImageStoreEventArgs&)> handler);

  ImageStore();
  ~ImageStore() override;

 private:
  struct Parts;
  void OnCreate() override;
  std::unique_ptr<Parts> parts_;
};

}  // namespace game
