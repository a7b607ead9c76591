/*
 * Shows one card in a thumbnail cloned from a small template written in the test, and reads the
 * label and the two values for several sort orders. The template lacks some parts that the
 * thumbnail knows, and the status texts must appear all the same.
 */
#include "game/ui/thumbnails/canvas_thumbnails.h"

#include "tests/game/models/collection.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

using CanvasThumbnails = CanvasWidgetTest;

TEST_F(CanvasThumbnails, OfATemplateOlderThanSomeOfItsPartsShowTheOthers) {
  CanvasTemplates::Register("thumbnail", R"(
template CardThumbnail 217 190
  node Base 170 170
    node Hole 156 50
    node ThumbnailTexture 256 256
    node CardThumbnailBase 181 181
      node TribeIcon 159 159
    node StatusLabel 146 42
      node Label 60 24
      node Value1 92 38
      node Value2 92 38
    node RarityLabel 66 66
      node RarityIcon 66 66
      node SrEffect 30 30
    node ProtectIcon 42 42
  object Base
)");
  SceneObject& copy = CanvasTemplates::Get("CardThumbnail").Clone(&canvas.Object());
  auto& thumbnail = copy.AddComponent<CardThumbnail>();
  thumbnail.Initialize(true, nullptr);
  const MetaCard card = HandMadeCard("");
  const auto read = [&copy](const char* part) {
    return copy.Find("Base/StatusLabel/" + std::string(part))->GetComponent<CanvasText>()->text;
  };
  // One thumbnail serves all cases in turn, so the empty strings matter too: the second "+0" of
  // PLUS has to be cleared by the next order, which has only one value.
  const struct {
    CardSort sort;
    const char *label, *value1, *value2;
  } cases[] = {{CardSort::HP, "HP.", "2000", ""},
               {CardSort::PLUS, "Plus", "+0", "+0"},
               {CardSort::TYPE_IN_CARD_BANK, "", "x0", ""},
               {CardSort::SKILL_AND_COMBO, "", "", ""}};
  for (const auto& [sort, label, value1, value2] : cases) {
    SCOPED_TRACE(label);
    thumbnail.Display(*card, sort);
    EXPECT_EQ(read("Label"), label);
    EXPECT_EQ(read("Value1"), value1);
    EXPECT_EQ(read("Value2"), value2);
  }
}

}  // namespace
}  // namespace game
