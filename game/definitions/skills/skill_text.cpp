// How cards and skills are written in messages to developers.
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/base/names.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_def.h"

namespace game {
namespace {

std::string InBrackets(std::string_view name) {
  return "（" + std::string(name) + "）";
}

std::string Token(const ISkillDef& skill, std::string_view token) {
  const std::string_view id = skill.Id;
  switch (token[0]) {
    case 'U':
      return skill.UqId;
    case 'D':
      return skill.Description;
    case 'N':
      return token == "N1" ? InBrackets(skill.Name) : skill.Name;
  }
  if (token == "I0") return std::string(id.substr(0, id.find('_')));
  if (token == "I1") {
    static const Regex letters("([A-Z]+_[A-Z]+)");
    return std::string(letters.Match(id).Text());
  }
  // The second search starts behind the first underscore: "DMG_S1_3" is cut at index 6 and gives
  // "DMG_S1". With no underscore, npos + 1 wraps to 0, the search fails again and the whole id
  // stays.
  if (token == "I2") return std::string(id.substr(0, id.find('_', id.find('_') + 1)));
  return std::string(id);
}

}  // namespace

std::string ISkillDef::ToString(std::string_view format) const {
  static const Regex tokens(R"(([UIND]\d*))");
  if (IsNull()) return "NullSkill";
  std::vector<std::string> words;
  // The words follow the order of the tokens in the format; what stands between the tokens is
  // dropped.
  for (const RegexMatch& match : tokens.Matches(format)) words.push_back(Token(*this, match.Text()));
  return Join(words, " ");
}

std::string BattleCard::ToString(std::string_view format) const {
  static const Regex tokens(R"(([UIN]\d*))");
  // The part before the first '#' is for the card, the next for its primary skill, the third for
  // the secondary: "N#I0" gives the card's name and the start of its primary skill's id.
  const std::vector<std::string> parts = Split(format, "#");
  std::vector<std::string> words;
  for (const RegexMatch& match : tokens.Matches(parts[0])) {
    const std::string_view token = match.Text();
    words.push_back(token[0] == 'U' ? UqId : token[0] == 'I' ? Id : token == "N1" ? InBrackets(Name_JP) : Name_JP);
  }
  const ISkillDef* skills[] = {Skill_Primary.get(), Skill_Secondary.get()};
  for (std::size_t i = 0; i < 2; ++i) {
    if (i + 1 < parts.size() && !parts[i + 1].empty() && skills[i]) words.push_back(skills[i]->ToString(parts[i + 1]));
  }
  return Join(words, " ");
}

}  // namespace game
