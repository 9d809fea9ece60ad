/*
 * Runs an animated effect as a child of its owner. Init must come first, since Show, PlayHide and
 * SetProgress use the instance and material that it stores. Show switches the object and Update
 * on, and Update switches both off when the animator moves on to its hidden state.
 */
#include "battle/world/effects/appear_effect.h"

#include "battle/world/objects/prefab_instance.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

namespace game {

Ref<GameObject> AppearEffect::Init(const Ref<Transform>& owner, const Ref<Renderer>& renderer, int layer) {
  Owner = owner;
  ProgressProperty = Shader::PropertyToID(ProgressName);
  Instance = Object::Instantiate(Prefab, owner->Position(), owner->Rotation(), owner);
  Ref<Transform> place = Instance->GetTransform();
  place->SetLocalPosition({0, 0.5f, 0});
  if (renderer) {
    Vector3 size = renderer->LocalBounds().Size();
    // The largest side sets one scale for all axes: 3.6 m gives 3.6 * 0.5555556 = 2.
    constexpr float perMetre = 0.5555556f;  // the prefab is 1.8 m large
    place->SetLocalScale(Vector3::One * (std::max({size.X, size.Y, size.Z}) * perMetre));
  }
  Ref<GameObject> effect = Instance->GetGameObject();
  effect->SetActive(false);
  SetEnabled(false);
  LayerTarget = FindInObject<AppearEffectBody>(effect);
  LayerTarget->GetGameObject()->Layer = layer;
  EffectMaterial = FindInObject<Renderer>(effect)->Material();
  return effect;
}

void AppearEffect::Show() {
  SetEnabled(true);
  Instance->GetGameObject()->SetActive(true);
  Instance->Play(ShowState);
}
void AppearEffect::PlayHide() { Instance->Play(HideState); }
void AppearEffect::SetProgress(float value) { EffectMaterial->SetFloat(ProgressProperty, value); }

void AppearEffect::Update() {
  if (!Instance) return;  // null until the vehicle has been created
  // Acts as soon as the blend towards the hidden state begins, without waiting for its end.
  if (!Instance->IsInTransition(0) || Instance->GetNextAnimatorStateInfo(0).ShortNameHash != HiddenState) return;
  Instance->GetGameObject()->SetActive(false);
  SetEnabled(false);
}

}  // namespace game
