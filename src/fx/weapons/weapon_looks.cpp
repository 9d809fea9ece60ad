/*
 * Builds in code the prefabs, sounds and settings that set one kind of weapon apart from another.
 * The helpers make materials, lines, particles and sound slots, and the public methods combine
 * them and store the results in components on the turret. Most of this only prepares data: systems
 * such as `TracerSparkSystem` read it when the weapon is used. The turret must already have its
 * basic components, because several methods read or change its `MuzzlePoints` and `DecalSettings`.
 * Some steps copy values from earlier ones, so their order matters.
 */
#include "fx/weapons/weapon_looks.h"

#include "audio/mixing/game_mixers.h"
#include "audio/players/sound_player.h"
#include "audio/players/sound_prefabs.h"
#include "audio/players/sound_slot.h"
#include "audio/prefabs/game_sounds.h"
#include "audio/weapons/positioned_loop.h"
#include "audio/weapons/shot_sounds.h"
#include "audio/weapons/trigger_sound.h"
#include "audio/weapons/weapon_sounds.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/world/effects/effect_placement.h"
#include "fx/beams/arc_shot.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/beam_emitter.h"
#include "fx/beams/beam_weapon.h"
#include "fx/beams/camera_facing_quad.h"
#include "fx/beams/effect_companion.h"
#include "fx/beams/layered_line_beam.h"
#include "fx/beams/lightning_line.h"
#include "fx/beams/two_point_beam.h"
#include "fx/hits/hit_effects.h"
#include "fx/hits/impact_effects.h"
#include "fx/hits/interval_decals.h"
#include "fx/hits/surface_spawners.h"
#include "fx/particles/particle_bursts.h"
#include "fx/particles/particle_copies.h"
#include "fx/particles/particle_reach.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
#include "fx/vehicle_model/animators/spin_animation.h"
#include "fx/vehicle_model/barrel_motion.h"
#include "fx/weapons/aimed_effect.h"
#include "fx/weapons/effect_prefabs.h"
#include "fx/weapons/flash_light.h"
#include "fx/weapons/flying_shells.h"
#include "fx/weapons/muzzle_effects.h"
#include "fx/weapons/tracers.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"
#include "render/decals/decal_settings.h"

namespace game {

namespace {

constexpr Color Hot{1, 0.6f, 0.3f}, Cool{0.4f, 0.8f, 1};

// Holds the name under which `Glow` finds the shader. Its colours are added to what is behind
// them, so overlapping particles and lines become brighter and black adds nothing.
const std::string GlowShader = Shader::Define(
    {.Name = "WeaponGlow",
     .Queue = 3100,
     .Tags = {{"Blend", "Added"}},
     .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 1)}, {"_MainTex", PropertyKind::Texture}}});

// Each call makes a new material, so a later change to one effect's colour does not reach the
// others.
Ref<Material> Glow(const Color& color) {
  Ref<Material> material = New<Material>(Shader::Find(GlowShader));
  material->SetColor(color);
  material->SetMainTexture(New<Texture2D>(8, 32));
  return material;
}

// The line has two points, but their positions are not set here. Its width is the same at both
// ends until an effect changes it.
Ref<LineRenderer> AddLine(GameObject& parent, const Color& color) {
  Ref<LineRenderer> line = parent.Child("Line")->AddComponent<LineRenderer>();
  line->StartWidth = line->EndWidth = 0.1f;
  line->SetPositionCount(2);
  line->SetSharedMaterial(Glow(color));
  return line;
}

