#pragma once

#include "framework/component.h"
#include "platform/graphics/shader.h"

namespace game {

// For shaders that several effects can replace at the same time. Each effect reports its start and end.

struct ShaderOverrideSet : PlainComponent {
  std::set<std::string> Keys;  // keys of the active effects
};
struct BaseShader : PlainComponent {
  Ref<platform::Shader> Shader;  // restored when the last effect ends
  FIELDS(PlainComponent, Shader)
};
struct DuplicateShaderOverrideException : ArgumentError {
  explicit DuplicateShaderOverrideException(const std::string& key);
};
struct MissingShaderOverrideException : ArgumentError {
  explicit MissingShaderOverrideException(const std::string& key);
};

}  // namespace game
