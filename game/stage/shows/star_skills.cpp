/*
 * Works out how horoscope and stellar stream skills look: asset ids, colours, board marks, status
 * icons and leader piece effects. Each family keeps one record in StageState, set up by Initialize
 * and reset by Clear, with a pointer to its battle service and a note of what was last drawn. The
 * id and colour functions read that record. The update routines compare it with the service,
 * decide which marks must go, and then store the new state. For streams, UpdatePatterns turns the
 * HP into a pattern, and everything drawn later uses the pattern stored last.
 */
#include "game/stage/shows/star_skills.h"

#include <algorithm>
#include <map>

#include "engine/base/regex.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;

// The service pointer is borrowed, and null means that no horoscope is active. The helpers below
// test it before they follow it.
struct Horoscopes {
  const HoroscopeService* service = nullptr;
  // UpdateStatusIconAndBoardEffect compares this with the current status to learn whether the old
  // marks and icons have to be removed first.
  BySide<HoroscopeStatus> drawn;  // for which the marks on the board were made
};

const HoroscopeService* Horoscope() {
  return StageState<Horoscopes>().service;
}

// Only a NOCTURNAL status counts as night. A skill of UNKNOWN region counts as day, because it has
// no side whose status could be asked for.
bool IsNight(const ISkillDef& skill) {
  return Horoscope() && skill.Region != Region::UNKNOWN &&
         Horoscope()->Status(skill.Region) == HoroscopeStatus::NOCTURNAL;
}

// Guards the child lookups: GetChildSkillType and GetChildSkillID are called only after this
// returned true, so the service is set and the side is known there.
bool FollowsHoroscope(const ISkillDef& skill) {
  return Horoscope() && IsHoroscopeGroup(skill) && skill.Region != Region::UNKNOWN;
}

// The effect id and the location are read when this is called, not when the routine runs, so the
// status or pattern they depend on must be settled before.
Routine2Ptr ShowBoardEffect(const SkillPtr& skill, const SkillLocationRegistry& locations) {
  return Props::ShowMark(SkillPresentation::GetBoardEffectId(*skill), locations.GetLocation(*skill), skill);
}

// Works on its own copy of the list, so the caller's list keeps its frozen skills.
SkillList Unfrozen(SkillList skills, const SkillActivityRegistry& activity) {
  std::erase_if(skills, [&](const SkillPtr& skill) { return activity.IsFrozen(*skill); });
  return skills;
}

Routine2Ptr ShowIconsAndEffects(const SkillList& skills, Region playersRegion, const SkillLocationRegistry& locations) {
  return R::Parallel({StatusIconPresentation::AddStatusIcons(skills, playersRegion),
                      ParallelOver(skills, [&](const SkillPtr& skill) { return ShowBoardEffect(skill, locations); })});
}

// The piece is looked up when the routine runs, and only in the player's HUD. If no piece there
// carries the skill, nothing happens, so callers need not check whose leader it is.
Routine2Ptr OnLeaderPiece(const SkillPtr& skill, std::function<void(IBackStagePiece&)> action) {
  return R::Func([=] {
    if (IBackStagePiece* piece = Props::Hud(true).GetBackStagePieceBySkillUqId(skill->UqId())) action(*piece);
  });
}

// Joins three things: the service that knows which streams have fired, the pattern of each
// registered stream, and the pattern last recorded for each cell.
struct StellarStreams {
  struct Stream {
    Region side;
    Tribe tribe;
    // Read from the skill's per_high and per_low parameters, 0 where one is absent, and handed to
    // GetPattern together with the HP.
    int perHigh, perLow;
    StellarStreamPattern pattern = StellarStreamPattern::NONE;
    StellarStreamPattern previous = StellarStreamPattern::NONE;  // before the draw
  };
  const StellarStreamService* service = nullptr;
  // The transparent comparator lets GetPattern search with a string_view without building a
  // string.
  std::map<std::string, Stream, std::less<>> streams;       // of both decks, by uqid
  std::map<int, StellarStreamService::InvokedSkill> drawn;  // by cell
};

// Skills of another type are ignored, so callers may pass whatever they find on a card. insert
// leaves an existing key alone: the first registration wins, and registering again does not reset
// a pattern.
void RegisterStream(const ISkillDef& skill, const std::string& uqId, Region side, Tribe tribe) {
  if (skill.Type != SkillType::STELLARSTREAM) return;
  StageState<StellarStreams>().streams.insert({uqId,
                                               {side, tribe, SkillParamParser::Parse("per_high", skill.Param, 0),
                                                SkillParamParser::Parse("per_low", skill.Param, 0)}});
}

