/*
 * Builds the routines that show cards arriving through skills: summons, metamorphoses and
 * revivals. They share one path: load the card's pictures if it is a generated one, take a figure
 * from the pool, dress the piece, greet with voice and icon, and show the effects of its skill.
 * Much of this is wrapped in Lazy or Func and runs when its turn comes, so it matters which values
 * are read at the call and which later. The ModelVisitor is held by reference throughout and must
 * outlive the routines. Pictures are kept in StageState by asset id, figures in the wave's pool by
 * UqId.
 */
#include "game/stage/shows/arrivals.h"

#include <algorithm>
#include <map>

#include "engine/draw/material.h"
#include "game/battle/board/cell.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/summon_presentation_count.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/material_cache.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/star_skills.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;

// --- the pictures of cards that have no cell in the atlases

struct CardPictures {
  // Cards with the same AssetId share one entry and so its two materials.
  std::map<std::string, CardMaterialCache> byAssetId;
};

// Makes an empty entry on first use, so callers test the materials for null and not the entry.
// References into a std::map stay valid when others are added.
CardMaterialCache& PicturesOf(const BattleCard& card) {
  return StageState<CardPictures>().byAssetId[card.AssetId];
}

// The test for loaded pictures waits until the routine runs. In a series with the same asset
// twice, the first has filled the entry by the time the second looks, and the second loads
// nothing.
Routine2Ptr LoadPictures(const BattleCardPtr& card) {
  return R::Lazy([card] {
    // Both materials are needed to skip the load; with one of them missing, both are fetched
    // again.
    if (PicturesOf(*card).Material_Piece && PicturesOf(*card).Material_Chara) return R::Empty();
    // The piece picture is redrawn with the colour of the tribe, whereas the figure below uses its
    // picture as loaded.
    const auto takePiece = [card](std::shared_ptr<Texture> picture) {
      PicturesOf(*card).Material_Piece = std::make_shared<Material>(
          "Custom/Summon", PieceAtlasGenerator::DrawTribeColorToTexture(*picture, card->Tribe));
    };
    const auto takeFigure = [card](std::shared_ptr<Texture> picture) {
      PicturesOf(*card).Material_Chara = std::make_shared<Material>("Custom/Chara", std::move(picture));
    };
    return R::Parallel(
        {LoadCharaPicture(card->AssetId, "piece", takePiece), LoadCharaPicture(card->AssetId, "512", takeFigure)});
  });
}

// --- pieces and figures

struct Dress {
  // The defaults describe a plain piece, so callers name what differs. The order of the fields
  // counts: {iceCount > 0} sets isFrozen alone.
  bool isFrozen = false, isSecret = false, isPreventedCombo = false;
};

// A prevented combo replaces the id of the secondary skill with "AVOID", and a generated card is
// registered with level 1 whatever level its skill has. Cards that aren't generated need no
// material of their own here.
Routine2Ptr DressPiece(Handle<GamePiece> piece, const BattleCardPtr& card, Dress dress) {
  const GamePiece::Character character{card->AssetId,
                                       card->UqId,
                                       card->Tribe,
                                       dress.isPreventedCombo ? "AVOID" : card->Skill_Secondary->Id,
                                       card->IsGenerated() ? 1 : card->Skill_Secondary->Level,
                                       card->HasRichVoice,
                                       card->CharacterVoice,
                                       dress.isSecret,
                                       dress.isFrozen};
  if (!card->IsGenerated()) return piece->RegisterChara(character);
  // The material is read in a Lazy step after the load; read at the call, it could still be null.
  return R::Serial({LoadPictures(card), R::Lazy([=] {
                      return piece->RegisterChara(character, PicturesOf(*card).Material_Piece, card->Id);
                    })});
}

