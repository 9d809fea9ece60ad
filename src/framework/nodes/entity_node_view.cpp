/*
 * Creates nodes on demand and keeps their component pointers in step with the entity. GetNode
 * fills a new node from the components present at that time, and the two component callbacks
 * update the nodes that already exist.
 */
#include "framework/nodes/entity_node_view.h"

#include "framework/engine/engine_parts.h"

namespace game {

Node& EntityNodeView::GetNode(const NodeClassInfo& info) {
  // The empty description needs no component fields, so the plain node serves it.
  if (info.Description->IsEmpty) return plainNode;
  if (Node** found = nodes.Find(&info)) return **found;
  auto& entity = static_cast<Entity&>(*plainNode.Entity);
  Node* node = entity.GetParts().Factory.TakeNode(info);
  node->Entity = &entity;
  for (const NodeClassInfo::Field& field : info.ComponentFields) {
    NodeClassInfo::ComponentIn(*node, field) = entity.TryGetComponent(*field.Type);
  }
  return *(nodes[&info] = node);
}

void EntityNodeView::OnComponentAdded(const ClassInfo& type, IComponent& component) {
  nodes.ForEach([&](const NodeClassInfo* info, Node* node) { info->SetComponentField(*node, type, &component); });
}

void EntityNodeView::OnComponentFreed(const ClassInfo& type, IComponent& component) {
  nodes.ForEach([&](const NodeClassInfo* info, Node* node) {
    for (const NodeClassInfo::Field& field : info->ComponentFields) {
      IComponent*& held = NodeClassInfo::ComponentIn(*node, field);
      // A field that already points to another component of this type is left alone.
      if (field.Type == &type && held == &component) held = nullptr;
    }
  });
}

}  // namespace game
