/*
 * Builds the header above a list of friends and the menu that changes its order. Neither function
 * keeps state of its own: the caller's callbacks move into the buttons or the menu, so what they
 * capture has to live as long as these can call them.
 */
#include "game/ui/players/friend_list_header.h"

#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/menus/choice_menu.h"

namespace game {

std::shared_ptr<BoxHeader> FriendListHeaderView::Create(std::function<void()> protectedOnly, std::function<void()> sort,
                                                        std::function<void(const std::string&)> searched,
                                                        std::function<void(bool)> searchShown) {
  const auto header = std::make_shared<BoxHeader>();
  header->SetLeftButton(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "Icon_Check"), "保護中のみ表示", 20, 17,
                        std::move(protectedOnly));
  header->AddSortButton(std::move(sort));
  // A search without a value is passed on as an empty string, so `searched` has one case for no
  // search.
  header->AddSearchButton([searched = std::move(searched)](const auto& text) { searched(text.value_or("")); },
                          std::move(searchShown), "戦友名検索");
  return header;
}

void PresentFriendSortMenu(FriendSort active, std::function<void(FriendSort)> chosen) {
  const std::vector<FriendSort> sorts(FriendDefinition::ALL_SORT.begin(), FriendDefinition::ALL_SORT.end());
  MenuEntries entries;
  // Walks `sorts` itself, so that each title stands at the same position as its value.
  for (const FriendSort sort : sorts)
    entries.push_back(RadioButtonInfo(std::string(FriendDefinition::SortTitle(sort)), sort == active));
  const auto menu = std::make_shared<ChoiceMenu<FriendSort>>("並び替え", entries, sorts, active);
  menu->Icon = SelectMenuIconFactory::FriendFilter;
  PresentChoice(menu, std::move(chosen));
}

}  // namespace game
