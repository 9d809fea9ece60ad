/*
 * Lists hulls or weapons as tiles and shows the details of the selected one, with its prices or,
 * once it is owned, the buttons to mount and change it. Opening an entry stores the list and a
 * pending action; that action fills the selector, whose selection comes back through `ShowItem`
 * and becomes `CurrentView`. `ReselectEntity` carries the selection over a refill or a return to
 * the screen. While the screen runs, `Update` looks for new items and refreshes prices and mount
 * state. The functions at the end build the objects, and have to fill the screen's fields before
 * an item is shown.
 */
#include "menus/garage/item_carousel_screen.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "menus/garage/item_screen_navigator.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_ui.h"
#include "menus/items/snap_item_selector.h"
#include "menus/upgrades/stats/stat_display_mode.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "ui/building/box_layout.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/buttons/button_look.h"
#include "ui/gauges/moving_bars.h"
#include "ui/input/answer_wait.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/animated_float_text.h"
#include "ui/numbers/prices.h"
#include "ui/numbers/stat_value_label.h"

namespace game {

// The buttons for buying and mounting are missing here because they get their handlers when they
// are built.
void ItemCarouselScreen::Awake() {
  OpenButton->OnClick.AddListener(this, &ItemCarouselScreen::OpenByKind);
  KindOneButton->OnClick.AddListener(this, &ItemCarouselScreen::OpenSubScreen1);
  KindZeroButtonB->OnClick.AddListener(this, &ItemCarouselScreen::OpenSubScreen2);
  KindZeroButtonA->OnClick.AddListener(this, &ItemCarouselScreen::OpenSubScreen4);
}

Ref<ItemCarouselScreen> ItemCarouselScreen::Instance() { return Object::FindObjectOfType<ItemCarouselScreen>(true); }

void ItemCarouselScreen::OpenItemEntryA(std::shared_ptr<ItemViewModel> item) {
  OpenItemEntry("Hulls", ScreenCode::Hulls, std::move(item), &ItemModelProvider::ItemSetA1);
}
void ItemCarouselScreen::OpenItemEntryB(std::shared_ptr<ItemViewModel> item) {
  OpenItemEntry("Weapons", ScreenCode::Weapons, std::move(item), &ItemModelProvider::ItemSetA2);
}
// `items` is a member function of the model provider. It is called inside `OnOpen`, so the list is
// fetched when the entry opens, not when the navigation is requested.
void ItemCarouselScreen::OpenItemEntry(std::string_view key, ScreenCode code, std::shared_ptr<ItemViewModel> item,
                                       ItemSource items) {
  const Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
  Ref<ItemCarouselScreen> self(this);
  menu->Navigate({.Key = std::string(key),
                  .OnOpen =
                      [=] {
                        ScreenStateManager::SendScreenEvent(code);
                        self->PendingAction = nullptr;  // otherwise `SetState` would fill the list, too
                        menu->SetState(ScreenState::ItemCarousel);
                        self->SetPendingAction(((*ItemActionSource).*items)(), item, items);
                      },
                  .OnBack =
                      [=] {
                        // `item` is null if no selection was asked for. `HandToHost` sets the
                        // flag, which skips this call after the player has handed over a
                        // selection.
                        if (item && !self->SelectionForHost) item->QueryServiceForItem();
                      }},
                 true);
}

Ref<SnapItemSelector> ItemCarouselScreen::Selector() {
  if (!selectorCache) selectorCache = GetComponentInChildren<SnapItemSelector>(true);
  return selectorCache;
}

// Needs a selected tile, since the view is used unchecked. Throws if its item is neither a hull
// nor a weapon, so callers can use the result without a null check.
std::shared_ptr<ItemModelAccessors> ItemCarouselScreen::SelectedItem() {
  auto item = std::dynamic_pointer_cast<ItemModelAccessors>(Selector()->SelectedView()->Item);
  if (!item) ThrowNullReference("hull or weapon");
  return item;
}

// On an inactive screen the action waits for a later `RunPendingAction`. It is not cleared after a
// run, because `Drop` and `ListNewItems` run it again to refill the tiles. Those runs still hold
// the first `selection`, which is why they set `ReselectEntity` to keep a newer one.
void ItemCarouselScreen::SetPendingAction(ItemList items, std::shared_ptr<ItemViewModel> selection, ItemSource source) {
  Items = std::move(items);
  itemSource = source;
  PendingAction = [self = Ref<ItemCarouselScreen>(this), selection] { self->FillCarousel(selection); };
  if (IsActiveAndEnabled()) RunPendingAction();
}

void ItemCarouselScreen::RunPendingAction() {
  if (PendingAction) PendingAction();
}

// Takes an item off the screen. If another item is shown, it stays selected. If the shown item
// itself goes, the refill falls back to the selection from the opening, or to the first tile if
// that is gone too.
void ItemCarouselScreen::Drop(const std::shared_ptr<ItemViewModel>& item) {
  for (auto* mounted : {&DefaultItemA, &DefaultItemB}) {
    if (*mounted == item) *mounted = nullptr;
  }
  // The erasure comes first in the condition, so that the item leaves the list even on an inactive
  // screen, where just the refill is skipped.
  if (std::erase(Items, item) == 0 || !IsActiveAndEnabled()) return;
  if (CurrentView && CurrentView->Item != item) ReselectEntity = CurrentView->Item->MarketEntity();
  ClearCurrentView();
  RunPendingAction();
}

// Sorts `Items` before the selector gets them, so that the first tile and `Items.front()` are the
// same item.
void ItemCarouselScreen::FillCarousel(const std::shared_ptr<ItemViewModel>& selection) {
  ItemViewModel::Sort(Items);
  SelectionForHost = false;
  Selector()->SetItems(Items);
  // Set before `SelectEntity` below, so that this first selection can reach `ShowItem` as well.
  Selector()->SelectionChanged = [self = Ref<ItemCarouselScreen>(this)](auto& view) { self->ShowItem(view); };
  // The exchange empties the field, so a remembered item counts for one fill.
  const auto remembered = std::exchange(ReselectEntity, nullptr);
  // A remembered entity outranks `selection`. With items A, B and C, remembering B selects B even
  // if `selection` is C; if nothing matches, A is selected. Market entities are compared because a
  // fetched list may hold other model objects for the same items.
  auto wanted = std::ranges::find_if(
      Items, [&](auto& item) { return remembered ? item->MarketEntity() == remembered : item == selection; });
  for (auto& part : {Ref<Component>(StateAnimator), Ref<Component>(NameText->GetTransform()->Parent())})
    UiExt::SetActive(part, !Items.empty());
  if (!Items.empty()) Selector()->SelectEntity(wanted == Items.end() ? Items.front() : *wanted, true);
}

void ItemCarouselScreen::ShowItem(const Ref<ItemTileView>& view) {
  auto* item = dynamic_cast<ItemModelAccessors*>(view->Item.get());
  if (!item) ThrowNullReference("hull or weapon");
  CurrentView = view;
  const bool isWeapon = item->KindIndex == ItemModelAccessors::Weapon, isOwned = item->OwnedItem != nullptr;
  // The tabs are optional: `BuildItemCarousel` does not create them.
  if (HullsTab) ControlLook::SetChosen(*HullsTab, !isWeapon);
  if (WeaponsTab) ControlLook::SetChosen(*WeaponsTab, isWeapon);
  // When the player returns, the next fill finds this item again by its market entity.
  ScreenStateManager::Instance()->SetReturnAction(
      [self = Ref<ItemCarouselScreen>(this), market = item->MarketEntity()] { self->ReselectEntity = market; });
  ShowDetails(*item);
  StateAnimator->SetBool(OwnedFlag, isOwned);
  StateAnimator->Update(0);  // applies the flag now, so that the wrong buttons are not visible for one frame
  ShowMounted(*item);
  UiExt::SetActive(LevelDisplay->GetTransform()->Parent(), isOwned);
  isOwned ? LevelDisplay->SetTarget(static_cast<float>(item->Level())) : ShowPrices(*item);
}

/// Shows whether the item is mounted. Its skins, paints and ammunition can only be changed while the item is mounted.
void ItemCarouselScreen::ShowMounted(const ItemModelAccessors& item) {
  // `KindOneButton` and `KindZeroButtonB` share one place, as do the mount button and the note.
  // The conditions in each pair are opposites, so the two never overlap.
  const bool isMounted = item.IsFlaggedOwned(), isWeapon = item.KindIndex == ItemModelAccessors::Weapon;
  UiExt::SetActive(MountButton, !isMounted);
  UiExt::SetActive(MountedNote, isMounted);
  for (const auto& button : {KindZeroButtonA, KindZeroButtonB}) UiExt::SetActive(button, isWeapon);
  UiExt::SetActive(KindOneButton, !isWeapon);
  for (const auto& button : {OpenButton, KindOneButton, KindZeroButtonA, KindZeroButtonB})
    button->SetInteractable(isMounted);
}

void ItemCarouselScreen::ShowDetails(const ItemModelAccessors& item) {
  ItemUi::SetCapitals(NameText, item.Name());
  CaptionText->SetContent(item.ValueOf());
  DescriptionText->SetContent(item.Description());
  UiExt::SetActive(DescriptionText->GetTransform()->Parent(), !item.Description().empty());
  // Undoes any offset that the text had while the previous item was shown.
  DescriptionText->GetComponent<RectTransform>()->SetAnchoredPosition({0, 0});
  const std::vector<DetailEntry>& entries = item.ListA();
  // Rows are reused between items, so those without an entry must be hidden: with 3 entries, rows
  // 0 to 2 are filled and rows 3 and 4 disappear. Entries beyond the last row are not shown.
  for (std::size_t i = 0; i < DetailRows.size(); ++i) {
    UiExt::SetActive(DetailRows[i], i < entries.size());
    if (i >= entries.size()) continue;
    DetailRows[i]->Bar->AnimateTo(entries[i].BarValue);
    DetailRows[i]->Value->Detailed = StatDisplayMode::IsDetailed();
    DetailRows[i]->Value->SetText(entries[i].Label);
  }
}

/// Shows the prices. Until the player meets an item's requirement, the item can only be bought with gems.
void ItemCarouselScreen::ShowPrices(const ItemViewModel& item) {
  // For a requirement of 8 and progress of 5, the item is locked: the normal buy button is
  // disabled, and the gem button is shown if there is a gem price. At progress 8 the first is
  // enabled and the second disappears. Without a requirement, `need` is 0.
  const int have = PartOf<UserProgressComponent>(CurrentUser::Required()).Value;
  const bool hasRequirement = item.Market().HasComponentOf<RequirementMarker>();
  const int need = hasRequirement ? PartOf<RequirementComponent>(item.Market()).RequiredValue : 0;
  const bool isLocked = hasRequirement && have < need;

  UiExt::SetActive(PrimaryPriceView, item.PrimaryPrice() >= 1);
  if (item.PrimaryPrice() >= 1) {
    PrimaryPriceView->Set(item.PrimaryFullPrice(), item.PrimaryPrice());
    PrimaryPriceView->GetComponent<Button>()->SetInteractable(have >= need);
    UiExt::SetActive(RequirementAltText, false);
    UiExt::SetActive(RequirementText, isLocked);
    RequirementText->SetContent(FormatText(RequirementKey.Text(), need));
    RequirementAltText->SetContent(FormatText(RequirementAltKey.Text(), need));
  }
  UiExt::SetActive(SecondaryPriceView, item.SecondaryPrice() > 0 && isLocked);
  if (item.SecondaryPrice() > 0) {
    SecondaryPriceView->Set(item.SecondaryFullPrice(), item.SecondaryPrice());
    SecondaryPriceView->GetComponent<Button>()->SetInteractable(have < need);
  }
}

// Runs the whole of `ShowItem` again, which also reads the detail mode of the stats anew. Does
// nothing while the screen is switched off or no item is shown.
void ItemCarouselScreen::Refresh() {
  if (GetGameObject()->ActiveSelf() && CurrentView) ShowItem(CurrentView);
}

// Runs on each `Update` and compares just the counts: 5 fetched items against 4 listed ones cause
// a refill, while an equal or smaller number changes nothing. Before the first opening there is no
// source, so the fetched list is empty.
void ItemCarouselScreen::ListNewItems() {
  ItemList items = itemSource ? ((*ItemActionSource).*itemSource)() : ItemList();
  if (items.size() <= Items.size()) return;
  Items = std::move(items);
  if (CurrentView) ReselectEntity = CurrentView->Item->MarketEntity();
  RunPendingAction();
}

void ItemCarouselScreen::Update() {
  ListNewItems();
  // Checked after `ListNewItems`, because a refill can change the current view.
  if (!CurrentView) return;
  const auto& item = Cast<ItemModelAccessors>(*CurrentView->Item);
  const auto market = item.MarketEntity();
  // The market entity is tested first because `ShowPrices` reads its components.
  if (!item.OwnedItem && market && market->IsAlive()) ShowPrices(item);  // the server changes prices without an event
  // Repeated here so that the buttons follow a change of the mounted item without the screen being
  // told.
  ShowMounted(item);
}

void ItemCarouselScreen::OpenByKind() {
  SelectedItem()->KindIndex == ItemModelAccessors::Hull ? Navigator->NavigateWithValueA(ItemTab::Skins)
                                                        : Navigator->NavigateWithValueC(ItemTab::Skins);
}
// These three need no check of the item's kind, since `ShowMounted` shows the first button for
// hulls and the other two for weapons.
void ItemCarouselScreen::OpenSubScreen1() { Navigator->NavigateWithValueA(ItemTab::HullPaints); }
void ItemCarouselScreen::OpenSubScreen2() { Navigator->NavigateWithValueC(ItemTab::WeaponPaints); }
void ItemCarouselScreen::OpenSubScreen4() { Navigator->NavigateWithValueC(ItemTab::Ammunition); }

// Fixes the bought item when the dialog opens, as the player may have selected another tile by the
// time the purchase completes. The weak pointer does not keep the model alive; if the model or the
// screen is gone, nothing happens.
std::function<void()> ItemCarouselScreen::CompletePurchase() {
  return [self = Ref<ItemCarouselScreen>(this), bought = std::weak_ptr(SelectedItem())] {
    if (auto item = bought.lock(); item && self) self->OnItemPurchased(*item);
  };
}
void ItemCarouselScreen::BuyWithPrimary() { ItemPurchaseDialog::Find()->Show(SelectedItem(), CompletePurchase()); }
void ItemCarouselScreen::BuyWithSecondary() {
  ItemPurchaseDialog::Find()->ShowWithPrice(SelectedItem(), CompletePurchase(), SelectedItem()->SecondaryPrice());
}

// Switches the view to the owned state, provided that the bought item is still the selected one on
// a visible carousel. `HasSelection` has to be tested before `SelectedView` is used.
void ItemCarouselScreen::OnItemPurchased(ItemViewModel& item) {
  if (!Selector()->GetGameObject()->ActiveInHierarchy() || !Selector()->HasSelection()) return;
  if (Selector()->SelectedView()->Item.get() != &item) return;
  StateAnimator->SetBool(OwnedFlag, true);
  UiExt::SetActive(LevelDisplay->GetTransform()->Parent(), true);
  LevelDisplay->SetTarget(static_cast<float>(SelectedItem()->Level()));
  item.PurchasePending = false;
}

// Stores the selected item as the default for its kind and returns whether it counts as mounted.
bool ItemCarouselScreen::HandToHost() {
  SelectionForHost = true;
  auto item = SelectedItem();
  ScreenStateManager::Instance()->SuppressNextHomeEvent();
  (item->KindIndex == ItemModelAccessors::Hull ? DefaultItemA : DefaultItemB) = item;
  bool isMounted = false;
  // The lambda writes to a local variable by reference, so it has to run before this method
  // returns.
  AnswerWait::DuringClick([&] { isMounted = item->IsFlaggedOwnedOrByService(); });
  return isMounted;
}

namespace {

// Also the largest number of entries that `ShowDetails` can show.
constexpr int DetailRowCount = 5;

// `view` is assigned inside the callback, so the line has to be built before the return. The bar
// takes the width that the label leaves.
Ref<DetailRowView> AddDetailRow(GameObject& column, int index) {
  Ref<DetailRowView> view;
  ItemUi::Line(column, FormatText("Detail{0}", index), [&](GameObject& row) {
    Ui::OwnEntity(row);
    view = row.AddComponent<DetailRowView>();
    view->Value = row.AddComponent<StatValueLabel>();
    view->Value->Template = StatValueLabel::ValuePlaceholder;
    view->Value->Text = ItemUi::Caption(row, "Label");
    view->Value->Text->SetLineBreaks(false);
    view->Bar = Ui::Add<RevealPairTween>(row, "Bar");
    view->Bar->AddParts(*view->Bar->GetGameObject());
    BoxLayout::TakeRest(*view->Bar->GetGameObject());
  });
  return view;
}

// The price view is put on the button's own object. `ShowPrices` relies on this: it hides the
// button through the view and gets the `Button` from it.
Ref<PricePairView> AddBuyButton(GameObject& panel, const Ref<ItemCarouselScreen>& screen, bool isSecondary) {
  const Ref<Button> button =
      Ui::Action(panel, isSecondary ? "Secondary" : "Primary", "items.containers.buy", screen,
                 isSecondary ? &ItemCarouselScreen::BuyWithSecondary : &ItemCarouselScreen::BuyWithPrimary);
  if (!isSecondary) Ui::MakeMain(button);
  auto prices = button->GetGameObject()->AddComponent<PricePairView>();
  prices->FullPriceLabel = ItemUi::AddPrice(button, isSecondary);
  return prices;
}

// Each state writes both children, so exactly one of them is active after either. They are found
// by the names "Buy" and "Owned", which must match those in `BuildActions`.
Controller OwnedClips() {
  auto show = [](bool isOwned) {
    return [=](GameObject& state, float) {
      UiExt::SetActive(state.GetTransform()->Find("Buy"), !isOwned);
      UiExt::SetActive(state.GetTransform()->Find("Owned"), isOwned);
    };
  };
  Controller clips;
  clips.State("ForSale").Unless(ItemCarouselScreen::OwnedFlag).Write(show(false));
  clips.State("Owned").When(ItemCarouselScreen::OwnedFlag).Write(show(true));
  return clips;
}

/// Divides the panel into areas for buttons and texts, from bottom to top.
struct ActionPlaces {
  // `Rest` must be declared first: members are initialized in order, and each cut takes its strip
  // from what the one before left. The strips are 72, 56, 56 and 32 high, 216 together, which
  // leaves 48 of the panel's 264 for gaps.
  UiArea Rest;
  UiArea Main = Rest.CutBottom(72, Gap::Small), Second = Rest.CutBottom(56, Gap::Small),
         Offer = Rest.CutBottom(56, Gap::Small), Requirement = Rest.CutBottom(32);
};

void BuildActions(GameObject& state, const Ref<ItemCarouselScreen>& screen) {
  screen->StateAnimator = state.AddComponent<Animator>();
  // The clips look up the children when they write, so the controller can be set before the
  // children exist.
  screen->StateAnimator->Controller = OwnedClips();
  Ui::Hidden(state, "Buy", [&](GameObject& buy) {  // hidden until the carousel shows an item
    screen->PrimaryPriceView = AddBuyButton(buy, screen, false);
    screen->SecondaryPriceView = AddBuyButton(buy, screen, true);
    screen->RequirementText = Ui::Label(buy, "Requirement");
    screen->RequirementAltText = Ui::Label(buy, "OtherRequirement");
    const ActionPlaces places;
    places.Main.Place(*screen->PrimaryPriceView->GetGameObject());
    places.Second.Place(*screen->SecondaryPriceView->GetGameObject());
    for (const auto& text : {screen->RequirementText, screen->RequirementAltText})
      places.Requirement.Place(*text->GetGameObject());
  });
  Ui::Hidden(state, "Owned", [&](GameObject& owned) {
    screen->MountButton =
        Ui::MakeMain(Ui::Action(owned, "Mount", "items.mount", screen, &ItemCarouselScreen::HandToHost));
    screen->MountedNote = Ui::Heading(owned, "Mounted", "items.mounted");
    screen->MountedNote->SetColor(UiSurface::Own);
    screen->MountedNote->SetAlignment(TextAnchor::MiddleCenter);
    screen->OpenButton = ButtonLook::WithIcon(Ui::AddButton(owned, "Skins", "items.tab.skins"), "hull");
    screen->KindOneButton = ButtonLook::WithIcon(Ui::AddButton(owned, "HullPaints", "items.tab.paints"), "paint");
    screen->KindZeroButtonB = ButtonLook::WithIcon(Ui::AddButton(owned, "WeaponPaints", "items.tab.paints"), "paint");
    screen->KindZeroButtonA =
        ButtonLook::WithIcon(Ui::AddButton(owned, "Ammunition", "items.category.ammunition"), "shell");
    const ActionPlaces places;
    places.Main.Place(*screen->MountButton->GetGameObject());
    places.Main.Place(*screen->MountedNote->GetGameObject());
    // The paint buttons for hulls and weapons are both placed in the second half.
    const auto [skins, paints] = places.Second.Halves(Gap::Small);
    skins.Place(*screen->OpenButton->GetGameObject());
    for (const auto& button : {screen->KindOneButton, screen->KindZeroButtonB}) paints.Place(*button->GetGameObject());
    // The place called `Offer` is free here, because the button from `PlaceOffer` lies under
    // "Buy", which is hidden in this state.
    places.Offer.Place(*screen->KindZeroButtonA->GetGameObject());
  });
}

void BuildDetails(GameObject& details, const Ref<ItemCarouselScreen>& screen) {
  ItemUi::MakePanel(details);
  screen->NameText = Ui::Title(details, "Name");
  screen->CaptionText = Ui::Label(details, "Caption");
  screen->CaptionText->SetColor(UiSurface::QuietText);
  // The text gets a parent of its own, so that `ShowDetails` can hide the whole box when the
  // description is empty.
  screen->DescriptionText = Ui::Label(*Ui::Child(details, "Description"), "Text");
  ItemUi::SetHeight(*screen->DescriptionText->GetTransform()->Parent()->GetGameObject(), 64);
  ItemUi::Line(details, "Level", [&](GameObject& line) {
    ItemUi::Caption(line, "Caption", "upgradeLevel");
    const Ref<Text> level = Ui::Heading(line, "Number");
    // Sits on the number, directly below the line. Hiding its parent, as `ShowItem` does for items
    // not owned, therefore hides the caption too.
    screen->LevelDisplay = level->GetGameObject()->AddComponent<AnimatedFloatText>();
    screen->LevelDisplay->Text = level;
  });
  ItemUi::Line(details, "StatMode", &StatDisplayMode::BuildSwitch);
  for (int i = 0; i < DetailRowCount; ++i) screen->DetailRows.push_back(AddDetailRow(details, i));
}

}  // namespace

// Needs the objects from `BuildActions`. Below "Buy", the button is shown just for items that the
// player does not own.
void ItemCarouselScreen::PlaceOffer(const Ref<Button>& button) {
  button->GetTransform()->SetParent(StateAnimator->GetTransform()->Find("Buy"), false);
  ActionPlaces().Offer.Place(*button->GetGameObject());
}

// The screen is added first because the build functions write into its fields. The side column is
// cut off before the tiles, so the row of tiles ends where the column begins.
Ref<ItemCarouselScreen> BuildItemCarousel(GameObject& object) {
  auto screen = object.AddComponent<ItemCarouselScreen>();
  UiArea rest = UiArea().Inset(Gap::Edge, Gap::Groups);
  UiArea side = rest.CutRight(ItemUi::SideWidth, Gap::Groups);
  SnapItemSelector::Build(rest.CutBottom(96).Add(object, "Tiles"), ItemTilePrefab());
  Ui::Child(*ItemUi::Side(object, "Side", true), "Details",
            [&](GameObject& details) { BuildDetails(details, screen); });
  BuildActions(side.CutBottom(264).Add(object, "Actions"), screen);
  return screen;
}

}  // namespace game
