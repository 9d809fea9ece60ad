/*
 * Switches one area of the menu between the looks and the upgrades of the mounted hull or weapon.
 * A request stores the wanted item and fires a trigger on the animator; when the short animation
 * state ends, FinishListTransition or FinishUpgradeTransition activates the wanted screen.
 * NavigatorItemsSystem passes in the mounted items, and Navigate does nothing for a side that has
 * none. The builder at the end creates the tabs, the animation states and both screens.
 */
#include "menus/garage/item_screen_navigator.h"

#include "framework/engine/event_dispatch.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/garage/item_slot_screen.h"
#include "menus/garage/item_tab_screen.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/tab_bar.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "menus/upgrades/stats/stat_display_mode.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/buttons/tab_buttons.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

Ref<ItemScreenNavigator> ItemScreenNavigator::Find() {
  return ScreenStateManager::Instance()->GetComponentInChildren<ItemScreenNavigator>(true);
}

// Mode is 0 for the hull and 1 for the weapon. Current is set before the events go out, so a
// listener that reads it finds the new item.
void ItemScreenNavigator::ShowList(const std::shared_ptr<ItemViewModel>& item, std::uint8_t mode) {
  Current = item;
  ItemListModeEvent shown;
  shown.Mode = mode;
  EventDispatch::Schedule(shown);
  ScreenStateManager::SendScreenEvent(ItemScreenEventCode);
}

void ItemScreenNavigator::Navigate(bool second, bool withTabs, int index) {
  if (!(second ? SecondItem : FirstItem)) return;  // no hull or weapon is mounted
  // Use the index only for the first opening. When the player comes back, the last tab is shown.
  auto open = [self = Ref<ItemScreenNavigator>(this), second, withTabs, index]() mutable {
    // The exchange leaves -1 in the stored lambda. For example, NavigateWithValueB(3) passes 3 on
    // the first opening and -1 on the next one; SetSelectedIndex ignores -1, and the list opens
    // with the SelectedIndex of that time. The lambda must be mutable for this.
    self->OpenEntry(second, withTabs, std::exchange(index, -1));
  };
  ScreenStateManager::Instance()->Navigate({.Key = std::string(withTabs ? ItemEntryKey : ItemEntryKeyNoTabs),
                                            .OnOpen = open,
                                            .OnLeave = &ItemTabScreen::ShowCursorNow},
                                           true);
}

// Runs at each opening of the screen, also when the player comes back to it. The tab bar is active
// while its tabs are set up, and is hidden at the end if the caller wants no tabs.
void ItemScreenNavigator::OpenEntry(bool second, bool withTabs, int index) {
  ScreenStateManager::Instance()->GoToState2();
  UiExt::SetActive(Tabs, true);
  // Must come before ShowItemList, which is given SelectedIndex below.
  SetSelectedIndex(index);
  Ref<ItemScreenNavigator> self(this);
  // The actions read FirstItem and SecondItem when the player presses a tab, so they use an item
  // that was mounted after the screen opened.
  Tabs->FirstAction = [self] { self->TurnTo(self->FirstItem, &ItemScreenNavigator::OpenFirstEntry); };
  Tabs->SecondAction = [self] { self->TurnTo(self->SecondItem, &ItemScreenNavigator::OpenSecondEntry); };
  Tabs->ActivateFourth();
  second ? Tabs->ActivateSecond() : Tabs->ActivateFirst();
  ShowItemList(second ? SecondItem : FirstItem, SelectedIndex);
  UiExt::SetActive(Tabs, withTabs);
}

// With the upgrades open, a press on the hull or weapon tab changes the item on the upgrade
// screen. If nothing is mounted there, ShowUpgrade returns and the old item stays.
void ItemScreenNavigator::TurnTo(const std::shared_ptr<ItemViewModel>& item, void (ItemScreenNavigator::*openList)()) {
  wantsUpgrades ? ShowUpgrade(item) : (this->*openList)();
}

void ItemScreenNavigator::SetSelectedIndex(int index) {
  if (index < 0) return;
  SelectedIndex = index;
  // The index is captured by value, so the action restores this tab even if SelectedIndex has
  // changed in the meantime.
  ScreenStateManager::Instance()->SetReturnAction(
      [self = Ref<ItemScreenNavigator>(this), index] { self->SelectedIndex = index; });
}

