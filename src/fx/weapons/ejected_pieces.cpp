/*
 * Throws a piece out of a weapon when it fires and later gives it back for reuse. EjectPiece
 * requests an instance, sets its pose and speed, and reports it to the vehicle with a
 * PieceEjectedEvent. TrackPiece then either arms the piece, which releases itself after a delay,
 * or adds it to the vehicle's queue, where new pieces push out the oldest. PieceLimit decides
 * between the two and is filled in when it is added to the vehicle.
 */
#include "fx/weapons/ejected_pieces.h"

#include "battle/camera/distance_check.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/options/game_settings.h"

namespace game {

REGISTER(EjectionPoint);
REGISTER(EjectedPiece);

void EjectedPiece::Arm() {
  // Keeps a second call from scheduling another release while the first one is pending.
  if (Armed) return;
  Armed = true;
  InvokeAfter(ReleaseDelay, &EjectedPiece::Release);
  Init();
  Collider->IsTrigger = false;
}
void EjectedPiece::Release() {
  EffectInstances::Release(GetGameObject());
  // Lets the same object be armed again when it is reused; otherwise Arm would return at once and
  // schedule no release.
  Armed = false;
}

namespace {

/// To the vehicle, which limits the number of its pieces.
struct PieceEjectedEvent : EcsEvent {
  Ref<GameObject> Piece;
};

class EjectionSystem : public EntityLookup {
 public:
  static constexpr float SightRange = 30;    // in metres; other vehicles only eject pieces within this distance
  static constexpr int PiecesPerLevel = 30;  // for each level of the effect settings

  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<RigidbodyComponent> Body;
    // Keeps a vehicle that already has a queue from getting another one when its parts are shown
    // again.
    Lacks<PieceQueue> IsNew;
  };
  struct PointNode : Node {
    Has<EjectionPoint> Point;
  };
  struct BodyNode : Node {
    Has<DistanceCheck> Check;
    Has<RigidbodyComponent> Body;
  };
  struct QueueNode : Node {
    Has<PieceQueue> Queue;
  };
  struct LimitNode : Node {
    Has<PieceLimit> Limit;
  };

  EjectionSystem() {
    On<&EjectionSystem::AddPieceQueue>();
    On<&EjectionSystem::ApplyPieceLimit>();
    On<&EjectionSystem::EjectPiece>();
    On<&EjectionSystem::TrackPiece>();
    On<&EjectionSystem::ClearPieceQueue>();
  }

  void AddPieceQueue(ComponentAddedEvent&, VehicleNode& vehicle) {
    vehicle.Entity->AddComponentOf<PieceQueue>();
    vehicle.Entity->AddComponentOf<PieceLimit>();
  }
  void ApplyPieceLimit(ComponentAddedEvent&, LimitNode& vehicle) {
    const std::shared_ptr<GameSettings>& settings = *GameSettings::Instance;
    const int level = settings ? settings->EffectLimitLevel : 0;
    // Level 2 gives 2 * 30 = 60 pieces. Level 0, which also stands in for missing settings, gives
    // 0 and turns on the timed release instead.
    vehicle.Limit->Limit = level * PiecesPerLevel;
    vehicle.Limit->TimedRelease = level <= 0;
  }

  void EjectPiece(BarrelDirectionEvent&, PointNode& weapon, Joined<VehicleGroupComponent, BodyNode> vehicle) {
    if (!vehicle->Entity->HasComponentOf<DriveInputComponent>() && !vehicle->Check->IsWithin(SightRange)) return;
    const EjectionPoint& point = *weapon.Point;
    Ref<GameObject> piece = EffectPlacement::Request(*this, point.Prefab);
    if (!piece) return;
    // The pose comes first, because SetPieceVelocity reads the piece's position. Activation comes
    // last, so the piece appears in place and already moving.
    PlaceAtPose(piece, point);
    SetPieceVelocity(piece, point, *vehicle->Body->Rigidbody);
    piece->SetActive(true);
    PieceEjectedEvent event;
    event.Piece = piece;
    ScheduleEvent(event, *vehicle->Entity);
  }

  void TrackPiece(PieceEjectedEvent& event, QueueNode& vehicle, Self<LimitNode> limit) {
    if (limit->Limit->TimedRelease) return event.Piece->GetComponent<EjectedPiece>()->Arm();
    std::deque<Ref<GameObject>>& pieces = vehicle.Queue->Pieces;
    // Makes room before the new piece goes in: with a limit of 30 and 30 pieces queued, the oldest
    // is released, and push_back brings the count to 30 again.
    while (!pieces.empty() && static_cast<int>(pieces.size()) >= limit->Limit->Limit) {
      EffectInstances::Release(pieces.front());
      pieces.pop_front();
    }
    pieces.push_back(event.Piece);
  }
  void ClearPieceQueue(ComponentRemovedEvent&, QueueNode& vehicle, Self<LimitNode> limit) {
    if (!limit->Limit->TimedRelease) vehicle.Queue->Pieces.clear();  // the pieces stay where they are
  }

 private:
  static void PlaceAtPose(const Ref<GameObject>& object, const Component& place) {
    object->GetTransform()->SetPose(place.GetTransform()->Position(), place.GetTransform()->Rotation());
  }
  static void SetPieceVelocity(const Ref<GameObject>& piece, const EjectionPoint& point, const Rigidbody& body) {
    const Transform& place = *point.GetTransform();
    const Vector3 push = place.Forward() * point.PushSpeed, spin = place.Up() * point.SpinSpeed;
    const Vector3 arm = piece->GetTransform()->Position() - body.GetTransform()->Position();
    Rigidbody& moved = *piece->GetComponent<Rigidbody>();
    // A point on a turning body has the body's velocity plus the cross product of angular velocity
    // and arm. At 1 rad/s and 2 m from the axis, that adds 2 m/s sideways, before the push.
    PhysicsUtil::SetVelocitySafe(moved, body.Velocity() + Vector3::Cross(body.AngularVelocity(), arm) + push);
    PhysicsUtil::SetAngularVelocitySafe(moved, spin + body.AngularVelocity());
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EjectionSystem);

}  // namespace game
