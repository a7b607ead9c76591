// Looks up cards and skills in a card master, without a server or a login.
#include <cstdio>
#include <string>
#include <vector>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/cards/content_master.h"
#include "tools/folders.h"

namespace {

using namespace game;

void Print(const std::string& text) {
  std::printf("%s\n", text.c_str());
}

// A null skill prints nothing, so PrintCard can hand over both slots of a card without asking
// whether they are filled.
void PrintSkill(const char* slot, const ISkillDef& skill) {
  if (skill.IsNull()) return;
  Print(Format("  {0}: {1}, level {2} of {3}",
               {slot, skill.ToString("IN1"), NumberText(skill.Level), NumberText(skill.MaxLevel)}));
  if (!skill.Description.empty()) Print("    " + skill.Description);
  Print(Format("    {0}; from {1}, fires at {2}, ends at {3}",
               {skill.Effect, skill.LifeTime_Begin, Join(skill.InvokeTiming, ","), skill.LifeTime_End}));
  Print("    " + skill.Param.Write(JsonScalars::Typed));
}

void PrintCard(const BattleCard& card) {
  Print(Format("{0} {1}: {2}, {3}, HP {4}, attack {5}, cost {6}",
               {card.Id, card.Name_JP, EnumName(card.Tribe), EnumName(card.Rarity), NumberText(card.HP),
                NumberText(card.ATK), NumberText(card.Cost)}));
  PrintSkill("skill", *card.Skill_Primary);
  PrintSkill("combo", *card.Skill_Secondary);
}

int Run(const std::vector<std::string>& arguments) {
  std::string folder = SourcePath("content/master"), word;
  std::vector<std::string> ids;
  bool searchesSkills = false;
  int level = 1;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& argument = arguments[i];
    // The value must follow at once. A --master or --level at the very end fails this test, falls
    // through to the branch for unknown options, prints the usage to stderr and gives 2.
    if (argument == "--master" && i + 1 < arguments.size()) {
      folder = arguments[++i];
    } else if (argument == "--level" && i + 1 < arguments.size()) {
      level = ReadNumber<int>(arguments[++i]);
    } else if (argument == "--skills") {
      searchesSkills = true;
      // Takes whatever comes next as the word, even if it starts with a dash, so other options
      // have to stand before --skills or after its word.
      if (i + 1 < arguments.size()) word = arguments[++i];
    } else if (argument.starts_with("-")) {
      std::fputs(
          "cards [--master FOLDER] [--level N] [ID...]   the cards of these ids, or all\n"
          "cards [--master FOLDER] --skills [WORD]       skills whose id, name or effect holds the word\n",
          argument == "--help" ? stdout : stderr);
      return argument == "--help" ? 0 : 2;
    } else {
      ids.push_back(argument);
    }
  }

  // The raw tables are enough for the search and for the list of all ids. The ContentMaster is
  // built further down, where whole cards at a level are needed.
  const MasterRows rows = ReadMasterTables(folder);
  if (rows.Cards.empty()) throw std::invalid_argument("There are no cards in " + folder + ".");
  if (searchesSkills) {
    for (const SkillDTO& skill : rows.Skills) {
      if (SearchContains(skill.ID + " " + skill.Name, word)) Print(skill.ID + " " + skill.Name);
    }
    return 0;
  }
  if (ids.empty()) {
    // No ids means the whole table, in its own order.
    for (const CardDTO& card : rows.Cards) ids.push_back(card.Id);
  }
  const ContentMaster master(folder);
  // The arguments have all been read by now, so one level holds for all the cards, wherever
  // --level stood among the ids.
  for (const std::string& id : ids) PrintCard(*master.Card(id, "card", level));
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    // Skips the program's own name. The exit codes are 0 for success or --help, 1 for an exception
    // and 2 for an option that is not understood.
    return Run({arguments + 1, arguments + count});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
