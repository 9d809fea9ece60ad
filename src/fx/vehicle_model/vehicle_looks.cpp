/*
 * Builds the visible, audible and animated pieces of hulls and turrets. Shaders are defined while
 * the statics are initialised; small helpers make named materials from them, and the functions of
 * VehicleLooks hang children and components on the object they are given. Effects start hidden or
 * in an idle state and are linked to their renderer, sounds and lights, so that an animator flag
 * can run them later. Some things depend on order: materials are addressed by their index, and
 * AddCamouflage and AddColourChange need a VehiclePaint that is already there.
 */
#include "fx/vehicle_model/vehicle_looks.h"

#include <numeric>

#include "audio/players/sound_prefabs.h"
#include "audio/vehicle/part_sounds.h"
#include "battle/world/effects/appear_effect.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/particles/particle_bursts.h"
#include "fx/quality_effects.h"
#include "fx/ring_mesh.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/barrel_motion.h"
#include "fx/vehicle_model/entity_object.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/sheet_animators.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/materials/wreck_colours.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "model/vehicle/animator_param_names.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/graphics/texture.h"
#include "render/decals/decal_prefabs.h"
#include "render/materials/drawn_texture.h"
#include "render/materials/paint_shader.h"
#include "render/sweeps/vehicle_sweeps.h"
#include "ui/looks/ui_surface.h"

namespace game {

/// Defines a shader with the properties of the paint, which all shaders of vehicles show.
static std::string DefinePaintShader(const char* name, std::vector<ShaderProperty> more = {}) {
  std::vector<ShaderProperty> properties{{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)},
                                         {"_PaintColor", PropertyKind::Color, Color(1, 1, 1, 1)},
                                         {"_PaintExtraColor", PropertyKind::Color, Color(0, 0, 0, 1)},
                                         {"_PaintInt", PropertyKind::Float, 0},
                                         {"_EffectFloat", PropertyKind::Range, 1},
                                         {"_FadeProgress", PropertyKind::Range, 0},
                                         {"_SweepProgress", PropertyKind::Range, 0},
                                         {"_SweepDirection", PropertyKind::Float, 0},
                                         {"_SweepAngle", PropertyKind::Float, 0}};
  // The special properties go behind the shared ones, so a shader made here still has the whole
  // paint set. A material can therefore change between these shaders and find the same paint
  // properties again.
  properties.insert(properties.end(), more.begin(), more.end());
  return Shader::Define({.Name = name, .Properties = properties});
}
/// On wrecks, "_FadeProgress" is a colour: red is the heat, blue is the brightness.
static std::string DefineWreckShader() {
  // "_FadeProgress" has the same name as the range in DefinePaintShader but is another kind, so
  // code that writes it has to know which shader the material has at that moment. The default (0,
  // 0, 1) means no heat and full brightness.
  return Shader::Define({.Name = "VehicleWreck",
                         .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)},
                                        {"_PaintColor", PropertyKind::Color, Color(1, 1, 1, 1)},
                                        {"_EffectFloat", PropertyKind::Range, 1},
                                        {"_FadeProgress", PropertyKind::Color, Color(0, 0, 1, 1)}}});
}
static std::string DefineFrostShader(const char* name) {
  return DefinePaintShader(name, {{"_TransitionTexture", PropertyKind::Texture},
                                  {"_TransitionLevel", PropertyKind::Float, 0},
                                  {"_TransitionWidth", PropertyKind::Float, 0}});
}
// These are initialised from top to bottom before a function below uses them, so Shader::Find
// meets shaders that are already defined. Each constant holds the string that Define returned, and
// lookups go through the constant instead of repeating the literal name.
static const std::string PaintShader = DefinePaintShader("VehiclePaint"), WreckShader = DefineWreckShader(),
                         FreezingShader = DefineFrostShader("FreezingVehicle"),
                         FrozenShader = DefineFrostShader("FrozenVehicle"),
                         VanishingShader = DefinePaintShader("VanishingVehicle"),
                         SweptShader = DefinePaintShader("SweptVehicle"),
                         RevealedShader = Shader::Define({.Name = "RevealedVehicle",
                                                          .Queue = 3100,
                                                          .Tags = {{"Blend", "Added"}},
                                                          .Properties = {{"_Color", PropertyKind::Color, Color::White},
                                                                         {"_EffectFloat", PropertyKind::Range, 1}}}),
                         AppearingShader =
                             Shader::Define({.Name = "AppearingVehicle",
                                             .Queue = 3000,
                                             .Properties = {{"_Color", PropertyKind::Color, Color::Clear},
                                                            {"_AppearProgress", PropertyKind::Range, 0}}});

