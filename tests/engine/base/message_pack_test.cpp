/*
 * Checks the binary form of described types: a record is an array of its members in the order in
 * which Describe names them, and the names are not stored. One test fixes the exact bytes, one
 * reads back values at the limits of each width, and the last two feed hand-made bytes to the
 * reader to show which differences it accepts and which it refuses.
 */
#include "engine/base/message_pack.h"

#include <gtest/gtest.h>

#include <limits>

namespace engine {
namespace {

using Bytes = std::vector<std::uint8_t>;

struct PackedRow {
  std::string id;
  int level = 7;
  std::optional<std::string> name;
  std::optional<std::int64_t> date;
  float rate = 0;
  bool isOpen = false;

  // The order here is the stored format: moving a member or adding one in the middle changes what
  // existing bytes mean.
  void Describe(Members& m) { m("Id", id)("Level", level)("Name", name)("Date", date)("Rate", rate)("IsOpen", isOpen); }
  bool operator==(const PackedRow&) const = default;
};

struct Master {
  std::vector<PackedRow> rows;
  std::optional<std::vector<int>> numbers;
  std::shared_ptr<const PackedRow> first;
  void Describe(Members& m) { m("Rows", rows)("Numbers", numbers)("First", first); }
};

TEST(MessagePack, WritesTheShortestForms) {
  PackedRow row{"ab", -33, std::nullopt, 1LL << 32, 1.5f, true};
  // 0x96 is an array of six. -33 is just below the one-byte range, so it takes 0xD0 and a byte;
  // the absent name is nil; 2^32 needs 0xCF with eight bytes.
  EXPECT_EQ(WriteMessagePack(row), (Bytes{0x96, 0xA2, 'a', 'b', 0xD0, 0xDF, 0xC0, 0xCF, 0, 0, 0,
                                          1,    0,    0,   0,   0,    0xCA, 0x3F, 0xC0, 0, 0, 0xC3}));
}

TEST(MessagePack, ReadsBackWhatItWrites) {
  Master master;
  // Values on both sides of the points where a longer form is needed. The ids grow by 20
  // characters a row, up to 260, and so cross the limits for text lengths as well.
  for (std::int64_t number : {0LL, 127LL, 128LL, 255LL, 256LL, 65536LL, 1LL << 40, -1LL, -32LL, -128LL, -129LL,
                              -40000LL, -(1LL << 40), std::numeric_limits<long long>::min()}) {
    master.rows.push_back(
        {std::string(master.rows.size() * 20, 'x'), static_cast<int>(number), "", number, 0.1f, false});
  }
  // More than 65535 rows, and below as many characters, need 32-bit lengths.
  master.rows.resize(70000, master.rows[1]);
  master.rows[5].id.assign(70000, 'y');
  master.first = std::make_shared<PackedRow>(master.rows[2]);
  Master read = ReadMessagePack<Master>(WriteMessagePack(master));
  EXPECT_TRUE(read.rows == master.rows);
  EXPECT_EQ(read.numbers, std::nullopt);
  EXPECT_EQ(*read.first, *master.first);
}

TEST(MessagePack, TakesLongerAndShorterRecords) {
  Bytes shorter = {0x91, 0xA1, 'a'};
  // Members missing from the bytes become zero or empty; level does not keep its default of 7.
  EXPECT_EQ(ReadMessagePack<PackedRow>(shorter), (PackedRow{"a", 0, std::nullopt, std::nullopt, 0, false}));
  // An array of eleven for six members. The other five are of different types, and each must be
  // skipped by its full length, or the reader would lose its place.
  Bytes longer = {0x9B, 0xC0, 0xD3, 0,    0, 0,    0,    0,    0,    0, 5,    0xC0,
                  0xC0, 0x02, 0xC2,                                               // nil text, int64, int as float
                  0x82, 0xA1, 'k',  0x92, 1, 2,    0x01, 0xCA, 0,    0, 0,    0,  // a map
                  0xC7, 2,    9,    1,    2, 0xD4, 1,    1,    0xC4, 1, 0xFF, 0xDC,
                  0,    1,    0xE0,  // extensions, bytes, an array
                  0xC1};             // ignored: behind the first value
  EXPECT_EQ(ReadMessagePack<PackedRow>(longer), (PackedRow{"", 5, std::nullopt, std::nullopt, 2, false}));
}

TEST(MessagePack, RefusesWhatDoesNotFit) {
  // Each case differs from a valid record in one respect. The two huge lengths must be refused
  // before memory is reserved for them, and the last case has 0xC1, which the format never uses,
  // inside the record, where it is not ignored.
  const Bytes cases[] = {
      {},                                    // nothing
      {0x81, 1, 1},                          // a map for a record
      {0x91, 5},                             // a number for a text
      {0x92, 0xC0, 0xA1, 'a'},               // a text for a number
      {0x92, 0xC0, 0xC0},                    // no number
      {0x92, 0xC0, 0xCE, 0x80, 0, 0, 0},     // 2^31 for an int
      {0x92, 0xC0, 0xCA, 0, 0, 0, 0},        // a float for an int
      {0x96, 0xC0, 1, 0xC0, 0xC0, 1, 1},     // 1 for a boolean
      {0x92, 0xC0},                          // cut short
      {0x91, 0xDB, 0xFF, 0xFF, 0xFF, 0xFF},  // a text longer than all
      {0xDD, 0xFF, 0xFF, 0xFF, 0xFF, 0xC0},  // an array longer than all
      {0x97, 0xC0, 1, 0xC0, 0xC0, 1, 0xC2, 0xC1},
  };
  for (const Bytes& bytes : cases) {
    EXPECT_THROW(ReadMessagePack<PackedRow>(bytes), MessagePackError) << testing::PrintToString(bytes);
  }
}

}  // namespace
}  // namespace engine
