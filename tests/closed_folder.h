// A folder that refuses whoever runs the tests, wherever they run.
#pragma once

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <string>

// It and all below it are closed. Root is refused nothing, so it plays somebody else.
class Closed {
 public:
  explicit Closed(std::string path) : path_(std::move(path)) {
    EXPECT_EQ(chmod(path_.c_str(), 0), 0);
    EXPECT_TRUE(geteuid() != 0 || seteuid(65534) == 0);
  }
  ~Closed() {
    EXPECT_TRUE(getuid() != 0 || seteuid(0) == 0);
    EXPECT_EQ(chmod(path_.c_str(), 0700), 0);
  }

 private:
  std::string path_;
};
