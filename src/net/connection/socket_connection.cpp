#include "net/connection/socket_connection.h"

#include "framework/engine/engine.h"
#include "framework/entities/entity_pool.h"
#include "net/connection/server_traffic.h"

namespace game {
namespace {

/// An error and those inside of it.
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
  if (this->codec) this->codec->RunAtOnce = [this](INetCommand& command) { return ExecuteAtOnce(command); };
}

void SocketConnection::Connect(const std::string& host, int port, std::function<void()> onDone) {
  if (!socket->IsConnected()) ForgetLastConnection();
  socket->Connect(host, port, std::move(onDone));
}

/// The next server begins with nothing: it may use the same ids, and knows nothing of a block that was cut off.
void SocketConnection::ForgetLastConnection() {
  ++connectionNumber;
  hasHeard = false;
  codec->Reset();
  pending.Clear();
  auto entities = Entities ? Entities->EntitiesFromOutside() : std::vector<EntityPointer>();
  for (auto entity = entities.rbegin(); entity != entities.rend(); ++entity) {
    IEngine& engine = EngineService->GetEngine();
    try {
      if ((*entity)->IsAlive()) engine.DeleteEntity(**entity);
    } catch (const std::exception&) {
      log.Error(FormatText("{0} does not end well", *entity), std::current_exception());
      if ((*entity)->IsAlive()) engine.DeleteEntitySilently(**entity);
    }
    Entities->Release((*entity)->Id());
  }
}

void SocketConnection::Read(int budgetMs, int pendingDelayMs) {
  const std::int64_t now = WallClock::UnixMilliseconds();
  const std::int64_t deadline = budgetMs < 1 ? INT64_MAX : now + budgetMs;
  if (!ExecutePending(now, deadline)) return;
  socket->Poll();
  Receive();
  // Every block is read, also when the time is up: its commands wait in memory, not on the line.
  const int number = connectionNumber;
  for (bool isInTime = true;;) {
    CommandBatch batch = BatchPool->Rent();
    ScopeExit release([&] { BatchPool->Release(std::move(batch)); });
    ScopeExit keepRest([&] {  // also when a command fails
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
  if (available == 0) return Disconnect(ConnectionError::ClosedByPeer);
  if (readBuffer.size() < available) readBuffer = std::vector<std::uint8_t>(available);
  std::size_t got = 0;
  try {
    got = socket->Receive(std::span(readBuffer).first(available));
  } catch (const std::exception&) {
    RaiseError(ConnectionError::ReceiveFailed, std::current_exception());
  }
  if (log.IsEnabled(LogLevel::Info)) log.Info(FormatText("{0} bytes received", got));
  codec->Append(std::span(readBuffer).first(got));
}

/// A value or a notice is there for what follows it in its block. The block is read on when it fails.
bool SocketConnection::ExecuteAtOnce(INetCommand& command) {
  const int number = connectionNumber;
  try {
    Execute(command);
  } catch (const std::exception&) {
    failedAtOnce.push_back(std::current_exception());
  }
  return number == connectionNumber;
}

bool SocketConnection::TryRead(CommandBatch& batch) {
  isDecoding = true;
  ScopeExit done([&] { isDecoding = false; });
  ScopeExit report([&] {
    for (auto& error : std::exchange(failedAtOnce, {})) log.Error("what the server says at once fails", error);
  });
  try {
    if (!codec->TryReadCommands(batch)) return false;
  } catch (const std::exception&) {  // nobody knows where the next block begins, or what this one should have changed
    batch.Clear();
    codec->Reset();
    Disconnect(ConnectionError::ProcessingFailed, Explain(std::current_exception()));
    RaiseError(ConnectionError::ProcessingFailed, std::current_exception());
  }
  if (failedAtOnce.empty()) return true;
  auto first = failedAtOnce.front();
  failedAtOnce.erase(failedAtOnce.begin());
  RaiseError(ConnectionError::ProcessingFailed, first);
}

void SocketConnection::Execute(INetCommand& command) {
  if (log.IsEnabled(LogLevel::Info)) log.Info(command.ToText());
  command.Execute(command.RunsAtOnce() ? nullptr : &EngineService->GetEngine());
  ServerTraffic::Received().Invoke(command);
}

bool SocketConnection::ExecutePending(std::int64_t now, std::int64_t deadline) {
  if (pending.IsEmpty()) return true;
  return ExecuteUntil(pending, pendingDueMs < now ? INT64_MAX : deadline);
}

bool SocketConnection::ExecuteUntil(CommandBatch& batch, std::int64_t deadline) {
  auto& commands = batch.Commands;
  std::size_t executed = 0;
  ScopeExit drop([&] {  // connecting anew has emptied the list of those that waited
    commands.erase(commands.begin(),
                   commands.begin() + static_cast<std::ptrdiff_t>(std::min(executed, commands.size())));
  });
  for (const int number = connectionNumber; executed < commands.size();) {
    if (number != connectionNumber) {  // the last command has connected anew: the others come from another server
      executed = commands.size();
      return true;
    }
    if (deadline != INT64_MAX && WallClock::UnixMilliseconds() >= deadline) return false;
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

/// Asking moves on the bytes that still wait in the socket, so it can fail like sending.
bool SocketConnection::CanSend() {
  try {
    if (socket->CanWrite()) return true;
    if (queuedCommands > MaxQueued) throw IoError("the server does not read");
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
  if (kind == ConnectionError::ReceiveFailed || kind == ConnectionError::SendFailed) Disconnect(kind, text);
  throw NetworkConnectionException(FormatText("{0}: {1}", kind, text), error);
}

void SocketConnection::Disconnect(ConnectionError reason, std::string_view detail) {
  if (!socket->IsConnected()) return log.Warn(FormatText("no connection to close: {0}", reason));
  log.Info(FormatText("connection closed: {0} {1}", reason, detail));
  try {
    socket->Close();
  } catch (const std::exception&) {
    log.Fatal("the connection cannot be closed", std::current_exception());
  }
}

}  // namespace game
