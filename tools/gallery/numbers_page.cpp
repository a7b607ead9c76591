// Bitmap numbers: all their styles, how they stand in a row, and what else than digits they show.
#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/waiting/routine_host.h"
#include "game/ui/widgets/numbers/number_factory.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
using Align = BitmapFontDisplay::Align;

// Size and text are set before it returns, so callers can read the width at once, to scale the
// number or to place the next one.
std::shared_ptr<BitmapFontDisplay> AddNumber(Column& page, NumberStyle style, std::string_view text, float x, float y,
                                             float size, Align align = Align::LEFT, float letterSpace = 1) {
  auto number =
      page.Add(std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, style, align, letterSpace), x, y);
  number->SetSize(size);
  number->SetString(text);
  return number;
}

// A group of styles that are drawn with the same digits. The sample belongs to the group because
// not each of them shows digits: the class names use Go_1.
struct Family {
  NumberStyle base;  // UNKNOWN: those that share their digits with no other
  const char *name, *sample;
  NumberStyle style;  // one of them
};
// The entry with UNKNOWN must stay last, as FamilyOf falls back on the last one.
constexpr Family FAMILIES[] = {
    {NumberStyle::WHITE84, "縁取り（WHITE84）", "1284", NumberStyle::YELLOW84},
    {NumberStyle::WHITE84I, "斜体（WHITE84I）", "1284", NumberStyle::ICEBLUE84I},
    {NumberStyle::WHITE84B, "太字（WHITE84B）", "1284", NumberStyle::GREEN84B},
    {NumberStyle::WHITE100, "単色（WHITE100）", "1284", NumberStyle::CREAM100},
    {NumberStyle::WHITE100ibase, "単色の斜体（WHITE100ibase）", "1284", NumberStyle::SKYBLUE100i},
    {NumberStyle::WHITE164, "陰影（WHITE164）", "1284", NumberStyle::GOLD164},
    {NumberStyle::CLASS_TEXT2, "クラス名（CLASS_TEXT2）", "Go_1", NumberStyle::CLASS_TEXT2_GOLD164},
    {NumberStyle::WHITE42, "グレード（WHITE42）", "1284", NumberStyle::ROYAL_GRADE5},
    {NumberStyle::UNKNOWN, "固有の字形", "1284", NumberStyle::RAINBOW84B}};

// Returns a reference into FAMILIES and not a copy, which lets AddStyles tell families apart by
// address.
const Family& FamilyOf(const NumberStyleData& data) {
  for (const Family& family : FAMILIES)
    if (family.base == data.baseStyle) return family;
  return FAMILIES[std::size(FAMILIES) - 1];
}

// Walks through the whole enum once for each family and keeps the styles that belong to it.
// FamilyOf gives a style one family, so none is shown twice, and a style added to the enum appears
// here without further work.
void AddStyles(Column& page) {
  constexpr int COLUMNS = 8;
  constexpr float WIDTH = 118, HEIGHT = 64;
  page.Heading("様式", 0);
  float y = 54;
  for (const Family& family : FAMILIES) {
    page.Text(family.name, 40, y, 20, TextFormat::LEFT, 900, CorvaneText::COLOR_GOLD_YELLOW);
    y += 32;
    int count = 0;
    for (const EnumTable::Member& member : EnumTableOf(NumberStyle{}).Members()) {
      const auto style = static_cast<NumberStyle>(member.value);
      const NumberStyleData* data = FindNumberStyleData(style);
      // Skips enum members without data, such as have no look to show, and those of other
      // families.
      if (!data || &FamilyOf(*data) != &family) continue;
      // Counts just the styles shown so far in this family. With count at 10, the style goes to
      // column 2 of the second row: x = 276 and top = y + 64.
      const float x = 40 + static_cast<float>(count % COLUMNS) * WIDTH;
      const float top = y + static_cast<float>(count / COLUMNS) * HEIGHT;
      ++count;
      const Color& color = data->baseColor;  // dark ones need a lighter ground
      if (std::max({color.r, color.g, color.b}) < 0.3f || member.name.starts_with("GOLD_PLATE")) {
        // Added before the number, so that it lies beneath it.
        page.Plate(x - 6, top, WIDTH - 14, 40, CorvaneText::COLOR_BROWN_LIGHT.WithAlpha(0.8f));
      }
      auto number = AddNumber(page, style, family.sample, x, top + 1, 38);
      // Shrinks a number that is too large for its cell and leaves smaller ones alone. The room is
      // 96 by 40: a number 120 wide and 38 high is scaled by 0.8, one 80 wide stays at 1.
      AppDisplayObjectContainer::Scale(*number,
                                       std::min({1.0f, (WIDTH - 22) / number->width(), 40 / number->height()}));
      auto name = page.Text(std::string(member.name), x, top + 43, 14, TextFormat::LEFT, 300);
      // Long names are squeezed sideways alone, into 110: one 220 wide gets 0.5 and keeps its
      // height.
      name->scaleX = std::min(1.0f, (WIDTH - 8) / name->textWidth());
    }
    // Rounds up to whole rows: 8 styles take one row and move y by 76, 9 take two and move it by
    // 140.
    y += static_cast<float>((count + COLUMNS - 1) / COLUMNS) * HEIGHT + 12;
  }
}

void AddFamilies(Column& page, float y) {
  page.Heading("字形", y);
  int place = 0;
  for (const Family& family : FAMILIES) {
    // Two columns, filled row by row: place 3 stands at x = 532 in the second row, 140 below y.
    const float x = place % 2 == 0 ? 40 : 532, top = y + 60 + static_cast<float>(place / 2) * 80;
    const std::string_view name = family.name;
    // Cuts the name before its bracket. The last family has none, so find gives npos and substr
    // keeps the whole name.
    page.Text(std::string(name.substr(0, name.find("（"))), x, top + 13, 22);
    AddNumber(page, family.style, family.sample, x + 190, top, 60);
    ++place;
  }
}

