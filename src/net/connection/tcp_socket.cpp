#include <netinet/tcp.h>
#include <poll.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>

#include "framework/needs/log.h"
#include "net/connection/net_socket.h"

namespace game {

namespace asio = boost::asio;
using asio::ip::tcp;

/// Shared with running operations, because an attempt to connect can outlive the socket.
struct TcpSocket::State {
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
  void Open() {
    boost::system::error_code ignored;
    Socket.non_blocking(true, ignored);
    Socket.set_option(tcp::no_delay(true), ignored);
    IsConnected = true;
  }
  bool Can(short event) {
    pollfd request{Socket.native_handle(), event, 0};
    return ::poll(&request, 1, 0) > 0;
  }
};

static constexpr std::size_t MaxUnsent = 32 << 20;

[[noreturn]] static void ThrowIo(const boost::system::error_code& error) { throw IoError(error.message()); }

TcpSocket::TcpSocket() : state(std::make_shared<State>()) {}
TcpSocket::TcpSocket(std::shared_ptr<State> accepted) : state(std::move(accepted)) {}
TcpSocket::~TcpSocket() = default;

bool TcpSocket::IsConnected() const { return state->IsConnected; }

std::size_t TcpSocket::Available() {
  boost::system::error_code error;
  std::size_t count = state->IsConnected ? state->Socket.available(error) : 0;
  return error ? 0 : count;
}

static void RequireConnection(bool isConnected) {
  if (!isConnected) ThrowNullReference("connection");
}

bool TcpSocket::CanRead() {
  RequireConnection(state->IsConnected);
  return state->Can(POLLIN);
}

bool TcpSocket::CanWrite() {
  RequireConnection(state->IsConnected);
  state->Flush();
  return state->Unsent.empty() && state->Can(POLLOUT);
}

/// Returns the first IPv4 address of the host. Blocks until the address is found.
static tcp::endpoint FindAddress(asio::io_context& io, const std::string& host, int port) {
  boost::system::error_code error;
  tcp::resolver resolver(io);
  auto found = resolver.resolve(host, std::to_string(port), error);
  if (error) throw NoUsableAddressException(FormatText("cannot find the address of {0}: {1}", host, error.message()));
  for (const auto& entry : found) {
    if (entry.endpoint().address().is_v4()) return entry.endpoint();
  }
  ILog& log = Log::LoggerOf<TcpSocket>();
  log.Error(FormatText("{0} has no IPv4 address", host));
  log.Error(FormatText("The host has {0} IPv6 addresses", found.size()));
  for (const auto& entry : found) log.Error(FormatText("IPv6 address: {0}", entry.endpoint().address().to_string()));
  throw NoUsableAddressException(FormatText("{0} has no IPv4 address", host));
}

void TcpSocket::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (state->IsConnected || state->IsConnecting)
    throw InvalidOperationError("the socket is already connected or connecting");
  auto next = std::make_shared<State>();
  const tcp::endpoint address = FindAddress(next->Io, host, port);
  next->OnDone = std::move(onDone);
  next->IsConnecting = true;
  state = next;
  next->Socket.open(tcp::v4());
  next->LimitSilence();
  next->Socket.async_connect(address, [attempt = next.get()](const boost::system::error_code& error) {
    attempt->IsConnecting = false;
    boost::system::error_code ignored;
    error ? void(attempt->Socket.close(ignored)) : attempt->Open();
    if (auto done = std::exchange(attempt->OnDone, nullptr)) done();
  });
}

void TcpSocket::Poll() {
  auto current = state;  // a copy, because `onDone` may reconnect
  if (!current->IsConnecting) return;
  current->Io.restart();
  current->Io.poll();
}

std::size_t TcpSocket::Receive(std::span<std::uint8_t> buffer) {
  RequireConnection(state->IsConnected);
  boost::system::error_code error;
  std::size_t count = state->Socket.read_some(asio::buffer(buffer.data(), buffer.size()), error);
  if (error) ThrowIo(error);
  return count;
}

void TcpSocket::Send(std::span<const std::uint8_t> data) {
  RequireConnection(state->IsConnected);
  if (state->Unsent.size() + data.size() > MaxUnsent)
    throw IoError("the server has stopped reading: too much data is waiting");
  state->Unsent.insert(state->Unsent.end(), data.begin(), data.end());
  state->Flush();
}

void TcpSocket::State::Flush() {
  std::size_t sent = 0;
  boost::system::error_code error;
  while (sent < Unsent.size() && !error) {
    sent += Socket.write_some(asio::buffer(Unsent.data() + sent, Unsent.size() - sent), error);
  }
  Unsent.erase(Unsent.begin(), Unsent.begin() + static_cast<std::ptrdiff_t>(sent));
  if (error && error != asio::error::would_block) ThrowIo(error);
}

void TcpSocket::Close() {
  RequireConnection(state->IsConnected || state->IsConnecting);
  state = std::make_shared<State>();
}

struct TcpListener::Door {
  asio::io_context Io;
  tcp::acceptor Acceptor{Io};
};

TcpListener::TcpListener(int port) : door(std::make_unique<Door>()) {
  const tcp::endpoint address(asio::ip::address_v4::loopback(), static_cast<unsigned short>(port));
  boost::system::error_code error;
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
  if (error) return nullptr;
  state->Open();
  return std::make_unique<TcpSocket>(std::move(state));
}

}  // namespace game
