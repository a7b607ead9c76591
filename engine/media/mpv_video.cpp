// Films by libmpv, drawn into a picture in memory.
#ifdef HAVE_MPV
#include <dlfcn.h>
#include <locale.h>
#include <mpv/client.h>
#include <mpv/render.h>

#include <algorithm>
#include <chrono>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/draw/picture_size.h"
#include "engine/draw/texture.h"
#include "engine/media/audio_output.h"
#include "engine/media/video_player.h"
#include "engine/run/workers.h"

namespace engine {
namespace {

// It brings a hundred others along, for which every start of the program would wait. So the first film loads it.
struct LoadedLibrary {
  // The upper 16 bits of the version are its major number, which names the library that fits the
  // declarations used here: version 2 gives libmpv.so.2.
  void* library = dlopen(("libmpv.so." + std::to_string(MPV_CLIENT_API_VERSION >> 16)).c_str(), RTLD_NOW);

  template <class Function>
  Function Find(const char* name) {
    void* found = library ? dlsym(library, name) : nullptr;
    // Either the library or the function was not found; dlerror tells of whichever failed.
    if (!found) throw std::runtime_error(std::string("The film player cannot be loaded: ") + dlerror());
    return reinterpret_cast<Function>(found);
  }
// Each use declares a member with the exact type of the C function and fills it while the struct
// is made. The library must stay the first member, because members are initialised in order.
#define FUNCTION(name) decltype(&mpv_##name) name = Find<decltype(&mpv_##name)>("mpv_" #name)
  FUNCTION(command_async);
  FUNCTION(create);
  FUNCTION(error_string);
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
  // The first call loads it, and only once even if several threads come together. When a function
  // is not found, the exception leaves it unmade and the next call tries again.
  static LoadedLibrary loaded;
  return loaded;
}

// The library insists on plain numbers while it starts.
class PlainNumbers {
 public:
  // This changes the locale of the calling thread alone, so the others keep theirs.
  PlainNumbers() : numbers_(newlocale(LC_NUMERIC_MASK, "C", nullptr)), before_(uselocale(numbers_)) {}
  ~PlainNumbers() {
    // The old locale returns first, because one that is in use must not be freed.
    uselocale(before_);
    freelocale(numbers_);
  }

 private:
  // The order matters: numbers_ must exist before the second member's initialiser puts it to use.
  locale_t numbers_, before_;
};

// Starting and ending one takes so long that a worker does it.
struct OpenFilm {
  mpv_handle* player;
  mpv_render_context* renderer = nullptr;

