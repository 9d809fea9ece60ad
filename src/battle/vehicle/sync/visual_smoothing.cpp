/*
 * Moves the visible model of a vehicle smoothly after its physics body, which can jump when
 * movement is received. Once the parts are shown, the vehicle gets a filter and a pose, and a
 * scheduled snap puts both at the body; a snapped movement schedules the same event again. In late
 * frames the hull is blended towards the filtered position while the visible turret turns towards
 * the gun. TurnTurretBack needs the results of both steps, so the constructor orders it after
 * them. Removing the components when the parts are hidden ends the smoothing.
 */
#include "battle/vehicle/sync/visual_smoothing.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

void PositionFilter::Init(const Vector3& position) {
  Estimate = position;
  Covariance = InitialCovariance;
  ElapsedUnits = 0;
}

// Right after Init the gain is 2.1 / 22.1, about 0.095. With repeated updates it settles near
// 0.27, so the filter trusts its first measurements least.
float PositionFilter::Gain() const { return PredictedCovariance() / (PredictedCovariance() + MeasurementNoise); }

void PositionFilter::Update(const Vector3& measurement, float units) {
  float gain = Gain();
  // An infinite number of units would keep the loop below from ending, and a NaN would stay in
  // Estimate. The last estimate is kept, and only the covariance starts again.
  if (!PhysicsUtil::IsFinite(gain) || !PhysicsUtil::IsFinite(units)) {
    Covariance = InitialCovariance;
    ElapsedUnits = 0;
    return;
  }
  // The power makes the result independent of the frame rate: with a gain of 0.1, half a unit
  // covers 1 - 0.9^0.5 = 0.051 of the distance, and two such halves cover 0.1 again.
  Estimate += (measurement - Estimate) * (1 - std::pow(1 - gain, units));
  ElapsedUnits += units;
  // The covariance advances in whole units only. The remainder below 1 waits in ElapsedUnits for
  // later frames.
  for (; ElapsedUnits >= 1; --ElapsedUnits) Covariance = PredictedCovariance() * (1 - Gain());
}

