/*
 * Declares the client side of a connection, which joins a codec and a socket of whatever kind and
 * adds the queues between them and the game. Received commands can outlast a call of Read in
 * `pending`, and commands to be sent wait in `sendQueue` until SendPending. Errors reach the
 * caller as NetworkConnectionException.
 */
#pragma once

#include "framework/needs/log.h"
#include "net/connection/command_codec.h"
#include "net/connection/net_socket.h"

namespace game {

class IEngineService;
class NetworkBridge;

/// The reason why a connection has ended or failed.
enum class ConnectionError : std::int32_t {
  Requested = 0,
  ClosedByPeer = 1,
  ReceiveFailed = 3,
  ProcessingFailed = 4,
  EncodeFailed = 6,
  SendFailed = 7,
};
// Repeats the enumerators by hand, so a new reason has to be added here too.
NAMES(ConnectionError, Requested, ClosedByPeer, ReceiveFailed, ProcessingFailed, EncodeFailed, SendFailed)

struct NetworkConnectionException : Error {
  using Error::Error;
};

class SocketConnection : public INetClient {
 public:
  static constexpr std::size_t MaxQueued = 100000;  // commands; if more are waiting, the connection ends

  SocketConnection(std::unique_ptr<PacketCodec> codec, std::unique_ptr<INetSocket> socket);

  bool IsConnected() const override { return socket->IsConnected(); }
  bool HasHeard() const override { return hasHeard; }
  bool IsDecoding() const override { return isDecoding; }
  void Connect(const std::string& host, int port, std::function<void()> onDone) override;
  void Poll() override { socket->Poll(); }
  void Read(int budgetMs, int pendingDelayMs) override;
  void SendPending() override;
  void Enqueue(CommandBatch batch) override;
  void Disconnect() override { Disconnect(ConnectionError::Requested); }
  void SetSplitComposite(bool value) override { codec->SplitComposite = value; }

  static inline Injected<CommandListPool> BatchPool;
  static inline Injected<IEngineService> EngineService;
  static inline Injected<EntityPool> Entities;
  static inline Injected<NetworkBridge> Bridge;

 private:
  void ForgetLastConnection();
  bool ExecutePending(std::int64_t now, std::int64_t deadline);
  bool ExecuteUntil(CommandBatch& batch, std::int64_t deadline);  // keeps the commands that were not executed
  void Execute(INetCommand& command);
  bool ExecuteAtOnce(INetCommand& command);  // false if the command has reconnected
  bool TryRead(CommandBatch& batch);
  void Receive();
  bool CanSend();
  [[noreturn]] void RaiseError(ConnectionError kind, std::exception_ptr error);
  void Disconnect(ConnectionError reason, std::string_view detail = {});

  std::unique_ptr<PacketCodec> codec;
  std::unique_ptr<INetSocket> socket;
  std::vector<std::uint8_t> readBuffer;
  std::deque<CommandBatch> sendQueue;
  // The sum of the commands in all batches of `sendQueue`. Every change of the queue must adjust
  // it, because CanSend compares it with MaxQueued.
  std::size_t queuedCommands = 0;
  // Reused for all batches; cleared before each one is encoded.
  MemoryCodecStream outgoing;
  // Decoded commands for which there was no time, oldest first.
  CommandBatch pending;
  // Unix time from which `pending` ignores the budget; has a meaning only while `pending` is not
  // empty.
  std::int64_t pendingDueMs = 0;
  // Counts the calls of ForgetLastConnection, so that running loops can detect a reconnect.
  int connectionNumber = 0;
  // `isDecoding` is set only during TryRead. `hasHeard` becomes true after the first complete
  // block and false before the next connection.
  bool isDecoding = false, hasHeard = false;
  std::vector<std::exception_ptr> immediateErrors;  // errors of `ExecuteAtOnce`, reported after the block
  ILog& log;
};

}  // namespace game
