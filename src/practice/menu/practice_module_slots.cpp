/*
 * Lets the player mount modules in the slots of a vehicle, raise their levels and obtain new ones.
 * Requests arrive as events; the constructor picks the entities concerned out of the targets and
 * passes them to the methods that change the state. What is mounted is held twice: in a kept
 * record, and as components on the module and the slot. Mounting and unmounting change both
 * together, while sharing the account rebuilds the components from the record. The record is null
 * until then, so the account must be shared before a slot is used.
 */
#include <algorithm>

#include "menus/upgrades/screen/slot_view_binding.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/groups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/items/module_components.h"
#include "practice/practice_items.h"

namespace game {
namespace {

constexpr EntityId FirstSlot = 300;
constexpr int SlotsOfAKind = PracticeStock::SlotsOfAKind, SlotCount = 2 * SlotsOfAKind;

/// Manages the slots for modules, and the levels of modules. An upgrade requires points, but doesn't use them up.
class ModuleSlotDesk : public PracticeDesk {
 public:
  explicit ModuleSlotDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<SlotMountEvent>(
        [this](auto&, const Targets& targets) { Mount(OwnedModule(targets), Target<SlotComponent>(targets)); });
    Answer<SlotUnmountEvent>([this](auto&, const Targets& targets) { Unmount(OwnedModule(targets)); });
    const auto chooseVehicle = [this](auto&, const Targets& targets) {
      if (Target<ItemDisplayName>(targets)) ExchangeModules(targets.front()->Id());
    };
    Answer<MountItemEvent>(chooseVehicle);
    Answer<OwnerRowClickedEvent>(chooseVehicle);
    Answer<MarketItemRequestEvent>(
        [this](auto&, const Targets& targets) { Obtain(Target<UpgradeLevelsComponent>(targets)); });
    Answer<UpgradePrimaryRequestEvent>([this](auto&, const Targets& targets) { Upgrade(OwnedModule(targets), false); });
    Answer<ItemRequestEvent>([this](auto&, const Targets& targets) { Upgrade(OwnedModule(targets), true); });
  }

  /// Shares the slots, those of the weapon first. The third slot of each part is for active modules, and locked at
  /// first.
  void ShareAccount() override {
    slots = Player.Kept<Slots>();
    // The first three rows stand as written, and the fourth is repeated until there are as many
    // rows as modules. With six modules, rows four to six are equal.
    Player.Share(PracticeStock::SlotLevels, "slot levels", {Make<SlotLevelTable>([](auto& table) {
                   table.Rows = {{1, 2, 4, 6, 8, 10}, {3, 4, 5, 6, 8, 10}, {2, 4, 6, 8, 9, 10}, {2, 3, 5, 7, 9, 10}};
                   const auto ofActive = table.Rows.back();
                   const auto count =
                       std::ranges::count(PracticeItem::All(), PracticeItem::Module, &PracticeItem::Kind);
                   table.Rows.resize(static_cast<std::size_t>(count), ofActive);
                 })});
    // With three slots of a kind, indices 0 to 2 get the ids 300 to 302 and kind 1 for the weapon,
    // and 3 to 5 get 303 to 305 and kind 0 for the hull. Mount compares this kind with that of the
    // module.
    for (std::uint8_t index = 0; index < SlotCount; ++index) {
      std::vector<ComponentPointer> components{
          std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId),
          std::make_shared<ItemSlotGroupComponent>(FirstSlot + index),
          Make<SlotComponent>([=](auto& slot) { slot.Index = index, slot.Value = index % SlotsOfAKind == 2 ? 2 : 1; }),
          Make<ItemKindComponent>([=](auto& kind) { kind.Kind = index < SlotsOfAKind ? 1 : 0; }),
          Make<SlotFlagComponent>()};
      if (index % SlotsOfAKind == 2 && !IsOpen(FirstSlot + index)) components.push_back(Make<SlotLockComponent>());
      Player.Share(FirstSlot + index, "module slot", components);
    }
    // The record already holds these modules, so Show is enough to restore their components. A
    // module that the client can't find loses its entry, so modules must be shared before this
    // loop runs.
    for (const EntityId slot : slots->Modules.Keys()) {
      ServerEntity* module = Client.Find(slots->Modules.At(slot));
      module ? Show(*module, Client.Get(slot)) : void(slots->Modules.Remove(slot));
    }
  }

