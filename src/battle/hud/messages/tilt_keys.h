#pragma once

#include "framework/component.h"

namespace game {

/// On the list of keys: a line that is visible only for guns that can be raised and lowered.
class TiltKeys : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Line;
  FIELDS(Behaviour, Line)
};
/// On the list of keys: the lines for drivers and those for spectators.
class SpectatorKeys : public Behaviour, public IComponent {
 public:
  Ref<GameObject> ForDrivers, ForSpectators;
  FIELDS(Behaviour, ForDrivers, ForSpectators)
};

}  // namespace game
