/*
 * Supplies ready parts for filter groups: icon makers that create a picture only when called, and
 * the three tribes' entries, whose order ties a checked index to its tribe.
 */
#include "game/ui/menus/table_filter.h"

#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game::FilterEntries {

IconMaker Symbol(std::string name) {
  return [name = std::move(name)] { return SelectMenuIconFactory::Create(name); };
}

std::vector<FilterEntry> Tribes() {
  std::vector<FilterEntry> entries;
  for (const Tribe tribe : {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON})
    entries.push_back({std::string(CommonDefinition::GetName(tribe)) + "属性",
                       [tribe] { return SelectMenuIconFactory::TribeAt(tribe); }});
  return entries;
}

}  // namespace game::FilterEntries
