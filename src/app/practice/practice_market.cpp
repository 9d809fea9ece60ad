#include <algorithm>

#include "app/practice/practice_stock.h"
#include "menus/containers/container_models.h"
#include "menus/garage/item_slot_components.h"
#include "menus/store/offers/offer_details.h"
#include "menus/upgrades/module_components.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/user_components.h"
#include "ui/looks/entity_looks.h"
#include "ui/menu/screen_requests.h"

namespace game {

namespace {

enum class Kind { Hull, Weapon, HullPaint, WeaponPaint, Ammunition, Container, Module, Boost };

struct MarketItem {
  EntityId Id;
  const char *Name, *Icon;
  Kind ItemKind;
  int Price;
  int OwnedCount = 0;  // at the beginning
  float Strength = 0;  // of hulls and weapons, 0 to 1
  const char *About = "", *Bonus = "";
  int Grade = 0, Level = 0;  // that the player needs
};

constexpr EntityId Tracers = 108, FirstModule = 110, FirstModuleData = 120;
constexpr EntityId FirstVehicle = 160, Gift = 190, GiftTaken = 191;
constexpr EntityId OwnedOffset = 100;  // from the id of an item on the market to that of the owned one
constexpr MarketItem Market[] = {
    {PracticeStock::Hull, "Light hull", "hull", Kind::Hull, 0, 1, 0.3f},
    {101, "Medium hull", "hull", Kind::Hull, 1500, 0, 0.6f},
    {102, "Heavy hull", "hull", Kind::Hull, 9000, 0, 0.9f},
    {115, "Siege hull", "hull", Kind::Hull, 15000, 0, 0.95f, "Stands nearly everything.", "", 3, 6},
    {PracticeStock::Weapon, "Light gun", "turret", Kind::Weapon, 0, 1, 0.4f},
    {104, "Heavy gun", "turret", Kind::Weapon, 2000, 0, 0.8f},
    {PracticeStock::HullPaint, "Sand", "paint", Kind::HullPaint, 0, 1},
    {PracticeStock::Forest, "Forest", "paint", Kind::HullPaint, 300, 0, 0, "Hard to see among trees.", "", 1},
    {117, "Prism", "paint", Kind::HullPaint, 3000, 0, 0, "", "", 3},
    {PracticeStock::WeaponPaint, "Like the hull", "paint", Kind::WeaponPaint, 0, 1},
    {Tracers, "Tracers", "shell", Kind::Ammunition, 500},
    {PracticeStock::Crate, "Crate", "crate", Kind::Container, 100, 2, 0, "Always has points for your modules, too."},
    {FirstModule, "Plate", "shield", Kind::Module, 800, 1, 0, "Thicker steel in front.", "Less damage from hits"},
    {111, "Loader", "shell", Kind::Module, 800, 0, 0, "Brings the next shell sooner.", "Faster reloading"},
    {112, "Field repair", "wrench", Kind::Module, 800, 0, 0, "Mends the hull in a battle.",
     "More health with each use"},
    {113, "Rapid fire", "special", Kind::Module, 800, 0, 0, "Some shots without a pause.", "Faster reloading"},
    {PracticeStock::DoublePoints, "Double points", "prize", Kind::Boost, 400, 0, 0,
     "Doubles the points of your next battle."},
};

const MarketItem* FindItem(EntityId id) {
  auto found = std::ranges::find(Market, id, &MarketItem::Id);
  return found == std::end(Market) ? nullptr : found;
}

/// The market, and what the player owns of it.
class MarketDesk : public PracticeStock {
 public:
  explicit MarketDesk(PracticePlayer& player) : PracticeStock(player) {
    Answer<PurchaseItemEvent>(
        [this](auto& purchase, auto& targets) { Sell<PrimaryBalanceComponent>(targets, purchase.Quantity, 1); });
    Answer<PurchaseItemSecondaryEvent>([this](auto& purchase, auto& targets) {
      Sell<SecondaryBalanceComponent>(targets, purchase.Quantity, SecondaryWorth);
    });
    Answer<MountItemEvent>([this](auto&, auto& targets) {
      const bool isVehicle = !targets.empty() && targets.front()->template HasComponentOf<ItemDisplayName>();
      isVehicle ? ChooseVehicle(targets.front()->Id()) : Mount(OwnedAmong(targets));
    });
    Answer<OpenContainerEvent>([this](auto&, auto& targets) { Open(OwnedAmong(targets)); });
    Answer<ShownItemAttachEvent>([this](auto&, auto&) { OfferGift(); });
    Answer<ShownItemNotifyEvent>([this](auto&, auto&) { GiveGift(); });
  }

