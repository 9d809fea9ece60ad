/*
 * Runs the shop and the inventory of one player: it shares the goods, takes purchases, mounts
 * items, switches between two vehicles and opens crates. ShareAccount must run first, because it
 * loads `belongings`, which nearly every other step reads. A purchase goes from Sell through
 * CanGet and the balance to GiveMore, which records the item and shares its owned entity.
 * Ownership and mounting are held twice, in `belongings` for the account and as entities with a
 * FlaggedMarker for the client, so both must change together.
 */
#include <algorithm>

#include "menus/items/container_models.h"
#include "menus/items/item_use.h"
#include "menus/store/offers/offer_details.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/store_cards.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/items/module_components.h"
#include "model/user/user_components.h"
#include "net/sharing/commands.h"
#include "practice/practice_items.h"
#include "ui/looks/entity_looks.h"
#include "ui/menu/screen_requests.h"

namespace game {

namespace {

// Which of these two entities is shared tells how far the gift has come: neither before the offer,
// Gift while it waits, GiftTaken when it is over.
constexpr EntityId Gift = 190, GiftTaken = 191;

/// Shares the market, and the items that the player owns.
class MarketDesk : public PracticeStock {
 public:
  explicit MarketDesk(PracticePlayer& player) : PracticeStock(player) {
    Answer<PurchaseItemEvent>([this](auto& purchase, auto& targets) { Sell(targets, purchase.Quantity, false); });
    Answer<PurchaseItemSecondaryEvent>(
        [this](auto& purchase, auto& targets) { Sell(targets, purchase.Quantity, true); });
    Answer<MountItemEvent>([this](auto&, auto& targets) {
      // Vehicles are targeted by their own id, while other items arrive as owned entities, whose
      // ids OwnedAmong turns back into market ids.
      IsVehicle(targets) ? ChooseVehicle(targets.front()->Id()) : Mount(OwnedAmong(targets));
    });
    Answer<OwnerRowClickedEvent>([this](auto&, auto& targets) {
      if (IsVehicle(targets)) ChooseVehicle(targets.front()->Id());
    });
    Answer<OfferUsedEvent>([this](auto&, auto& targets) {
      // Here the target is the market item itself, so its id is looked up without MarketOf.
      // Without a target or with an unknown id the item is null, and Mount then does nothing.
      const PracticeItem* item = targets.empty() ? nullptr : PracticeItem::Find(targets.front()->Id());
      item && item->Kind == PracticeItem::Container ? Open(item) : Mount(item);
    });
    Answer<OpenContainerEvent>([this](auto&, auto& targets) { Open(OwnedAmong(targets)); });
    // The value limits how many crates are opened. The event above passes no limit and so opens
    // all of them.
    Answer<UnitRecord>([this](auto& use, auto& targets) { Open(OwnedAmong(targets), use.Value); });
    Answer<ShownItemAttachEvent>([this](auto&, auto&) { OfferGift(); });
    Answer<ShownItemNotifyEvent>([this](auto&, auto&) { GiveGift(); });
  }

  void ShareAccount() override {
    for (const PracticeItem& item : PracticeItem::All()) ShareMarketItem(item);
    Player.Share(Coins, "coins",
                 {Make<NameTextComponent>([this](auto& name) { name.Text = Words("Coins"); }),
                  Make<IconKeyComponent>([](auto& icon) { icon.Key = "coin"; })});
    belongings = Player.Kept<Belongings>([](Belongings& first) {
      for (const PracticeItem& item : PracticeItem::All()) {
        // Starter items of a kind that can be mounted begin as mounted; crates and modules begin
        // with false.
        if (item.OwnedCount > 0) first.Items[item.Id] = CanBeMounted(item);
      }
    });
    // Items of an older version.
    std::erase_if(belongings->Items, [](const auto& owned) { return !PracticeItem::Find(owned.first); });
    // Get throws for an id that is not in the table, so the unknown ids have to be erased before
    // this loop.
    for (const auto& [item, isMounted] : belongings->Items) ShareOwnedItem(PracticeItem::Get(item), isMounted);
    // Must follow the owned items, because the list of vehicles finds the mounted hull and weapon
    // by the markers on those entities.
    ShareVehicles();
    AwaitMidnight();
  }
  void OnCommand(INetCommand& command) override {
    auto* change = dynamic_cast<ComponentChangeCommand*>(&command);
    const auto* own = change ? dynamic_cast<ItemDisplayName*>(change->Component.get()) : nullptr;
    // Other commands and other components end here, as do changes that come before the account is
    // loaded or that concern something other than a vehicle.
    if (!own || !belongings || !IsVehicle({change->Entity})) return;
    constexpr int longest = 64;  // letters
    // The name is stored under the id of the vehicle, where ShareVehicles finds it again at the
    // next start.
    belongings->Names[change->Entity->Id()] = TextCut(own->Name, 0, std::min(TextLength(own->Name), longest));
    ListVehicles();
  }

