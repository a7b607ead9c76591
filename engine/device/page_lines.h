// What there is to read in a web page.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct PageLine {
  enum class Kind { TITLE, HEADING, PARAGRAPH, ITEM, LINK };
  Kind kind;
  std::string words;
  std::string link = {};  // as the page has it
  bool operator==(const PageLine&) const = default;
};

// Takes any text; what it cannot understand is left out.
std::vector<PageLine> ReadPage(std::string_view html);

// Where a link in the page at `base` leads.
std::string ResolveLink(const std::string& base, const std::string& link);

}  // namespace engine
