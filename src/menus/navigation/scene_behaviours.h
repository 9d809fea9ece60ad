#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

class IEngineInternal;
class TriggeredAnimationView;

/// Lets its camera draw depth, unless it draws something already.
class CameraDepthTexture : public Behaviour {
 public:
  void Start() override;
};

/// Turns its object clockwise, by the same angle in every frame.
class Spinner : public Behaviour {
 public:
  float Angle = 1;  // degrees
  FIELDS(Behaviour, Angle)

  void Update() override { GetTransform()->Rotate(Vector3::Back, Angle); }
};

/// A light that is plainer, or missing, at low levels of quality.
class QualityLight : public Behaviour {
 public:
  float Intensity = 1;
  Color Colour = Color::White;
  int OverrideUpToLevel = 1, DisableUpToLevel = -1;
  FIELDS(Behaviour, Intensity, Colour, OverrideUpToLevel, DisableUpToLevel)

  void Start() override;
};

/// Every open dialog counts itself.
struct QueryEvent : EcsEvent {
  std::int64_t Counter = 0;
};

struct EngineQuery {
  static bool Ask();  // whether nobody has claimed the query

  static inline Injected<IEngineInternal> Engine;
};

/// What a panel with the focus locks, and the animation that shows it.
class PanelFocusTargets : public Behaviour, public IComponent {
 public:
  Ref<CanvasGroup> Group;
  Ref<TriggeredAnimationView> View;
  FIELDS(Behaviour, Group, View)
};
class FocusPanel : public PanelFocusTargets {};
class ReleasingPanel : public PanelFocusTargets {};  // takes the focus from another one when it is shown

}  // namespace game
