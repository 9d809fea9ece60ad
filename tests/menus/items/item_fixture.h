/*
 * Provides a ready world for tests of buying items: a signed-in user with a balance, the model
 * provider, the text format and the purchase dialog. Tests create their goods with the item
 * helper, which returns the view model.
 */
#pragma once

#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_text_format.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/widget_world.h"

/// A menu in which a user can buy items.
struct ItemFixture : testing::Test {
  explicit ItemFixture(const std::vector<std::string_view>& systems = {}) : World(systems) {}

  // Must stay above User, which is created from it during initialisation.
  WidgetWorld World;
  std::shared_ptr<ItemModelProvider> Models = std::make_shared<ItemModelProvider>();
  IEntity& User = World.Entity("user");

  // A derived fixture that overrides this has to call it, or there is no current user and no
  // dialog.
  void SetUp() override {
    ServiceRegistry::Instance().Register<ItemModelProvider>(Models);
    User.AddComponentOf<CurrentUserComponent>();
    User.AddComponentOf<SecondaryBalanceComponent>().Amount = 100;
    CurrentUser::SetEntity(User.Share());
    World.Make<ItemTextFormat>();
    World.Add("Dialog", &BuildItemPurchaseDialog);
  }

  template <class Model = ItemViewModel, class... Markers>
  std::shared_ptr<Model> Item(const std::string& name, int stack = 1) {
    IEntity& item = World.Entity(name);
    item.AddComponentOf<ItemTextComponent>().Name = name;
    item.AddComponentOf<ItemIconComponent>();
    // The balance of 100 pays for three of these, but not a fourth.
    item.AddComponentOf<SecondaryPriceComponent>().Price = 30;
    item.AddComponentOf<StackMarker>();
    item.AddComponentOf<StackComponent>().Count = stack;
    (item.AddComponentOf<Markers>(), ...);
    auto model = Models->Get<Model>(item.Id());
    model->SetMarketEntity(item.Share());
    return model;
  }
};