// Every card must have a primary skill, as it is followed without a null check.
void RegisterStreams(const BattleDeck& deck) {
  for (const BattleCardPtr& card : deck.AllCards) {
    const std::shared_ptr<ISkillDef>& primary = card->Skill_Primary;
    if (const ICard* summoned = primary->Summon.get(); summoned && summoned->Skill_Primary) {
      // A summoned piece gets its id only in battle, so its stream is filed under the summoner's
      // id plus "_summoned". FindStream rebuilds the same key; the two must change together.
      RegisterStream(*summoned->Skill_Primary, primary->UqId + "_summoned", deck.Region, summoned->Tribe);
      RegisterStream(*summoned->Skill_Primary, summoned->Id, deck.Region, summoned->Tribe);  // for its details
      continue;
    }
    // A primary skill can hold further skills, as twin or alternative children or as the results
    // of a metamorphosis. Each can be a stream of its own and needs its own entry.
    SkillDefList skills = ToTwinOrAlternaSkillChildren(primary);
    if (primary->IsMetamorphosisRoot)
      std::ranges::copy(SkillUtils::GetGenerativePrimarySkills(*primary), std::back_inserter(skills));
    for (const SkillDefPtr& skill : skills) RegisterStream(*skill, skill->UqId, deck.Region, card->Tribe);
  }
}

// Brings an id from the battle to the key used by RegisterStreams. The child postfix goes first,
// so a child finds its parent's stream. Then a summoned piece's prefix is replaced by a suffix:
// "smn1_12_by_c7" becomes "c7_summoned". Null if no such stream was registered.
StellarStreams::Stream* FindStream(std::string_view uqId) {
  static const Regex summonedBy(R"(smn\d+_\d\d+_by_)");
  std::string key = TrimStellarStreamChildUqIDPostfix(uqId);
  if (summonedBy.IsMatch(key)) key = summonedBy.Replace(key, "") + "_summoned";
  auto& streams = StageState<StellarStreams>().streams;
  const auto found = streams.find(key);
  return found == streams.end() ? nullptr : &found->second;
}

StellarStreams::Stream* FindStream(const ISkillDef& skill) {
  return skill.Type == SkillType::STELLARSTREAM ? FindStream(skill.UqId) : nullptr;
}

// Ice stops a stream: the mark below it stays as it is, whatever becomes of the HP.
void KeepFrozenPatterns(const ModelVisitor& mVisitor) {
  // Goes by the marks on the board, whose keys are skill ids. Only the side whose turn it is gets
  // its previous pattern back.
  for (const BoardEffects::Mark& mark : BoardEffects::Instance().Marks()) {
    StellarStreams::Stream* stream = FindStream(mark.key);
    if (stream && stream->side == mVisitor.TurnRegion && mVisitor.SkillActivityRegistry.IsFrozen(mark.key))
      stream->pattern = stream->previous;
  }
}

// A stream whose pattern is still NONE counts as absent, so its look falls back to the plain one.
const StellarStreams::Stream* StreamOf(const ISkillDef& skill) {
  const StellarStreams::Stream* stream = FindStream(skill);
  return stream && stream->pattern != StellarStreamPattern::NONE ? stream : nullptr;
}

// Compares by id, not by pointer, so two objects for the same skill count as one.
SkillList Without(SkillList skills, const SkillList& others) {
  std::erase_if(skills,
                [&](const SkillPtr& skill) { return std::ranges::count(others, skill->UqId(), &Skill::UqId) > 0; });
  return skills;
}

Routine2Ptr ShowGuards(ModelVisitor& mVisitor, const SkillList& skills) {
  return ParallelOver(
      skills, [&](const SkillPtr& skill) { return BattlePresentation::ShowProtectionCounterFx(mVisitor, skill); });
}

}  // namespace

