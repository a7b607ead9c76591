/*
 * Plays whole online battles between two automatic clients in one process, to see whether both
 * reach the same state after every move. A Duel lets the two meet and gives each Duelist its seat,
 * decks and seed; a Duelist then runs as a coroutine through handshake, turns and farewell, while
 * DuelServer answers its requests. Each client keeps a game of its own and notes it after a move
 * as a text that favours neither side. FirstDifference compares these texts. A failure in a
 * callback or a move is stored in failure_, which ends the game at the next frame.
 */
#include "tests/game/services/online/duel.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/snapshot.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/content_master.h"
#include "game/services/online/own_move.h"
#include "game/services/online/selection_signals.h"
#include "game/services/server/api_request.h"
#include "tools/folders.h"

namespace game {
namespace {

// Read once and shared by both clients, since loading the content for every deck would be slow.
const ContentMaster& DuelMaster() {
  static const ContentMaster master(SourcePath("content/master"));
  return master;
}

// Puts the member in front of each card's id, so two equal decks do not clash, and both clients
// still arrive at the same ids. The first card is the leader; its id is copied before the list is
// moved away.
std::shared_ptr<BattleDeck> DeckOfMember(const std::string& member, const std::string& name) {
  BattleCardList cards = DuelMaster().Deck(name);
  for (const BattleCardPtr& card : cards) card->Override_UqId(member + card->UqId, nullptr);
  const std::string leader = cards.front()->UqId;
  return std::make_shared<BattleDeck>(1, leader, std::move(cards));
}

// A battle as it looks from neither side.
struct NeutralBattle {
  struct Side {
    BattleDeck& deck;
    // A list of its own, because Describe sorts it and the deck's order is part of the game.
    BattleCardList cards = deck.AllCards;

    void Describe(Members& m) {
      // The clients may hold the same cards in a different order, which is no difference.
      std::ranges::sort(cards, {}, [](const BattleCardPtr& card) { return card->UqId; });
      m("Cards", cards)("Hand", deck.BackStage)("Rest", deck.RestCards)("Leader", deck.Leader)("Extra", deck.ExtraHp);
      // The qualified call describes the part about hit points alone.
      deck.HPModel::Describe(m);
    }
  };
  GameMaster& game;
  Side black{game.GetDeckByRegion(Region::BLACK)}, white{game.GetDeckByRegion(Region::WHITE)};

  void Describe(Members& m) {
    // These two only look cards up, and list the own deck's first.
    RegistryFacade& registries = game.Model().Registries;
    // Taken out while the model is written and put back afterwards, for the battle goes on with
    // them.
    auto summons = std::exchange(registries.SummonsRegistory, {});
    auto metamorphoses = std::exchange(registries.MetamorphosisRegistry, {});
    m("No", game.Battle->BattleNO)("Turn", game.TurnCount)("Black", black)("White", white)("Model", game.Model());
    registries.SummonsRegistory = std::move(summons);
    registries.MetamorphosisRegistry = std::move(metamorphoses);
  }

  // Without the serial numbers of skills, which count on through all battles, and without "mine" or "his".
  std::string Text() const {
    return Without("\"PlayerType\":", Without("\"SerialNo\":", WriteSnapshot(*this, GameMaster::StoredTypes())));
  }

