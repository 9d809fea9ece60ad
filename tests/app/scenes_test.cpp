/*
 * Checks how scenes are exchanged: which root objects survive, and how a loaded map or menu is
 * bound to the entity that asked for it. The fixture installs the scene systems, defines small
 * maps in code and counts the release and ready events through SceneDiary. A test shares an entity
 * with a scene path, runs some frames and looks at the root component and the remaining objects.
 * Objects are destroyed with a delay, so their absence is checked after a run.
 */
#include "app/app_test.h"
#include "app/scenes/scene_loader.h"
#include "app/scenes/scene_switch.h"
#include "content/assets/asset_request.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "model/session.h"
#include "platform/core/testing.h"
#include "services/scene/scene_names.h"
#include "services/scene/scene_release.h"

using namespace game;
using testing::ElementsAre;

namespace {

// Shared by all tests of the process, so the fixture sets both back to zero before the diary is
// registered.
int released, ready;

class SceneDiary : public EntityLookup {
 public:
  SceneDiary() {
    On<&SceneDiary::CountRelease>();
    On<&SceneDiary::CountReady>();
  }
  void CountRelease(SceneReleaseEvent&) { ++released; }
  void CountReady(BattleReadyEvent&, Node&) { ++ready; }
};

/// Builds a map that has objects with these ids.
void BuildMap(std::initializer_list<int> ids) {
  GameObject::Create("SceneRoot", [&](GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    for (int id : ids) root.Child("Object", [&](GameObject& o) { o.AddComponent<MapObjectId>()->Id = id; });
    root.Child("Announcer", [](GameObject& o) {
      o.AddComponent<EntityBehaviour>()->EnableScoped = true;
      o.AddComponent<MapSceneAnnouncer>();
    });
  });
}

class Scenes : public AppTest {
 protected:
  Scenes() {
    released = ready = 0;
    engine.RegisterSystem<SceneDiary>();
    // Picks only the scene switch systems out of the two lists, so these tests run without the
    // other systems of the battle and the menu.
    for (std::string_view list : {"BattleInstaller.Install", "MenuSceneInstaller.Install"}) {
      for (const Installers::Entry& entry : Installers::ListOf(list)) {
        if (entry.Name.ends_with("SceneSwitchSystem")) entry.Install(engine);
      }
    }
    StartWith({});
    SceneManager::Define("Harbour", [] { BuildMap({7, 3}); });
    SceneManager::Define("Doubled", [] { BuildMap({7, 7}); });
  }
  // The loaded asset is added last, because a map entity is bound to its scene only once it has
  // that component. The scene is found by the bare name: "Maps/Harbour.scene" leads to "Harbour".
  IEntity& ShareMap(const char* path) {
    IEntity& map = world.CreateEntity("map");
    map.AddComponentOf<AssetRequestComponent>();
    map.AddComponentOf<SceneRequestComponent>([&](auto& request) { request.ScenePath = path; });
    map.AddComponentOf<LoadedAssetComponent>();
    return map;
  }
};

}  // namespace

TEST_F(Scenes, SceneChangeKeepsOnlyPersistentRoots) {
  auto kept = GameObject::Create("Kept", [](GameObject& object) {
    object.AddComponent<PersistentObjectMarker>();
    object.Child("Child");
  });
  auto engineKept = GameObject::Create("KeptByTheEngineOnly");
  Object::DontDestroyOnLoad(engineKept);
  // The marker counts only on the root itself. Here it sits on a child, and the whole tree is
  // destroyed.
  auto childMarked = GameObject::Create("Root", [](GameObject& root) {
    root.Child("C", [](GameObject& c) { c.AddComponent<PersistentObjectMarker>(); });
  });
  // Has no marker and still survives, as the check below shows: roots that are already inactive
  // are left alone.
  auto inactive = GameObject::Create("Inactive");
  inactive->SetActive(false);

  SceneLoader::PrepareSceneChange();
  EXPECT_EQ(released, 1);
  EXPECT_FALSE(engineKept->ActiveSelf());  // inactive immediately, destroyed later
  Run(1);
  EXPECT_TRUE(kept && kept->GetTransform()->ChildCount() == 1 && inactive);
  EXPECT_FALSE(engineKept || childMarked);

  // Called twice to show that a repeated reset does no harm. Without the engine the next change
  // sends no release event, so the count stays at 1.
  SceneLoader::ResetStatics();
  SceneLoader::ResetStatics();
  EXPECT_FALSE(SceneLoader::EngineService || SceneLoader::NetClient);
  SceneLoader::PrepareSceneChange();  // works without an engine, too
  EXPECT_EQ(released, 1);
}