namespace HoroscopePresentation {

void Initialize(const HoroscopeService& service) {
  // Takes the present status of both sides as drawn, so call it when the marks match that status
  // or are about to be made for it.
  StageState<Horoscopes>() = {&service, {service.Status(Region::BLACK), service.Status(Region::WHITE)}};
}

void Clear() {
  StageState<Horoscopes>() = {};
}

bool NeedUI(Region region) {
  return Horoscope() && region != Region::UNKNOWN && Horoscope()->LeaderSkill(region);
}

// Only the HOROSCOPE skill itself gets a variant here; ToHoroscopeGroupAssetID does the same for
// the skills that depend on it.
std::string ToHoroscopeAssetID(std::string_view assetId, const ISkillDef& skillDef) {
  return skillDef.Type == SkillType::HOROSCOPE ? VariantOf(assetId, IsNight(skillDef)) : std::string(assetId);
}

std::string ToHoroscopeGroupAssetID(std::string_view assetId, const ISkillDef& skillDef) {
  return IsHoroscopeGroup(skillDef) ? VariantOf(assetId, IsNight(skillDef)) : std::string(assetId);
}

SkillType ToHoroscopeGroupChildSkillType(const ISkillDef& skillDef) {
  return FollowsHoroscope(skillDef) ? Horoscope()->GetChildSkillType(skillDef) : skillDef.Type;
}

std::string ToHoroscopeGroupChildSkillID(const ISkillDef& skillDef) {
  return FollowsHoroscope(skillDef) ? Horoscope()->GetChildSkillID(skillDef) : skillDef.Id;
}

// The colour is that of the child skill in force, so it can change between day and night. UNKNOWN
// stands for "does not follow the horoscope" and leads to the default colour, as does a child type
// without a case.
SkillColor ToHoroscopeGroupSkillColor(const ISkillDef& skillDef) {
  switch (FollowsHoroscope(skillDef) ? Horoscope()->GetChildSkillType(skillDef) : SkillType::UNKNOWN) {
    case SkillType::HEAL:
    case SkillType::DRAIN:
      return SkillColor::Green;
    case SkillType::DAMAGE:
      return SkillColor::Purple;
    case SkillType::POISON:
      return SkillColor::Red_Purple;
    case SkillType::THUNDERBOLT:
      return SkillColor::LightYellow;
    default:
      return SkillAssetMapper::GetSkillColor(skillDef);
  }
}

// The icon is forced because RuleOf lists HOROSCOPE as NEVER. A side without a leader skill yields
// null, which gives no icon.
Routine2Ptr AddStatusIcon(Region region, Region playersRegion) {
  return Horoscope() ? StatusIconPresentation::AddStatusIcon(Horoscope()->LeaderSkill(region), playersRegion, true)
                     : R::Empty();
}

// Needs no service: the skill is created from the definition on the opposing leader's card, so
// this also works before Initialize.
Routine2Ptr ShowGimmicHoroscopeStatusIcon(const GameMaster& gameMaster) {
  const BattleCardPtr& leader = gameMaster.OpponentsDeck->Leader;
  if (!leader || !IsHoroscope(*leader->Skill_Primary)) return R::Empty();
  return StatusIconPresentation::AddStatusIcon(SkillFactory::Create(leader->Skill_Primary), gameMaster.PlayersRegion(),
                                               true);
}

Routine2Ptr UpdateHoroscopeStatusEffectAndSelectView(Region region, const SkillActivityRegistry& activityRegistry,
                                                     bool withSE) {
  // NeedUI comes first, as it ensures that the service and the leader skill exist before the skill
  // is dereferenced.
  if (!NeedUI(region) || activityRegistry.IsDead(*Horoscope()->LeaderSkill(region))) return R::Empty();
  const HoroscopeStatus status = Horoscope()->Status(region);
  if (status == HoroscopeStatus::NONE) return R::Empty();
  // The status is captured by value, so the piece shows the one that held when the routine was
  // built, even if it runs later.
  return OnLeaderPiece(Horoscope()->LeaderSkill(region), [=](IBackStagePiece& piece) {
    piece.ShowHoroscopeStatus(status);
    piece.SelectHoroscopeStatus(status, withSE);
  });
}

Routine2Ptr HideHoroscopeStatusEffect(const SkillPtr& skill) {
  return skill && skill->Type() == SkillType::HOROSCOPE ? OnLeaderPiece(skill, &IBackStagePiece::HideHoroscopeStatus)
                                                        : R::Empty();
}

Routine2Ptr UpdateStatusIconAndBoardEffect(Region region, Region playersRegion,
                                           const SkillActivityRegistry& activityRegistry,
                                           const SkillLocationRegistry& locRegistry) {
  if (!Horoscope()) return R::Empty();
  const SkillList invoked = Unfrozen(Horoscope()->InvokedKeepSkills(region), activityRegistry);
  // Must be read before Initialize below overwrites the record. If the marks were made under
  // another status and it is now NOCTURNAL, this is true and the old ones are removed; with an
  // unchanged status they stay and are only shown again.
  const bool hasChanged = StageState<Horoscopes>().drawn(region) != Horoscope()->Status(region);
  Initialize(*Horoscope());
  const Routine2Ptr removal = !hasChanged ? R::Empty() : R::Lazy([invoked] {
    for (const SkillPtr& skill : invoked) BoardEffects::Instance().RemoveBoardEffect(skill->UqId());
    return StatusIconPresentation::RemoveStatusIcons(invoked);
  });
  return R::Parallel({removal, ShowIconsAndEffects(invoked, playersRegion, locRegistry)});
}

// Refreshes the mark of a single skill without touching the record of drawn statuses or any icon.
Routine2Ptr UpdateStatusIconAndBoardEffect(const SkillPtr& skill, const SkillLocationRegistry& locRegistry) {
  if (!skill || !FollowsHoroscope(*skill)) return R::Empty();
  return R::Serial({R::Func([skill] { BoardEffects::Instance().RemoveBoardEffect(skill->UqId()); }),
                    ShowBoardEffect(skill, locRegistry)});
}

}  // namespace HoroscopePresentation

