#include "framework/engine/entity.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/component_class.h"
#include "framework/entities/type_ids.h"
#include "framework/exceptions.h"
#include "framework/group.h"

namespace game {

Entity::Entity(Engine& engine, EntityId id, std::string name, std::shared_ptr<EntityConfig> configuration)
    : IEntityInternal(id, std::move(name), true),
      parts(&engine.GetParts()),
      place(static_cast<unsigned>(parts->Entities.size())) {
  config = std::move(configuration);
  parts->Entities.push_back(this);
  for (const NodeDescription* description : parts->NodeDescriptions.DescriptionsWithoutRequirements())
    AddNode(*description);
}

Entity::~Entity() {
  if (!parts) return;
  Entity::Delete();
  LoseEngine();
}

void Entity::LoseEngine() {
  auto& all = parts->Entities;
  all.back()->place = place;
  all[place] = all.back();
  all.pop_back();
  parts = nullptr;
}

Engine::Parts& Entity::GetParts() const {
  if (!parts) throw EngineNotRunningException();
  return *parts;
}

Entity::Slot* Entity::FindSlot(const ClassInfo& type) {
  for (Slot& slot : store) {
    if (slot.Type == &type) return &slot;
  }
  return nullptr;
}

Entity::Slot& Entity::GetSlot(const ClassInfo& type) {
  if (Slot* slot = FindSlot(type)) return *slot;
  throw ComponentNotFoundException(*this, type);
}

NodeDescription::Types Entity::ComponentTypes() const {
  NodeDescription::Types types;
  for (const Slot& slot : store) types.push_back(slot.Type);
  return types;
}

std::vector<std::shared_ptr<IComponent>> Entity::Components() const {
  std::vector<std::shared_ptr<IComponent>> components;
  for (const Slot& slot : store) components.push_back(slot.Component);
  return components;
}

IComponent* Entity::TryGetComponent(const ClassInfo& type) const {
  const Slot* slot = FindSlot(type);
  return slot ? slot->Component.get() : nullptr;
}

std::shared_ptr<IComponent> Entity::ShareComponent(const ClassInfo& type) const {
  return const_cast<Entity*>(this)->GetSlot(type).Component;
}

bool Entity::HasComponent(const ClassInfo& type) const { return FindSlot(type) != nullptr; }

std::shared_ptr<IComponent> Entity::CreateNewComponent(const ClassInfo& type, MakeComponent make) {
  for (auto& factory : GetParts().ComponentFactories) {
    if (factory->CanCreate(type, *this)) return factory->Create(type, *this);
  }
  if (make) return std::shared_ptr<IComponent>(make());
  std::shared_ptr<Described> made(type.Create());
  if (auto component = std::dynamic_pointer_cast<IComponent>(made)) return component;
  ThrowInvalidCast(type.Rtti, typeid(IComponent));
}

std::shared_ptr<IComponent> Entity::Canonical(std::shared_ptr<IComponent> component) const {
  if (!component) ThrowNullReference("component");
  if (!ComponentClass::Of(ClassOf(*component), *component).IsGroup) return component;
  return GetParts().Groups->GetShared(std::static_pointer_cast<GroupComponent>(std::move(component)));
}

void Entity::AddComponent(std::shared_ptr<IComponent> component) {
  component = Canonical(std::move(component));
  const ClassInfo& type = ClassOf(*component);
  AddCore(type, std::move(component), true);
}

void Entity::AddComponentInternal(std::shared_ptr<IComponent> component) {
  if (!component) ThrowNullReference("component");
  const ClassInfo& type = ClassOf(*component);
  AddCore(type, std::move(component), false);
}

void Entity::AddComponentAs(const ClassInfo& type, std::shared_ptr<IComponent> component) {
  AddCore(type, std::move(component), false);
}

IComponent& Entity::AddSharedComponent(std::shared_ptr<IComponent> component) {
  component = Canonical(std::move(component));
  AddComponentInternal(component);
  return *component;
}

void Entity::AddCore(const ClassInfo& type, std::shared_ptr<IComponent> owned, bool notify) {
  Engine::Parts& engine = GetParts();
  IComponent& component = *owned;
  const ComponentClass& facts = ComponentClass::Of(ClassOf(component), component);
  if (HasComponent(type)) {
    // Kept until the end of the frame, because the caller may still read it.
    if (facts.IsTolerant) return engine.Factory.RetireComponent(*this, type, std::move(owned));
    throw ComponentAlreadyPresentException(*this, type);  // before the component's OnAttach is called
  }
  if (IAttachHook* hook = facts.AttachHook(component)) hook->OnAttach(*this);
  if (facts.IsGroup) TouchGroupHandlers(type);
  store.push_back({&type, std::move(owned)});
  mask.Set(ComponentTypeIndex::IndexOf(type));

  nodeView.OnComponentAdded(type, component);
  const auto& mentioning = engine.NodeDescriptions.DescriptionsMentioning(type);
  for (std::size_t i = 0; i < mentioning.size(); ++i) {
    if (mentioning[i]->Matches(mask)) AddNode(*mentioning[i]);
  }
  const auto& excluding = engine.NodeDescriptions.DescriptionsExcluding(type);
  for (std::size_t i = 0; i < excluding.size(); ++i) RemoveNode(*excluding[i]);

  for (std::size_t i = 0; notify && i < engine.ComponentListeners.size(); ++i) {
    engine.ComponentListeners[i]->OnComponentAdded(*this, component);
  }
  engine.Root.RunNodeHandlers<ComponentAddedHandler, LateComponentAddedHandler>(ComponentAddedEvent::Instance(), *this,
                                                                                type);
}

void Entity::ReplaceComponent(std::shared_ptr<IComponent> component) {
  component = Canonical(std::move(component));
  const ClassInfo& type = ClassOf(*component);
  Slot& slot = GetSlot(type);
  if (slot.Component != component) {
    std::shared_ptr<IComponent> old = std::exchange(slot.Component, component);
    const ComponentClass& facts = ComponentClass::Of(ClassOf(*old), *old);
    if (facts.KnowsOwner) static_cast<EcsComponent&>(*old).Forget(*this);
    if (facts.IsGroup) {
      static_cast<GroupComponent&>(*old).OnDetach(*this);
      static_cast<GroupComponent&>(*component).OnAttach(*this);
      TouchGroupHandlers(type);
    }
    GetParts().Factory.RetireComponent(*this, type, std::move(old));
    nodeView.OnComponentAdded(type, *component);
  }
  if (IReplaceHook* hook = ComponentClass::Of(type, *component).ReplaceHook(*component)) hook->OnReplace(*this);
}

void Entity::RemoveComponent(const ClassInfo& type) {
  Engine::Parts& engine = GetParts();
  std::shared_ptr<IComponent> component = GetSlot(type).Component;
  if (GetSlot(type).IsLeaving) return;
  for (std::size_t i = 0; i < engine.ComponentListeners.size(); ++i) {
    engine.ComponentListeners[i]->OnComponentRemoving(*this, *component);
  }
  RemoveCore(type);
}

std::shared_ptr<IComponent> Entity::RemoveSharedComponent(const ClassInfo& type) {
  if (!HasComponent(type) && (HasComponentOf<LocalOnlyComponent>() || type.Is(ClassOf<TolerantComponentMarker>())))
    return nullptr;
  return RemoveCore(type);
}

std::shared_ptr<IComponent> Entity::RemoveCore(const ClassInfo& type) {
  Engine::Parts& engine = GetParts();
  GetSlot(type).IsLeaving = true;
  {
    ScopeExit stay([&] {
      if (Slot* slot = FindSlot(type)) slot->IsLeaving = false;
    });
    engine.Root.RunNodeHandlers<ComponentRemovedHandler, LateComponentRemovedHandler>(ComponentRemovedEvent::Instance(),
                                                                                      *this, type);
  }
  if (!HasComponent(type)) return nullptr;  // false if a handler has deleted the entity

  Slot& slot = GetSlot(type);
  std::shared_ptr<IComponent> component = std::move(slot.Component);
  store.erase(store.begin() + (&slot - store.data()));
  const unsigned bit = ComponentTypeIndex::IndexOf(type);
  mask.Clear(bit);
  const ComponentClass& facts = ComponentClass::Of(ClassOf(*component), *component);
  if (IDetachHook* hook = facts.DetachHook(*component)) hook->OnDetach(*this);
  if (facts.IsGroup) TouchGroupHandlers(type);  // after the entity has left the group

  for (std::size_t i = 0; i < nodeSet.Matched().size();) {
    const NodeDescription& description = *nodeSet.Matched()[i];
    if (description.RequiredBits.Get(bit)) {
      RemoveNode(description);
    } else {
      ++i;
    }
  }
  const auto& excluding = engine.NodeDescriptions.DescriptionsExcluding(type);
  for (std::size_t i = 0; i < excluding.size(); ++i) RefreshNode(*excluding[i]);
  engine.Factory.RetireComponent(*this, type, component);
  return component;
}

void Entity::TouchGroupHandlers(const ClassInfo& type) {
  for (Handler* handler : GetParts().Handlers.HandlersForGroup(type)) handler->Invalidate();
}

void Entity::OnComponentChanged(const ClassInfo& type) {
  std::shared_ptr<IComponent> component = GetSlot(type).Component;
  auto& componentListeners = GetParts().ComponentListeners;
  for (std::size_t i = 0; i < componentListeners.size(); ++i)
    componentListeners[i]->OnComponentChanged(*this, *component);
}

void Entity::RefreshNode(const NodeDescription& description) {
  if (description.Matches(mask)) AddNode(description);
}

void Entity::AddNode(const NodeDescription& description) {
  if (!nodeSet.Add(description)) return;
  parts->Nodes.Add(*this, description);
  for (Handler* handler : parts->Handlers.HandlersForNode(description)) handler->Invalidate();
  if (isHeard) parts->Kinds.OnNodeAdded(*this, description);
  for (std::size_t i = 0; i < listeners.size(); ++i) listeners[i]->OnNodeAdded(*this, description);
}

void Entity::RemoveNode(const NodeDescription& description) {
  if (!nodeSet.Contains(description)) return;
  for (Handler* handler : parts->Handlers.HandlersForNode(description)) handler->Invalidate();
  if (isHeard) parts->Kinds.OnNodeRemoved(*this, description);
  for (std::size_t i = 0; i < listeners.size(); ++i) listeners[i]->OnNodeRemoved(*this, description);
  parts->Nodes.Remove(*this, description);
  nodeSet.Remove(description);
}

void Entity::Delete() {
  Engine::Parts& engine = GetParts();
  SetAlive(false);
  while (!nodeSet.Matched().empty()) RemoveNode(*nodeSet.Matched().back());
  nodeView.TakeNodes([&](const NodeClassInfo* info, Node* node) { engine.Factory.ReleaseNode(*info, node); });
  engine.Cache.Forget(*this);
  for (IEntityListener* listener : std::exchange(listeners, {})) listener->OnEntityDeleted(*this);
  isHeard = false;
  for (Slot& slot : std::exchange(store, {})) {
    const ComponentClass& facts = ComponentClass::Of(ClassOf(*slot.Component), *slot.Component);
    if (facts.KnowsOwner) static_cast<EcsComponent&>(*slot.Component).Forget(*this);
    engine.Factory.RetireComponent(*this, *slot.Type, std::move(slot.Component));
  }
  mask.ClearAll();
}

/// Makes a deleted entity live again. Components that were added after the deletion stay, and their nodes get frame
/// events again.
void Entity::Reset() {
  SetAlive(true);
  if (std::exchange(isHeard, true)) return;
  for (const NodeDescription* description : nodeSet.Matched()) GetParts().Kinds.OnNodeAdded(*this, *description);
}

void Entity::AddListener(IEntityListener& listener) { listeners.push_back(&listener); }

void Entity::RemoveListener(IEntityListener& listener) {
  auto found = std::find(listeners.begin(), listeners.end(), &listener);
  if (found != listeners.end()) listeners.erase(found);
}

}  // namespace game
