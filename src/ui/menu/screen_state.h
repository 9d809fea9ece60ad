#pragma once

#include "platform/core/fields.h"

namespace game {

/// Says which screen the menu shows.
enum class ScreenState {
  RoomForm = -21,
  BattleModes = -20,
  Settings = -5,
  OtherPlayers = -4,
  Message = -3,
  Home = -1,
  VehicleOverview = 0,
  ItemCarousel = 1,
  ItemTabs = 2,
  Store = 3,
  RoomList = 4,
  Overlay = 5,  // only sent to listeners, never the state of the menu
  BattleResult = 6,
  EnteringBattle = 7,
  Offer = 8,  // only sent to listeners, never the state of the menu
  NamedScreen = 99
};
NAMES(ScreenState, RoomForm, BattleModes, Settings, OtherPlayers, Message, Home, VehicleOverview, ItemCarousel,
      ItemTabs, Store, RoomList, Overlay, BattleResult, EnteringBattle, Offer, NamedScreen)

}  // namespace game
