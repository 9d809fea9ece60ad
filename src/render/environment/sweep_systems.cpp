/*
 * Builds sweeps across a vehicle and one of its parts, starts and stops them, and announces their
 * beginning and end by key. A template holds the common handlers, and one system for each kind of
 * kit decides which events lead to them. Building comes first: the SweepBuilt marker that it
 * leaves on the vehicle is what the nodes for starting and stopping look for. The reports of a
 * stopped sweep derive from SweepStoppedEvent, which is relayed as the keyed event for the end.
 */
#include "render/environment/sweep_systems.h"

#include "app/scene_constants.h"
#include "battle/vehicle/groups.h"
#include "battle/vehicle/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/model_objects.h"
#include "render/environment/material_events.h"

namespace game {

void SweepBuilder::Build(const PartOwner& owner, const ModelPartContext& part, const Ref<Texture>& texture,
                         const Ref<AudioSource>& sound) {
  Ref<MaterialSweep> sweep = GetComponent<MaterialSweep>();
  sweep->SweepTexture = texture;
  // The sound has to be set before Init, which moves it to the part.
  sweep->Sound = sound;
  sweep->Init({owner.Entity, Cast<Renderer>(*owner.Extra)}, {part.Entity, Cast<Renderer>(*part.Extra), part.Place},
              part.Place);
}

namespace {

struct SweptPartNode : Node {
  Has<SweptPartComponent> Part;
  Has<SceneObjectComponent> Scene;
  Has<VehicleGroupComponent> Group;
};

/// What the three kinds of sweep do alike: they are built, stopped, and announced by their key.
template <class Kind, int KeyIndex>
class SweepSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<Kind> Kit;
  };
  struct BuiltNode : OwnerNode {
    Has<SweepBuilt<Kind>> Built;
  };
  struct WantedNode : BuiltNode {
    Has<SweepWantedMarker> Wanted;
  };
  struct DeadNode : BuiltNode {
    Has<DestroyedComponent> Dead;
  };
  // The type of the shader component is a parameter, so that one Start method serves own, allied
  // and enemy vehicles.
  template <class Holder>
  struct ShadedNode : BuiltNode {
    Has<Holder> Look;
  };

  SweepSystem() {
    On<&SweepSystem::BuildPart>();
    On<&SweepSystem::Stop<ComponentAddedEvent, DeadNode, SweepInterruptedEvent<Kind>>>();
    On<&SweepSystem::Stop<ComponentRemovedEvent, BuiltNode, SweepRemovedEvent<Kind>>>();
    On<&SweepSystem::Relay<SweepStoppedEvent<Kind>, OwnerNode, KeyedFlagEventVariant>>();
  }

  void BuildPart(ComponentAddedEvent&, SweptPartNode& part, Joined<VehicleGroupComponent, OwnerNode> owner) {
    Build(*owner, part);
  }

  template <class E, class N, class Report>
  void Stop(E&, N& vehicle) {
    // A sweep that is missing or disabled is left alone, so no end is reported for it here.
    if (const Ref<MaterialSweep>& sweep = vehicle.Kit->Sweep; sweep && sweep->Enabled()) sweep->template Stop<Report>();
  }

  template <class E, class N, class Keyed>
  void Relay(E&, N& vehicle) {
    // The beginning and the end of one kind use the same index, so listeners can match them by
    // key.
    Keyed keyed(SceneConstants::EffectKeys[KeyIndex]);
    ScheduleEventOnNode(keyed, vehicle);
  }

  template <class E, class Holder>
  void Start(E& event, ShadedNode<Holder>& vehicle) {
    float duration = 0;  // the sweep's own
    // Only SweepDurationEvent has this field; the branch is dropped at compile time for other
    // events.
    if constexpr (std::is_same_v<E, SweepDurationEvent>) duration = event.Duration;
    vehicle.Kit->Sweep->Play(vehicle.Look->Shader, duration);
  }

 protected:
  // Playing needs one of the three shader components, while the keyed event needs only a built
  // vehicle. A vehicle with two of these components would match two handlers and be played twice.
  template <class E>
  void StartOn() {
    On<&SweepSystem::Start<E, OwnSweepShader>>();
    On<&SweepSystem::Start<E, AllySweepShader>>();
    On<&SweepSystem::Start<E, EnemySweepShader>>();
    On<&SweepSystem::Relay<E, BuiltNode, KeyedFlagEvent>>();
  }

