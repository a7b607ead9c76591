// The game record as a document: its names, what is written when, and its times.
#include <gtest/gtest.h>

#include <functional>

#include "engine/base/json.h"
#include "engine/base/snapshot.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// Writes the record anew at each call, so a document taken earlier does not show later turns.
JsonNode Document(const TestBattle& battle) {
  return JsonNode::Parse(battle.Records->ToJson());
}
// Numbers stay bare and strings quoted, so the expected texts check the types as well.
std::string Text(const JsonNode& node) {
  return node.Write(JsonScalars::Typed);
}
// The names come in the order of writing, each followed by a space, which the expected strings
// need at their end too.
std::string Keys(const JsonNode& node) {
  std::string keys;
  for (const JsonMember& member : node.Members()) keys.append(member.Key()).append(" ");
  return keys;
}

TEST(Record, OnlineStart) {
  TestBattle battle;
  // The player is the guest, so his id and name go to the guest's fields and the opponent's cards
  // to the host's deck. For an NPC the id 22 gives way to "NPC".
  battle.Game.OnPreparePvPBattle({.IsHost = false,
                                  .IsOpponentNPC = true,
                                  .OpponentID = "22",
                                  .PlayerID = "11",
                                  .PlayerName = "ab",
                                  .StageID = "s",
                                  .StageAssetID = "hvn1",
                                  .Bgm = "mus015",
                                  .BoardId = "b",
                                  .ExtraHp = "10",
                                  .PvPMetaId = "m",
                                  .IsPvP = true});
  battle.Game.Battle->Result = BattleResult::GIVEUP;
  // Fills in the winner and the clear mark; a battle given up has an empty winner and 0.
  battle.Records->SetGameResult(battle.Game);
  const std::string text = battle.Records->ToJson();
  // The name is stored as escaped code units with their backslashes escaped once more, so "ab"
  // takes twelve letters and digits plus four backslashes in the document.
  EXPECT_TRUE(text.starts_with(
      R"({"start":{"v":"15.2.0","exhp":"10","no":"1","bid":"b","sid":"s","said":"hvn1","bgm":"mus015",)"
      R"("pre":"11","guid":"11","huid":"NPC","pid":"m","gname":"\\u0061\\u0062","hname":""},"deck":{"h":[)"
      R"({"uid2":"e01","id":"plain","l":1,"atk":300,"hp":500,"uid":"e01"},)"))
      << text;
  EXPECT_TRUE(text.ends_with(R"(},"battle":[],"winUid":"","clear":0})")) << text;
  // The quote would end a JSON string, and the last character needs two UTF-16 units; both must
  // survive the round trip.
  EXPECT_EQ(DecodeUserName(EncodeUserName("a\"竜😀")), "a\"竜😀");
}

TEST(Record, Winners) {
  struct Case {
    BattleResult Result;
    std::string AsHost, AsGuest, Alone;
    int Clear;
  };
  // The winner is named from the player's view, so WIN gives 11 whether he is host or guest. CLEAR
  // names him only in a battle of one player, and a loss there names "NPC". Clear does not depend
  // on the kind of battle.
  for (const Case& c : {Case{BattleResult::WIN, "11", "11", "11", 1},
                        {BattleResult::LOSE, "22", "22", "NPC", -1},
                        {BattleResult::CLEAR, "", "", "11", 1},
                        {BattleResult::GIVEUP, "", "", "", 0}}) {
    TestBattle battle;
    battle.Game.Battle->Result = c.Result;
    const auto winner = [&] {
      battle.Records->SetGameResult(battle.Game);
      EXPECT_EQ(battle.Records->Clear, c.Clear);
      return *battle.Records->WinUserId;
    };
    // The same battle is prepared three times; each preparation replaces the sides before the
    // result is set again.
    battle.Game.OnPreparePvPBattle({.IsHost = true, .OpponentID = "22", .PlayerID = "11"});
    EXPECT_EQ(winner(), c.AsHost);
    battle.Game.OnPreparePvPBattle({.IsHost = false, .OpponentID = "22", .PlayerID = "11"});
    EXPECT_EQ(winner(), c.AsGuest);
    battle.Game.OnPreparePvEBattle({.PlayerID = "11"});
    EXPECT_EQ(winner(), c.Alone);
  }
}

