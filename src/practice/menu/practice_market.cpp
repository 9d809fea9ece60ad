/*
 * Builds a market entity for each known item and a second entity for each item that the player
 * owns, and handles buying, giving, using up and mounting. The kept belongings say what is owned
 * and mounted, and the shared entities have to follow each change of them. Purchases and gifts
 * meet in GiveMore, which adds the item and its copies, while CanGet decides beforehand whether
 * that is possible. All prices come from PriceOf, which applies the current reductions.
 * ShareAccount must load the belongings first, because building a market item already reads them.
 */
#include <algorithm>

#include "menus/items/container_models.h"
#include "menus/items/item_marks.h"
#include "menus/play/attention_badges.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/store_cards.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "model/groups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "model/user/user_components.h"
#include "model/vehicle/shown_vehicle.h"
#include "net/sharing/commands.h"
#include "practice/practice_items.h"
#include "ui/menu/screen_requests.h"

namespace game {

namespace {

/// Shares the market, and the items that the player owns.
class MarketDesk : public PracticeStock {
 public:
  explicit MarketDesk(PracticePlayer& player) : PracticeStock(player) {
    // The two purchase events differ just in the currency; the flag says whether the player pays
    // with gems.
    Answer<PurchaseItemEvent>([this](auto& purchase, auto& targets) { Sell(targets, purchase.Quantity, false); });
    Answer<PurchaseItemSecondaryEvent>(
        [this](auto& purchase, auto& targets) { Sell(targets, purchase.Quantity, true); });
    // This event names the owned entity, so its id is translated to the market item first. The
    // next event names the market item directly.
    AnswerAbout<MountItemEvent>([this](auto&, EntityId owned) { Mount(MarketOf(owned)); });
    AnswerAbout<OfferUsedEvent>([this](auto&, EntityId item) { Mount(item); });
  }

  void ShareAccount() override {
    // PriceOf reads this map while the market items are shared below. Old entries would lower the
    // prices before Reduce is called again.
    reductions.clear();
    belongings = Player.Kept<Belongings>([](Belongings& first) {
      for (const PracticeItem& item : PracticeItem::All()) {
        // The starting items are mounted at once if their kind allows it. Two starting items of
        // one such kind would both be mounted, which Mount otherwise prevents.
        if (item.OwnedCount > 0) first.Items[item.Id] = CanBeMounted(item);
      }
    });
    // An existing entry is left as it is, so a spray that the player has replaced does not become
    // mounted again.
    belongings->Items.emplace(Flag, true);  // older accounts have no sprays
    for (const PracticeItem& item : PracticeItem::All()) ShareMarketItem(item);
    Player.Share(Coins, "coins",
                 {Make<NameTextComponent>([this](auto& name) { name.Text = Words("Coins"); }),
                  Make<IconKeyComponent>([](auto& icon) { icon.Key = "coin"; })});
    // Removes items that this version of the server no longer has.
    std::erase_if(belongings->Items, [](const auto& owned) { return !PracticeItem::Find(owned.first); });
    // Runs after the cleanup, so each id that is left belongs to a known item.
    for (const auto& [item, isMounted] : belongings->Items) ShareOwnedItem(PracticeItem::Get(item), isMounted);
  }
  /// Renews the sales that end at midnight.
  void OnNewDay() override {
    for (const PracticeItem& item : PracticeItem::All()) {
      // Writes the sale again with the next midnight as its end. Sales of the other kinds carry no
      // end from here.
      if (item.Sale == PracticeItem::OnSaleToday) ChangeSale(item);
    }
  }

