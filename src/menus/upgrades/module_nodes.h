#pragma once

#include "framework/system.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"

namespace game {

struct ToggleOnComponent;
class UpgradeProgressView;

// Nodes that the upgrade window and the upgrade screen share.

struct WalletNode : Node {
  Has<CurrentUserComponent> User;
  Has<PrimaryBalanceComponent> Primary;
  Has<SecondaryBalanceComponent> Secondary;
};

struct ModuleSlotNode : Node {
  Has<SlotComponent> Slot;
  Has<ItemKindComponent> Kind;
  Lacks<ItemLinkComponent> IsNoItem;  // items can also have a `SlotComponent` and an `ItemKindComponent`

  std::uint8_t Grade() const { return Slot->Index % 3 == 2 ? 1 : 0; }  // grade of the modules that fit into the slot
};
struct ChosenSlotNode : ModuleSlotNode {
  Has<ToggleOnComponent> IsChosen;
};

struct MarketModuleNode : Node {
  Has<UpgradeLevelsComponent> Levels;
  Has<ItemKindComponent> Kind;
  Has<ItemGradeComponent> Grade;
  Has<ItemSlotComponent> Slot;
  Lacks<ItemLinkComponent> IsNotOwned;
};
struct OwnedModuleNode : Node {
  Has<ItemLinkComponent> Link;
  Has<ItemLevelComponent> Level;
};
struct MountedModuleNode : OwnedModuleNode {
  Has<MountedSlotComponent> Mounted;
};

struct MountedItemNode : Node {
  Has<FlaggedMarker> Mounted;
  Has<ItemLinkComponent> Link;
};

// A module that the upgrade screen shows.
struct ShownModuleNode : Node {
  Has<UpgradeProgressView> View;
};
struct ChosenModuleNode : ShownModuleNode {
  Has<ToggleOnComponent> IsChosen;
};

struct Modules {
  static constexpr int SlotCount = 6;  // three on the weapon, three on the hull

  static UpgradableItem ModelOf(IEntity& module);  // throws NullReferenceError if `module` is not a module
  static IEntity* In(const IEntity& slot);         // the module in the slot; null if the slot is empty
  static bool HasSpareFor(const IEntity& slot);    // whether a module fits that is in no other slot
  static bool IsOnMarket(const OwnedModuleNode& module);
  static bool BelongsToPlayer(const IEntity& slotOrModule);
  static std::vector<ModuleSlotNode*> Slots();  // the player's own slots, one for each index
  static std::shared_ptr<ItemModelAccessors> CarrierOf(std::uint8_t kind);  // mounted hull (0) or weapon (1), or null

  static inline Injected<ItemModelProvider> ItemModels;
};

}  // namespace game
