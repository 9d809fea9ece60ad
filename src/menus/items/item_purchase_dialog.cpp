#include "menus/items/item_purchase_dialog.h"

#include "account/user_components.h"
#include "framework/engine/event_dispatch.h"
#include "menus/items/item_events.h"
#include "menus/items/item_text_format.h"
#include "menus/items/item_view_model.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "ui/core/number_text.h"
#include "ui/core/screen_state_manager.h"
#include "ui/core/user_level_view.h"
#include "ui/widgets/tri_flag_query.h"

namespace game {

namespace {

IEntity& User() {
  auto user = CurrentUser::Entity();
  if (!user) ThrowNullReference("user");
  return *user;
}
std::int64_t PrimaryBalance() { return User().GetComponentOf<PrimaryBalanceComponent>().Amount; }
std::int64_t SecondaryBalance() { return User().GetComponentOf<SecondaryBalanceComponent>().Amount; }

}  // namespace

Ref<ItemPurchaseDialog> ItemPurchaseDialog::Find() {
  return ScreenStateManager::Instance()->GetComponentInChildren<ItemPurchaseDialog>(true);
}

void ItemPurchaseDialog::Show(std::shared_ptr<ItemViewModel> item, Callback onPurchased, std::string_view titleOverride,
                              Callback onClosed) {
  if (!item) ThrowNullReference("item");
  StoredQuantity = 1;
  Item = std::move(item);
  Open(Item->PrimaryPrice(), std::move(onPurchased), std::move(onClosed));
  if (PrimaryBalance() < StoredPrice)
    return ShowMissing(PrimaryShortfallPanel, *PrimaryShortfallText, PrimaryShortfallKey, PrimaryBalance());
  ShowConfirmation(PrimaryConfirmButton, *PrimaryPriceText, titleOverride);
}

void ItemPurchaseDialog::ShowWithPrice(std::shared_ptr<ItemViewModel> item, Callback onPurchased, std::int32_t price,
                                       std::int32_t quantity, std::string_view titleOverride, bool returnToPanel,
                                       Callback onClosed) {
  StoredQuantity = quantity;
  Item = std::move(item);
  ReturnToPanel = returnToPanel;
  Open(price, std::move(onPurchased), std::move(onClosed));
  if (SecondaryBalance() < price)
    return ShowMissing(SecondaryShortfallPanel, *SecondaryShortfallText, SecondaryShortfallKey, SecondaryBalance());
  ShowConfirmation(SecondaryConfirmButton, *SecondaryPriceText, titleOverride);
}

void ItemPurchaseDialog::ShowShortfall(std::int32_t price) {
  Open(price, {}, {});
  ShowMissing(PrimaryShortfallPanel, *PrimaryShortfallText, PrimaryShortfallKey, PrimaryBalance());
}

void ItemPurchaseDialog::Open(std::int32_t price, Callback onPurchased, Callback onClosed) {
  StoredPrice = price;
  PurchaseCallback = std::move(onPurchased);
  ClosedCallback = std::move(onClosed);
  GetGameObject()->SetActive(false);  // ends a closing clip, which would hide this showing
  GetGameObject()->SetActive(true);
  ScreenStateManager::Instance()->BackOverride = [self = Ref<ItemPurchaseDialog>(this)] { self->Close(); };
}

void ItemPurchaseDialog::ShowPanel(const Ref<GameObject>& panel) {
  for (auto& each : {PrimaryShortfallPanel, SecondaryShortfallPanel, ConfirmPanel}) each->SetActive(each == panel);
}

void ItemPurchaseDialog::ShowMissing(const Ref<GameObject>& panel, Text& text, const LocalizedKey& format,
                                     std::int64_t balance) {
  ShowPanel(panel);
  text.SetContent(FormatText(format.Text(), StoredPrice - balance));
}

void ItemPurchaseDialog::ShowConfirmation(const Ref<GameObject>& button, Text& price, std::string_view titleOverride) {
  button->GetComponent<Button>()->SetInteractable(true);
  ShowPanel(ConfirmPanel);
  ConfirmText->SetContent(FormatText(ConfirmKey.Text(), ItemTitle(Item.get(), StoredQuantity, titleOverride)));
  for (auto& each : {PrimaryConfirmButton, SecondaryConfirmButton}) each->SetActive(each == button);
  price.SetContent(NumberText::FormatInt(StoredPrice));
}

std::string ItemPurchaseDialog::ItemTitle(const ItemViewModel* item, std::int32_t count,
                                          std::string_view titleOverride) {
  if (!titleOverride.empty()) return std::string(titleOverride);
  if (!item) ThrowNullReference("item");
  return (count > 1 ? FormatNumber(count) + std::string(ItemTextFormat::NameSeparator) : "") + ItemName(*item);
}

std::string ItemPurchaseDialog::ItemName(const ItemViewModel& item) {
  auto* linked = dynamic_cast<const LinkedItemViewModel*>(&item);
  return linked && linked->Parent() ? ItemTextFormat::FullName(item.Market()) : item.Name();
}

ItemViewModel& ItemPurchaseDialog::BeginPurchase(const Ref<GameObject>& button) {
  if (!Item) ThrowNullReference("item");
  button->GetComponent<Button>()->SetInteractable(false);
  GetComponent<Animator>()->SetTrigger(ConfirmTrigger);
  Item->PurchasePending = true;
  return *Item;
}
void ItemPurchaseDialog::ConfirmPrimary() {
  BeginPurchase(PrimaryConfirmButton).BuyWithPrimary(PurchaseCallback);
  ScreenStateManager::Instance()->ClearBackOverride();
}
void ItemPurchaseDialog::ConfirmSecondary() {
  BeginPurchase(SecondaryConfirmButton).Buy(PurchaseCallback, StoredPrice, StoredQuantity);
  ScreenStateManager::Instance()->ClearBackOverride();
}

void ItemPurchaseDialog::BuyCurrency() {
  CurrencyShortfallEvent shortfall;
  shortfall.Amount = StoredPrice - PrimaryBalance();
  EngineAccess::SendEvent(shortfall, User());
  Close();
}

void ItemPurchaseDialog::OnBack() {
  EventDispatch::ScheduleNew<PurchaseDialogBackEvent>(&User());
  Close();
}

void ItemPurchaseDialog::Close() {
  GetComponent<Animator>()->SetTrigger(CloseTrigger);
  ScreenStateManager::Instance()->ClearBackOverride();
  if (Callback closed = ClosedCallback) closed();
}

void ItemPurchaseDialog::CheckClose() {
  TriFlagQuery query;
  EngineAccess::SendEvent(query, EngineAccessor->SharedTarget());
  if (!query.First) Close();
}

}  // namespace game
