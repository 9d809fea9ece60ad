/*
 * Leaves one scene for another and clears what would otherwise carry over. LoadScene first tells a
 * running engine to release the scene, then disconnects from the server and destroys the old
 * roots, and only then loads the new scene. ResetStatics is separate and clears state outside of
 * scenes.
 */
#include "app/scenes/scene_loader.h"

#include "app/scenes/error_reporter.h"
#include "content/bundles/bundle_cache.h"
#include "content/bundles/loaded_bundles.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/engine.h"
#include "net/downloads/client_settings_step.h"
#include "net/sharing/net_client.h"
#include "services/scene/scene_names.h"
#include "services/scene/scene_release.h"

namespace game {

REGISTER(PersistentObjectMarker);

void SceneLoader::LoadScene(const std::string& name) {
  PrepareSceneChange();
  SceneManager::LoadScene(name);
}

void SceneLoader::PrepareSceneChange() {
  ClientSettingsStep::SkipDownload() = false;
  ReleaseEngine();
  if (NetClient && NetClient->IsConnected()) NetClient->Disconnect();
  DestroySceneRoots();
}

void SceneLoader::DestroySceneRoots() {
  std::vector<Ref<GameObject>> roots;
  for (const Ref<Transform>& transform : Object::FindObjectsOfType<Transform>()) {
    // Children go with their roots, so they are skipped.
    if (transform->Parent() || transform->GetComponent<PersistentObjectMarker>()) continue;
    roots.push_back(transform->GetGameObject());
  }
  for (const Ref<GameObject>& root : roots) {
    // Deactivating one root runs callbacks that may destroy another one in the list, hence the
    // check.
    if (root) root->SetActive(false);  // ends its callbacks now, not at the end of the frame
  }
  for (const Ref<GameObject>& root : roots) Object::Destroy(root);
}

void SceneLoader::ReleaseEngine() {
  auto* engine = EngineService ? dynamic_cast<IEngineInternal*>(&*EngineService) : nullptr;
  if (!engine || !engine->IsRunning()) return;  // no engine during the start, and at the end of the game
  EngineService->GetEngine().ScheduleEventOfType<SceneReleaseEvent>(engine->SharedTarget());
}

void SceneLoader::ResetStatics() {
  BundleCache::ResetStatic();
  LoadedBundles::ResetStatic();
  ServiceRegistry::Reset();
  CanvasScalerBootstrap::ResetStatic();
  // Without this, ShowFatal would return at once and the next error would stay invisible.
  ErrorReporter::Shown() = false;
}

}  // namespace game
