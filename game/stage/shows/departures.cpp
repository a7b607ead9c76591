/*
 * Plays how pieces leave their cells: back into a hand as a bounce, or to another cell as an
 * escape or a trade with a scapegoat. The routines are built partly from lazy steps, so that hand
 * slots and display durations are read when the step is reached. A bounce empties the cell while
 * the card enters the hand; a swap hides the faces, trades what the cells hold, shows the faces
 * again and then redraws the mark. The model visitor is captured by reference, so it must outlive
 * the routines.
 */
#include "game/stage/shows/departures.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/thumbnails.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/hand_card.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/swap_displays.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;
using CellRef = Handle<GameBoardCellView>;

// --- back into a hand

bool IsBounce(const Skill& skill, bool ofCountDown) {
  // The effect is read only for a BOUNCE skill. True picks the count-down bounces, false the
  // bounces of every other type.
  return skill.Type() == SkillType::BOUNCE && (skill.Effect()->BounceType() == BounceType::CountDown) == ofCountDown;
}

// Those that found no room in the hand have died where they stand.
SkillList UnexplodedBounces(const ModelVisitor& mVisitor) {
  SkillList skills = mVisitor.RVisitor ? mVisitor.RVisitor->StateMachine.AllSkills : SkillList();
  std::erase_if(skills, [&](const SkillPtr& skill) { return !IsBounce(*skill, true) || !mVisitor.IsDead(*skill); });
  return skills;
}

Routine2Ptr EnterHand(const BattleCardPtr& card, Region side, int slot, float delay, const ModelVisitor& mVisitor) {
  const bool isPlayer = side == mVisitor.PlayersRegion;
  HandCard piece = HandCard::Of(*card, side, slot);
  // This can only clear the flag: a leader that lands in a hand other than that of its original
  // side is not shown as leader there.
  piece.isLeader &= mVisitor.Registries.Cemetery.GetOriginalRegion(card->UqId, side) == side;
  // Two lazy steps in a row, because the second looks up by id the piece that the first one adds.
  return R::Serial({R::Lazy([=] { return Props::Hud(isPlayer).AddBackStagePiece(piece); }), R::Lazy([=] {
                      return Props::Hud(isPlayer).ShowPieceByCardUqId(card->UqId, true, delay, isPlayer,
                                                                      card->HasRichVoice);
                    })});
}

// When it is played the card lies in the hand, which knows its slot.
Routine2Ptr Bounce(const BounceInfo& info, const BattleDeck& receiver, float delay, const ModelVisitor& mVisitor) {
  const CellRef cell = Props::Cell(info.bounceSkillLocation);
  // The card is searched by the skill's id without its composite postfix. If it is not in the
  // receiver's hand, nothing plays.
  const BattleCardPtr card =
      receiver.BackStage.GetCardByUqId(SkillUtils::TrimCompositeSkillUqIDPostfix(info.bounceSkill->UqId()));
  if (!cell || !card) return R::Empty();
  const int slot = receiver.BackStage.GetSlotIndex(*card), waveId = mVisitor.WaveID();
  const Region side = receiver.Region;
  const bool isPlayer = side == mVisitor.PlayersRegion;
  const auto display = BounceDisplay::Create();
  const Routine2Ptr trail = R::Lazy([=] {
    return display->ShowBounceFx(cell->Location(), cell->Object(),
                                 *Props::Hud(isPlayer).BackStagePieces()[slot]->Object().Parent());
  });
  // The old asset pool of the card is dropped before one is created for the same wave and card,
  // now for the receiving side.
  const Routine2Ptr leave = R::Lazy([=] {
    if (cell->HasPiece()) cell->Piece()->RemoveCharaForBounce();
    cell->RemoveChara();
    BoardEffects::Instance().RemoveBoardEffect(card->UqId);
    BattleWarmup::RemoveCharaAssetPool(waveId, card->UqId);
    return BattleWarmup::CreateCharaAssetPool(waveId, card, side, isPlayer, false);
  });
  // The card enters 0.1 after the piece starts to leave, not after it has finished, so the asset
  // pool is being made in the meantime.
  return R::Serial({display->Initialize(), trail->EndTime(0), R::Wait(0.9f),
                    R::Parallel({leave, R::Then(0.1f, EnterHand(card, side, slot, delay, mVisitor))})});
}

