/*
 * Checks how addresses are read and built, and which ones may receive a session or supply a film.
 * The two decisions are tried on listed addresses first and then on every string that six pieces
 * can form. In that last test libcurl reads the accepted addresses independently, so the helpers
 * are measured against where a request would really go.
 */
#include "game/base/text/url_utils.h"

#include <curl/curl.h>
#include <gtest/gtest.h>

#include <array>
#include <memory>

namespace game {
namespace {

TEST(UrlUtils, ReadsClearQueriesOnly) {
  const std::string page = "https://a.example/p";
  // The value is neither decoded nor read past a second equals sign, and the query ends at the
  // hash, so x=5 behind it is not seen.
  EXPECT_EQ(UrlUtils::GetQuery(page + "?x=1&y=%20=3#?x=5", "y"), "%20");
  // One unclear part spoils the whole query: x=1 is not returned when y has no value, nor when x
  // occurs twice.
  for (const char* query : {"", "?", "?x=1&y", "?x=1&x=2", "?z=1"}) {
    EXPECT_EQ(UrlUtils::GetQuery(page + query, "x"), std::nullopt) << query;
  }
  EXPECT_EQ(UrlUtils::GetQuery("x=1", "x"), std::nullopt);
}

TEST(UrlUtils, SetsValuesInPlace) {
  struct Case {
    const char *url, *result;
  };
  for (auto [url, result] : {
           Case{"https://a.example/p", "https://a.example/p?a=1"},
           Case{"https://a.example/p?b=2&a=0&c=3=4#top", "https://a.example/p?b=2&a=1&c="},
           Case{"", ""},
           Case{"no address", "no address"},
       }) {
    EXPECT_EQ(UrlUtils::Add(url, "a", "1"), result);
  }
  EXPECT_EQ(UrlUtils::BuildRequestUrl("https://a.example/p#x", {.session = "s", .hash = "#y"}),
            "https://a.example/p?os=A&version=15.2.0&session=s#y");
  EXPECT_EQ(UrlUtils::BuildRequestUrl("https://a.example/p", {.hash = "y", .isIPhone = true}),
            "https://a.example/p?os=I&version=15.2.0");
  // The value varies, so only the parameter's name is looked for.
  EXPECT_NE(UrlUtils::BuildRequestUrl("https://a.example/p", {.isDevelopment = true}).find("?rnd="), std::string::npos);
}

TEST(UrlUtils, SessionsStayOnTheGamesHosts) {
  const std::vector<std::string> hosts{"api.example.com", "ext.example.com"};
  // Hosts match in any letter case, and a port or a missing path does not matter.
  for (const char* url :
       {"https://api.example.com/page?x=1", "https://EXT.example.com", "https://api.example.com:443/"}) {
    EXPECT_TRUE(UrlUtils::IsRequiredSession(url, hosts)) << url;
  }
  // The host must match as a whole, so the name does not count in a query, a path, the start of a
  // longer host or the part before an @. A backslash, # or ? ends the host early for some readers,
  // which puts the real host before the @. The dotless ı must not be folded into i.
  for (const char* url :
       {"https://evil.example/?next=https://api.example.com/", "https://evil.example/api.example.com",
        "https://api.example.com.evil.example/", "https://api.example.com@evil.example/",
        "https://evil.example\\@api.example.com/", "https://evil.example#@api.example.com/",
        "https://evil.example?@api.example.com/", "https://apı.example.com/", "api.example.com", ""}) {
    EXPECT_FALSE(UrlUtils::IsRequiredSession(url, hosts)) << url;
  }
}

TEST(UrlUtils, FilmsComeFromOurPlacesOnly) {
  const UrlUtils::MovieSources sources{"https://storage.example/films/", {"game.example", "fans.example", ""}};
  // A film either lies under the storage address, compared with its scheme, or on a subdomain of a
  // listed name, where http will do too.
  for (const char* url :
       {"https://storage.example/films/a/b.mp4", "http://cdn.game.example/x.mp4", "https://a.b.fans.example/x/y.mp4"}) {
    EXPECT_TRUE(UrlUtils::ValidateKestrovaURL(url, sources)) << url;
  }
  // The listed name itself is not enough, since a dot must precede it: evilgame.example merely
  // ends alike. A path with .. is refused although it starts with the storage address, and so are
  // a file without a name and a query.
  for (const char* url :
       {"https://storage.example/other/b.mp4", "https://storage.example/films/../other/b.mp4",
        "http://storage.example/films/b.mp4", "https://game.example/x.mp4", "https://evilgame.example/x.mp4",
        "https://evil.example/.game.example/x.mp4", "https://evil.example?.game.example/x.mp4",
        "https://evil.example#.game.example/x.mp4", "https://evil.example\\.game.example/x.mp4",
        "ftp://cdn.game.example/x.mp4", "https://cdn.game.example/.mp4", "https://cdn.game.example/x.mp4?y=1",
        "https://evil./x.mp4"}) {
    EXPECT_FALSE(UrlUtils::ValidateKestrovaURL(url, sources)) << url;
  }
}

// Only the network knows where an address leads: it reads much that is none. So all that these pieces make is tried.
TEST(UrlUtils, WhatIsTakenForTheGamesOwnLeadsThere) {
  const std::string ours = "cdn.game.example";
  const std::string pieces[] = {"", "http", ":", "/", "://", ours, "evil.example", "@", "?"};
  // Nine pieces in up to six places, so each number below 9^6 = 531441 spells one address.
  constexpr int MOST = 9 * 9 * 9 * 9 * 9 * 9;
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), curl_url_cleanup);
  const auto hostOf = [&](const std::string& url) {  // empty where nothing is sent
    char* host = nullptr;
    constexpr unsigned AS_SENT = CURLU_GUESS_SCHEME | CURLU_NON_SUPPORT_SCHEME;
    // The host is read only after a successful parse, because the handle is reused and a failed
    // one must not count.
    if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), AS_SENT) == CURLUE_OK)
      curl_url_get(address.get(), CURLUPART_HOST, &host, 0);
    const std::string found = host ? host : "";
    // libcurl allocated the text, so it is copied first and then released with curl_free, which
    // accepts null.
    curl_free(host);
    return found;
  };
  int pages = 0, films = 0;
  for (int number = 0; number < MOST; ++number) {
    std::string url;
    // The digits in base 9 pick the pieces, lowest first: 442 = 1 + 4 * 9 + 5 * 81 gives "http",
    // "://" and our host. Piece 0 is empty, which also yields shorter addresses.
    for (int rest = number; rest > 0; rest /= 9) url += pieces[rest % 9];
    if (UrlUtils::IsRequiredSession(url, std::array{ours})) {
      // The finished request is examined, not the input, since building it could change how the
      // host is read.
      const std::string host = hostOf(UrlUtils::BuildRequestUrl(url, {.session = "s"}));
      ASSERT_TRUE(host.empty() || host == ours) << url;
      pages += host == ours;
    }
    if (const std::string film = url + "/x.mp4"; UrlUtils::ValidateKestrovaURL(film, {"", {"game.example"}})) {
      const std::string host = hostOf(film);
      ASSERT_TRUE(host.empty() || host.ends_with(".game.example")) << film;
      films += host == ours;
    }
  }
  // Without these counts the test would also pass if every address were refused.
  EXPECT_TRUE(pages > 0 && films > 0);
}

}  // namespace
}  // namespace game
