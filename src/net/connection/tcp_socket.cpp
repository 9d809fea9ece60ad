/*
 * Implements a client socket over TCP that does its work without blocking when it is polled, and a
 * listener that accepts such sockets on the local machine. Connect only stores the request; Poll
 * creates a State once an address is known and runs its callbacks until the attempt has ended.
 * Afterwards data passes directly through the socket: Send appends to `Unsent`, and Flush hands
 * over as much as the system takes.
 */
#include <netinet/tcp.h>
#include <poll.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>

#include "net/connection/net_socket.h"

namespace game {

namespace asio = boost::asio;
using asio::ip::tcp;

/// Shared, so that `Poll` can end after `OnDone` has connected the socket again or destroyed it.
struct TcpSocket::State {
  // Must stand before Socket, which is built from it and has to be destroyed first.
  asio::io_context Io;
  tcp::socket Socket{Io};
  bool IsConnected = false, IsConnecting = false;
  std::function<void()> OnDone;
  std::vector<std::uint8_t> Unsent;  // not accepted by the system yet

  void Flush();
  /// Lets a connection fail if the other computer does not respond for 30 seconds. Also limits the attempt to connect.
  void LimitSilence() {
    // Seconds; after 10 s of silence, the other computer is asked every 5 s.
    constexpr int Patience = 30, Question = 10, NextQuestion = 5;
    auto set = [this](int level, int option, int value) {
      setsockopt(Socket.native_handle(), level, option, &value, sizeof value);
    };
    set(SOL_SOCKET, SO_KEEPALIVE, 1);
    set(IPPROTO_TCP, TCP_KEEPIDLE, Question);
    set(IPPROTO_TCP, TCP_KEEPINTVL, NextQuestion);
    set(IPPROTO_TCP, TCP_USER_TIMEOUT, Patience * 1000);
  }
  void Connect(const std::string& address, int port) {
    Socket.open(tcp::v4());
    // Needs the handle that `open` creates, and has to come before the attempt starts so that the
    // limit covers it.
    LimitSilence();
    const tcp::endpoint server(asio::ip::make_address_v4(address), static_cast<unsigned short>(port));
    IsConnecting = true;
    Socket.async_connect(server, [this](const boost::system::error_code& error) {
      IsConnecting = false;
      boost::system::error_code ignored;
      error ? void(Socket.close(ignored)) : Open();
      // Comes last, when the flags already show the outcome, because the callback may connect
      // again. Taking it out of OnDone first ensures that it runs once.
      if (auto done = std::exchange(OnDone, nullptr)) done();
    });
  }
  void Open() {
    boost::system::error_code ignored;
    // Flush relies on this: a full system buffer then gives `would_block` instead of stopping the
    // frame.
    Socket.non_blocking(true, ignored);
    Socket.set_option(tcp::no_delay(true), ignored);
    IsConnected = true;
  }
  bool Can(short event) {
    // The timeout of 0 makes the call return at once. The system also reports errors and hang-ups
    // that were not asked for, so a broken connection counts as ready and the next read or write
    // reveals the error.
    pollfd request{Socket.native_handle(), event, 0};
    return ::poll(&request, 1, 0) > 0;
  }
};

// 33554432 bytes, or 32 MiB.
static constexpr std::size_t MaxUnsent = 32 << 20;

[[noreturn]] static void ThrowIo(const boost::system::error_code& error) { throw IoError(error.message()); }

TcpSocket::TcpSocket() = default;
TcpSocket::TcpSocket(std::shared_ptr<State> accepted) : state(std::move(accepted)) {}
TcpSocket::~TcpSocket() = default;

bool TcpSocket::IsConnected() const { return state && state->IsConnected; }

// `attempt` counts as well, since there is no State yet between Connect and the Poll that finds
// the address.
bool TcpSocket::IsInUse() const { return attempt || (state && (state->IsConnected || state->IsConnecting)); }

std::size_t TcpSocket::Available() {
  boost::system::error_code error;
  std::size_t count = IsConnected() ? state->Socket.available(error) : 0;
  // An error gives 0, which looks to the caller like a connection closed by the other side.
  return error ? 0 : count;
}

static void RequireConnection(bool isConnected) {
  if (!isConnected) ThrowNullReference("connection");
}

bool TcpSocket::CanRead() {
  RequireConnection(IsConnected());
  return state->Can(POLLIN);
}

bool TcpSocket::CanWrite() {
  RequireConnection(IsConnected());
  // Older bytes go first. Only when none are left can the socket be ready for more.
  state->Flush();
  return state->Unsent.empty() && state->Can(POLLOUT);
}

void TcpSocket::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (IsInUse()) throw InvalidOperationError("the socket is already connected or connecting");
  attempt.emplace(host, port, std::move(onDone));
}

