/*
 * Builds the effects of vehicles in code and attaches them to body, hull and turret. The helpers
 * at the top each describe a prefab, such as an explosion or a badge, and the public methods store
 * these prefabs in settings components from which effects are later created. Sounds, dust, exhaust
 * and wreck smoke are instead added directly as children of the vehicle. A few small behaviours
 * correct what a prefab cannot know in advance: where the ground is, which way is up, and how far
 * away the camera is.
 */
#include "fx/weapons/effect_prefabs.h"

#include "audio/players/sound_prefabs.h"
#include "audio/vehicle/hit_sounds.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/vehicle_blast.h"
#include "content/pictures/game_sprites.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/fading/curve_effects.h"
#include "fx/fading/wreck_effect.h"
#include "fx/hits/hit_effects.h"
#include "fx/hits/hit_scatter.h"
#include "fx/hits/hit_sign.h"
#include "fx/hits/impact_effects.h"
#include "fx/motion/object_facing.h"
#include "fx/motion/turn_and_wobble.h"
#include "fx/particles/particle_bursts.h"
#include "fx/particles/particle_groups.h"
#include "fx/persistent_effect.h"
#include "fx/quality_effects.h"
#include "fx/ring_mesh.h"
#include "fx/timed_objects.h"
#include "fx/vehicle_model/badge_effects.h"
#include "fx/vehicle_model/hub/effect_hub.h"
#include "fx/weapons/ejected_pieces.h"
#include "fx/weapons/muzzle_effects.h"
#include "fx/weapons/tracers.h"
#include "model/vehicle/vehicle_heights.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/physics/rigidbody.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "render/decals/decal_prefabs.h"
#include "services/math/game_layers.h"
#include "ui/looks/number_pictures.h"
#include "ui/looks/ui_surface.h"

namespace game {

namespace {

// The queues set the order of drawing: marks on the ground at 2500 come before smoke at 3100, and
// the shock wave at 3150 is drawn over both.
const std::string GroundMarkShader = Shader::Define(
    {.Name = "GroundMark", .Queue = 2500, .Properties = {{"_Color", PropertyKind::Color, Color(0.05f, 0.05f, 0.05f)}}});

const std::string SmokeShader = Shader::Define({.Name = "Smoke", .Queue = 3100});
const std::string ShellShader =
    Shader::Define({.Name = "ShellCase", .Properties = {{"_Color", PropertyKind::Color, Color::Gray}}});

const std::string ShockWaveShader = Shader::Define(
    {.Name = "ShockWave",
     .Queue = 3150,
     .Tags = {{"Blend", "Added"}},
     .Properties = {{"_Color", PropertyKind::Color, Color(1, 0.75f, 0.45f)}, {"Strength", PropertyKind::Float}}});

Ref<GameObject> MuzzleFlash() {
  return GameObject::Prefab("MuzzleFlash", [](GameObject& flash) {
    ParticleBursts::AddJet(flash, {12, 0.15f, 8, 0.7f, {1, 0.75f, 0.35f}, true});
    flash.AddComponent<Light>()->Color = {1, 0.8f, 0.5f};
    auto glow = flash.AddComponent<LightIntensityCurve>();
    // The light starts at 4, is at 2 after 0.1 seconds and is out after 0.2, because the curve
    // runs from 1 to 0 over the duration and is multiplied.
    glow->Curve = AnimationCurve::Linear(0, 1, 1, 0);
    glow->Duration = 0.2f;
    glow->IntensityMultiplier = 4;
  });
}
Ref<GameObject> Tracer() {
  return GameObject::Prefab("Tracer", [](GameObject& tracer) {
    Ref<ParticleSystem> particles = tracer.AddComponent<ParticleSystem>();
    // In world space, shots that are already flying keep their course when the turret turns.
    particles->Main.SimulationSpace = SimulationSpace::World;
    particles->Main.StartSpeed = 300;
    particles->Main.StartSize = 0.15f;
    particles->Main.StartColor.Color = {1, 0.9f, 0.6f};
    Ref<ParticleSystemRenderer> streak = tracer.AddComponent<ParticleSystemRenderer>();
    streak->RenderMode = 1;
    // Stretches a particle of size 0.15 into a streak about 6 m long.
    streak->LengthScale = 40;
    streak->SetSharedMaterial(New<Material>(Shader::Find(SmokeShader)));
  });
}
Ref<GameObject> Stone(const char* name, const Vector3& size) {
  return GameObject::Prefab(name, [&](GameObject& stone) {
    stone.AddComponent<TimedSelfDestroy>()->Delay = 8;
    // The look is a tilted child, so the stone's own rotation stays free for the object that
    // scatters it.
    stone.Child("Look", [&](GameObject& look) {
      look.GetTransform()->SetLocalRotation(Quaternion::Euler(25, 0, 15));
      DecalPrefabs::AddBoxLook(look, size, DecalPrefabs::Stone);
    });
  });
}

/// Scatters stones on the ground below a hit.
class StonesAtHit : public Behaviour {
 public:
  FIELDS(Behaviour)
  // Delayed, because the object gets its position after the activation.
  void OnEnable() override { InvokeAfter(0, &StonesAtHit::Scatter); }

