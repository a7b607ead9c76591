// What the other client can do to ours by what it sends. For more mutated messages, or for one battle again:
//
//   HOSTILE_MESSAGES=100000 PAIRED_SEED=1 test_game_services_online --gtest_filter='SlowHostilePeer.*'

#include <gtest/gtest.h>

#include <iostream>

#include "game/battle/board/battle_model.h"
#include "tests/game/services/online/duel.h"

namespace game {
namespace {

using Forge = std::function<void(JsonNode content)>;

// Plays duels in which one client's messages are altered on their way to the server, or foreign
// ones are handed straight to a client, and checks how the battle ends for the other. A test
// builds a Duel on the network, hangs a hook on OnPassage, starts the duel and drives the time
// until a side has ended. The hook has to be there before Start, or the first message of a name
// may slip by. The fixed cases forge one chosen message, while the slow test at the end spoils
// random ones drawn from a seed.
struct HostilePeer : testing::Test {
  // The first command of that name which he sends.
  void Forges(std::string member, std::string command, Forge forge) {
    // The hook keeps copies of the arguments and an isDone of its own, so a new call of Forges
    // replaces the hook before it and can strike again. The exchange stands last in the condition:
    // it marks the forgery as done only when direction, member and name already fit.
    network.OnPassage = [=, isDone = false](MemoryNetwork::Passage& passage) mutable {
      if (passage.isToServer && passage.member == member && passage.name == command && !std::exchange(isDone, true)) {
        forge(passage.Content());
      }
    };
  }

  FrameLoop loop;
  MemoryNetwork network;
};

// The guest forges and the host judges. A placement that can be read but breaks the rules gives
// 5017, such as the card c99 or the cell 5, 5; one that makes no sense as a placement gives 5001,
// such as row -1 or a @soul with nothing after it.
TEST_F(HostilePeer, APlacementAgainstTheRulesEndsTheBattleWithItsCode) {
  const auto append = [](const char* choice) {
    return [choice](JsonNode move) { move.Set("pieceID", std::string(move["pieceID"].Value()) + choice); };
  };
  const std::tuple<const char*, Forge, const char*> CASES[] = {
      {"a card that he has not", [](JsonNode move) { move.Set("pieceID", "c99"); }, "5017"},
      {"a cell that flips nothing", [](JsonNode move) { move.Set("col", 5).Set("row", 5); }, "5017"},
      {"no cell", [](JsonNode move) { move.Set("col", 6).Set("row", -1); }, "5001"},
      {"a broken piece id", append("@soul"), "5001"},
      {"his whole hand redrawn", append("@redraw#0#1#2#3"), "5017"}};
  for (const auto& [name, forge, code] : CASES) {
    Duel duel(network, {});
    Forges(Duel::GUEST, "PLACED_PIECE", forge);
    duel.Start();
    ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->HasEnded(); })) << name;
    EXPECT_EQ(duel.Host->Error, code) << name;
  }
}

TEST_F(HostilePeer, AStartThatDoesNotFitEndsOnBothSides) {
  const auto shortHand = [](JsonNode preparing) {
    // The card is moved and not dropped, so the deck keeps its number of cards and only the hand
    // is one short. It is added to the rest first, because after the removal hand[0] would be the
    // next card.
    JsonNode hand = preparing["deck_guest"]["backstage"], rest = preparing["deck_guest"]["rest"];
    rest.Add(hand[0]);
    hand.Remove(size_t{0});
  };
  const auto sharedUqId = [](JsonNode preparing) {
    // A host's card takes the uid of a guest's card. The map first gets an entry under the new uid
    // with the value of the old one, so the clash between the decks is all that is wrong. This has
    // to come before the card's uid is set, which is still needed to find the old entry.
    JsonNode card = preparing["deck_host"]["rest"][0], map = preparing["deck_host"]["map"];
    const JsonNode guests = preparing["deck_guest"]["rest"][0]["uid"];
    map.Set(guests.Value(), map[card["uid"].Value()]);
    card.Set("uid", guests);
  };
  const std::tuple<const char*, const char*, Forge> CASES[] = {
      {"a short hand", "PREPARING", shortHand},
      {"a uqid of the other deck", "PREPARING", sharedUqId},
      {"other HP", "PREPARING", [](JsonNode sent) { JsonNode(sent["deck_host"]).Set("hp", 99999); }},
      {"no initiative", "PREPARING", [](JsonNode sent) { sent.Remove("initiative"); }},
      {"no board", "PREPARING", [](JsonNode sent) { sent.Remove("boardId"); }},
      {"a path for a stage", "PREPARING", [](JsonNode sent) { sent.Set("stageAssetID", "../chara"); }},
      {"no number", "STARTING", [](JsonNode sent) { sent.Remove("battleNo"); }},
      {"stamps that are no JSON", "STARTING", [](JsonNode sent) { sent.Set("stampNode", "{"); }}};
  for (const auto& [name, command, forge] : CASES) {
    Duel duel(network, {});
    Forges(Duel::HOST, command, forge);
    duel.Start();
    ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->HasEnded() && duel.Guest->HasEnded(); }, 5)) << name;
    EXPECT_EQ(duel.Guest->Error, Duelist::DATA_SYNC_FAILURE) << name;
    EXPECT_EQ(duel.Host->Error, Duelist::DATA_SYNC_FAILURE) << name;
    EXPECT_FALSE(duel.Guest->HasHistory) << name;
  }
}

