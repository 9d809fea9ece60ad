/*
 * Runs an action some time after a FollowUpSwap appears, and switches pairs of objects to show the
 * progress. The start schedules a due event on the same node, and that event runs the action and
 * replaces the waiting object with the done one. Separately, a decide event compares the user's
 * balances with a threshold and leads to either a refusal on the node or a request.
 */
#include "extras/menus/rewards/follow_up_swap.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "model/user/user_components.h"

namespace game {
namespace {

class FollowUpSystem : public EntityLookup {
 public:
  static constexpr std::int64_t Threshold = 1;
  using SwapNode = NodeWith<FollowUpSwap>;

  FollowUpSystem() {
    On<&FollowUpSystem::StartFollowUp>();
    On<&FollowUpSystem::RunPending>();
    On<&FollowUpSystem::EndFollowUp>();
    On<&FollowUpSystem::DecideFollowUp>();
  }

  void StartFollowUp(ComponentAddedEvent&, SwapNode& swap) {
    Swap(swap.Its->First, swap.Its->Second);
    Swap(swap.Its->Done, swap.Its->Waiting);
    NewEventOfType<FollowUpDueEvent>().AttachNode(swap).ScheduleDelayed(swap.Its->Delay);
    FollowUpStartedEvent started;
    started.Id = swap.Its->SubjectId;
    ScheduleEventOnNode(started, swap);
  }

  void RunPending(FollowUpDueEvent&, SwapNode& node) {
    const Ref<FollowUpSwap> swap = *node.Its;
    // Calls a copy, so the function stays alive even if the action replaces the stored one.
    if (auto action = swap->Action) action();
    Swap(swap->Waiting, swap->Done);
  }

  // Waiting and Done stay as they are; the next start resets them.
  void EndFollowUp(ComponentRemovedEvent&, SwapNode& swap) { Swap(swap.Its->Second, swap.Its->First); }

  void DecideFollowUp(FollowUpDecideFollowUpEvent&, SwapNode& swap,
                      All<Optional<NodeWith<PrimaryBalanceComponent>>> first,
                      All<Optional<NodeWith<SecondaryBalanceComponent>>> second) {
    // One sufficient balance is enough: 0 and 3 give 3, which leads to a request, while 0 and 0
    // give 0 and a refusal. If either balance component is absent, the threshold itself is used,
    // and the request goes out.
    const std::int64_t larger = first && second ? std::max(first->Its->Amount, second->Its->Amount) : Threshold;
    if (larger < Threshold) return ScheduleEventOfTypeOnNode<FollowUpRefusedEvent>(swap);
    FollowUpRequestedEvent requested;
    requested.Id = swap.Its->SubjectId;
    EventDispatch::Schedule(requested);
  }

 private:
  // Hides before it shows, so an object passed as both ends up visible.
  static void Swap(const Ref<GameObject>& hidden, const Ref<GameObject>& shown) {
    if (hidden) hidden->SetActive(false);
    if (shown) shown->SetActive(true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, FollowUpSystem);

}  // namespace
}  // namespace game