 private:
  void Scatter() {
    // The ray starts 0.3 m above the hit, because a start exactly on the ground could miss it. It
    // is 1.8 m long in total, so a hit more than 1.5 m above the ground scatters no stones.
    constexpr float above = 0.3f, below = 1.5f;  // metres
    const Ray down{GetTransform()->Position() + Vector3::Up * above, Vector3::Down};
    RaycastHit ground;
    if (Physics::Raycast(down.Origin, down.Direction, ground, above + below, LayerMasks::Surfaces))
      GetComponent<HitScatter>()->SpawnAt(ground);
  }
};

Ref<GameObject> HitSparks() {
  return GameObject::Prefab("HitSparks", [](GameObject& sparks) {
    ParticleBursts::Add(sparks, {20, 0.5f, 8, 0.16f, {1, 0.7f, 0.3f}, true});
    sparks.Child("Stones", [](GameObject& stones) {
      // The stones have their own child, so low quality can hide them without hiding the sparks.
      stones.AddComponent<QualityLevelObject>()->HideAtOrBelow = 1;
      // StonesAtHit looks for HitScatter on its own object only when Scatter runs, so both must
      // stay on this child.
      stones.AddComponent<StonesAtHit>();
      Ref<HitScatter> scatter = stones.AddComponent<HitScatter>();
      scatter->Prefabs = {Stone("Stone", {0.16f, 0.1f, 0.13f}), Stone("Splinter", {0.05f, 0.05f, 0.25f})};
      scatter->SetCount(3);
      scatter->SetSizeRange({0.6f, 1.3f, 0.6f, 1.3f});
      scatter->RandomYawPercent = 100;
    });
  });
}
Ref<GameObject> HitDust() {
  return GameObject::Prefab(
      "HitDust", [](GameObject& dust) { ParticleBursts::Add(dust, {10, 1, 1.5f, 0.8f, {0.55f, 0.5f, 0.4f, 0.5f}}); });
}
Ref<GameObject> Shell() {
  return GameObject::Prefab("ShellCase", [](GameObject& shell) {
    Ref<Material> brass = New<Material>(Shader::Find(ShellShader));
    brass->SetColor({0.75f, 0.55f, 0.2f});
    // The box is first made with the stone look, and then its material is replaced with brass.
    DecalPrefabs::AddBoxLook(shell, {0.08f, 0.08f, 0.3f}, DecalPrefabs::Stone)->SetSharedMaterial(brass);
    shell.AddComponent<Rigidbody>()->SetMass(2);
    // The collider is slightly larger than the visible box of 0.08 by 0.08 by 0.3.
    shell.AddComponent<BoxCollider>()->Size = {0.1f, 0.1f, 0.4f};
    shell.AddComponent<EjectedPiece>()->ReleaseDelay = 3;
  });
}
/// Adds a ring that expands over the ground and fades out.
void AddShockWave(GameObject& explosion) {
  constexpr float duration = 0.5f, radius = 9;
  explosion.Child("ShockWave", [](GameObject& wave) {
    // Raised a little, so that the ring is not hidden by the ground.
    wave.GetTransform()->SetLocalPosition({0, 0.3f, 0});
    wave.AddComponent<MeshFilter>()->SetSharedMesh(
        RingMesh(Vector3::Up, Vector3::Forward * 0.6f, Vector3::Forward, {1, 1, 1, 0}, {1, 1, 1, 0.35f}));
    wave.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(ShockWaveShader)));
    const auto growth = wave.AddComponent<ScaleCurve>();
    // The ring's outer edge is at 1 before scaling, so `radius` is its final size in metres: it
    // grows from 0.2 * 9 = 1.8 m to 9 m in half a second. The fading below uses the same duration,
    // so the ring is gone when it is largest.
    growth->Curve = AnimationCurve::Linear(0, 0.2f, 1, 1);
    growth->Duration = duration;
    growth->Scale = radius;
    const auto fading = wave.AddComponent<MaterialFloatCurve>();
    fading->Curve = AnimationCurve::Linear(0, 1, 1, 0);
    fading->Duration = duration;
  });
}

