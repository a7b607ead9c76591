// What is read in a web page, and where its links lead.
#include "engine/device/page_lines.h"

#include <gtest/gtest.h>

#include "engine/device/platform.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"

namespace engine {

// GoogleTest finds this through the namespace that holds PageLine, so it has to stay outside the
// unnamed one. A failed comparison then shows kind, words and link.
void PrintTo(const PageLine& line, std::ostream* out) {
  *out << static_cast<int>(line.kind) << ":" << line.words << ">" << line.link;
}

namespace {

using Kind = PageLine::Kind;

TEST(PageLines, AreTheWordsOfAPage) {
  const auto read = ReadPage(
      "<!doctype html><html><head><TITLE>Tab</title><style>p{}</style><!-- <p>old --><script>if(a<b)x('<p>no')</SCRIPT>"
      "<h1 class=a>News &amp;\n  more</h1><p>One <b>bold</b>\tword<br>Next &lt;b&gt; &unknown; "
      "<h3>List</h3><ul><li>A<LI>B</ul>"
      "<a title=\"href=wrong\" hidden HREF = x>-</a><a class='b' href='/go?a=1&amp;b=2'>Go</a> on");
  // The h1 gives the title, while the title in the head, the style, the comment and the script
  // give nothing. Runs of white space shrink to one space, and an unknown entity stays as written.
  // The "href=" inside a quoted title attribute is not taken for a link.
  const std::vector<PageLine> expected = {
      {Kind::TITLE, "News & more"},
      {Kind::PARAGRAPH, "One bold word"},
      {Kind::PARAGRAPH, "Next <b> &unknown;"},
      {Kind::HEADING, "List"},
      {Kind::ITEM, "A"},
      {Kind::ITEM, "B"},
      {Kind::LINK, "-", "x"},
      {Kind::LINK, "Go", "/go?a=1&b=2"},
      {Kind::PARAGRAPH, "on"},
  };
  EXPECT_EQ(read, expected);
}

TEST(PageLines, SurviveWhatIsCutOrWrong) {
  // Each page breaks off or goes wrong at another point of a tag, comment or entity, and may give
  // one line at most.
  for (const char* page : {"", "<", "<>", "</>", "a<b", "<a", "<a href", "<a href=", "<a href=>x", "<a href='x>y",
                           "<!--", "<script>", "<script", "&", "&amp", "< a=\"", "<a =x>y"})
    EXPECT_LE(ReadPage(page).size(), 1u) << page;
}

TEST(PageLines, LinksLeadWhereABrowserGoes) {
  const std::string base = "https://a.example/news/today.html?session=1#top";
  // The base first loses its file name, query and fragment, so old.html lands in /news/ and ../
  // climbs from there to the root.
  const std::pair<const char*, const char*> CASES[] = {
      {"old.html", "https://a.example/news/old.html"}, {"../help?x=1", "https://a.example/help?x=1"},
      {"/rules", "https://a.example/rules"},           {"//b.example/x", "https://b.example/x"},
      {"http://c.example/", "http://c.example/"},
  };
  for (const auto& [link, address] : CASES) EXPECT_EQ(ResolveLink(base, link), address) << link;
}

}  // namespace
}  // namespace engine
