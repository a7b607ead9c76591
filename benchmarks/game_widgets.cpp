// What widgets cost in logic alone: a frame of a list that is being scrolled, with 5,000 or 100,000 cells of texts,
// numbers and clips, on both families of screens; the list begun anew; and one number that changes.
#include <benchmark/benchmark.h>

#include "engine/base/files.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/pack.h"
#include "engine/canvas/canvas_element.h"
#include "engine/device/platform.h"
#include "engine/display/stage.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "tests/temporary_directory.h"

namespace {

using namespace game;

// The names have to match those that Cell asks for, "Cell" and "icon_mc". The clip shows the plate
// in frames 1 and 2 and the oval in 3 and 4, so scrolling changes shapes as well as texts.
constexpr const char* ART = R"(
symbol Cell
  plate 0 0 480 120 #87756f to #3d2e27 round 14 edge 3 #c5b593
  clip icon_mc 10 10 frames 4
    plate 0 0 100 100 #e6b720 round 20 in 1-2
    oval 0 0 100 100 #5db67c in 3-4
)";

// The surroundings that the widgets need; each benchmark makes one before its first widget. The
// order of the members matters: lists is made from loop, so it has to come after it, and it is
// destroyed before it.
struct Game {
  TemporaryDirectory folder;
  FrameLoop loop;
  Platform platform;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  Subscription lists = RunDisplayLists(loop);

  Game() {
    SceneObject& object = SceneObject::Create(std::string(SwfUtils::CAMERA_FOR_SWF));
    object.AddComponent<Camera>().cullingMask = 0;
    object.AddComponent<StageCamera>();
    SwfUtils::Initialize();
    LayoutUtils::SetUp();
    for (const auto& entry :
         {LinkageSWF::EMBED_ASSETS, LinkageSWF::EMBED_NUMBERS, LinkageSWF::COMMON_NUMBER, LinkageSWF::FRIEND}) {
      const std::string name = LinkageSWF::GetSwfBundleName(entry), file = folder.Path() + std::string(entry.file);
      const JsonNode asset = JsonNode::Object({{"name", "symbols"}, {"file", "symbols.txt"}});
      const JsonNode index = JsonNode::Object({{"name", name}, {"assets", JsonNode::Array({asset})}});
      // ART goes only into the FRIEND bundle, from which Cell takes its clip. Each bundle is
      // written to the temporary folder and loaded back from there, then registered under the name
      // that GetSwfBundleName gives for its entry.
      WriteFile(file, MakeBundle(index, {{"symbols.txt", entry == LinkageSWF::FRIEND ? ART : ""}}));
      AssetBundleManager::AddLoadedAssetBundle(name, AssetBundle::LoadFromFile(file));
    }
  }
  // This body runs before any member is destroyed, so the stage is disposed of while loop,
  // platform and screen still exist.
  ~Game() { SwfUtils::DisposeStage(); }
};

// All children are made once in the constructor, and Show only changes what they display. A reused
// cell therefore costs no new objects of its own, only new texts, numbers and a frame of the clip.
struct Cell : AbstractCell {
  std::vector<std::shared_ptr<TextField>> texts;
  std::vector<std::shared_ptr<BitmapFontDisplay>> numbers;

  Cell() {
    AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "Cell"));
    for (int i = 0; i < 3; ++i) {
      texts.push_back(AddChild(std::make_shared<TextField>()));
      texts.back()->x = 130, texts.back()->y = 14 + 34 * static_cast<float>(i);
      texts.back()->SetWidth(300);
    }
    for (int i = 0; i < 2; ++i) {
      numbers.push_back(AddChild(std::make_shared<BitmapFontDisplay>(NumberStyle::WHITE84)));
      numbers.back()->SetSize(30);
      numbers.back()->x = 330, numbers.back()->y = 20 + 40 * static_cast<float>(i);
    }
  }
  void Show(int index) {
    const std::string number = std::to_string(index);
    texts[0]->SetText("紅蓮の騎士アルディス " + number);
    texts[1]->SetText("ランク " + number);
    texts[2]->SetText("よろしくお願いします");
    // The result stays between 1000 and 9999, so there are four digits wherever the list stands:
    // index 8999 shows 9999, and index 9000 shows 1000 again.
    for (const auto& shown : numbers) shown->SetNum(1000 + index % 9000);
    // Frames count from 1: index 2 goes to frame 3, the oval, and index 4 is back at frame 1, the
    // plate.
    Asset()->GetMovieClip("icon_mc")->gotoAndStop(1 + index % 4);
  }
};

