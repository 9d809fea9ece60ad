#pragma once

#include "framework/framework.h"

namespace game {

class IEngine;

/// A message between the client and the server.
struct INetCommand : Described {
  virtual void Execute(IEngine* engine) = 0;
  virtual bool RunsAtOnce() const { return false; }  // executed while the block is read, without an engine
  virtual std::string ToText() const = 0;
};

/// Commands that are sent together, as one block.
struct CommandBatch {
  std::vector<std::shared_ptr<INetCommand>> Commands;

  void Add(std::shared_ptr<INetCommand> command) { Commands.push_back(std::move(command)); }
  void AddRange(const CommandBatch& other) {
    Commands.insert(Commands.end(), other.Commands.begin(), other.Commands.end());
  }
  void Clear() { Commands.clear(); }
  bool IsEmpty() const { return Commands.empty(); }
};

/// The connection to the game server. Everything happens in calls from the game's frame.
class INetClient {
 public:
  virtual ~INetClient() = default;
  virtual bool IsConnected() const = 0;
  virtual bool HasHeard() const = 0;    // whether a block was received
  virtual bool IsDecoding() const = 0;  // changes made now come from the server

  /// A later `Poll` calls `onDone` once, after success or failure. `IsConnected` tells the result.
  virtual void Connect(const std::string& host, int port, std::function<void()> onDone) = 0;
  virtual void Poll() = 0;  // continues an attempt to connect
  /// Executes received commands, for at most `budgetMs` (0: no limit). Commands that have waited longer than
  /// `pendingDelayMs` are executed without a limit.
  virtual void Read(int budgetMs, int pendingDelayMs) = 0;
  virtual void SendPending() = 0;
  virtual void Enqueue(CommandBatch batch) = 0;
  virtual void Disconnect() = 0;
  virtual void SetSplitComposite(bool value) = 0;  // receives each component of a shared entity as a command
};

}  // namespace game
