// Input from outside may be cut short, changed or made up: it gives an error or a result, never anything worse.
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <random>

#include "engine/base/message_pack.h"
#include "tests/engine/base/stored_battle.h"

namespace engine {
namespace {

using namespace stored_battle;

std::string Damage(std::string text, std::mt19937& random) {
  auto below = [&](std::size_t end) { return end ? random() % end : 0; };
  for (std::size_t changes = 1 + below(4); changes > 0; --changes) {
    std::size_t at = below(text.size());
    switch (below(6)) {
      case 0:
        text.resize(at);
        break;
      case 1:
        text.insert(at, 1, static_cast<char>(random()));
        break;
      case 2:
        text.erase(at, 1 + below(20));
        break;
      case 3:
        text.insert(at, text.substr(below(text.size()), below(60)));
        break;
      case 4: {  // digits for digits: other ids, counts and positions
        std::size_t digit = text.find_first_of("0123456789", at);
        if (digit != text.npos) text[digit] = static_cast<char>('0' + below(10));
        break;
      }
      default:
        if (at < text.size()) text[at] = static_cast<char>(random());
    }
  }
  return text;
}

// Feeds damaged copies of `valid`, and now and then pure noise, for a while; returns how many were refused.
template <class Error>
int Feed(const std::string& valid, const std::function<void(const std::string&)>& read) {
  std::mt19937 random(20260131);
  int refused = 0;
  auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(650);
  while (std::chrono::steady_clock::now() < end) {
    std::string text;
    if (random() % 16)
      text = Damage(valid, random);
    else
      std::generate_n(std::back_inserter(text), random() % 100, [&] { return static_cast<char>(random()); });
    try {
      read(text);
    } catch (const Error&) {
      ++refused;
    }
  }
  return refused;
}

TEST(DamagedInput, Json) {
  std::string valid =
      R"({"status":"0","time":1734500000000,"data":{"list":[1,-2.5e3,true,null,"\u3042\ud83d\ude00\n"],"a":{}}})";
  EXPECT_GT(Feed<JsonError>(valid,
                            [](const std::string& text) {
                              JsonNode node = JsonNode::Parse(text);
                              std::string written = node.Write(JsonScalars::Typed);
                              ASSERT_EQ(JsonNode::Parse(written).Write(JsonScalars::Typed), written);
                            }),
            100);
}

TEST(DamagedInput, Snapshot) {
  Battle battle;
  Fill(battle);
  DescribedTypes types = Types();
  EXPECT_GT(Feed<SnapshotError>(WriteSnapshot(battle, types),
                                [&](const std::string& text) {
                                  Battle restored;
                                  ReadSnapshot(text, restored, types);
                                }),
            100);
}

struct Row {
  std::string text;
  std::vector<Row> rows;
  std::optional<double> number;
  std::uint8_t small = 0;
  void Describe(Members& m) { m("", text)("", rows)("", number)("", small); }
};

TEST(DamagedInput, MessagePack) {
  Row row{"text", {{"a", {}, 1.5, 200}, {"b", {{}, {}}, {}, 0}}, 2, 3};
  std::vector<std::uint8_t> bytes = WriteMessagePack(row);
  EXPECT_GT(
      Feed<MessagePackError>(std::string(bytes.begin(), bytes.end()),
                             [](const std::string& text) {
                               ReadMessagePack<Row>({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
                             }),
      100);
  EXPECT_THROW(ReadMessagePack<Row>(std::vector<std::uint8_t>(1 << 20, 0x92)), MessagePackError);
}

}  // namespace
}  // namespace engine
