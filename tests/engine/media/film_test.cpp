// Films as they are really played, where the program has what that takes.
#ifdef HAVE_MPV
#include <gtest/gtest.h>
#include <httplib.h>
#include <openssl/x509.h>

#include <thread>

#include "engine/base/files.h"
#include "engine/base/png_writer.h"
#include "engine/draw/picture_size.h"
#include "engine/media/video_player.h"
#include "engine/run/frame_loop.h"
#include "engine/run/object.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace engine {
namespace {

// Nobody has signed it but itself.
struct Certificate {
  // Made anew for each test run, so no key has to be kept with the sources.
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* text = X509_new();

  Certificate() {
    // Valid from an hour ago until an hour from now, so its dates give no reason to refuse it.
    X509_gmtime_adj(X509_getm_notBefore(text), -3600);
    X509_gmtime_adj(X509_getm_notAfter(text), 3600);
    X509_NAME* name = X509_get_subject_name(text);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1,
                               0);
    X509_set_issuer_name(text, name);
    X509_set_pubkey(text, key);
    // Signing comes last because the signature covers all the fields set above.
    X509_sign(text, key, EVP_sha256());
  }
  // A copy would free the same key and certificate twice.
  Certificate(const Certificate&) = delete;
  ~Certificate() {
    X509_free(text);
    EVP_PKEY_free(key);
  }
};

// A web server with a film of one picture, and with a way to the same film on the disk.
class FilmServer {
 public:
  // server_ is declared before port_, so it is already set when the port is bound. Binding here,
  // ahead of the thread, lets Address give the right port at once.
  FilmServer(std::unique_ptr<httplib::Server> server, const std::string& film, const std::string& file)
      : server_(std::move(server)), port_(server_->bind_to_any_port("127.0.0.1")) {
    server_->Get("/film.mp4", [film](auto&, auto& answer) { answer.set_content(film, "video/mp4"); });
    server_->Get("/away.mp4", [file](auto&, auto& answer) { answer.set_redirect("file://" + file); });
    // Claims to be a video but is a playlist that names the file on the disk.
    server_->Get("/list.mp4", [file](auto&, auto& answer) { answer.set_content("#EXTM3U\n" + file, "video/mp4"); });
    thread_ = std::thread([this] { server_->listen_after_bind(); });
  }
  ~FilmServer() {
    // Without stop, listen_after_bind would not return and join would wait forever.
    server_->stop();
    thread_.join();
  }
  std::string Address(const std::string& film) const { return "://localhost:" + std::to_string(port_) + film; }

 private:
  std::unique_ptr<httplib::Server> server_;
  int port_;
  std::thread thread_;
};

class Films : public testing::Test {
 protected:
  // The temporary folder becomes the program's own, so that films written into it may be opened by
  // their path.
  Films() { SetDataDirectory(folder_.Path()); }
  ~Films() override { SetDataDirectory(""); }

  // A picture is a short film.
  std::string FileOf(int width, int height) const {
    WriteFile(folder_ / "film.png", PngWriter(width, height).File());
    return folder_ / "film.png";
  }

  // Plays the film until the player reports a first frame or an error, for at most 2000 frames.
  // Hearing neither is a failure of its own, so a refusal cannot be mistaken for silence.
  bool IsShown(const std::string& location) {
    VideoPlayer& player = SceneObject::Create("film").AddComponent<VideoPlayer>();
    std::optional<bool> isShown;
    player.AddListener([&](VideoPlayer&, VideoEvent event, const std::string&) {
      if (event == VideoEvent::FirstFrameReady || event == VideoEvent::Error)
        isShown = event == VideoEvent::FirstFrameReady;
    });
    player.OpenMedia(location, true);
    for (int frame = 0; frame < 2000 && !isShown; ++frame) loop_.Frame(0.01f);
    player.Object().Destroy();
    EXPECT_TRUE(isShown) << "Nothing was told of " << location;
    return isShown.value_or(false);
  }

 private:
  TemporaryDirectory folder_;
  FrameLoop loop_{1};
};

TEST_F(Films, ThatAreLargerThanAnyPictureAreRefused) {
  EXPECT_TRUE(IsShown(FileOf(64, 36)));
  // One too wide but 2 high, so it is the side that is refused and not the number of pixels.
  EXPECT_FALSE(IsShown(FileOf(LARGEST_SIDE + 1, 2)));
}

// As phones mark those for which they were held on their sides.
TEST_F(Films, ThatWereTurnedAreShown) {
  // The first five numbers of the track's matrix, each of 4 bytes with 16 behind the point. 1, 0,
  // 0, 0, 1 leaves the picture as it is, and 0, 1, 0, -1, 0 turns it by a quarter. The lengths are
  // given because the text holds zero bytes.
  constexpr std::string_view UPRIGHT("\0\1\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\1\0\0", 20),
      TURNED("\0\0\0\0\0\1\0\0\0\0\0\0\xff\xff\0\0\0\0\0\0", 20);
  std::string film = ReadFile(SourcePath("content/world/films/festival.mp4"));
  // The search starts at the track's header, since the film's header holds a matrix as well. Equal
  // length keeps all the sizes and offsets in the file valid.
  film.replace(film.find(UPRIGHT, film.find("tkhd")), TURNED.size(), TURNED);
  WriteFile(DataDirectory() + "/turned.mp4", film);
  EXPECT_TRUE(IsShown(DataDirectory() + "/turned.mp4"));
}

TEST_F(Films, ComeFromTheWebAndTheProgramsOwnFolderAlone) {
  const std::string file = FileOf(64, 36), film = ReadFile(file);
  const FilmServer plain(std::make_unique<httplib::Server>(), film, file);
  EXPECT_TRUE(IsShown("http" + plain.Address("/film.mp4")));
  // The file lies in the program's own folder and could be opened directly. It is refused here
  // because the web leads to it.
  EXPECT_FALSE(IsShown("http" + plain.Address("/away.mp4")));
  EXPECT_FALSE(IsShown("http" + plain.Address("/list.mp4")));
  for (const std::string& other :
       std::vector<std::string>{"file://" + file, "av://lavfi:testsrc", "mf://" + file, DataDirectory() + "/../x.png"})
    EXPECT_FALSE(IsFilmAddress(other)) << other;

  // Declared before the server that uses it, so it is freed after it.
  const Certificate certificate;
  const FilmServer secure(std::make_unique<httplib::SSLServer>(certificate.text, certificate.key), film, file);
  // The same film was shown over http, so what is refused here is the certificate.
  EXPECT_FALSE(IsShown("https" + secure.Address("/film.mp4")));
}

}  // namespace
}  // namespace engine
#endif