  void ShareAccount() override {
    for (const MarketItem& item : Market) ShareMarketItem(item);
    for (const MarketItem& item : Market) {
      if (item.OwnedCount > 0) ShareOwnedItem(item, item.OwnedCount, CanBeMounted(item));
    }
    ShareVehicles();
  }

  void Give(EntityId item, int count) override {
    const bool hasOne = Owned(item) && !Owned(item)->HasComponentOf<OwnedQuantityComponent>();
    if (!hasOne) GiveMore(*FindItem(item), count);
  }
  ServerEntity* Owned(EntityId item) const override { return Client.Find(item + OwnedOffset); }
  EntityId MountedInsteadOf(EntityId item) const override {
    for (const MarketItem& other : Market) {
      if (other.ItemKind == FindItem(item)->ItemKind && IsMounted(other)) return other.Id;
    }
    return 0;
  }

 private:
  using Components = std::vector<ComponentPointer>;
  static constexpr int SecondaryWorth = 10;  // in the first currency
  static constexpr int PointsOfCrate = 20;   // for each module

  static bool CanBeMounted(const MarketItem& item) {
    return item.ItemKind != Kind::Container && item.ItemKind != Kind::Module;
  }

  template <class... Markers>
  static void Mark(Components& components) {
    (components.push_back(Make<Markers>()), ...);
  }
  static void AddModel(Components& components, const std::string& asset) {
    components.push_back(Make<PartPrefabComponent>([&](auto& prefab) { prefab.Name = asset; }));
    components.push_back(Make<DisplayConfigComponent>([&](auto& config) { config.Display.Name = asset; }));
  }

  static std::string KindOf(const MarketItem& item, std::span<const PracticePlayer::Part> parts) {
    return std::ranges::find(parts, item.Id + OwnedOffset, &PracticePlayer::Part::Owned)->Kind;
  }

  static ComponentPointer Details(const MarketItem& item) {
    return Make<ItemDetailsComponent>([&](auto& details) {
      if (item.Strength == 0) return;
      const bool isHull = item.ItemKind == Kind::Hull;
      const float least = item.Strength * (isHull ? 3000 : 250);
      details.Caption = isHull ? "Carries the weapon" : "Turns on the hull";
      details.Entries = {{isHull ? "Armour" : "Damage", item.Strength}, {"Speed", 1 - item.Strength}};
      details.Records = {{.Label = details.Entries[0].Label, .Minimum = least, .Maximum = least * 1.5f}};
    });
  }

  static void AddModule(Components& components, const MarketItem& item) {
    const auto number = static_cast<std::uint8_t>(item.Id - FirstModule);  // the passive ones come first
    components.insert(components.begin(), std::make_shared<ModuleGroupComponent>(item.Id));
    components.push_back(Make<ItemKindComponent>([&](auto& kind) { kind.Kind = number % 2; }));
    components.push_back(Make<ItemGradeComponent>([&](auto& grade) { grade.Grade = number / 2; }));
    components.push_back(Make<ItemSlotComponent>([&](auto& slot) { slot.Slot = number; }));
    components.push_back(Make<UpgradeLevelsComponent>([](auto& upgrades) {
      upgrades.FirstThreshold.Points = 5;
      for (int n = 1; n <= 5; ++n) upgrades.Levels.push_back({10 * n, 100 * n, 10 * n});
    }));
  }

  static void AddKind(Components& components, const MarketItem& item) {
    switch (item.ItemKind) {
      case Kind::Hull:
        Mark<CategoryMarker1, LinkKindMarker1, LinkRouteAComponent>(components);
        return AddModel(components, KindOf(item, PracticePlayer::Hulls) + "HullModel");
      case Kind::Weapon:
        Mark<CategoryMarker0, LinkKindMarker0>(components);
        return AddModel(components, KindOf(item, PracticePlayer::Guns) + "TurretModel");
      case Kind::HullPaint:
        Mark<CategoryMarker3, LinkRouteBComponent>(components);
        return AddModel(components, KindOf(item, PracticePlayer::HullPaints) + "Paint");
      case Kind::WeaponPaint:
        Mark<CategoryMarker3>(components);
        return AddModel(components, "PaintOfHull");
      case Kind::Ammunition:
        Mark<CategoryMarker4>(components);
        return components.push_back(Make<LinkedEntityComponent>([](auto& weapon) { weapon.Id = Weapon; }));
      case Kind::Container:
        components.insert(components.begin(), std::make_shared<ContainerGroupComponent>(item.Id));
        Mark<CategoryMarker5, DescribedMarker>(components);
        return components.push_back(Make<ContainerContentsComponent>([](auto& contents) {
          contents.Main = {{.Entries = {{Forest}}}, {.Entries = {{Tracers}}}};
        }));
      case Kind::Boost:
        return Mark<BoostMarker>(components);
      case Kind::Module:
        Mark<CategoryMarker2>(components);
        return AddModule(components, item);
    }
  }

