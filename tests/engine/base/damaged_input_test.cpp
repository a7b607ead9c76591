// Input from outside may be cut short, changed or made up: it gives an error or a result, never anything worse.
#include <gtest/gtest.h>

#include "engine/base/compress.h"
#include "engine/base/message_pack.h"
#include "tests/damage.h"
#include "tests/engine/base/stored_battle.h"

namespace engine {
namespace {

using namespace stored_battle;

TEST(DamagedInput, Json) {
  std::string valid =
      R"({"status":"0","time":1734500000000,"data":{"list":[1,-2.5e3,true,null,"\u3042\ud83d\ude00\n"],"a":{}}})";
  // Feed hands the lambda texts made from the valid one; JsonError is the failure it is told to
  // expect.
  EXPECT_GT(Feed<JsonError>(valid,
                            [](const std::string& text) {
                              JsonNode node = JsonNode::Parse(text);
                              std::string written = node.Write(JsonScalars::Typed);
                              // The check compares two written texts, not the input, because
                              // spacing, escapes and empty members may change on the first pass.
                              // Once written, a tree must parse and write to the same bytes again.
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
                                  // A new Battle for each text keeps what a failed read left half
                                  // filled out of the next one.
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
  // The names can be empty because MessagePack stores a record as an array and matches members by
  // their order here.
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
  // 0x92 opens an array of two, so each byte opens one more level and none is ever completed. The
  // reader must refuse this without recursing a million levels deep.
  EXPECT_THROW(ReadMessagePack<Row>(std::vector<std::uint8_t>(1 << 20, 0x92)), MessagePackError);

  std::vector<std::uint8_t> rows(1 << 20, 0x90);  // a byte for each, which takes a hundred in memory
  // An array of two: an empty text, then a 32-bit array length of 0x000F0000, or 983040 rows. More
  // than a million bytes of 0x90 follow, each a valid empty record, so a check of the length
  // against the remaining bytes passes and the memory needed has to be what is refused.
  const std::uint8_t head[] = {0x92, 0xA0, 0xDD, 0, 0x0F, 0, 0};
  std::copy(std::begin(head), std::end(head), rows.begin());
  EXPECT_THROW(ReadMessagePack<Row>(rows), MessagePackError);
}

// What is unpacked is never larger than allowed.
TEST(DamagedInput, Gzip) {
  static constexpr std::size_t LIMIT = 10'000;
  const auto read = [](const std::string& text) { ASSERT_LE(Gunzip(text, LIMIT).size(), LIMIT); };
  // The valid text unpacks to 9013 bytes, only 987 under the limit, so a small change to a repeat
  // can carry it over.
  EXPECT_GT(Feed<GzipError>(Gzip(std::string(9'000, 'a') + "much the same"), read), 100);
}

}  // namespace
}  // namespace engine
