#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/vehicle/model_parts.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/shader.h"

namespace game {

/// On the prefab of a part: a special shader for its fades.
struct FadeShaderComponent : Behaviour, IComponent {
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
};

struct RendererFadeStartedEvent : EcsEvent {};
struct RendererFullEvent : EcsEvent {};  // a fade has reached full visibility

}  // namespace game
