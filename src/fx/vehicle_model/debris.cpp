/*
 * Replaces the hull of a destroyed vehicle with flying pieces that fade out. The system prepares a
 * hidden clone of the template when the vehicle's parts are shown, or marks the vehicle as one
 * without debris. Destruction launches the clone with the hull's materials and velocities and
 * switches the hull's renderer off. From then on the enabled DebrisBurst fades the pieces by
 * itself and hides them when their time is over. When the vehicle returns, the pieces are detached
 * and the hull is shown again.
 */
#include "fx/vehicle_model/debris.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(DebrisBurst);
REGISTER(DebrisShaderComponent);
REGISTER(DebrisPushComponent);

/// Returns the name of a material without the suffixes of copies. Pieces and vehicles have the same names for a
/// material.
static std::string MaterialKey(const Ref<Material>& material) {
  std::string key = material->Name();
  for (std::string_view fragment : {" (own)", " (copy)"}) {
    // Repeats until no fragment is left, since a copy of a copy carries several: "steel (own)
    // (copy) (copy)" becomes "steel".
    for (std::size_t at; (at = key.find(fragment)) != std::string::npos;) key.erase(at, fragment.size());
  }
  return key;
}

// The enabled state follows the visibility, so Update counts down only while pieces are shown, and
// LaunchLate can tell from it that a burst is running. Hiding also detaches the clone, so it does
// not stay below the vehicle's object between launches.
void DebrisBurst::SetShown(bool value) {
  if (Clone) Clone->SetActive(value);
  if (!value) Detach();
  SetEnabled(value);
}
void DebrisBurst::Detach() {
  if (Clone) Clone->GetTransform()->SetParent({});
}

void DebrisBurst::Prepare() {
  Clone = Instantiate(Template);
  PhysicsUtil::SetLayerRecursively(Clone, ObjectLayers::Debris);
  pieces.clear();
  looks.clear();
  materialsByKey.clear();
  for (const Ref<Rigidbody>& body : Clone->GetComponentsInChildren<Rigidbody>()) {
    // The poses in the template are kept because the physics moves the pieces away from them.
    // Launch needs them to put the pieces together again.
    pieces.push_back({body, body->GetTransform()->LocalPosition(), body->GetTransform()->LocalRotation()});
  }
  // The key stays empty here. BuildMaterialMap fills it at the first launch.
  for (const Ref<Renderer>& renderer : Clone->GetComponentsInChildren<Renderer>()) looks.push_back({renderer, {}});
  Hide();
  Prepared = true;
}

void DebrisBurst::Launch(const Ref<GameObject>& parent, const Ref<Rigidbody>& velocities, const Ref<Renderer>& source,
                         const Ref<Shader>& shader, float push) {
  // Covers a launch without an earlier Prepare, and a clone that no longer exists.
  if (!Prepared || !Clone) Prepare();
  velocitySource = velocities;
  Transform& place = *Clone->GetTransform();
  place.SetParent(parent->GetTransform());
  place.SetPose(GetTransform()->Position(), GetTransform()->Rotation());
  ApplyMaterials(source, shader);
  // After an earlier launch the pieces still lie where they fell, so they are put back before they
  // become visible.
  for (const Piece& piece : pieces) {
    piece.Body->GetTransform()->SetLocalPosition(piece.LocalPosition);
    piece.Body->GetTransform()->SetLocalRotation(piece.LocalRotation);
  }
  Show();
  ThrowPieces(push);
  launchTime = Time::TimeSinceLevelLoad();
}

// Gives each piece its own copy of the vehicle's material with the same key, or of the vehicle's
// first material if no key matches. Changing the shader and fading then affect the copies and
// leave the vehicle's materials alone.
void DebrisBurst::ApplyMaterials(const Ref<Renderer>& source, const Ref<Shader>& shader) {
  fadeMaterials.clear();
  // A fade lies between 0 and 1, so -1 equals none of them and the next UpdateFade is sure to
  // write its value.
  lastFade = -1;  // the new materials are not faded yet
  const std::vector<Ref<Material>> sources = source->SharedMaterials();
  BuildMaterialMap(sources);
  for (const PieceLook& look : looks) {
    auto found = materialsByKey.find(look.MaterialKey);
    Ref<Material> copy = New<Material>(found != materialsByKey.end() ? found->second : At(sources, 0));
    if (shader) copy->SetShader(shader);
    look.Renderer->SetMaterial(copy);
    fadeMaterials.push_back(copy);
  }
}
void DebrisBurst::BuildMaterialMap(const std::vector<Ref<Material>>& sources) {
  // Built once after each Prepare. The keys must be read while the pieces still have the
  // template's materials, because ApplyMaterials replaces these right afterwards.
  if (!materialsByKey.empty()) return;
  // If two materials have the same key, emplace keeps the first.
  for (const Ref<Material>& material : sources) materialsByKey.emplace(MaterialKey(material), material);
  for (PieceLook& look : looks) look.MaterialKey = MaterialKey(look.Renderer->SharedMaterial());
}

