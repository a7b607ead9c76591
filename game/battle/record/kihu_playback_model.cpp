/*
 * Keeps the record of a finished game and answers what a replay needs to know from it: who moves
 * when, which cards were drawn and set, and who is shown on which side. Register has to run first,
 * and the request's vote and PvPType must be filled in before it, since it uses both. It settles
 * the viewed side, the mode and who moved first, and nearly all later answers combine these three
 * with the raw record. Lookups of absent turns give a missing node, while the methods the replay
 * cannot do without raise a KihuPlaybackIssue.
 */
#include "game/battle/record/kihu_playback_model.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/base/text/json_node_utils.h"
#include "game/battle/damage/extra_hp.h"
#include "game/battle/setup/battle_environment.h"

namespace game {
namespace {

// Returned by reference for absent turns, so it has to outlive every caller; a local node would
// leave them with a dangling reference.
const JsonNode NO_NODE;

// The fallback stands in only for a missing node; a text that is present but empty is kept.
std::string TextOr(const JsonNode& node, std::string_view fallback) {
  return std::string(node == nullptr ? fallback : node.Value());
}

}  // namespace

KihuPlaybackIssue::KihuPlaybackIssue(std::string_view battleNo)
    : std::runtime_error(
          "エラーが発生しました。\n画面を撮影するか、お問い合わせコードをメモし、詳細をそえてお問い合わせください。"
          "\n\nエラーNo：" +
          std::string(battleNo)) {}

// The order matters: the record and the answer are stored before the ids are compared, Mode is set
// before the initiative is read, and ShowPlayers comes last because it needs the viewed side and
// the initiative.
void KihuPlaybackModel::Register(PlaybackAPIOut apiOut, const Surroundings& surroundings) {
  ApiOut = std::move(apiOut);
  Kihu = ApiOut.Kihu;
  IsQuit = false;
  const JsonNode& start = Kihu["start"];
  if (Kihu != nullptr) {
    CrashReportHelper::SetCustomKey(
        "Playback", Format("{0} {1} {2} {3}", {surroundings.ServerTime, BattleNo(), GuestId(), HostId()}));
  }

  // The badges are a JSON text inside the JSON record, so they are parsed a second time and
  // wrapped under "skill" for the collection. An empty text gives no adjustments.
  const std::string_view badge = Kihu["deck"]["sa"].Value();
  SkillAdjusts = badge.empty()
                     ? SkillAdjustCollection()
                     : SkillAdjustCollection::FromSkarvel(JsonNode::Object({{"skill", JsonNode::Parse(badge)}}));

  const std::string vote = PlaybackAPIIn.Vote.value_or("");
  // A vote names the owner or the opponent, but the view goes by host and guest. If the vote is
  // "owner" and the owner was the guest, true == false gives false and the guest is viewed. Any
  // other vote that is not empty counts for the opponent.
  const bool isHostViewed = vote.empty() ? surroundings.Random > 0.5 : (vote == "owner") == IsOwnerHost();
  FirstViewPlayer = isHostViewed ? PvPPlayer::HOST : PvPPlayer::GUEST;
  Mode = Kihu["deck"].Has("u") ? PlaybackMode::PvE : PlaybackMode::PvP;
  StageAssetId = TextOr(start["said"], "hvn1");
  BoardId = start["bid"].Value();
  static const Regex tower("-t\\d+-");
  IsTower = tower.IsMatch(start["sid"].Value());
  // Between two players "pre" holds the user id of the one who moved first; in PvE it is "true"
  // when the host did.
  HasHostInitiative = start["pre"].Value() == (IsPvPPlayBack() ? HostId() : "true");

  // A share stands without its percent sign, an amount of HP as it is.
  extraHp_ = start["exhp"].Value();
  // The limit itself counts as a share: "100" becomes "100%", while "101" stays an amount.
  if (!extraHp_.empty() && TryReadNumber<double>(extraHp_).value_or(0) <= 100) extraHp_ += "%";

  BattleEnvironment& environment = surroundings.Environment;
  const JsonNode stamps = ConvertStampJson();
  environment.SetAvailableStamp(stamps, true);
  environment.SetAvailableStamp(stamps, false);
  UseGaya = surroundings.UseGaya;
  environment.Initialize(BattleStage{
      .UserId = JsonNodeUtils::ToValue(ApiOut.Owner["user_id"], std::uint64_t{0}),
      .AreaNo = 1,
      .AreaEnv = Env::EVENT,
      .StageBossTribe = Tribe::GOD,
      .AreaName = "棋譜再生",
      .StageName = "棋譜再生",
      .Waves = 1,
      .WavesWithExtra = 1,
      .BattleBgm = TextOr(start["bgm"], "mus015"),
  });
  environment.SetCategory(BattleCategory::VIEWING);
  ShowPlayers(surroundings.Versus);
}

void KihuPlaybackModel::ShowPlayers(IPlaybackVersus& versus) const {
  const auto player = [&](bool isBlack) {
    const JsonNode& user = isBlack ? GetBlackUser() : GetWhiteUser();
    return IPlaybackVersus::Player{isBlack ? "先攻" : "後攻", std::string(user["class_match_class_id"].Value()),
                                   std::string(user["last_class_rank_id"].Value()), GetDeckKind(PvPType)};
  };
  // The viewed player is passed first, whoever began. If the host moved first and the guest is
  // viewed, true != true gives false, so the viewed player is shown as second to move.
  const bool isViewedBlack = HasHostInitiative != UseGuestView();
  versus.Initialize(PvPType, player(isViewedBlack), player(!isViewedBlack));
  if (PvPType == PvPReadyType::GM) versus.SetGloryModeBattleInfo(-1, -1, -1, -1);
  // Unlike the call above, the cup standings go by host and guest and do not depend on the view.
  // If the guest moved first, the host's standing is read from the white user.
  const auto standing = [&](bool isHost) {
    const JsonNode& user = isHost == HasHostInitiative ? GetBlackUser() : GetWhiteUser();
    return IPlaybackVersus::CupStanding{JsonNodeUtils::ToValue(user["continuous_win_cnt"], 0),
                                        JsonNodeUtils::ToValue(user["ranking"], 0)};
  };
  versus.SetCupBattleInfo(standing(true), standing(false));
}

// The stamps that were sent count as those that may be used.
JsonNode KihuPlaybackModel::ConvertStampJson() const {
  JsonNode owner = JsonNode::Array(), opponent = JsonNode::Array();
  for (const JsonNode& stamp : StampRecords()) {
    const std::string_view user = stamp["u"].Value();
    // Stamps of anyone but the host and the guest are dropped; one that was sent twice is listed
    // twice.
    if (user != "h" && user != "g") continue;
    (user == "h" ? owner : opponent).Add(JsonNode::Object({{"stamp_id", stamp["stid"]}}));
  }
  return JsonNode::Object({{"owner", JsonNode::Array({JsonNode::Object({{"stamp", owner}})})},
                           {"opponent", JsonNode::Array({JsonNode::Object({{"stamp", opponent}})})}});
}

// --- about the record

std::string KihuPlaybackModel::Info() const {
  return Format("{0}（{1}）", {BattleNo(), EnumName(Mode)});
}

int KihuPlaybackModel::GetMajorVersion() const {
  // "11.2.0" gives 11. A version that cannot be read gives 0, which GetDeckInDrawOrder then treats
  // as an old record.
  return TryReadNumber<int>(Split(Kihu["start"]["v"].Value(), ".").front()).value_or(0);
}

bool KihuPlaybackModel::HasPlayerInitiative() const {
  return HasHostInitiative != UseGuestView();
}

// Decks are listed under "h" and "g" in PvP but under "u" and "e" in PvE, so the answer depends on
// Mode.
std::string_view KihuPlaybackModel::GetOwnerStr(bool isHost) const {
  if (IsPvPPlayBack()) return isHost ? "h" : "g";
  return isHost ? "u" : "e";
}

// Only the deck lists change their names with the mode. On a host's turn in PvE this gives "u" for
// the deck and "h" otherwise.
std::string_view KihuPlaybackModel::GetTurnOwner(int turnCount, bool forDeck) const {
  const bool isHost = IsHostTurn(turnCount);
  return forDeck ? GetOwnerStr(isHost) : isHost ? "h" : "g";
}

// --- its turns

const JsonNode& KihuPlaybackModel::GetBattleRecord(int turnCount) const {
  // Turns are found by their own number and not by position, so gaps or another order in the list
  // do no harm.
  for (const JsonNode& turn : Kihu["battle"].Items()) {
    if (JsonNodeUtils::ToValue(turn["tNo"], 0) == turnCount) return turn;
  }
  return NO_NODE;
}

const JsonNode& KihuPlaybackModel::GetPutpieceRecord(int turnCount) const {
  const JsonNode& turn = GetBattleRecord(turnCount);
  if (turn != nullptr) return turn["set"];
  // The replay log goes to the crash report before the exception, so that the report shows what
  // led up to the absent turn.
  CrashReportHelper::Log(Log.ToString());
  CrashReportHelper::LogException(
      std::runtime_error(Format("[ {0} / {1} vs {2} ]", {BattleNo(), HostId(), GuestId()})));
  throw KihuPlaybackIssue(BattleNo());
}

std::string_view KihuPlaybackModel::GetPutCharaIndentifier(int turnCount) const {
  const JsonNode& card = GetPutpieceRecord(turnCount)["ci"];
  // A turn that exists but set no card raises as well, so ask only for turns on which a card was
  // set.
  if (card == nullptr) throw KihuPlaybackIssue(BattleNo());
  return card.Value();
}

// --- its cards

std::vector<JsonNode> KihuPlaybackModel::GetBattles(bool isHost) const {
  std::vector<JsonNode> turns;
  for (const JsonNode& turn : Kihu["battle"].Items()) {
    if (IsHostTurn(JsonNodeUtils::ToValue(turn["tNo"], 0)) == isHost) turns.push_back(turn);
  }
  return turns;
}

// In PvP "h-s-2" leads to entry 2 of the list "hs", in PvE to entry 2 of "us". A first part other
// than "h" means the guest, and fewer than three parts raise an error.
std::string_view KihuPlaybackModel::CharaIndentifierToUqid(std::string_view charaIndentifier) const {
  const std::vector<std::string> parts = Split(charaIndentifier, "-");
  if (parts.size() < 3) throw KihuPlaybackIssue(BattleNo());
  std::string list(GetOwnerStr(parts[0] == "h"));
  if (parts[1] == "s") list += "s";  // a generated card
  return Kihu["deck"][list][static_cast<std::size_t>(ReadNumber<int>(parts[2]))]["uid2"].Value();
}

int KihuPlaybackModel::IdentifierToIndex(std::string_view identifier) {
  return ReadNumber<int>(Split(identifier, "-").back());
}

// --- the players

const JsonNode& KihuPlaybackModel::GetWhiteUser() const {
  // The owner moved first exactly when "the host began" and "the owner is the host" are both true
  // or both false. If the guest began and the owner is the guest, false == false makes the owner
  // black and the opponent white.
  return HasHostInitiative == IsOwnerHost() ? ApiOut.Opponent : ApiOut.Owner;
}
const JsonNode& KihuPlaybackModel::GetBlackUser() const {
  return HasHostInitiative == IsOwnerHost() ? ApiOut.Owner : ApiOut.Opponent;
}

KihuPlaybackModel::AudienceInitializeData KihuPlaybackModel::CreateVoteData(const JsonNode& user) {
  return {JsonNodeUtils::ToValue(user["vote_total_count"], 0), JsonNodeUtils::ToValue(user["vote_30_second_count"], 0)};
}

std::vector<JsonNode> KihuPlaybackModel::GetDeckInDrawOrder(bool isHost) const {
  const std::span<const JsonNode> listed = GetDeck(isHost);
  std::vector<int> order;
  // Skipping indices already taken or outside the deck keeps each listed card in the result
  // exactly once, even if the record names it twice.
  const auto take = [&](int index) {
    if (index >= 0 && index < std::ssize(listed) && std::ranges::count(order, index) == 0) order.push_back(index);
  };
  const auto takeDrawn = [&](const JsonNode& entry) {
    if (!entry["ci"].Value().empty()) take(IdentifierToIndex(entry["ci"].Value()));
  };
  // Later versions go through no turns at all and keep the listed order.
  for (const JsonNode& turn : GetMajorVersion() <= 11 ? GetBattles(isHost) : std::vector<JsonNode>()) {
    // The first turn of each side has its cards in the status under "b", not in a draw entry.
    if (JsonNodeUtils::ToValue(turn["tNo"], 0) > 2)
      takeDrawn(turn["dr"]);
    else
      std::ranges::for_each(turn["sta"][isHost ? "h" : "g"]["b"].Items(), takeDrawn);
  }
  // Cards that were never seen follow in listed order: with five cards of which 3 and 1 were
  // drawn, the result is 3, 1, 0, 2, 4.
  for (int index = 0; index < std::ssize(listed); ++index) take(index);

  std::vector<JsonNode> cards;
  for (const int index : order) cards.push_back(listed[static_cast<std::size_t>(index)]);
  return cards;
}

JsonNode KihuPlaybackModel::GetWinner() const {
  // Cloned because members are added below, which must not show up in the stored answer.
  JsonNode winner = (ApiOut.Winner == "owner" ? ApiOut.Owner : ApiOut.Opponent).Clone();
  winner.Set("initiative", ApiOut.Winner == ApiOut.FirstTurn);
  // The leader is found inside the winner itself, so it is cloned before it is set as a member of
  // that same node.
  winner.Set("deck_leader_card", GetLeader(winner).Clone());
  return winner;
}

const JsonNode& KihuPlaybackModel::GetLeader(const JsonNode& user) const {
  // The first card of the recorded deck is the leader; its "uid" is matched with the "card_uqid"
  // of the user's own cards.
  const auto& deck = GetDeck(user["user_id"].Value() == HostId());
  if (deck.empty()) throw std::out_of_range("the record lacks the winner's deck");
  const std::string_view leader = deck.front()["uid"].Value();
  for (const JsonNode& card : user["deck_card"].Items()) {
    if (card["card_uqid"].Value() == leader) return card;
  }
  throw std::out_of_range("the winner has no card " + std::string(leader));
}

DeckKind KihuPlaybackModel::GetDeckKind(PvPReadyType pvpType) {
  switch (pvpType) {
    case PvPReadyType::CM:
    case PvPReadyType::L1:
      return DeckKind::CLASS_MATCH;
    case PvPReadyType::CP:
    case PvPReadyType::L2:
      return DeckKind::CUP;
    case PvPReadyType::L3:
      return DeckKind::ROYAL_BATTLE;
    case PvPReadyType::GM:
      return DeckKind::GLORY_MODE;
    default:
      return DeckKind::UNKNOWN;
  }
}

void KihuPlaybackModel::SetupExtraHp(GameMaster& gameMaster) const {
  if (!extraHp_.empty()) ExtraHP::ApplyToDeck(gameMaster, extraHp_);
}

}  // namespace game
