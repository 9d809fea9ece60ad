#pragma once

#include "battle/camera/modes/camera_command.h"
#include "framework/entity.h"
#include "platform/machine/input.h"

namespace game {

/// Camera views that the player has saved under ten keys.
struct CameraBookmarks : PlainComponent {
  OrderedMap<int, CameraCommand> Slots;  // by the key's number, 0 to 9
  OrderedMap<int, EntityId> Vehicles;    // by the key's number: the vehicle that the view follows or orbits
};
struct CameraBookmarkInput : PlainComponent {
  bool SaveArmed = false;  // a bookmark key and the key for saving were held together
};

struct SaveCameraBookmark : EcsEvent {
  int Index = 0;
};
struct RestoreCameraBookmark : EcsEvent {
  int Index = 0;
};
/// To the vehicle that a restored bookmark shows.
struct ApplyCameraBookmark : EcsEvent {
  CameraCommand Command;
};

inline constexpr std::array CameraBookmarkKeys{KeyCode::Keypad0, KeyCode::Keypad1, KeyCode::Keypad2, KeyCode::Keypad3,
                                               KeyCode::Keypad4, KeyCode::Keypad5, KeyCode::Keypad6, KeyCode::Keypad7,
                                               KeyCode::Keypad8, KeyCode::Keypad9};

}  // namespace game