namespace {

/// Lets the visible vehicle follow its body smoothly, although received movement makes the body jump.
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
    Has<SceneObjectComponent> Hull;
    Has<VisualSmoothingComponent> Smoothing;
    Has<PartsShownMarker> IsThere;
    Lacks<TurretDetachedComponent> HasTurret;
  };
  struct TurretNode : Node {
    Has<SceneObjectComponent> Turret;
    Has<WeaponPartsComponent> Weapon;
  };

  VisualSmoothingSystem() {
    On<&VisualSmoothingSystem::SetUpVisualSmoothing>();
    On<&VisualSmoothingSystem::SnapAfterMove>();
    On<&VisualSmoothingSystem::EndVisualSmoothing>();
    On<&VisualSmoothingSystem::SnapVisualPose>();
    On<&VisualSmoothingSystem::SnapTurretVisual>();
    On<&VisualSmoothingSystem::SmoothVisualPose>();
    On<&VisualSmoothingSystem::FollowTurretYaw>();
    On<&VisualSmoothingSystem::TurnTurretBack>()
        .After<&VisualSmoothingSystem::SmoothVisualPose>()
        .After<&VisualSmoothingSystem::FollowTurretYaw>();
  }

  void SetUpVisualSmoothing(ComponentAddedEvent&, ShownNode& vehicle) {
    vehicle.Entity->AddComponentOf<VisualSmoothingComponent>(
        [&](auto& smoothing) { smoothing.Filter.Init(vehicle.Body->Transform()->Position()); });
    vehicle.Entity->AddComponentOf<VisualPoseComponent>();
    // Both components must be there before this event, because SnapVisualPose handles only a
    // complete SmoothingNode.
    ScheduleEventOfTypeOnNode<SnapVisualEvent>(vehicle);
  }
  void SnapAfterMove(MovementSnappedEvent&, SmoothingNode& vehicle) {
    ScheduleEventOfTypeOnNode<SnapVisualEvent>(vehicle);
  }
  void EndVisualSmoothing(ComponentRemovedEvent&, HiddenNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<VisualSmoothingComponent>();
    vehicle.Entity->RemoveComponentIfPresent<VisualPoseComponent>();
  }

  void SnapVisualPose(SnapVisualEvent&, SmoothingNode& vehicle) {
    Ref<Transform> body = vehicle.Body->Transform(), model = vehicle.Model->GameObject->GetTransform();
    // Pose, model and filter have to jump together. If one kept its old value, the next
    // SmoothVisualPose would pull the hull back towards the old place.
    vehicle.Pose->Position = body->Position();
    vehicle.Pose->Rotation = body->Rotation();
    PhysicsUtil::SetPositionSafe(*model, vehicle.Pose->Position);
    PhysicsUtil::SetRotationSafe(*model, vehicle.Pose->Rotation);
    vehicle.Smoothing->HullForward = model->Forward();  // so that TurnTurretBack ignores the jump
    vehicle.Smoothing->Filter.Init(vehicle.Pose->Position);
  }
  // The visible turret follows the first gun of the vehicle.
  void SnapTurretVisual(SnapVisualEvent&, TurretModelNode& vehicle,
                        Joined<VehicleGroupComponent, NodeList<TurretNode>> guns) {
    if (guns.empty()) return;
    Ref<Transform> model = vehicle.TurretModel->Part->GetTransform();
    PhysicsUtil::SetLocalRotationSafe(*model, guns[0].Turret->GameObject->GetTransform()->LocalRotation());
    model->SetLocalPosition(Vector3::Zero);
  }

  /// Predicts the visible pose from its last value, then moves it towards the pose of the body.
  void SmoothVisualPose(LateFrameEvent& event, SmoothingNode& vehicle) {
    const Ref<Rigidbody>& body = vehicle.Body->Rigidbody;
    if (!body) return;
    float seconds = event.DeltaTime;
    Ref<Transform> transform = body->GetTransform();
    VisualPoseComponent& pose = *vehicle.Pose;
    // The filter takes in this frame's measurement first, because the blend below uses its
    // Estimate.
    FeedFilter(*vehicle.Smoothing, transform->Position(), seconds);
    // At 60 frames per second and the default rate of 12, this is 0.2, a fifth of the remaining
    // distance.
    float share = seconds * pose.BlendRate;
    Vector3 position = pose.Position + body->Velocity() * seconds;
    // Without the clamp, a frame longer than 1/12 s would carry the model past the estimate.
    pose.Position = position + (vehicle.Smoothing->Filter.Estimate - position) * Mathf::Clamp01(share);
    Quaternion turn = Quaternion::Euler(body->AngularVelocity() * (seconds * Mathf::Rad2Deg));
    pose.Rotation = Quaternion::Slerp(pose.Rotation * turn, transform->Rotation(), share);
    if (!PhysicsUtil::IsFiniteVector(pose.Position) || !PhysicsUtil::IsFiniteQuaternion(pose.Rotation)) return;
    vehicle.Model->GameObject->GetTransform()->SetPose(pose.Position, pose.Rotation);
  }

  // TurretModelNode excludes vehicles with a TurretDetachedComponent, so a turret in flight is not
  // pulled back to the gun's yaw.
  void FollowTurretYaw(LateFrameEvent& event, SmoothingNode&, Self<TurretModelNode> vehicle,
                       Joined<VehicleGroupComponent, NodeList<TurretNode>> guns) {
    if (guns.empty()) return;
    FollowYaw(*guns[0].Turret->GameObject->GetTransform(), *vehicle->TurretModel->Part->GetTransform(),
              event.DeltaTime);
  }
  /// A gun that keeps its aim turns against its hull. The visible turret does so at once, without smoothing.
  void TurnTurretBack(LateFrameEvent& event, SmoothingNode& vehicle, Self<TurretModelNode> turretModel,
                      Joined<VehicleGroupComponent, NodeList<TurretNode>> guns) {
    if (guns.empty()) return;
    const Transform& hull = *vehicle.Model->GameObject->GetTransform();
    Transform& model = *turretModel->TurretModel->Part->GetTransform();
    // The forward vector of the last frame, seen from the hull as it stands now. If the hull has
    // turned 10 degrees clockwise, `against` is -10. The exchange also stores the vector for the
    // next frame.
    const Vector3 before =
        hull.InverseTransformDirection(std::exchange(vehicle.Smoothing->HullForward, hull.Forward()));
    const float against = std::atan2(before.X, before.Z) * Mathf::Rad2Deg;
    const auto* turret = guns[0].Entity->TryGetComponentOf<TurretState>();
    const float turned = turret ? turret->LastStep : 0;  // excludes corrections by received angles
    // Counts only the part of the gun's step that opposes the hull's turn. With `against` at -10,
    // a step of -4 counts in full, -15 counts as -10, and +3 counts as 0.
    const float held = Mathf::Clamp(turned, std::min(against, 0.0f), std::max(against, 0.0f));
    const float left = held * (1 - FollowShare(event.DeltaTime));  // FollowTurretYaw has already applied the rest
    PhysicsUtil::SetLocalEulerAnglesSafe(model, {0, model.LocalEulerAngles().Y + left, 0});
    if (const auto* muzzles = guns[0].Entity->TryGetComponentOf<MuzzlePoints>()) PlaceSeenPoints(*muzzles, model);
  }

 private:
  static void FeedFilter(VisualSmoothingComponent& smoothing, const Vector3& measurement, float seconds) {
    smoothing.Filter.Update(measurement, seconds / smoothing.FrameTime);
  }

  static void PlaceSeenPoints(const MuzzlePoints& muzzles, const Transform& turret) {
    // SeenPoints can be empty or shorter than Points, so only pairs are placed.
    for (std::size_t i = 0; i < std::min(muzzles.Points.size(), muzzles.SeenPoints.size()); ++i) {
      const Transform& real = *muzzles.Points[i];
      // The local pose of the real muzzle is applied to the visible turret, so effects start at
      // the barrel that the player sees.
      muzzles.SeenPoints[i]->SetPose(turret.TransformPoint(real.LocalPosition()),
                                     turret.Rotation() * real.LocalRotation());
    }
  }

  static float FollowShare(float seconds) { return std::min(1.0f, seconds * 5); }
  static void FollowYaw(const Transform& leader, Transform& follower, float seconds) {
    float yaw = follower.LocalEulerAngles().Y;
    // In a frame of 0.1 s the share is 0.5, so a follower at 350 degrees with its leader at 10
    // turns by 10 of the 20 degrees between them.
    yaw += FollowShare(seconds) * ShortestYawDelta(leader, yaw);
    PhysicsUtil::SetLocalEulerAnglesSafe(follower, {0, yaw, 0});
    follower.SetLocalPosition(Vector3::Zero);
  }
  static float ShortestYawDelta(const Transform& leader, float yaw) {
    // Both yaws lie on a circle, so the plain difference can be the long way round. From 10 to 350
    // degrees it is 340, and the result is 340 - 360 = -20.
    float delta = leader.LocalEulerAngles().Y - yaw, way = std::fabs(delta);
    if (way <= 360 - way) return delta;
    return delta > 0 ? way - 360 : 360 - way;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, VisualSmoothingSystem);

}  // namespace game
