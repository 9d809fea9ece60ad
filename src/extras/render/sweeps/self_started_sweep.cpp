/*
 * Ends a sweep in two steps: a removed component on a wanted vehicle schedules a SweepEndEvent,
 * and Stop answers that event on the built node.
 */
#include "extras/render/sweeps/self_started_sweep.h"

#include "render/sweeps/sweep_system.h"

namespace game {

REGISTER(SelfStartedSweepKit);

namespace {

/// Ends sweeps that their builders have started.
class SweepSystemC : public SweepSystem<SelfStartedSweepKit, 4> {
 public:
  SweepSystemC() {
    On<&SweepSystemC::Relay<ComponentAddedEvent, BuiltNode, KeyedFlagEvent>>();
    On<&SweepSystemC::AskToEnd>();
    On<&SweepSystemC::Stop<SweepEndEvent, BuiltNode, SweepFinishedEvent<SelfStartedSweepKit>>>();
  }

  // Only schedules the end; the node type restricts this to vehicles that match WantedNode.
  void AskToEnd(ComponentRemovedEvent&, WantedNode& vehicle) { ScheduleEventOfTypeOnNode<SweepEndEvent>(vehicle); }
};

INSTALL("EffectsInstaller.Install", 500, SweepSystemC);

}  // namespace
}  // namespace game
