#pragma once

#include "net/connection/connect_attempt.h"

namespace game {

/// Sends and receives bytes. No call blocks.
class INetSocket {
 public:
  virtual ~INetSocket() = default;
  virtual bool IsConnected() const = 0;
  virtual std::size_t Available() = 0;  // bytes that can be received now
  virtual bool CanRead() = 0;           // also true if the other side has closed; `Available` is 0 then
  virtual bool CanWrite() = 0;
  /// A later `Poll` calls `onDone` once; `IsConnected` tells the result. Throws InvalidOperationError if the socket is
  /// connected.
  virtual void Connect(const std::string& host, int port, std::function<void()> onDone) = 0;
  /// Throws IoError, without calling `onDone`, if the host has no IPv4 address or no socket can be opened.
  virtual void Poll() = 0;
  virtual std::size_t Receive(std::span<std::uint8_t> buffer) = 0;  // throws IoError
  virtual void Send(std::span<const std::uint8_t> data) = 0;        // stores what cannot be sent yet; throws IoError
  virtual void Close() = 0;
};

struct NoUsableAddressException : IoError {
  using IoError::IoError;
};

class TcpSocket final : public INetSocket {
 public:
  struct State;
  TcpSocket();
  explicit TcpSocket(std::shared_ptr<State> accepted);
  ~TcpSocket() override;
  bool IsConnected() const override;
  std::size_t Available() override;
  bool CanRead() override;
  bool CanWrite() override;
  void Connect(const std::string& host, int port, std::function<void()> onDone) override;
  void Poll() override;
  std::size_t Receive(std::span<std::uint8_t> buffer) override;
  void Send(std::span<const std::uint8_t> data) override;
  void Close() override;

 private:
  bool IsInUse() const;  // connected or connecting
  std::optional<ConnectAttempt> attempt;
  std::shared_ptr<State> state;  // null without a connection or a known address
};

/// Accepts connections from programs on the same computer.
class TcpListener {
 public:
  explicit TcpListener(int port);  // 0 chooses a free port; throws IoError if the port is in use
  ~TcpListener();
  int Port() const;
  std::unique_ptr<INetSocket> Accept();  // null if no connection is waiting

 private:
  struct Door;
  std::unique_ptr<Door> door;
};

/// Sends and receives binary WebSocket messages.
class WebSocketSocket final : public INetSocket {
 public:
  WebSocketSocket();
  ~WebSocketSocket() override;
  bool IsConnected() const override;
  std::size_t Available() override;  // length of the next message
  bool CanRead() override;
  bool CanWrite() override;
  void Connect(const std::string& host, int port, std::function<void()> onDone) override;
  void Poll() override;
  std::size_t Receive(std::span<std::uint8_t> buffer) override;
  void Send(std::span<const std::uint8_t> data) override;
  void Close() override;

 private:
  struct State;
  State& Connection() const;  // throws NullReferenceError if there is none
  bool IsInUse() const;       // connected or connecting
  std::optional<ConnectAttempt> attempt;
  std::shared_ptr<State> state;  // null without a connection or a known address
};

}  // namespace game