/// Turns its object upright, because the explosion of a vehicle on its roof would point into the ground.
class BurstsUpwards : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override { GetTransform()->SetRotation(Quaternion::Identity); }
};

Ref<GameObject> Explosion() {
  return GameObject::Prefab("VehicleExplosion", [](GameObject& explosion) {
    // Sets the rotation to identity and therefore comes before RandomTurn, whose turn it would
    // otherwise erase.
    explosion.AddComponent<BurstsUpwards>();
    explosion.AddComponent<RandomTurn>();
    AddShockWave(explosion);
    explosion.Child("Glow", [](GameObject& place) {
      place.GetTransform()->SetLocalPosition({0, 4, 0});
      const Ref<Light> light = place.AddComponent<Light>();
      light->Color = {1, 0.6f, 0.25f};
      light->Range = 25;
      // The glow lasts longer than the shock wave and fades from 5 to 0 within 0.8 seconds.
      const auto glow = place.AddComponent<ShadowedLightIntensityCurve>();
      glow->Curve = AnimationCurve::EaseInOut(0, 1, 1, 0);
      glow->Duration = 0.8f;
      glow->IntensityMultiplier = 5;
    });
    // Three layers make up the blast: slow dark smoke that lasts longest, large flames that are
    // short, and small fast sparks. They share one position and the swelling below.
    for (const ParticleBursts::Look& look : {ParticleBursts::Look{20, 2.5f, 2, 2.2f, {0.15f, 0.14f, 0.13f, 0.6f}},
                                             {16, 0.6f, 5, 2.6f, {1, 0.5f, 0.12f}, true},
                                             {24, 1, 14, 0.2f, {1, 0.8f, 0.4f}, true}}) {
      explosion.Child("Fire", [&](GameObject& fire) {
        fire.GetTransform()->SetLocalPosition({0, 2, 0});  // on the roof, not inside the hull
        ParticleBursts::Add(fire, look);
        Ref<ScaleCurve> swelling = fire.AddComponent<ScaleCurve>();
        // Each layer grows from 0.6 to 1.3 times its size in 0.4 seconds, fast at first sight but
        // with a soft start and end.
        swelling->Curve = AnimationCurve::EaseInOut(0, 0.6f, 1, 1.3f);
        swelling->Duration = 0.4f;
      });
    }
  });
}
/// Returns an irregular patch that is transparent at its edge.
Ref<Mesh> ScorchMesh() {
  constexpr int corners = 24;
  // Lifted slightly, because a patch exactly in the plane of the ground would flicker.
  constexpr float height = 0.05f;  // metres above the ground
  // Vertex 0 is the centre with alpha 0.85. The corners added in the loop have alpha 0, so the
  // patch fades out towards its edge.
  std::vector<Vector3> places{{0, height, 0}};
  std::vector<Color> colors{{1, 1, 1, 0.85f}};
  std::vector<int> triangles;
  for (int i = 0; i < corners; ++i) {
    // The sine makes the outline irregular but identical in each build: the radius stays between
    // 2.9 and 3.9 m.
    const float radius = 3.4f + 0.5f * std::sin(5.0f * i);
    places.push_back(Quaternion::Euler(0, 360.0f * i / corners, 0) * Vector3(0, height, radius));
    colors.push_back({1, 1, 1, 0});
    // One triangle of a fan around the centre. The modulo closes the circle: for the last corner,
    // i = 23, the indices are 0, 24 and 1.
    triangles.insert(triangles.end(), {0, 1 + i, 1 + (i + 1) % corners});
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(places);
  mesh->SetColors(colors);
  mesh->SetTriangles(triangles);
  return mesh;
}
/// Moves its object to the ground, because a vehicle can be destroyed in the air or on its roof.
class LiesOnGround : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override {
    // The ray starts half a metre higher, so that an object lying on the ground still finds it. If
    // there is no surface within 30 m below, the object stays where it is.
    constexpr float above = 0.5f, below = 30;  // metres
    const Vector3 start = GetTransform()->Position() + Vector3::Up * above;
    RaycastHit ground;
    if (Physics::Raycast(start, Vector3::Down, ground, above + below, LayerMasks::Surfaces))
      GetTransform()->SetPose(ground.Point, Quaternion::FromToRotation(Vector3::Up, ground.Normal));
  }
};
Ref<GameObject> Scorch() {
  return GameObject::Prefab("Scorch", [](GameObject& scorch) {
    // Sets the whole pose, including the slope of the ground, so it has to come before RandomTurn,
    // as in Explosion.
    scorch.AddComponent<LiesOnGround>();
    scorch.AddComponent<RandomTurn>();
    scorch.AddComponent<MeshFilter>()->SetSharedMesh(ScorchMesh());
    scorch.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(GroundMarkShader)));
  });
}