// Two columns turn 5,000 cells into 2,500 rows of 127 units. The delegates are set before
// UpdateVisibleCells, which needs them to find out what to show.
std::shared_ptr<SectionTableView> MakeTable(int cells) {
  auto table =
      SwfUtils::AddToDisplayList(std::make_shared<SectionTableView>(Rectangle{0, 0, 1024, 1536}, 0.0f, 0.0f, 0.0f));
  table->Columns = 2;
  table->DelegateNumOfCellsInSection = [=](int) { return cells; };
  table->DelegateCellSize = [](IndexPath) { return Vector2{500, 127}; };
  // The table keeps this function, so it captures a plain pointer. A shared_ptr here would make
  // the table own itself, and it would never be freed.
  table->DelegateCell = [table = table.get()](IndexPath path) {
    auto cell = table->ReuseCell<Cell>();
    // A new cell is made only when there is none to reuse. Show has to run in both cases, because
    // a reused cell still displays its former index.
    if (!cell) cell = std::make_shared<Cell>();
    cell->Show(path.Index);
    return cell;
  };
  table->UpdateVisibleCells();
  return table;
}

// 60 units a frame: a new row every other frame.
void ScrolledTable(benchmark::State& state) {
  Game game;
  const auto table = MakeTable(static_cast<int>(state.range(0)));
  float y = 0;
  for (auto _ : state) {
    // Scrolling down makes y negative here. Where the next step would pass MinScrollY, y jumps
    // back to 0 and the run through the list begins again.
    y = y - 60 < table->MinScrollY() ? 0 : y - 60;
    table->SetScrollY(y);
    game.loop.Frame(1 / 30.0f);
  }
  state.counters["cells seen"] = static_cast<double>(table->VisibleCells().size());
  table->Destroy();
}
BENCHMARK(ScrolledTable)->Arg(5000)->Arg(100000)->Unit(benchmark::kMillisecond);

void ReloadedTable(benchmark::State& state) {
  Game game;
  const auto table = MakeTable(static_cast<int>(state.range(0)));
  // The scroll position stays the same, so the two arguments show whether the cost of an update
  // depends on the number of cells that are out of sight.
  for (auto _ : state) table->UpdateVisibleCells();
  table->Destroy();
}
BENCHMARK(ReloadedTable)->Arg(5000)->Arg(100000)->Unit(benchmark::kMillisecond);

// The counterpart of Cell for canvas screens. It is not built by a constructor but copied from a
// template, so its handles have to be carried over in CopyFrom.
struct CanvasCell : Component, ITableViewContent {
  std::vector<Handle<CanvasText>> texts;
  Handle<CanvasImage> icon;

  SceneObject& ContentSceneObject() const override { return Object(); }
  void Destroy() override {}
  void CopyFrom(const CanvasCell& original, const Copies& copies) {
    // The original's handles point to the template's own texts and icon. copies turns them into
    // those of the new cell; plain assignment would let every cell write into the template.
    texts = copies(original.texts);
    icon = copies(original.icon);
  }
  void Show(int index) {
    for (const auto& text : texts) text->text = "紅蓮の騎士 " + std::to_string(index);
    icon->color.r = static_cast<float>(index % 4) / 4;
  }
};

