/*
 * Draws wireframe boxes out of single line segments, and separately switches the renderers below
 * an object off and on. A box stores its near corners as offsets from the centre and gets the far
 * ones by negating them, so turning four vectors turns the whole box. The cast drawings build such
 * boxes at the start or end of a sweep, and their edges go through DebugLines::Line to Gizmos. The
 * renderer toggle keeps its list between frames, because showing needs what hiding found.
 */
#include "extras/devtools/physics/debug_drawing.h"

#include "platform/graphics/gizmos.h"

namespace game {

void DebugLines::Line(const Vector3& start, const Vector3& end, const Color& color, float duration, bool depthTest) {
  Gizmos::DrawLine(start, end, color, duration, depthTest);
}

void DebugLines::Ray(const Vector3& origin, const Vector3& direction, const Color& color, float duration,
                     bool depthTest) {
  Line(origin, origin + direction, color, duration, depthTest);
}

// With half extents (1, 2, 3), Corner0 is (-1, 2, -3), and its negation (1, -2, 3) is the far
// bottom right corner.
DebugBox::DebugBox(const Vector3& center, const Vector3& halfExtents)
    : Corner0(-halfExtents.X, halfExtents.Y, -halfExtents.Z),
      Corner1(halfExtents.X, halfExtents.Y, -halfExtents.Z),
      Corner2(-halfExtents.X, -halfExtents.Y, -halfExtents.Z),
      Corner3(halfExtents.X, -halfExtents.Y, -halfExtents.Z),
      Center(center) {}

DebugBox::DebugBox(const Vector3& center, const Vector3& halfExtents, const Quaternion& rotation)
    : DebugBox(center, halfExtents) {
  Rotate(rotation);
}

void DebugBox::Rotate(const Quaternion& rotation) {
  // Turns the offsets, not world positions, so the centre stays in place and repeated calls add
  // up.
  for (Vector3* corner : {&Corner0, &Corner1, &Corner2, &Corner3}) *corner = rotation * *corner;
}

void DebugShapes::DrawBox(const DebugBox& box, const Color& color) {
  // Both arrays go round their face in the same order, so neighbours share an edge and equal
  // indices face each other. The % 4 closes each loop, which gives twelve edges in total.
  const std::array near{box.NearTopLeft(), box.NearTopRight(), box.NearBottomRight(), box.NearBottomLeft()};
  const std::array far{box.FarTopLeft(), box.FarTopRight(), box.FarBottomRight(), box.FarBottomLeft()};
  for (const auto& face : {near, far}) {
    for (int i = 0; i < 4; ++i) DebugLines::Line(face[i], face[(i + 1) % 4], color);
  }
  for (int i = 0; i < 4; ++i) DebugLines::Line(near[i], far[i], color);
}

void DebugShapes::DrawBox(const Vector3& center, const Vector3& halfExtents, const Quaternion& rotation,
                          const Color& color) {
  DrawBox(DebugBox(center, halfExtents, rotation), color);
}

void DebugShapes::DrawBoxCast(const Vector3& origin, const Vector3& halfExtents, const Quaternion& rotation,
                              const Vector3& direction, float distance, const Color& color) {
  const DebugBox start(origin, halfExtents, rotation);
  const DebugBox end(PointAlong(origin, direction, distance), halfExtents, rotation);
  // Member function pointers pick the same corner on both boxes, so each line follows one corner
  // through the sweep.
  for (auto corner :
       {&DebugBox::FarBottomLeft, &DebugBox::FarBottomRight, &DebugBox::FarTopLeft, &DebugBox::FarTopRight,
        &DebugBox::NearTopLeft, &DebugBox::NearTopRight, &DebugBox::NearBottomLeft, &DebugBox::NearBottomRight}) {
    DebugLines::Line((start.*corner)(), (end.*corner)(), color);
  }
  DrawBox(start, color);
  DrawBox(end, color);
}

void DebugShapes::DrawBoxCastEnd(const Vector3& origin, const Vector3& halfExtents, const Quaternion& rotation,
                                 const Vector3& direction, float distance, const Color& color) {
  DrawBox(PointAlong(origin, direction, distance), halfExtents, rotation, color);
}

Vector3 DebugShapes::PointAlong(const Vector3& origin, const Vector3& direction, float distance) {
  // Normalising makes the distance independent of the direction's length: direction (0, 0, 5) with
  // distance 2 moves the point by 2, not 10.
  return origin + direction.Normalized() * distance;
}

Vector3 DebugShapes::RotateAroundPivot(const Vector3& point, const Vector3& pivot, const Quaternion& rotation) {
  return pivot + rotation * (point - pivot);
}

void RendererToggleKey::Update() {
  if (Input::GetKeyDown(Key)) Hidden = !Hidden;
  // Runs every frame, not just on a key press, so renderers added below the object while it is
  // hidden are caught too.
  Hidden ? Hide() : Show();
}

void RendererToggleKey::Hide() {
  Renderers = GetComponentsInChildren<Renderer>();
  for (const Ref<Renderer>& renderer : Renderers) renderer->Enabled = false;
}

void RendererToggleKey::Show() {
  for (const Ref<Renderer>& renderer : Renderers) {
    // The list dates from the last hidden frame, so a renderer may have been destroyed since.
    if (renderer) renderer->Enabled = true;
  }
}

}  // namespace game
