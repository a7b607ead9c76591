// A directory of its own for a test, gone at the test's end.
#pragma once

#include <stdlib.h>

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/files.h"

class TemporaryDirectory {
 public:
  TemporaryDirectory() {
    if (!mkdtemp(path_.data())) throw std::runtime_error("No temporary directory");
  }
  ~TemporaryDirectory() { engine::DeleteDirectory(path_); }
  TemporaryDirectory(const TemporaryDirectory&) = delete;
  TemporaryDirectory& operator=(const TemporaryDirectory&) = delete;

  const std::string& Path() const { return path_; }
  std::string operator/(std::string_view name) const { return engine::JoinPath(path_, name); }

 private:
  std::string path_ = "/tmp/test-XXXXXX";
};
