/*
 * Implements the client socket over WebSocket and makes its messages look like a stream of bytes
 * to the caller. After the TCP connection and the handshake, a chain of asynchronous reads fills
 * Inbox and a chain of writes empties Outbox; both advance only while Poll runs. Received messages
 * and a stored error outlive the connection, so IsConnected stays true until the caller has taken
 * the messages.
 */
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
  std::string Server;  // "example.org:5090"
  // The last two ensure that at most one read and one write are under way, as the stream requires.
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
    // The callback may connect again, so the flags are settled before it runs.
    if (auto done = std::exchange(OnDone, nullptr)) done();
  }

  void Connect(const std::string& address, int port) {
    const tcp::endpoint server(asio::ip::make_address_v4(address), static_cast<unsigned short>(port));
    Stream.next_layer().open(tcp::v4());
    IsConnecting = true;
    // A failed attempt leaves `Error` empty. Otherwise IsConnected would report a connection that
    // never existed.
    Stream.next_layer().async_connect(server, [this](const ErrorCode& error) { error ? Finish(false) : Handshake(); });
  }

  void Handshake() {
    Stream.next_layer().set_option(tcp::no_delay(true));
    Stream.binary(true);
    Stream.read_message_max(MaxMessage);
    Stream.set_option(beast::websocket::stream_base::decorator(
        [](beast::websocket::request_type& request) { request.set("Sec-WebSocket-Protocol", "binary"); }));
    Stream.async_handshake(Server, "/", [this](const ErrorCode& error) { Finish(!error); });
  }

  void Read() {
    // Stops reading while 32 MiB wait, which in turn slows the server down. As the check comes
    // before a message is read, the Inbox can exceed the limit by one message: just under 32 MiB
    // plus 16 MiB gives almost 48 MiB.
    if (IsReading || !IsOpen || InboxBytes >= MaxWaiting) return;
    IsReading = true;
    Stream.async_read(Incoming, [this](const ErrorCode& error, std::size_t) {
      IsReading = false;
      if (error) return Fail(error);
      auto* data = static_cast<const std::uint8_t*>(Incoming.cdata().data());
      // An empty message is skipped, because Available would return 0 for it and the caller would
      // take that for the end of the connection.
      if (Incoming.size() > 0) Inbox.emplace_back(data, data + Incoming.size());
      InboxBytes += Incoming.size();
      Incoming.clear();
      Read();
    });
  }

  void Write() {
    if (IsWriting || !IsOpen || Outbox.empty()) return;
    IsWriting = true;
    // The buffer refers to the front of Outbox, which must stay there until the callback.
    // Appending to a deque does not move its elements, so Send may add messages meanwhile.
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
    // A regular end is not an error: the caller sees it as 0 available bytes once Inbox is empty.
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

WebSocketSocket::WebSocketSocket() = default;
WebSocketSocket::~WebSocketSocket() = default;

// Stays true until the caller has received all messages that arrived before the connection ended.
bool WebSocketSocket::IsConnected() const {
  return state && (state->IsOpen || !state->Inbox.empty() || !state->Error.empty());
}

bool WebSocketSocket::IsInUse() const { return attempt || IsConnected() || (state && state->IsConnecting); }

// Offers one message at a time, so with waiting messages of 100 and 50 bytes the result is 100.
std::size_t WebSocketSocket::Available() { return !state || state->Inbox.empty() ? 0 : state->Inbox.front().size(); }

WebSocketSocket::State& WebSocketSocket::Connection() const {
  if (!state) ThrowNullReference("connection");
  return *state;
}

bool WebSocketSocket::CanRead() {
  Poll();
  // Also true after the end, since the caller learns of it only by trying to read.
  return !Connection().Inbox.empty() || !state->IsOpen;
}

bool WebSocketSocket::CanWrite() {
  Poll();
  return Connection().IsOpen && state->Outbox.empty();
}

void WebSocketSocket::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (IsInUse()) throw InvalidOperationError("the socket is already connected or connecting");
  state.reset();
  attempt.emplace(host, port, std::move(onDone));
}

void WebSocketSocket::Poll() {
  ConnectAttempt::Continue(attempt, [this](ConnectAttempt& found, const std::string& address) {
    auto next = std::make_shared<State>();
    next->Server = FormatText("{0}:{1}", found.Host, found.Port);
    next->OnDone = std::move(found.OnDone);
    next->Connect(address, found.Port);
    state = std::move(next);
  });
  if (auto current = state) current->Poll();  // a copy, because `onDone` may reconnect
}

std::size_t WebSocketSocket::Receive(std::span<std::uint8_t> buffer) {
  // Waiting messages come before the stored error, so nothing that arrived in time is lost.
  if (Connection().Inbox.empty()) return state->ThrowError(), 0;
  const auto message = std::move(state->Inbox.front());
  state->Inbox.pop_front();
  state->InboxBytes -= message.size();
  // Continues a chain of reads that stopped at the limit; InboxBytes has to be reduced first.
  state->Read();
  // The buffer must hold the whole message, whose size Available returns beforehand.
  if (message.size() > buffer.size()) ThrowIndexError(static_cast<std::ptrdiff_t>(message.size()), buffer.size());
  std::copy(message.begin(), message.end(), buffer.begin());
  return message.size();
}

void WebSocketSocket::Send(std::span<const std::uint8_t> data) {
  Connection().ThrowError();
  if (state->OutboxBytes + data.size() > State::MaxWaiting)
    throw IoError("the server has stopped reading: too much data is waiting");
  state->Outbox.emplace_back(data.begin(), data.end());
  state->OutboxBytes += data.size();
  state->Write();
  Poll();
  // Checked again because Poll may just have run the callback of a failed write.
  Connection().ThrowError();
}

void WebSocketSocket::Close() {
  if (!IsInUse()) ThrowNullReference("connection");
  // Also cancels an attempt that still has no address.
  attempt.reset();
  state.reset();
}

}  // namespace game
