#pragma once

#include "framework/component.h"

namespace game {

/// The battle's camera. The map contains it as an object with this name, or gets a plain one.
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
