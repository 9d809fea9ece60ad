#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// Sizes the columns of the grid on its object so that they fill a width.
class GridCellFitter : public UIBehaviour {
 public:
  Ref<RectTransform> Container;  // null for the parent
  FIELDS(UIBehaviour, Container)

  void Refresh();
  void Awake() override;
  void Start() override { Refresh(); }
  void OnRectTransformDimensionsChange() override { Refresh(); }
};

}  // namespace game
