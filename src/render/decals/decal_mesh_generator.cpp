/*
 * Builds a decal mesh from a ray in four steps: find the hit, project the surface triangles around
 * it, clip and map them, and fill the mesh. The steps pass their results on through the request's
 * hit and the two builders, so their order is fixed. The test painter drives the same path from
 * the middle of the main camera's view.
 */
#include "render/decals/decal_mesh_generator.h"

#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/physics/collider.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(DecalTestPainter);

bool DecalMeshGenerator::TryBuild(DecalRequest& request, Ref<Mesh>& mesh) {
  ClearAll();
  if (!Raycast(request) || !Project(request)) return false;
  Clip(request);
  BuildMesh(mesh);
  // The result of BuildMesh is not passed on. If clipping leaves no vertices, an existing mesh
  // keeps its content and the result is still true.
  return true;
}

bool DecalMeshGenerator::Raycast(DecalRequest& request) {
  RaycastHit hit;
  if (!Physics::Raycast(request.Position, request.Direction, hit, request.MaxDistance, LayerMasks::Surfaces))
    return false;
  // The hit is stored only on success, so a miss leaves the request as it was.
  request.Hit = hit;
  return true;
}

bool DecalMeshGenerator::Clip(const DecalRequest& request) {
  // The mapper adds one coordinate per vertex, so the builder must start empty. This also allows
  // clipping the same projection again.
  ClearClipped();
  TriangleClipper.ClipAll(request, Projected, Clipped);
  UvMapper.MapUvs(Clipped, request);
  return true;
}

bool DecalMeshGenerator::BuildMesh(Ref<Mesh>& mesh) const {
  if (!mesh) mesh = New<Mesh>();
  return Clipped.ToMesh(*mesh, true);
}

void DecalMeshGenerator::CollectColliders(const GameObject& root) {
  for (const Ref<MeshCollider>& collider : root.GetComponentsInChildren<MeshCollider>()) {
    Ref<Mesh> mesh;
    // TryGetMesh fills the mesh that the lines below read. Colliders without a receiver are
    // skipped.
    if (!DecalProjector::TryGetMesh(collider, mesh) || !collider->GetComponent<DecalReceiver>()) continue;
    Cache.Normals(mesh);
    Cache.TriangleData(mesh);  // also reads triangles and positions
  }
}

void DecalMeshGenerator::ClearAll() {
  // The cache is left alone, so mesh data that was read before stays available for later decals.
  ClearProjected();
  ClearClipped();
}

void DecalTestPainter::Update() {
  const bool isClicked = Input::GetMouseButtonUp(0);
  // The new object comes first, so that Paint fills its mesh and the previous decal stays where it
  // is.
  if (isClicked) NewDecalObject();
  if (isClicked || !PaintOnClickOnly) Paint();
}

void DecalTestPainter::NewDecalObject() {
  Ref<GameObject> object = GameObject::Create("Test decal");
  CurrentMesh = New<Mesh>();
  Filter = object->AddComponent<MeshFilter>();
  Filter->SetMesh(CurrentMesh);
  Ref<platform::Material> copy = New<platform::Material>(Material);
  // The counter grows with each decal, so later ones are drawn after earlier ones: with a base of
  // 2200, the first gets 2201.
  copy->SetRenderQueue(Material->RenderQueue() + ++QueueCounter);
  MeshRenderer = object->AddComponent<platform::MeshRenderer>();
  MeshRenderer->SetMaterial(copy);
  MeshRenderer->ShadowCastingMode = ShadowCasting::Off;
  MeshRenderer->ReceiveShadows = true;
  MeshRenderer->LightProbeUsage = 1;
}

bool DecalTestPainter::Paint() {
  DecalRequest request{.Size = Size,
                       .MaxDistance = MaxDistance,
                       .AtlasColumns = AtlasColumns,
                       .AtlasRows = AtlasRows,
                       .SurfaceTiles = SurfaceTiles};
  // (0.5, 0.5) is the centre of the viewport. A main camera must exist.
  request.SetRay(Camera::Main()->ViewportPointToRay({0.5f, 0.5f}));
  return Generator.TryBuild(request, CurrentMesh);
}

}  // namespace game