/// Sets the mounted hull or weapon. The server can change it while the upgrade screen shows the previous item.
void ItemScreenNavigator::SetMounted(bool second, const std::shared_ptr<ItemModelAccessors>& item) {
  const auto before = std::exchange(second ? SecondItem : FirstItem, item);
  // On the first mount there is no previous item that a screen could still show.
  if (!before || before == item) return;
  // IsOnSecond compares Current with SecondItem. If Current kept the old weapon, ShowCurrentList
  // and OpenCurrentEntry would turn to the hull.
  if (Current == before) Current = item;
  // A hidden upgrade screen needs no change here, because ShowUpgrade gives it an item before it
  // appears.
  if (UpgradeScreen->Item == before && UpgradeScreen->GetGameObject()->ActiveInHierarchy())
    UpgradeScreen->SetItem(item);
}

// The screens close before the item is dropped from the list. The pointers are cleared last; once
// FirstItem or SecondItem is null, Navigate refuses to open that side until another item is
// mounted.
void ItemScreenNavigator::Drop(const std::shared_ptr<ItemViewModel>& item) {
  if (UpgradeScreen->Item == item || ListScreen->Item == item) HideScreens();
  ListScreen->Drop(item);
  for (auto* kept : {&FirstItem, &SecondItem, &Current}) {
    if (*kept == item) *kept = nullptr;
  }
}

// The trigger of a hidden navigator is kept for OnEnable. There is room for one: if List and then
// Upgrade are requested while it is hidden, only Upgrade is sent.
void ItemScreenNavigator::Fire(std::string_view trigger) {
  if (GetGameObject()->ActiveInHierarchy()) return GetComponent<Animator>()->SetTrigger(trigger);
  PendingTrigger = trigger;
}

void ItemScreenNavigator::OnEnable() {
  HideScreens();  // the animation then shows the requested screen
  // The exchange empties PendingTrigger, so that a later activation does not repeat an old
  // request.
  if (!PendingTrigger.empty()) GetComponent<Animator>()->SetTrigger(std::exchange(PendingTrigger, {}));
}

// The item is not shown at once. OnClosed holds the request, and RefreshList switches the list off
// and on to carry it out. A hidden list is refreshed by FinishListTransition at the end of the
// animation, a visible one by RefreshListWhenSettled.
void ItemScreenNavigator::ShowItemList(const std::shared_ptr<ItemViewModel>& item, int index) {
  Current = item;
  wantsUpgrades = false;
  Fire(ListTrigger);
  ListScreen->OnClosed = [screen = ListScreen, item, index] {
    // The list is also disabled when the player opens another screen. That screen must not change.
    if (item && ScreenStateManager::Instance()->State() == ScreenState::ItemTabs) screen->Show(item, index);
  };
  // A wait that belongs to an earlier request is stopped, so that two waits do not run side by
  // side.
  StopCoroutine(std::exchange(waitRoutine, {}));
  if (ListScreen->GetGameObject()->ActiveInHierarchy()) waitRoutine = StartCoroutine(RefreshListWhenSettled());
}

// Waits until the animator has left the SettleState, then refreshes a list that was already
// visible when it was requested.
Routine ItemScreenNavigator::RefreshListWhenSettled() {
  Ref<Animator> animator = GetComponent<Animator>();
  const int layer = animator->GetLayerIndex(SettleLayer);
  // The animator needs a frame to act on the trigger. Without this pause, the loop could see the
  // old state and end too early.
  co_await NextFrame();
  // The state lasts 0.1 s. The limit of one second keeps the list from waiting forever if the
  // animator does not leave the state, and unscaled time still runs while the game time is
  // stopped.
  const float deadline = Time::UnscaledTime() + 1;
  // The layer index is negative if the animator has no such layer; then there is nothing to wait
  // for.
  while (layer >= 0 && Time::UnscaledTime() < deadline &&
         (animator->GetCurrentAnimatorStateInfo(layer).IsName(SettleState) || animator->IsInTransition(layer))) {
    co_await NextFrame();
  }
  // The player may have left the list during the wait, and a refresh would switch it on again.
  if (ListScreen->GetGameObject()->ActiveInHierarchy()) RefreshList();
}

