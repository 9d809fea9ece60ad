#pragma once

#include "framework/event.h"

namespace game {

/// Codes of screens in a ScreenEvent. Item screens use other codes between 4 and 18.
enum class ScreenCode {
  Home = 0,
  VehicleOverview = 1,
  Hulls = 2,
  Weapons = 3,
  GuidedPanel = 12,
  GuidedSecondPanel = 13,
  StoreFeatured = 14,
  StoreContainers = 15,
  StoreMoney = 16,
  StoreExchange = 17,
  BattleModes = 20,
  RoomForm = 21,
  Message = 22,
  OtherPlayers = 23,
  RoomList = 24,
  StoreVariants = 29,
  BattleResult = 30,
  StoreSixthTab = 31,
  StoreSeventhTab = 32
};
NAMES(ScreenCode, Home, VehicleOverview, Hulls, Weapons, GuidedPanel, GuidedSecondPanel, StoreFeatured, StoreContainers,
      StoreMoney, StoreExchange, BattleModes, RoomForm, Message, OtherPlayers, RoomList, StoreVariants, BattleResult,
      StoreSixthTab, StoreSeventhTab)

/// Sent when the menu shows another screen.
struct ScreenEvent : EcsEvent {
  explicit ScreenEvent(int code = 0) : Code(code) {}
  int Code;
  FIELDS(EcsEvent, Code)
};

struct HomeScreenShownEvent : EcsEvent {};
struct MenuMouseActivityEvent : EcsEvent {};
struct MenuEntityRequest : EcsEvent {};  // the player wants to go home from a battle, where the menu does not exist

/// Sent when the menu shows the view with this name.
struct ViewNameEvent : EcsEvent {
  std::string Name;
  FIELDS(EcsEvent, Name)
};

}  // namespace game
