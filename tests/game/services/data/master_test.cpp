/*
 * Tests the card master from its packed form to its use. The first tests read MessagePack rows of
 * other lengths, with gaps or with damage. The loading tests let a program download an enciphered
 * master through a fake transport, store it beside the address it came from and reuse it while
 * that address stays the same. The last test runs the installed services with worker threads and
 * the real transport.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "game/services/data/master_installer.h"
#include "game/services/data/master_loader.h"
#include "tests/damage.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace game {
namespace {

const std::string KEY = "a key of 16 char";
const std::string ADDRESS = "https://content/master/1", NEW_ADDRESS = "https://content/master/2";

MasterRows SampleRows() {
  return ReadMasterTables(SourcePath("tests/support/master"));
}

std::vector<std::uint8_t> BytesOfCard(const CardDTO& card) {
  // Packed bytes stand in for an equality check, so a difference in any packed field shows.
  return WriteMessagePack(card);
}

TEST(MasterFile, CardsOfOtherLengthsAreRead) {
  CardDTO card;
  card.Id = "c1";
  card.CoefficientHp = 1.5f;
  card.AssetId = "picture";
  const std::vector<std::uint8_t> whole = BytesOfCard(card);
  // 0xDC opens a MessagePack array whose length follows in two bytes, here 0 and 40: a card is
  // written as 40 fields.
  ASSERT_EQ(std::vector<std::uint8_t>(whole.begin(), whole.begin() + 3), (std::vector<std::uint8_t>{0xDC, 0, 40}));

  std::vector<std::uint8_t> longer = whole;
  // The length becomes 42 and two elements follow, an array holding 7 and the text "x". The reader
  // must skip extra fields of any shape.
  longer[2] = 42;
  longer.insert(longer.end(), {0x91, 0x07, 0xA1, 'x'});
  EXPECT_EQ(BytesOfCard(ReadMessagePack<CardDTO>(longer)), whole);

  std::vector<std::uint8_t> shorter(whole.begin(), whole.end() - 7);  // up to the pictures; the rest takes a byte each
  // Seven fields are cut off, 40 - 7 = 33, which is seven bytes at one byte each. The missing ones
  // take their defaults, so writing the card again gives the whole form.
  shorter[2] = 33;
  EXPECT_EQ(BytesOfCard(ReadMessagePack<CardDTO>(shorter)), whole);
}

TEST(MasterFile, AbsentTextsTakeTheirStandards) {
  // An array of six: the texts i, n and k, a nil, then 5 and 6. The nil keyword falls back to "k",
  // so both kinds of search give the same word.
  const std::uint8_t search[] = {0x96, 0xA1, 'i', 0xA1, 'n', 0xA1, 'k', 0xC0, 0x05, 0x06};
  const auto row = ReadMessagePack<SkillSearchDTO>(search);
  EXPECT_EQ(row.FilterKeyword(true), "k");
  EXPECT_EQ(row.FilterKeyword(false), "k");
  EXPECT_EQ(row.OrderNo, 5);

  // An array of one field, the id. The absent AssetId takes the id's value.
  const std::uint8_t card[] = {0x91, 0xA2, 'c', '1'};
  EXPECT_EQ(ReadMessagePack<CardDTO>(card).AssetId, "c1");
}

TEST(MasterFile, SkinItemsMayLackGrades) {
  ProfileCardMaster master;
  master.ProfileCardItems.emplace_back().GradePartsJson = {"1", "2", std::nullopt, "4", std::nullopt};
  const ProfileCardMaster read = DecodeMaster<ProfileCardMaster>(EncodeMaster(master, KEY), KEY);
  // The gaps are skipped in the list of parts, while the raw field keeps its nulls and with them
  // each part's position.
  EXPECT_EQ(read.ProfileCardItems.at(0).GradeParts(), (std::vector<std::string>{"1", "2", "4"}));
  EXPECT_EQ(read.ProfileCardItems[0].GradePartsJson, master.ProfileCardItems[0].GradePartsJson);
}

TEST(MasterFile, AnyDamageGivesAnErrorOrAMaster) {
  MasterRegistries registries;
  const auto fill = [&](const MasterRows& rows) {
    UpdateMasters(registries, rows);
    // Looking up each card makes a broken row show itself in use, not just in decoding.
    for (const CardDTO& card : rows.Cards) registries.Cards.GetCardDTO(card.Id);
  };
  // The cipher refuses most of it; what gets through is read as it is.
  Feed<std::exception>(EncodeMaster(SampleRows(), KEY),
                       [&](const std::string& file) { fill(DecodeMaster<MasterRows>(file, KEY)); });
  // The second round leaves out the cipher, so the damage reaches the MessagePack reader directly.
  const std::vector<std::uint8_t> bytes = WriteMessagePack(SampleRows());
  Feed<std::exception>(std::string(bytes.begin(), bytes.end()), [&](const std::string& text) {
    fill(ReadMessagePack<MasterRows>({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}));
  });
}

// A program that starts, with a server that publishes the sample master.
class MasterLoading : public testing::Test {
 protected:
  // One run of the program. Each has registries of its own, while the folder and the server belong
  // to the test, so a second Program acts as a restart. The loader is built from the two members
  // above it and must stay declared after them.
  struct Program {
    explicit Program(MasterLoading& test) : files(test.http, KEY), loader(registries, files, test.directory.Path()) {}
    MasterRegistries registries;
    MasterLoadUseCase files;
    CardMasterLoader loader;
  };

  MasterLoading() {
    http.Handle("file://", [](const HttpRequest& request) -> FakeHttpAnswer {
      // Cuts off the seven characters of the scheme and leaves the path.
      const std::string path = request.url.substr(7);
      if (!FileExists(path)) return {.connectionError = "no such file"};
      return {.body = ReadFile(path)};
    });
    http.Handle("https://content/master/", [this](const HttpRequest&) {
      // Counts requests to the publishing server only; reading the program's own files goes
      // through the other handler.
      ++downloads;
      return answer;
    });
  }

  // Whether the task ended well.
  bool Finish(const Task<>& task, float frameSeconds = 0.1f) {
    // At the default 0.1 seconds a frame this allows 120 seconds of loop time, so a task that
    // hangs fails the test instead of blocking it.
    for (int i = 0; i < 1200 && !task.IsDone(); ++i) {
      http.Poll();
      loop.Frame(frameSeconds);
    }
    EXPECT_TRUE(task.IsDone());
    return task.IsDone() && !task.Operation()->Error();
  }

  bool Update(Program& program, const std::string& address) { return Finish(program.loader.UpdateMasters(address)); }

  FrameLoop loop;
  TemporaryDirectory directory;
  FakeHttpTransport http;
  const std::string published = EncodeMaster(SampleRows(), KEY);
  // Copies the published text, which must therefore be declared first. Tests change this answer
  // between updates.
  FakeHttpAnswer answer{.body = published};
  int downloads = 0;
  // The loader stores the master and its address under these names. Tests read and damage the
  // files directly, so a change of naming has to be made here too.
  const std::string masterFile = directory / "c_fedacd6c06d27884ef6da22.dat";
  const std::string pathFile = directory / "p_fedacd4efc8627806d6da22.dat";
};

TEST_F(MasterLoading, ADownloadedMasterServesUntilTheAddressChanges) {
  const MasterRows rows = SampleRows();
  ASSERT_FALSE(rows.Cards.empty());
  {
    Program first(*this);
    ASSERT_TRUE(Update(first, ADDRESS));
    ASSERT_TRUE(Update(first, ADDRESS));
    EXPECT_EQ(downloads, 1);
    EXPECT_NE(ReadFile(masterFile), published);  // enciphered anew
    EXPECT_EQ(DecodeMaster<MasterPath>(ReadFile(pathFile), KEY).Path, ADDRESS);
  }
  // A fresh program has empty registries, so with the count still at 1 everything below must come
  // from the stored file.
  Program second(*this);
  ASSERT_TRUE(Update(second, ADDRESS));
  EXPECT_EQ(downloads, 1);
  for (const CardDTO& card : rows.Cards)
    EXPECT_EQ(BytesOfCard(second.registries.Cards.GetCardDTO(card.Id)), BytesOfCard(card));
  for (const SkillDTO& skill : rows.Skills) {
    EXPECT_EQ(WriteMessagePack(second.registries.Skills.GetSkill(skill.ID)), WriteMessagePack(skill));
    EXPECT_FALSE(second.registries.SkillLevels.GetSkillLevel(skill.ID).empty());
  }

  // The new address makes the stored copy outdated, so it is downloaded again and the path file
  // follows.
  ASSERT_TRUE(Update(second, NEW_ADDRESS));
  EXPECT_EQ(downloads, 2);
  EXPECT_EQ(DecodeMaster<MasterPath>(ReadFile(pathFile), KEY).Path, NEW_ADDRESS);
}

TEST_F(MasterLoading, DamagedCopiesAreReplaced) {
  ASSERT_TRUE(Update(*std::make_unique<Program>(*this), ADDRESS));
  // The count starts at 1 for the first download. Two files with four kinds of damage each bring
  // it to 9, and the flipped bit below to 10.
  int expected = 1;
  for (const std::string& file : {masterFile, pathFile}) {
    for (const std::string& damaged : {std::string(), std::string("short"), published.substr(0, published.size() / 2),
                                       EncodeMaster(SampleRows(), "another key here")}) {
      WriteFile(file, damaged);
      Program program(*this);
      EXPECT_TRUE(Update(program, ADDRESS));
      EXPECT_EQ(downloads, ++expected);
      EXPECT_TRUE(program.registries.Cards.GetCardDTO(SampleRows().Cards[0].Id).No);
    }
  }
  std::string flipped = ReadFile(masterFile);  // the cipher often takes it for sound
  // One changed bit in the middle must lead to a new download even when deciphering succeeds.
  flipped[flipped.size() / 2] ^= 1;
  WriteFile(masterFile, flipped);
  EXPECT_TRUE(Update(*std::make_unique<Program>(*this), ADDRESS));
  EXPECT_EQ(downloads, ++expected);
}

TEST_F(MasterLoading, AForeignMasterIsRefusedAndChangesNothing) {
  Program program(*this);
  ASSERT_TRUE(Update(program, ADDRESS));
  const std::string stored = ReadFile(masterFile);
  // Text that is no master, a file cut short, two other types under the right key and the right
  // rows under a wrong key. Each must fail without touching the stored file or the loaded cards.
  for (const std::string& foreign :
       {std::string("<html>"), published.substr(0, published.size() - 16), EncodeMaster(MasterPath{"x"}, KEY),
        EncodeMaster(ProfileCardMaster{}, KEY), EncodeMaster(SampleRows(), "another key here")}) {
    answer.body = foreign;
    EXPECT_FALSE(Update(program, NEW_ADDRESS));
    EXPECT_EQ(ReadFile(masterFile), stored);
    EXPECT_TRUE(program.registries.Cards.GetCardDTO(SampleRows().Cards[0].Id).No);
  }
  // The old address still has its copy, the new one is asked for again.
  downloads = 0;
  EXPECT_TRUE(Update(program, ADDRESS));
  EXPECT_EQ(downloads, 0);
  answer.body = published;
  EXPECT_TRUE(Update(program, NEW_ADDRESS));
  EXPECT_EQ(downloads, 1);
}

TEST_F(MasterLoading, ADownloadWithoutAnswerFailsAfterItsTime) {
  Program program(*this);
  // With -1 the fake server never answers.
  answer.polls = -1;
  const Task<> update = program.loader.UpdateMasters(ADDRESS);
  // After 98 frames of one second the update must still be waiting; the time limit lies beyond
  // that, and Finish runs on until it is reached.
  for (int i = 0; i < 98; ++i) {
    http.Poll();
    loop.Frame(1);
  }
  EXPECT_FALSE(update.IsDone());
  EXPECT_FALSE(Finish(update, 1));
  // The failure is kept in the operation and thrown only when asked for.
  EXPECT_THROW(update.Operation()->ThrowIfFailed(), std::runtime_error);
  answer.polls = 1;
  EXPECT_TRUE(Update(program, ADDRESS));
}

TEST_F(MasterLoading, OverlappingUpdatesShareOneDownload) {
  Program program(*this);
  const Task<> first = program.loader.UpdateMasters(ADDRESS), second = program.loader.UpdateMasters(ADDRESS);
  // Only the second task is driven to its end, yet the first must be done as well, because both
  // wait for the same download.
  EXPECT_TRUE(Finish(second));
  EXPECT_TRUE(first.IsDone());
  EXPECT_EQ(downloads, 1);
}

TEST_F(MasterLoading, DeleteHoldsAlsoForAnUpdateUnderWay) {
  Program program(*this);
  // Deleting with nothing stored must not stop the next update.
  program.loader.Delete();
  const Task<> update = program.loader.UpdateMasters(ADDRESS);
  // Waits until the request has reached the server, so that the second Delete falls in the middle
  // of the update.
  while (downloads == 0) {
    http.Poll();
    loop.Frame();
  }
  program.loader.Delete();
  EXPECT_TRUE(Finish(update));
  // The update itself ends well but leaves no path file behind, so the next one has to download
  // again.
  EXPECT_FALSE(FileExists(pathFile));
  EXPECT_TRUE(Update(program, ADDRESS));
  EXPECT_EQ(downloads, 2);
}

// As in the program: with worker threads and the real transport, which also reads the program's own files.
TEST(MasterInstaller, LoaderAndReadersShareTheMasters) {
  FrameLoop loop(2);
  TemporaryDirectory directory;
  const std::string file = directory / "published";
  WriteFile(file, EncodeMaster(SampleRows(), KEY));
  const std::string id = SampleRows().Cards[0].Id;
  for (int start = 0; start < 2; ++start) {
    Container container;
    const std::shared_ptr<HttpTransport> http = MakeHttpTransport();
    container.BindInstance<HttpTransport>(http);
    MasterInstaller(container, {KEY, directory.Path(), [] { return 0.0; }});
    const Task<> update = container.Resolve<CardMasterLoader>()->UpdateMasters("file://" + file);
    // Worker threads and the real transport need real time, so each round sleeps a millisecond and
    // up to 10000 rounds are allowed.
    for (int i = 0; i < 10000 && !update.IsDone(); ++i) {
      http->Poll();
      loop.Frame(0.001f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(update.IsDone());
    update.Operation()->ThrowIfFailed();
    // The generator comes from the container, so a card found here shows that it reads the same
    // registries the loader filled.
    EXPECT_EQ(container.Resolve<CardGeneratorFacade>()->CreateBattleCard(CardGrowth{.CardId = id})->Id, id);
    DeleteFile(file);  // the second start finds its own copy
  }
}

}  // namespace
}  // namespace game
