/*
 * Turns each line of a script into something that a player does, checks or waits for. RunLine
 * wraps the text in a Line, looks up its first word in COMMANDS and hands the Line over; the
 * handler takes its arguments from it in order and acts through the Player, whose Await and
 * AwaitPlace let time pass until what is wanted is there. Waits in vain and checks that do not
 * hold raise a Failure. What outlasts a line is kept in the Player, as remembered texts are, or in
 * the program and the process, as are the network, the clock and the time zone.
 */
#include "tools/drive/script.h"

#include <cstdio>
#include <fstream>
#include <iomanip>
#include <map>
#include <sstream>

#include "engine/base/date_time.h"
#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/device/notifications.h"
#include "engine/device/platform.h"
#include "engine/device/web_view.h"
#include "engine/net/websocket.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/legacy_seeds.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/online/pvp.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/navigation_controller.h"
#include "program/sign_in_question.h"
#include "standin/world.h"
#include "tools/drive/audit.h"
#include "tools/drive/battle_play.h"
#include "tools/drive/hard_starts.h"
#include "tools/drive/spoilt_files.h"
#include "tools/drive/wander.h"

namespace drive {

using namespace engine;

// A new command needs its place here as well as in COMMANDS. Some of these words, such as "as",
// "kill", "do", "wish" and "household", have no entry there: RunLine raises a Failure for them, so
// they have to be dealt with before a line gets that far.
const char* const SCRIPT_HELP =
    R"(A script has one command a line; "#" begins a remark. Each waits by itself for what it needs.
  tap "TEXT" [N]      a control by its text or the name of its part; the Nth of several
                      (what is out of sight he looks for in the list before him, as "wait" does)
  tap "TEXT" by "WORDS"   of several, the one beside those words
  tap cell 3 2        of the board; also: tap hand 0, tap card c34, and tap at X Y, counted from the upper left corner
                      as if the window were 1024 wide; a Y below 0 is counted from the lower edge. With "TEXT" before them,
                      X and Y are counted from that control (so also for "drag" and "wheel")
  double ...          as tap, but a double click: nothing that only comes with its first half may hear the second
  hasty               from here on each of his clicks is a double one
  press ...           as tap, but something must come of it at once, and nothing may lie on a control's words
  hold ...            as tap, for a second
  both "TEXT" "TEXT"  two fingers tap two controls at the same moment
  drag X Y X Y
  wheel X Y LINES     upwards
  type "TEXT"         and Return
  erase               the last letter of the field that was tapped
  page "TEXT"         the open web page says that to the program
  back                the back key
  leave               the same, and it must lead back: to nothing new, and not nowhere
  leave screen        the same until the screen is gone, and each notice above it; then the one below must be seen. Each
                      must show another way out, too
  wait "TEXT"         until it is seen; also: wait gone "TEXT", wait unlocked, wait quit
  read "TEXT"         as wait, but nothing may lie on it
  turns N             plays so many turns of a battle
  play "TEXT"         plays the battle until that is seen
  draw c34            plays until that card is in the hand, and keeps one of each kind
  remember NAME       how the battle looks at the player's next move; "recognise NAME": it looks so again
  remember NAME screen    all that is seen now; also: recognise NAME screen
  seed NUMBER         from here on, chance falls as it always does after that number
  watch NUMBER VOTE   plays the recorded game of that number back, as the viewing screens start it
  replayed            every turn of that game has had the recorded result
  forget BUNDLE       his copy of that bundle has proved broken
  file keep NAME      one of the player's files; also: file restore NAME, file change NAME "OLD" "NEW"
  attend              does the one next thing that a battle asks for
  look                prints what is seen and what can be tapped
  picture FILE.png    no deadline in it may be over
  twice               from here on, each frame is drawn in parts and as a whole, and must look the same
  listen              from here on, prints each sound that begins
  heard NAME N        that sound has begun so often since the last time that this was asked
  frames N            lets time pass
  away N              looks at another program for so many frames, and comes back
  offline             his device has no network from here on; "online": it is back
  sleep SECONDS       his computer sleeps for so long, and nobody tells the program: the clock goes on, also that of the
                      servers that run on it, and the game's time does not
  clock SECONDS       puts the device's own clock forward, or back
  identify            from here to the next start, other providers ask him who he is when he signs in
  push ID "TEXT"      a message of the operator reaches the device; one to this player has an ID that begins with U
  order ...           a fault of the stand-in (standin/README.md), as: order cut /auth/uuid 4
  asked PATH N        the game server was asked for this so often since the program's start
  audit               the player is the same as before, and has the cards, decks, purse, items, tags, stamps and costumes
                      that the server has, and his home counts what waits for him there. Each script ends with that by
                      itself ("end"), for all who are logged in
  unaudited "WHY"     but not for him, as where he has no connection
  allow "TEXT"        reports with these words are expected from here on
  restart             ends the program and starts it with the same files
  travel ZONE         the same, and in the meantime his computer comes to another time zone, as UTC0 or HST10; before, he is
                      in Japan
  starts ORDER        on a new device each request of a start fails for good, as: starts cut {0} always; he comes to the
                      home, or reads what he can do
  device NAME         puts his device down and takes up the one of that name, which is new at first; he begins with "first"
  older NAME          starts anew as the player of an earlier program, whose files lie in tests/older/NAME
  shelve NAME         keeps copies of all his files and the world's, and starts anew
  spoil HOW           one after the other, each of these files, and a few that were downloaded, is deleted, emptied or
                      garbled before a start, or replaced by that of a copy or of another device; he comes home as himself
  do FILE             the lines of another script beside this one; with "until SCREEN" behind it, no further than to
                      where that screen is opened (its name in the list that --pictures leaves)
  wander SEED STEPS   does random things, prints the lines that repeat them, and ends with an audit; with "shaky" behind
                      it, requests fail and answers are damaged now and then, and reports are expected
  linger SEED N       up to N times strays a little from the screen that the last "until" has opened, and goes the same
                      way to it again; also with "shaky" behind it
  wish SEED N PATH WAY    N times he wants the same, while its answers are lost, cut or damaged, he is killed, starts again,
                      or days pass: he is charged once for what he is told of. The way leads from the home to that
                      request: what he taps, as SHOP > 交 換 2, or lines of a script, as :wheel 512 900 -4
  household SEED N    N times one of several accounts, on one of several devices, pays, is moved, deleted or killed, while
                      answers are lost and the clock is wrong: nobody loses anything
  stopwatch "TEXT"    prints what the program has cost since the last one: time, its longest frame, memory
  slow N              from here on, prints each tap that takes more than N ms of work until its screen can be touched
Several people can meet in one stand-in, each with a program and files of his own, whose frames keep step:
  as NAME             the following lines are his; a new name starts a program. A script begins as "first"
  kill                ends his program without a word, unless he is the first; restart starts it again
  kill after N LINE   the same, at some moment of the Nth frame of that line
  kill at PATH do FILE    the same, when the server has done what that request asks for, before he hears of it
  meanwhile play "TEXT"   while the lines are somebody else's, he plays his battle until that is seen
  meanwhile wander SEED   while the lines are somebody else's, he does random things
  meanwhile rest
  note FILE           writes down the position of his battle; agree FILE fails unless another has the same
)";

