// Keeps the counters of the menu equal to what the player has.

#include "framework/system.h"
#include "menus/home/balance_counters.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/numbers/stepped_counter.h"

namespace game {

Routine RandomCounterDriver::Run() {
  while (true) {
    co_await Seconds(static_cast<float>(Random::Range(2, 10)));
    Counter->AnimateTo(Random::Range(0, 99'999'999));
  }
}

namespace {

class CounterSyncSystem : public EntityLookup {
 public:
  struct PrimaryNode : Node {
    Has<CurrentUserComponent> User;
    Has<PrimaryBalanceComponent> Balance;
  };
  struct SecondaryNode : Node {
    Has<CurrentUserComponent> User;
    Has<SecondaryBalanceComponent> Balance;
  };
  struct PrimaryViewNode : Node {
    Has<PrimaryCounterView> View;
  };
  struct SecondaryViewNode : Node {
    Has<SecondaryCounterView> View;
  };
  struct SteppedNode : Node {
    Has<SteppedCounterText> View;
  };

  CounterSyncSystem() {
    On<&CounterSyncSystem::ShowPrimary>();
    On<&CounterSyncSystem::FollowPrimary<ComponentAddedEvent>>();
    On<&CounterSyncSystem::FollowPrimary<BalanceChangedEvent>>();
    On<&CounterSyncSystem::ShowSecondary>();
    On<&CounterSyncSystem::FollowSecondary<ComponentAddedEvent>>();
    On<&CounterSyncSystem::FollowSecondary<BalanceChangedEvent>>();
    On<&CounterSyncSystem::ShowStepped>();
    On<&CounterSyncSystem::FillStepped>();
    On<&CounterSyncSystem::FollowStepped>();
  }

  void ShowPrimary(ComponentAddedEvent&, PrimaryViewNode& view, All<Optional<PrimaryNode>> user) {
    if (user) view.View->Show(user->Balance->Amount);
  }
  template <class E>
  void FollowPrimary(E&, PrimaryNode& user, All<NodeList<PrimaryViewNode>> views) {
    for (auto& view : views) view.View->Show(user.Balance->Amount);
  }
  void ShowSecondary(ComponentAddedEvent&, SecondaryViewNode& view, All<Optional<SecondaryNode>> user) {
    if (user) view.View->Show(user->Balance->Amount);
  }
  template <class E>
  void FollowSecondary(E&, SecondaryNode& user, All<NodeList<SecondaryViewNode>> views) {
    for (auto& view : views) view.View->Show(user.Balance->Amount);
  }
  void ShowStepped(ComponentAddedEvent&, SteppedNode& view, All<Optional<PrimaryNode>> user) {
    if (user) view.View->SetImmediate(user->Balance->Amount);
  }
  void FillStepped(ComponentAddedEvent&, PrimaryNode& user, Each<All<SteppedNode>> view) {
    view->View->SetImmediate(user.Balance->Amount);
  }
  void FollowStepped(BalanceChangedEvent&, PrimaryNode& user, All<NodeList<SteppedNode>> views) {
    for (auto& view : views) view.View->AnimateTo(user.Balance->Amount);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CounterSyncSystem);

}  // namespace

void BalanceCounterView::Show(std::int64_t balance) { Counter->AnimateTo(balance - Reserved); }

}  // namespace game
