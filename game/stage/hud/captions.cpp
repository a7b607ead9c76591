/*
 * Shows the words that go with skills: a central caption for what a skill does, name plates that
 * can follow a display object, and cut-in banners. The caption is a single view, prepared by Init
 * and then played by PlayOneShoot. Plates and cut-ins are made in advance and handed out in turn
 * from a Round held in the stage's state, so a view may be refilled while still in use. Before a
 * battle, CreateCache also registers the groups of skills that cards can bring forth later.
 */
#include "game/stage/hud/captions.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/canvas/moves.h"
#include "engine/display/display_object.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/tween.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/horoscope_service.h"
#include "game/battle/states/senki.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/definitions/skills/skill_group_ids.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/star_skills.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

// Both the caption's object and the table of its texts come from this bundle.
const std::string CAPTIONS = "ui/battle/skilleffecttext";
constexpr int CAPTION_TEXT = 0;
enum PlateSlot { PLATE_NAME, PLATE_ICON };
enum CutinSlot { CUTIN_ICON, CUTIN_NAME, CUTIN_LEVEL };
// A tenth cut-in within one turn takes the first banner again.
constexpr int CUTIN_COUNT = 9;

// Handed out in turn.
template <class View>
struct Round {
  // Each view type has its own Round. The handles do not keep the views alive, so users check
  // them.
  std::vector<Handle<View>> views;
  // Counts on without wrapping; Take() reduces it to an index.
  std::size_t next = 0;
  // Used by the cut-ins alone, to notice a new turn.
  int turnCount = -1;

  static Round& Get() { return StageState<Round>(); }
  static Routine2Ptr Fill(const char* bundle, const char* name, SceneObject& parent, int count) {
    // Checked at the call, not when the routine runs; a filled round is left as it is.
    if (!Get().views.empty()) return Routine2::Empty();
    return CreateFromBundle(
        bundle, name, &parent, [](SceneObject& object) { Get().views.emplace_back(&HudView::AddTo<View>(object)); },
        count);
  }
  static void Destroy() {
    // The exchange empties the round first, which also resets its counters, and then destroys the
    // views still there.
    for (const auto& view : std::exchange(Get(), {}).views)
      if (view) view->Object().DestroyNow();
  }
  // With nine views, counts 0 to 8 take each once and 9 takes the first again. Null if the round
  // is empty or that view is gone.
  View* Take() { return views.empty() ? nullptr : views[next++ % views.size()].Get(); }
};

// The colour follows the finished caption: four exact texts have fixed colours, and anything else,
// even a longer text containing one of them, takes the skill's colour.
SkillColor ColorOfCaption(const std::string& text, const ISkillDef& skill) {
  using enum SkillColor;
  for (const auto& [words, color] :
       {std::pair{"回復", Green}, {"火球", Red_Orange}, {"追撃", Yellow}, {"雷撃", LightYellow}})
    if (text == words) return color;
  return SkillPresentation::ToSkillColor(skill);
}

// These ids serve as their own group.
void RegisterOwnGroup(std::string_view id) {
  SkillGroupIdRegistry::Register(id, id);
}

// Some skills make up others during a battle, whose captions are known from here on.
void RegisterChildGroups(const ISkillDef& skill) {
  if (skill.Type == SkillType::SHIKIORIORI || skill.Type == SkillType::SAKURAHUBUKI) {
    for (const Senki senki : {Senki::Wind, Senki::Flower, Senki::Bird, Senki::Moon})
      RegisterOwnGroup(ToShisenId(senki));
  } else if (skill.IsAura && skill.IsComposite) {
    // An Effect of two names joined by "&" gives two groups, each the group id of that effect's
    // type with "_A" added.
    for (const std::string& name : Split(skill.Effect, "&")) {
      const SkillEffectPtr effect =
          SkillEffectRegistry::Create(name, SkillFactory::ConvertExtendParameter(skill.Param, skill.Effect));
      RegisterOwnGroup(std::string(SkillUtils::SkillTypeToGroupId(effect->Type())) + "_A");
    }
  }
  // Checked apart from the chain above, so a skill can register groups from both.
  if (IsStellarStream(skill)) std::ranges::for_each(StellarStreamService::GetChildIds(), RegisterOwnGroup);
  if (IsHoroscopeGroup(skill)) std::ranges::for_each(HoroscopeService::GetChildIds(), RegisterOwnGroup);
}

