/*
 * Builds the request for a recorded game, unpacks the answer and lets a routine wait for it frame
 * by frame. The answer keeps both players' data as JSON, in which the cards of the record are
 * later looked up by id.
 */
#include "game/battle/record/kihu_playback_api.h"

#include "engine/base/number_text.h"
#include "game/base/text/json_node_utils.h"

namespace game {

JsonNode PlaybackAPIIn::ToJson() const {
  JsonNode json = JsonNode::Object({{"pickup_term", NumberText(PickUpTerm)}, {"pvp_battle_no", PvPBattleNo}});
  if (Vote) json.Set("vote", *Vote);
  return json;
}

// "record" holds JSON as text inside the JSON, hence the second parse. Counters fall back to 0.
PlaybackAPIOut::PlaybackAPIOut(const JsonNode& data)
    : Season(data["skarvel_season"].Value()),
      Kihu(JsonNode::Parse(data["record"].Value())),
      Owner(data["owner"]),
      Opponent(data["opponent"]),
      Winner(data["winner"].Value()),
      FirstTurn(data["first_turn"].Value()),
      Continuous_win_cnt_before(JsonNodeUtils::ToValue(data["continuous_win_cnt_before"], 0)),
      Continuous_win_cnt_after(JsonNodeUtils::ToValue(data["continuous_win_cnt_after"], 0)),
      Today_vote_cnt(JsonNodeUtils::ToValue(data["today_vote_cnt"], 0)),
      Vote_cnt_limit(JsonNodeUtils::ToValue(data["vote_cnt_limit"], 0)),
      Vote_cnt_reset_time(JsonNodeUtils::ToValue(data["vote_cnt_reset_time"], std::uint64_t{0})) {
  for (const JsonNode& message : data["message"].Items()) {
    Message.push_back({std::string(message["type"].Value()), std::string(message["title"].Value()),
                       std::string(message["text"].Value())});
  }
}

// The record's "uid" is matched with "card_uqid" in the decks, the owner's first, so the owner's
// card wins if both have the id.
JsonNode PlaybackAPIOut::GetCardJsonByUqId(const JsonNode& kihuJson) const {
  for (const JsonNode* user : {&Owner, &Opponent}) {
    for (const JsonNode& card : (*user)["deck_card"].Items()) {
      if (card["card_uqid"].Value() == kihuJson["uid"].Value()) return card;
    }
  }
  throw std::out_of_range("not found. " + kihuJson.Write(JsonScalars::Typed));
}

Steps CallPlaybackAPI(ViewingWatchAPI api, PlaybackAPIIn request, std::function<void(PlaybackAPIOut)> callback,
                      std::function<void(std::string_view message)> error) {
  // Shared with both handlers, which hold copies and so stay valid even if the routine is
  // destroyed before the answer. An answer given during the call itself costs no frame.
  const auto hasAnswered = std::make_shared<bool>(false);
  api(
      request,
      [=](PlaybackAPIOut answer) {
        *hasAnswered = true;
        callback(std::move(answer));
      },
      [=](std::string_view message) {
        *hasAnswered = true;
        error(message);
      });
  while (!*hasAnswered) co_yield NEXT_FRAME;
}

}  // namespace game
