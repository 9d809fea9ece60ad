/*
 * Builds the prefabs of things that appear in a battle: mines, beacons, drones, a guard gun,
 * shields and supply crates. AddLibrary puts most of them into the map's library under their keys,
 * while the crates and the guard gun are registered as makers for asset bundles. The builders
 * share small helpers that add one part to an object, such as a coloured box, a trigger, a gun or
 * a shrinking end. Moving parts are Controllers whose clips write to transforms directly. Sizes
 * are in metres, and most objects have their origin on the ground.
 */
#include "app/prefabs/battle_object_prefabs.h"

#include "audio/battle/object_sounds.h"
#include "audio/players/sound_prefabs.h"
#include "audio/surroundings/sound_zones.h"
#include "battle/weapons/firing/body_pose_shot.h"
#include "battle/weapons/targeting/target_watch.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/ground_object.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/trigger_contacts.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/fading/curve_effects.h"
#include "fx/fading/shrink_fade.h"
#include "fx/hits/impact_effects.h"
#include "fx/particles/particle_bursts.h"
#include "fx/ring_mesh.h"
#include "platform/animation/controller.h"
#include "platform/graphics/light.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/shader.h"
#include "render/decals/decal_prefabs.h"
#include "render/shadows/projected_shadows.h"
#include "services/math/game_layers.h"
#include "ui/animation/animator_switches.h"
#include "ui/looks/ui_surface.h"

