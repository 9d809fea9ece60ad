/*
 * Drives a panel's animator from marker components on its entity. When a panel view is added,
 * SetUp gives the entity a state machine with one state for each marker. Adding a marker to a
 * panel then fires the trigger of the same state, so other code changes the look by changing the
 * state and does not touch the animator.
 */
#include "extras/ui/popups/stateful_panel.h"

#include "framework/entities/state_machine.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"

namespace game {

REGISTER(PanelInputMarker);
REGISTER(PanelWaitingMarker);
REGISTER(PanelAcceptedMarker);
REGISTER(PanelRefusedMarker);
REGISTER(PanelClosedMarker);

namespace {

// Requires the view as well as the marker, so a marker on an entity without a panel fires nothing.
template <class Marker>
struct PanelState : Node {
  Has<StatefulPanelView> View;
  Has<Marker> State;
};

class StatefulPanelSystem : public EntityLookup {
 public:
  struct PanelNode : Node {
    Has<StatefulPanelView> View;
  };
  // Names the marker alone: the view belongs to the panel in all states, not to a single one.
  template <class Marker>
  struct StateNode : Node {
    Has<Marker> State;
  };
  StatefulPanelSystem() {
    On<&StatefulPanelSystem::SetUp>();
    On<&StatefulPanelSystem::ClearInput>();
    On<&StatefulPanelSystem::ShowInput>();
    On<&StatefulPanelSystem::ShowWaiting>();
    On<&StatefulPanelSystem::ShowAccepted>();
    On<&StatefulPanelSystem::ShowRefused>();
  }

  void SetUp(ComponentAddedEvent&, PanelNode& panel) {
    // Must come first, since the next line fetches the machine from this component.
    panel.Entity->AddComponentOf<StateMachineComponent>();
    auto& machine = panel.Entity->GetComponentOf<StateMachineComponent>().Machine;
    machine.AddState<StateNode<PanelInputMarker>>();
    machine.AddState<StateNode<PanelWaitingMarker>>();
    machine.AddState<StateNode<PanelAcceptedMarker>>();
    machine.AddState<StateNode<PanelRefusedMarker>>();
    // This state has no handler here, so entering it fires no trigger.
    machine.AddState<StateNode<PanelClosedMarker>>();
  }
  // Empties the input text only; the state and the animator stay as they are.
  void ClearInput(PanelClearInputEvent&, PanelNode& panel) { panel.View->Input->SetContent(""); }
  void ShowInput(ComponentAddedEvent&, PanelState<PanelInputMarker>& panel) { Fire(*panel.View, "Input"); }
  void ShowWaiting(ComponentAddedEvent&, PanelState<PanelWaitingMarker>& panel) { Fire(*panel.View, "Waiting"); }
  void ShowAccepted(ComponentAddedEvent&, PanelState<PanelAcceptedMarker>& panel) { Fire(*panel.View, "Accepted"); }
  void ShowRefused(ComponentAddedEvent&, PanelState<PanelRefusedMarker>& panel) { Fire(*panel.View, "Refused"); }

 private:
  static void Fire(StatefulPanelView& view, std::string_view trigger) {
    // The animator must sit on the same object as the view and know the four trigger names used
    // above.
    view.GetComponent<Animator>()->SetTrigger(trigger);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, StatefulPanelSystem);

}  // namespace
}  // namespace game
