#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"
#include "platform/core/component.h"
#include "platform/core/game_object.h"
#include "platform/ui/selectable.h"

namespace platform {
class Selectable;
}

namespace game {

/// Represents a tab. Selecting it deselects the other tabs of its parent. The selected tab cannot be clicked.
class TabButton : public Behaviour {
 public:
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)

  static Ref<Selectable> SelectableOf(const Component& component);
  virtual void Select();
  virtual void Deselect();
};

class TintedTabButton : public TabButton {
 public:
  Color NormalColor = Color::Gray, SelectedColor = Color::White;
  FIELDS(TabButton, NormalColor, SelectedColor)

  void Select() override;
  void Deselect() override;
};

}  // namespace game