namespace {

// The arguments of one command, read from left to right. Word, Number, Point and Rest use up what
// they return; the questions IsOver, HasText and HasName skip spaces and take nothing else. The
// player and the folder's name are held by reference and must outlive it.
class Line {
 public:
  Line(Player& actor, const std::string& text, const std::string& folder)
      : player(actor), pictures(folder), in_(text) {}

  Player& player;
  const std::string& pictures;

  // A "#" counts as the end only where a new argument would begin. Inside quotes it is part of the
  // text, since Word reads that in one go.
  bool IsOver() { return (in_ >> std::ws).eof() || in_.peek() == '#'; }
  bool HasText() { return !IsOver() && in_.peek() == '"'; }
  // Tells a word such as "by" from a number, where either may follow.
  bool HasName() { return !IsOver() && std::isalpha(in_.peek()); }
  std::string Word() {
    std::string word;
    // Quotes hold words with spaces together, and a quote within them is written with a backslash.
    // Without quotes the word ends at the next space.
    if (IsOver() || !(in_ >> std::quoted(word))) throw Failure("A word is missing.");
    return word;
  }
  int Number() {
    int number = 0;
    if (!(in_ >> number)) throw Failure("A number is missing.");
    return number;
  }
  Vector2 Point() {
    const float x = static_cast<float>(Number()), y = static_cast<float>(Number());
    const Vector2 place = Sight::FromUnits({x, y});
    // With Y at -100 this is the window's height less 100 converted units. The sign is asked of
    // the units, before anything is added.
    return {place.x, y < 0 ? place.y + static_cast<float>(GameScreen().Height()) : place.y};
  }
  // Takes everything as it stands, quotes and a "#" included, so the line is over afterwards.
  std::string Rest() { return {std::istreambuf_iterator<char>(in_ >> std::ws), {}}; }