  RewardItem Give(EntityId id, int count) override {
    const PracticeItem& item = PracticeItem::Get(id);
    // An item that can't be added, such as a paint the player already has, is paid out at its
    // price in coins. The returned reward names what was really given, so callers should show that
    // and not what they asked for.
    if (!CanGet(item, count)) {
      Player.ChangeBalance({.Coins = item.Price});
      return {Coins, item.Price};
    }
    GiveMore(item, count);
    return {id, count};
  }
  void UseUp(EntityId item) override {
    // The record and the entity go together. With the entity gone, Owned returns null and CanGet
    // allows the item to be bought again.
    belongings->Items.erase(item);
    Client.Unshare(OwnedOf(item));
  }
  ServerEntity* Owned(EntityId item) const override { return item == 0 ? nullptr : Client.Find(OwnedOf(item)); }
  EntityId MountedInsteadOf(EntityId item) const override {
    // Compares kinds, so the result can be the given item itself if that is mounted. It is 0 if
    // nothing of the kind is mounted.
    for (const PracticeItem& other : PracticeItem::All()) {
      if (other.Kind == PracticeItem::Get(item).Kind && IsMounted(other)) return other.Id;
    }
    return 0;
  }
  PracticeVehicle Vehicle(bool withModules) const override {
    // Falls back to the usual part when nothing of its kind is mounted, so the vehicle always has
    // a hull, a weapon and a paint.
    const auto mounted = [this](EntityId usual) {
      const EntityId own = MountedInsteadOf(usual);
      return own == 0 ? usual : own;
    };
    const EntityId hull = mounted(Hull), gun = mounted(Weapon), paint = mounted(HullPaint);
    if (!withModules) return VehicleOf(hull, gun, paint);
    PracticeVehicle vehicle = VehicleOf(hull, gun, paint, Upgraded(Hull), Upgraded(Weapon));
    for (const PracticeItem& item : PracticeItem::All()) {
      if (item.Kind != PracticeItem::Module || !IsMounted(item)) continue;
      const auto level = static_cast<std::int32_t>(Owned(item)->GetComponentOf<ItemLevelComponent>().Level);
      // Turns percent into a share. A value of 20 gives 0.2.
      const float share = item.ModuleStat().ValueAt(level, PracticeItem::ModuleLevels) / 100;
      vehicle.Modules.push_back({item.Id, level});
      if (item.Id == PracticeItem::Plate) vehicle.Protection = share;
      // There is one place for an active module on each part. If two were mounted on the same
      // part, the later one in the table would win.
      if (item.IsActive()) (IsForWeapon(item) ? vehicle.OfWeapon : vehicle.OfHull) = {item.Id, share};
      // The two modules multiply: shares of 0.2 and 0.1 leave 0.8 * 0.9 = 0.72 of the reload time.
      if (item.Id == PracticeItem::Loader || item.Id == PracticeItem::RapidFire) vehicle.Reload *= 1 - share;
    }
    return vehicle;
  }

 private:
  using Components = std::vector<ComponentPointer>;
  static constexpr int CoinsOfGem = 10;     // price of a gem
  static constexpr int PointsOfCrate = 20;  // for each module
  static constexpr int CoinsOfCrate = 50;

