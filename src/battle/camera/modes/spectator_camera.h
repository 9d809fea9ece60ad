#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// On the entity of the player's options.
struct CameraControlSettings : PlainComponent {
  bool InvertWheel = false;  // reverses the zoom of the mouse wheel
  FIELDS(PlainComponent, InvertWheel)
};

/// To the camera: the spectator selects another vehicle.
struct SpectatorCycleEvent : EcsEvent {
  int Step = 0;  // 0: the previous vehicle, 1: the next vehicle
};
/// To the vehicle that the camera should watch.
struct WatchVehicleEvent : EcsEvent {};

/// On the camera's entity.
struct ScreenshotComponent : PlainComponent {
  int Number = 1;  // number of the current file
};

struct SpectatorCamera {
  /// Returns the index of the next vehicle to watch, in the order of the names. Equal names keep their order.
  static std::size_t PickNext(const std::vector<std::string>& names, std::optional<std::size_t> current, int step);
};

}  // namespace game
