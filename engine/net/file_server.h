// A small web server for one folder on the loopback address: the stand-in of a content server.
#pragma once

#include <memory>
#include <string>

namespace engine {

class FileServer {
 public:
  explicit FileServer(const std::string& folder);  // on a free port; throws when it cannot listen
  ~FileServer();                                   // cuts what is under way

  std::string Url(const std::string& path = "/") const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
