/*
 * Lets a developer try out effects by hand: each component polls keys or the mouse and passes the
 * result to the effect under test. Scattering runs in a coroutine that Start launches once the
 * scatter component is configured, while the others do their work in Update. The two mouse-driven
 * testers cast a ray from the main camera through the pointer and do nothing when it hits nothing.
 */
#include "extras/devtools/scene/effect_trials.h"

#include "battle/world/objects/ground_object.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/machine/input.h"
#include "platform/physics/physics.h"
#include "ui/building/component_util.h"

namespace game {

REGISTER(ScatterTestSpawner);
REGISTER(KeySpinBody);

void ScatterTestSpawner::Start() {
  // An existing HitScatter is reused, and the settings below overwrite its own.
  scatter = ComponentUtil::GetOrAddOn<HitScatter>(this);
  for (const Ref<GameObject>& prefab : Prefabs) {
    if (!prefab) Debug::LogError("A prefab to scatter is missing", this);
  }
  scatter->SetSpread(10);
  scatter->SetCount(7);
  scatter->SetInterval(0.2f);
  scatter->SetSizeRange({0.4f, 1.4f, 0.5f, 1.5f});
  scatter->RandomYawPercent = 100;
  scatter->Lift = 1.5f;
  scatter->Scale = 75;
  StartCoroutine(Spawn());
}

Routine ScatterTestSpawner::Spawn() {
  // The wait sits in the loop header, so each continue still yields for a frame instead of
  // spinning forever.
  for (;; co_await NextFrame()) {
    if (!Input::GetKey(KeyCode::P)) continue;
    // Copied before each shot, so changes to the list at run time take effect.
    scatter->Prefabs = Prefabs;
    RaycastHit hit;
    if (!Physics::Raycast(Camera::Main()->ScreenPointToRay(Input::MousePosition()), hit)) continue;
    scatter->SpawnAt(hit);
    co_await Seconds(scatter->Interval());
  }
}

void KeySpinBody::Start() {
  body = GetComponent<Rigidbody>();
  body->MaxAngularVelocity = 100;
}

void KeySpinBody::Update() {
  if (Input::GetKey(KeyCode::UpArrow)) {
    // Acceleration mode ignores the body's mass, so equal torque spins light and heavy bodies
    // alike.
    body->AddRelativeTorque({-Torque, 0, 0}, ForceMode::Acceleration);
  } else if (Input::GetKey(KeyCode::DownArrow)) {
    body->AddRelativeTorque({Torque, 0, 0}, ForceMode::Acceleration);
  }
  // Divides by the speed limit set in Start. An X velocity of -10 gives 0.1, and the display
  // saturates at 25 radians per second.
  const float speed = -body->AngularVelocity().X / 100;
  if (Renderer) Renderer->Material()->SetFloat(SpinProperty, Mathf::Clamp(speed, -0.25f, 0.25f));
}

void FanOutTestInput::Update() {
  // A key counts as held from its down event until its up event. With both keys held, the steps
  // cancel out.
  auto isHeld = [](bool wasHeld, KeyCode key) { return Input::GetKeyDown(key) || (wasHeld && !Input::GetKeyUp(key)); };
  IncreaseHeld = isHeld(IncreaseHeld, KeyCode::KeypadPlus);
  if (IncreaseHeld) Value += Step;
  DecreaseHeld = isHeld(DecreaseHeld, KeyCode::KeypadMinus);
  if (DecreaseHeld) Value -= Step;
  Value = Mathf::Clamp(Value, -1, 1);
  // Comes after the steps, so space wins over a held key in this frame; counting then resumes from
  // 0.
  if (Input::GetKeyDown(KeyCode::Space)) Value = 0;
  for (const Ref<ValueFanOut>& target : Targets) target->SetValue(Value);
}

void ClickEffectTester::Update() {
  if (!Input::GetKeyDown(KeyCode::Mouse0)) return;
  RaycastHit hit;
  if (!Physics::Raycast(Camera::Main()->ScreenPointToRay(Input::MousePosition()), hit)) return;
  GetComponent<GroundObject>()->PlayEffectAt(hit.Point, false);
  Debug::Log("The click played the effect");
}

}  // namespace game
