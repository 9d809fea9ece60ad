/*
 * Runs the map and sweep systems inside an engine and checks what reaches the scene objects. The
 * base fixture installs a chosen few systems, adds a listener, starts the engine and then
 * publishes the settings. Tests drive the systems by adding and removing components and by
 * scheduling events. The listener writes asset requests and keyed effects into one shared list, so
 * the tests can compare their order or number. The derived fixture adds a vehicle whose parts are
 * tied together by a group component and whose sweep belongs to a kit chosen by the test.
 */
#include <gmock/gmock.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/engine/engine.h"
#include "framework/install.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/options/game_settings.h"
#include "model/options/graphics_flags.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/graphics.h"
#include "platform/machine/system_info.h"
#include "platform/runtime/runtime.h"
#include "render/materials/material_events.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/map_graphics.h"
#include "render/scenery/render_markers.h"
#include "render/shadows/shadow_caster_copies.h"
#include "render/sweeps/vehicle_sweeps.h"
#include "support/expected_errors.h"

using namespace game;
using testing::ElementsAre;

namespace {

PerRun<std::vector<std::string>> heard;

/// Notes what the systems ask for and announce.
class ListeningSystem : public EntityLookup {
 public:
  // Announcements are heard just for entities that carry the shaders, which here is the vehicle.
  struct VehicleNode : Node {
    Has<SweepShaders> Look;
  };
  ListeningSystem() {
    On<&ListeningSystem::Request>();
    On<&ListeningSystem::Announce>();
  }
  void Request(OwnedAssetRequest& request, Node&) { heard->push_back(request.Name); }
  void Announce(KeyedEffectEvent& event, VehicleNode&) {
    // The variant that ends an effect is also delivered as the base event, so the cast tells the
    // two apart: "+SecondSweep" for a start, "-SecondSweep" for an end.
    heard->push_back((dynamic_cast<KeyedFlagEventVariant*>(&event) ? "-" : "+") + std::string(event.Key));
  }
};

class MapSystems : public testing::Test {
 protected:
  MapSystems() {
    // The systems are put in before Start(). Entries outside the filter are passed over, so they
    // cannot react to the entities of a test.
    for (const Installers::Entry& entry : Installers::ListOf("EffectsInstaller.Install")) {
      const std::string_view name = entry.Name;
      if (name == "MapGraphicsSystem" || name == "SkyboxQualitySystem" || name.starts_with("SweepSystem"))
        entry.Install(engine);
    }
    engine.RegisterSystem<ListeningSystem>();
    engine.Start();
    // Published after the start but before a test or the derived fixture creates an entity, so the
    // systems find these settings when the first component arrives.
    GameSettings::Instance = settings;
  }
  IEntity& Entity() { return engine.GetEngine().CreateEntity("thing"); }
  IEntity& AddMap(const Ref<GameObject>& root = GameObject::Create("Map")) {
    IEntity& map = Entity();
    map.AddComponentOf<MapRootComponent>([&](auto& component) { component.Root = root; });
    return map;
  }

  Runtime runtime;
  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  std::shared_ptr<GameSettings> settings = std::make_shared<GameSettings>();
};

/// A vehicle of two parts.
class Sweeps : public MapSystems {
 protected:
  Sweeps() {
    group = std::make_shared<VehicleGroupComponent>(vehicle.Id());
    vehicle.AddComponent(group);
    Ref<SweepShaders> shaders = GameObject::Create("Hull")->AddComponent<SweepShaders>();
    shaders->Enemy = glow;
    vehicle.AddComponent(shaders);
    vehicle.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = NewRenderer(); });
  }
  Ref<Renderer> NewRenderer() {
    Ref<Renderer> renderer = GameObject::Create("Part")->AddComponent<MeshRenderer>();
    // The starting shader differs from glow, so a sweep that swaps the shader can be told from one
    // that does nothing.
    renderer->SetMaterial(New<Material>(Shader::Find(Shader::Define({.Name = "Paint"}))));
    return renderer;
  }
  template <class Kit>
  void AddKit() {
    // Sweep and Builder are filled in before the kit joins the vehicle, because joining is what
    // shows the kit to the systems.
    Ref<Kit> kit = sweep->GetGameObject()->AddComponent<Kit>();
    kit->Sweep = sweep;
    kit->Builder = sweep->GetGameObject()->AddComponent<SweepBuilder>();
    vehicle.AddComponent(kit);
  }
  void AddPart() {
    IEntity& part = Entity();
    // The shared group is the link between part and vehicle; without it a sweep of the vehicle
    // could not find the turret.
    part.AddComponent(group);
    part.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = turret->GetGameObject(); });
    part.AddComponentOf<PartRendererComponent>([&](auto& look) { look.Renderer = turret; });
    part.AddComponent(turret->GetGameObject()->AddComponent<SweptPartComponent>());
  }

  IEntity& vehicle = Entity();
  std::shared_ptr<VehicleGroupComponent> group;
  Ref<Shader> glow = Shader::Find(Shader::Define({.Name = "Glow"}));
  Ref<Renderer> turret = NewRenderer();
  Ref<MaterialSweep> sweep = GameObject::Create("Sweep")->AddComponent<MaterialSweep>();
};

}  // namespace

