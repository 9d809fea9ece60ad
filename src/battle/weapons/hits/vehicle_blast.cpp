/*
 * Runs the modules that make a vehicle blast its surroundings or jump. ChargeUseSystem turns a
 * SlotUseRequest into one ChargeUsedEvent, and the components of the slot decide what follows. A
 * blast slot with an AreaRadius sends a delayed BlastNotice, from which SelfBlastSystem starts an
 * area explosion. A blast slot without one sends a delayed TargetsInRangeRequest, whose targets
 * end up in a ProjectileHitListEvent. VerticalImpulseSystem answers the use with an upward
 * ImpactEvent, and RemoteBlastSystem shows a blast when its result arrives.
 */
#include "battle/weapons/hits/vehicle_blast.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/slot_state.h"
#include "platform/graphics/renderer.h"

namespace game {

REGISTER(BlastSettings);
REGISTER(BlastEffect);
REGISTER(VerticalImpulseSettings);
REGISTER(ImpulseAmount);

void BlastEffect::Place(const Vector3& position) {
  // An effect that is still active is neither moved nor restarted by another use.
  if (!Effect || Effect->ActiveInHierarchy()) return;
  // Moved before it is activated, so that the effect does not appear at its previous place first.
  PhysicsUtil::SetPositionSafe(*Effect->GetTransform(), position);
  Effect->SetActive(true);
}

namespace {

struct VehicleNode : Node {
  Has<RigidbodyComponent> Body;
  Has<TargetMarkerComponent> IsTarget;

  void PlaceEffect() const {
    auto* effect = Entity->TryGetComponentOf<BlastEffect>();
    if (effect) effect->Place(Body->Transform()->Position());
  }
};
using OwnVehicle = Joined<VehicleGroupComponent, VehicleNode>;

/// On a slot whose module was used, until the server answers.
struct ChargeUsedMarker : PlainComponent {};

/// Starts the effects of a module only once for each use. Until the server answers, each press of the key sends another
/// request.
class ChargeUseSystem : public EntityLookup {
 public:
  struct UsedNode : Node {
    Has<ChargeUsedMarker> IsUsed;
  };
  struct UsableNode : Node {
    Has<SlotUsableComponent> IsUsable;
  };
  struct BlockedNode : Node {
    Has<SlotBlockedComponent> IsBlocked;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> IsEnabled;
  };
  ChargeUseSystem() {
    On<&ChargeUseSystem::UseCharge>();
    On<&ChargeUseSystem::EndRefusedUses>();
    On<&ChargeUseSystem::EndUse>();
    On<&ChargeUseSystem::EndUseOfEmptySlot>();
    On<&ChargeUseSystem::EndUseOfBlockedSlot>();
  }
  // The join demands a vehicle with a ControlEnabledComponent in the slot's group; without one the
  // request has no effect.
  void UseCharge(SlotUseRequest&, Node& slot, Joined<VehicleGroupComponent, DrivingNode>) {
    if (slot.Entity->HasComponentOf<ChargeUsedMarker>()) return;
    // Set before the event goes out, so that another request raised by one of its handlers already
    // stops at the check above.
    slot.Entity->AddComponentOf<ChargeUsedMarker>();
    ScheduleEventOfTypeOnNode<ChargeUsedEvent>(slot);
  }
  /// Clears pending uses, because the server does not answer requests for a destroyed vehicle.
  void EndRefusedUses(ComponentAddedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, UsedNode>> slot) {
    slot->Entity->RemoveComponentOf<ChargeUsedMarker>();
  }
  // UsedNode guarantees that the marker exists. The two handlers below also match slots without it
  // and therefore remove it only if present.
  void EndUse(SlotChangedEvent&, UsedNode& slot) { slot.Entity->RemoveComponentOf<ChargeUsedMarker>(); }
  void EndUseOfEmptySlot(ComponentRemovedEvent&, UsableNode& slot) {
    slot.Entity->RemoveComponentIfPresent<ChargeUsedMarker>();
  }
  /// Clears the use of a blocked slot, because the server does not answer a request that arrives after the block.
  void EndUseOfBlockedSlot(ComponentAddedEvent&, BlockedNode& slot) {
    slot.Entity->RemoveComponentIfPresent<ChargeUsedMarker>();
  }
};

/// Starts the blast of the player's vehicle.
class BlastSystem : public EntityLookup {
 public:
  struct PushingNode : Node {
    Has<BlastSettings> Blast;
    Has<AreaRadius> Area;
  };
  // The presence of an AreaRadius separates this node from PushingNode, so one use starts either a
  // push or a report, but not both.
  struct ReportingNode : Node {
    Has<BlastSettings> Blast;
    Lacks<AreaRadius> OnlyReports;
  };
  struct TargetNode : Node {
    Has<TargetMarkerComponent> IsTarget;
    Has<RigidbodyComponent> Body;
    Has<BodyCollidersComponent> Colliders;
    Has<SceneObjectComponent> Model;
  };
  struct OwnerNode : Node {
    Has<TargetMarkerComponent> IsTarget;
  };
  BlastSystem() {
    On<&BlastSystem::StartPush>();
    On<&BlastSystem::StartReport>();
    On<&BlastSystem::StartReportOnContact>();
    On<&BlastSystem::CollectInRange>();
    // Runs late, so that CollectInRange has filled the request before its targets are copied into
    // the result.
    OnLate<&BlastSystem::AnswerInRange>();
    On<&BlastSystem::ReportHits>();
    On<&BlastSystem::AnswerOwner>();
  }

