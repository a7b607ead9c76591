// The game's bundles for the pages: a content server of our own, and the asset system as the game starts it.
#pragma once

#include "engine/net/file_server.h"
#include "engine/run/task.h"

namespace gallery {

class Artwork {
 public:
  Artwork();
  bool IsReady() const { return start_.IsDone(); }
  // Raises what went wrong.
  void Check() const;

 private:
  static engine::Task<> Start(std::string server);
  engine::FileServer server_;
  engine::Task<> start_;
};

}  // namespace gallery
