#include "standin/gacha_odds.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/numbers/chance.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/app/json_lists.h"
#include "standin/catalog.h"
#include "standin/deck_advice.h"

namespace standin {
namespace {

struct Kind {
  std::string_view key, title;
  RarityType rarity = RarityType::UNKNOWN;
};

// From the best down.
constexpr Kind KINDS[] = {
    {"picked", "選んだ駒"},      {"s_plus", "S+駒", RarityType::S_plus},
    {"s", "S駒", RarityType::S}, {"a_plus", "A+駒", RarityType::A_plus},
    {"a", "A駒", RarityType::A}, {"b", "B駒", RarityType::B},
    {"c", "C駒", RarityType::C}, {"thing", "駒以外"},
};

const Kind& KindOf(std::string_view key) {
  const auto found = std::ranges::find(KINDS, key, &Kind::key);
  if (found == std::end(KINDS)) throw std::invalid_argument("No prize of a gacha is called " + std::string(key));
  return *found;
}

std::vector<std::string> CardsOf(const Catalog& catalog, const JsonNode& gacha, RarityType rarity) {
  const std::vector<std::string> elements = TextsOfArray(gacha["elements"]);
  std::vector<std::string> ids;
  for (const CardDTO& card : catalog.Master().Cards) {
    if (CommonDefinition::GetRarityType(static_cast<Rarity>(card.Rarity)) != rarity) continue;
    if (catalog.IsMaterial(card.Id) && !gacha.Has("has_materials")) continue;
    // Pieces of lessons and stories have no skill.
    if (rarity != RarityType::C && card.Type == 1 && card.SkillId.empty() && card.ComboSkillId.empty()) continue;
    if (gacha.Has("works_alone") && LacksPartner(card, {})) continue;
    const std::string element(EnumName(static_cast<Tribe>(card.Element)));
    if (elements.empty() || std::ranges::count(elements, element) > 0) ids.push_back(card.Id);
  }
  return ids;
}

std::string Percent(double percent) {
  return NumberText(std::round(percent * 1000) / 1000) + "%";
}

std::string Table(const Catalog& catalog, const GachaOdds& odds, std::string_view title) {
  std::string page = Format("<h2>{0}</h2>", {title});
  for (const Kind& kind : KINDS) {
    const auto prize = std::ranges::find(odds.prizes, kind.key, &GachaOdds::Prize::kind);
    if (prize == odds.prizes.end()) continue;
    page += Format("<h3>{0} {1}</h3>", {kind.title, Percent(prize->percent)});
    if (prize->cardIds.empty()) continue;
    std::string names;
    for (const std::string& id : prize->cardIds) names += (names.empty() ? "" : "、") + catalog.Card(id).Name;
    page += Format("<p>各{0}: {1}</p>", {Percent(prize->percent / static_cast<double>(prize->cardIds.size())), names});
  }
  return page;
}

}  // namespace

GachaOdds::GachaOdds(const Catalog& catalog, const JsonNode& gacha, const std::vector<std::string>& picked,
                     std::string_view least) {
  double total = 0;
  for (const JsonMember& chance : gacha["chances"].Members()) {
    const Kind& kind = KindOf(chance.Key());
    if (!least.empty() && &kind > &KindOf(least)) continue;
    Prize prize{.kind = std::string(kind.key), .cardIds = {}, .percent = ReadNumber<double>(chance.value.Value())};
    if (kind.rarity != RarityType::UNKNOWN) prize.cardIds = CardsOf(catalog, gacha, kind.rarity);
    if (kind.key == "picked") prize.cardIds = picked;
    total += prize.percent;
    prizes.push_back(std::move(prize));
  }
  for (Prize& prize : prizes) prize.percent *= 100 / total;
}

void GachaOdds::Raise(std::string_view least, double times) {
  const auto isRaised = [&](const Prize& prize) { return &KindOf(prize.kind) <= &KindOf(least); };
  double before = 0;
  for (const Prize& prize : prizes) before += isRaised(prize) ? prize.percent : 0;
  if (before <= 0 || before >= 100) return;
  const double after = std::min(before * times, 100.0);
  for (Prize& prize : prizes) prize.percent *= isRaised(prize) ? after / before : (100 - after) / (100 - before);
}

std::string GachaOdds::Draw() const {
  double share = MathUtils::RandomShare() * 100;
  const Prize* drawn = &prizes.at(0);
  for (const Prize& prize : prizes) {
    drawn = &prize;
    if ((share -= prize.percent) < 0) break;
  }
  if (drawn->cardIds.empty()) return "";
  return drawn->cardIds[static_cast<size_t>(MathUtils::RandomNumber(0, static_cast<int>(drawn->cardIds.size()) - 1))];
}

const GachaBagUpKind& BagUpKind(const JsonNode& rule) {
  static constexpr GachaBagUpKind KINDS_BY_TYPE[] = {{"picked", "選んだ駒"}, {"s", "S駒以上"}, {"a", "A駒以上"}};
  return KINDS_BY_TYPE[ReadNumber<std::size_t>(rule["type"].Value())];
}

const JsonNode& FindGacha(const Catalog& catalog, std::string_view id) {
  static const JsonNode none;
  for (const JsonNode& gacha : catalog.Json("gachas.json")["gachas"].Items()) {
    if (gacha["gacha_id"].Value() == id) return gacha;
  }
  return none;
}

std::vector<std::string> PickableCards(const JsonNode& gacha, std::string_view picked) {
  for (const JsonNode& group : gacha["pick_up_groups"].Items()) {
    if (group["id"].Value() == picked) return TextsOfArray(group["cards"]);
  }
  const std::vector<std::string> cards = TextsOfArray(gacha["pick_up"]);
  return std::ranges::count(cards, picked) > 0 ? std::vector{std::string(picked)} : std::vector<std::string>();
}

std::string GachaPage(const Catalog& catalog, std::string_view id) {
  const JsonNode& gacha = FindGacha(catalog, id);
  if (!gacha) return "";
  std::string page = Format("<!doctype html><html lang=\"ja\"><meta charset=\"utf-8\"><title>{0}</title><h1>{0}</h1>",
                            {gacha["gacha_name"].Value()});
  if (gacha.Has("deck")) return page + "<p>16体がそろったデッキをまるごと獲得できます。</p></html>";
  if (gacha.Has("pick_up") || gacha.Has("pick_up_groups"))
    page += "<p>ガチャの画面で選んだ駒が、他のS駒より多く出現します。</p>";
  if (const JsonNode& rule = gacha["bag_up"])
    page += Format("<p>10+1回を引くたびに、次の10+1回で{0}の出現率が上がります(最大{1}倍)。</p>",
                   {BagUpKind(rule).title, rule["to"].Value()});
  if (const JsonNode& rule = gacha["circular"])
    page += Format("<p>10+1回を{0}回引くごとに、11体目がS駒以上になります。</p>", {rule["every"].Value()});
  page += Table(catalog, GachaOdds(catalog, gacha, {}), "提供割合");
  if (gacha.Has("eleventh"))
    page += Table(catalog, GachaOdds(catalog, gacha, {}, gacha["eleventh"].Value()), "10+1回の11体目");
  return page + "</html>";
}

}  // namespace standin
