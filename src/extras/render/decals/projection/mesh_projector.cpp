/*
 * Registers the projection components by type and derives a projector's matrix and bounds from its
 * transform.
 */
#include "extras/render/decals/projection/mesh_projector.h"

namespace game {

REGISTER(ProjectionChunkComponent);
REGISTER(ProjectionOutputComponent);
REGISTER(ProjectorComponent);
REGISTER(SkinnedProjectionChunkComponent);
REGISTER(SkinnedProjectionOutputComponent);
REGISTER(SkinnedProjectorComponent);

Matrix4x4 MeshProjectorBase::GetMatrix() const {
  return Matrix4x4::TRS(GetTransform()->Position(), GetTransform()->Rotation(), Vector3::One);
}

Bounds MeshProjectorBase::GetBounds() const {
  const Transform& place = *GetTransform();
  // Uses the object's local scale, so the scale of its parents does not count.
  return ProjectionEntry::BoundsOfBox(place.Position(), place.Rotation(), place.LocalScale());
}

}  // namespace game
