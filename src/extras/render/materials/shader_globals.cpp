/*
 * Writes both values to global shader properties, under the fixed names given here.
 */
#include "extras/render/materials/shader_globals.h"

#include "platform/graphics/shader.h"

namespace game {

void ShaderGlobals::Apply() const {
  Shader::SetGlobalVector(PropertyId("_GlobalVector"), Vector);
  Shader::SetGlobalFloat(PropertyId("_GlobalNumber"), Number);
}

}  // namespace game
