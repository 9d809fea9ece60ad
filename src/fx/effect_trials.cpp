/*
 * Polls keys to try effects by hand: a coroutine casts a ray through the mouse position and
 * scatters pieces at the hit, while a frame update applies torque to a body and writes its spin to
 * a material.
 */
#include "fx/effect_trials.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/machine/input.h"

namespace game {

REGISTER(ScatterTestSpawner);
REGISTER(KeySpinBody);

void ScatterTestSpawner::Start() {
  scatter = GetComponent<HitScatter>();
  if (!scatter) scatter = GetGameObject()->AddComponent<HitScatter>();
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
  // A `continue` still waits for the next frame, so the loop can't block the game while P is up or
  // the ray misses.
  for (;; co_await NextFrame()) {
    if (!Input::GetKey(KeyCode::P)) continue;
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
    body->AddRelativeTorque({-Torque, 0, 0}, ForceMode::Acceleration);
  } else if (Input::GetKey(KeyCode::DownArrow)) {
    body->AddRelativeTorque({Torque, 0, 0}, ForceMode::Acceleration);
  }
  // Up gives a negative X spin and so a positive value. A spin of -10 gives 0.1; from 25 radians
  // per second on, the value stays at its limit of 0.25.
  const float speed = -body->AngularVelocity().X / 100;
  if (Renderer) Renderer->Material()->SetFloat(SpinProperty, Mathf::Clamp(speed, -0.25f, 0.25f));
}

}  // namespace game
