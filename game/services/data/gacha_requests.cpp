/*
 * Fetches the gacha list through its cache and carries out draws. Both build their models with a
 * reader made from the current static data. A draw also passes on what its answer says of the
 * tutorial and of the list.
 */
#include "game/services/data/gacha_requests.h"

#include "game/services/data/paying.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"

namespace game {
namespace {

// Adds the current reader, so that the cache can build the list from the node alone.
struct ReadList : GachaListModel {
  explicit ReadList(const JsonNode& node) : GachaListModel(node, CurrentGachaReader()) {}
};

}  // namespace

GachaReader CurrentGachaReader() {
  return {CurrentRewardReader(), StaticData::Instance().Gacha};
}

namespace GachaAPIRepository {

Task<std::shared_ptr<GachaListModel>> GetList() {
  const std::shared_ptr<ReadList> list = co_await GachaListAPICache().RetrieveAsync<ReadList>();
  const GachaSetting& settings = StaticData::Instance().Gacha;
  // This runs at each call and on the shared list itself, so setting the same ids again has to do
  // no harm.
  for (const auto* ids : {&settings.MiracleGachaIds, &settings.DeckGachaIds, &settings.Anniv.GachaIds})
    list->SetMiracleGacha(*ids);
  co_return list;
}

Task<std::shared_ptr<const ImmutableGachaResultModel>> Draw(APIRequest request, Gacha gacha) {
  auto drawing = SendPaying(request, [gacha](const JsonNode& data) {
    return std::make_shared<const ImmutableGachaResultModel>(gacha, data, CurrentGachaReader());
  });
  const std::shared_ptr<const ImmutableGachaResultModel> result = co_await drawing;
  // An empty status leaves the player's tutorial where it stands.
  if (!result->TutorialStatus.empty()) UserManager::Instance().ChangeTutorialStatus(result->TutorialStatus);
  SetResultGachaListHash(result->GachaListHash);
  result->UpdateGacha();
  co_return result;
}

}  // namespace GachaAPIRepository
}  // namespace game
