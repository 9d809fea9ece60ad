/*
 * Fills the screen of one hull or weapon with lists of items that go with it, and offers actions
 * on the selected one. Show takes the hull or weapon, FindItems gathers four lists for it, and
 * OpenTab picks one of them through a pointer to member, shownList. ShowList then has Refresh fill
 * the view, either at once or from an animation of the list panel. Selected is shared by the list
 * callbacks, the button actions and UpdateButtons, which also runs in Update. The functions at the
 * end build the objects and connect the buttons to these methods.
 */
#include "menus/garage/item_tab_screen.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "menus/containers/container_rows.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/garage/item_details_panel.h"
#include "menus/garage/item_screen_navigator.h"
#include "menus/items/item_marks.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_ui.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "platform/animation/animator.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/buttons/button_look.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/answer_wait.h"
#include "ui/layout/sideways_slide.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"

namespace game {

namespace {

// Takes the list by value, so filtering and sorting leave the caller's list, such as the Children
// of an item, as it was.
ItemList Listable(ItemList items) {
  std::erase_if(items, [](auto& item) { return !ItemTabScreen::IsListable(*item); });
  ItemViewModel::Sort(items);
  return items;
}

// Collects the items whose market entity has the Marker component. An item without a market entity
// is dropped before Market() is called on it.
template <class Marker>
ItemList ItemsWith(const ItemModelProvider& models) {
  ItemList items = models.ViewModels.Values();
  std::erase_if(items,
                [](auto& item) { return !item->MarketEntity() || !item->Market().template HasComponentOf<Marker>(); });
  return items;
}

// Returns null both for an item that is not a LinkedItemViewModel and for a linked one without a
// parent, so callers check the result or compare it with a known item.
std::shared_ptr<ItemViewModel> ParentOf(const ItemViewModel& item) {
  auto* linked = dynamic_cast<const LinkedItemViewModel*>(&item);
  return linked ? linked->Parent() : nullptr;
}

/// On the panel with the list. The panel's animation calls RefreshShownList.
struct ItemListRefresher : Behaviour {
  void RefreshShownList() { GetComponentInParent<ItemTabScreen>()->Refresh(); }
};

// A marked item beats one that is flagged as owned, and among equals the last in the list wins
// because the loop does not stop early. With A flagged, B marked and C marked, the result is C.
// Without any match it is null, and nothing gets selected.
std::shared_ptr<ItemViewModel> InitialSelection(const ItemList& list) {
  std::shared_ptr<ItemViewModel> marked, mounted;
  for (auto& item : list) {
    if (item->HasMarkerEither()) marked = item;
    if (item->IsFlaggedOwned()) mounted = item;
  }
  return marked ? marked : mounted;
}

// Does nothing if no CursorVisibility is found.
void SlideCamera(float x) {
  if (auto slider = Object::FindObjectOfType<CursorVisibility>()) slider->StartTimer(x);
}

}  // namespace

// Starts with Clear, which resets shownList. Without that, ShowList would take the same tab of
// another item for the list already shown and return without filling it. FindItems has to run
// before OpenTab, because opening with true reads the lists immediately.
void ItemTabScreen::Show(const std::shared_ptr<ItemViewModel>& item, int tab) {
  Clear();
  // The cast gives null for a null item as well as for one of another type, and both end in the
  // exception below.
  Item = std::dynamic_pointer_cast<ItemModelAccessors>(item);
  if (!Item) ThrowNullReference("hull or weapon");
  const bool isWeapon = Item->KindIndex == ItemModelAccessors::Weapon;
  ItemUi::SetCapitals(TitleText, Item->Name());
  KindZeroObjectA->SetActive(isWeapon);
  KindZeroObjectB->SetActive(isWeapon);
  OtherKindObject->SetActive(!isWeapon);
  FindItems();
  OpenTab(tab, true);
}

// Needs Item to be set. MarketList is filled for weapons; for a hull it stays empty, as Clear left
// it.
void ItemTabScreen::FindItems() {
  const bool isWeapon = Item->KindIndex == ItemModelAccessors::Weapon;
  RelatedList = Listable(Item->Children);
  ServiceList = Listable(isWeapon ? ItemService->ItemSetB2() : ItemService->ItemSetB1());
  FixedTypeList = Listable(ItemsWith<ExtraKindMarker>(*ItemService));
  if (isWeapon) {
    MarketList = Listable(ItemsWith<CategoryMarker4>(*ItemService));
    // Compares pointers, not ids: ammunition stays if its parent is the very object held in Item.
    // Ammunition without a parent goes too, since Item is not null here.
    std::erase_if(MarketList, [&](auto& ammunition) { return ParentOf(*ammunition) != Item; });
  }
}

// Turns the requested tab into one that suits the kind of Item, then shows its list and reports a
// screen code.
void ItemTabScreen::OpenTab(int tab, bool atOnce) {
  const bool isWeapon = Item->KindIndex == ItemModelAccessors::Weapon;
  // Callers may ask for either paint tab and get the one for this kind, so a hull opened with
  // WeaponPaints shows HullPaints.
  if (tab == ItemTab::HullPaints || tab == ItemTab::WeaponPaints)
    tab = isWeapon ? ItemTab::WeaponPaints : ItemTab::HullPaints;
  if (tab == ItemTab::Ammunition && !isWeapon) tab = ItemTab::Skins;
  // The tab number is the index of the row, so the rows must keep the order of the ItemTab values.
  // The two paint rows share ServiceList and differ in the code, 5 or 7.
  const std::pair<ItemList ItemTabScreen::*, int> tabs[] = {{&ItemTabScreen::RelatedList, isWeapon ? 6 : 4},
                                                            {&ItemTabScreen::ServiceList, 5},
                                                            {&ItemTabScreen::ServiceList, 7},
                                                            {&ItemTabScreen::FixedTypeList, 11},
                                                            {&ItemTabScreen::MarketList, 10}};
  const auto [list, screenCode] = At(tabs, tab);
  ShowList(list, atOnce);
  Tab = tab;
  RefreshTabButtons();
  ScreenStateManager::SendScreenEvent(screenCode);
}

void ItemTabScreen::ShowList(ItemList ItemTabScreen::* list, bool atOnce) {
  // Stores the new list and compares the old one in one step. Asking again for the list on display
  // keeps its rows and selection.
  if (std::exchange(shownList, list) == list) return;
  if (atOnce) Refresh();
  // When atOnce is false, the rows change when this animation calls RefreshShownList, 0.1 into the
  // Change state.
  if (ListPanel->ActiveInHierarchy()) ListPanel->GetComponent<Animator>()->SetTrigger(ChangeTrigger);
}

void ItemTabScreen::Refresh() {
  // The animation can call this after Clear, when there is no list to show.
  if (!shownList) return;
  ListView->Clear();
  // Forgetting the selection makes RefreshInPlace choose the initial one for the new list.
  Selected = nullptr;
  RefreshInPlace();
}

// Rebuilds the rows but keeps the selection as long as the selected item is still in the list.
void ItemTabScreen::RefreshInPlace() {
  if (!shownList) return;
  const ItemList& list = this->*shownList;
  FixedTabObject->SetActive(shownList == &ItemTabScreen::FixedTypeList);
  EmptyNote->SetActive(list.empty());
  // A null Selected is not found either, so this line covers both a fresh list and a selected item
  // that has gone.
  if (std::ranges::find(list, Selected) == list.end()) Selected = InitialSelection(list);
  UpdateButtons();
  ListView->ReplaceAll(list, Selected ? Boxed(Selected) : Boxed());
}

// Removes the item from all four lists, since it may be in more than one, and redraws if something
// was removed while the panel is active. If the item was selected, RefreshInPlace picks another.
void ItemTabScreen::Drop(const std::shared_ptr<ItemViewModel>& item) {
  std::size_t dropped = 0;
  for (ItemList* list : {&RelatedList, &ServiceList, &FixedTypeList, &MarketList}) dropped += std::erase(*list, item);
  if (dropped > 0 && ListPanel->ActiveInHierarchy()) RefreshInPlace();
}

// Sets a flag for Update when the item is in none of the lists. An item already listed causes no
// rebuild.
void ItemTabScreen::Follow(const std::shared_ptr<ItemViewModel>& item) {
  const ItemList* lists[] = {&RelatedList, &ServiceList, &FixedTypeList, &MarketList};
  if (std::ranges::none_of(lists, [&](const ItemList* list) { return std::ranges::count(*list, item) > 0; }))
    isOutdated = true;
}

/// Updates the lists one frame after a new item, because the item gets its components one by one.
void ItemTabScreen::Update() {
  // The flag is cleared even without an Item, so a request that arrives while the screen is empty
  // is not carried over to the next Show.
  if (std::exchange(isOutdated, false) && Item) {
    FindItems();
    RefreshInPlace();
  }
  UpdateButtons();
}

// Treats child i of the row as tab i, so BuildTabs must add the buttons in the order of the
// ItemTab values. The button of the open tab cannot be clicked.
void ItemTabScreen::RefreshTabButtons() {
  for (int i = 0; i < TabButtons->ChildCount(); ++i) {
    const auto button = TabButtons->GetChild(i)->GetComponent<Selectable>();
    button->SetInteractable(i != Tab);
    ControlLook::SetChosen(*button, i == Tab);
  }
  ItemScreenNavigator::Find()->SetSelectedIndex(Tab);
}

// Derives the visible actions from Selected alone, and hides them all when it is null. For an
// unowned item with a primary price of 0 and a secondary price of 300, only the secondary buy
// button shows of the two. An item with neither price gets the offer button if it is always
// listed.
void ItemTabScreen::UpdateButtons() {
  const bool isOwned = Selected && Selected->OwnedItem, isForSale = Selected && !isOwned;
  const int primary = isForSale ? Selected->PrimaryPrice() : 0, secondary = isForSale ? Selected->SecondaryPrice() : 0;
  PrimaryBuyButton->SetActive(primary > 0);
  SecondaryBuyButton->SetActive(secondary > 0);
  OwnedActionButton->SetActive(isOwned && !Selected->IsFlaggedOwned() && !Selected->IsCountable());
  OfferButton->SetActive(isForSale && primary <= 0 && secondary <= 0 && Selected->IsAlwaysListed());
  if (OfferButton->ActiveSelf())
    OfferButton->GetComponent<Button>()->SetInteractable(ContainerLinks::SourceOf(Selected->Market()) != nullptr);
  const auto parent = Selected ? ParentOf(*Selected) : nullptr;
  ParentButton->SetActive(parent && parent->OwnedItem && parent->Market().IsAlive());
  // An active button implies that parent is not null, which makes the call to Name() valid.
  if (ParentButton->ActiveSelf())
    ParentButton->GetComponentInChildren<Text>(true)->SetContent(FormatText(ParentKey.Text(), parent->Name()));
  if (!isForSale) return;
  PrimaryPriceLabel->Set(Selected->PrimaryFullPrice(), primary);
  SecondaryPriceLabel->Set(Selected->SecondaryFullPrice(), secondary);
}

// An empty option, or one holding another type, clears the selection.
void ItemTabScreen::OnOptionChosen(const Boxed& option) {
  Selected = option.Is<std::shared_ptr<ItemViewModel>>() ? option.As<std::shared_ptr<ItemViewModel>>() : nullptr;
  UpdateButtons();
}

void ItemTabScreen::OnOptionClicked(const Boxed& option) {
  OnOptionChosen(option);
  if (Selected) Selected->IsFlaggedOwnedOrByService();
}

ItemViewModel& ItemTabScreen::SelectedItem() const {
  if (!Selected) ThrowNullReference("selected item");
  return *Selected;
}

void ItemTabScreen::BuyPrimary() { ItemPurchaseDialog::Find()->Show(Selected, {}); }
void ItemTabScreen::BuySecondary() {
  ItemPurchaseDialog::Find()->ShowWithPrice(Selected, {}, SelectedItem().SecondaryPrice());
}
// Sends the event to the entity of the owned item, so the selection must be owned; UpdateButtons
// shows this button just for such items.
void ItemTabScreen::UseSelected() {
  AnswerWait::DuringClick([this] { EventDispatch::ScheduleNew<MountItemEvent>(&SelectedItem().Owned()); });
}
void ItemTabScreen::OpenLinkedScreen() { ContainerLinks::OpenSourceOf(SelectedItem().Market()); }

void ItemTabScreen::OpenParentList() {
  // The local pointer keeps the parent alive even if switching lists below resets Selected.
  auto parent = std::dynamic_pointer_cast<ItemModelAccessors>(ParentOf(SelectedItem()));
  if (!parent) ThrowNullReference("parent of an item");
  parent->QueryServiceForItem();
  const bool isHull = parent->KindIndex == ItemModelAccessors::Hull;
  Ref<ItemScreenNavigator> navigator = ItemScreenNavigator::Find();
  isHull ? navigator->ShowFirstList() : navigator->ShowSecondList();
  const Ref<ItemCarouselScreen> items = ItemCarouselScreen::Instance();
  isHull ? items->OpenItemEntryA(parent) : items->OpenItemEntryB(parent);
}

// Leaves Tab and OnClosed alone; OpenTab sets the former, and OnDisable uses up the latter.
void ItemTabScreen::Clear() {
  Item = nullptr;
  isOutdated = false;
  RelatedList = ServiceList = FixedTypeList = MarketList = {};
  shownList = nullptr;
  Selected = nullptr;
  FixedTabObject->SetActive(false);
}

void ItemTabScreen::OnDisable() {
  if (ListView) ListView->Clear();  // otherwise old rows would select the previous item when the screen opens again
  // Takes the callback out before calling it, so it runs at most once, and a new one set during
  // the call is kept.
  auto closed = std::exchange(OnClosed, nullptr);
  // Without a ScreenStateManager the callback is dropped uncalled.
  if (!closed || !ScreenStateManager::Instance()) return;
  closed();
  SlideCamera(CursorDelay);
}

void ItemTabScreen::ShowCursorNow() { SlideCamera(0); }

namespace {

// The column stacks the buttons in the order they are added here, and UpdateButtons later hides
// those that do not apply.
void BuildActions(GameObject& column, const Ref<ItemTabScreen>& screen) {
  constexpr float main = 72, others = 56;
  const auto add = [&](std::string_view name, std::string_view key, void (ItemTabScreen::*action)(), float height) {
    const Ref<Button> button = Ui::Action(column, name, key, screen, action);
    ItemUi::SetHeight(*button->GetGameObject(), height);
    return button;
  };
  const auto rows = column.GetComponent<VerticalLayoutGroup>();
  // Keeps the heights of 72 and 56 instead of stretching the buttons, while the alignment gathers
  // the visible ones at the bottom.
  rows->SetChildForceExpandHeight(false);
  rows->SetChildAlignment(TextAnchor::LowerCenter);
  screen->ParentButton =
      ButtonLook::WithIcon(add("Parent", {}, &ItemTabScreen::OpenParentList, others), "next")->GetGameObject();
  const Ref<Button> gems = add("Secondary", "items.containers.buy", &ItemTabScreen::BuySecondary, others);
  const Ref<Button> coins = Ui::MakeMain(add("Primary", "items.containers.buy", &ItemTabScreen::BuyPrimary, main));
  screen->SecondaryPriceLabel = ItemUi::AddPrice(gems, true);
  screen->PrimaryPriceLabel = ItemUi::AddPrice(coins, false);
  screen->SecondaryBuyButton = gems->GetGameObject();
  screen->PrimaryBuyButton = coins->GetGameObject();
  screen->OfferButton = add("Offer", "items.cards.claim", &ItemTabScreen::OpenLinkedScreen, others)->GetGameObject();
  screen->OwnedActionButton =
      Ui::MakeMain(add("Mount", "items.mount", &ItemTabScreen::UseSelected, main))->GetGameObject();
}

void BuildTabs(GameObject& row, const Ref<ItemTabScreen>& screen) {
  ItemUi::SetHeight(row, ButtonLook::TabHeight);
  const auto layout = row.GetComponent<HorizontalLayoutGroup>();
  layout->SetChildForceExpandWidth(false);
  layout->SetSpacing(0);
  auto add = [&](std::string_view name, std::string_view key, int tab) {
    // Passing false as atOnce lets a click change the rows through the animation.
    return ButtonLook::Tab(Ui::Action(row, name, key, screen, &ItemTabScreen::OpenTab, tab, false))->GetGameObject();
  };
  add("Skins", "items.tab.skins", ItemTab::Skins);
  screen->OtherKindObject = add("HullPaints", "items.tab.paints", ItemTab::HullPaints);
  screen->KindZeroObjectA = add("WeaponPaints", "items.tab.paints", ItemTab::WeaponPaints);
  add("Sprays", "items.tab.sprays", ItemTab::Sprays);
  screen->KindZeroObjectB = add("Ammunition", "items.category.ammunition", ItemTab::Ammunition);
}

void BuildCollection(GameObject& row) {
  ItemUi::SetHeight(row, 40);
  Ui::OwnEntity(row);
  const auto progress = row.AddComponent<MarketProgressIndicator>();
  progress->Caption = Ui::Label(row, "Caption");
  progress->Caption->SetColor(UiSurface::QuietText);
  progress->CaptionKey = {"items.paints_collected"};
  progress->Bar = FillBar::AddThinBar(row, "Bar");
  // Colors the image on the bar's parent, not the bar itself.
  progress->Bar->GetTransform()->Parent()->GetComponent<Image>()->SetColor(UiSurface::Raised);
}

}  // namespace

Ref<ItemTabScreen> BuildItemTabScreen(GameObject& object) {
  auto screen = object.AddComponent<ItemTabScreen>();
  UiArea rest = UiArea().Inset(Gap::Edge, Gap::Groups);
  GameObject& side = *ItemUi::Side(object, "Side", false);
  // Each cut takes its part out of rest, so the actions column below is cut from what the side
  // panel leaves.
  rest.CutLeft(560).Place(side);
  screen->TitleText = Ui::Title(side, "Title");
  screen->TabButtons = Ui::Row(side, "Lists", [&](GameObject& row) { BuildTabs(row, screen); })->GetTransform();
  Ui::Row(side, "Collection", &BuildCollection);
  const Ref<Text> hint = Ui::HiddenLabel(side, "SprayHint", "items.spray_hint");
  hint->SetColor(UiSurface::QuietText);
  screen->FixedTabObject = hint->GetGameObject();
  screen->ListPanel = Ui::Child(side, "List", [&](GameObject& panel) {
    panel.AddComponent<LayoutElement>()->SetFlexibleHeight(1);
    Controller& clips = panel.AddComponent<Animator>()->Controller;
    clips.State("Rest");
    clips.State("Change", 0.2f)
        .On(ItemTabScreen::ChangeTrigger)
        .At(0.1f, &ItemListRefresher::RefreshShownList)
        .Then("Rest");
    // Sits on the same object as the Animator, whose Change state calls its method.
    panel.AddComponent<ItemListRefresher>();
    Ui::Child(panel, "Rows",
              [&](GameObject& rows) { screen->ListView = ItemUi::List(rows, ItemDetailsPanelPrefab()); });
    const Ref<Text> empty = Ui::HiddenLabel(panel, "Empty", "items.none");
    empty->SetAlignment(TextAnchor::MiddleCenter);
    screen->EmptyNote = empty->GetGameObject();
  });
  Ui::Column(object, "Actions", [&](GameObject& column) {
    rest.CutRight(ItemUi::SideWidth).CutBottom(240).Place(column);
    BuildActions(column, screen);
  });
  return screen;
}

}  // namespace game
