/*
 * Turns scene requests on map and lobby entities into scene loads, and ties each loaded scene to
 * its entity. The handlers for maps and menus first mark the roots that must survive, then send a
 * LoadSceneByNameEvent; SceneSwitchSystem loads the scene and puts a SceneLoadingMarker on the
 * requesting entity. When the announcer in the new scene appears, BindSceneRoot connects its
 * parent object with the entity and adds a root component, on which the later steps build. Once an
 * error is shown, neither side requests another scene, as that would replace the error scene.
 */
#include "app/scenes/scene_switch.h"

#include "account/login/sign_in.h"
#include "app/scenes/error_reporter.h"
#include "content/assets/asset_request.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "model/session.h"
#include "model/user/current_user.h"
#include "model/vehicle/model_objects.h"
#include "services/application/relauncher.h"
#include "services/scene/formatted_exception.h"
#include "services/scene/scene_names.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(SceneRequestComponent);
REGISTER(BattleReadyEvent);

namespace {

constexpr int SceneLoadPriority = -100;  // low, because a scene is needed at once

// Makes the roots chosen by the predicate outlive the next scene load. Scenes that are still
// loading are passed over.
template <class Keeps>
void KeepRoots(const Keeps& keeps) {
  for (int i = 0; i < SceneManager::SceneCount(); ++i) {
    Scene scene = SceneManager::GetSceneAt(i);
    if (!scene.IsLoaded()) continue;
    for (const Ref<GameObject>& root : scene.GetRootGameObjects()) {
      if (keeps(scene, *root)) Object::DontDestroyOnLoad(root);
    }
  }
}

/// Marks roots again at the end of the frame. The scene changes only then, and objects created until then must stay,
/// too.
class LateKeeper : public Behaviour {
 public:
  static void MarkAgain(void (*mark)()) {
    GameObject::Create("LateKeeper", [&](GameObject& object) { object.AddComponent<LateKeeper>()->mark = mark; });
  }
  // The coroutine may start before MarkAgain has assigned the function. That works because it
  // reads the function only after waiting for the end of the frame.
  void Awake() override { StartCoroutine(Mark()); }

 private:
  Routine Mark() {
    co_await EndOfFrame();
    mark();
    Destroy(GetGameObject());
  }
  void (*mark)() = nullptr;
};

void AddLoadOptions(IEntity& entity) {
  // Options that are already there keep their own priority.
  if (entity.HasComponentOf<AssetLoadOptions>()) return;
  entity.AddComponentOf<AssetLoadOptions>([](AssetLoadOptions& options) { options.Priority = SceneLoadPriority; });
}

LoadSceneByNameEvent RequestFor(const SceneRequestComponent& request) {
  LoadSceneByNameEvent load;
  // Takes the file name without folders and its last extension: "maps/harbour.scene" becomes
  // "harbour".
  load.SceneName = std::filesystem::path(request.ScenePath).stem().string();
  load.Payload = request.Payload;
  return load;
}

// Returns a null reference if the announcer is itself a root.
Ref<GameObject> ParentOf(const Behaviour& announcer) {
  Ref<Transform> parent = announcer.GetTransform()->Parent();
  return parent ? parent->GetGameObject() : Ref<GameObject>();
}

}  // namespace

MapSceneSwitchSystem::MapSceneSwitchSystem() {
  On<&MapSceneSwitchSystem::NotifyGroup>();
  On<&MapSceneSwitchSystem::RequestSceneLoad>();
  On<&MapSceneSwitchSystem::BindSceneRoot>();
  OnLate<&MapSceneSwitchSystem::ReportReady>();  // late, so that all systems have prepared the map
  On<&MapSceneSwitchSystem::DestroyRoot>();
}
INSTALL("BattleInstaller.Install", 500, MapSceneSwitchSystem);

// The name is compared in lower case, so ExcludedRootName must be written in lower case to match.
// Roots with that name disappear with the old scene.
void MapSceneSwitchSystem::MarkRootsPersistent() {
  KeepRoots([](const Scene&, const GameObject& root) { return ToLower(root.Name()) != ExcludedRootName; });
}

void MapSceneSwitchSystem::NotifyGroup(ComponentAddedEvent&, RequestNode& map, All<NodeList<LobbyNode>> lobbies) {
  for (LobbyNode& lobby : lobbies) ScheduleEventOfType<MenuLeftEvent>(*lobby.Entity);
  AddLoadOptions(*map.Entity);
}

void MapSceneSwitchSystem::RequestSceneLoad(ComponentAddedEvent&, ReadyNode& map) {
  if (ErrorReporter::Shown()) return;
  // Marks the roots now and again at the end of the frame, which covers objects that are created
  // in between.
  MarkRootsPersistent();
  LateKeeper::MarkAgain(&MarkRootsPersistent);
  LoadSceneByNameEvent load = RequestFor(*map.Request);
  ScheduleEventOnNode(load, map);
}

void MapSceneSwitchSystem::BindSceneRoot(ComponentAddedEvent&, AnnouncerNode& announcer, All<RequestNode> map) {
  if (!map->Entity->HasComponentOf<SceneLoadingMarker>()) return;  // the scene of an earlier map; the right one follows
  Ref<GameObject> root = ParentOf(*announcer.Announcer);
  IEntity& entity = *map->Entity;
  root->GetComponent<EntityBehaviour>()->AttachEntity(entity);
  auto index = std::make_shared<MapObjectIndexComponent>();
  // Includes inactive objects, so parts of the map that start hidden can be found by their id,
  // too.
  for (const Ref<MapObjectId>& object : root->GetComponentsInChildren<MapObjectId>(true)) {
    index->Objects.Add(object->Id, object->GetTransform());
  }
  entity.AddComponent(index);
  entity.AddComponentOf<SceneObjectComponent>([&](SceneObjectComponent& model) { model.GameObject = root; });
  // Added last, so that systems waiting for the map's root already find the index and the scene
  // object on the entity.
  entity.AddComponentOf<MapRootComponent>([&](MapRootComponent& component) { component.Root = root; });
  Object::Destroy(announcer.Announcer->GetGameObject());
}

