/*
 * Runs each further person in a copy of this executable and talks to it over a socket pair. Tell
 * sends one order and then listens until the answer is done or failed. Each frame reported in
 * between makes the first player follow and every other running guest run a frame, before the
 * reporter may go on. FollowOrders is the other end: it carries out orders in the started process
 * and stops at each frame until it is answered. Neither end sends again before it has been
 * answered, except to a guest that is about to be killed.
 */
#include "tools/drive/company.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <optional>
#include <sstream>
#include <utility>

#include "engine/base/number_text.h"
#include "standin/world.h"
#include "tools/drive/audit.h"
#include "tools/drive/script.h"

namespace drive {
namespace {

// A message is one packet, and its first letter says what it is. A frame and a line are answered with done or failed.
constexpr char FRAME = 'f', LINE = 'l', DONE = 'd', FAILED = 'x';
// Both ends keep to this. Say cuts the text to 32767 bytes because the kind takes the first one,
// so the buffer of Hear holds any packet whole; recv would drop what is too long for it.
constexpr std::size_t LONGEST_MESSAGE = 32 << 10;
constexpr int LONGEST_LAST_FRAME = 2000;  // microseconds

void Say(int socket, char kind, const std::string& text = {}) {
  const std::string message = kind + text.substr(0, LONGEST_MESSAGE - 1);
  send(socket, message.data(), message.size(), MSG_NOSIGNAL);  // who is gone is missed when he should answer
}

// Empty when the other end is closed or recv fails. A packet has at least its kind, so a size of 0
// cannot be a message.
std::optional<std::string> Hear(int socket) {
  char message[LONGEST_MESSAGE];
  const ssize_t size = recv(socket, message, sizeof message, 0);
  return size > 0 ? std::optional(std::string(message, size)) : std::nullopt;
}

// A closed line counts as spoken, too, since poll then returns at once; the Hear that follows
// finds it empty.
bool HasSpoken(int socket) {
  constexpr int PATIENCE = 2;  // milliseconds
  pollfd line{socket, POLLIN, 0};
  return poll(&line, 1, PATIENCE) != 0;
}

// Thrown by Listen and caught by KillAt, to leave whatever lines are running. It is no
// std::exception, so a handler for those lets it pass.
struct Killed {};

}  // namespace

class Company::Guest {
 public:
  Guest(std::string called, std::vector<std::string> arguments)
      : name(std::move(called)), arguments_(std::move(arguments)) {}
  ~Guest() { Kill(); }

  void Start() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends) != 0) throw Failure("There is no line to " + name + ".");
    // Our end must not be inherited by any guest: whoever held a copy would keep the line open,
    // and the guest at its other end would not notice that this process is gone.
    fcntl(socket = ends[0], F_SETFD, FD_CLOEXEC);
    std::vector<std::string> words = {"drive", "--follow", engine::NumberText(ends[1])};
    words.insert(words.end(), arguments_.begin(), arguments_.end());
    std::vector<char*> pointers;
    for (std::string& word : words) pointers.push_back(word.data());
    pointers.push_back(nullptr);
    const int error = posix_spawn(&process_, "/proc/self/exe", nullptr, nullptr, pointers.data(), environ);
    // The guest has his own copy. While ours stayed open, Hear would wait for ever on a guest that
    // has died.
    close(ends[1]);
    if (error != 0) throw Failure("The program of " + name + " does not start.");
  }

  bool IsRunning() const { return process_ != 0; }

  void Kill() {
    if (IsRunning()) kill(process_, SIGKILL);
    End();
  }

  // The shutdown comes before the wait: it ends the Hear on which an idle guest sits, so that he
  // leaves FollowOrders and waitpid can return. The status is 0 only for an exit with code 0, not
  // after a signal.
  bool End() {  // whether it went well
    int status = 0;
    if (!IsRunning()) return true;
    shutdown(socket, SHUT_RDWR);
    waitpid(std::exchange(process_, 0), &status, 0);
    close(socket);
    return status == 0;
  }

  const std::string name;
  int socket = -1;
  int framesToLive = 0;  // 0: without end

 private:
  const std::vector<std::string> arguments_;
  pid_t process_ = 0;
};

Company::Company(Player& first, std::string pictures, std::vector<std::string> arguments)
    : first_(first), pictures_(std::move(pictures)), arguments_(std::move(arguments)) {}

Company::~Company() {
  first_.keepStep = nullptr;
}

void Company::RunLine(const std::string& line) {
  std::string command, name;
  std::istringstream words(line);
  words >> command >> name;
  if (command == "as") return Become(name);
  if (command == "kill") {
    if (!current_) throw Failure("The first program holds the stand-in: only another one can be killed.");
    // With "kill after 3 LINE" he is told LINE, and Tell returns once his third frame is answered.
    // If the line is done sooner, he is killed at its end.
    if (name == "after" && words >> current_->framesToLive && std::getline(words, name)) Tell(*current_, LINE + name);
    current_->framesToLive = 0;
    return current_->Kill();
  }
  if (!current_ || IsAboutTheWorld(command)) return drive::RunLine(first_, line, pictures_);
  // A dead program cannot be told anything, so it is started here with its old arguments; one that
  // runs gets the line like any other.
  if (command == "restart" && !current_->IsRunning()) return current_->Start();
  if (!command.empty() && !command.starts_with('#')) Tell(*current_, LINE + line);
}

