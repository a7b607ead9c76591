#include "engine/net/file_server.h"

#include <libwebsockets.h>

#include "engine/net/websocket_thread.h"

namespace engine {

struct FileServer::Parts {
  explicit Parts(const std::string& path) : folder(path), thread([this](auto& info) { SetUp(info); }) {}

  void SetUp(lws_context_creation_info& info) {
    static const lws_protocols protocols[] = {{"http", lws_callback_http_dummy, 0, 0, 0, nullptr, 0}, {}};
    static const lws_protocol_vhost_options anyFile = {nullptr, nullptr, "*", "application/octet-stream"};
    mount.mountpoint = "/";
    mount.mountpoint_len = 1;
    mount.origin = folder.c_str();
    mount.origin_protocol = LWSMPRO_FILE;
    mount.extra_mimetypes = &anyFile;
    info.port = 0;
    info.iface = "127.0.0.1";
    info.options = LWS_SERVER_OPTION_DISABLE_IPV6;  // or it listens on every interface
    info.protocols = protocols;
    info.mounts = &mount;
    info.pt_serv_buf_size = 256 << 10;  // how much of a file is sent at a time
    info.timeout_secs = 120;            // for a client on a busy machine
  }

  std::string folder;
  lws_http_mount mount = {};
  // Last on purpose: its constructor already calls SetUp, which fills mount and points it at
  // folder, and its destructor ends the context before both of them go.
  WebSocketThread thread;
};

FileServer::FileServer(const std::string& folder) : parts_(std::make_unique<Parts>(folder)) {
  parts_->thread.Start();
}

FileServer::~FileServer() = default;

std::string FileServer::Url(const std::string& path) const {
  const int port = lws_get_vhost_listen_port(lws_get_vhost_by_name(parts_->thread.Context(), "default"));
  return "http://127.0.0.1:" + std::to_string(port) + path;
}

}  // namespace engine
