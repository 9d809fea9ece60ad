#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/shader.h"

namespace game {

struct MaterialTransitionEvent;

/// The effect of a part's materials runs from one value to another.
struct RendererFadeComponent : PlainComponent {
  float Duration = 0, To = 0, From = 0;  // seconds
  float Value = 0, Elapsed = 0, Slope = 0;

  void Restart(const MaterialTransitionEvent& order);
};
/// On a part's prefab: another shader for its fades.
struct FadeShaderComponent : Behaviour, IComponent {
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
};

struct RendererFadeStartedEvent : EcsEvent {};
struct RendererFullEvent : EcsEvent {};  // a fade has reached full

}  // namespace game