  /// Shows the points of all mounted modules, because crates contain more of them.
  void OnStockChanged() override {
    for (const auto& [slot, module] : slots->Modules) ShowSteps(Client.Get(module), slot);
  }

  // A battle can raise the mounted weapon or hull to level 2, so the two third slots, 302 and 305,
  // are checked here.
  void OnBattleFought(const IdLookupTables&) override {
    for (const EntityId slot : {FirstSlot + 2, FirstSlot + 5}) {
      ServerEntity* last = Client.Find(slot);
      if (last && IsOpen(slot)) Client.Remove<SlotLockComponent>(*last);
    }
  }

 private:
  using ModulesBySlot = OrderedMap<EntityId, EntityId>;
  // `Modules` leads from slot to module. If `OfOthers` has an entry for the current vehicle, it
  // dates from the last time that vehicle was left, and the next exchange overwrites it; read
  // `Modules` instead.
  struct Slots {
    ModulesBySlot Modules;
    EntityId Vehicle = PracticeStock::FirstVehicle;  // vehicle that has `Modules`
    std::map<EntityId, ModulesBySlot> OfOthers;
    std::set<EntityId> Opened;  // third slots that were unlocked
    RECORD(Modules, Vehicle, OfOthers, Opened)
  };

  /// Whether a third slot is unlocked. The slot opens when the mounted part reaches level 2, and then stays open.
  bool IsOpen(EntityId slot) {
    const PracticeStock& stock = PracticeStock::Of(Player);
    const EntityId kind = slot < FirstSlot + SlotsOfAKind ? PracticeStock::Weapon : PracticeStock::Hull;
    const ServerEntity* worn = stock.Owned(stock.MountedInsteadOf(kind));
    // The level is that of the part mounted now, but the answer is written down, so a part of
    // level 1 mounted later doesn't lock the slot again.
    if (worn && worn->GetComponentOf<LevelComponent>().Level > 1) slots->Opened.insert(slot);
    return slots->Opened.contains(slot);
  }
  // The current modules must be saved under the old vehicle before Unmount empties the record.
  // Then the modules last used with the chosen vehicle are mounted. A vehicle chosen for the first
  // time gets an empty map, and so empty slots.
  void ExchangeModules(EntityId chosen) {
    if (chosen == slots->Vehicle) return;
    slots->OfOthers[std::exchange(slots->Vehicle, chosen)] = slots->Modules;
    for (const EntityId module : slots->Modules.Values()) Unmount(Client.Find(module));
    for (const auto& [slot, module] : slots->OfOthers[chosen]) Mount(Client.Find(module), Client.Find(slot));
  }

  // Slots 300 to 305 get 320 to 325 for their steps, which keeps these ids apart from those of the
  // slots.
  static EntityId StepsOf(EntityId slot) { return slot + 20; }

  // Takes the first target that has the component and looks up its id in the client. The result is
  // null if no target has it; the methods that receive it check for that.
  template <class T>
  ServerEntity* Target(const Targets& targets) const {
    for (const EntityPointer& target : targets) {
      if (target->HasComponentOf<T>()) return Client.Find(target->Id());
    }
    return nullptr;
  }
  ServerEntity* OwnedModule(const Targets& targets) const { return Target<ItemLevelComponent>(targets); }
  // The points belong to the data entity of the market item, not to the owned module. Without such
  // an entity they count as 0.
  std::int64_t PointsOf(EntityId market) const {
    const ServerEntity* data = Client.Find(PracticeStock::DataOf(market));
    return data ? data->GetComponentOf<ProgressPointsComponent>().Points : 0;
  }

