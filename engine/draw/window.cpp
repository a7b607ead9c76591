#include "engine/draw/window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/draw/camera.h"

namespace engine {

namespace {

Screen* currentScreen = nullptr;

class BaseScreen : public Screen {
 public:
  BaseScreen(int width, int height) {
    width_ = std::max(width, 1), height_ = std::max(height, 1);
    currentScreen = this;
  }
  ~BaseScreen() override {
    if (currentScreen == this) currentScreen = nullptr;
  }
  std::shared_ptr<Texture> Capture() override {
    auto picture = std::make_shared<Texture>(width_, height_, "Screen");
    auto painter = PaintInto(*picture);
    painter->Clear({0, 0, 0, 1});
    DrawCameras(*painter);
    return picture;
  }
};

class MemoryScreen final : public BaseScreen {
 public:
  using BaseScreen::BaseScreen;
  void SetResolution(int width, int height) override { width_ = std::max(width, 1), height_ = std::max(height, 1); }
  std::vector<WindowEvent> TakeEvents() override { return {}; }
  void Draw() override { drawn_ = BaseScreen::Capture(); }
  std::shared_ptr<Texture> Capture() override { return drawn_ ? drawn_ : BaseScreen::Capture(); }

 private:
  std::shared_ptr<Texture> drawn_;
};

// --- A graphics card through SDL

int liveRenderer = 0;  // number of the renderer whose textures may still be freed

struct CardCopy final : Texture::Companion {
  SDL_Texture* texture = nullptr;
  unsigned version = 0;
  int renderer = 0;
  ~CardCopy() override {
    if (texture && renderer == liveRenderer) SDL_DestroyTexture(texture);
  }
};

SDL_BlendMode ToSdl(Blend blend) {
  static const SDL_BlendMode NORMAL =
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
  static const SDL_BlendMode ADDITIVE =
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ZERO,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD);
  return blend == Blend::NORMAL ? NORMAL : ADDITIVE;
}

class CardPainter final : public Painter {
 public:
  CardPainter(SDL_Renderer* renderer, int width, int height) : renderer_(renderer), width_(width), height_(height) {
    SetClip({0, 0, static_cast<float>(width), static_cast<float>(height)});
  }
  ~CardPainter() override { SDL_RenderSetClipRect(renderer_, nullptr); }
  int Width() const override { return width_; }
  int Height() const override { return height_; }

  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
            Blend blend) override {
    if (vertices.empty() || triangles.empty() || clip_.IsEmpty()) return;
    SDL_Texture* copy = texture ? CopyOf(*texture) : nullptr;
    if (copy) SDL_SetTextureBlendMode(copy, ToSdl(blend));
    SDL_SetRenderDrawBlendMode(renderer_, ToSdl(blend));
    const Vertex* first = vertices.data();
    constexpr int STRIDE = sizeof(Vertex);
    SDL_RenderGeometryRaw(renderer_, copy, &first->x, STRIDE, reinterpret_cast<const SDL_Color*>(&first->tint), STRIDE,
                          &first->u, STRIDE, static_cast<int>(vertices.size()), triangles.data(),
                          static_cast<int>(triangles.size()), sizeof(uint16_t));
  }

  void Clear(const Color& color) override {
    Pixel pixel = ToPixel(color);
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer_, pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255,
                           static_cast<Uint8>(pixel >> 24));
    SDL_FRect area{clip_.x, clip_.y, clip_.width, clip_.height};
    SDL_RenderFillRectF(renderer_, &area);
  }

 private:
  void ClipChanged() override {
    int x = static_cast<int>(std::lround(clip_.x)), y = static_cast<int>(std::lround(clip_.y));
    // SDL takes an empty rectangle for none at all.
    SDL_Rect area{x, y, std::max(static_cast<int>(std::lround(clip_.Right())) - x, 1),
                  std::max(static_cast<int>(std::lround(clip_.Bottom())) - y, 1)};
    SDL_RenderSetClipRect(renderer_, &area);
  }

  SDL_Texture* CopyOf(const Texture& texture) {
    auto* copy = static_cast<CardCopy*>(texture.deviceCopy.get());
    if (!copy || copy->renderer != liveRenderer) {
      auto made = std::make_unique<CardCopy>();
      made->texture = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, texture.Width(),
                                        texture.Height());
      made->renderer = liveRenderer;
      made->version = texture.Version() - 1;
      if (made->texture) SDL_SetTextureScaleMode(made->texture, SDL_ScaleModeLinear);
      copy = made.get();
      texture.deviceCopy = std::move(made);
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

bool IsPaste(const SDL_Event& event) {
  const SDL_Keysym& key = event.key.keysym;
  return event.type == SDL_KEYDOWN && ((key.sym == SDLK_v && (key.mod & (KMOD_CTRL | KMOD_GUI))) ||
                                       (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT)));
}

// A text that is ours to free.
std::string Take(char* text) {
  const std::unique_ptr<char, decltype(&SDL_free)> owned(text, SDL_free);
  return text ? text : "";
}