// --- to another cell

void ShowFace(const CellRef& cell, bool isShown) {
  IGamePieceThumbnail* face = cell->HasPiece() ? cell->Piece()->Thumb() : nullptr;
  if (face) isShown ? face->Unhide() : face->Hide();
}

void SwapPieces(GameBoardCellView& a, GameBoardCellView& b) {
  GamePiece* first = a.Piece();
  a.SetPiece(b.Piece());
  b.SetPiece(first);
}

// Its clock goes with it; ice stays where it is.
void Escape(GameBoardCellView& origin, GameBoardCellView& target) {
  // The pieces trade first, so target.Piece() below is already the escaping one and the clock is
  // hung on it.
  SwapPieces(origin, target);
  target.SetChara(origin.Chara());
  if (!target.Count()) target.AddClockView({.color = SkillColor::Yellow});
  if (CountView* count = target.Count()) {
    count->SetParent(target.Piece()->Clock());
    count->MoveExceptIce(origin.Count());
    // The ice seen here is that of the target cell, so a piece that flees onto ice takes on the
    // icy look.
    if (count->IsIce()) target.Piece()->SetIce();
  }
  origin.RemoveChara(false);
}

void Exchange(GameBoardCellView& a, GameBoardCellView& b) {
  SwapPieces(a, b);
  // Both characters stay on the board, so they trade places and neither is removed, unlike in
  // Escape.
  GameChara* first = a.Chara();
  a.SetChara(b.Chara());
  b.SetChara(first);
  a.SwapCount(b);
}

// The mark of the protected piece, on the cell that it has taken from its scapegoat.
Routine2Ptr MoveMark(const SwapInfo& info, const CellRef& cell, const ModelVisitor& mVisitor) {
  const SkillPtr& skill = info.targetSkill;
  std::string id;
  // For clock bombs and prevented skills the id stays empty and the whole step falls away.
  if (skill && !SkillUtils::IsClockBombSkill(*skill) && SkillUtils::GetClockSkillType(*skill) != ClockType::CLOCKBOMB &&
      !mVisitor.IsPrevented(*skill)) {
    // The mark now on the board is preferred, and the skill is asked only when there is none. This
    // is read while the routine is being built, before the step that removes the mark.
    id = BoardEffects::Instance().GetBoardParticleFxID(SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId()));
    if (id.empty())
      id = BoardEffects::GetBoardFxIdBySkill(*skill, mVisitor.TrapComboStatusManager, mVisitor.PlayersRegion);
  }
  if (id.empty()) return R::Empty();
  return R::Serial(
      {R::Func([skill] {
         BoardEffects::Instance().RemoveBoardEffect(SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId()));
       }),
       Props::ShowMark(id, cell->Location(), skill),
       R::Func([skill, &mVisitor] { PoisonPresentation::DeadlyPoisonLvUpImmediately(*skill, mVisitor); })});
}

Routine2Ptr MovePieces(const SwapInfo& info, bool isEscape, const ISwapDisplay& display, const CellRef& from,
                       const CellRef& to, const ModelVisitor& mVisitor) {
  const CellRef arrival = isEscape ? to : from;  // of the piece whose mark moves
  const Routine2Ptr move = R::Func([=] {
    // Hiding follows the piece, not the cell: the face hidden on "from" before the trade is the
    // one shown on "to" afterwards.
    ShowFace(from, false);
    if (!isEscape) ShowFace(to, false);
    isEscape ? Escape(*from, *to) : Exchange(*from, *to);
  });
  const Routine2Ptr reappear = R::Func([=] {
    ShowFace(to, true);
    if (!isEscape) ShowFace(from, true);
    if (arrival->HasPiece()) arrival->Piece()->ActivateSkillIcon();
  });
  // The durations are read from the display right here, which is why Swap calls this in a lazy
  // step placed after Initialize.
  return R::Serial(
      {R::Wait(display.DurationFromShowUp() + 0.2f), move, R::Wait(display.DurationStartTrail() + 0.2f), reappear,
       R::Wait(display.DurationToShowUp()),
       isEscape ? Props::ShowMark("B_ESC", to->Location(), info.swapSkill) : MoveMark(info, from, mVisitor),
       R::Func([arrival, playersRegion = mVisitor.PlayersRegion] { Props::RefreshIce(*arrival, playersRegion); })});
}

}  // namespace