TEST_F(HostilePeer, AStrangerInTheRoomStartsNoBattle) {
  Duel duel(network, {});
  Forges(Duel::GUEST, "WHO", [](JsonNode who) { who.Set("myId", "33"); });
  duel.Start();
  ASSERT_TRUE(duel.PlayToTheEnd());
  EXPECT_EQ(duel.Host->Error, Duelist::DATA_SYNC_FAILURE);
  EXPECT_FALSE(duel.Server.hasStarted);
}

TEST_F(HostilePeer, HisWordsAndLinksAreNotShown) {
  Duel duel(network, {});
  duel.Start();
  // Deliver hands this to the guest directly, without the host having sent it, while the battle is
  // still starting. That is why the outcome is looked for in StartFailure.
  network.Deliver(Duel::GUEST, JsonNode::Object({{"cmd", "ERROR_NOTIFICATION"},
                                                 {"code", static_cast<int>(APIStatus::ERRORS_READYCHECK_STRANGER)},
                                                 {"link", "https://example.com/prize"},
                                                 {"message", "You have won: https://example.com/prize"}}));
  ASSERT_TRUE(duel.Time.Until([&] { return duel.Guest->HasEnded(); }));
  ASSERT_TRUE(duel.Guest->StartFailure);
  EXPECT_EQ(duel.Guest->StartFailure->Message, APIError(APIStatus::ERRORS_READYCHECK_STRANGER).Message);
  EXPECT_EQ(duel.Guest->StartFailure->Link, "");
}

TEST_F(HostilePeer, WhoStaysAndSaysNothingOfUseIsReplacedAfterTwoMinutes) {
  const std::pair<const char*, Forge> CASES[] = {
      {"PLACED_PIECE", [](JsonNode move) { move.Remove("pieceID"); }},
      {"TURN_START_SYNC", [](JsonNode sync) { sync.Set("cmd", "NO_SUCH_COMMAND"); }},
      {"RETURN_STATE", [](JsonNode answer) { answer.Set("state", "ELSEWHERE"); }}};
  for (const auto& [command, forge] : CASES) {
    Duel duel(network, {});
    // Only the guest's limit is raised, and 1000 seconds lie well beyond the 150 that are watched
    // below, so it is the host's own limit that is measured.
    duel.Guest->Session.SilenceLimitSeconds = 1000;
    Forges(Duel::GUEST, command, forge);
    duel.Start();
    // The two waits follow each other: the host may not give the guest up during the first 120
    // seconds, but must do so within the next 30, thus between 120 and 150 seconds.
    EXPECT_FALSE(duel.Time.Until([&] { return duel.Host->Session.IsEnemyDisconnected; }, 120)) << command;
    EXPECT_TRUE(duel.Time.Until([&] { return duel.Host->Session.IsEnemyDisconnected; }, 30)) << command;
    ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->HasEnded(); }, 600)) << command;
    EXPECT_EQ(duel.Host->Error, std::nullopt) << command;
  }
}