// Makes a separate material for each call, so a colour or shader set on one does not reach
// another. The name is more than a label: VehiclePaintUtil::FindPaintMaterial chooses the material
// to paint by a fragment of it.
static Ref<Material> NewMaterial(const char* name) {
  Ref<Material> material = New<Material>(Shader::Find(PaintShader));
  material->SetName(name);
  return material;
}

/// Returns the material for the colour of the vehicle's side. It looks like steel until the side is known.
static Ref<Material> SideMaterial() {
  Ref<Material> material = NewMaterial("SideColour");
  material->SetColor(PaintShaderIds::PaintColor, {0.4f, 0.42f, 0.44f});
  return material;
}
static Ref<Material> Burnt(const char* name) {
  Ref<Material> material = NewMaterial(name);
  // The shader is replaced before the colour is set, so the dark tint is written to the
  // "_PaintColor" of the wreck shader.
  material->SetShader(Shader::Find(WreckShader));
  material->SetColor(PaintShaderIds::PaintColor, {0.2f, 0.19f, 0.18f});
  return material;
}

/// Draws the links of the tracks next to a white column; see VehicleShapes.
static Ref<Material> WithLinks(const Ref<Material>& tracks) {
  tracks->SetMainTexture(DrawnTexture(32, 64, [](float x, float y) {
    constexpr float links = 5;
    // With five links, one takes 0.2 of the height, and its first 35% is the grey gap. At y = 0.05
    // the fraction is 0.25, which is a gap; at y = 0.1 it is 0.5, which is white. From x = 0.5 on,
    // the column stays white for faces without links.
    const bool isGap = x < 0.5f && std::fmod(y * links, 1.0f) < 0.35f;
    return isGap ? Color(0.35f, 0.35f, 0.35f) : Color::White;
  }));
  return tracks;
}

// Creates the renderer under a path that VehiclePartRenderers later searches again, so callers
// pass its path constants. The order of the materials has to follow the order of the sub-meshes in
// the shape.
static Ref<Renderer> AddLook(GameObject& model, std::string_view path, const Ref<Mesh>& shape,
                             const std::vector<Ref<Material>>& materials) {
  Ref<SkinnedMeshRenderer> look = model.Child(std::string(path))->AddComponent<SkinnedMeshRenderer>();
  look->SharedMesh = shape;
  look->SetSharedMaterials(materials);
  return look;
}

/// Adds a hidden light around the part, which is visible while the vehicle is revealed.
static void AddCover(GameObject& part, const Ref<Mesh>& shape) {
  constexpr float size = 1.03f;  // large enough to be in front of the part
  const Ref<GameObject> cover = part.Child("Cover");
  cover->GetTransform()->SetLocalScale(Vector3::One * size);
  cover->AddComponent<MeshFilter>()->SetSharedMesh(shape);
  const Ref<MeshRenderer> look = cover->AddComponent<MeshRenderer>();
  // Makes one entry for each sub-mesh, since a shorter list would leave parts of the cover
  // undrawn. The entries are copies of one reference: a hull with five sub-meshes gets five
  // entries but a single material, so one change reaches the whole cover.
  look->SetSharedMaterials(std::vector(shape->Data().SubMeshes.size(), New<Material>(Shader::Find(RevealedShader))));
  look->Enabled = false;
  cover->AddComponent<SingleMaterialOverride>()->TargetObject = cover;
}