void ScrolledCanvasTable(benchmark::State& state) {
  Game game;
  Canvas& canvas = AddCanvas(14);
  SceneObject& original = SceneObject::CreateTemplate("Cell");
  RectOf(original).sizeDelta = {480, 120};
  original.AddComponent<CanvasImage>().cornerRadius = 14;
  auto& made = original.AddComponent<CanvasCell>();
  // Icon and texts are entered in the template before RegisterCell, so that the cells made from it
  // later have them to copy.
  made.icon = &AddRect(original, "Icon", {100, 100}, {-180, 0}).Object().AddComponent<CanvasImage>();
  for (int i = 0; i < 5; ++i)
    made.texts.emplace_back(&AddRect(original, "Text", {300, 30}, {60, 40 - 20 * static_cast<float>(i)})
                                 .Object()
                                 .AddComponent<CanvasText>());

  CanvasRect& window = AddRect(canvas.Object(), "Table", {1024, 1536});
  AddScrollRect(window.Object());
  auto& table = window.Object().AddComponent<CanvasSectionTableView>();
  table.Init(0, 0);
  table.Columns = 2;
  table.RegisterCell<CanvasCell>(original);
  // These delegates hold locals of this function by reference, so the table must not call them
  // after it has returned. It is destroyed at the end.
  table.DelegateNumOfCellsInSection = [&](int) { return static_cast<int>(state.range(0)); };
  table.DelegateCellSize = [](IndexPath) { return Vector2{500, 127}; };
  table.DelegateCell = [&](IndexPath path) {
    auto* cell = table.ReuseCell<CanvasCell>(path);
    if (!cell) cell = table.CreateCell<CanvasCell>(path);
    cell->Show(path.Index);
    return cell;
  };
  table.UpdateVisibleCells();
  float y = 0;
  for (auto _ : state) {
    // Here y grows while scrolling, unlike in ScrolledTable. The last position is the height of
    // the content less the 1536 units of the window; a step beyond it starts again at 0.
    y = y + 60 > table.ContentView().Size().y - 1536 ? 0 : y + 60;
    table.SetScrollY(y);
    game.loop.Frame(1 / 30.0f);
    // Called within the loop so that the canvas's own update is part of each measured frame.
    canvas.UpdateNow();
  }
  state.counters["cells seen"] = static_cast<double>(table.VisibleCells().size());
  table.Destroy();
}
BENCHMARK(ScrolledCanvasTable)->Arg(5000)->Arg(100000)->Unit(benchmark::kMillisecond);

// Seven digits that count up by one, or change nearly all.
void ChangedNumber(benchmark::State& state) {
  Game game;
  const auto number = BitmapFontDisplay::Create(NumberStyle::GOLD164);
  const int step = static_cast<int>(state.range(0));
  int shown = 1000000;
  for (auto _ : state) {
    // The number keeps seven digits throughout. A step of 1234567 runs through eight values,
    // 1000000, 2234567 and so on to 9641969; the next would be 10876536, so it starts again at
    // 1000000.
    shown = shown + step < 10000000 ? shown + step : 1000000;
    number->SetNum(shown);
  }
}
BENCHMARK(ChangedNumber)->Arg(1)->Arg(1234567);

void NumberWithSigns(benchmark::State& state) {
  Game game;
  const auto number = BitmapFontDisplay::Create(NumberStyle::GOLD164);
  for (auto _ : state) number->SetString("+48.5%");
}
BENCHMARK(NumberWithSigns);

// Without its pixels: they lie outside the picture.
void DrawnNumber(benchmark::State& state) {
  Game game;
  const auto number = BitmapFontDisplay::Create(NumberStyle::GOLD164);
  // Set before the loop, so that only the painting is timed and not the change of digits.
  number->SetNum(1234567);
  Texture picture(8, 8);
  const auto painter = PaintInto(picture);
  for (auto _ : state) number->Paint(*painter, Matrix::Moved(100, 100), {});
}
BENCHMARK(DrawnNumber);

}  // namespace
