/*
 * Builds a small world of modules, slots and balances and stands in for the server. The
 * constructor creates the carriers, slots and modules, and the helpers then change the state as a
 * server's answer would, since nothing here reacts to a request by itself. Requests go the other
 * way: the engine hands events to a listener, which keeps the interesting ones as text until a
 * test collects them. A module's model ties together its market entity, a data entity with points
 * and stats and, once owned, a further entity with its level.
 */
#pragma once

#include "menus/items/item_use.h"
#include "menus/navigation/link_kind.h"
#include "menus/settings/content_world.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "platform/ui/ui.h"

namespace test {

using namespace game;

/// A signed-in player with a hull, a gun, six slots and three modules. The test acts as the server.
///
/// The player owns Plate (hull, level 2) and Loader (gun, level 0), but not Shield (hull, grade 1). All have 30 points.
/// The step from level n needs 10 (n + 1) points. It costs 100 (n + 1) coins or 10 (n + 1) gems.
class ModuleTest : public ContentTest {
 protected:
  explicit ModuleTest(const std::vector<std::string_view>& installed = {}) : ContentTest(installed) {
    ServiceRegistry::Instance().Register<ItemModelProvider>(std::make_shared<ItemModelProvider>());
    Injected<IEngineService>()->AddEventListener(server);
    user.AddComponentOf<CurrentUserComponent>();
    user.AddComponentOf<PrimaryBalanceComponent>().Amount = 5000;
    user.AddComponentOf<SecondaryBalanceComponent>().Amount = 300;
    // The row is the number in a module's ItemSlotComponent, the column its level. Plate (row 0,
    // level 2) is worth 4 and Loader (row 1, level 0) is worth 5. The expected stats and fractions
    // of the tests rest on these numbers.
    Lobby->AddComponentOf<SlotLevelTable>().Rows = {{0, 2, 4, 6, 8, 10}, {5, 6, 7, 8, 9, 10}};
    hull = AddCarrier<LinkKindMarker1>("Hull", ItemSet::Hulls, {"Armour", 1000, 1300});
    gun = AddCarrier<LinkKindMarker0>("Gun", ItemSet::Weapons, {"Damage", 100, 160});
    for (std::uint8_t i = 0; i < 6; ++i) {
      IEntity& slot = *slots.emplace_back(&Entity(FormatText("Slot{0}", i)));
      slot.AddComponentOf<SlotComponent>([i](SlotComponent& place) { place.Index = i, place.Value = 7; });
      // Slots 0 to 2 take kind 1, the gun's modules, and slots 3 to 5 take kind 0, the hull's.
      slot.AddComponentOf<ItemKindComponent>([i](auto& kind) { kind.Kind = i < 3 ? 1 : 0; });
    }
    Own(*(plate = AddModule("Plate", 0, 0, 0)), 2);
    Own(*(loader = AddModule("Loader", 1, 0, 1)), 0);
    shield = AddModule("Shield", 0, 1, 1);
  }

  UpgradableItem AddModule(const std::string& name, std::uint8_t kind, std::uint8_t grade, int slot) {
    IEntity& market = AddMarketItem(name);
    auto& levels = market.AddComponentOf<UpgradeLevelsComponent>();
    // Unlocking needs 30 points, exactly what a new module has, so a test has to take away just
    // one point to prevent it.
    levels.FirstThreshold = {30, 0};
    for (int step = 1; step <= 5; ++step) levels.Levels.push_back({10 * step, 100 * step, 10 * step});
    IEntity& data = Entity(name + " data");
    data.AddComponentOf<ProgressPointsComponent>().Points = 30;
    data.AddComponentOf<EntityKeyComponent>().Key = ToLower(name);
    // Range runs from 10 to 20 over the levels 0 to 5, so level 2 gives 10 + 10 * 2 / 5 = 14.
    data.AddComponentOf<ItemStatsComponent>().Stats = {
        {.Label = "Range", .Interpolated = true, .Values = {10, 20}, .Unit = "m", .Format = "0", .ShowNext = true},
        {.Label = "Weight", .Interpolated = true, .Values = {7, 7}, .Unit = "t"}};
    auto model = Modules::ItemModels->Get<UpgradableItemViewModel>(market.Id());
    model->SetMarketEntity(market.Share());
    model->ProgressEntity = model->LinkedObjectEntity = model->LinkedNameEntity = data.Share();
    Modules::ItemModels->Add(ItemSet::Modules, model);
    market.AddComponentOf<ItemKindComponent>().Kind = kind;
    market.AddComponentOf<ItemGradeComponent>().Grade = grade;
    market.AddComponentOf<ItemSlotComponent>([slot](auto& place) { place.Slot = slot; });
    return model;
  }

