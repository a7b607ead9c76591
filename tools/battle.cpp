// Plays battles of two decks against each other, the computer choosing for both, without a window or a server.
#include "game/battle/board/battle.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <string>
#include <vector>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/run/workers.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/cards/content_master.h"
#include "game/services/recovery/battle_snap_shoot.h"
#include "tools/battle/advice.h"
#include "tools/battle/league.h"
#include "tools/battle/narrator.h"
#include "tools/battle/online.h"
#include "tools/battle/playing.h"
#include "tools/battle/stages.h"
#include "tools/folders.h"

namespace {

using namespace game;

// Printed with fputs, so a percent sign in here would need no doubling, unlike in PrintPage. The
// defaults in parentheses are written out by hand and must follow those of Options.
constexpr const char* HELP = R"(Two decks fight each other; the computer chooses for both sides.

  battle [OPTIONS] [PLAYER ENEMY]

PLAYER and ENEMY name decks of decks.txt (left out: "player" and "enemy"). One battle is told turn by turn:
the board, hands, hit points and the skills that fired. Of several battles a table tells who won and how fast.

  --seed N         which battle: the same number plays the same one again (1). Odd ones the player begins.
  --games N        plays N battles, with the seeds from --seed on
  --threads N      plays so many of them at a time (1)
  --resume FILE    goes on with the interrupted battle that the game has stored in this file
  --simple         both sides choose like the computer opponent of the first stages; else each makes the move that
                   the service for the later ones scores highest
  --stages PREFIX  plays the stages of content/world whose ids begin so (q, q3, d, t1a-5; "all"), wave by wave and
                   without helper or retry, each with what a player owns by then (content/world/progress.txt)
  --deck NAME      all of them with that deck of progress.txt
  --league N       N decks, built by chance within the rules, fight --games rounds: which decks and cards are too strong
  --online N       N players fight online as they grow, where nobody but the computer's players is there
  --advice N       N boxes of cards: how the deck that is recommended to their owner fares against others of his
  --page           docs/balance.md, which holds all four: after a change of numbers, see what it has changed there
  --json           prints the game record of each battle instead, one a line
  --decks FILE     takes decks from this table as well; it is written like content/master/decks.txt
  --master FOLDER  the cards and skills (content/master)
  --help           this text

  battle --seed 7
  battle --games 1000 --threads 8 enemy player
  battle --stages q --games 100 --threads 8
  battle --page --threads 8 > docs/balance.md
)";

// What the command line asks for. An empty string or a zero in league, online and advice means
// that this mode was not chosen; Read accepts no number below 1 for them, so zero cannot come from
// the user.
struct Options {
  std::string master = SourcePath("content/master");
  std::string decks;
  std::vector<std::string> names;
  int seed = 1;
  int games = 1;
  int threads = 1;
  bool asJson = false;
  bool isSimple = false;
  bool isPage = false;
  int league = 0;
  int online = 0;
  int advice = 0;
  std::string resumed;
  std::string stages;
  std::string deck;

  // Simple play hands over an empty Minds, while otherwise each side gets a Mind with its default
  // settings.
  Minds BothMinds() const { return isSimple ? Minds() : Minds{Mind(), Mind()}; }
};

// What PlayMany keeps of each battle. The record stays empty unless the battles are printed as
// JSON.
struct TimedOutcome : Outcome {
  double milliseconds = 0;
  std::string record;
};

// Builds a shuffled deck from the named list and throws if the number of cards is not exactly
// DECK_CAPACITY. The same name and seed give the same order. Run also calls this just to check the
// names.
std::shared_ptr<BattleDeck> Deck(const ContentMaster& master, const std::string& name, const std::string& uqId,
                                 int seed) {
  BattleCardList cards = master.Deck(name);
  if (cards.size() != CommonDefinition::DECK_CAPACITY) {
    throw std::invalid_argument(Format("a deck has {0} cards, but {1} has {2}",
                                       {NumberText(CommonDefinition::DECK_CAPACITY), name, NumberText(cards.size())}));
  }
  // The id is the side's prefix and the card's place in the list, counted from 1. Play passes "p"
  // and "e", which keeps the ids of the two sides apart.
  for (std::size_t i = 0; i < cards.size(); ++i) cards[i]->Override_UqId(uqId + NumberText(i + 1, 2), nullptr);
  // The first card of the list leads. Its id is copied here because the next line moves the cards
  // away, and before the shuffle because the list order is what decides.
  const std::string leader = cards.front()->UqId;
  auto deck = std::make_shared<BattleDeck>(1, leader, std::move(cards));
  // The generator lives inside the lambda and advances with each call, hence mutable.
  deck->Shuffle(nullptr, [random = LegacyRandom(seed)]() mutable { return random.Next(); });
  deck->InitializeBackStage();
  return deck;
}

