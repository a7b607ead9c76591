// What is shown only once hangs on a flag: one digit of a text that the server keeps for each player. A feature asks
// its flag whether it is due, and afterwards has the server set it.
//
//   const TutorialFlag& flag = TutorialFlagList::HINT_QUEST;
//   if (flag.IsRequired()) ... UserManager::Instance().ProgressTutorialStatus(flag.Id, flag.COMPLETE);
#pragma once

#include <string>
#include <string_view>

#include "game/definitions/battles/battle_category.h"
#include "game/definitions/battles/battle_selection.h"

namespace game {

struct AbstractTutorialFlag {
  static constexpr int START_VALUE = 0;

  int Id;  // its digit, from 1
  int MaxValue;
  std::string PanelTitle, TutorialId;  // of its hint's panel and picture; may be empty

  AbstractTutorialFlag(int id, int maxValue, std::string panelTitle = {}, std::string tutorialId = {})
      : Id(id), MaxValue(maxValue), PanelTitle(std::move(panelTitle)), TutorialId(std::move(tutorialId)) {}

  int GetValue() const;  // of the player who is logged in, at this moment
  bool IsAllCompleted() const { return GetValue() >= MaxValue; }
  bool Less(int value) const { return GetValue() < value; }
  bool Greater(int value) const { return GetValue() > value; }
};

// Done only at exactly its value, so that a new version of an agreement asks again.
struct TutorialFlag : AbstractTutorialFlag {
  using AbstractTutorialFlag::AbstractTutorialFlag;
  int COMPLETE = MaxValue;

  bool IsRequired() const { return !IsCompleted(); }
  bool IsCompleted() const { return GetValue() == COMPLETE; }
};

struct TutorialClearMarkFlag : AbstractTutorialFlag {
  enum : int { UNRECOMMEND, UNRECOMMEND_AND_BATTLE, DISPLAY_REQUIRED, DISPLAY_COMPLETED };
  explicit TutorialClearMarkFlag(int id) : AbstractTutorialFlag(id, DISPLAY_COMPLETED) {}

  bool IsUnrecommend() const { return GetValue() == UNRECOMMEND; }
  bool IsUnrecommendAndBattle() const { return GetValue() == UNRECOMMEND_AND_BATTLE; }
  bool IsDisplayRequired() const { return GetValue() == DISPLAY_REQUIRED; }
  bool IsDisplayCompleted() const { return GetValue() == DISPLAY_COMPLETED; }
};

struct TutorialGuideFlag : AbstractTutorialFlag {
  enum : int { NOT_CLEAR_GUIDE_1, CLEAR_GUIDE_1, CLEAR_GUIDE_2, CLEAR_GUIDE_3 };
  explicit TutorialGuideFlag(int id) : AbstractTutorialFlag(id, CLEAR_GUIDE_3) {}

  bool IsNotClearGuide1() const { return GetValue() == NOT_CLEAR_GUIDE_1; }
  bool IsClearGuide1() const { return GetValue() == CLEAR_GUIDE_1; }
  bool IsClearGuide2() const { return GetValue() == CLEAR_GUIDE_2; }
  bool IsClearGuide3() const { return GetValue() == CLEAR_GUIDE_3; }
};

struct TutorialFirstPlayFlag : AbstractTutorialFlag {
  enum : int { NOT_REQUIRED, DISPLAY_WELCOME_REQUIRED, DISPLAY_GUIDE_FOCUS_REQUIRED, DISPLAY_GUIDE_FOCUS_COMPLETED };
  explicit TutorialFirstPlayFlag(int id) : AbstractTutorialFlag(id, DISPLAY_GUIDE_FOCUS_COMPLETED) {}

  bool IsNotRequired() const { return GetValue() == NOT_REQUIRED; }
  bool IsDisplayWelcomeReqiured() const { return GetValue() == DISPLAY_WELCOME_REQUIRED; }
  bool IsDisplayGuideFocusRequired() const { return GetValue() == DISPLAY_GUIDE_FOCUS_REQUIRED; }
  bool IsDisplayGuideFocusCompleted() const { return GetValue() == DISPLAY_GUIDE_FOCUS_COMPLETED; }
};

struct TutorialDeckFlag : AbstractTutorialFlag {
  enum : int { NOT_REQUIRED, PAGE_1, PAGE_2, PAGE_3, PAGE_4, PAGE_5, ALL_COMPLETED };
  TutorialDeckFlag(int id, const char* title, const char* picture)
      : AbstractTutorialFlag(id, ALL_COMPLETED, title, picture) {}