  /// Is saved with the account, next to the components that change.
  struct Belongings {
    // Mount keeps at most one item of a kind true by clearing the earlier one before it sets the
    // new one.
    std::map<EntityId, bool> Items;  // true if the item is mounted; modules are mounted by their slots
    EntityId Vehicle = FirstVehicle;
    std::map<EntityId, std::set<EntityId>> Parts;  // mounted items of the vehicles that are not in use
    std::map<EntityId, std::string> Names;         // names that the player has given to vehicles
    bool HasGift = false;
    RECORD(Items, Vehicle, Parts, Names, HasGift)
  };

  static bool CanBeMounted(const PracticeItem& item) {
    return item.Kind != PracticeItem::Container && item.Kind != PracticeItem::Module;
  }

  /// Returns how far the mounted modules improve the part, from 0 to 1.
  float Upgraded(EntityId part) const {
    // The table of slot levels may not be shared yet; the result is then 0, as if no module were
    // mounted.
    const ServerEntity* levels = Client.Find(SlotLevels);
    std::vector<LevelSelection> modules;
    for (const PracticeItem& item : PracticeItem::All()) {
      if (item.Kind != PracticeItem::Module || !IsMounted(item)) continue;
      const ServerEntity& module = *Owned(item);
      // AddModule stores 1 for modules of the weapon and 0 for those of the hull, so the
      // comparison with a bool picks the modules of this part.
      if (module.GetComponentOf<ItemKindComponent>().Kind != (part == Weapon)) continue;
      modules.push_back(
          {item.ModuleNumber(), static_cast<std::int32_t>(module.GetComponentOf<ItemLevelComponent>().Level)});
    }
    return levels ? StatBarView::Fraction(modules, SlotsOfAKind, levels->GetComponentOf<SlotLevelTable>()) : 0;
  }

  static bool IsForWeapon(const PracticeItem& module) { return module.Slot == PracticeItem::Weapon; }

  // Adds one component without values for each type in the list, in the order given.
  template <class... Markers>
  static void Mark(Components& components) {
    (components.push_back(Make<Markers>()), ...);
  }
  static void AddModel(Components& components, const std::string& asset) {
    components.push_back(Make<PartPrefabComponent>([&](auto& prefab) { prefab.Name = asset; }));
    components.push_back(Make<DisplayConfigComponent>([&](auto& config) { config.Display.Name = asset; }));
  }

  /// Lists the values of an item. Modules can raise the first value only.
  ComponentPointer Details(const PracticeItem& item) const {
    // Kinds other than hull and weapon get no caption and no values, but they still carry the
    // component.
    return Make<ItemDetailsComponent>([&](auto& details) {
      const StatRange first = item.Range(), second{.Minimum = item.Second, .Maximum = item.Second};
      if (item.Kind == PracticeItem::Hull) {
        details.Caption = Words("Carries the weapon");
        // The second number is the filled part of the bar. Armour of 1500 fills 1500 / 3000 = 0.5,
        // and a speed of 12 m/s fills 12 / 15 = 0.8.
        details.Entries = {{Words(FormatText("Armour ({0})", item.Strength)), item.Strength / 3000},
                           {Words(FormatText("Speed ({0} m/s)", item.Second)), item.Second / 15}};
        details.Records = {first, second};
        details.Records[1].Suffix = "m/s";
      } else if (item.Kind == PracticeItem::Weapon) {
        details.Caption = Words("Turns on the hull");
        // A short reload is better, so the bar shows its inverse: 2 s fills 0.5, and anything of 1
        // s or less fills the whole bar.
        details.Entries = {{Words(FormatText("Damage ({0})", item.Strength)), item.Strength / 375},
                           {Words(FormatText("Reload ({0} s)", item.Second)), std::min(1 / item.Second, 1.0f)}};
        details.Records = {first, second};
        details.Records[1].Suffix = "s";
      }
      // Takes the label from the entry with the same index and cuts it at the bracket, so "Armour
      // (1500)" becomes "Armour". Entries and Records must therefore keep the same order, with an
      // entry for each record.
      for (std::size_t i = 0; i < details.Records.size(); ++i)
        details.Records[i].Label = TextPattern(R"( \(.*)").Replace(details.Entries[i].Label, "");
    });
  }

