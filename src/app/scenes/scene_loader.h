#pragma once

#include "framework/injected.h"

namespace game {

class IEngineService;
class INetClient;

/// Changes scenes, and throws away what the game keeps outside of them.
struct SceneLoader {
  static void LoadScene(const std::string& name);  // in place of everything that is there
  static void PrepareSceneChange();                // says goodbye to the framework and the server, clears the scenes
  static void DestroySceneRoots();                 // active ones without a PersistentObjectMarker
  static void ReleaseEngine();                     // SceneReleaseEvent; nothing without an engine
  static void ResetStatics();                      // caches and services; no object of a scene is touched

  static inline Injected<INetClient> NetClient;
  static inline Injected<IEngineService> EngineService;
};

}  // namespace game
