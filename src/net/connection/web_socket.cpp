#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

#include "net/connection/net_socket.h"

namespace game {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using ErrorCode = boost::system::error_code;

/// All callbacks run in Io.poll().
struct WebSocketSocket::State {
  static constexpr std::size_t MaxWaiting = 32 << 20, MaxMessage = 16 << 20;

  asio::io_context Io;
  beast::websocket::stream<tcp::socket> Stream{Io};
  std::string Host;
  int Port = 0;
  std::optional<HostLookup> Lookup;  // of the host's address, until it is known
  bool IsConnecting = false, IsOpen = false, IsReading = false, IsWriting = false;
  std::function<void()> OnDone;
  std::deque<std::vector<std::uint8_t>> Inbox, Outbox;
  std::size_t InboxBytes = 0, OutboxBytes = 0;
  beast::flat_buffer Incoming;
  std::string Error;

  void Finish(bool isOpen) {
    IsConnecting = false;
    IsOpen = isOpen;
    if (isOpen) Read();
    if (auto done = std::exchange(OnDone, nullptr)) done();
  }

  void Connect(const std::string& address) {
    const tcp::endpoint server(asio::ip::make_address_v4(address), static_cast<unsigned short>(Port));
    Stream.next_layer().async_connect(server, [this](const ErrorCode& error) { error ? Finish(false) : Handshake(); });
  }

  void Handshake() {
    Stream.next_layer().set_option(tcp::no_delay(true));
    Stream.binary(true);
    Stream.read_message_max(MaxMessage);
    Stream.set_option(beast::websocket::stream_base::decorator(
        [](beast::websocket::request_type& request) { request.set("Sec-WebSocket-Protocol", "binary"); }));
    Stream.async_handshake(FormatText("{0}:{1}", Host, Port), "/", [this](const ErrorCode& error) { Finish(!error); });
  }

  void Read() {
    if (IsReading || !IsOpen || InboxBytes >= MaxWaiting) return;
    IsReading = true;
    Stream.async_read(Incoming, [this](const ErrorCode& error, std::size_t) {
      IsReading = false;
      if (error) return Fail(error);
      auto* data = static_cast<const std::uint8_t*>(Incoming.cdata().data());
      if (Incoming.size() > 0) Inbox.emplace_back(data, data + Incoming.size());
      InboxBytes += Incoming.size();
      Incoming.clear();
      Read();
    });
  }

  void Write() {
    if (IsWriting || !IsOpen || Outbox.empty()) return;
    IsWriting = true;
    Stream.async_write(asio::buffer(Outbox.front()), [this](const ErrorCode& error, std::size_t) {
      IsWriting = false;
      if (error) return Fail(error);
      OutboxBytes -= Outbox.front().size();
      Outbox.pop_front();
      Write();
    });
  }

  void Fail(const ErrorCode& error) {
    IsOpen = false;
    if (error != beast::websocket::error::closed && error != asio::error::eof) Error = error.message();
  }

  void Poll() {
    Io.restart();
    Io.poll();
  }
  void ThrowError() const {
    if (!Error.empty()) throw IoError(Error);
  }
};

WebSocketSocket::WebSocketSocket() : state(std::make_shared<State>()) {}
WebSocketSocket::~WebSocketSocket() = default;

// Stays true until the caller has received all messages that arrived before the connection ended.
bool WebSocketSocket::IsConnected() const { return state->IsOpen || !state->Inbox.empty() || !state->Error.empty(); }

std::size_t WebSocketSocket::Available() { return state->Inbox.empty() ? 0 : state->Inbox.front().size(); }

bool WebSocketSocket::CanRead() {
  Poll();
  return !state->Inbox.empty() || !state->IsOpen;
}

bool WebSocketSocket::CanWrite() {
  Poll();
  return state->IsOpen && state->Outbox.empty();
}

void WebSocketSocket::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (IsConnected() || state->IsConnecting)
    throw InvalidOperationError("the socket is already connected or connecting");
  state = std::make_shared<State>();
  state->Host = host;
  state->Port = port;
  state->Lookup.emplace(host);
  state->OnDone = std::move(onDone);
  state->IsConnecting = true;
}

void WebSocketSocket::Poll() {
  auto current = state;  // a copy, because `onDone` may reconnect
  if (current->Lookup) {
    if (!current->Lookup->IsDone()) return;
    const HostLookup lookup = *std::exchange(current->Lookup, std::nullopt);
    current->IsConnecting = false;  // if there is no address
    const std::string address = TcpSocket::AddressOf(current->Host, lookup);
    current->IsConnecting = true;
    current->Connect(address);
  }
  current->Poll();
}

std::size_t WebSocketSocket::Receive(std::span<std::uint8_t> buffer) {
  if (state->Inbox.empty()) return state->ThrowError(), 0;
  const auto message = std::move(state->Inbox.front());
  state->Inbox.pop_front();
  state->InboxBytes -= message.size();
  state->Read();
  if (message.size() > buffer.size()) ThrowIndexError(static_cast<std::ptrdiff_t>(message.size()), buffer.size());
  std::copy(message.begin(), message.end(), buffer.begin());
  return message.size();
}

void WebSocketSocket::Send(std::span<const std::uint8_t> data) {
  state->ThrowError();
  if (state->OutboxBytes + data.size() > State::MaxWaiting)
    throw IoError("the server has stopped reading: too much data is waiting");
  state->Outbox.emplace_back(data.begin(), data.end());
  state->OutboxBytes += data.size();
  state->Write();
  Poll();
  state->ThrowError();
}

void WebSocketSocket::Close() {
  if (!IsConnected() && !state->IsConnecting) ThrowNullReference("connection");
  state = std::make_shared<State>();
}

}  // namespace game