  bool IsNotRequired() const { return GetValue() == NOT_REQUIRED; }
  bool IsPageRequired(int page) const { return GetValue() == page; }  // from 1 to 5
  bool IsTutorialStatusNow() const { return !IsNotRequired() && !IsAllCompleted(); }
};

// Of a lesson that is due once.
struct TutorialLessonFlag : AbstractTutorialFlag {
  enum : int { NOT_REQUIRED, DISPLAY_REQUIRED, DISPLAY_COMPLETED, CARD_BOUGHT = DISPLAY_COMPLETED };
  TutorialLessonFlag(int id, const char* title, const char* picture)
      : AbstractTutorialFlag(id, DISPLAY_COMPLETED, title, picture) {}

  bool IsNotRequired() const { return GetValue() == NOT_REQUIRED; }
  bool IsDisplayRequired() const { return GetValue() == DISPLAY_REQUIRED; }
  bool IsDisplayCompleted() const { return GetValue() == DISPLAY_COMPLETED; }
  bool IsCardBought() const { return GetValue() == CARD_BOUGHT; }  // how the shop's lesson ends
};
using TutorialPowerUpFlag = TutorialLessonFlag;
using TutorialEvolutionFlag = TutorialLessonFlag;
using TutorialReverseCoinCardFlag = TutorialLessonFlag;

// The world of quests whose opening is to be shown next.
struct TutorialQuestWorldOpenFlag : AbstractTutorialFlag {
  enum : int { GOD_REQUIRED, EVIL_REQUIRED, DRAGON_REQUIRED, BASIC_REQUIRED, ALL_COMPLTED };
  TutorialQuestWorldOpenFlag(int id, const char* title) : AbstractTutorialFlag(id, ALL_COMPLTED, title) {}

  bool IsRequired(QuestType world) const;
  std::string_view GetDisplayId() const;  // its picture; empty when none is due
};

namespace TutorialFlagList {

extern const TutorialFlag MISC_FIRST_QUICK_BATTLE, MISC_FIRST_CLASSMATCH, MISC_FIRST_DAILY_COLOSSEUM,
    MISC_CLASS_UP_BR_2, MISC_CLASS_UP_BR_1, MISC_CHANGE_DEVICE_INCENTIVE, MISC_FAVORITE_NAVIGATION;
extern const TutorialFlag HINT_QUEST, HINT_DECISIVE, HINT_TOWER, HINT_SUPER_COLOSSEUM, HINT_CUP, HINT_PRACTICE_BATTLE,
    HINT_CUSTOM_BATTLE, HINT_MISSION, HINT_GUIDE, HINT_SEASONMATCH, HINT_SKARVEL, HINT_VIEWING, HINT_PROFILE,
    HINT_TAG_COLOSSEUM, HINT_ROYALBATTLE, HINT_ROYALMEDAL;
extern const TutorialClearMarkFlag CLEARMARK_DECISIVE, CLEARMARK_TOWER, CLEARMARK_CLASSMATCH, CLEARMARK_COLOSSEUM,
    CLEARMARK_CUP, CLEARMARK_CUSTOM_BATTLE, CLEARMARK_SKARVEL, CLEARMARK_ROYALBATTLE;
extern const TutorialFlag SEASONMATCH_LOSE, BEGINNER_DECK_QUEST, TAG_COLOSSEUM_RENTAL_ALERT;
extern const TutorialFlag SEASONMATCH_AGREE_ALERT, SKARVEL_AGREE_ALERT, SUPER_COLOSSEUM_AGREE_ALERT,
    ROYALBATTLE_AGREE_ALERT, CUP_AGREE_ALERT;
extern const TutorialGuideFlag GUIDE_PROGRESS;
extern const TutorialFirstPlayFlag GUIDE_FIRSTPLAY;
extern const TutorialDeckFlag GUIDE_DECK;
extern const TutorialLessonFlag GUIDE_POWERUP, GUIDE_EVOLUTION, GUIDE_REVERSE_COIN_CARD;
extern const TutorialQuestWorldOpenFlag QUEST_WORLD_OPEN;

TutorialFlag GLORY_MODE(std::string tutorialId);
TutorialFlag PANEL_MISSION_ALERT(std::string title, std::string image);

// Null for a category that has none.
const TutorialFlag* GetTutorialHintFlag(BattleCategory category);
const TutorialClearMarkFlag* GetTutorialClearMarkFlag(BattleCategory category);

}  // namespace TutorialFlagList
}  // namespace game
