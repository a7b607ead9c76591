// A small battle with every kind of member, for the tests of what is stored and read back.
#pragma once

#include <list>
#include <map>
#include <set>
#include <unordered_map>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "engine/base/snapshot.h"

namespace engine::stored_battle {

NAMED_ENUM_OF(Region, std::uint8_t, UNKNOWN, BLACK, WHITE);
// Has no table of names, unlike Region, and one negative value, so what is stored must be a signed
// number.
enum class Kind { PLAIN = -1, AURA = 1 };

struct Card;

struct Location {
  int value = 0;
  auto operator<=>(const Location&) const = default;
};
// Together with ReadStoredText this lets a Location be the key of a stored map. The two must undo
// each other: 5 becomes "r5", and reading drops the "r" and takes the 5.
inline std::string StoredText(const Location& location) {
  return "r" + std::to_string(location.value);
}
inline void ReadStoredText(std::string_view text, Location& location) {
  if (!text.starts_with("r")) throw FormatError("This is no location.");
  // An "r" with nothing or no number after it fails inside ReadNumber, also with FormatError.
  location.value = ReadNumber<int>(text.substr(1));
}
// Ordinary overload rules prefer this to the comparison derived from <=>, so it is the one that
// orders the heat map. Both compare value and have to keep agreeing.
inline bool operator<(Location a, Location b) {
  return a.value < b.value;
}

// Says nothing about its members, so whoever stores a pointer to it must find the concrete class
// at run time. The virtual destructor also lets owners delete through this base.
struct ISkill {
  virtual ~ISkill() = default;
  virtual int Power() const = 0;
};

struct SkillBase : Described, ISkill {
  // Starts at 1 so that a stored 0 can be told from a member that reading never touched.
  int power = 1;
  // Does not own the card. The card owns the skill, so a shared pointer back would keep both alive
  // for ever; target is weak for the same reason.
  Card* owner = nullptr;
  std::weak_ptr<Card> target;

  int Power() const override { return power; }
  void Describe(Members& m) override { m("power", power)("owner", owner)("target", target); }
};

struct Damage : SkillBase {
  Decimal rate = 1;
  void Describe(Members& m) override {
    // The members of the base come first. Without this call they would be neither written nor
    // read.
    SkillBase::Describe(m);
    m("rate", rate);
  }
};

struct Heal : SkillBase {
  JsonNode param;
  std::unique_ptr<SkillBase> next;
  void Describe(Members& m) override {
    SkillBase::Describe(m);
    m("param", param)("next", next);
  }
};

struct Card {
  std::string name;
  std::optional<int> level;
  std::shared_ptr<ISkill> skill;
  std::vector<std::shared_ptr<const ISkill>> used;

  void Describe(Members& m) { m("name", name)("level", level)("skill", skill)("used", used); }
};

struct Cell {
  Location location;
  std::weak_ptr<Card> card;
  Cell* neighbour = nullptr;
};
// Stands outside the struct, which shows that a type can be described without a method of its own.
inline void Describe(Members& m, Cell& cell) {
  m("location", cell.location)("card", cell.card)("neighbour", cell.neighbour);
}

struct Battle {
  Cell* selected = nullptr;  // stands before the cell that it points to
  std::vector<Cell> cells;
  std::map<Region, std::vector<std::shared_ptr<Card>>> decks;
  std::unordered_map<std::string, std::unique_ptr<Card>> spare;
  std::map<Location, double> heat;
  std::set<std::int64_t> drawn;
  std::list<std::pair<Kind, float>> log;
  std::array<std::uint16_t, 2> scores{};
  std::vector<bool> flags;
  bool isPvE = true;
  int turn = 1;
  Region region = Region::BLACK;
  int cardCount = 0;  // not stored

  void Describe(Members& m) {
    m("selected", selected)("cells", cells)("decks", decks)("spare", spare)("heat", heat)("drawn", drawn)("log", log);
    m("scores", scores)("flags", flags)("isPvE", isPvE)("turn", turn)("region", region);
    // Runs once reading is done, since the decks are still empty when Describe is called. It adds
    // to cardCount and so counts on a battle whose count is 0. It also holds this, so the battle
    // must not move before reading ends.
    m.AfterReading([this] {
      for (auto& [side, cards] : decks) cardCount += static_cast<int>(cards.size());
    });
  }
};

// Card is missing on purpose from the table: it is held by its exact type, and the tests of
// damaged texts rely on "Card" being refused as the type of a skill.
inline DescribedTypes Types() {
  DescribedTypes types;
  types.Add<Damage>("Damage").Add<Heal>("Heal");
  return types;
}

inline void Fill(Battle& battle) {
  // The full size is set before any address is taken. Growing the vector later could move the
  // cells and leave neighbour and selected dangling.
  battle.cells.resize(3);
  for (int i = 0; i < 3; ++i) {
    battle.cells[i].location.value = i;
    // Closes a ring: 0 leads to 1, 1 to 2, and 2 back to 0.
    battle.cells[i].neighbour = &battle.cells[(i + 1) % 3];
  }
  battle.selected = &battle.cells[1];

  auto card = std::make_shared<Card>();
  auto damage = std::make_shared<Damage>();
  damage->rate = ReadNumber<Decimal>("1.50");
  damage->owner = card.get();
  card->name = "カード \"A\"\n";
  card->level = 0;
  card->skill = damage;
  auto other = std::make_shared<Card>();
  auto heal = std::make_shared<Heal>();
  heal->target = card;
  heal->param = JsonNode::Object({{"x", ""}, {"y", 2}});
  heal->next = std::make_unique<Damage>();
  heal->next->power = 0;
  heal->next->owner = other.get();
  other->skill = heal;
  other->used = {damage, nullptr, heal};
  // The decks keep both cards alive after this function returns, and with them what the weak
  // pointers in the cell and in heal lead to.
  battle.decks[Region::BLACK] = {card, other, card};
  battle.decks[Region::WHITE] = {};
  battle.cells[2].card = other;
  battle.spare["$id"] = std::make_unique<Card>();
  battle.spare["$id"]->name = "spare";
  battle.heat[{5}] = 0.1;
  // The second number needs more than 32 bits.
  battle.drawn = {-5, 1LL << 60};
  battle.log = {{Kind::PLAIN, 0.5f}, {Kind::AURA, 0}};
  battle.scores = {0, 65535};
  battle.flags = {true, false, true};
  battle.isPvE = false;
  battle.turn = 0;
  battle.region = Region::UNKNOWN;
}

}  // namespace engine::stored_battle
