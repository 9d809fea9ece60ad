#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"
#include "platform/physics/collider.h"

namespace game {

/// Collects the enabled colliders and renderers of some objects and of everything below these objects.
class HierarchyBounds {
 public:
  using Objects = std::vector<Ref<GameObject>>;
  using ColliderList = std::vector<Ref<Collider>>;

  void Gather(const Objects& objects);
  void GatherFrom(const Ref<GameObject>& object);
  static platform::Bounds ColliderBounds(const ColliderList& colliders);  // zero without colliders

  const ColliderList& Colliders() const { return colliders; }
  const std::vector<Ref<Renderer>>& Renderers() const { return renderers; }
  const platform::Bounds& Bounds() const { return bounds; }  // of the colliders, in world space

 private:
  ColliderList colliders;
  std::vector<Ref<Renderer>> renderers;
  platform::Bounds bounds;
};

}  // namespace game
