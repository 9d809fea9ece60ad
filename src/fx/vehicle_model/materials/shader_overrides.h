#pragma once

#include "framework/component.h"
#include "platform/graphics/shader.h"

namespace game {

// Shaders that several effects replace at a time. Each effect says when it begins and ends.

struct ShaderOverrideSet : PlainComponent {
  std::set<std::string> Keys;  // of those effects
};
struct BaseShader : PlainComponent {
  Ref<platform::Shader> Shader;  // comes back when the last one ends
  FIELDS(PlainComponent, Shader)
};
struct DuplicateShaderOverrideException : ArgumentError {
  explicit DuplicateShaderOverrideException(const std::string& key);
};
struct MissingShaderOverrideException : ArgumentError {
  explicit MissingShaderOverrideException(const std::string& key);
};

}  // namespace game
