#pragma once

#include "ui/building/ui_area.h"

namespace game {

/// Where the parts of the menu's footer are. All are cut off it here, so that none covers another.
struct FooterAreas {
  static constexpr float ChatWidth = 480;
  /// The way from the first question to the next ones: above the controls of most screens, beside a room's members.
  static constexpr Vector2 ToNextQuestions{304, 160};

  UiArea Chat;      // the latest message
  UiArea Waiting;   // what waits for the user
  UiArea Rewards;   // the words after the sign for a waiting reward
  UiArea Question;  // of another player; covers Waiting and Rewards for a few seconds
  UiArea Rooms;     // the way into the user's room
  UiArea Play;      // the controls of the play panel

  FooterAreas();
};

}  // namespace game