static Ref<PairedPartSettings> AddSounds(GameObject& effect) {
  const Ref<AudioMixerGroup>& group = GameMixers::Get().BattleSounds;
  Ref<PairedPartSettings> sounds = effect.AddComponent<PairedPartSettings>();
  sounds->FirstPrefab = SoundPrefab<SoundPlayer>({"PartEffectBegins", 1.2f, group});
  sounds->SecondPrefab = SoundPrefab<SoundPlayer>({"PartEffectEnds", 0.8f, group});
  return sounds;
}
static Ref<GameObject> SparksPrefab() {
  return GameObject::Prefab("RepairSparks", [](GameObject& object) {
    constexpr int toAllSides = 0;
    ParticleBursts::AddPlume(object, {40, 0.45f, 3.5f, 0.13f, {1, 0.8f, 0.4f}, true})->Shape.Type = toAllSides;
  });
}
static Ref<GameObject> JetPrefab() {
  return GameObject::Prefab("JumpJet", [](GameObject& object) {
    ParticleBursts::AddPlume(object, {60, 0.35f, 9, 0.7f, {0.5f, 0.75f, 1, 0.6f}, true});
  });
}
/// Marks the places of particles, which are emitted in this direction.
static Ref<Transform> AddPlaces(GameObject& effect, const Vector3& direction, std::initializer_list<Vector3> places) {
  Ref<GameObject> root = effect.Child("Places");
  for (const Vector3& place : places) {
    const Ref<Transform> mark = root->Child("Place")->GetTransform();
    mark->SetLocalPosition(place);
    // Forward serves as the up vector because the callers pass Up or Down as the direction. The
    // usual up vector would be parallel to those and leave the roll undefined; a direction along
    // Forward would need another one.
    mark->SetLocalRotation(Quaternion::LookRotation(direction, Vector3::Forward));
  }
  return root->GetTransform();
}

/// Returns the states of an effect that starts, continues and ends with its switch.
template <class Effect>
static Controller SwitchedClips(const char* flag) {
  // Setting the flag leads to "On", where StartEffect is called at 0.02. Clearing it leads to
  // "Ending", which calls StopEffect at 0.02 and returns to "Off" after half a second. From("On")
  // ties the ending to an effect that has begun, so a flag that is off from the start does not
  // stop anything.
  Controller clips;
  clips.State("Off");
  ControllerState& on = clips.State("On", 1).When(flag).At(0.02f, &Effect::StartEffect);
  // This has to be decided at compile time: with a plain if, &Effect::FadeIn would have to exist
  // for effects that are not a PartFadeEffect too.
  if constexpr (std::is_base_of_v<PartFadeEffect, Effect>) on.At(0.1f, &Effect::FadeIn);
  clips.State("Ending", 0.5f).Unless(flag).From("On").At(0.02f, &Effect::StopEffect).Then("Off");
  return clips;
}
// Puts the effect, its animator and its sounds on one new child of the part, and the lamp on a
// child below that. The renderer stays that of the part, so the effect changes the materials of
// the vehicle itself. Callers fill in what is special to their type of effect.
template <class Effect>
static Ref<Effect> AddFadeEffect(GameObject& part, const char* name, const char* flag, const Ref<Renderer>& look,
                                 const Color& light) {
  Ref<GameObject> object = part.Child(name);
  Ref<Effect> effect = object->AddComponent<Effect>();
  effect->Animator = object->AddComponent<Animator>();
  effect->Animator->Controller = SwitchedClips<Effect>(flag);
  effect->Renderer = look;
  effect->Sounds = AddSounds(*object);
  effect->LightGroup = object->Child("Lights")->AddComponent<LightGroup>();
  GameObject& lights = *effect->LightGroup->GetGameObject();
  lights.GetTransform()->SetLocalPosition({0, 1.5f, 0});
  const Ref<Light> lamp = lights.AddComponent<Light>();
  lamp->Color = light;
  effect->LightGroup->Lights = {lamp};
  // Switches off the object of the group instead of the lamp, so the lamp stays enabled and shines
  // as soon as its object is activated.
  lights.SetActive(false);
  return effect;
}

