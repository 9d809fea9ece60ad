#pragma once

#include "framework/framework.h"

namespace game {

/// Bytes to and from a server. Nothing here waits, except for the name of the host.
class INetSocket {
 public:
  virtual ~INetSocket() = default;
  virtual bool IsConnected() const = 0;
  virtual std::size_t Available() = 0;  // bytes that can be received now
  virtual bool CanRead() = 0;           // also when the other side has closed: then nothing is available
  virtual bool CanWrite() = 0;
  /// `onDone` is called once, by a later Poll; IsConnected tells how it went. InvalidOperationError while connected,
  /// NoUsableAddressException for a host without an IPv4 address.
  virtual void Connect(const std::string& host, int port, std::function<void()> onDone) = 0;
  virtual void Poll() = 0;
  virtual std::size_t Receive(std::span<std::uint8_t> buffer) = 0;  // IoError
  virtual void Send(std::span<const std::uint8_t> data) = 0;        // all of it, as fast as the line takes it; IoError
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
  std::shared_ptr<State> state;
};

/// Waits on this machine for others to connect.
class TcpListener {
 public:
  explicit TcpListener(int port);  // 0: any free one; IoError for one that is taken
  ~TcpListener();
  int Port() const;
  std::unique_ptr<INetSocket> Accept();  // null if no connection is waiting

 private:
  struct Door;
  std::unique_ptr<Door> door;
};

/// The same over binary WebSocket messages.
class WebSocketSocket final : public INetSocket {
 public:
  WebSocketSocket();
  ~WebSocketSocket() override;
  bool IsConnected() const override;
  std::size_t Available() override;  // the length of the next message
  bool CanRead() override;
  bool CanWrite() override;
  void Connect(const std::string& host, int port, std::function<void()> onDone) override;
  void Poll() override;
  std::size_t Receive(std::span<std::uint8_t> buffer) override;
  void Send(std::span<const std::uint8_t> data) override;
  void Close() override;

 private:
  struct State;
  std::shared_ptr<State> state;
};

}  // namespace game