// Takes a figure now, and enters both among those of the wave; the routine brings its picture.
Routine2Ptr PrepareFigure(GamePiece& piece, const BattleCardPtr& card, GameBoardCellView* cell, int waveId) {
  const Handle<GameChara> chara = BattleObjectPool::CharaPool().New();
  // With no figure to be had, nothing is entered in the wave's pool and the piece stays unchanged.
  if (!chara) return R::Empty();
  chara->Object().SetParent(&BattleWarmup::GetContainer(waveId));
  // A piece that already has a parent stays where it is; a loose one goes to the wave's container
  // beside its figure.
  if (!piece.Object().Parent()) piece.Object().SetParent(&BattleWarmup::GetContainer(waveId));
  if (cell) cell->SetChara(chara.Get());
  // Entered before the pictures arrive, so a lookup by UqId finds the pair from the moment of the
  // call. An older entry with the same UqId is replaced.
  BattleWarmup::GetPool(waveId)[card->UqId] = {&piece, chara};
  // Summoned cards are registered under Id, other generated ones under UqId.
  if (card->IsGenerated()) CharaDetailPresentation::Register(card->IsSummoned ? card->Id : card->UqId, *card);
  if (!card->IsGenerated()) return chara->SetTex(card->AssetId);
  return R::Serial({LoadPictures(card), R::Lazy([=] {
                      const std::shared_ptr<Material>& figure = PicturesOf(*card).Material_Chara;
                      // If the load brought no picture the material is null, and the figure is
                      // left without a new one instead of being given null.
                      return figure ? chara->SetTex(figure) : R::Empty();
                    })});
}

// The voice plays in either case; `showsIcon` holds back the icon alone, which ShowRevived uses
// for a set trap.
Routine2Ptr Greet(Handle<GamePiece> piece, const BattleCardPtr& card, bool showsIcon = true) {
  return R::Func([=] {
    BattleVoice::PlayOnStageVoice(card.get());
    if (showsIcon && !card->Skill_Secondary->IsNull()) piece->ShowSkillIcon();
  });
}

// False for a card without a skill and for a trap that is already dead.
bool IsSetTrap(const SkillPtr& skill, const ModelVisitor& mVisitor) {
  return skill && skill->IsTrap() && !mVisitor.IsDead(*skill);
}

// Takes the ice view off the cell, so callers count the ice first and hand the number to
// PutIceBack later.
void ClearCell(GameBoardCellView& cell) {
  BoardEffects::Instance().RemoveBoardEffect(cell.Location());
  cell.DestroyClockIceView();
}

Routine2Ptr PutIceBack(Handle<GameBoardCellView> cell, int iceCount, Region playersRegion) {
  if (iceCount == 0) return R::Empty();
  return R::Func([=] {
    cell->AddClockIceView(iceCount);
    Props::RefreshIce(*cell, playersRegion);
  });
}

// --- the skill of a card that has arrived

SkillList ActingParts(const SkillPtr& skill, const ModelVisitor& mVisitor) {
  // A plain skill becomes a list of one, so callers can loop in both cases. A composite with no
  // invoked children gives an empty list, and then no guards or status icons are shown for it.
  return skill->IsComposite() ? mVisitor.GetInvokedCompositeChildSkills(*skill) : SkillList{skill};
}

// One that does will show its name with its number.
bool FiresAtOnce(const SkillPtr& skill, const ModelVisitor& mVisitor) {
  // One such part is enough: with three invoked parts of which one is invokable, the answer is
  // true. An empty list gives false.
  return std::ranges::any_of(ActingParts(skill, mVisitor),
                             [](const SkillPtr& part) { return SkillUtils::IsInvokableSummonedTurn(*part); });
}

Routine2Ptr ShowArrivingGuards(ModelVisitor& mVisitor, const SkillPtr& skill) {
  // A skill that belongs to a multiple guard has the counters of the whole group shown, not just
  // its own. Without a group it stands for itself.
  const MultipleAntiDamageSkillInfo* group =
      IsMultipleAntiDamageInterest(*skill) ? mVisitor.AntiDamageSkillService.GetMultipleInterest(*skill) : nullptr;
  return ParallelOver(group ? group->Children : SkillList{skill}, [&](const SkillPtr& guard) {
    return R::Parallel({BattlePresentation::ShowProtectionCounterFx(mVisitor, guard),
                        BattlePresentation::ShowBrakeFx(mVisitor, guard)});
  });
}

