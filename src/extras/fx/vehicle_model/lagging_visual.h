#pragma once

#include "framework/system.h"
#include "net/protocol/shared_marker.h"

namespace game {

class VehicleGroupComponent;

struct RigidbodyComponent;

/// On the visible object of a body or of one of its parts.
class LaggingVisual : public Behaviour, public IComponent {};

/// On the object whose heading the visible object follows.
class YawReferenceComponent : public Behaviour, public IComponent {};

struct YawFollowSettings : PlainComponent, SharedMarker {
  // Share of the reference's latest rotation that is applied. With 0, the visible object follows one frame late.
  float FollowFactor = 1;
  FIELDS(PlainComponent, FollowFactor)
};

struct VisualTransformRef : PlainComponent {
  bool Active = true;
  Ref<platform::Transform> Transform;
  FIELDS(PlainComponent, Active, Transform)
};

struct StoredRotation : PlainComponent {
  Quaternion Rotation = Quaternion::Identity;  // last rotation of the reference in world space
  FIELDS(PlainComponent, Rotation)
};

/// Sent when the visible object was moved to its body.
struct VisualSnappedEvent : EcsEvent {};

/// Moves the visible object with the body of its entity, and lets it follow the heading of a reference with a delay.
class VisualPoseSystem : public EntityLookup {
 public:
  struct VisualNode : Node {
    Has<LaggingVisual> Visual;
  };
  struct BodyNode : VisualNode {
    Has<RigidbodyComponent> Body;
  };
  struct ReferenceNode : Node {
    Has<YawReferenceComponent> Yaw;
  };
  struct FollowerNode : VisualNode {
    Has<YawReferenceComponent> Yaw;
    Has<StoredRotation> Stored;
  };
  struct SettingsNode : Node {
    Has<YawFollowSettings> Settings;
  };

  VisualPoseSystem();
  void AttachTransformRef(ComponentAddedEvent& event, VisualNode& node);
  void StoreInitialRotation(ComponentAddedEvent& event, ReferenceNode& node);
  void CheckSettings(ComponentAddedEvent& event, SettingsNode& settings);
  void SnapToBody(LateFrameEvent& event, BodyNode& node);
  void SmoothYaw(VisualSnappedEvent& event, FollowerNode& node,
                 Joined<VehicleGroupComponent, NodeList<SettingsNode>> settings);

  static float HeadingDegrees(const Vector3& direction);  // about the vertical axis, from +z towards +x
};

}  // namespace game
