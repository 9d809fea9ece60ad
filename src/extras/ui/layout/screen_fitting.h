#pragma once

#include "framework/framework.h"
#include "platform/core/geometry.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// A square that fits on the screen.
class ScreenFitSquare : public Behaviour {
 public:
  float MaxSize = 512;
  FIELDS(Behaviour, MaxSize)
  void Start() override;
  void Apply() const;

 private:
  Ref<RectTransform> rectangle;
};

/// Scales parts of the display on narrow screens.
class NarrowScreenScaler : public Behaviour {
 public:
  std::int32_t MaxWidth = 1280;  // pixels
  std::vector<Ref<GameObject>> Targets;
  Vector3 Scale = Vector3::One;
  FIELDS(Behaviour, MaxWidth, Targets, Scale)
  void Start() override;
};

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

/// Spreads the children of its layout group on tall screens.
class LayoutSpacingBySize : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override;
};

/// Keeps sprites at their size in pixels, however its canvas is scaled.
class CanvasPixelsPerUnit : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Update() override;

 private:
  float lastValue = 0;
};

}  // namespace game
