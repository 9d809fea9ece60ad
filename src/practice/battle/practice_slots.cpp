#include "practice/battle/practice_slots.h"

#include "battle/hud/timers/countdowns.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "model/groups.h"
#include "model/vehicle/slot_state.h"
#include "model/vehicle/slot_use.h"
#include "practice/battle/practice_modules.h"
#include "practice/practice_items.h"

namespace game {

BATTLE_TOPIC(30, PracticeSlots);

static bool IsUsedUp(const ServerEntity& slot) {
  const auto* stock = slot.TryGetComponentOf<SlotStockComponent>();
  return stock && stock->Count <= 0;
}

/// Returns the item in a slot. The repair kit is not on the market.
static const PracticeItem& ItemIn(EntityId module) {
  static constexpr PracticeItem repairKit{.Key = "repair", .Pause = 20};
  return module == 0 ? repairKit : PracticeItem::Get(module);
}

PracticeSlots::PracticeSlots(PracticeBattle& battle) : BattleTopic(battle) {
  Answer<SlotUseRequest>([this](auto&, auto& targets) {
    if (!targets.empty()) Use(static_cast<int>(targets.front()->Id() - IdOf(0)));
  });
}

const PracticeModule& PracticeSlots::ModuleAt(int place) const {
  static constexpr PracticeModule kit;
  if (place == RepairKit) return kit;
  const PracticeVehicle& vehicle = Battle.Person().Vehicle;
  return place == WeaponModule ? vehicle.OfWeapon : vehicle.OfHull;
}

/// Shares the slots: the repair kit, which every player has, and active modules. A light on the vehicle shows whether a
/// module is ready; it follows the `ChargePool`.
void PracticeSlots::OnReady() {
  constexpr int repairKits = 5;
  for (const int place : Places) {
    const PracticeModule& module = ModuleAt(place);
    if (place != RepairKit && module.Item == 0) continue;
    const PracticeItem& item = ItemIn(module.Item);
    std::vector<ComponentPointer> components{
        std::make_shared<VehicleGroupComponent>(Battle.Person().VehicleId()),
        Make<SlotIndexComponent>([=](auto& slot) { slot.Index = static_cast<std::uint8_t>(place); }),
        Make<SlotIconComponent>([&](auto& look) { look.Key = item.Key; }),
        Make<SlotChargesComponent>([](auto& charges) { charges.Max = charges.Charges = 1; }),
        Make<SlotRateComponent>(),
        Make<SlotUsableComponent>()};
    if (place == RepairKit) {
      components.push_back(Make<SlotStockComponent>([](auto& stock) { stock.Count = repairKits; }));
    } else {
      components.push_back(Make<ChargePool>([](auto& store) { store.Max = store.Current = 1; }));
      components.push_back(Make<PoolRegeneration>([&](auto& store) { store.Rate = 1 / item.Pause; }));
      components.push_back(Make<ModuleChargeCost>([](auto& use) { use.Cost = 0.99f; }));
    }
    PracticeModules::AddSettings(components, module);
    Client.Share(IdOf(place), components, "slot");
  }
  Block();
}

void PracticeSlots::Block() {
  const PracticeFighter& person = Battle.Person();
  if (!person.IsHere()) return;
  const bool isWhole = person.VehicleEntity().GetComponentOf<HealthComponent>().Value >= person.Vehicle.Health;
  for (const int place : Places) {
    ServerEntity* slot = Client.Find(IdOf(place));
    const EntityId module = ModuleAt(place).Item;
    if (!slot) continue;
    const bool isRepair = module == 0 || module == PracticeItem::FieldRepair;
    const bool isUseless = !person.IsAlive() || (isRepair && isWhole);
    if (isUseless == slot->HasComponentOf<SlotBlockedComponent>()) continue;
    isUseless ? Client.Add(*slot, Make<SlotBlockedComponent>()) : Client.Remove<SlotBlockedComponent>(*slot);
  }
}

void PracticeSlots::Use(int place) {
  if (!Battle.Person().IsAlive()) return;
  ServerEntity* slot = Client.Find(IdOf(place));
  if (!slot || !slot->HasComponentOf<SlotUsableComponent>() || slot->HasComponentOf<SlotBlockedComponent>()) return;
  const PracticeModule& module = ModuleAt(place);
  const float pause = ItemIn(module.Item).Pause;
  Client.Remove<SlotUsableComponent>(*slot);
  if (slot->HasComponentOf<ChargePool>()) Client.Change<ChargePool>(*slot, [](auto& store) { store.Current = 0; });
  if (slot->HasComponentOf<SlotStockComponent>())
    Client.Change<SlotStockComponent>(*slot, [](auto& stock) { --stock.Count; });
  if (IsUsedUp(*slot)) {
    Client.Add(*slot, Make<SlotOverlayMarker>());
  } else {
    Client.Add(*slot, Make<SlotCooldownComponent>([&](auto& cooldown) {
      cooldown.Duration = static_cast<int>(pause * 1000);
      cooldown.Start = MomentOf(Later.Now);
    }));
    loads[place].Left = pause;
    AwaitLoad(place);
  }
  Client.Send(Make<SlotChangedEvent>(), {slot});
  Battle.Topic<PracticeModules>().Use(Battle.Person(), module);
}

void PracticeSlots::AwaitLoad(int place) {
  Load& load = loads[place];
  load.Since = Later.Now;
  Later.After(load.Left / loadRate, [=, this, number = ++load.Number] {
    if (number == loads[place].Number) FinishLoad(place);
  });
}

void PracticeSlots::FinishLoad(int place) {
  ServerEntity* slot = Client.Find(IdOf(place));
  if (!slot || slot->HasComponentOf<SlotUsableComponent>() || IsUsedUp(*slot)) return;
  if (slot->HasComponentOf<SlotCooldownComponent>()) Client.Remove<SlotCooldownComponent>(*slot);
  Client.Add(*slot, Make<SlotUsableComponent>());
  Client.Send(Make<SlotChangedEvent>(), {slot});
}

void PracticeSlots::SetLoadRate(float rate) {
  const float before = std::exchange(loadRate, rate);
  if (before == rate) return;
  for (const int place : Places) {
    ServerEntity* slot = Client.Find(IdOf(place));
    if (!slot) continue;
    Client.Change<SlotRateComponent>(*slot, [=](auto& speed) { speed.Factor = rate; });
    Client.Send(Make<SlotRateChangedEvent>(), {slot});
    if (slot->HasComponentOf<PoolRegeneration>())
      Client.Change<PoolRegeneration>(*slot, [=](auto& store) { store.Rate *= rate / before; });
    if (!slot->HasComponentOf<SlotCooldownComponent>()) continue;
    loads[place].Left -= (Later.Now - loads[place].Since) * before;
    AwaitLoad(place);
  }
}

void PracticeSlots::Refill() {
  for (const int place : Places) {
    ServerEntity* slot = Client.Find(IdOf(place));
    if (!slot) continue;
    if (slot->HasComponentOf<SlotStockComponent>())
      Client.Change<SlotStockComponent>(*slot, [](auto& stock) { ++stock.Count; });
    if (slot->HasComponentOf<ChargePool>())
      Client.Change<ChargePool>(*slot, [](auto& store) { store.Current = store.Max; });
    if (slot->HasComponentOf<SlotOverlayMarker>()) Client.Remove<SlotOverlayMarker>(*slot);
    FinishLoad(place);
    Client.Send(Make<SlotChangedEvent>(), {slot});
  }
}

void PracticeSlots::ShowEffect(EntityId module, float seconds) {
  for (const int place : {HullModule, WeaponModule}) {
    ServerEntity* slot = ModuleAt(place).Item == module ? Client.Find(IdOf(place)) : nullptr;
    if (!slot) continue;
    // After a supply crate, the module can be used again before its last effect ends.
    if (slot->HasComponentOf<SlotEffectComponent>()) Client.Remove<SlotEffectComponent>(*slot);
    const auto effect = Make<SlotEffectComponent>([&](auto& shown) {
      shown.Duration = seconds * 1000;
      shown.Start = MomentOf(Later.Now);
    });
    Client.Add(*slot, effect);
    Later.After(seconds, [=, this] {
      ServerEntity* slot = Client.Find(IdOf(place));
      if (slot && slot->TryGetComponentOf<SlotEffectComponent>() == effect.get())
        Client.Remove<SlotEffectComponent>(*slot);
    });
  }
}

}  // namespace game
