#pragma once

#include "framework/engine/engine_listener.h"
#include "net/protocol/protocol.h"
#include "net/sharing/commands.h"

namespace game {

class ITemplateRegistry;

struct InvalidCommandIdException : Error {
  explicit InvalidCommandIdException(int id);
};

/// Reuses command objects that have no other owner any more.
class CommandPools : public EngineListener {
 public:
  CommandPools();
  std::shared_ptr<INetCommand> Rent(const ClassInfo& type);  // null if `type` is not a command of the protocol
  void End() override;

 private:
  struct Pool {
    const ClassInfo* Type;
    std::shared_ptr<INetCommand> (*Make)();
    void (*Reset)(INetCommand& command);
    std::vector<std::shared_ptr<INetCommand>> Free, Taken;
  };
  template <class Command>
  void CreatePool();
  std::vector<Pool> pools;
};

/// Reuses the lists of batches, so that they keep their memory.
class CommandListPool {
 public:
  CommandBatch Rent();  // returns an empty batch
  void Release(CommandBatch batch);

 private:
  std::vector<CommandBatch> free;
};

/// Writes and reads commands: one byte for the kind of command, then its fields.
class CommandCodec {
 public:
  explicit CommandCodec(ITemplateRegistry* templates);
  /// Also registers the codecs of entities, components, groups and templates. The optional parameters are for servers;
  /// on a client, these codecs use the registered services.
  void Init(IProtocol& protocol, std::function<EntityPointer(EntityId)> resolveEntity = nullptr,
            IGroupRegistry* groups = nullptr);

  void Encode(ProtocolBuffer& buffer, const std::shared_ptr<INetCommand>& command);
  std::shared_ptr<INetCommand> Decode(ProtocolBuffer& buffer);  // throws InvalidCommandIdException
  static inline Injected<CommandPools> Pools;

 private:
  template <class Command>
  void Add(CommandId id);
  struct Kind {
    const ClassInfo* Type = nullptr;
    std::shared_ptr<INetCommand> (*Make)() = nullptr;
    ICodec* Codec = nullptr;
  };
  std::array<Kind, 10> kinds;  // by command id
  ITemplateRegistry* templates;
};

/// Writes and reads batches of commands as blocks. Received bytes are stored here until their block is complete.
class PacketCodec {
 public:
  PacketCodec(IProtocol& protocol, std::shared_ptr<CommandCodec> commands);

  bool SplitComposite = false;  // splits a shared entity into one command for each component
  /// Executes a command for which `RunsAtOnce` is true, before the next command of its block is read. If the function
  /// returns false, the rest of the block is skipped. If it is empty, such commands are added to the batch like all
  /// others.
  std::function<bool(INetCommand&)> RunAtOnce;

  void Append(std::span<const std::uint8_t> bytes);
  bool TryReadCommands(CommandBatch& batch);  // appends the next block's commands; false if no block is complete
  /// Appends the batch to `target` as one block. Commands that cannot be written are skipped; the first such error is
  /// returned.
  std::exception_ptr EncodeCommands(const CommandBatch& batch, MemoryCodecStream& target);
  void Reset() { received.Clear(); }

 private:
  void DecodeCommands(ProtocolBuffer& block, CommandBatch& batch);
  bool SplitCompositeCommand(const std::shared_ptr<INetCommand>& command, CommandBatch& batch);

  IProtocol& protocol;
  std::shared_ptr<CommandCodec> commands;
  MemoryCodecStream received;  // its position is the start of the next block
};

}  // namespace game
