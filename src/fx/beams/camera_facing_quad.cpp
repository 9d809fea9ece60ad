/*
 * Draws one shared square mesh at the object's position in each frame, facing the camera or with
 * the object's own rotation, and can move it towards the camera. Awake remembers the assigned
 * material, from which the optional copy is made, and Update applies a changed UseInstance before
 * it draws. Without a camera nothing is drawn.
 */
#include "fx/beams/camera_facing_quad.h"

#include "platform/graphics/drawing.h"

namespace game {

REGISTER(CameraFacingQuad);

const Ref<Mesh>& CameraFacingQuad::QuadMesh() {
  static PerRun<Ref<Mesh>> shared;
  Ref<Mesh>& mesh = shared.Get();
  if (!mesh) {
    mesh = New<Mesh>();
    mesh->SetVertices({{50, -50, 0}, {-50, -50, 0}, {-50, 50, 0}, {50, 50, 0}});
    mesh->SetUv({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    mesh->SetTriangles({0, 2, 1, 0, 3, 2});
    mesh->RecalculateNormals();
    mesh->RecalculateBounds();
  }
  return mesh;
}

void CameraFacingQuad::Awake() {
  SourceMaterial = DrawMaterial;
  ApplyMaterialMode();
}

void CameraFacingQuad::ApplyMaterialMode() {
  AppliedUseInstance = UseInstance;
  if (UseInstance) {
    InstanceMaterial = Instantiate(SourceMaterial);
    DrawMaterial = InstanceMaterial;
  } else {
    DrawMaterial = SourceMaterial;
    if (InstanceMaterial) Destroy(InstanceMaterial);
  }
}
void CameraFacingQuad::RefreshMaterialMode() {
  if (UseInstance != AppliedUseInstance) ApplyMaterialMode();
}
void CameraFacingQuad::OnDestroy() {
  if (UseInstance && InstanceMaterial) Destroy(InstanceMaterial);
}

const Ref<Camera>& CameraFacingQuad::MainCamera() {
  if (!CachedCamera) CachedCamera = Camera::Main();
  return CachedCamera;
}

void CameraFacingQuad::Update() {
  const Ref<Camera> camera = MainCamera();
  if (!camera) return;
  const Transform &place = *GetTransform(), &view = *camera->GetTransform();
  const Quaternion rotation = UseOwnRotation ? place.Rotation() : Quaternion::LookRotation(-view.Forward());
  const Vector3 way = view.Position() - place.Position();
  // With a MaxCameraPull of 5 and a margin of 2, a camera 10 m away gives 5, one 4 m away gives 2,
  // and one 1 m away gives 0.
  const float pull = std::min(MaxCameraPull, std::max(way.Magnitude() - CameraPullMargin, 0.0f));
  const Vector3 scale(Size * WidthPercent / 100, Size * HeightPercent / 100, 1);
  // The pivot shift applies first, in units of the mesh: a PivotX of 1 moves its x range from
  // -50..50 to 0..100.
  const Matrix4x4 matrix = Matrix4x4::TRS(place.Position() + way.Normalized() * pull, rotation, scale) *
                           Matrix4x4::Translate({(PivotX - 0.5f) * 100, (PivotY - 0.5f) * 100, 0});
  RefreshMaterialMode();
  Graphics::DrawMesh(QuadMesh(), matrix, DrawMaterial, GetGameObject()->Layer, {}, 0, CastShadows, ReceiveShadows);
}

}  // namespace game
