/*
 * Collects the muzzles of a model once and keeps track of which one is current. An advance event
 * moves to the next muzzle and announces the new index in a second event; the same kind of event,
 * when received, selects a muzzle directly. Both paths go through one function that keeps the
 * index in range.
 */
#include "extras/battle/weapons/barrels/named_points.h"

#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"

namespace game {
namespace {

/// Lets the named muzzles of a model fire in turn.
class NamedPointCycler : public EntityLookup {
 public:
  struct RootNode : Node {
    Has<NamedPointRoot> Root;
    // Keeps setup from running again on a model that already has its points.
    Lacks<NamedPoints> IsNew;
  };
  struct PointsNode : Node {
    Has<NamedPoints> Named;
  };

  NamedPointCycler() {
    On<&NamedPointCycler::OnSetup>();
    On<&NamedPointCycler::OnNext>();
    On<&NamedPointCycler::OnSelect>();
  }

  void OnSetup(ComponentAddedEvent&, RootNode& model) {
    // The object itself comes first, then its children in hierarchy order. Erasing keeps this
    // order, which is also the firing order.
    std::vector<Ref<Transform>> points{model.Root->GetTransform()};
    for (const Ref<Transform>& child : model.Root->GetTransform()->Children()) points.push_back(child);
    std::erase_if(points, [](const Ref<Transform>& point) { return point->Name() != NamedPointRoot::PointName; });
    model.Entity->AddComponentOf<NamedPoints>([&](NamedPoints& named) { named.Points = points; });
  }

  void OnNext(MuzzleAdvanceEvent&, PointsNode& model) {
    if (model.Named->Points.empty()) return;
    Choose(*model.Named, model.Named->Index + 1);
    MuzzleIndexEvent event;
    // Send the wrapped index, not the raw sum. If the event comes back to OnSelect, it selects the
    // same muzzle again.
    event.Index = model.Named->Index;
    ScheduleEventOnNode(event, model);
  }

  void OnSelect(MuzzleIndexEvent& event, PointsNode& model) { Choose(*model.Named, event.Index); }

 private:
  static void Choose(NamedPoints& named, int number) {
    const int count = static_cast<int>(named.Points.size());
    // Wraps in both directions: with 3 points, 3 becomes 0 and -1 becomes 2. The second `% count`
    // is needed because C++ gives a negative remainder for a negative number. Without points the
    // index stays unchanged.
    if (count > 0) named.Index = (number % count + count) % count;
  }
};

}  // namespace

INSTALL("ExtensionInstaller.Install", 500, NamedPointCycler);

}  // namespace game
