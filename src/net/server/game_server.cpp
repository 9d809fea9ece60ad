/*
 * Runs a server that shares entities with its clients and can imitate a faulty line for tests.
 * `ServerWorld` changes its entities and reports each change as a command through `Say`; a
 * `ServerClient` encodes these commands into `Next`, which `EndBlock` frames and queues.
 * `GameServer::Poll` drives everything: it accepts connections, then lets each client read, apply
 * the received commands and send what is due. A closed client is only marked at first; its `Poll`
 * releases the socket, and the server then removes it.
 */
#include "net/server/game_server.h"

#include "framework/needs/log.h"
#include "net/clock/time_sync.h"
#include "net/connection/command_codec.h"
#include "net/connection/net_socket.h"
#include "net/connection/network_module.h"
#include "net/sharing/shared_types.h"

namespace game {

struct ServerClient::State {
  struct Block {
    std::vector<std::uint8_t> Bytes;
    // Falls by one in each `SendDue`; the block is due once this is negative.
    int PollsLeft;
  };

  explicit State(std::unique_ptr<INetSocket> line) : Socket(std::move(line)) {
    NetworkSetup::RegisterGameCodecs(Protocol);
    SharedTypeRegistrar(Protocol).RegisterAll();
  }
  void SendDue(LineFaults& faults);
  void Write(std::vector<std::uint8_t> bytes, LineFaults& faults);