struct Particles {
  // The type is qualified because the member has the same name. The colour comes first so that
  // `{Hot}` is enough for a look with the default values.
  platform::Color Color;
  float Lifetime = 0.5f;  // seconds
  bool Follows = true;    // the particles move with the muzzle
};
Ref<ParticleSystem> AddParticles(GameObject& object, const Particles& look) {
  Ref<ParticleSystem> particles = object.AddComponent<ParticleSystem>();
  // In local space the particles move along with their object. In world space they stay where they
  // were emitted, which leaves a trail behind a moving shell and keeps pellets on their path when
  // the turret turns.
  particles->Main.SimulationSpace = look.Follows ? SimulationSpace::Local : SimulationSpace::World;
  particles->Main.StartLifetime = look.Lifetime;
  particles->Main.StartSize = 0.1f;
  particles->Main.StartColor.Color = look.Color;
  object.AddComponent<ParticleSystemRenderer>()->SetSharedMaterial(Glow(look.Color));
  return particles;
}
Ref<GameObject> ParticlePrefab(const char* name, const Particles& look) {
  // The build function refers to `look`, which can be a temporary of the caller, so it must have
  // run before this call returns.
  return GameObject::Prefab(name, [&](GameObject& object) { AddParticles(object, look); });
}
Ref<GameObject> BurstPrefab(const char* name, const Color& color, float lifetime) {
  return GameObject::Prefab(name, [&](GameObject& object) {
    ParticleBursts::Add(object, {12, lifetime, 2, 0.15f, color});
    object.AddComponent<ParticleSystemRenderer>()->SetSharedMaterial(Glow(color));
  });
}
/// Returns particles with a light that is switched on and off together with them.
Ref<GameObject> LitParticlePrefab(const char* name, const Color& color) {
  return GameObject::Prefab(name, [&](GameObject& object) {
    AddParticles(object, {color});
    object.AddComponent<Light>()->Color = color;
    // The light starts switched off, so a copy gives no light until the particles are started.
    object.GetComponent<Light>()->SetEnabled(false);
  });
}

/// Turns particles into flames that grow as they fly.
Ref<ParticleSystem> SetFlames(GameObject& object, float lifetime, float size) {
  // The object must already have particles, because this only changes them. The lifetime given to
  // `AddParticles` is replaced.
  const Ref<ParticleSystem> flames = object.GetComponent<ParticleSystem>();
  flames->Main.StartLifetime = lifetime;
  // Speed times lifetime gives the reach without obstacles: the long flames of `Jet` fly 24 * 0.5
  // = 12 m, the short ones 24 * 0.1 = 2.4 m.
  flames->Main.StartSpeed = 24;
  flames->Main.StartSize = size;
  flames->Main.StartColor.Color = Hot * 0.6f;  // flames add up: brighter ones would hide the enemy behind them
  // The curve is a factor on the start size: a flame of size 1 grows from 0.3 to 2, one of size
  // 0.5 from 0.15 to 1.
  flames->SizeOverLifetime.Curve = AnimationCurve::Linear(0, 0.3f, 1, 2);
  // With 200 new flames a second, about 100 of the long ones and 20 of the short ones are alive at
  // a time.
  flames->Emission.RateOverTimeMultiplier = 200;
  return flames;
}
/// Returns a jet of flames that ends at the next obstacle. If the obstacle is near, only the short flames are visible,
/// because the long flames have no room.
Ref<GameObject> Jet(float barrel) {
  const Ref<GameObject> jet = LitParticlePrefab("Spray", Hot);
  const Ref<GameObject> start = jet->Child("Start", [](GameObject& object) { AddParticles(object, {Hot}); });
  const Ref<ParticleReachScaler> reach = jet->AddComponent<ParticleReachScaler>();
  // The long flames are on the jet itself and the short ones on its child. Both need their
  // particles before this line, because `SetFlames` looks them up.
  reach->Systems = {SetFlames(*jet, 0.5f, 1), SetFlames(*start, 0.1f, 0.5f)};
  reach->Barrel = barrel;
  return jet;
}

Ref<GameObject> Sound(const char* name, float seconds, bool loops = false) {
  return SoundPrefab<SoundPlayer>({name, seconds, GameMixers::Get().OwnVehicle, loops});
}
/// Returns a sound that plays without a fade. A `SoundPlayer` would keep it silent.
Ref<GameObject> PlainSound(const char* name, float seconds, bool loops = false) {
  return SourcePrefab({name, seconds, GameMixers::Get().OwnVehicle, loops})->GetGameObject();
}
template <class Slot>
Ref<Slot> AddSlot(GameObject& object, const char* name, float seconds, bool loops = false) {
  // The slot's type selects the kind of prefab at compile time. `PlayerSlot` itself and all types
  // derived from it get a `SoundPlayer`, the others a plain source.
  constexpr bool fades = std::is_base_of_v<PlayerSlot, Slot>;
  Ref<Slot> slot = object.AddComponent<Slot>();
  slot->Prefab = fades ? Sound(name, seconds, loops) : PlainSound(name, seconds, loops);
  return slot;
}

