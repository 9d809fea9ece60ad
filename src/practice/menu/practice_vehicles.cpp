#include <algorithm>

#include "menus/daily/entry_costs.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_slot_components.h"
#include "model/items/module_components.h"
#include "model/items/reward_components.h"
#include "practice/practice_items.h"

namespace game {
namespace {

/// Shares the player's vehicles, and sells more of them. At level 5, the player gets one more. Each has a name and
/// mounted items of its own.
class VehicleDesk : public PracticeDesk {
 public:
  explicit VehicleDesk(PracticePlayer& player) : PracticeDesk(player) {
    AnswerAbout<OwnerRowClickedEvent>([this](auto&, EntityId vehicle) { Choose(vehicle); });
    AnswerAbout<MountItemEvent>([this](auto&, EntityId mounted) { Choose(mounted); });  // can also be an item
    Answer<PurchaseItemSecondaryEvent>([this](auto& purchase, const Targets& targets) {
      if (targets.size() == 2 && targets[1]->Id() == SlotForSale && purchase.Quantity == 1) SellVehicle();
    });
  }

  void ShareAccount() override {
    belongings = Player.Kept<PracticeStock::Belongings>();
    hasVehicleOfLevel = Player.Level() >= LevelWithVehicle;
    OfferSlots();
    for (const EntityId id : Vehicles()) ShareVehicle(id);
    List();
  }
  void OnSecond() override {
    if (hasVehicleOfLevel || Player.Level() < LevelWithVehicle) return;
    hasVehicleOfLevel = true;
    ShareVehicle(VehicleOfLevel);
    List();
  }
  void OnStockChanged() override { List(); }
  void OnCommand(INetCommand& command) override {
    auto* change = dynamic_cast<ComponentChangeCommand*>(&command);
    const auto* own = change ? dynamic_cast<ItemDisplayName*>(change->Component.get()) : nullptr;
    if (!own || !belongings || !IsVehicle(change->Entity->Id())) return;
    constexpr int longest = 64;  // letters
    belongings->Names[change->Entity->Id()] = TextCut(own->Name, 0, std::min(TextLength(own->Name), longest));
    List();
  }

 private:
  static constexpr EntityId SlotForSale = 170, SlotOfLevel = 171;  // on the market
  static constexpr EntityId VehicleOfLevel = 169;
  static constexpr int LevelWithVehicle = 5;
  static constexpr const char* Names[] = {"Scout", "Guard", "Hunter", "Courier", "Titan"};
  static constexpr int FreeVehicles = 2, MostVehicles = std::size(Names);

  // A slot costs this many gems. The player's first one is cheaper, and each one after it costs more.
  static constexpr int PriceOfSlot = 200, MoreForEachSlot = 50, FirstDiscount = 50;  // the discount is in percent

  std::vector<EntityId> Vehicles() const {
    std::vector<EntityId> ids;
    for (int i = 0; i < FreeVehicles + belongings->BoughtVehicles; ++i) ids.push_back(PracticeStock::FirstVehicle + i);
    if (hasVehicleOfLevel) ids.push_back(VehicleOfLevel);
    return ids;
  }
  bool IsVehicle(EntityId id) const { return std::ranges::count(Vehicles(), id) > 0; }

