// The artwork of the vector screens: which bundle and file each feature has, and the clips made from them.
//
//   artwork_ = LinkageSWF::HoldSwfs({LinkageSWF::DECK, LinkageSWF::COMMON_ICON});
//   co_yield artwork_;
//   auto plate = LinkageSWF::CreateMovieClip(LinkageSWF::DECK, "NamePlate");
//   ...
//   artwork_ = nullptr;  // gives back what it has taken, also in the middle of the load
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/movie_clip.h"
#include "game/base/names.h"

namespace game {
class AssetBundleSearchAssetOperation;  // whoever waits for them includes asset_bundle_manager.h
class AssetBundleSearchAssetsOperation;
}  // namespace game

namespace game::LinkageSWF {

// Those below are the ones that the content server has always had. A new feature declares its own in its own folder.
struct Entry {
  std::string_view folder, file;  // below "swf/", and without its ending
  bool operator==(const Entry&) const = default;
};

inline constexpr Entry COMMON_CAMPAIGN{"common", "campaign"};
inline constexpr Entry COMMON_SKILL_ICON{"common", "skillIcon_1_12_0"};
inline constexpr Entry COMMON_NUMBER{"common", "numbers_1_13_0"};
inline constexpr Entry COMMON_SKILL{"common", "skill"};
inline constexpr Entry COMMON_ICON{"common", "icon"};
inline constexpr Entry COMMON_PARTICLES{"common", "particles"};
inline constexpr Entry COMMON_DOVUR_NAV{"common", "dovur_nav_1_10_0"};
inline constexpr Entry COMMON_SELECT_MENU{"common", "select_menu"};
inline constexpr Entry COMMON_CLASSMATCH_TEXT{"common", "classmatch_text"};
inline constexpr Entry COMMON_STAMP_UI{"common", "stampUI"};
inline constexpr Entry COMMON_CARDTYPE{"common", "cardtype"};
inline constexpr Entry COMMON_SEASONMATCH_PLATE_L{"common", "seasonmatch_plate_l"};
inline constexpr Entry COMMON_SEASONMATCH_PLATE_M{"common", "seasonmatch_plate_m"};
inline constexpr Entry COMMON_SEASONMATCH_PLATE_S{"common", "seasonmatch_plate_s"};
inline constexpr Entry COMMON_LABEL_BUTTON{"common", "label_button"};
inline constexpr Entry TAG_ACHIEVEMENT{"common", "tag_achievement"};

inline constexpr Entry EMBED_ASSETS{"embed", "assets"};
inline constexpr Entry EMBED_DOWNLOAD_HINT{"embed", "downloadAndHint"};
inline constexpr Entry EMBED_NUMBERS{"embed", "numbers"};

inline constexpr Entry MAIN_PIECE{"main", "main_piece"};
inline constexpr Entry TUTORIAL{"main", "tutorial"};
inline constexpr Entry CHARACTER{"main", "character_display"};
inline constexpr Entry LOGIN_BONUS{"main", "login_bonus_b"};
inline constexpr Entry DECK{"main", "deck_1_13_0"};
inline constexpr Entry DECK_RECOMMEND{"main", "deck_recommend"};
inline constexpr Entry PVP_READY{"main", "pvpready_b"};
inline constexpr Entry CARD_POWERUP{"main", "card_powerup_1_18_0"};
inline constexpr Entry CARD_EVOLVE{"main", "card_evolve_1_18_0"};
inline constexpr Entry CARD_TRIBE_CELL{"main", "card_tribe_cell_1_18_0"};
inline constexpr Entry EVO_ITEM_BOX{"main", "evo_item_box"};
inline constexpr Entry CARD_DETAIL{"main", "card_detail_2_12_1"};
inline constexpr Entry FRIEND{"main", "friend_1_17_0"};
inline constexpr Entry BATTLE_COMMON{"main", "battle_common"};
inline constexpr Entry COLOSSEUM{"main", "colosseum"};
inline constexpr Entry TAG_CHALLENGE{"main", "tag_challenge"};
inline constexpr Entry COLOSSEUM_RENTAL{"main", "colosseum_rental"};
inline constexpr Entry PVP_BATTLE{"main", "pvpbattle_1_15_0"};
inline constexpr Entry MAIN_ASSETS{"main", "main_assets_b"};
inline constexpr Entry CUP{"main", "cup"};
inline constexpr Entry TOWER{"main", "tower"};
inline constexpr Entry PURCHASE{"main", "purchase_b"};
inline constexpr Entry GACHA{"main", "gacha_b"};
inline constexpr Entry GACHA_BINGO{"main", "gacha_bingo"};
inline constexpr Entry GACHA_TICKET{"main", "gacha_ticket"};
inline constexpr Entry SHOP{"main", "shop_1_16_0"};
inline constexpr Entry CARD_BOX{"main", "card_box_1_13_0"};
inline constexpr Entry MISSION{"main", "mission_b"};
inline constexpr Entry MISSION_PROGRESS{"main", "mission_progress"};
inline constexpr Entry GIFTBOX{"main", "giftbox"};
inline constexpr Entry STOCKDECK{"main", "stockdeck"};
inline constexpr Entry CLASSMATCH{"main", "classmatch_1_18_0"};
inline constexpr Entry RANKING{"main", "ranking"};
inline constexpr Entry HELPER{"main", "helper"};
inline constexpr Entry VS_TOP{"main", "vs_top"};
inline constexpr Entry STAMP_BOX{"main", "stamp_box"};
inline constexpr Entry FAVORITE_SELECTION{"main", "favorite_selection"};
inline constexpr Entry EVENT_NOTIFICATION{"main", "event_notification"};
inline constexpr Entry CUSTOM_BATTLE_TOP{"main", "custom_battle_top"};
inline constexpr Entry CUSTOM_BATTLE_DETAIL{"main", "custom_battle_detail"};
inline constexpr Entry CUSTOM_BATTLE_ACHIEVEMENT{"main", "custom_battle_achievement"};
inline constexpr Entry CARD_BANK{"main", "card_bank"};
inline constexpr Entry OFFER{"main", "offer"};
inline constexpr Entry SKILLBADGE{"main", "skillbadge"};
inline constexpr Entry SKARVEL{"main", "skarvel"};
inline constexpr Entry SKARVEL_RESULT{"main", "skarvel_result"};
inline constexpr Entry SKARVEL_ALERT{"main", "skarvel_alert"};
inline constexpr Entry SEASONMATCH_INFO_PLATE{"main", "seasonmatch_info_plate"};
inline constexpr Entry PROFILE{"main", "profile"};
inline constexpr Entry TAG_CELL{"main", "tag_cell"};
inline constexpr Entry TAG_DETAIL{"main", "tag_detail"};
inline constexpr Entry DECK_DATABASE{"main", "deck_database"};
inline constexpr Entry TAG_COLOSSEUM_SEARCH_TOP{"main", "tag_colosseum_search_top"};
inline constexpr Entry TAG_COLOSSEUM_INVITE{"main", "tag_colosseum_invite"};
inline constexpr Entry UI_COMMON{"main", "ui_common"};
inline constexpr Entry ROYAL_BATTLE_DETAIL{"main", "royal_battle_detail"};
inline constexpr Entry ROYAL_BATTLE_GAME_READY{"main", "royal_battle_game_ready"};
inline constexpr Entry ROYAL_BATTLE_RESULT{"main", "royal_battle_result"};
inline constexpr Entry STOCK_CHALLENGE{"main", "royal_battle_stock_challenge"};

inline constexpr Entry BATTLE_UI_COMMON{"battle", "battleUI_common"};
inline constexpr Entry BATTLE_EFFECT{"battle", "battle_effect_1_15_0"};
inline constexpr Entry BATTLE_PVP{"battle", "pvp"};
inline constexpr Entry BATTLE_START{"battle", "battleStart"};
inline constexpr Entry BATTLE_CLEAR{"battle", "battleClear"};

std::string GetSwfBundleName(const Entry& entry);  // with the variant for this device

// Loads them and keeps them as long as the operation is held: what a screen does with its artwork.
std::shared_ptr<AssetBundleSearchAssetsOperation> HoldSwfs(const std::vector<Entry>& entries);
// Each keeps one use of its bundle, which UnloadSwf gives back.
std::shared_ptr<AssetBundleSearchAssetOperation> LoadSwf(const Entry& entry);
std::shared_ptr<AssetBundleSearchAssetsOperation> LoadSwfs(const std::vector<Entry>& entries);
void UnloadSwf(const Entry& entry, bool forced = false, bool unloadAllLoadedObjects = false);
void UnloadSwfs(const std::vector<Entry>& entries);
void ForceUnloadSwfs(const std::vector<Entry>& entries);  // whatever others still use

bool IsLoadedSwf(const Entry& entry);

// Null while the artwork is not loaded. A damaged file of it raises a BundleError; it has left the cache by then.
std::shared_ptr<MovieClip> CreateMovieClip(const Entry& entry, std::string_view linkageName);
std::shared_ptr<Scale9MovieClip> CreateScale9MovieClip(const Entry& entry, std::string_view linkageName);
std::shared_ptr<MovieClip> CreateRect(float alpha = 1);
std::shared_ptr<MovieClip> CreateRect(float width, float height, const Color& color);

}  // namespace game::LinkageSWF
