/*
 * Keeps the stepped counters equal to the current user's primary balance. A counter and the user
 * can appear in either order, so each has its own handler for that case; later changes are
 * animated.
 */
#include "extras/ui/numbers/stepped_counter.h"
#include "framework/system.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"

namespace game {
namespace {

/// Shows the player's coins on each SteppedCounterText.
class SteppedBalanceSystem : public EntityLookup {
 public:
  struct PrimaryNode : Node {
    Has<CurrentUserComponent> User;
    Has<PrimaryBalanceComponent> Balance;
  };
  struct SteppedNode : Node {
    Has<SteppedCounterText> View;
  };

  SteppedBalanceSystem() {
    On<&SteppedBalanceSystem::ShowStepped>();
    On<&SteppedBalanceSystem::FillStepped>();
    On<&SteppedBalanceSystem::FollowStepped>();
  }

  void ShowStepped(ComponentAddedEvent&, SteppedNode& view, All<Optional<PrimaryNode>> user) {
    // The user may not be there yet; FillStepped then sets the number later.
    if (user) view.View->SetImmediate(user->Balance->Amount);
  }
  void FillStepped(ComponentAddedEvent&, PrimaryNode& user, Each<All<SteppedNode>> view) {
    // Runs once for each counter that already exists when the user's balance appears.
    view->View->SetImmediate(user.Balance->Amount);
  }
  void FollowStepped(BalanceChangedEvent&, PrimaryNode& user, All<NodeList<SteppedNode>> views) {
    for (auto& view : views) view.View->AnimateTo(user.Balance->Amount);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, SteppedBalanceSystem);

}  // namespace
}  // namespace game
