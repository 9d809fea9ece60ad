/*
 * Switches materials to a special look while at least one weapon searches, and back when the last
 * one stops. The start of a search writes the muzzle position, radii and start time into every
 * listed material and swaps the shaders of the tracked renderers. Marked materials and objects
 * that appear during a search get the look from their own handlers. All paths meet in Apply and
 * Reset, which also set the weight of the main camera's hook, so both must stay exact opposites.
 */
#include "extras/fx/vehicle_model/materials/appearance_mode.h"

#include <algorithm>

#include "battle/weapons/barrels/barrel_pose.h"
#include "framework/system.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"
#include "render/camera/appearance_camera_hook.h"

namespace game {

REGISTER(AppearanceModeSettings);
REGISTER(AppearanceProgress);
REGISTER(AppearanceParameter);
REGISTER(AppearanceModeOn);
REGISTER(AppearanceMaterial);
REGISTER(TransparentAppearanceMaterial);
REGISTER(EffectAppearanceMaterial);
REGISTER(AppearanceObject);

namespace {

// Higher queues are drawn later, so the special look comes after ordinary transparent materials. A
// queue of -1 returns the choice to the shader.
constexpr int SpecialQueue = 3500, TransparentQueue = 3100, ShaderQueue = -1;
constexpr const char* Keyword = "REVEALED";
const PropertyId CentreId = "_RevealCentre", FullRadiusId = "_RevealRange", RadiusId = "_RevealRadius",
                 ParameterId = "_RevealEdge", StartTimeId = "_RevealStart";

/// Changes the look of objects while a weapon searches for them.
class AppearanceModeSystem : public EntityLookup {
 public:
  // A weapon counts as searching only while its entity has all of these components; gaining or
  // losing AppearanceModeOn is enough to start or end the look.
  struct SettingsNode : Node {
    Has<AppearanceModeSettings> Settings;
    Has<AppearanceProgress> Progress;
    Has<AppearanceParameter> Parameter;
    Has<MuzzlePoints> Muzzles;
    Has<AppearanceModeOn> IsOn;
  };
  struct MaterialNode : Node {
    Has<AppearanceMaterial> Look;
  };
  struct TransparentNode : Node {
    Has<TransparentAppearanceMaterial> Look;
  };
  struct EffectNode : Node {
    Has<EffectAppearanceMaterial> Look;
  };
  struct ObjectNode : Node {
    Has<AppearanceObject> Object;
    // Looked up at each call, so the object must still have its MaterialSource when the search
    // ends.
    const Ref<Material>& Look() const { return Object->GameObject->GetComponent<MaterialSource>()->Material; }
  };
  struct RendererNode : Node {
    Has<TrackedObjectsComponent> Look;
  };
  template <class N>
  using Every = All<NodeList<N>>;

  AppearanceModeSystem() {
    On<&AppearanceModeSystem::ApplyToAll>();
    On<&AppearanceModeSystem::RestoreAll>();
    On<&AppearanceModeSystem::ApplyToMaterialNode>();
    On<&AppearanceModeSystem::ApplyToObjectNode>();
  }

  void ApplyToAll(ComponentAddedEvent&, SettingsNode& settings, Every<MaterialNode> materials,
                  Every<TransparentNode> transparent, Every<EffectNode> effects, Every<ObjectNode> objects,
                  Every<RendererNode> renderers) {
    // Read once, so that all materials of this search share the same start time.
    float now = Time::TimeSinceLevelLoad();
    for (MaterialNode& node : materials) Apply(node.Look->Material, now, settings);
    for (TransparentNode& node : transparent) Apply(node.Look->Material, now, settings);
    for (EffectNode& node : effects) Apply(node.Look->Material, now, settings);
    for (ObjectNode& node : objects) Apply(node.Look(), now, settings);
    const AppearanceModeSettings& shaders = *settings.Settings;
    for (RendererNode& node : renderers) {
      for (const Ref<Renderer>& renderer : node.Look->Objects) {
        if (!renderer) continue;  // the object was destroyed since the map was created
        renderer->ReceiveShadows = false;
        for (const Ref<Material>& material : renderer->Materials()) {
          // Each pair is tried in turn and at most one swap happens, because the second test runs
          // only if the first fails. Materials with neither normal shader are left untouched.
          if (!SwapShader(material, shaders.NormalShaderA, shaders.SpecialShaderA) &&
              !SwapShader(material, shaders.NormalShaderB, shaders.SpecialShaderB)) {
            continue;
          }
          Apply(material, now, settings);
        }
      }
    }
  }