Routine2Ptr ShowSkillEffect(const SkillPtr& skill, Location location, ModelVisitor& mVisitor, bool withName,
                            bool withoutStatusIcon) {
  // The parts, the icon list and the mark are settled at the call; the guards and the pattern icon
  // read the visitor when their step runs.
  const SkillList parts = ActingParts(skill, mVisitor);
  // For a frozen card this list is empty, while its name and guards are still shown. In a
  // composite, redraw children get no icon of their own.
  SkillList withIcon = withoutStatusIcon ? SkillList() : parts;
  if (skill->IsComposite()) std::erase_if(withIcon, [](const SkillPtr& part) { return IsChildRedraw(part->Type()); });
  const std::string mark =
      BoardEffects::GetBoardFxIdBySkill(*skill, mVisitor.TrapComboStatusManager, mVisitor.PlayersRegion);
  return R::Parallel(
      {withName ? BattlePresentation::ShowSkillName(skill, mVisitor) : R::Empty(), R::Lazy([parts, &mVisitor] {
         return ParallelOver(parts, [&](const SkillPtr& part) { return ShowArrivingGuards(mVisitor, part); });
       }),
       BattlePresentation::FXOnBoard(location, mVisitor.PlayersRegion, skill, mark, mVisitor.ClockSkillWatcherRegistry,
                                     withoutStatusIcon),
       StatusIconPresentation::AddStatusIcons(withIcon, mVisitor.PlayersRegion), R::Func([=, &mVisitor] {
         DamageFieldPresentation::ShowPatternIcon(*skill, mVisitor.Registries.DamageFieldService, mVisitor.TurnRegion,
                                                  mVisitor.TurnCount, location);
       })});
}

// Passes null on, so callers have one test for both a missing model cell and a missing view.
GameBoardCellView* CellOf(const GameBoardCellModel* cell) {
  return cell ? Props::Cell(cell->Location()) : nullptr;
}

Routine2Ptr ShowSummonParticle(const char* id, Handle<GameBoardCellView> cell) {
  return BattleParticleUtils::LoadOnce(id, 2.5f, [cell](SceneObject& circle) {
    // The load can end some time after the call, so the handle is tested again here. The sound
    // plays even if the cell is gone.
    if (cell) Props::PlaceLit(circle, cell->Object());
    AudioManager::PlayAudioEvent(SE::SUMMON);
  });
}

// The clock count and status icon run out first, then the old skill icon goes under an effect, and
// 0.2 later the figures are exchanged. A cell without a piece shows nothing.
Routine2Ptr Metamorphosis(const GenerativeInfo& info, ModelVisitor& mVisitor) {
  const Handle<GameBoardCellView> cell = CellOf(info.TargetCell);
  if (!cell || !cell->HasPiece()) return R::Empty();
  const Handle<GamePiece> piece = cell->Piece();
  const Routine2Ptr runOut = R::Func([cell] {
    cell->ChangeCountClockView(0);
    BoardEffects::Instance().RemoveBoardEffect(cell->Location());
  });
  const Routine2Ptr cocoon = R::Func([=] {
    piece->DestroySkillIcon();
    Props::PlayPooled(PoolId::MetamorphosisPool, cell->Object(), 1.5f);
    AudioManager::PlayAudioEvent(SE::METAMORPHOSIS);
  });
  // Lazy, so the old figure is still in place while the earlier steps play.
  const Routine2Ptr emerge = R::Lazy([=, &mVisitor] {
    piece->RemoveCharaForMetamorphosis();
    // CardUqId must be read while the piece still bears the old card; the new card is registered
    // on the same piece further down.
    BattleWarmup::RemoveCharaAssetPool(mVisitor.WaveID(), piece->CardUqId);
    const SkillPtr& skill = info.GeneratedSkill_Primary;
    // The skill's effects run beside the arrival and don't wait for the greeting to end.
    return R::Parallel(
        {R::Serial({MetamorphosisPresentation::CreateGenerative(info.Generated, *piece, cell.Get(), mVisitor.WaveID()),
                    Greet(piece, info.Generated), BoardComboIconView::ShowAll()}),
         skill ? ShowSkillEffect(skill, cell->Location(), mVisitor, true, false) : R::Empty(), CountView::ShowAll()});
  });
  return R::Serial({R::Parallel({runOut, StatusIconPresentation::RemoveStatusIcon(info.OriginalSkill)})->EndTime(1),
                    cocoon, R::Wait(0.2f), emerge});
}

// Kept in the PresentationVisitor's state, so that WaitRevivalTask can find the routine that
// Presentation made.
struct ActionRevivals {
  Routine2Ptr task;
};