template <class Driver>
Ref<Driver> AddDriver(GameObject& turret, float first, float second) {  // durations of the two clips in seconds
  // `Driver` can be any component with these two clips. The clips get only a name and a duration
  // here, and callers pass the driver on to `BarrelMotion` for the movement.
  Ref<Driver> driver = turret.AddComponent<Driver>();
  driver->FirstClip = New<AnimationClip>("First", first);
  driver->SecondClip = New<AnimationClip>("Second", second);
  return driver;
}

/// Turns its object towards the point that the weapon aims at.
class AimedParticles : public Behaviour {
 public:
  // Must be set before the first `LateUpdate`, which uses it without a check.
  Ref<AimedEffectTarget> Target;
  FIELDS(Behaviour, Target)

  void LateUpdate() override {
    // A zero vector has no direction to look in, so the last rotation is kept until there is a
    // target again.
    if (Target->LocalTarget != Vector3::Zero)
      GetTransform()->SetLocalRotation(Quaternion::LookRotation(Target->LocalTarget));
  }
};

/// Adds a bolt of lightning between both ends of the stream.
Ref<GameObject> AddLightning(GameObject& stream, const Ref<GameObject>& start, const Ref<GameObject>& end) {
  return stream.Child("Lightning", [&](GameObject& object) {
    Ref<LineRenderer> line = object.AddComponent<LineRenderer>();
    line->StartWidth = line->EndWidth = 0.15f;
    line->SetSharedMaterial(Glow(Cool));
    Ref<LightningLine> bolt = object.AddComponent<LightningLine>();
    bolt->StartAnchor = start;
    bolt->EndAnchor = end;
    bolt->Jitter = 0.1f;
    // The texture from `Glow` is 8 by 32 pixels, so each of the four rows is a tile of 8 by 8.
    bolt->TileRows = 4;
    bolt->FrameMode = LightningLine::RandomTile;
  });
}

Ref<GameObject> Arc() {
  return GameObject::Prefab("WeaponArc", [](GameObject& object) {
    Ref<ArcShotEffect> arc = object.AddComponent<ArcShotEffect>();
    // Fills both sides through pointers to the fields. This must come before `AddLightning`, which
    // uses the objects of both sides as its anchors.
    for (Ref<ParticleSystem>* side : {&arc->SideA, &arc->SideB}) {
      object.Child("End", [&](GameObject& end) {
        *side = AddParticles(end, {Hot});
        end.AddComponent<Light>();
        end.AddComponent<EffectCompanion>();
      });
    }
    arc->Lines = {AddLine(object, Hot), AddLine(object, Hot)};
    // The bolt starts at side B and ends at side A, so the order of the arguments matters.
    arc->Lightning = AddLightning(object, arc->SideB->GetGameObject(), arc->SideA->GetGameObject());
    // The lengths and speeds are pairs, one value for each of the two lines. Different values keep
    // the lines from moving as one.
    arc->TextureLengths = {4, 6};
    arc->ScrollSpeeds = {0.5f, 0.8f};
    // The particles and the lines of one direction share a material, so changing its colour
    // changes both. Forward is hot and reverse is cool, and the light colours below follow the
    // same rule.
    arc->ForwardParticleMaterial = arc->ForwardLineMaterial = Glow(Hot);
    arc->ReverseParticleMaterial = arc->ReverseLineMaterial = Glow(Cool);
    arc->ForwardLightColor = Hot;
    arc->ReverseLightColor = Cool;
  });
}

Ref<GameObject> Flash() {
  return GameObject::Prefab("WeaponFlash", [](GameObject& object) {
    AddParticles(object, {Hot});
    Ref<ParticleFlashLightEffect> flash = object.AddComponent<ParticleFlashLightEffect>();
    flash->LightA = object.Child("NearLight")->AddComponent<Light>();
    flash->LightB = object.Child("FarLight")->AddComponent<Light>();
    flash->LightB->GetTransform()->SetLocalPosition({0, 0, 8});
    // Both lights rise evenly from 0 to 2 within 0.4, so they are at 1 after 0.2.
    flash->IntensityCurveA = flash->IntensityCurveB = AnimationCurve::Linear(0, 0, 0.4f, 2);
    // The loop refers to the elements themselves, so each place in the effect's own array is
    // filled, however many it has.
    for (Ref<ParticleSystem>& more : flash->ExtraParticles) more = AddParticles(*object.Child("Flames"), {Hot});
  });
}