  // Also works in the middle of a test, for a module that was only on the market until then. The
  // marker goes on last, when the levels, the level and the holder are in place.
  void Own(UpgradableItemViewModel& module, int level) {
    IEntity& owned = AddOwned(module);
    owned.AddComponent(module.Market().ShareComponentOf<UpgradeLevelsComponent>());
    owned.AddComponentOf<ItemLevelComponent>().Level = level;
    owned.AddComponentOf<ItemHolder>([this](auto& holder) { holder.UserId = user.Id(); });
    owned.AddComponentOf<OwnedMarker>();
  }
  // Plays the server's answer to a mount request: the model and the owned entity both get the
  // slot, and a short run lets the systems follow. The module must be owned, and its kind is not
  // compared with the slot's.
  void Mount(UpgradableItemViewModel& module, int slot) {
    module.AttachedObject = slots[slot]->Share();
    module.Owned().AddComponentOf<FlaggedMarker>();
    module.Owned().AddComponentOf<MountedSlotComponent>([&](auto& mounted) { mounted.SlotId = slots[slot]->Id(); });
    Run(0.05f);
  }
  void Unmount(UpgradableItemViewModel& module) {
    module.AttachedObject = nullptr;
    module.Owned().RemoveComponentOf<FlaggedMarker>();
    module.Owned().RemoveComponentOf<MountedSlotComponent>();
    Run(0.05f);
  }
  void SetLevel(UpgradableItemViewModel& module, int level) {
    module.Owned().GetComponentOf<ItemLevelComponent>().Level = level;
    Engine().ScheduleEventOfType<ItemLevelChangedEvent>(module.Owned());
    Run(0.05f);
  }
  // Sends no event and runs no frames, so call it before the screen is shown or cause a refresh
  // afterwards.
  static void SetPoints(UpgradableItemViewModel& module, std::int64_t points) {
    module.ProgressEntity->GetComponentOf<ProgressPointsComponent>().Points = points;
  }
  void SetBalances(std::int64_t primary, std::int64_t secondary) {
    user.GetComponentOf<PrimaryBalanceComponent>().Amount = primary;
    user.GetComponentOf<SecondaryBalanceComponent>().Amount = secondary;
    Engine().ScheduleEventOfType<BalanceChangedEvent>(user);
    Run(0.05f);
  }

  /// Returns the requests and links since the last call, each with the names of its targets.
  std::vector<std::string> Requests() { return std::exchange(server.Heard, {}); }

  IEntity& user = Entity("User");
  std::vector<IEntity*> slots;
  std::shared_ptr<ItemModelAccessors> hull, gun;
  UpgradableItem plate, loader, shield;

 private:
  struct Server : game::IEventListener {
    std::vector<std::string> Heard;
    void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) override {
      std::string line(ClassOf(event).Name);
      // Names that start with Slot pass, except SlotLockChangedEvent. Requests pass by their
      // ending, as UpgradePrimaryRequestEvent does. The UnitRecord alternative stands outside the
      // anchored group.
      if (!TextPattern("^(Slot(?!LockChanged).*|.*(Item|Primary)Request|ItemRequest|OpenLink|SecondaryShortfall|"
                       "OwnerRowClicked)Event$"
                       "|UnitRecord")
               .IsMatch(line))
        return;
      for (IEntity* target : targets) line += ", " + target->Name();
      if (auto* record = dynamic_cast<UnitRecord*>(&event)) line += FormatText(", {0}", record->Value);
      Heard.push_back(line);
    }
  };

  IEntity& AddMarketItem(const std::string& name) {
    IEntity& market = Entity(name);
    market.AddComponentOf<ItemTextComponent>([&](auto& text) { text.Name = name, text.Description = "About " + name; });
    return market;
  }
  // The model needs its market entity first, because the link stores that entity's id. The prefix
  // tells the owned entity from the market one in the texts of Requests().
  IEntity& AddOwned(ItemViewModel& item) {
    IEntity& owned = Entity("own " + item.Name());
    item.SetOwnedItem(owned.Share());
    owned.AddComponentOf<ItemLinkComponent>().MarketId = item.Market().Id();
    return owned;
  }
  template <class Marker>
  std::shared_ptr<ItemModelAccessors> AddCarrier(const std::string& name, ItemSet set, const StatRange& stat) {
    IEntity& market = AddMarketItem(name);
    market.AddComponentOf<Marker>();
    market.AddComponentOf<ItemDetailsComponent>().Records = {stat};
    auto model = Modules::ItemModels->Get<ItemModelAccessors>(market.Id());
    model->SetMarketEntity(market.Share());
    AddOwned(*model).template AddComponentOf<FlaggedMarker>();
    Modules::ItemModels->Add(set, model);
    return model;
  }

  static inline Server server;  // static, because the engine can send events until the end of the program
};

}  // namespace test
