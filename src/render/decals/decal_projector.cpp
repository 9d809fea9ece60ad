/*
 * Collects the triangles near a decal's hit point from the mesh colliders around it into one
 * DecalMeshBuilder. Project filters the colliders by mesh, receiver and tag; Gather then compares
 * each triangle's cached sphere with the hit point in the local space of the mesh. The request's
 * Hit must be filled in beforehand, as both steps measure from it.
 */
#include "render/decals/decal_projector.h"

#include "platform/physics/collider.h"

namespace game {

REGISTER(DecalReceiver);

bool DecalProjector::Project(const DecalRequest& request, DecalMeshBuilder& target) {
  for (const Ref<Collider>& collider : OverlapVolume(request)) {
    Ref<Mesh> mesh;
    if (!TryGetMesh(collider, mesh)) continue;
    // Vertex indices start from zero in each mesh, so entries of the previous mesh must not be
    // matched with this one.
    target.ClearRemap();
    Ref<Renderer> renderer;
    if (!TryGetReceiverRenderer(*collider->GetGameObject(), renderer)) continue;
    if (!renderer->GetGameObject()->CompareTag(SkipTag))
      Gather(request, *collider->GetTransform(), mesh, renderer, target);
  }
  return !target.Triangles.empty();
}

void DecalProjector::Gather(const DecalRequest& request, const Transform& space, const Ref<Mesh>& mesh,
                            const Ref<Renderer>& renderer, DecalMeshBuilder& target) {
  const std::vector<int>&triangles = Cache.Triangles(mesh), &kinds = Cache.TriangleValues(mesh, renderer);
  const std::vector<Vector3>&positions = Cache.Vertices(mesh), &normals = Cache.Normals(mesh);
  const MeshDataCache::Spheres& spheres = Cache.TriangleData(mesh);
  const Vector3 towardsOrigin = -space.InverseTransformDirection(request.Direction);
  const Vector3 point = space.InverseTransformPoint(request.Hit.Point), scale = space.LossyScale();
  // Dividing by the smallest scale gives a local radius that is large enough along each axis: size
  // 1 with scale (2, 1, 0.5) becomes 2.
  const float size = request.Size / std::min({std::fabs(scale.X), std::fabs(scale.Y), std::fabs(scale.Z)});

  auto add = [&](int i) { return target.AddVertex(i, {positions[i], At(normals, i), kinds[i]}, space); };
  for (std::size_t k = 0; k < spheres.Radii.size(); ++k) {
    const float reach = spheres.Radii[k] + size;
    if ((spheres.Centres[k] - point).SqrMagnitude() > reach * reach) continue;
    // Only the normal of the first corner decides whether the triangle faces the ray's origin; one
    // at right angles to the ray passes.
    if (Vector3::Dot(At(normals, triangles[3 * k]), towardsOrigin) < 0) continue;
    const int a = add(triangles[3 * k]), b = add(triangles[3 * k + 1]), c = add(triangles[3 * k + 2]);
    target.AddTriangle(a, b, c);
  }
}

std::vector<Ref<Collider>> DecalProjector::OverlapVolume(const DecalRequest& request) {
  return Physics::OverlapSphere(request.Hit.Point, request.Size, ~0);
}

bool DecalProjector::TryGetMesh(const Ref<Collider>& collider, Ref<Mesh>& mesh) {
  mesh = nullptr;
  if (auto* meshCollider = dynamic_cast<MeshCollider*>(collider.Pointer()))
    mesh = static_cast<const Ref<Mesh>&>(meshCollider->SharedMesh);
  return mesh != nullptr;
}

bool DecalProjector::TryGetReceiverRenderer(const GameObject& object, Ref<Renderer>& renderer) {
  Ref<DecalReceiver> receiver = object.GetComponent<DecalReceiver>();
  renderer = receiver ? receiver->Renderer : nullptr;
  return renderer != nullptr;
}

bool DecalProjector::TriangleNearSphere(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& centre,
                                        float radius) {
  // The sign is tested before squaring, which would lose it. With the centroid 5 away and radius
  // 3, gap is 2, so a corner 2.5 from the centroid makes the triangle near (6.25 > 4).
  const float gap = Vector3::Distance((a + b + c) / 3, centre) - radius;
  return gap < 0 || MeshDataCache::MaxSquaredCentroidDistance(a, b, c) > gap * gap;
}

}  // namespace game
