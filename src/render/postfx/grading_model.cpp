/*
 * Evaluates grading curves and keeps track of when a model's settings need a new bake. Looping
 * curves need Cache before Evaluate, and again after their keys change.
 */
#include "render/postfx/grading_model.h"

namespace game {

std::shared_ptr<GradingCurve> GradingCurve::Identity() {
  return std::make_shared<GradingCurve>(AnimationCurve{{0, 0, 1, 1}, {1, 1, 1, 1}}, 0, false, Vector2(0, 1));
}
std::shared_ptr<GradingCurve> GradingCurve::Flat(bool loop) {
  return std::make_shared<GradingCurve>(AnimationCurve(), 0.5f, loop, Vector2(0, 1));
}

// Copies the last key to one range before the start and the first key to one range after the end.
// With Range 1, keys at 0.2 and 0.9 gain neighbours at -0.1 and 1.2, so the curve joins smoothly
// across the seam.
void GradingCurve::Cache() {
  if (!Loop || Curve.Length() < 2) return;
  Keyframe before = Curve.Keys().back(), after = Curve.Keys().front();
  before.Time -= Range;
  after.Time += Range;
  LoopingCurve = Curve;
  LoopingCurve->AddKey(before);
  LoopingCurve->AddKey(after);
}

float GradingCurve::Evaluate(float t) const {
  if (Curve.Length() == 0) return ZeroValue;
  if (!Loop || Curve.Length() == 1) return Curve.Evaluate(t);
  if (!LoopingCurve) throw InvalidOperationError("a looping curve must be cached before it is evaluated");
  return LoopingCurve->Evaluate(t);
}

void GradingFxModel::SetSettingsAndValidate(const GradingSettings& value) {
  settings = value;
  Validate();
}

// Copying settings copies only pointers, so an edit to one model's curves would otherwise show in
// the other.
void GradingFxModel::StopSharing() {
  GradingCurvesSettings& all = settings.Curves;
  for (auto* curve :
       {&all.Master, &all.Red, &all.Green, &all.Blue, &all.HueVsHue, &all.HueVsSat, &all.SatVsSat, &all.LumVsSat}) {
    *curve = std::make_shared<GradingCurve>(**curve);
  }
  BakedLut = nullptr;
}

}  // namespace game
