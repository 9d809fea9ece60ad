/*
 * Stores shader definitions by name and turns them into Shader objects. A definition given outside
 * a run is kept for every run, and Find creates the run's object from it at the first request. A
 * definition given during a run goes straight into the run's map, which Find searches first, so it
 * hides a lasting one of the same name. Global values and keywords are also held per run.
 */
#include "platform/graphics/shader.h"

#include <algorithm>
#include <set>

#include "platform/core/frame.h"

namespace platform {
namespace {

REGISTER(Shader);

// Created at first use, so static initialisers in other files can call Define in whatever order
// they run. It is not deleted, so it stays valid during exit.
std::map<std::string, ShaderDefinition>& DefinedForEveryRun() {
  static auto& definitions = *new std::map<std::string, ShaderDefinition>;
  return definitions;
}
PerRun<std::map<std::string, Ref<Shader>>> shaders;  // of this run; null if removed
PerRun<PropertyValues> globals;
PerRun<std::set<std::string>> keywords;

}  // namespace

Shader::Shader(ShaderDefinition given) : definition(std::move(given)) {
  SetName(definition.Name);
  for (const ShaderProperty& property : definition.Properties) propertyIds.push_back(PropertyToID(property.Name));
}

std::string Shader::Define(ShaderDefinition definition) {
  // Copied first, because the definition is moved away below.
  std::string name = definition.Name;
  if (Frame::IsRunActive()) {
    (*shaders)[name] = New<Shader>(std::move(definition));
  } else {
    DefinedForEveryRun()[name] = std::move(definition);
  }
  return name;
}

PerRun<int> Shader::GlobalMaximumLod = std::numeric_limits<int>::max();

// Stores null instead of erasing the entry, since Find would otherwise create the shader again
// from its lasting definition.
void Shader::Remove(const std::string& name) { (*shaders)[name] = nullptr; }

Ref<Shader> Shader::Find(const std::string& name) {
  if (auto known = shaders->find(name); known != shaders->end()) return known->second;
  auto defined = DefinedForEveryRun().find(name);
  if (defined == DefinedForEveryRun().end()) return {};
  return (*shaders)[name] = New<Shader>(defined->second);
}

// The constructor fills the ids in the order of the properties, so a position here is also an
// index into the definition. The first of two equal names wins.
int Shader::FindPropertyIndex(PropertyId property) const {
  auto found = std::find(propertyIds.begin(), propertyIds.end(), property.Id);
  return found == propertyIds.end() ? -1 : static_cast<int>(found - propertyIds.begin());
}

const ShaderProperty* Shader::FindProperty(PropertyId property) const {
  int index = FindPropertyIndex(property);
  return index < 0 ? nullptr : &definition.Properties[static_cast<std::size_t>(index)];
}

PropertyKind Shader::GetPropertyKind(int index) const { return At(definition.Properties, index).Kind; }

PropertyValues& Shader::Globals() { return globals; }
void Shader::EnableKeyword(const std::string& keyword) { keywords->insert(keyword); }
void Shader::DisableKeyword(const std::string& keyword) { keywords->erase(keyword); }
bool Shader::IsKeywordEnabled(const std::string& keyword) { return keywords->contains(keyword); }

}  // namespace platform