// Covers each twin or alternative child, both skills of its summon, its generated skills and its
// desire child. It goes one level deep: what those skills might bring forth in turn is not
// followed.
void RegisterGroupsOf(const SkillDefPtr& definition) {
  for (const SkillDefPtr& skill : ToTwinOrAlternaSkillChildren(definition)) {
    RegisterChildGroups(*skill);
    if (skill->Summon)
      RegisterChildGroups(*skill->Summon->Skill_Primary), RegisterChildGroups(*skill->Summon->Skill_Secondary);
    for (const auto& generated : SkillUtils::GetAllGenerativeSkills(*skill)) RegisterChildGroups(*generated);
    if (const auto* desire = skill->AsDesire(); desire && desire->DesireChild)
      RegisterChildGroups(*desire->DesireChild);
  }
}

}  // namespace

// --- what a skill does

Routine2Ptr SkillEffectTextView::Initialize(SceneObject& parent) {
  // The view has to exist before the texts arrive, as they are stored in it.
  return Routine2::Serial(TheView<SkillEffectTextView>::Create(CAPTIONS, "SkillEffectText", parent),
                          WhenLoaded(
                              [] {
                                return AssetBundleManager::LoadAssetAsync<JsonNode>(CAPTIONS, "SkillEffectTexts",
                                                                                    LoadAssetType::Asset, true);
                              },
                              [](AssetBundleLoadAssetOperation& load) {
                                // The view may have been destroyed during the load, so it is
                                // looked up again.
                                if (const auto texts = load.GetAsset<JsonNode>(); texts && Instance())
                                  Instance()->texts_ = *texts;
                              }));
}

void SkillEffectTextView::Finalizer() {
  TheView<SkillEffectTextView>::Destroy();
}

SkillEffectTextView* SkillEffectTextView::Instance() {
  return TheView<SkillEffectTextView>::Get();
}

Routine2Ptr SkillEffectTextView::CreateCache(const BattleDeck* playerDeck, const BattleDeck* enemyDeck) {
  if (!playerDeck || !enemyDeck) return Routine2::Empty();
  // The routine keeps its own list of cards, so it does not depend on the deck pointers when it
  // runs later.
  BattleCardList cards = playerDeck->AllCards;
  cards.insert(cards.end(), enemyDeck->AllCards.begin(), enemyDeck->AllCards.end());
  return Routine2::Func([cards] {
    for (const BattleCardPtr& card : cards) {
      RegisterGroupsOf(card->Skill_Primary);
      RegisterGroupsOf(card->Skill_Secondary);
    }
  });
}

// Fills and places the caption but leaves it invisible; PlayOneShoot makes it appear. False means
// there is no view or no text, and then there is nothing to play.
bool SkillEffectTextView::Init(const ISkillDef& skill, bool isAura, bool isTrap) {
  SkillEffectTextView* view = Instance();
  if (!view) return false;
  auto& label = view->Slot<CanvasText>(CAPTION_TEXT);
  const JsonNode& texts = view->texts_;
  std::string text =
      skill.IsNull() ? ""
                     : std::string(texts[SkillAssetMapper::GetSkillAssetId(skill.Id, SkillAssetType::TEXT)].Value());
  if (text.empty()) {
    label.text = " ";
    return false;
  }
  // Each step works on the result of the one before, and the colour is chosen from the last
  // result, so the order matters.
  text = SenkiPresentation::ToSenkiSkillEffectText(text, skill.Id);
  text = ElementPresentation::ToElementalSkillEffectText(text, skill.Id);
  text = StellarStreamPresentation::ToStellarStreamAssetID(text, skill);
  label.text = HoroscopePresentation::ToHoroscopeGroupAssetID(text, skill);
  SkillColorPicker::Standard().GetSkillEffectTextColor(ColorOfCaption(label.text, skill)).ApplyTo(label);

  const float safeHeight =
      LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_TOP_HEIGHT - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
  // Converts the safe height to layout units: 1200 at a scale of 0.5 gives 2400. A scale of zero
  // falls back to the design height instead of dividing by it.
  const float height = LayoutUtils::MIN_SCALE > 0 ? safeHeight / LayoutUtils::MIN_SCALE : LayoutUtils::PSD_H;
  // Measured from the centre, upwards. For a height of 1600 an aura sits at -320, which is 480
  // above the lower edge, and a trap at 460, 340 below the upper one; others sit at 480 less half
  // the text's height. Aura wins if both flags are set.
  const float y = isAura   ? 480 - height / 2
                  : isTrap ? height / 2 - 340
                           : height * 0.3f - label.PreferredSize(LayoutUtils::PSD_W).y / 2;
  view->GetTransform().SetLocalPosition({0, y, 0});
  // The aura's smaller scale belongs to the view, while Blend scales the label inside it, so
  // neither overwrites the other.
  view->GetTransform().SetLocalScale(Vector3::One() * (isAura ? 0.8f : 1));
  view->Blend(0);
  return true;
}

