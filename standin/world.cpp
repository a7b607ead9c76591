/*
 * Runs the game's servers within one process. A web server on the loopback address hands its
 * requests to Parts::Take, which looks for an ordered fault, has the game, the platform or the
 * fixed content answer, and may then delay, spoil or cut that answer. World holds the folder,
 * reads or draws the keys, and passes lines of text on as orders. `lock` guards what requests and
 * orders share, `changing` the catalog and the encoded master; where both are held, `lock` comes
 * first. Each start writes keys and ports back to the folder for the next one.
 */
#include "standin/world.h"

#include <cmath>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <mutex>
#include <random>
#include <shared_mutex>

#include "engine/base/date_time.h"
#include "engine/base/files.h"
#include "engine/base/folder_hold.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "game/base/numbers/chance.h"
#include "game/base/text/url_utils.h"
#include "game/services/data/master_file.h"
#include "standin/deck_advice.h"
#include "standin/gacha_odds.h"
#include "standin/game_server.h"
#include "standin/move_scoring.h"
#include "standin/platform.h"
#include "standin/play/play_server.h"
#include "standin/web_server.h"
#include "standin/words.h"

namespace standin {
namespace {

constexpr std::string_view PLATFORM = "/platform/", PAGES = "/pages/";
// The ending of the second copy of settings.json, which LastRun turns to when the first is missing
// or damaged.
constexpr const char* KEPT = ".kept";
constexpr size_t REQUESTS_REMEMBERED = 1000;
// To be raised when a program of today cannot play in a world that one of yesterday still runs.
constexpr int VERSION = 2;

std::string SettingsFile(const std::string& folder) {
  return folder + "/settings.json";
}

// Keys for a folder without readable settings. The addresses are still missing here: At fills them
// in once the port is known.
ServerSettings DrawKeys() {
  // 12 bytes make exactly 16 characters of Base64, with nothing to pad.
  const auto key = [] { return ToBase64Url(RandomBytes(12)); };
  ServerSettings settings;
  // Drawn before the two keys below, which are masked with it.
  settings.PayloadMask = static_cast<std::uint8_t>(RandomBytes(1)[0]);
  // Masking is its own reverse.
  settings.PayloadKey = ToHex(PayloadCipher(ToHex(key()), settings.PayloadMask).Key());
  settings.SessionFileKey = ToHex(PayloadCipher(ToHex(key()), settings.PayloadMask).Key());
  settings.MasterKey = key();
  settings.MoveScoring.Key = key();
  settings.DeckRecommendation.Key = key();
  settings.Sdk.GameId = "1";
  // Hexadecimal, because it becomes a part of the platform's address: see PlatformOf and
  // WithoutKey.
  settings.Sdk.CommonKey = ToHex(RandomBytes(16));
  settings.Sdk.TwitterClientId = "standin";
  return settings;
}

// What the last run has left, in a folder that others cannot look into. By its keys the players' devices know a world
// again, so there is a copy of them.
JsonNode LastRun(const std::string& folder) {
  MakeDirectory(folder);
  // This replaces the permissions instead of adding to them, so a folder that was already there is
  // closed to others as well.
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  for (const std::string& file : {SettingsFile(folder), SettingsFile(folder) + KEPT}) {
    if (!FileExists(file)) continue;
    // Outside the `try`: a file that is there but cannot be read ends the start with an error,
    // where new keys would overwrite the old ones.
    const std::string text = ReadFile(file);
    try {
      JsonNode lastRun = JsonNode::Parse(text);
      ServerSettings::FromJson(lastRun);  // raises what is wrong with the keys
      // The node and not the settings, for the constructor of Parts also reads the ports from it.
      return lastRun;
    } catch (const std::runtime_error& error) {
      LogWarning(Format("{0} is damaged: {1}", {file, error.what()}));
    }
  }
  return DrawKeys().ToJson();
}

// Zero when the key is absent or holds no number. The port really in use is therefore asked of the
// server afterwards.
int PortIn(const JsonNode& lastRun, std::string_view key) {
  return TryReadNumber<int>(lastRun[key].Value()).value_or(0);
}

// Makes the addresses anew over those kept from the last run, since the port can differ. The paths
// must agree with ApiPath and AnswerOthers, which sort the requests by them again.
ServerSettings At(int port, ServerSettings settings) {
  const std::string host = "http://127.0.0.1:" + NumberText(port);
  settings.Env.FixedHost = host;
  settings.Env.FixedMatchingHost = host + "/match";
  settings.MoveScoring.Host = host + "/moves";
  settings.DeckRecommendation.Host = host + "/decks";
  settings.WordSearchUrl = host + "/pages/search?q=";
  settings.VideoSearchUrl = host + "/pages/results?search_query=";
  settings.HashTagSearchUrl = host + "/pages/search?q=";
  // The domain `.invalid` is reserved and does not resolve, so no mail reaches anybody.
  settings.SupportMail = "support@game.invalid";
  settings.FeedbackMail = "feedback@game.invalid";
  settings.Sdk.TwitterHost = settings.Sdk.TwitterApiHost = settings.Sdk.FacebookHost = settings.Sdk.LineHost = host;
  return settings;
}

// Of the game server and the matching host: "/member/getuserdata". Nothing for the addresses of the other servers.
std::optional<std::string> ApiPath(const std::string& path) {
  for (std::string_view root : {"/api/", "/match/api/"}) {
    // The root's last slash stays as the first of the result: "/match/api/room/join" becomes
    // "/room/join".
    if (path.starts_with(root)) return path.substr(root.size() - 1);
  }
  return std::nullopt;
}

WebAnswer AnswerFile(const std::string& folder, const std::string& name) {
  try {
    return {.body = ReadFile(JoinPath(folder, name)),
            .type = name.ends_with(".png") ? "image/png" : "application/octet-stream"};
  } catch (const FileError&) {
    return {404};
  } catch (const std::invalid_argument&) {  // it would lead out of the folder
    return {400};
  }
}

// Its members bear the right names, and hold what nobody expects.
JsonNode Misshapen(const JsonNode& data) {
  // Containers turn into text and plain values into empty lists: {"id": "5", "cards": [1]} becomes
  // {"id": [], "cards": "?"}.
  JsonNode wrong = JsonNode::Object();
  for (const JsonMember& member : data.Members())
    wrong.Set(member.Key(), member.value.IsContainer() ? JsonNode("?") : JsonNode::Array());
  return wrong;
}

// A few of its values, however deep, are extreme, of another kind, or missing.
JsonNode Distorted(const JsonNode& data) {
  const std::vector<JsonNode> odd = {"0",
                                     "1",
                                     "-1",
                                     "2147483647",
                                     "-2147483648",
                                     "99999999999999999999",
                                     "1e30",
                                     "0.5",
                                     "-1e9",
                                     "NaN",
                                     " ",
                                     "?",
                                     "../../",
                                     "{0}<b>",
                                     "あ",
                                     "a,b;c",
                                     "[1]",
                                     "true",
                                     "%s%n",
                                     "9999-12-31T23:59:59Z",
                                     std::string(3000, 'x'),
                                     JsonNode(),
                                     JsonNode::Null(),
                                     JsonNode::Array(),
                                     JsonNode::Object({{"?", "?"}})};
  // A JsonNode refers to its content, so what is set through `place` below changes `whole`. The
  // copy keeps the caller's data as they were.
  const JsonNode whole = data.Clone();
  // The draws come from MathUtils, which Take seeds, so that a seeded run can repeat them. A later
  // change may hit the place of an earlier one, and empty data stay as they are.
  for (int changes = MathUtils::RandomNumber(1, 4); changes > 0; --changes) {
    for (JsonNode place = whole; place.Count() > 0;) {
      const std::size_t index = MathUtils::RandomNumber(0, static_cast<int>(place.Count()) - 1);
      const bool isObject = place.Kind() == JsonKind::Object;
      const JsonNode value = isObject ? place.Members()[index].value : place[index];
      // A value with something inside is usually entered, so that changes reach deep places; when
      // 0 is drawn, it is replaced whole.
      if (value.Count() > 0 && MathUtils::RandomNumber(0, 9) > 0) {
        place = value;
        continue;
      }
      // Copied, because a later change may step into the new value and would otherwise alter the
      // list itself.
      const JsonNode other = LinqUtils::RandomAt(odd).Clone();
      isObject ? place.Set(std::string(place.Members()[index].Key()), other) : place.Set(index, other);
      break;
    }
  }
  return whole;
}

// Damage to the finished bytes. SHAPE, VALUES and PLAIN pass through untouched: they need the
// answer before it is enciphered, so AnswerApi sees to them.
void Spoil(std::string& body, BodyDamage damage) {
  if (damage == BodyDamage::EMPTY) body.clear();
  // Half the length, made odd: 64 bytes leave 33, and 100 leave 51. So the rest is no whole number
  // of 16-byte blocks. An empty body becomes one zero byte.
  if (damage == BodyDamage::CUT) body.resize(body.size() / 2 | 1);
  if (damage == BodyDamage::GARBLED) body = "<html>Bad Gateway</html>";
}

}  // namespace

// The order of the members matters, for they are initialized from top to bottom: `web` must have
// its port before `settings` can hold addresses, and cipher, catalog and game are made from those
// settings.
struct World::Parts {
  Parts(WorldOptions wishes, const JsonNode& lastRun);
  ~Parts();

