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
    int PollsLeft;
  };

  explicit State(std::unique_ptr<INetSocket> line) : Socket(std::move(line)) {
    NetworkSetup::RegisterGameCodecs(Protocol);
    SharedTypeRegistrar(Protocol).RegisterAll();
    Commands->Init(
        Protocol,
        [this](EntityId id) -> EntityPointer {
          auto* known = Entities.Find(id);
          return known ? *known : std::make_shared<ServerEntity>(id);
        },
        &Groups);
  }
  void Say(std::shared_ptr<INetCommand> command) { Commands->Encode(Next, command); }
  bool IsAboutKnown(INetCommand& command) const;
  void SendDue(LineFaults& faults);
  void Write(std::vector<std::uint8_t> bytes, LineFaults& faults);

  std::unique_ptr<INetSocket> Socket;
  GroupRegistry Groups;
  game::Protocol Protocol{ProtocolSide::Server};
  std::shared_ptr<CommandCodec> Commands = std::make_shared<CommandCodec>(nullptr);
  PacketCodec Incoming{Protocol, Commands};
  OrderedMap<EntityId, std::shared_ptr<ServerEntity>> Entities;
  ProtocolBuffer Next;
  std::deque<Block> Outgoing;
  std::int64_t Sent = 0;
  bool IsClosed = false;
};

ServerClient::ServerClient(std::unique_ptr<State> state) : state(std::move(state)) {}

ServerClient::~ServerClient() {
  for (auto& [id, entity] : state->Entities) entity->Delete();  // clears the components, which may own other entities
}

ServerEntity& ServerClient::Share(EntityId id, std::vector<ComponentPointer> components, std::string text,
                                  std::shared_ptr<EntityConfig> config) {
  auto entity = std::make_shared<ServerEntity>(id, text);
  for (auto& component : components) entity->AddComponent(component);
  state->Entities.Add(id, entity);
  auto command = std::make_shared<EntityShareCommand>();
  command->EntityId = id;
  std::erase_if(components, [&](auto& component) { return Conceals(*entity, ClassOf(*component)); });
  command->Components = std::move(components);
  if (!text.empty()) command->Text = std::move(text);
  if (config) command->Template = std::move(config);
  state->Say(std::move(command));
  return *entity;
}

void ServerClient::Unshare(EntityId id) {
  if (!Find(id)) return;  // already removed by other code
  auto command = std::make_shared<EntityUnshareCommand>();
  command->Entity = state->Entities.At(id);
  state->Say(std::move(command));
  Get(id).Delete();
  state->Entities.Remove(id);
}

ServerEntity* ServerClient::Find(EntityId id) const {
  auto* found = state->Entities.Find(id);
  return found ? found->get() : nullptr;
}

ServerEntity& ServerClient::Get(EntityId id) const { return *state->Entities.At(id); }

bool ServerClient::Conceals(const ServerEntity& entity, const ClassInfo& component) const {
  return Faults.Conceals && Faults.Conceals(entity, component);
}

void ServerClient::Add(ServerEntity& entity, ComponentPointer component) {
  entity.AddComponent(component);
  if (Conceals(entity, ClassOf(*component))) return;
  auto command = std::make_shared<ComponentAddCommand>();
  command->Entity = entity.Share();
  command->Component = std::move(component);
  state->Say(std::move(command));
}

void ServerClient::SendChange(ServerEntity& entity, const ClassInfo& component) {
  if (Conceals(entity, component)) return;
  auto command = std::make_shared<ComponentChangeCommand>();
  command->Entity = entity.Share();
  command->Component = entity.ShareComponent(component);
  state->Say(std::move(command));
}

void ServerClient::Remove(ServerEntity& entity, const ClassInfo& component) {
  entity.RemoveComponent(component);
  if (Conceals(entity, component)) return;
  auto command = std::make_shared<ComponentRemoveCommand>();
  command->Entity = entity.Share();
  command->ComponentType = &component;
  state->Say(std::move(command));
}

void ServerClient::Send(std::shared_ptr<EcsEvent> event, std::initializer_list<ServerEntity*> targets) {
  auto command = std::make_shared<SendEventCommand>();
  command->Event = std::move(event);
  for (ServerEntity* target : targets) command->Entities.push_back(target->Share());
  state->Say(std::move(command));
}

void ServerClient::SendTime(std::int64_t milliseconds) {
  auto time = std::make_shared<ServerTimeValue>();
  time->Milliseconds = milliseconds;
  SendValue(std::move(time));
}

void ServerClient::SendValue(std::shared_ptr<Described> value) {
  auto command = std::make_shared<ValueCommand>();
  command->Value = std::move(value);
  state->Say(std::move(command));
}

void ServerClient::Notify(std::shared_ptr<Described> payload) {
  auto command = std::make_shared<NotifyCommand>();
  command->Payload = std::move(payload);
  state->Say(std::move(command));
}

