/*
 * Parses the words that skills use for cells into flags, then answers from those flags whether a
 * cell matches, what a cell turns into and how the kind reads to players. The constructor sets
 * text and flags once; the other methods only read them. Two constant tables, for kinds and for
 * scopes, serve both the parsing and the wording. Kinds settled by chance are built through
 * BattleCampaign::CellKindOf, so a campaign module can supply its own.
 */
#include "game/definitions/battles/cell_kind.h"

#include <bit>
#include <vector>

#include "engine/base/text.h"
#include "game/base/names.h"
#include "game/base/numbers/legacy_random.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/battles/random_seed.h"
#include "game/definitions/battles/sides.h"

namespace game {
namespace {

// Ties a word to its flag and to two wordings. When scoped is false, the wording is complete
// without a scope, even if the text held one.
struct Word {
  std::string_view word;
  std::uint32_t flag;
  std::string_view picked;   // as players read it, for cells that a skill picks
  std::string_view created;  // for cells that it creates
  bool scoped = true;        // a scope stands before it
};

// In the order in which the flags are asked.
constexpr Word WORDS[] = {
    {"empty", CellKind::IsEmpty, "通常", "通常", false},
    {"any", CellKind::IsAny, "まだ駒が置かれていない", "いずれかの", false},
    {"question", CellKind::IsQuestion, "「？」", "「？」", false},
    {"pointup", CellKind::IsPoint, "ポイントアップ", "ポイントアップ", false},
    {"random", CellKind::IsRandom, "いずれかの特殊", "いずれかの特殊", false},
    {"corner", CellKind::IsCorner, "角", CellKind::FAILED_TO_PARSE, false},
    {"special", CellKind::IsSpecial, "特殊", "特殊"},
    {"buff", CellKind::IsBuff, "強化", "強化"},
    {"charabuff", CellKind::IsCharaBuff, "全属性強化", "全属性強化"},
    {"tribe", CellKind::IsTribe, "属性強化", "属性強化"},
    {"god", CellKind::IsGod, "神強化", "神強化"},
    {"demon", CellKind::IsDemon, "魔強化", "魔強化"},
    {"dragon", CellKind::IsDragon, "竜強化", "竜強化"},
    {"dmg", CellKind::IsDmg, "ダメージ", "ダメージ"},
    {"dmgA", CellKind::IsDmgA, "ダメージA", "ダメージA"},
    {"dmgB", CellKind::IsDmgB, "ダメージB", "ダメージB"},
    {"dmgC", CellKind::IsDmgC, "ダメージC", "ダメージC"},
    {"heal", CellKind::IsHeal, "回復", "回復"},
    {"savoid", CellKind::IsSAvoid, "封印", "封印"},
    {"de1", CellKind::IsDelay1, "ディレイ", "ディレイ"},
    {"pe", CellKind::IsPenetrate, "貫通", "貫通"},
    {"pr", CellKind::IsPredator, "捕食", "捕食"},
    {"fire", CellKind::IsFireWall, "火炎", "火炎"},
    {"fireS", CellKind::IsFireWallS, "火炎(小)", "火炎(小)"},
    {"fireM", CellKind::IsFireWallM, "火炎(中)", "火炎(中)"},
    {"fireL", CellKind::IsFireWallL, "火炎(大)", "火炎(大)"},
};

// The suffix may follow a kind word. Only "_private" reads differently for created cells, where
// the side is still open.
struct Scope {
  std::string_view suffix;
  std::uint32_t flag;
  std::string_view picked;
  std::string_view created;
};

// Only the first that a text holds counts.
constexpr Scope SCOPES[] = {
    {"_self", CellKind::IsSelfOnly, "自分用の", "自分用の"},
    {"_enemy", CellKind::IsEnemyOnly, "敵用の", "敵用の"},
    {"_private", CellKind::IsPrivate, "専用の", "いずれかの専用の"},
    {"_public", CellKind::IsPublic, "共用の", "共用の"},
};

// Words that cover several concrete kinds. They can pick cells, but a cell cannot be turned into
// one of them.
constexpr std::uint32_t FAMILIES =
    CellKind::IsSpecial | CellKind::IsBuff | CellKind::IsTribe | CellKind::IsDmg | CellKind::IsFireWall;

// What "random" can become, concrete kinds only. "question" is not here because it is added once,
// without a scope.
constexpr std::string_view RANDOM_WORDS[] = {"god",    "demon", "dragon", "charabuff", "dmgA",  "dmgB",  "dmgC", "heal",
                                             "savoid", "de1",   "pe",     "pr",        "fireS", "fireM", "fireL"};

// Lists each result that would change the target, then draws one by the seed. An ordinary cell
// with owner BOTH has 15 words with "_self", 15 with "_enemy" and "question", so 31 candidates.
// The order of the list is part of the result: reordering it makes the same seed give another
// cell.
CellKind RandomCellKind(const CellFacts& target, Region skillRegion, const RandomSeed& seed) {
  std::vector<std::string> candidates;
  const auto addWords = [&](std::string_view scope) {
    for (std::string_view word : RANDOM_WORDS) {
      // A word that the target already answers to is left out under every scope.
      if (!CellKind(word).IsMatchCellKind(target.Accepts)) candidates.push_back(std::string(word).append(scope));
    }
  };
  // A word without a suffix stands for a cell of both sides. Each of these three conditions leaves
  // out the scope that the target's owner already has.
  if (target.SpecialCellOwner != Region::BOTH) addWords("");
  if (target.SpecialCellOwner != skillRegion) addWords("_self");
  if (target.SpecialCellOwner != BattleUtils::Invert(skillRegion)) addWords("_enemy");
  if (!CellKind("question").IsMatchCellKind(target.Accepts)) candidates.push_back("question");
  return BattleCampaign::CellKindOf(candidates[LegacyRandom(seed.Seed).Next(0, static_cast<int>(candidates.size()))]);
}

}  // namespace

// "god_self" sets IsSelfOnly, loses its suffix and then sets IsGod from "god". The full text stays
// in text_, since GetFinalCellKind builds new words from it.
CellKind::CellKind(std::string_view initstr) : text_(initstr) {
  // "all" takes no scope and sets no other flag, so IsMatch can answer it before anything else.
  if (initstr == "all") {
    flags_ = IsAll;
    return;
  }
  std::string word(initstr);
  for (const Scope& scope : SCOPES) {
    if (!Contains(word, scope.suffix)) continue;
    flags_ |= scope.flag;
    word = Replace(word, scope.suffix, "");
    break;
  }
  for (const Word& known : WORDS) {
    // The whole word must be equal, so "dmgA" does not set IsDmg as well. An unknown word adds no
    // flag.
    if (known.word == word) flags_ |= known.flag;
  }
}

// The order of the tests carries the meaning. "all" accepts even holes and occupied cells, "any"
// accepts every free cell, and "corner" looks only at the position. What remains must pass both
// the scope and the kind.
bool CellKind::IsMatch(const CellFacts& cell, Region skillRegion) const {
  if (Has(IsAll)) return true;
  if (cell.IsHole || cell.HasPiece) return false;
  if (Has(IsAny)) return true;
  // "random" describes only what a cell becomes, so it picks none.
  if (Has(IsRandom)) return false;
  if (Has(IsCorner)) return cell.IsCorner;
  const Region owner = cell.SpecialCellOwner;
  // Ownership is seen from the side that uses the skill: for a skill of BLACK, "_enemy" asks for
  // cells of WHITE.
  if (Has(IsSelfOnly) && owner != skillRegion) return false;
  if (Has(IsEnemyOnly) && owner != BattleUtils::Invert(skillRegion)) return false;
  if (Has(IsPrivate) && owner != Region::BLACK && owner != Region::WHITE) return false;
  if (Has(IsPublic) && owner != Region::BOTH) return false;
  return IsMatchCellKind(cell.Accepts);
}

std::optional<CellKind> CellKind::GetFinalCellKind(const CellFacts& target, Region skillRegion,
                                                   const RandomSeed& seed) const {
  if (Has(IsRandom)) return RandomCellKind(target, skillRegion, seed);
  // Families are refused before scopes are looked at, so "buff_self" gives nothing too.
  if (Has(FAMILIES)) return std::nullopt;
  // These leave nothing open, so no draw is needed.
  if (Has(IsEmpty | IsQuestion | IsSelfOnly | IsEnemyOnly | IsPublic)) return *this;

  const bool matched = IsMatchCellKind(target.Accepts);
  const Region owner = target.SpecialCellOwner;
  // The side that does not own the target yet, in the skill's terms. It is used only where the
  // target has one owner.
  const std::string_view othersSide = owner == skillRegion ? "_enemy" : "_self";
  // Each call starts a new generator from the seed, and a path through this method draws at most
  // once, so equal inputs give equal results.
  const auto draw = [&](int count) { return LegacyRandom(seed.Seed).Next(0, count); };
  // "_public" must stay last: draw(2) then chooses between the two sides alone, and draw(3) among
  // all three.
  static constexpr std::string_view scopes[] = {"_self", "_enemy", "_public"};

  if (Has(IsPrivate)) {
    // A cell that already is this kind and belongs to one side goes to the other: "god_private" on
    // the skill's own god cell becomes "god_enemy". Otherwise either side is drawn.
    const std::string_view scope = matched && owner != Region::BOTH ? othersSide : scopes[draw(2)];
    return BattleCampaign::CellKindOf(Replace(text_, "_private", scope));
  }
  // Without a scope, a new kind may get any of the three. If the target already is this kind, its
  // present scope is left out, so the cell always changes: a shared one goes to a side, an owned
  // one becomes public or changes sides.
  const std::string_view scope = !matched                ? scopes[draw(3)]
                                 : owner == Region::BOTH ? scopes[draw(2)]
                                 : draw(2) == 1          ? "_public"
                                                         : othersSide;
  return BattleCampaign::CellKindOf(text_ + std::string(scope));
}

// The first word in table order whose flag is set decides. "god_self" reads "自分用の神強化"; plain "god"
// reads "神強化" for picked cells and "いずれかの神強化" for created ones, as its side is still open.
std::string CellKind::Wording(bool created) const {
  for (const Word& word : WORDS) {
    if (!Has(word.flag)) continue;
    const std::string text(created ? word.created : word.picked);
    if (!word.scoped) return text;
    for (const Scope& scope : SCOPES) {
      if (Has(scope.flag)) return std::string(created ? scope.created : scope.picked) + text;
    }
    return created ? "いずれかの" + text : text;
  }
  // Reached when no table word fits, which includes "all".
  return FAILED_TO_PARSE;
}

// The first entry that the cell answers to wins, so a cell with several kinds still gets one sign.
// Kinds without an entry, such as IsDmgC, give an empty text, as does an ordinary cell.
std::string_view BattleUtils::SpecialToSymbol(std::uint32_t accepts) {
  static constexpr std::pair<std::uint32_t, std::string_view> symbols[] = {{CellKind::IsHeal, "♡"},
                                                                           {CellKind::IsDmgA, "!"},
                                                                           {CellKind::IsDmgB, "!!"},
                                                                           {CellKind::IsSAvoid, "X"},
                                                                           {CellKind::IsQuestion, "?"}};
  for (const auto& [kind, symbol] : symbols) {
    if (accepts & kind) return symbol;
  }
  return "";
}

std::string CellKind::ToString() const {
  return Wording(false);
}
std::string CellKind::ToStringForCellTo() const {
  return Wording(true);
}

}  // namespace game
