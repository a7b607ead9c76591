// Skills on the vector screens: icons, levels, and names in their colours.
#include <array>

#include "game/assets/render_skill_name_manager.h"
#include "game/base/engine_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/definitions/skill_def.h"
#include "game/widgets/skill_displays.h"
#include "game/widgets/text_kit.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
namespace Skills = SkillDisplayFactory;

// In the units of the design sheet.
struct Sheet {
  std::shared_ptr<AppDisplayObjectContainer> view = std::make_shared<AppDisplayObjectContainer>();

  Sheet() {
    SwfUtils::AddToDisplayList(std::make_shared<BackgroundView>(BackgroundStyle::BLACK, 1.0f), false,
                               Layer::BACKGROUND);
    SwfUtils::AddToDisplayList(view);
    view->scaleX = view->scaleY = LayoutUtils::SCALE_X;
    view->y = std::max(0.0f, (LayoutUtils::STAGE_H / LayoutUtils::SCALE_X - 1480) / 3) * LayoutUtils::SCALE_X;
  }

  void Add(std::shared_ptr<DisplayObject> object, float x, float y) const {
    object->x = x, object->y = y;
    view->AddChild(std::move(object));
  }
  void Write(const std::string& text, float x, float y, float size, const Color& color, int align = 0,
             float width = 400) const {
    auto field = CorvaneText::CreateField(
        CorvaneText::CreateFormat(size > 30 ? CorvaneText::FONT_MINCYO : CorvaneText::FONT_GOTHIC, color, size, align));
    field->SetWidth(width);
    field->SetText(text);
    Add(std::move(field), align == 1 ? x - width / 2 : x, y);
  }
  void Head(const std::string& text, float y) const {
    Write(text, 60, y, 38, CorvaneText::COLOR_BROWN_ULTRA_LIGHT);
    if (auto line = LinkageSWF::CreateRect(904, 2, CorvaneText::COLOR_BROWN)) Add(line, 60, y + 56);
  }
};

std::shared_ptr<ISkillDef> Skill(const char* id, const char* name) {
  auto skill = std::make_shared<ImmutableSkillModel>();
  skill->Id = id;
  skill->Name = name;
  return skill;
}

void Build() {
  const Sheet sheet;
  sheet.Head("アイコン", 30);
  constexpr std::array ICONS = {"DMG_S1", "HL_S1",  "PS_S1",   "BF_S1",   "CTR_S1",   "PR_S1",   "CRS_S1", "FW_S1",
                                "FB_S1",  "TB_S1",  "WAV_S1",  "DR_S1",   "VNS_S1",   "BRK_S1",  "ICE_S1", "SMN_S1",
                                "RV_S1",  "ESC_S1", "DSCL_S1", "MANA_S1", "SLUSR_S1", "SHBK_S1", "SS_S1",  "HS_A1"};
  for (size_t i = 0; i < ICONS.size(); ++i) {
    const float x = 64 + static_cast<float>(i % 8) * 114, y = 110 + static_cast<float>(i / 8) * 126;
    auto icon = Skills::CreateSkillIcon(ICONS[i], 88);
    icon->GetChildAt(0)->y = 0;
    sheet.Add(std::move(icon), x, y);
    sheet.Write(ICONS[i], x + 44, y + 92, 16, CorvaneText::COLOR_BROWN_LIGHT, TextFormat::CENTER, 114);
  }

  sheet.Head("名前", 510);
  const std::array names = {Skill("DMG_S1", "勝利の剣"), Skill("HL_S1", "癒しの雨"),    Skill("PR_S1", "森の守り"),
                            Skill("CRS_S1", "夜の呪い"), Skill("FW_S1", "紅蓮の壁"),    Skill("TB_S1", "天の雷"),
                            Skill("WAV_S1", "深海の波"), Skill("SLUSR_S1", "魂の一撃"), Skill("SHBK_S1", "桜吹雪"),
                            Skill("BF_S1", "鬨の声")};
  for (size_t i = 0; i < names.size(); ++i) {
    sheet.Add(Skills::CreateSkillNameAndIcon(names[i], 40, 52, 16), 70 + static_cast<float>(i % 2) * 460,
              620 + static_cast<float>(i / 2) * 76);
  }

  sheet.Head("レベル", 1010);
  float y = 1100;
  for (const char* id : {"DMG_S1", "HL_S1", "FW_S1"}) {
    float x = 70;
    for (int level : {1, 7, 10}) {
      sheet.Add(Skills::CreateSkillIconAndLv(id, 52, {.level = level, .maxLevel = 10, .size = 44}), x, y);
      x += 170;
    }
    sheet.Add(Skills::CreateSkillLv(id, {.level = 4, .maxLevel = 10, .size = 44}), x + 20, y + 26);
    sheet.Add(Skills::CreateSkillLvDenominator(id, 10, 34, SkillAdjustType::NONE), x + 240, y + 28);
    sheet.Add(Skills::CreateSkillLv(id, {.level = 6, .maxLevel = 10, .size = 44, .adjustType = SkillAdjustType::PLUS}),
              x + 270, y + 26);
    y += 92;
  }
}

Steps Start() {
  const Steps looks = SkillAssetMapper::Initialize();
  co_yield looks;
  const Steps names = RenderSkillNameManager::Initialize();
  co_yield names;
  SceneObject::Create("Names").AddComponent<RenderSkillNameManager>();
  Build();
}

const Page SKILLS{"skills", "スキルのアイコン・名前・レベル", [] {
                    BuildWithArtwork({LinkageSWF::COMMON_SKILL_ICON}, [] { EngineUtils::StartAsyncRoutine(Start()); });
                  }};

}  // namespace
}  // namespace gallery