namespace game {

namespace {

// Declares three properties for each ripple slot, so the shader always has as many as ImpactRipple
// has slots. Slot 0 gets _Ripple0, _RippleCentre0 and _RippleStrength0.
std::string DefineSurfaceShader() {
  std::vector<ShaderProperty> properties{{"_Color", PropertyKind::Color, Color::White},
                                         {"_Value", PropertyKind::Float}};
  for (int slot = 0; slot < ImpactRipple::SlotCount; ++slot) {
    const std::string number = std::to_string(slot);
    properties.push_back({"_Ripple" + number, PropertyKind::Float});
    properties.push_back({"_RippleCentre" + number, PropertyKind::Vector});
    properties.push_back({"_RippleStrength" + number, PropertyKind::Float});
  }
  return Shader::Define({.Name = "EnergySurface", .Queue = 3000, .Properties = properties});
}
// Defined once while the program loads. SurfaceMaterial finds the shader by this name.
const std::string SurfaceShader = DefineSurfaceShader();

constexpr Color Dark{0.15f, 0.15f, 0.15f}, Cloth{0.9f, 0.5f, 0.25f}, Fuel{0.75f, 0.2f, 0.12f};
constexpr Color Plain{0.35f, 0.35f, 0.3f}, Winter{0.85f, 0.9f, 0.95f}, Gold{0.9f, 0.7f, 0.2f};

// The centre is relative to the object. A box that is to stand on the ground therefore needs a
// centre at half its height.
Ref<GameObject> AddLook(GameObject& object, const char* name, const Vector3& centre, const Vector3& size,
                        const Color& color) {
  return object.Child(name, [&](GameObject& look) {
    look.GetTransform()->SetLocalPosition(centre);
    DecalPrefabs::AddBoxLook(look, size, DecalPrefabs::Stone)->SharedMaterial()->SetColor("_Color", color);
  });
}

/// Adds a trigger that reports everything that enters it.
template <class Relay>
void AddTrigger(GameObject& object, const Vector3& size) {
  // Changes the layer of the object itself. A caller that wants its look on another layer has to
  // pass a child, as Charge does.
  object.Layer = ObjectLayers::Triggers;
  Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
  // Raised by half the height, so that the box stands on the object's origin instead of sinking
  // halfway into the ground.
  box->Center = {0, size.Y / 2, 0};
  box->Size = size;
  box->IsTrigger = true;
  object.AddComponent<Relay>();
}

Ref<Material> SurfaceMaterial(const Color& color) {
  // A new material for each call, so recolouring one surface leaves the others alone.
  Ref<Material> material = New<Material>(Shader::Find(SurfaceShader));
  material->SetColor("_Color", color);
  return material;
}

/// Returns an explosion whose size depends on the blast.
Ref<GameObject> Explosion() {
  return GameObject::Prefab("MineExplosion", [](GameObject& explosion) {
    Ref<ImpactEffectPrefab> effect = explosion.AddComponent<ImpactEffectPrefab>();
    effect->Particles = ParticleBursts::Add(explosion, {12, 0.8f, 4, 0.4f, {1, 0.55f, 0.15f}, true});
    // The particles grow to 0.8 within the first tenth of their life and then shrink to 0.3.
    effect->Particles->SizeOverLifetime.Curve = AnimationCurve({{0, 0}, {0.1f, 0.8f}, {1, 0.3f}});
    ParticleBursts::Add(*explosion.Child("Dust"), {10, 1.2f, 4, 2.5f, {0.35f, 0.3f, 0.24f, 0.6f}});
    effect->Sound = AddSound(*explosion.Child("Sound"), {"MineExplodes", 1.5f, GameMixers::Get().BattleSounds});
    // Fades the sound from full volume to silence over the same 1.5 seconds that the sound is
    // given above.
    Ref<AudioVolumeCurve> volume = effect->Sound->GetGameObject()->AddComponent<AudioVolumeCurve>();
    volume->Curve = AnimationCurve::EaseInOut(0, 1, 1, 0);
    volume->Duration = 1.5f;
  });
}

/// Lets an object shrink when it is removed, for example after it was taken or has exploded.
void AddShrinking(GameObject& object) { object.AddComponent<ShrinkFadeSettings>()->Duration = 1; }

/// Raises the head of a mine while a vehicle is near, and lowers it afterwards.
Controller WatchClips() {
  const auto lift = [](float from, float to) {
    return [=](GameObject& object, float t) {
      Transform& head = *object.GetTransform();
      head.SetLocalPosition({0, Mathf::Lerp(from, to, t), 0});
      // The turn is derived from the height, so the head turns back as it sinks. At 0.25 m it has
      // turned by 45 degrees, and at the full 0.5 m by 90.
      head.SetLocalRotation(Quaternion::Euler(0, 180 * Mathf::Lerp(from, to, t), 0));
    };
  };
  constexpr float height = 0.5f;  // in metres
  // A default pair, read just for its trigger names. The objects that play these clips carry such
  // a component too, so both sides use the same names.
  const AnimatorTriggerPair triggers;
  Controller clips;
  clips.State("Low");
  // May also start from Sinks, so that a vehicle which returns while the head is going down raises
  // it again.
  clips.State("Rises", 0.35f).From("Low", "Sinks").On(triggers.TriggerNameB).Write(lift(0, height));
  clips.State("Sinks", 0.6f).From("Rises").On(triggers.TriggerNameA).Write(lift(height, 0));
  return clips;
}
void AddWatch(GameObject& mine, const Vector3& size) {
  // The clips move this child, and the boxes below keep their offsets from it. Body and trigger of
  // the mine stay where they are.
  mine.Child("Watch", [&](GameObject& head) {
    head.AddComponent<EntityBehaviour>();
    head.AddComponent<WatcherBody>();
    head.AddComponent<Animator>()->Controller = WatchClips();
    head.AddComponent<AnimatorTriggerPair>();
    // Long enough to leave no gap. On a mine 0.3 m high it reaches from -0.22 to 0.28 and is
    // hidden; raised by 0.5 it begins at 0.28, still inside the body.
    AddLook(head, "Neck", {0, size.Y - 0.27f, 0}, {0.2f, 0.5f, 0.2f}, Dark);
    AddLook(head, "Light", {0, size.Y + 0.03f, 0}, {0.4f, 0.1f, 0.4f}, {1, 0.25f, 0.1f});
    // Two bars that cross at a right angle.
    for (const float turn : {0, 90})
      AddLook(head, "Horn", {0, size.Y - 0.05f, 0}, {0.7f, 0.06f, 0.06f}, Dark)
          ->GetTransform()
          ->SetLocalRotation(Quaternion::Euler(0, turn, 0));
  });
}

/// Returns an object that lies on the ground and shows the radius of its effect.
Ref<GameObject> Charge(std::string_view key, const Vector3& size, const Color& color, bool watches = false) {
  // The builder captures the parameters by reference, so it has to run before Prefab returns.
  return GameObject::Prefab(std::string(key), [&](GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<BlastEffectSettings>()->Prefab = Explosion();
    AddShrinking(object);
    AddLook(object, "Look", {0, size.Y / 2, 0}, size, color);
    if (watches) AddWatch(object, size);
    // A child of its own, because AddTrigger changes the layer, which the look must not share.
    object.Child("Trigger", [&](GameObject& trigger) { AddTrigger<AbilityContactRelay>(trigger, size); });
    object.Child("Area", [&](GameObject& area) {
      area.AddComponent<AreaMarker>();
      // Keeps the colour and sets the opacity to 0.6. The ring starts in the warning colour, and
      // the visual holds the ones for friend and foe.
      const auto clear = [](const Color& full) { return Color(full.R, full.G, full.B, 0.6f); };
      const Ref<AreaMarkerVisual> visual = area.AddComponent<AreaMarkerVisual>();
      visual->FriendlyColor = clear(UiSurface::Friend);
      visual->HostileColor = clear(UiSurface::Foe);
      area.Child("Ring", [&](GameObject& ring) {
        // The ring has an outer radius of 0.5 and is thus 1 m wide, so a scale applied to it
        // equals the diameter in metres.
        const Vector3 outer(0.5f, 0.05f, 0), inner(0.44f, 0.05f, 0);
        ring.AddComponent<MeshFilter>()->SetSharedMesh(RingMesh(Vector3::Up, outer, inner, Color::White, Color::White));
        ring.AddComponent<MeshRenderer>()->SetSharedMaterial(SurfaceMaterial(clear(UiSurface::Warning)));
      });
    });
  });
}

/// A ray that is visible while the gun on the same object points at its target.
class AimRay : public Behaviour {
 public:
  Ref<PoseAim> Aim;
  Ref<LineRenderer> Line;
  FIELDS(Behaviour, Aim, Line)

