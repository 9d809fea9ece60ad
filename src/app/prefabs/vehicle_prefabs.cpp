/*
 * Builds the prefabs that make up a vehicle, from its body with colliders to its painted hull,
 * turret, menu models and flag, and registers makers for them with AssetBundle while the program
 * starts. The tables of hulls and guns supply the names for the keys and the measurements for
 * boxes, mounts and muzzles. A maker passes its table entry to a builder, and hulls and paints
 * also take a paint name from source.Argument. Medium and MediumTurret stand apart: they return
 * components for driving and aiming, not prefabs.
 */
#include "app/prefabs/vehicle_prefabs.h"

#include <algorithm>

#include "audio/players/sound_prefabs.h"
#include "audio/prefabs/game_sounds.h"
#include "audio/vehicle/damage_sounds.h"
#include "audio/weapons/point_sound.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/push_off.h"
#include "battle/vehicle/driving/speed_ramp.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "framework/make.h"
#include "framework/scene/entity_behaviour.h"
#include "fx/fading/shrink_fade.h"
#include "fx/tracks/vehicle_tracks.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/carried_part.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/vehicle_looks.h"
#include "fx/vehicle_model/vehicle_shapes.h"
#include "fx/vehicle_model/wreck_looks.h"
#include "fx/weapons/effect_prefabs.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "model/vehicle/shown_vehicle.h"
#include "model/vehicle/vehicle_heights.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "render/decals/decal_prefabs.h"
#include "render/shadows/shadow_atlas.h"
#include "render/sweeps/sweep_prefabs.h"
#include "services/math/game_layers.h"
#include "services/math/math_util.h"
#include "services/scene/one_shot_sound.h"

namespace game {

namespace {

// Fields that an entry leaves out keep the defaults of HullKind; Medium, for instance, sets no
// Plates. The empty first entry is the lightest hull, which StretchPlaces measures the others
// against. Names become part of the registered keys, so they must differ.
constexpr HullKind Hulls[] = {
    {},
    {.Name = "Medium", .Width = 3.2f, .Length = 6.2f, .Height = 1.7f, .Nose = 2.4f, .Wheels = 7, .EngineTone = 0.89f},
    {.Name = "Heavy",
     .Width = 3.5f,
     .Length = 6.4f,
     .Height = 1.8f,
     .Nose = 0.4f,
     .Wheels = 7,
     .Plates = 3,
     .EngineTone = 0.79f},
    {.Name = "Siege",
     .Width = 3.8f,
     .Length = 6.6f,
     .Height = VehicleHeights::HighestHull,
     .Nose = 2.2f,
     .Wheels = 7,
     .Plates = 8,
     .EngineTone = 0.71f}};
constexpr GunKind Guns[] = {{},
                            VehiclePrefabs::HeavyGun,
                            VehiclePrefabs::ArcGun,
                            VehiclePrefabs::SprayGun,
                            VehiclePrefabs::PelletGun,
                            VehiclePrefabs::LauncherGun,
                            VehiclePrefabs::SurgeGun,
                            VehiclePrefabs::RepeaterGun,
                            VehiclePrefabs::SeekerGun,
                            VehiclePrefabs::RocketGun};

struct PaintKind {
  std::string_view Name;
  Color32 Color;
  // AddTo deals only with HasPatches. ChangesColour is left to the callers, because Hull answers
  // it with AddColourChange and the menu's Paint with CycleColours.
  bool ChangesColour = false, HasPatches = false;

