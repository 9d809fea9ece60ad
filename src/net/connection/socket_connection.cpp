/*
 * Moves commands between the game and a socket. Read first executes what an earlier call left
 * over, then takes bytes from the socket, lets the codec turn them into blocks of commands and
 * executes these until the time is used up. In the other direction, Enqueue collects batches and
 * SendPending encodes and sends them. A command may itself reconnect, so the loops compare
 * connectionNumber with the value they started with and drop the rest when it has changed.
 */
#include "net/connection/socket_connection.h"

#include "framework/engine/engine.h"
#include "framework/entities/entity_pool.h"
#include "net/connection/network_bridge.h"
#include "net/sharing/server_traffic.h"

namespace game {
namespace {

/// Describes an error and its inner errors.
std::string Explain(std::exception_ptr error) {
  std::string text = DescribeError(error);
  try {
    std::rethrow_exception(error);
  } catch (const Error& known) {
    if (known.Inner()) text += "; " + Explain(known.Inner());
  } catch (...) {
  }
  return text;
}

}  // namespace

SocketConnection::SocketConnection(std::unique_ptr<PacketCodec> codec, std::unique_ptr<INetSocket> socket)
    : codec(std::move(codec)), socket(std::move(socket)), readBuffer(51200), log(Log::LoggerOf<SocketConnection>()) {
  // The codec calls this while it is still decoding a block. Capturing `this` is possible because
  // the codec belongs to this object.
  if (this->codec) this->codec->RunAtOnce = [this](INetCommand& command) { return ExecuteAtOnce(command); };
}

void SocketConnection::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (!socket->IsConnected()) ForgetLastConnection();
  socket->Connect(host, port, std::move(onDone));
}

/// Removes everything that came from the last server, and all that waits to be sent to it. The next server may use the
/// same ids, and does not continue an incomplete block.
void SocketConnection::ForgetLastConnection() {
  // Raised before anything is cleared, so that a loop further up the stack, whose command has
  // caused the reconnect, notices that its batch is obsolete.
  ++connectionNumber;
  hasHeard = false;
  codec->Reset();
  pending.Clear();
  auto entities = Entities ? Entities->EntitiesFromOutside() : std::vector<EntityPointer>();
  for (auto entity = entities.rbegin(); entity != entities.rend(); ++entity) {
    IEngine& engine = EngineService->GetEngine();
    // A handler that throws during the deletion must not keep the remaining entities alive. The
    // second check of IsAlive is needed because the first deletion may have succeeded before the
    // exception.
    try {
      if ((*entity)->IsAlive()) engine.DeleteEntity(**entity);
    } catch (const std::exception&) {
      log.Error(FormatText("Entity {0} is deleted without events after an exception", *entity),
                std::current_exception());
      if ((*entity)->IsAlive()) engine.DeleteEntitySilently(**entity);
    }
    Entities->Release((*entity)->Id());
  }
  if (Bridge) Bridge->FlushCommands();
  for (CommandBatch& batch : sendQueue) BatchPool->Release(std::move(batch));
  sendQueue.clear();
  queuedCommands = 0;
}

void SocketConnection::Read(int budgetMs, int pendingDelayMs) {
  const std::int64_t now = WallClock::UnixMilliseconds();
  // A budget below 1 means no limit. With a budget of 5 at time 1000, no further command starts
  // from 1005 on.
  const std::int64_t deadline = budgetMs < 1 ? INT64_MAX : now + budgetMs;
  // Older commands have to run before newer ones, so nothing is read while some of them are left.
  if (!ExecutePending(now, deadline)) return;
  socket->Poll();
  Receive();
  // Reads all blocks, even if no time is left to execute them: their commands wait in `pending`.
  const int number = connectionNumber;
  for (bool isInTime = true;;) {
    CommandBatch batch = BatchPool->Rent();
    ScopeExit release([&] { BatchPool->Release(std::move(batch)); });
    // Declared after `release` and therefore run before it: the rest is copied to `pending` before
    // the batch returns to the pool. The due time is set only when `pending` was empty, so it
    // belongs to the oldest command and later blocks do not postpone it.
    ScopeExit keepRest([&] {  // even if a command throws
      if (number != connectionNumber || batch.IsEmpty()) return;
      if (pending.IsEmpty()) pendingDueMs = now + pendingDelayMs;
      pending.AddRange(batch);
    });
    if (!TryRead(batch)) return;
    if (number != connectionNumber) return;
    hasHeard = true;
    if (isInTime) isInTime = ExecuteUntil(batch, deadline);
  }
}

void SocketConnection::Receive() {
  if (!socket->IsConnected() || !socket->CanRead()) return;
  const std::size_t available = socket->Available();
  // A socket that is readable but has no bytes has reached the end of the stream.
  if (available == 0) return Disconnect(ConnectionError::ClosedByPeer);
  // The buffer grows to the largest amount seen and does not shrink: 60000 available bytes replace
  // the initial 51200.
  if (readBuffer.size() < available) readBuffer = std::vector<std::uint8_t>(available);
  std::size_t got = 0;
  try {
    got = socket->Receive(std::span(readBuffer).first(available));
  } catch (const std::exception&) {
    RaiseError(ConnectionError::ReceiveFailed, std::current_exception());
  }
  if (log.IsEnabled(LogLevel::Info)) log.Info(FormatText("Received {0} bytes", got));
  codec->Append(std::span(readBuffer).first(got));
}

/// Executes a command before the rest of its block is read, because the rest may need its value. After an exception,
/// the block is still read.
bool SocketConnection::ExecuteAtOnce(INetCommand& command) {
  const int number = connectionNumber;
  try {
    Execute(command);
  } catch (const std::exception&) {
    immediateErrors.push_back(std::current_exception());
  }
  return number == connectionNumber;
}

