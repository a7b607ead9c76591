/*
 * Runs HTTP requests with libcurl on a network thread of their own, while callers see results only
 * on the main thread. A CurlCall fills a Transfer and queues it with the Network, whose thread
 * starts it and receives its bytes, either into one body or into blocks for a receiver. The main
 * thread collects blocks and outcome in TakeNews, called from Poll each frame or from Wait. Too
 * many waiting blocks pause the transfer until the main thread has taken them. Only the network
 * thread touches a curl easy handle; orders reach it through two locked lists and a wakeup.
 */
#include <curl/curl.h>
#include <pthread.h>
#include <signal.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/net/http.h"
#include "engine/net/loopback.h"
#include "engine/run/frame_clock.h"

namespace engine {
namespace {

constexpr size_t MOST_WAITING = 2;  // blocks of one answer that the main thread has not taken yet

struct Outcome {
  HttpResult result = HttpResult::InProgress;
  int responseCode = 0;
  std::string error;
};

// Escapes the path of a permitted file address byte by byte, so that curl opens exactly the name
// given: a space becomes %20, and a percent sign becomes %25 instead of starting an escape. Other
// addresses pass unchanged.
std::string AddressForCurl(const HttpRequest& request) {
  constexpr std::string_view FILE_SCHEME = "file://";
  if (!request.allowFile || !request.url.starts_with(FILE_SCHEME)) return request.url;
  std::string escaped(FILE_SCHEME);
  for (unsigned char c : request.url.substr(FILE_SCHEME.size())) {
    const bool plain = c == '/' || c == '.' || c == '-' || c == '_' || (c < 128 && isalnum(c));
    if (plain) {
      escaped += static_cast<char>(c);
    } else {
      constexpr char DIGITS[] = "0123456789ABCDEF";
      escaped += {'%', DIGITS[c >> 4], DIGITS[c & 15]};
    }
  }
  return escaped;
}

// Large texts whose memory is used again: asking the system for it takes longer than a fast network does.
class Buffers {
 public:
  // Returns an empty text with room for at least `size` bytes. A kept buffer may be smaller than
  // that; reserve then enlarges it. The lock is needed because the network thread takes while the
  // main thread gives back.
  std::string Take(size_t size) {
    std::string buffer;
    if (size >= SMALLEST) {
      std::lock_guard guard(lock_);
      if (!kept_.empty()) {
        buffer = std::move(kept_.back());
        kept_.pop_back();
      }
    }
    buffer.clear();
    buffer.reserve(size);
    return buffer;
  }

  void Give(std::string buffer) {
    // Judged by capacity, not length: what is under 256 KiB or over 2 MiB is simply freed. With 16
    // kept at most, no more than about 32 MiB lies idle.
    if (buffer.capacity() < SMALLEST || buffer.capacity() > LARGEST) return;
    std::lock_guard guard(lock_);
    if (kept_.size() < MOST) kept_.push_back(std::move(buffer));
  }

 private:
  static constexpr size_t SMALLEST = 256 << 10, LARGEST = 2 << 20, MOST = 16;
  std::mutex lock_;
  std::vector<std::string> kept_;
};

// One request as both sides see it. The request itself never changes once sent.
struct Transfer {
  HttpRequest request;  // without its onBlock, which is the main thread's
  HttpOptions options;
  std::shared_ptr<Buffers> buffers;
  bool isStreamed = false;

  // The network thread's own.
  CURL* easy = nullptr;
  // Curl does not copy this list, so it must live as long as the handle.
  curl_slist* headers = nullptr;
  char errorText[CURL_ERROR_SIZE] = "";
  // The body passes to the main thread once the outcome is set; until then only the network thread
  // may touch it.
  std::string body, filling;
  std::string refusal;  // why we stopped the transfer ourselves
  bool began = false, isErrorAnswer = false;

  std::atomic<uint64_t> received = 0;
  // Stays -1 while the length is unknown.
  std::atomic<int64_t> contentLength = -1;
  std::atomic<bool> isAborted = false;

