/*
 * Fills and places the two panels that explain a card and the card it makes. Of turns a card into
 * texts and numbers, Register keeps them under the card's id in a cache held by the stage, and
 * Show copies an entry out, dims what is not in force, writes it into the template's slots and
 * then stacks the panels. The routine of Initialize must have ended before Show has panels to
 * fill, and Register must come before Show for the same id. Finalizer takes down panels, shade and
 * cache together.
 */
#include "game/stage/hud/detail_popup.h"

#include <map>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/layout.h"
#include "game/base/text/html_utils.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/definitions/skills/skill_def.h"
#include "game/definitions/skills/skill_description.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/piece_status.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/star_skills.h"
#include "game/ui/widgets/icons/skill_icon_view.h"

namespace game {
namespace {

// The children take two slots each, 4 and 5 for the skill, 6 and 7 for the combo; UpdateInfo adds
// the half, 0 or 1, to the first of them.
enum PanelSlot { CHARA_NAME, TYPE_NAME, SKILL_ROW, COMBO_ROW, SKILL_CHILDREN, COMBO_CHILDREN = 6 };
enum RowSlot { ROW_NAME, ROW_ICON, ROW_DESCRIPTION, ROW_LEVEL, ROW_MAX_LEVEL };

constexpr std::string_view NOSKILL = "スキルはありません";
constexpr std::string_view BADGE_TAG = "<color=#9cff00>", ADDITIONAL_EFFECT = "[追加効果]";
constexpr float PANEL_GAP = 16, SCREEN_MARGIN = 40;
constexpr float RAISED_BY = 130;  // out of the way of a finger on the hand

struct Details {
  Handle<CharaDetailView> main, summon;
  std::map<std::string, CharaDetailInfo> cache;
};

// Badge tags and closing tags inside are taken out first, since an inner colour would win over the
// dimming one.
std::string Dimmed(std::string_view text, std::string_view color) {
  return "<color=" + std::string(color) + ">" + Replace(Replace(text, BADGE_TAG, ""), "</color>", "") + "</color>";
}

// A skill of the card, or a half of it.
class SkillRowView : public HudView {
 public:
  // The icon may be missing, so it is read only when IsRealSkill accepts it; otherwise the row
  // shows no name, an empty icon id and the NOSKILL text.
  void Fill(const SkillDetailInfo& skill) {
    const bool isThere = IsRealSkill(skill.icon);
    GetAnimator().SetBool("HasSkill", isThere);
    auto& name = Slot<CanvasText>(ROW_NAME);
    name.text = isThere ? skill.name : "";
    if (isThere) SkillColorPicker::Standard().GetSkillNameColor(skill.icon->Color).ApplyTo(name);
    Slot<SkillIconView>(ROW_ICON).SetSkillIconID(isThere ? skill.icon->AssetId : "");
    Slot<CanvasText>(ROW_DESCRIPTION).text = isThere ? skill.description : NOSKILL;
  }

