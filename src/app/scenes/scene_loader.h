#pragma once

#include "framework/injected.h"

namespace game {

class IEngineService;
class INetClient;

/// Changes scenes, and clears what the game keeps outside of scenes.
struct SceneLoader {
  static void LoadScene(const std::string& name);  // replaces all loaded scenes
  static void PrepareSceneChange();                // leaves the server, and clears the scenes
  static void DestroySceneRoots();                 // only active roots without a PersistentObjectMarker
  static void ReleaseEngine();                     // sends SceneReleaseEvent if the engine runs
  static void ResetStatics();                      // resets caches and services, but no objects

  static inline Injected<INetClient> NetClient;
  static inline Injected<IEngineService> EngineService;
};

}  // namespace game
