#pragma once

#include "framework/component.h"

namespace game {

/// Lets systems show and hide a panel. On an active object, which systems find even while the panel is hidden.
class PanelObjectComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> PanelObject;
  FIELDS(Behaviour, PanelObject)
};

}  // namespace game