// Puts the result into a sentence. An unfinished battle is dealt with first, since winner, turns
// and reason are only told of one that came to an end.
std::string Verdict(const Outcome& outcome) {
  if (!outcome.isFinished) return "The battle broke off.";
  const std::string_view winner = outcome.isPlayersWin ? "player" : "enemy",
                         loser = outcome.isPlayersWin ? "enemy" : "player";
  const auto why = [&]() -> std::string {
    switch (outcome.reason) {
      case BattleEndReason::EMPTY_HP:
        return Format("the {0} has no HP left", {loser});
      case BattleEndReason::COMPLETE_OCCUPATION:
        return Format("the {0} has no piece left", {loser});
      case BattleEndReason::HP_DIFF:
        return "nobody can go on, and more HP decide";
      case BattleEndReason::PIECES_DIFF:
        return "nobody can go on, and more pieces decide";
      default:
        return "nobody can go on, all is even, and who moved first wins";
    }
  };
  return Format("The {0} wins after {1} turns: {2}.", {winner, NumberText(outcome.turns), why()});
}

// Plays one battle from setup to result. PlayMany calls it from several threads at once, so
// everything that changes is made anew here, and only the constants are shared. The narrator may
// be null; then nothing is told.
TimedOutcome Play(const ContentMaster& master, const Options& options, int seed,
                  const std::shared_ptr<Narrator>& narrator) {
  // Both are built once, by whichever thread comes first while the others wait, as the language
  // guarantees for local statics. They are const, so battles can share them afterwards.
  static const BattleEnvironment environment;
  static const auto constant = std::make_shared<const StandardBattleConstant>(environment);
  const auto begin = std::chrono::steady_clock::now();

  auto battle = std::make_shared<Battle>();
  // One seed yields three: 0 for the battle, -1 for the player's deck and -2 for the enemy's. Were
  // they the same, both decks would be shuffled by the same run of numbers.
  battle->Start(NumberText(ChanceSeed(seed, 0)), true);
  const auto records = options.asJson ? std::make_shared<BattleRecords>("battle") : nullptr;
  GameMaster game(battle, {constant, records, narrator, narrator});
  game.Initialize(Deck(master, options.names[0], "p", ChanceSeed(seed, -1)),
                  Deck(master, options.names[1], "e", ChanceSeed(seed, -2)), GameBoardModel(JsonNode()));
  // Seed 7 leaves a remainder of 1, so the player begins; with seed 8 the enemy does. A run of
  // consecutive seeds thus lets the sides take turns at beginning.
  game.SetPlayerInitiative(seed % 2 != 0);
  game.SetDeckRegion();
  if (narrator) narrator->Watch(game);
  if (records) {
    BattleRecordInfo info;
    info.PlayerID = info.PlayerName = options.names[0];
    info.OpponentName = options.names[1];
    records->InitializePvE(game, info, nullptr);
    records->SetTryCount(battle->TryCount);
  }

  TimedOutcome outcome;
  // PlayOn returns a plain Outcome. The cast assigns just that part and leaves the time and the
  // record to be filled in below.
  static_cast<Outcome&>(outcome) = PlayOn(game, seed, options.BothMinds());
  // The clock stops before the verdict and the record are made, so the time covers setting up and
  // playing but not the writing of JSON.
  outcome.milliseconds = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
  if (narrator) narrator->End(Verdict(outcome));
  if (records) {
    // The result has to be settled before the record takes it over, and the record has to be
    // complete before it is turned into text.
    game.UpdateBattleResult(true);
    records->SetGameResult(game);
    outcome.record = records->ToJson();
  }
  return outcome;
}