  static void AddModule(Components& components, const PracticeItem& item) {
    // The market item, the owned item and the module data all carry this group with the market id,
    // which ties the three together.
    components.insert(components.begin(), std::make_shared<ModuleGroupComponent>(item.Id));
    components.push_back(Make<ItemKindComponent>([&](auto& kind) { kind.Kind = IsForWeapon(item); }));
    components.push_back(Make<ItemGradeComponent>([&](auto& grade) { grade.Grade = item.IsActive(); }));
    components.push_back(Make<ItemSlotComponent>([&](auto& slot) { slot.Slot = item.ModuleNumber(); }));
    components.push_back(Make<UpgradeLevelsComponent>([&](auto& upgrades) {
      // Module number 3 needs 3 * 20 = 60 points, the yield of three crates. Its first level then
      // stands at 110 points with the values 100 and 10, its fifth at 310 with 500 and 50. Module
      // number 0 needs no points.
      const int toUnlock = PointsOfCrate * item.ModuleNumber();
      upgrades.FirstThreshold.Points = toUnlock;
      for (int n = 1; n <= PracticeItem::ModuleLevels; ++n)
        upgrades.Levels.push_back({toUnlock + 50 * n, 100 * n, 10 * n});
    }));
  }

  static void AddKind(Components& components, const PracticeItem& item) {
    // A spray matches no case and gets no further components.
    switch (item.Kind) {
      case PracticeItem::Hull:
        Mark<CategoryMarker1, LinkKindMarker1, LinkRouteAComponent>(components);
        return AddModel(components, std::string(item.Model) + "HullModel");
      case PracticeItem::Weapon:
        Mark<CategoryMarker0, LinkKindMarker0>(components);
        return AddModel(components, std::string(item.Model) + "TurretModel");
      case PracticeItem::HullPaint:
        Mark<CategoryMarker3, LinkRouteBComponent>(components);
        return AddModel(components, std::string(item.Model) + "Paint");
      case PracticeItem::WeaponPaint:
        Mark<CategoryMarker3>(components);
        // Takes one fixed asset and not the item's own model name, unlike the paint for hulls.
        return AddModel(components, "PaintOfHull");
      case PracticeItem::Ammunition:
        Mark<CategoryMarker4>(components);
        return components.push_back(Make<LinkedEntityComponent>([](auto& weapon) { weapon.Id = Weapon; }));
      case PracticeItem::Container:
        components.insert(components.begin(), std::make_shared<ContainerGroupComponent>(item.Id));
        Mark<CategoryMarker5, DescribedMarker>(components);
        return components.push_back(
            Make<ContainerContentsComponent>([](auto& contents) { contents.Main = {{.Entries = {{Forest}}}}; }));
      case PracticeItem::Boost:
        return Mark<BoostMarker>(components);
      case PracticeItem::Module:
        Mark<CategoryMarker2>(components);
        return AddModule(components, item);
    }
  }

  // Seconds from now to the start of the next day, as PracticeDay counts days.
  double UntilMidnight() const {
    const double now = Player.Later.Now;
    return PracticeDay::Until(PracticeDay::Of(now) + 1, now);
  }
  ComponentPointer SaleOf(const PracticeItem& item) const {
    return Make<ItemSaleComponent>([&](auto& sale) {
      // The division drops the remainder, so a price of 255 coins becomes 25 gems. ShareMarketItem
      // and Sell divide in the same way, which keeps the shown and the charged price equal.
      sale.Current = sale.Limit = item.Price / CoinsOfGem;
      // Other sales get no end here, and RenewSales leaves them alone.
      if (item.Sale == PracticeItem::OnSaleToday) sale.End = {static_cast<float>(Player.Later.Now + UntilMidnight())};
    });
  }
  /// Renews the sales that end at midnight.
  void RenewSales() {
    for (const PracticeItem& item : PracticeItem::All()) {
      if (item.Sale != PracticeItem::OnSaleToday) continue;
      // The end of the old sale has been reached, so the component is replaced by one that ends at
      // the next midnight.
      Client.Remove<ItemSaleComponent>(Client.Get(item.Id));
      Client.Add(Client.Get(item.Id), SaleOf(item));
    }
    // Each run plans the next one. Without this call the sales would be renewed only once after
    // ShareAccount.
    AwaitMidnight();
  }
  void AwaitMidnight() {
    Player.Later.After(UntilMidnight(), [this] { RenewSales(); });
  }

