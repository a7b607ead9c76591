// The tables of both families: a card box in sections, a list with what stands above and below it, one without cells,
// and the canvas table.
#include <array>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "engine/display/symbols.h"
#include "game/base/view/swf_utils.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// Shows four tables on one page: a card box and two lists on the vector display, and a sectioned
// table on a canvas. TablesPage divides the height among the panels; AddPanel draws each and hands
// back the room inside it, which the table then fills. The tables ask for their contents through
// delegates and reuse cells, so each Show writes all that depends on the row, with values worked
// out from its number and thus the same each time. Sizes are in design units until AddPanel
// multiplies them by the scale, and the canvas table divides by it again.
constexpr const char* SOURCE = "Resources/gallery_tables.swf";
// Section holds nothing but its line, at 56 to 58, below the texts that CreateTitle sets and
// within the 76 that the card box allows for a title.
constexpr const char* ART = R"(
symbol Panel grid 24 24 24 24
  plate 0 0 80 80 #2f2622 to #261f1b round 20 edge 2 #5a4a41

symbol Section
  plate 20 56 914 2 #8f7a6c80
)";
// The object lines are read by position: TagCell::Show takes 0 for the jewel, 1 for the name and 2
// for the count, so their order must not change without it.
constexpr const char* TEMPLATES = R"(
template GalleryTag 306 92
  image #5b4a42 to #44362f round 18 edge 2 #8f7a6c
  node Jewel 42 42 at -118 0
    image #ffffff to #c8c0b4 round 21
  node Name 190 44 at 8 0
    text "" size 27 color #fbf3e2
  node Count 70 40 at 108 0
    text "" size 22 color #c5b593 align center
  object Jewel
  object Name
  object Count

template GalleryTagTitle 944 64
  node Text 930 50 at 0 -2
    text "" size 28 color #e6c878 font mincho
  node Line 944 2 at 0 -27
    image #8f7a6c80
  object Text
)";

std::shared_ptr<TextField> AddText(DisplayObjectContainer& parent, const std::string& text, float x, float y,
                                   float width, float size, int color, int align = TextFormat::LEFT,
                                   const char* font = CorvaneText::FONT_GOTHIC) {
  auto field = parent.AddChild(
      CorvaneText::CreateField(CorvaneText::CreateFormat(font, ColorUtils::HexToColor(color), size, align)));
  field->SetWidth(width);
  field->SetText(text);
  field->x = x, field->y = y;
  // Keeps the text from catching taps meant for the cell or table under it.
  field->mouseEnabled = false;
  return field;
}

// The tribe is used as a frame number, and the white side is frame 2 of its clip. The statuses are
// hidden, as nothing here fills them in.
std::shared_ptr<MovieClip> CreatePiece(int tribe, bool isWhite) {
  auto piece = LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "Piece");
  auto art = piece->GetMovieClip("container_mc")->GetMovieClip("piece_mc");
  piece->GetMovieClip("container_mc")->GetMovieClip("statuses_mc")->visible = false;
  art->GetMovieClip("tribe_mc")->gotoAndStop(tribe);
  art->GetMovieClip("bw_mc")->gotoAndStop(isWhite ? 2 : 1);
  return piece;
}

// Gives a frame from 1 to 4 out of a fixed row that starts over after twelve: card 13 takes the
// digit at place 1, which is 1. The card must not be negative, as it serves as an index.
int TribeOf(int card) {
  return "312421341423"[card % 12] - '0';
}

// The constructor makes the parts once with neutral contents, and Show overwrites tribe, side and
// points, so a reused cell keeps nothing of its last card.
struct CardCell : AbstractCell {
  std::shared_ptr<BitmapFontDisplay> points;

  CardCell() {
    AddAsset(CreatePiece(1, false));
    const auto plate = AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "PieceStatusLabel_HP"));
    plate->x = 12, plate->y = 112;
    points =
        AddChild(std::make_shared<BitmapFontDisplay>(NumberStyle::WHITE84, BitmapFontDisplay::Align::CENTER, 1.0f));
    points->SetSize(30);
    points->x = 100, points->y = 146;
  }
  void Show(int card) {
    auto art = Asset()->GetMovieClip("container_mc")->GetMovieClip("piece_mc");
    art->GetMovieClip("tribe_mc")->gotoAndStop(TribeOf(card));
    // Worked out from left to right in whole numbers: card 2 gives 14 / 3 = 4, which is even, so
    // frame 1; card 3 gives 7, which is odd, so frame 2.
    art->GetMovieClip("bw_mc")->gotoAndStop(1 + card * 7 / 3 % 2);
    // Stays between 980 and 2379: card 4 gives 1508 % 1400 = 108 and shows 1088.
    points->SetNum(980 + card * 377 % 1400);
  }
};

