#pragma once

#include "ui/building/ui_area.h"

namespace game {

/// The areas of the battle display's parts. All areas are cut from the screen here, so that no part covers another.
struct HudAreas {
  static constexpr Vector2 Gauge{244, 64};  // size of the gauges for health and weapon

  UiArea Hint, Notification, ObjectiveBars, Round, ObjectiveReached;  // at the upper left, from top to bottom
  // At the top centre; the clock is between the scores.
  UiArea Scores, Clock, Status, Banner, ScoreFeed, Countdown, Warning, Gauges;
  UiArea News, Popup;                                 // at the upper right
  UiArea Chat, ChatHint;                              // at the lower left, from bottom to top
  UiArea Health, Weapon, Elements;                    // in the corner layout; the elements are above the slots
  UiArea CentreHealth, CentreWeapon, CentreElements;  // in the centre layout, above the slots
  UiArea Slots;
  UiArea Supply, Keys;  // at the lower right, from bottom to top
  UiArea Players;       // below the warning; covers the gauges and the view while the player holds a key

  HudAreas();
};

}  // namespace game
