/*
 * Shows a card, its materials and the forecast of the result on nodes looked up by path in a
 * template. Initialize comes first: it keeps the callbacks, puts thumbnail copies in their places,
 * wires the buttons and fits the view to the screen. UpdateView then writes a whole new state over
 * the old one, leaving materials and level to two helpers. Both sides share card_ and materials_,
 * which the tap handlers read at the moment of the tap, so new data needs no new wiring.
 */
#include "game/screens/growth/power_up_view.h"

#include <cmath>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/ui/thumbnails/canvas_status.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"

namespace game {
namespace {

const Color LEVEL_UP_COLOR = Color::FromHex(0xC00010), NORMAL_COLOR = Color::FromHex(0x685A52);

// The nodes count from one, so index 0 is "Material/Material1".
std::string SlotName(int index) {
  return "Material/Material" + NumberText(index + 1);
}

// The plus is set beside the amount and not added to it: 120 and 30 read "120(+30)".
std::string WithPlus(int amount, int plus) {
  return NumberText(amount) + "<size=30><color=#ffe066>(+" + NumberText(plus) + ")</color></size>";
}

}  // namespace

// The rate is a fraction, so 0.125 becomes 12.5 and reads "12%", while 0.375 becomes 37.5 and
// reads "38%". Negative rates count as zero.
std::string SkillLevelUpText(double rate) {
  const float percent = static_cast<float>(std::max(rate, 0.0)) * 100;
  return NumberText(std::min(static_cast<int>(std::nearbyint(percent)), 100)) + "%";
}

// Paths start below the node that Scale shrinks, so whatever is found here shrinks with it.
SceneObject& PowerUpTopView::Part(const std::string& path) const {
  return OptionalNode(Object(), "Safe/UIContent/View/" + path);
}

Rectangle PowerUpTopView::ButtonArea(const std::string& part, const Camera& camera) const {
  return RectOf(Part(part)).ScreenArea(camera);
}

void PowerUpTopView::Write(const std::string& part, std::string text) const {
  Part("PowerUpStatusCell/" + part).GetOrAddComponent<CanvasText>().text = std::move(text);
}

// Meant to run once per view: another call would clone the thumbnails again, and Scale would move
// the lower buttons from where it had already put them.
void PowerUpTopView::Initialize(const SceneObject& cardThumbnail, const SceneObject& cardTypeIcon, bool isModal,
                                Callbacks callbacks) {
  // Has to come before the buttons, because exec and autoSelect are copied out of callbacks_ when
  // theirs are set up.
  callbacks_ = std::move(callbacks);
  AddThumbnail("PowerUpStatusCell/TargetCard", cardThumbnail, [this] { return card_; });
  // UpdateMaterials shows a slot only if materials_ has an entry for it; at() would throw for an
  // index past the end.
  for (int i = 0; i < PowerUpMaterials::MAX_COUNT; ++i)
    AddThumbnail(SlotName(i), cardThumbnail, [this, i] { return materials_.at(static_cast<std::size_t>(i)); });
  SceneObject& icon = cardTypeIcon.Clone(&Part("PowerUpStatusCell/CardTypeIconView"));
  icon.SetActive(true);
  cardType_ = &icon.GetOrAddComponent<CardTypeIconView>();

  const auto addButton = [this](const std::string& part, std::function<void()> action) {
    Part(part).GetOrAddComponent<UIShiftDownButton>().Initialize([action = std::move(action)](auto&) { action(); });
  };
  const auto opens = [this](PowerUpMaterialCardBox box) { return [this, box] { callbacks_.materialBox(box); }; };
  // The area around the slots opens the same box as the NormalBox button.
  Part("Material/Base").GetOrAddComponent<UIButton>().Initialize([this](auto&) {
    callbacks_.materialBox(PowerUpMaterialCardBox::NORMAL);
  });
  addButton("Material/NormalBox", opens(PowerUpMaterialCardBox::NORMAL));
  addButton("Material/ReinforceBox", opens(PowerUpMaterialCardBox::REINFORCE));
  addButton("Material/SameSkill", opens(PowerUpMaterialCardBox::SAME_SKILL));
  addButton("ExecButton", callbacks_.exec);
  addButton("AutoSelect", callbacks_.autoSelect);
  // A modal screen leaves no room for the tab bar. The area must be set before Scale, which
  // measures it.
  RectOf(NodeAt(Object(), "Safe/UIContent"))
      .Fill(0, isModal ? 0 : LayoutUtils::PSD_TAB_BAR_H, 0, LayoutUtils::PSD_NAV_BAR_H);
  Scale();
}

void PowerUpTopView::AddThumbnail(const std::string& place, const SceneObject& original,
                                  std::function<MetaCard()> card) {
  SceneObject& copy = original.Clone(&Part(place));
  copy.SetActive(true);
  auto& thumbnail = copy.GetOrAddComponent<CardThumbnail>();
  // One handler serves both kinds of touch and asks the button which it was, which is why long
  // touches are enabled below.
  thumbnail.Initialize(false, [this, &thumbnail, card = std::move(card)](const IndexPath&) {
    callbacks_.card(card(), thumbnail.UIButton().IsLongTouch());
  });
  thumbnail.UIButton().EnabledLongTouch = true;
}

// Only down: a view that fits stays as it is, but for what stands below the cards, which goes to the lower edge.
void PowerUpTopView::Scale() const {
  const Vector2 room = RectOf(NodeAt(Object(), "Safe/UIContent")).Size();
  SceneObject& view = NodeAt(Object(), "Safe/UIContent/View");
  const Vector2 size = RectOf(view).Size();
  // The smaller ratio wins, so that both sides fit: a room of 320 x 1000 for a view of 640 x 960
  // gives 0.5.
  const float factor = std::min({1.0f, room.x / size.x, room.y / size.y});
  view.transform.SetLocalScale({factor, factor, 1});
  // Positions inside the view are in its unscaled units, hence the division. With the numbers
  // above, the room is 2000 units high, 1040 are spare, and half of them, 520, lie below the view.
  const float below = (room.y / factor - size.y) / 2;
  for (const char* button : {"AutoSelect", "ExecButton"}) {
    CanvasRect& rect = RectOf(Part(button));
    rect.SetAnchoredPosition(rect.AnchoredPosition() - Vector3{0, below, 0});
  }
}

void PowerUpTopView::UpdateView(const MetaCard& card, const PowerUpMaterials& materials,
                                const PowerUpForecast& forecast, bool autoPowerUpEnable) {
  card_ = card;
  UpdateMaterials(materials);
  // At most one of the four is on; for another tribe they all go off.
  for (const Tribe tribe : {Tribe::GOD, Tribe::DEMON, Tribe::DRAGON, Tribe::GIANT})
    Part("PowerUpStatusCell/" + std::string(EnumName(tribe))).SetActive(tribe == card->Tribe);
  Write("CharaName", card->Name_JP);
  const CardTypeInfo& type = CardTypeInfoList::Instance().Item(card->CardType);
  cardType_->Set(type.name_jp, type.iconSprite);
  Part("PowerUpStatusCell/TargetCard").GetComponentInChildren<CardThumbnail>()->Display(*card, CardSort::GETTIME);

  // The bracket holds the plus the card already has together with the gain: 10 on the card and 5
  // from the materials show (+15), while HpPlus below shows only the +5.
  Write("ResultHp/Value", WithPlus(forecast.HP, card->HPPlus + forecast.HPPlus));
  Write("ResultAtk/Value", WithPlus(forecast.ATK, card->AttackPlus + forecast.ATKPlus));
  Write("ObtainEXP/Value", NumberText(forecast.ActualEXP));
  Write("SkillUp/Value", SkillLevelUpText(forecast.SkillLevelUpRate));
  Write("ComboUp/Value", SkillLevelUpText(forecast.ComboSkillLevelUpRate));
  Write("HpPlus/Value", "+" + NumberText(forecast.HPPlus));
  Write("AtkPlus/Value", "+" + NumberText(forecast.ATKPlus));
  Write("SameGold/Value", NumberText(forecast.NeedGold));
  UpdateLevel(*card, forecast);

  Part("ExecButton").GetOrAddComponent<UIShiftDownButton>().SetEnable(!materials.Empty());
  // Only the colour changes; unlike ExecButton, it is not disabled here, so a tap on the grey
  // button still reaches the callback.
  Part("AutoSelect")
      .GetOrAddComponent<UIShiftDownButton>()
      .UpdateNormalColor(autoPowerUpEnable ? UIButtonColor::DEFAULT_COLOR : UIButtonColor::DISABLED_COLOR);
}

void PowerUpTopView::UpdateMaterials(const PowerUpMaterials& materials) {
  materials_ = materials.GroupedCards();
  for (int i = 0; i < PowerUpMaterials::MAX_COUNT; ++i) {
    SceneObject& slot = Part(SlotName(i));
    slot.SetActive(i < std::ssize(materials_));
    if (!slot.ActiveSelf()) continue;
    // The count is written to a clone, since the card in materials_ is the one handed to the
    // callback. Three materials with the same Id show as one thumbnail with a count of 3.
    const MetaCard card = materials_[static_cast<std::size_t>(i)]->Clone();
    card->CardCount = static_cast<int>(std::ranges::count(materials.Cards(), card->Id, &ICard::Id));
    slot.GetComponentInChildren<CardThumbnail>()->Display(*card, CardSort::TYPE_IN_CARD_BANK);
  }
}

// The highest level takes precedence over a rise. For a card at level 10 of 50, a forecast of 50
// shows only the notice, 12 shows "12/50", and 10 shows the experience still needed.
void PowerUpTopView::UpdateLevel(const MetaCardModel& card, const PowerUpForecast& forecast) const {
  const bool isHighest = card.IsMaxLevel() || forecast.Level >= card.MaxLevel;
  const bool rises = card.Level < forecast.Level;
  Write("NextLevel", isHighest ? "最大レベルです" : rises ? "到達レベル" : "次のレベルまで               あと");
  Write("NextLevelNum", isHighest ? ""
                        : rises   ? NumberText(forecast.Level) + "/" + NumberText(card.MaxLevel)
                                  : NumberText(forecast.NextLevelEXP));
  for (const char* part : {"NextLevel", "NextLevelNum"})
    Part("PowerUpStatusCell/" + std::string(part)).GetOrAddComponent<CanvasText>().color =
        isHighest || rises ? LEVEL_UP_COLOR : NORMAL_COLOR;

  // Takes a percentage from 0 to 100 and sets the width alone: 50 gives 333.
  const auto fill = [this](const char* bar, float percent) {
    constexpr float MAX_GAUGE_SIZE = 666;
    RectOf(Part("PowerUpStatusCell/ExpGauge/" + std::string(bar))).sizeDelta.x = percent * 0.01f * MAX_GAUGE_SIZE;
  };
  fill("ExpProgress", card.EXPProgress);
  fill("ExpResult", forecast.EXPProgress);
}

}  // namespace game
