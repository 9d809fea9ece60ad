/*
 * Holds coroutines that act on objects after a delay: one deactivates its own object at the end of
 * the frame, the other takes an object out of another scene. The borrower requests the scene in
 * Start, looks for the object once the wait is over, and unloads the scene after the object has
 * moved.
 */
#include "extras/services/scene/scene_routines.h"

#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(HideAtEndOfFrame);
REGISTER(SceneObjectBorrower);

Routine DeactivateAtEndOfFrame::Deactivate() {
  co_await EndOfFrame();
  GetGameObject()->SetActive(false);
}

void SceneObjectBorrower::Start() {
  if (std::exchange(Started, true)) return;
  SceneObjectUtil::LoadSceneLogged(Ref(this), SceneName, true);
  StartCoroutine(AdoptSceneObject());
}

Routine SceneObjectBorrower::AdoptSceneObject() {
  // The search has to wait, because the scene requested in Start may not have its objects yet.
  co_await Seconds(0);
  Ref<Transform> object = FindObject();
  if (!object) {
    Debug::LogWarning(FormatText("The scene {0} has no object {1}", SceneName, ObjectPath));
    co_return;
  }
  // The new parent must be set before the unload. The object then belongs to this scene and is not
  // destroyed with the other one.
  object->SetParent(GetTransform(), false);
  SceneManager::UnloadSceneAsync(SceneName);
}

// Splits the path at the first slash: "Root/Child" looks for the root "Root" and then for "Child"
// below it. Without a slash the whole path is the root's name. Only the first root with that name
// is searched, and the result is null if none matches.
Ref<Transform> SceneObjectBorrower::FindObject() const {
  const std::size_t slash = ObjectPath.find('/');
  const std::string first = ObjectPath.substr(0, slash);
  for (const Ref<GameObject>& root : SceneManager::GetSceneByName(SceneName).GetRootGameObjects()) {
    if (root->Name() != first) continue;
    return slash == ObjectPath.npos ? root->GetTransform() : root->GetTransform()->Find(ObjectPath.substr(slash + 1));
  }
  return {};
}

}  // namespace game
