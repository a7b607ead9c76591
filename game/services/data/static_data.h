// The settings that the server sends at the start, in one JSON document, and again when they have changed.
//
//   StaticData::RegisterStaticData(document, APIClock::Now());
//   std::string sound = StaticData::Instance().TapSESettings.DrawSE(APIClock::Now());
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/definitions/app/feature_status.h"
#include "game/models/gacha/gacha_setting.h"
#include "game/services/data/static_settings.h"

namespace game {

struct StaticData {
  static StaticData& Instance();
  // Replaces what the document tells about, also the rules of the modes (mode_rules.h) and the menus' highlights. `now`
  // is the server's time. A value that cannot be read raises its error; what comes after it stays as it was.
  static void RegisterStaticData(const JsonNode& document, double now);

  APISetting API;
  AssetSetting Asset;
  double BoardLastModified = 0;
  int ExistanceConfirmingVersion = 0;
  bool DebugModeEnabled = false;  // alerts add technical detail
  bool UseCache = false;          // the login may take the player's cards from files
  MaintenanceStatus ReferenceMaintenance;

  // --- What decorates the title and the home

  TitleSettingModel TitleSetting;  // in force when the document came
  TitleBannerSetting TitleBanner;
  TitleCallSetting TitleCall;
  game::TapSESettings TapSESettings;
  game::HomeSetting HomeSetting;
  std::vector<std::string> SpecialBanks;  // audio banks that were open when the document came
  NewsSetting News;
  CorvaneChSetting CorvaneCh;
  EventMovieSetting EventMovie;
  JsonNode MenuTopBannerList;  // {"guide":[...], "website":{...}}
  std::vector<GuideClearMessageModel> GuideClearMessages;

  // --- Modes and events

  CustomBattleSetting CustomBattle;
  PracticeBoards PracticeBattle;
  GachaSetting Gacha;
  JsonNode IkusaSetting;  // the special rule of the class match, as IkusaSettingModel reads it
  std::string ExtraHP;    // the handicap of online battles
  std::optional<TimeSpan> RoyalbattleEstablishmentTimeoutSeconds;
  std::vector<BattleCampaignSchedule> CpSchedules;
  std::vector<CampaignMessageModel> PvPBattleMissionCampaigns;
  std::optional<game::CollaboSettings> CollaboSettings;
  std::vector<std::string> CollaboCardIds;

  // --- Devices that need care

  SystemInfoModel OpeningMovieBlackList, IgnoreBattleProfileCard, OpeningMovieReopenProcessList;

  // --- Pages

  std::string StoreURL, HowToUpdateURL, GooglePlayDevelopmentServiceStoreURL;
  std::string RuleURL, LawURL, PurchaseLawURL, PrivacyPolicyURL, CopyrightsURL;
  std::string HelpURL, ContactURL, ChatBotURL, ProblemReportURL;
  std::string WebsiteURL, TwitterURL, LineURL, DalvenorURL, FriendIncentiveURL;
  std::string ChangeDeviceTitleURL, ChangeDeviceMenuURL;
  std::string ClassMatchURL, GloryModeURL, IkusaRuleUrl, ViewingDescriptionURL, EventPortalURL;
  std::string TagBattleSearchURL, TagBattleShareURL;
  std::optional<std::string> AndroidAccountDeleteUrl;
};

}  // namespace game