TEST_F(Scenes, LoadedMapIsBoundToItsEntity) {
  world.CreateEntity("battle").AddComponentOf<BattleComponent>();
  auto other = GameObject::Create("Other");
  // Written in other letter case than the map's own root, and still removed as the root of an
  // earlier scene. The object called "Other" stays.
  auto former = GameObject::Create("sceneROOT");
  IEntity& map = ShareMap("Maps/Harbour.scene");
  EXPECT_EQ(map.GetComponentOf<AssetLoadOptions>().Priority, -100);
  // Created between the request and the frame in which the scene is loaded. It must not be swept
  // away with the former scene.
  auto newcomer = GameObject::Create("Made before the frame is over");
  Run(2);
  EXPECT_TRUE(other && newcomer);
  EXPECT_FALSE(former);
  Ref<GameObject> root = map.GetComponentOf<MapRootComponent>().Root;
  EXPECT_EQ(root->GetComponent<EntityBehaviour>()->Entity.get(), &map);
  // The index keeps the order of the objects in the scene, 7 before 3, and does not sort the ids.
  EXPECT_THAT(map.GetComponentOf<MapObjectIndexComponent>().Objects.Keys(), ElementsAre(7, 3));
  EXPECT_FALSE(Object::FindObjectOfType<MapSceneAnnouncer>());
  EXPECT_EQ(ready, 1);
  world.DeleteEntity(map);
  Run(1);
  EXPECT_FALSE(root);
}

TEST_F(Scenes, MapIgnoresTheSceneOfAnEarlierMap) {
  world.CreateEntity("battle").AddComponentOf<BattleComponent>();
  // The first map is deleted right after its request, so its scene can still arrive with no owner.
  // The second map asks for the same path but has no loaded asset yet, and must not take that
  // scene for its own.
  world.DeleteEntity(ShareMap("Maps/Harbour.scene"));
  IEntity& map = world.CreateEntity("map");
  map.AddComponentOf<AssetRequestComponent>();
  map.AddComponentOf<SceneRequestComponent>([](auto& request) { request.ScenePath = "Maps/Harbour.scene"; });
  Run(2);
  EXPECT_FALSE(map.HasComponentOf<MapRootComponent>());
  map.AddComponentOf<LoadedAssetComponent>();
  Run(2);
  EXPECT_TRUE(map.HasComponentOf<MapRootComponent>());
  EXPECT_EQ(ready, 1);
}

TEST_F(Scenes, MapWithADuplicateObjectIdIsRefused) {
  // The id 7 occurs twice in this scene. One error is expected, and the map entity stays without a
  // root.
  test::ExpectErrors(1);
  IEntity& map = ShareMap("Doubled");
  Run(1);
  EXPECT_FALSE(map.HasComponentOf<MapRootComponent>());
}

TEST_F(Scenes, LoadedMenuIsBoundToItsLobby) {
  config->Documents.Add("localization", std::make_shared<HandMadeNode>());
  auto other = GameObject::Create("Other");
  IEntity& lobby = world.CreateEntity("lobby");
  lobby.AddComponentOf<LobbyComponent>();
  lobby.AddComponentOf<SceneRequestComponent>([&](auto& request) { request.ScenePath = SceneNames[2]; });
  Run(1);
  Ref<GameObject> root = lobby.GetComponentOf<MenuRootComponent>().Root;
  EXPECT_TRUE(other && root);
  world.DeleteEntity(lobby);
  Run(1);
  // Unlike a map, whose root goes with its entity, the menu stays visible after its lobby is
  // deleted. The loading of the next scene removes it.
  EXPECT_TRUE(root);  // stays until the next scene is loaded
  ShareMap("Harbour");
  Run(1);
  EXPECT_FALSE(root);
}