TEST_F(MapSystems, DetailIsSetUpOnlyBeyondTheLeastDistance) {
  test::ExpectErrors(1);  // of the one build that is tried: there is nothing to scatter
  // The limit itself is not enough: at 0.1 the scatter keeps its density of 1 and the authored
  // renderer its shadows, at 0.11 both are changed. The shadow copies are added in either case.
  for (float distance : {0.1f, 0.11f}) {
    Ref<GameObject> root = GameObject::Create("Map");
    Ref<DetailScatter> scatter = root->Child("Grass")->AddComponent<DetailScatter>();
    Ref<Renderer> authored = scatter->GetGameObject()->AddComponent<MeshRenderer>();
    settings->DetailDistance = distance;
    settings->DetailParamC = 0.4f;
    AddMap(root);
    const bool isBuilt = distance > 0.1f;
    EXPECT_EQ(scatter->Density, isBuilt ? 0.4f : 1);
    EXPECT_EQ(authored->ShadowCastingMode, isBuilt ? ShadowCasting::Off : ShadowCasting::On);
    EXPECT_TRUE(root->GetComponent<ShadowCasterCopies>());
  }
}

TEST_F(MapSystems, OptionsReachTheSettingsTheShadersAndTheMarkedObjects) {
  settings->QualityLevelIndex = 2;
  IEntity& options = Entity();
  options.AddComponentOf<GraphicsFlags>(
      [](GraphicsFlags& flags) { flags.Custom = flags.Glow = flags.Vignette = true; });
  EXPECT_THAT((std::array{settings->CustomGraphics, settings->CustomEffect1, settings->CustomEffect2,
                          settings->CustomEffect3, settings->CustomEffect4, settings->CustomEffect5}),
              ElementsAre(true, false, true, false, false, true));
  options.AddComponentOf<MapRenderMarkerSettings>(
      [](auto& markers) { markers.MarkerValue = !(markers.MarkedRenderersOn = false); });
  EXPECT_EQ(*Shader::GlobalMaximumLod, 300);

  Ref<GameObject> root = GameObject::Create("Map");
  Ref<RenderMarkerSettings> marked = root->AddComponent<RenderMarkerSettings>();
  Ref<Behaviour> lamp = root->AddComponent<RenderMarker>()->Target = root->AddComponent<Light>();
  AddMap(root);
  EXPECT_FALSE(lamp->Enabled());
  EXPECT_EQ(marked->Value, 1);
}

TEST_F(MapSystems, OnlyAGoodMachineAsksForTheBetterSky) {
  Ref<HighQualitySky> sky = GameObject::Create("Sky")->AddComponent<HighQualitySky>();
  sky->Path = "Skies/Storm";
  Entity().AddComponent(sky);
  using enum GraphicsDeviceType;
  // Asking takes more than 512 of memory or Direct3D 11, as the first three rows show. The OpenGL
  // rows have memory to spare and are still refused, with a quality of 1 or with format 24 or 25
  // missing.
  const struct {
    int Memory;
    GraphicsDeviceType Device;
    int Quality, MissingFormat;
    bool Asks;
  } cases[] = {{512, Direct3D9, 2, 0, false}, {513, Direct3D9, 2, 0, true}, {512, Direct3D11, 2, 0, true},
               {4096, OpenGL, 1, 0, false},   {4096, OpenGL, 5, 24, false}, {4096, OpenGL, 5, 25, false}};
  for (const auto& each : cases) {
    SystemInfo::GraphicsMemorySize = each.Memory;
    SystemInfo::GraphicsDeviceType = each.Device;
    SystemInfo::MissingTextureFormats = std::set{each.MissingFormat};
    settings->QualityLevelIndex = each.Quality;
    // A new map brings a new decision, and a request left over from an earlier row would be
    // counted again.
    heard->clear();
    AddMap();
    // The row number, found from the address; this works because each is a reference into the
    // array and not a copy.
    EXPECT_EQ(heard->size(), each.Asks) << &each - cases;
  }
  test::ExpectErrors(1);
  // A mesh is not a material, so it is reported and the sky stays unset.
  Entity().AddComponentOf<SkyMaterialComponent>([](auto& loaded) { loaded.Asset = New<Mesh>(); });
  EXPECT_FALSE(*RenderSettings::Skybox);
}

