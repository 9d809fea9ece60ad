#pragma once

#include "framework/event.h"
#include "model/items/module_components.h"
#include "net/protocol/shared_marker.h"

namespace game {

// To the server.
struct UpgradePrimaryRequestEvent : EcsEvent, SharedMarker {};  // on an owned module: a level for the first currency
struct ItemRequestEvent : EcsEvent, SharedMarker {};            // the same for the second one
struct MarketItemRequestEvent : EcsEvent, SharedMarker {};      // on a module of the market and the user: obtain it
struct OwnerRowClickedEvent : EcsEvent, SharedMarker {};        // on an entry of the list of owners
struct UpgradeNodeSignalEvent : EcsEvent, SharedMarker {};      // on the user: he has opened the upgrade window

struct OwnerMatchEvent : EcsEvent {};        // on a module that the player has got
struct UpgradeForwardedEvent : EcsEvent {};  // a module's slot or level has changed, or a balance

// Buttons of the upgrade window and of the upgrade screen.
struct UpgradeWindowUpgradePrimaryEvent : EcsEvent {};
struct UpgradeWindowUpgradeSecondaryEvent : EcsEvent {};
struct UpgradeWindowShowSecondaryDialogEvent : EcsEvent {};  // whether to pay with the second currency
struct UpgradeWindowRequestMarketItemEvent : EcsEvent {};
struct UpgradeScreenUpgradePrimaryEvent : EcsEvent {};
struct UpgradeScreenUpgradeSecondaryEvent : EcsEvent {};
struct UpgradeScreenUnlockEvent : EcsEvent {};
struct UpgradeScreenSendPairEvent : EcsEvent {};
struct UpgradeStatToggleTooltipEvent : EcsEvent {};

/// On the user: the second balance does not cover an upgrade.
struct SecondaryShortfallEvent : EcsEvent {};

/// Opens the upgrade window, whoever it is sent to.
struct UpgradeWindowOpenEvent : EcsEvent {
  bool FirstTab = true;  // the modules of the weapon
  FIELDS(EcsEvent, FirstTab)
};

/// To a hull or weapon of the market: how far the modules of its kind are upgraded.
struct UpgradeFractionRequest : EcsEvent {
  float Fraction = 0;
  FIELDS(EcsEvent, Fraction)
};

/// To a module: what its next level does to the main stat of the hull or weapon.
struct StatPreviewRequest : EcsEvent {
  std::string Caption, Suffix;
  float Minimum = 0, Maximum = 0, Current = 0, Next = 0;
  std::string CurrentText, NextText;
  FIELDS(EcsEvent, Caption, Suffix, Minimum, Maximum, Current, Next, CurrentText, NextText)
};

/// Asks which sections the details screen has.
struct DetailsStatusRequest : EcsEvent {
  bool Special = false;
  std::int32_t Status = 0;  // the answer
  FIELDS(EcsEvent, Special, Status)
};

/// Asks whether the last battle has left the player in the highest league. Without a result it stays as it was sent.
struct FinalStepQuery : EcsEvent {
  bool Flag = false;
  FIELDS(EcsEvent, Flag)
};

}  // namespace game
