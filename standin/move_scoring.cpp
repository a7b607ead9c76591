// The record tells what was placed and turned, not what the board looks like: it is laid out again from the start. A
// move is worth what it deals, and more where its skills start and where it cannot be turned.
#include "standin/move_scoring.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "game/base/text/aes_utils.h"
#include "game/battle/record/card_identifier.h"
#include "standin/names.h"

namespace standin {
namespace {

constexpr int SIZE = 6;

struct Spot {
  int x, y;

  bool IsOnBoard() const { return x >= 0 && x < SIZE && y >= 0 && y < SIZE; }
  bool operator==(const Spot&) const = default;
};

Spot SpotOf(const JsonNode& record) {
  return {ReadNumber<int>(record["x"].Value()), ReadNumber<int>(record["y"].Value())};
}

BattleRecordsCardIdentifier CardOf(const JsonNode& record) {
  BattleRecordsCardIdentifier card;
  ReadStoredText(record["ci"].Value(), card);
  return card;
}

enum class Piece { NONE, HOLE, HOST, GUEST };

Piece PieceOf(bool isHost) {
  return isHost ? Piece::HOST : Piece::GUEST;
}

class Position {
 public:
  Position(const JsonNode& definition, bool hostIsBlack) {
    At({2, 2}) = At({3, 3}) = PieceOf(!hostIsBlack);
    At({3, 2}) = At({2, 3}) = PieceOf(hostIsBlack);
    const std::span<const JsonNode> cells = definition["b"].Items();
    for (size_t i = 0; i < cells.size(); ++i) {
      const std::string_view colour = cells[i]["v"].Value();
      const Piece empty = cells[i]["t"].Value() == "ho" ? Piece::HOLE : Piece::NONE;
      cells_.at(i) = colour == "B" || colour == "W" ? PieceOf((colour == "B") == hostIsBlack) : empty;
    }
  }

  void Play(const JsonNode& turn) {
    const JsonNode& placement = turn["set"];
    if (placement.Has("ci")) {
      const Piece mover = At(SpotOf(placement)) = PieceOf(CardOf(placement).IsHost());
      for (const JsonNode& turned : placement["t"].Items()) At(SpotOf(turned)) = mover;
    }
    ApplySkills(turn);
  }

  int Count(Piece piece) const { return static_cast<int>(std::ranges::count(cells_, piece)); }

  // How many pieces a placement there would turn.
  int Flips(Spot spot, bool isHost) const {
    int flips = 0;
    for (int direction = 0; direction < 9 && Peek(spot) == Piece::NONE; ++direction) {
      const auto step = [&](int n) {
        return Peek({spot.x + n * (direction % 3 - 1), spot.y + n * (direction / 3 - 1)});
      };
      int run = 0;
      while (step(run + 1) == PieceOf(!isHost)) ++run;
      if (step(run + 1) == PieceOf(isHost)) flips += run;
    }
    return flips;
  }

 private:
  // What is summoned, revived or sent back to a hand, wherever in the turn its skill stands.
  void ApplySkills(const JsonNode& record) {
    for (std::string_view key : {"ss", "res"}) {
      for (const JsonNode& arrival : record[key].Items()) At(SpotOf(arrival)) = PieceOf(CardOf(arrival).IsHost());
    }
    if (record.Has("bounce") && record.Has("x")) At(SpotOf(record)) = Piece::NONE;
    for (const JsonNode& item : record.Items()) ApplySkills(item);
    for (const JsonMember& member : record.Members()) ApplySkills(member.value);
  }

  Piece Peek(Spot spot) const { return spot.IsOnBoard() ? cells_[spot.x + SIZE * spot.y] : Piece::HOLE; }
  Piece& At(Spot spot) {
    if (!spot.IsOnBoard()) throw std::invalid_argument("a place beside the board");
    return cells_[spot.x + SIZE * spot.y];
  }

