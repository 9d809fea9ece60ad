#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "model/items/item_events.h"
#include "ui/text/localization.h"

namespace game {

class ItemStatsPanel;

// Entries of the store that an `ItemStatsPanel` can show, and their texts.

/// A bundle of items and money.
struct RewardBundleComponent : PlainComponent, SharedMarker {
  std::vector<RewardItem> Items;
  std::int64_t Amount = 0;  // amount of the second currency
  std::string Subtitle;
  FIELDS(PlainComponent, Items, Amount, Subtitle)
};

/// On a store entry for an item of the market that costs the second currency.
struct PurchasableEntryComponent : PlainComponent, SharedMarker {
  EntityId ItemId = 0;
  bool IsForWeapon = false;
  FIELDS(PlainComponent, ItemId, IsForWeapon)
};
struct PurchasableEntryBuyEvent : EcsEvent {};

/// On the same object as an `ItemStatsPanel`: the texts for store entries.
class StatsPanelTexts : public Behaviour, public IComponent {
 public:
  struct SlotTexts {
    std::string IconKey;
    LocalizedKey ActiveName, PassiveName;
    RECORD(IconKey, ActiveName, PassiveName)
  };
  LocalizedKey RewardsTitle{"statsPanelRewards"}, CurrencyCaption{"upgradeSecondary"};
  std::string CurrencyIconKey = "secondary";
  LocalizedKey ListTitle{"statsPanelNewItems"}, ListSubtitle;
  SlotTexts HullSlot{"hullSlot", {"statsActiveHullSlot"}, {"statsPassiveHullSlot"}};
  SlotTexts WeaponSlot{"weaponSlot", {"statsActiveWeaponSlot"}, {"statsPassiveWeaponSlot"}};
  LocalizedKey EntryTitle{"statsPanelForSale"}, HullSubtitle{"upgradeHull"}, WeaponSubtitle{"upgradeWeapon"};
  FIELDS(Behaviour, RewardsTitle, CurrencyCaption, CurrencyIconKey, ListTitle, ListSubtitle, HullSlot, WeaponSlot,
         EntryTitle, HullSubtitle, WeaponSubtitle)
  EntityId ShownItemId = 0;  // item that the panel offers for sale

  static Ref<StatsPanelTexts> AddTo(ItemStatsPanel& panel);  // also makes the panel's price a button
};

}  // namespace game
