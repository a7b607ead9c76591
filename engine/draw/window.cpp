/*
 * Shows what the cameras see, in a desktop window or in a picture in memory, and turns SDL's input
 * into WindowEvents. A Window settles in its constructor whether it draws with a graphics card or
 * copies a picture from memory to the window's surface; Draw then takes one of these two ways.
 * Both go through FitInto, which records where the picture lies in the window, and the places of
 * mouse, fingers and text are worked out from that record, so they match the last layout. The
 * newest screen registers itself as the one GameScreen returns.
 */
#include "engine/draw/window.h"

#include <SDL.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/font.h"
#include "engine/draw/texture_trace.h"
#include "engine/run/frame_clock.h"
#include "engine/run/frame_loop.h"

namespace engine {

namespace {

// Not owned: whoever opened the screen holds it, and its destructor takes the pointer back.
Screen* currentScreen = nullptr;

class BaseScreen : public Screen {
 public:
  BaseScreen(int width, int height) {
    // At least one pixel each way, since FitInto and PlaceAt divide by these sizes.
    width_ = std::max(width, 1), height_ = std::max(height, 1);
    currentScreen = this;
  }
  ~BaseScreen() override {
    // Closing an older screen leaves a newer one in place. Once the newest has closed there is
    // none, even if an older one still lives. This also runs when Window's constructor throws, so
    // no dangling pointer stays behind.
    if (currentScreen == this) currentScreen = nullptr;
  }
  // Draws the cameras afresh into a picture of its own instead of reading the window back, so the
  // size is that of the resolution, without the black bands.
  std::shared_ptr<Texture> Capture() override {
    auto picture = EmptyPicture();
    auto painter = PaintInto(*picture);
    painter->Clear({0, 0, 0, 1});
    DrawCameras(*painter);
    // Ends the painter before the picture it paints into is handed out.
    painter.reset();
    Font::ForgetOldGlyphs();
    return picture;
  }

 protected:
  // The pixels may hold anything at first, because Capture clears them all before it draws.
  virtual std::shared_ptr<Texture> EmptyPicture() {
    return std::make_shared<Texture>(width_, height_, "Screen", Texture::Start::ANYTHING);
  }
};

class MemoryScreen final : public BaseScreen {
 public:
  using BaseScreen::BaseScreen;
  void SetResolution(int width, int height) override { width_ = std::max(width, 1), height_ = std::max(height, 1); }
  std::vector<WindowEvent> TakeEvents() override { return {}; }
  void Draw() override {
    // Without a window nobody needs the changed areas that Renew returns.
    picture_.Renew(width_, height_);
    Font::ForgetOldGlyphs();
  }

 private:
  // Who has no window looks at many pictures, one after the other: memory that nobody has used for long is slow.
  std::shared_ptr<Texture> EmptyPicture() override {
    // The kept picture is used again only if its size still fits and no caller holds it, which a
    // count of 1 tells. A caller who keeps the last capture thus never sees it overwritten. Before
    // the first capture the count is 0, so the null pointer is not followed.
    if (captured_.use_count() != 1 || captured_->Width() != width_ || captured_->Height() != height_)
      captured_ = BaseScreen::EmptyPicture();
    return captured_;
  }