  RewardItem Give(EntityId id, int count) override {
    const PracticeItem& item = PracticeItem::Get(id);
    // A second copy of a hull, for example, cannot be owned. The player gets its price in coins
    // instead, without the current reduction, and the result tells the caller what was really
    // given.
    if (!CanGet(item, count)) {
      Player.ChangeBalance({.Coins = item.Price});
      return {Coins, item.Price};
    }
    GiveMore(item, count);
    return {id, count};
  }
  // Takes copies away and removes the item once nothing is left. The item must be owned, because
  // its entity is looked up at once.
  void UseUp(EntityId item, int count) override {
    Player.NoteStockChange();
    ServerEntity& owned = Client.Get(OwnedOf(item));
    if (IsCounted(PracticeItem::Get(item))) ChangeCount(owned, -count);
    if (PracticeItem::Get(item).Kind == PracticeItem::Container) return;  // stays visible without copies
    // Copies of a boost remain. An item that is not counted has just one copy and is always
    // removed below.
    if (IsCounted(PracticeItem::Get(item)) && owned.GetComponentOf<OwnedQuantityComponent>().Quantity > 0) return;
    belongings->Items.erase(item);
    Client.Unshare(OwnedOf(item));
  }
  void Reduce(EntityId id, int percent) override {
    const PracticeItem& item = PracticeItem::Get(id);
    ServerEntity& shared = Client.Get(id);
    // Stored before the prices are written, because they are computed from it. The percentage
    // replaces the last one and does not add to it: 5 and then 6 gives 6 percent off the list
    // price.
    reductions[id] = percent;
    Client.Change<PrimaryPriceComponent>(shared, [&](auto& price) { WritePrice(price, item, 1); });
    Client.Change<SecondaryPriceComponent>(shared, [&](auto& price) { WritePrice(price, item, CoinsOfGem); });
    if (item.Sale != PracticeItem::NotOnSale) ChangeSale(item);
    // AddSpecial adds this component, so it tells whether the item is sold as a special, whose
    // prices are stored a second time.
    if (!shared.HasComponentOf<SlotPairAComponent>()) return;
    Client.Change<SlotPairAComponent>(shared, [&](auto& coins) { coins.CountA = PriceOf(item, 1); });
    Client.Change<SlotPairBComponent>(shared, [&](auto& gems) { gems.CountB = PriceOf(item, CoinsOfGem); });
    Client.Send(Make<ItemCountChangedEvent>(), {&shared});
  }
  // Accepts 0, which MountedInsteadOf returns when nothing of that kind is mounted.
  ServerEntity* Owned(EntityId item) const override { return item == 0 ? nullptr : Client.Find(OwnedOf(item)); }
  EntityId MountedInsteadOf(EntityId item) const override {
    for (const PracticeItem& other : PracticeItem::All()) {
      // Can return the item itself if it is mounted. Mount rules that out before it calls this.
      if (other.Kind == PracticeItem::Get(item).Kind && IsMounted(other.Id)) return other.Id;
    }
    return 0;
  }
  void Mount(EntityId id) override {
    const PracticeItem* item = PracticeItem::Find(id);
    // Ignores unknown items, kinds that cannot be mounted, items that the player does not own, and
    // those already mounted.
    if (!item || !CanBeMounted(*item) || !Owned(id) || IsMounted(id)) return;
    // Keeps at most one mounted item of each kind: the old one loses its flag and its marker
    // before the new one gets them.
    if (const EntityId before = MountedInsteadOf(id)) {
      belongings->Items[before] = false;
      Client.Remove<FlaggedMarker>(*Owned(before));
    }
    belongings->Items[id] = true;
    Client.Add(*Owned(id), Make<FlaggedMarker>());
    Player.NoteStockChange();
  }

 private:
  using Components = std::vector<ComponentPointer>;

  // Containers and modules never take the mounted flag, so MountedInsteadOf finds nothing for
  // these kinds.
  static bool CanBeMounted(const PracticeItem& item) {
    return item.Kind != PracticeItem::Container && item.Kind != PracticeItem::Module;
  }

  // Decides between the two ways of owning: counted items carry a quantity that changes, while
  // others are either present or absent.
  static bool IsCounted(const PracticeItem& item) {  // whether the player can own several copies
    return item.Kind == PracticeItem::Container || item.Kind == PracticeItem::Boost;
  }

  static bool IsForWeapon(const PracticeItem& module) { return module.Slot == PracticeItem::Weapon; }

  // Adds one new component for each type in the list, in the order written.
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
    return Make<ItemDetailsComponent>([&](auto& details) {
      // The second value has equal ends, so it shows no room for growth. The range of the first
      // comes from the item.
      const StatRange first = item.Range(), second{.Minimum = item.Second, .Maximum = item.Second};
      if (item.Kind == PracticeItem::Hull) {
        details.Caption = Words("Carries the weapon");
        details.Entries = {{Words(FormatText("Armour ({0})", item.Strength)), item.Strength / 3000},
                           {Words(FormatText("Speed ({0} m/s)", item.Second)), item.Second / 15}};
        // Records and entries belong together by position, and the loop below relies on that. An
        // entry without its record would get no label there.
        details.Records = {first, second};
        details.Records[1].Suffix = "m/s";
      } else if (item.Kind == PracticeItem::Weapon) {
        details.Caption = Words("Turns on the hull");
        details.Entries = {{Words(FormatText("Damage ({0})", item.Strength)), item.Strength / 375},
                           {Words(FormatText("Reload ({0} s)", item.Second)), std::min(1 / item.Second, 1.0f)}};
        details.Records = {first, second};
        details.Records[1].Suffix = "s";
      }
      // Takes the label from the entry and cuts the value off, so "Speed (10 m/s)" becomes
      // "Speed". It works on the translated text, so a translation has to keep the space and the
      // bracket before the value.
      for (std::size_t i = 0; i < details.Records.size(); ++i)
        details.Records[i].Label = TextPattern(R"( \(.*)").Replace(details.Entries[i].Label, "");
    });
  }

