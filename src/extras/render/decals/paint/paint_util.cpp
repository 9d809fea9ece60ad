/*
 * Gathers the helpers that painting rests on: setting up materials, textures and meshes, mapping
 * uvs to pixels, easing values, splitting rectangles, and testing points and segments against
 * triangles. The triangle tests report a place as barycentric weights in the order V0, V1, V2,
 * which MeshTriangle::PointAt turns back into a point. Two of them share InPlane, which reduces
 * the problem to 2D. Apart from the transparent material, which is created once per run, the
 * functions keep no state between calls.
 */
#include "extras/render/decals/paint/paint_util.h"

#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/skinned_mesh_renderer.h"

namespace game {

namespace {

const std::string TransparentShader = Shader::Define(
    {.Name = "PaintTransparent", .Queue = 3000, .Properties = {{"_Color", PropertyKind::Color, Color::White}}});

PerRun<Ref<Material>> transparentMaterial;

// The sign tells the turn from `a` to `b`: (1, 0) and (0, 1) give 1, a counterclockwise turn with
// y up.
float Cross(const Vector2& a, const Vector2& b) { return a.X * b.Y - a.Y * b.X; }

/// A triangle and a point in the coordinates of the triangle's plane. The corners are in clockwise order.
struct InPlane {
  Vector2 A, B, C, Point;

  InPlane(const MeshTriangle& triangle, const Vector3& point) {
    // The edges are normalized because `LookRotation` ignores very short vectors.
    const Vector3 normal = Vector3::Cross(triangle.Edge2().Normalized(), triangle.Edge1().Normalized());
    // Turns the normal onto the z axis, so dropping z below projects orthogonally onto the plane.
    // Because the normal is edge 2 x edge 1, the corners come out clockwise for either winding in
    // the mesh.
    const Quaternion toPlane = Quaternion::Inverse(Quaternion::LookRotation(normal));
    A = Vector2(toPlane * triangle.V0);
    B = Vector2(toPlane * triangle.V1);
    C = Vector2(toPlane * triangle.V2);
    Point = Vector2(toPlane * point);
  }