  // Shared under the lock.
  std::mutex lock;
  std::condition_variable changed;
  std::vector<std::string> blocks;  // waiting for the main thread
  bool isPaused = false;
  Outcome outcome;

  // Runs once, when the first bytes of the final answer arrive or, for an empty success, at its
  // end. By then the status is known, which decides where the bytes go: an answer of 400 or more
  // is gathered in the body even if the request is streamed, so the receiver never gets an error
  // page.
  void Begin() {
    began = true;
    long code = 0;
    curl_off_t length = -1;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &code);
    curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    isErrorAnswer = code >= 400;
    contentLength = length;
    if (HandsOver()) {
      filling = buffers->Take(request.blockSize);
    } else if (length > 0) {
      // The announced length is only a hint, so at most 16 MiB are reserved for it; a longer body
      // grows as it comes.
      body = buffers->Take(std::min<uint64_t>(length, 16 << 20));
    }
  }

  bool HandsOver() const { return isStreamed && !isErrorAnswer; }

  // Returning anything but `size` makes curl fail the transfer, except for the pause value: then
  // curl keeps these bytes and delivers them again later. Nothing may therefore be stored or
  // counted before a pause.
  size_t Receive(const char* data, size_t size) {
    if (isAborted) return 0;
    if (!began) Begin();
    if (HandsOver()) {
      // The block goes out before it would overflow. With a block size of 65536, 60000 bytes
      // gathered and 16384 arriving, the 60000 are handed over and the 16384 begin the next block.
      // A piece larger than a whole block is taken as it is when nothing is gathered, so blocks
      // vary in size.
      if (filling.size() + size > request.blockSize && !filling.empty() && !HandOver(false)) {
        return CURL_WRITEFUNC_PAUSE;
      }
      filling.append(data, size);
    } else {
      if (body.size() + size > options.largestBody) {
        refusal = "The answer is too large.";
        return 0;
      }
      body.append(data, size);
    }
    received.fetch_add(size, std::memory_order_relaxed);
    return size;
  }

  // Queues the gathered block, or returns false and marks the pause when two are already waiting.
  // The last block is queued regardless, since no further data would come to try again. The check
  // and the mark share one lock, so the main thread cannot empty the list between them and miss
  // the pause.
  bool HandOver(bool isLast) {
    std::lock_guard guard(lock);
    if (!isLast && blocks.size() >= MOST_WAITING) {
      isPaused = true;
      return false;
    }
    blocks.push_back(std::move(filling));
    filling = isLast ? std::string() : buffers->Take(request.blockSize);
    changed.notify_all();
    TellNews();
    return true;
  }

  // Turns curl's result into an outcome and frees the handle. Our own refusal comes first, because
  // curl would only report a failed write; next comes curl's detailed text, then its general one.
  void Finish(CURLcode code) {
    Outcome end;
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    end.responseCode = static_cast<int>(status);
    if (code != CURLE_OK) {
      end.result = refusal.empty() ? HttpResult::ConnectionError : HttpResult::DataProcessingError;
      end.error = !refusal.empty() ? refusal : errorText[0] ? errorText : curl_easy_strerror(code);
    } else if (status >= 400) {
      end.result = HttpResult::ProtocolError;
      end.error = "HTTP status " + std::to_string(status);
    } else {
      end.result = HttpResult::Success;
      if (!began) Begin();
      // Must come before the outcome is set, so that whoever sees the outcome also finds the last
      // block. It also takes the lock itself and so cannot run under the one below.
      if (!filling.empty()) HandOver(true);
    }
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    // An empty handle tells TakeOrders that late orders for this transfer are to be skipped.
    easy = nullptr;
    headers = nullptr;
    std::lock_guard guard(lock);
    outcome = std::move(end);
    changed.notify_all();
    TellNews();
  }
};

size_t OnData(char* data, size_t size, size_t count, void* transfer) {
  return static_cast<Transfer*>(transfer)->Receive(data, size * count);
}

// Owns the network thread and the multi handle. Other threads only add to the lists and call
// curl_multi_wakeup, which curl allows from any thread.
class Network {
 public:
  explicit Network(HttpOptions options) : options_(options) {
    // Being static, this runs once per process however many networks are made.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw std::runtime_error("The network library did not start.");
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
  }

