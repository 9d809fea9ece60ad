#pragma once

#include "platform/core/component.h"
#include "platform/core/geometry.h"
#include "platform/physics/shape_value.h"

namespace platform {

class Mesh;
class Rigidbody;
struct RaycastHit;

/// How a surface rubs.
class PhysicMaterial : public Object {
 public:
  float Friction = 0.6f;  // of two that touch, the smaller one counts
  FIELDS(Object, Friction)
};

/// What a collider's shape follows from, besides its object's place.
struct ShapeSource {
  enum class Kind : char { Box, Sphere, Mesh } Is;
  Vector3 Center, Size;  // of spheres the radius first
  const Ref<platform::Mesh>* Mesh = nullptr;
  std::uint32_t Assigned = 0;  // which assignment the mesh is from

  bool operator==(const ShapeSource& other) const {
    return Center.Equals(other.Center) && Size.Equals(other.Size) && Assigned == other.Assigned;
  }
};

/// A surface that rays, bodies and triggers meet. It belongs to the nearest body at or above its object; without one it
/// stands still.
class Collider : public Component {
 public:
  bool Enabled = true;
  bool IsTrigger = false;  // notices bodies and lets them pass; rays do hit it
  Ref<PhysicMaterial> Material;
  FIELDS(Component, Enabled, IsTrigger, Material)

  platform::Bounds Bounds() const;  // in the world; an empty box at the origin while disabled or inactive
  Ref<Rigidbody> AttachedRigidbody() const;
  bool Raycast(const Ray& ray, RaycastHit& hit, float length) const;  // against this one alone
  Vector3 ClosestPointOnBounds(const Vector3& point) const;

 protected:
  friend class PhysicsWorld;
  virtual ShapeSource Source() const = 0;

 private:
  void Activated() override;
  void Deactivated() override;
  void Moved() override;

  int worldIndex = -1;  // its place among the colliders of the world; none while inactive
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
  ShapeValue<float> Radius{0.5f};  // grows with the largest scale of its object
  FIELDS(Collider, Center, Radius)

 private:
  ShapeSource Source() const override { return {ShapeSource::Kind::Sphere, Center, {Radius, 0, 0}}; }
};

/// The triangles of a mesh, each solid from its outer side. On a moving body contacts see their convex hull.
///
/// Takes the mesh as it is when a query or step first needs it: assign it again after changing it.
class MeshCollider final : public Collider {
 public:
  ShapeValue<Ref<Mesh>> SharedMesh{Ref<Mesh>()};
  FIELDS(Collider, SharedMesh)

 private:
  ShapeSource Source() const override { return {ShapeSource::Kind::Mesh, {}, {}, &SharedMesh, SharedMesh.Revision()}; }
};

}  // namespace platform
