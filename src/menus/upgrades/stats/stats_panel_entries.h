#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "model/items/item_events.h"
#include "ui/text/localization.h"

namespace game {

class ItemStatsPanel;

// Entries of the store that a stats panel can show, and the texts that it has for them.

/// Items and money that come together.
struct RewardBundleComponent : PlainComponent, SharedMarker {
  std::vector<RewardItem> Items;
  std::int64_t Amount = 0;  // of the second currency
  std::string Subtitle;
  FIELDS(PlainComponent, Items, Amount, Subtitle)
};

/// An item that is a slot for modules.
struct SlotRewardComponent : PlainComponent, SharedMarker {
  bool IsForWeapon = false;
  FIELDS(PlainComponent, IsForWeapon)
};

/// Stands for an item of the market that is sold for the second currency.
struct PurchasableEntryComponent : PlainComponent, SharedMarker {
  EntityId ItemId = 0;
  bool IsForWeapon = false;
  FIELDS(PlainComponent, ItemId, IsForWeapon)
};
struct PurchasableEntryBuyEvent : EcsEvent {};

/// Beside an ItemStatsPanel.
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
  EntityId ShownItemId = 0;  // of the entry that is for sale

  static Ref<StatsPanelTexts> AddTo(ItemStatsPanel& panel);  // its price becomes a button
};

}  // namespace game