static Ref<GameObject> HeatPrefab(const char* name, const Color& weak, const Color& strong) {
  // The callback takes the colours by reference, and AddHeat passes temporaries, so it relies on
  // being run before Prefab returns. It must not be stored for later.
  return GameObject::Prefab(name, [&](GameObject& object) {
    ParticleBursts::AddPlume(object, {10, 0.8f, 1, 0.5f, weak, true});
    object.AddComponent<GradientParticleColour>()->Gradient.ColorKeys = {{weak, 0}, {strong, 1}};
  });
}
/// Shows a value of the server from -1 to 1 as cold or heat.
static void AddHeat(GameObject& model, const Ref<Renderer>& look) {
  model.Child("Heat", [&](GameObject& heat) {
    heat.GetTransform()->SetLocalPosition({0, 1.6f, 1});
    Ref<ValueFanOut> value = heat.AddComponent<ValueFanOut>();
    value->FadeRenderer = look;
    heat.AddComponent<FanOutHolder>()->FanOut = value;
    // The curve runs straight from (-1, -1) to (1, 1) and so leaves a value as it is: -0.4 stays
    // -0.4. It is the place to change how strongly the effect answers to the server. The sign then
    // chooses between the two prefabs below.
    heat.AddComponent<CurveHolder>()->Curve = AnimationCurve::Linear(-1, -1, 1, 1);
    Ref<SignedGradientEffect> effect = heat.AddComponent<SignedGradientEffect>();
    effect->PositivePrefab = HeatPrefab("VehicleHeat", {0.6f, 0.3f, 0.2f}, {1, 0.5f, 0.1f});
    effect->NegativePrefab = HeatPrefab("VehicleCold", {0.8f, 0.9f, 1}, {0.4f, 0.7f, 1});
    effect->EffectParent = heat.GetTransform();
  });
}

void VehicleLooks::AddHull(GameObject& model, const Ref<Mesh>& shape) {
  model.AddComponent<HullPartMarker>();
  Ref<Renderer> look = AddLook(model, VehiclePartRenderers::HullPath, shape,
                               {NewMaterial("HullPaint"), WithLinks(NewMaterial("Tracks")), SideMaterial(),
                                NewMaterial("HullFade"), NewMaterial("Fan")});
  AddCover(model, shape);
  AddHeat(model, look);
  Ref<TextureStepScroller> fan = model.AddComponent<TextureStepScroller>();
  // Index 4 is "Fan", the last entry in the list of materials above. A material inserted before it
  // moves the index, and the scroller would then shift the texture of another part.
  fan->MaterialIndex = 4;
  fan->SetEnabled(false);  // enabled once the vehicle can drive
  // The burnt tracks go through WithLinks as well, because their mesh still expects the texture
  // with links on one side and white on the other.
  model.AddComponent<AlternateMaterials>()->Materials = {Burnt("Wreck"), WithLinks(Burnt("WreckTracks"))};
  // The flags come from one shared table: entry 2 is the hull effect, 1 the burst, 0 the turret
  // effect, 3 and 4 the shot. Code that sets the parameters has to use the same entries, so a
  // change of their order has to be made on both sides.
  auto effect =
      AddFadeEffect<AttachedPrefabFadeEffect>(model, "HullEffect", AnimatorParamNames[2], look, {0.5f, 0.75f, 1});
  effect->AttachedPrefab = JetPrefab();
  effect->MountRoot = AddPlaces(*effect->GetGameObject(), Vector3::Down,
                                {{-0.8f, 0.4f, 1.5f}, {0.8f, 0.4f, 1.5f}, {-0.8f, 0.4f, -1.5f}, {0.8f, 0.4f, -1.5f}});
  // Keeps the jets in place while the effect ends.
  model.AddComponent<ReparentList>()->Transforms = {effect->MountRoot};

  // The burst is put together by hand because it has no lamp, unlike what AddFadeEffect makes. It
  // uses the renderer of the hull too, so it and the hull effect can both act on the same
  // materials.
  Ref<GameObject> object = model.Child("Burst");
  object->AddComponent<Animator>()->Controller = SwitchedClips<AttachedBurstEffect>(AnimatorParamNames[1]);
  Ref<AttachedBurstEffect> burst = object->AddComponent<AttachedBurstEffect>();
  burst->AttachedPrefab = SparksPrefab();
  burst->MountRoot = AddPlaces(*object, Vector3::Up, {{-1, 1.2f, 1.2f}, {1, 1.2f, -0.8f}});
  burst->Sounds = AddSounds(*object);
  burst->SwapExtraColor = true;
  burst->ActiveExtraColor = Color(0, 0.2f, 0.04f);
  burst->Renderer = look;
}