  void StartPush(ChargeUsedEvent&, PushingNode& slot, OwnVehicle vehicle) {
    vehicle->PlaceEffect();
    // Addressed to vehicle and slot together, because SelfBlastSystem::Explode needs a node of
    // each.
    NewEventOfType<BlastNotice>().AttachNode(*vehicle).AttachNode(slot).ScheduleDelayed(DelayOf(*slot.Blast));
  }
  void StartReport(ChargeUsedEvent&, ReportingNode& slot, OwnVehicle vehicle) {
    vehicle->PlaceEffect();
    // The range is fixed now, but the targets are collected when the delayed request arrives, from
    // the positions at that time.
    RequestInRange(*slot.Blast).AttachNode(slot).AttachNode(*vehicle).ScheduleDelayed(DelayOf(*slot.Blast));
  }
  void StartReportOnContact(ActivationPairSignal&, ReportingNode& slot, OwnVehicle vehicle, VehicleNode& other) {
    // A signal that pairs the vehicle with itself must not start its blast.
    if (other.Entity == vehicle->Entity) return;
    RequestInRange(*slot.Blast).AttachNode(slot).AttachNode(*vehicle).ScheduleDelayed(DelayOf(*slot.Blast));
  }

  // Tests the reach to the box of each target and not to its position: with a range of 10, a
  // target at 12 still counts if the ray enters its box at 9. The ray is tested against that one
  // collider only, so obstacles in between do not shield the target.
  void CollectInRange(TargetsInRangeRequest& request, VehicleNode& shooter, All<NodeList<TargetNode>> targets) {
    const Vector3 origin = shooter.Body->Rigidbody->Position();
    for (TargetNode& target : targets) {
      if (target.Entity == shooter.Entity) continue;
      Ref<Renderer> look = target.Model->GameObject->GetComponentInChildren<Renderer>(true);
      const Ref<BoxCollider>& box = target.Colliders->BoundsCollider;
      if (!look || !box) continue;
      // Extents are half sizes, so a model 2 m tall raises the aim by 1 m. The shift follows the
      // world's up axis, even if the target is tilted.
      const Vector3 aim = target.Body->Rigidbody->Position() + Vector3::Up * look->LocalBounds().Extents.Y;
      RaycastHit hit;
      if (box->Raycast({origin, aim - origin}, hit, request.Range)) request.Targets.push_back(target.Entity->Share());
    }
  }
  void AnswerInRange(TargetsInRangeRequest& request, ReportingNode& slot, VehicleNode& vehicle) {
    // This notice goes to the vehicle alone. SelfBlastSystem::Explode also needs a slot with an
    // AreaRadius, so it does not start an explosion for it.
    ScheduleEventOfTypeOnNode<BlastNotice>(vehicle);
    TargetsInRangeResult result;
    result.Targets = request.Targets;
    ScheduleEventOnNode(result, slot);
  }

  void ReportHits(TargetsInRangeResult& result, ReportingNode& slot, OwnVehicle vehicle) {
    ProjectileHitListEvent report;
    for (const auto& target : result.Targets) {
      OwnerQuery query;
      // AnswerOwner fills in the owner during this call, and the owner is the target itself. A
      // target that gives no answer is dropped from the report.
      ScheduleEvent(query, *target);
      // No ray data exists for these hits, so point, position, distance and direction keep their
      // defaults.
      if (query.Owner) report.Hits.push_back({.Entity = target, .Owner = query.Owner});
    }
    ScheduleEventOfTypeOnNode<VehicleExplodedEvent>(*vehicle);
    // Sent even if the list of hits is empty.
    ScheduleEventOnNode(report, slot);
  }
  void AnswerOwner(OwnerQuery& query, OwnerNode& target) { query.Owner = target.Entity->Share(); }