  void ShareMarketItem(const MarketItem& item) {
    Components components{
        Make<ItemTextComponent>([&](auto& text) { text.Name = item.Name, text.Description = item.About; }),
        Make<ItemIconComponent>([&](auto& icon) { icon.Key = item.Icon; }),
        Make<PrimaryPriceComponent>([&](auto& price) { price.Price = item.Price; }),
        Make<SecondaryPriceComponent>([&](auto& price) { price.Price = item.Price / SecondaryWorth; }),
        Make<LinkableComponent>(),
        Make<SortOrderMarker>(),
        Make<SortOrderComponent>([&](auto& order) { order.Order = static_cast<int>(item.Id); }),
        Details(item)};
    if (item.Grade > 0) {
      Mark<GradeMarker>(components);
      components.push_back(Make<GradeComponent>([&](auto& grade) { grade.Grade = item.Grade; }));
    }
    if (item.Level > 0) {
      Mark<RequirementMarker>(components);
      components.push_back(Make<RequirementComponent>([&](auto& need) { need.RequiredValue = item.Level; }));
    }
    AddKind(components, item);
    Player.Share(item.Id, "market item", components);
    if (item.ItemKind != Kind::Module) return;
    Player.Share(
        FirstModuleData + item.Id - FirstModule, "module data",
        {std::make_shared<ModuleGroupComponent>(item.Id),
         Make<ProgressPointsComponent>([](auto& points) { points.Points = 30; }),
         Make<NameTextComponent>([&](auto& name) { name.Text = std::string("Points: ") + item.Name; }),
         Make<IconKeyComponent>([&](auto& icon) { icon.Key = item.Icon; }), Make<ItemStatsComponent>([&](auto& stats) {
           stats.Stats = {{.Label = item.Bonus,
                           .Interpolated = true,
                           .Values = {10, 20},
                           .Unit = "%",
                           .ShowNext = true,
                           .IconKey = "special"}};
         }),
         Make<EntityKeyComponent>([&](auto& key) { key.Key = item.Icon; })});
  }

  /// What is mounted belongs to the chosen one; here it is the same for both.
  void ShareVehicles() {
    EntityId id = FirstVehicle;
    for (const char* name : {"Scout", "Guard"}) {
      Components components{Make<ItemDisplayName>([&](auto& own) { own.Name = name; }),
                            Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; }),
                            Make<OwnedMarker>()};
      if (id == FirstVehicle) components.push_back(Make<FlaggedMarker>());
      Player.Share(id++, "vehicle", components);
    }
  }
  void ChooseVehicle(EntityId chosen) {
    for (const EntityId id : {FirstVehicle, FirstVehicle + 1}) {
      ServerEntity* vehicle = Client.Find(id);
      if (!vehicle || vehicle->HasComponentOf<FlaggedMarker>() == (id == chosen)) continue;
      id == chosen ? Client.Add(*vehicle, Make<FlaggedMarker>()) : Client.Remove<FlaggedMarker>(*vehicle);
    }
  }