// The turret has neither tracks nor a fan, so its list is shorter than that of the hull and the
// same index means another material: SideColour is 1 here and 2 there.
void VehicleLooks::AddTurret(GameObject& view, const Ref<Mesh>& shape) {
  view.AddComponent<TurretPartMarker>();
  Ref<Renderer> look = AddLook(view, VehiclePartRenderers::TurretPath, shape,
                               {NewMaterial("TurretPaint"), SideMaterial(), NewMaterial("TurretFade")});
  // A bind pose leads from the mesh to the bone, so its inverse applied to the origin gives the
  // position of the bone. A pose that shifts by (0, -2, -1) puts the barrel at (0, 2, 1). Rotation
  // and scale are not taken over. The barrels share the name that BarrelMotion defines, and there
  // is one for each bind pose.
  for (const Matrix4x4& place : shape->Bindposes()) {
    look->GetGameObject()->Child(std::string(BarrelMotion::BoneName), [&](GameObject& barrel) {
      barrel.GetTransform()->SetLocalPosition(place.Inverse().MultiplyPoint3x4({}));
    });
  }
  AddCover(view, shape);
  auto effect = AddFadeEffect<MaterialFadeEffect>(view, "TurretEffect", AnimatorParamNames[0], look, {1, 0.4f, 0.2f});
  effect->ActiveExtraColor = Color(0.25f, 0, 0);
}

