#pragma once

#include "framework/component.h"
#include "menus/items/upgradable_item.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace game {

class ItemInfoDialog;

/// On the dialog of an UpgradeDialogHolder: what happens when the player agrees.
struct UpgradeConfirmationComponent : PlainComponent {
  enum class Action { PayPrimary, PaySecondary, Obtain, FindPoints };
  Action Meaning = {};
  UpgradableItem Item;
};

/// Asks the player for confirmation before a module is obtained or upgraded.
class UpgradeDialogHolder : public Behaviour, public IComponent {
 public:
  using Action = UpgradeConfirmationComponent::Action;

  Ref<ItemInfoDialog> Dialog;
  LocalizedKey PrimaryCaption{"upgradePrimary"}, SecondaryCaption{"upgradeSecondary"};
  FIELDS(Behaviour, Dialog, PrimaryCaption, SecondaryCaption)

  static Ref<UpgradeDialogHolder> Build(GameObject& object);
  void Ask(const UpgradableItem& item, Action action);
};

/// On an owned module: the player has requested a level.
struct LevelRequestComponent : PlainComponent {
  static constexpr float Patience = 30;  // seconds; the server can refuse without an answer
  std::int64_t Level = 0;                // the module's level at the time of the request
  float SentAt = 0;

  static bool IsAwaited(const IEntity& module);
  /// Starts a request. Returns false while the previous request is unanswered, because a second one would buy a further
  /// level.
  static bool Begin(IEntity& module);
};

/// On a container with points for modules, owned or on the market. `ProgressPointsComponent` on an owned container has
/// the number of points.
struct UpgradeSourceComponent : PlainComponent, SharedMarker {
  bool AcceptsAll = false;
  std::vector<EntityId> AcceptedIds;  // ids of the accepted modules' data, unless `AcceptsAll`
  std::int32_t SlotCode = 0;          // slot index of the modules that the points are meant for
  std::int32_t SlotLimit = 0;         // highest slot index of an accepted module
  FIELDS(PlainComponent, AcceptsAll, AcceptedIds, SlotCode, SlotLimit)
};

/// Opens the screen where the player gets what an upgrade needs. Does nothing if there is no such screen.
struct UpgradeSources {
  static void GoToBestFor(std::int32_t slotIndex, EntityId moduleData);  // opens the best container that fits
  static void GoToLeastFor(std::int32_t slotIndex);                      // opens the plainest container that fits
  static void GoToExchange();
};

}  // namespace game
