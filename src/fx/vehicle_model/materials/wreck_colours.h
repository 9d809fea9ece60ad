#pragma once

#include "framework/component.h"
#include "platform/core/curves.h"
#include "platform/graphics/material.h"
#include "services/loop/game_time.h"

namespace game {

/// On a part's prefab: the materials of the part on a wreck.
struct AlternateMaterials : Behaviour, IComponent {
  std::vector<Ref<Material>> Materials;
  FIELDS(Behaviour, Materials)
};

// On a wreck.

struct TimedColourFade : PlainComponent {
  AnimationCurve CurveA = AnimationCurve::Linear(0, 0, 1, 1);  // red, by the remaining share of the time, from 1 to 0
  AnimationCurve CurveB = AnimationCurve::Linear(0, 0, 1, 1);  // blue
  AnimationCurve CurveC = AnimationCurve::Linear(0, 1, 1, 1);  // alpha
  FIELDS(PlainComponent, CurveA, CurveB, CurveC)
  GameTime StartTime;
  float LastFraction = -1;
};
struct FadingOutMarker : PlainComponent {};  // on a part of the wreck that fades out

}  // namespace game