void TcpSocket::Poll() {
  ConnectAttempt::Continue(attempt, [this](ConnectAttempt& found, const std::string& address) {
    auto next = std::make_shared<State>();
    next->OnDone = std::move(found.OnDone);
    next->Connect(address, found.Port);
    // Assigned last, so that an exception while connecting leaves the former state in place.
    state = std::move(next);
  });
  auto current = state;  // a copy, because `onDone` may reconnect
  if (!current || !current->IsConnecting) return;
  // An io_context that has run out of work stays stopped, and `poll` would then run nothing.
  current->Io.restart();
  current->Io.poll();
}

std::size_t TcpSocket::Receive(std::span<std::uint8_t> buffer) {
  RequireConnection(IsConnected());
  boost::system::error_code error;
  std::size_t count = state->Socket.read_some(asio::buffer(buffer.data(), buffer.size()), error);
  if (error) ThrowIo(error);
  return count;
}

void TcpSocket::Send(std::span<const std::uint8_t> data) {
  RequireConnection(IsConnected());
  if (state->Unsent.size() + data.size() > MaxUnsent)
    throw IoError("the server has stopped reading: too much data is waiting");
  // New data goes behind the unsent rest, so the order of the bytes is kept even if the system
  // took only a part before.
  state->Unsent.insert(state->Unsent.end(), data.begin(), data.end());
  state->Flush();
}

void TcpSocket::State::Flush() {
  std::size_t sent = 0;
  boost::system::error_code error;
  // If 10 bytes wait and the system takes 6 before it reports `would_block`, the first 6 are
  // erased and 4 stay for the next call. Erasing comes before the throw, so accepted bytes are not
  // sent twice.
  while (sent < Unsent.size() && !error) {
    sent += Socket.write_some(asio::buffer(Unsent.data() + sent, Unsent.size() - sent), error);
  }
  Unsent.erase(Unsent.begin(), Unsent.begin() + static_cast<std::ptrdiff_t>(sent));
  if (error && error != asio::error::would_block) ThrowIo(error);
}

void TcpSocket::Close() {
  RequireConnection(IsInUse());
  attempt.reset();
  // Destroying the State closes its socket. If this is called from a callback, the copy in Poll
  // delays that until Poll ends.
  state.reset();
}

struct TcpListener::Door {
  asio::io_context Io;
  tcp::acceptor Acceptor{Io};
};

TcpListener::TcpListener(int port) : door(std::make_unique<Door>()) {
  // The loopback address admits only clients on the same computer.
  const tcp::endpoint address(asio::ip::address_v4::loopback(), static_cast<unsigned short>(port));
  boost::system::error_code error;
  // Runs a step only if the steps before it succeeded, so `error` keeps the first failure.
  auto attempt = [&](auto step) {
    if (!error) step();
  };
  attempt([&] { door->Acceptor.open(tcp::v4(), error); });
  attempt([&] { door->Acceptor.set_option(tcp::acceptor::reuse_address(true), error); });
  attempt([&] { door->Acceptor.bind(address, error); });
  attempt([&] { door->Acceptor.listen(asio::socket_base::max_listen_connections, error); });
  attempt([&] { door->Acceptor.non_blocking(true, error); });
  if (error) ThrowIo(error);
}
TcpListener::~TcpListener() = default;

// Asks the system, because a listener created with port 0 gets a free port assigned.
int TcpListener::Port() const { return door->Acceptor.local_endpoint().port(); }

std::unique_ptr<INetSocket> TcpListener::Accept() {
  std::shared_ptr<TcpSocket::State> state;
  try {
    state = std::make_shared<TcpSocket::State>();
  } catch (const boost::system::system_error&) {
    return nullptr;  // no free file handle; the client stays in the queue
  }
  boost::system::error_code error;
  door->Acceptor.accept(state->Socket, error);
  // The acceptor does not block, so having no waiting client also ends here.
  if (error) return nullptr;
  state->Open();
  return std::make_unique<TcpSocket>(std::move(state));
}

}  // namespace game