// The pop-in easing goes past 1: at 1.1 the label is a tenth larger, but its opacity stays at 1.
void SkillEffectTextView::Blend(float value) {
  SetOpacity(Slot(CAPTION_TEXT), std::min(value, 1.0f));
  Slot(CAPTION_TEXT).transform.SetLocalScale({value, value, 1});
}

// The delay is the time the caption stays up between popping in and fading out, not a wait before
// it starts.
Routine2Ptr SkillEffectTextView::PlayOneShoot(float delay, float timeIn, float timeOut) {
  const Handle<SkillEffectTextView> view = Instance();
  if (!view) return Routine2::Empty();
  // There is one label for all captions, so a running one is stopped before the next takes over.
  if (const Routine2Ptr playing = view->showTask_.lock()) playing->Stop();
  const auto popIn = [view](float value) {
    if (view) view->Blend(value);
  };
  // Below half, the caption no longer counts as showing, so those who ask Showing() can go on
  // before the fade has ended.
  const auto fade = [view, popIn](float value) {
    popIn(value);
    if (view && value < 0.5f) view->isShowing_ = false;
  };
  const Routine2Ptr play = Routine2::Serial(
      view->Func([view] {
        view->isShowing_ = true;
        view->Object().SetActive(true);
      }),
      Tween::Create(0, 1, timeIn, 0, Easing::easeOutBack)->OnUpdate(popIn)->ToRoutine(), Routine2::Wait(delay),
      Tween::Create(1, 0, timeOut, 0, Easing::easeOutExpo)->OnUpdate(fade)->ToRoutine(), Routine2::Func(Reset));
  // Held weakly: the caller owns the routine, and Showing() treats a released one as finished.
  view->showTask_ = play;
  // A stopped routine never reaches Reset, so the flag is cleared here as well.
  return play->OnStop([view] {
    if (view) view->isShowing_ = false;
  });
}

bool SkillEffectTextView::Showing() {
  return Instance() && Instance()->isShowing_ && !Instance()->showTask_.expired();
}

void SkillEffectTextView::Reset() {
  if (!Instance()) return;
  Instance()->isShowing_ = false;
  Instance()->Object().SetActive(false);
}

// --- name plates

Routine2Ptr SkillNameView::Initialize(SceneObject& parent, int maxCount) {
  return Round<SkillNameView>::Fill("ui/battle/skillname", "SkillNamePlate", parent, maxCount);
}

// Makes a single plate outside the round; GetSkillNameView will not hand it out.
Routine2Ptr SkillNameView::Create(SceneObject& parent) {
  return CreateFromBundle("ui/battle/skillname", "SkillNamePlate", &parent,
                          [](SceneObject& object) { AddTo<SkillNameView>(object); });
}

void SkillNameView::Finalizer() {
  Round<SkillNameView>::Destroy();
}

// After a full round this refills the oldest plate, whether or not it is still displayed. Null if
// there are no plates.
SkillNameView* SkillNameView::GetSkillNameView(const SkillIconAssetData& data, const std::string& skillName) {
  SkillNameView* plate = Round<SkillNameView>::Get().Take();
  if (plate) plate->SetSkillName(data, skillName);
  return plate;
}

void SkillNameView::SetSkillName(const SkillIconAssetData& data, const std::string& skillName) {
  auto& label = Slot<CanvasText>(PLATE_NAME);
  label.text = skillName;
  SkillColorPicker::Standard().GetSkillNameColorInBattle(data.Color).ApplyTo(label);
  Slot<SkillIconView>(PLATE_ICON).SetSkillIconID(data.AssetId);
}

// The flag tells a plate that was never given a display from one whose display has gone; only the
// latter hides itself. The plate does not keep the display alive.
void SkillNameView::SetDisplayForSyncLocation(std::shared_ptr<DisplayObject> display) {
  skillDisplay_ = display;
  isFollowing_ = display != nullptr;
}

void SkillNameView::Show() {
  // A Hide still pending from the last use would otherwise send the plate away as soon as it
  // appears.
  GetAnimator().ResetTrigger("Hide");
  GetAnimator().SetTrigger("Show");
}