  ~Network() {
    {
      std::lock_guard guard(lock_);
      isStopping_ = true;
    }
    // Cuts short a poll that could last a second. The thread must have ended before the multi
    // handle it uses is freed.
    curl_multi_wakeup(multi_);
    thread_.join();
    curl_multi_cleanup(multi_);
  }

  const HttpOptions& Options() const { return options_; }
  const std::shared_ptr<Buffers>& GetBuffers() const { return buffers_; }

  void Start(std::shared_ptr<Transfer> transfer) {
    std::lock_guard guard(lock_);
    starting_.push_back(std::move(transfer));
    curl_multi_wakeup(multi_);
  }

  // The transfer was aborted, or may go on after a pause.
  void Look(std::shared_ptr<Transfer> transfer) {
    std::lock_guard guard(lock_);
    changed_.push_back(std::move(transfer));
    curl_multi_wakeup(multi_);
  }

 private:
  void Run() {
    sigset_t brokenPipe;
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    // With CURLOPT_NOSIGNAL set, curl leaves this signal to the program; writing to a closed
    // connection could otherwise end the process.
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
    // Orders first, then transfers, then finished ones, then sleep. An order that arrives after
    // TakeOrders is not missed, because a wakeup sent before the poll makes it return at once. On
    // stopping, the transfers still active are ended as aborted.
    while (TakeOrders()) {
      int running = 0;
      curl_multi_perform(multi_, &running);
      CURLMsg* message = nullptr;
      int left = 0;
      while ((message = curl_multi_info_read(multi_, &left))) {
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
      }
      curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    }
    while (!active_.empty()) End(active_.back()->easy, CURLE_ABORTED_BY_CALLBACK);
  }

  // Swaps the lists out so that curl works without the lock and callers are not held up. Returns
  // false when the network is to stop.
  bool TakeOrders() {
    std::vector<std::shared_ptr<Transfer>> starting, changed;
    {
      std::lock_guard guard(lock_);
      if (isStopping_) return false;
      starting.swap(starting_);
      changed.swap(changed_);
    }
    for (auto& transfer : starting) {
      // Aborted before it began: the call has already ended on its own side, so nothing needs to
      // be reported.
      if (!transfer->isAborted) Begin(std::move(transfer));
    }
    for (auto& transfer : changed) {
      if (!transfer->easy) continue;
      if (transfer->isAborted) {
        End(transfer->easy, CURLE_ABORTED_BY_CALLBACK);
      } else {
        // May deliver the held bytes to Receive before it returns, which can pause the transfer
        // again.
        curl_easy_pause(transfer->easy, CURLPAUSE_CONT);
      }
    }
    return true;
  }