TEST(Record, BattlesOfOnePlayerNameTheirDecksOtherwise) {
  TestBattle battle(TestBattle::SampleDecks{1});
  // Beside "u" and "e" the key "h" holds the helper; in a battle of two players the same key means
  // the host.
  battle.Game.OnPreparePvEBattle({.Helper = SampleMaster().Card("c01", "helper")});
  EXPECT_EQ(Keys(Document(battle)["deck"]), "u e h ");
  EXPECT_EQ(Document(battle)["deck"]["u"][0]["uid2"].Value(), battle.Player().AllCards.front()->UqId);  // as drawn
  EXPECT_EQ(Document(battle)["deck"]["e"][0]["uid2"].Value(), "e01");                                   // sorted
  battle.Game.OnPreparePvPBattle({.IsPvP = true});
  EXPECT_EQ(Keys(Document(battle)["deck"]), "h g ");
  // Online the player's deck is sorted as well, so p01 comes first whatever the shuffle was.
  EXPECT_EQ(Document(battle)["deck"]["h"][0]["uid2"].Value(), "p01");
}

TEST(Record, NoWorkingStateIsWritten) {
  TestBattle battle(TestBattle::SampleDecks{5});
  battle.Game.OnPreparePvEBattle({});
  LegacyRandom random(5);
  // The condition plays the turn, so the body stays empty.
  while (battle.PlayRandomTurn(random)) {
  }
  int names = 0;
  // A std::function, because the check calls itself for nested nodes. A plain value has neither
  // members nor items and ends the descent.
  std::function<void(const JsonNode&)> check = [&](const JsonNode& node) {
    for (const JsonMember& member : node.Members()) {
      ++names;
      EXPECT_FALSE(member.Key().starts_with("_") || member.Key().ends_with("_")) << member.Key();
      check(member.value);
    }
    for (const JsonNode& item : node.Items()) check(item);
  };
  check(Document(battle));
  // Shows that a long record was really walked through; an empty one would pass the checks above
  // unseen.
  EXPECT_GT(names, 1000);
}

TEST(Record, TimesAndStamps) {
  TestBattle battle;
  BattleRecords& records = *battle.Records;
  battle.Game.OnPreparePvPBattle({.IsHost = false, .IsPvP = true});
  battle.Game.SetBattleStartTime();
  // Sent before the turn's clock starts, so it is kept with 0 ms.
  records.SetPlayerChat("early");
  battle.Clock.Advance(1500.9);
  // Turn times count from here. The turn itself is dated from the start of the battle, and 1500.9
  // is cut to 1500.
  battle.Game.SetTurnStartTime();
  battle.Draw();
  battle.Clock.Advance(300);
  // The player is the guest, so the opponent's stamp is filed under "h".
  records.SetOpponentChat("5");
  // Without a time the clock is used and the 300 ms since the turn's start are returned; the calls
  // below bring their own times.
  EXPECT_EQ(records.SetSelectCardSituation("p02"), 300);
  records.SetSelectCardSituation("p03", 400);
  // Belongs to the card selected last, p03, and so does the element below; in the document both
  // stand inside its entry.
  records.SetSelectConsumeSoulSituation(true, 410);
  records.SetElementSelectSituation(ElementalZoneType::Midori, 420);

  const JsonNode document = Document(battle);
  EXPECT_EQ(Text(document["bs"]), R"([{"u":"g","t":1,"stid":"early","ms":0},{"u":"h","t":1,"stid":"5","ms":300}])");
  EXPECT_EQ(document["battle"][0]["ms"].Value(), "1500");
  EXPECT_EQ(Text(document["battle"][0]["dr"]),
            R"({"sel":[{"ms":300,"ci":"g-d-1"},{"ms":400,"ci":"g-d-2","sp":[{"ms":410,"cn":3}],)"
            R"("el":[{"ms":420,"e":"g"}]}]})");
}

TEST(Record, APassHasNoPlacement) {
  TestBattle battle;
  battle.Game.OnPreparePvEBattle({});
  // No card was drawn or placed, so the turn has neither "dr" nor "set".
  battle.Pass();
  EXPECT_EQ(Keys(Document(battle)["battle"][0]), "tNo ms sta re ");
}

