/*
 * Keeps the `Current` colour of a switch in step with its state. A newly added switch starts with
 * ColourA, and a TwoColourStateEvent then picks either colour; both paths end in Show.
 */
#include "extras/ui/looks/two_colour_switch.h"

#include "framework/system.h"

namespace game {

REGISTER(TwoColourSwitch);
REGISTER(TwoColourStateEvent);

namespace {

class TwoColourSwitchSystem : public EntityLookup {
 public:
  struct SwitchNode : Node {
    Has<TwoColourSwitch> Switch;
  };
  TwoColourSwitchSystem() {
    On<&TwoColourSwitchSystem::ShowFirst>();
    On<&TwoColourSwitchSystem::ShowState>();
  }

  void ShowFirst(ComponentAddedEvent&, SwitchNode& node) { Show(node, node.Switch->ColourA); }
  void ShowState(TwoColourStateEvent& event, SwitchNode& node) {
    Show(node, event.State == 2 ? node.Switch->ColourB : node.Switch->ColourA);
  }

 private:
  void Show(SwitchNode& node, const Vector4& colour) {
    // Stored before the event is scheduled, so its handlers already read the new colour.
    node.Switch->Current = colour;
    ScheduleEventOfTypeOnNode<TwoColourChangedEvent>(node);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, TwoColourSwitchSystem);

}  // namespace game
