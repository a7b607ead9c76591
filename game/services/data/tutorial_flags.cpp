/*
 * Reads one-digit progress values out of the logged-in player's TutorialStatus and defines the
 * constants that name the digits. The flags hold no progress themselves: their tests go through
 * GetValue, so an answer follows the record as it stands at the call. The quest world flag turns
 * its digit into a world and a picture through one switch. At the end, two lookups lead from a
 * battle category to its hint or clear mark.
 */
#include "game/services/data/tutorial_flags.h"

#include "game/services/data/user_manager.h"

namespace game {

// Id counts from 1 and the text from 0: with "0120", Id 3 reads index 2 and gives 2. Id 5 lies
// past the end and gives START_VALUE, as does a character that is no digit, so a short or empty
// text reads as not yet begun.
int AbstractTutorialFlag::GetValue() const {
  const std::string& status = UserManager::Instance().User().TutorialStatus;
  if (Id < 1 || Id > std::ssize(status)) return START_VALUE;
  const char digit = status[static_cast<std::size_t>(Id - 1)];
  return digit >= '0' && digit <= '9' ? digit - '0' : START_VALUE;
}

namespace {

struct World {
  QuestType type;
  std::string_view picture;
};

// GOD_REQUIRED is 0, the same as START_VALUE, so a player without this digit has GOD due. From
// ALL_COMPLTED (4) upwards the default answers.
World WorldDueAt(int value) {
  switch (value) {
    case TutorialQuestWorldOpenFlag::GOD_REQUIRED:
      return {QuestType::GOD, "quest_open_god"};
    case TutorialQuestWorldOpenFlag::EVIL_REQUIRED:
      return {QuestType::EVIL, "quest_open_evil"};
    case TutorialQuestWorldOpenFlag::DRAGON_REQUIRED:
      return {QuestType::DRAGON, "quest_open_dragon"};
    case TutorialQuestWorldOpenFlag::BASIC_REQUIRED:
      return {QuestType::BASIC, "quest_open_basic"};
    default:
      return {QuestType::UNKNOWN, ""};
  }
}

}  // namespace

bool TutorialQuestWorldOpenFlag::IsRequired(QuestType world) const {
  // After the last world WorldDueAt answers UNKNOWN; without the first test, asking for UNKNOWN
  // would then come out true.
  return world != QuestType::UNKNOWN && WorldDueAt(GetValue()).type == world;
}

std::string_view TutorialQuestWorldOpenFlag::GetDisplayId() const {
  return WorldDueAt(GetValue()).picture;
}

namespace TutorialFlagList {

// An Id is a place in the player's text, so changing one makes its flag read another digit.
// MaxValue has to stay within 9, the most that GetValue returns, or the flag could not complete.
const TutorialFlag MISC_FIRST_QUICK_BATTLE(1, 1);
const TutorialFlag MISC_FIRST_CLASSMATCH(2, 1);
const TutorialFlag MISC_FIRST_DAILY_COLOSSEUM(3, 1);
const TutorialFlag MISC_CLASS_UP_BR_2(4, 1);
const TutorialFlag MISC_CLASS_UP_BR_1(5, 1);
const TutorialFlag MISC_CHANGE_DEVICE_INCENTIVE(6, 1);
const TutorialFlag MISC_FAVORITE_NAVIGATION(7, 1);

const TutorialFlag HINT_QUEST(8, 1, "クエストとは？", "hint_quest");
const TutorialFlag HINT_DECISIVE(9, 1, "決戦とは？", "hint_decisive");
const TutorialFlag HINT_TOWER(11, 1, "白の塔とは？", "hint_tower");
const TutorialFlag HINT_SUPER_COLOSSEUM(13, 2, "超コロシアムとは？", "hint_super_colosseum");
const TutorialFlag HINT_CUP(14, 1, "カップ戦とは？", "hint_cup");
const TutorialFlag HINT_PRACTICE_BATTLE(16, 1, "練習バトルとは？", "hint_practice");
const TutorialFlag HINT_CUSTOM_BATTLE(17, 1, "カスタム大会とは？", "hint_custom");
const TutorialFlag HINT_MISSION(18, 1, "ミッションとは？", "hint_mission");
const TutorialFlag HINT_GUIDE(19, 1, "ケストロヴァガイドとは？", "hint_guide");
const TutorialFlag HINT_SEASONMATCH(52, 1, "シーズンマッチとは？", "hint_seasonmatch");
const TutorialFlag HINT_SKARVEL(58, 1, "チャンピオンシップとは？", "hint_skarvel");
const TutorialFlag HINT_VIEWING(60, 1, "タヴェリンビューイングとは？", "hint_viewing");
const TutorialFlag HINT_PROFILE(64, 2, "プロフィールカードとは？", "hint_profile");
const TutorialFlag HINT_TAG_COLOSSEUM(67, 1, "タッグコロシアムとは？", "hint_tag_colosseum");
const TutorialFlag HINT_ROYALBATTLE(68, 1, "ロイヤルバトルとは？", "hint_royal_battle");
const TutorialFlag HINT_ROYALMEDAL(71, 1, "ロイヤルメダルとは？", "hint_royal_medal");

const TutorialClearMarkFlag CLEARMARK_DECISIVE(20);
const TutorialClearMarkFlag CLEARMARK_TOWER(21);
const TutorialClearMarkFlag CLEARMARK_CLASSMATCH(22);
const TutorialClearMarkFlag CLEARMARK_COLOSSEUM(23);
const TutorialClearMarkFlag CLEARMARK_CUP(24);
const TutorialClearMarkFlag CLEARMARK_CUSTOM_BATTLE(26);
const TutorialClearMarkFlag CLEARMARK_SKARVEL(61);
const TutorialClearMarkFlag CLEARMARK_ROYALBATTLE(69);

const TutorialGuideFlag GUIDE_PROGRESS(32);
const TutorialFirstPlayFlag GUIDE_FIRSTPLAY(33);
const TutorialDeckFlag GUIDE_DECK(34, "デッキとは？", "guide_deck");
const TutorialLessonFlag GUIDE_POWERUP(35, "強化とは？", "guide_powerup");
const TutorialLessonFlag GUIDE_EVOLUTION(36, "進化とは？", "guide_evolution");
const TutorialLessonFlag GUIDE_REVERSE_COIN_CARD(57, "逆転コインとは？", "guide_reverse_coin");
const TutorialFlag BEGINNER_DECK_QUEST(54, 1);
// Has no picture of its own, because GetDisplayId picks one by the digit.
const TutorialQuestWorldOpenFlag QUEST_WORLD_OPEN(55, "新ワールド解放！");
const TutorialFlag SEASONMATCH_LOSE(56, 1, "クエストに挑戦して腕を磨こう！", "seasonmatch_lose0");
const TutorialFlag TAG_COLOSSEUM_RENTAL_ALERT(66, 1);

// At 5, a digit of 4 is due again; raising the number asks everybody who agreed before.
const TutorialFlag SEASONMATCH_AGREE_ALERT(53, 5);
const TutorialFlag SKARVEL_AGREE_ALERT(62, 6);
const TutorialFlag SUPER_COLOSSEUM_AGREE_ALERT(65, 5);
const TutorialFlag ROYALBATTLE_AGREE_ALERT(70, 2);
const TutorialFlag CUP_AGREE_ALERT(72, 1);

// Built anew at each call, for the caller chooses the picture. Progress hangs on digit 73 alone,
// so completing it with one picture completes it for the others.
TutorialFlag GLORY_MODE(std::string tutorialId) {
  return {73, 3, "グローリーモードとは？", std::move(tutorialId)};
}

TutorialFlag PANEL_MISSION_ALERT(std::string title, std::string image) {
  return {74, 1, std::move(title), std::move(image)};
}

// The pointers lead to the constants above, so nobody has to free them.
const TutorialFlag* GetTutorialHintFlag(BattleCategory category) {
  switch (category) {
    case BattleCategory::QUEST:
      return &HINT_QUEST;
    case BattleCategory::DECISIVE:
      return &HINT_DECISIVE;
    case BattleCategory::TOWER:
      return &HINT_TOWER;
    case BattleCategory::COLOSSEUM:
      return &HINT_SUPER_COLOSSEUM;
    case BattleCategory::CUP:
      return &HINT_CUP;
    case BattleCategory::ROYAL_BATTLE:
      return &HINT_ROYALBATTLE;
    default:
      return nullptr;
  }
}

const TutorialClearMarkFlag* GetTutorialClearMarkFlag(BattleCategory category) {
  switch (category) {
    case BattleCategory::DECISIVE:
      return &CLEARMARK_DECISIVE;
    case BattleCategory::TOWER:
      return &CLEARMARK_TOWER;
    // Both categories share one digit, so a change to the mark of one shows in the other.
    case BattleCategory::CLASS_MATCH:
    case BattleCategory::GLORY_MODE:
      return &CLEARMARK_CLASSMATCH;
    case BattleCategory::COLOSSEUM:
      return &CLEARMARK_COLOSSEUM;
    case BattleCategory::CUP:
      return &CLEARMARK_CUP;
    case BattleCategory::CUSTOM_BATTLE:
      return &CLEARMARK_CUSTOM_BATTLE;
    case BattleCategory::SKARVEL:
      return &CLEARMARK_SKARVEL;
    case BattleCategory::ROYAL_BATTLE:
      return &CLEARMARK_ROYALBATTLE;
    default:
      return nullptr;
  }
}

}  // namespace TutorialFlagList
}  // namespace game
