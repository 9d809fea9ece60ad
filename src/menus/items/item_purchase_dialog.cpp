/*
 * Runs the purchase dialog from opening to closing. Each way in calls Open, which resets the
 * shared state, and then a panel is chosen by comparing the balance with StoredPrice. While the
 * player has not answered, Update follows the price and any running purchase, and
 * PurchaseBalanceSystem reports changes of balance and ownership. The closure choosePanel doubles
 * as the state flag: once it is null, these followers leave the dialog alone. Confirming starts a
 * clip that ends in CheckClose, while cancelling goes straight to Close.
 */
#include "menus/items/item_purchase_dialog.h"

#include "audio/menu/menu_sounds.h"
#include "framework/engine/event_dispatch.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_text_format.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_view_model.h"
#include "menus/items/pending_purchase.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/menu/view_queries.h"
#include "ui/numbers/number_text.h"
#include "ui/numbers/prices.h"
#include "ui/popups/notice_popup.h"

namespace game {

namespace {

std::int64_t PrimaryBalance() { return PartOf<PrimaryBalanceComponent>(CurrentUser::Required()).Amount; }
std::int64_t SecondaryBalance() { return PartOf<SecondaryBalanceComponent>(CurrentUser::Required()).Amount; }

}  // namespace

// The true argument includes inactive objects, which matters because the dialog is built inactive.
Ref<ItemPurchaseDialog> ItemPurchaseDialog::Find() {
  return ScreenStateManager::Instance()->GetComponentInChildren<ItemPurchaseDialog>(true);
}

void ItemPurchaseDialog::Show(std::shared_ptr<ItemViewModel> item, Callback onPurchased, std::string_view titleOverride,
                              Callback onClosed) {
  if (!item) ThrowNullReference("item");
  StoredQuantity = 1;
  Item = std::move(item);
  // Open clears currentPrice and choosePanel, so both must be set after it.
  Open(Item->PrimaryPrice(), std::move(onPurchased), std::move(onClosed));
  currentPrice = [this] { return Item->PrimaryPrice(); };
  // The title is copied into a string, because the closure outlives the call and a string_view
  // could dangle by then.
  choosePanel = [this, title = std::string(titleOverride)] {
    // A balance equal to the price is enough. The balance is read anew at each run, so the same
    // closure serves FollowBalance.
    if (PrimaryBalance() < StoredPrice)
      return ShowMissing(PrimaryShortfallPanel, *PrimaryShortfallText, PrimaryShortfallKey, PrimaryBalance());
    ShowConfirmation(PrimaryConfirmButton, *PrimaryPriceText, title);
  };
  choosePanel();
}

// The price is the total for the whole quantity. A null item is allowed and serves to show a
// shortfall only.
void ItemPurchaseDialog::ShowWithPrice(std::shared_ptr<ItemViewModel> item, Callback onPurchased, std::int32_t price,
                                       std::int32_t quantity, std::string_view titleOverride, bool returnToPanel,
                                       Callback onClosed) {
  StoredQuantity = quantity;
  Item = std::move(item);
  ReturnToPanel = returnToPanel;
  Open(price, std::move(onPurchased), std::move(onClosed));
  // With a quantity of 5 and a unit price of 10, a price of 50 follows later changes. A pack
  // offered at 40 leaves currentPrice null, so FollowPrice does not overwrite its price.
  if (Item && price == quantity * Item->SecondaryPrice())  // packs can have a price of their own
    currentPrice = [this] { return StoredQuantity * Item->SecondaryPrice(); };
  choosePanel = [this, title = std::string(titleOverride)] {
    if (SecondaryBalance() < StoredPrice)
      return ShowMissing(SecondaryShortfallPanel, *SecondaryShortfallText, SecondaryShortfallKey, SecondaryBalance());
    if (Item) ShowConfirmation(SecondaryConfirmButton, *SecondaryPriceText, title);
  };
  choosePanel();
}

void ItemPurchaseDialog::FollowBalance() {
  // If the player opens a price of 500 with a balance of 320 and then receives 200, this replaces
  // the shortfall panel by the confirmation.
  if (choosePanel && GetGameObject()->ActiveInHierarchy()) choosePanel();
}

void ItemPurchaseDialog::FollowPrice() {
  if (!choosePanel || !currentPrice) return;
  const std::int32_t price = currentPrice();
  // Stores the new price before the panel is chosen again, because choosePanel compares and prints
  // StoredPrice. An unchanged price ends here, which spares a redraw on each Update.
  if (std::exchange(StoredPrice, price) == price) return;
  // Item is not null here, since currentPrice is set only along with an item.
  price > 0 ? choosePanel() : Drop(*Item);  // without a price, the item is no longer sold for this currency
}

void ItemPurchaseDialog::FollowOwned(const IEntity& owned) {
  // A countable item can be owned and still be bought again, so its dialog stays. After the
  // player's own confirmation choosePanel is null, and the new item does not cut off the closing
  // clips.
  if (choosePanel && Item && Item->OwnedItem.get() == &owned && !Item->IsCountable()) Drop(*Item);
}

void ItemPurchaseDialog::ShowShortfall(std::int32_t price) {
  // choosePanel stays null after this, so later changes of balance or price do not redraw the
  // panel.
  Open(price, {}, {});
  ShowMissing(PrimaryShortfallPanel, *PrimaryShortfallText, PrimaryShortfallKey, PrimaryBalance());
}

void ItemPurchaseDialog::Open(std::int32_t price, Callback onPurchased, Callback onClosed) {
  // Drops the closures of the previous showing, which would otherwise judge the new price by the
  // old item.
  choosePanel = nullptr;
  currentPrice = nullptr;
  StoredPrice = price;
  PurchaseCallback = std::move(onPurchased);
  ClosedCallback = std::move(onClosed);
  GetGameObject()->SetActive(false);  // stops a closing clip, which would hide the dialog again
  GetGameObject()->SetActive(true);
  // Undoes CheckClose, which leaves the group disabled after a purchase.
  GetComponent<CanvasGroup>()->Interactable = true;
  // Starts the wait that ConfirmByClick checks, so it belongs to the moment of opening.
  firstClick.Happened();
  MenuSoundSet::Get()->AnnouncePopup();
  BackOverride::Take(this, &ItemPurchaseDialog::Close);
}

void ItemPurchaseDialog::ShowPanel(const Ref<GameObject>& panel) {
  for (auto& each : {PrimaryShortfallPanel, SecondaryShortfallPanel, ConfirmPanel}) each->SetActive(each == panel);
}

void ItemPurchaseDialog::ShowMissing(const Ref<GameObject>& panel, Text& text, const LocalizedKey& format,
                                     std::int64_t balance) {
  ShowPanel(panel);
  // A price of 500 and a balance of 320 give 180. The subtraction is done in 64 bits, as the
  // balance is.
  text.SetContent(FormatText(format.Text(), NumberText::FormatLong(StoredPrice - balance)));
}

void ItemPurchaseDialog::ShowConfirmation(const Ref<GameObject>& button, Text& price, std::string_view titleOverride) {
  ShowPanel(ConfirmPanel);
  ConfirmText->SetContent(FormatText(ConfirmKey.Text(), ItemTitle(Item.get(), StoredQuantity, titleOverride)));
  // Both currencies share this panel, so the button of the other one has to be hidden.
  for (auto& each : {PrimaryConfirmButton, SecondaryConfirmButton}) each->SetActive(each == button);
  price.SetContent(NumberText::FormatInt(StoredPrice));
  ShowWhetherBuying();
}

/// Disables the buttons while an earlier purchase of the item runs. Does nothing after the player's answer.
void ItemPurchaseDialog::ShowWhetherBuying() {
  if (!choosePanel || !Item) return;
  const bool isBuying = PendingPurchaseComponent::IsOn(Item->MarketEntity());
  StillBuying->SetActive(isBuying);
  // Also enables the button again that BeginPurchase disabled for an earlier purchase.
  for (auto& button : {PrimaryConfirmButton, SecondaryConfirmButton})
    button->GetComponent<Button>()->SetInteractable(!isBuying);
}

// An override replaces the count as well as the name, and then item may be null. Otherwise a count
// of 3 puts "3" and the separator before the name, and a count of 1 adds nothing.
std::string ItemPurchaseDialog::ItemTitle(const ItemViewModel* item, std::int32_t count,
                                          std::string_view titleOverride) {
  if (!titleOverride.empty()) return std::string(titleOverride);
  if (!item) ThrowNullReference("item");
  return (count > 1 ? FormatNumber(count) + std::string(ItemTextFormat::NameSeparator) : "") + ItemName(*item);
}

// A linked item with a parent gets its full name, which includes the parent's name where the two
// differ.
std::string ItemPurchaseDialog::ItemName(const ItemViewModel& item) {
  auto* linked = dynamic_cast<const LinkedItemViewModel*>(&item);
  return linked && linked->Parent() ? ItemTextFormat::FullName(item.Market()) : item.Name();
}

// Locks the dialog before the caller sends the purchase. With choosePanel cleared first, the
// changes of balance and ownership that follow from the purchase neither redraw nor drop the
// dialog, and StoredPrice stays as the player saw it. The trigger starts the clip that leads to
// CheckClose.
ItemViewModel& ItemPurchaseDialog::BeginPurchase(const Ref<GameObject>& button) {
  if (!Item) ThrowNullReference("item");
  button->GetComponent<Button>()->SetInteractable(false);
  choosePanel = nullptr;
  GetComponent<Animator>()->SetTrigger(ConfirmTrigger);
  Item->PurchasePending = true;
  return *Item;
}
void ItemPurchaseDialog::ConfirmPrimary() {
  BeginPurchase(PrimaryConfirmButton).BuyWithPrimary(PurchaseCallback, StoredPrice);  // the price that the player saw
  BackOverride::Leave(*this);
}
void ItemPurchaseDialog::ConfirmSecondary() {
  // StoredPrice is already the total for StoredQuantity pieces.
  BeginPurchase(SecondaryConfirmButton).Buy(PurchaseCallback, StoredPrice, StoredQuantity);
  BackOverride::Leave(*this);
}

void ItemPurchaseDialog::BuyCurrency() {
  CurrencyShortfallEvent shortfall;
  // Worked out at the click from the current balance, so the amount also fits a panel opened by
  // ShowShortfall.
  shortfall.Amount = StoredPrice - PrimaryBalance();
  EngineAccess::SendEvent(shortfall, CurrentUser::Required());
  Close();
}

void ItemPurchaseDialog::OnBack() {
  Close();  // first, because the notice needs the back action that Close releases
  if (ReturnToPanel) return ScreenStateManager::Instance()->GetComponentInChildren<NoticePopup>(true)->Show(true);
  EventDispatch::ScheduleNew<PurchaseDialogBackEvent>(&CurrentUser::Required());
}

// Also runs after a purchase, through CheckClose, so ClosedCallback does not mean that the player
// cancelled.
void ItemPurchaseDialog::Close() {
  choosePanel = nullptr;
  GetComponent<Animator>()->SetTrigger(CloseTrigger);
  BackOverride::Leave(*this);
  // Called through a copy, because a callback that opens the dialog again would replace
  // ClosedCallback while it runs. It comes last, so that such a reopening can take the back action
  // that was just released.
  if (Callback closed = ClosedCallback) closed();
}

void ItemPurchaseDialog::Drop(const ItemViewModel& item) {
  if (Item.get() != &item || !GetGameObject()->ActiveSelf()) return;
  Close();
  GetGameObject()->SetActive(false);  // at once, because a click during the closing clip would still buy the item
}

void ItemPurchaseDialog::CheckClose() {
  TriFlagQuery query;
  EngineAccess::SendEvent(query, EngineAccessor->SharedTarget());
  // If the query comes back with First set, the dialog stays as it is.
  if (query.First) return;
  GetComponent<CanvasGroup>()->Interactable = false;  // until the dialog opens again
  Close();
}

static void FadeEarly(GameObject& dialog, float t) {
  constexpr float share = 0.3f;  // of the clip's length
  // Alpha falls from 1 to 0.5 at t = 0.15 and reaches 0 at t = 0.3. In the 0.7 second "Bought"
  // clip that is after 0.21 seconds; max keeps it at 0 for the rest.
  dialog.GetComponent<CanvasGroup>()->Alpha = std::max(0.0f, 1 - t / share);
}

void BuildItemPurchaseDialog(GameObject& object) {
  object.SetActive(false);
  object.AddComponent<Image>()->SetColor(UiSurface::Shade);
  object.AddComponent<CanvasGroup>();
  auto dialog = object.AddComponent<ItemPurchaseDialog>();
  Controller& clips = object.AddComponent<Animator>()->Controller;
  clips.State("Open", 0.2f).Write(&CanvasGroup::Alpha, 0, 1);
  // After a purchase, the invisible dialog stays for a moment: another click on "Buy" must not hit the screen behind.
  clips.State("Bought", 0.7f).From("Confirmed").On(ItemPurchaseDialog::CloseTrigger).Write(FadeEarly).Deactivate();
  // Shares its trigger with "Bought", which is tied to the "Confirmed" state.
  clips.State("Closing", 0.2f).On(ItemPurchaseDialog::CloseTrigger).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  // CheckClose calls Close, whose trigger then leads on to "Bought".
  clips.State("Confirmed", 0.3f).On(ItemPurchaseDialog::ConfirmTrigger).AtEnd(&ItemPurchaseDialog::CheckClose);

  auto addButton = [&](GameObject& panel, std::string_view name, std::string_view key,
                       void (ItemPurchaseDialog::*action)()) { return Ui::Action(panel, name, key, dialog, action); };
  // Adds the "Cancel" button after the panel's own buttons, so it comes last in each panel.
  auto addPanel = [&](std::string_view name, Ref<Text>& text, const GameObject::Build& addButtons) {
    GameObject& panel = ItemUi::DialogBody(object, name);
    text = Ui::Heading(panel, "Text");
    addButtons(panel);
    addButton(panel, "Cancel", "items.purchase.cancel", &ItemPurchaseDialog::Close);
    return Ref<GameObject>(&panel);
  };
  auto addPay = [&](GameObject& panel, std::string_view name, bool isSecondary, Ref<Text>& price) {
    const Ref<Button> button =
        Ui::MakeMain(addButton(panel, name, "items.containers.buy",
                               isSecondary ? &ItemPurchaseDialog::ConfirmByClick<&ItemPurchaseDialog::ConfirmSecondary>
                                           : &ItemPurchaseDialog::ConfirmByClick<&ItemPurchaseDialog::ConfirmPrimary>));
    const Ref<AmountLabel> label = ItemUi::AddPrice(button, isSecondary);
    // The label needs no warning colour: this price is only visible if the player can pay it.
    label->SetEnabled(false);
    // ShowConfirmation writes the price straight into this text, without going through the label.
    price = label->Text;
    price->SetColor(UiSurface::TextOnMain);
    return button->GetGameObject();
  };
  dialog->ConfirmPanel = addPanel("Confirmation", dialog->ConfirmText, [&](GameObject& panel) {
    dialog->StillBuying = Ui::HiddenLabel(panel, "StillBuying", "store.stillPaying")->GetGameObject();
    dialog->PrimaryConfirmButton = addPay(panel, "Primary", false, dialog->PrimaryPriceText);
    dialog->SecondaryConfirmButton = addPay(panel, "Secondary", true, dialog->SecondaryPriceText);
  });
  dialog->PrimaryShortfallPanel = addPanel("PrimaryShortfall", dialog->PrimaryShortfallText, [&](GameObject& panel) {
    Ui::MakeMain(addButton(panel, "GetMore", "items.purchase.get_more", &ItemPurchaseDialog::BuyCurrency));
  });
  dialog->SecondaryShortfallPanel =
      addPanel("SecondaryShortfall", dialog->SecondaryShortfallText, [&](GameObject& panel) {
        // Unlike the primary panel's button, this one orders no currency: OnBack closes the dialog
        // and leads to the notice or sends the back event.
        Ui::MakeMain(addButton(panel, "GetMore", "items.purchase.get_more", &ItemPurchaseDialog::OnBack));
      });
}

namespace {

void AddItemPurchase(MenuScene& scene) {
  // ItemName can need category names, which are read from this component's instance.
  scene.Root->AddComponent<ItemTextFormat>();
  Ui::Child(*scene.Popups, "ItemPurchase", &BuildItemPurchaseDialog);
}
MENU_PART(700, AddItemPurchase);

class PurchaseBalanceSystem : public EntityLookup {
 public:
  PurchaseBalanceSystem() {
    On<&PurchaseBalanceSystem::Follow>();
    OnLate<&PurchaseBalanceSystem::FollowOwned>();  // late, so that the item's model is up to date
  }
  void FollowOwned(ComponentAddedEvent&, OwnedItemNode& item) {
    for (const auto& dialog : Object::FindObjectsOfType<ItemPurchaseDialog>()) dialog->FollowOwned(*item.Entity);
  }
  // The node type limits this to the current user, whose balances the dialog reads.
  void Follow(BalanceChangedEvent&, NodeWith<CurrentUserComponent>&) {
    for (const auto& dialog : Object::FindObjectsOfType<ItemPurchaseDialog>()) dialog->FollowBalance();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PurchaseBalanceSystem);

}  // namespace

}  // namespace game