  // Solves q = w1 * e1 + w2 * e2 by least squares. With A = (0, 0), B = (2, 0), C = (0, 2) and
  // Point = (1, 0.5), d11 and d22 are 4, q1 is 2 and q2 is 1, which gives (0.25, 0.5, 0.25). If
  // the corners lie on a line, the scale is 0 and all weight goes to A.
  Vector3 Weights() const {
    const Vector2 e1 = B - A, e2 = C - A, q = Point - A;
    const float d11 = Vector2::Dot(e1, e1), d22 = Vector2::Dot(e2, e2), d12 = Vector2::Dot(e1, e2);
    const float q1 = Vector2::Dot(q, e1), q2 = Vector2::Dot(q, e2);
    const float scale = PaintUtil::SafeReciprocal(d11 * d22 - d12 * d12);
    const float w1 = (q1 * d22 - q2 * d12) * scale, w2 = (q2 * d11 - q1 * d12) * scale;
    return {1 - w1 - w2, w1, w2};
  }
};

/// Moves a baked mesh into the object's local space, because `BakeMesh` leaves out the object's scale.
void ApplyInverseScale(Mesh& mesh, const Transform& object) {
  const Matrix4x4 unscaled = Matrix4x4::TRS(object.Position(), object.Rotation(), Vector3::One);
  // Goes from the baked space to the world without scale, then back with scale. At a uniform scale
  // of 2, a baked vertex at (2, 0, 0) ends at (1, 0, 0).
  const Matrix4x4 toLocal = object.WorldToLocalMatrix() * unscaled;
  // This is the inverse transpose of `toLocal`. Using `toLocal` itself would tilt the normals
  // under an uneven scale.
  const Matrix4x4 normalsToLocal = (unscaled.Inverse() * object.LocalToWorldMatrix()).Transpose();
  std::vector<Vector3> vertices = mesh.Vertices(), normals = mesh.Normals();
  for (Vector3& vertex : vertices) vertex = toLocal.MultiplyPoint3x4(vertex);
  for (Vector3& normal : normals) normal = normalsToLocal.MultiplyVector(normal).Normalized();
  mesh.SetVertices(std::move(vertices));
  mesh.SetNormals(std::move(normals));
  mesh.RecalculateBounds();
}

}  // namespace

Ref<Material> PaintUtil::TransparentMaterial() {
  // A reference to the slot, so that the assignment below is kept for later calls.
  Ref<Material>& material = *transparentMaterial;
  if (!material) {
    material = New<Material>(Shader::Find(TransparentShader));
    material->SetColor(Color::Clear);
  }
  return material;
}

TextureFormat PaintUtil::FormatToTextureFormat(PaintTextureFormat format) {
  // Each format returned here also passes IsSupportedFormat, so PaintTexture::Set accepts textures
  // created with it.
  switch (format) {
    case PaintTextureFormat::TrueColorWithAlpha:
      return TextureFormat::RGBA32;
    case PaintTextureFormat::TrueColor:
      return TextureFormat::RGB24;
    case PaintTextureFormat::AlphaOnly:
      return TextureFormat::Alpha8;
  }
  return {};
}

bool PaintUtil::IsSupportedFormat(TextureFormat format) {
  using enum TextureFormat;
  return format == Alpha8 || format == RGB24 || format == RGBA32 || format == ARGB32 || format == BGRA32;
}

Ref<Texture2D> PaintUtil::CreateTexture(int width, int height, TextureFormat format, bool mipMaps) {
  return width > 0 && height > 0 ? New<Texture2D>(width, height, format, mipMaps) : nullptr;
}

void PaintUtil::Fill(const Ref<Texture2D>& texture, const Color& color, bool apply) {
  if (!texture) return;
  // The cast comes before the product, which could overflow an int for huge sizes.
  texture->SetPixels(std::vector(static_cast<std::size_t>(texture->Width()) * texture->Height(), color));
  if (apply) texture->Apply();
}

Ref<Material> PaintUtil::GetSharedMaterial(const Ref<GameObject>& object, int index) {
  Ref<Renderer> renderer = object ? object->GetComponent<Renderer>() : nullptr;
  if (!renderer || index < 0) return nullptr;
  const std::vector<Ref<Material>> materials = renderer->SharedMaterials();
  return index < std::ssize(materials) ? materials[index] : nullptr;
}

Ref<Material> PaintUtil::InstantiateSharedMaterial(const Ref<GameObject>& object, int index) {
  Ref<Material> shared = GetSharedMaterial(object, index);
  if (!shared) return nullptr;
  // Needs no checks, because GetSharedMaterial has already found the renderer and a valid index.
  Ref<Renderer> renderer = object->GetComponent<Renderer>();
  std::vector<Ref<Material>> materials = renderer->SharedMaterials();
  materials[index] = Object::Instantiate(shared);
  // `materials` is a local list, so the renderer changes only through this call. Other slots with
  // the same material keep the shared one.
  renderer->SetSharedMaterials(materials);
  return materials[index];
}

Ref<Material> PaintUtil::AddMaterial(const Ref<Renderer>& renderer, const Ref<Shader>& shader, int position) {
  if (!renderer) return nullptr;
  std::vector<Ref<Material>> materials = renderer->SharedMaterials();
  // Checked before the material is created. A position equal to the count is allowed and appends.
  if (position > std::ssize(materials))
    throw ArgumentRangeError("the position is outside the renderer's list of materials");
  Ref<Material> material = New<Material>(shader);
  // Materials from `position` onwards move up by one, so indices stored for them no longer match.
  materials.insert(position > 0 ? materials.begin() + position : materials.end(), material);
  renderer->SetSharedMaterials(materials);
  return material;
}

Ref<Mesh> PaintUtil::GetMesh(const Ref<GameObject>& object, Ref<Mesh>& baked) {
  Ref<MeshFilter> filter = object ? object->GetComponent<MeshFilter>() : nullptr;
  // A mesh filter takes precedence; the skin is looked up only without one.
  Ref<SkinnedMeshRenderer> skin = object && !filter ? object->GetComponent<SkinnedMeshRenderer>() : nullptr;
  if (!skin || !skin->SharedMesh) {
    // Frees the pose of an object that is no longer skinned. The filter's mesh returned next is
    // the shared one, not a copy.
    DestroyAndNull(baked);
    return filter ? filter->SharedMesh() : nullptr;
  }
  if (!baked) {
    baked = New<Mesh>();
    baked->SetName("Baked pose");
  }
  skin->BakeMesh(baked);
  // Must run exactly once after each bake; a second run would take the scale out twice.
  ApplyInverseScale(*baked, *object->GetTransform());
  return baked;
}

float PaintUtil::AverageScale(const Transform& transform) {
  const Vector3 scale = transform.LossyScale();
  // A scale of (2, 3, 4) gives 3, so PaintSurface turns a world radius of 6 into a local 2. For
  // uneven scales this is an approximation.
  return (scale.X + scale.Y + scale.Z) / 3;
}

Vector2 PaintUtil::TexCoord(const RaycastHit& hit, int channel) {
  return channel == 0 ? hit.TextureCoord : channel == 1 ? hit.TextureCoord2 : Vector2::Zero;
}

Vector2 PaintUtil::UvToPixel(const Vector2& uv, const Vector2& scale, const Vector2& offset, int width, int height) {
  auto pixel = [](float place, int size) {
    // Subtracting the floor repeats the texture: with 256 pixels, 1.25 gives pixel 64 and -0.25
    // gives 192.
    const int nearest = Mathf::RoundToInt(static_cast<float>(size) * Mathf::Clamp01(place - std::floor(place)));
    // Places just below 1 can round up to `size`, which is one past the last pixel.
    return static_cast<float>(Mathf::Clamp(nearest, 0, size - 1));
  };
  const Vector2 place = uv * scale + offset;
  return {pixel(place.X, width), pixel(place.Y, height)};
}

Matrix3x3 PaintUtil::StampTransform(const Vector2& position, const Vector2& size, float radians) {
  // Applies from right to left: scale the unit square, center it on the origin, rotate, then move.
  // The rotation is about the stamp's center only because centering comes first. With position
  // (100, 50), size (20, 10) and no rotation, the corners (0, 0) and (1, 1) land on (90, 45) and
  // (110, 55).
  return Matrix3x3::Translate(position.X, position.Y)
      .Multiply(Matrix3x3::Rotate(radians))
      .Multiply(Matrix3x3::Translate(-size.X / 2, -size.Y / 2))
      .Multiply(Matrix3x3::Scale(size.X, size.Y));
}

float PaintUtil::Approach(float current, float target, float rate, float seconds, float speed) {
  // The exponential share alone would never quite arrive; the constant speed closes the rest. If
  // the share is 0.5, a gap of 10 with speed 2 over one second gives a step of 7.
  const float gap = std::abs(target - current), step = gap * ExpFactor(rate, seconds) + seconds * speed;
  // Returns the target itself once the step covers the gap, so the value cannot overshoot.
  return gap <= step ? target : current + Mathf::Sign(target - current) * step;
}

Vector3 PaintUtil::ApproachVector(const Vector3& current, const Vector3& target, float rate, float seconds,
                                  float speed) {
  return Vector3::MoveTowards(current, target,
                              Vector3::Distance(current, target) * ExpFactor(rate, seconds) + seconds * speed);
}

Rect PaintUtil::SplitHorizontal(Rect& rect, int spacing) {
  // Taken before the width changes, as the second half's position depends on the old width. Width
  // 100 and spacing 5 give two parts of 45, the second starting at 55.
  const float half = rect.Width / 2, gap = static_cast<float>(spacing);
  rect.Width = half - gap;
  return {rect.X + half + gap, rect.Y, rect.Width, rect.Height};
}

Rect PaintUtil::SplitVertical(Rect& rect, int spacing) {
  const float half = rect.Height / 2, gap = static_cast<float>(spacing);
  rect.Height = half - gap;
  return {rect.X, rect.Y + half + gap, rect.Width, rect.Height};
}

/// Solves start + fraction * way = V0 + u * edge1 + v * edge2 by Cramer's rule. Both sides of the triangle count.
bool PaintUtil::IntersectSegmentTriangle(const Vector3& start, const Vector3& end, const MeshTriangle& triangle,
                                         Vector3& weights, float& fraction) {
  const Vector3 way = end - start, edge1 = triangle.Edge1(), edge2 = triangle.Edge2();
  const Vector3 p = Vector3::Cross(way, edge2);
  const float determinant = Vector3::Dot(edge1, p);
  // The determinant is near 0 if the segment runs parallel to the plane or the triangle has no
  // area; dividing by it would be meaningless.
  if (std::abs(determinant) < Mathf::Epsilon) return false;
  const Vector3 offset = start - triangle.V0;
  const float u = Vector3::Dot(offset, p) / determinant;
  if (u < -Mathf::Epsilon || u > 1) return false;
  const Vector3 q = Vector3::Cross(offset, edge1);
  const float v = Vector3::Dot(way, q) / determinant;
  if (v < -Mathf::Epsilon || u + v > 1) return false;
  weights = {1 - u - v, u, v};
  // For a segment from (0.25, 0.25, 1) to (0.25, 0.25, -1) and the corners (0, 0, 0), (1, 0, 0),
  // (0, 1, 0), the determinant is 2, u and v are 0.25 and the fraction is 0.5.
  fraction = Vector3::Dot(edge2, q) / determinant;
  // The outputs are already written when a hit beyond the segment's ends is rejected here, so they
  // count only if the result is true.
  return fraction >= 0 && fraction <= 1;
}

bool PaintUtil::ProjectOntoTriangle(const Vector3& point, const MeshTriangle& triangle, Vector3& weights,
                                    float& sqrDistance) {
  const InPlane flat(triangle, point);
  const auto& [a, b, c, p] = flat;
  // The corners are clockwise, so the inside is to the right of each edge. Points on an edge count
  // as inside.
  if (!IsRightOrOn(a, b, p) || !IsRightOrOn(b, c, p) || !IsRightOrOn(c, a, p)) return false;
  weights = flat.Weights();
  sqrDistance = (point - triangle.PointAt(weights)).SqrMagnitude();
  return true;
}

float PaintUtil::ClosestPointOnTriangle(const Vector3& point, const MeshTriangle& triangle, Vector3& weights) {
  const InPlane flat(triangle, point);
  const auto& [a, b, c, p] = flat;
  auto distance = [&](const Vector3& at) { return (point - triangle.PointAt(at)).SqrMagnitude(); };
  // Strictly inside, the projection is the nearest point. Points on an edge go on to the edge
  // search, as do triangles without area, which have no inside.
  if (!IsLeftOrOn(a, b, p) && !IsLeftOrOn(b, c, p) && !IsLeftOrOn(c, a, p)) return distance(weights = flat.Weights());
  // The search can stay in the plane, because the height above it is the same for every candidate.
  const float ab = SegmentParameter(p, a, b), bc = SegmentParameter(p, b, c), ca = SegmentParameter(p, c, a);
  weights = {1 - ab, ab, 0};
  // Each parameter runs from the first corner to the second, so `ca` is the weight of A: 0.25
  // means a quarter A and three quarters C.
  for (const Vector3& edge : {Vector3(0, 1 - bc, bc), Vector3(ca, 0, 1 - ca)}) {
    if (distance(edge) < distance(weights)) weights = edge;
  }
  return distance(weights);
}

float PaintUtil::SegmentParameter(const Vector2& point, const Vector2& a, const Vector2& b) {
  const Vector2 way = b - a;
  // With a = (0, 0) and b = (4, 0), the point (1, 3) gives 4 / 16 = 0.25, and anything beyond b
  // gives 1. If both ends coincide, 0.5 avoids dividing by zero.
  return way.SqrMagnitude() > 0 ? Mathf::Clamp01(Vector2::Dot(point - a, way) / way.SqrMagnitude()) : 0.5f;
}

// Left and right are as seen looking from `a` to `b` with y up. A point exactly on the line passes
// both tests, so negating one gives the strict form of the other.
bool PaintUtil::IsLeftOrOn(const Vector2& a, const Vector2& b, const Vector2& c) { return Cross(b - a, c - a) >= 0; }
bool PaintUtil::IsRightOrOn(const Vector2& a, const Vector2& b, const Vector2& c) { return Cross(b - a, c - a) <= 0; }

}  // namespace game
