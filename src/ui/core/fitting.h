#pragma once

// Small behaviours that fit or colour what stands on their object.

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/geometry.h"
#include "platform/ui/gui.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Camera;
class Graphic;
class Text;
}  // namespace platform

namespace game {

class AnimatedFocusPanel;

struct PanelDismissedEvent : EcsEvent {};

/// Closes its panel with any click or key, while the panel allows it.
class PanelDismissInput : public Behaviour, public GuiListener {
 public:
  Ref<AnimatedFocusPanel> Panel;
  bool IgnoreMouse = false;
  FIELDS(Behaviour, Panel, IgnoreMouse)

  std::shared_ptr<IEntity> Payload;  // is told, if there is one
  void Dismiss();
  void OnGUI() override;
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

/// Gives its own graphic's colour to others.
class GraphicColorGroup : public Behaviour {
 public:
  std::vector<Ref<Graphic>> Targets;
  FIELDS(Behaviour, Targets)
  void Apply();
};

/// Shows the number of its text times a factor.
class ScaledNumberLabel : public Behaviour {
 public:
  float Factor = 1;
  FIELDS(Behaviour, Factor)
  int BaseValue = 0;
  void Apply();
  void Awake() override;

 private:
  Ref<Text> text;
};

/// Tilts its object and moves two layers after the pointer.
class PointerTilt : public UIBehaviour {
 public:
  bool Follow = true;
  Ref<RectTransform> LayerNear, LayerFar, Area;  // each may be missing; without an area the screen counts
  float TiltDegrees = 10, NearOffset = 10, FarOffset = 20, FollowSpeed = 20;
  FIELDS(UIBehaviour, Follow, LayerNear, LayerFar, Area, TiltDegrees, NearOffset, FarOffset, FollowSpeed)

  void Start() override;
  void Update() override;

 private:
  Vector2 ScreenPosition() const;
  void FollowPointer();
  void ReturnToRest();
  Ref<Camera> camera;
  Vector2 smoothed;
};

}  // namespace game