  void ShareMarketItem(const PracticeItem& item) {
    Components components{
        Make<ItemTextComponent>(
            [&](auto& text) { text.Name = Words(item.Name), text.Description = Words(item.About); }),
        Make<ItemIconComponent>([&](auto& icon) { icon.Key = item.Icon; }),
        Make<PrimaryPriceComponent>([&](auto& price) { price.Price = item.Price, price.FullPrice = item.UsualPrice; }),
        Make<SecondaryPriceComponent>([&](auto& price) {
          price.Price = item.Price / CoinsOfGem, price.FullPrice = item.UsualPrice / CoinsOfGem;
        }),
        Make<LinkableComponent>(),
        Make<SortOrderMarker>(),
        Make<SortOrderComponent>([&](auto& order) { order.Order = static_cast<int>(OwnedOf(item.Id)); }),
        Details(item)};
    if (item.Grade > 0) {
      Mark<GradeMarker>(components);
      components.push_back(Make<GradeComponent>([&](auto& grade) { grade.Grade = item.Grade; }));
    }
    if (item.Level > 0) {
      Mark<RequirementMarker>(components);
      components.push_back(Make<RequirementComponent>([&](auto& need) { need.RequiredValue = item.Level; }));
    }
    if (item.Sale != PracticeItem::NotOnSale) components.push_back(SaleOf(item));
    // Runs after the common components are in place, because for modules and containers it inserts
    // a group at the front of the list.
    AddKind(components, item);
    Player.Share(item.Id, "market item", components);
    if (item.Kind != PracticeItem::Module) return;
    // The points of a module live in this separate entity, so they can grow before the player owns
    // the module. They start at 30, which is already above the 20 points that module number 1
    // needs.
    Player.Share(
        DataOf(item.Id), "module data",
        {std::make_shared<ModuleGroupComponent>(item.Id),
         Player.Kept<ProgressPointsComponent>([](auto& points) { points.Points = 30; }, DataOf(item.Id)),
         Make<NameTextComponent>([&](auto& name) { name.Text = Words("Points") + ": " + Words(item.Name); }),
         Make<IconKeyComponent>([&](auto& icon) { icon.Key = item.Icon; }), Make<ItemStatsComponent>([&](auto& stats) {
           stats.Stats = {item.ModuleStat()};
           // ModuleStat supplies the numbers, and the label is then replaced by the text for the
           // bonus.
           stats.Stats[0].Label = Words(item.Bonus);
         }),
         Make<EntityKeyComponent>([&](auto& key) { key.Key = item.Icon; })});
  }

