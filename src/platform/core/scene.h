#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/engine_event.h"
#include "platform/core/operation.h"

namespace platform {

class GameObject;

/// A handle to a loaded scene. A scene that is not loaded equals no other.
class Scene {
 public:
  Scene() = default;
  explicit Scene(int id) : id(id) {}
  std::string Name() const;
  bool IsValid() const;
  bool IsLoaded() const;
  std::vector<Ref<GameObject>> GetRootGameObjects() const;
  int Id() const { return id; }
  bool operator==(const Scene&) const = default;

 private:
  int id = 0;
};

enum class LoadSceneMode { Single, Additive };

/// Scenes are loaded and unloaded near the end of the frame: code after the call still runs in the old scene.
struct SceneManager {
  static void Define(std::string name, std::function<void()> build);
  static void LoadScene(const std::string& name, LoadSceneMode mode = LoadSceneMode::Single);
  static std::shared_ptr<AsyncOperation> LoadSceneAsync(const std::string& name,
                                                        LoadSceneMode mode = LoadSceneMode::Single);
  static std::shared_ptr<AsyncOperation> UnloadSceneAsync(const std::string& name);
  static Scene GetActiveScene();
  static Scene GetSceneByName(const std::string& name);
  static Scene GetSceneAt(int index);
  static int SceneCount();
  static void MoveGameObjectToScene(const Ref<GameObject>& object, const Scene& scene);
  static EngineEvent<Scene>& SceneLoaded();
};

}  // namespace platform
