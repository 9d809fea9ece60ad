#pragma once

#include "framework/framework.h"

namespace game {

class DeactivateAtEndOfFrame : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Run() { StartCoroutine(Deactivate()); }

 private:
  Routine Deactivate();
};

/// Hides its object at the end of the frame in which the object was enabled. By then, `Awake` of all its behaviours has
/// run.
class HideAtEndOfFrame : public DeactivateAtEndOfFrame {
 public:
  void OnEnable() override { Run(); }
};

/// Loads another scene, moves one object from there to this object, and unloads the scene.
class SceneObjectBorrower : public Behaviour {
 public:
  std::string SceneName, ObjectPath;  // "Root/Child"
  FIELDS(Behaviour, SceneName, ObjectPath)
  bool Started = false;

  void Start() override;

 private:
  Routine AdoptSceneObject();
  Ref<Transform> FindObject() const;
};

}  // namespace game
