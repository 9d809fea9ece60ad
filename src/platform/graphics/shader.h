#pragma once

#include <limits>
#include <map>
#include <string>
#include <vector>

#include "platform/core/object.h"
#include "platform/core/per_run.h"
#include "platform/graphics/property_values.h"

namespace platform {

enum class PropertyKind { Color, Vector, Float, Range, Texture, Int };

struct ShaderProperty {
  std::string Name;
  PropertyKind Kind;
  PropertyValue Default = 0;
};

struct ShaderDefinition {
  std::string Name;
  int Passes = 1, Queue = 2000;
  std::map<std::string, std::string> Tags = {};
  std::vector<ShaderProperty> Properties = {};
};

/// Describes a shader program. Shaders do not run here: a feature defines the data of its shaders next to the code that
/// uses them.
class Shader final : public Object {
 public:
  /// Defines a shader for this run; in a static initialiser, for every run. Returns its name: `const std::string
  /// GlowShader = Shader::Define({.Name = "Glow", .Properties = {{"_Glow", PropertyKind::Float, 1}}});`
  static std::string Define(ShaderDefinition definition);
  static void Remove(const std::string& name);  // only for this run
  static Ref<Shader> Find(const std::string& name);

  bool IsSupported = true;
  int MaximumLod = std::numeric_limits<int>::max();
  static PerRun<int> GlobalMaximumLod;

  const ShaderDefinition& Definition() const { return definition; }
  const ShaderProperty* FindProperty(PropertyId property) const;
  int FindPropertyIndex(PropertyId property) const;  // -1 if the shader lacks it
  PropertyKind GetPropertyKind(int index) const;

  static int PropertyToID(std::string_view name) { return PropertyId(name).Id; }

  // Values and keywords for all shaders.
  static void SetGlobalFloat(PropertyId property, float value) { Globals().Set(property, value); }
  static void SetGlobalVector(PropertyId property, const Vector4& value) { Globals().Set(property, value); }
  static void SetGlobalTexture(PropertyId property, const Ref<Texture>& value) { Globals().Set(property, value); }
  static float GetGlobalFloat(PropertyId property) { return Globals().GetFloat(property); }
  static Vector4 GetGlobalVector(PropertyId property) { return Globals().GetVector(property); }
  static Ref<Texture> GetGlobalTexture(PropertyId property) { return Globals().GetTexture(property); }
  static PropertyValues& Globals();

  static void EnableKeyword(const std::string& keyword);
  static void DisableKeyword(const std::string& keyword);
  static bool IsKeywordEnabled(const std::string& keyword);

  explicit Shader(ShaderDefinition definition);

 private:
  ShaderDefinition definition;
  std::vector<int> propertyIds;  // in the order of the definition
};

}  // namespace platform
