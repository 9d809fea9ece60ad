/*
 * Sets up a widget world with a tooltip and makes upgradable modules in it. Each module consists
 * of a market entity and an owned entity, joined by a view model kept under the market id.
 */
#pragma once

#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "model/items/item_components.h"
#include "ui/tooltips/tooltip_prefab.h"
#include "ui/widget_world.h"

/// A menu with item models.
struct ModuleFixture : testing::Test {
  explicit ModuleFixture(const std::vector<std::string_view>& systems = {}) : World(systems) {
    ServiceRegistry::Instance().Register<ItemModelProvider>(Models);
    BuildTooltip(*Ui::Child(*World.Canvas, "Tooltip"));
  }

  WidgetWorld World;
  // The registry shares this provider. Member initialisers run before the constructor's body, so
  // it exists when it is registered.
  std::shared_ptr<ItemModelProvider> Models = std::make_shared<ItemModelProvider>();

  /// Returns an owned module with enough points for its next level.
  UpgradableItem Module(const std::string& name, std::uint8_t kind, std::uint8_t grade) {
    IEntity &market = World.Entity(name), &owned = World.Entity("owned");
    market.AddComponentOf<ItemTextComponent>().Name = name;
    market.AddComponentOf<ItemKindComponent>().Kind = kind;
    market.AddComponentOf<ItemGradeComponent>().Grade = grade;
    market.AddComponentOf<ItemSlotComponent>();
    // Market and owned entity both get five default levels.
    for (IEntity* each : {&market, &owned}) each->AddComponentOf<UpgradeLevelsComponent>().Levels.resize(5);
    owned.AddComponentOf<ItemLevelComponent>();
    owned.AddComponentOf<ProgressPointsComponent>().Points = 100;
    auto model = Models->Get<UpgradableItemViewModel>(market.Id());
    model->SetMarketEntity(market.Share());
    // One entity serves as owned item and as source of progress, so level and points come from the
    // same place.
    model->OwnedItem = model->ProgressEntity = owned.Share();
    return model;
  }
};