void VehicleLooks::AddCamouflage(GameObject& paint) {
  // The component must exist already, as it is used without a check. Only its fields are filled in
  // here; they reach a material when VehiclePaintUtil::ApplyPaint copies them.
  VehiclePaint& look = *paint.GetComponent<VehiclePaint>();
  look.IntValue = 1;  // repeats the pattern
  look.Float = 1;
  look.PatternTexture = DrawnTexture(64, 64, [](float x, float y) {
    const float u = x * 2 * Mathf::Pi, v = y * 2 * Mathf::Pi;  // seamless at its edges
    // The sum of two sines lies between -2 and 2, and the thresholds cut it into three zones. At x
    // = 0.25, y = 0 it is about 1.6 and gives the brown patch; at x = 0.75, y = 0 it is about -1.6
    // and gives the green one. Both angles enter as whole multiples, so opposite edges agree; a
    // factor such as 1.5 on u or v inside a sine would show a seam.
    const float wave = std::sin(u + 1.5f * std::sin(2 * v)) + std::sin(2 * v + 1.2f * std::sin(u + 1));
    return wave > 0.75f ? Color(0.55f, 0.5f, 0.45f) : wave < -0.6f ? Color(0.62f, 0.72f, 0.6f) : Color::White;
  });
}
void VehicleLooks::AddAppearEffect(GameObject& model) {
  model.AddComponent<AppearEffect>()->Prefab =
      GameObject::Prefab("VehicleAppears", [](GameObject& effect) {
        // Returns the function that a state runs with its time t. The inner lambda copies both
        // limits, because it outlives this call. The light is strongest at progress 0, with an
        // alpha of 0.5, and gone at 1: for glow(0, 1), t = 0.25 gives 0.375.
        const auto glow = [](float from, float to) {
          return [=](GameObject& object, float t) {
            const Ref<Material> light = object.GetComponentInChildren<MeshRenderer>()->Material();
            const float progress = Mathf::Lerp(from, to, t);
            light->SetFloat(AppearEffect::ProgressName, progress);
            light->SetColor("_Color", {0.6f, 0.85f, 1, 0.5f * (1 - progress)});
          };
        };
        Controller& clips = effect.AddComponent<Animator>()->Controller;
        clips.State(AppearEffect::HiddenStateName);
        // There is no state to follow, so after 0.8 seconds the model stays at progress 1, where
        // the glow is invisible. Hiding runs the same way backwards in half the time and then
        // returns to the hidden state.
        clips.State(AppearEffect::ShowStateName, 0.8f).Write(glow(0, 1));
        clips.State(AppearEffect::HideStateName, 0.4f).Write(glow(1, 0)).Then(AppearEffect::HiddenStateName);
        effect.Child("Glow", [](GameObject& body) {
          body.AddComponent<AppearEffectBody>();
          const Ref<Mesh> ring =  // a ring of light that fades upwards
              RingMesh(Vector3::Up, {0, -0.18f, 0.9f}, {0, 0.6f, 0.9f}, Color::White, {1, 1, 1, 0});
          body.AddComponent<MeshFilter>()->SetSharedMesh(ring);
          body.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(AppearingShader)));
        });
      })->GetComponent<Animator>();
}
void VehicleLooks::AddFrost(GameObject& model) {
  Ref<StagedMaterialEffect> frost = model.AddComponent<StagedMaterialEffect>();
  // Two shaders are needed because the change and the lasting state look different.
  // DefineFrostShader gives both the same properties, so values written during the transition
  // still have their place afterwards.
  frost->TransitionShader = Shader::Find(FreezingShader);
  frost->OnShader = Shader::Find(FrozenShader);
  frost->Textures = {New<Texture2D>(16, 16)};
  frost->FadeInCurve = frost->FadeOutCurve = AnimationCurve::Linear(0, 0, 1, 1);
  // The name serves both the child and its sound, so the two sounds need different names. The
  // player gets its source from the same child, which keeps them independent of each other.
  auto addSound = [&](const char* name) {
    Ref<SoundPlayer> player = model.Child(name)->AddComponent<SoundPlayer>();
    player->Source = AddSound(*player->GetGameObject(), {name, 1.3f, GameMixers::Get().BattleSounds});
    return player;
  };
  frost->FadeInSound = addSound("Freezing");
  frost->FadeOutSound = addSound("Thawing");
}
void VehicleLooks::CycleColours(GameObject& paint) {
  // AddColourChange calls this itself, so a paint that goes through there needs no call of its
  // own.
  Ref<HueCycleMaterials> cycle = paint.AddComponent<HueCycleMaterials>();
  cycle->Speed = 0.05f;
  cycle->Saturation = 0.5f;
  cycle->Value = 0.85f;
}
void VehicleLooks::AddColourChange(GameObject& hull) {
  // The search includes inactive children, and its result is used without a check, so a
  // VehiclePaint has to be below the hull before this is called.
  const Ref<GameObject> paint = hull.GetComponentInChildren<VehiclePaint>(true)->GetGameObject();
  // Has to come before the light is made, which looks up the HueCycleMaterials added here.
  CycleColours(*paint);
  Ref<Material> glass = NewMaterial("SternLight");
  // The holder and the box of the light share this one material, so a colour set through the
  // holder shows on the light at once.
  hull.AddComponent<MaterialHolder>()->Material = glass;
  hull.AddComponent<EntityObjectHolder>()->GameObject = hull.Child("SternLight", [&](GameObject& light) {
    light.GetTransform()->SetLocalPosition({0, 1.02f, -2.45f});
    light.AddComponent<EntityBehaviour>();
    DecalPrefabs::AddBoxLook(light, {1.6f, 0.12f, 0.04f}, DecalPrefabs::Stone)->SetSharedMaterial(glass);
    light.AddComponent<HueCycleHolder>()->Cycle = paint->GetComponent<HueCycleMaterials>();
  });
}
void VehicleLooks::AddAerial(GameObject& hull) {
  hull.AddComponent<AttachedObjectPrefab>()->Prefab =
      GameObject::Prefab("Aerial", [](GameObject& aerial) {
        aerial.GetTransform()->SetLocalPosition({1.2f, 2.4f, -2.2f});
        const Ref<Material> metal = NewMaterial("Aerial");  // a material of its own, so that it fades with the vehicle
        metal->SetColor(Color::Gray);
        DecalPrefabs::AddBoxLook(aerial, {0.03f, 1.6f, 0.03f}, DecalPrefabs::Stone)->SetSharedMaterial(metal);
        // Only the pennant is in the list, so the switch leaves the pole alone. Both use the same
        // metal and therefore fade together.
        aerial.AddComponent<QualityObjectSwitch>()->Objects = {aerial.Child("Pennant", [&](GameObject& pennant) {
          pennant.GetTransform()->SetLocalPosition({0, 0.7f, -0.2f});
          DecalPrefabs::AddBoxLook(pennant, {0.01f, 0.2f, 0.4f}, DecalPrefabs::Stone)->SetSharedMaterial(metal);
        })};
      })->GetTransform();
}

