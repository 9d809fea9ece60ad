/*
 * Controls the stream effect of a weapon through the components that the weapon gains and loses. A
 * weapon with a muzzle gets one effect instance, firing plays its start side, and a current target
 * adds the stream itself. For a weapon with a team, ArcStartEvent brings side, weapon and target
 * together so that ChooseMode can pick the direction; a weapon without a team streams forward
 * directly. From then on, an ArcUpdateEvent in each late frame lets the stream follow its target.
 * A marker component on the weapon records the direction.
 */
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "fx/beams/arc_shot.h"
#include "model/groups.h"
#include "render/decals/render_queue.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(ArcShotEffectHolder);

namespace {

// Speeds of the start, the middle and the end of the stream, in m/s.
constexpr std::array<float, 3> JumpSpeeds{0, 1e9f, 1e9f};  // a new stream reaches its target immediately
// In a frame of 0.02 s the middle moves by up to 0.2 m and the end by up to 0.4 m, before the
// effect applies its SpeedScale.
constexpr std::array<float, 3> FollowSpeeds{0, 10, 20};

/// Shows the stream of weapons that fire continuously at one target: to an enemy, and back from a friend.
class ArcShotEffectSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<ArcShotEffectHolder> Effect;
    Has<MuzzlePoints> Muzzles;
  };
  using WeaponNode = NewNode;
  // The node types build on each other. A weapon that loses only its target leaves StreamNode but
  // stays a FiringNode, so the stream ends while the muzzle side continues.
  struct FiringNode : WeaponNode {
    Has<TriggerFiringState> IsHeld;
  };
  struct StreamNode : FiringNode {
    Has<CurrentTarget> Aim;
  };
  // Covers the weapons that SendStartEvents leaves out, because that handler finds the side
  // through the team.
  struct LonelyStreamNode : StreamNode {
    Lacks<TeamGroupComponent> HasNoFriends;
  };
  struct SideNode : Node {
    Has<TeamScoreComponent> Score;
  };
  struct TargetNode : Node {
    Has<RigidbodyComponent> Body;
  };

  struct DrivingNode : Node {
    Has<ControlEnabledComponent> IsEnabled;
  };

  ArcShotEffectSystem() {
    On<&ArcShotEffectSystem::CreateEffect>();
    On<&ArcShotEffectSystem::PlayStartSide>();
    On<&ArcShotEffectSystem::PlayAgain>();
    OnLate<&ArcShotEffectSystem::SendStartEvents>();  // late, because `PlayStartSide` has to run first
    OnLate<&ArcShotEffectSystem::StartForward>();
    On<&ArcShotEffectSystem::ChooseMode>();
    On<&ArcShotEffectSystem::SendJitterUpdate>();
    On<&ArcShotEffectSystem::UpdateArc>();
    On<&ArcShotEffectSystem::HideEnd>();
    On<&ArcShotEffectSystem::HideEndOfStopped>();
    On<&ArcShotEffectSystem::StopEffect>();
  }

  void CreateEffect(ComponentAddedEvent&, NewNode& weapon) {
    Ref<GameObject> object = Object::Instantiate(weapon.Effect->Prefab);
    RenderQueue::SetInChildren(object, RenderQueue::Effects);
    SceneObjectUtil::AttachAndReset(object->GetTransform(), weapon.Muzzles->CurrentSeen());
    weapon.Effect->Instance = object->GetComponent<ArcShotEffect>();
    // Start is empty until Init has found the sides, so Init has to come before PlayStart.
    weapon.Effect->Instance->Init();
    if (weapon.Entity->HasComponentOf<TriggerFiringState>()) weapon.Effect->Instance->PlayStart();
  }

  /// Does nothing before `CreateEffect`, which plays the start side of a weapon that already fires.
  void PlayStartSide(ComponentAddedEvent&, FiringNode& weapon) {
    if (weapon.Effect->Instance) weapon.Effect->Instance->PlayStart();
  }

  /// Restarts the stream, because it was invisible until the vehicle was shown.
  void PlayAgain(ComponentAddedEvent&, NodeWith<PartsShownMarker>&,
                 Each<Joined<VehicleGroupComponent, FiringNode>> weapon) {
    const ArcShotEffect& arc = *weapon->Effect->Instance;
    arc.Start.Play();
    // The effect is enabled from Show until HideEnd, so this tells whether the end was in use.
    // Playing the sides directly keeps the current direction.
    if (arc.Enabled()) arc.End.Play();
  }

  void SendStartEvents(ComponentAddedEvent&, StreamNode& weapon, Joined<TeamGroupComponent, SideNode> side) {
    IEntity* target = TargetOf(weapon);
    if (!target) return;
    // Scheduled ahead of the update, because ChooseMode rearranges the sides and sets their local
    // positions to zero. An update that came earlier would place them for nothing.
    NewEventOfType<ArcStartEvent>().AttachNode(*side).Attach(*target).AttachNode(weapon).Schedule();
    SendUpdate(weapon, JumpSpeeds, {});
  }
  void StartForward(ComponentAddedEvent&, LonelyStreamNode& weapon) {
    if (!TargetOf(weapon)) return;
    ShowForward(weapon);
    // Without jitter radii the end goes to the aim point itself and the middle to the halfway
    // point, so a new stream begins straight.
    SendUpdate(weapon, JumpSpeeds, {});
  }
  void ChooseMode(ArcStartEvent&, SideNode& side, WeaponNode& weapon, TargetNode& target) {
    const auto* targetSide = target.Entity->TryGetComponentOf<TeamGroupComponent>();
    // The key of a team group is the id of the team's entity, so equal ids mean a friend. A target
    // without a team is treated like an enemy.
    if (targetSide && targetSide->Key == side.Entity->Id()) {
      MarkDirection<ArcReverseMarker, ArcForwardMarker>(weapon);
      weapon.Effect->Instance->ShowReverse();
    } else {
      ShowForward(weapon);
    }
  }

  // The middle wanders within 4 m of the halfway point and the end within 1 m of the aim point.
  void SendJitterUpdate(LateFrameEvent&, StreamNode& weapon) { SendUpdate(weapon, FollowSpeeds, {0, 4, 1}); }
  void UpdateArc(ArcUpdateEvent& event, StreamNode& weapon, TargetNode& target) {
    weapon.Effect->Instance->UpdateArc(target.Body->Transform(), weapon.Aim->Target->Point, event.Speeds,
                                       event.JitterRadii);
  }

  void HideEnd(ComponentRemovedEvent&, StreamNode& weapon) { HideEndOf(weapon); }
  // Ends the stream when the vehicle loses control, even if the weapon still fires at a target.
  // The start side is left playing.
  void HideEndOfStopped(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, StreamNode>> weapon) {
    HideEndOf(*weapon);
  }
  void StopEffect(ComponentRemovedEvent&, FiringNode& weapon) {
    if (weapon.Effect->Instance) weapon.Effect->Instance->HideAll();
    // Either marker can be absent: the two exclude each other, and a weapon that never had a
    // stream has neither.
    weapon.Entity->RemoveComponentIfPresent<ArcReverseMarker>();
    weapon.Entity->RemoveComponentIfPresent<ArcForwardMarker>();
  }

 private:
  // Null if there is no snapshot or if the snapshot has no entity, so callers need just one test.
  static IEntity* TargetOf(StreamNode& weapon) {
    const std::optional<HitSnapshot>& target = weapon.Aim->Target;
    return target ? target->Entity.get() : nullptr;
  }

  void SendUpdate(StreamNode& weapon, const std::array<float, 3>& speeds, const std::array<float, 3>& radii) {
    IEntity* target = TargetOf(weapon);
    if (!target) return;
    ArcUpdateEvent update;
    update.Speeds = speeds;
    update.JitterRadii = radii;
    NewEvent(update).Attach(*target).AttachNode(weapon).Schedule();
  }

  template <class Marker, class Other>
  static void MarkDirection(WeaponNode& weapon) {
    // The opposite marker goes first, so the weapon never has both. Repeating a direction changes
    // nothing.
    weapon.Entity->RemoveComponentIfPresent<Other>();
    weapon.Entity->AddComponentIfAbsent<Marker>();
  }
  static void ShowForward(WeaponNode& weapon) {
    MarkDirection<ArcForwardMarker, ArcReverseMarker>(weapon);
    weapon.Effect->Instance->ShowForward();
  }
  static void HideEndOf(StreamNode& weapon) {
    if (!weapon.Effect->Instance) return;
    // Matches HideEnd, which leaves the effect arranged in reverse.
    MarkDirection<ArcReverseMarker, ArcForwardMarker>(weapon);
    weapon.Effect->Instance->HideEnd();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ArcShotEffectSystem);

}  // namespace game
