/*
 * Answers a request for a picture from a list of entries. A missing picture gets an entry without
 * a material, which marks the download as under way and keeps a second one from starting. The
 * routine then fills or drops that entry and tells the handlers. The list is trimmed from its old
 * end after a request that did not find its picture ready. Handlers are held weakly, so a
 * subscription lasts as long as its caller keeps it.
 */
#include "game/services/assets/image_store.h"

#include <algorithm>

#include "engine/base/crash_report.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/services/assets/material_manager.h"

namespace game {
namespace {

struct ImagesState {
  Handle<ImageStore> store;
};

}  // namespace

ImageStore* ImageStore::Instance() {
  return LoopState<ImagesState>().store.Get();
}

void ImageStore::OnCreate() {
  if (Instance()) return Object().Destroy();
  Object().KeepAcrossLoads();
  LoopState<ImagesState>().store = this;
}

std::vector<ImageStore::Entry>::iterator ImageStore::Find(const std::string& url) {
  return std::find_if(images_.begin(), images_.end(), [&](const Entry& entry) { return entry.url == url; });
}

std::shared_ptr<Material> ImageStore::GetImage(const std::string& url) {
  if (url.empty()) return nullptr;
  const auto stored = Find(url);
  if (stored != images_.end() && stored->material) return stored->material;
  Fetch(url);
  CheckCacheSize();
  return nullptr;
}

Task<std::shared_ptr<Material>> ImageStore::GetImageAsync(std::string url, CancellationToken token) {
  const Handle<ImageStore> self = this;
  if (url.empty()) co_return nullptr;
  if (const RoutineHandle load = Fetch(url)) {
    co_await WithToken(load, token);
    // The store may have been destroyed during the wait, and its list with it.
    if (!self) co_return nullptr;
    CheckCacheSize();
  }
  const auto stored = Find(url);
  co_return stored == images_.end() ? nullptr : stored->material;
}

void ImageStore::RemoveImage(const std::string& url) {
  std::erase_if(images_, [&](const Entry& entry) { return entry.url == url; });
}

void ImageStore::ClearAll() {
  images_.clear();
  // A load left running would put its picture back through the insert in Load.
  StopAllRoutines();
}

RoutineHandle ImageStore::Fetch(const std::string& url) {
  if (Find(url) != images_.end()) return nullptr;
  images_.push_back({url, nullptr});
  return StartRoutine(Load(url));
}

Steps ImageStore::Load(std::string url) {
  const std::shared_ptr<HttpCall> request = GamePlatform().http->Send({.url = url});
  co_yield request;
  ImageStoreEventArgs event{url, nullptr, {}};
  try {
    event.Mat = MaterialManager::CreateMaterial(*request);
    event.Mat->name = url;
  } catch (const PictureError& problem) {
    event.Error = problem.what();
  }
  if (event.Mat) {
    auto stored = Find(url);
    if (stored == images_.end()) stored = images_.insert(stored, {url, nullptr});  // forgotten meanwhile
    stored->material = event.Mat;
  } else {
    RemoveImage(url);
  }
  // Comes last, so that a handler that calls GetImage gets the new picture, or after a failure
  // starts a fresh download.
  Raise(event);
}

void ImageStore::CheckCacheSize() {
  // A 51st entry pushes out the first, even one that is still loading; Load then adds that one
  // again at the end.
  if (images_.size() > MAX_CACHE_COUNT) images_.erase(images_.begin());
}

Subscription ImageStore::ImageStoreEvent(Handler handler) {
  std::erase_if(handlers_, [](const auto& known) { return known.expired(); });
  auto kept = std::make_shared<Handler>(std::move(handler));
  handlers_.push_back(kept);
  return kept;
}

void ImageStore::Raise(const ImageStoreEventArgs& event) {
  const auto handlers = handlers_;  // they may come and go meanwhile
  for (const auto& weak : handlers) {
    // The lock keeps the handler alive through its own call, even if it drops its subscription
    // there.
    const auto handler = weak.lock();
    if (!handler) continue;
    try {
      (*handler)(event);
    } catch (...) {
      ReportException(std::current_exception());
    }
  }
}

}  // namespace game
