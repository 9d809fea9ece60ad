/*
 * Checks that a purchase form sends the purchase event of whichever option is on show, and that an
 * oversized price still reaches the dialog.
 */
#include "menus/store/purchase_form.h"

#include "menus/items/item_fixture.h"
#include "model/items/item_events.h"
#include "ui/building/ui_tree.h"

namespace {

struct PurchaseForms : ItemFixture {
  PurchaseForms() : ItemFixture({"PurchaseFormSystem", "PurchaseCheckSystem"}) {}
};

TEST_F(PurchaseForms, AFormBuysInTheShownCurrencyAndChecksTheBalance) {
  auto form = World.Make<PurchaseForm>([](PurchaseForm& made, GameObject& object) {
    made.PrimaryOption = Ui::Hidden(object, "Primary"), made.SecondaryOption = Ui::Hidden(object, "Secondary");
    Ui::OwnEntity(object);
  });
  form->Item = Item("crate")->MarketEntity();
  auto confirm = [&] {
    World.Events.clear();
    World.Engine().ScheduleEventOfType<PurchaseFormConfirmPurchaseEvent>(*WidgetTree::EntityAround(*form));
    // Primary events count as ones and secondary events as tens, so 10 means one secondary
    // purchase and no primary one.
    return World.Count("PurchaseItemEvent") + 10 * World.Count("PurchaseItemSecondaryEvent");
  };
  EXPECT_EQ(confirm(), 0);
  form->PrimaryOption->SetActive(true);
  EXPECT_EQ(confirm(), 1);
  form->SecondaryOption->SetActive(true);
  EXPECT_EQ(confirm(), 10);

  form->Price = 100;
  form->Request();
  PurchaseRequestEvent huge;
  // This is 2147483648, one above the largest signed 32-bit value, so the dialog is expected to
  // store the price cut to 2147483647.
  huge.Amount = 1LL << 31;
  World.Engine().ScheduleEvent(huge, User);
  EXPECT_EQ(World.Count("PurchaseAffordedEvent"), 1);
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 2147483647);
}

}  // namespace
