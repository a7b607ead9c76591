/*
 * Fills the shared StaticData from one JSON document in three passes: basics, then decorations,
 * then modes. Each pass writes straight into the live object, so the order decides what is already
 * new when a later reader raises an error. Parts of the document are not stored here but handed on
 * to registers such as IssueName, ModeRules and OfferManager. The passes that take `now` use it to
 * pick what is open at that moment; such choices stay fixed until the next document is registered.
 */
#include "game/services/data/static_data.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/loggers.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/cards/card_json.h"
#include "game/models/decks/mode_rules.h"
#include "game/services/app/application_settings.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/services/data/offer_manager.h"

namespace game {
namespace {

// ReadBasics walks this table and assigns every row on each load, so no text of an earlier
// document survives. A new text setting needs a std::string member and one row here; ExtraHP is no
// address but is read the same way.
constexpr std::pair<std::string_view, std::string StaticData::*> TEXTS[] = {
    {"store_url", &StaticData::StoreURL},
    {"how_to_update_url", &StaticData::HowToUpdateURL},
    {"google_play_development_service_store_url", &StaticData::GooglePlayDevelopmentServiceStoreURL},
    {"rule_url", &StaticData::RuleURL},
    {"law_url", &StaticData::LawURL},
    {"purchaselaw_url", &StaticData::PurchaseLawURL},
    {"pp_url", &StaticData::PrivacyPolicyURL},
    {"copyrights_url", &StaticData::CopyrightsURL},
    {"help_url", &StaticData::HelpURL},
    {"contact_url", &StaticData::ContactURL},
    {"chatbot_url", &StaticData::ChatBotURL},
    {"problem_report_url", &StaticData::ProblemReportURL},
    {"website_url", &StaticData::WebsiteURL},
    {"twitter_url", &StaticData::TwitterURL},
    {"line_url", &StaticData::LineURL},
    {"dalvenor_url", &StaticData::DalvenorURL},
    {"friend_incentive_url", &StaticData::FriendIncentiveURL},
    {"change_device_url_title", &StaticData::ChangeDeviceTitleURL},
    {"change_device_url_menu", &StaticData::ChangeDeviceMenuURL},
    {"classmatch_url", &StaticData::ClassMatchURL},
    {"glorymode_url", &StaticData::GloryModeURL},
    {"ikusa_url", &StaticData::IkusaRuleUrl},
    {"viewing_description_url", &StaticData::ViewingDescriptionURL},
    {"event_portal_url", &StaticData::EventPortalURL},
    {"tag_battle_search_url", &StaticData::TagBattleSearchURL},
    {"tag_battle_share_url", &StaticData::TagBattleShareURL},
    {"extrahp", &StaticData::ExtraHP},
};

// Each Record is built directly from its JsonNode by the range constructor of the vector, which
// also accepts explicit constructors. The order of the array is kept.
template <class Record>
std::vector<Record> ReadAll(const JsonNode& array) {
  return std::vector<Record>(array.Items().begin(), array.Items().end());
}

// The pattern's K stands for the zone within the text, so these times are brought to UTC here. One
// unreadable time discards the whole list: the error leaves before CpSchedules is assigned.
std::vector<BattleCampaignSchedule> ReadCampaigns(const JsonNode& array) {
  const auto read = [](const JsonNode& text) {
    if (const auto time = DateTime::Parse(text.Value(), "yyyy-MM-dd HH:mm K")) return time->ToUtc();
    throw FormatError("A campaign has an unreadable time: " + std::string(text.Value()));
  };
  std::vector<BattleCampaignSchedule> schedules;
  for (const JsonNode& item : array.Items())
    schedules.push_back({std::string(item["cp"].Value()), read(item["from"]), read(item["to"])});
  return schedules;
}

// Seconds below a minute with one decimal: "30.0".
std::optional<TimeSpan> ReadTimeout(const JsonNode& node) {
  if (node == nullptr) return std::nullopt;
  const std::string_view text = node.Value();
  // The length is tested first, because size() - 2 would wrap around for a shorter text. The first
  // character that is no digit must be the point just before the last place: index 2 in "30.0",
  // index 1 in "5.0".
  const bool isWellFormed = (text.size() == 3 || text.size() == 4) &&
                            text.find_first_not_of("0123456789") == text.size() - 2 && text[text.size() - 2] == '.';
  // Without its point "30.0" becomes 300 tenths, so no floating point is involved. A malformed
  // text becomes -1 and fails the same range test: "59.9" gives 599 and passes, "60.0" gives 600
  // and raises the error.
  const int tenths = isWellFormed ? ReadNumber<int>(Replace(text, ".", "")) : -1;
  if (tenths < 0 || tenths >= 600)
    throw FormatError("The time-out of the royal battle is unreadable: " + std::string(text));
  return TimeSpan{TimeSpan::ticksPerSecond / 10 * tenths};
}

// None of these can fail, so that the way to the store is known whatever else the document holds.
void ReadBasics(StaticData& data, const JsonNode& document) {
  data.API = APISetting(document);
  data.Asset = AssetSetting(document);
  for (const auto& [key, member] : TEXTS) data.*member = document[key].Value();
  if (data.DalvenorURL.empty()) data.DalvenorURL = document["halvix_url"].Value();  // its other name
  data.AndroidAccountDeleteUrl = TextIfSent(document["android_account_delete_url"]);
  data.BoardLastModified = JsonNodeUtils::ToValue(document["board_last_modified"], 0.0);
  data.ExistanceConfirmingVersion = JsonNodeUtils::ToValue(document["existance_confirming_version"], 0);
  data.DebugModeEnabled = CardFlag(document["debug_mode"]);
  // Only the exact text "true" switches this on.
  data.UseCache = document["use_cache"].Value() == "true";
  data.ReferenceMaintenance = MaintenanceStatus(document["reference_maintenance"]);

  data.OpeningMovieBlackList = SystemInfoModel(document["opening_movie_black_list"]);
  data.IgnoreBattleProfileCard = SystemInfoModel(document["ignore_battle_profile_card"]);
  data.OpeningMovieReopenProcessList = SystemInfoModel(document["opening_movie_reopen_process_list"]);
  IssueName::Register(document["issue_card_name_card_ids"], document["issue_actor_names"]);
  NoFuriganaCardIds::Register(document["no_furigana_card_ids"]);
  TitleHangTracker::Register(document["track_uid"]);
}

// The title and the special banks are chosen for `now` and stay chosen. The other blocks keep
// their periods and are asked later with a time of their own.
void ReadDecorations(StaticData& data, const JsonNode& document, double now) {
  data.News = NewsSetting(document["news"]);
  data.TitleSetting = TitleSettingModel::InForce(document["titles"], now);
  data.TitleBanner = TitleBannerSetting(document["banner"]);
  data.TitleCall = TitleCallSetting(document["title_calls"]);
  data.HomeSetting = HomeSetting(document);
  data.TapSESettings = TapSESettings(document["tap_se_setting"]);
  data.CorvaneCh = CorvaneChSetting(document);
  data.SpecialBanks = OpenSpecialBanks(document["special_banks"], now);
  data.MenuTopBannerList = document["menu_banner"];
  MenuHighlightScheduler::Update(document["menu_highlight"]);
  data.GuideClearMessages = ReadAll<GuideClearMessageModel>(document["guide_clear_messages"]);
  // The list of devices is consulted once, here, by model alone; the event movie keeps just the
  // answer.
  data.EventMovie =
      EventMovieSetting(document["event_movie"], SystemInfoModel(document["event_movie_black_list"]).Contains());
}

void ReadModes(StaticData& data, const JsonNode& document, double now) {
  const JsonNode& custom = document["custom_battle"];
  data.CustomBattle = {std::string(custom["share_url"].Value()), std::string(custom["description_url"].Value())};
  data.PracticeBattle = ReadPracticeBoards(document["practice_battle_board"]);
  data.Gacha = GachaSetting(document);
  data.IkusaSetting = document["ikusa_setting"];
  ModeRules::SetRequiredSeasonCards(SeasonCardIds(document));
  // During playback these three registers are not touched, so what they held before stays in
  // force.
  if (!ApplicationSettings::IsGameModePlayback()) {
    SkarvelSetting::Register(document["skarvel"], now);
    RoyalBattleSetting::Register(document["royal_battle"], now);
    GloryModeSetting::Register(document["glory_mode"], now);
  }
  OfferManager::RegisterOfferWalls(document["offer_card"]);
  // A document without this key keeps the earlier campaigns, and the same goes for the
  // collaboration below. To end them the server has to send an empty array. The time-out, by
  // contrast, is assigned each time and becomes empty when its key is missing.
  if (document.Has("cp_schedule")) data.CpSchedules = ReadCampaigns(document["cp_schedule"]);
  if (document.Has("collabo_setting")) data.CollaboSettings.emplace(document["collabo_setting"]);
  data.RoyalbattleEstablishmentTimeoutSeconds = ReadTimeout(document["royalbattle_establishment_timeout"]);
  data.PvPBattleMissionCampaigns = ReadAll<CampaignMessageModel>(document["pvp_battle_mission_cp"]);
  data.CollaboCardIds = TextsOfArray(document["collabo_card_ids"]);
}

}  // namespace

StaticData& StaticData::Instance() {
  return LoopState<StaticData>();
}

// There is no working copy to fall back on. A time-out of "60.0", for instance, raises its error
// in the third pass, when the new addresses, titles and gacha settings are already in place but
// the mission campaigns and CollaboCardIds are still the old ones.
void StaticData::RegisterStaticData(const JsonNode& document, double now) {
  ReadBasics(Instance(), document);
  ReadDecorations(Instance(), document, now);
  ReadModes(Instance(), document, now);
}

}  // namespace game
