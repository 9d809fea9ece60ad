#pragma once

// Behaviours that fit what stands on their object into its surroundings.

#include "framework/framework.h"
#include "platform/core/geometry.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// As large as its canvas.
class CanvasFitRect : public UIBehaviour {
 public:
  float MarginX = 0, MarginY = 0;
  bool KeepWidth = false;
  FIELDS(UIBehaviour, MarginX, MarginY, KeepWidth)

  void Refresh();
  void ResetCache() { canvas = nullptr; }
  void Start() override { Refresh(); }
  void Update() override;

 private:
  Ref<RectTransform> CanvasRectangle();
  Ref<RectTransform> canvas;
  Rect lastSeen;
};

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
