/*
 * Turns what the player owns into two stores, skins by category and characters apart, and keeps
 * the filtered and sorted list of the current category ready to show. The constructor makes the
 * entries through the master, restores the remembered sorts and ends with a first Refresh. A later
 * change of search text, grade switch, sort or filter does not show until Refresh runs again;
 * SetCategory calls it itself. Details are worked out on request from the possessions kept here.
 */
#include "game/screens/profile_cards/card_wardrobe.h"

#include "game/base/crash_report.h"

namespace game {
namespace {

template <class Keys>
auto ListOf(const Keys& keys) {
  // The parentheses matter: with braces this would become a vector holding the two iterators
  // instead of the keys between them.
  return std::vector(keys.begin(), keys.end());
}

// Adds what `make` gives, or says why there is nothing.
template <class List, class Make>
void AddIfKnown(List& list, Make make) {
  try {
    // An entry that the master cannot make costs only itself: the exception is logged and the
    // caller's loop goes on with the next possession.
    make(list);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
}

}  // namespace

ProfileCardWardrobe::ProfileCardWardrobe(ProfileCardItemList items, const ProfileCardModelGenerator& master)
    : master_(master),
      items_(std::move(items)),
      category_("profile_card_category", ListOf(ProfileCardDefinition::AllItemCategories)),
      charaSort_("profile_card_chara_sort", ListOf(ProfileCardDefinition::AllCharaSorts)) {
  category_.RestoreSort();
  charaSort_.RestoreSort();
  for (const ProfileCardItemCategory category : ProfileCardDefinition::AllItemCategories) {
    if (ProfileCardDefinition::IsChara(category)) continue;
    const ProfileCardSkinCategory kind = ProfileCardDefinition::SkinCategory(category);
    Skins skins{
        {"profile_card_skin_sort_" + std::string(EnumName(kind)), ListOf(ProfileCardDefinition::AllSkinItemSorts)},
        std::make_shared<ProfileCardFilterSkinInfoList>(master.MaxGrade(kind)),
        {}};
    skins.sort.RestoreSort();
    for (const ProfileCardPossession& owned : items_.GetAllItems(category)) {
      AddIfKnown(skins.all, [&](ProfileCardSorter::Skins& list) {
        const ProfileCardSkinModel skin = master.CreateSkin(kind, owned.ItemId.Value);
        // A skin whose count reaches grade 3 gives three entries, for grades 1, 2 and 3; one at
        // grade 0 gives none.
        for (int grade = 1; grade <= skin.Grade(owned.Count); ++grade)
          list.push_back(ProfileCardPossessionSkinDTO::Of(owned, skin, grade, false));
      });
    }
    skins_.emplace(category, std::move(skins));
  }
  for (const ProfileCardPossession& owned : items_.GetAllCharas()) {
    AddIfKnown(charas_, [&](ProfileCardSorter::Charas& list) {
      list.push_back(ProfileCardPossessionCharaDTO::Of(owned, master.CreateChara(owned.ItemId.Value), false));
    });
  }
  Refresh();
}

void ProfileCardWardrobe::SetCategory(ProfileCardItemCategory category) {
  category_.SetCurrentSort(category);
  Refresh();
}

std::string_view ProfileCardWardrobe::SortName() const {
  return IsChara() ? ProfileCardDefinition::GetName(charaSort_.CurrentSort())
                   : ProfileCardDefinition::GetName(skins_.at(Category()).sort.CurrentSort());
}

std::shared_ptr<IFilterInfoList> ProfileCardWardrobe::Filter() const {
  if (IsChara()) return charaFilter_;
  return skins_.at(Category()).filter;
}

void ProfileCardWardrobe::Refresh() {
  shownSkins_.clear();
  shownCharas_.clear();
  if (IsChara()) {
    shownCharas_ = charaFilter_->Filter(charas_, SearchText, charaSort_.CurrentSort());
    return;
  }
  const Skins& skins = skins_.at(Category());
  shownSkins_ = skins.filter->Filter(skins.all, IsOnlyMaxGrade, skins.sort.CurrentSort());
  // Put in after filtering and sorting, so the entry for no frame stays first and is there even
  // when no owned frame passes.
  if (Category() == ProfileCardItemCategory::FRAME)
    shownSkins_.insert(shownSkins_.begin(), ProfileCardPossessionSkinDTO());
}

PossessionSkinItemDetailDTO ProfileCardWardrobe::DetailOfSkin(const std::string& itemId) const {
  return ProfileCardItemService(master_, items_.GetAllItems(Category()), {}).DetailSkinDTO({Category(), itemId});
}

PossessionCharaDetailDTO ProfileCardWardrobe::DetailOfChara(const std::string& cardId) const {
  return ProfileCardItemService(master_, {}, items_.GetAllCharas())
      .DetailCharaDTO({ProfileCardItemCategory::CHARA, cardId});
}

}  // namespace game