/// Adds dust around the vehicle's tracks.
Ref<GameObject> AddBlastDust(GameObject& hull) {
  return hull.Child("BlastDust", [](GameObject& dust) {
    // The dust is part of the hull and is reused: it waits inactive, and DelayedDeactivate
    // switches it off again 2 seconds after it was switched on.
    dust.SetActive(false);
    dust.AddComponent<DelayedDeactivate>()->Delay = 2;
    constexpr int jets = 12;
    for (int i = 0; i < jets; ++i) {
      dust.Child("Jet", [&](GameObject& jet) {
        // Spreads the jets evenly, 30 degrees apart, and tilts them 10 degrees upwards.
        jet.GetTransform()->SetLocalRotation(Quaternion::Euler(-10, 360.0f * i / jets, 0));
        // Uses the rotation set in the line above, so the order matters. The jet with i = 3 is
        // turned by 90 degrees and starts about 1.9 m to the right and 0.6 m up, blowing away from
        // the vehicle.
        jet.GetTransform()->SetLocalPosition(jet.GetTransform()->LocalRotation() * Vector3(0, 0.3f, 2));
        ParticleBursts::AddJet(jet, {4, 1.2f, 8, 1.2f, {0.6f, 0.55f, 0.45f, 0.5f}});
      });
    }
  });
}

