/*
 * Gives the bounds of a projection's box, which hangs down from its position, and resets an entry
 * that leaves its builder.
 */
#include "extras/render/decals/projection/projection_entry.h"

#include "render/bounds_drawing.h"

namespace game {

Bounds ProjectionEntry::BoundsOfBox(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  const Bounds hanging({0, -std::abs(scale.Y) / 2, 0}, scale);
  // The size already holds the scale, so the matrix uses one.
  return BoundsDrawing::TransformBounds(hanging, Matrix4x4::TRS(position, rotation, Vector3::One));
}

void ProjectionEntry::Detach() {
  Owner = nullptr;
  IsCurrent = false;
  FirstVertex = LastVertex = 0;
  ForgetGenerated();
}

}  // namespace game
