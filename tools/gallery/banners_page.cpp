// Banners whose pictures come from the web: on their way, there, missing, and several in turn.
#include "engine/device/platform.h"
#include "engine/display/symbols.h"
#include "engine/net/fake_http.h"
#include "game/services/assets/image_store.h"
#include "game/ui/widgets/views/banner.h"
#include "tools/gallery/column.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

constexpr const char* SOURCE = "Resources/gallery_banners.swf";
// The symbol names double as picture names in the URLs, so renaming a symbol means changing the
// Url calls in the page as well. Each is drawn to the 944 by 300 that Answer paints.
constexpr const char* ART = R"(
symbol Saint
  plate 0 0 944 300 #2b2350 to #8a4a5c
  oval 640 30 220 220 #fdf2c820
  oval 670 60 160 160 #fdf2c8 to #e8b25a
  oval -120 210 620 300 #2a1b33
  oval 380 230 700 300 #1d1426
  words 48 44 600 26 #f0d9a8 "期間限定ガチャ"
  words 46 84 640 66 #fbf3e2 "黄昏の聖女" font mincho
  words 48 184 600 30 #e6c67a "新しい駒が5枚登場"
  words 48 244 600 22 #fbf3e2c0 "12月26日 ～ 1月9日"

symbol Dragon
  plate 0 0 944 300 #0f3a44 to #3f8f86
  oval 560 -160 560 560 #ffffff14
  oval 620 -100 440 440 #ffffff14
  oval 680 -40 320 320 #ffffff1c
  oval 760 40 160 160 #e6f4ea to #9fd0c0
  oval 800 80 80 80 #0f3a44
  words 48 44 600 26 #bfe6d8 "降臨クエスト"
  words 46 84 640 66 #fbf3e2 "嵐をよぶ竜" font mincho
  words 48 184 600 30 #bfe6d8 "勝つたびに竜のうろこを獲得"
  words 48 244 600 22 #fbf3e2c0 "1月12日 14:59まで"

symbol Feast
  plate 0 0 944 300 #7c1f22 to #b9523f
  plate 0 0 944 12 #e6b720
  plate 0 288 944 12 #e6b720
  oval 660 60 96 96 #1c1815 to #3a322c
  oval 768 60 96 96 #fbf3e2 to #d8cfba
  oval 660 152 96 96 #fbf3e2 to #d8cfba
  oval 768 152 96 96 #1c1815 to #3a322c
  words 48 44 600 26 #fdd99a "ログインボーナス"
  words 46 84 640 66 #fbf3e2 "新春 逆転祭" font mincho
  words 48 184 600 30 #fdd99a "7日間で逆転コイン700枚"
  words 48 244 600 22 #fbf3e2c0 "1月1日 ～ 1月7日"

symbol Gate
  plate 0 0 944 300 #2f3b2b to #7d8a4e
  plate 690 70 40 230 #c9bd9a to #7a6f55
  plate 840 70 40 230 #c9bd9a to #7a6f55
  plate 660 44 250 36 #e0d5b2 to #a89a75 round 8
  plate 730 80 110 220 #fdf2c8 to #7d8a4e
  words 48 44 600 26 #d9e0b0 "バトルイベント"
  words 46 84 640 66 #fbf3e2 "巨神の門" font mincho
  words 48 184 600 30 #d9e0b0 "門を守る巨神をひっくり返せ"
  words 48 244 600 22 #fbf3e2c0 "1月5日 15:00から"
)";

constexpr float WIDTH = 944, HEIGHT = 300;

constexpr std::string_view SERVER = "https://banners.example/";

// Answer undoes this: what Url makes of "Gate" ends in Gate.png, and the part between the last
// slash and the last dot is Gate again.
std::string Url(std::string_view name) {
  return std::string(SERVER) + std::string(name) + ".png";
}

// Each symbol is a picture on the server.
FakeHttpAnswer Answer(const HttpRequest& request) {
  const size_t slash = request.url.rfind('/') + 1;
  const std::string name = request.url.substr(slash, request.url.rfind('.') - slash);
  // These two names have no symbol and must be answered before the drawing starts: one stays on
  // its way, the other comes back as not found.
  if (name == "late") return {.polls = -1};
  if (name == "missing") return {.status = 404};
  Texture picture(static_cast<int>(WIDTH), static_cast<int>(HEIGHT));
  Symbols::CreateMovieClip(SOURCE, name)->Paint(*PaintInto(picture), Matrix(), {});
  // The picture is painted and encoded afresh for a request, and its count of polls holds it back
  // long enough for the indicator to be seen.
  return {.body = picture.EncodePng(), .polls = 8};
}

