// Tests many connections at the same time, as any program on this computer can open them.

#include "net/server/game_server.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <deque>

#include "net/few_handles.h"
#include "net/server/http_server.h"
#include "platform/machine/web.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

/// Connects without waiting for the server to accept the connection.
class Caller {
 public:
  // The kernel completes the handshake from the listening queue, so this succeeds before the
  // server has polled even once.
  void Call(int port) const {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  Caller() = default;
  // A copy would hold the same descriptor and close it a second time.
  Caller(const Caller&) = delete;
  ~Caller() { close(line); }

  const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

struct CrowdedServer : testing::Test {
  Runtime runtime;
};

TEST_F(CrowdedServer, GameServerAcceptsClientsWhenHandlesAreFreeAgain) {
  if (!test::FewHandles::WorksInThisBuild) GTEST_SKIP();
  GameServer server;
  // The socket is opened here, before the handles run out, so that the server is the one that
  // lacks a handle.
  const Caller caller;
  caller.Call(server.Port());
  {
    // The limit lasts until the end of this block. The waiting connection must survive it, because
    // the caller does not connect again.
    const test::FewHandles none(0);
    EXPECT_NO_THROW(server.Poll());
    EXPECT_TRUE(server.Clients().empty());
  }
  server.Poll();
  EXPECT_EQ(server.Clients().size(), 1u);
}

TEST_F(CrowdedServer, GameServerLimitsItsClients) {
  GameServer server;
  // A deque can drop its first caller without moving the others, which a type that cannot be
  // copied needs.
  std::deque<Caller> callers(GameServer::MaxClients + 2);
  for (const Caller& caller : callers) caller.Call(server.Port());
  server.Poll();
  EXPECT_EQ(std::ssize(server.Clients()), GameServer::MaxClients);
  // The destructor closes the socket, and the next Poll can notice that before another caller
  // connects.
  callers.pop_front();
  server.Poll();
  const Caller next;
  next.Call(server.Port());
  server.Poll();
  EXPECT_EQ(std::ssize(server.Clients()), GameServer::MaxClients)
      << "the client that has left makes room for another one";
}

TEST_F(CrowdedServer, WebServerAnswersWhenHandlesAreFreeAgain) {
  if (!test::FewHandles::WorksInThisBuild) GTEST_SKIP();
  HttpServer server;
  server.Answer("/a", HttpAnswer::Text("hello"));
  const Caller caller;
  {
    const test::FewHandles none(0);
    caller.Call(server.Port());
    // Nothing polls this server from the test, so the pause gives it 20 ms to meet the connection
    // while no handle is free.
    usleep(20'000);
  }
  const auto request = WebRequest::Get(server.Url("/a"));
  request->Send();
  request->Wait();
  EXPECT_EQ(request->Text(), "hello");
}

}  // namespace
}  // namespace game
