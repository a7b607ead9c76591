// The names of the sounds that the program plays by itself. Which bank holds each, the content says.
#pragma once

#include <string>
#include <string_view>

#include "game/base/names.h"

namespace game {

namespace SE {

using Name = std::string_view;

// clang-format off
// Taps, dialogs, shop
inline constexpr Name TAP_SUBMIT = "sfx_sys001", TAP_UNSELECTABLE = "sfx_sys003", TAP_CANCEL = "sfx_sys004",
    DIALOG = "sfx_sys005", PAGING = "sfx_sys006", EXP = "sfx_sys007", PURCHASE = "sfx_sys008", SOLD = "sfx_sys009",
    REQUIRED = "sfx_sys010", CHAT = "sfx_sys048", PvP = "sfx_sys049", COMMON_1 = "sfx_sys060_s",
    MISSION_ALERT = "sfx_sys075_s", TOP_SUMMON = "sfx_sys076_s", TOPBANNER_OPEN = "sfx_sys057_s",
    TOPBANNER_CLOSE = "sfx_sys058_s", TOPBANNER_EYES = "sfx_sys059_s";
// Gacha machine
inline constexpr Name GACHA_INSERT_5 = "sfx_sys011", GACHA_ENV_NOISE = "sfx_sys013", GACHA_ENV_LEVER = "sfx_sys014",
    GACHA_ENV_PULSE = "sfx_sys017", GACHA_ENV_STEAM = "sfx_sys018", GACHA_ENV_BELT = "sfx_sys021",
    GACHA_ENV_COUNTER = "sfx_sys022", GACHA_COLOR_TRANS_NONE = "sfx_sys042", GACHA_COLOR_COPER_SILVER = "sfx_sys043",
    GACHA_COLOR_SILVER_GOLD = "sfx_sys044", GACHA_COLOR_SILVER_GOLD2 = "sfx_sys045", GACHA_WHITE_OUT = "sfx_sys046",
    GACHA_TURN_ON = "sfx_sys047";
// Bingo gacha
inline constexpr Name GACHA_BINGO_CURSOR = "sfx_sys070", GACHA_BINGO_GET = "sfx_sys071_s",
    GACHA_BINGO_REACH = "sfx_sys072_s", GACHA_BINGO_BINGO = "sfx_sys073_s", GACHA_BINGO_CHECKED = "sfx_sys074_s";
// Tap-mash gacha
inline constexpr Name MASHGACHA_COUNTDOWN = "sfx_sys077_s", MASHGACHA_TAP = "sfx_sys098",
    MASHGACHA_FIREFLOWER_TAP = "sfx_sys096_s", MASHGACHA_RAINBOW_NUMBER = "sfx_sys097_s",
    MASHGACHA_FINISH = "sfx_sys080_s", MASHGACHA_RESULT = "sfx_sys081_s", MASHGACHA_RESULT_NUMBER = "sfx_sys082_s";
// Timer gacha
inline constexpr Name TIMERGACHA_SHUTTER_OPEN = "sfx_sys096", TIMERGACHA_SHUTTER_CLOSE = "sfx_sys097",
    TIMERGACHA_JAMMINGCHARA = "sfx_sys085", TIMERGACHA_STOP = "sfx_sys086", TIMERGACHA_FINISH = "sfx_sys087_s",
    TIMERGACHA_RESULT = "sfx_sys088_s", TIMERGACHA_CHARA_FALL = "sfx_sys098_s", TIMERGACHA_JUST_STAMP = "sfx_sys094",
    TIMERGACHA_JUST_RESULT = "sfx_sys095_s";
// Card growth
inline constexpr Name UPGRADE_SUCCESS = "sfx_sys029", UPGRADE_SUCCESS_BETTER = "sfx_sys030",
    UPGRADE_SUCCESS_GREAT = "sfx_sys031", UPGRADE_SUCCESS_EXCELLENT = "sfx_sys032", EVO_IN_ITEMS = "sfx_sys033",
    EVO_OUT_ITEMS = "sfx_sys034", CHARA_GET = "sfx_sys035", POWERUP_BASE_CARD = "sfx_sys037",
    POWERUP_MATERIAL_CARDS = "sfx_sys038", POWERUP_LIGHT = "sfx_sys039", POWERUP_LEVEL_UP_PROGRESS = "sfx_sys040",
    POWERUP_SKILL_UP_TITLE = "sfx_sys041";
// Colosseum
inline constexpr Name COLOSSEUM_WIN = "sfx_sys061_s", COLOSSEUM_GOT1 = "sfx_sys062_s",
    COLOSSEUM_GOT2 = "sfx_sys063_s", COLOSSEUM_ALREADYGOTTEN = "sfx_sys064_s", COLOSSEUM_BORDER = "sfx_sys065_s";
// Navigator panels
inline constexpr Name DOVUR_WELCOME_PLATE = "sfx_sys066_s", DOVUR_REWARD_ALERT = "sfx_sys067_s",
    DOVUR_MISSION_HIGHLIGHT = "sfx_sys068_s", DOVUR_MISSION_ALL_CLEAR = "sfx_sys069_s",
    DOVUR_MISSION_PLATE = "sfx_sys066_2";
// Class match
inline constexpr Name CLASSMATCH_GOTSTAR = "sfx_sys051_s", CLASSMATCH_COUNTUP = "sfx_sys052",
    CLASSMATCH_CLASSUP = "sfx_sys053_s", CLASSMATCH_GOTPROOF = "sfx_sys054_s", CLASSMATCH_LOSTSTAR = "sfx_sys055",
    CLASSMATCH_CLASSDOWN = "sfx_sys056_s";
// Short music effects
inline constexpr Name TITLE = "sfx_me001", LOSE = "sfx_me002", BOSS_WARNING = "sfx_me003", DIAGNOSIS = "sfx_me004",
    EXTRA_BATTLE = "sfx_me005_s";
// Battle board
inline constexpr Name PIECE_ENTRY = "sfx_btl001", PIECE_SELECT = "sfx_btl002", PIECE_PLACE = "sfx_btl003",
    PIECE_FLIP = "sfx_btl004", PIECE_ENTRY_STARTUP = "sfx_btl016", DISAPPEAR_PIECE = "sfx_btl035",
    YOUR_TURN = "sfx_btl049", CELL_POSITIVE = "sfx_btl031", CELL_NEGATIVE = "sfx_btl032",
    FIRST_CLEAR_REWARD = "sfx_btl034";
// Battle characters and HP
inline constexpr Name CHARA_SUBSTANCE = "sfx_btl005", CHARA_SUBSTANCE2 = "sfx_btl017", CHARA_SHOOT_L = "sfx_btl006_l",
    CHARA_SHOOT_M = "sfx_btl006_m", CHARA_SHOOT_S = "sfx_btl006_s", HP_NORMAL = "sfx_btl007",
    HP_SPECIAL = "sfx_btl065", HP_COUNTER = "sfx_btl066", HP_FIRE = "sfx_btl067", HP_THUNDERBOLT = "sfx_btl068";
// Battle skills and statuses
inline constexpr Name SKILL = "sfx_btl011", HEAL = "sfx_btl012", SKILL_PROTECTION = "sfx_btl013",
    INCREASE = "sfx_btl014", DECREASE = "sfx_btl036", POISON = "sfx_btl018", BREAK = "sfx_btl019",
    SET_TRAP = "sfx_btl022", FIRE_TRAP = "sfx_btl023", AURA = "sfx_btl024", AVOID = "sfx_btl025", LOCK = "sfx_btl026",
    RESIST_HP1 = "sfx_btl027", EXPAND_HP = "sfx_btl028", DRAIN = "sfx_btl029", SKILL_CC = "sfx_btl037",
    SKILL_DISENABLE = "sfx_btl038", UNDEAD_EXCHANGE = "sfx_btl039", PENETRATE = "sfx_btl040", SUMMON = "sfx_btl041",
    SACRIFICE = "sfx_btl042", CLOCKBOMB_FIRE = "sfx_btl043", CLOCKBOMB_EXEC = "sfx_btl044",
    CONFUSION_EXEC = "sfx_btl045", CONFUSION_ROULETTE = "sfx_btl046", CHARGE = "sfx_btl047",
    CHARGE_MAX = "sfx_btl048", CURSE = "sfx_btl050", CURSE_STAY = "sfx_btl051", CURSE_MORE = "sfx_btl052",
    HASTE_DELAY = "sfx_btl053_", SWAP_EXCLAMATION = "sfx_btl053", SWAP_TRAIL_START = "sfx_btl054",
    SWAP_TRAIL_END = "sfx_btl055", FIRE_WALL = "sfx_btl056", VANISH_INVOKE = "sfx_btl057", VANISH = "sfx_btl058",
    ICE = "sfx_btl059", REPAIR = "sfx_btl060", REVIVAL = "sfx_btl061", WEDGE_GENERATE = "sfx_btl062",
    WEDGE_CONSUME = "sfx_btl063", METAMORPHOSIS = "sfx_btl064", WAVE = "sfx_btl069", MANA_UP = "sfx_btl070",
    MANA_DOWN = "sfx_btl071", INSIDE_DF = "sfx_btl072", OUTSIDE_DF = "sfx_btl073", DRAGON_SCALE = "sfx_btl077";
// First-play battle
inline constexpr Name FIRST_BATTLE_VOICE1 = "sfx_btl1000", FIRST_BATTLE_VOICE2 = "sfx_btl1001",
    FIRST_BATTLE_ON_DECK = "g809b_onDeck2", FIRST_BATTLE_LAST_SHOOT = "g809b_onBoard";
// clang-format on

// The sound of a tap on a selection: events have their own.
std::string TAP_SELECT();
// Counts below 1 are taken as 1 and those above 4 as 4, so there is a name for whatever number
// comes in: 3 gives "sfx_btl010_03", and 7 gives "sfx_btl010_04". A fifth sound needs both a
// longer table and a higher upper limit in the clamp.
Name GetComboSE(int count);       // of so many skills at once
// Works like GetComboSE with the limits 1 and 10: 12 pieces give "sfx_btl030_10". Zero pieces give
// "sfx_btl030_01" and not an empty name, so a caller that wants silence for zero has to see to
// that before it asks.
Name GetPieceCountSE(int count);  // of the pieces counted at the end

}  // namespace SE

namespace Jingle {

// CanLoop refuses this one. Its table refers to the constant and not to the text, so a new value
// here is followed there without another edit.
inline constexpr std::string_view BATTLE_WIN = "jingle001";
// The one jingle of this namespace that is not in the table of CanLoop, which therefore answers
// true for "jingle002".
inline constexpr std::string_view STAGE_CLEAR = "jingle002";
// Refused by CanLoop, as BATTLE_WIN is.
inline constexpr std::string_view GAMEOVER = "jingle003";
// Listed in the table of CanLoop, so a loop is refused.
inline constexpr std::string_view RANKUP = "jingle004";
// CanLoop answers false for it, although it belongs to no battle.
inline constexpr std::string_view OPENING_END = "jingle005";
// Also in the table of CanLoop, and so not to be repeated.
inline constexpr std::string_view EVO_SUCCESS = "jingle006";
// The last of the six names that CanLoop refuses.
inline constexpr std::string_view TITLECALL = "jingle007";

// Compares the whole name, letter by letter, with a list of exceptions. A name that is not in the
// list may loop, and that includes an empty or unknown one: "jingle001" gives false, while
// "jingle002" and "jingle001_s" give true. A new jingle that must play just once has to be added
// to the list in the source file, as declaring it here is not enough.
bool CanLoop(std::string_view eventName);

}  // namespace Jingle

// Voices that answer in the character diagnosis.
namespace Diagnosis {

// Says nothing of who speaks: the character comes separately, from GetCharaId.
inline constexpr std::string_view SELECT = "select";
// Like SELECT it holds no character, so the same word serves whichever id the diagnosis has given.
inline constexpr std::string_view DECISION = "decision";

// Results are counted from 1 to 9, and the table from 0: 1 gives "g714", 9 gives "d717", while 0,
// -1 and 10 give the empty view. Unlike the counts of the sound effects, an id out of range is not
// pulled to the nearest entry, since that would name the wrong character. Test for empty before a
// name is built from the result. The view points to a literal, so it stays valid as long as the
// program runs.
std::string_view GetCharaId(int resultId);  // empty for an unknown result

}  // namespace Diagnosis
}  // namespace game
