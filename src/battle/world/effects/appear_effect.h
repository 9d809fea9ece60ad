#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"
#include "platform/graphics/renderer.h"

namespace game {

/// On the effect's prefab: the object that is put on the vehicle's layer.
struct AppearEffectBody : Behaviour {};

/// Plays an effect around an object that appears or disappears.
class AppearEffect : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ShowStateName = "Show", HideStateName = "Hide", HiddenStateName = "Hidden",
                                    ProgressName = "_AppearProgress";

  Ref<Animator> Prefab;
  FIELDS(Behaviour, Prefab)

  Ref<Animator> Instance;
  Ref<Transform> Owner;
  Ref<AppearEffectBody> LayerTarget;
  int ShowState = Animator::StringToHash(ShowStateName), HideState = Animator::StringToHash(HideStateName),
      HiddenState = Animator::StringToHash(HiddenStateName);
  int ProgressProperty = 0;
  Ref<Material> EffectMaterial;

  /// Creates the effect as large as the object of the renderer. Without a renderer, the effect keeps its own size.
  Ref<GameObject> Init(const Ref<Transform>& owner, const Ref<Renderer>& renderer, int layer);
  void Show();
  void PlayHide();
  void SetProgress(float value);
  void Update() override;
};

}  // namespace game