// Goes on with a battle that was interrupted.
int Resume(const Options& options) {
  const BattleEnvironment environment;
  const BattleContext context;
  Workers workers(0);
  SnapshotFiles files(".", 0, workers);  // nothing is written
  // Answers what the snapshot asks of the game around it: the mode is a quest, and the other
  // question gets a no.
  const BattleSnapShoot::Surroundings surroundings{context, files, [] { return GameMode::QUEST; },
                                                   [] { return false; }};
  const auto narrator = std::make_shared<Narrator>();
  const auto snapshot =
      BattleSnapShoot::DeserializeSnapshoot(ReadFile(options.resumed), surroundings,
                                            {std::make_shared<const StandardBattleConstant>(environment),
                                             std::make_shared<BattleRecords>("battle"), narrator, narrator});
  // The file may yield no snapshot, or one without a game. Both end here with a message, before
  // anything is dereferenced.
  if (!snapshot || !snapshot->GameMaster) throw std::invalid_argument(options.resumed + " holds no interrupted battle");
  snapshot->Mode = SnapShootMode::RECOVERY;
  GameMaster& game = *snapshot->GameMaster;
  // The stored result is reset before PlayOn takes over, so the battle goes on as an undecided
  // one.
  game.Battle->SetResult(BattleResult::UNKNOWN);
  game.SetDeckRegion();
  narrator->Watch(game);
  const Outcome outcome = PlayOn(game, options.seed, options.BothMinds());
  narrator->End(Verdict(outcome));
  return outcome.isFinished ? 0 : 1;
}

// Takes its own copy because nth_element reorders the values. Of an even number it gives the upper
// of the two middle ones: 1, 2, 3, 4 yield 3. There must be at least one value, which PlayMany has
// because --games starts at 1.
template <class T>
T Median(std::vector<T> values) {
  std::ranges::nth_element(values, values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2));
  return values[values.size() / 2];
}

// Prints the table row of one side. The percentage is of all battles, including those that broke
// off: 6 wins in 10 are 60.0 % even if one of the ten never ended, so the two rows need not add up
// to 100.
void PrintWins(const std::vector<TimedOutcome>& outcomes, const std::string& side, const std::string& deck,
               bool isPlayer) {
  int wins = 0, byHp = 0;
  // The sum runs over all battles, so it is kept in 64 bits where an int might overflow.
  std::int64_t hpLeft = 0;
  for (const TimedOutcome& outcome : outcomes) {
    if (!outcome.isFinished || outcome.isPlayersWin != isPlayer) continue;
    ++wins;
    byHp += outcome.reason == BattleEndReason::EMPTY_HP;
    hpLeft += outcome.hpLeft;
  }
  // The HP left are averaged over this side's wins alone, and a side without wins shows a dash
  // instead of dividing by zero. The temporary strings live until the call to printf has returned,
  // so their c_str() stays valid.
  std::printf("%-8s%-14s%8s%8s %%%12s%14s\n", side.c_str(), deck.c_str(), GroupedText(wins).c_str(),
              FixedText(100.0 * wins / static_cast<double>(outcomes.size()), 1).c_str(), GroupedText(byHp).c_str(),
              wins ? GroupedText(hpLeft / wins).c_str() : "-");
}