struct FriendCell : AbstractCell {
  std::shared_ptr<MovieClip> piece;
  std::shared_ptr<TextField> name, comment;
  std::shared_ptr<BitmapFontDisplay> rank;

  FriendCell() {
    AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "PlayerRow"));
    Asset()->GetMovieClip("base_mc")->Stop();
    piece = AddChild(CreatePiece(1, true));
    piece->GetMovieClip("container_mc")->GetMovieClip("statuses_mc")->visible = false;
    piece->x = 20, piece->y = 14;
    name = AddText(*this, "", 212, 24, 480, 46, 0xFBF3E2, TextFormat::LEFT, CorvaneText::FONT_MINCYO);
    comment = AddText(*this, "", 226, 126, 690, 32, 0xD8CBAE);
    AddText(*this, "ランク", 700, 40, 110, 28, 0xC5B593);
    rank = AddChild(std::make_shared<BitmapFontDisplay>(NumberStyle::YELLOW84, BitmapFontDisplay::Align::RIGHT, 1.0f));
    rank->SetSize(54);
    rank->x = 930, rank->y = 26;
  }
  // Takes no argument, because the row is read from the cell's Index, which must be set before the
  // call.
  void Show() {
    constexpr std::array NAMES{"あかつき", "白夜のリオ", "つばめ", "ミナト", "黒猫堂", "ハルカゼ", "銀の鈴"};
    constexpr std::array COMMENTS{"よろしくお願いします!", "毎晩九時ごろにいます", "竜デッキを研究中", "角は渡しません",
                                  "のんびり遊んでいます"};
    const auto index = static_cast<size_t>(Index);
    // The second row alone gets the other frame of the base; setting frame 1 for the rest matters
    // when that cell is used again elsewhere.
    Asset()->GetMovieClip("base_mc")->gotoAndStop(Index == 1 ? 2 : 1);
    piece->GetMovieClip("container_mc")
        ->GetMovieClip("piece_mc")
        ->GetMovieClip("tribe_mc")
        ->gotoAndStop(TribeOf(Index));
    name->SetText(NAMES[index % NAMES.size()]);
    // Steps of three through five comments give the order 0, 3, 1, 4, 2, so neighbours differ, and
    // a name meets the same comment again only after 35 rows.
    comment->SetText(COMMENTS[index * 3 % COMMENTS.size()]);
    // Falls by 9 a row: the last of 24 rows shows 312 - 207 = 105. From row index 35 on it would
    // be below zero.
    rank->SetNum(312 - Index * 9);
  }
};

// Serves both the sections of the card box and the top of the list. The note is aligned to the
// right and its field ends at 924, just inside the end of the line at 934.
std::shared_ptr<DisplayObjectContainer> CreateTitle(const std::string& text, const std::string& note) {
  auto title = Symbols::CreateMovieClip(SOURCE, "Section");
  AddText(*title, text, 24, 10, 600, 32, 0xE6C878, TextFormat::LEFT, CorvaneText::FONT_MINCYO);
  AddText(*title, note, 634, 16, 290, 25, 0xC5B593, TextFormat::RIGHT);
  return title;
}

struct TablesPage {
  // Members are initialised in the order they are declared: height needs the scale, and the column
  // needs the height.
  const float scale = LayoutUtils::SCALE_X;
  const float height = (LayoutUtils::STAGE_H - Column::FOOTER) / scale - 40;  // of what the screen has room for
  Column column{height, 0};

  // A heading and a ground, in units of the design; gives the room on the stage for what stands on it.
  Rectangle AddPanel(const std::string& heading, float x, float y, float width, float panelHeight) {
    constexpr float HEADING = 54, EDGE = 8;
    column.Heading(heading, y, x + 14, width - 28);
    auto panel = column.Add(Symbols::CreateScale9MovieClip(SOURCE, "Panel"), x, y + HEADING);
    panel->SetWidth(width);
    panel->SetHeight(panelHeight - HEADING);
    // The panel's height includes its heading, so that is taken off along with an edge of 8 on
    // each side: a width of 580 leaves 564, times the scale. The sheet's own place is added
    // because the tables go on the display list and not into the sheet.
    return {column.sheet.x + (panel->x + EDGE) * scale, column.sheet.y + (panel->y + EDGE) * scale,
            (width - 2 * EDGE) * scale, (panelHeight - HEADING - 2 * EDGE) * scale};
  }

