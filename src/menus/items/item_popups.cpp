/*
 * Runs two menu flows with popups and builds the objects they need. CountCheckScreen::Check
 * schedules a RemainingAnswer on an item; one handler fills in the free room, and a later one lets
 * the item proceed, reports that there is no room, or asks the player to confirm. Rewards are
 * shown when both the reward and the menu exist, and the popup's button closes it and requests the
 * rewards. BarMarker separately keeps a marker in place on a bar.
 */
#include "menus/items/item_popups.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/containers/container_contents.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_widgets.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/clips.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/entity_looks.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/number_labels.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/text_popup.h"

namespace game {

REGISTER(CountCapComponent);
REGISTER(CountUsedComponent);
REGISTER(RequiredCountComponent);
REGISTER(CountProceedEvent);
REGISTER(PendingRewardMarker);
REGISTER(RewardDataComponent);
REGISTER(RewardRequestEvent);

namespace {

/// Lets the player take an item only as far as he has room for it.
class CountCheckSystem : public EntityLookup {
 public:
  using ItemNode = NodeWith<RequiredCountComponent>;
  using ScreenNode = NodeWith<CountCheckScreen>;
  struct UserNode : NodeWith<CurrentUserComponent> {
    Has<CountCapComponent> Limit;
    Has<CountUsedComponent> Used;
  };

  CountCheckSystem() {
    On<&CountCheckSystem::AnswerRemaining>();
    // Late, because it reads the Value that AnswerRemaining writes for the same event.
    OnLate<&CountCheckSystem::CheckCount>();
    On<&CountCheckSystem::Proceed>();
  }

  void AnswerRemaining(RemainingAnswer& room, Node&, All<UserNode> user) {
    // Can be negative: a limit of 10 with 12 used gives -2, which CheckCount treats like zero.
    room.Value = user->Limit->Limit - user->Used->Used;
  }

  // With room for 3, an item with a Count of 2 proceeds at once, while a Count of 5 opens the
  // dialog with the number 3. With no room, the text popup appears and no item is stored.
  void CheckCount(RemainingAnswer& room, ItemNode& item, All<ScreenNode> node) {
    CountCheckScreen& screen = *node->Its;
    if (room.Value >= item.Its->Count) return ScheduleEventOfTypeOnNode<CountProceedEvent>(item);
    if (room.Value <= 0) return screen.GetComponentInChildren<LocalizedTextPopup>(true)->Show();
    // Kept for Proceed, because the dialog's button event does not carry the item.
    screen.Item = item.Entity->Share();
    screen.GetComponentInChildren<LocalizedCountLabel>(true)->SetCount(room.Value);
    screen.GetComponentInChildren<DialogPopup>(true)->Show();
  }

  // The CountCheckDialog node restricts this to the second button of this dialog, since other
  // dialogs use the same event type. The exchange clears Item, so the screen does not hold on to
  // the entity after the answer.
  void Proceed(DialogSecondButtonEvent&, NodeWith<CountCheckDialog>&, All<ScreenNode> screen) {
    EngineAccess::SendEventToBoundEntity<CountProceedEvent>(std::exchange(screen->Its->Item, nullptr));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CountCheckSystem);

/// Shows waiting rewards, and takes them when the player has seen them.
class RewardPopupSystem : public EntityLookup {
 public:
  using RewardNode = NodeWith<PendingRewardMarker>;
  using MenuNode = NodeWith<ScreenStateManager>;

  RewardPopupSystem() {
    On<&RewardPopupSystem::ShowReward>();
    OnLate<&RewardPopupSystem::ShowWaitingRewards>();  // once the menu has gone home
    On<&RewardPopupSystem::AttachEmptyText>();
    On<&RewardPopupSystem::CloseAllAndRequest>();
  }

  // Handles a reward that arrives while the menu exists; ShowWaitingRewards handles those that
  // were there before it.
  void ShowReward(ComponentAddedEvent&, RewardNode& reward, All<MenuNode> menu) { Show(reward, *menu); }
  void ShowWaitingRewards(ComponentAddedEvent&, MenuNode& menu, All<NodeList<RewardNode>> rewards) {
    for (RewardNode& reward : rewards) Show(reward, menu);
  }

  void AttachEmptyText(ComponentAddedEvent&, RewardNode& reward) {
    // A text that is already on the reward is kept.
    reward.Entity->AddComponentIfAbsent<TextComponent>();
  }

