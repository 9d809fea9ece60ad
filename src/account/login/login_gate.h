#pragma once

#include "framework/component.h"

namespace game {

/// Holds a panel that systems switch on and off from outside, where it stays reachable while the panel is off.
class PanelObjectComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> PanelObject;
  FIELDS(Behaviour, PanelObject)
};

}  // namespace game
