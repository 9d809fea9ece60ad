#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// To a vehicle that has lost health. `HealthChangedEvent` is also sent for repairs.
struct VehicleHurtEvent : EcsEvent {};

/// On the prefab of the visible hull: the sound that the player hears when the vehicle is damaged.
struct DamageSoundComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct DamageSoundPlayedEvent : EcsEvent {};

}  // namespace game