  KeptPicture picture_;
  std::shared_ptr<Texture> captured_;
};

// --- A graphics card through SDL

int liveRenderer = 0;  // number of the renderer whose textures may still be freed

// The card's copy of one Texture, kept in its TextureTrace and so freed with it. It may outlive
// the renderer that made it, hence the number it carries.
struct CardCopy final : Texture::Companion {
  SDL_Texture* texture = nullptr;
  // The texture's version whose pixels were last uploaded.
  unsigned version = 0;
  int renderer = 0;
  ~CardCopy() override {
    // SDL_DestroyRenderer frees the textures of its renderer. A copy with an older number has
    // therefore lost its texture already, and destroying it again would touch freed memory.
    if (texture && renderer == liveRenderer) SDL_DestroyTexture(texture);
  }
};

// Colours are taken as already multiplied by their alpha, so the source factor is one.
// Half-covering white is 0.5, and over 0.2 it gives 0.5 + 0.2 * (1 - 0.5) = 0.6. The additive mode
// adds the colours and leaves the alpha below as it was.
SDL_BlendMode ToSdl(Blend blend) {
  static const SDL_BlendMode NORMAL =
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
  static const SDL_BlendMode ADDITIVE =
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ZERO,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD);
  return blend == Blend::NORMAL ? NORMAL : ADDITIVE;
}

// Paints through an SDL renderer that it borrows. Its coordinates count from the corner of the
// viewport, which has to be set before.
class CardPainter final : public Painter {
 public:
  CardPainter(SDL_Renderer* renderer, int width, int height) : renderer_(renderer), width_(width), height_(height) {
    SetClip({0, 0, static_cast<float>(width), static_cast<float>(height)});
  }
  // The renderer lives on after the painter, so the clip must not stay with it.
  ~CardPainter() override { SDL_RenderSetClipRect(renderer_, nullptr); }
  int Width() const override { return width_; }
  int Height() const override { return height_; }

  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
            Blend blend) override {
    if (vertices.empty() || triangles.empty() || clip_.IsEmpty()) return;
    SDL_Texture* copy = texture ? CopyOf(*texture) : nullptr;
    // SDL blends by the texture's mode where there is a texture and by the renderer's where there
    // is none, so both are set.
    if (copy) SDL_SetTextureBlendMode(copy, ToSdl(blend));
    SDL_SetRenderDrawBlendMode(renderer_, ToSdl(blend));
    const Vertex* first = vertices.data();
    constexpr int STRIDE = sizeof(Vertex);
    // SDL reads straight from the vertex array in steps of STRIDE. This relies on y following x
    // and v following u in a Vertex, and on the tint being four bytes in the order red, green,
    // blue, alpha.
    SDL_RenderGeometryRaw(renderer_, copy, &first->x, STRIDE, reinterpret_cast<const SDL_Color*>(&first->tint), STRIDE,
                          &first->u, STRIDE, static_cast<int>(vertices.size()), triangles.data(),
                          static_cast<int>(triangles.size()), sizeof(uint16_t));
  }

  // Fills the clip, not the whole target. Blending is off, so a transparent colour replaces what
  // was there instead of leaving it visible.
  void Clear(const Color& color) override {
    Pixel pixel = ToPixel(color);
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
    // Red sits in the lowest byte: 0xFF000080 gives red 128, green 0, blue 0 and alpha 255.
    SDL_SetRenderDrawColor(renderer_, pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255,
                           static_cast<Uint8>(pixel >> 24));
    SDL_FRect area{clip_.x, clip_.y, clip_.width, clip_.height};
    SDL_RenderFillRectF(renderer_, &area);
  }

 private:
  void ClipChanged() override {
    // The edges are rounded, not the width, so neighbouring clips meet without gap or overlap.
    // From 0.4 to 10.6 becomes 0 to 11, and a neighbour that begins at 10.6 begins at 11.
    int x = static_cast<int>(std::lround(clip_.x)), y = static_cast<int>(std::lround(clip_.y));
    // SDL takes an empty rectangle for none at all.
    SDL_Rect area{x, y, std::max(static_cast<int>(std::lround(clip_.Right())) - x, 1),
                  std::max(static_cast<int>(std::lround(clip_.Bottom())) - y, 1)};
    SDL_RenderSetClipRect(renderer_, &area);
  }

  // Finds or makes the card's copy and uploads the pixels if the texture has changed since. The
  // result belongs to the trace; it is null if SDL could make no texture, and that is remembered,
  // too, so that it is not tried anew at each draw.
  SDL_Texture* CopyOf(const Texture& texture) {
    std::unique_ptr<Texture::Companion>& kept = TextureTrace::Of(texture).onCard;
    // The cast needs onCard to hold nothing but a CardCopy.
    auto* copy = static_cast<CardCopy*>(kept.get());
    if (!copy || copy->renderer != liveRenderer) {
      auto made = std::make_unique<CardCopy>();
      made->texture = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, texture.Width(),
                                        texture.Height());
      made->renderer = liveRenderer;
      // One less than the present version, so that the check below finds a difference and uploads
      // the pixels for the first time.
      made->version = texture.Version() - 1;
      if (made->texture) SDL_SetTextureScaleMode(made->texture, SDL_ScaleModeLinear);
      copy = made.get();
      kept = std::move(made);
    }
    if (copy->texture && copy->version != texture.Version()) {
      SDL_UpdateTexture(copy->texture, nullptr, texture.Pixels(), texture.Width() * static_cast<int>(sizeof(Pixel)));
      copy->version = texture.Version();
    }
    return copy->texture;
  }

  SDL_Renderer* renderer_;
  int width_, height_;
};

