/*
 * Asks for a year and a month of birth until the player confirms them or closes the question.
 * EnterBirthday keeps the choice made so far and shows the alert again after each step, opening a
 * menu of numbers for the year or the month. Alert and menu report through callbacks, each of
 * which completes a source whose task the loop awaits.
 */
#include "game/screens/purchase/birthday.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/menus/select_menu.h"

namespace game {
namespace {

constexpr int START_YEAR = 1940, DEFAULT_YEAR = 2000;

class NumberMenu : public RadioButtonMenuViewController {
 public:
  NumberMenu(std::string title, int first, int last, int active)
      : RadioButtonMenuViewController(*CameraHelper::ModalLayer(), std::move(title), Entries(first, last, active)) {
    FooterType = SelectMenuFooterType::COMPLETE;
  }

 private:
  static MenuEntries Entries(int first, int last, int active) {
    MenuEntries entries;
    for (int number = first; number <= last; ++number)
      entries.push_back(RadioButtonInfo(NumberText(number), number == active));
    return entries;
  }
  // Scrolls to the number chosen before. One entry must be checked for this, so the active number
  // has to lie between first and last.
  void OnViewAdded() override { ScrollByIndex(CheckedIndexes().front()); }
};

// `active` is what was chosen last, or what to begin with.
Task<int> ChooseNumber(std::string title, int first, int last, int active) {
  const auto menu = std::make_shared<NumberMenu>(std::move(title), first, last, active);
  const CompletionSource<int> chosen;
  // The callback belongs to the menu itself, so it holds a plain pointer. A shared one would make
  // the menu keep itself alive.
  menu->CompleteCallback = [menu = menu.get(), chosen, first] {
    const std::vector<int> checked = menu->CheckedIndexes();
    menu->Destroy();
    // The index counts from the first number: index 60 in a menu that starts at 1940 is the year
    // 2000. With nothing checked the first number is taken.
    chosen.SetResult(first + (checked.empty() ? 0 : checked.front()));
  };
  AppViewController::Present(menu);
  return chosen.GetTask();
}

enum class Choice { YEAR, MONTH, COMPLETE, CLOSE };

Task<Choice> AskForBirthday(const Birthday& birthday) {
  const CompletionSource<Choice> chosen;
  const auto choose = [chosen](Choice choice) { return [chosen, choice] { chosen.SetResult(choice); }; };
  AlertsFactory::TembrilSetBirthdayAlert(
      birthday.year, birthday.month, choose(Choice::YEAR), choose(Choice::MONTH),
      [chosen](const CanvasAlert& alert, int) {
        chosen.SetResult(alert.IsSelectPositive() ? Choice::COMPLETE : Choice::CLOSE);
      });
  return chosen.GetTask();
}

}  // namespace

Task<std::optional<Birthday>> EnterBirthday() {
  Birthday birthday;
  for (;;) {
    const Choice choice = co_await AskForBirthday(birthday);
    if (choice == Choice::CLOSE) co_return std::nullopt;
    if (choice == Choice::COMPLETE) {
      // Any answer but yes leads back to the alert, with year and month kept.
      if (const int answer =
              co_await AlertsFactory::CreateComfirmAge(birthday.year, birthday.month).WaitUntilSelected();
          answer == AlertIndex::POSITIVE)
        co_return birthday;
    } else if (choice == Choice::YEAR) {
      // The list reaches at least to the default year, so that this can be checked even if the
      // clock shows an earlier one.
      const int end = std::max(APIClock::Year(), DEFAULT_YEAR);
      Task<int> choosing = ChooseNumber("西暦", START_YEAR, end, birthday.year > 0 ? birthday.year : DEFAULT_YEAR);
      birthday.year = co_await choosing;
    } else {
      // A month not chosen yet is 0, which the menu lacks, so it opens at 1.
      birthday.month = co_await ChooseNumber("月", 1, 12, std::max(birthday.month, 1));
    }
  }
}

}  // namespace game