void ServerClient::EndBlock() {
  if (state->Next.Stream.Length() == 0) return;
  MemoryCodecStream framed;
  BlockFraming::Write(state->Next, framed);
  state->Next.Clear();
  auto content = framed.Content();
  SendBytes({content.begin(), content.end()});
}

void ServerClient::SendBytes(std::vector<std::uint8_t> raw) {
  state->Outgoing.push_back({std::move(raw), Faults.DelayPolls});
}

void ServerClient::State::SendDue(LineFaults& faults) {
  for (Block& block : Outgoing) --block.PollsLeft;
  std::vector<std::vector<std::uint8_t>> due;
  while (!Outgoing.empty() && Outgoing.front().PollsLeft < 0) {
    due.push_back(std::move(Outgoing.front().Bytes));
    Outgoing.pop_front();
  }
  if (faults.Reorder) {
    for (std::size_t i = 1; i < due.size(); i += 2) std::swap(due[i - 1], due[i]);
  }
  for (auto& bytes : due) Write(std::move(bytes), faults);
}

void ServerClient::State::Write(std::vector<std::uint8_t> bytes, LineFaults& faults) {
  if (IsClosed) return;
  const std::int64_t end = Sent + static_cast<std::int64_t>(bytes.size());
  if (faults.CorruptAt >= Sent && faults.CorruptAt < end)
    bytes[static_cast<std::size_t>(faults.CorruptAt - Sent)] ^= 0xFF;
  const bool isCut = faults.CutAfter >= 0 && faults.CutAfter <= end;
  if (isCut) bytes.resize(static_cast<std::size_t>(std::max<std::int64_t>(0, faults.CutAfter - Sent)));
  Socket->Send(bytes);
  Sent += static_cast<std::int64_t>(bytes.size());
  if (isCut) IsClosed = true;
}

void ServerClient::Close() { state->IsClosed = true; }
bool ServerClient::IsConnected() const { return !state->IsClosed; }
std::int64_t ServerClient::BytesSent() const { return state->Sent; }

void ServerClient::Poll() {
  INetSocket& socket = *state->Socket;
  try {
    if (!Faults.StopReading && socket.CanRead()) {
      std::vector<std::uint8_t> bytes(socket.Available());
      if (bytes.empty()) state->IsClosed = true;  // the client has disconnected
      if (!bytes.empty()) state->Incoming.Append(std::span(bytes).first(socket.Receive(bytes)));
    }
    for (CommandBatch batch; !state->IsClosed && state->Incoming.TryReadCommands(batch); batch.Clear()) {
      for (auto& command : batch.Commands) Receive(*command);
    }
    EndBlock();
    state->SendDue(Faults);
    if (!state->IsClosed) socket.CanWrite();  // sends waiting data
  } catch (const std::exception& error) {
    Log::LoggerOf<GameServer>().Warn(FormatText("Client disconnected after an exception: {0}", DescribeError(error)));
    state->IsClosed = true;
  }
  if (!state->IsClosed) return;
  socket.Close();
  if (OnClosed) OnClosed();
}

/// Removes entities that the server has unshared from a client's command, because the command was sent before the
/// client knew. Returns false if no entity is left.
bool ServerClient::State::IsAboutKnown(INetCommand& command) const {
  auto isGone = [this](const EntityPointer& entity) { return !Entities.Contains(entity->Id()); };
  if (auto* about = dynamic_cast<EntityComponentCommand*>(&command)) return !isGone(about->Entity);
  auto* sent = dynamic_cast<SendEventCommand*>(&command);
  return !sent || std::erase_if(sent->Entities, isGone) == 0 || !sent->Entities.empty();
}

void ServerClient::Receive(INetCommand& command) {
  if (!state->IsAboutKnown(command)) return;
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
  std::vector<std::unique_ptr<ServerClient>> Clients;
};

GameServer::GameServer(int port) : state(std::make_unique<State>(port)) {}
GameServer::~GameServer() = default;

int GameServer::Port() const { return state->Listener.Port(); }

std::vector<ServerClient*> GameServer::Clients() const {
  std::vector<ServerClient*> clients;
  for (auto& client : state->Clients) clients.push_back(client.get());
  return clients;
}

void GameServer::Poll() {
  while (auto socket = state->Listener.Accept()) {
    if (std::ssize(state->Clients) >= MaxClients) continue;
    auto& client =
        state->Clients.emplace_back(new ServerClient(std::make_unique<ServerClient::State>(std::move(socket))));
    if (OnConnect) OnConnect(*client);
  }
  for (ServerClient* client : Clients()) client->Poll();
  std::erase_if(state->Clients, [](auto& client) { return !client->IsConnected(); });
}

}  // namespace game