/// Refreshes the list once for each request. The end of the animation and the end of the wait both call this method, in
/// any order.
void ItemScreenNavigator::RefreshList() {
  // Without a stored request there is nothing to show, and switching the list off and on would be
  // wasted.
  if (!ListScreen->OnClosed) return;
  UiExt::SetActive(ListScreen, false);
  UiExt::SetActive(ListScreen, true);
}

void ItemScreenNavigator::FinishListTransition() {
  UiExt::SetActive(UpgradeScreen, false);
  UiExt::SetActive(ListScreen, true);
  // While the wait is still running, it does the refresh itself.
  if (waitRoutine.IsDone()) RefreshList();
}

// If the upgrade screen is already visible, it gets the new item at once and no animation runs.
// Otherwise the item is handed over in DeferredAction and the trigger leads to
// FinishUpgradeTransition. An item that is not an ItemModelAccessors reaches SetItem as null.
void ItemScreenNavigator::ShowUpgrade(const std::shared_ptr<ItemViewModel>& item) {
  if (!item) return;
  Current = item;
  // From now on TurnTo keeps the player on the upgrades, until ShowItemList resets the flag.
  wantsUpgrades = true;
  auto show = [screen = UpgradeScreen, part = std::dynamic_pointer_cast<ItemModelAccessors>(item)] {
    screen->SetItem(part);
  };
  if (UpgradeScreen->GetGameObject()->ActiveInHierarchy()) return show();
  UpgradeScreen->DeferredAction = show;
  Fire(UpgradeTrigger);
}

/// Shows the upgrade screen. Its controls and bars look right one frame after the screen was activated. Until then the
/// screen is outside the window.
void ItemScreenNavigator::FinishUpgradeTransition() {
  UpgradeScreen->GetComponent<RectTransform>()->SetAnchoredPosition({0, 10000});
  UiExt::SetActive(UpgradeScreen, true);
  InvokeAfter(0, &ItemScreenNavigator::RevealUpgrades);
}

void ItemScreenNavigator::RevealUpgrades() {
  if (!UpgradeScreen->GetGameObject()->ActiveInHierarchy()) return;  // the player has opened another screen
  UpgradeScreen->GetComponent<RectTransform>()->SetAnchoredPosition(Vector2::Zero);
  // The list is hidden only now, so it fills the window during the frame in which the upgrade
  // screen is still outside.
  UiExt::SetActive(ListScreen, false);
  ItemTabScreen::ShowCursorNow();
}

void ItemScreenNavigator::HideScreens() {
  UiExt::SetActive(ListScreen, false);
  UiExt::SetActive(UpgradeScreen, false);
  ItemTabScreen::ShowCursorNow();
}

// Runs when the view is enabled and after each change that NavigatorItemsSystem takes over. If the
// same entity is already attached, nothing happens; otherwise the old one is detached before the
// new one is attached. An item that the player does not own leaves the view without an entity.
void MountedItemView::Refresh() {
  const Ref<ItemCarouselScreen> items = ItemCarouselScreen::Instance();
  const std::shared_ptr<ItemViewModel> item = IsOfWeapon ? items->DefaultItemB : items->DefaultItemA;
  const std::shared_ptr<IEntity> shown = item ? item->OwnedItem : nullptr;
  const auto view = GetComponent<EntityBehaviour>();
  if (view->Entity == shown) return;
  view->DetachEntity();
  if (shown) view->AttachEntity(*shown);
}
void MountedItemView::OnDisable() { GetComponent<EntityBehaviour>()->DetachEntity(); }

namespace {

/// Tells the navigator and the menu which hull and weapon are mounted.
class NavigatorItemsSystem : public EntityLookup {
 public:
  // An owned item is mounted while it carries FlaggedMarker. When the marker is added, the item
  // begins to match this node and TakeItem runs.
  struct MountedNode : OwnedItemNode {
    Has<FlaggedMarker> Mounted;
  };
  using MenuNode = NodeWith<ScreenStateManager>;

  NavigatorItemsSystem() {
    OnLate<&NavigatorItemsSystem::TakeItem>();  // late, so that the item's model is up to date
    On<&NavigatorItemsSystem::TakeAllItems>();
    On<&NavigatorItemsSystem::DropItem>();
    // Late, so that the models are up to date.
    OnLate<&NavigatorItemsSystem::RefreshShown>();
    OnLate<&NavigatorItemsSystem::RefreshShownItem>();
    OnLate<&NavigatorItemsSystem::ListNew>();
  }

