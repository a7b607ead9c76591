// The files of the card master and of the profile-card master, as the content server publishes them and as the program
// keeps them: 16 random bytes, then one MessagePack record under AES-128. Records are arrays without names; the order
// of their members is the format.
//
//   std::string file = EncodeMaster(ReadMasterTables("content/master"), key);
//   MasterRows rows = DecodeMaster<MasterRows>(file, key);
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/crypt.h"
#include "engine/base/message_pack.h"
#include "game/base/names.h"
#include "game/base/text/aes_utils.h"
#include "game/definitions/cards/content_master.h"

namespace game {

void Describe(Members& m, CardDTO& row);
void Describe(Members& m, SkillGroupDTO& row);
void Describe(Members& m, SkillDTO& row);
void Describe(Members& m, SkillLevelDTO& row);
void Describe(Members& m, CardEvolutionsDTO& row);
void Describe(Members& m, CardLevelDTO& row);
void Describe(Members& m, SkillSearchDTO& row);
void Describe(Members& m, MasterRows& rows);

// The address from which the stored master came. Its cipher does not notice a changed bit, so its file has a digest.
struct MasterPath {
  std::string Path;
  std::string Digest{};

  void Describe(Members& m) { m("Path", Path)("Digest", Digest); }
};

// What a player can dress the profile card with.
struct ProfileCardSkinItemDTO {
  std::string Category;
  std::string ItemId;
  std::string Name;
  int Rarity = 0;
  std::array<std::optional<std::string>, 5> GradePartsJson;  // by grade; any may be absent
  std::string DataJson;
  int SkinCoin = 0;
  int SaleSkinCoin = 0;

  std::vector<std::string> GradeParts() const;  // of the grades that the item has
  int MaxGrade() const { return static_cast<int>(GradeParts().size()); }
  void Describe(Members& m);
};

struct ProfileCardCharaDTO {
  std::string CardId;
  int Rarity = 0;
  int SkinCoin = 0;
  int SaleSkinCoin = 0;

  void Describe(Members& m);
};

struct ProfileCardMaster {
  std::vector<ProfileCardSkinItemDTO> ProfileCardItems;
  std::vector<ProfileCardCharaDTO> ProfileCardCharas;

  void Describe(Members& m);
};

// From profile_skins.txt and profile_charas.txt. A mistake in a table raises std::invalid_argument.
ProfileCardMaster ReadProfileCardTables(const std::string& folder);

template <class T>
std::string EncodeMaster(const T& record, std::string_view key) {
  return AESUtils::ToEncodeMessagePack(TextOf(WriteMessagePack(record)), key);
}

// A CryptError for a file that is damaged or under another key, a MessagePackError for one that holds something else.
template <class T>
T DecodeMaster(std::string_view file, std::string_view key) {
  const std::string record = AESUtils::ToDecodeMessagePack(file, key);
  return ReadMessagePack<T>(BytesOf(record));
}

}  // namespace game
