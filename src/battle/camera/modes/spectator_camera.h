#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// Of the person's options.
struct CameraControlSettings : PlainComponent {
  bool InvertWheel = false;  // zooms the other way
  FIELDS(PlainComponent, InvertWheel)
};

/// A spectator wants to watch another vehicle.
struct SpectatorCycleEvent : EcsEvent {
  int Step = 0;  // 0 the previous one, 1 the next one
};
/// To the vehicle that the camera is to watch.
struct WatchVehicleEvent : EcsEvent {};

/// On the camera.
struct ScreenshotComponent : PlainComponent {
  int Number = 1;  // of the present file
};

struct SpectatorCamera {
  /// The place of the one to watch next, in the order of the names; equal names keep their order.
  static std::size_t PickNext(const std::vector<std::string>& names, std::optional<std::size_t> current, int step);
};

}  // namespace game