Ref<GameObject> GuideBeam() {
  return GameObject::Prefab("GuideBeam", [](GameObject& object) {
    Ref<CameraFacingQuad> spot = object.Child("Spot")->AddComponent<CameraFacingQuad>();
    spot->DrawMaterial = Glow(Color::White);
    spot->UseInstance = true;
    spot->Size = 0.003f;
    spot->MaxCameraPull = 0.5f;  // drawn in front of the surface
    // Makes four lines: two with the marker for the start and two with the marker for the body.
    // The markers are what tells these otherwise equal lines apart.
    for (int i = 0; i < 2; ++i) {
      AddLine(object, Color::White)->GetGameObject()->AddComponent<StartLineMarker>();
      AddLine(object, Color::White)->GetGameObject()->AddComponent<BodyLineMarker>();
    }
    object.AddComponent<BeamEffect>()->StartGap = 1.5f;
  });
}

// The middle and the end of the bolt are built alike and differ only in name.
Ref<GameObject> BoltPiece(const char* name) {
  return GameObject::Prefab(name, [](GameObject& object) {
    Ref<LayeredLineBeam> beam = object.AddComponent<LayeredLineBeam>();
    beam->Period = 0.6f;
    // This refers to the element inside `Layers`. Adding another layer before the last use of
    // `layer` could leave the reference invalid.
    BeamLayer& layer = beam->Layers.emplace_back();
    layer.Line = AddLine(object, Cool);
    // The line gets thinner during the effect: 0.4 at the start, 0.2 halfway and 0 at the end, so
    // it vanishes without a jump. Meanwhile its colour keys go from cool to white.
    layer.WidthA = layer.WidthB = AnimationCurve::Linear(0, 0.4f, 1, 0);
    layer.ColourA.ColorKeys = layer.ColourB.ColorKeys = {{Cool, 0}, {Color::White, 1}};
    // Both ends of the curve are 2, so the texture moves at a constant speed.
    layer.ScrollSpeed = AnimationCurve::Linear(0, 2, 1, 2);
    layer.TextureLength = 5;
    layer.StretchTexture = true;
  });
}

/// Returns a glowing shell with a trail of smoke.
Ref<GameObject> FlyingShell() {
  return GameObject::Prefab("FlyingShell", [](GameObject& shell) {
    const Ref<ParticleSystem> glow = AddParticles(shell, {Hot, 0.1f});
    glow->Main.StartSpeed = 0;
    glow->Main.StartSize = 0.8f;
    glow->Emission.RateOverTimeMultiplier = 60;
    // The trail does not follow the shell. Its particles have no speed of their own, so they stay
    // in the air where the shell passed, while the glow moves with it. At 120 a second and 0.4 s
    // each, about 48 are alive at a time.
    const Ref<ParticleSystem> trail = AddParticles(*shell.Child("Trail"), {Hot * 0.5f, 0.4f, false});
    trail->Main.StartSpeed = 0;
    trail->Main.StartSize = 0.4f;
    trail->Emission.RateOverTimeMultiplier = 120;
    for (const auto& each : {glow, trail}) each->GetGameObject()->AddComponent<ParticleReplay>();
  });
}
Ref<GameObject> ShellBurst() {
  return GameObject::Prefab("ShellBurst", [](GameObject& burst) {
    ParticleBursts::Add(burst, {14, 0.5f, 7, 2.4f, {1, 0.55f, 0.15f}, true});
    // The smoke gets 1.2 where the fire gets 0.5, so it remains after the fire is gone.
    ParticleBursts::Add(*burst.Child("Smoke"), {8, 1.2f, 2, 2, {0.2f, 0.19f, 0.18f, 0.5f}});
  });
}

// The name serves for both the child object and its sound. The caller must store the returned
// spawner in a component that triggers it.
Ref<EffectSpawner> AddImpactSound(GameObject& turret, const char* name) {
  Ref<PlainSoundEffect> sound = turret.Child(name)->AddComponent<PlainSoundEffect>();
  sound->EffectPrefab = SourcePrefab({name, 0.8f, GameMixers::Get().BattleSounds});
  return sound;
}

/// Adds shells that can be seen in flight, and the sound of loading them.
void AddShells(GameObject& turret) {
  GameSounds::AddLoading(turret);
  Ref<FlyingShellSettings> shells = turret.AddComponent<FlyingShellSettings>();
  shells->Prefab = FlyingShell();
  shells->Burst = ShellBurst();
}