Routine2Ptr ShowRevived(const RevivalInfo& info, GameBoardCellView& cell, bool isFrozen, const ModelVisitor& mVisitor) {
  const Handle<GamePiece> piece = cell.Piece();
  // A piece that already shows this very card with a figure is left alone, so a repeated revival
  // doesn't take a second figure from the pool.
  if (!piece || (piece->HasChara() && piece->CardUqId == info.Revived->UqId)) return R::Empty();
  // A set trap gets no icon on either side, but it is dressed as secret just when it isn't the
  // player's turn.
  const bool isTrap = IsSetTrap(info.RevivedSkill_Primary, mVisitor), isPlayers = mVisitor.IsPlayersTurn();
  return R::Parallel({PrepareFigure(*piece, info.Revived, &cell, mVisitor.WaveID()),
                      R::Serial({DressPiece(piece, info.Revived, {isFrozen, isTrap && !isPlayers}),
                                 Greet(piece, info.Revived, !isTrap), R::Func([=] {
                                   if (isTrap) piece->SetTrapStatus(true, isPlayers);
                                 })})});
}

// The name is shown for a keep skill that doesn't fire at once and for a clock bomb, but not for a
// trap outside the player's turn. A missing or dead skill shows nothing at all.
Routine2Ptr ShowRevivedSkill(const SkillPtr& skill, Location location, bool isFrozen, ModelVisitor& mVisitor) {
  if (!skill || mVisitor.IsDead(*skill)) return R::Empty();
  const bool isHidden = skill->IsTrap() && !mVisitor.IsPlayersTurn();
  const bool withName =
      !isHidden && ((skill->IsKeep() && !FiresAtOnce(skill, mVisitor)) || SkillUtils::IsClockBombSkill(*skill));
  return R::Parallel({ShowSkillEffect(skill, location, mVisitor, withName, isFrozen),
                      StellarStreamPresentation::AddStatusIcon(skill, mVisitor.PlayersRegion)});
}

Routine2Ptr Revival(const RevivalInfo& info, ModelVisitor& mVisitor) {
  const Handle<GameBoardCellView> cell = CellOf(info.TargetCell);
  if (!cell) return R::Empty();
  // Counted before ClearCell takes the ice away. A flipped location counts as free of ice: the
  // piece isn't dressed as frozen and no ice is put back.
  const int iceCount = mVisitor.IsFlippedLocation(cell->Location()) ? 0 : Props::IceCountOf(*cell);
  const Routine2Ptr light = R::Func([cell] {
    ClearCell(*cell);
    Props::PlayPooled(PoolId::RevivalFXPool, cell->Object(), 1.5f);
    AudioManager::PlayAudioEvent(SE::REVIVAL);
  });
  // Put off until the light has been shown; the piece is taken from the cell at that point, not at
  // the call.
  const Routine2Ptr rise = R::Lazy([=, &mVisitor] {
    return R::Parallel({ShowRevived(info, *cell, iceCount > 0, mVisitor),
                        ShowRevivedSkill(info.RevivedSkill_Primary, cell->Location(), iceCount > 0, mVisitor),
                        PutIceBack(cell, iceCount, mVisitor.PlayersRegion), BoardComboIconView::ShowAll(),
                        CountView::ShowAll()});
  });
  return R::Serial({R::Wait(0.2f), light, R::Wait(0.1f), rise})->EndTime(0.8f);
}

}  // namespace

