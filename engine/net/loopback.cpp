/*
 * Decides by text alone, without looking up names, whether a URL points at this computer, and
 * rewrites plain HTTP addresses that do not.
 */
#include "engine/net/loopback.h"

#include "engine/base/text.h"

namespace engine {

bool IsLoopback(std::string_view url) {
  const size_t scheme = url.find("://");
  if (scheme == url.npos) return false;
  url.remove_prefix(scheme + 3);
  const std::string_view authority = url.substr(0, url.find_first_of("/?#"));
  for (std::string_view host : {"127.0.0.1", "localhost", "[::1]"}) {
    if (!authority.starts_with(host)) continue;
    const std::string_view port = authority.substr(host.size());
    // What follows the host must be nothing or a port: "localhost:8080" passes, while
    // "localhost.example" leaves ".example" and fails.
    return port.empty() || (port[0] == ':' && port.find_first_not_of("0123456789", 1) == port.npos);
  }
  return false;
}

std::string Secured(std::string_view url) {
  constexpr std::string_view PLAIN = "http://";
  if (!EqualsIgnoreCase(url.substr(0, PLAIN.size()), PLAIN) || IsLoopback(url)) return std::string(url);
  return std::string("https://").append(url.substr(PLAIN.size()));
}

}  // namespace engine
