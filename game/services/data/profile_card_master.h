// The master of profile cards in memory: the skins and characters that a card can be dressed with. Asking for one that
// is not there raises std::invalid_argument.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/master_registries.h"
#include "game/definitions/cards/meta_card.h"
#include "game/models/profile/profile_card_kinds.h"
#include "game/services/data/master_file.h"

namespace game {

class ReferenceMetaCardUseCase;

class ProfileCardSkinMasterRegistry {
 public:
  void UpdateMaster(std::vector<ProfileCardSkinItemDTO> rows);

  const std::vector<ProfileCardSkinItemDTO>& GetAllItem() const { return rows_; }
  const std::vector<ProfileCardSkinItemDTO>& GetCategoryItems(ProfileCardSkinCategory category) const;
  const ProfileCardSkinItemDTO& GetItem(ProfileCardSkinCategory category, std::string_view itemId) const;
  int MaxGrade(ProfileCardSkinCategory category) const;

 private:
  std::vector<ProfileCardSkinItemDTO> rows_;
  RowsByText<std::vector<ProfileCardSkinItemDTO>> categories_;
};

class ProfileCardCharaRegistry {
 public:
  void UpdateMaster(const std::vector<ProfileCardCharaDTO>& rows);  // refuses a card that comes twice

  const ProfileCardCharaDTO& GetCharaDTO(std::string_view cardId) const;
  std::span<const ProfileCardCharaDTO> GetAllChara() const { return rows_.Rows(); }

 private:
  RowsByText<ProfileCardCharaDTO> rows_;
};

struct ProfileCardRegistries {
  ProfileCardSkinMasterRegistry Skins;
  ProfileCardCharaRegistry Charas;
};

class ProfileCardModelGenerator : public IProfileCardModelGenerator {
 public:
  static const ProfileCardModelGenerator& Instance();  // of the master that the server has named

  // Both must outlive this.
  ProfileCardModelGenerator(const ProfileCardRegistries& master, const ReferenceMetaCardUseCase& cards)
      : master_(master), cards_(cards) {}

  int MaxGrade(ProfileCardSkinCategory category) const { return master_.Skins.MaxGrade(category); }
  ProfileCardSkinModel CreateSkin(ProfileCardSkinCategory category, std::string_view id) const override;
  std::vector<ProfileCardSkinModel> CreateCategorySkins(ProfileCardSkinCategory category) const;
  std::vector<ProfileCardSkinModel> CreateAllSkins() const;
  ProfileCardCharaModel CreateChara(std::string_view cardId) const override;
  std::vector<ProfileCardCharaModel> CreateAllCharas() const;

 private:
  const ProfileCardRegistries& master_;
  const ReferenceMetaCardUseCase& cards_;
};

}  // namespace game