/// A star with five points in the XY plane. Its faces rise towards the middle.
static Ref<Mesh> StarMesh(float radius, float thickness) {
  constexpr int corners = 10;
  const auto rim = [=](int corner) {
    const float angle = static_cast<float>(corner) * Mathf::Pi * 2 / corners;
    // Even corners are the points and odd ones the notches between them, 36 degrees apart. With a
    // radius of 0.38, corner 0 is the tip at (0, 0.38) and corner 1 lies 0.16 from the middle.
    // Corner 10 falls on corner 0 again, so the last face closes the outline without a special
    // case.
    const float reach = corner % 2 == 0 ? radius : radius * 0.42f;
    return Vector3{std::sin(angle) * reach, std::cos(angle) * reach, 0};
  };
  std::vector<Vector3> vertices;  // each face has its own, so that it is flat
  for (int corner = 0; corner < corners; ++corner) {
    vertices.insert(vertices.end(), {{0, 0, thickness / 2}, rim(corner + 1), rim(corner)});
    // The back takes the two corners of the rim in the opposite order, so that it faces away from
    // the front. Ten corners with two faces of three vertices make 60 vertices.
    vertices.insert(vertices.end(), {{0, 0, -thickness / 2}, rim(corner), rim(corner + 1)});
  }
  // The size is read before the vertices are moved into the mesh. As no vertex is shared, the
  // indices simply count from 0 to 59.
  std::vector<int> triangles(vertices.size());
  std::iota(triangles.begin(), triangles.end(), 0);
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(std::move(vertices));
  mesh->SetTriangles(std::move(triangles));
  // Normals are worked out from the vertices and triangles, so both have to be set first.
  mesh->RecalculateNormals();
  return mesh;
}

