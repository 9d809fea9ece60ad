#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// Makes the columns of the grid on its object fill a width.
class GridCellFitter : public UIBehaviour {
 public:
  Ref<RectTransform> Container;  // the parent unless it is set
  FIELDS(UIBehaviour, Container)

  void Refresh();
  void Awake() override;
  void Start() override { Refresh(); }
  void OnRectTransformDimensionsChange() override { Refresh(); }
};

}  // namespace game
