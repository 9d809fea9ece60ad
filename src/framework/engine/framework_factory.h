#pragma once

#include "framework/entities/entity.h"
#include "framework/handlers/invocation.h"

namespace game {

/// The nodes of one class that nobody uses.
class NodePool {
 public:
  static constexpr std::size_t Limit = 100;

  ~NodePool();
  Node* Take(const NodeClassInfo& info);
  void Release(Node* node) { parked.push_back(node); }
  void Recycle();  // what was released can be taken again

 private:
  std::vector<Node*> available, parked;
};

/// Keeps what handlers may still read until the end of the frame: removed components, deleted entities, their nodes.
/// Then it frees or recycles them.
class FrameworkFactory {
 public:
  FrameworkFactory() = default;
  ~FrameworkFactory();
  FrameworkFactory(const FrameworkFactory&) = delete;

  Node* TakeNode(const NodeClassInfo& info);
  void ReleaseNode(const NodeClassInfo& info, Node* node) { PoolOf(info).Release(node); }
  Invocation& TakeInvocation(Handler& handler);
  void ReleaseInvocation(Invocation& invocation);  // it is lent again once no send holds it any more

  void RetireComponent(IEntity& entity, const ClassInfo& type, std::shared_ptr<IComponent> component);
  void RetireEntity(std::shared_ptr<IEntity> entity) { retiredEntities.push_back(std::move(entity)); }
  void CleanUp();

 private:
  struct RetiredComponent {
    std::weak_ptr<IEntity> Entity;
    const ClassInfo* Type;
    std::shared_ptr<IComponent> Component;
  };
  NodePool& PoolOf(const NodeClassInfo& info);

  std::vector<std::unique_ptr<NodePool>> nodePools;  // by NodeClassInfo::Index
  std::vector<RetiredComponent> retiredComponents;
  std::vector<std::shared_ptr<IEntity>> retiredEntities;
  std::vector<Invocation*> freeInvocations;
};

}  // namespace game
