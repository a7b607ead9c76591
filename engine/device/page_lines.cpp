/*
 * Turns HTML text into a flat list of lines, and finds where a link on such a page leads. ReadPage
 * cuts the text at its brackets and hands words and tags in turn to a Reader, which gathers words
 * until a tag breaks the line. The open words, link and kind carry over from one call to the next,
 * so the pieces must arrive in page order, with EndLine after the last.
 */
#include "engine/device/page_lines.h"

#include <curl/curl.h>

#include <algorithm>
#include <array>
#include <memory>
#include <utility>

namespace engine {
namespace {

using Kind = PageLine::Kind;

// Changes A to Z alone, so the bytes of other UTF-8 letters stay whole.
constexpr char Lower(char letter) {
  return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

// In any case of its letters; `word` is in lower case.
size_t Find(std::string_view text, std::string_view word) {
  // Lower is applied to `text` and not to `word`, so a capital letter in `word` would match
  // nothing.
  const auto at = std::ranges::search(text, word, {}, Lower).begin();
  return at == text.end() ? std::string_view::npos : static_cast<size_t>(at - text.begin());
}

constexpr std::string_view BLANKS = " \t\r\n\f\v";

// Goes through the text once and does not read its own output again: "&amp;lt;" becomes "&lt;",
// not "<". Unknown entities stay as written.
std::string WithoutEntities(std::string_view text) {
  constexpr std::pair<std::string_view, std::string_view> ENTITIES[] = {
      {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&#39;", "'"}, {"&nbsp;", " "}, {"&yen;", "¥"}, {"&amp;", "&"}};
  std::string plain;
  while (!text.empty()) {
    const auto entity =
        std::ranges::find_if(ENTITIES, [&](const auto& known) { return text.starts_with(known.first); });
    const bool isKnown = text.front() == '&' && entity != std::end(ENTITIES);
    plain += isKnown ? entity->second : text.substr(0, 1);
    text.remove_prefix(isKnown ? entity->first.size() : 1);
  }
  return plain;
}

// Of blanks alone nothing is left: the first search is cut to the full size, and in the second
// npos + 1 makes a length of 0.
std::string_view Trimmed(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(BLANKS), text.size()));
  return text.substr(0, text.find_last_not_of(BLANKS) + 1);
}

// `tag` is what stands inside the brackets, such as: a class="x" href='y'
std::string Attribute(std::string_view tag, std::string_view name) {
  // With a class="x" href='y' the first turn reads the word "class" and cuts its value away; the
  // second reads "href" and finds y.
  for (size_t equals; (equals = tag.find('=')) != std::string_view::npos;) {
    const std::string_view before = Trimmed(tag.substr(0, equals));
    const std::string_view word =
        before.substr(before.find_last_of(BLANKS) + 1);  // of several, the others have no value
    const bool isIt = word.size() == name.size() && Find(word, name) == 0;
    tag = Trimmed(tag.substr(equals + 1));
    const bool isQuoted = tag.starts_with('"') || tag.starts_with('\'');
    // A quote that is not closed gives a value up to the end of the tag. Below, isQuoted counts as
    // 1 to step over the quotes.
    const size_t end = std::min(isQuoted ? tag.find(tag.front(), 1) : tag.find_first_of(BLANKS), tag.size());
    if (isIt) return WithoutEntities(tag.substr(isQuoted, end - isQuoted));
    tag.remove_prefix(std::min(end + isQuoted, tag.size()));
  }
  return {};
}

Kind KindOf(std::string_view tagName) {
  if (tagName == "li") return Kind::ITEM;
  if (tagName == "h1") return Kind::TITLE;
  return tagName.size() == 2 && tagName[0] == 'h' && tagName != "hr" ? Kind::HEADING : Kind::PARAGRAPH;
}

class Reader {
 public:
  std::vector<PageLine> lines;

  // Runs of blanks shrink to one space, also across calls, as the last letter kept decides.
  // Entities go first, so "&nbsp;" shrinks too.
  void AddWords(std::string_view text) {
    for (const char letter : WithoutEntities(text)) {
      if (BLANKS.find(letter) == std::string_view::npos)
        words_ += letter;
      else if (!words_.empty() && words_.back() != ' ')
        words_ += ' ';
    }
  }
  void EndLine() {
    if (words_.ends_with(' ')) words_.pop_back();
    if (!words_.empty()) lines.push_back({link_.empty() ? kind_ : Kind::LINK, std::exchange(words_, {}), link_});
  }
  void TakeTag(std::string_view tag) {
    const bool isEnd = tag.starts_with('/');
    // "/a" gives "a" with isEnd set, and "br/" gives "br".
    std::string name(tag.substr(isEnd, tag.find_first_of(" \t\r\n/", isEnd) - isEnd));
    std::ranges::transform(name, name.begin(), Lower);
    constexpr std::array WITHIN_A_LINE = {"b", "i", "u", "em", "strong", "span", "font", "small", "big", "ruby", "sup"};
    if (std::ranges::find(WITHIN_A_LINE, name) != WITHIN_A_LINE.end()) return;
    // Must come before link_ and kind_ change, since the words so far belong to the old ones: "See
    // <a href='x'>here</a> now" makes three lines, the middle one a LINK.
    EndLine();
    if (name == "a")
      link_ = isEnd ? "" : Attribute(tag, "href");
    else if (name != "br")
      kind_ = isEnd ? Kind::PARAGRAPH : KindOf(name);
  }

 private:
  std::string words_, link_;
  Kind kind_ = Kind::PARAGRAPH;
};

}  // namespace

std::vector<PageLine> ReadPage(std::string_view html) {
  Reader reader;
  const auto skipPast = [&](std::string_view end) {
    const size_t at = Find(html, end);
    html.remove_prefix(at == std::string_view::npos ? html.size() : at + end.size());
  };
  while (!html.empty()) {
    const size_t words = std::min(html.find('<'), html.size());
    reader.AddWords(html.substr(0, words));
    html.remove_prefix(words);
    // Looked for before tags are, since a comment may hold a '>' of its own.
    if (html.starts_with("<!--")) {
      skipPast("-->");
      continue;
    }
    const size_t end = html.find('>');
    if (end == std::string_view::npos) break;
    const std::string_view tag = html.substr(1, end - 1);
    html.remove_prefix(end + 1);
    reader.TakeTag(tag);
    // What stands in these is not for reading, and a '<' in a script would be taken for a tag.
    // Without the end tag the rest of the page is dropped.
    for (const std::string_view unread : {"script", "style", "title"})
      if (Find(tag.substr(0, unread.size()), unread) == 0) skipPast("</" + std::string(unread) + ">");
  }
  reader.EndLine();
  return std::move(reader.lines);
}

std::string ResolveLink(const std::string& base, const std::string& link) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), curl_url_cleanup);
  char* resolved = nullptr;
  const auto take = [&](const std::string& url) {
    return curl_url_set(address.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME) == CURLUE_OK;
  };
  // The base must be set first: curl resolves a relative link against the address the handle
  // already holds. If a step fails, the link comes back unchanged.
  if (!take(base) || !take(link) || curl_url_get(address.get(), CURLUPART_URL, &resolved, 0) != CURLUE_OK) return link;
  const std::string result = resolved;
  curl_free(resolved);
  return result;
}

}  // namespace engine
