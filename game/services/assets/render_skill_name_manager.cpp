/*
 * Draws skill names into textures and keeps the finished materials by skill id and size.
 * Initialize loads the text object that both GetMaterial and UpdateQueue depend on. GetMaterial is
 * a routine that puts a missing name into the shared queue and looks again each frame; UpdateQueue
 * draws the name at the front and stores its material, which the waiting routine then finds and
 * hands to its callback. Colours come from a SkillColorPicker, the template's own or Standard(),
 * so SkillAssetMapper must have its table before a name with letters is drawn.
 */
#include "game/services/assets/render_skill_name_manager.h"

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <map>
#include <stdexcept>
#include <tuple>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/draw/scene_template.h"
#include "engine/run/loop_state.h"
#include "game/definitions/skills/skill_def.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/material_manager.h"

namespace game {
namespace {

struct Name {
  std::shared_ptr<const ISkillDef> skill;
  int width, height;
  // Compares the skill's Id and not its pointer, so two definitions with one Id share a picture.
  // The tuple refers to the Id in place: the skill must not be null, and the key must not outlive
  // it.
  auto Key() const { return std::tuple<const std::string&, int, int>(skill->Id, width, height); }
  bool operator<(const Name& other) const { return Key() < other.Key(); }
};

struct SkillNamesState {
  std::shared_ptr<SceneTemplate> textTemplate;
  Handle<CanvasText> text;
  std::shared_ptr<SkillColorPicker> colors;
  std::deque<Name> queue;
  std::map<Name, std::shared_ptr<Material>> materials;
};

SkillNamesState& SharedSkillNames() {
  return LoopState<SkillNamesState>();
}

std::shared_ptr<Material> Draw(const Name& name) {
  SkillNamesState& state = SharedSkillNames();
  CanvasText& text = *state.text;
  // The null skill gets a picture too, one without letters, so that a routine waiting for it can
  // finish.
  text.text = name.skill->Id == "NullSkillDef" ? "" : name.skill->Name;
  const SkillColorPicker& colors = state.colors ? *state.colors : SkillColorPicker::Standard();
  // One text object serves all names, so its colours must be set again for each. Without letters
  // the colours of the name before may stay, and the skill table is not asked.
  if (!text.text.empty()) colors.GetSkillNameColor(SkillAssetMapper::GetSkillColor(*name.skill)).ApplyTo(text);
  auto picture = std::make_shared<Texture>(name.width, name.height, "SkillNameTexture " + name.skill->Id);
  const Vector2 size{static_cast<float>(name.width), static_cast<float>(name.height)};
  text.Paint(*PaintInto(*picture), Matrix(), size, Color());
  return MaterialManager::CreateMaterial(std::move(picture));
}

}  // namespace

// Purple_Orange is flattened to Red, which is 4, and so takes the fifth pair: in Standard()
// 0xF8C0B0 over 0xE0705E.
SkillColorPicker::NameColor SkillColorPicker::GetSkillNameColor(SkillColor color) const {
  const SkillColor flat = SkillColorExtention::Flatten(color);
  if (flat == SkillColor::Wave) return {false, {}, wave};
  if (flat == SkillColor::Rainbow) return {true, rainbow, Color()};
  const auto index = static_cast<size_t>(flat);  // Unknown lies past the end
  // A template may bring fewer pairs than there are plain colours. Those without a pair get the
  // plain colour, as do mixed ones that Flatten leaves alone, such as LightYellow_Green at 6000.
  if (index < skillColors.size()) return {true, skillColors[index], Color()};
  return {false, {}, plain};
}

SkillColorPicker::NameColor SkillColorPicker::GetSkillEffectTextColor(SkillColor color) const {
  using enum SkillColor;
  static constexpr SkillColor MIXED[][3] = {{Purple_Orange, Purple, Red_Orange},
                                            {Blue_Purple_Orange_Green, Blue, Red_Orange},
                                            {LightYellow_Green, LightYellow, Green},
                                            {LightYellow_LightBlue, LightYellow, LightBlue},
                                            {Purple_Green, Purple, Green},
                                            {Purple_RedPurple, Purple, Red_Purple},
                                            {RedOrange_LightYellow, Red_Orange, LightYellow},
                                            {RedOrange_LightYellow_Blue, Red_Orange, Blue}};
  // Mixed colours are looked up first, because GetSkillNameColor would turn two of them into Red.
  // Purple_Green runs from the lower colour of Purple, 0xA584DD in Standard(), to that of Green,
  // 0x7CBF6A. LightYellow is 9, so a template's list needs ten pairs to serve the whole table.
  for (const auto& [mixed, first, last] : MIXED) {
    if (mixed == color)
      return {true, {GetSkillNameColor(first).gradient.bottom, GetSkillNameColor(last).gradient.bottom}, Color()};
  }
  return GetSkillNameColor(color);
}

SkillColorPicker::NameColor SkillColorPicker::GetBadgeColor() {
  return {true, {Color::FromHex(0xE4FFB8), Color::FromHex(0x9CE600)}, Color()};
}

// Sets all four fields, with or without a gradient, so that nothing remains of the name drawn
// before.
void SkillColorPicker::NameColor::ApplyTo(CanvasText& text) const {
  text.color = color;
  text.hasGradient = hasGradient;
  text.gradientTop = gradient.top;
  text.gradientBottom = gradient.bottom;
}

const SkillColorPicker& SkillColorPicker::Standard() {
  static const SkillColorPicker standard = [] {
    // The row number is the value of the SkillColor, from Blue at 0 to SoulBlue at 11. A row put
    // in between would shift the colours of those after it.
    constexpr uint32_t PAIRS[][2] = {{0xBCD4F5, 0x6F97D8}, {0xCDEEB4, 0x7CBF6A}, {0xB8EAF0, 0x63B3CF},
                                     {0xDCC8F7, 0xA584DD}, {0xF8C0B0, 0xE0705E}, {0xFBD3A6, 0xEE8D4E},
                                     {0xF1C0EA, 0xCF74C2}, {0xFBEEB0, 0xE8C04A}, {0xDAF3FC, 0x8FCBE6},
                                     {0xFCF8D6, 0xECDC8A}, {0xD8D4CC, 0xA8A296}, {0xC2F5EA, 0x5FCDB8}};
    SkillColorPicker picker;
    picker.rainbow = {Color::FromHex(0xF8BCD4), Color::FromHex(0x8CA8F0)};
    picker.plain = Color::FromHex(0xFBF3E2);
    picker.wave = Color::FromHex(0x8FE0F5);
    for (const auto& [top, bottom] : PAIRS) picker.skillColors.push_back({Color::FromHex(top), Color::FromHex(bottom)});
    return picker;
  }();
  return standard;
}

Steps RenderSkillNameManager::Initialize() {
  if (SharedSkillNames().text) co_return;
  const auto load = AssetBundleManager::LoadAssetAsync<SceneTemplate>("canvas/rendertexture", "SkillNameCamera");
  co_yield load;
  SkillNamesState& state = SharedSkillNames();
  state.textTemplate = load->GetAsset<SceneTemplate>();
  if (!state.textTemplate) throw std::runtime_error("The names of skills cannot be drawn: " + load->error());
  auto& container = state.textTemplate->Object().GetOrAddComponent<UIContainer>();
  // Setting the text releases the routines waiting in GetMaterial. No yield follows, so they find
  // the colours set as well.
  state.text = container.GetObject<CanvasText>(0);
  if (!container.dataAssets.empty()) state.colors = container.GetDataAsset<SkillColorPicker>(0);
}

Steps RenderSkillNameManager::GetMaterial(std::shared_ptr<const ISkillDef> skill, Callback callback) {
  while (!SharedSkillNames().text) co_yield NEXT_FRAME;
  // The text's own size is known only once the template is there, hence the wait above. Fractions
  // are cut off: 300.7 becomes 300.
  const Vector2 size = RectOf(SharedSkillNames().text->Object()).Size();
  const Steps request = GetMaterial(std::move(skill), static_cast<int>(size.x), static_cast<int>(size.y), callback);
  co_yield request;
}

Steps RenderSkillNameManager::GetMaterial(std::shared_ptr<const ISkillDef> skill, int width, int height,
                                          Callback callback) {
  // A side of zero or less becomes 1, so a texture always has at least one pixel.
  const Name name{std::move(skill), std::max(width, 1), std::max(height, 1)};
  for (;;) {
    SkillNamesState& state = SharedSkillNames();
    if (const auto found = state.materials.find(name); found != state.materials.end()) {
      if (callback) callback(found->second);
      co_return;
    }
    // Asked again after everything was cleared.
    const bool isQueued = std::any_of(state.queue.begin(), state.queue.end(),
                                      [&](const Name& other) { return other.Key() == name.Key(); });
    // Several routines may wait for the same name; one entry serves them all.
    if (!isQueued) state.queue.push_back(name);
    co_yield NEXT_FRAME;
  }
}

// A drawn name stays at the front until the next call finds its material and drops it. With A and
// B queued, the first call draws A, the second drops A and draws B, the third drops B.
void RenderSkillNameManager::UpdateQueue() {
  SkillNamesState& state = SharedSkillNames();
  while (!state.queue.empty() && state.materials.contains(state.queue.front())) state.queue.pop_front();
  if (state.queue.empty() || !state.text) return;
  // The right side of an assignment is evaluated first, so the map gets its entry after Draw has
  // returned. Should Draw throw, no null material is left for GetMaterial to hand out, and the
  // name stays queued.
  state.materials[state.queue.front()] = Draw(state.queue.front());
}

void RenderSkillNameManager::ClearAll() {
  SkillNamesState& state = SharedSkillNames();
  // Materials already given to callbacks are these same objects, so their holders have to ask
  // again. The queue is kept, and names still waiting in it are drawn as before.
  for (const auto& [name, material] : state.materials) material->Destroy();
  state.materials.clear();
}

void RegisterSkillNameTemplate() {
  CanvasTemplates::RegisterComponent("SkillColorPicker", [](SceneObject& node, const std::vector<std::string>& words) {
    const auto color = [&](size_t i) {
      return Color::FromHex(static_cast<uint32_t>(std::strtoul(words.at(i).c_str() + 1, nullptr, 16)));
    };
    auto picker = std::make_shared<SkillColorPicker>();
    picker->plain = color(0);
    picker->wave = color(1);
    // After plain and wave come pairs of top and bottom in the order of SkillColor. A last word
    // without a partner is ignored: five words give one pair.
    for (size_t i = 2; i + 1 < words.size(); i += 2) picker->skillColors.push_back({color(i), color(i + 1)});
    // Initialize takes the first data asset, so of several pickers on one node the first one
    // counts.
    node.GetOrAddComponent<UIContainer>().dataAssets.push_back(std::move(picker));
  });
}

}  // namespace game
