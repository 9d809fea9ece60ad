/*
 * Checks the WebSocket client against a small Boost.Beast server that runs on its own thread. The
 * test polls its socket until a condition holds, while the server sends messages back and closes
 * after the agreed number. This covers connecting, the borders between messages and the end of a
 * connection, as well as a port where nobody listens.
 */
#include <gtest/gtest.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <thread>

#include "net/connection/net_socket.h"

using boost::asio::ip::tcp;

namespace {

/// Sends the messages of one client back, and then closes the connection.
class EchoServer {
 public:
  explicit EchoServer(int messages) {
    thread = std::thread([this, messages] {
      boost::beast::websocket::stream<tcp::socket> stream(io);
      acceptor.accept(stream.next_layer());
      stream.accept();
      stream.binary(true);
      for (int i = 0; i < messages; ++i) {
        boost::beast::flat_buffer message;
        stream.read(message);
        stream.write(message.data());
      }
      boost::system::error_code ignored;
      stream.close(boost::beast::websocket::close_code::normal, ignored);
    });
  }
  // The thread ends after the agreed number of messages, so a test has to send them all before the
  // server goes.
  ~EchoServer() { thread.join(); }
  int Port() const { return acceptor.local_endpoint().port(); }

 private:
  boost::asio::io_context io;
  tcp::acceptor acceptor{io, {boost::asio::ip::address_v4::loopback(), 0}};
  std::thread thread;
};

bool Until(game::WebSocketSocket& socket, const std::function<bool()>& condition) {
  for (int i = 0; i < 5000 && !condition(); ++i, usleep(500)) socket.Poll();
  return condition();
}

}  // namespace

TEST(WebSocketSocket, SocketKeepsMessagesSeparate) {
  game::WebSocketSocket socket;
  EchoServer server(2);
  int done = 0;
  socket.Connect("127.0.0.1", server.Port(), [&] { ++done; });
  ASSERT_TRUE(Until(socket, [&] { return done == 1; }));
  ASSERT_TRUE(socket.IsConnected());
  // 70000 bytes exceed 65535, so this frame needs the 64-bit form of the length.
  const std::vector<std::uint8_t> first{1, 2, 3}, second(70000, 9);
  socket.Send(first);
  socket.Send(second);
  for (auto& sent : {first, second}) {
    // Both messages are under way by now, yet Available must give the size of one at a time.
    ASSERT_TRUE(Until(socket, [&] { return socket.Available() > 0; }));
    std::vector<std::uint8_t> got(socket.Available());
    EXPECT_EQ(socket.Receive(got), sent.size());
    EXPECT_EQ(got, sent);
  }
  EXPECT_TRUE(Until(socket, [&] { return !socket.IsConnected(); }));
}

TEST(WebSocketSocket, ConnectingEndsWhenNoServerAnswers) {
  game::WebSocketSocket socket;
  // The listener is gone at once, which leaves a port that nobody serves. The callback also runs
  // on failure, so IsConnected has to tell the outcome.
  int port = game::TcpListener(0).Port(), done = 0;
  socket.Connect("127.0.0.1", port, [&] { ++done; });
  ASSERT_TRUE(Until(socket, [&] { return done == 1; }));
  EXPECT_FALSE(socket.IsConnected());
}
