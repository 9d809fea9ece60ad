#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "ui/text/localization.h"

namespace game {

class ItemStatsPanel;

/// To the panel: the player has clicked the price of a store entry.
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