  void AddCardBox(const Rectangle& rect) const {
    auto table = SwfUtils::AddToDisplayList(SectionTableView::CreateCardBox(rect, 10));
    constexpr std::array COUNTS{6, 480};
    table->DelegateNumOfSections = [] { return 2; };
    // The table asks again while it scrolls, after this method has returned, so the counts are
    // copied into the delegate.
    table->DelegateNumOfCellsInSection = [=](int section) { return COUNTS[static_cast<size_t>(section)]; };
    table->DelegateSectionTitleHeight = [](int) { return 76.0f; };
    table->DelegateSectionTitle = [](int section) {
      return section == 0 ? CreateTitle("デッキの駒", "6 / 16") : CreateTitle("すべての駒", "480 枚");
    };
    // Captures a plain pointer, since the table holds this delegate: a shared one would make the
    // table own itself and never be freed.
    table->DelegateCell = [table = table.get()](IndexPath path) {
      auto cell = table->ReuseCell<CardCell>();
      if (!cell) cell = std::make_shared<CardCell>();
      // The second section counts on from the six cards of the first, so its first cell is card 6
      // and its last is card 485.
      cell->Show(path.Section * 6 + path.Index);
      return cell;
    };
    // Comes last, because filling the visible cells calls on the delegates set above.
    table->UpdateVisibleCells();
  }

  void AddList(Rectangle rect, int count) const {
    rect.x += 8 * scale;  // the bar pushes the cells to the left
    auto list = SwfUtils::AddToDisplayList(std::make_shared<ListView<FriendCell>>(
        LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "EmptyFriend"), [] { return std::make_shared<FriendCell>(); },
        [](FriendCell& cell) { cell.Show(); }));
    list->SetMaskEnabled(true);
    list->UpdateTableRect(rect, 18, 10, 20);
    // An empty list gets neither heading nor footer and leaves the room to the clip given for that
    // case.
    if (count > 0) list->AddScrollViewChild(CreateTitle("戦友", std::to_string(count) + " / 100 人"), 0, 30);
    list->UpdateCellCount(count);
    if (count == 0) return;
    auto footer = std::make_shared<DisplayObjectContainer>();
    AddText(*footer, "これで全員です", 0, 0, 900, 30, 0xA8998A, TextFormat::CENTER);
    list->AddScrollViewChild(footer, 20, 20, true);
  }

  void Build() {
    constexpr float GAP = 18;
    // The shares 0.37, 0.35 and 0.28 add up to 1, and the two gaps were taken off first. With a
    // room of 1000 the rows begin at 0, 388 and 756, and the last ends at 1036, which is the
    // height again.
    const float room = height - 2 * GAP, second = room * 0.37f + GAP, third = second + room * 0.35f + GAP;
    Rectangle box = AddPanel("カードボックス(ベクター画面)", 12, 0, 1000, room * 0.37f);
    // Only the sides are widened; the top and the height still come from the panel.
    box.x = 0, box.width = LayoutUtils::STAGE_W;  // card boxes are made for the whole width
    AddCardBox(box);
    AddList(AddPanel("見出しと末尾のある一覧", 12, second, 580, room * 0.35f), 24);
    AddList(AddPanel("空の一覧", 604, second, 408, room * 0.35f), 0);
    AddCanvasTable(AddPanel("見出し付きの表(キャンバス画面)", 12, third, 1000, room * 0.28f));
  }

  void AddCanvasTable(const Rectangle& rect) const;
};

