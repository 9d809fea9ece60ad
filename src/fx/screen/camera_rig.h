#pragma once

#include "framework/component.h"

namespace game {

/// The battle's camera. If the map has no object with this name, a plain camera is created.
struct BattleCamera {
  static constexpr std::string_view Name = "BattleCamera";
  static Ref<GameObject> Create();
};

/// On the camera's entity: the object that moves the camera. The camera itself is below it, and only shakes.
struct CameraPivotComponent : PlainComponent {
  Ref<GameObject> Pivot;
  FIELDS(PlainComponent, Pivot)
};
/// A behaviour that was added to the camera's object.
struct AddedBehaviourComponent : PlainComponent {
  Ref<platform::Behaviour> Behaviour;
  FIELDS(PlainComponent, Behaviour)
};
struct CameraSettingsLinkComponent : PlainComponent {
  Ref<Object> Value;
  FIELDS(PlainComponent, Value)
};

}  // namespace game