  OpenFilm(const std::string& location, bool isHeard) {
    if (!IsFilmAddress(location)) throw std::runtime_error("No film may have this address.");
    const PlainNumbers plainNumbers;
    // This limit holds inside the decoder; Draw checks the size once more before it makes a
    // texture.
    const std::string limits = "max_pixels=" + std::to_string(MOST_PIXELS);
    player = Library().create();
    if (!player) throw std::runtime_error("The film player did not start.");
    // These must be set before the player is initialised. It starts paused and waits for
    // SetPlaying. With keep-open a film stays loaded at its end, so it can be rewound, and the end
    // shows as the property eof-reached.
    for (const auto& [name, value] :
         std::initializer_list<std::pair<const char*, const char*>>{{"vo", "libmpv"},
                                                                    {"ao", isHeard ? "" : "null"},
                                                                    {"pause", "yes"},
                                                                    {"keep-open", "yes"},
                                                                    {"ytdl", "no"},
                                                                    {"config", "no"},
                                                                    {"load-scripts", "no"},
                                                                    {"idle", "yes"},
                                                                    {"tls-verify", "yes"},
                                                                    {"video-rotate", "no"},  // the renderer would abort
                                                                    {"demuxer", "lavf"},  // no lists of other addresses
                                                                    {"vd-lavc-o", limits.c_str()},
                                                                    {"audio-client-name", "game"}}) {
      Library().set_option_string(player, name, value);
    }
    mpv_render_param parameters[] = {{MPV_RENDER_PARAM_API_TYPE, const_cast<char*>(MPV_RENDER_API_TYPE_SW)}, {}};
    if (Library().initialize(player) < 0 || Library().render_context_create(&renderer, player, parameters) < 0) {
      // No destructor runs when a constructor throws, so the player is ended by hand.
      Library().terminate_destroy(player);
      throw std::runtime_error("The film player did not start.");
    }
    // Changes of these three arrive as events, which Take reads, so nobody has to ask for them.
    Library().observe_property(player, 0, "eof-reached", MPV_FORMAT_FLAG);
    Library().observe_property(player, 0, "dwidth", MPV_FORMAT_INT64);
    Library().observe_property(player, 0, "dheight", MPV_FORMAT_INT64);
    const char* command[] = {"loadfile", location.c_str(), nullptr};
    Library().command_async(player, 0, command);
  }
  OpenFilm(const OpenFilm&) = delete;
  ~OpenFilm() {
    // The library demands that the renderer goes before its player.
    Library().render_context_free(renderer);
    Library().terminate_destroy(player);
  }
};

// It asks the player for nothing: an answer could take until the next picture is due, and the program would stand
// still.
class MpvVideo final : public VideoDecoder {
 public:
  explicit MpvVideo(const std::string& location)
      : opening_(GameWorkers().Compute([location, isHeard = GameAudio() && GameAudio()->HasDevice()] {
          return std::make_shared<OpenFilm>(location, isHeard);
        })) {}

  ~MpvVideo() override {
    // The worker may come to the film only later, and until then it would still be heard.
    SetPlaying(false);
    // The film moves into the job and is let go there, so that ending it does not hold up this
    // thread.
    if (film_) GameWorkers().Run([film = std::move(film_)]() mutable { film = nullptr; });
  }

  void SetPlaying(bool isPlaying) override {
    // Kept even while the film is still opening; Begin passes it on, and the volume too.
    isPlaying_ = isPlaying;
    int isPaused = !isPlaying;
    if (film_) Library().set_property_async(film_->player, 0, "pause", MPV_FORMAT_FLAG, &isPaused);
  }
  void Rewind() override {
    const char* command[] = {"seek", "0", "absolute", nullptr};
    if (film_) Library().command_async(film_->player, 0, command);
  }
  void SetVolume(float volume) override {
    volume_ = volume;
    double percent = volume * 100.0;
    if (film_) Library().set_property_async(film_->player, 0, "volume", MPV_FORMAT_DOUBLE, &percent);
  }

  // Meant for each frame: it takes over a film that has opened, empties the queue of events and
  // draws if something is new. The last picture is returned even when nothing has changed.
  std::shared_ptr<Texture> Update(float seconds, const Report& report) override {
    KeepPace(seconds);
    if (opening_.IsDone()) Begin(report);
    if (!film_) return nullptr;
    while (true) {
      // A timeout of 0 returns at once, with MPV_EVENT_NONE when the queue is empty. An event is
      // valid only until the next call, so Take must use it right away.
      const mpv_event* event = Library().wait_event(film_->player, 0);
      if (event->event_id == MPV_EVENT_NONE) break;
      Take(*event, report);
    }
    // The renderer may announce a picture before the size is known, so the news is kept until Draw
    // has run.
    if (Library().render_context_update(film_->renderer) & MPV_RENDER_UPDATE_FRAME) isPictureDue_ = true;
    if (isPictureDue_ && width_ > 0 && height_ > 0) Draw(report);
    return picture_;
  }

 private:
  using Clock = std::chrono::steady_clock;

  void Begin(const Report& report) {
    const auto opened = std::exchange(opening_, {}).Operation();
    try {
      opened->ThrowIfFailed();
      film_ = *opened->value;
      SetVolume(volume_);
      SetPlaying(isPlaying_);
    } catch (const std::exception& error) {
      report(VideoEvent::Error, error.what());
    }
  }

