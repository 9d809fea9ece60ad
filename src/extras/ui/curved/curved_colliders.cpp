// The colliders with which the pointer finds a bent canvas.

#include "extras/ui/curved/curved_canvas.h"
#include "extras/ui/curved/curved_canvas_raycaster.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigidbody.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/component_util.h"

namespace game {

// Replaces the colliders with ones that fit the current shape, so it can be called again after the
// settings change. All colliders on the canvas object are removed, whoever added them.
void CurvedCanvasRaycaster::CreateColliders() {
  if (!settings) return;  // `Awake` has not run yet; `Start` creates them
  for (auto& collider : GetComponents<Collider>()) Destroy(collider);
  if (!settings->BuildColliders()) return;
  const bool isBody = static_cast<bool>(GetComponentInParent<Rigidbody>());
  switch (settings->Shape()) {
    case CurveShape::Ring: {
      float size = static_cast<float>(settings->RingOuterDiameter());
      // A flat box as wide as the ring is enough, because FlatOnRing works out the position from
      // the direction and distance to the centre.
      GetGameObject()->AddComponent<BoxCollider>()->Size = Vector3(size, size, 1);
      break;
    }
    case CurveShape::Sphere:
      // CurvedGraphicWarp leaves the graphics unbent in this case, so there is no sphere to build.
      if (!settings->KeepProportions() && settings->VerticalAngle() == 0) return;
      if (isBody)
        Debug::LogWarning("The mesh collider of the curved canvas " + Name() + " does not move with its body", this);
      SetupMeshCollider(CreateSphereColliderMesh());
      break;
    case CurveShape::Cylinder:
    case CurveShape::VerticalCylinder: {
      const bool vertical = settings->Shape() == CurveShape::VerticalCylinder;
      // A canvas that belongs to a rigid body gets boxes even if the settings ask for a mesh,
      // since a mesh collider would not move with the body.
      if (!settings->UseBoxColliders && !isBody) return SetupMeshCollider(CreateCylinderColliderMesh(vertical));
      // The old boxes sit on child objects, which the loop above does not reach. Destroying their
      // container removes them together.
      if (colliderContainer) Destroy(colliderContainer);
      colliderContainer = CreateBoxColliders(vertical);
      break;
    }
  }
}

void CurvedCanvasRaycaster::SetupMeshCollider(const Ref<Mesh>& mesh) {
  ComponentUtil::GetOrAddOn<MeshFilter>(this)->SetMesh(mesh);
  // A new collider is added each time because CreateColliders has just destroyed the old one,
  // while the mesh filter is reused.
  GetGameObject()->AddComponent<MeshCollider>()->SharedMesh = mesh;
}

std::array<Vector3, 4> CurvedCanvasRaycaster::LocalCorners() const {
  auto corners = GetRectTransform()->GetWorldCorners();
  for (Vector3& corner : corners) corner = GetTransform()->InverseTransformPoint(corner);
  return corners;
}

// Counts points and not pieces: the minimum of 8 points gives 7 pieces. The number grows with the
// angle, so a half turn gets half of SegmentsPerTurn.
int CurvedCanvasRaycaster::PointsAlongBend() const {
  return std::max(
      8, Mathf::RoundToInt(CurvedCanvas::SegmentsPerTurn * std::fabs(static_cast<float>(settings->Angle())) / 360));
}

// Uses the same surface as CurvedGraphicWarp, so the colliders lie where the graphics are drawn.
// With an angle of 0 the point stays flat.
Vector3 CurvedCanvasRaycaster::Bend(const Vector3& point, bool vertical) const {
  CurvedSurface surface = settings->Surface(GetRectTransform()->Rect().Size(), settings->ComputeRadius());
  if (surface.Angle == 0) return point;
  return vertical ? surface.OnVerticalCylinder(point) : surface.OnCylinder(point);
}

/// Creates a strip of thin boxes, one for each piece of the bend.
Ref<GameObject> CurvedCanvasRaycaster::CreateBoxColliders(bool vertical) {
  const auto corners = LocalCorners();
  // The strip follows the top edge from left to right, or the left edge from top to bottom if the
  // bend is vertical. The vector across spans the other direction and gives the boxes their
  // length.
  const Vector3 start = corners[1], end = vertical ? corners[0] : corners[2];
  const Vector3 across = vertical ? corners[1] - corners[2] : corners[1] - corners[0];
  const int count = PointsAlongBend();
  auto point = [&](int i) {
    // Dividing by count - 1 puts the last point exactly on the end: with 8 points, i = 7 gives a
    // share of 1.
    return Bend(start + (end - start) * (static_cast<float>(i) / static_cast<float>(count - 1)), vertical);
  };
  auto add = [layer = GetGameObject()->Layer](const char* name, const Ref<Transform>& parent) {
    auto object = GameObject::Create(name);
    object->Layer = layer;
    object->GetTransform()->SetParent(parent);
    // Clears the local transform after the parent is set, so the container shares the canvas's
    // local space and the points from Bend can be used directly.
    CurveMath::ResetLocal(object->GetTransform());
    return object;
  };
  auto container = add("Colliders", GetTransform());
  for (int i = 0; i + 1 < count; ++i) {
    Vector3 from = point(i), to = point(i + 1), middle = (from + to) / 2;
    auto box = add("Collider", container->GetTransform());
    box->AddComponent<BoxCollider>();
    auto place = box->GetTransform();
    // The points lie on an edge of the canvas. Zeroing the coordinate along the straight direction
    // moves the box to the middle, from where it reaches both edges.
    place->SetLocalPosition(vertical ? Vector3(0, middle.Y, middle.Z) : Vector3(middle.X, 0, middle.Z));
    place->SetLocalScale({0.1f, across.Magnitude(), (to - from).Magnitude()});
    // Turns the box's z axis along the piece and its y axis across the bend, which are the axes
    // that the scale above gives those lengths.
    place->SetLocalRotation(Quaternion::LookRotation(to - from, across));
  }
  return container;
}

// Builds one strip from pairs of points on opposite edges. Neighbouring pieces share a pair: piece
// 1 uses vertices 2 and 3 of its own pair and 4 and 5 of the next.
Ref<Mesh> CurvedCanvasRaycaster::CreateCylinderColliderMesh(bool vertical) const {
  const auto corners = LocalCorners();
  const Vector3 start = corners[1], end = vertical ? corners[0] : corners[2];
  const Vector3 otherStart = vertical ? corners[2] : corners[0], otherEnd = corners[3];
  const int count = PointsAlongBend();
  std::vector<Vector3> vertices;
  std::vector<int> triangles;
  for (int i = 0; i < count; ++i) {
    float share = static_cast<float>(i) / static_cast<float>(count - 1);
    vertices.push_back(Bend(start + (end - start) * share, vertical));
    vertices.push_back(Bend(otherStart + (otherEnd - otherStart) * share, vertical));
    // The last pair has no successor, and triangles made here would refer to vertices that do not
    // exist.
    if (i + 1 == count) break;
    const int a = 2 * i, b = a + 1, c = a + 2, d = a + 3;
    // The strip runs downwards for a vertical bend and to the right otherwise, so the two cases
    // need different index orders to make the triangles face the same way.
    for (int index : vertical ? std::array{a, b, c, b, d, c} : std::array{c, b, a, c, d, b}) triangles.push_back(index);
  }
  auto mesh = New<Mesh>();
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(triangles));
  return mesh;
}

