#pragma once

#include "framework/entities/entity_internal.h"
#include "net/sharing/commands.h"

namespace game {

class CommandCodec;
class Protocol;
class GroupRegistry;

/// An entity as the server knows it: an id and components, without an engine.
class ServerEntity final : public IEntityInternal {
 public:
  explicit ServerEntity(EntityId id, std::string name = {}) : IEntityInternal(id, std::move(name), false) {}

  NodeDescription::Types ComponentTypes() const override;
  std::vector<ComponentPointer> Components() const override { return components; }
  IComponent* TryGetComponent(const ClassInfo& type) const override;
  ComponentPointer ShareComponent(const ClassInfo& type) const override;
  bool HasComponent(const ClassInfo& type) const override { return TryGetComponent(type) != nullptr; }
  ComponentPointer CreateNewComponent(const ClassInfo& type, MakeComponent make) override;
  void AddComponent(ComponentPointer component) override;
  void ReplaceComponent(ComponentPointer component) override;
  void RemoveComponent(const ClassInfo& type) override;
  void AddComponentInternal(ComponentPointer component) override { AddComponent(std::move(component)); }
  IComponent& AddSharedComponent(ComponentPointer component) override;
  ComponentPointer RemoveSharedComponent(const ClassInfo& type) override;

  // Nobody listens.
  void Reset() override {}
  void Delete() override { components.clear(); }
  void OnComponentChanged(const ClassInfo&) override {}
  void AddListener(IEntityListener&) override {}
  void RemoveListener(IEntityListener&) override {}

 private:
  std::vector<ComponentPointer> components;
};

/// How a line or its server misbehaves. Offsets count the bytes that the server has sent to this client; -1 is never.
struct LineFaults {
  std::int64_t CutAfter = -1;   // the connection ends there
  std::int64_t CorruptAt = -1;  // this byte arrives inverted
  int DelayPolls = 0;           // every block waits for so many polls
  bool Reorder = false;         // of two blocks sent in one poll, the later one leaves first
  bool StopReading = false;
  std::function<bool(const ServerEntity&, const ClassInfo& component)> Conceals;  // the client never hears of these
};

/// A client of the server. What is said to it between two polls arrives as one block, in this order.
class ServerClient {
 public:
  ~ServerClient();

  /// Entities are the client's own: each client can be in a world of its own.
  ServerEntity& Share(EntityId id, std::vector<ComponentPointer> components = {}, std::string text = {},
                      std::shared_ptr<EntityConfig> config = nullptr);
  void Unshare(EntityId id);
  ServerEntity* Find(EntityId id) const;
  ServerEntity& Get(EntityId id) const;  // KeyNotFoundError

  void Add(ServerEntity& entity, ComponentPointer component);
  template <class T, class Write>
  void Change(ServerEntity& entity, Write&& write) {  // write(T&)
    write(entity.GetComponentOf<T>());
    SendChange(entity, ClassOf<T>());
  }
  void SendChange(ServerEntity& entity, const ClassInfo& component);
  void Remove(ServerEntity& entity, const ClassInfo& component);
  template <class T>
  void Remove(ServerEntity& entity) {
    Remove(entity, ClassOf<T>());
  }
  void Send(std::shared_ptr<EcsEvent> event, std::initializer_list<ServerEntity*> targets);
  void SendTime(std::int64_t milliseconds);
  void SendValue(std::shared_ptr<Described> value);
  void Notify(std::shared_ptr<Described> payload);

  void EndBlock();                                // what follows begins a new one
  void SendBytes(std::vector<std::uint8_t> raw);  // as they are
  void Close();
  bool IsConnected() const;

  /// What the client says. Changed components are in their entities already.
  std::function<void(EcsEvent& event, const std::vector<EntityPointer>& targets)> OnEvent;
  std::function<void(INetCommand& command)> OnCommand;  // all of them
  std::function<void()> OnClosed;

  LineFaults Faults;
  std::int64_t BytesSent() const;

 private:
  friend class GameServer;
  struct State;
  explicit ServerClient(std::unique_ptr<State> state);
  void Poll();
  void Receive(INetCommand& command);
  bool Conceals(const ServerEntity& entity, const ClassInfo& component) const;
  std::unique_ptr<State> state;
};

/// The game server's end of the protocol. It listens on this machine; everything happens in Poll.
class GameServer {
 public:
  static constexpr int MaxClients = 100;  // further connections are closed

  explicit GameServer(int port = 0);  // 0: any free one
  ~GameServer();

  int Port() const;
  void Poll();
  std::function<void(ServerClient& client)> OnConnect;
  std::vector<ServerClient*> Clients() const;

 private:
  struct State;
  std::unique_ptr<State> state;
};

}  // namespace game