Routine2Ptr BouncePresentation::Presentation(const std::vector<BounceInfo>& infos, BounceType type,
                                             ModelVisitor& mVisitor) {
  std::vector<BounceInfo> shown = infos;
  std::erase_if(shown, [&](const BounceInfo& info) { return info.type != type; });
  if (shown.empty()) return R::Empty();
  // Only the last Flip plays: of three, the third. The check for an empty list must come first,
  // since end() - 1 needs an element.
  if (type == BounceType::Flip) shown.erase(shown.begin(), shown.end() - 1);
  SkillList ended = type == BounceType::CountDown ? UnexplodedBounces(mVisitor) : SkillList();
  const BattleDeck& receiver = type == BounceType::Combo ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
  const Routine2Ptr bounces = R::Parallel();
  float delay = 0;
  for (const BounceInfo& info : shown) {
    ended.push_back(info.bounceSkill);
    std::ranges::copy(info.compositeBrotherSkills, std::back_inserter(ended));
    bounces->Add(R::Lazy([info, delay, &receiver, &mVisitor] { return Bounce(info, receiver, delay, mVisitor); }));
    // Staggers the cards in the hand: the first gets 0, the third 0.2.
    delay += 0.1f;
  }
  // The icons go 1.2 after the start, 0.3 and then 0.9. The list is handed over here at once, so
  // it must be complete by now.
  return R::Then(0.3f, R::Parallel({bounces, R::Then(0.9f, StatusIconPresentation::RemoveStatusIcons(ended))}));
}

Routine2Ptr BouncePresentation::ShowBounceBoardEffectIfNeed(const TurnStateMachine& stateMachine, const SkillPtr& skill,
                                                            std::optional<Location> location) {
  // One brother with a bounce that is not a count-down is enough for the mark.
  const bool stays = std::ranges::any_of(SkillUtils::GetCompositeBrotherSkills(stateMachine, *skill),
                                         [](const SkillPtr& brother) { return IsBounce(*brother, false); });
  return stays ? ShowBounceBoardEffect(skill, location) : R::Empty();
}

Routine2Ptr BouncePresentation::ShowBounceBoardEffect(const SkillPtr& skill, std::optional<Location> location) {
  return Props::ShowMark("B_BOC", location, skill);
}

Routine2Ptr SwapPiecePresentation::Swap(const SwapInfo& info, float delay, ModelVisitor& mVisitor) {
  const CellRef from = Props::Cell(info.swapSkillLocation), to = Props::Cell(info.targetLocation);
  const std::string id = info.swapSkill ? info.swapSkill->Id() : "";
  const bool isEscape = Contains(id, "ESC");
  // An escape needs only its own cell, a scapegoat also a target cell and "SG" in its id. An id
  // with both "ESC" and "SG" counts as an escape; a missing swap skill gives an empty id, so
  // nothing plays.
  if (!from || (!isEscape && (!to || !Contains(id, "SG")))) return R::Empty();
  const std::shared_ptr<ISwapDisplay> display = isEscape ? EscapeDisplay::Create() : ScapeGoatDisplay::Create();
  return R::Serial(
      {R::Wait(delay), display->Initialize(), R::Lazy([=, &mVisitor] {
         const Routine2Ptr warning = display->ShowExclamationMark(
             from->Location(), from->Object(), (to ? to : from)->Location(), to ? &to->Object() : nullptr);
         // An escape without a target cell shows just the warning, placed at its own cell, and
         // nothing moves.
         return to ? R::Parallel({warning, MovePieces(info, isEscape, *display, from, to, mVisitor)}) : warning;
       })});
}

}  // namespace game