/// Makes the turret's marks small, and without holes.
void LeaveBurnMarks(GameObject& turret) {
  // The turret needs its `DecalSettings` before this call. All surfaces then use tile 0, whatever
  // was chosen for them before.
  const Ref<DecalSettings> marks = turret.GetComponent<DecalSettings>();
  marks->SurfaceTiles.fill(0);
  marks->BaseSize = 0.25f;
}

/// Adds a second kind of decals, with the material and colour of the turret's `DecalSettings`.
template <class Decals>
void AddDecals(GameObject& turret, float halfWidth) {
  // Copies the values as they are now, so later changes to the turret's `DecalSettings` do not
  // reach the second kind. The material is a reference and stays shared. Only the size is
  // separate.
  const Ref<DecalSettings> others = turret.GetComponent<DecalSettings>();
  const Ref<Decals> decals = turret.AddComponent<Decals>();
  decals->Material = others->Material;
  decals->Tint = others->Tint;
  decals->AtlasColumns = others->AtlasColumns;
  decals->SurfaceTiles = others->SurfaceTiles;
  decals->BaseSize = halfWidth;
  decals->MaxDistance = others->MaxDistance;
}

}  // namespace

void WeaponLooks::AddArc(GameObject& turret) {
  // No muzzle flash, because this weapon burns no powder.
  Object::DestroyImmediate(turret.GetComponent<MuzzleEffectSettings>());
  turret.AddComponent<ArcShotEffectHolder>()->Prefab = Arc();
  Ref<TwoEndedEffect> ends = turret.AddComponent<TwoEndedEffect>();
  // The settings refer to the particles and not to their object, so the component is taken from
  // the prefab.
  ends->PrefabA = LitParticlePrefab("ArcOnSurface", Hot)->GetComponent<ParticleSystem>();
  ends->PrefabB = LitParticlePrefab("ArcOnTarget", Cool)->GetComponent<ParticleSystem>();
  ends->Distance = 0.2f;
  // The target is on the outer object and the particles are on a child, so `AimedParticles` turns
  // only the child and leaves the place itself as it is.
  turret.AddComponent<AimedEffectSettings>()->Effect = GameObject::Prefab("ArcAimPlace", [](GameObject& place) {
    const Ref<AimedEffectTarget> target = place.AddComponent<AimedEffectTarget>();
    place.Child("ArcAim", [&](GameObject& aim) {
      AddParticles(aim, {Cool});
      aim.AddComponent<ParticleReplay>();
      aim.AddComponent<AimedParticles>()->Target = target;
    });
  });
  // Must come before `AddDecals`, which copies the surface tiles. In the other order, the interval
  // decals would keep the tiles that the turret had before.
  LeaveBurnMarks(turret);
  AddDecals<IntervalDecalSettings>(turret, 0.2f);
  AddSlot<IdleLoopSlot>(turret, "WeaponRests", 3, true);
  AddSlot<FiringLoopSlot>(turret, "WeaponFires", 2, true);
  AddSlot<TargetLoopSlot>(turret, "Target", 2, true);
  Ref<PositionedLoopSound> end = turret.AddComponent<PositionedLoopSound>();
  end->Prefab = Sound("ArcEnd", 1, true);
  // Here A is for targets and B for surfaces, the other way round than `PrefabA` and `PrefabB` of
  // the `TwoEndedEffect` above.
  end->ClipA = New<AudioClip>("ArcOnTarget", 1.0f);
  end->ClipB = New<AudioClip>("ArcOnSurface", 1.0f);
  // The name comes from the driver that was just added, so the driver and the spinning barrel use
  // the same one.
  BarrelMotion::AddSpin(turret, turret.AddComponent<ReversibleStateDriver>()->SpeedName);
}

