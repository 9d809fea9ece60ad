#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/material.h"

namespace platform {
class Graphic;
}

namespace game {

/// On the options: what the player wants to see and hear of the state of his vehicle.
struct ScreenEffectOptions : PlainComponent {
  bool ScreenEffectEnabled = true;
  FIELDS(PlainComponent, ScreenEffectEnabled)
};
struct ConditionSoundOn : PlainComponent {};

/// On the camera's entity: how damage looks.
struct DamageScreenSettings : Behaviour, IComponent {
  Ref<Material> MaterialTemplate;
  float Speed = 2;  // per second, up to 1
  FIELDS(Behaviour, MaterialTemplate, Speed)

  static void Equip(GameObject& camera);
};

/// Draws the picture of a camera through a material.
class DamageScreen : public Behaviour, public ImageEffect {
 public:
  FIELDS(Behaviour)
  static constexpr const char* PropertyText = "_Damage";
  static inline const PropertyId PropertyName = PropertyText;

  Ref<platform::Material> Material;
  float Value = 0;  // 0 to 1

  void Init(const Ref<platform::Material>& original);
  void SetValue(float value);
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void OnDestroy() override;

 private:
  Ref<Graphic> edge;  // of the screen, on a canvas of its own
};
struct DamageScreenComponent : PlainComponent {
  float Target = 0;  // 0 to 1
  Ref<DamageScreen> Screen;
};

}  // namespace game