  // Cuts out each member with this key, up to the comma or brace that follows; that suits numbers
  // and plain words, not nested values. {"A":1,"SerialNo":7,"B":2} becomes {"A":1,,"B":2}, which
  // is no JSON any more but good enough to compare. Without a further match the rest is copied and
  // the loop ends.
  static std::string Without(std::string_view key, const std::string& whole) {
    std::string text;
    for (size_t from = 0; from < whole.size();) {
      const size_t member = whole.find(key, from);
      text.append(whole, from, member - from);
      from = whole.find_first_of(",}", member);
    }
    return text;
  }
};

Steps DuelPause(double seconds) {
  co_yield WaitForSeconds(static_cast<float>(seconds));
}

// Takes the function by value, so it lives in the coroutine for as long as the wait lasts.
Steps CallAfter(double seconds, std::function<void()> call) {
  co_yield DuelPause(seconds);
  call();
}

}  // namespace

const std::vector<std::string>& DuelDecks() {
  static const std::vector<std::string> names = DuelMaster().DeckNames();
  return names;
}

// A text that is no number makes stoi throw; the other value serves just a variable that is not
// set.
int NumberInEnvironment(const char* name, int otherwise) {
  const char* value = std::getenv(name);
  return value ? std::stoi(value) : otherwise;
}

Task<JsonNode> DuelServer::Answer(const APIRequest& request) {
  const std::string path = request.Path();
  asked.push_back(path);
  // A recovery is refused until some client has started the battle. The refusal is settled before
  // the delay, so a start that arrives during it does not change the outcome.
  const bool isRefused = refusals.contains(path) || (path == "/pvpbattle/recovery" && !hasStarted);
  if (path == "/pvpbattle/start" && !isRefused) hasStarted = true;
  co_await Delay(0.2f);
  if (isRefused)
    throw APIErrorException(refusals.contains(path) ? refusals[path] : APIStatus::ERRORS_PVPBATTLE_EXPIRED);
  // Written and parsed again, so the client gets values as they come out of a text, not native
  // numbers.
  co_return JsonNode::Parse(JsonNode::Object({{"pvp_battle_no", battleNo},
                                              {"extrahp", extraHp},
                                              {"first_turn", firstTurn},
                                              {"result", result},
                                              {"owner_ranking", 3},
                                              {"stamp_set", JsonNode::Object({{"owner", JsonNode::Array()}})}})
                                .Write());
}

// --- a client

Duelist::Duelist(const Seat& seat, DuelServer& server, Habits habits, unsigned seed)
    : server_(server), seat_(seat), habits_(habits), random_(seed) {
  // Each client has both decks, built anew from their names, so no card is shared between the two
  // games.
  Session.Initialize({.IsHost = seat.isHost,
                      .PvPTypeDetail = PvPReadyType::QU,
                      .Player = {.ID = seat.id, .Deck = DeckOfMember(seat.id, seat.deck), .DeckKind = DeckKind::NORMAL},
                      .Opponent = {.ID = seat.opponentId,
                                   .IsNPC = seat.isOpponentNPC,
                                   .Deck = DeckOfMember(seat.opponentId, seat.opponentsDeck),
                                   .DeckKind = DeckKind::NORMAL}},
                     seat.play);
  // From here on the session calls this object back, for the board, the clock and the advice of
  // the AI.
  Session.SetScene(this);
  context_.BattleEnvironment.Initialize(std::stoull(seat.id), std::nullopt, BattleCategory::PRACTICE);
  // The host, whose seed is twice that of the duel, proposes board "2" in every third duel.
  context_.BattleEnvironment.RegisterBoardInfo(seat.isHost ? "hvn1" : "hell1",
                                               seat.isHost && seed % 3 == 0 ? "2" : "1");
  TakeFreshDecks();
  ListenToConnection();
}

Duelist::~Duelist() {
  Kill();
}

// Starts with a clean slate: an earlier failure is forgotten and the old subscriptions are
// replaced. The first failure stands, a later disconnection does not cover it.
void Duelist::ListenToConnection() {
  failure_.reset();
  subscriptions_ = {seat_.play->DisconnectPlayerHandler.Subscribe([this](const std::string& message) {
    if (!failure_) failure_ = "disconnected: " + message;
  })};
}

void Duelist::TakeFreshDecks() {
  Session.Player.Deck = DeckOfMember(seat_.id, seat_.deck);
  Session.Opponent.Deck = DeckOfMember(seat_.opponentId, seat_.opponentsDeck);
  // The registries must be emptied first, or cards of the former decks would stay known beside the
  // new ones.
  context_.DeckRegistry.Destroy();
  context_.MasterUqidRegistry.Clear();
  context_.DeckRegistry.RegisterPlayersDecks(1, *Session.Player.Deck, true, {context_.MasterUqidRegistry});
  context_.DeckRegistry.RegisterEnemyDecks(*Session.Opponent.Deck, true, {context_.MasterUqidRegistry});
}

void Duelist::Start(double afterSeconds) {
  life_ = Live(afterSeconds);
}

// Ends the client without a farewell, as a crash would: Session.Leave is not called. The
// coroutines go first, because they work with the session that is destroyed last.
void Duelist::Kill() {
  isKilled_ = true;
  life_ = clock_ = {};
  subscriptions_.clear();
  Session.Destroy();
}

double Duelist::Between(double least, double most) {
  return std::uniform_real_distribution(least, most)(random_);
}

// The list must not be empty, as the remainder by zero is undefined. TakeTurn sees to that by
// passing when there is no card or no cell.
template <class List>
auto Duelist::OneOf(const List& list) {
  return list.at(random_() % list.size());
}

// A game without an error is followed by a pause and a proper leave, and then the result is read.
// After an error the session is just destroyed.
Steps Duelist::Live(double afterSeconds) {
  if (afterSeconds > 0) co_yield DuelPause(afterSeconds);
  co_yield PlayGame();
  if (!Error) {
    co_yield DuelPause(3);
    co_yield Session.Leave();
    Result = game_->Battle->Result;
  }
  Session.Destroy();
}

Steps Duelist::PlayGame() {
  // Runs as a task of its own, so a failure noted by a callback can end it in the middle of any
  // wait.
  Task<> playing = Play();
  while (!playing.IsDone() && !failure_) co_yield NEXT_FRAME;
  try {
    if (playing.IsDone()) playing.Operation()->ThrowIfFailed();
  } catch (const std::exception& error) {
    failure_ = std::string("fault: ") + error.what();
  }
  // Stops the game and the clock of the turn before the state is read, so neither can call back
  // any more.
  playing = clock_ = {};
  subscriptions_.clear();
  // Asked before the status check is stopped, while the state is still kept up to date.
  WasOpponentGone = Session.OpponentState() != PvPOpponentState::ONLINE;
  Session.StopPvPStatusCheck();
  Error = failure_;
}

Steps Duelist::Play() {
  co_yield Begin();
  if (failure_) co_return;
  // The state before the first turn, so the first entry of both clients compares what the
  // handshake has agreed on.
  NoteState();
  // A pause of random length lets the clients drift apart, as two devices would.
  co_yield DuelPause(Between(0, 2 * habits_.mostShow));
  while (!failure_ && !game_->Battle->HasResult()) co_yield TakeTurn();
}

Steps Duelist::Begin() {
  PvPHandshake handshake(Session, {std::string(DATA_SYNC_FAILURE), std::string(OPPONENT_LEAVE)});
  // LoadBoard sets the current board, which the game below is initialised with.
  co_yield handshake.LoadBoard();
  game_ = std::make_shared<GameMaster>(
      std::make_shared<Battle>(),
      GameMaster::Services{std::make_shared<StandardBattleConstant>(context_.BattleEnvironment),
                           std::make_shared<BattleRecords>("1", GameTime()), nullptr, nullptr,
                           &context_.MasterUqidRegistry});
  // The game plays with clones, and the registered decks stay as they were.
  game_->Initialize(context_.DeckRegistry.CloneDeck(PlayerType::PLAYER, 1),
                    context_.DeckRegistry.CloneDeck(PlayerType::OPPONENT, 1),
                    *context_.GameBoardRegistry.CurrentGameBoard);
  co_yield handshake.Run();
  co_yield handshake.Unless(DuelPause(0.5));
  StartFailure = handshake.Failure();
  // StartFailure tells a failed beginning from a loss during the game. A failure already noted
  // keeps its text.
  if (StartFailure) {
    if (!failure_) failure_ = StartFailure->Message;
    co_return;
  }
  handshake.StartRecording("music");
  // They join the other subscriptions and end with them in PlayGame.
  for (Subscription& receiver : StartSelectionReceivers(Session)) subscriptions_.push_back(std::move(receiver));
  Session.StartPvPStatusCheck([this](PvP::StatusFailure) { failure_ = "settled"; });
  // The first basis for Act, which would otherwise count the whole setup as a foreign change.
  ownSide_ = OwnSide();
}

// The hand of whoever is to move, which on the opponent's turn is not the own one.
BattleCardList Duelist::Hand() {
  const Region side = game_->CurrentRegion();
  return game_->GetBackStage(side).Entries(game_->Model().SkillActivityRegistry, side);
}

// One turn of either side. Each client also draws and passes for its opponent, since these follow
// from the rules; just the move itself comes over the network.
Steps Duelist::TakeTurn() {
  GameMaster& game = *game_;
  const Region side = game.CurrentRegion();
  const std::function<void()> draw = [&] { game.Draw(side, TraverseContext::NORMAL); };
  const std::function<void()> pass = [&] { game.Pass(TraverseContext::NORMAL); };
  if (!game.GetDeckByRegion(side).IsEmpty() && game.Board().HasPuttableCell(side)) {
    Act(draw);
    co_yield DuelPause(Between(0, habits_.mostShow / 2));
    // Drawing can end the battle. The state is noted here because no move will follow to do it.
    if (game.UpdateBattleResult(true)) co_return NoteState();
  }
  if (!game.Board().HasPuttableCell(side) || Hand().empty()) {
    Act(pass);
    NoteState();
    co_yield DuelPause(3);
  } else if (game.IsPlayersTurn()) {
    co_yield MakeOwnMove();
  } else {
    co_yield TakeOpponentsMove();
  }
  game.UpdateBattleResult(true);
}

Steps Duelist::MakeOwnMove() {
  // Shared with the protocol, which refers to it. It is declared first and so outlives the task
  // below.
  PlaceCommand command;
  std::optional<double> decidesAt;
  const auto place = [&](const BattleCard& card, Location cell) {
    command.Place(cell.Col, cell.Row, PieceIdOf(*game_, card), 1000);
    PlacedAt.push_back(GameTime().FrameCount());
  };
  const auto allowInput = [&] {
    // Some of the moves fall within 0.3 seconds of the limit on either side, so they meet the
    // timeout head on.
    const bool isLate = Between(0, 1) < habits_.shareAtTheLimit;
    decidesAt = DrivenTime::Now() + (isLate ? Between(TURN_SECONDS - 0.3, TURN_SECONDS + 0.3)
                                            : Between(habits_.leastThought, habits_.mostThought));
  };
  // Runs beside the loop: it opens the input, watches the limit and passes the move on. The last
  // function is called when time is up and places the automatic move.
  const Task<> protocol = Session.Game_TurnOwner(command, allowInput, [&] {
    const AutomaticMove move = ChooseMoveAtTimeout(*game_);
    place(*move.Card, move.Cell);
    ++TimeOuts;
  });
  // Without a permitted input decidesAt is empty, and the loop waits for the protocol alone.
  while (!command.HasCommand() && !protocol.IsDone() && (!decidesAt || DrivenTime::Now() < *decidesAt)) {
    co_yield NEXT_FRAME;
  }
  // The timeout may have placed a move already, and a second one must not replace it.
  if (!command.HasCommand()) place(*ChooseInHand(), OneOf(game_->Board().PuttableCells(game_->PlayersRegion())));
  Apply(command);
  co_yield DuelPause(Between(0, habits_.mostShow));
  // The move is already on the board here. A failure of the protocol surfaces as an exception,
  // which PlayGame turns into a "fault".
  co_yield protocol.Operation();
  protocol.Operation()->ThrowIfFailed();
}

// A card, with every choice that it offers.
BattleCardPtr Duelist::ChooseInHand() {
  const BattleCardPtr card = OneOf(Hand());
  const ISkillDef& skill = *card->Skill_Primary;
  const Region side = game_->PlayersRegion();
  RegistryFacade& registries = game_->Model().Registries;
  const RandomSeed seed(std::to_string(random_()), card->UqId, true, 1, 1);
  // Gives 1 or 2.
  const int status = 1 + static_cast<int>(random_() % 2);
  // The choices change the own side, so they go through Act like a move.
  Act([&] {
    registries.TwinSkillSelectionRegistry.SelectChildAtRandom(*card, &seed);
    if (CanSelectConsumeSoulAmount(skill.Type)) registries.SoulRegistry.RegisterAtRandom(side, card->UqId, seed);
    registries.RedrawTargetRegistry.SetRedrawTargetAtRandom(
        *card, GetCurrentSlotsExceptOne(game_->PlayersDeck->BackStage, *card), seed);
    if (IsElementTranfer(skill)) {
      // One of the flags 1, 2 and 4.
      registries.ElementalZoneService.SelectElementalZone(skill.UqId,
                                                          static_cast<ElementalZoneType>(1 << random_() % 3));
    }
    registries.HoroscopeService.SetHoroscopeStatus(side, static_cast<HoroscopeStatus>(status));
  });
  game_->services().Records->SetSelectCardSituation(card->UqId, 500);
  // The opponent is told after the choice is made here; the second signal goes out just for a
  // leader who has such a skill.
  SelectionSignal{CommandType::SELECT_PIECE, card->UqId, 0, 500}.Send(Session);
  if (registries.HoroscopeService.LeaderSkill(side))
    SelectionSignal{CommandType::SELECT_HOROSTATUS, "", status, 600}.Send(Session);
  return card;
}

// For the side to move: it stands in for an opponent who sends nothing, and for the AI.
PlaceCommand Duelist::MoveByChance() {
  const Location cell = OneOf(game_->Board().PuttableCells(game_->CurrentRegion()));
  PlaceCommand command;
  command.Place(cell.Col, cell.Row, OneOf(Hand())->UqId, 0);
  return command;
}

Steps Duelist::TakeOpponentsMove() {
  PlaceCommand command;
  co_yield Session.Game_Opponent(command);
  // Both clients live in one loop, so this frame can be set against the one in the other's
  // PlacedAt.
  ReceivedAt.push_back(GameTime().FrameCount());
  Apply(command.HasCommand() ? command : MoveByChance());
  co_yield DuelPause(Between(0, habits_.mostShow));
}

// Registers the choices before the piece is put, as putting it makes use of them. A place that is
// not allowed gives "5016" on the own turn and "5017" on the opponent's, anything else "5001". A
// failed move is not noted as a state.
void Duelist::Apply(const PlaceCommand& command) {
  try {
    Act([&] {
      const Region side = game_->CurrentRegion();
      const BattleCardPtr card = RegisterChoices(*game_, side, command.UqId);
      game_->PutPiece(side, card, Location(command.Col, command.Row), TraverseContext::NORMAL, command.Time);
    });
    NoteState();
  } catch (const InvalidPlaceException&) {
    failure_ = game_->IsPlayersTurn() ? "5016" : "5017";
  } catch (const std::exception&) {
    failure_ = "5001";
  }
}

// Draws, passes, choices and moves go through here. If the own side differs from how the last
// action left it, something else has touched it in between, and that is counted.
void Duelist::Act(const std::function<void()>& action) {
  if (OwnSide() != ownSide_) ++ForeignChanges;
  action();
  ownSide_ = OwnSide();
}

// Hand and remaining cards are listed in their order, so a mere reshuffle counts as a change too.
std::string Duelist::OwnSide() {
  const BattleDeck& deck = *game_->PlayersDeck;
  std::string text = std::to_string(game_->TurnCount) + " " + std::to_string(deck.CurrentHP) + " " +
                     std::to_string(game_->Board().Pieces(deck.Region)) + " " + game_->Battle->BattleNO;
  text += ToSingleString(game_->Model().Registries.HoroscopeService.Status(deck.Region));
  for (const BattleCardPtr& card : deck.BackStage.AllEntries()) text += card->UqId;
  for (const BattleCardPtr& card : deck.RestCards) text += card->UqId;
  return text;
}

void Duelist::NoteState() {
  // Once the opponent is gone, each client may go on by chance, and the games can no longer be
  // compared.
  if (Session.OpponentState() == PvPOpponentState::ONLINE) States.push_back(NeutralBattle{*game_}.Text());
}

// Board "2" has a piece more.
Task<std::string> Duelist::LoadBoard(const std::string& boardId) {
  const auto board = std::make_shared<GameBoardModel>(JsonNode());
  if (boardId == "2") board->AllCells()[0].SetRegion(Region::WHITE);
  // Set before the wait and for an unknown id as well; the text returned tells of the failure, and
  // an empty one means success.
  context_.GameBoardRegistry.CurrentGameBoard = board;
  const bool isKnown = boardId == "1" || boardId == "2";
  co_await Delay(0.2f);
  co_return isKnown ? "" : "no such board";
}

Task<PlaceCommand> Duelist::AskAdvancedAI() {
  // A refused question is not listed among those asked.
  if (server_.refusals.contains("/predict")) throw AIServerException("down");
  server_.asked.push_back("/predict");
  co_return MoveByChance();
}

void Duelist::ShowRemainTime(std::function<void()> expired) {
  // A new clock replaces the old one, whose call is then no longer made.
  clock_ = CallAfter(TURN_SECONDS, std::move(expired));
}

// --- both

Duel::Duel(ITestNetwork& network, DuelTerms terms) : Time(network) {
  // Seeds the shared random source too, beside those of the two clients.
  MathUtils::SeedRandom(terms.seed);
  const auto [host, guest] = Time.Meet(HOST, GUEST);
  if (!host) throw std::runtime_error("The two have not met.");
  const std::vector<std::string>& decks = DuelDecks();
  const std::string& hosts = decks[terms.seed % decks.size()];
  // Shifts the guest's deck by one after each full round. With 3 decks, seeds 0 to 2 pair equal
  // decks, seed 3 pairs 0 with 1, and nine seeds cover all pairs.
  const std::string& guests = decks[(terms.seed + terms.seed / decks.size()) % decks.size()];
  Server.battleNo = std::to_string(7000 + terms.seed);
  // Twice the seed and one more, so no two clients of different duels draw the same numbers.
  Host.emplace(Duelist::Seat{true, HOST, GUEST, hosts, guests, host}, Server, terms.habits, 2 * terms.seed);
  Guest.emplace(Duelist::Seat{false, GUEST, HOST, guests, hosts, guest}, Server, terms.habits, 2 * terms.seed + 1);
}

void Duel::Start(double hostAfter, double guestAfter) {
  Host->Start(hostAfter);
  Guest->Start(guestAfter);
}

// The function may be empty; it is called before the check, so it also sees the frame in which
// both have ended. The result is false if an hour of driven time does not suffice.
bool Duel::PlayToTheEnd(const std::function<void()>& eachFrame) {
  constexpr double LONGEST_BATTLE = 3600;
  return Time.Until(
      [&] {
        if (eachFrame) eachFrame();
        return Host->HasEnded() && Guest->HasEnded();
      },
      LONGEST_BATTLE);
}

// Compares the states that both have noted; that one client has more of them is no difference.
// Entry 0 is the state before the first turn, and an empty text means that they agree.
std::string Duel::FirstDifference() const {
  for (size_t turn = 0; turn < std::min(Host->States.size(), Guest->States.size()); ++turn) {
    const std::string &hosts = Host->States[turn], &guests = Guest->States[turn];
    if (hosts == guests) continue;
    // Shows up to 200 characters before the first difference: position 1000 starts at 800,
    // position 50 at 0.
    const size_t at = std::ranges::mismatch(hosts, guests).in1 - hosts.begin(), from = at - std::min<size_t>(at, 200);
    return "after turn " + std::to_string(turn) + "\n" + hosts.substr(from, 400) + "\n" + guests.substr(from, 400);
  }
  return {};
}

}  // namespace game
