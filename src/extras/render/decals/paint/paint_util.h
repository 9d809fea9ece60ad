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

/// The index of a bit in a 32-bit mask.
class LayerIndex {
 public:
  constexpr LayerIndex(int index = 0) : index(std::clamp(index, 0, 31)) {}
  constexpr operator int() const { return index; }

 private:
  int index;
};

/// A triangle in the local space of its mesh.
struct MeshTriangle {
  Vector3 V0, V1, V2;
  Vector2 Uv0A, Uv0B, Uv0C;  // first uv set at the three corners
  Vector2 Uv1A, Uv1B, Uv1C;  // second uv set

  Vector3 Edge1() const { return V1 - V0; }
  Vector3 Edge2() const { return V2 - V0; }
  Vector3 Min() const { return Vector3::Min(V0, Vector3::Min(V1, V2)); }
  Vector3 Max() const { return Vector3::Max(V0, Vector3::Max(V1, V2)); }
  Vector3 Centroid() const { return (V0 + V1 + V2) / 3; }
  Vector3 PointAt(const Vector3& weights) const { return V0 * weights.X + V1 * weights.Y + V2 * weights.Z; }
};

/// Functions for classes that paint on textures.
struct PaintUtil {
  static Ref<Material> TransparentMaterial();
  static TextureFormat FormatToTextureFormat(PaintTextureFormat format);  // 0 for an unknown format
  static bool IsSupportedFormat(TextureFormat format);
  // Returns null if `width` or `height` is 0.
  static Ref<Texture2D> CreateTexture(int width, int height, TextureFormat format, bool mipMaps);
  static void Fill(const Ref<Texture2D>& texture, const Color& color, bool apply);

  // Return null if the object has no material with this index.
  static Ref<Material> GetSharedMaterial(const Ref<GameObject>& object, int index);
  static Ref<Material> InstantiateSharedMaterial(const Ref<GameObject>& object, int index);
  // Inserts a new material at `position`, or at the end if `position` is 0.
  static Ref<Material> AddMaterial(const Ref<Renderer>& renderer, const Ref<Shader>& shader, int position);

  /// Returns the mesh of the object's filter, or bakes its skinned pose into `baked`. Both are in the object's local
  /// space. In all other cases `baked` becomes null.
  static Ref<Mesh> GetMesh(const Ref<GameObject>& object, Ref<Mesh>& baked);
  template <class T>
  static void DestroyAndNull(Ref<T>& object) {
    Object::Destroy(std::exchange(object, nullptr));
  }

  static float AverageScale(const Transform& transform);
  static bool LayerInMask(int layer, int mask) { return (static_cast<unsigned>(mask) & 1u << (layer & 31)) != 0; }
  static Vector2 TexCoord(const RaycastHit& hit, int channel);
  static Vector2 UvToPixel(const Vector2& uv, const Vector2& scale, const Vector2& offset, int width, int height);
  /// Returns the transform from the unit square to the pixels of the stamp.
  static Matrix3x3 StampTransform(const Vector2& position, const Vector2& size, float radians);

  static float SafeDivide(float a, float b) { return IsZero(b) ? 0 : a / b; }
  static float SafeReciprocal(float x) { return SafeDivide(1, x); }
  static bool IsZero(float x) { return x == 0; }
  static float ExpFactor(float rate, float seconds) { return 1 - std::pow(2.7182817f, -rate * seconds); }
  // Move `current` by a share of the distance to `target`, but at least with `speed`.
  static float Approach(float current, float target, float rate, float seconds, float speed);
  static Vector3 ApproachVector(const Vector3& current, const Vector3& target, float rate, float seconds, float speed);

  // Shrink the rectangle to its first half and return the second. The gap is twice the spacing.
  static Rect SplitHorizontal(Rect& rect, int spacing);
  static Rect SplitVertical(Rect& rect, int spacing);

  // `weights` are the barycentric weights of the corners.
  static bool IntersectSegmentTriangle(const Vector3& start, const Vector3& end, const MeshTriangle& triangle,
                                       Vector3& weights, float& fraction);
  /// Whether the point's projection onto the triangle's plane is inside the triangle.
  static bool ProjectOntoTriangle(const Vector3& point, const MeshTriangle& triangle, Vector3& weights,
                                  float& sqrDistance);
  // Returns the squared distance from the point to the triangle.
  static float ClosestPointOnTriangle(const Vector3& point, const MeshTriangle& triangle, Vector3& weights);
  static float SegmentParameter(const Vector2& point, const Vector2& a, const Vector2& b);
  static bool IsLeftOrOn(const Vector2& a, const Vector2& b, const Vector2& c);
  static bool IsRightOrOn(const Vector2& a, const Vector2& b, const Vector2& c);
};

}  // namespace game
