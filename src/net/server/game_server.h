#pragma once

#include <set>

#include "framework/entities/entity_internal.h"
#include "framework/make.h"
#include "net/sharing/commands.h"

namespace game {

class CommandCodec;
class Protocol;
class GroupRegistry;

/// An entity on the server: an id and components, without an engine.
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

  // Without an engine, there are no listeners.
  void Reset() override {}
  void Delete() override {
    components.clear();
    SetAlive(false);
  }
  void OnComponentChanged(const ClassInfo&) override {}
  void AddListener(IEntityListener&) override {}
  void RemoveListener(IEntityListener&) override {}

 private:
  std::vector<ComponentPointer> components;
};

/// Faults that tests can cause. Offsets count the bytes that the server has sent to this client; -1 means never.
struct LineFaults {
  std::int64_t CutAfter = -1;   // the connection ends after this byte
  std::int64_t CorruptAt = -1;  // all bits of this byte are inverted
  int DelayPolls = 0;           // calls of `Poll` by which each block is delayed
  bool Reorder = false;         // swaps each two blocks that are sent in one poll
  bool StopReading = false;
  std::function<bool(const ServerEntity&, const ClassInfo& component)> Conceals;  // components that are not sent
};

/// Returns the class of the component that the command adds, changes or removes.
const ClassInfo& SubjectOf(const EntityComponentCommand& command);

/// Entities on the server, and the commands that tell clients about them.
class ServerWorld {
 public:
  ServerWorld() = default;
  ServerWorld(const ServerWorld&) = delete;
  virtual ~ServerWorld();

  ServerEntity& Share(EntityId id, std::vector<ComponentPointer> components = {}, std::string text = {},
                      std::shared_ptr<EntityConfig> config = nullptr);
  void Unshare(EntityId id);
  ServerEntity* Find(EntityId id) const;  // null if it was never shared, or is deleted
  ServerEntity& Get(EntityId id) const;   // throws KeyNotFoundError

  void Add(ServerEntity& entity, ComponentPointer component);
  template <class T, class Write>
  void Change(ServerEntity& entity, Write&& write) {  // `write` gets a T&
    write(entity.GetComponentOf<T>());
    SendChange(entity, ClassOf<T>());
  }
  void SendChange(ServerEntity& entity, const ClassInfo& component);
  void Remove(ServerEntity& entity, const ClassInfo& component);  // does nothing if the entity lacks the component
  template <class... T>
  void Remove(ServerEntity& entity) {
    (Remove(entity, ClassOf<T>()), ...);
  }
  void Replace(ServerEntity& entity, ComponentPointer component);  // the client gets it as a new component
  /// Adds the component or, with `isMarked` false, removes it. Does nothing if the entity is already in that state.
  template <class T>
  void Mark(ServerEntity& entity, bool isMarked, const std::function<void(T&)>& fill = {}) {
    if (!isMarked) return Remove<T>(entity);
    if (!entity.HasComponentOf<T>()) Add(entity, Make<T>(fill));
  }
  void Send(std::shared_ptr<EcsEvent> event, std::initializer_list<ServerEntity*> targets);

 protected:
  virtual void Say(std::shared_ptr<INetCommand> command) = 0;

  OrderedMap<EntityId, std::shared_ptr<ServerEntity>> Entities;
};

/// A client of the server, with a world of its own. Everything that is sent to a client between two polls arrives as
/// one block, in the same order.
class ServerClient : public ServerWorld {
 public:
  ~ServerClient() override;

  /// Shows an entity of another world to this client, with the components that the client may know.
  void Show(ServerEntity& entity, std::vector<ComponentPointer> components);
  void Forget(EntityId id);  // unshares the entity with this client only; an entity of another world stays there
  void Say(std::shared_ptr<INetCommand> command) override;

  void SendTime(std::int64_t milliseconds);
  void SendValue(std::shared_ptr<Described> value);
  void Notify(std::shared_ptr<Described> payload);

  void EndBlock();                                // starts a new block
  void SendBytes(std::vector<std::uint8_t> raw);  // sends the bytes without a header
  void Close();
  bool IsConnected() const;

  /// Decides whether a command from the client takes effect. Without the function, all commands do.
  std::function<bool(INetCommand& command)> Allows;
  /// Called for events from the client. Changes of components were already applied to the entities.
  std::function<void(EcsEvent& event, const std::vector<EntityPointer>& targets)> OnEvent;
  std::function<void(INetCommand& command)> OnCommand;  // called for all commands
  std::function<void()> OnClosed;

  LineFaults Faults;
  std::int64_t BytesSent() const;

 private:
  friend class GameServer;
  struct State;
  explicit ServerClient(std::unique_ptr<State> state);
  void Poll();
  void Receive(INetCommand& command);
  bool IsAboutKnown(INetCommand& command) const;
  std::unique_ptr<State> state;
  std::set<EntityId> shown;  // entities of other worlds
};

/// The server's side of the protocol. Accepts clients on the same computer. Everything happens in `Poll`.
class GameServer {
 public:
  static constexpr int MaxClients = 100;  // more connections are closed

  explicit GameServer(int port = 0);  // 0 chooses a free port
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
