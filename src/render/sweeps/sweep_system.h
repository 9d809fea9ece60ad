/*
 * Connects the sweep of a vehicle to the entity framework, for one kind of kit. BuildPart and
 * BuildForLateKit bring a vehicle and a swept part of its group together and pass them to Build,
 * which marks the vehicle with SweepBuilt. That marker makes it a BuiltNode, which Start requires.
 * A derived class chooses its start event through StartOn, and Relay announces starts and stops
 * with the key at KeyIndex.
 */
#pragma once

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"
#include "render/sweeps/vehicle_sweeps.h"

namespace game {

struct SweptPartNode : Node {
  Has<SweptPartComponent> Part;
  Has<PartRendererComponent> Look;
  Has<SceneObjectComponent> Scene;
  Has<VehicleGroupComponent> Group;
};

/// The common part of all kinds of sweep: building, stopping, and the events with their key.
template <class Kind, int KeyIndex>
class SweepSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<Kind> Kit;
    Has<PartRendererComponent> Look;
  };
  // The sweep of such a vehicle has its targets, texture and sound, so it can be played.
  struct BuiltNode : OwnerNode {
    Has<SweepBuilt<Kind>> Built;
  };
  struct WantedNode : BuiltNode {
    Has<SweepWantedMarker> Wanted;
  };
  struct DeadNode : BuiltNode {
    Has<DestroyedComponent> Dead;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  using Parts = Joined<VehicleGroupComponent, NodeList<SweptPartNode>>;

  SweepSystem() {
    On<&SweepSystem::BuildPart>();
    On<&SweepSystem::BuildForLateKit>();
    On<&SweepSystem::KeepSound>();
    On<&SweepSystem::Stop<ComponentAddedEvent, DeadNode, SweepInterruptedEvent<Kind>>>();
    On<&SweepSystem::Stop<ComponentRemovedEvent, BuiltNode, SweepRemovedEvent<Kind>>>();
    On<&SweepSystem::Relay<SweepStoppedEvent<Kind>, OwnerNode, KeyedFlagEventVariant>>();
  }

  // Together with BuildForLateKit, this makes the order in which hull and part appear unimportant.
  // A part that is added later replaces the earlier one as the target.
  void BuildPart(ComponentAddedEvent&, SweptPartNode& part, Joined<VehicleGroupComponent, OwnerNode> owner) {
    Build(*owner, part);
  }
  void BuildForLateKit(ComponentAddedEvent&, OwnerNode& owner, Parts parts) {
    if (!parts.empty()) Build(owner, parts[0]);
  }

  /// Moves the sound to the hull, because it would be destroyed together with the part.
  void KeepSound(ComponentRemovedEvent&, SweptPartNode& part, Joined<VehicleGroupComponent, OwnerNode> owner) {
    // After a rebuild for another part the sound hangs there, so it is moved only if it is still
    // on the part that goes away.
    const Ref<AudioSource>& sound = owner->Kit->Sound;
    if (sound && sound->GetTransform()->Parent() == part.Scene->GameObject->GetTransform())
      owner->Kit->Sweep->AttachSound(owner->Kit->GetTransform());
  }

  template <class E, class N, class Report>
  void Stop(E&, N& vehicle) {
    // An enabled sweep is a running one. Stopping disables it, so a second stop of the same run
    // sends no further report.
    if (const Ref<MaterialSweep>& sweep = vehicle.Kit->Sweep; sweep && sweep->Enabled()) sweep->template Stop<Report>();
  }

  template <class E, class N, class Keyed>
  void Relay(E&, N& vehicle) {
    Keyed keyed(SceneConstants::EffectKeys[KeyIndex]);
    ScheduleEventOnNode(keyed, vehicle);
  }

  template <class E>
  void Start(E& event, BuiltNode& vehicle, All<Optional<OwnNode>> own) {
    float duration = 0;  // 0 uses the sweep's own duration
    // A positive DurationOverride of the sweep takes precedence over this value in Play.
    if constexpr (std::is_same_v<E, SweepDurationEvent>) duration = event.Duration;
    vehicle.Kit->Sweep->Play(ShaderFor(*vehicle.Entity, own ? &*own->Entity : nullptr), duration);
  }

 protected:
  template <class E>
  void StartOn() {
    On<&SweepSystem::Start<E>>();
    On<&SweepSystem::Relay<E, BuiltNode, KeyedFlagEvent>>();
  }

  static Ref<Shader> ShaderFor(const IEntity& vehicle, const IEntity* own) {
    const auto* shaders = vehicle.TryGetComponentOf<SweepShaders>();
    if (!shaders) return nullptr;
    // Has to come before the team test, which could otherwise give the own vehicle the shader for
    // allies. Without an own vehicle, the result is the enemy shader.
    if (&vehicle == own) return shaders->Own;
    return own && vehicle.IsInSameGroup<TeamGroupComponent>(*own) ? shaders->Ally : shaders->Enemy;
  }

  static void Build(OwnerNode& owner, SweptPartNode& part) {
    const SweepKit& kit = *owner.Kit;
    IEntity& vehicle = *owner.Entity;
    // The marker goes first and returns last, so the vehicle is no BuiltNode while its targets are
    // being replaced. Its removal is also what the handler for SweepRemovedEvent listens to.
    vehicle.RemoveComponentIfPresent<SweepBuilt<Kind>>();
    // Without this, a sweep that reaches its end would stop without sending an event.
    kit.Sweep->FinishWith<SweepFinishedEvent<Kind>>();
    kit.Builder->Build({vehicle.Share(), owner.Look->Renderer},
                       {part.Entity->Share(), part.Scene->GameObject->GetTransform(), part.Look->Renderer}, kit.Texture,
                       kit.Sound);
    vehicle.AddComponentOf<SweepBuilt<Kind>>();
  }
};

}  // namespace game
