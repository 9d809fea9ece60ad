#pragma once

#include "ui/building/ui_area.h"

namespace game {

/// Defines the areas of the menu's footer. All areas are cut from one area, so they cannot overlap.
struct FooterAreas {
  static constexpr float ChatWidth = 480;
  /// Offset from the first question to the next questions. It keeps the controls of most screens and the members of a
  /// room visible.
  static constexpr Vector2 ToNextQuestions{304, 160};

  UiArea Chat;      // the latest message
  UiArea Waiting;   // number of requests that wait for the user
  UiArea Rewards;   // text next to the icon for a waiting reward
  UiArea Question;  // question from another player; covers `Waiting` and `Rewards` for a few seconds
  UiArea Rooms;     // button that opens the user's room
  UiArea Play;      // the controls of the play panel

  FooterAreas();
};

}  // namespace game