  // Takes the marker off first and puts it back last, so that a rebuild adds it anew and handlers
  // for built vehicles don't match while the targets are being replaced.
  static void Build(OwnerNode& owner, SweptPartNode& part) {
    // A reference that tests as empty is passed on as a plain null.
    auto living = [](const Ref<Object>& extra) { return extra ? extra : nullptr; };
    const SweepKit& kit = *owner.Kit;
    IEntity& vehicle = *owner.Entity;
    vehicle.RemoveComponentIfPresent<SweepBuilt<Kind>>();
    // The event for a normal end is chosen before the builder runs, since the builder of a
    // self-started kit also starts the sweep.
    kit.Sweep->FinishWith<SweepFinishedEvent<Kind>>();
    kit.Builder->Build({vehicle.Share(), living(kit.Extra)},
                       {part.Entity->Share(), part.Scene->GameObject->GetTransform(), living(part.Part->Extra)},
                       kit.Texture, kit.Sound);
    vehicle.AddComponentOf<SweepBuilt<Kind>>();
  }
};

class SweepSystemA : public SweepSystem<MarkedSweepKit, 3> {
 public:
  SweepSystemA() {
    StartOn<SweepStartEvent>();
    On<&SweepSystemA::AskToStart<ComponentAddedEvent>>();
    On<&SweepSystemA::AskToStart<MovementSnappedEvent>>();
    On<&SweepSystemA::Stop<ComponentRemovedEvent, WantedNode, SweepFinishedEvent<MarkedSweepKit>>>();
  }

  template <class E>
  void AskToStart(E&, WantedNode& vehicle) {
    // Doesn't play the sweep directly: the event leads to both Start and the keyed announcement.
    ScheduleEventOfTypeOnNode<SweepStartEvent>(vehicle);
  }
};

class SweepSystemB : public SweepSystem<TimedSweepKit, 2> {
 public:
  struct LengthNode : Node {
    Has<SweepLengthComponent> Length;
    Has<VehicleGroupComponent> Group;
  };
  // The join in BuildForLateKit starts from the vehicle, so this node has to contain the group; in
  // BuildPart the part supplies it.
  struct LateOwnerNode : OwnerNode {
    Has<VehicleGroupComponent> Group;
  };

  SweepSystemB() {
    StartOn<SweepDurationEvent>();
    On<&SweepSystemB::BuildForLateKit>();
    On<&SweepSystemB::SendDuration>();
    On<&SweepSystemB::StopEarly>();
    // The marked kind starts again on this event, whereas a timed sweep is interrupted by it.
    On<&SweepSystemB::Stop<MovementSnappedEvent, BuiltNode, SweepInterruptedEvent<TimedSweepKit>>>();
  }

  // Covers a kit that arrives when the part is already there, which BuildPart alone would miss.
  void BuildForLateKit(ComponentAddedEvent&, LateOwnerNode& owner, Joined<VehicleGroupComponent, SweptPartNode> part) {
    Build(owner, *part);
  }

  void SendDuration(ComponentAddedEvent&, LengthNode& effect, Joined<VehicleGroupComponent, BuiltNode> vehicle,
                    Joined<VehicleGroupComponent, SweptPartNode> part) {
    SweepDurationEvent event;
    // 1500 milliseconds become 1.5 seconds; the cast keeps the fraction that a division of
    // integers would drop.
    event.Duration = static_cast<float>(effect.Length->Milliseconds) / 1000;
    NewEvent(event).AttachNode(*vehicle).AttachNode(*part).Schedule();
  }

  // The component sits on an entity of the group that need not be the vehicle, so the vehicle is
  // joined and passed to Stop by hand. Ending this way counts as finished, not as interrupted.
  void StopEarly(ComponentRemovedEvent& event, LengthNode&, Joined<VehicleGroupComponent, BuiltNode> vehicle) {
    Stop<ComponentRemovedEvent, BuiltNode, SweepFinishedEvent<TimedSweepKit>>(event, *vehicle);
  }
};

class SweepSystemC : public SweepSystem<SelfStartedSweepKit, 4> {
 public:
  SweepSystemC() {
    // There is no start event for this kind, so the arrival of the SweepBuilt marker announces the
    // beginning.
    On<&SweepSystemC::Relay<ComponentAddedEvent, BuiltNode, KeyedFlagEvent>>();
    On<&SweepSystemC::AskToEnd>();
    On<&SweepSystemC::Stop<SweepEndEvent, BuiltNode, SweepFinishedEvent<SelfStartedSweepKit>>>();
  }

  void AskToEnd(ComponentRemovedEvent&, WantedNode& vehicle) { ScheduleEventOfTypeOnNode<SweepEndEvent>(vehicle); }
};

INSTALL("EffectsInstaller.Install", 500, SweepSystemA);
INSTALL("EffectsInstaller.Install", 500, SweepSystemB);
INSTALL("EffectsInstaller.Install", 500, SweepSystemC);

}  // namespace
}  // namespace game