// The network with that server in it.
class BannerNetwork : public HttpTransport {
 public:
  // Takes over the transport that was in place, so requests to other servers still go where they
  // went before.
  explicit BannerNetwork(std::unique_ptr<HttpTransport> others) : others_(std::move(others)) {
    server_.Handle(std::string(SERVER), Answer);
  }
  std::shared_ptr<HttpCall> Send(HttpRequest request) override {
    return request.url.starts_with(SERVER) ? server_.Send(std::move(request)) : others_->Send(std::move(request));
  }
  void Poll() override {
    // A call may be waiting in either transport, so both are polled.
    server_.Poll();
    others_->Poll();
  }

 private:
  FakeHttpTransport server_;
  std::unique_ptr<HttpTransport> others_;
};

// Holds what the page needs while it is open. The handler below captures this, so the object must
// stay at one address; the page makes it as a shared pointer and does not move it.
struct Banners {
  Column page{1026, 3};
  std::vector<std::shared_ptr<Banner>> banners;
  // Declared last and so destroyed first, before the banners that its handler walks through.
  // Matching by address serves several banners that show the same picture.
  Subscription loaded = ImageStore::Instance()->ImageStoreEvent([this](const ImageStoreEventArgs& event) {
    for (const auto& banner : banners) {
      if (banner->BannerURL == event.Url) Show(*banner, event.Mat);
    }
  });

  static void Show(Banner& banner, const std::shared_ptr<Material>& picture) {
    banner.SetMaterial(picture);
    // An empty material means that the picture could not be had: the indicator goes and a text
    // takes its place, 14 above the banner's middle to centre a line of size 22.
    if (picture) return;
    banner.RemoveIndicator();
    auto text = CorvaneText::CreateField(
        CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_LIGHT, 22, TextFormat::CENTER));
    text->SetWidth(banner.width());
    text->SetText("画像がありません");
    text->y = banner.BaseHeight() / 2 - 14;
    banner.AddChild(text);
  }

  std::shared_ptr<Banner> Add(const char* name, float x, float y, float width) {
    // The height follows from the picture's proportions: a width of 462 gives 462 * 300 / 944,
    // about 146.8.
    auto banner = std::make_shared<Banner>(Url(name), width, width * HEIGHT / WIDTH, Color{0, 0, 0, 0.35f}, 0.3f);
    // The banner joins the list before its picture is asked for, so an event that arrives from
    // then on finds it.
    banners.push_back(page.Add(banner, x, y));
    banner->ShowIndicator();
    // A picture already in the store, as on a second visit, is shown at once; otherwise the event
    // brings it later.
    if (auto picture = ImageStore::Instance()->GetImage(banner->BannerURL)) Show(*banner, picture);
    return banner;
  }
};

const Page BANNERS{"banners", "Webバナー", [] {
                     if (!Symbols::IsRegistered(SOURCE)) Symbols::RegisterBundle("swf/gallery_banners", SOURCE, ART);
                     auto& http = GamePlatform().http;
                     // The page can be opened again, and without this check each visit would wrap
                     // the network in one more layer.
                     if (!dynamic_cast<BannerNetwork*>(http.get()))
                       http = std::make_unique<BannerNetwork>(std::move(http));
                     // Must come before Banners is made, whose subscription uses the instance
                     // straight away.
                     if (!ImageStore::Instance()) SceneObject::Create("Images").AddComponent<ImageStore>();
                     // No bundles are needed, but the call still sets up the stage that the
                     // banners are drawn on.
                     BuildWithArtwork({}, [] {
                       auto all = std::make_shared<Banners>();
                       Column& page = all->page;
                       page.Heading("読み込み中と、画像がないとき", 0);
                       all->Add("late", 40, 60, 462);
                       all->Add("missing", 522, 60, 462);

                       page.Heading("イベントのバナー", 256);
                       auto told = page.Text("押してみてください", 484, 260, 22, TextFormat::RIGHT, 500);
                       all->Add("Gate", 40, 316, WIDTH)->SetUpButton([told, count = 0](Banner&) mutable {
                         told->SetText("タップ " + std::to_string(++count) + "回");
                       });

                       page.Heading("順に変わるバナー", 666);
                       const std::vector<std::string> urls{Url("Saint"), Url("Dragon"), Url("Feast")};
                       auto slides = std::make_shared<SlideBanner>(urls, Vector2{WIDTH, HEIGHT}, 3.0f, 0.3f, true);
                       // Listed by hand because it does not go through Add; the event handler then
                       // reaches it like the others, by the address it has at that moment.
                       all->banners.push_back(page.Add(slides, 40, 726));
                       slides->Load(WIDTH / 2, HEIGHT / 2);
                       // The local pointer ends with this function, so the page is given a share;
                       // without it the subscription and the list would go too.
                       page.Keep(all);
                     });
                   }};

}  // namespace
}  // namespace gallery