/// Keeps its object above the names of vehicles, and on the right of the player's own vehicle. Names have a constant
/// size on the screen, so the height depends on the distance.
class StandsAboveNames : public Behaviour {
 public:
  FIELDS(Behaviour)
  void OnEnable() override {
    // Decided once on activation, so the object must already be below its vehicle. Without a
    // vehicle or entity it counts as another player's.
    const auto vehicle = GetComponentInParent<EntityBehaviour>();
    isOwn = vehicle && vehicle->Entity && vehicle->Entity->HasComponentOf<DriveInputComponent>();
  }
  void LateUpdate() override {
    constexpr float lowest = 4;            // metres
    // The space reserved for a name, 64 pixels on a screen 1080 pixels high.
    constexpr float names = 64.0f / 1080;  // share of the screen's height
    const Ref<Camera> camera = Camera::Main();
    // Without a main camera, for example during a change of scene, the object keeps its last
    // position.
    if (!camera) return;
    const Transform& eye = *camera->GetTransform();
    // Above the player's own vehicle, the object would cover the gun or a message.
    if (isOwn)
      return GetTransform()->SetPosition(GetTransform()->Parent()->Position() + Vector3::Up * 2.6f +
                                         eye.Right() * 2.7f);
    const float distance = Vector3::Distance(eye.Position(), GetTransform()->Position());
    // Height of the visible area at this distance, in metres.
    const float seen = 2 * distance * std::tan(camera->FieldOfView / 2 * Mathf::Deg2Rad);
    // With a field of view of 60 degrees and a distance of 50 m, about 57.7 m are visible, so the
    // names take 3.4 m above the highest roof. Close to the camera this share shrinks, and
    // `lowest` keeps the object at least 4 m up.
    GetTransform()->SetLocalPosition({0, std::max(lowest, VehicleHeights::HighestRoof + names * seen), 0});
  }

 private:
  bool isOwn = false;
};

Ref<GameObject> Badge() {
  return GameObject::Prefab("VehicleBadge", [](GameObject& badge) {
    badge.AddComponent<EffectFadeHub>()->Lifetime = 4;
    // Added to the parent of the canvas. Next to the canvas, it would stretch the canvas over the screen.
    badge.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();
    Ref<GameObject> place = badge.Child("Place");
    // Turning only sideways keeps the sign upright when the camera looks down on it.
    place->AddComponent<LookAtCamera>()->YawOnly = true;
    place->AddComponent<StandsAboveNames>();
    Ref<GameObject> sign = place->Child("Sign");
    sign->AddComponent<Canvas>()->RenderMode = RenderMode::WorldSpace;
    sign->GetTransform()->SetLocalScale(Vector3::One / 100);               // 100 units of the canvas are one metre
    sign->GetTransform()->SetLocalRotation(Quaternion::Euler(0, 180, 0));  // turned, because it is visible from behind
    sign->Child("Plate", [](GameObject& plate) {
      Ref<Image> image = plate.AddComponent<Image>();
      image->SetColor(UiSurface::Shade);
      // At 100 units per metre, the plate is 2 m by 1 m. The two pictures at -50 and 50 are thus
      // centred in its left and right halves.
      image->GetComponent<RectTransform>()->SetSizeDelta({200, 100});
    });
    sign->Child("Kills", [](GameObject& kills) {
      kills.AddComponent<Image>()->GetComponent<RectTransform>()->SetAnchoredPosition({-50, 0});
      kills.AddComponent<SpriteByKeyImage>()->SetKey("wreck");
    });
    sign->Child("Number", [](GameObject& number) {
      number.AddComponent<Image>()->GetComponent<RectTransform>()->SetAnchoredPosition({50, 0});
      Ref<NumberSpriteView> view = number.AddComponent<NumberSpriteView>();
      view->Image = number.AddComponent<SpriteByKeyImage>();
      // Names and keys belong together by position, so both lists need the same length and order:
      // "1" shows the picture "level2", and "5" shows "level6".
      view->Image->Names = {"1", "2", "3", "4", "5"};
      view->Image->Keys = {"level2", "level3", "level4", "level5", "level6"};  // the first badge is for two kills
      number.AddComponent<BadgeLink>()->Badge = view;
    });
  });
}

// The name serves both as the name of the child and as that of the sound. A separate child for
// each sound gives it an audio source of its own.
Ref<AudioSource> AddBattleSound(GameObject& object, const char* name, float seconds) {
  return AddSound(*object.Child(name), {name, seconds, GameMixers::Get().BattleSounds});
}

}  // namespace

void EffectPrefabs::AddToBody(GameObject& body) { body.AddComponent<CollisionImpactEffect>(); }

