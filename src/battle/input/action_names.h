#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"

namespace game {

// Names of actions to which the player can bind keys. They must never change, because they are saved with the keys.

struct DriveActions {
  static constexpr std::string_view TurnRight = "TurnRight", TurnLeft = "TurnLeft", Forward = "Forward",
                                    Backward = "Backward";
};

struct TurretActions {
  static constexpr std::string_view Left = "TurretLeft", Right = "TurretRight", Centre = "TurretCentre",
                                    AlternateCentre = "TurretCentreMouse", Hold = "TurretHold";
  static constexpr std::string_view GunUp = "GunUp", GunDown = "GunDown";  // for guns that can be raised and lowered
  static constexpr std::string_view Pointer = "TurretPointer";             // horizontal movement of the mouse
  static constexpr std::string_view PitchPointer = "CameraPointer",        // vertical movement of the mouse
      ElevationPointer = "GunPointer";
};

struct WeaponActions {
  static constexpr std::string_view Fire = "Fire", Sight = "Sight";
};

struct CameraActions {
  static constexpr std::string_view PreviousTarget = "PreviousTarget", NextTarget = "NextTarget";  // for spectators
  static constexpr std::string_view SwitchMode = "SwitchCameraMode";
  static constexpr std::string_view Screenshot = "Screenshot";
  static constexpr std::string_view ZoomOut = "CameraUp", ZoomIn = "CameraDown", Wheel = "CameraWheel";
  static constexpr std::string_view Sideways = "CameraSideways", UpDown = "CameraUpDown";  // movement of the mouse
  static constexpr std::string_view Boost = "CameraBoost", Slow = "CameraSlow";
  static constexpr std::string_view Bookmark = "CameraBookmark";  // held to save a view
};

struct FreeCameraActions {
  static constexpr std::string_view Forward = "FlyForward", Back = "FlyBack", Left = "FlyLeft", Right = "FlyRight",
                                    Up = "FlyUp", Down = "FlyDown", YawLeft = "FlyYawLeft", YawRight = "FlyYawRight",
                                    PitchUp = "FlyPitchUp", PitchDown = "FlyPitchDown", ToggleLevel = "FlyToggleLevel",
                                    MouseLook = "FlyMouseLook";
  // Ignored while a panel uses keyboard and mouse.
  static constexpr std::string_view SecondUp = "FlySecondUp", SecondDown = "FlySecondDown";
};

struct InputActionNames {
  static constexpr std::string_view FreeCursor = "FreeCursor";  // shows the cursor while it is held
  static constexpr std::string_view ToggleCursor = "ToggleCursor";
  static constexpr std::string_view HudLayout = "HudLayout", Overlay = "Overlay", Players = "ShowPlayers";
  static constexpr std::string_view Leave = "LeaveBattle", ChatInput = "ChatInput";
};

struct ChatActionKeys {
  static constexpr std::string_view Open = "OpenChat", Close = "CloseChat";
};

/// Input that is read directly, independently of the player's key bindings.
struct PointerAxes {
  static constexpr std::string_view MouseX = "MouseX", MouseY = "MouseY";
  static constexpr float Seconds = 1 / 60.0f;  // mouse movement counts for this time, however long the frame takes
  static constexpr std::string_view Sideways = "Horizontal", Upwards = "MouseWheel", Forward = "Vertical";
  static constexpr int LeftButton = 0, RightButton = 1;
};

/// The actions of the vehicle's slots, in the order of their keys.
struct SlotActions {
  static constexpr std::string_view Group = "Slot";
  static constexpr std::array<std::string_view, 7> Keys{"Slot1", "Slot2", "Slot3", "Slot4", "Slot5", "Slot6", "Slot7"};
};

struct ModuleActions {
  static constexpr std::string_view Blast = "Blast", Mark = "Mark";
};

/// Players can choose to aim with the mouse only while this button is held.
inline constexpr KeyCode MouseAimKey = KeyCode::Mouse1;

}  // namespace game
