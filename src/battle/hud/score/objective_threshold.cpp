/*
 * Marks an objective as reached once its count meets the threshold and a delay has passed, and
 * shows a display object while at least one objective is marked. A count event schedules a delayed
 * event, that event adds the marker, and the marker's arrival and removal switch the display.
 */
#include "battle/hud/score/objective_threshold.h"

#include "battle/hud/hud_canvases.h"
#include "framework/system.h"

namespace game {

REGISTER(ObjectiveCounterComponent);
REGISTER(ObjectiveThresholdComponent);
REGISTER(ObjectiveCountedEvent);

namespace {

class ThresholdDelaySystem : public EntityLookup {
 public:
  struct ObjectiveNode : Node {
    Has<ObjectiveThresholdComponent> Limit;
    Has<ObjectiveCounterComponent> Counter;
  };
  struct ReachedNode : Node {
    Has<ObjectiveReachedMarker> IsReached;
  };
  struct ViewNode : Node {
    Has<ObjectiveReachedView> View;
  };

  ThresholdDelaySystem() {
    On<&ThresholdDelaySystem::CheckThreshold>();
    On<&ThresholdDelaySystem::MarkReached>();
    OnArrival<&ThresholdDelaySystem::ShowReached>(*this);
    On<&ThresholdDelaySystem::HideReached>();
  }

  void CheckThreshold(ObjectiveCountedEvent&, ObjectiveNode& objective) {
    // A count equal to the threshold is enough: with a threshold of 5, 4 returns and 5 goes on.
    // Further counts above it schedule further events, which MarkReached tolerates because it adds
    // the marker only if absent.
    if (objective.Limit->Threshold > objective.Counter->Count) return;
    NewEventOfType<ObjectiveReachedEvent>().AttachNode(objective).ScheduleDelayed(objective.Counter->Delay);
  }
  void MarkReached(ObjectiveReachedEvent&, Node& objective) {
    objective.Entity->AddComponentIfAbsent<ObjectiveReachedMarker>();
  }
  void ShowReached(EcsEvent&, ReachedNode&, All<ViewNode> display) { display->View->Show(); }
  void HideReached(ComponentRemovedEvent&, ReachedNode& lost, All<NodeList<ReachedNode>> reached,
                   All<ViewNode> display) {
    // With two reached objectives the size is 2 when one is lost, so the display stays visible for
    // the other.
    bool isLast = reached.size() == 1 && reached[0] == lost;  // the list still contains the lost objective
    if (isLast) display->View->Hide();
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, ThresholdDelaySystem);

}  // namespace game
