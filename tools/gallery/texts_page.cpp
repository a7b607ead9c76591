// Everything that shows text on the vector screens.
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Shows each face in a column of its own, the sample above and the name of the face below it. The
// columns are 240 apart and begin at x 40, so the fourth stands at 760.
void AddFaces(Column& page, float y) {
  page.Heading("書体", y);
  const struct {
    const char *face, *name, *sample;
  } FACES[] = {{FontFace::RODIN, "RODIN", "盤上の駒 Aa"},
               {FontFace::MODEMIN, "MODEMIN", "盤上の駒 Aa"},
               {FontFace::MARVERICK, "MARVERICK", "12345678"},
               {FontFace::MARVERICK_ITALIC, "MARVERICK_ITALIC", "12345678"}};
  float x = 40;
  for (const auto& face : FACES) {
    page.Add(CorvaneText::CreateTF(face.face, 32, CorvaneColor::WHITE, 0, 1.2f, 0), x, y + 54)->SetText(face.sample);
    page.Text(face.name, x, y + 98, 18);
    x += 240;
  }
}

// Sorts the styles into two columns by the brightness of their own colour: light ones go down the
// left side, dark ones down the right side on a light plate. A style added to the list finds its
// column by itself, but the plate has a fixed height and does not grow with it.
void AddStyles(Column& page, float y) {
  page.Heading("書式", y);
  // Added before the dark samples that lie on it. It ends at y + 540, which is 680 on this page,
  // 24 above the next heading at 704.
  page.Plate(528, y + 54, 456, 486, CorvaneText::COLOR_BROWN_ULTRA_LIGHT);
  const std::pair<FMT, const char*> STYLES[] = {{FMT::MODEMIN_WHITE_48, "黄昏の聖女"},
                                                {FMT::MODEMIN_WHITE_44, "黄昏の聖女"},
                                                {FMT::MODEMIN_WHITE_36, "黄昏の聖女"},
                                                {FMT::MODEMIN_WHITE_35, "黄昏の聖女"},
                                                {FMT::RODIN_WHITE_34, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_32, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_29, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_29_TINY_LINE, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_28_TINY_LINE, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_27, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_26, "特殊ダメージを与える"},
                                                {FMT::RODIN_WHITE_25, "特殊ダメージを与える"},
                                                {FMT::MINCHO_53, "竜の谷の決闘"},
                                                {FMT::MODEMIN_BLACK_48, "竜の谷の決闘"},
                                                {FMT::MODEMIN_BLACK_44, "竜の谷の決闘"},
                                                {FMT::MODEMIN_BLACK_40, "竜の谷の決闘"},
                                                {FMT::MINCHO_44, "竜の谷の決闘"},
                                                {FMT::GOTHIC_39, "報酬を受け取った"},
                                                {FMT::GOTHIC_32, "報酬を受け取った"}};
  // Where the next sample of either column begins. Each moves on only when its own column gets a
  // line, so light and dark styles may be mixed in the list.
  float left = y + 56, right = y + 72;
  for (const auto& [style, sample] : STYLES) {
    const auto format = CorvaneText::GetTextFormat_JP(style);
    // Red alone decides. That is enough to tell white from black or brown, but a saturated blue or
    // green would count as dark.
    const bool isDark = format->color.r < 0.5f;
    auto field = page.Add(CorvaneText::CreateField(format), isDark ? 552 : 40, isDark ? right : left);
    field->SetWidth(460);
    field->SetText(sample);
    (isDark ? right : left) += isDark ? format->size + 20 : format->size + 7;
    // By now the column has already moved on to its next line, so the height is counted back from
    // there. The 28 and 15 make up for the different gaps of 20 and 7: in both columns the number
    // begins half the size less 8 below the top of its sample, which is 16 for a size of 48.
    page.Text(std::to_string(static_cast<int>(format->size)), isDark ? 916 : 440,
              (isDark ? right : left) - format->size / 2 - (isDark ? 28 : 15), 18, TextFormat::RIGHT, 44,
              isDark ? CorvaneText::COLOR_BROWN : CorvaneText::COLOR_BROWN_LIGHT);
  }
}

// Puts a title with a drop shadow on the left and a line with colours inside it on the right. The
// right field begins at 528 and is 456 wide, so it ends at 984, as the plate of the styles does.
void AddShadowsAndColors(Column& page, float y) {
  page.Heading("影と色", y);
  auto title = page.Add(
      std::make_shared<DropshadowTextView>(
          CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT2, 56, 0), 480, 0),
      40, y + 54);
  title->SetText("王都の夜明け");
  auto words = page.Add(CorvaneText::CreateField(CorvaneText::GetTextFormat_JP(FMT::RODIN_WHITE_29)), 528, y + 50);
  words->SetWidth(456);
  HtmlUtils::SetHtmlText(*words,
                         "<font color=#E6B720>神</font>・<font color=#A464FC>魔</font>・<font color=#DF4F46>竜</font>"
                         "の駒が、ターンごとに<font color=#5DB67C>HPを300回復</font>する。");
}

void AddSkill(Column& page, float y) {
  page.Heading("スキルの説明", y);
  page.Plate(20, y + 54, 984, 232, Color{0, 0, 0, 0.4f});
  const std::string description =
      "<font color=#FDD029>[リンク]</font>自分のデッキが神単で、盤面の自分の駒が4枚以上のターンに発動できる。"
      "相手のキャラ駒を2枚までひっくり返し、ひっくり返した駒1枚につき<font color=#DF4F46>1200の特殊ダメージ</font>"
      "を与える。さらに3ターンの間、自分の手駒の基本ATKを1.3倍にする。この効果は重複せず、"
      "後から発動したものが優先される。発動したターンの終わりに、自分のHPを500回復する。";
  // The layout is worked out from the very string that is shown below, and gives both the format
  // and the offset from the top. Another text in the field would need a layout of its own.
  const SkillDescriptionLayoutInfo layout(description);
  auto field = page.Add(CorvaneText::CreateField(layout.Format), 30, y + 70 + static_cast<float>(layout.OffsetY));
  field->SetWidth(964);
  HtmlUtils::SetHtmlText(*field, description);
}

// The sections do not measure each other. Their heights on the page are fixed here, so a section
// that grows needs all those below it moved down.
const Page TEXTS{"texts", "文字", [] {
                   BuildWithArtwork({}, [] {
                     Column page(1160, 4);
                     AddFaces(page, 0);
                     AddStyles(page, 140);
                     AddShadowsAndColors(page, 704);
                     AddSkill(page, 860);
                   });
                 }};

}  // namespace
}  // namespace gallery
