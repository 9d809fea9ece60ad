/*
 * Pools nodes and invocations, and holds removed components and entities until CleanUp. A released
 * node is parked first and becomes available only when CleanUp recycles its pool, so no node is
 * handed out again before that. Retired objects are freed before the pools are recycled.
 * Invocations skip this wait and are free as soon as no send holds them.
 */
#include "framework/engine/framework_factory.h"

namespace game {

NodePool::~NodePool() {
  for (Node* node : parked) ::operator delete(node);
  for (Node* node : available) ::operator delete(node);
}

Node* NodePool::Take(const NodeClassInfo& info) {
  if (available.empty()) return info.Make();
  Node* node = available.back();
  available.pop_back();
  return node;
}

void NodePool::Recycle() {
  for (Node* node : parked) {
    // The size is tested before the node is added: at 100 one more still goes in, so the list
    // holds at most 101 and the rest are freed.
    if (available.size() <= Limit) {
      available.push_back(node);
    } else {
      ::operator delete(node);
    }
  }
  parked.clear();
}

FrameworkFactory::~FrameworkFactory() {
  CleanUp();
  for (Invocation* invocation : freeInvocations) delete invocation;
}

NodePool& FrameworkFactory::PoolOf(const NodeClassInfo& info) {
  if (nodePools.size() <= info.Index) nodePools.resize(info.Index + 1);
  auto& pool = nodePools[info.Index];
  if (!pool) pool = std::make_unique<NodePool>();
  return *pool;
}

Node* FrameworkFactory::TakeNode(const NodeClassInfo& info) { return PoolOf(info).Take(info); }

Invocation& FrameworkFactory::TakeInvocation(Handler& handler) {
  if (freeInvocations.empty()) return *new Invocation(handler);
  Invocation& invocation = *freeInvocations.back();
  freeInvocations.pop_back();
  invocation.Reset(handler);
  return invocation;
}

void FrameworkFactory::ReleaseInvocation(Invocation& invocation) {
  invocation.IsKept = false;  // so that the last send that uses the invocation releases it again
  if (invocation.Holds == 0) freeInvocations.push_back(&invocation);
}

void FrameworkFactory::RetireComponent(IEntity& entity, const ClassInfo& type, std::shared_ptr<IComponent> component) {
  retiredComponents.push_back({entity.weak_from_this(), &type, std::move(component)});
}

void FrameworkFactory::CleanUp() {
  // Repeats, because freed objects can own components and entities, which are then added to the lists.
  while (!retiredComponents.empty() || !retiredEntities.empty()) {
    // Moved to locals, because freeing these objects can add to the member lists during the clear.
    auto components = std::exchange(retiredComponents, {});
    auto entities = std::exchange(retiredEntities, {});
    for (RetiredComponent& retired : components) {
      auto entity = retired.Entity.lock();
      if (!entity) continue;
      auto& owner = static_cast<Entity&>(*entity);
      // If the same component object was added to the entity again, the entity must not forget it.
      if (owner.TryGetComponent(*retired.Type) != retired.Component.get())
        owner.ForgetComponent(*retired.Type, *retired.Component);
    }
    components.clear();
    entities.clear();
    // Hands the emptied vector back to reuse its memory, unless new items have arrived.
    if (retiredComponents.empty()) retiredComponents = std::move(components);
    if (retiredEntities.empty()) retiredEntities = std::move(entities);
  }
  for (auto& pool : nodePools) {
    if (pool) pool->Recycle();
  }
}

}  // namespace game
