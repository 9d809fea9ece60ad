#pragma once

#include "ui/building/ui_area.h"

namespace game {

/// Where the parts of the battle's display stand on the screen. All are cut off it here, so that none covers another.
struct HudAreas {
  static constexpr Vector2 Gauge{244, 64};  // of the vehicle's health, and of its weapon

  UiArea Hint, Notification, ObjectiveBars, Round, ObjectiveReached;    // at the upper left, from above
  UiArea Scores, Clock, Status, Banner, ScoreFeed, Countdown, Warning;  // in the middle; the clock between the scores
  UiArea News, Popup;                                                   // at the upper right
  UiArea Chat, ChatHint;                                                // at the lower left, from below
  UiArea Health, Weapon, Elements;                    // in the first layout: in the corners, and above the slots
  UiArea CentreHealth, CentreWeapon, CentreElements;  // in the second one, above the slots
  UiArea Slots;
  UiArea Supply, Keys;

  HudAreas();
};

}  // namespace game
