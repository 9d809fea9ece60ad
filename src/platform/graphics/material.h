/*
 * Combines a shader with the settings that one material adds to it: property values, texture
 * scales and offsets, keywords, tags and a render queue. Setters write only to the material and do
 * not touch the shader. Typed getters go through Get and Find, which fall back to the shader's
 * default, so a getter can return something that was never set here.
 */
#pragma once

#include <map>
#include <set>
#include <string>

#include "platform/core/object.h"
#include "platform/graphics/property_values.h"

namespace platform {

// A declaration is enough, because this header only holds a Ref to the shader; code that looks
// into it is in the source file.
class Shader;

/// A shader with values for its properties. Values are kept even if the shader lacks the property or is replaced.
class Material final : public Object {
 public:
  explicit Material(const Ref<platform::Shader>& shader);  // throws ArgumentNullError for null
  explicit Material(const Ref<Material>& source);          // copies shader, values and keywords

  Ref<platform::Shader> Shader() const { return shader; }
  // Accepts null, unlike the constructor. PassCount is then 0, and HasProperty is false for every
  // property.
  void SetShader(const Ref<platform::Shader>& value) { shader = value; }
  int PassCount() const;
  int RenderQueue() const;  // the shader's, unless another one was set
  void SetRenderQueue(int value) { renderQueue = value; }

  // Like the setters below, stores the value without asking whether the shader has the property.
  void SetFloat(PropertyId property, float value) { values.Set(property, value); }
  void SetInt(PropertyId property, int value) { values.Set(property, value); }
  void SetColor(PropertyId property, const platform::Color& value) { values.Set(property, value); }
  void SetVector(PropertyId property, const Vector4& value) { values.Set(property, value); }
  void SetMatrix(PropertyId property, const Matrix4x4& value) { values.Set(property, value); }
  void SetTexture(PropertyId property, const Ref<Texture>& value) { values.Set(property, value); }
  void SetBuffer(PropertyId property, const Ref<ComputeBuffer>& value) { values.Set(property, value); }

  // Return the value that was set, or the shader's default, or zero or null.
  float GetFloat(PropertyId property) const { return static_cast<float>(Get<double>(property)); }
  int GetInt(PropertyId property) const;
  // Colours and vectors are both read as Vector4, so the two getters see the same stored value.
  platform::Color GetColor(PropertyId property) const { return Get<Vector4>(property); }
  Vector4 GetVector(PropertyId property) const { return Get<Vector4>(property); }
  Matrix4x4 GetMatrix(PropertyId property) const { return Get<Matrix4x4>(property); }
  Ref<Texture> GetTexture(PropertyId property) const { return Get<Ref<Texture>>(property); }
  Ref<ComputeBuffer> GetBuffer(PropertyId property) const { return Get<Ref<ComputeBuffer>>(property); }
  bool HasProperty(PropertyId property) const;  // whether the shader has the property

  Vector2 GetTextureScale(PropertyId property) const { return PlacingOf(property).Scale; }
  // Creates the entry if there is none, with the default offset. Scale and offset can therefore be
  // set in either order without disturbing each other.
  void SetTextureScale(PropertyId property, const Vector2& value) { placings[property.Id].Scale = value; }
  Vector2 GetTextureOffset(PropertyId property) const { return PlacingOf(property).Offset; }
  void SetTextureOffset(PropertyId property, const Vector2& value) { placings[property.Id].Offset = value; }

  // Properties that most shaders have.
  static const PropertyId ColorProperty, MainTextureProperty;
  platform::Color Color() const { return GetColor(ColorProperty); }
  // The shortcuts use the general functions, so this changes the same value as
  // SetColor(ColorProperty, value).
  void SetColor(const platform::Color& value) { SetColor(ColorProperty, value); }
  Ref<Texture> MainTexture() const { return GetTexture(MainTextureProperty); }
  void SetMainTexture(const Ref<Texture>& value) { SetTexture(MainTextureProperty, value); }
  Vector2 MainTextureScale() const { return GetTextureScale(MainTextureProperty); }
  void SetMainTextureScale(const Vector2& value) { SetTextureScale(MainTextureProperty, value); }
  Vector2 MainTextureOffset() const { return GetTextureOffset(MainTextureProperty); }
  void SetMainTextureOffset(const Vector2& value) { SetTextureOffset(MainTextureProperty, value); }

  // Keywords form a set: enabling one twice stores it once, and a single DisableKeyword removes
  // it.
  void EnableKeyword(const std::string& keyword) { keywords.insert(keyword); }
  void DisableKeyword(const std::string& keyword) { keywords.erase(keyword); }
  bool IsKeywordEnabled(const std::string& keyword) const { return keywords.contains(keyword); }
  void ClearKeywords() { keywords.clear(); }
  const std::set<std::string>& Keywords() const { return keywords; }

  void SetOverrideTag(const std::string& name, const std::string& value);  // an empty value removes the override
  std::string GetTag(const std::string& name) const;                       // the shader's, unless it was overridden

  // Shader defaults, texture scales and offsets, keywords and tags are not included; a reader that
  // needs them has to ask for them separately.
  const PropertyValues& Values() const { return values; }  // only values that were set

 private:
  // Scale and offset of one texture property. PlacingOf returns a default one for properties
  // without an entry, so their scale is one.
  struct Placing {
    Vector2 Scale = Vector2::One, Offset;
  };
  Object* CloneAsset() override;
  Placing PlacingOf(PropertyId property) const;
  const PropertyValue* Find(PropertyId property) const;
  template <class T>
  T Get(PropertyId property) const {
    // Null means that neither the material nor the shader knows the property, and T() then
    // supplies the zero or null.
    auto* found = Find(property);
    return found ? found->As<T>() : T();
  }

  // Can be null after SetShader, so check it before use.
  Ref<platform::Shader> shader;
  PropertyValues values;
  std::map<int, Placing> placings;
  std::set<std::string> keywords;
  std::map<std::string, std::string> overrideTags;
  // RenderQueue treats other negative values like -1 and returns them only if there is no shader.
  int renderQueue = -1;  // -1: use the shader's
};

}  // namespace platform