TEST_F(Sweeps, AMarkedOneRunsWhileItIsWanted) {
  sweep->DurationOverride = 5;
  AddKit<MarkedSweepKit>();
  AddPart();
  vehicle.AddComponentOf<SweepWantedMarker>();
  EXPECT_TRUE(sweep->Enabled());
  EXPECT_EQ(turret->Material()->Shader(), glow);
  // Destruction ends the sweep although the marker is still there. The snap then starts it again,
  // which is the third entry, and removing the marker ends it for good.
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_FALSE(sweep->Enabled());
  engine.GetEngine().ScheduleEventOfType<MovementSnappedEvent>(vehicle);
  vehicle.RemoveComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_THAT(*heard, ElementsAre("+SecondSweep", "-SecondSweep", "+SecondSweep", "-SecondSweep"));
}

TEST_F(Sweeps, TheirShaderTellsWhoseVehicleItIs) {
  SweepShaders& shaders = vehicle.GetComponentOf<SweepShaders>();
  shaders.Own = Shader::Find(Shader::Define({.Name = "OwnGlow"}));
  shaders.Ally = Shader::Find(Shader::Define({.Name = "AllyGlow"}));
  AddKit<MarkedSweepKit>();
  AddPart();
  // Starts the sweep and reads the shader it put on the turret. Nothing stops it between two
  // calls, so the shader has to be chosen anew at each start.
  auto shown = [&] {
    engine.GetEngine().ScheduleEventOfType<SweepStartEvent>(vehicle);
    return turret->Material()->Shader()->Name();
  };
  IEntity& own = Entity();
  own.AddComponentOf<DriveInputComponent>();
  own.JoinGroup<TeamGroupComponent>(1);
  // The entity with the drive input is in team 1 and the vehicle in none, so the vehicle counts as
  // an enemy.
  EXPECT_EQ(shown(), "Glow");
  vehicle.JoinGroup<TeamGroupComponent>(1);
  EXPECT_EQ(shown(), "AllyGlow");
  // Taken away before the vehicle gets it, so the two entities do not both count as the player's
  // own.
  own.RemoveComponentOf<DriveInputComponent>();
  vehicle.AddComponentOf<DriveInputComponent>();
  EXPECT_EQ(shown(), "OwnGlow");
}

TEST_F(Sweeps, ATimedOneEndsByItselfOrWithItsCause) {
  AddPart();
  AddKit<TimedSweepKit>();
  IEntity& effect = Entity();
  effect.AddComponent(group);
  effect.AddComponentOf<SweepLengthComponent>([](auto& length) { length.Milliseconds = 1500; });
  EXPECT_EQ(std::pair(sweep->Cycles, sweep->PauseTime), std::pair(1, 0.25f));
  EXPECT_THAT(*heard, ElementsAre("+FirstSweep"));
  // Two seconds outlast the 1500 ms, so the sweep ends while the component that caused it is still
  // there.
  runtime.Advance(2, 0.05f);
  EXPECT_THAT(*heard, ElementsAre("+FirstSweep", "-FirstSweep"));

  // That run is already over, so removing its cause announces nothing. The second run is cut off
  // long before its 9000 ms and adds one start and one end, four entries in all.
  effect.RemoveComponentOf<SweepLengthComponent>();
  effect.AddComponentOf<SweepLengthComponent>([](auto& length) { length.Milliseconds = 9000; });
  effect.RemoveComponentOf<SweepLengthComponent>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_EQ(heard->size(), 4u);
}

TEST_F(Sweeps, OneThatStartedItselfStopsWithItsMarkerOrItsKit) {
  AddKit<SelfStartedSweepKit>();
  AddPart();
  // Playing the sweep directly announces nothing; the start is heard when the marker comes and the
  // end when it goes.
  sweep->PlayLooping(glow);
  vehicle.AddComponentOf<SweepWantedMarker>();
  vehicle.RemoveComponentOf<SweepWantedMarker>();
  EXPECT_FALSE(sweep->Enabled());
  sweep->PlayLooping(glow);
  // Losing the kit announces an end although this second run had no announced start, so the list
  // has one end more than starts.
  vehicle.RemoveComponentOf<SelfStartedSweepKit>();
  EXPECT_FALSE(sweep->Enabled());
  EXPECT_THAT(*heard, ElementsAre("+ThirdSweep", "-ThirdSweep", "-ThirdSweep"));
}