  void LateUpdate() override {
    // Decides first whether the ray shows at all. The target is read further down only when the
    // gun is on it, so a gun without one needs no check of its own there.
    Line->Enabled = Aim->IsOnTarget();
    if (!Line->Enabled) return;
    Line->SetPosition(0, GetTransform()->Position());
    // Ends above the target's origin, at the height that the aim uses, and not at its feet.
    Line->SetPosition(1, Aim->Target->Position() + Vector3::Up * Aim->FirstAimValue);
  }
};

/// Adds a gun that turns towards its target. `length` is that of the barrel, in metres.
void AddSmallGun(GameObject& object, float height, float length) {
  object.Child("Gun", [=](GameObject& gun) {
    gun.GetTransform()->SetLocalPosition({0, height, 0});
    const Ref<PoseAim> aim = gun.AddComponent<PoseAim>();
    aim->BaseValue = 180;
    // Moved forward by 0.42 of the length, so the gun turns about a point near the rear end. A
    // barrel of 0.6 m reaches from about -0.05 to 0.55.
    AddLook(gun, "Barrel", {0, 0, 0.42f * length}, {0.13f * length, 0.13f * length, length}, Dark);
    const Ref<AimRay> ray = gun.AddComponent<AimRay>();
    ray->Aim = aim;
    // The line has an object of its own, while AimRay sits on the gun, whose position is where the
    // ray begins.
    ray->Line = gun.Child("Ray")->AddComponent<LineRenderer>();
    ray->Line->SetPositionCount(2);
    ray->Line->StartWidth = ray->Line->EndWidth = 0.04f;
    ray->Line->SetSharedMaterial(SurfaceMaterial({1, 0.3f, 0.2f, 0.7f}));
    // Stays off until AimRay finds the gun on its target.
    ray->Line->Enabled = false;
  });
}

/// Lets the drone cast a shadow, which shows where it hovers.
void AddShadow(GameObject& drone, const Ref<Transform>& gun) {
  drone.AddComponent<ShadowCasterSettings>()->Distance = 12;  // metres; it flies above its vehicle
  // The gun serves as both the reference and the model of the shadow, and the attachment on it
  // points back to the drone. The gun must therefore exist before this is called.
  drone.AddComponent<ShadowCasterMount>()->Reference = gun;
  drone.AddComponent<ShadowModelComponent>()->Model = gun;
  gun->GetGameObject()->AddComponent<ShadowAttachment>()->Parent = Ref<GameObject>(&drone);
}

Ref<GameObject> Drone(std::string_view key, const Color& color) {
  return GameObject::Prefab(std::string(key), [&](GameObject& drone) {
    drone.GetTransform()->SetPosition({0, 10, 0});  // above everything in the middle of a map
    drone.AddComponent<EntityBehaviour>();
    Ref<Rigidbody> body = drone.AddComponent<Rigidbody>();
    // Nothing pulls it down, so it hovers. The damping below brings it to rest again after a hit.
    body->UseGravity = false;
    body->SetMass(40);  // heavy enough for players to see how a shot knocks it away
    body->LinearDamping = body->AngularDamping = 2;
    drone.AddComponent<SphereCollider>()->Radius = 0.4f;
    // Larger than the solid sphere of 0.4 m, which makes a small drone easier to hit. It is a
    // child because a layer applies to a whole object.
    drone.Child("Target", [](GameObject& target) {
      target.Layer = ObjectLayers::Targets;
      target.AddComponent<SphereCollider>()->Radius = 0.7f;
    });
    AddLook(drone, "Look", Vector3::Zero, {0.35f, 0.16f, 0.5f}, color);
    for (const float side : {-1, 1}) {
      // Two bars, one in front and one behind, with a rotor near each end: four rotors in all.
      AddLook(drone, "Arm", {0, 0.05f, 0.25f * side}, {0.9f, 0.04f, 0.05f}, Dark);
      for (const float end : {-1, 1})
        AddLook(drone, "Rotor", {0.42f * end, 0.09f, 0.25f * side}, {0.34f, 0.02f, 0.34f}, Winter);
    }
    AddSmallGun(drone, -0.16f, 0.6f);
    // Looks up the child "Gun" by name, so it has to follow AddSmallGun.
    AddShadow(drone, drone.GetTransform()->Find("Gun"));
    AddShrinking(drone);
  });
}

/// Returns a gun that stands on the ground. Its head rises while an enemy is near.
Ref<GameObject> GuardGun() {
  return GameObject::Prefab("GuardGun", [](GameObject& guard) {
    constexpr float height = 2;
    AddLook(guard, "Base", {0, 0.2f, 0}, {1.8f, 0.4f, 1.8f}, Plain);
    AddLook(guard, "Post", {0, height / 2, 0}, {0.6f, height, 0.6f}, Dark);
    // One box around base and post, on the ground layer. It does not move with the head.
    guard.Child("Solid", [=](GameObject& solid) {
      solid.Layer = ObjectLayers::Ground;
      Ref<BoxCollider> box = solid.AddComponent<BoxCollider>();
      box->Center = {0, height / 2, 0};
      box->Size = {1.8f, height, 1.8f};
    });
    // Uses the same clips as a mine, so it rises by 0.5 m and turns by 90 degrees, and the gun
    // below it goes along. The neck reaches from 1.3 to 2.1 m, or from 1.8 to 2.6 when raised, and
    // so stays joined to the post, which ends at 2 m.
    guard.Child("Head", [=](GameObject& head) {
      head.AddComponent<EntityBehaviour>();
      head.AddComponent<WatcherBody>();
      head.AddComponent<Animator>()->Controller = WatchClips();
      head.AddComponent<AnimatorTriggerPair>();
      AddLook(head, "Neck", {0, height - 0.3f, 0}, {0.35f, 0.8f, 0.35f}, Plain);
      AddLook(head, "Housing", {0, height + 0.2f, 0}, {1, 0.6f, 1}, Plain);
      AddLook(head, "Light", {0, height + 0.6f, 0}, {0.3f, 0.2f, 0.3f}, {1, 0.25f, 0.1f});
      AddSmallGun(head, height + 0.2f, 2.2f);
    });
  });
}

Ref<Material> SideSurface(const Color& side) { return SurfaceMaterial({side.R, side.G, side.B, 0.4f}); }

constexpr Vector3 ShieldSize{6, 3, 0.2f};

/// Raises a shield's surface from the ground, and lowers it when the shield is switched off.
Controller SurfaceClips() {
  const auto build = [](float from, float to) {
    return [=](GameObject& object, float t) {
      const auto surface = object.GetComponent<GroundObject>();
      // The value goes to the material and to the shape, so that both grow together. Only the look
      // is scaled; the colliders on the Side children keep their full size.
      surface->MaterialValue = Mathf::Lerp(from, to, t);
      surface->ApplyMaterialValue();
      Transform& look = *surface->SurfaceRenderer->GetTransform();
      look.SetLocalScale({1, surface->MaterialValue, 1});
      // Keeps the lower edge on the ground. At 0.5 the surface is 1.5 m high with its centre at
      // 0.75 m.
      look.SetLocalPosition({0, ShieldSize.Y / 2 * surface->MaterialValue, 0});
    };
  };
  Controller clips;
  clips.State("Off");
  clips.State("On", 0.4f).On(GroundObject::ShowTrigger).Write(build(0, 1));
  clips.State("Fading", 0.3f).On(GroundObject::HideTrigger).Write(build(1, 0));
  return clips;
}

/// Shows the ripples of a surface as rings that run outwards.
class RippleRings : public Behaviour {
 public:
  using Requires = Needs<ImpactRipple>;
  // LateUpdate indexes this by slot without a check, so it must hold at least SlotCount rings.
  // AddRings fills it.
  std::vector<Ref<Transform>> Rings;  // one for each slot of the ImpactRipple
  FIELDS(Behaviour, Rings)