  void ShareVehicle(EntityId id) {
    const auto place = static_cast<int>(id - PracticeStock::FirstVehicle);
    const auto given = belongings->Names.find(id);
    const char* first = id == VehicleOfLevel ? "Ranger" : Names[place];
    const std::string name = given != belongings->Names.end() ? given->second : Words(first);
    std::vector<ComponentPointer> components{
        Make<ItemDisplayName>([&](auto& own) { own.Name = name; }),
        Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; }), Make<OwnedMarker>(),
        Make<OwnerEntryComponent>()};
    if (id == VehicleOfLevel) {
      components.push_back(Make<HiddenFromCount>());  // the player can still buy as many others
    } else if (place >= FreeVehicles) {  // the price of the next slot depends on the number of vehicles with an owner
      components.insert(components.begin(), std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId));
      components.push_back(Make<OwnerIdComponent>([](auto& owner) { owner.Owner = PracticePlayer::UserId; }));
    }
    if (id == belongings->Vehicle) components.push_back(Make<FlaggedMarker>());
    Player.Share(id, "vehicle", std::move(components));
  }

  static ComponentPointer Costs() {
    return Make<CostRule>([](auto& rule) { rule.FreeCount = 1, rule.StepCost = MoreForEachSlot; });
  }
  void OfferSlots() {
    Player.Share(
        SlotForSale, "slot for sale",
        {Make<ItemTextComponent>([this](auto& text) { text.Name = Words("New vehicle"); }),
         Make<ItemIconComponent>([](auto& icon) { icon.Key = "lightHull"; }), Make<PrimaryPriceComponent>(),
         Make<SecondaryPriceComponent>([](auto& price) { price.Price = PriceOfSlot; }),
         Make<Capacity>([](auto& most) { most.Limit = MostVehicles; }), Costs(),
         Make<FirstEntryBonusComponent>([](auto& first) { first.Percent = FirstDiscount; }), Make<CapacityLimited>()});
    Player.Share(
        SlotOfLevel, "slot of a level",
        {Make<ItemTextComponent>([this](auto& text) { text.Name = Words("New vehicle"); }),
         Make<ItemIconComponent>([](auto& icon) { icon.Key = "lightHull"; }), Make<PrimaryPriceComponent>(),
         Make<SecondaryPriceComponent>(), Make<LevelSlots>([](auto& slot) { slot.Levels = {LevelWithVehicle}; })});
  }
  /// Sells a vehicle, and mounts it, so that the player can name it at once.
  void SellVehicle() {
    const int bought = belongings->BoughtVehicles;
    if (FreeVehicles + bought >= MostVehicles) return;
    const int usual = PriceOfSlot + static_cast<const CostRule&>(*Costs()).CostOf(bought);
    if (!Player.ChangeBalance({.Gems = bought == 0 ? -usual * (100 - FirstDiscount) / 100 : -usual})) return;
    ++belongings->BoughtVehicles;
    const EntityId vehicle = PracticeStock::FirstVehicle + FreeVehicles + bought;
    ShareVehicle(vehicle);
    MountItemEvent use;
    Client.OnEvent(use, {Client.Get(vehicle).Share()});  // to all desks, because the mounted modules change, too
  }

  /// Updates the names, hulls and weapons in the list of vehicles.
  void List() {
    for (const EntityId id : Vehicles()) {
      ServerEntity* vehicle = Client.Find(id);
      if (!vehicle) continue;
      Client.Change<OwnerEntryComponent>(*vehicle, [&](auto& entry) {
        entry.Name = vehicle->GetComponentOf<ItemDisplayName>().Name;
        entry.FirstId = PracticeStock::OwnedOf(PartOf(id, PracticeStock::Hull));
        entry.SecondId = PracticeStock::OwnedOf(PartOf(id, PracticeStock::Weapon));
      });
    }
  }
  EntityId PartOf(EntityId vehicle, EntityId usual) const {
    if (vehicle == belongings->Vehicle) return PracticeStock::Of(Player).MountedInsteadOf(usual);
    if (const auto parts = belongings->Parts.find(vehicle); parts != belongings->Parts.end()) {
      for (const EntityId part : parts->second) {
        if (PracticeItem::Get(part).Kind == PracticeItem::Get(usual).Kind) return part;
      }
    }
    return usual;
  }

  void Choose(EntityId chosen) {
    if (!IsVehicle(chosen) || chosen == belongings->Vehicle) return;
    ExchangeParts(chosen);
    belongings->Vehicle = chosen;
    for (const EntityId id : Vehicles()) Client.Mark<FlaggedMarker>(Client.Get(id), id == chosen);
    List();
  }
  /// Mounts the items of the chosen vehicle. A vehicle that was never used gets the items that every player has.
  void ExchangeParts(EntityId chosen) {
    const auto parts = belongings->Parts.find(chosen);
    std::set<EntityId> wanted, left;
    for (const auto& [item, isMounted] : belongings->Items) {
      if (isMounted) left.insert(item);
      if (parts == belongings->Parts.end() && PracticeItem::Get(item).OwnedCount > 0) wanted.insert(item);
    }
    if (parts != belongings->Parts.end()) wanted = parts->second;
    belongings->Parts[belongings->Vehicle] = left;
    for (const EntityId item : wanted) PracticeStock::Of(Player).Mount(item);
  }

  std::shared_ptr<PracticeStock::Belongings> belongings;
  bool hasVehicleOfLevel = false;
};
PRACTICE_DESK(3, VehicleDesk);

}  // namespace