 private:
  std::istringstream in_;
};

// What a player does who does not see what he wants: he looks further down in the list before him, then further up.
class Search {
 public:
  explicit Search(Player& player) : player_(player) {}

  // For what has not come in sight in a while.
  void GoOn() {
    // While the screen is locked or an answer is awaited, what he wants may still come by itself,
    // so his patience starts anew.
    const bool isBusy = game::ApplicationLock::IsLocked() || game::AppAPI::RequestsUnderWay() > 0;
    looks_ = isBusy ? 0 : looks_ + 1;
    // The first roll comes at the 30th quiet look, which is after about 4 seconds when Await looks
    // every 4 frames. From then on each quiet look rolls once, until three passes are done.
    if (looks_ < PATIENCE || turns_ > 2) return;
    const std::string before = Sight().Describe();
    // The passes go down, up, and down again: only turns_ == 1 rolls upwards.
    player_.Roll({GameScreen().Width() * 0.5f, GameScreen().Height() * 0.55f}, turns_ == 1 ? LINES : -LINES);
    // A roll that changes nothing on the screen has met the end of the list. Where something
    // always moves, the limit of 30 rolls ends the pass instead.
    if (++rolls_ < LONGEST && Sight().Describe() != before) return;
    ++turns_;
    rolls_ = 0;
  }