namespace StellarStreamPresentation {

void Initialize(const ModelVisitor& mVisitor) {
  Initialize(mVisitor.Registries.StellarStreamService, *mVisitor.Deck_self, *mVisitor.Deck_opponent);
}

// On a fresh record only deck_self's streams get a pattern here. The opponent's stay at NONE until
// UpdatePatterns is called with its deck.
void Initialize(const StellarStreamService& service, const BattleDeck& deck_self, const BattleDeck& deck_opponent) {
  StageState<StellarStreams>().service = &service;
  RegisterStreams(deck_self);
  RegisterStreams(deck_opponent);
  UpdatePatterns(deck_self);
}

// Run this after Initialize, since the service is used without a null check. It touches the
// streams of the deck's own side only.
void UpdatePatterns(const BattleDeck& deck) {
  for (auto& [uqId, stream] : StageState<StellarStreams>().streams) {
    if (stream.side != deck.Region) continue;
    // Saved before the new value is computed, so that KeepFrozenPatterns can undo the change for a
    // frozen stream. A second call in a row would overwrite it with the newer pattern.
    stream.previous = stream.pattern;
    stream.pattern = StellarStreamService::GetPattern(deck.CurrentHP + deck.CurrentExtraHp(), deck.TotalHP,
                                                      stream.perHigh, stream.perLow);
  }
  // Until its side draws again, one that has fired keeps the pattern in which it did.
  for (const auto& [skill, pattern] : StageState<StellarStreams>().service->InvokedSkills(deck.Region)) {
    if (StellarStreams::Stream* stream = FindStream(*skill->SkillDef())) stream->pattern = pattern;
  }
}

void Clear() {
  StageState<StellarStreams>() = {};
}

StellarStreamPattern GetPattern(std::string_view uqid) {
  const auto& streams = StageState<StellarStreams>().streams;
  const auto found = streams.find(uqid);
  return found == streams.end() ? StellarStreamPattern::NONE : found->second.pattern;
}

// An aura has one fixed name whatever its pattern. Other streams get the variant numbered by their
// pattern, or variant 0 while they have none.
std::string ToStellarStreamAssetID(std::string_view assetId, const ISkillDef& skillDef) {
  if (skillDef.Type != SkillType::STELLARSTREAM) return std::string(assetId);
  if (skillDef.IsAura) return "ステラストリーム";
  const StellarStreams::Stream* stream = StreamOf(skillDef);
  return VariantOf(assetId, stream ? static_cast<int>(stream->pattern) : 0);
}

SkillColor ToStellarStreamSkillColor(const ISkillDef& skillDef) {
  using enum SkillColor;
  // Rows follow the tribe's value less one, columns the pattern's value. Tribe 2 with pattern 1
  // gives Purple_Green; an aura uses column 0, here Purple.
  static constexpr SkillColor BY_TRIBE[3][3] = {{LightYellow, LightYellow_Green, LightYellow_LightBlue},
                                                {Purple, Purple_Green, Purple_RedPurple},
                                                {Red_Orange, RedOrange_LightYellow, RedOrange_LightYellow_Blue}};
  const StellarStreams::Stream* stream = StreamOf(skillDef);
  // Keeps the row index within the three rows of the table; other tribes take the default colour.
  if (!stream || stream->tribe < Tribe::GOD || stream->tribe > Tribe::DRAGON)
    return SkillAssetMapper::GetSkillColor(skillDef);
  return BY_TRIBE[static_cast<int>(stream->tribe) - 1][skillDef.IsAura ? 0 : static_cast<int>(stream->pattern)];
}

// Filters all invoked children of the side by their trimmed id, which must equal the id of the
// parent.
SkillList ChildrenOf(const Skill& skill) {
  const StellarStreamService* service = StageState<StellarStreams>().service;
  if (!service || !IsStellarStream(skill)) return {};
  SkillList children = service->InvokedChildSkills(skill.Region());
  std::erase_if(children, [&](const SkillPtr& child) {
    return TrimStellarStreamChildUqIDPostfix(child->UqId()) != skill.UqId();
  });
  return children;
}

void UpdateLocationToPattern(const ModelVisitor& mVisitor) {
  auto& drawn = StageState<StellarStreams>().drawn;
  // A dead skill's entry has to go. Otherwise a new stream on the same cell with the same pattern
  // would be taken as already drawn.
  std::erase_if(drawn, [&](const auto& entry) { return mVisitor.IsDead(*entry.second.Skill); });
  for (const auto& invoked : mVisitor.Registries.StellarStreamService.InvokedSkills(mVisitor.TurnRegion)) {
    const std::optional<Location> location = mVisitor.GetSkillLocation(*invoked.Skill);
    if (location && !invoked.Skill->IsAura()) drawn[location->Index()] = invoked;
  }
}

// The order matters: frozen patterns are restored before any mark is built, and the cells are
// compared with the record before the record is updated.
Routine2Ptr UpdateStatusIconAndBoardEffect(ModelVisitor& mVisitor) {
  const StellarStreams& state = StageState<StellarStreams>();
  if (!state.service) return R::Empty();
  KeepFrozenPatterns(mVisitor);
  const Routine2Ptr redraws = R::Parallel();
  for (const auto& [skill, pattern] : state.service->InvokedSkills(mVisitor.TurnRegion)) {
    const std::optional<Location> location = mVisitor.GetSkillLocation(*skill);
    if (!location || skill->IsAura()) continue;
    const auto drawn = state.drawn.find(location->Index());
    // The cell already shows this pattern, so redrawing it would change nothing.
    if (drawn != state.drawn.end() && drawn->second.Pattern == pattern) continue;
    // The id is captured by value because the routine runs after the loop variable is gone.
    redraws->Add(R::Serial({R::Func([uqId = skill->UqId()] { BoardEffects::Instance().RemoveBoardEffect(uqId); }),
                            ShowBoardEffect(skill, mVisitor.SkillLocationRegistry)}));
  }
  // Only now, as the loop above would otherwise find every pattern already recorded and redraw
  // nothing.
  UpdateLocationToPattern(mVisitor);
  const SkillList& children = state.service->InvokedChildSkills(mVisitor.TurnRegion);
  const SkillList& dead = state.service->DeadChildSkills(mVisitor.TurnRegion);
  // A child in both lists keeps its icon. With dead {a, b} and children {b, c}, the icon of a is
  // removed, that of c is added, and b is left alone.
  return R::Parallel({StatusIconPresentation::RemoveStatusIcons(Without(dead, children)),
                      StatusIconPresentation::AddStatusIcons(Without(children, dead), mVisitor.PlayersRegion),
                      ShowGuards(mVisitor, children),
                      Props::Hud(mVisitor.IsPlayersTurn()).RefreshAllFx(mVisitor.SkillActivityRegistry), redraws});
}

Routine2Ptr AddStatusIcon(const SkillPtr& skill, Region playersRegion) {
  return skill ? StatusIconPresentation::AddStatusIcons(ChildrenOf(*skill), playersRegion) : R::Empty();
}

Routine2Ptr ShowHPBarFx(ModelVisitor& mVisitor, const SkillPtr& skill) {
  return skill ? ShowGuards(mVisitor, ChildrenOf(*skill)) : R::Empty();
}

}  // namespace StellarStreamPresentation

}  // namespace game
