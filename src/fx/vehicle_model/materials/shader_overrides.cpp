/*
 * Keeps the set of keys of the effects that are replacing a shader, and puts the base shader back
 * on a vehicle's parts when the last key goes. KeyedFlagEvent adds a key and KeyedFlagEventVariant
 * takes it out, on the entity that holds the ShaderOverrideSet. A MaterialArrayChangedEvent
 * empties the set and applies the base shader again, so an effect that goes on has to report its
 * start anew.
 */
#include "fx/vehicle_model/materials/shader_overrides.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/material_events.h"

namespace game {

namespace {

/// Counts the effects that replace a shader, and restores the shader after the last one.
class ShaderOverrideCountSystem : public EntityLookup {
 public:
  struct SetNode : Node {
    Has<ShaderOverrideSet> Overrides;
  };
  struct PartNode : Node {
    Has<PartRendererComponent> Part;
  };
  struct BaseNode : PartNode {
    Has<BaseShader> Base;
    Has<ShaderOverrideSet> Overrides;
  };
  struct OtherPartNode : PartNode {
    Lacks<ShaderOverrideSet> IsOther;
  };
  ShaderOverrideCountSystem() {
    On<&ShaderOverrideCountSystem::Add>();
    On<&ShaderOverrideCountSystem::Release>();
    On<&ShaderOverrideCountSystem::Clear>();
    On<&ShaderOverrideCountSystem::ShowBase>();
    On<&ShaderOverrideCountSystem::ShowBaseOnOther>();
  }

  void Add(KeyedFlagEvent& event, SetNode& node) {
    const std::string key(event.Key);
    // The set holds a key once, so a repeated start needs no second end. The flag decides whether
    // the repetition throws or is ignored.
    if (!node.Overrides->Keys.insert(key).second && event.Flag) throw DuplicateShaderOverrideException(key);
  }
  void Release(KeyedFlagEventVariant& event, BaseNode& node,
               Joined<VehicleGroupComponent, NodeList<OtherPartNode>> others) {
    const std::string key(event.Key);
    // Without the flag an unknown key passes, and if the set is empty the base shader is applied
    // again.
    if (!node.Overrides->Keys.erase(key) && event.Flag) throw MissingShaderOverrideException(key);
    // With keys a and b, the end of a leaves b, and the shader stays. A wreck loses the key but
    // keeps its shaders.
    if (!node.Overrides->Keys.empty() || node.Entity->HasComponentOf<DestroyedComponent>()) return;
    MaterialHelpers::SetShaderOnAll(node.Part->Renderer, node.Base->Shader);
    for (OtherPartNode& other : others) MaterialHelpers::SetShaderOnAll(other.Part->Renderer, node.Base->Shader);
  }
  void Clear(MaterialArrayChangedEvent&, SetNode& node) { node.Overrides->Keys.clear(); }

  // Restored materials must not show effects that have ended since.
  void ShowBase(MaterialArrayChangedEvent&, BaseNode& node) {
    MaterialHelpers::SetShaderOnAll(node.Part->Renderer, node.Base->Shader);
  }
  // This part's event does not clear the set of the joined part, so the base shader must wait
  // while a key is left there.
  void ShowBaseOnOther(MaterialArrayChangedEvent&, OtherPartNode& part, Joined<VehicleGroupComponent, BaseNode> hull) {
    if (hull->Overrides->Keys.empty()) MaterialHelpers::SetShaderOnAll(part.Part->Renderer, hull->Base->Shader);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, ShaderOverrideCountSystem);

DuplicateShaderOverrideException::DuplicateShaderOverrideException(const std::string& key)
    : ArgumentError("the shader override " + key + " is already active") {}
MissingShaderOverrideException::MissingShaderOverrideException(const std::string& key)
    : ArgumentError("the shader override " + key + " is not active") {}

}  // namespace game
