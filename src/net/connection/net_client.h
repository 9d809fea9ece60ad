#pragma once

#include "framework/framework.h"

namespace game {

class IEngine;

/// One thing that the client and the server tell each other.
struct INetCommand : Described {
  virtual void Execute(IEngine* engine) = 0;
  virtual bool RunsAtOnce() const { return false; }  // while it is read, before all others, and without an engine
  virtual std::string ToText() const = 0;
};

/// Commands that travel together, as one block.
struct CommandBatch {
  std::vector<std::shared_ptr<INetCommand>> Commands;

  void Add(std::shared_ptr<INetCommand> command) { Commands.push_back(std::move(command)); }
  void AddRange(const CommandBatch& other) {
    Commands.insert(Commands.end(), other.Commands.begin(), other.Commands.end());
  }
  void Clear() { Commands.clear(); }
  bool IsEmpty() const { return Commands.empty(); }
};

/// The connection to the game server. All of it is polled from the frame.
class INetClient {
 public:
  virtual ~INetClient() = default;
  virtual bool IsConnected() const = 0;
  virtual bool HasHeard() const = 0;    // a block has come over this connection
  virtual bool IsDecoding() const = 0;  // what changes now, the server has told us

  /// `onDone` is called once, by a later Poll, whatever came of it: ask IsConnected.
  virtual void Connect(const std::string& host, int port, std::function<void()> onDone) = 0;
  virtual void Poll() = 0;  // takes a connection attempt further
  /// Executes what has arrived, for `budgetMs` at most (0: no limit). What is left over for longer than
  /// `pendingDelayMs` is executed whatever it takes.
  virtual void Read(int budgetMs, int pendingDelayMs) = 0;
  virtual void SendPending() = 0;
  virtual void Enqueue(CommandBatch batch) = 0;
  virtual void Disconnect() = 0;
  virtual void SetSplitComposite(bool value) = 0;  // components of a shared entity come one by one
};

}  // namespace game
