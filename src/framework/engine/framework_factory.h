#pragma once

#include "framework/engine/entity.h"
#include "framework/handlers/invocation.h"

namespace game {

/// Holds unused nodes of one class for reuse.
class NodePool {
 public:
  static constexpr std::size_t Limit = 100;

  ~NodePool();
  Node* Take(const NodeClassInfo& info);
  void Release(Node* node) { parked.push_back(node); }
  void Recycle();  // makes the released nodes available

 private:
  std::vector<Node*> available, parked;
};

/// Keeps removed components, deleted entities and their nodes until the end of the frame, because handlers may still
/// read them. Then frees or reuses them.
class FrameworkFactory {
 public:
  FrameworkFactory() = default;
  ~FrameworkFactory();
  FrameworkFactory(const FrameworkFactory&) = delete;

  Node* TakeNode(const NodeClassInfo& info);
  void ReleaseNode(const NodeClassInfo& info, Node* node) { PoolOf(info).Release(node); }
  Invocation& TakeInvocation(Handler& handler);
  void ReleaseInvocation(Invocation& invocation);  // reused as soon as no send holds the invocation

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