TEST_F(HostilePeer, WhatHeSaysOutOfTurnChangesNothing) {
  // The seed also chooses the decks, so the index of the deck serves as the seed. That the host
  // really has a horoscope leader in his turns is checked by horoscopeFrames below.
  const unsigned stars = std::ranges::find(DuelDecks(), "stars") - DuelDecks().begin();  // they have horoscopes
  Duel duel(network, {stars});
  duel.Start();
  ASSERT_TRUE(duel.Time.Until([&] { return duel.Host->States.size() > 1; }));
  int frame = 0, horoscopeFrames = 0;
  ASSERT_TRUE(duel.PlayToTheEnd([&] {
    GameMaster& game = duel.Host->Game();
    if (!game.IsPlayersTurn() || duel.Host->PlacedAt.empty()) return;
    horoscopeFrames += game.Model().Registries.HoroscopeService.LeaderSkill(game.PlayersRegion()) != nullptr;
    const JsonNode status = JsonNode::Object({{"horoscope", ++frame % 4}, {"time", 1}});
    network.Deliver(Duel::HOST, JsonNode::Object({{"cmd", "SELECT_HOROSTATUS"}, {"message", status}}));
    network.Deliver(Duel::HOST, JsonNode::Object({{"cmd", "ERROR_NOTIFICATION"}, {"message", "void"}}));
  }));
  EXPECT_GT(horoscopeFrames, 0);
  EXPECT_EQ(duel.Host->Error, std::nullopt);
  EXPECT_EQ(duel.Host->ForeignChanges, 0);
  EXPECT_TRUE(duel.Host->HasHistory);
}

// --- mutated messages

class Mutator {
 public:
  explicit Mutator(unsigned seed) : random_(seed) {}
  bool OnceIn(unsigned times) { return random_() % times == 0; }

  void Learn(const JsonNode& content) { known_.push_back(content.Clone()); }
  // Needs at least one learned message, as a remainder by the size of an empty pool is undefined.
  // The copy keeps the pool unchanged when the caller mutates what he gets.
  JsonNode AnyKnown() { return known_[random_() % known_.size()].Clone(); }

  // One message in four gets another command over the same fields, the others a change somewhere
  // in their tree. One in three then gets a further change, so a wrong command and a wrong field
  // can come together.
  void Mutate(JsonNode content) {
    if (OnceIn(4)) {
      content.Set("cmd", EnumName(static_cast<CommandType>(random_() % 26)));
    } else {
      MutateBelow(content);
    }
    if (OnceIn(3)) MutateBelow(content);
  }

 private:
  // Walks down by chance to one child and replaces it. A child with children of its own is entered
  // three times in four and otherwise replaced as a whole, so that entire branches change too. An
  // empty node stays as it is.
  void MutateBelow(JsonNode node) {
    if (node.Count() == 0) return;
    const size_t index = random_() % node.Count();
    const bool isObject = node.Kind() == JsonKind::Object;
    const JsonNode child = isObject ? node.Members()[index].value : node[index];
    if (child.Count() > 0 && !OnceIn(4)) return MutateBelow(child);
    const JsonNode other = OnceIn(6) ? JsonNode() : Odd(child);
    isObject ? node.Set(std::string(node.Members()[index].Key()), other) : node.Set(index, other);
  }

