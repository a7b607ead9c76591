/*
 * Takes web addresses apart, rebuilds their queries and decides which pages may receive the
 * session and which films may be played. Read does the splitting for the functions that look
 * inside an address; ReadWebPage puts stricter conditions before it, and the two yes-or-no checks
 * at the end build on that. BuildRequestUrl sends an address through Add once per parameter and
 * appends the fragment last, since Add drops it. No state is kept: the views in an Address point
 * into the caller's text, which has to outlive them.
 */
#include "game/base/text/url_utils.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/names.h"
#include "game/base/numbers/chance.h"
#include "game/base/version.h"

namespace game::UrlUtils {
namespace {

struct Address {
  std::string_view scheme, host, path;    // the host without user and port, the path with its "/"
  std::string_view beforeQuery, query{};  // the query without its "?"
};

std::optional<Address> Read(std::string_view url) {
  std::size_t colon = url.find("://");
  if (colon == std::string_view::npos || colon == 0) return std::nullopt;
  Address address;
  address.scheme = url.substr(0, colon);
  url = url.substr(0, url.find('#'));
  std::size_t question = url.find('?');
  address.beforeQuery = url.substr(0, question);
  if (question != std::string_view::npos) address.query = url.substr(question + 1);

  // When "://" first occurs in the query or the fragment, colon + 3 lies beyond what is left and
  // substr would throw. The limit leaves an empty rest instead, and the empty host then refuses
  // the address.
  std::string_view rest = address.beforeQuery.substr(std::min(colon + 3, address.beforeQuery.size()));
  std::size_t slash = std::min(rest.find('/'), rest.size());
  address.path = rest.substr(slash);
  address.host = rest.substr(0, slash);
  address.host.remove_prefix(address.host.rfind('@') + 1);  // npos + 1 is 0
  address.host = address.host.substr(0, address.host.find(':'));
  if (address.host.empty()) return std::nullopt;
  return address;
}

// Only what everybody who may follow it reads alike. Browsers take "\" for "/", and leave out line feeds and tabs;
// where no scheme stands before "://", an address leads to what comes first in it; and a host with "ı" is not the one
// with "i".
std::optional<Address> ReadWebPage(std::string_view url) {
  const auto isAmbiguous = [](char c) { return c == '\\' || static_cast<unsigned char>(c) <= ' '; };
  const auto address = std::ranges::none_of(url, isAmbiguous) ? Read(url) : std::nullopt;
  const bool isOnWeb =
      address && (EqualsIgnoreCase(address->scheme, "https") || EqualsIgnoreCase(address->scheme, "http"));
  // isOnWeb has to come first, as it is what guarantees that address holds a value.
  return isOnWeb && std::ranges::none_of(address->host, [](char c) { return c & 0x80; }) ? address : std::nullopt;
}

// The path includes its leading "/", so "/a.mp4" is long enough and "/.mp4" is not. Steps upwards
// are refused, also when their dots are percent-encoded; otherwise a path could begin with the
// right folder and still lead out of it.
bool IsMovie(std::string_view path) {
  return path.ends_with(".mp4") && path.size() > 5 && path.find("/../") == std::string_view::npos &&
         FindIgnoreCase(path, "%2e") == std::string_view::npos;
}

}  // namespace

bool IsURL(std::string_view link) {
  return link.starts_with("http");
}

std::string Escape(std::string_view text) {
  std::string escaped;
  for (char c : text) {
    bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.' ||
                   c == '_' || c == '~';
    // Works byte by byte, so one UTF-8 character becomes several groups: "é" gives "%C3%A9". The
    // cast keeps bytes from 0x80 upwards from turning negative where char is signed.
    escaped += isPlain ? std::string(1, c) : "%" + ToUpper(HexText(static_cast<unsigned char>(c), 2));
  }
  return escaped;
}

std::optional<std::string> GetQuery(std::string_view url, std::string_view key) {
  auto address = Read(url);
  if (!address || address->query.empty()) return std::nullopt;
  std::vector<std::string> keys;
  std::optional<std::string> value;
  // Runs on to the last part even after the key was found, because a later part can still make the
  // query unclear: "a=1&b=2" gives "1" for "a", but "a=1&a=2" gives nothing.
  for (const std::string& part : engine::Split(address->query, "&")) {
    std::vector<std::string> pieces = engine::Split(part, "=");
    if (pieces.size() < 2 || std::ranges::find(keys, pieces[0]) != keys.end()) return std::nullopt;
    if (pieces[0] == key) value = pieces[1];
    keys.push_back(std::move(pieces[0]));
  }
  return value;
}

// Rebuilds the whole query from pairs. A known name keeps its place: setting "a" to "3" in
// "?a=1&b=2" gives "?a=3&b=2". Key and value go in as they are, so text that contains "&", "=" or
// "#" has to pass through Escape first.
std::string Add(std::string_view url, std::string_view key, std::string_view value) {
  auto address = Read(url);
  if (!address) return std::string(url);
  std::vector<std::pair<std::string, std::string>> pairs;
  auto set = [&](std::string name, std::string_view to) {
    auto known = std::ranges::find(pairs, name, [](auto& pair) { return pair.first; });
    // Inserting may move the vector's storage, so the returned iterator has to replace the old
    // one.
    if (known == pairs.end()) known = pairs.insert(known, {std::move(name), ""});
    known->second = to;
  };
  if (!address->query.empty()) {
    for (const std::string& part : engine::Split(address->query, "&")) {
      std::vector<std::string> pieces = engine::Split(part, "=");
      set(pieces[0], pieces.size() == 2 ? pieces[1] : "");
    }
  }
  set(std::string(key), value);

  std::string result(address->beforeQuery);
  char mark = '?';
  for (auto& [name, text] : pairs) {
    result.append(1, mark).append(name).append("=").append(text);
    mark = '&';
  }
  return result;
}

std::string AddHash(std::string_view url, std::string_view hash) {
  std::string result(url);
  return !url.empty() && hash.starts_with('#') ? result.append(hash) : result;
}

std::string Replace(std::string_view url, std::string_view from, std::string_view to) {
  return from.empty() ? std::string(url) : engine::Replace(url, from, to);
}

std::string BuildRequestUrl(std::string_view targetUrl, const PageRequest& request) {
  if (targetUrl.empty()) return "";
  std::string url(targetUrl);
  if (request.isDevelopment) url = Add(url, "rnd", NumberText(MathUtils::RandomNumber(0, 9999)));
  url = Add(url, "os", request.isIPhone ? "I" : "A");
  url = Add(url, "version", ApplicationVersion);
  // The host is not looked at here; whether a page may get the session is what IsRequiredSession
  // answers.
  if (!request.session.empty()) url = Add(url, "session", request.session);
  return AddHash(url, request.hash);
}

// Whole hosts are compared, regardless of case, so a sub-domain needs an entry of its own.
bool IsRequiredSession(std::string_view url, std::span<const std::string> gameHosts) {
  const auto address = ReadWebPage(url);
  return address && std::ranges::any_of(gameHosts, [&](auto& host) {
           const auto asAddress = Read(host);  // a host may be given with its scheme
           return EqualsIgnoreCase(asAddress ? asAddress->host : std::string_view(host), address->host);
         });
}

bool ValidateKestrovaURL(std::string_view url, const MovieSources& sources) {
  const auto address = ReadWebPage(url);
  // A query or a fragment makes beforeQuery shorter than url, so film addresses with either are
  // refused.
  if (!address || address->beforeQuery != url || !IsMovie(address->path)) return false;
  if (!sources.storageFolder.empty() && url.starts_with(sources.storageFolder)) return true;
  // The added dot demands a sub-domain: for "example.com", "cdn.example.com" passes, while
  // "example.com" and "myexample.com" do not. An empty domain is skipped, as it would reduce the
  // test to a final dot.
  return std::ranges::any_of(sources.domains,
                             [&](auto& domain) { return !domain.empty() && address->host.ends_with("." + domain); });
}

}  // namespace game::UrlUtils
