#pragma once

#include "framework/framework.h"
#include "platform/core/geometry.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// Keeps its rectangle a square that fits on the screen.
class ScreenFitSquare : public Behaviour {
 public:
  float MaxSize = 512;
  FIELDS(Behaviour, MaxSize)
  void Start() override;
  void Apply() const;

 private:
  Ref<RectTransform> rectangle;
};

/// Scales parts of the battle's display on narrow screens.
class NarrowScreenScaler : public Behaviour {
 public:
  std::int32_t MaxWidth = 1280;  // pixels
  std::vector<Ref<GameObject>> Targets;
  Vector3 Scale = Vector3::One;
  FIELDS(Behaviour, MaxWidth, Targets, Scale)
  void Start() override;
};

/// Gives its rectangle the size of its canvas.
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

/// Increases the spacing of its layout group on tall screens.
class LayoutSpacingBySize : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override;
};

/// Keeps sprites at their size in pixels, whatever the scale of the canvas.
class CanvasPixelsPerUnit : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Update() override;

 private:
  float lastValue = 0;
};

}  // namespace game
