#pragma once

#include "framework/node.h"

namespace game {

/// The nodes of one entity, one of each node class, made when they are first asked for.
class EntityNodeView {
 public:
  explicit EntityNodeView(IEntity& entity);
  ~EntityNodeView();
  EntityNodeView(const EntityNodeView&) = delete;

  Node& GetNode(const NodeClassInfo& info);  // throws EntityNodeMismatchException
  Node& PlainNode() { return plainNode; }
  void OnComponentAdded(const ClassInfo& type, IComponent& component);
  void OnComponentFreed(const ClassInfo& type, IComponent& component);  // late access throws from now on
  void ReleaseNodes();

 private:
  struct Entry {
    const NodeClassInfo* Info = nullptr;
    Node* Cached = nullptr;
  };
  Entry* Find(const NodeClassInfo& info);
  Node& NewNode(const NodeClassInfo& info);

  Node plainNode;
  std::vector<Entry> entries;  // hash table by NodeClassInfo::Index
  unsigned count = 0;
};

}  // namespace game
