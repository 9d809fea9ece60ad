#pragma once

#include "framework/collections/flat_map.h"
#include "framework/node.h"

namespace game {

/// Holds the nodes of an entity, one of each node class. A node is created at its first use.
class EntityNodeView {
 public:
  explicit EntityNodeView(IEntity& entity) { plainNode.Entity = &entity; }
  EntityNodeView(const EntityNodeView&) = delete;

  Node& GetNode(const NodeClassInfo& info);  // the entity must match the node class
  Node& PlainNode() { return plainNode; }
  void OnComponentAdded(const ClassInfo& type, IComponent& component);
  void OnComponentFreed(const ClassInfo& type, IComponent& component);  // later access through a node throws

  template <class Use>
  void TakeNodes(Use&& use) {  // use(info, node) takes ownership of each node
    nodes.ForEach(use);
    nodes.Clear();
  }

 private:
  Node plainNode;
  FlatMap<const NodeClassInfo*, Node*> nodes;
};

}  // namespace game
