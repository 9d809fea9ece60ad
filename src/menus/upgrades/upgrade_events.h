#pragma once

#include "framework/event.h"
#include "model/items/module_components.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct UpgradePrimaryRequestEvent : EcsEvent, SharedMarker {};  // to an owned module: pay with the first currency
struct ItemRequestEvent : EcsEvent, SharedMarker {};            // to an owned module: pay with the second currency
struct MarketItemRequestEvent : EcsEvent, SharedMarker {};      // to a module on the market and the user: obtain it
struct OwnerRowClickedEvent : EcsEvent, SharedMarker {};        // to the clicked entry in the list of vehicles
struct UpgradeNodeSignalEvent : EcsEvent, SharedMarker {};      // to the user, who has opened the upgrade window

struct OwnerMatchEvent : EcsEvent {};        // to a module that the player now owns
struct UpgradeForwardedEvent : EcsEvent {};  // when a module's slot, a module's level or a balance has changed

// Sent by buttons of the upgrade window and the upgrade screen.
struct UpgradeWindowUpgradePrimaryEvent : EcsEvent {};
struct UpgradeWindowUpgradeSecondaryEvent : EcsEvent {};
struct UpgradeWindowShowSecondaryDialogEvent : EcsEvent {};  // asks whether to pay with the second currency
struct UpgradeWindowRequestMarketItemEvent : EcsEvent {};
struct UpgradeScreenUpgradePrimaryEvent : EcsEvent {};
struct UpgradeScreenUpgradeSecondaryEvent : EcsEvent {};
struct UpgradeScreenUnlockEvent : EcsEvent {};
struct UpgradeScreenSendPairEvent : EcsEvent {};
struct UpgradeStatToggleTooltipEvent : EcsEvent {};

/// To the user, who has too little of the second currency for an upgrade.
struct SecondaryShortfallEvent : EcsEvent {};

/// Opens the upgrade window. Any entity can receive the event.
struct UpgradeWindowOpenEvent : EcsEvent {
  bool FirstTab = true;  // true for the weapon's modules, false for the hull's
  FIELDS(EcsEvent, FirstTab)
};

/// Asks a hull or weapon on the market how far the modules in its slots are upgraded.
struct UpgradeFractionRequest : EcsEvent {
  float Fraction = 0;
  FIELDS(EcsEvent, Fraction)
};

/// Asks a module how its next level changes the main stat of the hull or weapon.
struct StatPreviewRequest : EcsEvent {
  std::string Caption, Suffix;
  float Minimum = 0, Maximum = 0, Current = 0, Next = 0;
  std::string CurrentText, NextText;
  FIELDS(EcsEvent, Caption, Suffix, Minimum, Maximum, Current, Next, CurrentText, NextText)
};

/// Asks which sections the details screen has.
struct DetailsStatusRequest : EcsEvent {
  bool Special = false;
  std::int32_t Status = 0;  // the answer: a key of `ItemDetailsScreen::SectionTable`
  FIELDS(EcsEvent, Special, Status)
};

/// Asks whether the player is in the highest league after the last battle. `Flag` keeps its value if there is no
/// result.
struct FinalStepQuery : EcsEvent {
  bool Flag = false;
  FIELDS(EcsEvent, Flag)
};

}  // namespace game