PracticeVehicle PracticeStock::VehicleOf(EntityId hull, EntityId gun, EntityId paint, float hullUpgrades,
                                         float gunUpgrades) {
  const PracticeItem &body = PracticeItem::Get(hull), &weapon = PracticeItem::Get(gun);
  return {.Hull = hull,
          .Gun = gun,
          .Paint = paint,
          .Health = std::floor(body.Range().ValueAt(hullUpgrades)),  // a whole number, as the garage shows
          .Speed = body.Second,
          .Damage = std::floor(weapon.Range().ValueAt(gunUpgrades)),
          .Reload = weapon.Second};
}

PracticeVehicle PracticeStock::Vehicle(bool withModules) const {
  const auto mounted = [this](EntityId usual) {
    const EntityId own = MountedInsteadOf(usual);
    return own == 0 ? usual : own;
  };
  const EntityId hull = mounted(Hull), gun = mounted(Weapon), paint = mounted(HullPaint);
  PracticeVehicle vehicle =
      withModules ? VehicleOf(hull, gun, paint, Upgraded(Hull), Upgraded(Weapon)) : VehicleOf(hull, gun, paint);
  vehicle.Sign = PracticeItem::Get(mounted(Flag)).Icon;
  if (!withModules) return vehicle;
  for (const PracticeItem& item : PracticeItem::All()) {
    if (item.Kind != PracticeItem::Module || !IsMounted(item.Id)) continue;
    const auto level = static_cast<std::int32_t>(Owned(item.Id)->GetComponentOf<ItemLevelComponent>().Level);
    const float share = item.ModuleStat().ValueAt(level, PracticeItem::ModuleLevels) / 100;
    vehicle.Modules.push_back({item.Id, level});
    if (item.Id == PracticeItem::Plate) vehicle.Protection = share;
    if (item.IsActive()) (item.Slot == PracticeItem::Weapon ? vehicle.OfWeapon : vehicle.OfHull) = {item.Id, share};
    if (item.Id == PracticeItem::Loader || item.Id == PracticeItem::RapidFire) vehicle.Reload *= 1 - share;
  }
  return vehicle;
}

float PracticeStock::Upgraded(EntityId part) const {
  const ServerEntity* levels = Client.Find(SlotLevels);
  std::vector<LevelSelection> modules;
  for (const PracticeItem& item : PracticeItem::All()) {
    if (item.Kind != PracticeItem::Module || !IsMounted(item.Id)) continue;
    const ServerEntity& module = *Owned(item.Id);
    if (module.GetComponentOf<ItemKindComponent>().Kind != (part == Weapon)) continue;
    modules.push_back(
        {item.ModuleNumber(), static_cast<std::int32_t>(module.GetComponentOf<ItemLevelComponent>().Level)});
  }
  return levels ? StatBarView::Fraction(modules, SlotsOfAKind, levels->GetComponentOf<SlotLevelTable>()) : 0;
}

}  // namespace game