  void Begin(std::shared_ptr<Transfer> transfer) {
    const HttpRequest& request = transfer->request;
    CURL* easy = transfer->easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer->errorText);
    curl_easy_setopt(easy, CURLOPT_URL, AddressForCurl(request).c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, request.allowFile ? "http,https,file" : "http,https");
    // Even a request that may read files cannot be redirected to one.
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 32L);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // An empty proxy also overrides one set in the environment.
    if (IsLoopback(request.url)) curl_easy_setopt(easy, CURLOPT_PROXY, "");
    curl_easy_setopt(easy, CURLOPT_BUFFERSIZE, 64L * 1024);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, OnData);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, transfer.get());
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(options_.connectSeconds * 1000));
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
    // Fails when less than a byte a second arrives for this long. Half a second would be cut to 0,
    // which switches the check off, hence at least 1.
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, std::max(1L, static_cast<long>(options_.stallSeconds)));
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeoutSeconds * 1000));
    if (request.method == "HEAD") {
      curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
    } else if (request.method != "GET") {
      // Curl keeps only the pointer; the body stays in place because the request does not change
      // once sent.
      curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
      curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
      if (request.method != "POST") curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
      transfer->headers = curl_slist_append(transfer->headers, "Expect:");  // else a large body waits for leave
    }
    for (const auto& [name, value] : request.headers) {
      // Curl sends a header without a value only when it is written as "Name;"; with "Name:" it
      // would leave the header out.
      const std::string line = value.empty() ? name + ";" : name + ": " + value;
      transfer->headers = curl_slist_append(transfer->headers, line.c_str());
    }
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer->headers);
    curl_multi_add_handle(multi_, easy);
    // This share keeps the transfer alive while curl holds plain pointers into it, even if the
    // call is gone.
    active_.push_back(std::move(transfer));
  }

  // The handle must belong to an active transfer. It leaves the multi handle before Finish frees
  // it.
  void End(CURL* easy, CURLcode code) {
    const auto found = std::find_if(active_.begin(), active_.end(), [&](auto& t) { return t->easy == easy; });
    const std::shared_ptr<Transfer> transfer = std::move(*found);
    active_.erase(found);
    curl_multi_remove_handle(multi_, easy);
    transfer->Finish(code);
  }

  const HttpOptions options_;
  const std::shared_ptr<Buffers> buffers_ = std::make_shared<Buffers>();
  CURLM* multi_;
  std::mutex lock_;
  std::vector<std::shared_ptr<Transfer>> starting_, changed_;
  bool isStopping_ = false;
  std::vector<std::shared_ptr<Transfer>> active_;  // the network thread's own
  std::thread thread_;
};

// The main thread's side of a request. Its result fields are written only here, so callers read
// them without a lock.
class CurlCall final : public HttpCall {
 public:
  CurlCall(std::shared_ptr<Network> network, HttpRequest request)
      : network_(std::move(network)), transfer_(std::make_shared<Transfer>()) {
    url_ = request.url;
    // The receiver stays behind, so that it runs and is destroyed on the main thread. The transfer
    // must be complete before Start, as the network thread may begin at once.
    onBlock_ = std::exchange(request.onBlock, nullptr);
    transfer_->isStreamed = onBlock_ != nullptr;
    transfer_->request = std::move(request);
    transfer_->options = network_->Options();
    transfer_->buffers = network_->GetBuffers();
    network_->Start(transfer_);
  }
  ~CurlCall() override {
    Abort();
    network_->GetBuffers()->Give(std::move(body_));
  }

  void Abort() override {
    if (!IsDone()) Stop(HttpResult::ConnectionError, "The request was aborted.");
  }

  // Sleeps until there are blocks or an outcome. Receivers are called from inside it, just as from
  // Poll.
  void Wait() override {
    while (!IsDone()) {
      {
        std::unique_lock guard(transfer_->lock);
        transfer_->changed.wait(guard, [&] { return IsNews(); });
      }
      TakeNews();
    }
  }

  // `self` is the only handle left when a receiver has dropped the call: then no more blocks are wanted.
  void TakeNews(const std::shared_ptr<CurlCall>& self = nullptr) {
    if (IsDone()) return;
    receivedBytes_ = transfer_->received.load(std::memory_order_relaxed);
    if (const int64_t length = transfer_->contentLength; length >= 0) contentLength_ = length;
    std::vector<std::string> blocks;
    Outcome outcome;
    {
      // Both are taken under one lock: if the outcome is final, these blocks include the last one.
      std::lock_guard guard(transfer_->lock);
      blocks.swap(transfer_->blocks);
      outcome = transfer_->outcome;
    }
    for (std::string& block : blocks) {
      // The receiver runs without the lock, so data can keep arriving meanwhile. From Wait `self`
      // is empty and its count is 0, so only Poll's handle can trigger the second test.
      if (!HandOver(block) || self.use_count() == 1) return;
    }
    for (std::string& block : blocks) transfer_->buffers->Give(std::move(block));
    if (outcome.result == HttpResult::InProgress) {
      // Only now that the receiver has dealt with its blocks may the network go on, so a slow
      // receiver slows the transfer instead of filling memory.
      if (!blocks.empty()) GoOn();
      return;
    }
    // Read again, since bytes may have arrived between the first reading and the outcome.
    receivedBytes_ = transfer_->received;
    responseCode_ = outcome.responseCode;
    error_ = std::move(outcome.error);
    body_ = std::move(transfer_->body);
    onBlock_ = nullptr;
    result_ = outcome.result;
  }

