// Films by libmpv, drawn into a picture in memory.
#ifdef HAVE_MPV
#include <dlfcn.h>
#include <locale.h>
#include <mpv/client.h>
#include <mpv/render.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/draw/texture.h"
#include "engine/media/audio_output.h"
#include "engine/media/video_player.h"

namespace engine {
namespace {

// It brings a hundred others along, for which every start of the program would wait. So the first film loads it.
struct LoadedLibrary {
  void* library = dlopen(("libmpv.so." + std::to_string(MPV_CLIENT_API_VERSION >> 16)).c_str(), RTLD_NOW);

  template <class Function>
  Function Find(const char* name) {
    void* found = library ? dlsym(library, name) : nullptr;
    if (!found) throw std::runtime_error(std::string("The film player cannot be loaded: ") + dlerror());
    return reinterpret_cast<Function>(found);
  }
#define FUNCTION(name) decltype(&mpv_##name) name = Find<decltype(&mpv_##name)>("mpv_" #name)
  FUNCTION(command_async);
  FUNCTION(create);
  FUNCTION(error_string);
  FUNCTION(get_property);
  FUNCTION(initialize);
  FUNCTION(observe_property);
  FUNCTION(render_context_create);
  FUNCTION(render_context_free);
  FUNCTION(render_context_render);
  FUNCTION(render_context_update);
  FUNCTION(set_option_string);
  FUNCTION(set_property_async);
  FUNCTION(terminate_destroy);
  FUNCTION(wait_event);
#undef FUNCTION
};

LoadedLibrary& Library() {
  static LoadedLibrary loaded;
  return loaded;
}

// The library insists on plain numbers while it starts.
class PlainNumbers {
 public:
  PlainNumbers() : numbers_(newlocale(LC_NUMERIC_MASK, "C", nullptr)), before_(uselocale(numbers_)) {}
  ~PlainNumbers() {
    uselocale(before_);
    freelocale(numbers_);
  }

 private:
  locale_t numbers_, before_;
};

class MpvVideo final : public VideoDecoder {
 public:
  explicit MpvVideo(const std::string& location) {
    const PlainNumbers plainNumbers;
    const bool isHeard = GameAudio() && GameAudio()->HasDevice();
    player_ = Library().create();
    if (!player_) throw std::runtime_error("The film player did not start.");
    for (const auto& [name, value] :
         std::initializer_list<std::pair<const char*, const char*>>{{"vo", "libmpv"},
                                                                    {"ao", isHeard ? "" : "null"},
                                                                    {"pause", "yes"},
                                                                    {"keep-open", "yes"},
                                                                    {"ytdl", "no"},
                                                                    {"config", "no"},
                                                                    {"load-scripts", "no"},
                                                                    {"idle", "yes"},
                                                                    {"audio-client-name", "game"}}) {
      Library().set_option_string(player_, name, value);
    }
    mpv_render_param parameters[] = {{MPV_RENDER_PARAM_API_TYPE, const_cast<char*>(MPV_RENDER_API_TYPE_SW)}, {}};
    if (Library().initialize(player_) < 0 || Library().render_context_create(&renderer_, player_, parameters) < 0) {
      Library().terminate_destroy(player_);
      throw std::runtime_error("The film player did not start.");
    }
    Library().observe_property(player_, 0, "eof-reached", MPV_FORMAT_FLAG);
    const char* command[] = {"loadfile", location.c_str(), nullptr};
    Library().command_async(player_, 0, command);
  }

  ~MpvVideo() override {
    Library().render_context_free(renderer_);
    Library().terminate_destroy(player_);
  }

  void SetPlaying(bool isPlaying) override { SetFlag("pause", !isPlaying); }
  void Rewind() override {
    const char* command[] = {"seek", "0", "absolute", nullptr};
    Library().command_async(player_, 0, command);
  }
  void SetVolume(float volume) override {
    double percent = volume * 100.0;
    Library().set_property_async(player_, 0, "volume", MPV_FORMAT_DOUBLE, &percent);
  }

  std::shared_ptr<Texture> Update(float seconds, const Report& report) override {
    KeepPace(seconds);
    while (true) {
      const mpv_event* event = Library().wait_event(player_, 0);
      if (event->event_id == MPV_EVENT_NONE) break;
      Take(*event, report);
    }
    if (Library().render_context_update(renderer_) & MPV_RENDER_UPDATE_FRAME) Draw(report);
    return picture_;
  }

 private:
  using Clock = std::chrono::steady_clock;

  // A film loads and plays by the clock on the wall. Where nobody watches, frames follow each other faster than that.
  void KeepPace(float seconds) {
    const std::chrono::duration<double> frame(seconds);
    told_ += frame;
    std::this_thread::sleep_for(std::min<std::chrono::duration<double>>(told_ - (Clock::now() - start_), frame));
  }

  void SetFlag(const char* name, bool value) {
    int flag = value;
    Library().set_property_async(player_, 0, name, MPV_FORMAT_FLAG, &flag);
  }

  void Take(const mpv_event& event, const Report& report) {
    if (event.event_id == MPV_EVENT_FILE_LOADED) {
      report(VideoEvent::ReadyToPlay, "");
    } else if (event.event_id == MPV_EVENT_END_FILE) {
      const auto& end = *static_cast<const mpv_event_end_file*>(event.data);
      if (end.reason == MPV_END_FILE_REASON_ERROR) report(VideoEvent::Error, Library().error_string(end.error));
    } else if (event.event_id == MPV_EVENT_PROPERTY_CHANGE) {
      const auto& property = *static_cast<const mpv_event_property*>(event.data);
      if (property.format == MPV_FORMAT_FLAG && *static_cast<int*>(property.data)) {
        report(VideoEvent::FinishedPlaying, "");
      }
    }
  }

  void Draw(const Report& report) {
    int64_t width = 0, height = 0;
    Library().get_property(player_, "dwidth", MPV_FORMAT_INT64, &width);
    Library().get_property(player_, "dheight", MPV_FORMAT_INT64, &height);
    if (width <= 0 || height <= 0) return;
    const bool isFirst = !picture_;
    if (isFirst || picture_->Width() != width || picture_->Height() != height) {
      picture_ = std::make_shared<Texture>(width, height, "video");
    }
    int size[] = {static_cast<int>(width), static_cast<int>(height)};
    size_t stride = width * sizeof(Pixel);
    mpv_render_param parameters[] = {{MPV_RENDER_PARAM_SW_SIZE, size},
                                     {MPV_RENDER_PARAM_SW_FORMAT, const_cast<char*>("rgb0")},
                                     {MPV_RENDER_PARAM_SW_STRIDE, &stride},
                                     {MPV_RENDER_PARAM_SW_POINTER, picture_->Pixels()},
                                     {}};
    if (Library().render_context_render(renderer_, parameters) < 0) return;
    for (int64_t i = 0; i < width * height; ++i) picture_->Pixels()[i] |= 0xff000000u;
    picture_->Changed();
    if (isFirst) report(VideoEvent::FirstFrameReady, "");
  }

  mpv_handle* player_;
  mpv_render_context* renderer_ = nullptr;
  std::shared_ptr<Texture> picture_;
  const Clock::time_point start_ = Clock::now();
  std::chrono::duration<double> told_{};  // since then, as the frames count it
};

}  // namespace

std::unique_ptr<VideoDecoder> OpenVideo(const std::string& location) {
  return std::make_unique<MpvVideo>(location);
}

}  // namespace engine
#endif
