// Skills on the vector screens: icons, levels, and names in their colours.
#include <array>

#include "game/base/waiting/routine_host.h"
#include "game/definitions/skills/skill_def.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/ui/widgets/icons/skill_displays.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
namespace Skills = SkillDisplayFactory;

// Fills one sheet with three blocks: a grid of icons, a list of names with icons, and rows of
// level displays for three skills. Opening the page passes the icon artwork and a callback to
// BuildWithArtwork; the callback starts a routine that goes through two initialisers, and Build
// comes last because its displays draw on what they set up. The names need skill objects, so small
// models with nothing but an id and a name are made for them, while icons and levels take the bare
// id.
std::shared_ptr<ISkillDef> Skill(const char* id, const char* name) {
  auto skill = std::make_shared<ImmutableSkillModel>();
  skill->Id = id;
  skill->Name = name;
  return skill;
}

void Build() {
  Column page(1230, 3);
  page.Heading("アイコン", 0);
  constexpr std::array ICONS = {"DMG_S1", "HL_S1",  "PS_S1",   "BF_S1",   "CTR_S1",   "PR_S1",   "CRS_S1", "FW_S1",
                                "FB_S1",  "TB_S1",  "WAV_S1",  "DR_S1",   "VNS_S1",   "BRK_S1",  "ICE_S1", "SMN_S1",
                                "RV_S1",  "ESC_S1", "DSCL_S1", "MANA_S1", "SLUSR_S1", "SHBK_S1", "SS_S1",  "HS_A1"};
  for (size_t i = 0; i < ICONS.size(); ++i) {
    // Eight to a row; i / 8 is divided as whole numbers before the cast. Entry 10 is in column 2
    // of row 1, so x is 54 + 2 * 117 = 288 and y is 62 + 126 = 188.
    const float x = 54 + static_cast<float>(i % 8) * 117, y = 62 + static_cast<float>(i / 8) * 126;
    page.Add(Skills::CreateSkillIcon(ICONS[i], 88), x, y);
    // The label is 116 wide and the icon 88, so starting 14 further left puts both on the same
    // middle, x + 44.
    page.Text(ICONS[i], x - 14, y + 92, 16, TextFormat::CENTER, 116);
  }

  page.Heading("名前", 450);
  const std::array names = {Skill("DMG_S1", "勝利の剣"), Skill("HL_S1", "癒しの雨"),    Skill("PR_S1", "森の守り"),
                            Skill("CRS_S1", "夜の呪い"), Skill("FW_S1", "紅蓮の壁"),    Skill("TB_S1", "天の雷"),
                            Skill("WAV_S1", "深海の波"), Skill("SLUSR_S1", "魂の一撃"), Skill("SHBK_S1", "桜吹雪"),
                            Skill("BF_S1", "鬨の声")};
  for (size_t i = 0; i < names.size(); ++i) {
    // Two to a row: entry 5 goes to column 1 of row 2, at 530 and 688. Ten names make five rows,
    // the last at 836, which stays above the next heading at 900.
    page.Add(Skills::CreateSkillNameAndIcon(names[i], 40, 52, 16), 60 + static_cast<float>(i % 2) * 470,
             540 + static_cast<float>(i / 2) * 74);
  }

  page.Heading("レベル", 900);
  float y = 980;
  for (const char* id : {"DMG_S1", "HL_S1", "FW_S1"}) {
    float x = 60;
    for (int level : {1, 7, 10}) {
      page.Add(Skills::CreateSkillIconAndLv(id, 44, {.level = level, .maxLevel = 10, .size = 52}), x, y);
      x += 170;
    }
    // After the three icons x has reached 60 + 3 * 170 = 570, so the displays without an icon
    // begin at 610.
    page.Add(Skills::CreateSkillLv(id, {.level = 4, .maxLevel = 10, .size = 44}), x + 40, y + 4);
    page.Add(Skills::CreateSkillLvDenominator(id, 10, 34, SkillAdjustType::NONE), x + 190, y + 4);
    page.Add(Skills::CreateSkillLv(id, {.level = 6, .maxLevel = 10, .size = 44, .adjustType = SkillAdjustType::PLUS}),
             x + 290, y + 4);
    y += 84;
  }
}

Steps Start() {
  // Each set of steps is held in a local, which lives on in the coroutine's frame while the
  // routine is suspended.
  const Steps looks = SkillAssetMapper::Initialize();
  co_yield looks;
  const Steps names = RenderSkillNameManager::Initialize();
  co_yield names;
  Build();
}

const Page SKILLS{"skills", "スキルのアイコン・名前・レベル", [] {
                    BuildWithArtwork({LinkageSWF::COMMON_SKILL_ICON}, [] { EngineUtils::StartAsyncRoutine(Start()); });
                  }};

}  // namespace
}  // namespace gallery
