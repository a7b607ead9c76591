#include "game/base/text/url_utils.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(UrlUtils, ReadsClearQueriesOnly) {
  const std::string page = "https://a.example/p";
  EXPECT_EQ(UrlUtils::GetQuery(page + "?x=1&y=%20=3#?x=5", "y"), "%20");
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
  EXPECT_NE(UrlUtils::BuildRequestUrl("https://a.example/p", {.isDevelopment = true}).find("?rnd="), std::string::npos);
}

TEST(UrlUtils, SessionsStayOnTheGamesHosts) {
  const std::vector<std::string> hosts{"api.example.com", "ext.example.com"};
  for (const char* url :
       {"https://api.example.com/page?x=1", "https://EXT.example.com", "https://api.example.com:443/"}) {
    EXPECT_TRUE(UrlUtils::IsRequiredSession(url, hosts)) << url;
  }
  for (const char* url : {"https://evil.example/?next=https://api.example.com/", "https://evil.example/api.example.com",
                          "https://api.example.com.evil.example/", "https://api.example.com@evil.example/",
                          "https://evil.example\\@api.example.com/", "https://evil.example#@api.example.com/",
                          "https://evil.example?@api.example.com/", "api.example.com", ""}) {
    EXPECT_FALSE(UrlUtils::IsRequiredSession(url, hosts)) << url;
  }
}

TEST(UrlUtils, FilmsComeFromOurPlacesOnly) {
  const UrlUtils::MovieSources sources{"https://storage.example/films/", {"game.example", "fans.example", ""}};
  for (const char* url :
       {"https://storage.example/films/a/b.mp4", "http://cdn.game.example/x.mp4", "https://a.b.fans.example/x/y.mp4"}) {
    EXPECT_TRUE(UrlUtils::ValidateKestrovaURL(url, sources)) << url;
  }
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

}  // namespace
}  // namespace game
