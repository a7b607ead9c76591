// Bitmap numbers: all their styles, how they stand in a row, and what else than digits they show.
#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/engine_utils.h"
#include "game/widgets/number_factory.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;
using Align = BitmapFontDisplay::Align;

std::shared_ptr<BitmapFontDisplay> AddNumber(Column& page, NumberStyle style, std::string_view text, float x, float y,
                                             float size, Align align = Align::LEFT, float letterSpace = 1) {
  auto number =
      page.Add(std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, style, align, letterSpace), x, y);
  number->SetSize(size);
  number->SetString(text);
  return number;
}

struct Family {
  NumberStyle base;  // UNKNOWN: those that share their digits with no other
  const char *name, *sample;
};
constexpr Family FAMILIES[] = {{NumberStyle::WHITE84, "縁取り（WHITE84）", "1284"},
                               {NumberStyle::WHITE84I, "斜体（WHITE84I）", "1284"},
                               {NumberStyle::WHITE84B, "太字（WHITE84B）", "1284"},
                               {NumberStyle::WHITE100, "単色（WHITE100）", "1284"},
                               {NumberStyle::WHITE100ibase, "単色の斜体（WHITE100ibase）", "1284"},
                               {NumberStyle::WHITE164, "陰影（WHITE164）", "1284"},
                               {NumberStyle::CLASS_TEXT2, "クラス名（CLASS_TEXT2）", "Go_1"},
                               {NumberStyle::WHITE42, "グレード（WHITE42）", "1284"},
                               {NumberStyle::UNKNOWN, "固有の字形", "1284"}};

const Family& FamilyOf(const NumberStyleData& data) {
  for (const Family& family : FAMILIES)
    if (family.base == data.baseStyle) return family;
  return FAMILIES[std::size(FAMILIES) - 1];
}

// Returns where the next section begins.
float AddStyles(Column& page, float y) {
  constexpr int COLUMNS = 8;
  constexpr float WIDTH = 118, HEIGHT = 62;
  for (const Family& family : FAMILIES) {
    page.Text(family.name, 40, y, 20, TextFormat::LEFT, 900, CorvaneText::COLOR_GOLD_YELLOW);
    y += 32;
    int count = 0;
    for (const EnumTable::Member& member : EnumTableOf(NumberStyle{}).Members()) {
      const auto style = static_cast<NumberStyle>(member.value);
      const NumberStyleData* data = FindNumberStyleData(style);
      if (!data || &FamilyOf(*data) != &family) continue;
      const float x = 40 + static_cast<float>(count % COLUMNS) * WIDTH;
      const float top = y + static_cast<float>(count / COLUMNS) * HEIGHT;
      ++count;
      const Color& color = data->baseColor;  // dark ones need a lighter ground
      if (std::max({color.r, color.g, color.b}) < 0.3f || member.name.starts_with("GOLD_PLATE")) {
        page.Plate(x - 4, top, WIDTH - 6, 42, CorvaneText::COLOR_BROWN_LIGHT.WithAlpha(0.8f));
      }
      auto number = AddNumber(page, style, family.sample, x, top + 2, 38);
      AppDisplayObjectContainer::Scale(*number,
                                       std::min({1.0f, (WIDTH - 12) / number->width(), 42 / number->height()}));
      auto name = page.Text(std::string(member.name), x, top + 42, 13, TextFormat::LEFT, 300);
      EngineTTFBitmapTextFieldExtensions::FitToWidth(*name, WIDTH - 8);
    }
    y += static_cast<float>((count + COLUMNS - 1) / COLUMNS) * HEIGHT + 12;
  }
  return y;
}

