/*
 * Places the visible object on its body late in each frame, then corrects its heading. SnapToBody
 * schedules an event for each node it has moved, and SmoothYaw handles that event, so smoothing
 * always starts from the fresh pose. The rotation of the reference is stored between frames, which
 * is what makes the delay possible.
 */
#include "extras/fx/vehicle_model/lagging_visual.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "model/groups.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(YawFollowSettings);

VisualPoseSystem::VisualPoseSystem() {
  On<&VisualPoseSystem::AttachTransformRef>();
  On<&VisualPoseSystem::StoreInitialRotation>();
  On<&VisualPoseSystem::CheckSettings>();
  On<&VisualPoseSystem::SnapToBody>();
  On<&VisualPoseSystem::SmoothYaw>();
}

void VisualPoseSystem::AttachTransformRef(ComponentAddedEvent&, VisualNode& node) {
  node.Entity->RemoveComponentIfPresent<VisualTransformRef>();  // may refer to an earlier visible object
  node.Entity->AddComponentOf<VisualTransformRef>([&](auto& added) { added.Transform = node.Visual->GetTransform(); });
}

void VisualPoseSystem::StoreInitialRotation(ComponentAddedEvent&, ReferenceNode& node) {
  // An existing stored rotation is kept. Otherwise the current one is taken, so the first blend
  // does not start from the identity.
  if (node.Entity->HasComponentOf<StoredRotation>()) return;
  node.Entity->AddComponentOf<StoredRotation>(
      [&](auto& added) { added.Rotation = node.Yaw->GetTransform()->Rotation(); });
}

void VisualPoseSystem::CheckSettings(ComponentAddedEvent&, SettingsNode& node) {
  MendNumber("FollowFactor", node.Settings->FollowFactor, 0, std::numeric_limits<float>::max(), 1);
}

void VisualPoseSystem::SnapToBody(LateFrameEvent&, BodyNode& node) {
  Transform& visual = *node.Visual->GetTransform();
  const Transform& body = *node.Body->Transform();
  PhysicsUtil::SetPositionSafe(visual, body.Position());
  PhysicsUtil::SetRotationSafe(visual, body.Rotation());
  ScheduleEventOfTypeOnNode<VisualSnappedEvent>(node);
}

void VisualPoseSystem::SmoothYaw(VisualSnappedEvent&, FollowerNode& node,
                                 Joined<VehicleGroupComponent, NodeList<SettingsNode>> settings) {
  const auto* its = node.Entity->TryGetComponentOf<YawFollowSettings>();
  // Without settings the visible object simply keeps the pose of the body. Settings on the entity
  // itself win over those of its vehicle group.
  if (!its && settings.empty()) return;
  const float factor = its ? its->FollowFactor : settings[0].Settings->FollowFactor;
  Transform& visual = *node.Visual->GetTransform();
  const Transform& reference = *node.Yaw->GetTransform();
  // From a stored heading of 10 degrees to a current 14, factor 0.5 gives 12, factor 0 gives 10
  // and factor 1.5 overshoots to 16.
  const Quaternion blended = Quaternion::SlerpUnclamped(node.Stored->Rotation, reference.Rotation(), factor);
  const float wanted = HeadingDegrees(visual.Parent()->InverseTransformDirection(blended * Vector3::Forward));
  const float own = HeadingDegrees(reference.LocalRotation() * Vector3::Forward);
  // Turns the reference's local rotation about the parent's up axis by the missing angle only, so
  // its tilt is kept. With wanted 30 and own 34, the turn is -4 degrees.
  PhysicsUtil::SetLocalRotationSafe(visual,
                                    Quaternion::AngleAxis(wanted - own, Vector3::Up) * reference.LocalRotation());
  // Replaces the position set by SnapToBody with the origin of the parent.
  PhysicsUtil::SetLocalPositionSafe(visual, Vector3::Zero);
  // Must come after the blend, which needs the rotation of the previous frame.
  node.Stored->Rotation = reference.Rotation();
}

float VisualPoseSystem::HeadingDegrees(const Vector3& direction) {
  // +z gives 0 and +x gives 90 degrees; the vertical part of the direction is ignored.
  return std::atan2(direction.X, direction.Z) * 57.29578f;
}

INSTALL("GameSceneSetup.RegisterSystems", 500, VisualPoseSystem);

}  // namespace game