  // A film loads and plays by the clock on the wall. Where nobody watches, frames follow each other faster than that.
  void KeepPace(float seconds) {
    const std::chrono::duration<double> frame(seconds);
    told_ += frame;
    // If the frames have told 2.0 seconds and only 1.9 have passed, 0.1 is left to wait, but never
    // more than one frame's length at a time. A program that lags behind gets a negative number
    // and does not wait.
    std::this_thread::sleep_for(std::min<std::chrono::duration<double>>(told_ - (Clock::now() - start_), frame));
  }

  void Take(const mpv_event& event, const Report& report) {
    if (event.event_id == MPV_EVENT_FILE_LOADED) {
      report(VideoEvent::ReadyToPlay, "");
    } else if (event.event_id == MPV_EVENT_END_FILE) {
      const auto& end = *static_cast<const mpv_event_end_file*>(event.data);
      if (end.reason == MPV_END_FILE_REASON_ERROR) report(VideoEvent::Error, Library().error_string(end.error));
    } else if (event.event_id == MPV_EVENT_PROPERTY_CHANGE) {
      const auto& property = *static_cast<const mpv_event_property*>(event.data);
      // The two sizes are observed as whole numbers and the end as a flag, so the format tells
      // them apart. A property without a value has neither format and is passed over.
      if (property.format == MPV_FORMAT_INT64) {
        (std::string_view(property.name) == "dwidth" ? width_ : height_) = *static_cast<int64_t*>(property.data);
        // A new size calls for a new drawing even if no further picture comes, as in a paused
        // film.
        isPictureDue_ = true;
      } else if (property.format == MPV_FORMAT_FLAG && *static_cast<int*>(property.data)) {
        report(VideoEvent::FinishedPlaying, "");
      }
    }
  }

  void Draw(const Report& report) {
    // Cleared before the work, so a drawing that fails is not tried again until something new
    // arrives.
    isPictureDue_ = false;
    if (!IsBelievableSize(width_, height_)) {
      report(VideoEvent::Error, "The film is too large.");
      // With a size of 0 Update no longer comes here, so the error is reported once and not in
      // each frame.
      width_ = height_ = 0;  // until it has another size
      return;
    }
    const bool isFirst = !picture_;
    // A texture keeps its size, so a film that changes its own gets a new one, which Update then
    // returns.
    if (isFirst || picture_->Width() != width_ || picture_->Height() != height_) {
      picture_ = std::make_shared<Texture>(width_, height_, "video");
    }
    int size[] = {static_cast<int>(width_), static_cast<int>(height_)};
    // Otherwise the library would block until the picture's time has come, and the frame with it.
    int waitsUntilDue = 0;
    // The bytes from one row to the next: rgb0 takes four for a pixel, so a row of 1920 has 7680.
    size_t stride = width_ * sizeof(Pixel);
    mpv_render_param parameters[] = {{MPV_RENDER_PARAM_SW_SIZE, size},
                                     {MPV_RENDER_PARAM_SW_FORMAT, const_cast<char*>("rgb0")},
                                     {MPV_RENDER_PARAM_SW_STRIDE, &stride},
                                     {MPV_RENDER_PARAM_SW_POINTER, picture_->Pixels()},
                                     {MPV_RENDER_PARAM_BLOCK_FOR_TARGET_TIME, &waitsUntilDue},
                                     {}};
    if (Library().render_context_render(film_->renderer, parameters) < 0) return;
    // The format leaves the fourth byte without a meaning. It is the opacity here, so it is filled
    // to make the picture solid.
    for (int64_t i = 0; i < width_ * height_; ++i) picture_->Pixels()[i] |= 0xff000000u;
    picture_->Changed();
    if (isFirst) report(VideoEvent::FirstFrameReady, "");
  }

  Task<std::shared_ptr<OpenFilm>> opening_;
  std::shared_ptr<OpenFilm> film_;  // null until it is open
  bool isPlaying_ = false;
  float volume_ = 1;
  int64_t width_ = 0, height_ = 0;
  bool isPictureDue_ = false;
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