void AddRows(Column& page, float y) {
  page.Heading("並べ方", y);
  page.Plate(199, y + 54, 2, 146, CorvaneText::COLOR_GOLD_YELLOW.WithAlpha(0.5f));
  const std::pair<Align, const char*> ALIGNS[] = {
      {Align::LEFT, "左揃え"}, {Align::CENTER, "中央"}, {Align::RIGHT, "右揃え"}};
  float line = y + 56;
  for (const auto& [align, name] : ALIGNS) {
    AddNumber(page, NumberStyle::CREAM100, "1205", 200, line, 44, align);
    page.Text(name, 330, line + 14, 18);
    line += 48;
  }
  line = y + 56;
  for (const float space : {0.8f, 1.0f, 1.25f}) {
    AddNumber(page, NumberStyle::GOLD100, "1205", 500, line, 44, Align::LEFT, space);
    page.Text("字間 " + NumberText(space), 640, line + 14, 18);
    line += 48;
  }
  line = y + 56;
  for (const float turn : {-12.0f, 12.0f}) {
    auto number =
        std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, NumberStyle::SKYBLUE100, Align::LEFT, 1.0f);
    number->CharRotation = turn;
    number->SetSize(44);
    number->SetString("1205");
    page.Add(number, 800, line + 10);
    line += 70;
  }
}

void AddSigns(Column& page, float y) {
  page.Heading("記号と単語", y);
  AddNumber(page, NumberStyle::WHITE100, "+12 -34 (5/6) 7:8 90.1% x2 !?", 40, y + 54, 44);
  float x = 40;
  const std::pair<const char*, NumberStyle> WORDS[] = {
      {"12R", NumberStyle::GOLD100},        {"9W", NumberStyle::SILVER100},         {"5S", NumberStyle::ORANGE100},
      {"350P", NumberStyle::EMERALD100},    {"l80", NumberStyle::CREAM100},         {"I", NumberStyle::PURPLE100},
      {"max", NumberStyle::RED84B_FOR_MAX}, {"provisional", NumberStyle::SILVER100}};
  for (const auto& [text, style] : WORDS) x += AddNumber(page, style, text, x, y + 108, 44)->width() + 28;
  x = 40;
  const std::pair<const char*, ClassMatchId> CLASSES[] = {{"Br_3", ClassMatchId::BR_3},
                                                          {"Si_2", ClassMatchId::SI_2},
                                                          {"Go_1", ClassMatchId::GO_1},
                                                          {"Pl_0", ClassMatchId::PL_0},
                                                          {"Di_0", ClassMatchId::DI_0}};
  for (const auto& [text, id] : CLASSES) {
    x += AddNumber(page, BitmapFontDisplayFactory::GetResultDisplayClassTextStyle(id), text, x, y + 162, 50)->width() +
         32;
  }
}

void AddShadows(Column& page, float y) {
  page.Heading("影と、数え上げ", y);
  page.Add(std::make_shared<DropshadowBitmapFontView>(LinkageSWF::EMBED_NUMBERS, NumberStyle::GOLD164,
                                                      NumberStyle::BLACK100, Align::LEFT, 72.0f, 1.0f, 3.0f, 5.0f),
           40, y + 58)
      ->SetString("12R");
  auto shaded = AddNumber(page, NumberStyle::SILVER164, "345W", 250, y + 58, 72);
  BitmapFontDisplayFactory::AddShadow(*shaded, "345W", 6, 10);
  auto within =
      page.Add(std::make_shared<CurrentStatusValueView>(44.0f, Align::LEFT, NumberStyle::CREAM100), 490, y + 74);
  within->Update(18, 20);
  auto above =
      page.Add(std::make_shared<CurrentStatusValueView>(44.0f, Align::LEFT, NumberStyle::CREAM100), 640, y + 74);
  above->Update(23, 20);
  auto counter = AddNumber(page, NumberStyle::YELLOW164, "0", 984, y + 58, 72, Align::RIGHT);
  EngineUtils::StartAsyncRoutine(counter->CountUp(0, 98765, 0.5f, 3));
}

const Page NUMBERS{"numbers", "数字", [] {
                     BuildWithArtwork({}, [] {
                       Column page(2330, 4);
                       page.Heading("様式", 0);
                       const float y = AddStyles(page, 52);
                       AddRows(page, y);
                       AddSigns(page, y + 222);
                       AddShadows(page, y + 450);
                     });
                   }};

}  // namespace
}  // namespace gallery