namespace {

/// Puts its object on the rear of the roof, so low that players who turn their turret back look over it.
class StandsOnRoof : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override {
    // This waits until the star is enabled, because the prefab has no vehicle above it yet. It
    // needs a parent with a MountPointMarker below it, which may be inactive. A mount point at (0,
    // 2, 0) puts the star at (-1.2, 2.3, -2.2).
    const auto roof = GetTransform()->Parent()->GetComponentInChildren<MountPointMarker>(true);
    GetTransform()->SetLocalPosition(roof->GetTransform()->LocalPosition() + Vector3(-1.2f, 0.3f, -2.2f));
  }
};

}  // namespace

Ref<GameObject> VehicleLooks::Star() {
  return GameObject::Prefab("LeaderStar", [](GameObject& star) {
    star.AddComponent<StandsOnRoof>();
    star.AddComponent<MeshFilter>()->SetSharedMesh(StarMesh(0.38f, 0.2f));
    const Ref<Material> gold = NewMaterial("Gold");
    gold->SetColor(UiSurface::Main);
    star.AddComponent<MeshRenderer>()->SetSharedMaterial(gold);
  });
}

void VehicleLooks::AddVanishing(GameObject& hull) {
  hull.AddComponent<FadeShaderSetting>()->FadeShader = Shader::Find(VanishingShader);
}
void VehicleLooks::AddSweep(GameObject& hull) {
  const Ref<SweepShaders> shaders = hull.AddComponent<SweepShaders>();
  // The three sides share one shader, so the sweep has the same look for the player's own vehicle,
  // allies and enemies.
  shaders->Own = shaders->Ally = shaders->Enemy = Shader::Find(SweptShader);
}
void VehicleLooks::AddBreechSound(GameObject& turret, const Ref<Transform>& place) {
  turret.AddComponent<PartSoundPoints>()->Prefab = GameObject::Prefab(
      "BreechSound", [](GameObject& sound) { AddSound(sound, {"Breech", 0.5f, GameMixers::Get().BattleSounds}); });
  // The list has a single place, which the caller chooses, so the sound belongs to one spot of the
  // turret.
  turret.AddComponent<SoundPointList>()->Points = {place};
  turret.AddComponent<SoundIndex>();
}
void VehicleLooks::AddTurretPaint(GameObject& model) {
  Ref<GameObject> paint = model.Child("Paint");
  paint->AddComponent<VehiclePaint>();
  // The marker has to be on the same object as the VehiclePaint, where ApplyPaintToParts looks for
  // it to give the turret the paint of the hull. The turret's own component is still needed,
  // because that function reaches the marker through it.
  paint->AddComponent<SharedPaintMarker>();
  model.AddComponent<AlternateMaterials>()->Materials = {Burnt("TurretWreck")};
}

void VehicleLooks::AddShotAnimation(GameObject& turret) {
  constexpr float recoil = 0.4f;  // seconds
  // The trigger starts "Recoil", which moves the value from 0.4 to 0 and returns to "Ready", where
  // it is held at 0. At normal speed it is 0.3 after 0.1 seconds; a speed of 2 halves the whole
  // time. The 0.4 that is written is the start value and only happens to equal the duration.
  Controller& clips = turret.AddComponent<Animator>()->Controller;
  turret.AddComponent<BarrelMotion>();
  clips.State("Ready").Write(&BarrelMotion::Recoil, 0, 0);
  clips.State("Recoil", recoil)
      .On(AnimatorParamNames[3])
      .SpeedBy(AnimatorParamNames[4])
      .Write(&BarrelMotion::Recoil, 0.4f, 0)
      .Then("Ready");
  Ref<ClipFitDriver> driver = turret.AddComponent<ClipFitDriver>();
  // The clip takes its length from the same constant as the state above, so the driver calculates
  // with the time that the state really lasts.
  driver->Clip = New<AnimationClip>("Recoil", recoil);
  driver->AllowSlowDown = false;
}

}  // namespace game
