#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

class ScreenStateManager;

/// On the user: the players whose invitations to a room the user has not answered.
struct PendingRoomInvites : PlainComponent {
  OrderedSet<EntityId> Askers;
  bool IsInRoom = false;  // the user is in a room, so the badge does not count invitations

  /// Shows the sum of notices and invitations on the menu's badge.
  static void ShowOnMenu(ScreenStateManager& menu, std::size_t notices);
};

}  // namespace game