  void ShareOwnedItem(const MarketItem& item, int count, bool isMounted) {
    Components components{std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId),
                          Make<ItemLinkComponent>([&](auto& link) { link.MarketId = item.Id; }),
                          Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; })};
    if (item.Strength > 0) {
      components.push_back(Make<LevelComponent>([](auto& level) { level.Level = 1; }));
      components.push_back(Make<ProgressComponent>([&](auto& progress) {
        progress.Current = isMounted ? 120 : 0;  // it has seen battles
        progress.Required = PointsOfLevel;
      }));
    } else if (item.ItemKind == Kind::Container) {
      Mark<QuantityMarker, CountableMarker>(components);
      components.push_back(Make<OwnedQuantityComponent>([&](auto& owned) { owned.Quantity = count; }));
      components.push_back(Make<ProgressPointsComponent>([](auto& points) { points.Points = PointsOfCrate; }));
      components.push_back(Make<UpgradeSourceComponent>([](auto& source) {
        source.AcceptsAll = true;
        source.SlotLimit = std::size(Market);
      }));
    } else if (item.ItemKind == Kind::Module) {
      AddModule(components, item);
      Mark<ItemLevelComponent>(components);
    }
    Mark<OwnedMarker>(components);
    if (isMounted) Mark<FlaggedMarker>(components);
    Player.Share(item.Id + OwnedOffset, "owned item", components);
  }

  ServerEntity* Owned(const MarketItem& item) const { return Owned(item.Id); }
  bool IsMounted(const MarketItem& item) const { return Owned(item) && Owned(item)->HasComponentOf<FlaggedMarker>(); }
  static const MarketItem* OwnedAmong(const Targets& targets) {
    return targets.empty() ? nullptr : FindItem(targets.front()->Id() - OwnedOffset);
  }

  /// At the market's price, whatever the client has named.
  template <class Balance>
  void Sell(const Targets& targets, int quantity, int worth) {
    const MarketItem* item = targets.size() == 2 ? FindItem(targets[1]->Id()) : nullptr;
    if (!item || quantity < 1 || (item->ItemKind != Kind::Container && (quantity > 1 || Owned(*item)))) return;
    const std::int64_t price = std::int64_t{item->Price / worth} * quantity;
    if (Player.User().GetComponentOf<Balance>().Amount < price) return;
    Client.Change<Balance>(Player.User(), [&](auto& balance) { balance.Amount -= price; });
    Client.Send(Make<BalanceChangedEvent>(), {&Player.User()});
    GiveMore(*item, quantity);
  }
  void GiveMore(const MarketItem& item, int quantity) {
    Owned(item) ? ChangeCount(*Owned(item), quantity) : ShareOwnedItem(item, quantity, false);
  }

  void ChangeCount(ServerEntity& owned, int change) {
    Client.Change<OwnedQuantityComponent>(owned, [&](auto& count) { count.Quantity += change; });
    Client.Send(Make<ItemCountChangedEvent>(
                    [&](auto& changed) { changed.Count = owned.GetComponentOf<OwnedQuantityComponent>().Quantity; }),
                {&owned});
  }

  /// Whichever item he asks about, the one offer is a crate for nothing.
  void OfferGift() {
    if (Client.Find(Gift) || Client.Find(GiftTaken)) return;
    Player.Share(
        Gift, "offer for an item",
        {Make<OfferAmountComponent>([](auto& offer) { offer.Amount = 1; }), Make<OfferLookComponent>([](auto& look) {
           look.Name = FindItem(Crate)->Name, look.IconKey = FindItem(Crate)->Icon;
         })});
  }
  void GiveGift() {
    if (!Client.Find(Gift)) return Client.Send(Make<NoticeShowEvent>(), {&Player.User()});
    Client.Unshare(Gift);
    GiveMore(*FindItem(Crate), 1);
    Player.Share(GiftTaken, "end of an offer",
                 {Make<DetailsMessageComponent>([](auto& note) { note.Message = "The crate is yours"; })});
  }

  void Mount(const MarketItem* item) {
    if (!item || !CanBeMounted(*item) || !Owned(*item) || IsMounted(*item)) return;
    if (const EntityId before = MountedInsteadOf(item->Id)) Client.Remove<FlaggedMarker>(*Owned(before));
    Client.Add(*Owned(*item), Make<FlaggedMarker>());
  }

  void Open(const MarketItem* container) {
    ServerEntity* owned = container && container->ItemKind == Kind::Container ? Owned(*container) : nullptr;
    if (!owned || owned->GetComponentOf<OwnedQuantityComponent>().Quantity < 1) return;
    ChangeCount(*owned, -1);
    auto rewards = Make<RewardsReceivedEvent>();
    for (EntityId id : {Forest, Tracers}) {
      if (Owned(*FindItem(id))) continue;
      ShareOwnedItem(*FindItem(id), 1, false);
      rewards->Items.push_back({id, 1});
      break;
    }
    for (const MarketItem& item : Market) {
      if (item.ItemKind != Kind::Module) continue;
      const EntityId data = FirstModuleData + item.Id - FirstModule;
      Client.Change<ProgressPointsComponent>(Client.Get(data), [](auto& points) { points.Points += PointsOfCrate; });
      rewards->Items.push_back({data, PointsOfCrate});
    }
    Client.Send(rewards, {&Player.User()});
  }
};
PRACTICE_DESK(2, MarketDesk);

}  // namespace

}  // namespace game