  static void AddModule(Components& components, const PracticeItem& item) {
    // Used for the market item and for the owned one, which are linked by this group because both
    // use the id of the market item.
    components.insert(components.begin(), std::make_shared<ModuleGroupComponent>(item.Id));
    components.push_back(Make<ItemKindComponent>([&](auto& kind) { kind.Kind = IsForWeapon(item); }));
    components.push_back(Make<ItemGradeComponent>([&](auto& grade) { grade.Grade = item.IsActive(); }));
    components.push_back(Make<ItemSlotComponent>([&](auto& slot) { slot.Slot = item.ModuleNumber(); }));
    components.push_back(Make<UpgradeLevelsComponent>([&](auto& upgrades) {
      // A higher module number needs more points to unlock. Number 3 needs the points of three
      // crates, and its level 2 needs 2 * 50 = 100 more.
      const int toUnlock = ModulePointsOfCrate * item.ModuleNumber();
      upgrades.FirstThreshold.Points = toUnlock;
      for (int n = 1; n <= PracticeItem::ModuleLevels; ++n)
        upgrades.Levels.push_back({toUnlock + 50 * n, 100 * n, 10 * n});
    }));
  }

  static ComponentPointer PictureOf(const PracticeItem& item) {
    return Make<PreviewItemComponent>([&](auto& look) { look.Icon = std::string(item.Model) + "Icon"; });
  }
  /// Says whether the player has the paint, for the progress of the collection.
  ComponentPointer CounterOf(const PracticeItem& paint) const {
    // Reads the belongings at the time of the call. GiveMore therefore has to replace this
    // component when a paint is added.
    return Make<ItemCounterComponent>(
        [&](auto& counter) { counter.Total = 1, counter.Done = belongings->Items.contains(paint.Id); });
  }

  /// Lists the item among the specials, which a window sells.
  void AddSpecial(Components& components, const PracticeItem& item) const {
    // Reduce recognises a special by this component and then writes both prices again, so the two
    // slots must be added together.
    components.push_back(Make<SlotPairAComponent>([&](auto& coins) { coins.CountA = PriceOf(item, 1); }));
    components.push_back(Make<SlotPairBComponent>([&](auto& gems) { gems.CountB = PriceOf(item, CoinsOfGem); }));
    components.push_back(Make<DetailRecordComponent>([&](auto& texts) { texts.Body = Words(item.Special); }));
  }

  void AddKind(Components& components, const PracticeItem& item) {
    // Adds what depends on the kind. Hulls, weapons and paints get a model, while ammunition gets
    // a picture and a link to its weapon.
    switch (item.Kind) {
      case PracticeItem::Hull:
        Mark<CategoryMarker1, LinkKindMarker1, LinkRouteAComponent>(components);
        return AddModel(components, std::string(item.Model) + "HullModel");
      case PracticeItem::Weapon:
        Mark<CategoryMarker0, LinkKindMarker0>(components);
        return AddModel(components, std::string(item.Model) + "TurretModel");
      case PracticeItem::HullPaint:
        Mark<CategoryMarker3, LinkRouteBComponent>(components);
        components.push_back(CounterOf(item));
        return AddModel(components, std::string(item.Model) + "Paint");
      case PracticeItem::WeaponPaint:
        Mark<CategoryMarker3>(components);
        return AddModel(components, "PaintOfHull");
      case PracticeItem::Ammunition:
        Mark<CategoryMarker4>(components);
        components.push_back(PictureOf(item));
        return components.push_back(Make<LinkedEntityComponent>([](auto& weapon) { weapon.Id = Weapon; }));
      case PracticeItem::Spray:
        return Mark<ExtraKindMarker>(components);
      case PracticeItem::Container:
        components.insert(components.begin(), std::make_shared<ContainerGroupComponent>(item.Id));
        Mark<CategoryMarker5, DescribedMarker>(components);
        // Marks a container that counts as several crates. ShareOwnedItem multiplies its points by
        // the same number.
        if (item.Crates > 1) Mark<VariantMarker>(components);
        return components.push_back(
            Make<ContainerContentsComponent>([](auto& contents) { contents.Main = {{.Entries = {{Forest}}}}; }));
      case PracticeItem::Boost:
        return Mark<BoostMarker>(components);
      case PracticeItem::Module:
        Mark<CategoryMarker2>(components);
        return AddModule(components, item);
    }
  }