  // In whole milliseconds. It reads `clockShift`, so once the threads run it needs `lock`.
  double Now() const { return std::floor((options.now ? options.now() : SystemClock().UnixTime()) + clockShift); }
  void PublishMaster();
  void Order(const std::vector<std::string>& words);
  void OrderPlay(const std::vector<std::string>& words);

  std::optional<std::string> WithoutKey(const std::string& address) const;
  WebAnswer Take(const std::string& path, const std::string& body);
  // This and AnswerPlatformCall run while Take holds `lock`, for both use `game`.
  WebAnswer AnswerApi(const std::string& path, const std::string& body, const std::optional<Fault>& fault);
  WebAnswer AnswerPlatformCall(const std::string& entryPoint, const std::string& body);
  // Runs with `changing` shared and without `lock`, so it must keep away from the game, the faults
  // and the clock.
  WebAnswer AnswerOthers(const std::string& path, const std::string& body) const;

  std::unique_ptr<FolderHold> hold;  // given back last
  const WorldOptions options;
  std::optional<WebServer> web;
  const ServerSettings settings;
  const PayloadCipher cipher;
  std::shared_mutex changing;  // the next two; whoever reads them without `lock` shares it
  Catalog catalog;
  std::string masterFile;
  const std::string skinMasterFile;

