// The rows of the card master that describe skills.
#pragma once

#include <cstdint>
#include <string>

namespace game {

struct SkillDTO {
  std::string ID;
  std::string GroupId;
  std::string Name;
  std::string Var;  // JSON: the values of this skill
};

// What all levels of a skill, and skills that look alike, share.
struct SkillGroupDTO {
  std::string GroupId;
  std::string Desc;
  std::string Keep;   // "Y": stays in effect across turns
  std::string Icon;   // "Y": shows a status icon
  std::string Birth;  // step codes
  std::string Exec;   // several, parted by ','
  std::string Die;
  std::string Cond;
  std::string CondSt;
  std::string Method;
  std::string Const;  // JSON: the values of the group
};

struct SkillLevelDTO {
  std::string ID;
  int Level = 0;
  std::string EffectValue;  // JSON: the values of this level
};

// A skill in the search menu.
struct SkillSearchDTO {
  std::string Id;
  std::string Name;
  std::string Keyword;       // of the skill as a card's skill
  std::string KeywordCombo;  // of the skill as a combo skill
  int OrderNo = 0;
  std::int64_t ReleasedData = 0;

  const std::string& FilterKeyword(bool isCombo) const { return isCombo ? KeywordCombo : Keyword; }
};

}  // namespace game
