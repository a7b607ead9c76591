/*
 * Shows one page at a time as a scene, either in a window or drawn in memory, from where it can be
 * saved as pictures. Page objects enter themselves in a shared list while the program starts up;
 * Run then reads the command line, looks the page up in that list and sets up data folder, frame
 * loop, platform and screen, in this order. Program registers the pages as scenes, so turning a
 * page is loading a scene. The artwork is waited for before the first page opens. A window then
 * runs until it is closed, while a run without one counts its frames.
 */
#include "tools/gallery/gallery.h"

#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>
#include <optional>
#include <thread>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/canvas/animator.h"
#include "engine/device/platform.h"
#include "engine/display/text_field.h"
#include "engine/draw/input.h"
#include "engine/draw/picture_assets.h"
#include "engine/media/audio_output.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "game/services/assets/asset_operation.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "tools/gallery/artwork.h"

namespace gallery {

using namespace engine;

namespace {

// Created on first use, because pages in other source files are constructed in an order the
// language leaves open. It holds bare pointers, so a Page has to live as long as the program.
std::vector<const Page*>& Pages() {
  static std::vector<const Page*> pages;
  return pages;
}

// Filled by Read and asked through Setting. A name given twice keeps its last value.
std::map<std::string, std::string>& Settings() {
  static std::map<std::string, std::string> settings;
  return settings;
}

// With every at 0 there are no pictures along the way, only the one at the end.
struct Options {
  std::string page = "board", picture;
  int frames = 60, every = 0, from = 0, width = 1024, height = 1536;
  bool isHeadless = false, listsPages = false, asksForHelp = false;
};

const char* HELP =
    " [--page NAME] [--list] [--size 1024x1536]\n"
    "Shows the gallery: turn its pages with the left and right keys or the arrows below them; Escape ends it.\n"
    "  --picture FILE.png  draws the page into a file instead of a window\n"
    "  --headless          opens no window\n"
    "  --frames N          runs N frames, then ends (with --picture or --headless; 60 unless given)\n"
    "  --every N           also draws every Nth frame, into FILE.png.FRAME.png; --from N skips the first frames\n"
    "  --set NAME=VALUE    for the page; the head of its source says what it knows\n";

// Returns nothing for arguments it can't use; Run answers that with the help text and exit code 2.
std::optional<Options> Read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    // Steps over the value it returns, so the loop doesn't take it for an option. At the end of
    // the line it gives an empty text.
    auto value = [&]() -> std::string { return i + 1 < count ? arguments[++i] : ""; };
    if (argument == "--page")
      options.page = value();
    else if (argument == "--picture") {
      options.picture = value();
      if (options.picture.empty()) return std::nullopt;
    } else if (argument == "--frames")
      options.frames = std::atoi(value().c_str());
    else if (argument == "--every")
      options.every = std::atoi(value().c_str());
    else if (argument == "--from")
      options.from = std::atoi(value().c_str());
    else if (argument == "--set") {
      const std::string setting = value();
      // Splits at the first equals sign, so a value may contain more of them: "a=b=c" sets a to
      // "b=c".
      const size_t equals = setting.find('=');
      if (equals == std::string::npos) return std::nullopt;
      Settings()[setting.substr(0, equals)] = setting.substr(equals + 1);
    } else if (argument == "--headless")
      options.isHeadless = true;
    else if (argument == "--list")
      options.listsPages = true;
    else if (argument == "--help" || argument == "-h")
      options.asksForHelp = true;
    else if (argument == "--size") {
      if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2) return std::nullopt;
    } else
      return std::nullopt;
  }
  // std::atoi makes 0 of a text that is no number, so "--frames x" is turned away here too.
  if (options.frames < 1 || options.width < 16 || options.height < 16) return std::nullopt;
  return options;
}

// -1 when there is no such page.
int IndexOf(const std::string& name) {
  for (size_t i = 0; i < Pages().size(); ++i)
    if (Pages()[i]->name == name) return static_cast<int>(i);
  return -1;
}

// Where this run keeps its files: a person's own folder, or one that goes with the run.
class DataFolder {
 public:
  // Without HOME even a window gets a temporary folder.
  explicit DataFolder(bool isKept) {
    const char* home = std::getenv("HOME");
    if (isKept && home) {
      SetDataDirectory(std::string(home) + "/.local/share/card-battle");
      return;
    }
    std::string path = "/tmp/card-battle-XXXXXX";
    // mkdtemp writes the real name over the six X's in place, which is why it gets the string's
    // own buffer.
    if (!mkdtemp(path.data())) throw std::runtime_error("There is no place for the program's files.");
    // Remembered only once the folder exists, so that the destructor deletes nothing but what was
    // made here.
    SetDataDirectory(temporary_ = path);
  }
  ~DataFolder() {
    if (!temporary_.empty()) DeleteDirectory(temporary_);
  }
  // A copy would delete the same folder a second time.
  DataFolder(const DataFolder&) = delete;

