/*
 * Builds the two graphs that a walk follows, from short texts of step codes. Chains describe runs
 * of optional steps where the walk may skip forward but not back; branches list the exits of
 * single steps, and there loops are possible. Both end in Branch, which sorts the children by
 * their conditional flag. Each graph is built on first use, then shared and constant.
 */
#include "game/battle/board/step_graph.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

namespace game {
namespace {

// Codes in a text, parted by blanks.
std::vector<Step> StepsOfCodes(std::string_view codes) {
  std::vector<Step> steps;
  while (!codes.empty()) {
    // Without a further blank, find gives npos and the length is taken instead. "4C 4G" yields 4C,
    // then 4G. Two blanks in a row would yield an empty code, for which ToStep throws.
    const std::size_t end = std::min(codes.find(' '), codes.size());
    steps.push_back(ToStep(codes.substr(0, end)));
    codes.remove_prefix(std::min(end + 1, codes.size()));
  }
  return steps;
}

// The order of conditional children is the order in which they are asked. There is room for one
// unconditional child, so a second would replace the first. Its place in the list does not matter:
// 5B falls back to 6E although 5C and 5A are written after it.
void Branch(StepGraph& graph, Step parent, const std::vector<Step>& children) {
  StepExits& exits = graph[static_cast<int>(parent)];
  for (Step child : children) {
    if (InfoOf(child).IsConditional) {
      exits.conditional.push_back(child);
    } else {
      exits.otherwise = child;
    }
  }
}

// The walk leaves the head, and each member, for the first later member that holds, or for the exit.
struct Chain {
  std::string_view head, members, exit;
};
// Each exit is an unconditional step, so a chain always has a way out when no member holds.
constexpr Chain CHAINS[] = {
    {"2A",
     "2T 2B 2R 2N 2M 2J 2Q 2Z 1P 1H 2X 2W 2U 2V 1I 2O 1C 1D 1J 1F 1L 2S 1E 2L 2C 2D 2E 2F 1A 1B 2P 2Y 2G 2H 2I 1G 1K "
     "1M 1N 1O",
     "2K"},
    {"3L", "3F 3K 3J 3H 3I", "4A"},
    {"6E", "4L 6M 6G", "6H"},
    {"6H", "5H 6I 6P 5Q 5R 5N 5L 6K 5K", "5O"},
    {"5O", "6J 5I 6A 6B 6F 5E 6N 5J 5D 8B", "5M"},
    {"5M", "5P 5F 5G 7A 7D 8A 7J 7K 7F 7H 7B 7I", "7E"},
    {"7E", "9F 9G 8F 9A 9B 9O 9C 9D 9E 9K 9I 9L 9M 9N 10A 10D 10B", "10F"},
    {"10F", "10E", "END"},
};

// Exits of single steps. 4E lists itself, so it can repeat while its test holds.
constexpr std::pair<std::string_view, std::string_view> BRANCHES[] = {
    {"START", "2A"},
    {"2K", "3A"},
    {"3A", "3D"},
    {"3D", "3L"},
    {"4A", "4B"},
    {"4B", "4C 4G"},
    {"4C", "4D 4E 4G"},
    {"4D", "4E 4G"},
    {"4E", "4F 4E 4G"},
    {"4F", "4E 4G"},
    {"4G", "4H 4M 4J 4K 5A 6E"},
    {"4H", "4M 4J 4K 5A"},
    {"4M", "4J 4K 5A"},
    {"4J", "4K 5A"},
    {"4K", "5A"},
    {"5A", "5B"},  // one shot, one flip, and back while another shot remains
    {"5B", "6C 6D 6L 6O 6E 5C 5A"},
    {"6C", "6D 5A 6E"},
    {"6D", "6L 5A 6E"},
    {"6L", "5A 6E"},
    {"6O", "5A 6E"},
    {"5C", "5A 6E"},
};

// Each step here is conditional and the chain gets no exit, so this walk ends when no later member
// holds.
constexpr std::string_view CLOCK_BOMB_CHAIN =
    "3F 4D 4J 5K 5H 6I 6K 6B 5E 5F 7A 5D 8B 7D 8A 7F 7H 9G 8F 9A 9O 9E 9K 10A 2D";

// For head 6E with members 4L 6M 6G and exit 6H, 6E gets all four as children, 6M gets 6G and 6H,
// and 6G gets 6H alone. The exit gains no edges here.
void AddChain(StepGraph& graph, Step head, std::vector<Step> members, std::optional<Step> exit) {
  if (exit) members.push_back(*exit);
  Branch(graph, head, members);
  const std::size_t count = members.size() - (exit ? 1 : 0);
  for (std::size_t i = 0; i < count; ++i) Branch(graph, members[i], {members.begin() + i + 1, members.end()});
}

}  // namespace

// A wrong code in the tables shows up only here, as an exception on the first call.
const StepGraph& MainGraph() {
  static const StepGraph graph = [] {
    StepGraph built;
    for (const Chain& chain : CHAINS)
      AddChain(built, ToStep(chain.head), StepsOfCodes(chain.members), ToStep(chain.exit));
    for (const auto& [parent, children] : BRANCHES) Branch(built, ToStep(parent), StepsOfCodes(children));
    return built;
  }();
  return graph;
}

const StepGraph& ClockBombGraph() {
  static const StepGraph graph = [] {
    StepGraph built;
    AddChain(built, Step::START, StepsOfCodes(CLOCK_BOMB_CHAIN), std::nullopt);
    return built;
  }();
  return graph;
}

// Wider than the edges: 1A and 7E are not reached by the chain, yet a clock-bomb machine may hold
// skill lists for them.
bool IsInClockBombGraph(Step step) {
  static const std::vector<Step> steps = StepsOfCodes(std::string(CLOCK_BOMB_CHAIN) + " START END 1A 7E");
  return std::ranges::find(steps, step) != steps.end();
}

}  // namespace game