// A text that is ours to free.
std::string Take(char* text) {
  // Frees the text after the result has been built from it, also when building it throws. Null
  // becomes an empty text.
  const std::unique_ptr<char, decltype(&SDL_free)> owned(text, SDL_free);
  return text ? text : "";
}

// Without a card OpenGL would load a renderer of its own that takes 80 MB and several cores. Nothing is loaded to ask.
bool MayHaveCard() {
  constexpr const char* DEVICES[] = {"/dev/dri/renderD128", "/dev/nvidia0", "/dev/mali0", "/dev/dxg"};
  // One device that this user may read and write is enough.
  return SDL_GetHint(SDL_HINT_RENDER_DRIVER) ||  // the user has chosen
         std::ranges::any_of(DEVICES, [](const char* device) { return access(device, R_OK | W_OK) == 0; });
}

// OpenGL may also run without a card, or with one that it cannot use.
bool IsImitated() {
  using GetString = const char* (*)(unsigned);
  // glGetString needs a current OpenGL context, so this is asked after the renderer was made. A
  // driver that the user chose is not questioned.
  constexpr unsigned GL_RENDERER = 0x1F01;
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const char* told = getString && !SDL_GetHint(SDL_HINT_RENDER_DRIVER) ? getString(GL_RENDERER) : nullptr;
  const std::string_view name = told ? told : "";
  // These are the names of Mesa's renderers that draw on the processor.
  return name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos || name.find("swrast") != name.npos;
}