  void RestoreAll(ComponentRemovedEvent&, SettingsNode& settings, Every<MaterialNode> materials,
                  Every<TransparentNode> transparent, Every<EffectNode> effects, Every<ObjectNode> objects,
                  Every<RendererNode> renderers, Every<SettingsNode> seekers) {
    // Another searching weapon still needs the look. The comparison by entity works whether or not
    // the leaving weapon is still in the list.
    if (std::ranges::any_of(seekers, [&](auto& other) { return other.Entity != settings.Entity; })) return;
    for (MaterialNode& node : materials) Reset(node.Look->Material);
    // These materials have a fixed queue of their own, which the default of Reset would replace
    // with the shader's.
    for (TransparentNode& node : transparent) Reset(node.Look->Material, TransparentQueue);
    for (EffectNode& node : effects) Reset(node.Look->Material);
    for (ObjectNode& node : objects) Reset(node.Look());
    // The shaders come from the weapon that stops last, so its special shaders must match those
    // that were applied, or the materials are not recognised.
    const AppearanceModeSettings& shaders = *settings.Settings;
    for (RendererNode& node : renderers) {
      for (const Ref<Renderer>& renderer : node.Look->Objects) {
        if (!renderer) continue;  // the object was destroyed since the map was created
        renderer->ReceiveShadows = true;
        for (const Ref<Material>& material : renderer->Materials()) {
          // Mirrors the swap in ApplyToAll. Only materials that really carried a special shader
          // are reset, so other materials of the renderer keep their queue and values.
          if (SwapShader(material, shaders.SpecialShaderA, shaders.NormalShaderA) ||
              SwapShader(material, shaders.SpecialShaderB, shaders.NormalShaderB)) {
            Reset(material);
          }
        }
      }
    }
  }

  // The handlers below apply the look to objects that are created during a search.
  void ApplyToMaterialNode(ComponentAddedEvent&, MaterialNode& node, Every<SettingsNode> settings) {
    // With several searching weapons the first in the list supplies the values. The start time is
    // that of the new object, not of the search.
    if (!settings.empty()) Apply(node.Look->Material, Time::TimeSinceLevelLoad(), settings[0]);
  }
  void ApplyToObjectNode(ComponentAddedEvent&, ObjectNode& node, Every<SettingsNode> settings) {
    if (!settings.empty()) Apply(node.Look(), Time::TimeSinceLevelLoad(), settings[0]);
  }

 private:
  static void Apply(const Ref<Material>& material, float startTime, SettingsNode& node) {
    const AppearanceModeSettings& settings = *node.Settings;
    const AppearanceProgress& progress = *node.Progress;
    // With Range 200, ValueScale 0.5, StartValue 10 and Progress 50, full is 100, share is 0.25
    // and the radius is 10 + 0.25 * 90 = 32.5. A Range of 0 avoids the division and uses
    // StartValue.
    float full = progress.Range * settings.ValueScale;
    float share = progress.Range > 0 ? progress.Progress / progress.Range : 0;
    float radius = Mathf::Lerp(settings.StartValue, full, share);
    // Taken once per call: the centre written to the material does not follow the muzzle
    // afterwards.
    Vector3 centre = IndexedTransformList{*node.Muzzles}.CurrentPosition();
    ApplyValues(material, Color(centre.X, centre.Y, centre.Z, 0), node.Parameter->Value, full, radius, startTime);
  }
  static void ApplyValues(const Ref<Material>& material, const Color& centre, float parameter, float full, float radius,
                          float startTime) {
    material->SetRenderQueue(SpecialQueue);
    material->EnableKeyword(Keyword);
    Write(material, centre, full, radius, parameter, startTime);
    // Repeated for each material with the same value, so their order does not matter. If no
    // material is affected, the camera keeps its weight.
    SetCameraWeight(0);
  }
  // Clears the values as well as the keyword, so nothing of the old search remains when the look
  // is next enabled.
  static void Reset(const Ref<Material>& material, int queue = ShaderQueue) {
    Write(material, Color::Clear, 0, 0, 0, 0);
    material->DisableKeyword(Keyword);
    material->SetRenderQueue(queue);
    SetCameraWeight(1);
  }
  static void Write(const Ref<Material>& material, const Color& centre, float full, float radius, float parameter,
                    float startTime) {
    material->SetColor(CentreId, centre);
    material->SetFloat(FullRadiusId, full);
    material->SetFloat(RadiusId, radius);
    material->SetFloat(ParameterId, parameter);
    material->SetFloat(StartTimeId, startTime);
  }
  static void SetCameraWeight(float value) {
    const Ref<Camera> camera = Camera::Main();  // null between two maps
    // The main camera must have the hook, as its component is used without a check.
    if (camera) camera->GetComponent<AppearanceCameraHook>()->Weight = value;
  }
  static bool SwapShader(const Ref<Material>& material, const Ref<Shader>& from, const Ref<Shader>& to) {
    // An unassigned source shader means that this pair is not in use. The result tells the caller
    // whether the material belongs to the effect and needs its values written.
    if (!from || material->Shader() != from) return false;
    material->SetShader(to);
    return true;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, AppearanceModeSystem);

}  // namespace game