  std::mutex lock;  // for what follows
  // Wakes delayed and late answers at the end, so that the destructor need not sit out their
  // seconds.
  std::condition_variable ending;
  bool isEnding = false;
  double clockShift = 0;
  // The first goes into the address of the card master, the second into answers; while the second
  // is 0, answers keep their own values.
  int masterEdition = 0, assetEdition = 0;
  Faults faults;
  PlatformOrders platform;
  std::deque<std::string> requests;
  std::map<std::string, unsigned> timesAsked;  // of each path, for chance that repeats
  std::function<void(const std::string&, const JsonNode&)> listener;
  std::vector<double> lateAnswers;  // when each is due
  GameServer game;

  // Made in the constructor's body, since its check of sessions needs `game` to be there.
  std::optional<PlayServer> play;
};

World::Parts::Parts(WorldOptions wishes, const JsonNode& lastRun)
    : options(std::move(wishes)),
      web(std::in_place, PortIn(lastRun, "port")),
      settings(At(web->Port(), ServerSettings::FromJson(lastRun))),
      cipher(settings.PayloadKey, settings.PayloadMask),
      catalog(options.content, settings.Env.FixedHost, options.variants),
      masterFile(EncodeMaster(catalog.Master(), settings.MasterKey)),
      skinMasterFile(EncodeMaster(catalog.Skins(), settings.MasterKey)),
      game(options.folder + "/world.sqlite", catalog, cipher, Now()) {
  // It takes `lock` itself, and that mutex is not recursive: whoever already holds it must not
  // bring the play server to ask on the same thread.
  const auto isSessionOf = [this](std::string_view session, std::string_view userId) {
    std::lock_guard guard(lock);
    return game.IsSessionOf(session, userId, Now());
  };
  play.emplace(cipher.Key(), isSessionOf, PortIn(lastRun, "play_port"));
  game.liveServer = play->LiveUrl();
  game.play = &*play;
  PublishMaster();
  // The checksum of the content is in the address, so the same skins keep their address from run
  // to run and changed ones get another.
  game.skinMasterUrl =
      catalog.Host() + "/master/skins-" + HexText(Crc32(TextOf(WriteMessagePack(catalog.Skins())))) + ".dat";
  // The ports as they were really given, so that the next run asks for the same ones. SettingsOf
  // compares the version.
  const std::string thisRun =
      settings.ToJson().Set("version", VERSION).Set("port", web->Port()).Set("play_port", play->Port()).Write();
  // One after the other: if the first write breaks off, the second file still holds what the last
  // run left.
  for (const char* copy : {"", KEPT}) WriteFile(SettingsFile(options.folder) + copy, thisRun);
  // Comes last, so that requests find the game, the play server and the master addresses ready.
  web->Serve([this](const std::string& address, const std::string& body) {
    // A wrong key ends here, before Take, and so uses up no fault.
    const std::optional<std::string> path = WithoutKey(address);
    return path ? Take(*path, body) : WebAnswer{404};
  });
}

World::Parts::~Parts() {
  {
    // Without `lock`, a thread that has just found `isEnding` false could fall asleep after the
    // notice and miss it.
    std::lock_guard guard(lock);
    isEnding = true;
  }
  // Before the servers are ended, because their threads may be waiting; and after `lock` is
  // released, because those threads need it to wake.
  ending.notify_all();
  web.reset();  // the threads end before what they use
  play.reset();
}

// To the client a new address is a new master.
void World::Parts::PublishMaster() {
  // The checksum alone would repeat for the same content, so a running number follows: "master
  // newer" turns "-0.dat" into "-1.dat".
  const std::uint32_t contents = Crc32(TextOf(WriteMessagePack(catalog.Master())));
  game.cardMasterUrl =
      Format("{0}/master/card-{1}-{2}.dat", {catalog.Host(), HexText(contents), NumberText(masterEdition++)});
}

// "cut play [USER]", "lose play NAME [USER [COUNT]]", "delay play NAME SECONDS [USER [COUNT]]"
void World::Parts::OrderPlay(const std::vector<std::string>& words) {
  // Fills in what is left out at the end: "lose play NAME" means user "*" and count 1. A missing
  // NAME or SECONDS makes `at` throw instead.
  const auto word = [&](size_t index, const char* otherwise) {
    return index < words.size() ? words[index] : otherwise;
  };
  if (words[0] == "cut") return play->Cut(word(2, "*"));
  if (words[0] == "lose") return play->Add({words.at(2), word(3, "*"), ReadNumber<int>(word(4, "1"))});
  if (words[0] != "delay") throw std::invalid_argument("The play server can cut, lose and delay.");
  // SECONDS stands before the user, so user and count are one place further on than in "lose".
  play->Add({words.at(2), word(4, "*"), ReadNumber<int>(word(5, "1")), ReadNumber<double>(words.at(3))});
}

void World::Parts::Order(const std::vector<std::string>& words) {
  const std::string line = Join(words, " ");
  // The play server gets its orders without `lock`, which its check of sessions takes for itself.
  if (words.size() >= 2 && words[1] == "play") return OrderPlay(words);
  if (line == "clear") play->ClearFaults();
  std::lock_guard guard(lock);
  // There is no return here: "clear" goes on to the last branch, so that `faults` gets the word
  // too.
  if (line == "clear") platform = {};
  if (!words.empty() && words[0] == "platform") {
    platform.Order(words);
  } else if (line == "expire sessions") {
    game.ExpireSessions();
  } else if (line == "master newer" || line == "master damaged") {
    // Gives a new address to the same bytes. For "damaged", the fault ordered next then meets the
    // download that the new address brings about.
    PublishMaster();
    if (line == "master damaged") faults.Order({"damage", "/master/*", "cut"});
  } else if (line == "assets newer") {
    ++assetEdition;
  } else if (!words.empty() && words.size() <= 2 && words[0] == "use") {
    // Waits until no answer reads the catalog. `lock` is already held, and Take does not ask for
    // it while it shares `changing`, so the two cannot block each other.
    std::lock_guard alone(changing);
    const std::size_t cards = catalog.Master().Cards.size();
    catalog.Use(words.size() == 2 ? words[1] : "");
    // The number of cards decides: a variant that leaves it as it was costs the clients no new
    // download.
    if (catalog.Master().Cards.size() != cards) {
      masterFile = EncodeMaster(catalog.Master(), settings.MasterKey);
      PublishMaster();
    }
  } else if (words.size() == 2 && words[0] == "clock") {
    // Counts in seconds and adds up: "clock 60" given twice puts the servers 120000 ms ahead. The
    // product is a double, so large numbers do not overflow an int.
    clockShift += ReadNumber<int>(words[1]) * 1000.0;
  } else {
    faults.Order(words);
  }
}

// The platform's address holds a key that strangers on this computer do not know.
std::optional<std::string> World::Parts::WithoutKey(const std::string& address) const {
  // Other addresses pass unchanged. Here the key is taken out, "/platform/KEY/login" becoming
  // "/platform/login", so that faults and answers need not know it.
  if (!address.starts_with(PLATFORM)) return address;
  const std::string root = Format("{0}{1}/", {PLATFORM, settings.Sdk.CommonKey});
  if (!address.starts_with(root)) return std::nullopt;
  return std::string(PLATFORM) + address.substr(root.size());
}

// Takes one request from its record to its answer. `lock` is given up only in waits and while
// AnswerOthers works, so answers of the game and the platform are made one at a time.
WebAnswer World::Parts::Take(const std::string& path, const std::string& body) {
  const std::optional<std::string> apiPath = ApiPath(path);
  std::unique_lock guard(lock);
  if (apiPath) requests.push_back(*apiPath);
  if (requests.size() > REQUESTS_REMEMBERED) requests.pop_front();
  // Called with `lock` held: a listener that calls Requests, Order or Listen would wait for
  // itself.
  if (apiPath && listener) listener(*apiPath, game.Open(*apiPath, body)["data"]);

  // Orders name the game's paths without their root, as "/member/getuserdata", and other addresses
  // whole.
  const std::optional<Fault> fault = faults.Take(apiPath.value_or(path));
  const auto is = [&](FaultKind kind) { return fault && fault->kind == kind; };
  // CUT and HTTP return before the game has done anything; with LOSE, further down, it has acted
  // and the client does not hear of it.
  if (is(FaultKind::CUT)) return {.isCut = true};
  if (is(FaultKind::HTTP)) return {static_cast<int>(fault->number)};
  // The wait comes before the game acts, while LATE waits after it. `lock` is free meanwhile, so
  // other requests go on.
  if (is(FaultKind::DELAY))
    ending.wait_for(guard, std::chrono::duration<double>(fault->number), [&] { return isEnding; });

  // Not by the clock: how many frames have passed until here is a matter of the machine's mood.
  if (options.seed) MathUtils::SeedRandom(*options.seed + Crc32(path) + timesAsked[path]++);
  if (path.starts_with(PAGES) && !body.empty()) game.CountPage(path.substr(PAGES.size()), body, Now());
  WebAnswer answer;
  if (apiPath) {
    answer = AnswerApi(*apiPath, body, fault);
  } else if (path.starts_with(PLATFORM)) {
    answer = AnswerPlatformCall(path.substr(PLATFORM.size()), body);
  } else {
    // These answers need nothing that `lock` guards, so files are read and moves scored while the
    // game serves others.
    guard.unlock();
    // It must end with this branch, before `lock` is taken again below. Otherwise Order could hold
    // `lock` and wait for `changing` while this thread did the reverse.
    std::shared_lock reading(changing);
    answer = AnswerOthers(path, body);
  }
  if (path.starts_with(PAGES)) {
    if (!guard) guard.lock();
    answer.body = game.PageNow(answer.body, Now());
  }
  if (is(FaultKind::LATE)) {
    if (!guard) guard.lock();
    // In the servers' time, so a "clock" order can bring it nearer. Such a change wakes nobody,
    // and therefore the loop looks again every 2 ms.
    const double end = Now() + fault->number * 1000;
    lateAnswers.push_back(end);
    while (Now() < end && !isEnding) ending.wait_for(guard, std::chrono::milliseconds(2));
    // Searched for anew, because other requests may have changed the list during the wait. Among
    // equal times it does not matter which entry goes.
    lateAnswers.erase(std::ranges::find(lateAnswers, end));
  }
  if (is(FaultKind::DAMAGE)) Spoil(answer.body, fault->damage);
  answer.isCut = is(FaultKind::LOSE);
  return answer;
}

WebAnswer World::Parts::AnswerApi(const std::string& path, const std::string& body, const std::optional<Fault>& fault) {
  const auto isDamaged = [&](BodyDamage damage) {
    return fault && fault->kind == FaultKind::DAMAGE && fault->damage == damage;
  };
  // With a STATUS fault the envelope takes the place of the game's answer, and the request is not
  // carried out.
  JsonNode answer = fault && fault->kind == FaultKind::STATUS ? game.Envelope(fault->status, faults, Now())
                                                              : game.Answer(path, body, faults, Now());
  // Both fields get the edition itself, 1 after the first "assets newer" and 2 after the second,
  // so each order shows a new value. Answers without the field stay as they are.
  if (JsonNode data = answer["data"]; assetEdition > 0 && data.Has("card_asset_last_modified")) {
    data.Set("asset_last_modified", assetEdition).Set("card_asset_last_modified", assetEdition);
    answer.Set("data", data);
  }
  // Done before enciphering: the client can decipher and parse the answer, and stumbles only over
  // the fields.
  if (isDamaged(BodyDamage::SHAPE)) answer.Set("data", Misshapen(answer["data"]));
  if (isDamaged(BodyDamage::VALUES)) answer.Set("data", Distorted(answer["data"]));
  const std::string text = answer.Write(JsonScalars::Typed);
  return {.body = isDamaged(BodyDamage::PLAIN) ? text : cipher.Encipher(text)};
}

WebAnswer World::Parts::AnswerPlatformCall(const std::string& entryPoint, const std::string& body) {
  try {
    const JsonNode question = JsonNode::Parse(body);
    const auto answer = [&](Call& call) { return AnswerPlatform(call, entryPoint, question, platform); };
    const auto player = ReadNumber<std::int64_t>(question["player"].Value());
    return {.body = game.ActFor(player, Now(), answer).Write(JsonScalars::Typed)};
  } catch (const Refusal&) {
    // A refusal is an ordinary answer and is not logged, unlike the failures below, among them a
    // body that is no JSON.
    return {404};
  } catch (const std::exception& error) {
    LogError(Format("The stand-in of the platform has failed at {0}: {1}", {entryPoint, error.what()}));
    return {500};
  }
}

WebAnswer World::Parts::AnswerOthers(const std::string& path, const std::string& body) const {
  // Empty both when the path lies elsewhere and when nothing follows the root, so a bare
  // "/bundles/" ends as a 404.
  const auto below = [&](std::string_view root) { return path.starts_with(root) ? path.substr(root.size()) : ""; };
  if (path == "/moves/v2/predict") return AnswerMoveScoring(body, settings.MoveScoring.Key, catalog);
  if (path == "/decks/deck/recommend") return AnswerDeckAdvice(body, settings.DeckRecommendation.Key, catalog);
  if (path == "/2/oauth2/token") {
    // GetQuery reads from an address, so the form in the body gets one put in front.
    const std::string code = UrlUtils::GetQuery("http://twitter/?" + body, "code").value_or("");
    // The code "desktop-code" gives "twitter-access-token", and "abc" gives "twitter-abc": the
    // token tells which code it came from.
    const std::string token = "twitter-" + (code == "desktop-code" ? "access-token" : code);
    return {.body = JsonNode::Object({{"access_token", token}}).Write(), .type = "application/json"};
  }
  // Must come before "/master/", which would match as well. There the rest of the name is not
  // looked at, so older addresses also give the present master.
  if (!below("/master/skins-").empty()) return {.body = skinMasterFile, .type = "application/octet-stream"};
  if (!below("/master/").empty()) return {.body = masterFile, .type = "application/octet-stream"};
  if (!below("/bundles/").empty()) return AnswerFile(options.content + "/server", below("/bundles/"));
  if (!below("/banners/").empty()) return AnswerFile(options.content + "/banners", below("/banners/"));
  if (!below("/films/").empty()) return AnswerFile(options.content + "/world/films", below("/films/"));
  // Drawn up from the catalog and not read from a file; it must be tried before PAGES, which it
  // also begins with.
  if (const std::string gacha = below("/pages/gacha_"); !gacha.empty())
    return {.body = GachaPage(catalog, gacha), .type = "text/html"};
  if (const std::string page = below(PAGES); !page.empty()) {
    const WebAnswer found = AnswerFile(options.content + "/world/pages", page + ".html");
    return {.status = found.status, .body = found.body, .type = "text/html"};
  }
  return {404};
}

World::World(WorldOptions options) {
  // Taken before anything is read or written, so that two worlds do not share one database and one
  // set of settings.
  auto hold = std::make_unique<FolderHold>(options.folder);
  if (!hold->IsMine()) {
    throw std::runtime_error(Format("A world already runs in {0}. To play in it: --server {0}", {options.folder}));
  }
  const JsonNode lastRun = LastRun(options.folder);
  parts_ = std::make_unique<Parts>(std::move(options), lastRun);
  // Handed over last: if the constructor of Parts throws, the local `hold` gives the folder back.
  parts_->hold = std::move(hold);
}

World::~World() = default;

const ServerSettings& World::Settings() const {
  return parts_->settings;
}

ServerSettings World::SettingsOf(const std::string& folder) {
  const JsonNode lastRun = JsonNode::Parse(ReadFile(SettingsFile(folder)));
  // A missing version is an empty optional, which is unequal to VERSION too and is refused alike.
  if (TryReadNumber<int>(lastRun["version"].Value()) != VERSION)
    throw std::runtime_error(
        "The world that runs there and this program are of different versions. Build both anew, "
        "end that world, and start it again.");
  return ServerSettings::FromJson(lastRun);
}

std::string World::PlatformOf(const ServerSettings& settings) {
  return Format("{0}{1}{2}", {settings.Env.FixedHost, PLATFORM, settings.Sdk.CommonKey});
}

int World::NewPlayerId() {
  // Not from MathUtils, whose draws a seed repeats: clients started alike would get the same id.
  std::random_device source;
  return std::uniform_int_distribution(10'000'000, 999'999'999)(source);
}

void World::ConsentInBrowser(Platform& platform) {
  // The function keeps a reference, so `platform` must live as long as its browser can be called.
  // Where ConsentTo gives no redirect, nothing is stored and the result is false.
  StandIn<DesktopDevice>(platform.device).browser = [&platform](const std::string& url) {
    const std::optional<std::string> redirect = ConsentTo(url);
    if (redirect) platform.preferences->SetString(URLSchemeManager::COLLABO_INFO_KEY, *redirect);
    return redirect.has_value();
  };
}

void World::Order(std::string_view line) {
  try {
    parts_->Order(WordsOf(line));
  } catch (const std::exception& error) {
    throw std::invalid_argument(Format("The world does not understand \"{0}\": {1}", {line, error.what()}));
  }
}

bool World::WillBeLate(std::string_view url) const {
  const std::string& host = parts_->settings.Env.FixedHost;
  const std::string path(url.starts_with(host) ? url.substr(host.size()) : url);
  std::lock_guard guard(parts_->lock);
  // Brings the address into the form that Take gives to `faults`; otherwise an order for the
  // platform would not be found under an address with the key in it.
  return parts_->faults.WillBeLate(ApiPath(path).value_or(parts_->WithoutKey(path).value_or("")));
}

int World::LateAnswers() const {
  std::lock_guard guard(parts_->lock);
  // An entry stays until its thread wakes, so those whose time has already come are left out.
  return static_cast<int>(
      std::ranges::count_if(parts_->lateAnswers, [now = parts_->Now()](double end) { return now < end; }));
}

void World::Listen(std::function<void(const std::string&, const JsonNode&)> listener) {
  std::lock_guard guard(parts_->lock);
  parts_->listener = std::move(listener);
}

std::vector<std::string> World::Requests() const {
  std::lock_guard guard(parts_->lock);
  return {parts_->requests.begin(), parts_->requests.end()};
}

}  // namespace standin
