/*
 * Turns a list of concept banners into a radio button menu whose cells carry the banner as their
 * picture. The constructor builds the entries; a choice is kept in selected_, where the opener
 * reads it through SelectedIndex once the menu has completed.
 */
#include "game/screens/tournaments/create/concept_menu.h"

#include "game/screens/tournaments/tournament_cells.h"
#include "game/ui/frame/main_scene.h"

namespace game {
namespace {

using ConceptBanner = CustomBattleConceptBannerView;

MenuEntries EntriesOf(const std::vector<ConceptBannerInfo>& banners, int selectedIndex) {
  MenuEntries entries;
  // The number of entries before the push is the index of the banner at hand, so selectedIndex 1
  // marks the second entry and an index past the end marks none.
  for (const ConceptBannerInfo& banner : banners)
    entries.push_back(RadioButtonInfo(banner.Concept.Name, std::ssize(entries) == selectedIndex));
  return entries;
}

}  // namespace

// EntriesOf reads banners while the base is built, before banners_ takes them by move.
ConceptBannerSelectMenuViewController::ConceptBannerSelectMenuViewController(std::vector<ConceptBannerInfo> banners,
                                                                             int selectedIndex)
    : RadioButtonMenuViewController(*CameraHelper::ModalLayer(), "大会コンセプト", EntriesOf(banners, selectedIndex)),
      banners_(std::move(banners)),
      selected_(selectedIndex) {
  FooterType = SelectMenuFooterType::COMPLETE;
}

SelectMenuCell::Icons ConceptBannerSelectMenuViewController::CreateIconsAt(int index) const {
  const ConceptBannerInfo& info = banners_.at(static_cast<std::size_t>(index));
  const auto banner = std::make_shared<ConceptBanner>();
  banner->Update(info.Concept.Id, info.BannerCard, ConceptBanner::DEFAULT_WIDTH, ConceptBanner::DEFAULT_HEIGHT);
  return {.picture = banner, .pictureHeight = ConceptBanner::DEFAULT_HEIGHT};
}

float ConceptBannerSelectMenuViewController::GetCellHeight(int) const {
  return SelectMenuCell::GetHeightWithPicture(ConceptBanner::DEFAULT_HEIGHT);
}

void ConceptBannerSelectMenuViewController::OnSelectMenuCell(int index) {
  selected_ = index;
  RadioButtonMenuViewController::OnSelectMenuCell(index);
}

}  // namespace game
