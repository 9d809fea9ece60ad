#pragma once

#include "framework/entity.h"

namespace platform {
class Button;
class RectTransform;
}  // namespace platform

namespace game {

/// How a step is shown.
enum class StepKind { ContinueOnClick, WaitForButton, SceneView, Custom };
NAMES(StepKind, ContinueOnClick, WaitForButton, SceneView, Custom)

/// One step on the screen.
struct TutorialStepData {
  StepKind Kind = StepKind::ContinueOnClick;
  std::shared_ptr<IEntity> Entity;  // is told when the step is over
  Ref<platform::Button> Button;     // ends it; may be none
  Ref<RectTransform> Anchor;        // where its panel stands; without one that is out of sight
  float Delay = 0;                  // seconds until the panel appears
  std::string Text, IconKey;
  float ViewValue = 0;                                  // where the camera slides for a view of the scene
  bool IncludeTaggedA = false, IncludeTaggedB = false;  // that view marks the hull, the turret
  Ref<GameObject> MarkerPrefab;
  bool ContinueOnClick = false;
  int PageIndex = 0, PageCount = 0;
  bool WideLayout = false;
};

}  // namespace game
