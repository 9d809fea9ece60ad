#include <netinet/tcp.h>
#include <poll.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>

#include "framework/needs/log.h"
#include "net/connection/net_socket.h"

namespace game {

namespace asio = boost::asio;
using asio::ip::tcp;

/// Shared, so that `Poll` can end after `OnDone` has connected the socket again or destroyed it.
struct TcpSocket::State {
  asio::io_context Io;
  tcp::socket Socket{Io};
  bool IsConnected = false, IsConnecting = false;
  std::string Host;
  int Port = 0;
  std::optional<HostLookup> Lookup;  // of the host's address, until it is known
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
  void Connect(const std::string& address) {
    Socket.open(tcp::v4());
    LimitSilence();
    const tcp::endpoint server(asio::ip::make_address_v4(address), static_cast<unsigned short>(Port));
    Socket.async_connect(server, [this](const boost::system::error_code& error) {
      IsConnecting = false;
      boost::system::error_code ignored;
      error ? void(Socket.close(ignored)) : Open();
      if (auto done = std::exchange(OnDone, nullptr)) done();
    });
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

std::string TcpSocket::AddressOf(const std::string& host, const HostLookup& lookup) {
  if (lookup.Addresses().empty())
    throw NoUsableAddressException(FormatText("cannot find the address of {0}: {1}", host, lookup.Problem()));
  for (const std::string& address : lookup.Addresses()) {
    if (address.find(':') == std::string::npos) return address;
  }
  ILog& log = Log::LoggerOf<TcpSocket>();
  log.Error(FormatText("{0} has no IPv4 address", host));
  log.Error(FormatText("The host has {0} IPv6 addresses", lookup.Addresses().size()));
  for (const std::string& address : lookup.Addresses()) log.Error(FormatText("IPv6 address: {0}", address));
  throw NoUsableAddressException(FormatText("{0} has no IPv4 address", host));
}

void TcpSocket::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (state->IsConnected || state->IsConnecting)
    throw InvalidOperationError("the socket is already connected or connecting");
  state = std::make_shared<State>();
  state->Host = host;
  state->Port = port;
  state->Lookup.emplace(host);
  state->OnDone = std::move(onDone);
  state->IsConnecting = true;
}

void TcpSocket::Poll() {
  auto current = state;  // a copy, because `onDone` may reconnect
  if (!current->IsConnecting) return;
  if (current->Lookup) {
    if (!current->Lookup->IsDone()) return;
    const HostLookup lookup = *std::exchange(current->Lookup, std::nullopt);
    current->IsConnecting = false;  // if there is no address
    const std::string address = AddressOf(current->Host, lookup);
    current->IsConnecting = true;
    current->Connect(address);
  }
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