 private:
  std::string temporary_;
};

class Program {
 public:
  // The loop is kept by reference and has to outlive this object. Scenes are registered here,
  // before Open can load one by name.
  Program(const Options& options, FrameLoop& loop) : loop_(loop), keys_(loop) {
    isWindow_ = options.picture.empty() && !options.isHeadless;
    screen_ = isWindow_ ? OpenWindow("Gallery", options.width, options.height)
                        : OpenMemoryScreen(options.width, options.height);
    for (const Page* page : Pages()) GameScenes().Register(page->name, page->build);
    input_ = loop.On(FrameLoop::Stage::INPUT, [this] { TakeInput(); });
    SceneObject::Create("Touches").AddComponent<game::UniqueEventSystem>();
    lists_ = RunDisplayLists(loop);
    animators_ = RunAnimators(loop);
    // Without a window the frames don't keep real time, so the sound goes by them and not by the
    // device.
    isWindow_ ? sounds_.FollowDevice() : sounds_.FollowFrames();
    // Without a window nothing is drawn on each frame; pictures come from Capture on the screen.
    if (isWindow_) drawn_ = loop.On(FrameLoop::Stage::RENDER, [this] { screen_->Draw(); });
  }

  // Wraps around at both ends. Adding count first keeps the remainder from being negative: with 12
  // pages, -1 becomes 11 and 12 becomes 0.
  void Open(int index) {
    int count = static_cast<int>(Pages().size());
    index_ = (index + count) % count;
    GameScenes().Load(Pages()[static_cast<size_t>(index_)]->name);
    // Comes after index_ is set, as the footer shows that page's title.
    if (isWindow_) ShowFooter();
  }

  Screen& TheScreen() { return *screen_; }

 private:
  void TakeInput() {
    if (keys_.WasPressed("Escape")) loop_.Quit();
    if (keys_.WasPressed("Right")) Open(index_ + 1);
    if (keys_.WasPressed("Left")) Open(index_ - 1);
  }

  void ShowFooter() {
    // The footer's object is made once and survives the loading of scenes; its contents are made
    // anew for each page. The high depth puts it above the page's cameras.
    if (!footer_) {
      SceneObject& object = SceneObject::Create("Footer");
      object.KeepAcrossLoads();
      auto& camera = object.AddComponent<Camera>();
      camera.depth = 1000;
      camera.cullingMask = 0;
      footer_ = object.AddComponent<StageCamera>().stage;
    }
    footer_->RemoveAllChildren();
    // Shrinks on screens narrower than 1024 and never grows: a width of 512 gives 0.5, a width of
    // 2048 still 1.
    const float middle = static_cast<float>(screen_->Width()) / 2, scale = std::min(middle / 512, 1.0f);
    const float y = static_cast<float>(screen_->Height()) - 44 * scale;
    auto format = std::make_shared<TextFormat>();
    format->size = 24 * scale;
    format->color = Color::FromHex(0xE6DECA, 0.8f);
    format->align = TextFormat::CENTER;
    // A step of 0 marks the title, which is wide and can't be clicked; the arrows get 80 units and
    // a listener. x is the middle of the field.
    auto add = [&](const std::string& text, float x, int step) {
      auto field = footer_->AddChild(std::make_shared<TextField>(format));
      field->SetWidth((step ? 80 : 800) * scale);
      field->SetText(text);
      field->x = x - field->width() / 2, field->y = y;
      // step is captured by value, since the parameter is long gone when the click comes.
      if (step) field->addEventListener(Event::CLICK, [this, step] { Open(index_ + step); });
    };
    add("◀", middle - 440 * scale, -1);
    add(Pages()[static_cast<size_t>(index_)]->title, middle, 0);
    add("▶", middle + 440 * scale, 1);
  }

  FrameLoop& loop_;
  Input keys_;
  // Declared before the subscriptions and so destroyed after them, as the one in drawn_ draws on
  // it.
  std::unique_ptr<Screen> screen_;
  std::shared_ptr<Stage> footer_;
  AudioOutput sounds_;
  Subscription input_, lists_, animators_, drawn_;
  bool isWindow_ = false;
  int index_ = 0;
};

}  // namespace

