/*
 * Supplies room tests with a world in which the room, its sides and its members are separate
 * entities tied together by one group key. Tests call Open for the room itself and OnSide or
 * Member for what belongs to it. The room pointer is null until Open has run.
 */
#pragma once

#include "menus/navigation/navigation_world.h"
#include "menus/rooms/room_choice.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"

namespace game {

/// A menu with a room and its members.
struct RoomFixture : testing::Test, NavigationWorld {
  explicit RoomFixture(const std::vector<std::string_view>& systems) : NavigationWorld(systems) {
    SetText("roomReady", "ready"), SetText("roomNotReady", "waits"), SetText("roomLeader", "leads");
  }

  IEntity& InRoom() {
    IEntity& entity = With();
    entity.JoinGroup<RoomGroupComponent>(RoomKey);
    return entity;
  }
  // A second call makes another room entity in the same group and points room at it.
  IEntity& Open(BattleModeKind mode, bool isAllowed = true) {
    room = &InRoom();
    room->AddComponentOf<RoomSettingsComponent>(
        [&](auto& made) { made.Settings.Mode = mode, made.Settings.PrimaryLimit = 3; });
    Give(*room, Of<JoinPermissionComponent>(isAllowed));
    return *room;
  }
  template <class... Components>
  IEntity& OnSide(std::uint8_t side, const Components&... components) {
    IEntity& entity = InRoom();
    Give(entity, Of<TeamComponent>(side), components...);
    return entity;
  }
  // The level sits on a separate user entity, and the member holds just the id of it.
  IEntity& Member(std::uint8_t side, int level = 1) {
    return OnSide(side, Of<RoomMemberComponent>(With(Of<LevelComponent>(level)).Id()));
  }

  static constexpr EntityId RoomKey = 77;
  IEntity* room = nullptr;
};

}  // namespace game
