#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"

namespace game {

// Names of actions that the player binds keys to. They are stored with his choices and never change.

struct DriveActions {
  static constexpr std::string_view TurnRight = "TurnRight", TurnLeft = "TurnLeft", Forward = "Forward",
                                    Backward = "Backward";
};

struct TurretActions {
  static constexpr std::string_view Left = "TurretLeft", Right = "TurretRight", Centre = "TurretCentre",
                                    AlternateCentre = "TurretCentreMouse", Hold = "TurretHold";
  static constexpr std::string_view GunUp = "GunUp", GunDown = "GunDown";  // if it tilts
  static constexpr std::string_view Pointer = "TurretPointer";             // the mouse sideways,
  static constexpr std::string_view PitchPointer = "CameraPointer",        // and up and down
      ElevationPointer = "GunPointer";
};

struct WeaponActions {
  static constexpr std::string_view Fire = "Fire", Sight = "Sight";
};

struct CameraActions {
  static constexpr std::string_view PreviousTarget = "PreviousTarget", NextTarget = "NextTarget";  // of a spectator
  static constexpr std::string_view SwitchMode = "SwitchCameraMode";
  static constexpr std::string_view Screenshot = "Screenshot";
  static constexpr std::string_view ZoomOut = "CameraUp", ZoomIn = "CameraDown", Wheel = "CameraWheel";
  static constexpr std::string_view Sideways = "CameraSideways", UpDown = "CameraUpDown";  // the mouse
  static constexpr std::string_view Boost = "CameraBoost", Slow = "CameraSlow";
  static constexpr std::string_view Bookmark = "CameraBookmark";  // held to save a view
};

struct FreeCameraActions {
  static constexpr std::string_view Forward = "FlyForward", Back = "FlyBack", Left = "FlyLeft", Right = "FlyRight",
                                    Up = "FlyUp", Down = "FlyDown", YawLeft = "FlyYawLeft", YawRight = "FlyYawRight",
                                    PitchUp = "FlyPitchUp", PitchDown = "FlyPitchDown", ToggleLevel = "FlyToggleLevel",
                                    MouseLook = "FlyMouseLook";
  // Work only while no panel owns keyboard and mouse.
  static constexpr std::string_view SecondUp = "FlySecondUp", SecondDown = "FlySecondDown";
};

struct InputActionNames {
  static constexpr std::string_view FreeCursor = "FreeCursor";  // while it is held
  static constexpr std::string_view ToggleCursor = "ToggleCursor";
  static constexpr std::string_view HudLayout = "HudLayout", Overlay = "Overlay";
  static constexpr std::string_view Leave = "LeaveBattle", ChatInput = "ChatInput";
};

struct ChatActionKeys {
  static constexpr std::string_view Open = "OpenChat", Close = "CloseChat";
};

/// What is read from the engine itself, whatever the player has bound.
struct PointerAxes {
  static constexpr std::string_view MouseX = "MouseX", MouseY = "MouseY";
  static constexpr float Seconds = 1 / 60.0f;  // speeds per second turn so long for the mouse, whatever a frame takes
  static constexpr std::string_view Sideways = "Horizontal", Upwards = "MouseWheel", Forward = "Vertical";
  static constexpr int LeftButton = 0, RightButton = 1;
};

/// What the vehicle's slots do, by the keys' own order.
struct SlotActions {
  static constexpr std::string_view Group = "Slot";
  static constexpr std::array<std::string_view, 7> Keys{"Slot1", "Slot2", "Slot3", "Slot4", "Slot5", "Slot6", "Slot7"};
};

struct ModuleActions {
  static constexpr std::string_view Blast = "Blast", Mark = "Mark";
};

/// Aims with the mouse while it is held, for players who chose that.
inline constexpr KeyCode MouseAimKey = KeyCode::Mouse1;

}  // namespace game
