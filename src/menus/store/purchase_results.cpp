/*
 * Passes payment methods and purchase results on to the panels that a derived class returns from
 * Panels(). Each handler asks for that list anew, so the system keeps no panels itself. The result
 * handlers differ only in their log text and in the panel method they hand to Report.
 */
#include "menus/store/purchase_results.h"

#include "account/current_user.h"
#include "menus/store/purchase_popup.h"

namespace game {

// Only registers the handlers: Panels() is pure virtual here and can't be called before the
// derived object exists.
PurchaseResultSystem::PurchaseResultSystem() {
  On<&PurchaseResultSystem::AddMethod>();
  On<&PurchaseResultSystem::RemoveMethod>();
  On<&PurchaseResultSystem::MarkRequested>();
  On<&PurchaseResultSystem::PurchaseDone>();
  On<&PurchaseResultSystem::PurchaseFailed>();
  On<&PurchaseResultSystem::PhoneRetry>();
  On<&PurchaseResultSystem::PurchaseClosed>();
  On<&PurchaseResultSystem::PurchaseCancelled>();
}

// Reset comes first so that it can't undo what follows. Methods that appear later arrive through
// AddMethod.
void PurchaseResultSystem::BindPopup(StorePanelBase& panel) {
  panel.Reset();
  panel.Popup = PurchasePopup::OfMenu();
  for (MethodNode& method : NodesOfType<MethodNode>()) panel.AddPaymentMethod(*method.Entity);
}

void PurchaseResultSystem::AddMethod(ComponentAddedEvent&, MethodNode& method) {
  for (const auto& panel : Panels()) panel->AddPaymentMethod(*method.Entity);
}

void PurchaseResultSystem::RemoveMethod(ComponentRemovedEvent&, MethodNode& method) {
  for (const auto& panel : Panels()) std::erase(panel->PaymentMethods, method.Entity->Share());
}

void PurchaseResultSystem::MarkRequested(StoreActionEvent& event, UserNode&) {
  if (event.Action != StoreAction::PaymentStarted) return;
  for (const auto& panel : Panels()) panel->State = StorePanelBase::Requested;
}

// Runs once for each panel, log line included, so nothing is logged without a panel. AfterResult
// comes last and sees the panel with the result shown.
void PurchaseResultSystem::Report(LogLevel level, std::string_view text,
                                  const std::function<void(StorePanelBase&)>& show) {
  for (const auto& panel : Panels()) {
    Logger->Write(level, text);
    show(*panel);
    AfterResult(*panel);
  }
}

void PurchaseResultSystem::PurchaseDone(PurchaseDoneEvent& event, UserNode&) {
  // Capturing by reference is enough, as Report calls the function before it returns.
  Report(LogLevel::Debug, "The purchase is done", [&](StorePanelBase& panel) { panel.ShowPurchaseDone(event.Code); });
}

void PurchaseResultSystem::PurchaseFailed(PurchaseFailedEvent& event, UserNode&) {
  Report(LogLevel::Error, FormatText("The purchase has failed with code {0}", event.Code),
         &StorePanelBase::ShowPurchaseFailed);
}

void PurchaseResultSystem::PhoneRetry(PhoneRetryEvent&, UserNode&) {
  Report(LogLevel::Error, "The phone number was refused", &StorePanelBase::ShowPhoneRetry);
}

void PurchaseResultSystem::PurchaseClosed(PurchaseClosedEvent&, UserNode&) {
  Report(LogLevel::Debug, "The purchase was closed", &StorePanelBase::ClosePopup);
}

void PurchaseResultSystem::PurchaseCancelled(PurchaseCancelledEvent&, UserNode&) {
  Report(LogLevel::Debug, "The purchase was cancelled", &StorePanelBase::ClosePopup);
}

}  // namespace game