void AddRows(Column& page, float y) {
  page.Heading("並べ方", y);
  constexpr float HEIGHT = 72, SIZE = 60;
  page.Plate(199, y + 58, 2, 3 * HEIGHT, CorvaneText::COLOR_GOLD_YELLOW.WithAlpha(0.5f));
  const std::pair<Align, const char*> ALIGNS[] = {
      {Align::LEFT, "左揃え"}, {Align::CENTER, "中央"}, {Align::RIGHT, "右揃え"}};
  float line = y + 60;
  for (const auto& [align, name] : ALIGNS) {
    AddNumber(page, NumberStyle::CREAM100, "1205", 200, line, SIZE, align);
    page.Text(name, 350, line + 13, 22);
    line += HEIGHT;
  }
  line = y + 60;
  for (const float space : {0.8f, 1.0f, 1.25f}) {
    AddNumber(page, NumberStyle::GOLD100, "1205", 500, line, SIZE, Align::LEFT, space);
    page.Text("字間 " + NumberText(space), 670, line + 13, 22);
    line += HEIGHT;
  }
  line = y + 76;
  for (const float turn : {-12.0f, 12.0f}) {
    auto number =
        std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, NumberStyle::SKYBLUE100, Align::LEFT, 1.0f);
    // Set before the size and the text, which is why this number is put together by hand and not
    // by AddNumber.
    number->CharRotation = turn;
    number->SetSize(SIZE);
    number->SetString("1205");
    page.Add(number, 850, line);
    line += 100;
  }
}

void AddSigns(Column& page, float y) {
  page.Heading("記号と単語", y);
  AddNumber(page, NumberStyle::WHITE100, "+12 -34 (5/6) 7:8 90.1% x2 !?", 40, y + 60, 56);
  float x = 40;
  const std::pair<const char*, NumberStyle> WORDS[] = {
      {"12R", NumberStyle::GOLD100},        {"9W", NumberStyle::SILVER100},         {"5S", NumberStyle::ORANGE100},
      {"350P", NumberStyle::EMERALD100},    {"l80", NumberStyle::CREAM100},         {"I", NumberStyle::PURPLE100},
      {"max", NumberStyle::RED84B_FOR_MAX}, {"provisional", NumberStyle::SILVER100}};
  // Each word starts 30 after the end of the one before, by its real width: a word 90 wide at 40
  // puts the next at 160.
  for (const auto& [text, style] : WORDS) x += AddNumber(page, style, text, x, y + 134, 52)->width() + 30;
  x = 40;
  const std::pair<const char*, ClassMatchId> CLASSES[] = {{"Br_3", ClassMatchId::BR_3},
                                                          {"Si_2", ClassMatchId::SI_2},
                                                          {"Go_1", ClassMatchId::GO_1},
                                                          {"Pl_0", ClassMatchId::PL_0},
                                                          {"Di_0", ClassMatchId::DI_0}};
  for (const auto& [text, id] : CLASSES) {
    // The style comes from the factory by class id, so the page shows the choice that the factory
    // makes for each class.
    x += AddNumber(page, BitmapFontDisplayFactory::GetResultDisplayClassTextStyle(id), text, x, y + 206, 56)->width() +
         40;
  }
}

void AddShadows(Column& page, float y) {
  page.Heading("影と、数え上げ", y);
  page.Add(std::make_shared<DropshadowBitmapFontView>(LinkageSWF::EMBED_NUMBERS, NumberStyle::GOLD164,
                                                      NumberStyle::BLACK100, Align::LEFT, 72.0f, 1.0f, 3.0f, 5.0f),
           40, y + 62)
      ->SetString("12R");
  auto shaded = AddNumber(page, NumberStyle::SILVER164, "345W", 250, y + 62, 72);
  // The shadow gets its text separately, so it must be the same string as that of the number.
  BitmapFontDisplayFactory::AddShadow(*shaded, "345W", 6, 10);
  auto within =
      page.Add(std::make_shared<CurrentStatusValueView>(44.0f, Align::LEFT, NumberStyle::CREAM100), 490, y + 78);
  // A value below its limit, 18 of 20; the next view shows one above it, 23 of 20.
  within->Update(18, 20);
  auto above =
      page.Add(std::make_shared<CurrentStatusValueView>(44.0f, Align::LEFT, NumberStyle::CREAM100), 640, y + 78);
  above->Update(23, 20);
  // Aligned right at 984, so the number grows to the left as it gains digits from 0 to 98765.
  auto counter = AddNumber(page, NumberStyle::YELLOW164, "0", 984, y + 62, 72, Align::RIGHT);
  // Started and not awaited, as this is a plain function: the page is finished while the number
  // still counts.
  EngineUtils::StartAsyncRoutine(counter->CountUp(0, 98765, 0.5f, 3));
}

const Page NUMBERS{"numbers", "数字", [] {
                     BuildWithArtwork({}, [] {
                       Column page(1370, 4);
                       // Nine families fill five rows, the last with its top at 380, which leaves
                       // room before the next section at 496. An eleventh family would open a
                       // sixth row at 460 and run into that heading.
                       AddFamilies(page, 0);
                       AddRows(page, 496);
                       AddSigns(page, 808);
                       AddShadows(page, 1120);
                     });
                   }};

// On a page of its own, since its length depends on how many styles the enum has; a new row of
// them adds 64 to the height needed.
const Page STYLES{"numberstyles", "数字の様式", [] {
                    BuildWithArtwork({}, [] {
                      Column page(1796, 1);
                      AddStyles(page);
                    });
                  }};

}  // namespace
}  // namespace gallery