namespace SummonPresentation {

// One card after another, so an asset that occurs twice is loaded once.
Routine2Ptr LoadAssets(const std::vector<SummonCache>& summons) {
  return SerialOver(summons, [](const SummonCache& summon) { return LoadPictures(summon.Summoned); });
}

Routine2Ptr Presentation(const GenerativeInfo& info, ModelVisitor& mVisitor, bool isMultiple,
                         std::shared_ptr<SummonPresentationCount> count) {
  // Without a cell the function returns before it touches `count`, so neither number moves.
  const Handle<GameBoardCellView> cell = CellOf(info.TargetCell);
  if (!cell) return R::Empty();
  const int iceCount = Props::IceCountOf(*cell);
  const SkillPtr& skill = info.GeneratedSkill_Primary;
  // The card, wave, trap state and side are fixed at the call, because the turn may have moved on
  // when this step runs. The piece is looked up late, from whatever the cell holds by then.
  const Routine2Ptr appear = R::Lazy([=, card = info.Generated, waveId = mVisitor.WaveID(),
                                      isTrap = IsSetTrap(skill, mVisitor), isPlayers = mVisitor.IsPlayersTurn()] {
    const Handle<GamePiece> piece = cell->Piece();
    if (!piece) return R::Empty();
    return R::Serial(
        {R::Parallel({PrepareFigure(*piece, card, cell.Get(), waveId), DressPiece(piece, card, {iceCount > 0})}),
         R::Func([=] { piece->SetTrapStatus(isTrap, isPlayers); }), Greet(piece, card), R::Wait(0.4f)});
  });
  // A skill that fires at once has its name left out here, and a frozen card goes without status
  // icons.
  const Routine2Ptr effect =
      skill ? ShowSkillEffect(skill, cell->Location(), mVisitor, !FiresAtOnce(skill, mVisitor), iceCount > 0)
            : R::Empty();
  // Raised at the call and not inside the routine, so a summon counts as pending before its first
  // step. The finished count follows in the last step, and the two are equal again once the
  // summons counted here have ended.
  ++count->presentationCount;
  // Ice is taken off before the particle and put back after the piece has appeared, beside the
  // skill's effect.
  return R::Serial({R::Wait(0.2f), R::Func([=] {
                      if (iceCount > 0) ClearCell(*cell);
                    }),
                    ShowSummonParticle(isMultiple ? "SMN_FX_SHORT" : "SMN_FX_LONG", cell), R::Wait(0.4f), appear,
                    R::Parallel({effect, PutIceBack(cell, iceCount, mVisitor.PlayersRegion)}),
                    R::Func([count] { ++count->finishedPresentationCount; })})
      ->EndTime(0.8f);
}

Routine2Ptr CreateSummoned(GamePiece& piece, const BattleCardPtr& card, GameBoardCellView* cell, int waveId,
                           bool isPreventedCombo) {
  // The designated initializer leaves isFrozen and isSecret false.
  return R::Parallel(
      {PrepareFigure(piece, card, cell, waveId), DressPiece(&piece, card, {.isPreventedCombo = isPreventedCombo})});
}

Routine2Ptr ClockBombSummonEffect(ModelVisitor& mVisitor, const SkillPtr& summoner, bool isClockBombTraverse) {
  // Outside a clock bomb traverse the cell stays null, and the result is an empty routine.
  GameBoardCellView* cell = isClockBombTraverse ? Props::Cell(mVisitor.GetSkillLocation(*summoner)) : nullptr;
  return cell ? R::Parallel({cell->FireClockView(), BattlePresentation::ShowSkillName(summoner, mVisitor)})
              : R::Empty();
}

}  // namespace SummonPresentation

namespace MetamorphosisPresentation {

Routine2Ptr LoadAssets(const std::vector<MetamorphosisCache>& metamorphoses) {
  return SerialOver(metamorphoses, [](const MetamorphosisCache& change) {
    // A change without a Generative has no pictures to load.
    return change.Generative ? LoadPictures(change.Generative) : R::Empty();
  });
}

Routine2Ptr Presentation(ModelVisitor& mVisitor) {
  return ParallelOver(mVisitor.MetamorphosisInfos, [&](const GenerativeInfo& info) {
    // The info is copied because the routine runs after this loop has ended; the visitor is just
    // referred to.
    return R::Lazy([info, &mVisitor] { return Metamorphosis(info, mVisitor); });
  });
}

Routine2Ptr CreateGenerative(const BattleCardPtr& card, GamePiece& piece, GameBoardCellView* cell, int waveId) {
  // The old figure leaves the cell before PrepareFigure sets the new one there.
  if (cell) cell->RemoveChara();
  return SummonPresentation::CreateSummoned(piece, card, cell, waveId, false);
}

}  // namespace MetamorphosisPresentation

Routine2Ptr RevivalPresentation::Presentation(std::vector<RevivalInfo> revivals, ModelVisitor& mVisitor,
                                              PresentationVisitor& pVisitor) {
  // The routine is both stored and returned, so the caller plays the very one that WaitRevivalTask
  // waits for. A later call on the same visitor replaces it.
  return pVisitor.State<ActionRevivals>().task = R::Lazy([revivals, &mVisitor] {
           return ParallelOver(revivals, [&](const RevivalInfo& info) { return Revival(info, mVisitor); });
         });
}

Routine2Ptr RevivalPresentation::WaitRevivalTask(PresentationVisitor& pVisitor) {
  // Lazy, so the task is read when the waiting starts; a wait that was built before Presentation
  // still finds it.
  return R::Lazy([&pVisitor] { return WaitUntilEnded("revived pieces", pVisitor.State<ActionRevivals>().task); });
}

}  // namespace game