struct TagCell : Component, ITableViewContent {
  SceneObject& ContentSceneObject() const override { return Object(); }
  void Show() {
    constexpr std::array NAMES{"初心者歓迎", "夜型",   "本気勝負",   "竜使い",
                               "のんびり",   "研究家", "コンボ好き", "連勝中"};
    constexpr std::array<uint32_t, 5> JEWELS{0xE6B720, 0x5B9FA6, 0xB9523F, 0x8F6AB0, 0x6E9F6A};
    // Taken without a check, so the component may only sit on objects made from a template that
    // has a container.
    auto& parts = *Object().GetComponent<UIContainer>();
    // The second section starts three further on, so that it does not open with the same tags as
    // the first. Its first cell has index 3 and a count of 111 % 90 + 3 = 24.
    const auto index = static_cast<size_t>(IndexPath.Index + IndexPath.Section * 3);
    parts.GetObject<CanvasImage>(0)->color = Color::FromHex(JEWELS[index % JEWELS.size()]);
    parts.GetObject<CanvasText>(1)->text = NAMES[index % NAMES.size()];
    parts.GetObject<CanvasText>(2)->text = std::to_string(index * 37 % 90 + 3);
  }
};

void TablesPage::AddCanvasTable(const Rectangle& rect) const {
  // The templates have to be registered before Get asks for them by name.
  CanvasTemplates::Register("gallery_tables", TEMPLATES);
  SceneObject& cell = CanvasTemplates::Get("GalleryTag");
  // Adds the component only if it is not there yet, so a template that has it from an earlier
  // opening does not get a second one.
  cell.GetOrAddComponent<TagCell>();
  Canvas& canvas = AddCanvas(20, "Tags");
  CanvasRect& window = AddRect(canvas.Object(), "Table", {rect.width / scale, rect.height / scale});
  window.SetAnchors({0, 1}, {0, 1});
  window.pivot = {0, 1};
  // The rectangle counts downwards from the top left, while the canvas counts upwards, so with the
  // anchor and pivot at the top left y changes its sign.
  window.SetAnchoredPosition({rect.x / scale, -rect.y / scale, 0});
  ScrollRect& scroll = AddScrollRect(window.Object());
  // Sixteen shorter than the window and centred on its right edge, which leaves 8 free above and
  // below.
  CanvasRect& bar = AddRect(window.Object(), "Bar", {8, rect.height / scale - 16}, {-6, 0});
  bar.SetAnchors({1, 0.5f}, {1, 0.5f});
  bar.Object().AddComponent<CanvasImage>().color = {1, 1, 1, 0.12f};
  scroll.verticalHandle = &AddRect(bar.Object(), "Handle");
  scroll.verticalHandle->Object().AddComponent<CanvasImage>().color = Color::FromHex(0xD8CBAE);
  auto& table = window.Object().AddComponent<CanvasSectionTableView>();
  table.Init(6, 20);
  table.Columns = 3;
  // Three cells of 316 after a start of 14 reach 962 of the 984 inside the panel, clear of the
  // bar, which begins at 974.
  table.StartX = 14;
  table.RegisterCell<TagCell>(cell);
  table.RegisterTitle("tags", CanvasTemplates::Get("GalleryTagTitle"));
  table.DelegateNumOfSections = [] { return 2; };
  table.DelegateNumOfCellsInSection = [](int section) { return section == 0 ? 5 : 300; };
  table.DelegateSectionTitleHeight = [](int) { return 72.0f; };
  table.DelegateSectionTitle = [](int section) {
    SceneObject& title = CanvasTemplates::Get("GalleryTagTitle");
    title.GetComponent<UIContainer>()->GetObject<CanvasText>(0)->text = section == 0 ? "つけているタグ" : "人気のタグ";
    return &title;
  };
  // Larger than the 306 by 92 of the template, which leaves 10 between neighbours and 12 between
  // rows.
  table.DelegateCellSize = [](IndexPath) { return Vector2{316, 104}; };
  table.DelegateCell = [&table](IndexPath path) {
    // Nothing to reuse gives null, and then a cell is made. Both calls are given the path, and
    // Show must come after them because it reads the cell's IndexPath.
    auto* tag = table.ReuseCell<TagCell>(path);
    if (!tag) tag = table.CreateCell<TagCell>(path);
    tag->Show();
    return tag;
  };
  table.UpdateVisibleCells();
}

const Page TABLES{"tables", "一覧と表", [] {
                    BuildWithArtwork({LinkageSWF::COMMON_NUMBER, LinkageSWF::MAIN_PIECE, LinkageSWF::FRIEND}, [] {
                      // Stands in the callback ahead of Build, which makes its panels and titles
                      // from these symbols; the check lets the page be opened again.
                      if (!Symbols::IsRegistered(SOURCE)) Symbols::RegisterBundle("swf/gallery_tables", SOURCE, ART);
                      TablesPage().Build();
                    });
                  }};

}  // namespace
}  // namespace gallery