 private:
  KeptEventBuilder RequestInRange(const BlastSettings& blast) {
    // Held by a shared pointer, because the request has to live on after this call until its delay
    // has passed.
    auto request = std::make_shared<TargetsInRangeRequest>();
    request->Range = blast.Range;
    return NewEvent(request);
  }
  static float DelayOf(const BlastSettings& blast) {
    // Converts to seconds within one hour: 1500 ms become 1.5, and a negative delay becomes 0.
    return Mathf::Clamp(static_cast<float>(blast.DelayMs) / 1000, 0, 3600);
  }
};

/// Shows the blast of a vehicle that another client controls. That client reports the hits of the blast.
class RemoteBlastSystem : public EntityLookup {
 public:
  struct SlotNode : Node {
    Has<BlastSettings> Blast;
  };
  RemoteBlastSystem() { On<&RemoteBlastSystem::Show>(); }

  void Show(AnyOf<SplashResultEvent, ProjectileHitListEvent>, SlotNode&, OwnVehicle vehicle) {
    // A bot driven here has already sent its VehicleExplodedEvent when the blast ran, so its own
    // report must not send another.
    if (BotBrain::IsDrivenHere(*vehicle->Entity)) return;
    vehicle->PlaceEffect();
    ScheduleEventOfTypeOnNode<VehicleExplodedEvent>(*vehicle);
  }
};

/// Lets the blast of a vehicle push other vehicles away.
class SelfBlastSystem : public EntityLookup {
 public:
  static constexpr float BlastHeight = 0.4f;  // metres above the vehicle's position

  struct SourceNode : Node {
    Has<BlastSettings> Blast;
    Has<AreaRadius> Area;
  };
  SelfBlastSystem() { On<&SelfBlastSystem::Explode>(); }

  void Explode(BlastNotice&, VehicleNode& vehicle, SourceNode& source, All<NodeList<VehicleNode>> others) {
    const Rigidbody& body = *vehicle.Body->Rigidbody;
    // The offset turns with the hull: the centre lies 0.4 m above the position of an upright
    // vehicle, but 0.4 m below that of an overturned one.
    const Vector3 centre = body.Position() + body.Rotation() * Vector3::Up * BlastHeight;
    // No shot was fired, so the list of direct hits is empty and the centre itself serves as the
    // surface that was hit.
    AreaHitRequest request({}, StaticHit{centre, Vector3::Up}, *source.Entity);
    // The vehicle is excluded from its own blast whatever HitsOwnSide says; that setting only
    // decides about the rest of its team.
    request.Exclude(*vehicle.Entity);
    if (!source.Blast->HitsOwnSide) {
      for (VehicleNode& other : others) {
        if (vehicle.Entity->IsInSameGroup<TeamGroupComponent>(*other.Entity))
          request.Excluded.Add(other.Entity->Share());
      }
    }
    ScheduleEventOfTypeOnNode<VehicleExplodedEvent>(vehicle);
    // The event points to the local request, so it must be handled before this method returns and
    // cannot be delayed.
    AreaHitEvent explosion(request);
    ScheduleEventOnNode(explosion, source);
  }
};

/// Makes vehicles jump.
class VerticalImpulseSystem : public EntityLookup {
 public:
  struct ModuleNode : Node {
    Has<VerticalImpulseSettings> Settings;
    Has<ImpulseAmount> Amount;
  };
  VerticalImpulseSystem() { On<&VerticalImpulseSystem::Lift>(); }

  void Lift(AnyOf<ActionPairSignal, ChargeUsedEvent>, ModuleNode& module, OwnVehicle vehicle) {
    vehicle->PlaceEffect();
    const VerticalImpulseSettings& settings = *module.Settings;
    const Rigidbody& body = *vehicle->Body->Rigidbody;
    const float impulse = module.Amount->Value * settings.Force;
    // Lower gravity weakens the jump. An impulse of 2000 at gravity 4.9 with a GravityScale of 0.5
    // loses 0.5 * 0.5 * 2000 = 500, which leaves 1500. At 9.8 nothing is lost, and stronger
    // gravity makes the loss negative, which adds to the jump.
    const float loss = (1 - Physics::Gravity().Magnitude() / 9.8f) * settings.GravityScale * impulse;
    // With ScaleByMass, a body with a mass of 1500 gets half of the impulse, and one of 6000 gets
    // twice as much.
    const float share = settings.ScaleByMass ? body.Mass() / 3000 : 1;
    const Vector3 up = settings.WorldUp ? Vector3::Up : body.Rotation() * Vector3::Up;
    // The centre of mass is given in local space, as ImpactEvent expects, and a push through it
    // lifts the vehicle without turning it. Impact cancels this push for a vehicle without track
    // contact, so a jump in the air has no effect unless NoSpinOnly is set.
    ImpactEvent push(body.CenterOfMass(), up * (impulse - loss) * share);
    ScheduleEventOnNode(push, *vehicle);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ChargeUseSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BlastSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, RemoteBlastSystem);
INSTALL("BattleInstaller.RegisterTemplatedSystems", 4, SelfBlastSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, VerticalImpulseSystem);

}  // namespace game