void Company::KillAt(const std::string& path, const std::function<void()>& lines) {
  if (!current_) throw Failure("The first program holds the stand-in: only another one can be killed.");
  // As the servers' time stands still while somebody waits for it, this answer never arrives.
  first_.Game().World()->Order("late " + path + " 1");
  lastRequest_ = path;
  try {
    lines();
  } catch (const Killed&) {
    return;
  }
  throw Failure("Nobody has asked for " + path + ".");
}

// What he says next. Who is to be killed says nothing while he waits for his last answer; others are left alone.
std::optional<std::string> Company::Listen(Guest& guest) {
  // Each turn waits a moment for a word from him, then asks whether the delay ordered in KillAt is
  // still to come. Once it is not and he is still silent, he is killed. The path is cleared first,
  // which ends the watch.
  while (!lastRequest_.empty() && &guest == current_ && !HasSpoken(guest.socket)) {
    if (first_.Game().World()->WillBeLate(lastRequest_)) continue;
    lastRequest_.clear();
    guest.Kill();
    throw Killed();
  }
  return Hear(guest.socket);
}

void Company::Become(const std::string& name) {
  current_ = nullptr;
  if (name == "first") return;
  std::unique_ptr<Guest>& guest = guests_[name];
  if (!guest) {
    std::vector<std::string> arguments = arguments_;
    const std::string& folder = first_.Options().dataFolder;
    // The guest's empty place is already in the map and counts: if the first has the seed 40, the
    // first guest gets 41 and the second 42.
    const std::string seed = engine::NumberText(*first_.Options().seed + guests_.size());
    arguments.insert(arguments.end(),
                     {"--data", folder + "/" + name, "--server", first_.ServerFolder(), "--seed", seed});
    guest = std::make_unique<Guest>(name, std::move(arguments));
    guest->Start();
    first_.keepStep = [this] { KeepStep(nullptr); };
  }
  current_ = guest.get();
}

void Company::Tell(Guest& guest, const std::string& order) {
  if (!guest.IsRunning()) throw Failure("The program of " + guest.name + " does not run.");
  // The guest writes to the same output, so what is buffered here must go out before he prints.
  std::fflush(stdout);
  Say(guest.socket, order[0], order.substr(1));
  for (;;) {
    const std::optional<std::string> answer = Listen(guest);
    if (!answer) throw Failure("The program of " + guest.name + " has crashed.");
    if (answer->starts_with(DONE)) return;
    if (answer->starts_with(FAILED)) throw Failure(guest.name + ": " + answer->substr(1));
    first_.Follow();
    KeepStep(&guest);
    Say(guest.socket, DONE);
    // Returns without hearing the end of the order, 0 to 1999 microseconds into his next frame, so
    // that the kill strikes at a random point of it. Only RunLine sets this count, and it kills
    // him right after.
    if (guest.framesToLive > 0 && --guest.framesToLive == 0) return void(usleep(std::rand() % LONGEST_LAST_FRAME));
  }
}

void Company::KeepStep(const Guest* except) {
  for (const auto& [name, guest] : guests_) {
    if (guest.get() != except && guest->IsRunning()) Tell(*guest, {FRAME});
  }
}

void Company::Part() {
  AuditAtTheEnd(first_);
  // All are told to end before any line is shut, because Tell may still have to keep the others in
  // step. Who was killed is passed over, and End is true for him.
  for (const auto& [name, guest] : guests_) {
    if (guest->IsRunning()) Tell(*guest, LINE + std::string("end"));
  }
  for (const auto& [name, guest] : guests_) {
    if (!guest->End()) throw Failure("The program of " + name + " has not ended well.");
  }
}

std::string Company::DescribeScreen() {
  return (guests_.empty() ? "On the screen:\n" : "On the first screen:\n") + Sight().Describe();
}

void FollowOrders(Player& player, int socket, const std::string& pictures) {
  player.keepStep = [socket] {
    Say(socket, FRAME);
    if (!Hear(socket)) throw Failure("The first program is gone.");
  };
  // The try is the body of the loop: a failed order is reported with the screen, and the next one
  // is awaited. The loop ends when the line is closed.
  while (const std::optional<std::string> order = Hear(socket)) try {
      order->starts_with(FRAME) ? player.Follow() : RunLine(player, order->substr(1), pictures);
      std::fflush(stdout);
      Say(socket, DONE);
    } catch (const std::exception& failure) {
      Say(socket, FAILED, failure.what() + ("\nOn his screen:\n" + Sight().Describe()));
    }
}

}  // namespace drive
