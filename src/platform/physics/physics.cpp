/*
 * Answers queries with rays and spheres against the colliders of the current world. A query first
 * brings the world up to date, then lets the tree pick candidates by their boxes, and tests the
 * exact shapes of those that pass the mask and are on. Line checks and normalizes the input once
 * for the ray queries and SphereCast. Nearest serves the single raycasts and All the ones with
 * several hits; Fill turns their internal hits into the public RaycastHit. Results are ordered by
 * distance or by place in the world, so the order in which the tree visits colliders does not
 * show.
 */
#include "platform/physics/physics.h"

#include <algorithm>

#include "platform/core/transform.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"
#include "platform/physics/layers.h"
#include "platform/physics/simulation.h"

namespace platform {
namespace {

/// A ray prepared for queries. An invalid one hits nothing.
struct Line {
  Vector3 Origin, Direction;  // `Direction` has unit length
  float Length;
  bool IsValid;

  Line(const Vector3& origin, const Vector3& direction, float length) : Origin(origin), Length(length) {
    // Computed in double, because squares of very large or very small floats would overflow or
    // vanish. The direction (3, 0, 4) becomes (0.6, 0, 0.8); `Length` is a distance and is not
    // scaled with it.
    double x = direction.X, y = direction.Y, z = direction.Z, size = std::sqrt(x * x + y * y + z * z);
    // NaN fails these comparisons as well, so such a line is invalid. An infinite length is
    // allowed.
    IsValid = size > 0 && std::isfinite(size) && IsFinite(origin) && length > 0;
    if (IsValid) Direction = {static_cast<float>(x / size), static_cast<float>(y / size), static_cast<float>(z / size)};
  }
};

PhysicsWorld& UpToDate() {
  PhysicsWorld& world = PhysicsWorld::Current();
  world.Update();
  return world;
}

struct ColliderHit {
  // Points into the world's list, so it must not be kept while colliders are added: the list may
  // move in memory.
  const PlacedCollider* Place = nullptr;
  ShapeHit At;
};

ColliderHit Nearest(const Line& line, int mask) {
  ColliderHit met;
  if (!line.IsValid) return met;
  PhysicsWorld& world = UpToDate();
  // Shrinks to the nearest hit so far, so that later shapes are tested up to that distance and no
  // farther.
  float limit = line.Length;
  world.Tree().VisitRay(RaySlabs(line.Origin, line.Direction), limit, [&](std::uint32_t index) {
    const PlacedCollider& place = world.Colliders()[index];
    if (!place.IsIn(mask) || !place.IsOn()) return;
    ShapeHit at;
    if (!place.Shape.Raycast(line.Origin, line.Direction, limit, at)) return;
    // Of equal distances, the first collider counts.
    if (met.Place && at.Distance == met.At.Distance && &place > met.Place) return;
    met = {&place, at};
    limit = at.Distance;
  });
  return met;
}

/// Fills in the texture coordinates at the point that was hit.
void FillTexturePlaces(RaycastHit& hit, const PlacedCollider& place, const ShapeHit& at) {
  const Ref<Mesh>& mesh = *place.Source.Mesh;
  if (!mesh || (mesh->Data().Uv.empty() && mesh->Data().Uv2.empty())) return;
  // Three indexes per triangle: triangle 5 starts at index 15.
  const int* corners = &place.Shape.Mesh->Triangles.Triangles()[3 * static_cast<std::size_t>(at.Triangle)];
  auto mix = [&](const std::vector<Vector2>& channel) {
    for (int i = 0; i < 3; ++i) {
      // A channel that is missing or too short gives zero instead of a read past its end.
      if (corners[i] >= static_cast<int>(channel.size())) return Vector2();
    }
    const Vector2 &a = channel[corners[0]], &b = channel[corners[1]], &c = channel[corners[2]];
    // `B` and `C` are the weights of the second and third corner. With a = (0,0), b = (1,0), c =
    // (0,1), weights 0.25 and 0.5 give (0.25, 0.5).
    return a + (b - a) * at.B + (c - a) * at.C;
  };
  hit.TextureCoord = mix(mesh->Data().Uv);
  if (mesh->Data().Uv2.empty()) return;
  // Without a renderer, the lightmap coordinate stays equal to the second channel.
  hit.TextureCoord2 = hit.LightmapCoord = mix(mesh->Data().Uv2);
  if (auto renderer = place.Object->GetComponent<Renderer>()) {
    const Vector4& place = renderer->LightmapScaleOffset;
    // X and Y scale, Z and W shift: (0.2, 0.4) with (0.5, 0.5, 0.5, 0) becomes (0.6, 0.2).
    hit.LightmapCoord = hit.TextureCoord2 * Vector2(place.X, place.Y) + Vector2(place.Z, place.W);
  }
}

void Fill(RaycastHit& hit, const PlacedCollider& place, const ShapeHit& at) {
  // Overwrites the whole hit, so nothing from an earlier query survives in a reused buffer.
  hit = {at.Point, at.Normal, at.Distance, place.Collider, at.Triangle, {}, {}, {}};
  if (at.Triangle >= 0) FillTexturePlaces(hit, place, at);
}

/// Returns one hit for each collider, sorted by distance. The list is reused: it is valid until the next query.
const std::vector<ColliderHit>& All(const Line& line, int mask) {
  static std::vector<ColliderHit> all;
  all.clear();
  if (!line.IsValid) return all;
  PhysicsWorld& world = UpToDate();
  // The full length is kept here, unlike in Nearest, because farther colliders count too.
  world.Tree().VisitRay(RaySlabs(line.Origin, line.Direction), line.Length, [&](std::uint32_t index) {
    const PlacedCollider& place = world.Colliders()[index];
    ColliderHit met{&place, {}};
    if (place.IsIn(mask) && place.IsOn() && place.Shape.Raycast(line.Origin, line.Direction, line.Length, met.At)) {
      all.push_back(met);
    }
  });
  std::sort(all.begin(), all.end(), [](const ColliderHit& a, const ColliderHit& b) {
    // Equal distances are ordered by address. All places lie in one list, so this is their order
    // in the world.
    return std::pair(a.At.Distance, a.Place) < std::pair(b.At.Distance, b.Place);
  });
  return all;
}

}  // namespace

Ref<Rigidbody> RaycastHit::Rigidbody() const { return Collider ? Collider->AttachedRigidbody() : nullptr; }

Ref<Transform> RaycastHit::Transform() const {
  if (!Collider) return nullptr;
  auto body = Rigidbody();
  return body ? body->GetTransform() : Collider->GetTransform();
}

bool Physics::Raycast(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length, int mask) {
  ColliderHit met = Nearest({origin, direction, length}, mask);
  if (met.Place) {
    Fill(hit, *met.Place, met.At);
  } else {
    hit = {};
  }
  return met.Place != nullptr;
}

bool Physics::Raycast(const Vector3& origin, const Vector3& direction, float length, int mask) {
  return Nearest({origin, direction, length}, mask).Place != nullptr;
}

bool Physics::Linecast(const Vector3& from, const Vector3& to, RaycastHit& hit, int mask) {
  // Line normalizes the difference, and the length ends the ray at `to`. Equal points make an
  // invalid line, which hits nothing.
  return Raycast(from, to - from, hit, Vector3::Distance(from, to), mask);
}

std::vector<RaycastHit> Physics::RaycastAll(const Ray& ray, float length, int mask) {
  std::vector<RaycastHit> hits;
  for (const ColliderHit& met : All({ray.Origin, ray.Direction, length}, mask))
    Fill(hits.emplace_back(), *met.Place, met.At);
  return hits;
}

int Physics::RaycastNonAlloc(const Vector3& origin, const Vector3& direction, std::span<RaycastHit> buffer,
                             float length, int mask) {
  const std::vector<ColliderHit>& all = All({origin, direction, length}, mask);
  // The result counts the hits written, not those found: five hits and a buffer of three give 3,
  // and the two farthest are dropped.
  std::size_t count = std::min(all.size(), buffer.size());
  for (std::size_t i = 0; i < count; ++i) Fill(buffer[i], *all[i].Place, all[i].At);
  return static_cast<int>(count);
}

bool Collider::Raycast(const Ray& ray, RaycastHit& hit, float length) const {
  RequireAlive();
  Line line(ray.Origin, ray.Direction, length);
  // Tests this one shape directly, without the tree or a layer mask. A collider that is not in the
  // world has no place and is not hit.
  const PlacedCollider* place = UpToDate().Find(*this);
  ShapeHit at;
  hit = {};
  if (!place || !place->IsOn() || !line.IsValid || !place->Shape.Raycast(line.Origin, line.Direction, length, at))
    return false;
  Fill(hit, *place, at);
  return true;
}

bool Physics::SphereCast(const Vector3& origin, float radius, const Vector3& direction, float length, int mask) {
  Line line(origin, direction, length);
  if (!line.IsValid || !(radius >= 0) || !std::isfinite(radius)) return false;
  PhysicsWorld& world = UpToDate();
  // Limits the length to the extent of the world.
  float farthest = 0;
  for (const PlacedCollider& place : world.Colliders()) {
    if (!place.IsOn()) continue;
    const auto& [low, high] = place.Shape.Box;
    // On each axis, the distance to the farther side of the box: from 0 to a box between 10 and 12
    // it is 12. The magnitude therefore reaches the farthest corner, beyond which the sphere can
    // meet nothing.
    Vector3 reach = Vector3::Max(Vector3(high[0], high[1], high[2]) - origin, origin - Vector3(low[0], low[1], low[2]));
    farthest = std::max(farthest, reach.Magnitude() + radius);
  }
  // The length may be infinite, and infinity times a direction component of 0 would be NaN. The
  // limit makes the end point finite.
  Vector3 end = origin + line.Direction * std::min(length, farthest), around{radius, radius, radius};
  bool meets = false;
  // The box encloses the whole path of the sphere. The shapes inside it are then tested exactly,
  // and those already touched at the start are left out.
  world.Tree().VisitBox({Vector3::Min(origin, end) - around, Vector3::Max(origin, end) + around}, [&](std::uint32_t i) {
    const PlacedCollider& place = world.Colliders()[i];
    meets = meets || (place.IsIn(mask) && place.IsOn() && !place.Shape.TouchesSphere(origin, radius) &&
                      place.Shape.MeetsSphere(origin, end, radius));
  });
  return meets;
}

std::vector<Ref<Collider>> Physics::OverlapSphere(const Vector3& point, float radius, int mask) {
  PhysicsWorld& world = UpToDate();
  std::vector<int> touched;
  Vector3 around{radius, radius, radius};
  // A NaN radius fails the comparison, so nothing is visited.
  if (IsFinite(point) && radius >= 0) {
    world.Tree().VisitBox({point - around, point + around}, [&](std::uint32_t index) {
      const PlacedCollider& place = world.Colliders()[index];
      if (place.IsIn(mask) && place.IsOn() && place.Shape.TouchesSphere(point, radius)) {
        touched.push_back(static_cast<int>(index));
      }
    });
  }
  // Sorted by index, so that the result does not depend on the shape of the tree.
  std::sort(touched.begin(), touched.end());
  std::vector<Ref<Collider>> found;
  for (int index : touched) found.push_back(world.Colliders()[index].Collider);
  return found;
}

Vector3 Physics::Gravity() { return Simulation::Current().Gravity; }

void Physics::SetGravity(const Vector3& value) {
  Simulation::Current().Gravity = value;
  // Sleeping bodies would otherwise stay at rest under the new gravity.
  for (Rigidbody* body : PhysicsWorld::Current().Bodies()) body->WakeUp();
}

// DoCollide is false for numbers outside 0 to 31, so such layers are reported as ignored.
bool Physics::GetIgnoreLayerCollision(int a, int b) { return !Layers().DoCollide(a, b); }

void Physics::IgnoreLayerCollision(int a, int b, bool ignore) { Layers().SetCollides(a, b, !ignore); }

Ref<Collider> Physics::GetColliderByInstanceID(int id) {
  // Needs no update, since ids do not depend on poses. Free places have no collider and are
  // skipped.
  for (const PlacedCollider& place : PhysicsWorld::Current().Colliders()) {
    if (place.Collider && place.Collider->GetInstanceID() == id) return place.Collider;
  }
  return nullptr;
}

}  // namespace platform