void WeaponLooks::AddSpray(GameObject& turret) {
  turret.AddComponent<FlashLightEffectHolder>()->Prefab = Flash();
  // The jet needs to know how far the muzzle is in front of its parent, so the turret must already
  // have at least one muzzle point.
  turret.AddComponent<MuzzleParticleSettings>()->Prefab =
      Jet(turret.GetComponent<MuzzlePoints>()->Points[0]->LocalPosition().Z);
  turret.AddComponent<BeamEmitter>();
  LeaveBurnMarks(turret);
  AddSlot<SpinUpSlot>(turret, "SpinUp", 0.5f);
  AddSlot<SpinLoopSlot>(turret, "Spin", 2, true);
  Ref<HeldTriggerSound> hiss = turret.AddComponent<HeldTriggerSound>();
  // This is a source on the turret and not a prefab, because `HolderSoundSystem` plays and stops
  // it directly. It loops, so it lasts for as long as the weapon fires.
  hiss->Source = AddSound(*turret.Child("Hiss"), {"Hiss", 2, GameMixers::Get().BattleSounds, true});
  BarrelMotion::AddSpin(turret, turret.AddComponent<RampStateDriver>()->ValueName);
}

/// Adds effects where a shot hits.
static void AddColdFire(GameObject& turret) {
  // Surge, bolt and seeker share these effects, so a change here alters all three. The flare gets
  // a lifetime of 0.5 for a burst of 0.4, and the glow 1 for 0.8, so neither is removed before its
  // particles are gone.
  Ref<AlongAimEffectSettings> flare = turret.AddComponent<AlongAimEffectSettings>();
  flare->Prefab = BurstPrefab("BoltFlare", Cool, 0.4f);
  flare->Lifetime = 0.5f;
  flare->Distance = 0.3f;
  Ref<HitPointEffectSettings> glow = turret.AddComponent<HitPointEffectSettings>();
  glow->Prefab = BurstPrefab("BoltHit", Cool, 0.8f);
  glow->Lifetime = 1;
  glow->BackOffset = 0.2f;
  turret.AddComponent<AttachedHitEffectSettings>()->Prefab = BurstPrefab("BoltEmbers", Hot, 3);
  turret.AddComponent<HitMarkEffectSettings>()->Prefab = BurstPrefab("BoltMark", Color::White, 0.3f);
}

void WeaponLooks::AddSurge(GameObject& turret) {
  EffectPrefabs::AddTracer(turret);
  AddColdFire(turret);
}

void WeaponLooks::AddBolt(GameObject& turret) {
  Ref<TwoPointBeamSettings> bolt = turret.AddComponent<TwoPointBeamSettings>();
  bolt->MiddlePrefab = BoltPiece("BoltMiddle");
  bolt->EndPrefab = BoltPiece("BoltEnd");
  // Particles that show the bolt gathering at the muzzle before the shot.
  turret.AddComponent<MuzzleParticleEffectSettings>()->Prefab =
      GameObject::Prefab("BoltGathers", [](GameObject& object) {
        AddParticles(object, {Cool});
        object.AddComponent<ParticleReplay>();
      });
  AddColdFire(turret);
  AddSlot<HoldLoopSlot>(turret, "Hold", 1, true);
  AddSlot<FullChargeSlot>(turret, "FullCharge", 2, true);
  AddSlot<SightLoopSlot>(turret, "Sight", 2, true);
  // The four sounds are kept together on one prefab, and the turret refers only to that. They are
  // plain sources, so they play without a fade.
  turret.AddComponent<QuartetSoundSettings>()->Prefabs = GameObject::Prefab("SightSoundPrefabs", [](GameObject& sight) {
    Ref<QuartetSoundPrefabs> sounds = sight.AddComponent<QuartetSoundPrefabs>();
    sounds->Sound1 = PlainSound("SightComes", 0.4f);
    sounds->Sound2 = PlainSound("SightIsThere", 0.3f);
    sounds->Sound3 = PlainSound("SightGoes", 0.3f);
    sounds->Sound4 = PlainSound("SightShot", 0.8f);
  });

  BarrelMotion::AddDrawBack(turret, *AddDriver<TwoClipFitDriver>(turret, 0.5f, 0.5f));
  turret.AddComponent<FitEventRelay>()->SetEnabled(false);  // enabled when it is bound to a weapon
  Ref<FitSoundSlots> moves = turret.AddComponent<FitSoundSlots>();
  // All five slots have the same type, so each is on its own child, and `FitSoundSlots` refers to
  // them one by one. As `PlayerSlot`s they get sounds with a `SoundPlayer`.
  moves->SlotA = AddSlot<PlayerSlot>(*turret.Child("FitRests"), "FitRests", 1);
  moves->SlotB = AddSlot<PlayerSlot>(*turret.Child("FitBegins"), "FitBegins", 0.5f);
  moves->SlotC = AddSlot<PlayerSlot>(*turret.Child("FitTurns"), "FitTurns", 0.5f);
  moves->SlotD = AddSlot<PlayerSlot>(*turret.Child("FitTurned"), "FitTurned", 0.3f);
  moves->SlotE = AddSlot<PlayerSlot>(*turret.Child("FitEnds"), "FitEnds", 0.5f);
}

