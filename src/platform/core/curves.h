#pragma once

#include <vector>

#include "platform/core/color.h"

namespace platform {

struct Keyframe {
  float Time = 0, Value = 0, InTangent = 0, OutTangent = 0;  // an infinite tangent makes a step
  RECORD(Time, Value, InTangent, OutTangent)
};

/// A value over time: cubic between its keys, constant outside of them.
class AnimationCurve {
 public:
  void VisitFields(FieldVisitor& visitor);

  AnimationCurve() = default;
  AnimationCurve(std::vector<Keyframe> keys) { SetKeys(std::move(keys)); }
  AnimationCurve(std::initializer_list<Keyframe> keys) : AnimationCurve(std::vector(keys)) {}
  static AnimationCurve EaseInOut(float time0, float value0, float time1, float value1);
  static AnimationCurve Linear(float time0, float value0, float time1, float value1);

  float Evaluate(float time) const;  // 0 without keys

  std::vector<Keyframe> Keys() const { return keys; }
  void SetKeys(std::vector<Keyframe> keys);  // sorts them by time
  int Length() const { return static_cast<int>(keys.size()); }
  int AddKey(const Keyframe& key);  // returns its index, or -1 if a key has this time already
  int AddKey(float time, float value) { return AddKey({time, value}); }
  int MoveKey(int index, const Keyframe& key);  // returns its new index

 private:
  std::vector<Keyframe> keys;
};

struct GradientColorKey {
  platform::Color Color;
  float Time = 0;
  RECORD(Color, Time)
};
struct GradientAlphaKey {
  float Alpha = 0, Time = 0;
  RECORD(Alpha, Time)
};

/// A colour over time from 0 to 1. White without keys.
struct Gradient {
  std::vector<GradientColorKey> ColorKeys;
  std::vector<GradientAlphaKey> AlphaKeys;
  void VisitFields(FieldVisitor& visitor);

  Color Evaluate(float time) const;
};

}  // namespace platform