 private:
  bool IsNews() const { return !transfer_->blocks.empty() || transfer_->outcome.result != HttpResult::InProgress; }

  // Returns true while the call goes on. The receiver is moved out because Stop clears onBlock_,
  // which would destroy a function that is still running; it is put back only if the call has not
  // ended. An exception ends the call with its text as the error.
  bool HandOver(const std::string& block) {
    std::string refusal = "The receiver stopped the transfer.";
    auto receiver = std::move(onBlock_);  // it may abort this call
    try {
      if (receiver(block)) {
        if (!IsDone()) onBlock_ = std::move(receiver);
        return !IsDone();
      }
    } catch (const std::exception& error) {
      refusal = error.what();
    }
    if (!IsDone()) Stop(HttpResult::DataProcessingError, refusal);
    return false;
  }

  void GoOn() {
    std::unique_lock guard(transfer_->lock);
    // Sends one order per pause and none if there was no pause. The lock is released first, so it
    // is never held together with the network's.
    if (!std::exchange(transfer_->isPaused, false)) return;
    guard.unlock();
    network_->Look(transfer_);
  }

  // Ends the call at once without waiting for the network thread; whatever that still reports is
  // ignored, as TakeNews returns early. The flag is set before the order so that the thread finds
  // it.
  void Stop(HttpResult result, std::string error) {
    transfer_->isAborted = true;
    network_->Look(transfer_);
    onBlock_ = nullptr;
    result_ = result;
    error_ = std::move(error);
  }

  std::shared_ptr<Network> network_;
  std::shared_ptr<Transfer> transfer_;
  std::function<bool(std::string_view)> onBlock_;
};

class CurlHttpTransport final : public HttpTransport {
 public:
  explicit CurlHttpTransport(HttpOptions options) : network_(std::make_shared<Network>(options)) {}

  // Calls still held elsewhere end here, but each shares the network, whose thread runs until the
  // last of them is gone.
  ~CurlHttpTransport() override {
    for (const auto& weak : calls_) {
      if (const auto call = weak.lock()) call->Abort();
    }
  }

  std::shared_ptr<HttpCall> Send(HttpRequest request) override {
    auto call = std::make_shared<CurlCall>(network_, std::move(request));
    calls_.push_back(call);
    return call;
  }

  void Poll() override {
    const auto calls = calls_;  // a receiver may send
    for (const auto& weak : calls) {
      // `call` is the handle that TakeNews counts: if it is the only one left, the user has
      // dropped the call.
      if (const auto call = weak.lock()) call->TakeNews(call);
    }
    std::erase_if(calls_, [](const auto& weak) {
      const auto call = weak.lock();
      return !call || call->IsDone();
    });
  }

 private:
  std::shared_ptr<Network> network_;
  std::vector<std::weak_ptr<CurlCall>> calls_;
};

}  // namespace

float HttpCall::Progress() {
  if (Result() == HttpResult::Success) return 1;
  // 256 of 1024 bytes give 0.25; an unknown or zero length gives 0 until success.
  return contentLength_ && *contentLength_ > 0 ? static_cast<float>(receivedBytes_) / *contentLength_ : 0.0f;
}

std::unique_ptr<HttpTransport> MakeHttpTransport(HttpOptions options) {
  return std::make_unique<CurlHttpTransport>(options);
}

}  // namespace engine
