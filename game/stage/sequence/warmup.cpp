/*
 * Takes pieces and figures from the battle's pools before their cards are placed and files them by
 * wave and card id, while routines load their pictures. An entry exists as soon as the preparing
 * call returns its routine, which keeps a card from being prepared twice and lets
 * RequireCharaAssetPool hand it out at once. The pools and the piece atlas must be ready before
 * any card is prepared. On the way back the figures of a wave return first and its pieces wait for
 * ReturnOldWavePiece. All of it lives in one Prepared, shared across the stage.
 */
#include "game/stage/sequence/warmup.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/sequence/atlas_camera.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/arrivals.h"

namespace game::BattleWarmup {
namespace {

using R = Routine2;

struct Prepared {
  ObjectRef container;
  std::map<int, std::map<std::string, CharaAssetPool>> pools;
  std::vector<Handle<GamePiece>> oldWavePieces;
  std::vector<BundleReference> pictures;  // of the atlases: hand pieces show them too
};

Prepared& SharedPrepared() {
  return StageState<Prepared>();
}

// A given piece is used as it is, otherwise one comes from the pool. Either way it takes the
// region and is scaled to zero, so it stays invisible until something scales it up.
GamePiece& NewPiece(GamePiece* given, Region region) {
  GamePiece* piece = given ? given : BattleObjectPool::PiecePool().New();
  if (!piece) throw std::logic_error("There are no pieces before the battle's pools are built.");
  piece->SetRegion(region);
  piece->GetTransform().SetLocalScale({0, 0, 0});
  return *piece;
}

// Its entry is there at once, so that nobody prepares the card a second time while its pictures load.
Routine2Ptr PrepareDeckCard(int waveId, const BattleCard& card, GamePiece& piece, bool isOnBoard, bool isPrevented) {
  GameChara* chara = BattleObjectPool::CharaPool().New();
  if (!chara) throw std::logic_error("There are no figures before the battle's pools are built.");
  SceneObject& container = GetContainer(waveId);
  // A piece already on the board keeps its place in the scene; only the figure goes into the
  // container.
  if (!isOnBoard) piece.Object().SetParent(&container, false);
  chara->Object().SetParent(&container, false);
  GetPool(waveId)[card.UqId] = {&piece, chara};
  // The level is read from the secondary skill even when "AVOID" replaces its id, so the card must
  // have one.
  const GamePiece::Character character{.assetId = card.AssetId,
                                       .cardUqId = card.UqId,
                                       .tribe = card.Tribe,
                                       .skillID = isPrevented ? "AVOID" : card.Skill_Secondary->Id,
                                       .skillLv = card.Skill_Secondary->Level,
                                       .hasRichVoice = card.HasRichVoice,
                                       .voiceId = card.CharacterVoice};
  return R::Parallel({piece.RegisterChara(character), chara->SetTex(card.AssetId)});
}

Routine2Ptr PrepareNextCard(const GameMaster& game, const BattleDeck& deck, bool isPlayers) {
  if (!deck.HasRestCard()) return R::Empty();
  // Only looks at the top card of the rest; the deck is not changed.
  return PreInstantiate(game.Battle->WaveID, {deck.RestCards.front()}, deck.Region, isPlayers, true);
}

// That of this wave, and against the computer those of the waves to come.
Routine2Ptr PrepareOpeningHands(const GameMaster& game) {
  const auto& decks = BattleContext::Instance().DeckRegistry.PlayersDecks;
  // Against another player `last` is 0, so the loop covers the current wave alone. Otherwise, in
  // wave 2 of 3 decks, it covers waves 2 and 3, taking the current deck from the game and wave 3
  // from decks[2].
  const int current = game.Battle->WaveID, last = CurrentScene().IsGameModePvP() ? 0 : static_cast<int>(decks.size());
  const Routine2Ptr all = R::Parallel();
  for (int wave = current; wave <= std::max(current, last); ++wave) {
    const BattleDeck& deck = wave == current ? *game.PlayersDeck : *decks[wave - 1];
    all->Add(PreInstantiate(wave, deck.BackStage.AllEntries(), game.PlayersRegion(), true, true));
  }
  return all;
}

bool IsPvPGuest() {
  return CurrentScene().IsGameModePvP() && !CurrentScene().IsPvPHost;
}

// The cell is taken by value because the coroutine goes on over several frames. If loading fails,
// the atlas cell is left as it was.
Steps LoadIntoAtlas(PieceAtlasCellInfo cell) {
  const AssetBundleUtils::Load load = AssetBundleUtils::LoadChara(cell.AssetID, "piece", true);
  while (load->keepWaiting()) co_yield NEXT_FRAME;
  if (load->HasError()) co_return;
  SharedPrepared().pictures.push_back(AssetBundleManager::Hold("chara/piece/" + cell.AssetID));
  if (RenderTextureCamera* camera = PieceAtlasGenerator::GetRenderTextureCamera(cell.Address.AtlasName)) {
    camera->SetCharaIcon(cell.Address.AtlasCellIndex, load->GetAsset<Texture>(), cell.Tribe);
  }
}

}  // namespace

// --- what is prepared

std::map<std::string, CharaAssetPool>& GetPool(int waveId) {
  // The lookup creates an empty pool for a wave not seen before, so callers need no check.
  return SharedPrepared().pools[waveId];
}

const CharaAssetPool* RetrieveCharaAssetPool(int waveId, const std::string& cardUqId) {
  const auto& pool = GetPool(waveId);
  const auto found = pool.find(cardUqId);
  return found == pool.end() ? nullptr : &found->second;
}

void RemoveCharaAssetPool(int waveId, const std::string& cardUqId) {
  GetPool(waveId).erase(cardUqId);
}

// Both the inactive root and the wave's child, such as "battle2", are made on first use. Since the
// root is inactive, nothing beneath it is shown.
SceneObject& GetContainer(int waveId) {
  ObjectRef& container = SharedPrepared().container;
  if (!container) {
    container = &SceneObject::Create("_warmup_", CurrentScene().Root.Get());
    container->transform.SetPosition({0, 70, 0});
    container->SetActive(false);
  }
  const std::string name = "battle" + NumberText(waveId);
  SceneObject* found = container->Find(name);
  return found ? *found : SceneObject::Create(name, container.Get());
}

// --- preparing

Routine2Ptr CreateCharaAssetPool(int waveId, const BattleCardPtr& card, Region region, bool /*isPlayersCard*/,
                                 bool reqDetailVeiw, GamePiece* gamepiece, bool isPreventedCharaComboSkill) {
  if (!PieceAtlas::IsPrepared()) throw std::logic_error("駒アトラスがまだない");
  // With an entry already there the call does nothing, and a given piece is not touched either.
  if (!card || RetrieveCharaAssetPool(waveId, card->UqId)) return R::Empty();
  GamePiece& piece = NewPiece(gamepiece, region);
  // Metamorphosed and summoned cards take their own ways, before the detail view is registered.
  if (card->IsMetamorphosed) return MetamorphosisPresentation::CreateGenerative(card, piece, nullptr, waveId);
  if (card->IsSummoned)
    return SummonPresentation::CreateSummoned(piece, card, nullptr, waveId, isPreventedCharaComboSkill);
  if (reqDetailVeiw) CharaDetailPresentation::Register(card->UqId, *card);
  return PrepareDeckCard(waveId, *card, piece, gamepiece != nullptr, isPreventedCharaComboSkill);
}

CharaAssetPool RequireCharaAssetPool(int waveId, const BattleCardPtr& card, Region region, bool isPlayersCard) {
  if (!RetrieveCharaAssetPool(waveId, card->UqId)) {
    StartStageRoutine(CreateCharaAssetPool(waveId, card, region, isPlayersCard, true));
  }
  // The card must not be null. This relies on the entry being made during the call above, not
  // later in its routine; otherwise at() throws.
  return GetPool(waveId).at(card->UqId);
}

Routine2Ptr PreInstantiate(int waveId, const BattleCardList& cards, Region region, bool isPlayersCard,
                           bool reqDetailVeiw) {
  // The function refers to the parameters, so it has to run before this returns. A card listed
  // twice is prepared once, since the second call finds the entry.
  return ParallelOver(cards, [&](const BattleCardPtr& card) {
    return CreateCharaAssetPool(waveId, card, region, isPlayersCard, reqDetailVeiw);
  });
}

Routine2Ptr WarmupPlayersTurn(const GameMaster& game, bool forceInit) {
  // In the first two turns the guest gets nothing here; its opening hand comes from
  // WarmupPlayersTurn_ForPvPGuest.
  if (IsPvPGuest() && game.TurnCount <= 2) return R::Empty();
  if (forceInit && !CurrentScene().IsGameModeFirstPlay()) return PrepareOpeningHands(game);
  return PrepareNextCard(game, *game.PlayersDeck, true);
}

Routine2Ptr WarmupPlayersTurn_ForPvPGuest(const GameMaster& game) {
  return IsPvPGuest() ? PrepareOpeningHands(game) : R::Empty();
}

Routine2Ptr WarmupOpponentsTurn(const GameMaster& game) {
  const BattleDeck& deck = *game.OpponentsDeck;
  const bool isFirstPlay = CurrentScene().IsGameModeFirstPlay();
  BattleCardList cards = deck.BackStage.AllEntries();
  // The check for an empty hand matters, as resize would add an element to it.
  if (isFirstPlay && !cards.empty()) cards.resize(1);
  return R::Parallel({PreInstantiate(game.Battle->WaveID, cards, deck.Region, false, true),
                      !isFirstPlay && game.TurnCount >= 3 ? PrepareNextCard(game, deck, false) : R::Empty()});
}

// --- giving back

void ClearPoolByWaveId_forCharaAndParticles(int waveId) {
  // The pool is emptied before its entries are handed back, so a later lookup cannot find a figure
  // that has already been returned.
  for (const auto& [uqId, entry] : std::exchange(GetPool(waveId), {})) {
    if (entry.Chara) entry.Chara->ReturnToPool();
    SharedPrepared().oldWavePieces.push_back(entry.Piece);
  }
}

void ReturnOldWavePiece() {
  for (const Handle<GamePiece>& piece : std::exchange(SharedPrepared().oldWavePieces, {})) {
    if (piece) piece->ReturnToPool();
  }
}

void ClearPool() {
  // Walks a copy, as each call empties a pool in the shared map.
  for (const auto& [waveId, pool] : std::map(SharedPrepared().pools)) ClearPoolByWaveId_forCharaAndParticles(waveId);
  ReturnOldWavePiece();
  SharedPrepared().pools.clear();
}

void DestroyContainer() {
  ClearPool();  // what waits in it belongs to the pools
  // The reference is cleared as well, so the next GetContainer builds a new root.
  if (const ObjectRef container = std::exchange(SharedPrepared().container, nullptr)) container->Destroy();
}

void UnloadCharaAssets() {
  // The references that hold the picture bundles go first, then the materials.
  SharedPrepared().pictures.clear();
  AssetBundleUtils::UnloadAllCharaMaterials();
}

void Destroy() {
  DestroyContainer();
  UnloadCharaAssets();
  UnloadSwfs();
}

// --- the atlases

Routine2Ptr AtlasTask(const std::vector<PieceAtlasCellInfo>& cells) {
  return ParallelOver(cells, [](const PieceAtlasCellInfo& cell) -> Steps {
    // A picture without a cell in an atlas is not loaded.
    return cell.Address.HasCell() ? LoadIntoAtlas(cell) : nullptr;
  });
}

Routine2Ptr RenderAtlasTask() {
  return R::Func([] {
    for (AtlasName name : {AtlasName::ATLAS_1, AtlasName::ATLAS_2, AtlasName::ATLAS_3}) {
      RenderTextureCamera* camera = PieceAtlasGenerator::GetRenderTextureCamera(name);
      if (!camera) continue;
      // The ice is taken off before the atlas is rendered, so that the new image does not contain
      // it.
      camera->RemoveIceAll();
      camera->Rendering();
    }
  });
}

}  // namespace game::BattleWarmup
