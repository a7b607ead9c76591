// Addresses of the game's web pages and films. Nothing but Escape is percent-encoded or decoded.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game::UrlUtils {

bool IsURL(std::string_view link);
std::string Escape(std::string_view text);  // all but letters, digits and -._~ becomes %xx

// Nothing when the key is absent, and when the query is not clear: a part without "=", a key that is there twice.
std::optional<std::string> GetQuery(std::string_view url, std::string_view key);

// Sets a value in the query, a new one at the end; a fragment is dropped. What is no full address stays as it is.
std::string Add(std::string_view url, std::string_view key, std::string_view value);
std::string AddHash(std::string_view url, std::string_view hash);  // only one that begins with "#"
std::string Replace(std::string_view url, std::string_view from, std::string_view to);

// The address with what our pages want to know: the system, our version, the session if there is one.
struct PageRequest {
  std::string_view session{}, hash{};
  bool isIPhone = false;
  bool isDevelopment = false;  // adds a random number, so that no page comes from a cache
};
std::string BuildRequestUrl(std::string_view targetUrl, const PageRequest& request);

// Whether the page lies on one of the game's own hosts: only those may get the session.
bool IsRequiredSession(std::string_view url, std::span<const std::string> gameHosts);

// Which films a web page may have played: .mp4 files in one folder of a storage, and on sub-domains of our domains.
struct MovieSources {
  std::string storageFolder;         // as "https://storage.example.com/films/"
  std::vector<std::string> domains;  // as "example.com"
};
bool ValidateKestrovaURL(std::string_view url, const MovieSources& sources);

}  // namespace game::UrlUtils