  // All refusals come before the first change, so a module that doesn't fit stays where it was. A
  // module moved from slot 300 to 301 leaves 300 empty, and the one that was in 301 is unmounted,
  // not swapped.
  void Mount(ServerEntity* module, ServerEntity* slot) {
    if (!module || !slot || slot->HasComponentOf<SlotLockComponent>()) return;
    if (module->GetComponentOf<ItemKindComponent>().Kind != slot->GetComponentOf<ItemKindComponent>().Kind) return;
    Unmount(module);
    if (const EntityId* other = slots->Modules.Find(slot->Id())) Unmount(Client.Find(*other));
    slots->Modules[slot->Id()] = module->Id();
    Show(*module, *slot);
  }
  // Leaves `slots->Modules` alone, so it serves new mounts as well as those restored with the
  // account. Unmount has to take back whatever is added here.
  void Show(ServerEntity& module, ServerEntity& slot) {
    Client.Add(module, Make<FlaggedMarker>());
    Client.Add(module, Make<MountedSlotComponent>([&](auto& place) { place.SlotId = slot.Id(); }));
    const ServerEntity& look = Client.Get(PracticeStock::DataOf(PracticeStock::MarketOf(module.Id())));
    Client.Add(slot,
               Make<IconKeyComponent>([&](auto& icon) { icon.Key = look.GetComponentOf<EntityKeyComponent>().Key; }));
    ShowSteps(module, slot.Id());
  }
  /// Shares the points of a mounted module, so that its slot shows when the module can rise.
  void ShowSteps(const ServerEntity& module, EntityId slot) {
    Player.Share(StepsOf(slot), "steps of a slot",
                 {std::make_shared<ItemSlotGroupComponent>(slot), Make<StepThresholds>([&](auto& steps) {
                    // The level doubles as an index: at level 2 the next requirement is
                    // `Thresholds[2]`, the same entry that Upgrade checks.
                    steps.NextStep = static_cast<int>(module.GetComponentOf<ItemLevelComponent>().Level);
                    for (const auto& level : module.GetComponentOf<UpgradeLevelsComponent>().Levels)
                      steps.Thresholds.push_back(level.Requirement);
                  }),
                  Make<ProgressPointsComponent>(
                      [&](auto& points) { points.Points = PointsOf(PracticeStock::MarketOf(module.Id())); })});
  }

  // Null or a module without a slot is accepted and changes nothing. The slot id is copied first,
  // because the component that holds it is removed at the end.
  void Unmount(ServerEntity* module) {
    if (!module || !module->HasComponentOf<MountedSlotComponent>()) return;
    const EntityId slot = module->GetComponentOf<MountedSlotComponent>().SlotId;
    slots->Modules.Remove(slot);
    Client.Remove<IconKeyComponent>(Client.Get(slot));
    Client.Unshare(StepsOf(slot));
    Client.Remove<FlaggedMarker>(*module);
    Client.Remove<MountedSlotComponent>(*module);
  }

  // The level is the index of the next upgrade: with ten entries, level 9 can still rise and level
  // 10 can't. The balance is charged after the other checks, so a refused upgrade costs nothing.
  void Upgrade(ServerEntity* module, bool isForGems) {
    if (!module) return;
    const auto& steps = module->GetComponentOf<UpgradeLevelsComponent>().Levels;
    const std::int64_t level = module->GetComponentOf<ItemLevelComponent>().Level;
    if (level >= std::ssize(steps) || PointsOf(PracticeStock::MarketOf(module->Id())) < steps[level].Requirement)
      return;
    const UpgradeLevelRecord& next = steps[level];
    if (!Player.ChangeBalance(isForGems ? PracticeMoney{.Gems = -next.SecondaryCost}
                                        : PracticeMoney{.Coins = -next.PrimaryCost}))
      return;
    Client.Change<ItemLevelComponent>(*module, [](auto& raised) { ++raised.Level; });
    Client.Send(Make<ItemLevelChangedEvent>(), {module});
    if (!module->HasComponentOf<MountedSlotComponent>()) return;
    // The steps of a mounted module are a separate entity. Its `NextStep` must rise with the
    // level, or the slot would keep pointing at the requirement just met.
    ServerEntity& shown = Client.Get(StepsOf(module->GetComponentOf<MountedSlotComponent>().SlotId));
    Client.Change<StepThresholds>(shown, [](auto& raised) { ++raised.NextStep; });
    Client.Send(Make<ItemLevelChangedEvent>(), {&shown});
  }

  // Refuses entities with an item link and modules that the player already owns, so none is given
  // twice. The first threshold must be reached, but nothing is deducted here.
  void Obtain(ServerEntity* market) {
    if (!market || market->HasComponentOf<ItemLinkComponent>() || Client.Find(PracticeStock::OwnedOf(market->Id())))
      return;
    const EntityId id = market->Id();
    if (PointsOf(id) < market->GetComponentOf<UpgradeLevelsComponent>().FirstThreshold.Points) return;
    PracticeStock::Of(Player).Give(id, 1);
  }

  std::shared_ptr<Slots> slots;
};
PRACTICE_DESK(12, ModuleSlotDesk);

}  // namespace
}  // namespace game
