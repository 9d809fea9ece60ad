#pragma once

#include "framework/collections/flat_map.h"
#include "framework/node.h"

namespace game {

/// The nodes of one entity, one of each node class, made when they are first asked for.
class EntityNodeView {
 public:
  explicit EntityNodeView(IEntity& entity) { plainNode.Entity = &entity; }
  EntityNodeView(const EntityNodeView&) = delete;

  Node& GetNode(const NodeClassInfo& info);  // the entity matches its description
  Node& PlainNode() { return plainNode; }
  void OnComponentAdded(const ClassInfo& type, IComponent& component);
  void OnComponentFreed(const ClassInfo& type, IComponent& component);  // late access throws from now on

  template <class Use>
  void TakeNodes(Use&& use) {  // use(info, node) takes each node over
    nodes.ForEach(use);
    nodes.Clear();
  }

 private:
  Node plainNode;
  FlatMap<const NodeClassInfo*, Node*> nodes;
};

}  // namespace game