class Window final : public BaseScreen {
 public:
  Window(const std::string& title, int width, int height) : BaseScreen(width, height) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // a click into another window is one on its button, too
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else a composition is cut after ten characters
    if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) != 0) Fail();
    // Without a display the library falls back to a window that nobody can see or close.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER")) {
      Close();
      throw std::runtime_error("No window can be opened: there is no display.");
    }
    SDL_Rect desktop{0, 0, width, height};
    SDL_GetDisplayUsableBounds(0, &desktop);
    float fit = std::min({1.0f, static_cast<float>(desktop.w) / static_cast<float>(width),
                          static_cast<float>(desktop.h) * 0.95f / static_cast<float>(height)});
    window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               static_cast<int>(static_cast<float>(width) * fit),
                               static_cast<int>(static_cast<float>(height) * fit),
                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window_) renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
    if (window_ && !renderer_) renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_SOFTWARE);
    if (!renderer_) {
      std::string reason = SDL_GetError();
      Close();
      throw std::runtime_error("No window can be opened: " + reason);
    }
    // What counts is whether it can blend our way: the user's settings may have chosen another than was asked for.
    hasCard_ = SDL_SetRenderDrawBlendMode(renderer_, ToSdl(Blend::NORMAL)) == 0;
    ++liveRenderer;
    SDL_StopTextInput();  // until a field asks for it
    SDL_RenderSetLogicalSize(renderer_, width_, height_);
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), &dpi_, nullptr, nullptr);
  }
  ~Window() override { Close(); }

  void SetResolution(int width, int height) override {
    width_ = std::max(width, 1), height_ = std::max(height, 1);
    SDL_RenderSetLogicalSize(renderer_, width_, height_);
  }

  void SetTextInput(bool isOn) override { isOn ? SDL_StartTextInput() : SDL_StopTextInput(); }

  std::vector<WindowEvent> TakeEvents() override {
    std::vector<WindowEvent> events;
    SDL_Event event;
    while (SDL_PollEvent(&event)) Translate(event, events);
    return events;
  }

  void Draw() override {
    if (SDL_GetWindowFlags(window_) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    if (hasCard_) {
      CardPainter painter(renderer_, width_, height_);
      painter.Clear({0, 0, 0, 1});
      DrawCameras(painter);
    } else {  // drawn in memory, which looks better and is quicker than SDL without a card
      auto picture = Capture();
      SDL_Texture* copy = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                            picture->Width(), picture->Height());
      SDL_UpdateTexture(copy, nullptr, picture->Pixels(), picture->Width() * static_cast<int>(sizeof(Pixel)));
      SDL_RenderCopy(renderer_, copy, nullptr, nullptr);
      SDL_DestroyTexture(copy);
    }
    SDL_RenderPresent(renderer_);
  }

 private:
  [[noreturn]] void Fail() { throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError()); }

  void Close() {
    if (renderer_) {
      ++liveRenderer;  // frees the textures with it
      SDL_DestroyRenderer(renderer_);
    }
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
  }

  void Translate(const SDL_Event& event, std::vector<WindowEvent>& events) {
    using Kind = WindowEvent::Kind;
    auto touch = [&](Kind kind, int64_t finger, float x, float y) { events.push_back({kind, finger, x, y, {}}); };
    auto finger = [&](Kind kind) {
      touch(kind, event.tfinger.fingerId + 1, event.tfinger.x * static_cast<float>(width_),
            event.tfinger.y * static_cast<float>(height_));
    };
    auto mouse = [&](Kind kind, int x, int y) { touch(kind, 0, static_cast<float>(x), static_cast<float>(y)); };
    switch (event.type) {
      case SDL_QUIT:
        events.push_back({Kind::CLOSED, 0, 0, 0, {}});
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_X1) {
          events.push_back({event.type == SDL_MOUSEBUTTONDOWN ? Kind::KEY_DOWN : Kind::KEY_UP, 0, 0, 0, "Escape"});
        }
        if (event.button.button != SDL_BUTTON_LEFT) break;
        isPressed_ = event.type == SDL_MOUSEBUTTONDOWN;
        mouse(isPressed_ ? Kind::TOUCH_BEGAN : Kind::TOUCH_ENDED, event.button.x, event.button.y);
        break;
      case SDL_MOUSEMOTION:
        mouse_ = {static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)};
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
        if (IsPaste(event))
          events.push_back({Kind::TEXT, 0, 0, 0, Take(SDL_GetClipboardText())});
        else if (!event.key.repeat || event.key.keysym.sym == SDLK_BACKSPACE)
          events.push_back({event.type == SDL_KEYDOWN ? Kind::KEY_DOWN : Kind::KEY_UP, 0, 0, 0,
                            SDL_GetKeyName(event.key.keysym.sym)});
        break;
      case SDL_TEXTINPUT:
        events.push_back({Kind::TEXT, 0, 0, 0, event.text.text});
        break;
      case SDL_TEXTEDITING:
        events.push_back({Kind::COMPOSING, 0, 0, 0, event.edit.text});
        break;
      case SDL_TEXTEDITING_EXT:
        events.push_back({Kind::COMPOSING, 0, 0, 0, Take(event.editExt.text)});
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) events.push_back({Kind::FOCUS_GAINED, 0, 0, 0, {}});
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) events.push_back({Kind::FOCUS_LOST, 0, 0, 0, {}});
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) events.push_back({Kind::RESIZED, 0, 0, 0, {}});
        break;
      default:
        break;
    }
  }

  SDL_Window* window_ = nullptr;
  SDL_Renderer* renderer_ = nullptr;
  Vector2 mouse_;
  bool hasCard_ = true, isPressed_ = false;
};

}  // namespace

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

Screen& GameScreen() {
  if (!currentScreen) throw std::logic_error("No screen is open.");
  return *currentScreen;
}

}  // namespace engine
