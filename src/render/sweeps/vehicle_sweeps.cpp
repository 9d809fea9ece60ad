/*
 * Prepares sweeps for vehicles and decides when the two kinds of them run. SweepBuilder hands the
 * renderers, texture and sound to the MaterialSweep on its own object. SweepSystemA starts a sweep
 * because of a marker and stops it when the marker goes, while SweepSystemB takes the running time
 * from a component on an entity of the vehicle's group. Both inherit building, playing and
 * reporting from SweepSystem.
 */
#include "render/sweeps/vehicle_sweeps.h"

#include "battle/vehicle/sync/movement.h"
#include "render/sweeps/sweep_system.h"

namespace game {

REGISTER(MarkedSweepKit);
REGISTER(TimedSweepKit);
REGISTER(SweptPartComponent);
REGISTER(SweepShaders);
REGISTER(SweepWantedMarker);
REGISTER(SweepLengthComponent);

void SweepBuilder::Build(const PartOwner& owner, const ModelPartContext& part, const Ref<Texture>& texture,
                         const Ref<AudioSource>& sound) {
  Ref<MaterialSweep> sweep = GetComponent<MaterialSweep>();
  // Texture and sound are set before Init, because Init attaches the sound to the part at once and
  // would skip a null one.
  sweep->SweepTexture = texture;
  sweep->Sound = sound;
  // A missing renderer becomes null, and the sweep then treats that target as having no materials.
  auto look = [](const Ref<Object>& extra) { return extra ? Ref<Renderer>(Cast<Renderer>(*extra)) : nullptr; };
  sweep->Init({owner.Entity, look(owner.Extra)}, {part.Entity, look(part.Extra), part.Place}, part.Place);
}

namespace {

/// Sweeps vehicles that have SweepWantedMarker, and again when they respawn.
class SweepSystemA : public SweepSystem<MarkedSweepKit, 3> {
 public:
  struct PaintedNode : WantedNode {
    Has<PartPainted> IsPainted;
    Lacks<DestroyedComponent> IsNoWreck;  // a sweep would hide the materials of a wreck
  };

  SweepSystemA() {
    StartOn<SweepStartEvent>();
    OnLate<&SweepSystemA::AskToStart>();  // late, because painting restores the shaders
    // Play resets the counters, so a sweep that is still running starts over from its first pause.
    On<&SweepSystemA::AskToStartAgain>();
    On<&SweepSystemA::Stop<ComponentRemovedEvent, WantedNode, SweepFinishedEvent<MarkedSweepKit>>>();
  }

  void AskToStart(ComponentAddedEvent&, PaintedNode& vehicle) { ScheduleEventOfTypeOnNode<SweepStartEvent>(vehicle); }
  void AskToStartAgain(MovementSnappedEvent&, PaintedNode& vehicle) {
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
    // The event goes to a part as well as to the vehicle, so there is nothing to send without one.
    if (parts.empty()) return;
    SweepDurationEvent event;
    // The conversion comes before the division to keep fractions: 2500 ms become 2.5 s, not 2.
    event.Duration = static_cast<float>(effect.Length->Milliseconds) / 1000;
    NewEvent(event).AttachNode(*vehicle).AttachNode(parts[0]).Schedule();
  }

  void StopEarly(ComponentRemovedEvent& event, LengthNode&, Joined<VehicleGroupComponent, BuiltNode> vehicle) {
    // The removed component can be on another entity than the kit, so the joined vehicle is passed
    // on by hand. If the sweep has already ended, Stop does nothing.
    Stop<ComponentRemovedEvent, BuiltNode, SweepFinishedEvent<TimedSweepKit>>(event, *vehicle);
  }
};

INSTALL("EffectsInstaller.Install", 500, SweepSystemA);
INSTALL("EffectsInstaller.Install", 500, SweepSystemB);

}  // namespace
}  // namespace game
