/*
 * Wraps the request for an effect in direct calls: request, place, activate. An effect that could
 * not be created comes back as null and ends the call quietly, but a null prefab makes the
 * request's handler throw.
 */
#include "battle/world/effects/effect_placement.h"

#include "services/boot/engine_access.h"

namespace game {

Ref<GameObject> EffectPlacement::Request(IEngine& system, const Ref<GameObject>& prefab, float lifetime) {
  EffectInstanceRequest request;
  request.Prefab = prefab;
  request.Lifetime = lifetime;
  system.ScheduleEventOnSelf(request);
  return request.Instance ? request.Instance->GetGameObject() : Ref<GameObject>();
}

void EffectPlacement::Show(const Ref<GameObject>& effect, const Vector3& position, const Quaternion& rotation) {
  // The pose comes before the activation, so that whatever starts with the object starts at the
  // right place.
  effect->GetTransform()->SetPose(position, rotation);
  effect->SetActive(true);
}

void EffectPlacement::RequestEffectAt(IEngine& system, const Vector3& position, const Ref<GameObject>& prefab,
                                      float lifetime) {
  if (Ref<GameObject> effect = Request(system, prefab, lifetime)) Show(effect, position, Quaternion::Identity);
}

void EffectSpawner::SpawnAt(const Vector3& position) {
  Ref<GameObject> effect = EffectPlacement::Request(EngineAccess::Engine(), EffectPrefab->GetGameObject(), Lifetime);
  if (!effect) return;
  EffectPlacement::Show(effect, position, Quaternion::Identity);
  // The hook runs after the activation, and only for effects with an AudioSource on their top
  // object.
  if (Ref<AudioSource> sound = effect->GetComponent<AudioSource>()) OnEffectSpawned(sound);
}

}  // namespace game