int PlayMany(const ContentMaster& master, const Options& options) {
  // Sized in advance, so each battle writes to a place of its own and the threads need no lock.
  // The order of the output follows the seeds, not which battle ended first.
  std::vector<TimedOutcome> outcomes(static_cast<std::size_t>(options.games));
  const auto begin = std::chrono::steady_clock::now();
  PlayInParallel(options.threads, options.games, [&](int game) {
    // With --seed 5 and three games, the seeds are 5, 6 and 7. Any one of them can be looked at
    // again on its own with --seed.
    outcomes[static_cast<std::size_t>(game)] = Play(master, options, options.seed + game, nullptr);
  });
  const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();

  // Only records go to standard output here, one a line, so that another program can read them.
  // The table and the timing are left out.
  if (options.asJson) {
    for (const TimedOutcome& outcome : outcomes) std::printf("%s\n", outcome.record.c_str());
    return std::ranges::all_of(outcomes, &TimedOutcome::isFinished) ? 0 : 1;
  }

  std::vector<int> turns;
  std::vector<double> times;
  std::ptrdiff_t broken = 0;
  for (const TimedOutcome& outcome : outcomes) {
    turns.push_back(outcome.turns);
    times.push_back(outcome.milliseconds);
    broken += !outcome.isFinished;
  }
  std::printf("%-8s%-14s%8s%10s%12s%14s\n", "", "deck", "wins", "", "by no HP", "HP left");
  PrintWins(outcomes, "player", options.names[0], true);
  PrintWins(outcomes, "enemy", options.names[1], false);
  std::printf("\nA battle lasts %d turns (%d to %d) and takes %s ms (at most %s).\n", Median(turns),
              std::ranges::min(turns), std::ranges::max(turns), FixedText(Median(times), 2).c_str(),
              FixedText(std::ranges::max(times), 2).c_str());
  std::printf("%s battles in %s s, %s a second.\n", GroupedText(options.games).c_str(), FixedText(seconds, 2).c_str(),
              GroupedText(static_cast<std::int64_t>(options.games / seconds)).c_str());
  if (broken) std::printf("%s broke off.\n", GroupedText(broken).c_str());
  return broken ? 1 : 0;
}

// Refuses text that is no number as well as one that is too small. For --league 1 the message says
// that it takes a number from 2 on.
int Number(const std::string& option, const std::string& text, int least) {
  const std::optional<int> number = TryReadNumber<int>(text);
  if (!number || *number < least)
    throw std::invalid_argument(option + " takes a number from " + NumberText(least) + " on");
  return *number;
}

Options Read(const std::vector<std::string>& arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& argument = arguments[i];
    // Steps the loop's own index forward, so the loop does not see the value as a further
    // argument. Whatever follows is taken, even if it begins with a dash: in --seed -1 the -1 is
    // the value, and Number turns it down.
    const auto value = [&]() -> const std::string& {
      if (i + 1 == arguments.size()) throw std::invalid_argument(argument + " needs a value");
      return arguments[++i];
    };
    if (argument == "--seed") {
      options.seed = Number(argument, value(), 0);
    } else if (argument == "--games") {
      options.games = Number(argument, value(), 1);
    } else if (argument == "--threads") {
      options.threads = Number(argument, value(), 1);
    } else if (argument == "--resume") {
      options.resumed = value();
    } else if (argument == "--stages") {
      options.stages = value();
    } else if (argument == "--deck") {
      options.deck = value();
    } else if (argument == "--league") {
      options.league = Number(argument, value(), 2);
    } else if (argument == "--online") {
      options.online = Number(argument, value(), 1);
    } else if (argument == "--advice") {
      options.advice = Number(argument, value(), 1);
    } else if (argument == "--page") {
      options.isPage = true;
    } else if (argument == "--simple") {
      options.isSimple = true;
    } else if (argument == "--json") {
      options.asJson = true;
    } else if (argument == "--decks") {
      options.decks = value();
    } else if (argument == "--master") {
      options.master = value();
    } else if (argument.starts_with("-")) {
      // Must come after all known options, as it catches whatever else begins with a dash. What is
      // left over is the name of a deck.
      throw std::invalid_argument("there is no option " + argument + "; see --help");
    } else {
      options.names.push_back(argument);
    }
  }
  // The usual names step in only if none was given; a single name is an error. This is checked
  // whatever mode is chosen, even one that does not use the names.
  if (options.names.empty()) options.names = {"player", "enemy"};
  if (options.names.size() != 2) throw std::invalid_argument("two decks fight each other; see --help");
  return options;
}