  void AddTo(GameObject& paint) const {
    paint.AddComponent<VehiclePaint>()->Color = Color;
    if (HasPatches) VehicleLooks::AddCamouflage(paint);
  }
};
constexpr PaintKind Paints[] = {{"Sand", {194, 178, 128}},
                                {"Forest", {112, 132, 82}, false, true},
                                {"Steel", {140, 138, 132}},
                                {"Clay", {158, 118, 88}},
                                {"Prism", {255, 255, 255}, true}};

/// Finds a paint by its name. Without a name, returns the first paint, which all players have.
const PaintKind& FindPaint(const std::string& name) {
  if (name.empty()) return Paints[0];
  // The match is exact, including upper and lower case: "Sand" is found, but "sand" ends in the
  // exception. The result refers to an entry of the constant table, so callers may keep the
  // reference.
  const auto* found = std::ranges::find(Paints, name, &PaintKind::Name);
  if (found == std::end(Paints)) throw FormatError("unknown paint: " + name);
  return *found;
}

Ref<BoxCollider> AddBox(GameObject& object, const Vector3& centre, const Vector3& size) {
  Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
  box->Center = centre;
  box->Size = size;
  return box;
}

Ref<Mesh> BoxMesh(const Vector3& centre, const Vector3& size) {
  std::vector<Vector3> corners;
  // The three bits of i choose the side on X, Y and Z. For i = 5, binary 101, side is (0.5, -0.5,
  // 0.5), so with centre (0, 1, 0) and size (2, 2, 4) the corner is (1, 0, 2).
  for (int i = 0; i < 8; ++i) {
    Vector3 side(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    corners.push_back(centre + Vector3::Scale(side, size));
  }
  return MathUtil::ConvexHullMesh(corners);
}

// The box reaches from 0.3 up to the full height of the hull. Medium, 1.7 high, gets its centre at
// 0.15 + 0.85 = 1.0 and a box height of 1.4, which spans 0.3 to 1.7.
Ref<Mesh> HullShape(const HullKind& kind) {
  return BoxMesh({0, 0.15f + kind.Height / 2, 0}, {kind.Width, kind.Height - 0.3f, kind.Length});
}

// The turret's place is the middle of the hull's top. Hull and HullModel look this child up by its
// name afterwards, so the name must stay in step with their calls of Find.
void AddMount(GameObject& object, const HullKind& kind) {
  object.Child("Mount", [&](GameObject& mount) {
    mount.AddComponent<MountPointMarker>();
    mount.GetTransform()->SetLocalPosition({0, kind.Height, 0});
  });
}

/// Scales the positions of a hull's parts to the size of the hull. The parts were placed for the lightest hull.
void StretchPlaces(GameObject& hull, const HullKind& kind) {
  // For the lightest hull the factors are 1 and nothing moves; a hull twice as long would move a
  // part from Z = 1.5 to Z = 3. Only the positions of direct children change, not their sizes, and
  // a second call would stretch them again.
  constexpr HullKind light;
  const Vector3 stretch(kind.Width / light.Width, kind.Height / light.Height, kind.Length / light.Length);
  for (int i = 0; i < hull.GetTransform()->ChildCount(); ++i) {
    Transform& child = *hull.GetTransform()->GetChild(i);
    child.SetLocalPosition(Vector3::Scale(child.LocalPosition(), stretch));
  }
}

Ref<GameObject> HitSound() {
  return GameObject::Prefab("VehicleHitSound", [](GameObject& object) {
    Ref<OneShotSound> sound = object.AddComponent<OneShotSound>();
    sound->Source = AddSound(object, {"VehicleHit", 0.8f, GameMixers::Get().Surroundings});  // equally loud everywhere
  });
}

}  // namespace

Ref<GameObject> VehiclePrefabs::Body(const HullKind& kind) {
  return GameObject::Prefab(FormatText("{0}Body", kind.Name), [&](GameObject& body) {
    body.AddComponent<CollisionHolderComponent>();
    body.AddComponent<PushOff>();
    // Three of the colliders share this box, which spans 0.6 to the height of the hull. For Medium
    // the centre is at 0.3 + 0.85 = 1.15 and the height is 1.1, so it ends at 1.7.
    auto part = [&](GameObject& object) {
      AddBox(object, {0, 0.3f + kind.Height / 2, 0}, {kind.Width, kind.Height - 0.6f, kind.Length});
    };
    // The children take their names from VehicleColliders by index, so a new order in that list
    // needs the same change here, or the boxes would get each other's names.
    auto name = [](int index) { return std::string(VehicleColliders::Names[index]); };
    // The bounds have the same height for all hulls, because their centre is the vehicle's position.
    body.Child(name(0), [&](GameObject& bounds) {
      AddBox(bounds, {0, 0.8f, 0}, {kind.Width + 0.2f, 1.6f, kind.Length + 0.2f});
    });
    body.Child(name(1), [&](GameObject& ground) { ground.Child("Hull", part); });
    body.Child(name(2), part);
    body.Child(name(3), part);
    body.Child(name(4), [&](GameObject& target) {
      constexpr float top = VehicleHeights::HighestMuzzle + 0.2f;  // high enough for every level shot
      // Starts at 0.6 like the hull's box but ends at top, whatever the height of the hull. If top
      // were 2.6, the centre would be at 1.6 and the height would be 2.
      AddBox(target, {0, (0.6f + top) / 2, 0}, {kind.Width, top - 0.6f, kind.Length});
    });
    body.Child("Shape", [&](GameObject& shape) { shape.AddComponent<MeshCollider>()->SharedMesh = HullShape(kind); });
    body.Child("TurretShape", [&](GameObject& shape) {
      // The body is built without knowing the gun, so the turret size of the default GunKind
      // stands in for whichever turret is mounted. The box rests on the hull and starts at
      // kind.Height.
      const Vector3 turret = GunKind().Turret;
      shape.AddComponent<MeshCollider>()->SharedMesh = BoxMesh({0, kind.Height + turret.Y / 2, 0}, turret);
    });
    AddMount(body, kind);
    EffectPrefabs::AddToBody(body);
  });
}

Ref<GameObject> VehiclePrefabs::Hull(const std::string& paintName, const HullKind& kind) {
  const PaintKind& paint = FindPaint(paintName);
  return GameObject::Prefab(FormatText("{0}{1}Hull", kind.Name, paint.Name), [&](GameObject& hull) {
    hull.AddComponent<EntityBehaviour>();
    Ref<PhysicMaterial> smooth = New<PhysicMaterial>();
    smooth->Friction = 0.05f;  // with more friction, the vehicle would get stuck under low objects
    hull.AddComponent<BodyMaterialComponent>()->Material = smooth;
    hull.AddComponent<DamageSoundComponent>()->Prefab = HitSound();
    GameSounds::AddToHull(hull, kind.EngineTone);
    // This depends on the name in Hulls: if that entry were renamed, the hull would lose its
    // generator without any error.
    if (std::string_view(kind.Name) == "Heavy") GameSounds::AddGenerator(hull);
    EffectPrefabs::AddToHull(hull);
    DecalPrefabs::AddToHull(hull);
    SweepPrefabs::AddToHull(hull);
    hull.AddComponent<ShadowCasterSettings>();
    // The look depends on the hull kind alone, so its name leaves out the paint: "MediumSandHull"
    // and "MediumClayHull" both use "MediumHullLook".
    hull.AddComponent<ModelAttachmentSource>()->Attachment =
        GameObject::Prefab(FormatText("{0}HullLook", kind.Name),
                           [&](GameObject& look) { VehicleLooks::AddHull(look, VehicleShapes::Hull(kind)); });
    paint.AddTo(*hull.Child("Paint"));
    VehicleLooks::AddAppearEffect(hull);
    VehicleLooks::AddFrost(hull);
    if (paint.ChangesColour) VehicleLooks::AddColourChange(hull);
    VehicleLooks::AddAerial(hull);
    VehicleLooks::AddVanishing(hull);
    VehicleLooks::AddSweep(hull);
    WreckLooks::AddToHull(hull, kind, HullShape(kind));
    // Children added before this call have their positions stretched from the lightest hull to
    // this one. The mount must come later, because AddMount already places it for this kind: at
    // 1.7 for Medium, it would otherwise be scaled a second time. The tracks, which are also given
    // the kind, come later too.
    StretchPlaces(hull, kind);
    VehicleTracks::AddToHull(hull, kind);
    AddMount(hull, kind);
    hull.AddComponent<ModelSlotSource>()->Slot = hull.GetTransform()->Find("Mount");
  });
}

void VehiclePrefabs::BuildTurret(GameObject& turret, const GunKind& gun) {
  turret.AddComponent<EntityBehaviour>();
  turret.AddComponent<ModelAttachmentSource>()->Attachment = GameObject::Prefab("PracticeBarrel", [](GameObject&) {});
  Ref<GameObject> muzzle = turret.Child("Muzzle");
  muzzle->GetTransform()->SetLocalPosition(gun.Muzzle());
  // SeenMuzzle begins at the same spot as Muzzle but is an object of its own, so one can move
  // without the other.
  Ref<GameObject> seenMuzzle = turret.Child("SeenMuzzle");
  seenMuzzle->GetTransform()->SetLocalPosition(gun.Muzzle());
  Ref<MuzzlePoints> muzzles = turret.AddComponent<MuzzlePoints>();
  muzzles->Points = {muzzle->GetTransform()};
  muzzles->SeenPoints = {seenMuzzle->GetTransform()};
  VehicleLooks::AddTurretPaint(turret);
  VehicleLooks::AddShotAnimation(turret);
  GameSounds::AddToTurret(turret);
  // A gun that streams gets only a marker for its sound. Other guns get a shot sound at their own
  // pitch and a breech sound tied to the muzzle.
  if (gun.Streams) {
    turret.AddComponent<StreamSoundMarker>();
  } else {
    GameSounds::AddShot(turret, gun.ShotPitch);
    VehicleLooks::AddBreechSound(turret, muzzle->GetTransform());
  }
  EffectPrefabs::AddToTurret(turret);
  DecalPrefabs::AddToTurret(turret);
  SweepPrefabs::AddToTurret(turret);
}

Ref<GameObject> VehiclePrefabs::Turret() {
  return GameObject::Prefab("PracticeTurret", [](GameObject& turret) {
    // Cartridges and the tracer are added here and not in BuildTurret, so other callers of
    // BuildTurret have to add them if they want them.
    BuildTurret(turret);
    EffectPrefabs::AddCartridges(turret);
    EffectPrefabs::AddTracer(turret);
  });
}

Ref<GameObject> VehiclePrefabs::TurretView(const GunKind& gun) {
  return GameObject::Prefab(FormatText("{0}TurretView", gun.Name), [&](GameObject& view) {
    Ref<TurretPhysicsComponent> physics = view.AddComponent<TurretPhysicsComponent>();
    Ref<Mesh> shape = BoxMesh({0, gun.Turret.Y / 2, 0.2f}, gun.Turret);
    VehicleLooks::AddTurret(view, VehicleShapes::Turret(gun));
    physics->TurretCollider = view.AddComponent<MeshCollider>();
    physics->TurretCollider->SharedMesh = shape;
    // The turret starts out passive: its collider is off, and its body is kinematic and detects no
    // collisions, so that physics does not push it off its place. Other code can reach both
    // components through TurretPhysicsComponent to change this.
    physics->TurretCollider->Enabled = false;
    physics->TurretBody = view.AddComponent<Rigidbody>();
    physics->TurretBody->IsKinematic = true;
    physics->TurretBody->DetectCollisions = false;
    view.Child("Joint", [&](GameObject& joint) {
      // The joining box has a child of its own because a layer applies to a whole object; on the
      // view itself, it would put the turret on Unseen as well.
      joint.Layer = ObjectLayers::Unseen;
      physics->JoiningCollider = AddBox(joint, {0, 0.1f, 0}, {1.6f, 0.2f, 1.6f});
    });
  });
}

VehicleKinds::Components VehicleKinds::Medium() {
  return {
      Make<ChassisConfigComponent>([](auto& chassis) {
        chassis.TrackWidth = 0.6f;
        chassis.RaysPerTrack = 5;
        // The rays reach 0.3 beyond the rest length, so they can still find ground that is a
        // little further away than at rest.
        chassis.MaxRayLength = 1.3f;
        chassis.RestLength = 1;
      }),
      Make<SpeedConfigComponent>([](auto& limits) {
        limits.MaxSpeed = 12;
        limits.MaxTurnSpeed = 90;
        limits.Acceleration = 8;
      }),
      Make<HandlingConfigComponent>([](auto& handling) {
        handling.BrakeAcceleration = 16;
        handling.SideGrip = 15;  // with a higher value, vehicles would tip over when they are pushed from the side
        handling.TurnAcceleration = 130;
        handling.CounterTurnAcceleration = 200;
      }),
      Make<ChassisMassComponent>([](auto& mass) { mass.Mass = 2000; }),
      Make<SuspensionDampingComponent>([](auto& suspension) { suspension.Damping = 1500; }),
      Make<RayCastRateComponent>([](auto&) {}),
      Make<SpeedRampConfigComponent>([](auto& ramp) {
        ramp.RaisedLimit = 1;
        ramp.TurnLimit = 0.5f;
        ramp.SwitchDelay = 1;
      }),
      Make<SpeedRampBaseComponent>([](auto& ramp) { ramp.Normal = ramp.Ghost = 0.8f; }),
      Make<RampModeComponent>([](auto&) {}),
      Make<SpeedRampScaleComponent>([](auto& ramp) {
        ramp.MoveScale = ramp.TurnScale = 2;
        ramp.ForwardGain = 1;
      }),
      Make<SpeedRampGainComponent>(
          [](auto& ramp) { ramp.BackwardGain = ramp.PositiveTurnGain = ramp.NegativeTurnGain = 1; }),
  };
}
VehicleKinds::Components VehicleKinds::MediumTurret() {
  return {Make<TurretConfigComponent>([](auto& turret) {
            turret.MaxSpeed = 120;  // faster than any hull turns, so that steering does not change the aim
            turret.Acceleration = 200;
          }),
          Make<FitStartComponent>([](auto& shots) { shots.Start = 1; }), Make<FitRangeComponent>([](auto&) {})};
}

// The models of vehicles in the menu, without physics.

static Ref<GameObject> HullModel(const HullKind& kind) {
  return GameObject::Prefab(FormatText("{0}HullModel", kind.Name), [&](GameObject& model) {
    model.AddComponent<EntityBehaviour>();  // keeps the components of its paints out of the parent's entity
    VehicleLooks::AddHull(model, VehicleShapes::Hull(kind));
    AddMount(model, kind);
    model.AddComponent<HullParts>()->TurretMount = model.GetTransform()->Find("Mount");
  });
}

static Ref<GameObject> TurretModel(const GunKind& gun) {
  return GameObject::Prefab(FormatText("{0}TurretModel", gun.Name),
                            [&](GameObject& model) { VehicleLooks::AddTurret(model, VehicleShapes::Turret(gun)); });
}

static Ref<GameObject> Paint(const std::string& name) {
  const PaintKind& kind = FindPaint(name);
  return GameObject::Prefab(FormatText("{0}Paint", kind.Name), [&](GameObject& paint) {
    kind.AddTo(paint);
    if (kind.ChangesColour) VehicleLooks::CycleColours(paint);
  });
}
static Ref<GameObject> PaintOfHull() {
  return GameObject::Prefab("PaintOfHull", [](GameObject& paint) {
    paint.AddComponent<VehiclePaint>();
    paint.AddComponent<SharedPaintMarker>();
  });
}

// Objects that a vehicle can carry.

static const std::string FlagShader = Shader::Define(
    {.Name = "Flag",
     .Properties = {{"_Color", PropertyKind::Color, Color::White}, {"_EffectFloat", PropertyKind::Range, 1}}});

static Ref<GameObject> Flag() {
  return GameObject::Prefab("PracticeFlag", [](GameObject& flag) {
    flag.AddComponent<EntityBehaviour>();
    flag.AddComponent<CarriedPartSettings>()->CarriedScale = 0.75f;
    flag.AddComponent<ShrinkFadeSettings>()->Duration = 1;
    flag.AddComponent<SwingCompanion>();
    flag.AddComponent<TrailingPartSwing>()->PartObject = Ref<GameObject>(&flag);
    // Both parts of the flag and the PartMaterialHolder share this one material, so a change made
    // through the holder shows on the pole and the cloth together.
    Ref<Material> cloth = New<Material>(Shader::Find(FlagShader));
    flag.AddComponent<PartMaterialHolder>()->Material = cloth;
    flag.AddComponent<ModelAttachmentSource>()->Attachment =
        GameObject::Prefab("PracticeFlagCloth", [&](GameObject& look) {
          for (const auto& [name, centre, size] : {std::tuple("Pole", Vector3(0, 1.5f, 0), Vector3(0.08f, 3, 0.08f)),
                                                   {"Cloth", {0, 2.5f, -0.7f}, {0.03f, 1, 1.4f}}}) {
            // The pole spans 0 to 3 in height. The cloth spans 2 to 3 and runs from the pole at Z
            // = 0 to Z = -1.4.
            look.Child(name, [&](GameObject& part) {
              part.AddComponent<MeshFilter>()->SetSharedMesh(BoxMesh(centre, size));
              part.AddComponent<MeshRenderer>()->SetSharedMaterial(cloth);
            });
          }
        });
  });
}

// Registers the prefabs under the names that the content uses.
static const bool areKnownToBundles = [] {
  // The makers run after this loop has ended. They refer to the table entry, which lives as long
  // as the program, but must not use the local name, which is gone after each pass. The tables are
  // constexpr and therefore ready before this initialiser runs.
  for (const HullKind& hull : Hulls) {
    const std::string name = hull.Name;
    AssetBundle::RegisterMaker(name + "Body", [&](auto&) { return VehiclePrefabs::Body(hull); });
    // A hull has one key for all its paints. The paint comes with the request as source.Argument,
    // and an empty argument gives Sand.
    AssetBundle::RegisterMaker(name + "Hull",
                               [&](auto& source) { return VehiclePrefabs::Hull(source.Argument, hull); });
    AssetBundle::RegisterMaker(name + "HullModel", [&](auto&) { return HullModel(hull); });
  }
  for (const GunKind& gun : Guns) {
    const std::string name = gun.Name;
    AssetBundle::RegisterMaker(name + "TurretView", [&](auto&) { return VehiclePrefabs::TurretView(gun); });
    AssetBundle::RegisterMaker(name + "TurretModel", [&](auto&) { return TurretModel(gun); });
  }
  AssetBundle::RegisterMaker("PracticeTurret", [](auto&) { return VehiclePrefabs::Turret(); });
  AssetBundle::RegisterMaker("PracticePaint", [](auto& source) { return Paint(source.Argument); });
  AssetBundle::RegisterMaker("PaintOfHull", [](auto&) { return PaintOfHull(); });
  AssetBundle::RegisterMaker("PracticeFlag", [](auto&) { return Flag(); });
  AssetBundle::RegisterMaker("LeaderStar", [](auto&) { return VehicleLooks::Star(); });
  return true;
}();

}  // namespace game