void EffectPrefabs::AddToHull(GameObject& hull) {
  hull.AddComponent<PersistentEffectSettings>()->Prefab = Explosion();
  hull.AddComponent<FadingEffectSource>()->Prefab = Scorch();
  // The scorch mark fades in within half a second and has a life of 20 seconds.
  hull.AddComponent<FadingEffectSettings>()->LifeDuration = 20;
  hull.GetComponent<FadingEffectSettings>()->FadeInDuration = 0.5f;
  hull.AddComponent<HitSpawnSettings>()->Prefab = HitDust();
  // Raises the dust to the height of the highest roof, so that it does not start inside the hull.
  hull.GetComponent<HitSpawnSettings>()->Offset = {0, VehicleHeights::HighestRoof, 0};
  // This is a child of this hull rather than a prefab, so BlastEffect has an existing object to
  // work with.
  hull.AddComponent<BlastEffect>()->Effect = AddBlastDust(hull);
  Ref<HitSoundHolder> sounds = hull.AddComponent<HitSoundHolder>();
  sounds->Hit = AddBattleSound(hull, "ArmourHit", 0.7f);
  sounds->Explosion = AddBattleSound(hull, "Exploding", 2.5f);
  Ref<AttachedEffectSettings> badge = hull.AddComponent<AttachedEffectSettings>();
  badge->EffectPrefab = Badge();
  // Matches the Lifetime set in Badge; keep the two in step.
  badge->FollowUpDelay = 4;
  Ref<GameObject> exhaust = hull.Child("Exhaust", [](GameObject& object) {
    object.AddComponent<QualityLevelObject>();
    ParticleBursts::AddPlume(object, {8, 1, 0.8f, 0.4f, {0.3f, 0.3f, 0.3f, 0.3f}});
    object.GetTransform()->SetLocalPosition({0.8f, 1.2f, -2.4f});
    object.AddComponent<ParticleSystemRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(SmokeShader)));
  });
  // The group sits on the hull although the particles belong to a child, so code that has only the
  // hull can reach the exhaust.
  hull.AddComponent<ParticleGroup>()->Particles = {exhaust->GetComponent<ParticleSystem>()};
}

void EffectPrefabs::AddCartridges(GameObject& turret) {
  turret.Child("Ejection", [](GameObject& object) {
    object.GetTransform()->SetLocalPosition({0.9f, 0.6f, -0.8f});
    // The point faces right and 30 degrees upwards, so that cases leave the turret sideways and
    // clear of its roof.
    object.GetTransform()->SetLocalRotation(Quaternion::Euler(-30, 90, 0));
    auto point = object.AddComponent<EjectionPoint>();
    point->Prefab = Shell();
    point->PushSpeed = 3;
    point->SpinSpeed = 5;
  });
}

void EffectPrefabs::AddTracer(GameObject& turret) {
  // Separate from AddToTurret, so tracers are given only to turrets for which a caller asks for
  // them.
  turret.AddComponent<SingleTracerSettings>()->TracerParticles = Tracer()->GetComponent<ParticleSystem>();
}

void EffectPrefabs::AddToTurret(GameObject& turret) {
  turret.AddComponent<MuzzleEffectSettings>()->Prefab = MuzzleFlash();
  turret.AddComponent<HitEffectSettings>()->Prefab = HitSparks();
  Ref<SurfaceSoundHolder> surfaces = turret.AddComponent<SurfaceSoundHolder>();
  surfaces->First = AddBattleSound(turret, "HitsEarth", 0.6f);
  surfaces->Second = AddBattleSound(turret, "HitsStone", 0.4f);
  turret.Child("WreckSmoke", [&](GameObject& object) {
    object.AddComponent<QualityLevelObject>();
    // The group and WreckParticles are added to the turret, not to the child being built. Only the
    // smoke lies on the child, so the wobble below moves the smoke and leaves the turret still.
    turret.AddComponent<ParticleGroup>()->Particles = {
        ParticleBursts::AddPlume(object, {6, 4, 2, 1.6f, {0.12f, 0.12f, 0.12f, 0.5f}})};
    Ref<SineWobble> wind = object.AddComponent<SineWobble>();
    wind->AmplitudeX = wind->AmplitudeY = 12;
    wind->AmplitudeZ = 0;
    turret.AddComponent<WreckParticles>();
  });
}

}  // namespace game
