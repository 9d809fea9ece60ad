#include "menus/store/purchase_form.h"

#include "account/login/form_reply.h"
#include "menus/items/item_fixture.h"
#include "model/items/item_events.h"
#include "ui/animation/animated_focus_panel.h"
#include "ui/building/ui_tree.h"

namespace {

struct PurchaseForms : ItemFixture {
  PurchaseForms() : ItemFixture({"PurchaseFormSystem", "PurchaseCheckSystem", "InputResultSystem"}) {}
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
  huge.Amount = 1LL << 31;
  World.Engine().ScheduleEvent(huge, User);
  EXPECT_EQ(World.Count("PurchaseAffordedEvent"), 1);
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 2147483647);
}

TEST_F(PurchaseForms, ARefusedInputIsCleared) {
  auto form = World.Make<InputRequestForm>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    object.AddComponent<AnimatedFocusPanel>();
    made.Field = Ui::Add<InputField>(object, "Field");
    Ui::OwnEntity(object);
  });
  form->Field->SetText("code");
  for (bool success : {true, false}) {
    FormReplyEvent reply;
    reply.Success = success;
    World.Engine().ScheduleEvent(reply, User);
    EXPECT_EQ(form->Field->Text(), success ? "code" : "");
    EXPECT_EQ(World.Count("InputRequestFinishedEvent"), 1);
  }
}

}  // namespace
