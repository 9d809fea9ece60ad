#pragma once

#include "platform/graphics/light.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// Changes a variable until the end of the scope.
template <class T>
auto Overriding(T& variable, T value) {
  return ScopeExit([&variable, before = std::exchange(variable, value)] { variable = before; });
}

/// The plane of a reflecting surface.
struct MirrorPlane {
  Vector3 Position, Normal;
  float Offset = 0;  // along the normal: hides the seam at objects that touch the surface

  static MirrorPlane Of(const Transform& surface, float offset) { return {surface.Position(), surface.Up(), offset}; }
  Vector4 Equation() const { return {Normal, -Vector3::Dot(Normal, Position) - Offset}; }
};

/// Mirrors a camera at a plane, and clips everything on the other side.
struct PlanarReflection {
  static constexpr int WaterLayer = 4;
  static int WithoutWater(int layers) { return layers & ~(1 << WaterLayer); }

  static float Sign(float x) { return x > 0 ? 1 : x < 0 ? -1 : 0; }
  static Matrix4x4 ReflectionMatrix(const Vector4& plane);
  static Vector4 CameraSpacePlane(const Camera& camera, const MirrorPlane& plane, float side);
  /// Returns the projection with its near plane replaced by a plane of camera space.
  static Matrix4x4 Oblique(Matrix4x4 projection, const Vector4& clipPlane);

  /// Sets pose and view of the mirror camera. Returns the plane at which it has to clip.
  static Vector4 Place(Camera& mirror, const Camera& source, const MirrorPlane& plane, bool keepsPitch = true);
  static void RenderMirrored(Camera& mirror);  // reverses the faces, because mirroring turns them inside out
  static void CopyLens(const Camera& source, Camera& destination);
};

/// On the hidden cameras of water surfaces.
class MirrorCameraMarker : public Behaviour {};

/// A reflection or refraction: a square texture, and a hidden camera for each camera that sees the water.
class WaterView {
 public:
  explicit WaterView(std::string name) : name(std::move(name)) {}

  Ref<RenderTexture> Texture;

  Ref<Camera> Prepare(const Component& water, const Ref<Camera>& viewer, int size);
  void DestroyTexture() { FxGraphicsUtil::DestroyNow(Texture); }
  void DestroyAll();

 private:
  Ref<Camera> CreateCamera(const Component& water, const Ref<Camera>& viewer) const;

  std::string name;
  OrderedMap<Ref<Camera>, Ref<Camera>> cameras;  // by the camera that sees the water
};

}  // namespace game
