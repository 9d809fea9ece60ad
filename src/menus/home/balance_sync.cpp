// Keeps the balance counters of the menu equal to the player's balances.

#include "framework/system.h"
#include "menus/home/balance_counters.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"

namespace game {

// Waits before the first number, so the counter keeps its initial text for the first few seconds.
// The loop has no end of its own.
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

  CounterSyncSystem() {
    On<&CounterSyncSystem::ShowPrimary>();
    On<&CounterSyncSystem::FollowPrimary>();
    On<&CounterSyncSystem::ForgetPrimary>();
    On<&CounterSyncSystem::ShowSecondary>();
    On<&CounterSyncSystem::FollowSecondary>();
    On<&CounterSyncSystem::ForgetSecondary>();
  }

  // A view that appears before the user has a balance stays as it is; FollowPrimary fills it when
  // the balance is added.
  void ShowPrimary(ComponentAddedEvent&, PrimaryViewNode& view, All<Optional<PrimaryNode>> user) {
    if (user) ShowNew(*view.View, user->Balance->Amount, shownPrimary);
  }
  void FollowPrimary(AnyOf<ComponentAddedEvent, BalanceChangedEvent>, PrimaryNode& user,
                     All<NodeList<PrimaryViewNode>> views) {
    // The balance is remembered inside the loop, so it counts as shown only if a view exists. If
    // 500 was shown and the balance becomes 800 while no view is there, the next view counts from
    // 500 to 800.
    for (auto& view : views) view.View->Show(*(shownPrimary = user.Balance->Amount));
  }
  // Without this, the next user's counter would start from the balance of the former one.
  void ForgetPrimary(ComponentRemovedEvent&, PrimaryNode&) { shownPrimary.reset(); }
  void ShowSecondary(ComponentAddedEvent&, SecondaryViewNode& view, All<Optional<SecondaryNode>> user) {
    if (user) ShowNew(*view.View, user->Balance->Amount, shownSecondary);
  }
  void FollowSecondary(AnyOf<ComponentAddedEvent, BalanceChangedEvent>, SecondaryNode& user,
                       All<NodeList<SecondaryViewNode>> views) {
    for (auto& view : views) view.View->Show(*(shownSecondary = user.Balance->Amount));
  }
  void ForgetSecondary(ComponentRemovedEvent&, SecondaryNode&) { shownSecondary.reset(); }

 private:
  using Shown = std::optional<std::int64_t>;  // last balance that a counter showed, possibly in an earlier menu

  // Needs a remembered balance to count from; the first view after a reset goes straight to Show.
  static void ShowNew(BalanceCounterView& view, std::int64_t balance, Shown& shown) {
    shown ? view.ShowChange(*shown, balance) : view.Show(balance);
    shown = balance;
  }

  Shown shownPrimary, shownSecondary;
};
INSTALL("MenuScreensInstaller.Install", 500, CounterSyncSystem);

}  // namespace

void BalanceCounterView::Show(std::int64_t balance) { Counter->AnimateTo(balance - Reserved); }

void BalanceCounterView::ShowChange(std::int64_t former, std::int64_t balance) {
  const bool canCount = Counter->GetGameObject()->ActiveInHierarchy();
  // With 50 reserved, a change from 500 to 800 starts at 450 and runs to 750. A counter that is
  // not visible in the hierarchy is set to 750 at once.
  Counter->SetImmediate((canCount ? former : balance) - Reserved);
  Show(balance);
}

}  // namespace game
