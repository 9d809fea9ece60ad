/*
 * Turns batches of commands into blocks of bytes and back. `PacketCodec` collects received bytes,
 * takes out one complete block at a time and lets `CommandCodec` decode its commands, which are
 * then run at once, split up or added to the batch. `CommandCodec` must be initialised before it
 * encodes or decodes. Decoded commands come from `CommandPools` if that service exists, and return
 * to it once nobody else holds them.
 */
#include "net/connection/command_codec.h"

#include "net/sharing/entity_codecs.h"

namespace game {

InvalidCommandIdException::InvalidCommandIdException(int id)
    : Error(FormatText("the protocol has no command {0}", id)) {}

template <class Command>
void CommandPools::CreatePool() {
  // Resetting assigns a default-constructed command, so an idle object does not hold on to the
  // contents of its last use.
  pools.push_back({&ClassOf<Command>(), []() -> std::shared_ptr<INetCommand> { return std::make_shared<Command>(); },
                   [](INetCommand& command) { static_cast<Command&>(command) = Command(); }});
}

// There is a pool for each command type that `CommandCodec` adds. `Decode` relies on this, because
// `Rent` returns null for other types.
CommandPools::CommandPools() {
  CreatePool<SendEventCommand>();
  CreatePool<ComponentAddCommand>();
  CreatePool<ComponentRemoveCommand>();
  CreatePool<ComponentChangeCommand>();
  CreatePool<EntityShareCommand>();
  CreatePool<EntityUnshareCommand>();
  CreatePool<NotifyCommand>();
  CreatePool<ValueCommand>();
}

std::shared_ptr<INetCommand> CommandPools::Rent(const ClassInfo& type) {
  for (Pool& pool : pools) {
    if (pool.Type != &type) continue;
    if (pool.Free.empty()) {
      // `Taken` keeps its own reference to each rented command; `End` compares the use count
      // against it to see who else still holds the command.
      pool.Taken.push_back(pool.Make());
    } else {
      pool.Taken.push_back(std::move(pool.Free.back()));
      pool.Free.pop_back();
    }
    return pool.Taken.back();
  }
  return nullptr;
}

void CommandPools::End() {
  constexpr std::size_t Kept = 1000;
  for (Pool& pool : pools) {
    // A use count of 1 means that only `Taken` holds the command. If `Free` already has 1000
    // entries, the pointer is not moved, and erasing it here destroys the command.
    std::erase_if(pool.Taken, [&](std::shared_ptr<INetCommand>& command) {
      if (command.use_count() > 1) return false;  // not executed yet
      pool.Reset(*command);
      if (pool.Free.size() < Kept) pool.Free.push_back(std::move(command));
      return true;
    });
  }
}

CommandBatch CommandListPool::Rent() {
  if (free.empty()) return {};
  CommandBatch batch = std::move(free.back());
  free.pop_back();
  return batch;
}

void CommandListPool::Release(CommandBatch batch) {
  constexpr std::size_t Kept = 16;
  // Clearing drops the references to the commands, so that `CommandPools` can take them back, but
  // the vector keeps its capacity for the next `Rent`.
  batch.Clear();
  if (free.size() < Kept) free.push_back(std::move(batch));
}

template <class Command>
void CommandCodec::Add(CommandId id) {
  // The command id is the index in `kinds` and also the byte written to the stream; `at` throws
  // for an id of 10 or more.
  kinds.at(static_cast<std::size_t>(id)) = {
      &ClassOf<Command>(), []() -> std::shared_ptr<INetCommand> { return std::make_shared<Command>(); }};
}

CommandCodec::CommandCodec(ITemplateRegistry* templates) : templates(templates) {
  Add<EntityShareCommand>(CommandId::EntityShare);
  Add<EntityUnshareCommand>(CommandId::EntityUnshare);
  Add<ComponentAddCommand>(CommandId::ComponentAdd);
  Add<ComponentRemoveCommand>(CommandId::ComponentRemove);
  Add<ComponentChangeCommand>(CommandId::ComponentChange);
  Add<SendEventCommand>(CommandId::SendEvent);
  Add<ValueCommand>(CommandId::Value);
  Add<NotifyCommand>(CommandId::Notify);
}

void CommandCodec::Init(IProtocol& protocol, std::function<EntityPointer(EntityId)> resolveEntity,
                        IGroupRegistry* groups) {
  protocol.RegisterCodec<EntityPointer>(std::make_unique<EntityReferenceCodec>(std::move(resolveEntity)));
  protocol.RegisterCodec<ComponentPointer>(std::make_unique<ComponentCodec>());
  protocol.RegisterCodec<std::shared_ptr<EntityConfig>>(std::make_unique<TemplateConfigCodec>(templates));
  protocol.RegisterAssignableCodec(ClassOf<GroupComponent>(), std::make_unique<GroupReferenceCodec>(groups));
  protocol.RegisterCodec<ComponentChangeCommand>(std::make_unique<ComponentChangeCodec>());
  // Runs after the registrations above, so that the lookup can find the codec just registered for
  // `ComponentChangeCommand`. Entries without a type are ids that have no command.
  for (Kind& kind : kinds) {
    if (kind.Type) kind.Codec = &protocol.GetCodec(*kind.Type);
  }
}

void CommandCodec::Encode(ProtocolBuffer& buffer, const std::shared_ptr<INetCommand>& command) {
  const ClassInfo& type = ClassOf(CodecGuard::RequireValue(command));
  auto kind = std::find_if(kinds.begin(), kinds.end(), [&](const Kind& k) { return k.Type == &type; });
  if (kind == kinds.end()) throw KeyNotFoundError(FormatText("{0} is not a command of the protocol", type.Name));
  // Both lengths are noted before the first write. If a field cannot be written, the buffer is cut
  // back to them, so `EncodeCommands` can go on with the next command in the same buffer.
  const int bits = buffer.Bits.Length();
  const std::size_t length = buffer.Stream.Length();
  try {
    buffer.Writer().Write(static_cast<std::uint8_t>(kind - kinds.begin()));
    ObjectPointer object = command;
    kind->Codec->Encode(buffer, &object);
  } catch (...) {
    buffer.Bits.SetLength(bits);
    buffer.Stream.SetLength(length);
    throw;
  }
}

std::shared_ptr<INetCommand> CommandCodec::Decode(ProtocolBuffer& buffer) {
  const auto id = buffer.Reader().Read<std::uint8_t>();
  // An id may lie within the table and still have no command, so the type is checked as well as
  // the range.
  if (id >= kinds.size() || !kinds[id].Type) throw InvalidCommandIdException(id);
  const Kind& kind = kinds[id];
  std::shared_ptr<INetCommand> command = Pools ? Pools->Rent(*kind.Type) : kind.Make();
  ObjectPointer object = command;
  kind.Codec->DecodeInto(buffer, &object);
  return command;
}

PacketCodec::PacketCodec(IProtocol& protocol, std::shared_ptr<CommandCodec> commands)
    : protocol(protocol), commands(std::move(commands)) {}

void PacketCodec::Append(std::span<const std::uint8_t> bytes) {
  const std::size_t next = received.Position();
  // Writing happens at the stream's position, so it moves to the end for the new bytes and then
  // back to the next unread block.
  received.SetPosition(received.Length());
  received.Write(bytes.data(), bytes.size());
  received.SetPosition(next);
}

bool PacketCodec::TryReadCommands(CommandBatch& batch) {
  auto block = protocol.RentBuffer();
  if (!BlockFraming::TryRead(received, *block)) {
    // Bytes already read are dropped only when no complete block is left, not after each block.
    // Callers repeat the call until it returns false.
    if (received.Position() > 0) received.DropRead();
    return false;
  }
  DecodeCommands(*block, batch);
  return true;
}

void PacketCodec::DecodeCommands(ProtocolBuffer& block, CommandBatch& batch) {
  while (block.Stream.Left() > 0) {
    auto command = commands->Decode(block);
    if (RunAtOnce && command->RunsAtOnce()) {
      // Leaving early loses only this block: it was copied out of `received`, whose position is
      // already at the next one.
      if (!RunAtOnce(*command)) return;
      continue;
    }
    if (!SplitCompositeCommand(command, batch)) batch.Add(std::move(command));
  }
}

bool PacketCodec::SplitCompositeCommand(const std::shared_ptr<INetCommand>& command, CommandBatch& batch) {
  auto* share = SplitComposite ? dynamic_cast<EntityShareCommand*>(command.get()) : nullptr;
  if (!share) return false;
  // The components are taken out of the share command and follow it as commands of their own: a
  // share with 3 components becomes 4 commands, the share first.
  auto components = std::exchange(share->Components, {});
  share->GetOrCreateEntity();
  batch.Add(command);
  for (auto& component : components) {
    // Made directly and not rented, so `CommandPools` does not take these commands back.
    auto add = std::make_shared<ComponentAddCommand>();
    add->Entity = share->Entity;
    add->Component = std::move(component);
    batch.Add(std::move(add));
  }
  return true;
}

std::exception_ptr PacketCodec::EncodeCommands(const CommandBatch& batch, MemoryCodecStream& target) {
  auto buffer = protocol.RentBuffer();
  std::exception_ptr failure;
  for (auto& command : batch.Commands) {
    try {
      commands->Encode(*buffer, command);
    } catch (...) {
      if (!failure) failure = std::current_exception();
    }
  }
  // The block is written even after a failure, with the commands that could be encoded.
  BlockFraming::Write(*buffer, target);
  return failure;
}

}  // namespace game
