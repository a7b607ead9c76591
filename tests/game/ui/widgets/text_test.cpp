/*
 * Checks the ready-made text formats, the fitting of text to a width, the cache that lends text
 * fields, and the labels built on that cache. A field comes from TTFCache::Get with a key and a
 * format, and TTFCache::Cache takes it off the stage and keeps it for the next Get of that key.
 * Labels follow the same path: their field goes back when they are destroyed. The cache is shared
 * state, so the checks depend on the order of Get, Cache and Destroy.
 */
#include "engine/display/tweener.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

using TextKitTest = VectorScreenTest;

TEST_F(TextKitTest, ReadyMadeStyles) {
  const auto format = CorvaneText::CreateFormat_JP(FMT::RODIN_WHITE_32);
  EXPECT_EQ(format->font, "FOT-Rodin Pro");
  EXPECT_EQ(format->size, 32);
  EXPECT_FLOAT_EQ(format->lineHeight, 1.31f);
  EXPECT_FLOAT_EQ(format->color.r, 0xFB / 255.0f);
  EXPECT_TRUE(format->wordWrap);
  EXPECT_EQ(CorvaneText::GetTextFormat_JP(FMT::MODEMIN_BLACK_48)->letterSpacing, 2);
  // A value outside the known formats falls back to RODIN_WHITE_32, down to the same shared
  // object.
  EXPECT_EQ(CorvaneText::GetTextFormat_JP(static_cast<FMT>(99)), CorvaneText::GetTextFormat_JP(FMT::RODIN_WHITE_32));
  EXPECT_FLOAT_EQ(ColorUtils::HexToColor(CorvaneColor::EVENT_WHITE).r, 0xFF9 / 255.0f);
}

TEST_F(TextKitTest, FitToWidthPressesLongTextsTogether) {
  auto field = CorvaneText::CreateTF(FontFace::RODIN, 30, 0xFFFFFF);
  field->SetText("十文字の名前ですよね");
  // Ten characters of size 30 take 300, so a width of 200 needs a scale of 200 / 300 = 0.6667.
  // With 400 there is room, and the scale returns to 1.
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*field, 200);
  EXPECT_EQ(field->width(), 300);
  EXPECT_NEAR(field->scaleX, 0.6667f, 1e-4f);
  EngineTTFBitmapTextFieldExtensions::FitToWidth(*field, 400);
  EXPECT_EQ(field->width(), 400);
  EXPECT_EQ(field->scaleX, 1);
}

TEST_F(TextKitTest, FieldsAreUsedAgain) {
  const auto format = CorvaneText::GetTextFormat_JP(FMT::RODIN_WHITE_32);
  auto field = TTFCache::Get(TTFCacheKey::COMMON, format);
  stage->AddChild(field);
  field->SetText("古い");
  field->x = 40, field->alpha = 0, field->visible = false, field->mouseEnabled = false;
  // This tween is still running when the field is cached. If it went on, it would move y for the
  // next user; the frames below show that y stays 0.
  AddTween(*field, {.y = 100}, 1);
  TTFCache::Cache(field);
  TTFCache::Cache(field);  // once is enough
  EXPECT_EQ(field->parent(), nullptr);

  const auto other = CorvaneText::GetTextFormat_JP(FMT::MODEMIN_BLACK_44);
  EXPECT_EQ(TTFCache::Get(TTFCacheKey::COMMON, other), field);
  // Had the second Cache call stored the field again, one would be left here and two users could
  // get the same field.
  EXPECT_TRUE(TTFCache::Empty(TTFCacheKey::COMMON));
  Frames(3);
  EXPECT_EQ(field->text(), "");
  EXPECT_EQ(field->textFormat(), other);
  EXPECT_EQ(field->y, 0);
  EXPECT_TRUE(field->x == 0 && field->alpha == 1 && field->visible && field->mouseEnabled);

  // Those of one fixed style come back as they were left.
  auto cell = TTFCache::Get(TTFCacheKey::CELL_XP, format);
  cell->x = 40;
  TTFCache::Cache(cell);
  // The format asked for is ignored under this key: the cell keeps its own, and its x as well.
  EXPECT_EQ(TTFCache::Get(TTFCacheKey::CELL_XP, other)->x, 40);
  EXPECT_EQ(cell->textFormat(), format);

  // This field did not come from the cache, so it is taken off the stage but not kept.
  auto stranger = stage->AddChild(std::make_shared<TextField>());
  TTFCache::Cache(stranger);
  EXPECT_EQ(stranger->parent(), nullptr);
  EXPECT_TRUE(TTFCache::Empty(TTFCacheKey::UNKNOWN));
}

TEST_F(TextKitTest, LabelsGiveTheirFieldsBack) {
  struct Name : CachedText {
    Name() { key_ = TTFCacheKey::CHARACTER_NAME; }
  };
  auto name = std::make_shared<Name>();
  name->SetText("早すぎる");
  EXPECT_EQ(name->Text(), "");
  EXPECT_FALSE(name->MouseEnabled());
  name->AddText(CorvaneText::GetTextFormat_JP(FMT::RODIN_WHITE_32));
  name->SetText("名前");
  EXPECT_EQ(name->Text(), "名前");
  // Empty speaks of the cached fields and not of the text: it is true while the label holds its
  // field and false once Destroy has given it back.
  EXPECT_TRUE(name->Empty());
  name->Destroy();
  EXPECT_FALSE(name->Empty());

  auto title = std::make_shared<DropshadowTextView>(CorvaneText::GetTextFormat_JP(FMT::MODEMIN_WHITE_44), 300, 0);
  title->SetText("題");
  EXPECT_EQ(title->Shadow->text(), "題");
  EXPECT_EQ(title->Shadow->y, 4);
  EXPECT_EQ(title->Shadow->textFormat()->color.r, 0);
  EXPECT_EQ(title->GetChildIndex(title->Shadow.get()), 0);
  title->Destroy();
  // A text set after Destroy must not fail, though the field is gone.
  title->SetText("遅すぎる");
  EXPECT_FALSE(TTFCache::Empty(TTFCacheKey::COMMON));
}

TEST_F(TextKitTest, DescriptionsOfSkillsFitTheirPlate) {
  EXPECT_EQ(SkillDescriptionLayoutInfo("").Format->size, 29);
  EXPECT_EQ(SkillDescriptionLayoutInfo("自分の攻撃力を1.5倍にする。").Format->size, 29);
  std::string text;
  for (int i = 0; i < 12; ++i) text += "ターン開始時、自分のキャラ駒が4枚以上の時に発動する。";
  const auto one = SkillDescriptionLayoutInfo(text), twin = SkillDescriptionLayoutInfo(text, true);
  EXPECT_LT(one.Format->size, 29);
  EXPECT_GT(one.Format->size, 10);
  EXPECT_LT(twin.Format->size, one.Format->size);
  EXPECT_EQ(twin.OffsetY, -4);
  // Six doublings make 12 * 64 = 768 sentences, too many for the plate, so the size stops at 10.
  // The line height is then about 1.006.
  for (int i = 0; i < 6; ++i) text += text;
  const auto never = SkillDescriptionLayoutInfo(text);
  EXPECT_EQ(never.Format->size, 10);
  EXPECT_FLOAT_EQ(never.Format->lineHeight, 1 + 0.4f * std::pow(10 / 29.0f, 4.0f));
}

}  // namespace
}  // namespace game
