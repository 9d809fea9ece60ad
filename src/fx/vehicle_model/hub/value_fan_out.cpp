#include "fx/vehicle_model/hub/value_fan_out.h"

#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "platform/machine/input.h"

namespace game {

void ValueFanOut::SetValue(float value) {
  if (!(std::fabs(Value - value) < 0.0001f)) Spread(value);
}
void ValueFanOut::Spread(float value) {
  Value = value;
  if (FadeRenderer) VehiclePaintUtil::SetFadeOnSharedMaterials(FadeRenderer, value);
  for (const Ref<IValueListener>& listener : std::vector(Listeners)) {
    if (listener) listener->OnValue(value);
  }
}

void GradientParticleColour::SetColourByValue(float value) {
  Particles->Main.StartColor.Color = Gradient.Evaluate(std::fabs(value));
}

void SignedGradientEffect::Start() {
  PositiveEffect = Spawn(PositivePrefab);
  NegativeEffect = Spawn(NegativePrefab);
  GetComponent<ValueFanOut>()->Listeners.push_back(Ref<IValueListener>(this));
}
Ref<GradientParticleColour> SignedGradientEffect::Spawn(const Ref<GameObject>& prefab) const {
  Ref<GameObject> effect = Object::Instantiate(prefab, EffectParent);
  effect->SetActive(false);
  return effect->GetComponent<GradientParticleColour>();
}
void SignedGradientEffect::OnValue(float value) {
  ShowPositive(value);
  ShowNegative(value);
}
void SignedGradientEffect::Show(const Ref<GradientParticleColour>& effect, bool on, float value) {
  effect->GetGameObject()->SetActive(on);
  if (on) effect->SetColourByValue(value);
}

void FanOutTestInput::Update() {
  auto isHeld = [](bool wasHeld, KeyCode key) { return Input::GetKeyDown(key) || (wasHeld && !Input::GetKeyUp(key)); };
  IncreaseHeld = isHeld(IncreaseHeld, KeyCode::KeypadPlus);
  if (IncreaseHeld) Value += Step;
  DecreaseHeld = isHeld(DecreaseHeld, KeyCode::KeypadMinus);
  if (DecreaseHeld) Value -= Step;
  Value = Mathf::Clamp(Value, -1, 1);
  if (Input::GetKeyDown(KeyCode::Space)) Value = 0;
  for (const Ref<ValueFanOut>& target : Targets) target->SetValue(Value);
}

}  // namespace game