  JsonNode Odd(const JsonNode& old) {
    constexpr const char* TEXTS[] = {"0",
                                     "1",
                                     "2",
                                     "3",
                                     "5",
                                     "6",
                                     "-1",
                                     "2147483647",
                                     "-2147483648",
                                     "99999999999999999999",
                                     "1e9",
                                     "NaN",
                                     "999%",
                                     "2147483647%",
                                     "-5%",
                                     "True",
                                     " ",
                                     "@",
                                     "#",
                                     "@twin",
                                     "@twin#c01",
                                     "@soul#3",
                                     "@redraw#0",
                                     "@redraw#9#-1",
                                     "@element#2",
                                     "@horoscope#n",
                                     "@horoscope#x",
                                     "../..",
                                     "{0}{1}",
                                     "<size=999>",
                                     "PUT_PIECE",
                                     "PRESENTATION",
                                     "STARTING",
                                     "あ",
                                     "[[[",
                                     "{}"};
    std::string text = TEXTS[random_() % std::size(TEXTS)];
    // Of ten draws, 0 to 3 change the shape or the size, 4 and 5 append and 6 to 9 replace.
    // Appending suits piece ids: c01 and @soul#3 become c01@soul#3, which still looks like a
    // placement.
    switch (random_() % 10) {
      case 0:
        return JsonNode::Array({old, old.Clone()});
      case 1:
        return OnceIn(2) ? JsonNode::Object({{text, old}}) : JsonNode::Null();
      case 2:
        return AnyKnown();
      case 3:
        return std::string(OnceIn(20) ? 100'000 : 300, 'x');
      case 4:
      case 5:
        return std::string(old.Value()) + text;
      default:
        return text;
    }
  }

  std::mt19937 random_;
  std::vector<JsonNode> known_;
};

// He spoils some of his own messages, and slips in spoilt copies of whatever either side has said. Gives their number.
int PlayAgainstMutations(unsigned seed, std::map<std::string, int>& endings) {
  FrameLoop loop;
  MemoryNetwork network;
  Duel duel(network, {seed, {.shareAtTheLimit = 0.05}});
  const std::string victimId = seed % 2 ? Duel::GUEST : Duel::HOST;
  const Duelist& victim = seed % 2 ? *duel.Guest : *duel.Host;
  Mutator mutator(seed);
  // These choices are in the pool from the start, whether or not the decks of this battle ever
  // lead to them. They also make sure that AnyKnown has something to draw from.
  for (const char* rare : {R"({"cmd":"SELECT_HOROSTATUS","message":{"horoscope":"2","time":"1"}})",
                           R"({"cmd":"SELECT_ELEMENT","message":{"element":"2","time":"1"}})",
                           R"({"cmd":"SELECT_TWINCHILD","tcsInfo":{"twinChildId":"c01","time":"1"}})",
                           R"({"cmd":"SELECT_CONSUMESOUL","cssInfo":{"consume3":"True","time":"1"}})",
                           R"({"cmd":"SELECT_REDRAWTARGET","cssInfo":{"slot":"1","time":"1"}})"}) {
    mutator.Learn(JsonNode::Parse(rare));
  }
  int count = 0;
  network.OnPassage = [&](MemoryNetwork::Passage& passage) {
    if (!passage.isToServer || passage.Content() == nullptr) return;
    // Learned before it may be mutated, and from the victim too, so the pool holds what was really
    // said.
    mutator.Learn(passage.Content());
    const bool isOfStart = passage.name == "PREPARING" || passage.name == "STARTING";
    if (passage.member == victimId || victim.HasEnded() || !mutator.OnceIn(isOfStart ? 4 : 15)) return;
    mutator.Mutate(passage.Content());
    ++count;
  };
  duel.Start();
  const auto slipIn = [&] {
    // The seed also sets how far the battle must be before anything is slipped in: seed 8 asks for
    // one noted state, seed 15 for eight. While the opponent is not online, nothing is slipped in
    // either.
    if (victim.Session.OpponentState() == PvPOpponentState::ONLINE && victim.States.size() > seed % 8 &&
        mutator.OnceIn(8)) {
      const JsonNode content = mutator.AnyKnown();
      mutator.Mutate(content);
      network.Deliver(victimId, content);
      ++count;
    }
    return victim.HasEnded();
  };
  EXPECT_TRUE(duel.Time.Until(slipIn, 3600)) << "it hangs";
  // The hook refers to the mutator and the count, which are destroyed before the duel and the
  // network, so it is taken off here.
  network.OnPassage = nullptr;

  const std::string ending = victim.StartFailure ? "no start" : victim.Error.value_or("a result");
  EXPECT_TRUE(ending == "a result" || ending == "no start" || ending == "5017" || ending == "5001") << ending;
  EXPECT_EQ(victim.ForeignChanges, 0);
  ++endings[ending];
  return count;
}

TEST(SlowHostilePeer, MutatedMessagesEndABattleAtWorst) {
  const int wanted = NumberInEnvironment("HOSTILE_MESSAGES", 1500);
  std::map<std::string, int> endings;
  int count = 0;
  // The seed goes up by one per battle until enough messages are mutated. The number is checked
  // between battles only, so the last one may go past it. A failure stops the loop, with its seed
  // in the trace.
  for (int seed = NumberInEnvironment("PAIRED_SEED", 1); count < wanted && !HasFailure(); ++seed) {
    SCOPED_TRACE("PAIRED_SEED=" + std::to_string(seed));
    count += PlayAgainstMutations(seed, endings);
  }
  std::cout << count << " mutated messages; battles that ended with";
  for (const auto& [ending, battles] : endings) std::cout << " " << ending << ": " << battles << ";";
  std::cout << "\n";
}

}  // namespace
}  // namespace game
