#include "app/scene_names.h"
#include "app/scene_request.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/ui/canvas.h"
#include "platform/ui/raycaster.h"

namespace game {
namespace {

/// Its root becomes part of the lobby's entity, with all components that stand on it.
void BuildMenuScene() {
  GameObject::Create("SceneRoot", [](GameObject& root) {
    root.AddComponent<Canvas>();
    root.AddComponent<GraphicRaycaster>();
    root.Child("Announcer", [](GameObject& announcer) {
      announcer.AddComponent<EntityBehaviour>()->EnableScoped = true;
      announcer.AddComponent<MenuSceneAnnouncer>();
    });
  });
}

const bool isDefined = (SceneManager::Define(SceneNames[2], &BuildMenuScene), true);

}  // namespace
}  // namespace game