// Enters its own address in the list, so a page must stay where it was constructed, as a variable
// at namespace scope does.
Page::Page(std::string pageName, std::string pageTitle, std::function<void()> builder)
    : name(std::move(pageName)), title(std::move(pageTitle)), build(std::move(builder)) {
  // By name, whatever order the files are linked in.
  auto& pages = Pages();
  // Each insertion keeps the list sorted, so no separate sort is needed. Of two pages with the
  // same name, IndexOf finds the one constructed first.
  pages.insert(std::upper_bound(pages.begin(), pages.end(), this,
                                [](const Page* a, const Page* b) { return a->name < b->name; }),
               this);
}

// A setting given as "NAME=" counts as set and returns an empty text, not the fallback.
std::string Setting(const std::string& name, const std::string& otherwise) {
  const auto found = Settings().find(name);
  return found == Settings().end() ? otherwise : found->second;
}

// Unlike the footer, this object isn't kept across loads, so it goes with the page that made it.
std::shared_ptr<Stage> AddStage(float depth) {
  SceneObject& object = SceneObject::Create("Stage");
  auto& camera = object.AddComponent<Camera>();
  camera.depth = depth;
  camera.cullingMask = 0;  // the stage alone
  return object.AddComponent<StageCamera>().stage;
}

// Returns 0 when all went well, 1 when an exception ended the run, and 2 for arguments that make
// no sense or a page that doesn't exist.
int Run(int count, char** arguments, const char* programName) {
  auto options = Read(count, arguments);
  if (!options || options->asksForHelp) {
    // Options that were read mean the help was asked for: it goes to stdout with code 0. Otherwise
    // it is an error message.
    std::fprintf(options ? stdout : stderr, "%s%s", programName, HELP);
    return options ? 0 : 2;
  }
  if (options->listsPages) {
    for (const Page* page : Pages()) std::printf("%-12s %s\n", page->name.c_str(), page->title.c_str());
    return 0;
  }
  int page = IndexOf(options->page);
  if (page < 0) {
    std::fprintf(stderr, "There is no page \"%s\"; --list names them all.\n", options->page.c_str());
    return 2;
  }
  try {
    const bool isWindow = options->picture.empty() && !options->isHeadless;
    // Declared first and so destroyed last: a temporary folder is deleted only after the program
    // and the platform are gone. The platform below also needs the directory this sets.
    const DataFolder data(isWindow);
    FrameLoop loop(2);
    const WebViewPanel::Page webPage{
        .contents = R"(<h1>お知らせ</h1><p>ページの文章は、見出しと段落とリンクに分けて読みます。</p>
      <ul><li>ひとつめ</li><li>ふたつめ</li></ul><a href="app:close">閉じる</a><a href="#more">つづきを読む</a>)"};
    Platform platform({.hasNetwork = true, .hasDesktop = isWindow, .folder = DataDirectory(), .webPage = webPage});
    Program program(*options, loop);
    Artwork artwork;
    // Loading advances with the frames, so they are run by hand here; the short sleep keeps the
    // wait from taking a whole processor core.
    while (!artwork.IsReady() && !loop.HasQuit()) {
      loop.Frame(1 / 60.0f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    artwork.Check();
    program.Open(page);
    if (isWindow) {
      loop.Run();
      return 0;
    }
    // Bundles come over the network, which does not follow the time of the frames.
    for (int frame = 0, waited = 0; frame < options->frames && !loop.HasQuit(); ++frame) {
      // A fixed step whatever the real time: the default of 60 frames shows two seconds of the
      // page.
      loop.Frame(1 / 30.0f);
      // Frames of zero length let loads finish while the page's time stands still. waited isn't
      // reset between frames, so the whole run spends at most 10,000 of these pauses, some ten
      // seconds or more, and then goes on regardless.
      for (; game::AssetOperationManager::inProgress() && waited < 10'000; ++waited) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        loop.Frame(0);
      }
      // With --every 10 and --from 25, frames 30, 40 and 50 of 60 are saved. It counts from frame
      // 0, not from the first one wanted.
      if (options->every > 0 && frame >= options->from && frame % options->every == 0 && !options->picture.empty()) {
        program.TheScreen().Capture()->SavePng(options->picture + "." + NumberText(frame, 5) + ".png");
      }
    }
    if (!options->picture.empty()) program.TheScreen().Capture()->SavePng(options->picture);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

}  // namespace gallery