Ref<Mesh> CurvedCanvasRaycaster::CreateSphereColliderMesh() const {
  const auto corners = LocalCorners();
  const Vector2 size = GetRectTransform()->Rect().Size(), largest = settings->TessellationSize(true);
  const CurvedSurface surface = settings->Surface(size, settings->ComputeRadius());
  // Distance and centre match those that CurveVertex uses for a point at depth 0, so the collider
  // coincides with graphics lying on the canvas.
  const float distance = settings->KeepProportions() ? surface.Radius : size.X / 2;
  const float centre = settings->KeepProportions() ? surface.Radius : 0;
  auto pieces = [](const Vector3& edge, float length) {
    // An edge of 250 with a largest length of 100 gives 3 pieces. A limit below 1 counts as 1,
    // which bounds the number of pieces and avoids dividing by zero.
    return std::max(1, TruncToInt32(std::ceil(edge.Magnitude() / std::fmax(length, 1))));
  };
  const int columns = pieces(corners[2] - corners[1], largest.X), rows = pieces(corners[1] - corners[0], largest.Y);
  auto at = [&](int column, int row) {
    float x = static_cast<float>(column) / static_cast<float>(columns),
          y = static_cast<float>(row) / static_cast<float>(rows);
    // Blends the four corners by their share: x = 0, y = 0 gives the bottom left one and x = 1, y
    // = 1 the top right one.
    Vector3 flat = corners[0] * ((1 - x) * (1 - y)) + corners[1] * ((1 - x) * y) + corners[2] * (x * y) +
                   corners[3] * (x * (1 - y));
    return surface.Angle == 0 ? flat : surface.OnSphere(flat, distance, centre);
  };
  std::vector<Vector3> vertices;
  std::vector<int> triangles;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      // Each piece has its own four vertices, so its indices start at the size of the list before
      // they are added.
      const int first = static_cast<int>(vertices.size());
      for (const Vector3& corner :
           {at(column, row), at(column, row + 1), at(column + 1, row + 1), at(column + 1, row)}) {
        vertices.push_back(corner);
      }
      for (int index : {0, 1, 2, 3, 0, 2}) triangles.push_back(first + index);
    }
  }
  auto mesh = New<Mesh>();
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(triangles));
  return mesh;
}

}  // namespace game