void DebrisBurst::ThrowPieces(float push) {
  for (const Piece& piece : pieces) {
    Rigidbody& body = *piece.Body;
    // The physics must be in control of the body for the velocities below to count.
    body.IsKinematic = false;
    body.SetVelocity(velocitySource->Velocity());
    body.SetAngularVelocity(velocitySource->AngularVelocity());
    body.GetGameObject()->SetActive(true);
    // Drawn for each piece: with a push of 20, about 7 of 10 pieces may be driven out of an
    // overlap at 20 m/s and the rest at 1 m/s. With a push of 1 the draw makes no difference.
    body.MaxDepenetrationVelocity = Random::Value() < StrongPushChance ? push : 1;
  }
}

// The fade stays 1 until the last FadeDuration seconds and then falls evenly to 0. For a launch at
// 10 s the end is 16 s: the fade is 1 until 14 s, 0.5 at 15 s and 0 at 16 s, when the result
// becomes false.
bool DebrisBurst::UpdateFade() {
  const float now = Time::TimeSinceLevelLoad(), end = launchTime + DefaultLifetime;
  const float fade = 1 - Mathf::Clamp01((now - (end - FadeDuration)) / FadeDuration);
  // Spares the materials a write on each frame of the long phase in which the fade stays 1.
  if (fade != lastFade) {
    lastFade = fade;
    for (const Ref<Material>& material : fadeMaterials) VehiclePaintUtil::SetEffectFloat(material, fade);
  }
  return now < end;
}

namespace {

/// On vehicles without debris, because of the graphics quality.
struct NoDebrisMarker : PlainComponent {};

struct WreckPaintedEvent : EcsEvent {};

class DebrisBurstSystem : public EntityLookup {
 public:
  // Quality levels with a lower index, 0 and 1, get no debris.
  static constexpr int LowestQuality = 2;
  static constexpr float StrongPush = 20, GentlePush = 1;  // m/s

  struct GateNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<DebrisBurst> Debris;
  };
  struct LaunchNode : Node {
    Has<DestroyedComponent> IsDestroyed;
    Has<DebrisShaderComponent> Look;
    Has<SceneObjectComponent> Scene;
    Has<RigidbodyComponent> Body;
    Has<DebrisPushComponent> Push;
    Lacks<NoDebrisMarker> IsAllowed;
  };
  struct DebrisNode : Node {
    Has<HullRendererComponent> Hull;
    Has<DebrisBurst> Debris;
  };

  struct PaintedNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<PartPainted> IsPainted;
  };
  using WreckNode = NodeWith<DestroyedComponent>;

  DebrisBurstSystem() {
    On<&DebrisBurstSystem::PrepareIfQualityAllows>();
    OnLate<&DebrisBurstSystem::LaunchDebris>();  // the explosion has pushed the hull by then
    On<&DebrisBurstSystem::AwaitLooks>();
    On<&DebrisBurstSystem::LaunchLate>();
    On<&DebrisBurstSystem::ShowHull>();
  }

  void PrepareIfQualityAllows(ComponentAddedEvent&, GateNode& vehicle) {
    const std::shared_ptr<GameSettings>& settings = *GameSettings::Instance;
    if (!settings || settings->QualityLevelIndex < LowestQuality) {
      // Keeps the vehicle out of LaunchNode. Skipping Prepare alone would not be enough, because
      // DebrisBurst::Launch makes up for it. The hull of such a vehicle stays visible as a wreck.
      vehicle.Entity->AddComponentIfAbsent<NoDebrisMarker>();
    } else {
      vehicle.Debris->Prepare();
    }
  }
  void LaunchDebris(ComponentAddedEvent&, LaunchNode& vehicle, Self<DebrisNode> debris) { Launch(vehicle, *debris); }
  /// For vehicles that appear as a wreck: waits until their look is complete.
  void AwaitLooks(ComponentAddedEvent&, PaintedNode& vehicle, Self<WreckNode>) {
    NewEventOfType<WreckPaintedEvent>().AttachNode(vehicle).ScheduleDelayed(0);
  }
  void LaunchLate(WreckPaintedEvent&, LaunchNode& vehicle, Self<DebrisNode> debris) {
    // LaunchDebris has already thrown the pieces. A second launch would put them back together in
    // mid-flight.
    if (debris->Debris->Enabled()) return;
    constexpr Color cold(0, 0, 1);  // otherwise the pieces would glow as long as they exist
    // Must come before Launch, which copies the hull's materials to the pieces.
    MaterialHelpers::SetColorOnAll(debris->Hull->Renderer, SceneConstants::ColorPropertyName, cold);
    Launch(vehicle, *debris);
  }
  /// Shows the hull of a vehicle that returns. The pieces continue to fade out.
  void ShowHull(ComponentRemovedEvent&, LaunchNode&, Self<DebrisNode> debris) {
    // As children of the vehicle's object, the pieces would be carried along with it. The burst
    // stays enabled, so its Update still ends them.
    debris->Debris->Detach();
    debris->Hull->Renderer->Enabled = true;
  }

 private:
  static void Launch(const LaunchNode& vehicle, const DebrisNode& debris) {
    // A PushSign of 0, the default, counts as strong.
    const float push = vehicle.Push->PushSign >= 0 ? StrongPush : GentlePush;
    debris.Debris->Launch(vehicle.Scene->GameObject, vehicle.Body->Rigidbody, debris.Hull->Renderer,
                          vehicle.Look->Shader, push);
    debris.Hull->Renderer->Enabled = false;
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, DebrisBurstSystem);

}  // namespace game
