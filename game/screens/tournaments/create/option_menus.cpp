/*
 * Builds the menus for the rules of a tournament and for the conditions of a search. Nearly all of
 * them pass PresentKeyMenu a list of values, the active one, a function for the text of a value,
 * one for its icon, and the callback for the answer. Where a list offers "no restriction", a
 * special value stands for it, such as 0, an empty optional or an empty id, and the text and icon
 * functions must both recognise it. The types and kinds of deck have menus of their own.
 */
#include "game/screens/tournaments/create/option_menus.h"

#include "engine/base/number_text.h"
#include "game/models/selection/battle_category_info.h"
#include "game/ui/alerts/alert_message.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/menus/choice_menu.h"
#include "game/ui/menus/deck_menu_entries.h"

namespace game::CustomBattleMenus {
namespace {

namespace Icons = SelectMenuIconFactory;
using AlertMessage::Message;
constexpr const char* ANY = "指定なし";

std::string NumberOrAny(int number) {
  return number == 0 ? ANY : NumberText(number);
}

// Makes a function that gives the same icon for whatever value. Its users also name the value
// type, as in Always<Icons::Time, int>, so that the name means one definite function.
template <std::shared_ptr<MovieClip> (*ICON)()>
MenuIcon Always(const auto&) {
  return ICON();
}

void PresentTime(std::string title, const std::vector<int>& times, int active, std::string_view unit,
                 Chosen<int> chosen) {
  // The text function keeps unit as a view, so the characters must outlive it; both callers pass
  // literals.
  PresentKeyMenu(
      std::move(title), times, active, [unit](int time) { return TimeText(time, unit); }, Always<Icons::Time, int>,
      std::move(chosen));
}

}  // namespace

std::string MinutesText(int minutes) {
  return NumberText(minutes) + "分";
}

std::string DateText(const DateTime& date) {
  return date.Format("yyyy年MM月dd日");
}

std::string TimeText(int value, std::string_view unit) {
  // One zero goes before numbers below ten: 5 becomes "05分", 30 stays "30分".
  return (value < 10 ? "0" : "") + NumberText(value).append(unit);
}

void PresentBattleDuration(const std::vector<int>& minutes, int active, Chosen<int> chosen) {
  // The row for any duration appears only if the caller's list contains 0.
  PresentKeyMenu(
      "バトル時間", minutes, active, [](int each) { return each == 0 ? ANY : MinutesText(each); },
      Always<Icons::Time, int>, std::move(chosen));
}

void PresentEntryDuration(const std::vector<int>& minutes, int active, Chosen<int> chosen) {
  PresentKeyMenu("エントリー期間", minutes, active, MinutesText, Always<Icons::Time, int>, std::move(chosen));
}

void PresentBattleCount(int active, int least, int most, Chosen<int> chosen) {
  // The 0 for no limit comes first, then the range with both its ends: 3 and 5 give 0, 3, 4, 5. If
  // least is above most, only 0 remains. A range must start above 0, or 0 would be listed twice.
  std::vector<int> counts{0};
  for (int count = least; count <= most; ++count) counts.push_back(count);
  PresentKeyMenu(
      "最大バトル回数", counts, active, NumberOrAny,
      [](int count) { return count == 0 ? Icons::NA() : Icons::BattleCountLimit(); }, std::move(chosen));
}

void PresentDeckCost(std::optional<int> noLimit, int active, Chosen<int> chosen) {
  // An empty noLimit equals no cost, so each row then shows its number. Otherwise the one cost
  // equal to it is shown as unrestricted, though the answer is still that number.
  PresentKeyMenu(
      "最大デッキコスト", CustomBattleInput::COST_LIST, active,
      [noLimit](int cost) { return cost == noLimit ? ANY : NumberText(cost); },
      [noLimit](int cost) { return cost == noLimit ? Icons::NA() : Icons::CostBy(cost); }, std::move(chosen));
}

void PresentReserveDate(const CustomBattleReserveTimeService& times, Chosen<int> chosen) {
  // The values of this menu are positions in Dates(), not dates: three dates give 0, 1, 2.
  std::vector<int> indexes;
  while (indexes.size() < times.Dates().size()) indexes.push_back(static_cast<int>(indexes.size()));
  // The text function refers to the service and doesn't copy it, so the service must live as long
  // as that function is used.
  PresentKeyMenu(
      "大会開始日", indexes, times.DateIndex(),
      [&times](int index) { return DateText(times.Dates().at(static_cast<std::size_t>(index))); },
      Always<Icons::Time, int>, std::move(chosen));
}

void PresentReserveHour(const CustomBattleReserveTimeService& times, Chosen<int> chosen) {
  PresentTime("大会開始時間", times.ActiveHours(), times.CurrentHour(), "時", std::move(chosen));
}

void PresentReserveMinute(const CustomBattleReserveTimeService& times, Chosen<int> chosen) {
  PresentTime("大会開始分", times.ActiveMinutes(), times.CurrentMinute(), "分", std::move(chosen));
}

void PresentAllowJoinAfterStart(std::optional<bool> active, Chosen<std::optional<bool>> chosen) {
  using Answer = std::optional<bool>;
  // The text function first asks whether there is an answer and only then which. An empty one
  // means any, which is not the same as false.
  PresentKeyMenu(
      "途中参加", std::array<Answer, 3>{std::nullopt, true, false}, active,
      [](Answer answer) { return !answer   ? ANY
                                 : *answer ? "可"
                                           : "不可"; },
      [](Answer answer) { return answer ? Icons::Join(*answer) : Icons::NA(); }, std::move(chosen));
}

void PresentBetType(CustomBattleBetType active, Chosen<CustomBattleBetType> chosen) {
  using enum CustomBattleBetType;
  PresentKeyMenu(
      "マッチタイプ", std::array{UNKNOWN, FREE, COIN}, active,
      [](CustomBattleBetType type) { return CustomBattleDefinition::GetTypeName(type); },
      [](CustomBattleBetType type) {
        // UNKNOWN is the choice of any type here and gets the icon for no restriction.
        return type == FREE ? Icons::Free() : type == COIN ? Icons::BattleCoin() : Icons::NA();
      },
      std::move(chosen));
}

void PresentCardLimitation(CustomBattleCardLimitation active, Chosen<CustomBattleCardLimitation> chosen) {
  using enum CustomBattleCardLimitation;
  // These rows have no icon. The return type is spelt out because the lambda would otherwise
  // return nullptr_t and not a MenuIcon.
  PresentKeyMenu(
      "駒制限", std::array{NONE, EXISTS, NOT_EXISTS}, active,
      [](CustomBattleCardLimitation limitation) { return CustomBattleDefinition::GetTypeName(limitation); },
      [](CustomBattleCardLimitation) -> MenuIcon { return nullptr; }, std::move(chosen));
}

void PresentConcept(const std::vector<CustomBattleConceptModel>& concepts, const CustomBattleConceptId& active,
                    Chosen<CustomBattleConceptId> chosen) {
  // The empty id is the row for any concept. Each id put into the list also needs an entry in
  // names, since at() throws for an unknown one.
  std::vector<std::string> ids{""};
  std::map<std::string, std::string> names{{"", ANY}};
  for (const CustomBattleConceptModel& each : concepts) {
    ids.push_back(each.Id.Value);
    names.emplace(each.Id.Value, each.Name);
  }
  // The menu works on plain strings, so the id is unwrapped for it and wrapped again for the
  // answer. The names are copied into the text function, as the local map ends with this call.
  PresentKeyMenu(
      "大会コンセプト", ids, active.Value, [names](const std::string& id) { return names.at(id); },
      [](const std::string& id) { return id.empty() ? Icons::NA() : Icons::Concept(); },
      [chosen = std::move(chosen)](const std::string& id) { chosen({id}); });
}

void PresentEntryRemain(CustomBattleRemainMinutes active, Chosen<CustomBattleRemainMinutes> chosen) {
  // Both bounds go into the text, with the unit once at the end: 10 and 30 give "10〜30分".
  PresentKeyMenu(
      "参加残り時間", CustomBattleInput::ENTRY_REMAIN_MINUTES_LIST, active,
      [](CustomBattleRemainMinutes left) { return NumberText(left.Lower) + "〜" + MinutesText(left.Upper); },
      Always<Icons::Time, CustomBattleRemainMinutes>, std::move(chosen));
}

void PresentUserNum(const std::vector<int>& steps, int active, Chosen<int> chosen) {
  PresentKeyMenu(
      "最大参加人数", steps, active, [](int number) { return NumberText(number); }, Always<Icons::People, int>,
      std::move(chosen));
}

void PresentDeckTypes(const std::vector<DeckType>& active, Chosen<std::vector<DeckType>> chosen) {
  const auto& types = CustomBattleInput::DECK_TYPE_LIST;
  // The filter is built from the same list in the same order, so entry i of Seconds belongs to
  // types[i].
  const auto filter =
      std::make_shared<CustomBattleFilterInfoDeckType>(std::vector<DeckType>(types.begin(), types.end()));
  for (std::size_t i = 0; i < types.size(); ++i)
    filter->Seconds.at(i)->Checked = std::ranges::count(active, types[i]) > 0;
  const auto menu = std::make_shared<FilterViewController>(*CameraHelper::ModalLayer(), "デッキ属性制限", filter);
  // The callback is a member of the menu, so it holds the menu by a plain pointer; a shared one
  // would keep the menu alive for ever. The filter is shared, and so can still be read after
  // Destroy.
  menu->CompleteCallback = [menu = menu.get(), filter, chosen = std::move(chosen)] {
    menu->Destroy();
    chosen(filter->CheckedDeckTypes());
  };
  AppViewController::Present(menu);
}

std::vector<DeckKind> FilterUsableDeckKinds(bool isReservation, std::vector<DeckKind> kinds) {
  // The cup deck is not offered for a reserved tournament; the other kinds keep their order.
  if (isReservation) std::erase(kinds, DeckKind::CUP);
  return kinds;
}

void PresentDeckKind(bool isReservation, const std::string& gloryModeMessage, const std::vector<DeckKind>& choosable,
                     DeckKind active, Chosen<DeckKind> chosen) {
  // Works out the text for a kind that can't be chosen. GLORY_MODE uses the caller's message if
  // there is one and the default otherwise. The reference is enough, as the function is used only
  // within this call.
  const auto refusal = [&gloryModeMessage](DeckKind kind) {
    if (kind == DeckKind::GLORY_MODE && !gloryModeMessage.empty()) return gloryModeMessage;
    return std::string(
        ToMessage(kind == DeckKind::CUP ? Message::UNAVAILABLE_DECK_KIND_CUP : Message::UNAVAILABLE_DECK_KIND_DEFAULT));
  };
  const auto& all = CustomBattleInput::DECK_KIND_LIST;
  std::vector<BattleDeckKindMenu> rows;
  // The rows come from the full list, so a kind missing from choosable still appears, marked as
  // not choosable and with its reason. Only a reservation takes a row away.
  for (const DeckKind kind : FilterUsableDeckKinds(isReservation, {all.begin(), all.end()}))
    rows.push_back({kind, std::ranges::count(choosable, kind) > 0, refusal(kind)});
  DeckMenus::PresentBattleDeckKindMenu("使用可能デッキ", std::move(rows), active, std::move(chosen));
}

}  // namespace game::CustomBattleMenus
