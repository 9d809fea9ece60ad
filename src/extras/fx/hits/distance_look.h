#pragma once

#include "fx/hits/hit_flash.h"
#include "platform/graphics/shader.h"

namespace game {

/// On objects that fade out with the distance to the viewer. Values are in metres.
struct DistanceFade : Behaviour, IComponent {
  float Start = 0;  // opaque up to this distance
  float Range = 0;  // distance from `Start` to where the object is invisible
  FIELDS(Behaviour, Start, Range)

  /// Returns the opacity. Disables the renderer if the opacity is 0.
  float Evaluate(const Vector3& object, const RendererHolder& shown, const Vector3& viewer) const;
};

/// On the prefab of a part: a special shader for its fades.
struct FadeShaderComponent : Behaviour, IComponent {
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
};

}  // namespace game
