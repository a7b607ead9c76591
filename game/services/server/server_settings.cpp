#include "game/services/server/server_settings.h"

#include "engine/base/crypt.h"
#include "game/definitions/app/app_model.h"
#include "game/services/server/ciphers.h"

namespace game {
namespace {

// Calls `visit` with each setting that is a text, and its key.
template <class Settings, class Visit>
void ForEachText(Settings& settings, Visit visit) {
  visit("domain", settings.Env.Domain);
  visit("placeholder_url", settings.Env.PlaceholderUrl);
  visit("host", settings.Env.FixedHost);
  visit("matching_host", settings.Env.FixedMatchingHost);
  visit("payload_key", settings.PayloadKey);
  visit("session_file_key", settings.SessionFileKey);
  visit("master_key", settings.MasterKey);
  visit("move_scoring_host", settings.MoveScoring.Host);
  visit("move_scoring_key", settings.MoveScoring.Key);
  visit("deck_recommendation_host", settings.DeckRecommendation.Host);
  visit("deck_recommendation_key", settings.DeckRecommendation.Key);
  visit("word_search_url", settings.WordSearchUrl);
  visit("video_search_url", settings.VideoSearchUrl);
  visit("hash_tag_search_url", settings.HashTagSearchUrl);
  visit("film_folder", settings.FilmFolder);
  visit("community_domain", settings.CommunityDomain);
  visit("support_mail", settings.SupportMail);
  visit("feedback_mail", settings.FeedbackMail);
  visit("mock_folder", settings.MockFolder);
  visit("sdk_game_id", settings.Sdk.GameId);
  visit("sdk_common_key", settings.Sdk.CommonKey);
  visit("line_channel_id", settings.Sdk.LineChannelId);
  visit("google_client_id", settings.Sdk.GoogleClientId);
  visit("twitter_client_id", settings.Sdk.TwitterClientId);
  visit("twitter_host", settings.Sdk.TwitterHost);
  visit("twitter_api_host", settings.Sdk.TwitterApiHost);
  visit("facebook_host", settings.Sdk.FacebookHost);
  visit("line_host", settings.Sdk.LineHost);
  visit("attribution_app", settings.Attribution.AppToken);
  visit("attribution_tutorial_complete", settings.Attribution.TutorialComplete);
  visit("attribution_guide_complete_1", settings.Attribution.GuideComplete1);
  visit("attribution_guide_complete_2", settings.Attribution.GuideComplete2);
  visit("attribution_purchase_page_view", settings.Attribution.PurchasePageView);
  visit("attribution_purchase", settings.Attribution.Purchase);
  visit("attribution_rank_72", settings.Attribution.Rank72);
}

std::string ShortHash(std::string_view text) {
  constexpr std::size_t BYTES = 8;
  return ToHex(Sha256(text).substr(0, BYTES));
}

}  // namespace

ServerSettings ServerSettings::FromJson(const JsonNode& node) {
  ServerSettings settings;
  ForEachText(settings, [&](std::string_view key, std::string& text) { text = node[key].Value(); });
  settings.Env.Mode = AppModel::ParseEnum(node, "mode", AppMode::PRODUCT);
  settings.Env.ServerType = AppModel::ParseEnum(node, "server_type", ServerType::QA1);
  settings.PayloadMask = static_cast<std::uint8_t>(AppModel::ParseJSONValue(node, "payload_mask", 0));
  settings.Sdk.Mode = static_cast<SdkSettings::ServerMode>(AppModel::ParseJSONValue(node, "sdk_server_mode", 1));
  settings.Sdk.Payment = static_cast<SdkSettings::PaymentType>(AppModel::ParseJSONValue(node, "sdk_payment_type", 0));
  for (const std::string& key : {FromHex(settings.PayloadKey), FromHex(settings.SessionFileKey), settings.MasterKey}) {
    if (key.size() != 16) throw FormatError("A key of the server settings does not have 16 bytes");
  }
  return settings;
}

JsonNode ServerSettings::ToJson() const {
  JsonNode node = JsonNode::Object({{"mode", EnumName(Env.Mode)},
                                    {"server_type", EnumName(Env.ServerType)},
                                    {"payload_mask", int{PayloadMask}},
                                    {"sdk_server_mode", static_cast<int>(Sdk.Mode)},
                                    {"sdk_payment_type", static_cast<int>(Sdk.Payment)}});
  ForEachText(*this, [&](std::string_view key, const std::string& text) { node.Set(key, text); });
  return node;
}

std::string ServerSettings::Id() const {
  return ShortHash(Sdk.GameId + "/" + Sdk.CommonKey);
}

std::string ServerSettings::EarlierId() const {
  return ShortHash(PayloadCipher(PayloadKey, PayloadMask).Key());
}

}  // namespace game
