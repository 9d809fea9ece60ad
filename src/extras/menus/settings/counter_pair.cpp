/*
 * Keeps two totals per player and shows the user's own in animated counters. An add event raises
 * both totals and then schedules one changed event for each, and the views that show that total
 * animate to it. Clearing sets the totals to zero without scheduling such an event.
 */
#include "extras/menus/settings/counter_pair.h"

#include "framework/system.h"
#include "model/user/current_user.h"
#include "ui/numbers/animated_counter_text.h"

namespace game {
namespace {

class CounterPairSystem : public EntityLookup {
 public:
  using PairNode = NodeWith<CounterPairComponent>;
  using ViewNode = NodeWith<CounterPairView>;

  CounterPairSystem() {
    On<&CounterPairSystem::Add>();
    On<&CounterPairSystem::Clear>();
    On<&CounterPairSystem::ShowFirst>();
    On<&CounterPairSystem::ShowSecond>();
  }

  void Add(CounterPairAddEvent& event, PairNode& counters) {
    // Signed overflow is undefined in C++, so the sums go through WrapAdd instead of a plain plus.
    counters.Its->First = WrapAdd(counters.Its->First, event.First);
    counters.Its->Second = WrapAdd(counters.Its->Second, event.Second);
    // Both events are scheduled even if only one total has changed: 3 and 4 plus 2 and 0 gives 5
    // and 4, and the views of both are told.
    ScheduleEventOfTypeOnNode<FirstCounterChangedEvent>(counters);
    ScheduleEventOfTypeOnNode<SecondCounterChangedEvent>(counters);
  }

  void Clear(CounterPairClearEvent&, PairNode& counters) { counters.Its->First = counters.Its->Second = 0; }

  void ShowFirst(FirstCounterChangedEvent&, PairNode& counters, Each<All<ViewNode>> view) {
    // The event carries no number. The total is read when the handler runs, so it includes all
    // additions made until then.
    if (IsOwn(counters) && !view->Its->ShowsSecond) view->Its->AnimateTo(counters.Its->First);
  }

  void ShowSecond(SecondCounterChangedEvent&, PairNode& counters, Each<All<ViewNode>> view) {
    if (IsOwn(counters) && view->Its->ShowsSecond) view->Its->AnimateTo(counters.Its->Second);
  }

 private:
  // Other players' entities can hold totals too, and those must not move the user's counters.
  static bool IsOwn(const PairNode& counters) { return counters.Entity->HasComponentOf<CurrentUserComponent>(); }
};
INSTALL("SettingsInstaller.Install", 500, CounterPairSystem);

}  // namespace

REGISTER(CounterPairComponent);
REGISTER(CounterPairAddEvent);
REGISTER(CounterPairClearEvent);

std::int64_t CounterPairView::Value() const { return Counter->Value(); }
void CounterPairView::AnimateTo(std::int64_t value) { Counter->AnimateTo(value); }
void CounterPairView::SetImmediate(std::int64_t value) { Counter->SetImmediate(value); }

}  // namespace game