  void LateUpdate() override {
    const ImpactRipple& ripple = *GetComponent<ImpactRipple>();
    for (int slot = 0; slot < ImpactRipple::SlotCount; ++slot) {
      Transform& ring = *Rings[slot];
      // A ring is visible as long as its slot has a ripple that is not done. Place and size are
      // read back from the material, so the rings match what the surface shader is given.
      ring.GetGameObject()->SetActive(!ripple.Slots[slot].IsDone());
      ring.SetPosition(Vector3(ripple.RippleMaterial->GetVector(ImpactRipple::CentreProperty(slot))));
      ring.SetLocalScale(Vector3::One * ripple.RippleMaterial->GetFloat(ImpactRipple::RippleProperty(slot)));
    }
  }
};

void AddRings(GameObject& shield) {
  // The outer radius is 1, so the ripple's value used as scale is the radius in metres: at 0.5 the
  // ring lies between 0.4 and 0.5 m.
  const Ref<Mesh> shape = RingMesh(Vector3::Forward, Vector3::Up * 0.8f, Vector3::Up, Color::White, Color::White);
  const Ref<Material> light = SurfaceMaterial({0.85f, 0.95f, 1, 0.96f});
  Ref<RippleRings> rings = shield.AddComponent<RippleRings>();
  for (int slot = 0; slot < ImpactRipple::SlotCount; ++slot) {
    rings->Rings.push_back(shield
                               .Child("Ring",
                                      [&](GameObject& ring) {
                                        // Hidden until LateUpdate finds a ripple in its slot. Mesh
                                        // and material are shared by the rings, which differ in
                                        // their transforms alone.
                                        ring.SetActive(false);
                                        ring.AddComponent<MeshFilter>()->SetSharedMesh(shape);
                                        ring.AddComponent<MeshRenderer>()->SetSharedMaterial(light);
                                      })
                               ->GetTransform());
  }
}

Ref<GameObject> Shield() {
  return GameObject::Prefab(std::string(PrefabKeys::GroundObject), [](GameObject& shield) {
    const Vector3 size = ShieldSize, centre(0, size.Y / 2, 0);
    shield.AddComponent<EntityBehaviour>();
    shield.AddComponent<Animator>()->Controller = SurfaceClips();
    Ref<GroundObject> surface = shield.AddComponent<GroundObject>();
    AddLook(shield, "Surface", centre, size, Color::White);
    // Found by the name given to AddLook on the line before. Its white material is then replaced
    // by the translucent one for friends, and the one for foes is kept ready as the alternate.
    surface->SurfaceRenderer = shield.GetTransform()->Find("Surface")->GetComponent<Renderer>();
    surface->SurfaceRenderer->SetSharedMaterial(SideSurface(UiSurface::Friend));
    surface->AlternateMaterial = SideSurface(UiSurface::Foe);
    surface->Ripple = shield.AddComponent<ImpactRipple>();
    surface->Ripple->Renderer = surface->SurfaceRenderer;
    // Comes after the ImpactRipple was added, because RippleRings needs one on the same object.
    AddRings(shield);
    surface->HitClips = {New<AudioClip>("ShieldHit", 0.5f)};
    surface->SoundPrefab = GameObject::Prefab("ShieldSound", [](GameObject& sound) {
                             sound.AddComponent<AudioSource>()->OutputAudioMixerGroup = GameMixers::Get().BattleSounds;
                           })->GetComponent<AudioSource>();
    // Makes two equal boxes, each on a child of its own, and stores them in ColliderA and
    // ColliderB through pointers to these members. Being separate objects, they can be given
    // different layers.
    for (Ref<Collider> GroundObject::* side : {&GroundObject::ColliderA, &GroundObject::ColliderB}) {
      shield.Child("Side", [&](GameObject& object) {
        Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
        box->Center = centre;
        box->Size = size;
        (*surface).*side = box;
      });
    }
  });
}

/// Returns the light of weapons and modules that are ready to be used.
Ref<GameObject> ReadyLight() {
  return GameObject::Prefab("ReadyLight", [](GameObject& object) {
    object.AddComponent<Light>()->Range = 3;
    // Plays by itself as soon as a copy of the light appears.
    AddSound(object, {"Ready", 0.4f, GameMixers::Get().OwnVehicle})->PlayOnAwake = true;
  });
}

/// Adds sounds: a hum, one for hits, and one that all players hear when the object appears.
void AddSounds(GameObject& object) {
  const Ref<AudioMixerGroup>& group = GameMixers::Get().BattleSounds;
  AddSound(object, {"ObjectHit", 0.6f, group});
  object.AddComponent<AttachedFaderPrefab>()->Prefab =
      SoundPrefab<SimpleAudioFader>({"ObjectHum", 3, group, true})->GetComponent<SimpleAudioFader>();
  // Goes to the group of the surroundings, unlike the hum and the hits, and starts without a call
  // when a copy is made.
  const Ref<AudioSource> comes = SourcePrefab({"ObjectComes", 1, GameMixers::Get().Surroundings});
  comes->PlayOnAwake = true;
  object.AddComponent<HeldSoundSettings>()->Prefab = comes;
}

Ref<GameObject> Canopy() {
  return GameObject::Prefab("Canopy", [](GameObject& canopy) {
    // Three square layers, each 0.4 m thick and 0.4 m above the last, so they meet without gaps
    // and narrow towards the top.
    for (const auto [height, width] : {std::pair{4.0f, 5.0f}, {4.4f, 4.0f}, {4.8f, 2.6f}})
      AddLook(canopy, "Cloth", {0, height, 0}, {width, 0.4f, width}, Cloth);
    // The ropes have a parent of their own, because the canopy's direct children are turned upright.
    canopy.Child("Ropes", [](GameObject& ropes) {
      for (const float x : {-1, 1}) {
        for (const float z : {-1, 1}) {
          // A rope runs from a corner of the crate to a point just inside the edge of the lowest
          // cloth, which ends at 2.5 m. The box is placed midway and stretched along Y to the
          // distance, here about 4.46 m, and its Y axis is then turned into the direction of the
          // rope.
          const Vector3 box(x, 0, z), hem(2.4f * x, 4, 2.4f * z);
          AddLook(ropes, "Rope", (box + hem) / 2, {0.04f, (hem - box).Magnitude(), 0.04f}, Dark)
              ->GetTransform()
              ->SetLocalRotation(Quaternion::FromToRotation(Vector3::Up, hem - box));
        }
      }
    });
  });
}

// The constant exists for its initialiser, which registers the makers while the program loads. The
// prefabs themselves are built when a maker is called. The names must match those under which the
// bundles are asked for these objects.
const bool areKnownToBundles = [] {
  AssetBundle::RegisterMaker("Crate", [](auto&) { return BattleObjectPrefabs::Crate(); });
  AssetBundle::RegisterMaker("CrateKind", [](auto&) { return BattleObjectPrefabs::CrateKind(); });
  AssetBundle::RegisterMaker("GuardGun", [](auto&) { return GuardGun(); });
  return true;
}();

}  // namespace

void BattleObjectPrefabs::AddLibrary(GameObject& map) {
  // Shared by the variants, which differ in colour. Mines are flat and get a watching head;
  // beacons are 2 m high and get none.
  const Vector3 mine(1, 0.3f, 1), beacon(0.6f, 2, 0.6f);
  map.AddComponent<PrefabLibraryComponent>()->Prefabs = {
      {std::string(PrefabKeys::Mine), Charge(PrefabKeys::Mine, mine, Plain, true)},
      {std::string(PrefabKeys::MineVariant), Charge(PrefabKeys::MineVariant, mine, Winter, true)},
      {std::string(PrefabKeys::MineStyle), Charge(PrefabKeys::MineStyle, mine, Gold, true)},
      {std::string(PrefabKeys::Beacon), Charge(PrefabKeys::Beacon, beacon, Fuel)},
      {std::string(PrefabKeys::BeaconVariant), Charge(PrefabKeys::BeaconVariant, beacon, Winter)},
      {std::string(PrefabKeys::Companion), Drone(PrefabKeys::Companion, Plain)},
      {std::string(PrefabKeys::CompanionVariant), Drone(PrefabKeys::CompanionVariant, Winter)},
      {std::string(PrefabKeys::GroundObject), Shield()},
      {std::string(PrefabKeys::ReadyLight), ReadyLight()}};
}

Ref<GameObject> BattleObjectPrefabs::Crate() {
  return GameObject::Prefab("Crate", [](GameObject& crate) {
    const Vector3 size(2, 2, 2);
    // Put on the crate itself, so its root is on the trigger layer. The visible box is a child and
    // keeps its own.
    AddTrigger<BoxContactRelay>(crate, size);
    AddSounds(crate);
    AddLook(crate, "Look", {0, size.Y / 2, 0}, size, {0.6f, 0.4f, 0.2f});
  });
}

Ref<GameObject> BattleObjectPrefabs::CrateKind() {
  return GameObject::Prefab("CrateKind", [](GameObject& kind) {
    // The way a crate vanishes, its canopy and its smoke belong to the kind and not to the crate,
    // so kinds can differ in them.
    AddShrinking(kind);
    kind.AddComponent<BoxCanopySource>()->Canopy = Canopy();
    kind.AddComponent<BoxEffectSource>()->Effect = GameObject::Prefab("CrateSmoke", [](GameObject& smoke) {
      // At the top of the crate, which is 2 m high.
      smoke.GetTransform()->SetLocalPosition({0, 2, 0});
      smoke.AddComponent<ParticleSystem>()->Main.StartColor.Color = {1, 0.5f, 0.2f, 0.6f};
    });
  });
}

}  // namespace game
