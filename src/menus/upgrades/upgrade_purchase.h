#pragma once

#include "framework/component.h"
#include "menus/items/upgradable_item.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

class ItemInfoDialog;

/// On the dialog: what it means when the player agrees.
struct UpgradeConfirmationComponent : PlainComponent {
  enum class Action { PayPrimary, PaySecondary, Obtain, FindPoints };
  Action Meaning = {};
  UpgradableItem Item;
};

/// The dialog that asks before a module is paid for.
class UpgradeDialogHolder : public Behaviour, public IComponent {
 public:
  using Action = UpgradeConfirmationComponent::Action;

  Ref<ItemInfoDialog> Dialog;
  LocalizedKey PrimaryCaption{"upgradePrimary"}, SecondaryCaption{"upgradeSecondary"};
  FIELDS(Behaviour, Dialog, PrimaryCaption, SecondaryCaption)

  static Ref<UpgradeDialogHolder> Build(GameObject& object);
  void Ask(const UpgradableItem& item, Action action);
};

/// On an owned module: a level was asked for.
struct LevelRequestComponent : PlainComponent {
  static constexpr float Patience = 30;  // seconds; the server may have refused it
  std::int64_t Level = 0;                // as it was then
  float SentAt = 0;

  static bool IsAwaited(const IEntity& module);
  /// False while the answer to another one is due: this one would pay for the level after that.
  static bool Begin(IEntity& module);
};

/// On a container, owned or on the market: it has points for modules. An owned one has their number too.
struct UpgradeSourceComponent : PlainComponent, SharedMarker {
  bool AcceptsAll = false;
  std::vector<EntityId> AcceptedIds;         // else the data of these modules
  std::int32_t SlotCode = 0, SlotLimit = 0;  // the slot index that it is for, and the highest that it may have
  FIELDS(PlainComponent, AcceptsAll, AcceptedIds, SlotCode, SlotLimit)
};

/// Leads the player to where he gets what an upgrade lacks. Where there is no such place nothing happens.
struct UpgradeSources {
  static void GoToBestFor(std::int32_t slotIndex, EntityId moduleData);  // the richest that he owns
  static void GoToLeastFor(std::int32_t slotIndex);                      // the plainest that will do
  static void GoToExchange();
};

}  // namespace game
