#pragma once

#include "framework/event.h"

namespace game {

/// The menu shows another screen. Codes: 0 home, 1 vehicle overview, 2 and 3 item carousel, 4 to 13 and 18 item
/// screens, 14 to 17, 29, 31, 32 tabs of the store, 20 battle modes, 21 room form, 22 message, 23 other players, 24
/// room list, 30 battle result.
struct ScreenEvent : EcsEvent {
  explicit ScreenEvent(int code = 0) : Code(code) {}
  int Code;
  FIELDS(EcsEvent, Code)
};

struct HomeScreenShownEvent : EcsEvent {};
struct MenuMouseActivityEvent : EcsEvent {};
struct MenuEntityRequest : EcsEvent {};  // the way home leads out of a battle: there is no menu

}  // namespace game