// Part of a composite skill shows its own name but the icon looked up by its parent's id.
void SkillNameView::ShowAura(const Skill& skill) {
  SetSkillName(
      SkillPresentation::ToSkillIconAssetData(skill, skill.IsCompositeChild() ? skill.ParentSkillId() : skill.Id()),
      skill.Name());
  GetAnimator().SetTrigger("ShowAura");
}

// Takes the display's last position before letting go, so the plate fades where the number was. If
// the display is already gone, it stays where it last stood.
void SkillNameView::Hide() {
  Follow();
  SetDisplayForSyncLocation(nullptr);
  GetAnimator().SetTrigger("Hide");
}

// A plate does not outstay its number.
void SkillNameView::OnLateUpdate() {
  // Hide clears isFollowing_, so a vanished display triggers it once and not in every frame.
  isFollowing_&& skillDisplay_.expired() ? Hide() : Follow();
}

void SkillNameView::Follow() {
  const auto display = skillDisplay_.lock();
  // A display at exactly 0, 0 is taken as not placed yet, and the plate stays where it is.
  if (!display || (display->x == 0 && display->y == 0)) return;
  // From the stage's top left corner with y downwards to the centre with y upwards. On a stage of
  // 1000 by 2000 at scale 2, a display at 700, 600 puts the plate at 100, 200.
  GetTransform().SetLocalPosition(
      Vector3{display->x - LayoutUtils::STAGE_W / 2, LayoutUtils::STAGE_H / 2 - display->y, 0} /
      SwfUtils::fluidScale());
}

// --- cut-ins

Routine2Ptr SkillCutinView::Initialize(SceneObject& parent) {
  // Set even if the banners already exist, so the first cut-in of a new battle starts from the
  // first banner.
  Round<SkillCutinView>::Get().turnCount = -1;
  return Round<SkillCutinView>::Fill("ui/battle/skillcutin", "SkillCutin", parent, CUTIN_COUNT);
}

void SkillCutinView::Finalizer() {
  Round<SkillCutinView>::Destroy();
}

bool SkillCutinView::IsAvailable() {
  return !Round<SkillCutinView>::Get().views.empty();
}

void SkillCutinView::SetReference() {
  Object().SetActive(false);
}

// The turn is read at the call, not when the routine runs.
Routine2Ptr SkillCutinView::Show(SkillDefPtr skill, bool isPrimary, std::string cardBadgeId) {
  return Show(std::move(skill), isPrimary, std::move(cardBadgeId), CurrentScene().TurnCount());
}

Routine2Ptr SkillCutinView::Show(SkillDefPtr skill, bool isPrimary, std::string cardBadgeId, int turnCount) {
  auto& round = Round<SkillCutinView>::Get();
  // Stores the new turn and compares the old one in a single step; a change starts again from the
  // first banner.
  if (std::exchange(round.turnCount, turnCount) != turnCount) round.next = 0;
  // The banner is picked at the call, so several cut-ins prepared together get different banners
  // in the order of their calls.
  SkillCutinView* banner = round.Take();
  if (!banner) return Routine2::Empty();
  // The routine ends one frame after the banner is filled and does not wait for its animation.
  return Routine2::Serial(banner->Func([=] { banner->Fill(*skill, isPrimary, cardBadgeId); }),
                          Routine2::WaitOneFrame());
}

void SkillCutinView::Fill(const ISkillDef& skill, bool isPrimary, const std::string& cardBadgeId) {
  // One flattened colour serves the name, the level and the animator, so they agree.
  const SkillColor color = SkillColorExtention::Flatten(
      IsHoroscopeGroup(skill) ? SkillPresentation::ToSkillColor(skill) : SkillAssetMapper::GetSkillColor(skill.Id));
  const SkillAdjustType badge = BattleBadges().GetSkillBadgeType(cardBadgeId, isPrimary);
  auto& name = Slot<CanvasText>(CUTIN_NAME);
  name.text = skill.Name;
  SkillColorPicker::Standard().GetSkillNameColor(color).ApplyTo(name);
  auto& level = Slot<RichTextCountAnimation>(CUTIN_LEVEL);
  level.SetValue(skill.Level);
  LevelColor(color, badge).ApplyTo(level.Target());
  Slot<SkillIconView>(CUTIN_ICON).SetSkillIconID(SkillPresentation::ToSkillIconAssetData(skill).AssetId);
  GetAnimator().SetInteger("SkillColor", static_cast<int>(color));
  GetAnimator().SetInteger("BadgeType", static_cast<int>(badge));
  // A banner taken again may still be active, and activating it alone would then change nothing.
  Object().SetActive(false);  // its animation begins anew
  Object().SetActive(true);
}

}  // namespace game
