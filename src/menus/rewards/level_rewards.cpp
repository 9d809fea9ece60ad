/*
 * Decides when the user sees the rewards of a new level, and sorts reward entities into kinds. An
 * opened menu, an added LevelRewardsComponent and a result that was closed or left all lead to
 * Show, which fills the popup and opens it. Closing the popup links to the screen of a gained
 * paint or container, then sends RewardsClosedEvent, whose handler removes the component. Until
 * that happens the component stays on the user, so a later trigger can show the same rewards
 * again.
 */
#include "menus/rewards/level_rewards.h"

#include "framework/system.h"
#include "menus/navigation/link_kind.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/results/result_pages.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/level_reward_list.h"
#include "menus/rewards/level_rewards_popup.h"
#include "menus/rewards/reward_popups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {

REGISTER(LevelRewardsComponent);
REGISTER(BoostRewardMarker);
REGISTER(HiddenRewardMarker);

// The category markers are tested before BoostRewardMarker, so an entity with both counts as a
// paint or container. Within CategoryMarker3, LinkRouteBComponent alone separates hull paint from
// weapon paint. What matches no marker is Plain.
LevelRewardKind LevelRewardItems::KindOf(const IEntity& reward) {
  if (reward.HasComponentOf<CategoryMarker3>()) {
    return reward.HasComponentOf<LinkRouteBComponent>() ? LevelRewardKind::HullPaint : LevelRewardKind::WeaponPaint;
  }
  if (reward.HasComponentOf<CategoryMarker5>()) return LevelRewardKind::Container;
  return reward.HasComponentOf<BoostRewardMarker>() ? LevelRewardKind::Boost : LevelRewardKind::Plain;
}

IEntity* LevelRewardItems::FindShown(EntityId item) {
  IEntity* reward = EntityLooks::Find(item);
  // Name and icon are both required, because the popup reads both components of a shown reward
  // without another check.
  const bool isItem =
      reward && reward->HasComponentOf<ItemTextComponent>() && reward->HasComponentOf<ItemIconComponent>();
  return isItem && !reward->HasComponentOf<HiddenRewardMarker>() ? reward : nullptr;
}

namespace {

struct LevelRewardsDueEvent : EcsEvent {};  // to the user

class LevelRewardsSystem : public EntityLookup {
 public:
  using RewardsNode = ReadyUserWith<LevelRewardsComponent>;
  struct FreeNode : RewardsNode {
    Lacks<ResultComponent> Result;  // the player sees the battle result first
  };
  struct PopupNode : Node {
    Has<LevelRewardsPopup> Popup;
  };
  struct MenuNode : Node {
    Has<ScreenStateManager> Manager;
  };

  LevelRewardsSystem() {
    On<&LevelRewardsSystem::OnMenu>();
    On<&LevelRewardsSystem::OnShowRewards>();
    OnLate<&LevelRewardsSystem::OnResultClosed>();  // late, so that the menu is already on the home screen
    On<&LevelRewardsSystem::OnResultLeft>();
    On<&LevelRewardsSystem::ShowDue>();
    On<&LevelRewardsSystem::OnCloseRewards>();
    On<&LevelRewardsSystem::Forget>();
  }

  /// Shows rewards when the menu opens, because the player can reach a level in a battle.
  void OnMenu(ComponentAddedEvent&, MenuNode&, All<FreeNode> user, PopupBackgrounds backgrounds) {
    Show(*user->Its, backgrounds);
  }
  void OnShowRewards(ComponentAddedEvent&, FreeNode& user, PopupBackgrounds backgrounds) {
    Show(*user.Its, backgrounds);
  }
  // Asks for RewardsNode and not FreeNode, so the match does not depend on whether the result is
  // already gone while its removal is handled.
  void OnResultClosed(ComponentRemovedEvent&, NodeWith<ResultComponent>&, Self<RewardsNode> user,
                      PopupBackgrounds backgrounds) {
    Show(*user->Its, backgrounds);
  }

  /// Shows rewards when the player leaves the result without closing it. Waits a frame, because the next battle may
  /// have closed the menu.
  void OnResultLeft(ComponentRemovedEvent&, NodeWith<StateCardWidget>&, All<RewardsNode> user) {
    NewEventOfType<LevelRewardsDueEvent>().AttachNode(*user).ScheduleDelayed(0);
  }
  // The menu is not used in the body. Asking for it ties the delayed event to a menu that still
  // exists after the wait.
  void ShowDue(LevelRewardsDueEvent&, RewardsNode& user, All<MenuNode>, PopupBackgrounds backgrounds) {
    Show(*user.Its, backgrounds);
  }

  /// Opens the screen of the first reward that has one.
  void OnCloseRewards(PopupClosedEvent&, PopupNode& closed, All<NodeList<RewardsNode>> users) {
    closed.Popup->Close();
    for (auto& reward : closed.Popup->ShownRewards) {
      const LevelRewardKind kind = LevelRewardItems::KindOf(*reward);
      // Relies on the order of LevelRewardKind, where both paints and Container come before Boost
      // and Plain. If a boost, a container and a paint were gained in that order, the boost is
      // skipped, the container's screen opens and the paint gets no link.
      if (kind > LevelRewardKind::Container) continue;
      OpenLinkEvent link;
      link.Kind = &LinkKind::Of(kind != LevelRewardKind::Container        ? LinkKind::Paint
                                : reward->HasComponentOf<VariantMarker>() ? LinkKind::VariantContainer
                                                                          : LinkKind::Container);
      link.Entity = reward;
      ScheduleEvent(link, *reward);
      break;
    }
    // Sent even if no reward has a screen, because Forget must still run. Otherwise the rewards
    // would come back with the next menu.
    for (auto& user : users) ScheduleEventOfTypeOnNode<RewardsClosedEvent>(user);
  }

  void Forget(RewardsClosedEvent&, RewardsNode& user) { user.Entity->RemoveComponentOf<LevelRewardsComponent>(); }

 private:
  static void Show(const LevelRewardsComponent& rewards, const PopupBackgrounds& backgrounds) {
    auto popup = Object::FindObjectOfType<LevelRewardsPopup>(true);
    // With CurrentLevel at 7, rewards of level 6 stop here, those of level 7 go on only while the
    // popup is closed, and those of level 8 also refill an open popup.
    if (!popup || rewards.Level < popup->LevelList->CurrentLevel) return;
    if (popup->IsOpen && rewards.Level == popup->LevelList->CurrentLevel) return;
    popup->LevelList->ClearRows();
    popup->ShowRewards(rewards.Gained);
    popup->LevelList->Fill(rewards.All, rewards.Level);
    popup->Show(AnimatorsOf(backgrounds));
    // Scrolling comes last, when the rows are filled in and the popup has been shown.
    popup->ScrollToCurrent();
    // Gives the back action the same CloseAndNotify that the popup's close button uses.
    BackOverride::Take(popup.Pointer(), &LevelRewardsPopup::CloseAndNotify);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, LevelRewardsSystem);

}  // namespace
}  // namespace game
