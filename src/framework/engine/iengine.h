#pragma once

#include "framework/engine/event_builder.h"

namespace game {

class EntityCopier;
class IConfigNode;
class ITemplateRegistry;
class SystemTarget;

/// Lists nodes of one class. Nodes are valid only during the call: do not keep them.
template <class N>
class Nodes {
 public:
  explicit Nodes(std::vector<Node*> nodes) : nodes(std::move(nodes)) {}
  NodeIterator<N> begin() const { return {nodes.data()}; }
  NodeIterator<N> end() const { return {nodes.data() + nodes.size()}; }
  std::size_t size() const { return nodes.size(); }
  bool empty() const { return nodes.empty(); }
  N& operator[](std::ptrdiff_t index) const { return static_cast<N&>(*platform::At(nodes, index)); }
  N* First() const { return nodes.empty() ? nullptr : static_cast<N*>(nodes.front()); }

 private:
  std::vector<Node*> nodes;
};

/// Creates and deletes entities, sends events and finds nodes. Systems inherit these functions; other code gets them
/// from `IEngineService::GetEngine()`.
class IEngine {
 public:
  virtual ~IEngine();

  // Entities. These functions return after the new entity was registered and its handlers have run.
  IEntity& CreateEntity(std::string_view name);
  IEntity& CopyEntity(std::string_view name, IEntity& source);  // with the same component objects
  template <class T>
  IEntity& CreateEntityOfTemplate() {
    return Create(ClassOf<T>());
  }
  template <class T>
  IEntity& CreateEntityOfTemplateWithId(std::string_view configPath, EntityId id) {
    return Create(ClassOf<T>(), configPath, id);
  }
  template <class T>
  IEntity& CreateEntityOfTemplateWithSource(std::shared_ptr<IConfigNode> source) {
    return Create(ClassOf<T>(), {}, {}, std::move(source));
  }
  template <class T>
  IEntity& CreateEntityWithTemplateType(std::string_view configPath) {
    return Create(ClassOf<T>(), configPath);
  }
  template <class T>
  std::vector<IEntity*> CreateEntitiesOfTemplate(std::string_view configPaths) {
    return CreateAll(ClassOf<T>(), configPaths);
  }
  IEntity& CreateEntityFromTemplateType(const ClassInfo& type, std::string_view configPath) {
    return Create(type, configPath);
  }
  IEntity& CreateEntityFromTemplateId(std::int64_t templateId, std::string_view configPath);
  IEntity& CreateEntityFromTemplateWithId(std::int64_t templateId, std::string_view configPath, EntityId id);

  void DeleteEntity(IEntity& entity) { DeleteEntityWithEvent(entity); }
  void DeleteEntityWithEvent(IEntity& entity);  // removal handlers run first, while the entity is still registered
  void DeleteEntitySilently(IEntity& entity);   // for the framework

  // Events
  EventBuilder NewEvent(EcsEvent& event) { return EventBuilder(event); }
  // Returns a builder whose event can also be sent later.
  KeptEventBuilder NewEvent(std::shared_ptr<EcsEvent> event) { return {std::move(event), Scheduler}; }
  template <class E>
  KeptEventBuilder NewEventOfType() {
    return {StatelessEvents::Instance<E>(), Scheduler};
  }

  void ScheduleEvent(EcsEvent& event, IEntity& target);
  void ScheduleEvent(EcsEvent&& event, IEntity& target) { ScheduleEvent(event, target); }
  void ScheduleEventOnNode(EcsEvent& event, const Node& node) { NewEvent(event).AttachNode(node).Schedule(); }
  void ScheduleEventOnSelf(EcsEvent& event);  // to this system's own target
  void ScheduleEventOnAll(EcsEvent& event, const GroupComponent& group) {
    NewEvent(event).AttachAll(group.Members).Schedule();
  }
  template <class E>
  void ScheduleEventOfType(IEntity& target) {
    ScheduleEvent(E(), target);
  }
  template <class E>
  void ScheduleEventOfTypeOnNode(const Node& node) {
    E event;
    ScheduleEventOnNode(event, node);
  }
  template <class E>
  void ScheduleEventOfTypeOnSelf() {
    E event;
    ScheduleEventOnSelf(event);
  }
  template <class E>
  void ScheduleEventOfTypeOnAll(const GroupComponent& group) {
    E event;
    ScheduleEventOnAll(event, group);
  }

  // Nodes
  template <class N>
  static const EntitySet& Select() {
    return Matching(NodeClassOf<N>());
  }  // always up to date, not a copy
  template <class Filter, class N>
  static std::vector<IEntity*> SelectFiltered() {
    return Filtered(NodeClassOf<Filter>(), NodeClassOf<N>());
  }
  template <class N>
  static Nodes<N> NodesOfType() {
    return Nodes<N>(NodesIn(NodeClassOf<N>(), Select<N>()));
  }
  template <class N>
  static N& NodeOfEntity(IEntity& entity) {
    return static_cast<N&>(Internal(entity).GetNode(NodeClassOf<N>()));
  }
  /// Returns the nodes of all members of the entity's group. Empty if the entity is not in such a group.
  template <class N>
  static Nodes<N> GroupNodes(IEntity& entity, const ClassInfo& group) {
    return Nodes<N>(InGroup(NodeClassOf<N>(), entity, group));
  }
  template <class G, class N>
  static Nodes<N> GroupNodesOfType(IEntity& entity) {
    return GroupNodes<N>(entity, ClassOf<G>());
  }
  template <class N>
  static Nodes<N> GroupNodesChecked(IEntity& entity, const ClassInfo& group) {  // throws NotAGroupTypeException
    CheckGroup(group);
    return GroupNodes<N>(entity, group);
  }

  // Set when the system is registered.
  EventScheduler* Scheduler = nullptr;
  ITemplateRegistry* Templates = nullptr;
  std::unique_ptr<EntityCopier> Copier;
  const std::shared_ptr<SystemTarget> Target;

 protected:
  IEngine();

 private:
  static IEntity& Create(const ClassInfo& type, std::optional<std::string_view> configPath = {},
                         std::optional<EntityId> id = {}, std::shared_ptr<IConfigNode> source = nullptr);
  static std::vector<IEntity*> CreateAll(const ClassInfo& type, std::string_view configPaths);
  static const EntitySet& Matching(const NodeClassInfo& info);
  static std::vector<IEntity*> Filtered(const NodeClassInfo& filter, const NodeClassInfo& info);
  static std::vector<Node*> NodesIn(const NodeClassInfo& info, const EntitySet& entities);
  static std::vector<Node*> InGroup(const NodeClassInfo& info, IEntity& entity, const ClassInfo& group);
  static void CheckGroup(const ClassInfo& group);
};

}  // namespace game