  void TakeItem(ComponentAddedEvent&, MountedNode& item, All<MenuNode> menu) { Take(item, *menu->Its); }
  // TakeItem needs the menu and the item's model. This method catches up on items that were
  // mounted before the menu appeared or before a model was ready, by taking all mounted items
  // again.
  void TakeAllItems(ComponentAddedEvent&, AnyOf<MenuNode, NodeWith<ItemModelReadyComponent>>, All<MenuNode> menu,
                    All<NodeList<MountedNode>> items) {
    for (MountedNode& item : items) Take(item, *menu->Its);
  }
  // The event can arrive before any of the three windows exists, so each is looked up and tested
  // separately.
  void DropItem(ItemWithdrawnEvent& withdrawn, Node&, All<MenuNode> menu) {
    const std::shared_ptr<ItemViewModel>& item = withdrawn.Item;
    if (FindIn(*menu->Its, dialog)) dialog->Drop(*item);
    if (auto carousel = ItemCarouselScreen::Instance()) carousel->Drop(item);
    if (FindIn(*menu->Its, navigator)) navigator->Drop(item);
  }

  /// Refreshes the carousel after a new level, or after a change between simple and detailed stats.
  void RefreshShown(AnyOf<LevelChangedEvent, StatDisplayModeResetEvent, StatDisplayModeToggleEvent>, Node& target) {
    if (ShownTile()) ScheduleEventOfTypeOnNode<ScreenHotkeyShowItemAgainEvent>(target);
  }
  /// Refreshes the carousel when the player gets or loses the item that it shows.
  void RefreshShownItem(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, OwnedItemNode& item) {
    const Ref<ItemTileView> tile = ShownTile();
    // The tile holds a model and the node an owned entity, so they are compared through the model
    // found by market ID.
    if (tile && Registry->Find(item.Link->MarketId) == tile->Item)
      ScheduleEventOfTypeOnNode<ScreenHotkeyShowItemAgainEvent>(item);
  }

  // Reacts both to a newly owned item and to a model that has just become ready. Models that are
  // not linked to a hull or weapon, such as the hulls themselves, fail the cast and are left out
  // of the list.
  void ListNew(ComponentAddedEvent&, AnyOf<OwnedItemNode, NodeWith<ItemModelReadyComponent>> item, All<MenuNode> menu) {
    const auto model = Registry->GetOrCreateFor(*item.Entity);
    if (dynamic_cast<LinkedItemViewModel*>(model.get()) && FindIn(*menu->Its, navigator))
      navigator->ListScreen->Follow(model);
  }

 private:
  /// Returns the tile of the item that the carousel shows, or null.
  static Ref<ItemTileView> ShownTile() {
    const Ref<ItemCarouselScreen> carousel = ItemCarouselScreen::Instance();
    return carousel ? carousel->CurrentView : nullptr;
  }

  /// Searches the menu only once, because signing out removes hundreds of items.
  template <class Window>
  static bool FindIn(ScreenStateManager& menu, Ref<Window>& window) {
    // After a failed search the reference stays empty, so the next call searches again.
    if (!window) window = menu.GetComponentInChildren<Window>(true);
    return static_cast<bool>(window);
  }

  // Hands a mounted item to the carousel, the navigator and the views. For a weapon, isHull is
  // false, so it becomes DefaultItemB and the navigator's SecondItem.
  void Take(MountedNode& item, ScreenStateManager& menu) {
    auto part = std::dynamic_pointer_cast<ItemModelAccessors>(Registry->Find(item.Link->MarketId));
    // The model is found by market ID and knows one owned entity. If that is not this entity, the
    // item is ignored.
    if (!part || part->OwnedItem.get() != item.Entity) return;
    const bool isHull = part->KindIndex == ItemModelAccessors::Hull;
    if (auto carousel = ItemCarouselScreen::Instance())
      (isHull ? carousel->DefaultItemA : carousel->DefaultItemB) = part;
    if (FindIn(menu, navigator)) navigator->SetMounted(!isHull, part);
    // Must come after the carousel was updated, because the views read its default items. Inactive
    // views are not found here; they refresh when they are enabled.
    for (auto& view : menu.GetComponentsInChildren<MountedItemView>()) view->Refresh();
  }

  static inline Injected<ItemModelProvider> Registry;