// A window on the desktop. If renderer_ is set, a card draws and list_ is in use; if it is null,
// picture_ is drawn in memory and copied to the window's surface.
class Window final : public BaseScreen {
 public:
  Window(const std::string& title, int width, int height) : BaseScreen(width, height) {
    // Otherwise SDL would report a touch a second time as a mouse event, and one tap would count
    // as two.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // a click into another window is one on its button, too
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else a composition is cut after ten characters
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) != 0) Fail();
    // Without a display the library falls back to a window that nobody can see or close.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER")) {
      // The destructor does not run for an object whose constructor throws, so what was opened is
      // closed by hand.
      Close();
      throw std::runtime_error("No window can be opened: there is no display.");
    }
    SDL_Rect desktop{0, 0, width, height};
    SDL_GetDisplayUsableBounds(0, &desktop);
    // Shrinks a window too large for the desktop, keeping its shape, and never enlarges it. For
    // 1024 x 1536 on 1920 x 1080 the height decides: 1080 * 0.95 / 1536 = 0.668, which opens 684 x
    // 1026.
    float fit = std::min({1.0f, static_cast<float>(desktop.w) / static_cast<float>(width),
                          static_cast<float>(desktop.h) * 0.95f / static_cast<float>(height)});
    const auto open = [&] {
      window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                 static_cast<int>(static_cast<float>(width) * fit),
                                 static_cast<int>(static_cast<float>(height) * fit),
                                 SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    };
    open();
    if (window_ && MayHaveCard()) {
      renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
      // Whatever it is, it has to blend our way.
      if (renderer_ && (IsImitated() || SDL_SetRenderDrawBlendMode(renderer_, ToSdl(Blend::NORMAL)) != 0)) {
        // With renderer_ null again, everything after this takes the way through memory. The
        // window is replaced as well, since SDL does not allow a window's surface to be combined
        // with a renderer on the same window.
        SDL_DestroyRenderer(std::exchange(renderer_, nullptr));
        SDL_DestroyWindow(window_);
        open();
      }
    }
    // Keeps SDL from putting the surface on the screen through a renderer of its own. It must be
    // set before SDL_GetWindowSurface is first called.
    if (!renderer_) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (!window_ || (!renderer_ && !SDL_GetWindowSurface(window_))) {
      // Copied before Close, whose SDL calls may replace the message.
      std::string reason = SDL_GetError();
      Close();
      throw std::runtime_error("No window can be opened: " + reason);
    }
    // A new number, so that copies made for an earlier window are not taken for this one's.
    ++liveRenderer;
    SDL_StopTextInput();  // until a field asks for it
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), &dpi_, nullptr, nullptr);
  }
  ~Window() override { Close(); }

  void SetResolution(int width, int height) override { width_ = std::max(width, 1), height_ = std::max(height, 1); }

  void SetTextInput(bool isOn) override {
    // Stopping first drops what was being composed, even if the input is to stay on.
    SDL_StopTextInput();
    if (isOn) SDL_StartTextInput();
  }
  // Goes from pixels of the picture to pixels of the window and on to the window's units, in which
  // SDL expects the area. With the picture at half size from x = 150 and two pixels to a unit, x =
  // 200 becomes (150 + 200 * 0.5) * 0.5 = 125.
  void SetTextInputArea(const Rectangle& area) override {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    const float across = static_cast<float>(place_.w) / static_cast<float>(width_),
                down = static_cast<float>(place_.h) / static_cast<float>(height_),
                unitX = static_cast<float>(width) / static_cast<float>(windowWidth_),
                unitY = static_cast<float>(height) / static_cast<float>(windowHeight_);
    const SDL_Rect asked{static_cast<int>((static_cast<float>(place_.x) + area.x * across) * unitX),
                         static_cast<int>((static_cast<float>(place_.y) + area.y * down) * unitY),
                         std::max(static_cast<int>(area.width * across * unitX), 1),
                         std::max(static_cast<int>(area.height * down * unitY), 1)};
    // SDL is told only of a change, so this may be called in every frame.
    if (!SDL_RectEquals(&asked, &textArea_)) SDL_SetTextInputRect(&(textArea_ = asked));
  }
  std::string Clipboard() const override { return Take(SDL_GetClipboardText()); }
  void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

  void SetIcon(Texture& picture) override {
    const int width = picture.Width(), row = width * static_cast<int>(sizeof(Pixel));
    // The surface borrows the picture's pixels, and freeing it leaves them alone.
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(picture.Pixels(), width, picture.Height(), 32, row, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window_, icon);
    SDL_FreeSurface(icon);
  }

  std::vector<WindowEvent> TakeEvents() override {
    std::vector<WindowEvent> events;
    SDL_Event event;
    while (SDL_PollEvent(&event)) Translate(event, events);
    return events;
  }

  void Draw() override {
    // Nothing is drawn while nobody can see it, and no frame is reported as shown.
    if (SDL_GetWindowFlags(window_) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    if (renderer_ ? DrawWithCard() : DrawInMemory()) TellShown();
    Font::ForgetOldGlyphs();
  }

 private:
  [[noreturn]] void Fail() { throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError()); }

  // Also called from the constructor when only part has been set up, hence the checks. The
  // renderer goes before its window.
  void Close() {
    if (renderer_) {
      // Must come before the renderer is destroyed: from here on no CardCopy matches, so none
      // frees its texture a second time.
      ++liveRenderer;  // frees the textures with it
      SDL_DestroyRenderer(renderer_);
    }
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
  }

  // The picture fills the window as far as its sides allow.
  void FitInto(int width, int height) {
    // The smaller scale wins and the rest stays black. A picture of 1000 x 1500 in a window of
    // 1200 x 900 gets min(1.2, 0.6) = 0.6, so it covers 600 x 900 from x = 300.
    const float across = static_cast<float>(width) / static_cast<float>(width_),
                down = static_cast<float>(height) / static_cast<float>(height_), scale = std::min(across, down);
    place_.w = std::max(static_cast<int>(std::lround(static_cast<float>(width_) * scale)), 1);
    place_.h = std::max(static_cast<int>(std::lround(static_cast<float>(height_) * scale)), 1);
    place_.x = (width - place_.w) / 2;
    place_.y = (height - place_.h) / 2;
    windowWidth_ = width, windowHeight_ = height;
  }

  // Shares of the window become pixels of the picture.
  Vector2 PlaceAt(float x, float y) const {
    // Undoes FitInto. In its example, half the window's width is 0.5 * 1200 - 300 = 300, and 300 *
    // 1000 / 600 = 500, the middle of the picture. Places on the black bands come out below 0 or
    // beyond the size.
    return {(x * static_cast<float>(windowWidth_) - static_cast<float>(place_.x)) * static_cast<float>(width_) /
                static_cast<float>(place_.w),
            (y * static_cast<float>(windowHeight_) - static_cast<float>(place_.y)) * static_cast<float>(height_) /
                static_cast<float>(place_.h)};
  }
  Vector2 PlaceOfMouse(int x, int y) const {
    int width = 1, height = 1;  // in the units of the mouse, which may be larger than pixels
    SDL_GetWindowSize(window_, &width, &height);
    return PlaceAt(static_cast<float>(x) / static_cast<float>(width),
                   static_cast<float>(y) / static_cast<float>(height));
  }

  bool DrawWithCard() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer_, &width, &height);
    FitInto(width, height);
    // If nothing has changed and the window still shows the last frame, neither drawing nor
    // presenting is needed.
    if (list_.Renew(place_.w, place_.h).empty() && !std::exchange(isLost_, false)) return false;
    // What a card showed before cannot be drawn upon.
    SDL_RenderSetViewport(renderer_, nullptr);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    // From here on the picture's corner is the origin, and the bands around it keep the black of
    // the clearing.
    SDL_RenderSetViewport(renderer_, &place_);
    {
      // The inner block ends the painter, and with it the clip, before the frame is presented.
      CardPainter painter(renderer_, place_.w, place_.h);
      list_.DrawInto(painter, {0, 0, place_.w, place_.h});
    }
    SDL_RenderPresent(renderer_);
    return true;
  }

  // Looks better and is quicker than SDL without a card.
  bool DrawInMemory() {
    // Asked for in each frame, because SDL makes the old surface invalid when the window changes
    // its size.
    SDL_Surface* surface = SDL_GetWindowSurface(window_);
    if (!surface) return false;
    FitInto(surface->w, surface->h);
    std::vector<SDL_Rect> sent;
    // Only the changed areas are copied. Right and bottom lie just outside: 10 to 30 is 20 wide.
    for (const PixelArea& area : picture_.Renew(place_.w, place_.h))
      sent.push_back({area.left, area.top, area.right - area.left, area.bottom - area.top});
    const bool wasLost = std::exchange(isLost_, false);
    if (wasLost) {
      SDL_FillRect(surface, nullptr, SDL_MapRGB(surface->format, 0, 0, 0));
      // The bands were painted over, too, so the whole picture is sent whatever has changed.
      sent = {{0, 0, place_.w, place_.h}};
    }
    for (SDL_Rect& area : sent) {
      // Must be worked out before the area is moved, as it counts within the picture. In a picture
      // 600 wide, x = 10 and y = 2 is pixel 2 * 600 + 10 = 1210.
      const Pixel* from = picture_.Get().Pixels() + static_cast<ptrdiff_t>(area.y) * place_.w + area.x;
      // Changed in place, since the update below needs the areas as they lie in the window.
      area.x += place_.x, area.y += place_.y;
      SDL_ConvertPixels(area.w, area.h, SDL_PIXELFORMAT_RGBA32, from, place_.w * static_cast<int>(sizeof(Pixel)),
                        surface->format->format,
                        static_cast<uint8_t*>(surface->pixels) + static_cast<ptrdiff_t>(area.y) * surface->pitch +
                            static_cast<ptrdiff_t>(area.x) * surface->format->BytesPerPixel,
                        surface->pitch);
    }
    if (wasLost)
      SDL_UpdateWindowSurface(window_);
    else if (!sent.empty())
      SDL_UpdateWindowSurfaceRects(window_, sent.data(), static_cast<int>(sent.size()));
    return !sent.empty();
  }

  // Appends what an SDL event means to the program, which may be nothing. Pausing and the loss of
  // the window's content are dealt with here and are not reported.
  void Translate(const SDL_Event& event, std::vector<WindowEvent>& events) {
    using Kind = WindowEvent::Kind;
    auto touch = [&](Kind kind, int64_t finger, float x, float y) { events.push_back({kind, finger, x, y, {}}); };
    auto finger = [&](Kind kind) {
      const Vector2 place = PlaceAt(event.tfinger.x, event.tfinger.y);
      // SDL counts fingers from 0 on some platforms, and 0 is the mouse here, so they are moved up
      // by one.
      touch(kind, event.tfinger.fingerId + 1, place.x, place.y);
    };
    auto mouse = [&](Kind kind, int x, int y) {
      const Vector2 place = PlaceOfMouse(x, y);
      touch(kind, 0, place.x, place.y);
    };
    switch (event.type) {
      case SDL_QUIT:
        events.push_back({Kind::CLOSED, 0, 0, 0, {}});
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_X1) {
          // The mouse's side button for going back acts as the Escape key.
          events.push_back({event.type == SDL_MOUSEBUTTONDOWN ? Kind::KEY_DOWN : Kind::KEY_UP, 0, 0, 0, "Escape"});
        }
        if (event.button.button != SDL_BUTTON_LEFT) break;
        // Remembered so that movement counts as a touch only while the button is held.
        isPressed_ = event.type == SDL_MOUSEBUTTONDOWN;
        mouse(isPressed_ ? Kind::TOUCH_BEGAN : Kind::TOUCH_ENDED, event.button.x, event.button.y);
        break;
      case SDL_MOUSEMOTION:
        // Kept even without a button pressed, because the wheel is reported at this place.
        mouse_ = PlaceOfMouse(event.motion.x, event.motion.y);
        if (isPressed_) mouse(Kind::TOUCH_MOVED, event.motion.x, event.motion.y);
        break;
      case SDL_MOUSEWHEEL:
        events.push_back({Kind::WHEEL, 0, mouse_.x, mouse_.y, {}, event.wheel.preciseY});
        break;
      case SDL_FINGERDOWN:
        finger(Kind::TOUCH_BEGAN);
        break;
      case SDL_FINGERMOTION:
        finger(Kind::TOUCH_MOVED);
        break;
      case SDL_FINGERUP:
        finger(Kind::TOUCH_ENDED);
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        // A held key repeats only while text is typed, where it may, for instance, delete several
        // characters. Otherwise it is reported once.
        if (event.key.repeat && !SDL_IsTextInputActive()) break;
        events.push_back({.kind = event.type == SDL_KEYDOWN ? Kind::KEY_DOWN : Kind::KEY_UP,
                          .text = SDL_GetKeyName(event.key.keysym.sym),
                          .isControl = (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0,
                          .isShift = (event.key.keysym.mod & KMOD_SHIFT) != 0});
        break;
      case SDL_TEXTINPUT:
        events.push_back({Kind::TEXT, 0, 0, 0, event.text.text});
        break;
      case SDL_TEXTEDITING:
        events.push_back({.kind = Kind::COMPOSING,
                          .text = event.edit.text,
                          .chosen = event.edit.start,
                          .chosenCount = event.edit.length});
        break;
      case SDL_TEXTEDITING_EXT:
        // SDL leaves the extended text to the receiver to free, unlike the one in SDL_TEXTEDITING,
        // which is part of the event.
        events.push_back({.kind = Kind::COMPOSING,
                          .text = Take(event.editExt.text),
                          .chosen = event.editExt.start,
                          .chosenCount = event.editExt.length});
        break;
      case SDL_APP_DIDENTERBACKGROUND:  // of a phone: whoever minimises a window has not left the program
        GameLoop().SetPaused(true);
        break;
      case SDL_APP_WILLENTERFOREGROUND:
        GameLoop().SetPaused(false);
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) events.push_back({Kind::FOCUS_GAINED, 0, 0, 0, {}});
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) events.push_back({Kind::FOCUS_LOST, 0, 0, 0, {}});
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) events.push_back({Kind::RESIZED, 0, 0, 0, {}});
        // Stays set until a frame is drawn, however many events follow.
        isLost_ = isLost_ || event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED ||
                  event.window.event == SDL_WINDOWEVENT_EXPOSED;
        break;
      default:
        break;
    }
  }

  SDL_Window* window_ = nullptr;
  SDL_Renderer* renderer_ = nullptr;        // of a graphics card
  DrawList list_;                           // for it
  KeptPicture picture_;                     // where there is none
  int windowWidth_ = 1, windowHeight_ = 1;  // in pixels
  SDL_Rect place_{0, 0, 1, 1};              // of the picture within them
  bool isLost_ = true;                      // what the window showed
  SDL_Rect textArea_{};                     // as the input method knows it
  // The mouse's last place, in pixels of the picture.
  Vector2 mouse_;
  bool isPressed_ = false;
};

}  // namespace

// Counted from below, so the lower band is the start. With a height of 1500 and bands of 100 above
// and 50 below, it begins at 50 and is 1350 high.
Rectangle Screen::SafeArea() const {
  return {0, bottomBand_, static_cast<float>(width_), static_cast<float>(height_) - topBand_ - bottomBand_};
}

std::unique_ptr<Screen> OpenWindow(const std::string& title, int width, int height) {
  return std::make_unique<Window>(title, width, height);
}

std::unique_ptr<Screen> OpenMemoryScreen(int width, int height) {
  return std::make_unique<MemoryScreen>(width, height);
}

bool HasGameScreen() {
  return currentScreen != nullptr;
}

// The reference holds as long as that screen is open, so it should not be kept.
Screen& GameScreen() {
  if (!currentScreen) throw std::logic_error("No screen is open.");
  return *currentScreen;
}

}  // namespace engine
