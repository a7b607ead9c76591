// Films by libmpv, drawn into a picture in memory.
#ifdef HAVE_MPV
#include <locale.h>
#include <mpv/client.h>
#include <mpv/render.h>

#include "engine/draw/texture.h"
#include "engine/media/video_player.h"

namespace engine {
namespace {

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
    player_ = mpv_create();
    if (!player_) throw std::runtime_error("The film player did not start.");
    for (const auto& [name, value] :
         std::initializer_list<std::pair<const char*, const char*>>{{"vo", "libmpv"},
                                                                    {"pause", "yes"},
                                                                    {"keep-open", "yes"},
                                                                    {"ytdl", "no"},
                                                                    {"config", "no"},
                                                                    {"load-scripts", "no"},
                                                                    {"idle", "yes"},
                                                                    {"audio-client-name", "game"}}) {
      mpv_set_option_string(player_, name, value);
    }
    mpv_render_param parameters[] = {{MPV_RENDER_PARAM_API_TYPE, const_cast<char*>(MPV_RENDER_API_TYPE_SW)}, {}};
    if (mpv_initialize(player_) < 0 || mpv_render_context_create(&renderer_, player_, parameters) < 0) {
      mpv_terminate_destroy(player_);
      throw std::runtime_error("The film player did not start.");
    }
    mpv_observe_property(player_, 0, "eof-reached", MPV_FORMAT_FLAG);
    const char* command[] = {"loadfile", location.c_str(), nullptr};
    mpv_command_async(player_, 0, command);
  }

  ~MpvVideo() override {
    mpv_render_context_free(renderer_);
    mpv_terminate_destroy(player_);
  }

  void SetPlaying(bool isPlaying) override { SetFlag("pause", !isPlaying); }
  void Rewind() override {
    const char* command[] = {"seek", "0", "absolute", nullptr};
    mpv_command_async(player_, 0, command);
  }
  void SetVolume(float volume) override {
    double percent = volume * 100.0;
    mpv_set_property_async(player_, 0, "volume", MPV_FORMAT_DOUBLE, &percent);
  }

  std::shared_ptr<Texture> Update(float, const Report& report) override {
    while (true) {
      const mpv_event* event = mpv_wait_event(player_, 0);
      if (event->event_id == MPV_EVENT_NONE) break;
      Take(*event, report);
    }
    if (mpv_render_context_update(renderer_) & MPV_RENDER_UPDATE_FRAME) Draw(report);
    return picture_;
  }

 private:
  void SetFlag(const char* name, bool value) {
    int flag = value;
    mpv_set_property_async(player_, 0, name, MPV_FORMAT_FLAG, &flag);
  }

  void Take(const mpv_event& event, const Report& report) {
    if (event.event_id == MPV_EVENT_FILE_LOADED) {
      report(VideoEvent::ReadyToPlay, "");
    } else if (event.event_id == MPV_EVENT_END_FILE) {
      const auto& end = *static_cast<const mpv_event_end_file*>(event.data);
      if (end.reason == MPV_END_FILE_REASON_ERROR) report(VideoEvent::Error, mpv_error_string(end.error));
    } else if (event.event_id == MPV_EVENT_PROPERTY_CHANGE) {
      const auto& property = *static_cast<const mpv_event_property*>(event.data);
      if (property.format == MPV_FORMAT_FLAG && *static_cast<int*>(property.data)) {
        report(VideoEvent::FinishedPlaying, "");
      }
    }
  }

  void Draw(const Report& report) {
    int64_t width = 0, height = 0;
    mpv_get_property(player_, "dwidth", MPV_FORMAT_INT64, &width);
    mpv_get_property(player_, "dheight", MPV_FORMAT_INT64, &height);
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
    if (mpv_render_context_render(renderer_, parameters) < 0) return;
    for (int64_t i = 0; i < width * height; ++i) picture_->Pixels()[i] |= 0xff000000u;
    picture_->Changed();
    if (isFirst) report(VideoEvent::FirstFrameReady, "");
  }

  mpv_handle* player_;
  mpv_render_context* renderer_ = nullptr;
  std::shared_ptr<Texture> picture_;
};

}  // namespace

std::unique_ptr<VideoDecoder> OpenVideo(const std::string& location) {
  return std::make_unique<MpvVideo>(location);
}

}  // namespace engine
#endif
