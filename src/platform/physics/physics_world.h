#pragma once

#include "platform/core/game_object.h"
#include "platform/physics/box_tree.h"
#include "platform/physics/collider.h"
#include "platform/physics/collider_shape.h"
#include "platform/physics/rigidbody.h"

namespace platform {

/// A collider of the world, with its current shape.
struct PlacedCollider {
  platform::Collider* Collider = nullptr;  // null if the place is free
  GameObject* Object = nullptr;
  Rigidbody* Body = nullptr;  // the body that the collider belongs to; null for a static one
  ShapeSource Source = {};
  ColliderShape Shape;
  bool IsStale = false;
  bool WasSolid = false;  // `IsSolid` in the last step
  int LastLayer = 0;

  bool IsOn() const { return Collider && Collider->Enabled && Shape.Is != ColliderShape::Kind::None; }
  bool IsSolid() const { return IsOn() && !Collider->IsTrigger; }
  bool IsIn(int mask) const {  // whether its layer is in the mask
    return Object->Layer >= 0 && Object->Layer < 32 && (static_cast<std::uint32_t>(mask) >> Object->Layer & 1);
  }
};

/// All active colliders and bodies of a run.
class PhysicsWorld {
 public:
  static PhysicsWorld& Current();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void NoteMove(Collider& collider);
  void Add(Rigidbody& body);
  void Remove(Rigidbody& body);

  /// Applies changes since the last query or step. Fast if nothing has changed.
  void Update() {
    if (!stale.empty() || areBodiesNew || assignments != ShapeAssignments) Refresh();
  }
  /// Detects changes of colliders' plain fields, such as `IsTrigger`. Called once in each step.
  void NoticeFields();

  const std::vector<PlacedCollider>& Colliders() const { return colliders; }
  const std::vector<Rigidbody*>& Bodies() const { return bodies; }  // in the order in which they were added
  const BoxTree& Tree() const { return tree; }
  const PlacedCollider* Find(const Collider& collider) const;  // null for an inactive collider

  void WakeNear(const AxisBox& box);

 private:
  static Rigidbody* BodyOf(const PlacedCollider& place);
  void Refresh();
  void Place(int index);
  void MarkStale(int index);

  std::vector<PlacedCollider> colliders;
  std::vector<int> freePlaces, stale;
  std::vector<Rigidbody*> bodies;
  BoxTree tree;
  std::uint32_t assignments = 0;  // number of assignments to shapes that were applied
  bool areBodiesNew = false;
};

/// The nearest body at or above an object, whether active or not.
Rigidbody* BodyAbove(const GameObject& object);

}  // namespace platform
