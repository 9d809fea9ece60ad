#pragma once

#include "framework/system.h"

namespace game {

struct AttachedPartComponent;
struct DriveInputComponent;
struct HealthChangedEvent;
struct MovementSnappedEvent;
struct PartsShownMarker;
struct RigidbodyComponent;
struct SceneObjectComponent;
struct TurretDetachedComponent;
struct WeaponPartsComponent;
class VehicleGroupComponent;

/// Follows a jumping position smoothly: a Kalman filter whose three coordinates share one covariance.
class PositionFilter {
 public:
  static constexpr float ProcessNoise = 2, MeasurementNoise = 20, InitialCovariance = 0.1f;

  explicit PositionFilter(const Vector3& position = {}) { Init(position); }
  void Init(const Vector3& position);
  float PredictedCovariance() const { return Covariance + ProcessNoise; }
  float Gain() const;
  void Update(const Vector3& measurement, float units);

  float Covariance, ElapsedUnits;
  Vector3 Estimate;
};

struct VisualSmoothingComponent : PlainComponent {
  PositionFilter Filter;
  float FrameTime = 0.033f;  // seconds of one unit of the filter
};

/// Where the visible hull is.
struct VisualPoseComponent : PlainComponent {
  float BlendRate = 12;  // per second
  Vector3 Position;
  Quaternion Rotation;
  FIELDS(PlainComponent, BlendRate, Position, Rotation)
};

/// On the prefab of the visible hull: what the driver hears when his vehicle takes damage.
struct DamageSoundComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct DamageSoundPlayedEvent : EcsEvent {};

/// The visible model belongs on its body at once.
struct SnapVisualEvent : EcsEvent {};

/// Lets the visible vehicle follow its body without the jumps of received movement.
class VisualSmoothingSystem : public EntityLookup {
 public:
  struct ShownNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<RigidbodyComponent> Body;
  };
  struct HiddenNode : Node {
    Has<PartsShownMarker> IsThere;
  };
  struct SmoothingNode : Node {
    Has<VisualSmoothingComponent> Smoothing;
    Has<VisualPoseComponent> Pose;
    Has<SceneObjectComponent> Model;
    Has<RigidbodyComponent> Body;
  };
  struct TurretModelNode : Node {
    Has<AttachedPartComponent> TurretModel;
    Has<PartsShownMarker> IsThere;
    Lacks<TurretDetachedComponent> HasTurret;
  };
  struct TurretNode : Node {
    Has<SceneObjectComponent> Turret;
    Has<WeaponPartsComponent> Weapon;
  };
  struct SoundNode : Node {
    Has<DamageSoundComponent> Sound;
    Has<DriveInputComponent> Driver;
  };

  VisualSmoothingSystem();
  void SetUpVisualSmoothing(ComponentAddedEvent&, ShownNode& vehicle);
  void SnapAfterMove(MovementSnappedEvent&, SmoothingNode& vehicle);
  void EndVisualSmoothing(ComponentRemovedEvent&, HiddenNode& vehicle);
  void SnapVisualPose(SnapVisualEvent&, SmoothingNode& vehicle);
  void SnapTurretVisual(SnapVisualEvent&, TurretModelNode& vehicle,
                        Joined<VehicleGroupComponent, NodeList<TurretNode>> guns);
  void SmoothVisualPose(LateFrameEvent& event, SmoothingNode& vehicle);
  void FollowTurretYaw(LateFrameEvent& event, TurretModelNode& vehicle,
                       Joined<VehicleGroupComponent, NodeList<TurretNode>> guns);
  void PlayThrottledSound(HealthChangedEvent&, SoundNode& vehicle);
};

}  // namespace game