void WeaponLooks::AddPellets(GameObject& turret) {
  EffectPrefabs::AddCartridges(turret);
  Ref<TracerSparkSettings> pellets = turret.AddComponent<TracerSparkSettings>();
  pellets->TracerParticles = ParticlePrefab("Pellets", {Hot, 1, false})->GetComponent<ParticleSystem>();
  // `TracerSparkSystem` reads this speed to work out each pellet's velocity and lifetime, so the
  // lifetime of 1 above does not decide how far a pellet flies. It must not be zero, because the
  // distance is divided by it.
  pellets->TracerParticles->Main.StartSpeed = 100;
  pellets->SparkParticles = ParticlePrefab("PelletSparks", {Hot, 0.4f, false})->GetComponent<ParticleSystem>();
  // The system emits each pellet and spark itself. With emission on, the copies at the muzzle
  // would also emit between shots.
  for (const auto& each : {pellets->TracerParticles, pellets->SparkParticles}) each->Emission.Enabled = false;
  // The turret's surface tiles are not changed first, so these marks look like its usual ones,
  // only with their own size.
  AddDecals<ExtendedDecalSettings>(turret, 0.1f);
  Ref<HitCentreEffectSettings> burst = turret.AddComponent<HitCentreEffectSettings>();
  burst->StaticHitPrefab = BurstPrefab("PelletsOnGround", Hot, 0.8f);
  burst->TargetHitsPrefab = BurstPrefab("PelletsOnTargets", Hot, 0.8f);
  burst->StaticHitLifetime = burst->TargetHitsLifetime = 1;
  Ref<MultiClipFitDriver> barrels = turret.AddComponent<MultiClipFitDriver>();
  barrels->Clips = {New<AnimationClip>("Left", 0.4f), New<AnimationClip>("Right", 0.4f)};
}

void WeaponLooks::AddLauncher(GameObject& turret) {
  AddShells(turret);
  turret.AddComponent<BounceSpawnerComponent>()->Spawner = AddImpactSound(turret, "ShellBounces");
  turret.AddComponent<BeamGroup>()->BeamPrefab = GuideBeam();
  // Below the muzzle. From the muzzle, where the sight has its camera, the line would cross the player's view.
  turret.GetComponent<MuzzlePoints>()->Points[0]->GetGameObject()->Child("BeamStart", [](GameObject& start) {
    start.GetTransform()->SetLocalPosition({0, -0.3f, 0});
    start.AddComponent<BeamStartAnchor>();
  });
  // The beam is built in white, and its red comes from here.
  turret.AddComponent<BeamTint>()->Tint = Color::Red;
}

void WeaponLooks::AddRocket(GameObject& turret) {
  AddShells(turret);
  // Differs from the launcher in what triggers the sound: the component for surfaces and not the
  // one for bounces.
  turret.AddComponent<SurfaceSpawnerComponent>()->Spawner = AddImpactSound(turret, "ShellStrikes");
}

void WeaponLooks::AddRepeater(GameObject& turret) {
  EffectPrefabs::AddCartridges(turret);
  EffectPrefabs::AddTracer(turret);
  AddSlot<HoldLoopSlot>(turret, "Hold", 1, true);
  // The first clip takes 0.4 s and the second 1 s. The driver must exist before `AddMagazine`,
  // which connects the magazine to it.
  const Ref<TwoPhaseClipDriver> magazine = AddDriver<TwoPhaseClipDriver>(turret, 0.4f, 1);
  magazine->SetEnabled(false);  // enabled when it is bound to a weapon
  BarrelMotion::AddMagazine(turret, *magazine);
}

void WeaponLooks::AddSeeker(GameObject& turret) {
  // The seeker adds no prefabs of its own: it combines the shared tracer and hit effects with a
  // looping sound for holding the trigger.
  EffectPrefabs::AddTracer(turret);
  AddColdFire(turret);
  AddSlot<HoldLoopSlot>(turret, "Hold", 1, true);
}

}  // namespace game
