/*
 * Checks that a file server gives out the files of its folder and nothing beside it, and that it
 * can serve several clients and stop while one is still reading. Most requests go through the
 * program's own HTTP client, and one test writes them to a socket by hand.
 */
#include "engine/net/file_server.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/net/http.h"
#include "tests/engine/net/raw_server.h"
#include "tests/temporary_directory.h"

using namespace engine;

namespace {

struct FileServers : testing::Test {
  FileServers() {
    WriteFile(folder / "site/Android/swf/icon.dxt5", "icon");
    // Lies beside the served folder, so a path that climbs one step too far would reach it.
    WriteFile(folder / "secret", "secret");
  }

  std::shared_ptr<HttpCall> Get(const std::string& url) {
    auto call = http->Send({.url = url});
    call->Wait();
    return call;
  }

  TemporaryDirectory folder;
  std::unique_ptr<HttpTransport> http = MakeHttpTransport();
};

TEST_F(FileServers, GiveAnyFileOfTheFolderAndNothingElse) {
  FileServer server(folder / "site");
  EXPECT_EQ(Get(server.Url("/Android/swf/icon.dxt5?v=5"))->Body(), "icon");
  EXPECT_EQ(Get(server.Url("/Android/none"))->ResponseCode(), 404);
  for (const char* path : {"/Android/../../secret", "/%2e%2e/secret", "/..%2fsecret", "//../secret"}) {
    EXPECT_NE(Get(server.Url(path))->Body(), "secret") << path;
  }
}

// With a raw connection, since clients tidy such addresses up.
TEST_F(FileServers, StayInTheirFolderWhateverTheRequestSays) {
  FileServer server(folder / "site");
  const std::string url = server.Url("");
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  // The port is picked by the server and can be read just from its address.
  address.sin_port = htons(std::stoi(url.substr(url.rfind(':') + 1)));
  for (const std::string path : {"/../secret", "/Android/../../secret", "/%2e%2e/secret", "/..%2fsecret"}) {
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    // Asking the server to close ends the answer, so that recv returns 0 and the loop below stops.
    RawServer::Write(connection, "GET " + path + " HTTP/1.1\r\nHost: here\r\nConnection: close\r\n\r\n");
    std::string answer;
    char part[4096];
    for (ssize_t size; (size = recv(connection, part, sizeof part, 0)) > 0;) answer.append(part, size);
    close(connection);
    EXPECT_EQ(answer.find("secret"), std::string::npos) << path;
  }
}

TEST_F(FileServers, ServeSeveralRequestsAtOnceAndStopInTheMiddle) {
  std::string large(30 << 20, 'x');
  // The mark at the end shows that the last bytes arrive too.
  large += "end";
  WriteFile(folder / "site/large", large);
  auto server = std::make_unique<FileServer>(folder / "site");
  std::vector<std::shared_ptr<HttpCall>> calls;
  // All four are sent before the first is waited for, so that they overlap.
  for (int i = 0; i < 4; ++i) calls.push_back(http->Send({.url = server->Url("/large")}));
  for (auto& call : calls) call->Wait();
  // Compared inside EXPECT_TRUE, so that a failure does not print 30 megabytes.
  for (auto& call : calls) EXPECT_TRUE(call->Body() == large) << call->Error();

  // This one is never taken, so it cannot end before the server does.
  auto stuck = http->Send({.url = server->Url("/large"), .onBlock = [](std::string_view) { return true; }});
  // A client that does not read must not hold up the others.
  EXPECT_EQ(Get(server->Url("/Android/swf/icon.dxt5"))->Body(), "icon");
  const auto begin = std::chrono::steady_clock::now();
  // Destroys the server while the stuck answer is still open. It must give that up within a second
  // instead of waiting for it.
  server.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1));
  stuck->Wait();
  EXPECT_EQ(stuck->Result(), HttpResult::ConnectionError);
}

}  // namespace