  std::unique_ptr<INetSocket> Socket;
  GroupRegistry Groups;
  // `Protocol` and `Commands` must stay declared before `Incoming`, because members are
  // initialized in this order and `Incoming` is built from both.
  game::Protocol Protocol{ProtocolSide::Server};
  std::shared_ptr<CommandCodec> Commands = std::make_shared<CommandCodec>(nullptr);
  PacketCodec Incoming{Protocol, Commands};
  // Collects encoded commands until `EndBlock` frames them.
  ProtocolBuffer Next;
  std::deque<Block> Outgoing;
  // Counts the bytes handed to the socket. The offsets in `LineFaults` refer to this count over
  // the whole connection, not to a single block.
  std::int64_t Sent = 0;
  bool IsClosed = false;
};

// Finds the class of the component that a command is about. A removal carries just the class, the
// others an object. Another kind of command makes the last cast throw `std::bad_cast`.
const ClassInfo& SubjectOf(const EntityComponentCommand& command) {
  if (const auto* add = dynamic_cast<const ComponentAddCommand*>(&command)) return ClassOf(*add->Component);
  if (const auto* change = dynamic_cast<const ComponentChangeCommand*>(&command)) return ClassOf(*change->Component);
  return *dynamic_cast<const ComponentRemoveCommand&>(command).ComponentType;
}

ServerWorld::~ServerWorld() {
  for (auto& [id, entity] : Entities) entity->Delete();  // clears the components, which may own other entities
}

ServerEntity& ServerWorld::Share(EntityId id, std::vector<ComponentPointer> components, std::string text,
                                 std::shared_ptr<EntityConfig> config) {
  auto entity = std::make_shared<ServerEntity>(id, text);
  for (auto& component : components) entity->AddComponent(component);
  // `Find` ignores deleted entities, but their entry can still occupy the id. It is removed to
  // make room for the new entity, while the entry of a living one is left alone.
  if (!Find(id)) Entities.Remove(id);
  Entities.Add(id, entity);
  auto command = std::make_shared<EntityShareCommand>();
  command->EntityId = id;
  // The entity already holds these pointers, so the command refers to the same component objects,
  // not to copies.
  command->Components = std::move(components);
  if (!text.empty()) command->Text = std::move(text);
  if (config) command->Template = std::move(config);
  Say(std::move(command));
  return *entity;
}

void ServerWorld::Unshare(EntityId id) {
  if (!Find(id)) return;  // already removed by other code
  auto command = std::make_shared<EntityUnshareCommand>();
  command->Entity = Entities.At(id);
  // Must come before the deletion, so that the command is handled while the entity is still alive
  // and listed.
  Say(std::move(command));
  Get(id).Delete();
  Entities.Remove(id);
}

ServerEntity* ServerWorld::Find(EntityId id) const {
  auto* found = Entities.Find(id);
  // Returns null for an unknown id and also for an entity that was deleted but is still listed.
  return found && (*found)->IsAlive() ? found->get() : nullptr;
}

// Unlike `Find`, this does not check whether the entity is alive. `Unshare` calls it after `Find`
// has succeeded.
ServerEntity& ServerWorld::Get(EntityId id) const { return *Entities.At(id); }

void ServerWorld::Add(ServerEntity& entity, ComponentPointer component) {
  entity.AddComponent(component);
  auto command = std::make_shared<ComponentAddCommand>();
  command->Entity = entity.Share();
  command->Component = std::move(component);
  Say(std::move(command));
}

// Change the component before calling this: the command carries the entity's current component,
// and nothing is compared with an earlier state.
void ServerWorld::SendChange(ServerEntity& entity, const ClassInfo& component) {
  auto command = std::make_shared<ComponentChangeCommand>();
  command->Entity = entity.Share();
  command->Component = entity.ShareComponent(component);
  Say(std::move(command));
}

void ServerWorld::Remove(ServerEntity& entity, const ClassInfo& component) {
  // Without the component there is nothing to tell the client, so no command is sent. `Replace`
  // relies on this when the entity lacks the component: it then sends just the addition.
  if (!entity.HasComponent(component)) return;
  entity.RemoveComponent(component);
  auto command = std::make_shared<ComponentRemoveCommand>();
  command->Entity = entity.Share();
  command->ComponentType = &component;
  Say(std::move(command));
}

void ServerWorld::Replace(ServerEntity& entity, ComponentPointer component) {
  Remove(entity, ClassOf(*component));
  Add(entity, std::move(component));
}

void ServerWorld::Send(std::shared_ptr<EcsEvent> event, std::initializer_list<ServerEntity*> targets) {
  auto command = std::make_shared<SendEventCommand>();
  command->Event = std::move(event);
  for (ServerEntity* target : targets) command->Entities.push_back(target->Share());
  Say(std::move(command));
}

ServerClient::ServerClient(std::unique_ptr<State> made) : state(std::move(made)) {
  state->Commands->Init(
      state->Protocol,
      [this](EntityId id) -> EntityPointer {
        auto* known = Entities.Find(id);
        // An unknown id gets a temporary entity that is not put into `Entities`, so commands about
        // entities that are already unshared can still be decoded. `IsAboutKnown` then finds that
        // the id is missing and drops them. The function holds `this`, so the client must not
        // change its address.
        return known ? *known : std::make_shared<ServerEntity>(id);
      },
      &state->Groups);
}

ServerClient::~ServerClient() {
  for (EntityId id : shown) Entities.Remove(id);  // ~ServerWorld deletes the others, but these belong to another world
}

// Shows this client an entity that another world owns. Both worlds hold the same object, and
// `shown` records that this one must not delete it. The caller chooses which components the client
// gets.
void ServerClient::Show(ServerEntity& entity, std::vector<ComponentPointer> components) {
  Entities.Add(entity.Id(), std::static_pointer_cast<ServerEntity>(entity.Share()));
  shown.insert(entity.Id());
  auto command = std::make_shared<EntityShareCommand>();
  command->EntityId = entity.Id();
  command->Components = std::move(components);
  if (!entity.Name().empty()) command->Text = entity.Name();
  Say(std::move(command));
}

void ServerClient::Forget(EntityId id) {
  // An entity that is not in `shown` belongs to this client's own world and is deleted by
  // `Unshare`. A shown one is merely taken off the list here.
  if (shown.erase(id) == 0) return Unshare(id);
  const auto* known = Entities.Find(id);  // not Find(id), which is null if the other world has deleted the entity
  if (!known) return;
  auto command = std::make_shared<EntityUnshareCommand>();
  command->Entity = *known;
  Say(std::move(command));
  Entities.Remove(id);
}

/// Encodes the command. Components that a test conceals are left out.
void ServerClient::Say(std::shared_ptr<INetCommand> command) {
  const auto isConcealed = [this](const ServerEntity* entity, const ClassInfo& component) {
    return entity && Faults.Conceals && Faults.Conceals(*entity, component);
  };
  // An entity is announced even if all its components are concealed. `Share` and `Show` list the
  // entity before they call `Say`, so `Find` can already return it here.
  if (auto* share = dynamic_cast<EntityShareCommand*>(command.get()))
    std::erase_if(share->Components, [&](auto& each) { return isConcealed(Find(share->EntityId), ClassOf(*each)); });
  if (auto* about = dynamic_cast<EntityComponentCommand*>(command.get())) {
    // Drops the whole command, because it is about this one component.
    if (isConcealed(Find(about->Entity->Id()), SubjectOf(*about))) return;
  }
  state->Commands->Encode(state->Next, command);
}

void ServerClient::SendTime(std::int64_t milliseconds) {
  auto time = std::make_shared<ServerTimeValue>();
  time->Milliseconds = milliseconds;
  SendValue(std::move(time));
}

void ServerClient::SendValue(std::shared_ptr<Described> value) {
  auto command = std::make_shared<ValueCommand>();
  command->Value = std::move(value);
  Say(std::move(command));
}

void ServerClient::Notify(std::shared_ptr<Described> payload) {
  auto command = std::make_shared<NotifyCommand>();
  command->Payload = std::move(payload);
  Say(std::move(command));
}

void ServerClient::EndBlock() {
  if (state->Next.Stream.Length() == 0) return;
  MemoryCodecStream framed;
  BlockFraming::Write(state->Next, framed);
  // Empties the buffer after its content is copied into the frame, so that the next block does not
  // repeat these commands.
  state->Next.Clear();
  auto content = framed.Content();
  SendBytes({content.begin(), content.end()});
}

void ServerClient::SendBytes(std::vector<std::uint8_t> raw) {
  // Queues the bytes without a frame, so a test can also send data that is not a valid block. The
  // delay is fixed now; changing `DelayPolls` later affects new blocks only.
  state->Outgoing.push_back({std::move(raw), Faults.DelayPolls});
}

void ServerClient::State::SendDue(LineFaults& faults) {
  // With a delay of 0 the counter goes to -1 and the block is sent in this call; with 2 it goes 1,
  // 0, -1 and is sent in the third.
  for (Block& block : Outgoing) --block.PollsLeft;
  std::vector<std::vector<std::uint8_t>> due;
  // Stops at the first block that is not due, so a block with a shorter delay waits behind an
  // older one and the order is kept.
  while (!Outgoing.empty() && Outgoing.front().PollsLeft < 0) {
    due.push_back(std::move(Outgoing.front().Bytes));
    Outgoing.pop_front();
  }
  if (faults.Reorder) {
    // Swaps neighbours among the blocks that are due together: A B C D E becomes B A D C E. A
    // single block stays as it is.
    for (std::size_t i = 1; i < due.size(); i += 2) std::swap(due[i - 1], due[i]);
  }
  for (auto& bytes : due) Write(std::move(bytes), faults);
}

void ServerClient::State::Write(std::vector<std::uint8_t> bytes, LineFaults& faults) {
  if (IsClosed) return;
  const std::int64_t end = Sent + static_cast<std::int64_t>(bytes.size());
  // Inverts one byte of the connection. With 100 bytes sent, 50 to send and `CorruptAt` = 120,
  // that is the byte at index 20.
  if (faults.CorruptAt >= Sent && faults.CorruptAt < end)
    bytes[static_cast<std::size_t>(faults.CorruptAt - Sent)] ^= 0xFF;
  // A negative `CutAfter` turns the cut off. With 100 bytes sent, 50 to send and `CutAfter` = 120,
  // the first 20 go out and the line counts as closed. At exactly 150 the block is sent whole
  // before closing.
  const bool isCut = faults.CutAfter >= 0 && faults.CutAfter <= end;
  if (isCut) bytes.resize(static_cast<std::size_t>(std::max<std::int64_t>(0, faults.CutAfter - Sent)));
  Socket->Send(bytes);
  Sent += static_cast<std::int64_t>(bytes.size());
  if (isCut) IsClosed = true;
}

// Sets the flag only. From then on `Write` discards data, and the next `Poll` closes the socket
// and calls `OnClosed`.
void ServerClient::Close() { state->IsClosed = true; }
bool ServerClient::IsConnected() const { return !state->IsClosed; }
std::int64_t ServerClient::BytesSent() const { return state->Sent; }

// Reads before it sends, so that answers to the received commands leave in the same call. It must
// not be called again once it has released the socket; `GameServer::Poll` ensures this by removing
// the client.
void ServerClient::Poll() {
  INetSocket& socket = *state->Socket;
  try {
    if (!Faults.StopReading && socket.CanRead()) {
      std::vector<std::uint8_t> bytes(socket.Available());
      if (bytes.empty()) state->IsClosed = true;  // the client has disconnected
      // `Receive` may return fewer bytes than were announced, so only the filled part is passed
      // on.
      if (!bytes.empty()) state->Incoming.Append(std::span(bytes).first(socket.Receive(bytes)));
    }
    // Takes every complete batch that has arrived. If a handler closes the client, the current
    // batch is still finished, but no further one is read.
    for (CommandBatch batch; !state->IsClosed && state->Incoming.TryReadCommands(batch); batch.Clear()) {
      for (auto& command : batch.Commands) Receive(*command);
    }
    EndBlock();
    state->SendDue(Faults);
    if (!state->IsClosed) socket.CanWrite();  // sends waiting data
  } catch (const std::exception& error) {
    Log::LoggerOf<GameServer>().Warn(FormatText("Client disconnected after an exception: {0}", DescribeError(error)));
    // Unreadable data or a failing handler costs this client its connection, while the server goes
    // on with the others.
    state->IsClosed = true;
  }
  if (!state->IsClosed) return;
  socket.Close();
  if (OnClosed) OnClosed();
  // The null socket is the sign by which `GameServer::Poll` removes the client.
  state->Socket = nullptr;
}

/// Removes entities that the server has unshared from a client's command, because the command was sent before the
/// client knew. Returns false if no entity is left.
bool ServerClient::IsAboutKnown(INetCommand& command) const {
  auto isGone = [this](const EntityPointer& entity) { return !Entities.Contains(entity->Id()); };
  if (auto* about = dynamic_cast<EntityComponentCommand*>(&command)) return !isGone(about->Entity);
  auto* sent = dynamic_cast<SendEventCommand*>(&command);
  // Other commands pass, and so do events that named no entities from the start. If 9 is gone, an
  // event for 5 and 9 continues with 5, while an event for 9 alone is dropped.
  return !sent || std::erase_if(sent->Entities, isGone) == 0 || !sent->Entities.empty();
}

// Filters the command, applies it to the entity and then informs the handlers, which therefore see
// the entity in its new state. Changes and removals of a missing component return early, so
// `OnCommand` does not hear of them.
void ServerClient::Receive(INetCommand& command) {
  if (!IsAboutKnown(command) || (Allows && !Allows(command))) return;
  if (auto* add = dynamic_cast<ComponentAddCommand*>(&command)) {
    IEntityInternal& entity = Internal(*add->Entity);
    const bool isThere = entity.HasComponent(ClassOf(*add->Component));  // the server has added one, too
    isThere ? entity.ReplaceComponent(add->Component) : entity.AddComponent(add->Component);
  } else if (auto* change = dynamic_cast<ComponentChangeCommand*>(&command)) {
    IEntityInternal& entity = Internal(*change->Entity);
    if (!entity.HasComponent(ClassOf(*change->Component))) return;  // the server has removed the component
    entity.ReplaceComponent(change->Component);
  } else if (auto* remove = dynamic_cast<ComponentRemoveCommand*>(&command)) {
    IEntityInternal& entity = Internal(*remove->Entity);
    if (!entity.HasComponent(*remove->ComponentType)) return;
    entity.RemoveComponent(*remove->ComponentType);
  }
  if (OnCommand) OnCommand(command);
  auto* sent = dynamic_cast<SendEventCommand*>(&command);
  if (sent && OnEvent) OnEvent(*sent->Event, sent->Entities);
}

struct GameServer::State {
  explicit State(int port) : Listener(port) {}
  TcpListener Listener;
  // Pointers keep each client at a fixed address when the list grows, which callers of `Clients`
  // and the function given to `Commands` depend on.
  std::vector<std::unique_ptr<ServerClient>> Clients;
};

GameServer::GameServer(int port) : state(std::make_unique<State>(port)) {}
GameServer::~GameServer() = default;

int GameServer::Port() const { return state->Listener.Port(); }

// The pointers are valid until a `Poll` removes the client or the server is destroyed.
std::vector<ServerClient*> GameServer::Clients() const {
  std::vector<ServerClient*> clients;
  for (auto& client : state->Clients) clients.push_back(client.get());
  return clients;
}

void GameServer::Poll() {
  while (auto socket = state->Listener.Accept()) {
    // Above the limit the new socket is destroyed at the end of this round. The loop goes on, so
    // that further waiting connections are also taken from the listener.
    if (std::ssize(state->Clients) >= MaxClients) continue;
    auto& client =
        state->Clients.emplace_back(new ServerClient(std::make_unique<ServerClient::State>(std::move(socket))));
    if (OnConnect) OnConnect(*client);
  }
  // New clients are polled in the same call. Closed ones are removed after the loop, because
  // erasing earlier would leave dangling pointers in this list.
  for (ServerClient* client : Clients()) client->Poll();
  // A client that was closed after its own `Poll` still has a socket. Its `OnClosed` is called next time.
  std::erase_if(state->Clients, [](auto& client) { return !client->state->Socket; });
}

}  // namespace game
