// What the editor of a profile card offers of each part: all that the player owns, in his order and through his
// filters.
#pragma once

#include <map>
#include <string>

#include "game/models/profile/profile_card_lists.h"
#include "game/services/data/profile_card_master.h"
#include "game/ui/menus/profile_filters.h"
#include "game/ui/menus/sort_info.h"

namespace game {

class ProfileCardWardrobe {
 public:
  // The master must outlive this. What it lacks is left out.
  ProfileCardWardrobe(ProfileCardItemList items, const ProfileCardModelGenerator& master);

  // The device remembers these two; the rest begins anew with each visit.
  ProfileCardItemCategory Category() const { return category_.CurrentSort(); }
  void SetCategory(ProfileCardItemCategory category);
  bool IsChara() const { return ProfileCardDefinition::IsChara(Category()); }

  SortInfo<ProfileCardSkinSort>& SkinSort() { return skins_.at(Category()).sort; }
  SortInfo<ProfileCardCharaSort>& CharaSort() { return charaSort_; }
  std::string_view SortName() const;
  std::shared_ptr<IFilterInfoList> Filter() const;
  bool IsOnlyMaxGrade = false;  // of each skin
  std::string SearchText;       // among the characters

  void Refresh();  // after any of these has changed
  // One of them is empty, by the category. A frame without an id stands for none.
  const ProfileCardSorter::Skins& ShownSkins() const { return shownSkins_; }
  const ProfileCardSorter::Charas& ShownCharas() const { return shownCharas_; }

  PossessionSkinItemDetailDTO DetailOfSkin(const std::string& itemId) const;
  PossessionCharaDetailDTO DetailOfChara(const std::string& cardId) const;

 private:
  struct Skins {
    SortInfo<ProfileCardSkinSort> sort;
    std::shared_ptr<ProfileCardFilterSkinInfoList> filter;
    ProfileCardSorter::Skins all;  // each once for every grade that it has reached
  };

  const ProfileCardModelGenerator& master_;
  ProfileCardItemList items_;
  SortInfo<ProfileCardItemCategory> category_;
  SortInfo<ProfileCardCharaSort> charaSort_;
  std::shared_ptr<ProfileCardFilterCharaInfoList> charaFilter_ = std::make_shared<ProfileCardFilterCharaInfoList>();
  std::map<ProfileCardItemCategory, Skins> skins_;
  ProfileCardSorter::Charas charas_;
  ProfileCardSorter::Skins shownSkins_;
  ProfileCardSorter::Charas shownCharas_;
};

}  // namespace game
