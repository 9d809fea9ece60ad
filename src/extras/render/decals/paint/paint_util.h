#pragma once

#include <algorithm>

#include "extras/render/decals/paint/stamp_matrix.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/texture.h"
#include "platform/physics/physics.h"

namespace game {

enum class PaintTextureFormat : std::int32_t { TrueColorWithAlpha, TrueColor, AlphaOnly };
NAMES(PaintTextureFormat, TrueColorWithAlpha, TrueColor, AlphaOnly)

/// The number of a bit in a mask of 32.
class LayerIndex {
 public:
  constexpr LayerIndex(int index = 0) : index(std::clamp(index, 0, 31)) {}
  constexpr operator int() const { return index; }

 private:
  int index;
};

/// In the space of its mesh.
struct MeshTriangle {
  Vector3 V0, V1, V2;
  Vector2 Uv0A, Uv0B, Uv0C;  // the first set at the three corners
  Vector2 Uv1A, Uv1B, Uv1C;  // the second

  Vector3 Edge1() const { return V1 - V0; }
  Vector3 Edge2() const { return V2 - V0; }
  Vector3 Min() const { return Vector3::Min(V0, Vector3::Min(V1, V2)); }
  Vector3 Max() const { return Vector3::Max(V0, Vector3::Max(V1, V2)); }
  Vector3 Centroid() const { return (V0 + V1 + V2) / 3; }
  Vector3 PointAt(const Vector3& weights) const { return V0 * weights.X + V1 * weights.Y + V2 * weights.Z; }
};

/// What the classes that paint into textures share.
struct PaintUtil {
  static Ref<Material> TransparentMaterial();
  static TextureFormat FormatToTextureFormat(PaintTextureFormat format);  // 0 for an unknown one
  static bool IsSupportedFormat(TextureFormat format);
  static Ref<Texture2D> CreateTexture(int width, int height, TextureFormat format, bool mipMaps);  // none without area
  static void Fill(const Ref<Texture2D>& texture, const Color& color, bool apply);

  // None where the object has no such slot.
  static Ref<Material> GetSharedMaterial(const Ref<GameObject>& object, int index);
  static Ref<Material> InstantiateSharedMaterial(const Ref<GameObject>& object, int index);
  static Ref<Material> AddMaterial(const Ref<Renderer>& renderer, const Ref<Shader>& shader, int position);  // 0: last

  /// The mesh of its filter, or its skinned pose in `baked`, which is none afterwards in every other case.
  static Ref<Mesh> GetMesh(const Ref<GameObject>& object, Ref<Mesh>& baked);
  template <class T>
  static void DestroyAndNull(Ref<T>& object) {
    Object::Destroy(std::exchange(object, nullptr));
  }

  static float AverageScale(const Transform& transform);
  static bool LayerInMask(int layer, int mask) { return (static_cast<unsigned>(mask) & 1u << (layer & 31)) != 0; }
  static Vector2 TexCoord(const RaycastHit& hit, int channel);
  static Vector2 UvToPixel(const Vector2& uv, const Vector2& scale, const Vector2& offset, int width, int height);
  /// From the unit square to pixels around the position.
  static Matrix3x3 StampTransform(const Vector2& position, const Vector2& size, float radians);

  static float SafeDivide(float a, float b) { return IsZero(b) ? 0 : a / b; }
  static float SafeReciprocal(float x) { return SafeDivide(1, x); }
  static bool IsZero(float x) { return x == 0; }
  static float ExpFactor(float rate, float seconds) { return 1 - std::pow(2.7182817f, -rate * seconds); }
  // They close a share of the gap, and go at least at `speed`.
  static float Approach(float current, float target, float rate, float seconds, float speed);
  static Vector3 ApproachVector(const Vector3& current, const Vector3& target, float rate, float seconds, float speed);

  // The rectangle keeps its first half, the second is returned; twice the spacing lies between them.
  static Rect SplitHorizontal(Rect& rect, int spacing);
  static Rect SplitVertical(Rect& rect, int spacing);

  // `weights` are those of the triangle's corners.
  static bool IntersectSegmentTriangle(const Vector3& start, const Vector3& end, const MeshTriangle& triangle,
                                       Vector3& weights, float& fraction);
  /// Whether the point's foot on the triangle's plane lies inside.
  static bool ProjectOntoTriangle(const Vector3& point, const MeshTriangle& triangle, Vector3& weights,
                                  float& sqrDistance);
  static float ClosestPointOnTriangle(const Vector3& point, const MeshTriangle& triangle, Vector3& weights);  // squared
  static float SegmentParameter(const Vector2& point, const Vector2& a, const Vector2& b);
  static bool IsLeftOrOn(const Vector2& a, const Vector2& b, const Vector2& c);
  static bool IsRightOrOn(const Vector2& a, const Vector2& b, const Vector2& c);
};

}  // namespace game
