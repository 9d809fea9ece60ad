#pragma once

#include "platform/core/component.h"
#include "platform/core/geometry.h"
#include "platform/physics/shape_value.h"

namespace platform {

class Mesh;
class Rigidbody;
struct RaycastHit;

/// The friction of a surface.
class PhysicMaterial : public Object {
 public:
  float Friction = 0.6f;  // of two surfaces that touch, the smaller value counts
  FIELDS(Object, Friction)
};

/// What a collider's shape depends on, apart from its object's pose.
struct ShapeSource {
  enum class Kind : char { Box, Sphere, Mesh } Is;
  Vector3 Center, Size;  // the radius of a sphere is Size.X
  const Ref<platform::Mesh>* Mesh = nullptr;
  std::uint32_t Assigned = 0;  // changes when a mesh is assigned

  bool operator==(const ShapeSource& other) const {
    return Center.Equals(other.Center) && Size.Equals(other.Size) && Assigned == other.Assigned;
  }
};

/// A surface for rays, bodies and triggers. It belongs to the nearest body on its object or above; without a body it is
/// static.
class Collider : public Component {
 public:
  bool Enabled = true;
  bool IsTrigger = false;  // a trigger detects bodies and lets them pass; rays hit it
  Ref<PhysicMaterial> Material;
  FIELDS(Component, Enabled, IsTrigger, Material)

  platform::Bounds Bounds() const;  // in world space; an empty box at the origin while disabled or inactive
  Ref<Rigidbody> AttachedRigidbody() const;
  bool Raycast(const Ray& ray, RaycastHit& hit, float length) const;  // tests only this collider
  Vector3 ClosestPointOnBounds(const Vector3& point) const;

 protected:
  friend class PhysicsWorld;
  virtual ShapeSource Source() const = 0;

 private:
  void Activated() override;
  void Deactivated() override;
  void Moved() override;

  int worldIndex = -1;  // index among the colliders of the world; -1 while inactive
};

class BoxCollider final : public Collider {
 public:
  ShapeValue<Vector3> Center{Vector3::Zero}, Size{Vector3::One};
  FIELDS(Collider, Center, Size)

 private:
  ShapeSource Source() const override { return {ShapeSource::Kind::Box, Center, Size}; }
};

class SphereCollider final : public Collider {
 public:
  ShapeValue<Vector3> Center{Vector3::Zero};
  ShapeValue<float> Radius{0.5f};  // multiplied by the largest scale of its object
  FIELDS(Collider, Center, Radius)

 private:
  ShapeSource Source() const override { return {ShapeSource::Kind::Sphere, Center, {Radius, 0, 0}}; }
};

/// A triangle mesh, solid from its outer side. On a moving body, contacts use its convex hull.
///
/// The mesh is read when a query or step first needs it. Assign it again after changing it.
class MeshCollider final : public Collider {
 public:
  ShapeValue<Ref<Mesh>> SharedMesh{Ref<Mesh>()};
  FIELDS(Collider, SharedMesh)

 private:
  ShapeSource Source() const override { return {ShapeSource::Kind::Mesh, {}, {}, &SharedMesh, SharedMesh.Revision()}; }
};

}  // namespace platform