bool SocketConnection::TryRead(CommandBatch& batch) {
  isDecoding = true;
  ScopeExit done([&] { isDecoding = false; });
  ScopeExit report([&] {
    for (auto& error : std::exchange(immediateErrors, {}))
      log.Error("A value or message from the server cannot be processed", error);
  });
  try {
    if (!codec->TryReadCommands(batch)) return false;
  } catch (const std::exception&) {  // the start of the next block is unknown
    batch.Clear();
    codec->Reset();
    Disconnect(ConnectionError::ProcessingFailed, Explain(std::current_exception()));
    RaiseError(ConnectionError::ProcessingFailed, std::current_exception());
  }
  if (immediateErrors.empty()) return true;
  // The first error is thrown, and `report` logs the others while the stack unwinds. The commands
  // already decoded into the batch are kept by the caller.
  auto first = immediateErrors.front();
  immediateErrors.erase(immediateErrors.begin());
  RaiseError(ConnectionError::ProcessingFailed, first);
}

void SocketConnection::Execute(INetCommand& command) {
  if (log.IsEnabled(LogLevel::Info)) log.Info(command.ToText());
  command.Execute(command.RunsAtOnce() ? nullptr : &EngineService->GetEngine());
  ServerTraffic::Received().Invoke(command);
}

bool SocketConnection::ExecutePending(std::int64_t now, std::int64_t deadline) {
  if (pending.IsEmpty()) return true;
  // Overdue commands run without a time limit, so a small budget cannot delay them forever.
  // Commands left at 1000 with a delay of 200 are due at 1200; a call at 1201 executes all of
  // them, however long it takes.
  return ExecuteUntil(pending, pendingDueMs < now ? INT64_MAX : deadline);
}

bool SocketConnection::ExecuteUntil(CommandBatch& batch, std::int64_t deadline) {
  auto& commands = batch.Commands;
  std::size_t executed = 0;
  ScopeExit drop([&] {  // a command that reconnects has already cleared the list
    commands.erase(commands.begin(),
                   commands.begin() + static_cast<std::ptrdiff_t>(std::min(executed, commands.size())));
  });
  for (const int number = connectionNumber; executed < commands.size();) {
    if (number != connectionNumber) {  // the last command has reconnected, so the rest is obsolete
      executed = commands.size();
      return true;
    }
    if (deadline != INT64_MAX && WallClock::UnixMilliseconds() >= deadline) return false;
    // The command counts as executed before it runs, so one that throws is not repeated in the
    // next frame. The shared pointer keeps it alive if it reconnects and thereby clears the list.
    std::shared_ptr<INetCommand> command = commands[executed++];
    try {
      Execute(*command);
    } catch (const std::exception&) {
      RaiseError(ConnectionError::ProcessingFailed, std::current_exception());
    }
  }
  return true;
}

void SocketConnection::Enqueue(CommandBatch batch) {
  queuedCommands += batch.Commands.size();
  sendQueue.push_back(std::move(batch));
}

/// Whether the socket can take more data. The call also sends data that is still waiting in the socket, so it can fail
/// like sending.
bool SocketConnection::CanSend() {
  try {
    if (socket->CanWrite()) return true;
    // A full socket is normal for a while and only postpones sending. The limit turns a lasting
    // blockage into an error, which closes the connection.
    if (queuedCommands > MaxQueued) throw IoError("the server has stopped reading: too many commands are waiting");
    return false;
  } catch (const IoError&) {
    RaiseError(ConnectionError::SendFailed, std::current_exception());
  }
}

void SocketConnection::SendPending() {
  if (!socket->IsConnected() || !CanSend()) return;
  std::exception_ptr failure;
  while (!sendQueue.empty()) {
    CommandBatch batch = std::move(sendQueue.front());
    sendQueue.pop_front();
    queuedCommands -= batch.Commands.size();
    ScopeExit release([&] { BatchPool->Release(std::move(batch)); });
    outgoing.Clear();
    try {
      auto unwritten = codec->EncodeCommands(batch, outgoing);
      // An encoding error is held back until the queue is empty, so that one bad batch does not
      // stop the batches behind it.
      if (!failure) failure = unwritten;
    } catch (const std::exception&) {
      failure = std::current_exception();
      continue;
    }
    try {
      socket->Send(outgoing.Content());
    } catch (const std::exception&) {
      RaiseError(ConnectionError::SendFailed, std::current_exception());
    }
  }
  if (failure) RaiseError(ConnectionError::EncodeFailed, failure);
}

void SocketConnection::RaiseError(ConnectionError kind, std::exception_ptr error) {
  const std::string text = Explain(error);
  // Only errors of the socket close the connection here. After an encoding error or a failed
  // command it stays open, and the caller just gets the exception.
  if (kind == ConnectionError::ReceiveFailed || kind == ConnectionError::SendFailed) Disconnect(kind, text);
  throw NetworkConnectionException(FormatText("{0}: {1}", kind, text), error);
}

// Closes the socket only. Entities and waiting commands remain until the next Connect calls
// ForgetLastConnection.
void SocketConnection::Disconnect(ConnectionError reason, std::string_view detail) {
  if (!socket->IsConnected()) return log.Warn(FormatText("There is no connection to close: {0}", reason));
  log.Info(FormatText("Connection closed: {0} {1}", reason, detail));
  try {
    socket->Close();
  } catch (const std::exception&) {
    // Logged and not thrown, so that RaiseError can still throw the error that led here.
    log.Fatal("Cannot close the connection", std::current_exception());
  }
}

}  // namespace game