  /// Returns the current price. `unit` is 1 for coins, and `CoinsOfGem` for gems.
  int PriceOf(const PracticeItem& item, int unit) const {
    const auto reduction = reductions.find(item.Id);
    // Whole numbers round down at each division. A price of 250 with 15 percent off gives 250 * 85
    // / 100 = 212. For gems the list price is divided first, so the remainder is lost before the
    // reduction.
    return item.Price / unit * (100 - (reduction == reductions.end() ? 0 : reduction->second)) / 100;
  }
  void WritePrice(auto& price, const PracticeItem& item, int unit) const {
    // The higher of the two prices is shown as the full one, but just while the current price is
    // below it. A price of 250 at 15 percent off shows 212 and 250; without a reduction or a
    // higher usual price, the full price is 0.
    const int usual = std::max(item.UsualPrice, item.Price) / unit;
    price.Price = PriceOf(item, unit);
    price.FullPrice = price.Price < usual ? usual : 0;
  }
  void WriteSale(ItemSaleComponent& sale, const PracticeItem& item) const {
    // Both values are in gems. The first includes the reduction and the second does not, so they
    // are equal while nothing is reduced.
    sale.Current = PriceOf(item, CoinsOfGem);
    sale.Limit = item.Price / CoinsOfGem;
    if (item.Sale == PracticeItem::OnSaleToday) sale.End = Midnight();
  }
  void ChangeSale(const PracticeItem& item) {
    Client.Change<ItemSaleComponent>(Client.Get(item.Id), [&](auto& sale) { WriteSale(sale, item); });
  }

