/*
 * Answers questions about a material from its own settings first and from its shader second. Find
 * does this for property values, RenderQueue for the queue and GetTag for tags. SetShader can make
 * the shader null, so these lookups check it before they use it.
 */
#include "platform/graphics/material.h"

#include "platform/graphics/compute.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"

namespace platform {

REGISTER(Material);

const PropertyId Material::ColorProperty = "_Color", Material::MainTextureProperty = "_MainTex";

Material::Material(const Ref<platform::Shader>& shader) : shader(shader) {
  if (!shader) throw ArgumentNullError("a material needs a shader");
}

Material::Material(const Ref<Material>& source)
    : shader(source->shader),
      values(source->values),
      placings(source->placings),
      keywords(source->keywords),
      overrideTags(source->overrideTags),
      renderQueue(source->renderQueue) {
  // The initialisers above do not copy the base Object, so the name is carried over here.
  SetName(source->Name());
}

Object* Material::CloneAsset() { return new Material(Ref<Material>(this)); }

int Material::PassCount() const { return shader ? shader->Definition().Passes : 0; }

// A queue of 0 or more that was set wins over the shader's. With -1 and no shader, the result is
// -1.
int Material::RenderQueue() const { return renderQueue >= 0 || !shader ? renderQueue : shader->Definition().Queue; }

// The result points into the material or its shader, so read it before either changes.
const PropertyValue* Material::Find(PropertyId property) const {
  if (auto* set = values.Find(property)) return set;
  auto* known = shader ? shader->FindProperty(property) : nullptr;
  return known ? &known->Default : nullptr;
}

// Reads a double instead of using GetFloat, because float cannot hold every int: 16777217 would
// become 16777216.
int Material::GetInt(PropertyId property) const { return TruncToInt32(Get<double>(property)); }

bool Material::HasProperty(PropertyId property) const { return shader && shader->FindProperty(property); }

// Searches with find, because operator[] would add an entry and is not available on a const map.
Material::Placing Material::PlacingOf(PropertyId property) const {
  auto found = placings.find(property.Id);
  return found == placings.end() ? Placing() : found->second;
}

void Material::SetOverrideTag(const std::string& name, const std::string& value) {
  if (value.empty()) {
    overrideTags.erase(name);
  } else {
    overrideTags[name] = value;
  }
}

std::string Material::GetTag(const std::string& name) const {
  if (auto found = overrideTags.find(name); found != overrideTags.end()) return found->second;
  if (!shader) return {};
  auto& tags = shader->Definition().Tags;
  auto found = tags.find(name);
  return found == tags.end() ? std::string() : found->second;
}

}  // namespace platform