// Prints the whole page to standard output. The numbers of trials are fixed here and --games has
// no influence, so pages made with the same seed differ by what changed in the game. The texts go
// through printf, where a percent sign has to be written twice.
void PrintPage(const CardGeneratorFacade& cards, const Options& options) {
  std::printf(R"(# How the game plays

What `battle --page` of tools/battle has measured. Whoever changes a number of content/master or content/world runs it
again, and sees here what else has changed.

## The stages

Won with what a player owns by then, and as well as he plays by then (content/world/progress.txt). An area's first stage
should be won nine times in ten, and its boss half the time. "Before" is who comes too early, with the deck of the stage
before: he should win hardly more often than there, and yet sometimes.

)");
  PrintOddsOfStages(cards, {"all", options.seed, 500, options.threads});
  std::printf(R"(
## Online

Whoever searches where nobody else is connected meets the computer's players. Three battles a day, with the same decks and
as well as above: he should win five to seven of ten, whenever that is. "By most" leaves out the luckiest tenth of the
players and the unluckiest, and "Opponents" is how strong those are whom he meets, measured by the deck that he brings.

)");
  PrintOddsOnline(cards, {options.seed, 100, options.threads});
  std::printf(R"(
## The recommended deck

What "オススメ編成" proposes, against another deck of the same cards that costs as much, put together by chance. On the
first day there is little to choose from, and it should do as well; later it should win clearly more often.

)");
  PrintOddsOfAdvice(cards, {options.seed, 1000, options.threads});
  std::printf(R"(
## The league

Decks within the rules, built by chance around a few skills, all cards fully grown. None should win more than 65 %% of
its battles, and four of five battles should end by HP.

)");
  PrintLeague(cards, {300, options.seed, 30, options.threads, false});
}

// What went wrong inside skills does not stop a battle.
int ReportErrors() {
  const std::vector<CrashReport> reports = CrashReports();
  for (const CrashReport& report : reports) {
    // Goes to standard error, so that records or the page on standard output stay free of it.
    std::fprintf(stderr, "error, %d times: %s\n", report.count, report.message.c_str());
  }
  return reports.empty() ? 0 : 1;
}

// Picks the mode. If several are given, the first in the order of these checks wins: resume, page,
// stages, league, online, advice, and last the battle of two named decks. The returned number
// becomes the exit status.
int Run(const std::vector<std::string>& arguments) {
  // Looked for before Read, so the help appears even if other arguments are wrong.
  if (std::ranges::find(arguments, "--help") != arguments.end()) {
    std::fputs(HELP, stdout);
    return 0;
  }
  const Options options = Read(arguments);
  if (!options.resumed.empty()) return std::max(Resume(options), ReportErrors());
  ContentMaster master(options.master);
  const CardGeneratorFacade& cards = master.Generator();
  if (options.isPage) {
    PrintPage(cards, options);
    return ReportErrors();
  }
  if (!options.stages.empty()) {
    PrintOddsOfStages(cards, {options.stages, options.seed, options.games, options.threads, options.deck});
    return ReportErrors();
  }
  if (options.league) {
    PrintLeague(cards, {options.league, options.seed, options.games, options.threads});
    return ReportErrors();
  }
  if (options.online) {
    PrintOddsOnline(cards, {options.seed, options.online, options.threads});
    return ReportErrors();
  }
  if (options.advice) {
    PrintOddsOfAdvice(cards, {options.seed, options.advice, options.threads});
    return ReportErrors();
  }
  // The extra table is read only for battles between named decks; the other modes have returned by
  // now.
  if (!options.decks.empty()) {
    if (!FileExists(options.decks)) throw std::invalid_argument("there is no file " + options.decks);
    master.ReadDecks(options.decks);
  }
  // The decks are built and dropped again. Otherwise a wrong name would show up only inside Play,
  // perhaps on a worker thread of PlayMany.
  for (const std::string& name : options.names) Deck(master, name, "p", 1);  // complains before anything is played

  int status = 0;
  // A single battle is told by a narrator. With --json even one battle goes through PlayMany,
  // which prints its record.
  if (options.games == 1 && !options.asJson) {
    status = Play(master, options, options.seed, std::make_shared<Narrator>()).isFinished ? 0 : 1;
  } else {
    status = PlayMany(master, options);
  }
  // The worse of the two statuses counts: a battle that ended well still gives 1 if errors were
  // reported on the way.
  return std::max(status, ReportErrors());
}

}  // namespace

// Exit status 0 means that all went well, 1 that a battle broke off or errors were reported, and 2
// that an exception ended the run, such as one for a wrong argument.
int main(int count, char** arguments) {
  try {
    // The braces build the vector from a pair of pointers, starting behind the program's name.
    return Run({arguments + 1, arguments + count});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
  }
}