  std::array<Piece, SIZE * SIZE> cells_{};
};

// Corners stay; what touches one gives it away.
double WorthOf(Spot spot) {
  const int x = std::min(spot.x, SIZE - 1 - spot.x), y = std::min(spot.y, SIZE - 1 - spot.y);
  return x == 0 && y == 0 ? 3 : x <= 1 && y <= 1 ? 0.4 : x == 0 || y == 0 ? 1.4 : 1;
}

bool Names(const JsonNode& spots, Spot spot) {
  return std::ranges::any_of(spots.Items(), [&](const JsonNode& one) { return SpotOf(one) == spot; });
}

// A turn's status is that before its draw. Cards that a skill has made are left out: the client cannot name them.
std::vector<JsonNode> HandOf(const JsonNode& turn, bool isHost) {
  const std::span<const JsonNode> slots = turn["sta"][isHost ? "h" : "g"]["b"].Items();
  std::vector<JsonNode> hand(slots.begin(), slots.end());
  hand.push_back(turn["dr"]);
  std::erase_if(hand, [&](const JsonNode& card) {
    return !card.Has("ci") || CardOf(card).IsHost() != isHost || CardOf(card).IsGenerated();
  });
  return hand;
}

// The record numbers a deck in an order of its own. The client means the order in which the cards come to the hand.
size_t DrawIndexOf(const JsonNode& handCard, std::span<const JsonNode> turns) {
  std::vector<BattleRecordsCardIdentifier> seen;
  for (const JsonNode& turn : turns) {
    for (const JsonNode& card : HandOf(turn, CardOf(handCard).IsHost())) {
      if (std::ranges::count(seen, CardOf(card)) == 0) seen.push_back(CardOf(card));
    }
  }
  return std::ranges::find(seen, CardOf(handCard)) - seen.begin();
}

bool IsLocked(const JsonNode& handCard, const JsonNode& turn) {
  return std::ranges::any_of(turn["dr"]["l"].Items(),
                             [&](const JsonNode& locked) { return locked.Value() == handCard["ci"].Value(); });
}

void AddMoves(JsonNode& moves, const Position& position, const JsonNode& handCard, size_t drawIndex,
              const JsonNode& deck) {
  const BattleRecordsCardIdentifier card = CardOf(handCard);
  const double attack = std::max(1.0, TryReadNumber<double>(deck[card.Position]["atk"].Value()).value_or(1));
  for (int cell = 0; cell < SIZE * SIZE; ++cell) {
    const Spot spot{cell % SIZE, cell / SIZE};
    const int flips = position.Flips(spot, card.IsHost());
    if (flips == 0) continue;
    const double skills = (Names(handCard["se"], spot) ? 1.5 : 1) * (Names(handCard["ce"], spot) ? 1.3 : 1);
    const double worth = attack * std::pow(1.2, flips - 1) * skills * WorthOf(spot);
    moves.Add(JsonNode::Object({{"q", worth}, {"x", spot.x}, {"y", spot.y}, {"card_index", drawIndex}}));
  }
}

// The side that has drawn in the last turn is to move, else the guest. Whoever had the first turn plays black.
JsonNode ScoreMoves(const JsonNode& record, const JsonNode& board) {
  const std::span<const JsonNode> turns = record["battle"].Items();
  if (turns.empty()) throw std::invalid_argument("no turn");
  const JsonNode &now = turns.back(), &status = now["sta"];
  const bool isHost = now["dr"].Has("ci") && CardOf(now["dr"]).IsHost();

  Position position(board, isHost == (turns.size() % 2 == 1));
  for (const JsonNode& turn : turns) position.Play(turn);
  for (bool ofHost : {true, false}) {
    if (position.Count(PieceOf(ofHost)) != ReadNumber<int>(status[ofHost ? "h" : "g"]["cnt"].Value())) {
      throw std::invalid_argument("the board cannot be told from the record");
    }
  }

  JsonNode moves = JsonNode::Array();
  for (const JsonNode& handCard : HandOf(now, isHost)) {
    if (IsLocked(handCard, now)) continue;
    AddMoves(moves, position, handCard, DrawIndexOf(handCard, turns), record["deck"][isHost ? "h" : "g"]);
  }
  if (moves.Count() == 0) throw std::invalid_argument("no move");
  return moves;
}

}  // namespace

// To a refusal the client answers with a move of its own.
WebAnswer AnswerMoveScoring(const std::string& body, std::string_view key) {
  try {
    const JsonNode question = JsonNode::Parse(AESUtils::ToDecodeAndUnzip(body, key));
    const JsonNode moves = ScoreMoves(JsonNode::Parse(question["kifu"].Value()),
                                      JsonNode::Parse(question["master_data"].Value())["board"]);
    return {.body = AESUtils::ToZipAndEncode(moves.Write(JsonScalars::Typed), key)};
  } catch (const std::exception& error) {
    return {400, JsonNode::Object({{"status", "parameter.invalid"}, {"message", error.what()}}).Write()};
  }
}

}  // namespace standin
