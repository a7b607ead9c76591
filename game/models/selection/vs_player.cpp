/*
 * Holds the versus menu: the base class reads its eight categories, and this class adds the order
 * of their buttons and the campaigns that run in them. After the base has built the categories,
 * the constructor fills in the cup and colosseum records from the battles active at that time.
 * Meta reaches a mode's record by a cast that throws std::bad_cast if the record is of another
 * type. Campaigns are stored whole and filtered by the time passed to each getter, which returns
 * banners or just their texts.
 */
#include "game/models/selection/vs_player.h"

#include <algorithm>

#include "game/models/modes/colosseum.h"
#include "game/models/modes/cup.h"
#include "game/models/modes/skarvel.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

template <class Campaign>
void AddUsableBanners(std::vector<BannerModel>& banners, const std::vector<Campaign>& campaigns, double now) {
  for (const Campaign& campaign : campaigns) {
    if (campaign.Usable(now)) banners.push_back(campaign.GetBannerModel());
  }
}

// Keeps the banners' order and leaves out those without a description, so the result may be
// shorter than the input.
std::vector<std::string> BannerDescriptions(const std::vector<BannerModel>& banners) {
  std::vector<std::string> texts;
  for (const BannerModel& banner : banners) {
    if (!banner.Description.empty()) texts.push_back(banner.Description);
  }
  return texts;
}

}  // namespace

VsPlayerModel::VsPlayerModel(const JsonNode& node, const RewardReader& reader)
    : AbstractVsModel(node, reader,
                      {BattleCategory::PRACTICE, BattleCategory::CLASS_MATCH, BattleCategory::CUP,
                       BattleCategory::COLOSSEUM, BattleCategory::CUSTOM_BATTLE, BattleCategory::SKARVEL,
                       BattleCategory::VIEWING, BattleCategory::ROYAL_BATTLE},
                      {BattleCategory::COLOSSEUM, BattleCategory::CUP}),
      kestrovanCampaigns_(node["kestrovan_pvp_cp"]),
      letsKestrovaCampaigns_(ReadRecords<LetsKestrovaCpModel>(node["lets_kestrova_cp"])),
      customBattleEvents_(ReadRecords<CustomBattleEventTagModel>(node["custom_battle_event_tag"])),
      customBattleCreateEvents_(ReadRecords<CustomBattleCreateEventModel>(node["custom_battle_create_event"])) {
  using enum BattleCategory;
  // These lookups need the categories that the base constructor has built, so CUP and COLOSSEUM
  // must stay in its list.
  const auto cups = GetCategoryInfoAt(CUP)->GetActiveBattleList(reader.Now);
  // With no active cup, TargetBattle is left as it was.
  if (!cups.empty()) Meta<CupMetaModel>(CUP).TargetBattle = cups.front();
  const auto colosseums = GetCategoryInfoAt(COLOSSEUM)->GetActiveBattleList<ColosseumAreaModel>(reader.Now);
  // One active colosseum with IsTavelab is enough; with none active the flag becomes false.
  Meta<ColosseumMetaModel>(COLOSSEUM).IsTavelab = std::ranges::any_of(colosseums, &ColosseumAreaModel::IsTavelab);
}

std::vector<BattleCategory> VsPlayerModel::GetCategoryPriorities() const {
  using enum BattleCategory;
  std::vector order = {CLASS_MATCH, COLOSSEUM, ROYAL_BATTLE, CUP, CUSTOM_BATTLE, VIEWING, PRACTICE};
  if (!Meta<RoyalBattleMetaModel>(ROYAL_BATTLE).ScheduleExists()) std::erase(order, ROYAL_BATTLE);
  // The championship leads the list during its main race and closes it otherwise. This place is
  // only a starting point, since the sort below can still move it.
  order.insert(Meta<SkarvelMetaModel>(SKARVEL).IsSkarvelMainRace() ? order.begin() : order.end(), SKARVEL);
  // The key is 0 for open, 1 for an entry rule, 2 for a cup that is not open and 3 for locked.
  // LOCKED is tested first, so a locked cup gets 3, not 2. The sort is stable, so the order above
  // holds among equal keys: if only CLASS_MATCH has a rule, it moves behind all the others with
  // key 0.
  std::ranges::stable_sort(order, {}, [this](BattleCategory category) {
    if (Meta(category).Flag == BattleFlag::LOCKED) return 3;
    if (category == CUP && !Meta<CupMetaModel>(CUP).IsCupOpen) return 2;
    // The conversion to int is needed because every return of the lambda must have the same type.
    return int{Meta(category).RecommendEntryRule.HasRule()};
  });
  return order;
}

bool VsPlayerModel::IsExpired(double now) const {
  return Meta<SkarvelMetaModel>(BattleCategory::SKARVEL).IsExpired(now);
}

std::vector<BannerModel> VsPlayerModel::GetPvPCampaignBanners(double now) const {
  std::vector<BannerModel> banners;
  // At most one campaign of this list is shown, and a null pointer means that none is usable now.
  if (const auto* campaign = kestrovanCampaigns_.GetUsableCampaign(now)) banners.push_back(campaign->GetBannerModel());
  AddUsableBanners(banners, letsKestrovaCampaigns_, now);
  return banners;
}

std::vector<std::string> VsPlayerModel::GetPvPCampaignMessages(double now) const {
  std::vector<BannerModel> campaigns = GetPvPCampaignBanners(now);
  // Mission campaigns add their texts here but are absent from GetPvPCampaignBanners. They are set
  // separately through SetMissionCampaigns, and until then contribute nothing.
  for (const BannerModel& campaign : missionCampaigns_) {
    if (IDurationableEx::IsDuration(campaign, now)) campaigns.push_back(campaign);
  }
  return BannerDescriptions(campaigns);
}

std::vector<BannerModel> VsPlayerModel::GetCustomBattleEvents(double now, BattleScheduleTerm toTerm) const {
  std::vector<BannerModel> banners;
  AddUsableBanners(banners, customBattleEvents_, now);
  for (const CustomBattleCreateEventModel& event : customBattleCreateEvents_) {
    if (auto banner = event.GetBanner(now, toTerm)) banners.push_back(std::move(*banner));
  }
  return banners;
}

std::vector<BannerModel> VsPlayerModel::GetCustomBattleBanners(double now) const {
  std::vector<BannerModel> banners = GetCustomBattleEvents(now, BattleScheduleTerm::RESULT);
  // A banner without an image address cannot be shown as a picture, but its description can still
  // appear through GetCustomBattleMessages.
  std::erase_if(banners, [](const BannerModel& banner) { return banner.BannerUrl.empty(); });
  return banners;
}

std::vector<std::string> VsPlayerModel::GetCustomBattleMessages(double now) const {
  // Asks for the term EVENT where the banners ask for RESULT, so the two lists can differ at the
  // same moment.
  return BannerDescriptions(GetCustomBattleEvents(now, BattleScheduleTerm::EVENT));
}

}  // namespace game