  void FillLevel(const SkillDetailInfo& skill, SkillAdjustType badge) {
    GetAnimator().SetInteger("BadgeType", static_cast<int>(badge));
    Slot<CanvasText>(ROW_LEVEL).text = skill.level == skill.maxLevel ? "LV.Max" : "LV." + NumberText(skill.level);
    Slot<CanvasText>(ROW_MAX_LEVEL).text = "/" + NumberText(skill.maxLevel);
    for (const int slot : {ROW_LEVEL, ROW_MAX_LEVEL}) {
      Slot(slot).SetActive(IsRealSkill(skill.icon));
      if (skill.icon) LevelColor(skill.icon->Color, badge).ApplyTo(Slot<CanvasText>(slot));
    }
  }
};

}  // namespace

// Calls itself for the halves of a twin, the second with isTwinSecond set, so children holds
// either nothing or first and second in that order. A null skill gives an empty info, whose
// missing icon later makes the row say that there is no skill.
SkillDetailInfo SkillDetailInfo::Of(const ISkillDef& skill, const std::string& summonedId, bool isTwinSecond) {
  if (skill.IsNull()) return {};
  const SkillBadgeRegistry& badges = BattleBadges();
  SkillDetailInfo info;
  info.icon = IconDataOf(skill);
  info.name = skill.Name;
  const SkillDescriptionInfo description = summonedId.empty()
                                               ? SkillDescriptionInfo::Create(skill, badges, isTwinSecond)
                                               : SkillDescriptionInfo{summonedId, &skill, isTwinSecond};
  info.description = HtmlUtils::ReplaceHtmlTextForRichText(SkillDescription(badges).GenerateCompText(description));
  info.level = skill.Level;
  info.maxLevel = skill.MaxLevel;
  if (const TwinSkillModel* twin = skill.AsTwin()) {
    info.children = {Of(*twin->TwinChild_First, summonedId), Of(*twin->TwinChild_Second, summonedId, true)};
    info.isTwinSkill = !twin->IsAlterna();
  }
  return info;
}

CharaDetailInfo CharaDetailInfo::Of(const ICard& card, const std::string& summonedId) {
  return {card.Name_JP, card.CardType, card.Tribe, SkillDetailInfo::Of(*card.Skill_Primary, summonedId),
          SkillDetailInfo::Of(*card.Skill_Secondary, summonedId)};
}

Routine2Ptr CharaDetailView::Initialize(SceneObject& parent) {
  if (Instance()) return Routine2::Empty();
  const auto keep = [](SceneObject& object) {
    // Runs once for each panel: main is still empty the first time, so the second object becomes
    // summon.
    Details& details = StageState<Details>();
    (details.main ? details.summon : details.main) = &AddTo<CharaDetailView>(object);
  };
  return Routine2::Serial(TheView<ShadeView>::Create("ui/battle/shade", "Shade", parent),
                          Hosted(AssetBundleUtils::LoadCardTypeInfoList()),
                          CreateFromBundle("ui/battle/charadetail", "CharaDetail", &parent, keep, 2));
}

void CharaDetailView::Finalizer() {
  for (CharaDetailView* panel : {Instance(), InstanceSummon()})
    if (panel) panel->Object().DestroyNow();
  TheView<ShadeView>::Destroy();
  StageState<Details>().cache.clear();
}

CharaDetailView* CharaDetailView::Instance() {
  return StageState<Details>().main.Get();
}

CharaDetailView* CharaDetailView::InstanceSummon() {
  return StageState<Details>().summon.Get();
}

void CharaDetailView::Register(const std::string& uqid, CharaDetailInfo detail) {
  StageState<Details>().cache[uqid] = std::move(detail);
}

// A summoned card's entry stays until it is registered anew or Finalizer clears the cache.
void CharaDetailView::Unregister(const std::string& uqid, bool isSummoned) {
  if (!isSummoned) StageState<Details>().cache.erase(uqid);
}

void CharaDetailView::Show(const std::string& uqid, const std::string& skillBadgeId, const std::string& comboBadgeId,
                           const std::string& selectedTwinChildId, const ICard* generative, bool isDesireChild) {
  const auto& cache = StageState<Details>().cache;
  if (!cache.contains(uqid)) throw std::out_of_range(uqid + " was not found in cache.");
  CharaDetailView *main = Instance(), *summon = InstanceSummon();
  if (!main || !summon) return;
  // A copy, because the highlighting rewrites the texts and must not dim the cached ones for the
  // next Show.
  CharaDetailInfo detail = cache.at(uqid);
  HighlightSkillDescription(detail, uqid, isDesireChild);
  main->UpdateInfo(detail, skillBadgeId, comboBadgeId, selectedTwinChildId);

  // The made card is looked up by its Id and, if nothing is kept under that, by its UqId. With
  // neither, or no such card, the lower panel stays hidden; otherwise UpdateInfo switches it on
  // again.
  const auto other =
      !generative ? cache.end() : cache.find(cache.contains(generative->Id) ? generative->Id : generative->UqId);
  summon->Object().SetActive(false);
  if (other != cache.end()) {
    detail = other->second;
    HighlightSkillDescription(detail, generative->UqId.empty() ? generative->Id : generative->UqId, false);
    summon->UpdateInfo(detail, generative->Id, generative->Id, selectedTwinChildId);
  }
  summon->GetAnimator().SetBool("isSummon", true);
  // Comes last, since it measures both panels, and a hidden lower one counts as height 0.
  main->ReLocation(*summon);
}

void CharaDetailView::Hide() {
  for (CharaDetailView* panel : {Instance(), InstanceSummon()})
    if (panel) panel->Object().SetActive(false);
}

bool CharaDetailView::IsShow() {
  return Instance() && Instance()->Object().ActiveSelf();
}

void CharaDetailView::HighlightSkillDescription(CharaDetailInfo& detail, const std::string& uqid, bool isDesireChild) {
  std::string& text = detail.skill.description;
  // For a desire child only what starts at ADDITIONAL_EFFECT stays bright. If the text opened with
  // the badge tag, Dimmed has removed it, so it is put back to colour the remainder.
  if (const std::size_t wish = text.find(ADDITIONAL_EFFECT); isDesireChild && wish != std::string::npos) {
    text = Dimmed(text.substr(0, wish), "#554444") + std::string(text.starts_with(BADGE_TAG) ? BADGE_TAG : "") +
           text.substr(wish);
    detail.combo.description = Dimmed(detail.combo.description, "#554444");
  }

  // The last three lines tell of the three patterns.
  const StellarStreamPattern pattern = StellarStreamPresentation::GetPattern(uqid);
  std::vector<std::string> lines = Split(text, "\n");
  // Fewer than three lines would make the unsigned index below wrap round.
  if (pattern == StellarStreamPattern::NONE || lines.size() < 3) return;
  for (std::size_t i = 0; i < 3; ++i) {
    std::string& line = lines[lines.size() - 3 + i];
    if (i != static_cast<std::size_t>(pattern)) line = Dimmed(line, "#8C6767");
  }
  text = Join(lines, "\n");
}

void CharaDetailView::UpdateInfo(const CharaDetailInfo& detail, const std::string& skillBadgeId,
                                 const std::string& comboBadgeId, const std::string& selectedTwinChildId) {
  GetAnimator().SetInteger("Tribe", static_cast<int>(detail.tribe));
  GetAnimator().SetInteger("CardType", detail.cardType);
  Slot<CanvasText>(CHARA_NAME).text = detail.nameJP;
  Slot<CanvasText>(TYPE_NAME).text = CardTypeInfoList::Instance().Item(detail.cardType).name_jp;
  for (const bool isPrimary : {true, false}) {
    const SkillDetailInfo& skill = isPrimary ? detail.skill : detail.combo;
    auto& row = AddTo<SkillRowView>(Slot(isPrimary ? SKILL_ROW : COMBO_ROW));
    row.Fill(skill);
    row.FillLevel(skill, BattleBadges().GetSkillBadgeType(isPrimary ? skillBadgeId : comboBadgeId, isPrimary));

    const bool hasChildren = skill.children.size() == 2 && skill.children[0].icon && skill.children[1].icon;
    // An index made from a truth value: 0 for the first half, also when no child is named, and 1
    // for any id other than the first's.
    const int chosen =
        hasChildren && !selectedTwinChildId.empty() && selectedTwinChildId != skill.children[0].icon->SkillId;
    for (const int half : {0, 1}) {
      auto& child = AddTo<SkillRowView>(Slot((isPrimary ? SKILL_CHILDREN : COMBO_CHILDREN) + half));
      child.Object().SetActive(hasChildren);
      if (!hasChildren) continue;
      child.Fill(skill.children[half]);
      child.GetAnimator().SetBool("isTwinSkill", isPrimary && skill.isTwinSkill);
      child.GetAnimator().SetBool("isCheck", half == chosen);
    }
  }
  // Switched on and laid out here so that Height, which gives 0 for an inactive panel, has the
  // size of the new texts when ReLocation asks.
  Object().SetActive(true);
  RebuildLayout(Object());
}

float CharaDetailView::Height() const {
  return Object().ActiveSelf() ? Rect().Size().y : 0;
}

// One above the other, and together no higher than the screen.
void CharaDetailView::ReLocation(CharaDetailView& below) {
  // With a parent 1000 high, room is 920. Panels of 500 and 300 make a total of 816 with the gap,
  // so scale is 1; top is the lesser of 538 and 460, and the centres come to 210 and -206, which
  // leaves the 16 between the edges.
  const float room = RectOf(*Object().Parent()).Size().y - 2 * SCREEN_MARGIN;
  const float total = Height() + (below.Height() > 0 ? PANEL_GAP + below.Height() : 0);
  const float scale = total > room ? room / total : 1;
  const float top = std::min(total * scale / 2 + RAISED_BY, room / 2);
  Rect().SetAnchoredPosition({0, top - Height() * scale / 2, 0});
  below.Rect().SetAnchoredPosition({0, top - (total - below.Height() / 2) * scale, 0});
  for (CharaDetailView* panel : {this, &below}) panel->GetTransform().SetLocalScale(Vector3::One() * scale);
}

}  // namespace game
