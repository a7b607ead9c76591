// Senki: four elements with which skills mark hand cards. A marked card counts for its side when it is placed, and
// sengeki skills strike by these counts.
//
// Counts live as long as the battle, marks until the end of the turn; copies and snapshots keep both.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"
#include "game/battle/states/ordered_map.h"

namespace game {

NAMED_ENUM_OF(Senki, int, Unknown = 0, Wind = 1, Flower = 2, Bird = 3, Moon = 4);

class BackstageSenkiRegistry {
 public:
  bool Register(std::string_view uqId, Senki senki);  // false: the card has a mark, which stays
  Senki GetSenkiByBackstageUqid(std::string_view uqId) const;
  void Reset() { marks_.Clear(); }

  void Describe(Members& m);

 private:
  OrderedMap<std::string, Senki> marks_;
};

class SenkiRegistry {
 public:
  struct SenkiCount {
    game::Senki Senki;
    int Count;
  };

  void Register(Region side, Senki senki);  // a card was placed; Unknown: one without a mark
  Senki GetLastRegisteredSenki(Region side) const { return sides_(side).last; }
  int GetSenki(Region side, Senki senki) const { return sides_(side).counts[static_cast<int>(senki)]; }
  std::vector<Senki> GetMaxSenki(Region side) const;       // those that were counted most often
  std::vector<SenkiCount> GetAllSenki(Region side) const;  // as they were first counted

  void Describe(Members& m);

 private:
  struct Side {
    std::array<int, 5> counts{};
    std::vector<Senki> order;  // as they were first counted
    Senki last = Senki::Unknown;

    void Describe(Members& m);
  };

  BySide<Side> sides_;
};

// --- the skills with which sengeki skills strike
// Makes one for this action.
void RegisterNewSkillBySengeki(Senki senki, const Decimal& damage, const ISkillDef& parent, ModelVisitor& mVisitor,
                               TurnStateMachine& machine);

std::string_view ToShisenId(Senki senki);  // the skill id that presentations show
std::string TrimSengekiSkillUqIDPostfix(std::string_view uqId);
bool HasSengekiPostfix(std::string_view uqId);
bool IsGeneratedByClockSengeki(const ISkillDef& skill);

}  // namespace game