  // Collects all components before the entity is shared. The belongings must be loaded, because
  // the specials and the counter of a paint depend on them.
  void ShareMarketItem(const PracticeItem& item) {
    Components components{
        Make<ItemTextComponent>(
            [&](auto& text) { text.Name = Words(item.Name), text.Description = Words(item.About); }),
        Make<ItemIconComponent>([&](auto& icon) { icon.Key = item.Icon; }),
        Make<PrimaryPriceComponent>([&](auto& price) { WritePrice(price, item, 1); }),
        Make<SecondaryPriceComponent>([&](auto& price) { WritePrice(price, item, CoinsOfGem); }),
        Make<SeenIdComponent>([&](auto& seen) { seen.Id = item.Id; }),
        Make<NumberComponent>([&](auto& number) { number.Value = item.Kind == PracticeItem::Boost ? 2 : 1; }),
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
    if (item.Sale != PracticeItem::NotOnSale) {
      components.push_back(Make<ItemSaleComponent>([&](auto& sale) { WriteSale(sale, item); }));
    }
    // An item that can be owned once is no longer offered as a special when the player has it.
    // Counted items can be bought again and stay.
    if (*item.Special && (IsCounted(item) || !belongings->Items.contains(item.Id))) AddSpecial(components, item);
    AddKind(components, item);
    Player.Share(item.Id, "market item", components);
    // A module needs a second entity for its points, which are kept under the id of that entity
    // and start at 30. The shared group links it to the market item.
    if (item.Kind != PracticeItem::Module) return;
    Player.Share(
        DataOf(item.Id), "module data",
        {std::make_shared<ModuleGroupComponent>(item.Id),
         Player.Kept<ProgressPointsComponent>([](auto& points) { points.Points = 30; }, DataOf(item.Id)),
         Make<NameTextComponent>([&](auto& name) { name.Text = Words("Points") + ": " + Words(item.Name); }),
         Make<IconKeyComponent>([&](auto& icon) { icon.Key = item.Icon; }), Make<ItemStatsComponent>([&](auto& stats) {
           stats.Stats = {item.ModuleStat()};
           stats.Stats[0].Label = Words(item.Bonus);
         }),
         Make<EntityKeyComponent>([&](auto& key) { key.Key = item.Icon; })});
  }

  // Shares the player's copy under its own id, next to the market item. Levels, progress and
  // quantities are kept under that id and so survive the next sign-in.
  void ShareOwnedItem(const PracticeItem& item, bool isMounted) {
    const EntityId id = OwnedOf(item.Id);
    Components components{std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId),
                          Make<ItemLinkComponent>([&](auto& link) { link.MarketId = item.Id; }),
                          Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; })};
    // Items with a strength gain levels. This is checked before the kind, so the branches below
    // see items without one.
    if (item.Strength > 0) {
      components.push_back(Player.Kept<LevelComponent>([](auto& level) { level.Level = 1; }, id));
      const auto progress = Player.Kept<ProgressComponent>(
          [&](auto& first) { first.Current = PointsOfLevel - (item.OwnedCount > 0 ? 120 : 0); },
          id);  // the first items have some points already
      // Set at each sharing and not just for a new item, so a kept item follows a change of the
      // constant.
      progress->Required = PointsOfLevel;
      components.push_back(progress);
    } else if (item.Kind == PracticeItem::Container) {
      Mark<QuantityMarker, CountableMarker>(components);
      components.push_back(
          Player.Kept<OwnedQuantityComponent>([&](auto& owned) { owned.Quantity = item.OwnedCount; }, id));
      components.push_back(
          Make<ProgressPointsComponent>([&](auto& points) { points.Points = item.Crates * ModulePointsOfCrate; }));
      components.push_back(Make<UpgradeSourceComponent>([](auto& source) {
        source.AcceptsAll = true;
        source.SlotLimit = PracticeItem::All().size();
      }));
    } else if (item.Kind == PracticeItem::Module) {
      AddModule(components, item);
      components.push_back(Player.Kept<ItemLevelComponent>({}, id));
    } else if (item.Kind == PracticeItem::Boost) {
      // Begins without copies for the same reason; GiveMore adds the quantity after the entity is
      // shared.
      components.push_back(Player.Kept<OwnedQuantityComponent>({}, id));
    } else if (item.Kind == PracticeItem::Ammunition) {
      components.push_back(PictureOf(item));
    }
    Mark<OwnedMarker>(components);
    if (isMounted) Mark<FlaggedMarker>(components);
    Player.Share(id, "owned item", components);
  }

  /// Sells an item at its current price. A price in the client's request is ignored.
  void Sell(const Targets& targets, int quantity, bool isForGems) {
    // The item is the second of exactly two targets. Any other number of targets, or an unknown
    // id, ends the sale without a payment.
    const PracticeItem* item = targets.size() == 2 ? PracticeItem::Find(targets[1]->Id()) : nullptr;
    if (!item || !CanGet(*item, quantity)) return;
    // Widened before the multiplication, so a large quantity cannot overflow 32 bits and turn the
    // price into a small or negative one.
    const std::int64_t price = std::int64_t{quantity} * PriceOf(*item, isForGems ? CoinsOfGem : 1);
    // The payment comes first, and the item follows only if the balance could be changed.
    if (Player.ChangeBalance(isForGems ? PracticeMoney{.Gems = -price} : PracticeMoney{.Coins = -price}))
      GiveMore(*item, quantity);
  }
  bool CanGet(const PracticeItem& item, int quantity) const {
    // Refuses zero and negative quantities, which would otherwise turn a price into a gain. An
    // item that is not counted can be bought singly, and just while the player does not own it.
    return quantity > 0 && (IsCounted(item) || (quantity == 1 && !Owned(item.Id)));
  }
  void GiveMore(const PracticeItem& item, int quantity) {
    // True for an item that was not in the belongings. A container without copies is still listed
    // there, so it keeps its entity and just its count rises.
    if (belongings->Items.emplace(item.Id, false).second) {
      ShareOwnedItem(item, false);
      if (item.Kind == PracticeItem::HullPaint) Client.Replace(Client.Get(item.Id), CounterOf(item));
    }
    // Needs the owned entity, which the block above has shared if the item is new.
    if (IsCounted(item)) ChangeCount(Client.Get(OwnedOf(item.Id)), quantity);
    Player.NoteStockChange();
  }

  void ChangeCount(ServerEntity& owned, int change) {
    Client.Change<OwnedQuantityComponent>(owned, [&](auto& count) { count.Quantity += change; });
    // Reads the quantity after the change, so the event carries the new total and not the
    // difference.
    Client.Send(Make<ItemCountChangedEvent>(
                    [&](auto& changed) { changed.Count = owned.GetComponentOf<OwnedQuantityComponent>().Quantity; }),
                {&owned});
  }

  // Maps the id of each owned item to whether it is mounted. The object is the player's kept one,
  // so changes to it belong to the account.
  std::shared_ptr<Belongings> belongings;
  // Not part of the kept data. An item without an entry here has its list price.
  std::map<EntityId, int> reductions;  // in percent, by item
};
PRACTICE_DESK(2, MarketDesk);

}  // namespace

}  // namespace game
