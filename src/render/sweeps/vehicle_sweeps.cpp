#include "render/sweeps/vehicle_sweeps.h"

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"

namespace game {

REGISTER(MarkedSweepKit);
REGISTER(TimedSweepKit);
REGISTER(SelfStartedSweepKit);
REGISTER(SweptPartComponent);
REGISTER(SweepShaders);
REGISTER(SweepWantedMarker);
REGISTER(SweepLengthComponent);

void SweepBuilder::Build(const PartOwner& owner, const ModelPartContext& part, const Ref<Texture>& texture,
                         const Ref<AudioSource>& sound) {
  Ref<MaterialSweep> sweep = GetComponent<MaterialSweep>();
  sweep->SweepTexture = texture;
  sweep->Sound = sound;
  auto look = [](const Ref<Object>& extra) { return extra ? Ref<Renderer>(Cast<Renderer>(*extra)) : nullptr; };
  sweep->Init({owner.Entity, look(owner.Extra)}, {part.Entity, look(part.Extra), part.Place}, part.Place);
}

namespace {

struct SweptPartNode : Node {
  Has<SweptPartComponent> Part;
  Has<PartRendererComponent> Look;
  Has<SceneObjectComponent> Scene;
  Has<VehicleGroupComponent> Group;
};

/// The common part of the three kinds of sweep: building, stopping, and the events with their key.
template <class Kind, int KeyIndex>
class SweepSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<Kind> Kit;
    Has<PartRendererComponent> Look;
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

  void BuildPart(ComponentAddedEvent&, SweptPartNode& part, Joined<VehicleGroupComponent, OwnerNode> owner) {
    Build(*owner, part);
  }
  void BuildForLateKit(ComponentAddedEvent&, OwnerNode& owner, Parts parts) {
    if (!parts.empty()) Build(owner, parts[0]);
  }

  /// Moves the sound to the hull, because it would be destroyed together with the part.
  void KeepSound(ComponentRemovedEvent&, SweptPartNode& part, Joined<VehicleGroupComponent, OwnerNode> owner) {
    const Ref<AudioSource>& sound = owner->Kit->Sound;
    if (sound && sound->GetTransform()->Parent() == part.Scene->GameObject->GetTransform())
      owner->Kit->Sweep->AttachSound(owner->Kit->GetTransform());
  }

  template <class E, class N, class Report>
  void Stop(E&, N& vehicle) {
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
    if (&vehicle == own) return shaders->Own;
    return own && vehicle.IsInSameGroup<TeamGroupComponent>(*own) ? shaders->Ally : shaders->Enemy;
  }

  static void Build(OwnerNode& owner, SweptPartNode& part) {
    const SweepKit& kit = *owner.Kit;
    IEntity& vehicle = *owner.Entity;
    vehicle.RemoveComponentIfPresent<SweepBuilt<Kind>>();
    kit.Sweep->FinishWith<SweepFinishedEvent<Kind>>();
    kit.Builder->Build({vehicle.Share(), owner.Look->Renderer},
                       {part.Entity->Share(), part.Scene->GameObject->GetTransform(), part.Look->Renderer}, kit.Texture,
                       kit.Sound);
    vehicle.AddComponentOf<SweepBuilt<Kind>>();
  }
};

/// Sweeps vehicles that have SweepWantedMarker, and again when they respawn.
class SweepSystemA : public SweepSystem<MarkedSweepKit, 3> {
 public:
  struct PaintedNode : WantedNode {
    Has<PartPainted> IsPainted;
    Lacks<DestroyedComponent> IsNoWreck;  // a sweep would hide the materials of a wreck
  };

  SweepSystemA() {
    StartOn<SweepStartEvent>();
    OnLate<&SweepSystemA::AskToStart<ComponentAddedEvent>>();  // late, because painting restores the shaders
    On<&SweepSystemA::AskToStart<MovementSnappedEvent>>();
    On<&SweepSystemA::Stop<ComponentRemovedEvent, WantedNode, SweepFinishedEvent<MarkedSweepKit>>>();
  }

  template <class E>
  void AskToStart(E&, PaintedNode& vehicle) {
    ScheduleEventOfTypeOnNode<SweepStartEvent>(vehicle);
  }
};

/// Sweeps vehicles for the time that a SweepLengthComponent names.
class SweepSystemB : public SweepSystem<TimedSweepKit, 2> {
 public:
  struct LengthNode : Node {
    Has<SweepLengthComponent> Length;
    Has<VehicleGroupComponent> Group;
  };

  SweepSystemB() {
    StartOn<SweepDurationEvent>();
    On<&SweepSystemB::SendDuration>();
    On<&SweepSystemB::StopEarly>();
    On<&SweepSystemB::Stop<MovementSnappedEvent, BuiltNode, SweepInterruptedEvent<TimedSweepKit>>>();
  }

  void SendDuration(ComponentAddedEvent&, LengthNode& effect, Joined<VehicleGroupComponent, BuiltNode> vehicle,
                    Parts parts) {
    if (parts.empty()) return;
    SweepDurationEvent event;
    event.Duration = static_cast<float>(effect.Length->Milliseconds) / 1000;
    NewEvent(event).AttachNode(*vehicle).AttachNode(parts[0]).Schedule();
  }

  void StopEarly(ComponentRemovedEvent& event, LengthNode&, Joined<VehicleGroupComponent, BuiltNode> vehicle) {
    Stop<ComponentRemovedEvent, BuiltNode, SweepFinishedEvent<TimedSweepKit>>(event, *vehicle);
  }
};

/// Ends sweeps that their builders have started.
class SweepSystemC : public SweepSystem<SelfStartedSweepKit, 4> {
 public:
  SweepSystemC() {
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
