#pragma once

#include "framework/engine/engine_listener.h"
#include "net/protocol/protocol.h"
#include "net/sharing/commands.h"

namespace game {

class ITemplateRegistry;

struct InvalidCommandIdException : Error {
  explicit InvalidCommandIdException(int id);
};

/// Commands that are used again once nobody holds them any more.
class CommandPools : public EngineListener {
 public:
  CommandPools();
  std::shared_ptr<INetCommand> Rent(const ClassInfo& type);  // none for a class that is no command of the protocol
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

/// The lists of batches keep their memory.
class CommandListPool {
 public:
  CommandBatch Rent();  // empty
  void Release(CommandBatch batch);

 private:
  std::vector<CommandBatch> free;
};

/// A command is one byte for its kind and then its fields.
class CommandCodec {
 public:
  explicit CommandCodec(ITemplateRegistry* templates);
  /// Registers the codecs of entities, components, groups and templates, too. On the client's side they find what they
  /// need in the registered services.
  void Init(IProtocol& protocol, std::function<EntityPointer(EntityId)> resolveEntity = nullptr,
            IGroupRegistry* groups = nullptr);

  void Encode(ProtocolBuffer& buffer, const std::shared_ptr<INetCommand>& command);
  std::shared_ptr<INetCommand> Decode(ProtocolBuffer& buffer);  // InvalidCommandIdException
  static inline Injected<CommandPools> Pools;

 private:
  template <class Command>
  void Add(CommandId id);
  struct Kind {
    const ClassInfo* Type = nullptr;
    std::shared_ptr<INetCommand> (*Make)() = nullptr;
    ICodec* Codec = nullptr;
  };
  std::array<Kind, 10> kinds;  // by id
  ITemplateRegistry* templates;
};

/// Batches of commands as blocks. Received bytes wait here until their block is complete.
class PacketCodec {
 public:
  PacketCodec(IProtocol& protocol, std::shared_ptr<CommandCodec> commands);

  bool SplitComposite = false;  // the components of a shared entity become commands of their own
  /// Executes a command that runs at once, before the next one of its block is read. False: the rest of the block is of
  /// no use any more. Without it these commands are read like the others.
  std::function<bool(INetCommand&)> RunAtOnce;

  void Append(std::span<const std::uint8_t> bytes);
  bool TryReadCommands(CommandBatch& batch);  // appends those of the next block; false when none is complete
  /// Appends one block. A command that cannot be written is left out; the first such failure is the result.
  std::exception_ptr EncodeCommands(const CommandBatch& batch, MemoryCodecStream& target);
  void Reset() { received.Clear(); }

 private:
  void DecodeCommands(ProtocolBuffer& block, CommandBatch& batch);
  bool SplitCompositeCommand(const std::shared_ptr<INetCommand>& command, CommandBatch& batch);

  IProtocol& protocol;
  std::shared_ptr<CommandCodec> commands;
  MemoryCodecStream received;  // its position is where the next block begins
};

}  // namespace game
