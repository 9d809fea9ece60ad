/*
 * Keeps the popup, payment methods and state of the store panels current. BindPopup supplies the
 * methods that already exist; AddMethod and RemoveMethod apply later changes to the panels that
 * the derived system returns from Panels.
 */
#include "menus/store/store_panels_system.h"

#include "menus/store/payment/purchase_popup.h"
#include "model/user/current_user.h"

namespace game {

StorePanelsSystem::StorePanelsSystem() {
  On<&StorePanelsSystem::AddMethod>();
  On<&StorePanelsSystem::RemoveMethod>();
  On<&StorePanelsSystem::MarkRequested>();
}

void StorePanelsSystem::BindPopup(StorePanelBase& panel) {
  // Without the reset, binding a panel again would list its methods twice.
  panel.Reset();
  panel.Popup = PurchasePopup::OfMenu();
  for (MethodNode& method : NodesOfType<MethodNode>()) panel.AddPaymentMethod(*method.Entity);
}

void StorePanelsSystem::AddMethod(ComponentAddedEvent&, MethodNode& method) {
  for (const auto& panel : Panels()) panel->AddPaymentMethod(*method.Entity);
}

void StorePanelsSystem::RemoveMethod(ComponentRemovedEvent&, MethodNode& method) {
  for (const auto& panel : Panels()) std::erase(panel->PaymentMethods, method.Entity->Share());
}

void StorePanelsSystem::MarkRequested(StoreActionEvent& event, UserNode&) {
  if (event.Action != StoreAction::PaymentStarted) return;
  // Marks all panels returned, not just the one that started the payment.
  for (const auto& panel : Panels()) panel->State = StorePanelBase::Requested;
}

}  // namespace game
