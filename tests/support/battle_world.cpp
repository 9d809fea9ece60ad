/*
 * Builds a playable battle for tests. The constructor registers hand-made services, installs the
 * battle's systems, starts the engine, and then creates the tickers, the input bindings and the
 * options entity. Add puts together a vehicle and its weapon from components, as a server would,
 * and runs frames until the parts are shown. The prefabs they ask for come from a system in this
 * code, which answers within the event that brings the request.
 */
#include "support/battle_world.h"

#include "battle/input/input_service.h"
#include "battle/input/input_start.h"
#include "battle/teams/hostility.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/framework_test.h"
#include "framework/make.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "services/loop/frame_tickers.h"
#include "services/loop/game_time.h"
#include "support/chosen_systems.h"

namespace test {

using namespace game;

namespace {

/// Answers requests for prefabs immediately.
class PrefabShelfSystem : public EntityLookup {
 public:
  PrefabShelfSystem() { On<&PrefabShelfSystem::Deliver>(); }
  void Deliver(OwnedAssetRequest& request, Node& owner) {
    // Holds functions and not objects, so a prefab is asked for only when a request names it.
    static const std::map<std::string, Ref<GameObject> (*)()> shelf{
        {"PracticeBody", [] { return VehiclePrefabs::Body(); }},
        {"PracticeHull", [] { return VehiclePrefabs::Hull(); }},
        {"PracticeTurret", &VehiclePrefabs::Turret},
        {"PracticeTurretView", [] { return VehiclePrefabs::TurretView(); }}};
    if (!shelf.contains(request.Name)) return;  // the test provides the prefab itself
    // The request says which component class it wants as the answer. That class must derive from
    // LoadedAssetComponent, because the cast below does not check it.
    std::shared_ptr<IComponent> answer = owner.Entity->CreateNewComponent(*request.ComponentType, nullptr);
    // The asset is set before the component is added, so systems that react to the new component
    // find it filled.
    static_cast<LoadedAssetComponent&>(*answer).Asset = shelf.at(request.Name)();
    owner.Entity->AddComponent(answer);
  }
};

// Runs the installer lists in this order, then the single systems that are named one by one, and
// the prefab shelf last. All of it has to happen before the engine starts.
void InstallBattle(IEngineService& engine) {
  for (std::string_view list :
       {"BattleInstaller.RegisterServices", "BattleInstaller.RegisterTemplatesA", "BattleInstaller.Install",
        "BattleInstaller.RegisterCoreSystems", "BattleInstaller.RegisterWorldSystems",
        "BattleInstaller.RegisterTemplatedSystems", "NetworkStartup.RegisterSystems"}) {
    Installers::Run(list, engine);
  }
  InstallChosen(engine, {"ModelSpawnSystem", "MountedPartSystem", "EffectSpawnSystem", "DistanceCheckSystem",
                         "TrackMarkSystem", "TrackVisualSystem", "TrackWheelsSetupSystem"});
  engine.RegisterSystem<PrefabShelfSystem>();
}

}  // namespace

// Ties the global service registry to the lifetime of one BattleWorld. The services are registered
// before Compose runs, and the destructor empties the registry so that the next test can start
// anew.
struct BattleWorld::Services {
  Services() {
    ServiceRegistry::Instance().Register<IConfigProvider>(std::make_shared<HandMadeConfig>());
    ServiceRegistry::Instance().Register<IYamlService>(std::make_shared<ConverterList>());
    ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
    FrameworkComposition::Compose();
  }
  ~Services() { ServiceRegistry::Reset(); }
};

// The members are initialised in the order of their declaration: the runtime first, then the
// services, and then the engine, which can be injected only once the services exist. Destruction
// goes the other way, so the registry is reset while the runtime is still there.
BattleWorld::BattleWorld(const std::function<void(IEngineService&)>& install)
    : services(new Services), engine(&*Injected<IEngineService>()) {
  InstallBattle(*engine);
  // The parameter is an empty function by default, and calling that would throw.
  if (install) install(*engine);
  Injected<IEngineInternal>()->Start();
  GameObject::Create("Game", [](GameObject& object) {
    object.AddComponent<PhaseTicker>();
    object.AddComponent<FrameTicker>();
    object.AddComponent<InputBindingsLoader>()->BindingPrefabs = {VehicleBindings(), CameraBindings(), HudBindings()};
  });
  Injected<IInputService>()->ActivateContext(InputContexts::MouseLook);
  options = &Engine().CreateEntity("Options");
  options->AddComponentOf<SteeringOptionComponent>();
  options->AddComponentOf<MouseAimSettingsComponent>();
}

// Is defined here because the unique_ptr can delete Services only where that struct is complete.
BattleWorld::~BattleWorld() = default;

Ref<GameObject> BattleWorld::Ground(const Vector3& centre, const Vector3& size, const Vector3& euler) {
  return GameObject::Create("Ground", [&](GameObject& ground) {
    ground.GetTransform()->SetPose(centre, Quaternion::Euler(euler));
    ground.IsStatic = true;
    ground.Layer = 11;
    ground.AddComponent<BoxCollider>()->Size = size;
    // The child gets no pose of its own, so its box has the same size and place as the one of the
    // ground and differs only in its layer.
    ground.Child("Seen", [&](GameObject& seen) {
      seen.Layer = 23;
      seen.AddComponent<BoxCollider>()->Size = size;
    });
  });
}

// The box is 10 high and its centre is at y = -5, so its top is at y = 0.
void BattleWorld::LevelGround() { Ground({0, -5, 0}, {400, 10, 400}); }

// The order of the steps matters: groups and server data come first, then the extras, then the
// names of the parts, and the weapon last. Only then do the frames run in which the prefabs are
// delivered and the vehicle is assembled.
BattleVehicle BattleWorld::Add(const VehicleOrder& order) {
  IEntity& vehicle = Engine().CreateEntity("Vehicle");
  vehicle.AddOwnGroup<VehicleGroupComponent>();
  vehicle.AddOwnGroup<PlayerGroupComponent>();
  vehicle.JoinGroup<TeamGroupComponent>(order.Side);
  vehicle.AddComponentOf<TargetMarkerComponent>();
  vehicle.AddComponentOf<CollidableVehicleComponent>();
  for (auto& component : VehicleKinds::Medium()) vehicle.AddComponent(component);
  vehicle.AddComponent(Make<MovementRevisionComponent>([](auto& revision) { revision.Revision = 1; }));
  vehicle.AddComponent(Make<HealthRangeComponent>([](auto& health) { health.Value = 1000; }));
  vehicle.AddComponent(Make<HealthComponent>([](auto& health) { health.Value = 1000; }));
  vehicle.AddComponent(Make<SpawnMovementComponent>([&](auto& spawn) {
    // The slope is negated because a positive pitch lowers the front: a Slope of 10 becomes a
    // pitch of -10.
    spawn.State.Orientation = Quaternion::Euler(-order.Slope, order.Heading, 0);
    // The 0.8 is turned with the vehicle, so on a slope it lifts the vehicle at right angles to
    // the ground and not straight up.
    spawn.State.Position = order.Position + spawn.State.Orientation * Vector3(0, 0.8f, 0);
  }));
  if (order.IsGhost) vehicle.AddComponentOf<GhostComponent>();
  if (order.IsOwn) vehicle.AddComponentOf<DriveInputComponent>();
  if (order.Extras) order.Extras(vehicle);
  vehicle.AddComponent(Make<VehiclePartsComponent>([](auto& parts) {
    parts.Body = "PracticeBody";
    parts.Hull = "PracticeHull";
    parts.TurretView = "PracticeTurretView";
  }));

  IEntity& weapon = AddGun(vehicle);
  // Waits at most 120 frames, which is 2 s, and goes on even if the parts have not been shown by
  // then.
  for (int frame = 0; frame < 120 && !vehicle.HasComponentOf<PartsShownMarker>(); ++frame) Frame();
  // Control is enabled only after the wait, so the vehicle does not drive off while it is being
  // built.
  if (order.IsEnabled) vehicle.AddComponentOf<ControlEnabledComponent>();
  return {&vehicle, &weapon};
}

// The weapon joins the groups of its vehicle, and the team key is read from the vehicle, which
// must therefore have its groups already. No frame runs here, so a caller other than Add has to
// run some before the turret can appear.
IEntity& BattleWorld::AddGun(IEntity& vehicle) {
  IEntity& weapon = Engine().CreateEntity("Weapon");
  weapon.JoinGroup<VehicleGroupComponent>(vehicle);
  weapon.JoinGroup<PlayerGroupComponent>(vehicle);
  weapon.JoinGroup<TeamGroupComponent>(vehicle.GetComponentOf<TeamGroupComponent>().Key);
  for (auto& component : VehicleKinds::MediumTurret()) weapon.AddComponent(component);
  weapon.AddComponent(Make<WeaponKindComponent>([](auto& kind) { kind.Kind = 1; }));
  weapon.AddComponent(Make<WeaponPartsComponent>([](auto& parts) { parts.Turret = "PracticeTurret"; }));
  return weapon;
}

void BattleWorld::Run(float seconds) { runtime.Advance(seconds, 1 / 60.0f); }

// Needs the RigidbodyComponent, so this and the methods below that use it work only once the
// vehicle has its body.
Rigidbody& BattleVehicle::Body() const { return *Vehicle->GetComponentOf<RigidbodyComponent>().Rigidbody; }
Vector3 BattleVehicle::Position() const { return Body().Position(); }
// Takes only the part of the velocity along the forward direction: driving backwards gives a
// negative speed, and sliding sideways gives 0.
float BattleVehicle::Speed() const { return Vector3::Dot(Body().Velocity(), Body().GetTransform()->Forward()); }
Ref<GameObject> BattleVehicle::Turret() const { return Weapon->GetComponentOf<SceneObjectComponent>().GameObject; }

}  // namespace test