  // Sent by the "Take" button. The requests go to the reward entities, not to the popup's entity
  // that sent the event.
  void CloseAllAndRequest(RewardPopupCloseAllAndRequestEvent&, Node&, All<NodeList<RewardNode>> rewards) {
    for (auto& popup : Object::FindObjectsOfType<RewardPopup>()) popup->Close();
    for (RewardNode& reward : rewards) ScheduleEventOfTypeOnNode<RewardRequestEvent>(reward);
  }

 private:
  void Show(RewardNode& reward, MenuNode& menu) {
    auto* data = reward.Entity->TryGetComponentOf<RewardDataComponent>();
    // Without data or without the item's entity there is nothing to draw, so the reward is
    // requested at once, with no click from the player.
    if (!data || !HasEntity(data->ItemId)) return ScheduleEventOfTypeOnNode<RewardRequestEvent>(reward);
    Ref<RewardPopup> popup = menu.Its->GetComponentInChildren<RewardPopup>(true);
    // The popup is reused, so rows from an earlier showing must go before the new one is added.
    SceneObjectUtil::DestroyChildren(popup->Container);
    auto entry = Object::Instantiate(popup->EntryPrefab, popup->Container)->GetComponent<ItemNameRow>();
    const IEntity& item = GetEntityById(data->ItemId);
    entry->Icon->SetKey(item.GetComponentOf<ItemIconComponent>().Key);
    entry->NameText->SetContent(item.GetComponentOf<ItemTextComponent>().Name);
    entry->ShownObject->SetActive(true);
    popup->Show();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RewardPopupSystem);

}  // namespace

// Returns no result: the outcome is a CountProceedEvent on the item or one of the screen's popups.
void CountCheckScreen::Check(IEntity& item) { EventDispatch::ScheduleNew<RemainingAnswer>(&item); }

Ref<CountCheckScreen> CountCheckScreen::Build(GameObject& object) {
  Ui::OwnEntity(object);
  Ref<GameObject> noRoom = Instantiate(TextPopupPrefab(), object.GetTransform());
  Ui::Place(*noRoom, {0.5f, 0.5f}, {}, {600, 240});
  noRoom->AddComponent<VerticalLayoutGroup>();
  noRoom->AddComponent<LocalizedTextPopup>()->Key = {"items.counts.no_room"};
  Ui::Child(object, "LittleRoom", [](GameObject& popup) {
    MakePopup(popup)->Controller = PopupClips(&DialogPopup::FinishHide);
    // The dialog gets an entity of its own, on which CountCheckDialog lets Proceed recognise it.
    Ui::OwnEntity(popup);
    popup.AddComponent<CountCheckDialog>();
    auto dialog = popup.AddComponent<DialogPopup>();
    GameObject& body = ItemUi::PopupBody(popup);
    auto count = popup.AddComponent<LocalizedCountLabel>();
    count->Text = Ui::Label(body, "Text");
    count->FormatKey = {"items.counts.little_room"};
    dialog->FirstButton = Ui::AddButton(body, "Cancel", "items.purchase.cancel");
    dialog->SecondButton = Ui::AddButton(body, "Confirm", "items.confirm");
  });
  return object.AddComponent<CountCheckScreen>();
}

Ref<RewardPopup> RewardPopup::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  Ui::OwnEntity(object);
  auto popup = object.AddComponent<RewardPopup>();
  // Only a template: Show makes a copy of it in Container for the reward's item.
  popup->EntryPrefab = GameObject::Prefab("RewardedItem", [](GameObject& entry) {
    Ui::Fill(entry);
    ItemNameRow::Build(entry);
  });
  GameObject& body = ItemUi::PopupBody(object);
  popup->Container = Ui::Row(body, "Items")->GetTransform();
  EntityEvents::AddButton<RewardPopupCloseAllAndRequestEvent>(body, "Take", "items.take");
  return popup;
}

// Min and Max are in the units of the parent's width, not fractions: at a width of 200 and a
// Fraction of 0.25, x is 50, and the marker is visible if Min is below 50 and Max above it. At
// exactly Min or Max it is hidden.
void BarMarker::Update() {
  const float x = GetTransform()->Parent()->GetComponent<RectTransform>()->Rect().Width * Model->Fraction;
  Marker->SetActive(Min < x && x < Max);
  GetComponent<RectTransform>()->SetAnchoredPosition({x, 0});
}

}  // namespace game
