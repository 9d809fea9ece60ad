#pragma once

#include "framework/entity.h"

namespace platform {
class Button;
class RectTransform;
}  // namespace platform

namespace game {

/// Says how a step is shown.
enum class StepKind { ContinueOnClick, WaitForButton, SceneView, Custom };
NAMES(StepKind, ContinueOnClick, WaitForButton, SceneView, Custom)

/// Holds the data to show a step.
struct TutorialStepData {
  StepKind Kind = StepKind::ContinueOnClick;
  std::shared_ptr<IEntity> Entity;  // gets an event at the end of the step
  Ref<platform::Button> Button;     // ends the step; optional
  Ref<RectTransform> Anchor;        // position of the panel; without an anchor, the panel is outside the screen
  float Delay = 0;                  // seconds until the panel appears
  std::string Text, IconKey;
  float ViewValue = 0;  // position of the camera in a view of the scene
  bool MarksHull = false, MarksTurret = false;
  Ref<GameObject> MarkerPrefab;
  bool ContinueOnClick = false;
  int PageIndex = 0, PageCount = 0;
  bool WideLayout = false;
};

}  // namespace game
