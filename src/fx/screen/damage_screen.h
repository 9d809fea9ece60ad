#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/material.h"

namespace platform {
class Graphic;
}

namespace game {

/// On the options: how the game shows the state of the player's own vehicle.
struct ScreenEffectOptions : PlainComponent {
  bool ScreenEffectEnabled = true;
  FIELDS(PlainComponent, ScreenEffectEnabled)
};
struct ConditionSoundOn : PlainComponent {};

/// On the camera's entity: the look of damage.
struct DamageScreenSettings : Behaviour, IComponent {
  Ref<Material> MaterialTemplate;
  float Speed = 2;  // change per second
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
  Ref<Graphic> edge;  // covers the edge of the screen, on its own canvas
};
struct DamageScreenComponent : PlainComponent {
  float Target = 0;  // 0 to 1
  Ref<DamageScreen> Screen;
};

}  // namespace game
