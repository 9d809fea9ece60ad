/*
 * Provides the matrices and hidden cameras with which a surface shows a mirrored view. Place
 * reflects the view of a source camera and returns the surface as a plane in the mirror's camera
 * space, Oblique builds that plane into a projection, and RenderMirrored draws the result.
 * WaterView owns the target texture and keeps one camera per viewer for reuse until DestroyAll.
 */
#include "render/water/planar_reflection.h"

namespace game {

Matrix4x4 PlanarReflection::ReflectionMatrix(const Vector4& plane) {
  // Reflects a point by moving it against the normal by twice its distance: p - 2 n (plane · p).
  Matrix4x4 matrix = Matrix4x4::Identity;
  for (int row = 0; float normal : {plane.X, plane.Y, plane.Z}) {
    // The normal must have length 1. For a surface at height 2 the plane is (0, 1, 0, -2), and row
    // 1 becomes (0, -1, 0, 4), so a point at height 5 lands at -1.
    matrix.SetRow(row, matrix.GetRow(row) - 2 * normal * plane);
    ++row;
  }
  return matrix;
}

Vector4 PlanarReflection::CameraSpacePlane(const Camera& camera, const MirrorPlane& plane, float side) {
  const Matrix4x4 view = camera.WorldToCameraMatrix();
  // A side of -1 turns the normal round, and with it the half of space that counts as in front.
  const Vector3 normal = view.MultiplyVector(plane.Normal).Normalized() * side;
  return {normal, -Vector3::Dot(view.MultiplyPoint(plane.Position + plane.Normal * plane.Offset), normal)};
}

Matrix4x4 PlanarReflection::Oblique(Matrix4x4 projection, const Vector4& clipPlane) {
  // This is the corner of the far plane that lies towards the clip plane's normal, in camera
  // space. The inverse needs the projection before its third row changes.
  const Vector4 farCorner = projection.Inverse() * Vector4(Sign(clipPlane.X), Sign(clipPlane.Y), 1, 1);
  // Depth plus w is now a multiple of the distance to the clip plane: 0 on the plane, which is the
  // near limit when depth runs from -w to w, and 2 at the far corner, where w is 1.
  projection.SetRow(2, clipPlane * (2 / Vector4::Dot(clipPlane, farCorner)) - projection.GetRow(3));
  return projection;
}

Vector4 PlanarReflection::Place(Camera& mirror, const Camera& source, const MirrorPlane& plane, bool keepsPitch) {
  const Matrix4x4 reflection = ReflectionMatrix(plane.Equation());
  const Transform& place = *source.GetTransform();
  const Vector3 angles = place.EulerAngles();
  mirror.GetTransform()->SetPose(reflection.MultiplyPoint(place.Position()),
                                 Quaternion::Euler(keepsPitch ? -angles.X : 0, angles.Y, angles.Z));
  // Points are reflected first and then seen from the source camera. CameraSpacePlane reads this
  // matrix, so it has to be set before the call below.
  mirror.SetWorldToCameraMatrix(source.WorldToCameraMatrix() * reflection);
  return CameraSpacePlane(mirror, plane, 1);
}

void PlanarReflection::RenderMirrored(Camera& mirror) {
  // Flips the current value instead of setting true, and restores it at the end of the scope.
  const auto turned = Overriding(*Graphics::InvertCulling, !*Graphics::InvertCulling);
  mirror.Render();
}

void PlanarReflection::CopyLens(const Camera& source, Camera& destination) {
  destination.ClearFlags = source.ClearFlags;
  destination.BackgroundColor = source.BackgroundColor;
  destination.FarClipPlane = source.FarClipPlane;
  destination.NearClipPlane = source.NearClipPlane;
  destination.Orthographic = source.Orthographic;
  destination.FieldOfView = source.FieldOfView;
  destination.SetAspect(source.Aspect());
  destination.OrthographicSize = source.OrthographicSize;
}

Ref<Camera> WaterView::Prepare(const Component& water, const Ref<Camera>& viewer, int size) {
  if (!Texture || Texture->Width() != size) {
    DestroyTexture();
    Texture = New<RenderTexture>(size, size, 16);
    Texture->SetName(FormatText("{0} {1}", name, water.GetInstanceID()));
    Texture->HideFlags = FxHideFlags::NotSaved;
  }
  // The first lookup for a viewer inserts a null entry, which the next line fills through the
  // reference.
  Ref<Camera>& camera = cameras[viewer];
  if (!camera) camera = CreateCamera(water, viewer);
  // Assigned on each call, because the texture may have been replaced since this camera was last
  // used.
  camera->TargetTexture = Texture;
  return camera;
}

void WaterView::DestroyAll() {
  DestroyTexture();
  // The map is emptied before the cameras are destroyed, so a later Prepare creates new ones
  // instead of finding dead entries.
  for (const auto& [viewer, camera] : std::exchange(cameras, {})) {
    if (camera) Object::DestroyImmediate(camera->GetGameObject());
  }
}

Ref<Camera> WaterView::CreateCamera(const Component& water, const Ref<Camera>& viewer) const {
  const std::string title = FormatText("{0} {1} for {2}", name, water.GetInstanceID(), viewer->GetInstanceID());
  Ref<GameObject> made = GameObject::Create(title, [&](GameObject& object) {
    object.HideFlags = FxHideFlags::Hidden;
    object.GetTransform()->SetPose(water.GetTransform()->Position(), water.GetTransform()->Rotation());
    // Disabled, so that it draws when Render is called and not by itself in each frame.
    object.AddComponent<Camera>()->SetEnabled(false);
    object.AddComponent<Skybox>();
    object.AddComponent<MirrorCameraMarker>();
  });
  return made->GetComponent<Camera>();
}

}  // namespace game
