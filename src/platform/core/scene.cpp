/*
 * Keeps the table of loaded scenes with their root objects, and carries out scene changes in two
 * steps. Load and unload calls only queue a request; Frame::ChangeScenes later takes the queue,
 * builds or empties the scenes and completes each request's operation. A Scene handle holds just
 * an id that is looked up when used, so it may outlive its scene. Each root stores its scene's id
 * and its own index in that scene's list, and the ObjectAccess functions have to keep both in step
 * with the list.
 */
#include "platform/core/scene.h"

#include <algorithm>
#include <map>

#include "platform/core/debug.h"
#include "platform/core/frame.h"
#include "platform/core/object_access.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"

namespace platform {

void CountSingleLoad();

namespace {

struct LoadedScene {
  int Id;
  std::string Name;
  std::vector<GameObject*> Roots;  // contains gaps, so that removing a root takes constant time
  std::size_t Gaps = 0;
};

struct SceneRequest {
  std::string Name;
  bool IsLoad, IsSingle;
  std::shared_ptr<AsyncOperation> Operation;
};

// Kept is held apart from Loaded, so a single-mode load, which empties Loaded, does not touch it.
// Ids count up from LastId and are not reused, so an old handle cannot match a scene opened later
// in the same table.
struct SceneTable {
  std::vector<LoadedScene> Loaded;
  LoadedScene Kept{ObjectAccess::KeptScene(), "", {}};
  std::vector<SceneRequest> Requests;
  int ActiveId = 0, LastId = 0;
  EngineEvent<Scene> SceneLoaded;
};
SceneTable& Scenes() {
  static PerRunState<SceneTable> scenes;
  return *scenes;
}

std::map<std::string, std::function<void()>>& Definitions() {  // defined by the program for all runs
  // Allocated and never freed, so the definitions stay usable while other static objects are
  // destroyed at exit.
  static auto& definitions = *new std::map<std::string, std::function<void()>>;
  return definitions;
}

LoadedScene* FindScene(int id) {
  if (id == ObjectAccess::KeptScene()) return &Scenes().Kept;
  for (auto& scene : Scenes().Loaded) {
    if (scene.Id == id) return &scene;
  }
  return nullptr;
}

LoadedScene& OpenScene(std::string name) {
  Scenes().Loaded.push_back({++Scenes().LastId, std::move(name), {}});
  return Scenes().Loaded.back();
}

// Packs the list and rewrites the stored index of every root, because each one behind a gap has
// moved.
void CloseGaps(LoadedScene& scene) {
  std::erase(scene.Roots, nullptr);
  scene.Gaps = 0;
  for (unsigned i = 0; i < scene.Roots.size(); ++i) ObjectAccess::PlaceInScene(*scene.Roots[i]) = i;
}

}  // namespace

int ObjectAccess::ActiveScene() {
  // For objects that are created before any scene is loaded.
  if (!FindScene(Scenes().ActiveId)) Scenes().ActiveId = OpenScene("").Id;
  return Scenes().ActiveId;
}

// Adds the root at the end of the list without removing it from its previous one, so LeaveScene
// must come first. An unknown id falls back to the active scene.
void ObjectAccess::EnterScene(GameObject& root, int id) {
  LoadedScene* scene = FindScene(id);
  if (!scene) scene = FindScene(ActiveScene());
  SceneId(root) = scene->Id;
  PlaceInScene(root) = static_cast<unsigned>(scene->Roots.size());
  scene->Roots.push_back(&root);
}

void ObjectAccess::LeaveScene(GameObject& root) {
  LoadedScene* scene = FindScene(SceneId(root));
  // Leaves the lists alone unless the stored index really leads to this root.
  if (!scene || PlaceInScene(root) >= scene->Roots.size() || scene->Roots[PlaceInScene(root)] != &root) return;
  scene->Roots[PlaceInScene(root)] = nullptr;
  // Packs once more than half the entries are gaps: of 4 entries, the second removal (4 > 4) does
  // not pack, the third (6 > 4) does. This spreads the cost of packing over many removals.
  if (++scene->Gaps * 2 > scene->Roots.size()) CloseGaps(*scene);
}

int ObjectAccess::RootIndex(const GameObject& root) {
  LoadedScene* scene = FindScene(root.sceneId);
  if (!scene) return 0;  // the root of a prefab
  // A stored index counts gaps as well, so it equals the position among the living roots only
  // after packing.
  CloseGaps(*scene);
  return static_cast<int>(root.placeInScene);
}

void ObjectAccess::SetRootIndex(GameObject& root, int index) {
  LoadedScene* scene = FindScene(SceneId(root));
  if (!scene) return;
  CloseGaps(*scene);
  scene->Roots.erase(scene->Roots.begin() + PlaceInScene(root));
  // Clamped after the erase, when the list is one shorter: with 3 roots, index 9 becomes 2, the
  // last place.
  index = std::clamp(index, 0, static_cast<int>(scene->Roots.size()));
  scene->Roots.insert(scene->Roots.begin() + index, &root);
  // No gaps are left here; this call renumbers the roots that the move has shifted.
  CloseGaps(*scene);
}

std::vector<GameObject*> ObjectAccess::AllRoots() {
  std::vector<GameObject*> all;
  auto add = [&](const LoadedScene& scene) {
    std::copy_if(scene.Roots.begin(), scene.Roots.end(), std::back_inserter(all),
                 [](GameObject* root) { return root; });
  };
  for (auto& scene : Scenes().Loaded) add(scene);
  add(Scenes().Kept);
  return all;
}

// Drops queued requests and SceneLoaded listeners along with the lists, and restarts the ids. It
// does not destroy the objects in the scenes.
void ObjectAccess::ForgetScenes() { Scenes() = SceneTable(); }

void Object::DontDestroyOnLoad(const Ref<Object>& object) {
  if (!object) return;
  auto* component = dynamic_cast<Component*>(object.Pointer());
  // A component stands for the game object that owns it.
  auto* root = component ? &ObjectAccess::Owner(*component) : dynamic_cast<GameObject*>(object.Pointer());
  if (!root) return;
  if (ObjectAccess::ParentOf(*root)) {
    Debug::LogWarning("Only root objects can be kept when scenes change: " + root->Name(), object);
    return;
  }
  // Must run before EnterScene, which overwrites the scene id and index needed to find the old
  // entry.
  ObjectAccess::LeaveScene(*root);
  ObjectAccess::EnterScene(*root, ObjectAccess::KeptScene());
}

std::string Scene::Name() const {
  LoadedScene* scene = FindScene(id);
  return scene ? scene->Name : std::string();
}
bool Scene::IsValid() const { return FindScene(id) != nullptr; }
bool Scene::IsLoaded() const { return FindScene(id) != nullptr; }

// Returns a copy without the gaps, so a caller can destroy roots while going through it.
std::vector<Ref<GameObject>> Scene::GetRootGameObjects() const {
  LoadedScene* scene = FindScene(id);
  std::vector<Ref<GameObject>> roots;
  if (!scene) return roots;
  for (GameObject* root : scene->Roots) {
    if (root) roots.push_back(root);
  }
  return roots;
}

void SceneManager::Define(std::string name, std::function<void()> build) {
  Definitions()[std::move(name)] = std::move(build);
}

std::shared_ptr<AsyncOperation> SceneManager::LoadSceneAsync(const std::string& name, LoadSceneMode mode) {
  // Checked now, because Load looks the name up with at(), which throws for a missing one.
  if (!Definitions().contains(name)) {
    Debug::LogError("Unknown scene " + name);
    return nullptr;
  }
  auto operation = std::make_shared<AsyncOperation>();
  Scenes().Requests.push_back({name, true, mode == LoadSceneMode::Single, operation});
  return operation;
}

void SceneManager::LoadScene(const std::string& name, LoadSceneMode mode) { LoadSceneAsync(name, mode); }

std::shared_ptr<AsyncOperation> SceneManager::UnloadSceneAsync(const std::string& name) {
  // Checks the scene as it is now. ChangeScenes looks the name up again, and if the scene has gone
  // by then, it only completes the operation.
  if (!GetSceneByName(name).IsLoaded()) {
    Debug::LogError("Scene " + name + " is not loaded");
    return nullptr;
  }
  auto operation = std::make_shared<AsyncOperation>();
  Scenes().Requests.push_back({name, false, false, operation});
  return operation;
}

Scene SceneManager::GetActiveScene() { return Scene(ObjectAccess::ActiveScene()); }

Scene SceneManager::GetSceneByName(const std::string& name) {
  for (auto& scene : Scenes().Loaded) {
    if (scene.Name == name) return Scene(scene.Id);
  }
  return Scene();
}

Scene SceneManager::GetSceneAt(int index) { return Scene(At(Scenes().Loaded, index).Id); }

int SceneManager::SceneCount() { return static_cast<int>(Scenes().Loaded.size()); }

void SceneManager::MoveGameObjectToScene(const Ref<GameObject>& object, const Scene& scene) {
  if (ObjectAccess::ParentOf(*object))
    throw ArgumentError("only root objects can change their scene: " + object->Name());
  // Both checks come before LeaveScene, so a refused move leaves the object in its old scene.
  if (!scene.IsLoaded()) throw ArgumentError("the scene is not loaded");
  ObjectAccess::LeaveScene(*object);
  ObjectAccess::EnterScene(*object, scene.Id());
}

EngineEvent<Scene>& SceneManager::SceneLoaded() { return Scenes().SceneLoaded; }

namespace {

void Unload(int id) {
  for (int round = 0; round < 3; ++round) {  // callbacks of dying objects can create new ones: destroy these as well
    for (auto& root : Scene(id).GetRootGameObjects()) Object::DestroyImmediate(root);
  }
  std::erase_if(Scenes().Loaded, [=](const LoadedScene& scene) { return scene.Id == id; });
}

void Load(const SceneRequest& request) {
  if (request.IsSingle) {
    CountSingleLoad();  // counted first: objects that die now keep their memory until the next single-mode load
    while (!Scenes().Loaded.empty()) Unload(Scenes().Loaded.front().Id);
    Frame::DestroyDoomed();
    Clocks().Level = 0;
  }
  // Keeps the id, not the reference: the build function may open another scene, and the growing
  // vector would move its entries.
  int id = OpenScene(request.Name).Id;
  if (request.IsSingle) Scenes().ActiveId = id;
  // In single mode ActiveId is already the new id, so restoring it below changes nothing. In
  // additive mode the previous scene becomes active again after the build.
  int active = std::exchange(Scenes().ActiveId, id);  // objects created by the build function belong to its scene
  Guarded({}, [&] { ObjectAccess::Build(Definitions().at(request.Name)); });
  Scenes().ActiveId = active;
  Guarded({}, [&] { Scenes().SceneLoaded.Invoke(Scene(id)); });
}

}  // namespace

void Frame::ChangeScenes() {
  // The queue is emptied before the loop, so requests made by build functions or listeners wait
  // for the next call and do not change the list being walked.
  for (SceneRequest& request : std::exchange(Scenes().Requests, {})) {
    if (request.IsLoad) {
      Load(request);
    } else if (Scene scene = SceneManager::GetSceneByName(request.Name); scene.IsLoaded()) {
      Unload(scene.Id());
    }
    Guarded({}, [&] { request.Operation->Complete(); });
  }
}

}  // namespace platform