// The flipped cards are named as they were before, the placed piece's place and cell as they are.
TEST(Record, PlacementsTellTheirCellAndFlips) {
  struct Case {
    SpecialCell::Kind Kind;
    Region Owner;
    std::string Cell;
  };
  using enum SpecialCell::Kind;
  // The owner is told from the side of the placing player, who is BLACK: "self", "enemy" for WHITE
  // and "public" for BOTH. A normal cell writes nothing.
  for (const Case& c : {
           Case{NORMAL, Region::BOTH, ""},
           {GOD, Region::BLACK, R"("by":"god_self","bb":1.5,)"},
           {DEMON, Region::BLACK, R"("by":"demon_self",)"},  // does nothing for a card of another tribe
           {HEAL, Region::WHITE, R"("by":"heal_enemy",)"},
           {DMG_B, Region::BOTH, R"("by":"dmgB_public","bd":800,)"},
       }) {
    GameBoardModel board = TestBattle::Flat();
    board.GetCellByLocation({2, 1}).ChangeSpecialCellType(SpecialCell::Of(c.Kind), c.Owner);
    TestBattle battle({}, {}, board);
    battle.Game.OnPreparePvEBattle({});
    battle.Put("plain", Location{2, 1});
    battle.Put("plain", Location{1, 1});
    // The pass leaves the player's piece on (2,1) between the opponent's (1,1) and his next piece
    // on (3,1). That move flips (2,1), which names its card, and (3,2), a piece from the start,
    // which has only its cell.
    battle.Pass();
    battle.Put("plain", Location{3, 1});
    EXPECT_EQ(Text(Document(battle)["battle"][0]["set"]),
              R"({"ms":0,"ci":"h-d-0","x":2,"y":1,)" + c.Cell + R"("t":[{"x":2,"y":2}]})");
    EXPECT_EQ(Text(Document(battle)["battle"][3]["set"]["t"]), R"([{"ci":"h-d-0","x":2,"y":1},{"x":3,"y":2}])");
  }
}

// The server that plays the opponent is told where its cards would fire.
TEST(Record, TellsTheServerWhereSkillsWouldStart) {
  TestBattle battle({}, {"c08", "c09"});
  // A second game on the fixture's battle, built so that a condition on the wave can be passed in.
  // It writes to the same records, which is why Document still takes the fixture.
  GameMaster game(battle.Game.Battle, {battle.Game.services().Constant, battle.Records, nullptr, nullptr, nullptr,
                                       [](int wave) { return wave == 1; }});
  game.Initialize(battle.Game.PlayersDeck, battle.Game.OpponentsDeck, TestBattle::Flat());
  game.SetPlayerInitiative(false);
  game.SetDeckRegion();
  game.OnPreparePvEBattle({});
  game.Draw(game.CurrentRegion(), TraverseContext::NORMAL);

  const JsonNode turn = Document(battle)["battle"][0];
  EXPECT_EQ(Text(turn["sta"]["g"]["b"][0]["se"]), R"([{"x":2,"y":1},{"x":1,"y":2},{"x":4,"y":3},{"x":3,"y":4}])");
  EXPECT_FALSE(turn["sta"]["g"]["b"][2].Has("se"));  // a card without a skill

  CardSkillLocationInfo late{.Turn = 1, .CardUqId = "e03", .Region = game.OpponentsRegion()};
  // Locations may arrive after the draw and are added to the turn in progress, even for a card
  // that had none.
  battle.Records->SetCardSkillLocationInfo(late);
  EXPECT_TRUE(Document(battle)["battle"][0]["sta"]["g"]["b"][2].Has("se"));
  game.Pass(TraverseContext::NORMAL);
  late.CardUqId = "e04";
  // The pass has closed turn 1, so the information for e04 must be dropped, not written into it or
  // any other turn.
  battle.Records->SetCardSkillLocationInfo(late);  // that turn is over
  for (const JsonNode& closed : Document(battle)["battle"].Items()) EXPECT_FALSE(closed["sta"]["g"]["b"][3].Has("se"));
}

TEST(Record, GoesOnAfterARecovery) {
  TestBattle battle(TestBattle::SampleDecks{7});
  battle.Game.OnPreparePvEBattle({});
  LegacyRandom random(7);
  for (int turn = 0; turn < 12; ++turn) battle.PlayRandomTurn(random);

  BattleRecords restored("15.2.0");
  // Restored into fresh records with the same stored types that wrote the snapshot. The whole
  // documents are compared, so whatever ToJson needs has to be part of the snapshot.
  ReadSnapshot(WriteSnapshot(*battle.Records, GameMaster::StoredTypes()), restored, GameMaster::StoredTypes());
  EXPECT_EQ(restored.ToJson(), battle.Records->ToJson());
}

}  // namespace
}  // namespace game
