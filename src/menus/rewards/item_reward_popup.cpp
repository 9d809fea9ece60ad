/*
 * Presents pending rewards and reports them as collected. A reward reaches Show by one of two
 * paths: just after its marker is added, or when the menu appears while rewards are already
 * waiting. Show fills the popup or, if it has no item to display, sends RewardRequestEvent at
 * once. The button and the back action both send RewardPopupCloseAllAndRequestEvent, whose handler
 * closes the popups and sends the request for all pending rewards, not just the one on display.
 */
#include "menus/rewards/item_reward_popup.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/containers/container_contents.h"
#include "menus/items/item_ui.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_window.h"

namespace game {

REGISTER(PendingRewardMarker);
REGISTER(RewardDataComponent);
REGISTER(RewardRequestEvent);

namespace {

struct RewardDueEvent : EcsEvent {};  // to a reward, when all its components have arrived

/// Shows waiting rewards, and collects them when the player closes the popup.
class RewardPopupSystem : public EntityLookup {
 public:
  using RewardNode = NodeWith<PendingRewardMarker>;
  using MenuNode = NodeWith<ScreenStateManager>;

  RewardPopupSystem() {
    On<&RewardPopupSystem::AwaitData>();
    On<&RewardPopupSystem::ShowReward>();
    OnLate<&RewardPopupSystem::ShowWaitingRewards>();  // late, so that the menu is already on the home screen
    On<&RewardPopupSystem::AttachEmptyText>();
    On<&RewardPopupSystem::CloseAllAndRequest>();
  }

  void AwaitData(ComponentAddedEvent&, RewardNode& reward) {
    // The marker can be added before RewardDataComponent. If Show ran right here, it could find no
    // data and collect the reward without showing it, so a delay of 0 puts it off until the
    // current additions are done.
    NewEventOfType<RewardDueEvent>().AttachNode(reward).ScheduleDelayed(0);
  }
  void ShowReward(RewardDueEvent&, RewardNode& reward, All<MenuNode> menu) { Show(reward, *menu); }
  void ShowWaitingRewards(ComponentAddedEvent&, MenuNode& menu, All<NodeList<RewardNode>> rewards) {
    for (RewardNode& reward : rewards) Show(reward, menu);
  }

  void AttachEmptyText(ComponentAddedEvent&, RewardNode& reward) {
    reward.Entity->AddComponentIfAbsent<TextComponent>();
  }

  void CloseAllAndRequest(RewardPopupCloseAllAndRequestEvent&, Node&, All<NodeList<RewardNode>> rewards) {
    for (auto& popup : Object::FindObjectsOfType<RewardPopup>()) popup->Close();
    for (RewardNode& reward : rewards) ScheduleEventOfTypeOnNode<RewardRequestEvent>(reward);
  }

 private:
  void Show(RewardNode& reward, MenuNode& menu) {
    auto* data = reward.Entity->TryGetComponentOf<RewardDataComponent>();
    // Without data or a known item there is nothing to draw, so the reward is collected without a
    // popup instead of staying pending.
    if (!data || !HasEntity(data->ItemId)) return ScheduleEventOfTypeOnNode<RewardRequestEvent>(reward);
    Ref<RewardPopup> popup = menu.Its->GetComponentInChildren<RewardPopup>(true);
    // The container holds one entry at a time: the entry of an earlier call goes before the new
    // one is added.
    SceneObjectUtil::DestroyChildren(popup->Container);
    auto entry = Object::Instantiate(popup->EntryPrefab, popup->Container)->GetComponent<ItemNameRow>();
    const IEntity& item = GetEntityById(data->ItemId);
    entry->Icon->SetKey(PartOf<ItemIconComponent>(item).Key);
    entry->NameText->SetContent(PartOf<ItemTextComponent>(item).Name);
    entry->ShownObject->SetActive(true);
    popup->Show();
    // Back has to collect the rewards as the button does. Merely closing the popup would leave
    // them pending.
    BackOverride::Take(popup, [popup] { EntityEvents::SendToBoundEntity<RewardPopupCloseAllAndRequestEvent>(*popup); });
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RewardPopupSystem);

}  // namespace

Ref<RewardPopup> RewardPopup::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  Ui::OwnEntity(object);
  auto popup = object.AddComponent<RewardPopup>();
  // Show calls GetComponent on the new copy itself, so the ItemNameRow has to be on the root of
  // this prefab, not on a child.
  popup->EntryPrefab = GameObject::Prefab("RewardedItem", [](GameObject& entry) {
    Ui::Fill(entry);
    ItemNameRow::Build(entry);
  });
  GameObject& body = ItemUi::DialogBody(object, "Body");
  Ui::Title(body, "Title", "panelsReceived");
  GameObject& items = *Ui::Row(body, "Items");
  BoxLayout::KeepHeight(items, 160);
  popup->Container = items.GetTransform();
  Ui::MakeMain(EntityEvents::AddButton<RewardPopupCloseAllAndRequestEvent>(body, "Take", "items.take"));
  return popup;
}

}  // namespace game
