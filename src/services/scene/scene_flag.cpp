/*
 * Holds the shared reference that Awake points to the newest instance.
 */
#include "services/scene/scene_flag.h"

namespace game {

Ref<SceneFlag>& SceneFlag::Instance() {
  static PerRun<Ref<SceneFlag>> instance;
  return instance;
}

}  // namespace game
