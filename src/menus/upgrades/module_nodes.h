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

// What the systems of the upgrades look at.

struct WalletNode : Node {
  Has<CurrentUserComponent> User;
  Has<PrimaryBalanceComponent> Primary;
  Has<SecondaryBalanceComponent> Secondary;
};

struct ModuleSlotNode : Node {
  Has<SlotComponent> Slot;
  Has<ItemKindComponent> Kind;
  Lacks<ItemLinkComponent> IsNoItem;  // whatever the server adds to those

  std::uint8_t Grade() const { return Slot->Index % 3 == 2 ? 1 : 0; }  // of the modules that fit
};
struct ChosenSlotNode : ModuleSlotNode {
  Has<ToggleOnComponent> IsChosen;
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

// On the upgrade screen.
struct ShownModuleNode : Node {
  Has<UpgradeProgressView> View;
};
struct ChosenModuleNode : ShownModuleNode {
  Has<ToggleOnComponent> IsChosen;
};

struct Modules {
  static constexpr int SlotCount = 6;  // of a vehicle, for the weapon and the hull

  static UpgradableItem ModelOf(IEntity& module);      // owned or of the market; NullReferenceError for anything else
  static IEntity* In(const IEntity& slot);             // the owned module, or none
  static bool IsKnown(const OwnedModuleNode& module);  // the market describes it as a module
  static bool IsOwn(const IEntity& entity);            // other players have slots and modules too
  static std::vector<ModuleSlotNode*> Slots();         // the player's own, one for each index
  static std::shared_ptr<ItemModelAccessors> CarrierOf(std::uint8_t kind);  // the mounted hull or weapon, or none

  static inline Injected<ItemModelProvider> ItemModels;
};

}  // namespace game
