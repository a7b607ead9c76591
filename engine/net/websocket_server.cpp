#include "engine/net/websocket_server.h"

#include <libwebsockets.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <deque>
#include <map>

#include "engine/net/websocket_thread.h"

namespace engine {
namespace {

bool IsFree(int port) {
  const int probe = socket(AF_INET, SOCK_STREAM, 0), yes = 1;
  if (probe < 0) return false;
  // Lets a port count as free when only old connections on it are waiting to expire.
  setsockopt(probe, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const bool isFree = bind(probe, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  close(probe);
  return isFree;
}

}  // namespace

class WebSocketServer::Loop {
 public:
  Loop(Events events, int port)
      : events_(std::move(events)), thread_([this, port](lws_context_creation_info& info) {
          static const lws_protocols protocols[] = {{"server", OnEvent, sizeof(Client), 65536, 0, nullptr, 0}, {}};
          info.port = port;
          info.iface = "127.0.0.1";
          info.options = LWS_SERVER_OPTION_DISABLE_IPV6;  // or it listens on every interface
          info.protocols = protocols;
          info.user = this;
        }) {
    // Asked only now, because for port 0 the system chooses while the context is created.
    port_ = lws_get_vhost_listen_port(lws_get_vhost_by_name(thread_.Context(), "default"));
  }

  WebSocketThread& Thread() { return thread_; }
  int Port() const { return port_; }

  void Send(Client client, std::string text) {
    // An order may run after its client has gone. Numbers are not given out twice, so it then
    // finds nobody.
    if (Guest* guest = Find(client)) {
      guest->outgoing.push_back(std::move(text));
      lws_callback_on_writable(guest->wsi);
    }
  }

  void Close(Client client, int code, std::string reason) {
    if (Guest* guest = Find(client)) {
      guest->closeCode = code;
      guest->closeReason = std::move(reason);
      lws_callback_on_writable(guest->wsi);
    }
  }

  void Cut(Client client) {
    if (Guest* guest = Find(client)) lws_set_timeout(guest->wsi, PENDING_TIMEOUT_USER_OK, LWS_TO_KILL_ASYNC);
  }

 private:
  struct Guest {
    lws* wsi;
    std::string incoming;
    std::deque<std::string> outgoing;
    // 0 means that no close was asked for, so closing with code 0 does nothing.
    int closeCode = 0;
    std::string closeReason;
  };

  Guest* Find(Client client) {
    const auto found = guests_.find(client);
    return found == guests_.end() ? nullptr : &found->second;
  }

  static int OnEvent(lws* wsi, lws_callback_reasons reason, void* user, void* in, size_t size) {
    auto* client = static_cast<Client*>(user);
    Loop* loop = static_cast<Loop*>(lws_context_user(lws_get_context(wsi)));
    switch (reason) {
      case LWS_CALLBACK_ESTABLISHED:
        // The library keeps room for a Client with each connection and passes it as user; Open
        // writes the number into it.
        loop->Open(wsi, *client);
        return 0;
      case LWS_CALLBACK_RECEIVE:
        return loop->Receive(*client, in, size);
      case LWS_CALLBACK_SERVER_WRITEABLE:
        return loop->Write(*client);
      case LWS_CALLBACK_CLOSED:
        if (loop->guests_.erase(*client) && loop->events_.closed) loop->events_.closed(*client);
        return 0;
      default:
        return 0;
    }
  }

  void Open(lws* wsi, Client& client) {
    client = ++lastClient_;
    guests_[client].wsi = wsi;
    // A path that does not fit here with its ending zero is told as empty.
    char path[1024] = "";
    lws_hdr_copy(wsi, path, sizeof path, WSI_TOKEN_GET_URI);
    if (events_.opened) events_.opened(client, path);
  }

  int Receive(Client client, const void* part, size_t size) {
    Guest& guest = guests_.at(client);
    try {
      if (!GatherMessage(guest.wsi, guest.incoming, part, size)) return 0;
    } catch (const std::length_error&) {
      return -1;
    }
    const std::string message = std::exchange(guest.incoming, {});
    if (events_.message) events_.message(client, message);
    return 0;
  }

  // Sends one message for each writable event and asks for another while more wait. The goodbye
  // comes once the queue is empty, so text sent before Close goes out first; -1 then ends the
  // connection.
  int Write(Client client) {
    Guest& guest = guests_.at(client);
    if (!guest.outgoing.empty()) {
      const std::string text = std::move(guest.outgoing.front());
      guest.outgoing.pop_front();
      if (!WriteMessage(guest.wsi, text)) return -1;
    }
    if (!guest.outgoing.empty()) {
      lws_callback_on_writable(guest.wsi);
    } else if (guest.closeCode) {
      SetGoodbye(guest.wsi, guest.closeCode, guest.closeReason);
      return -1;
    }
    return 0;
  }

  Events events_;
  std::map<Client, Guest> guests_;  // the service thread's own
  Client lastClient_ = 0;
  int port_ = 0;
  // Last on purpose: while its destructor ends the context, OnEvent still needs events_ and
  // guests_.
  WebSocketThread thread_;
};

WebSocketServer::WebSocketServer(Events events, int wishedPort) {
  // A wished port that is taken or holds "80" gives way to one that the system picks, and a picked
  // one such as 38012 is replaced too. The next loop is made before the last is destroyed, so the
  // system cannot hand out the same port again. A failed port of 0 or -1 holds no "80", leaves the
  // loop and throws.
  if (wishedPort > 0 && IsFree(wishedPort)) loop_ = std::make_unique<Loop>(events, wishedPort);
  while (!loop_ || std::to_string(Port()).find("80") != std::string::npos) loop_ = std::make_unique<Loop>(events, 0);
  if (Port() <= 0) throw std::runtime_error("The WebSocket server cannot listen.");
  loop_->Thread().Start();
}

WebSocketServer::~WebSocketServer() {
  loop_->Thread().Stop();
}

int WebSocketServer::Port() const {
  return loop_->Port();
}

std::string WebSocketServer::Url(const std::string& path) const {
  return "ws://127.0.0.1:" + std::to_string(Port()) + path;
}

void WebSocketServer::Send(Client client, std::string text) {
  loop_->Thread().Do([loop = loop_.get(), client, text = std::move(text)] { loop->Send(client, text); });
}

void WebSocketServer::Close(Client client, int code, std::string reason) {
  loop_->Thread().Do(
      [loop = loop_.get(), client, code, reason = std::move(reason)] { loop->Close(client, code, reason); });
}

void WebSocketServer::Cut(Client client) {
  loop_->Thread().Do([loop = loop_.get(), client] { loop->Cut(client); });
}

}  // namespace engine