void MapSceneSwitchSystem::ReportReady(ComponentAddedEvent&, MapNode&, All<BattleNode> battle) {
  ScheduleEventOfType<BattleReadyEvent>(*battle->Entity);
}

// The root must be destroyed explicitly. The menu's MarkRootsPersistent keeps roots from scenes
// other than its own, so a map's root could otherwise stay behind in the menu.
void MapSceneSwitchSystem::DestroyRoot(ComponentRemovedEvent&, MapNode& map) { Object::Destroy(map.Root->Root); }

MenuSceneSwitchSystem::MenuSceneSwitchSystem() {
  On<&MenuSceneSwitchSystem::RequestSceneLoad>();
  On<&MenuSceneSwitchSystem::BindSceneRoot>();
  On<&MenuSceneSwitchSystem::NotifyOthers>();
  On<&MenuSceneSwitchSystem::Close>();
  On<&MenuSceneSwitchSystem::Renew>();
}
INSTALL("MenuSceneInstaller.Install", 500, MenuSceneSwitchSystem);

// Leaves out the roots of the scene named SceneNames[2], so a former menu goes away when the menu
// is loaded again.
void MenuSceneSwitchSystem::MarkRootsPersistent() {
  KeepRoots([](const Scene& scene, const GameObject&) { return scene.Name() != SceneNames[2]; });
}

void MenuSceneSwitchSystem::RequestSceneLoad(ComponentAddedEvent&, LobbyNode& lobby) { LoadMenu(lobby); }

void MenuSceneSwitchSystem::LoadMenu(LobbyNode& lobby) {
  if (ErrorReporter::Shown()) return;  // the server sent this lobby before the error
  // When the menu is loaded again, the old one is hidden at once instead of staying visible until
  // the scene changes. Its component is removed so that BindSceneRoot can add one for the new
  // root.
  if (auto* former = lobby.Entity->TryGetComponentOf<MenuRootComponent>()) {
    if (former->Root) former->Root->SetActive(false);
    lobby.Entity->RemoveComponentOf<MenuRootComponent>();
  }
  MarkRootsPersistent();
  LateKeeper::MarkAgain(&MarkRootsPersistent);
  LoadSceneByNameEvent load = RequestFor(*lobby.Request);
  ScheduleEventOnNode(load, lobby);
}

void MenuSceneSwitchSystem::BindSceneRoot(ComponentAddedEvent&, AnnouncerNode& announcer, All<LobbyNode> lobby) {
  Ref<GameObject> root = ParentOf(*announcer.Announcer);
  // The announcer must have a parent, since that parent becomes the menu's root. The exception
  // names the scene at fault.
  if (!root) throw FormattedException(lobby->Request->ScenePath);
  Ref<EntityBehaviour> binding = root->AddComponent<EntityBehaviour>();  // the scene has no entity for the lobby
  binding->AttachEntity(*lobby->Entity);
  lobby->Entity->AddComponentOf<MenuRootComponent>([&](MenuRootComponent& menu) { menu.Root = root; });
}

void MenuSceneSwitchSystem::NotifyOthers(ComponentRemovedEvent&, LobbyNode& lobby, All<NodeList<LobbyNode>> lobbies) {
  for (LobbyNode& other : lobbies) {
    // The lobby that is being removed may still be in the list and is not told about itself.
    if (other.Entity != lobby.Entity) ScheduleEventOfTypeOnNode<MenuLeftEvent>(other);
  }
  AddLoadOptions(*lobby.Entity);
}

// Only hides the menus. Their root components stay, so Renew can still find them when the user's
// entity is removed, and load the menu anew.
void MenuSceneSwitchSystem::Close(SignedOutSignal&, Node&, All<NodeList<MenuNode>> menus) {
  for (MenuNode& menu : menus) menu.Menu->Root->SetActive(false);
}

void MenuSceneSwitchSystem::Renew(ComponentRemovedEvent&, UserNode&, All<NodeList<MenuNode>> menus) {
  for (MenuNode& menu : menus) {
    if (menu.Menu->Root) LoadMenu(menu);  // null if the game ends or shows an error
  }
}

SceneSwitchSystem::SceneSwitchSystem() { On<&SceneSwitchSystem::LoadRequestedScene>(); }
INSTALL("BattleInstaller.Install", 500, SceneSwitchSystem);

void SceneSwitchSystem::LoadRequestedScene(LoadSceneByNameEvent& event, Node& node, All<Optional<LoadingNode>> before) {
  // Takes the marker off the former entity before the new one gets it, so that one entity at a
  // time is marked. The map's BindSceneRoot depends on this to ignore the scene of an earlier map.
  // The order also matters when the same entity asks twice: the marker is removed and then added
  // again.
  if (before) before->Entity->RemoveComponentOf<SceneLoadingMarker>();
  SceneObjectUtil::LoadSceneLogged(event.Payload, event.SceneName, false);
  node.Entity->AddComponentOf<SceneLoadingMarker>();
}

void SceneSwitchSystem::RestartGame() { Relauncher::Restart(); }

}  // namespace game
