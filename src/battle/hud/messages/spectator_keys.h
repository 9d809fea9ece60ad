#pragma once

#include "framework/component.h"

namespace game {

/// On the list of keys: the lines for drivers and those for spectators.
class SpectatorKeys : public Behaviour, public IComponent {
 public:
  Ref<GameObject> ForDrivers, ForSpectators;
  FIELDS(Behaviour, ForDrivers, ForSpectators)
};

}  // namespace game
