/*
 * Checks that a currency table returns the view stored under a number, and that the view swaps
 * picture and placeholder.
 */
#include "menus/upgrades/currency_icons.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;
namespace {

class CurrencyIcons : public ModuleTest {};

TEST_F(CurrencyIcons, ATableFindsTheIconOfASlotsPrice) {
  auto table = Add("Table")->AddComponent<CurrencyIconTable>();
  const auto view = Make([](GameObject& object) {
    auto currency = object.AddComponent<CurrencyIconView>();
    currency->Icon = Ui::Icon(object, "Icon");
    currency->ImageObject = currency->Icon->GetGameObject();
    currency->TintedGraphic = currency->Icon->GetComponent<Graphic>();
    currency->Placeholder = Ui::Child(object, "Placeholder");
    return currency;
  });
  table->Entries = {{3, view}};
  // Only 3 is in the table, so looking up 2 must give null.
  EXPECT_FALSE(table->Lookup(2));
  table->Lookup(3)->Set("coin", false);
  EXPECT_TRUE(view->ImageObject->ActiveSelf() && !view->Placeholder->ActiveSelf());
  EXPECT_EQ(view->TintedGraphic->Color(), view->ColourB);
  // Without a key the placeholder takes the place of the picture that was shown before.
  view->Set("", true);
  EXPECT_TRUE(view->Placeholder->ActiveSelf() && !view->ImageObject->ActiveSelf());
}

}  // namespace
