// Keeps a folder for one user at a time, in this process or another, until he ends, however he ends.
#pragma once

#include <string>

namespace engine {

class FolderHold {
 public:
  explicit FolderHold(const std::string& folder);  // makes it when it is missing
  ~FolderHold();
  FolderHold(const FolderHold&) = delete;

  bool IsMine() const { return isMine_; }  // or else somebody holds it already

 private:
  int lock_;
  bool isMine_ = true;
};

}  // namespace engine