  void ShareVehicles() {
    EntityId id = FirstVehicle;
    for (const char* name : {"Scout", "Guard"}) {
      Components components{Make<ItemDisplayName>([&](auto& own) { own.Name = Words(name); }),
                            Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; }),
                            Make<OwnedMarker>(), Make<OwnerEntryComponent>()};
      if (id == belongings->Vehicle) components.push_back(Make<FlaggedMarker>());
      ServerEntity& vehicle = Player.Share(id, "vehicle", components);
      // The id is raised only after the lookup, so the vehicle is shared and searched under the
      // same id and the next name gets the next id.
      if (const auto given = belongings->Names.find(id++); given != belongings->Names.end())
        Client.Change<ItemDisplayName>(vehicle, [&](auto& own) { own.Name = given->second; });
    }
    ListVehicles();
  }
  /// Updates the names, hulls and weapons in the list of vehicles.
  void ListVehicles() {
    for (const EntityId id : {FirstVehicle, FirstVehicle + 1}) {
      ServerEntity* vehicle = Client.Find(id);
      // Mount and OnCommand also lead here, so a vehicle that isn't shared is skipped.
      if (!vehicle) continue;
      Client.Change<OwnerEntryComponent>(*vehicle, [&](auto& entry) {
        entry.Name = vehicle->GetComponentOf<ItemDisplayName>().Name;
        entry.FirstId = OwnedOf(PartOf(id, Hull)), entry.SecondId = OwnedOf(PartOf(id, Weapon));
      });
    }
  }
  EntityId PartOf(EntityId vehicle, EntityId usual) const {
    // The entry in Parts may be out of date for the vehicle in use, because ExchangeParts reads it
    // but doesn't erase it. The markers are what counts for that vehicle.
    if (vehicle == belongings->Vehicle) return MountedInsteadOf(usual);
    if (const auto parts = belongings->Parts.find(vehicle); parts != belongings->Parts.end()) {
      for (const EntityId part : parts->second) {
        if (PracticeItem::Get(part).Kind == PracticeItem::Get(usual).Kind) return part;
      }
    }
    // For a vehicle that was never used, or that has no stored part of this kind, the usual part
    // is listed.
    return usual;
  }
  static bool IsVehicle(const Targets& targets) {
    if (targets.empty()) return false;
    const EntityId id = targets.front()->Id();
    return id == FirstVehicle || id == FirstVehicle + 1;
  }
  void ChooseVehicle(EntityId chosen) {
    // Must happen while `Vehicle` still names the old one, because ExchangeParts stores the
    // mounted items under that id.
    if (chosen != belongings->Vehicle) ExchangeParts(chosen);
    for (const EntityId id : {FirstVehicle, FirstVehicle + 1}) {
      ServerEntity* vehicle = Client.Find(id);
      if (id == chosen) belongings->Vehicle = chosen;
      // Skips a vehicle whose marker is already right, so choosing the current vehicle again
      // changes no marker.
      if (!vehicle || vehicle->HasComponentOf<FlaggedMarker>() == (id == chosen)) continue;
      id == chosen ? Client.Add(*vehicle, Make<FlaggedMarker>()) : Client.Remove<FlaggedMarker>(*vehicle);
    }
    // Mount has refreshed the list during the exchange, when `Vehicle` still held the old id, so
    // it has to be built once more.
    ListVehicles();
  }

  /// Mounts the items of the chosen vehicle. A vehicle that was never used gets the items that every player has.
  void ExchangeParts(EntityId chosen) {
    const auto parts = belongings->Parts.find(chosen);
    // Both sets are complete before the first Mount, which changes the flags that they are read
    // from.
    std::set<EntityId> wanted, left;
    for (const auto& [item, isMounted] : belongings->Items) {
      if (isMounted) left.insert(item);
      if (parts == belongings->Parts.end() && PracticeItem::Get(item).OwnedCount > 0) wanted.insert(item);
    }
    if (parts != belongings->Parts.end()) wanted = parts->second;
    belongings->Parts[belongings->Vehicle] = left;
    // Mount skips whatever can't be mounted or is no longer owned, so starter crates and used up
    // items in the set do no harm.
    for (const EntityId item : wanted) Mount(PracticeItem::Find(item));
  }

