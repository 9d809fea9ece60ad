/*
 * Turns the slot entities of a person into a cycle of use and load. A request from a game reaches
 * `Use`, which takes away the usable mark and starts a timer through `AwaitLoad`; `FinishLoad`
 * gives the mark back. Blocking is a separate mark beside this cycle, so a slot can be loaded and
 * still refuse. `panels` holds the ids of the slots and the running loads by person, and
 * `SetLoadRate` and `Refill` change loads that are already under way.
 */
#include "practice/battle/practice_slots.h"

#include "battle/hud/timers/countdowns.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "model/groups.h"
#include "model/vehicle/slot_state.h"
#include "model/vehicle/slot_use.h"
#include "practice/battle/practice_modules.h"
#include "practice/battle/practice_objects.h"
#include "practice/practice_items.h"

namespace game {

BATTLE_TOPIC(30, PracticeSlots);

// A slot without a stock component, such as that of a module, is never used up.
static bool IsUsedUp(const ServerEntity& slot) {
  const auto* stock = slot.TryGetComponentOf<SlotStockComponent>();
  return stock && stock->Count <= 0;
}

/// Returns the item in a slot. The repair kit is not on the market.
static const PracticeItem& ItemIn(EntityId module) {
  static constexpr PracticeItem repairKit{.Icon = "repair", .Pause = 20};
  return module == 0 ? repairKit : PracticeItem::Get(module);
}

// The first target is the slot that was used. Its index selects the place, and `Use` then looks up
// the slot of the owner at that place.
PracticeSlots::PracticeSlots(PracticeBattle& battle) : BattleTopic(battle) {
  Answer<SlotUseRequest>([this](auto&, auto& targets) {
    PracticeFighter* user = targets.empty() ? nullptr : Battle.OwnerOf(targets.front());
    for (const int place : Places) {
      if (user && IsAt(place, *targets.front())) return Use(*user, place);
    }
  });
}

const PracticeModule& PracticeSlots::ModuleAt(const PracticeFighter& person, int place) {
  static constexpr PracticeModule kit;
  if (place == RepairKit) return kit;
  return place == WeaponModule ? person.Vehicle.OfWeapon : person.Vehicle.OfHull;
}

// Uses `find` and not `[]`, so a question about a bot adds no panel and simply gets null.
ServerEntity* PracticeSlots::Find(const PracticeFighter& person, int place) const {
  const auto panel = panels.find(person.Number);
  if (panel == panels.end()) return nullptr;
  const auto slot = panel->second.Slots.find(place);
  return slot == panel->second.Slots.end() ? nullptr : Stage.Find(slot->second);
}

bool PracticeSlots::IsAt(int place, const IEntity& slot) {
  const auto* index = slot.TryGetComponentOf<SlotIndexComponent>();
  return index && index->Index == place;
}

/// Shares the slots: the repair kit, which every person has, and active modules. A light on the vehicle shows whether a
/// module is ready; it follows the `ChargePool`. Everybody gets the slots, because a blast comes from one.
void PracticeSlots::OnJoin(PracticeFighter& person) {
  // The place is added to the first id, so the slots ask for the ids 21 (repair kit), 22 (gun) and
  // 24 (hull).
  constexpr int repairKits = 5, firstId = 21;
  for (const int place : Places) {
    const PracticeModule& module = ModuleAt(person, place);
    // Item 0 means "no active module" for hull and gun, but it also stands for the repair kit, so
    // the place must be checked first.
    if (place != RepairKit && module.Item == 0) continue;
    const PracticeItem& item = ItemIn(module.Item);
    std::vector<ComponentPointer> components{
        std::make_shared<VehicleGroupComponent>(person.VehicleId()),
        Make<SlotIndexComponent>([=](auto& slot) { slot.Index = static_cast<std::uint8_t>(place); }),
        Make<SlotIconComponent>([&](auto& look) { look.Key = item.Icon; }),
        Make<SlotChargesComponent>([](auto& charges) { charges.Max = charges.Charges = 1; }),
        Make<SlotRateComponent>(),
        Make<SlotUsableComponent>()};
    if (place == RepairKit) {
      components.push_back(Make<SlotStockComponent>([](auto& stock) { stock.Count = repairKits; }));
    } else {
      components.push_back(Make<ChargePool>([](auto& store) { store.Max = store.Current = 1; }));
      // The pool holds 1, so a rate of 1 / Pause fills it in Pause seconds, the same time that
      // `Use` sets for the load.
      components.push_back(Make<PoolRegeneration>([&](auto& store) { store.Rate = 1 / item.Pause; }));
      components.push_back(Make<ModuleChargeCost>([](auto& use) { use.Cost = 0.99f; }));
    }
    PracticeModules::AddSettings(components, module);
    panels[person.Number].Slots[place] =
        Battle.Topic<PracticeObjects>().ShareOwn(person, firstId + place, std::move(components), "slot", true).Id();
  }
  // New slots start as usable, so the repair kit of an undamaged vehicle must be blocked at once.
  Block(person);
}

void PracticeSlots::OnStart() {
  for (const PracticeFighter& fighter : Battle.Fighters()) Block(fighter);
}

// Nothing here watches the health, so this must be called again after a change of health or life.
void PracticeSlots::Block(const PracticeFighter& person) {
  if (!person.IsPerson() || !person.IsHere()) return;
  const bool isWhole = person.VehicleEntity().GetComponentOf<HealthComponent>().Value >= person.Vehicle.Health;
  for (const int place : Places) {
    ServerEntity* slot = Find(person, place);
    const EntityId module = ModuleAt(person, place).Item;
    if (!slot) continue;
    // With full health, the repair kit and a field repair module are blocked, while other modules
    // stay free.
    const bool isRepair = module == 0 || module == PracticeItem::FieldRepair;
    const bool isUseless = !person.IsAlive() || (isRepair && isWhole);
    Stage.Mark<SlotBlockedComponent>(*slot, isUseless);
  }
}

void PracticeSlots::Use(PracticeFighter& person, int place) {
  if (!person.IsAlive()) return;
  ServerEntity* slot = Find(person, place);
  // Refuses while the slot is still loading or blocked, so repeated requests cost nothing.
  if (!slot || !slot->HasComponentOf<SlotUsableComponent>() || slot->HasComponentOf<SlotBlockedComponent>()) return;
  const PracticeModule& module = ModuleAt(person, place);
  const float pause = ItemIn(module.Item).Pause;
  Stage.Remove<SlotUsableComponent>(*slot);
  if (slot->HasComponentOf<ChargePool>()) Stage.Change<ChargePool>(*slot, [](auto& store) { store.Current = 0; });
  if (slot->HasComponentOf<SlotStockComponent>())
    Stage.Change<SlotStockComponent>(*slot, [](auto& stock) { --stock.Count; });
  // The stock must already be reduced here. The fifth use of a kit leaves 0, so the slot gets the
  // overlay and no load is started.
  if (IsUsedUp(*slot)) {
    Stage.Add(*slot, Make<SlotOverlayMarker>());
  } else {
    Stage.Add(*slot, Make<SlotCooldownComponent>([&](auto& cooldown) {
      // In milliseconds: a pause of 20 becomes 20000. The duration is that of the normal rate; the
      // current rate is in `SlotRateComponent`.
      cooldown.Duration = static_cast<int>(pause * 1000);
      cooldown.Start = Later.In(0);
    }));
    panels[person.Number].Loads[place].Left = pause;
    AwaitLoad(person, place);
  }
  Stage.Send(Make<SlotChangedEvent>(), {slot});
  Battle.Topic<PracticeModules>().Use(person, module);
}

// Starts or restarts the timer for what is left. With 20 seconds left and a rate of 2, it ends
// after 10.
void PracticeSlots::AwaitLoad(const PracticeFighter& person, int place) {
  Load& load = panels[person.Number].Loads[place];
  load.Since = Later.Now;
  // A timer is not cancelled when a new one starts. It keeps the number it was given, and does
  // nothing if the load has a higher one by then. The reference to the load stays valid because a
  // `std::map` does not move its entries.
  Later.After(load.Left / panels[person.Number].LoadRate, [this, place, &load, &person, number = ++load.Number] {
    if (number == load.Number) FinishLoad(person, place);
  });
}

void PracticeSlots::FinishLoad(const PracticeFighter& person, int place) {
  ServerEntity* slot = Find(person, place);
  // After a refill, the old timer still fires. It finds the slot usable and stops here, so the
  // slot is not announced twice.
  if (!slot || slot->HasComponentOf<SlotUsableComponent>() || IsUsedUp(*slot)) return;
  Stage.Remove<SlotCooldownComponent>(*slot);
  Stage.Add(*slot, Make<SlotUsableComponent>());
  Stage.Send(Make<SlotChangedEvent>(), {slot});
}

// The rate must be above 0, because times are divided by it. Calling this with the current rate
// changes nothing.
void PracticeSlots::SetLoadRate(const PracticeFighter& person, float rate) {
  Panel& panel = panels[person.Number];
  const float before = std::exchange(panel.LoadRate, rate);
  if (before == rate) return;
  for (const int place : Places) {
    ServerEntity* slot = Find(person, place);
    if (!slot) continue;
    Stage.Change<SlotRateComponent>(*slot, [=](auto& speed) { speed.Factor = rate; });
    Stage.Send(Make<SlotRateChangedEvent>(), {slot});
    if (slot->HasComponentOf<PoolRegeneration>())
      Stage.Change<PoolRegeneration>(*slot, [=](auto& store) { store.Rate *= rate / before; });
    if (!slot->HasComponentOf<SlotCooldownComponent>()) continue;
    // Subtracts what was loaded at the old rate before the timer restarts. If the rate goes from 1
    // to 2 after 5 of 20 seconds, 15 are left, which take 7.5 seconds.
    panel.Loads[place].Left -= (Later.Now - panel.Loads[place].Since) * before;
    AwaitLoad(person, place);
  }
}

// The stock must grow before `FinishLoad`, which leaves a slot with an empty stock unusable. There
// is no upper limit: 5 unused kits become 6.
void PracticeSlots::Refill(const PracticeFighter& person) {
  for (const int place : Places) {
    ServerEntity* slot = Find(person, place);
    if (!slot) continue;
    if (slot->HasComponentOf<SlotStockComponent>())
      Stage.Change<SlotStockComponent>(*slot, [](auto& stock) { ++stock.Count; });
    if (slot->HasComponentOf<ChargePool>())
      Stage.Change<ChargePool>(*slot, [](auto& store) { store.Current = store.Max; });
    Stage.Remove<SlotOverlayMarker>(*slot);
    FinishLoad(person, place);
    // Sent here too, because `FinishLoad` sends nothing for a slot that was already usable,
    // although its stock or charge may have changed.
    Stage.Send(Make<SlotChangedEvent>(), {slot});
  }
}

void PracticeSlots::ShowEffect(const PracticeFighter& person, EntityId module, float seconds) {
  for (const int place : {HullModule, WeaponModule}) {
    ServerEntity* slot = ModuleAt(person, place).Item == module ? Find(person, place) : nullptr;
    if (!slot) continue;
    const auto effect = Make<SlotEffectComponent>([&](auto& shown) {
      shown.Duration = seconds * 1000;
      shown.Start = Later.In(0);
    });
    // After a supply crate, the module can be used again before its last effect ends.
    Stage.Replace(*slot, effect);
    // Removes the effect only if it is still the same object, so an old timer cannot end a newer
    // countdown. The captured pointer keeps the old object alive, so its address cannot be reused.
    Later.After(seconds, [=, this, &person] {
      ServerEntity* slot = Find(person, place);
      if (slot && slot->TryGetComponentOf<SlotEffectComponent>() == effect.get())
        Stage.Remove<SlotEffectComponent>(*slot);
    });
  }
}

}  // namespace game
