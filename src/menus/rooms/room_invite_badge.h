#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

class ScreenStateManager;

/// On the user: who has asked him into a room, and waits for his answer.
struct PendingRoomInvites : PlainComponent {
  OrderedSet<EntityId> Askers;
  bool IsInRoom = false;  // himself: they can wait

  /// In one number with the other things that wait for him.
  static void ShowOnMenu(ScreenStateManager& menu, std::size_t notices);
};

/// On any entity: is kept true while the user neither is in a room nor looks for a battle.
struct MenuIdleFlag : PlainComponent, SharedMarker {
  bool IsIdle = false;
  FIELDS(PlainComponent, IsIdle)
};

}  // namespace game
