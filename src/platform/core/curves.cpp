/*
 * Evaluates curves and gradients from timed keys and edits the keys of a curve. Both evaluations
 * use KeysAround to find the keys on either side of a time; a curve then joins them with a cubic
 * that follows their tangents, a gradient with a straight line, separately for colour and alpha.
 * AddKey and MoveKey rely on the order by time that SetKeys establishes.
 */
#include "platform/core/curves.h"

#include <algorithm>

#include "platform/core/containers.h"

namespace platform {
namespace {

/// Returns the last key up to a time and the first key after it, even if the list is unsorted.
template <class Key>
std::pair<const Key*, const Key*> KeysAround(const std::vector<Key>& keys, float time) {
  const Key *last = nullptr, *next = nullptr;
  for (const Key& key : keys) {
    // A key exactly at `time` counts as `last`, and of several with the same time the later in the
    // list wins. The next key is therefore strictly later than the last one, which keeps the
    // divisions by their distance away from zero.
    if (key.Time > time) {
      if (!next || key.Time < next->Time) next = &key;
    } else if (!last || key.Time >= last->Time) {
      last = &key;
    }
  }
  return {last, next};
}

template <class Key, class Value>
Value Blend(const std::vector<Key>& keys, float time, Value Key::* value, Value none) {
  if (keys.empty()) return none;
  auto [last, next] = KeysAround(keys, time);
  if (!last || !next) return (last ? last : next)->*value;
  float t = (time - last->Time) / (next->Time - last->Time);
  return last->*value + (next->*value - last->*value) * t;
}

}  // namespace

void AnimationCurve::VisitFields(FieldVisitor& visitor) { visitor.Each("Keys", keys); }
void Gradient::VisitFields(FieldVisitor& visitor) { visitor.Each("ColorKeys, AlphaKeys", ColorKeys, AlphaKeys); }

AnimationCurve AnimationCurve::EaseInOut(float time0, float value0, float time1, float value1) {
  if (time0 == time1) return {{time0, value0}};
  // The tangents stay 0, so the curve is flat at both ends: from 0 to 1 over times 0 to 1 it gives
  // 0.15625 at 0.25.
  return {{time0, value0}, {time1, value1}};
}

AnimationCurve AnimationCurve::Linear(float time0, float value0, float time1, float value1) {
  if (time0 == time1) return {{time0, value0}};
  float slope = (value1 - value0) / (time1 - time0);
  return {{time0, value0, slope, slope}, {time1, value1, slope, slope}};
}

float AnimationCurve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  auto [last, next] = KeysAround(keys, time);
  if (!last) return next->Value;
  if (!next || std::isinf(last->OutTangent) || std::isinf(next->InTangent)) return last->Value;
  // Tangents are slopes per unit of time, so they are scaled by the length of the interval.
  // Linear(0, 0, 2, 4) has slope 2, and at time 1 the terms give 0.5 + 2 - 0.5 = 2.
  float length = next->Time - last->Time, t = (time - last->Time) / length, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * last->Value + (t3 - 2 * t2 + t) * length * last->OutTangent +
         (3 * t2 - 2 * t3) * next->Value + (t3 - t2) * length * next->InTangent;
}

void AnimationCurve::SetKeys(std::vector<Keyframe> newKeys) {
  SafeSort(newKeys, [](auto& a, auto& b) { return a.Time < b.Time; });
  keys = std::move(newKeys);
}

int AnimationCurve::AddKey(const Keyframe& key) {
  auto next = std::find_if(keys.begin(), keys.end(), [&](auto& other) { return other.Time > key.Time; });
  if (next != keys.begin() && (next - 1)->Time == key.Time) return -1;
  int index = static_cast<int>(next - keys.begin());
  keys.insert(next, key);
  return index;
}

int AnimationCurve::MoveKey(int index, const Keyframe& key) {
  Keyframe old = At(keys, index), moved = key;
  keys.erase(keys.begin() + index);
  int place = AddKey(moved);
  if (place >= 0) return place;
  moved.Time = old.Time;  // another key has the new time: change only the value
  // AddKey changed nothing when it returned -1, so the old index still fits the old time.
  keys.insert(keys.begin() + index, moved);
  return index;
}

Color Gradient::Evaluate(float time) const {
  time = Mathf::Clamp01(time);
  Color color = Blend(ColorKeys, time, &GradientColorKey::Color, Color::White);
  color.A = Blend(AlphaKeys, time, &GradientAlphaKey::Alpha, 1.0f);
  return color;
}

}  // namespace platform