  Ref<ItemPurchaseDialog> dialog;
  Ref<ItemScreenNavigator> navigator;
};
INSTALL("MenuScreensInstaller.Install", 500, NavigatorItemsSystem);

// Each trigger starts a state of 0.1 s, which calls its Finish method at the end and then returns
// to Rest. RefreshListWhenSettled looks up the layer and the list state by name, so both places
// must use the same constants.
Controller NavigatorClips() {
  constexpr float seconds = 0.1f;
  Controller clips;
  clips.State("Base");
  clips.Layer(std::string(ItemScreenNavigator::SettleLayer));
  clips.State("Rest");
  clips.State(ItemScreenNavigator::SettleState, seconds)
      .On(ItemScreenNavigator::ListTrigger)
      .AtEnd(&ItemScreenNavigator::FinishListTransition)
      .Then("Rest");
  clips.State("ToUpgrade", seconds)
      .On(ItemScreenNavigator::UpgradeTrigger)
      .AtEnd(&ItemScreenNavigator::FinishUpgradeTransition)
      .Then("Rest");
  return clips;
}

Ref<GameObject> AddTab(GameObject& row, std::string_view name, std::string_view key) {
  Ref<Button> button = ButtonLook::Tab(Ui::AddButton(row, name, key));
  auto tab = button->GetGameObject()->AddComponent<TabButton>();
  tab->Indicator = Ui::Hidden(*button->GetGameObject(), "Indicator");
  // Without this, the layout would give the indicator a place of its own beside the button's text.
  tab->Indicator->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  button->OnClick.Wire(tab, &TabButton::Select);
  return button->GetGameObject();
}

Ref<GameObject> AddTabs(GameObject& bar, std::string_view name) {
  return Ui::Row(bar, name,
                 [](GameObject& row) { row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false); });
}

/// Builds the tabs: hull and weapon on the left, upgrades and looks on the right.
void BuildTabs(GameObject& bar, const Ref<ItemScreenNavigator>& navigator) {
  auto tabs = navigator->Tabs = bar.AddComponent<TabBar>();
  GameObject& parts = *AddTabs(bar, "Parts");
  tabs->FirstTab = AddTab(parts, "Hull", "items.category.hull");
  tabs->SecondTab = AddTab(parts, "Weapon", "items.category.weapon");
  // The flexible width takes all space that is left, which pushes the two groups of tabs to the
  // edges. ShowName of the slot screen finds the label through its SlotNameLabel and writes the
  // vehicle's name into it.
  Ui::OwnEntity(*Ui::Child(bar, "Vehicle", [](GameObject& vehicle) {
    vehicle.AddComponent<LayoutElement>()->SetFlexibleWidth(1);
    const auto name = vehicle.AddComponent<SlotNameLabel>()->Label = Ui::Label(vehicle, "Name");
    name->SetAlignment(TextAnchor::MiddleCenter);
    name->SetColor(UiSurface::QuietText);
  }));
  GameObject& views = *AddTabs(bar, "Views");
  tabs->ThirdTab = AddTab(views, "Upgrades", "items.upgrades");
  // These two tabs act on Current and are wired once. The hull and weapon tabs get their actions
  // in OpenEntry.
  tabs->ThirdTab->GetComponent<Button>()->OnClick.Wire(navigator, &ItemScreenNavigator::ShowCurrentUpgrade);
  tabs->FourthTab = AddTab(views, "Looks", "items.looks");
  tabs->FourthTab->GetComponent<Button>()->OnClick.Wire(navigator, &ItemScreenNavigator::OpenCurrentEntry);
}

}  // namespace

// Builds the navigator with its animator on the same object, which Fire and OnEnable rely on. The
// pages fill the area below the tab row.
Ref<ItemScreenNavigator> BuildItemScreenNavigator(GameObject& object) {
  auto navigator = object.AddComponent<ItemScreenNavigator>();
  object.AddComponent<Animator>()->Controller = NavigatorClips();
  BuildTabs(*ButtonLook::AddTabRow(object), navigator);
  UiArea rest;
  rest.CutTop(ButtonLook::TabHeight);
  GameObject& pages = rest.Add(object, "Pages");
  navigator->ListScreen = BuildItemTabScreen(*Ui::Hidden(pages, "Looks"));
  navigator->UpgradeScreen = game::UpgradeScreen::Build(pages);
  return navigator;
}

}  // namespace game
