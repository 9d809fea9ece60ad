/*
 * Loads the listed scenes additively, each after the previous one has finished, and advances
 * Progress by an equal share per scene.
 */
#include "extras/services/scene/scene_list_loader.h"

#include "services/scene/scene_object_util.h"

namespace game {

Routine SceneListLoader::LoadAll() {
  for (std::size_t i = 0; i < SceneNames.size(); ++i) {
    co_await SceneObjectUtil::LoadSceneAsyncLogged({}, SceneNames[i], LoadSceneMode::Additive);
    Progress += 1 / static_cast<float>(SceneNames.size());
  }
  // Rounded shares may not add up to exactly 1, and an empty list skips the loop and leaves 0. The
  // frame after it lets others see the full value before the step completes.
  Progress = 1;
  co_await NextFrame();
  Complete();
}

}  // namespace game