 private:
  static constexpr int PATIENCE = 30, LONGEST = 30;
  static constexpr float LINES = 3;
  Player& player_;
  int looks_ = 0, rolls_ = 0, turns_ = 0;
};

// `choose` gets all places of the words that are in sight and may refuse them all, as when the
// third of two is wanted; then he searches on. Rolling happens within the look, and AwaitPlace
// afterwards still demands that the place stands still.
Vector2 AwaitControl(Player& player, const std::string& words,
                     const std::function<std::optional<Vector2>(const std::vector<Vector2>&)>& choose) {
  Search search(player);
  return player.AwaitPlace("a control \"" + words + "\"", [&] {
    const std::optional<Vector2> place = choose(Sight().Find(words));
    if (!place) search.GoOn();
    return place;
  });
}

// Of the controls in a list's rows, the one in the row of those words.
std::optional<Vector2> PlaceBeside(const std::string& words, const std::vector<Vector2>& places) {
  std::optional<Vector2> nearest;
  float shortest = std::numeric_limits<float>::max();
  const Sight sight;
  for (const Sight::Text& text : sight.Texts()) {
    if (!Contains(text.words, words)) continue;
    for (Vector2 place : places) {
      // Measured from the middle of the words to each control. With words at (50, 205) and buttons
      // at (400, 100) and (400, 200), the distances are about 365 and 350, so the second is taken.
      // If the words are not in sight, there is no place and the search goes on.
      const float distance = Distance(place, MiddleOf(text.area));
      if (distance < shortest) nearest = place;
      shortest = std::min(shortest, distance);
    }
  }
  return nearest;
}

std::optional<Vector2> FirstOf(const std::vector<Vector2>& places) {
  return places.empty() ? std::nullopt : std::optional(places.front());
}

Vector2 Point(Line& line) {
  if (!line.HasText()) return line.Point();
  const Vector2 origin = AwaitControl(line.player, line.Word(), FirstOf);
  const float x = static_cast<float>(line.Number()), y = static_cast<float>(line.Number());
  // Here a Y below 0 is an offset from the control like any other, and not counted from the
  // window's lower edge.
  return origin + Sight::FromUnits({x, y});
}

Vector2 Target(Line& line) {
  if (line.HasText()) {
    const std::string words = line.Word();
    if (line.HasName()) {
      if (line.Word() != "by") throw Failure("A control lies by some words.");
      // The words are read once, before the waiting begins, and kept in the function that is
      // called at each look.
      return AwaitControl(line.player, words, std::bind_front(PlaceBeside, line.Word()));
    }
    // Scripts count from 1: `tap "OK" 2` takes index 1, and no number means the first. If there
    // are fewer, he waits and searches.
    const std::size_t index = line.IsOver() ? 0 : line.Number() - 1;
    return AwaitControl(line.player, words, [&](const std::vector<Vector2>& places) {
      return index < places.size() ? std::optional(places[index]) : std::nullopt;
    });
  }
  const std::string kind = line.Word();
  if (kind == "at") return Point(line);
  // A card is named by a word, while hand and cell take numbers, so this must be decided before
  // the number is read.
  if (kind == "card") return line.player.AwaitPlace("that card", std::bind_front(PlaceOfCard, line.Word()));
  const int first = line.Number();
  if (kind == "hand") return line.player.AwaitPlace("that piece", [&] { return PlaceOfHandPiece(first); });
  if (kind != "cell") throw Failure("There is nothing like " + kind + " to touch.");
  const int row = line.Number();
  return line.player.AwaitPlace("that cell", [&] { return PlaceOfCell(first, row); });
}

void Wait(Line& line) {
  // `wait "TEXT"` is short for `wait seen "TEXT"`.
  const std::string kind = line.HasText() ? "seen" : line.Word();
  if (kind == "quit") return line.player.Await("the end", [&] { return line.player.Game().HasQuit(); });
  if (kind == "unlocked") return line.player.Await("the lock to go", [] { return !game::ApplicationLock::IsLocked(); });
  if (kind != "seen" && kind != "gone") throw Failure("Nobody can wait for " + kind + ".");
  const std::string words = line.Word();
  Search search(line.player);
  line.player.Await("\"" + words + "\" to be " + kind, [&] {
    if (Sight().Shows(words) == (kind == "seen")) return true;
    // He looks through the list only for what is to appear. For what is to go, rolling it out of
    // sight would prove nothing.
    if (kind == "seen") search.GoOn();
    return false;
  });
}

void Read(Line& line) {
  constexpr int FRAMES_TO_SETTLE = 20;
  const std::string words = line.Word();
  line.player.Await("\"" + words + "\" to be seen", [&] { return Sight().Shows(words); });
  // What fades or slides in may still be covered when it is first seen. Unlike "wait", this does
  // not look through lists.
  line.player.Pass(FRAMES_TO_SETTLE);
  if (!Sight().IsLegible(words)) throw Failure("Something lies on \"" + words + "\".");
}

void Turns(Line& line) {
  // The number is read once, and each turn has 120 seconds of the game's time to itself.
  for (int turns = line.Number(); turns > 0; --turns)
    line.player.Await(
        "a turn", [&] { return AttendBattle(line.player); }, 120);
}

// Keeps its own copy of the words, because as `meanwhile` it outlives the line that made it. The
// player is held by reference.
std::function<bool()> PlayingUntil(Player& player, std::string words) {
  return [&player, words = std::move(words)] {
    const Sight sight;
    // Looks before it acts, so that no further move is made once the words are there. The same
    // sight then serves for the move.
    if (sight.Shows(words)) return true;
    AttendBattle(player, sight);
    return false;
  };
}

void Play(Line& line) {
  const std::string words = line.Word();
  line.player.Await("\"" + words + "\"", PlayingUntil(line.player, words), 1200);
}

void Draw(Line& line) {
  // Reads the card's name when the function is made, not at each look; by then the line has
  // nothing more to give.
  const auto isHeld = [&line, cardId = line.Word()] {
    if (PlaceOfCard(cardId)) return true;
    AttendBattle(line.player, {}, true);
    return false;
  };
  line.player.Await("that card", isHeld, 600);
}

std::string BattleAtRest(Player& player) {
  // The description stays empty until the player can move. It is taken again after the 90 frames,
  // so that it shows the battle at rest.
  player.Await(
      "the player's move", [] { return !DescribeBattle().empty(); }, 120);
  player.Pass(90);  // banners leave, and panels follow their pieces
  return DescribeBattle();
}

// Without the marks that blink.
std::string Seen() {
  return Replace(Sight().Describe(), " \"NEW\"", "");
}

std::string LookAsAsked(Line& line) {
  if (line.IsOver()) return BattleAtRest(line.player);
  if (line.Word() != "screen") throw Failure("One remembers a battle or a screen.");
  line.player.Pass(90);
  return Seen();
}

void Both(Line& line) {
  const auto next = [&] { return line.HasText() ? AwaitControl(line.player, line.Word(), FirstOf) : Target(line); };
  const Vector2 first = next();
  // Both places are found before either finger comes down, since the two touches must begin in the
  // same frame.
  line.player.TouchBoth(first, next());
}

void Press(Line& line) {
  constexpr int SECONDS = 2;
  const bool hasWords = line.HasText();
  const Vector2 place = Target(line);
  // Asked before the touch, which may change the screen. Cells, pieces and points have no words
  // that could be covered, so for them the list stays empty.
  const std::vector<std::string> covered = hasWords ? Sight().CoveredWords(place) : std::vector<std::string>();
  if (!covered.empty()) throw Failure("Something lies on \"" + covered.front() + "\".");
  const std::string before = Seen();
  line.player.Touch(place);
  // A lock counts as an effect too, since the screen may look the same while it is loading.
  line.player.Await(
      "that tap to do something", [&] { return game::ApplicationLock::IsLocked() || Seen() != before; }, SECONDS);
}

void Back(Line& line) {
  line.player.Await("what he leaves to be seen", game::CanvasAlert::IsSeen);
  line.player.Key("Escape");
}

void Leave(Line& line) {
  constexpr int SECONDS = 3;
  // Whatever still moves after the last line would otherwise count as an effect of the key.
  line.player.Pass(60);
  line.player.Await("the lock to go", [] { return !game::ApplicationLock::IsLocked(); });
  const std::map<std::string, int> opened = line.player.ScreensOpened();
  const std::string before = Seen();
  line.player.Key("Escape");
  line.player.Await(
      "the back key to lead back", [&] { return game::ApplicationLock::IsLocked() || Seen() != before; }, SECONDS);
  line.player.Pass(60);
  for (const auto& [screen, times] : line.player.ScreensOpened()) {
    // Only a screen that had never been opened before fails: a count that goes from 0 to 1 does,
    // one from 3 to 4 does not, since going back may show an earlier screen again. The counts run
    // over all of the program's starts.
    if (const auto known = opened.find(screen); times > 0 && (known == opened.end() || known->second == 0))
      throw Failure("The back key has opened " + screen + ".");
  }
}

void LeaveScreen(Line& line) {
  if (line.Word() != "screen") throw Failure("One leaves a screen, or whatever is in front.");
  constexpr int MOST_NOTICES = 4, FRAMES_TO_SETTLE = 60;
  game::ScreenPtr left;
  line.player.Await("the screen to stay", [&] {
    line.player.Pass(FRAMES_TO_SETTLE);
    // The screen must be the same at two looks, 60 frames apart. `left` is empty at first, so
    // there are at least two. Sharing its ownership lets it be asked later whether it is still
    // seen, even after the program has let it go.
    const game::ScreenPtr before = std::exchange(left, game::AppViewController::LastAppeared()->shared_from_this());
    return left == before && !game::ApplicationLock::IsLocked();
  });
  // The screen below is looked up now, because the stack no longer holds `left` once he has left
  // it.
  const game::AppNavigationController* stack = left->NavigationController();
  game::AppViewController* previous = stack ? stack->PreviousViewController(*left) : nullptr;
  const game::ScreenPtr below = previous ? previous->shared_from_this() : nullptr;
  // Up to five presses: four for notices that lie above it and one for the screen itself.
  for (int notice = 0; notice <= MOST_NOTICES && left->IsAppeared(); ++notice) {
    // Back, with and without a space, close, and OK. One of them must be seen before each press,
    // for players without a back key.
    const std::string_view waysOut[] = {"戻る", "戻 る", "閉じる", "OK"};
    if (std::ranges::none_of(waysOut, [](std::string_view words) { return Sight().Shows(std::string(words)); }))
      throw Failure("No way out can be seen.");
    Leave(line);
  }
  if (left->IsAppeared()) throw Failure("The back key does not leave the screen.");
  if (below && !below->IsAppeared()) throw Failure("The back key leads elsewhere than back.");
}

void Remember(Line& line) {
  const std::string name = line.Word();
  // The name has been read in a statement of its own, since "screen" may follow it and is read by
  // LookAsAsked.
  line.player.remembered[name] = LookAsAsked(line);
}

void Recognise(Line& line) {
  // A name that was never remembered gives an empty text, and the comparison is made with that.
  const std::string before = line.player.remembered[line.Word()], now = LookAsAsked(line);
  if (now != before) throw Failure("The battle was:\n" + before + "\nIt is:\n" + now);
}

void Seed(Line& line) {
  const auto seed = static_cast<unsigned>(line.Number());
  // There are two sources of chance, and both must start from the number for the same things to
  // happen again.
  game::MathUtils::SeedRandom(seed);
  game::LegacySeeds::Repeat(seed);
}

void Watch(Line& line) {
  const std::string battleNo = line.Word();
  game::BattleNavigator::StartViewing(0, battleNo, line.Word(), game::PvPReadyType::CM);
}

void Replayed(Line&) {
  const std::string log = game::BattleContext::Instance().KihuPlaybackModel.Log.ToString();
  // An empty log fails as well: then nothing was played back that could agree with the record.
  if (log.empty() || Contains(log, "(playback:")) throw Failure("The game went otherwise than its record:\n" + log);
}

void File(Line& line) {
  const std::string what = line.Word(), name = line.Word();
  // The files lie in a folder named after the user's number, so he must be known to the program
  // before this finds them.
  const std::string path =
      Format("{0}/{1}/{2}", {game::ApplicationPersistentDataPath::Path(), NumberText(game::UserPrefs::UserId()), name});
  if (what == "keep") {
    // Kept among the same names as battles and screens: a file and a battle of one name replace
    // each other.
    line.player.remembered[name] = ReadFile(path);
  } else if (what == "restore") {
    WriteFile(path, line.player.remembered.at(name));
  } else if (what == "change") {
    // The old words are read here and the new ones only when they are needed, so their order on
    // the line matters.
    const std::string text = ReadFile(path), old = line.Word();
    if (!Contains(text, old)) throw Failure("The file does not hold that.");
    WriteFile(path, Replace(text, old, line.Word()));
  } else {
    throw Failure("Nobody can " + what + " a file.");
  }
}

void Meanwhile(Line& line) {
  const std::string what = line.Word();
  if (what == "play")
    line.player.meanwhile = PlayingUntil(line.player, line.Word());
  else if (what == "wander")
    line.player.meanwhile = Wandering(line.player, line.Number(), line.pictures);
  else if (what == "rest")
    line.player.meanwhile = nullptr;
  else
    throw Failure("Nobody can " + what + " meanwhile.");
}

void Wander(Line& line) {
  const int seed = line.Number(), steps = line.Number();
  const bool isShaky = !line.IsOver();
  if (isShaky && line.Word() != "shaky") throw Failure("One wanders plainly or shaky.");
  // Within this unnamed namespace the plain name means the handler itself; the qualified one
  // reaches the function that does the wandering.
  drive::Wander(line.player, seed, steps, isShaky, line.pictures);
}

// No screen may tell a deadline that is over.
void CheckDeadlines() {
  // Finds a date and time that is followed by the word for "until". The first group leaves that
  // word out, so it has the same form as `now`.
  static const Regex deadline(R"((\d{4}/\d\d/\d\d \d\d:\d\d:\d\d)まで)");
  const std::string now = DateTime::FromUnixTime(game::APIClock::Now())->ToLocal().Format("yyyy/MM/dd HH:mm:ss");
  const Sight sight;
  for (const Sight::Text& text : sight.Texts())
    for (const RegexMatch& found : deadline.Matches(text.words))
      if (found[1] < now) throw Failure("It is " + now + ", and \"" + text.words + "\" is still to be read.");
}

void Picture(Line& line) {
  CheckDeadlines();
  const std::string name = line.Word(), path = name.starts_with('/') ? name : line.pictures + "/" + name;
  const bool hasFolder = !line.pictures.empty();
  // Without a folder a relative name has nowhere to go. The deadlines have been checked all the
  // same, so the line is of use even then.
  if (!hasFolder && path != name) return;
  WriteFile(path, "");  // makes its folder
  const std::shared_ptr<Texture> screen = GameScreen().Capture();
  screen->SavePng(path);
  if (!hasFolder) return;
  std::ofstream unreadable(line.pictures + "/unreadable.txt", std::ios::app);  // for tests/readable
  for (const std::string& words : Sight().Unreadable(*screen)) unreadable << name << ": " << words << '\n';
}

void Agree(Line& line) {
  const std::string noted = ReadFile(line.player.ServerFolder() + "/" + line.Word()), own = DescribePosition();
  if (own != noted) throw Failure("The positions differ.\nnoted: " + noted + "\nhere:  " + own);
}

standin::World& WorldOf(Line& line) {
  if (!line.player.Game().World()) throw Failure("The stand-in does not run inside this program.");
  return *line.player.Game().World();
}

void SetOnline(bool isOnline) {
  // The device's own state and the sockets are told separately; with only one of them changed, the
  // program would see half a network.
  StandIn<DesktopDevice>(GamePlatform().device).isOnline = isOnline;
  GamePlatform().WebSockets().SetOnline(isOnline);
}

void GoAway(Line& line) {
  GameLoop().SetFocused(false);
  // These frames run without the focus, and it comes back before the next line.
  line.player.Pass(line.Number());
  GameLoop().SetFocused(true);
}

void Push(Line& line) {
  const std::string id = line.Word(), words = line.Word();
  const PushService& service = *GamePlatform().push;
  // The handler is called directly, so the program must have set it by then; otherwise the message
  // would reach nobody.
  if (!service.onMessage) throw Failure("The program does not listen to messages yet.");
  service.onMessage({.data = {{{"push_id", id}}}, .body = words});
}

void Asked(Line& line) {
  const std::string path = line.Word();
  const auto count = std::ranges::count(WorldOf(line).Requests(), path);
  // Counts at once and does not wait. A script must first wait for something that shows that the
  // request has been made.
  if (count != line.Number()) throw Failure(Format("{0} was asked for {1} times.", {path, NumberText(count)}));
}

void Heard(Line& line) {
  const std::string sound = line.Word();
  const int count = line.player.ears.TakeCount(sound);
  if (count != line.Number()) throw Failure(Format("{0} was heard {1} times.", {sound, NumberText(count)}));
}

void Drag(Line& line) {
  // Read before the call, since the arguments of a call are evaluated in no fixed order and both
  // points come from the same line.
  const Vector2 from = Point(line);
  line.player.Drag(from, Point(line));
}

void Wheel(Line& line) {
  const Vector2 place = Point(line);
  // Lists roll by shares of the window's height, but here as far as in one of 1024 x 1536.
  const float share = Sight::FromUnits({0, 1536}).y / static_cast<float>(GameScreen().Height());
  line.player.Roll(place, static_cast<float>(line.Number()) * share);
}

void Page(Line& line) {
  if (engine::WebViewPanel::All().empty()) throw Failure("No web page is open.");
  engine::WebViewPanel::All().back()->Say(line.Word());
  // Gives the program two frames to act on what the page said.
  line.player.Pass(2);
}

// Each handler must take all of its words from the line, because RunLine refuses what is left
// over. Those that pass no frames, such as "seed", "order" and "clock", show their effect only
// with the lines that follow.
const std::map<std::string, void (*)(Line&)> COMMANDS = {
    {"tap", [](Line& line) { line.player.Touch(Target(line)); }},
    {"double", [](Line& line) { line.player.DoubleClick(Target(line)); }},
    {"hasty", [](Line& line) { line.player.isHasty = true; }},
    {"press", Press},
    {"hold", [](Line& line) { line.player.Touch(Target(line), 30); }},
    {"both", Both},
    {"drag", Drag},
    {"wheel", Wheel},
    {"type", [](Line& line) { line.player.Type(line.Word()); }},
    {"erase", [](Line& line) { line.player.Key("Backspace"); }},
    {"page", Page},
    {"back", Back},
    {"leave", [](Line& line) { line.IsOver() ? Leave(line) : LeaveScreen(line); }},
    {"forget", [](Line& line) { game::AssetBundleCacheManager::RemoveVersion(line.Word()); }},
    {"wait", Wait},
    {"read", Read},
    {"turns", Turns},
    {"play", Play},
    {"draw", Draw},
    {"remember", Remember},
    {"recognise", Recognise},
    {"seed", Seed},
    {"watch", Watch},
    {"replayed", Replayed},
    {"file", File},
    {"attend", [](Line& line) { AttendBattle(line.player); }},
    {"look", [](Line&) { std::printf("%s\n", Sight().Describe().c_str()); }},
    {"picture", Picture},
    {"twice", [](Line& line) { line.player.drawnTwice = std::make_unique<DrawnTwice>(); }},
    {"listen", [](Line& line) { line.player.ears.isTold = true; }},
    {"heard", Heard},
    {"note", [](Line& line) { WriteFile(line.player.ServerFolder() + "/" + line.Word(), DescribePosition()); }},
    {"agree", Agree},
    {"frames", [](Line& line) { line.player.Pass(line.Number()); }},
    {"away", GoAway},
    {"offline", [](Line&) { SetOnline(false); }},
    {"online", [](Line&) { SetOnline(true); }},
    {"sleep", [](Line& line) { line.player.Sleep(line.Number()); }},
    {"clock", [](Line& line) { GameTime().SetUnixTime(GameTime().UnixTime() + 1000.0 * line.Number()); }},
    {"order", [](Line& line) { WorldOf(line).Order(line.Rest()); }},
    {"identify", [](Line&) { program::AskWhoSignsIn(); }},
    {"push", Push},
    {"asked", Asked},
    {"allow", [](Line& line) { line.player.Allow(line.Word()); }},
    {"audit", [](Line& line) { Audit(line.player); }},
    {"unaudited", [](Line& line) { line.player.unaudited = line.Word(); }},
    {"end", [](Line& line) { AuditAtTheEnd(line.player); }},
    {"meanwhile", Meanwhile},
    {"wander", Wander},
    {"slow", [](Line& line) { line.player.stopwatch.TellOfTapsAbove(line.Number()); }},
    {"stopwatch",
     [](Line& line) { std::printf("%s: %s\n", line.Word().c_str(), line.player.stopwatch.Lap().c_str()); }},
    {"restart", [](Line& line) { line.player.Restart(); }},
    {"travel",
     [](Line& line) {
       const std::string zone = line.Word();
       // The zone is set after the old program has ended and before the new one starts, so neither
       // sees it change while it runs. It belongs to the process: it stays over later restarts and
       // holds for everybody who plays in it.
       line.player.Restart([&zone] {
         setenv("TZ", zone.c_str(), 1);
         tzset();
       });
     }},
    {"starts", [](Line& line) { StartAgainst(line.player, line.Rest()); }},
    {"device", [](Line& line) { line.player.TakeDevice(line.Word()); }},
    {"shelve", [](Line& line) { Shelve(line.player, line.Word()); }},
    {"older", [](Line& line) { BecomeOlderPlayer(line.player, line.Word()); }},
    {"spoil", [](Line& line) { StartWithSpoiltFiles(line.player, line.Word()); }},
};

}  // namespace

void RunLine(Player& player, const std::string& text, const std::string& pictures) {
  Line line(player, text, pictures);
  // Empty lines and those that are only a remark do nothing.
  if (line.IsOver()) return;
  const std::string name = line.Word();
  const auto command = COMMANDS.find(name);
  if (command == COMMANDS.end()) throw Failure("There is no command " + name + ".");
  player.stopwatch.SetLine(text);
  command->second(line);
  // Checked after the command has run, as only its handler knows how many words it takes: `tap
  // "OK" 2 3` taps the second one and then fails over the 3.
  if (!line.IsOver()) throw Failure("The line goes on: " + line.Rest());
}

bool IsAboutTheWorld(const std::string& command) {
  return command == "order" || command == "asked";
}

}  // namespace drive