  void ShareOwnedItem(const PracticeItem& item, bool isMounted) {
    const EntityId id = OwnedOf(item.Id);
    Components components{std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId),
                          Make<ItemLinkComponent>([&](auto& link) { link.MarketId = item.Id; }),
                          Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; })};
    // An item with strength gains levels. The branches exclude each other, so such an item gets
    // neither a quantity nor the parts of a module.
    if (item.Strength > 0) {
      components.push_back(Player.Kept<LevelComponent>([](auto& level) { level.Level = 1; }, id));
      const auto progress = Player.Kept<ProgressComponent>(
          [&](auto& first) { first.Current = PointsOfLevel - (item.OwnedCount > 0 ? 120 : 0); },
          id);  // the first items have some points already
      // Set outside the first values, so progress that was stored earlier also gets the present
      // limit.
      progress->Required = PointsOfLevel;
      components.push_back(progress);
    } else if (item.Kind == PracticeItem::Container) {
      Mark<QuantityMarker, CountableMarker>(components);
      // The quantity begins with the count for a new account, which is 0 for a crate that players
      // first have to buy. GiveMore adds the purchased number afterwards.
      components.push_back(
          Player.Kept<OwnedQuantityComponent>([&](auto& owned) { owned.Quantity = item.OwnedCount; }, id));
      components.push_back(Make<ProgressPointsComponent>([](auto& points) { points.Points = PointsOfCrate; }));
      components.push_back(Make<UpgradeSourceComponent>([](auto& source) {
        source.AcceptsAll = true;
        source.SlotLimit = PracticeItem::All().size();
      }));
    } else if (item.Kind == PracticeItem::Module) {
      AddModule(components, item);
      components.push_back(Player.Kept<ItemLevelComponent>({}, id));
    } else if (item.Kind == PracticeItem::Boost) {
      components.push_back(Make<OwnedQuantityComponent>([](auto& owned) { owned.Quantity = 1; }));
    }
    Mark<OwnedMarker>(components);
    if (isMounted) Mark<FlaggedMarker>(components);
    Player.Share(id, "owned item", components);
  }

  ServerEntity* Owned(const PracticeItem& item) const { return Owned(item.Id); }
  bool IsMounted(const PracticeItem& item) const { return Owned(item) && Owned(item)->HasComponentOf<FlaggedMarker>(); }
  static const PracticeItem* OwnedAmong(const Targets& targets) {
    // Only translates the id; it doesn't check that the player has the item. Mount and Open do
    // that themselves.
    return targets.empty() ? nullptr : PracticeItem::Find(MarketOf(targets.front()->Id()));
  }

  /// Sells an item at the market's price. A price in the client's request is ignored.
  void Sell(const Targets& targets, int quantity, bool isForGems) {
    // The purchase must name exactly two entities, the second being the market item. Anything else
    // gives null and ends the sale.
    const PracticeItem* item = targets.size() == 2 ? PracticeItem::Find(targets[1]->Id()) : nullptr;
    if (!item || !CanGet(*item, quantity)) return;
    // Multiplies in 64 bits, since the quantity comes from the client and could overflow an int.
    // Three items of 500 coins cost 1500 coins or 50 * 3 = 150 gems.
    const std::int64_t price = std::int64_t{isForGems ? item->Price / CoinsOfGem : item->Price} * quantity;
    // The item is handed over only if the balance could be changed, so a refused payment leaves
    // everything as it was.
    if (Player.ChangeBalance(isForGems ? PracticeMoney{.Gems = -price} : PracticeMoney{.Coins = -price}))
      GiveMore(*item, quantity);
  }
  bool CanGet(const PracticeItem& item, int quantity) const {
    // Containers can be stacked in any positive number. Other items are limited to a single one,
    // and only while the player has none.
    return quantity > 0 && (item.Kind == PracticeItem::Container || (quantity == 1 && !Owned(item)));
  }
  void GiveMore(const PracticeItem& item, int quantity) {
    // Only the first one creates the record and the entity. The entity must exist before the next
    // line, which looks it up to raise the count.
    if (belongings->Items.emplace(item.Id, false).second) ShareOwnedItem(item, false);
    if (item.Kind == PracticeItem::Container) ChangeCount(Client.Get(OwnedOf(item.Id)), quantity);
  }

  void ChangeCount(ServerEntity& owned, int change) {
    Client.Change<OwnedQuantityComponent>(owned, [&](auto& count) { count.Quantity += change; });
    // Sent after the change, so the event carries the new total and not the difference. Nothing
    // here stops the count from falling below 0; Open limits the number beforehand.
    Client.Send(Make<ItemCountChangedEvent>(
                    [&](auto& changed) { changed.Count = owned.GetComponentOf<OwnedQuantityComponent>().Quantity; }),
                {&owned});
  }

  /// Offers a free crate, whichever item the game asks about.
  void OfferGift() {
    if (Client.Find(Gift) || Client.Find(GiftTaken)) return;
    // The flag is saved, so a player who took the crate in an earlier session sees the end of the
    // offer at once.
    if (belongings->HasGift) return EndGift();
    Player.Share(Gift, "offer for an item",
                 {Make<OfferAmountComponent>([](auto& offer) { offer.Amount = 1; }),
                  Make<OfferLookComponent>([this](auto& look) {
                    look.Name = Words(PracticeItem::Get(Crate).Name), look.IconKey = PracticeItem::Get(Crate).Icon;
                  })});
  }
  void GiveGift() {
    // Without an open offer nothing is given. As the offer is removed before the crate is added, a
    // repeated request ends here.
    if (!Client.Find(Gift)) return Client.Send(Make<NoticeShowEvent>(), {&Player.User()});
    Client.Unshare(Gift);
    belongings->HasGift = true;
    GiveMore(PracticeItem::Get(Crate), 1);
    EndGift();
  }
  void EndGift() {
    Player.Share(GiftTaken, "end of an offer",
                 {Make<DetailsMessageComponent>([this](auto& note) { note.Message = Words("The crate is yours"); })});
  }

  void Mount(const PracticeItem* item) {
    // An item that is already mounted must stop here, or the next step would find the item itself
    // as the one to replace.
    if (!item || !CanBeMounted(*item) || !Owned(*item) || IsMounted(*item)) return;
    if (const EntityId before = MountedInsteadOf(item->Id)) {
      // The old item loses its flag and its marker before the new one gets them, so the search by
      // kind keeps finding a single item.
      belongings->Items[before] = false;
      Client.Remove<FlaggedMarker>(*Owned(before));
    }
    belongings->Items[item->Id] = true;
    Client.Add(*Owned(*item), Make<FlaggedMarker>());
    ListVehicles();
  }

  /// Opens crates. Each gives coins and points. The first one also gives a paint, if the player doesn't own it.
  void Open(const PracticeItem* container, std::int64_t wanted = std::numeric_limits<std::int32_t>::max()) {
    ServerEntity* owned = container && container->Kind == PracticeItem::Container ? Owned(*container) : nullptr;
    if (!owned) return;
    // Takes the smaller of the wish and the stock: with 5 crates, a wish of 3 opens 3 and the
    // default opens 5. A wish of 0 or less ends at the next check.
    const auto count =
        static_cast<int>(std::min<std::int64_t>(wanted, owned->GetComponentOf<OwnedQuantityComponent>().Quantity));
    if (count < 1) return;
    // The crates are taken away before any reward is handed out.
    ChangeCount(*owned, -count);
    auto rewards = Make<RewardsReceivedEvent>();
    if (!Owned(Forest)) rewards->Items.push_back(Give(Forest, 1));
    rewards->Items.push_back({Coins, count * CoinsOfCrate});
    // Reads the count from the entry just added, so the coins paid and the coins shown are the
    // same. Three crates give 150.
    Player.ChangeBalance({.Coins = rewards->Items.back().Count});
    for (const PracticeItem& item : PracticeItem::All()) {
      if (item.Kind != PracticeItem::Module) continue;
      const EntityId data = DataOf(item.Id);
      // Every module in the table gets the points, owned or not: three crates add 60 to each.
      Client.Change<ProgressPointsComponent>(Client.Get(data),
                                             [=](auto& points) { points.Points += count * PointsOfCrate; });
      rewards->Items.push_back({data, count * PointsOfCrate});
    }
    // All rewards of one opening go out in a single event, however many crates were opened.
    Client.Send(rewards, {&Player.User()});
  }

  // Null until ShareAccount has run. OnCommand checks for that, while the other methods rely on it
  // being set.
  std::shared_ptr<Belongings> belongings;
};
PRACTICE_DESK(2, MarketDesk);

}  // namespace

}  // namespace game
