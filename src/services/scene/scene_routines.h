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

/// Its object is there for one frame only: long enough for everything on it to wake.
class HideAtEndOfFrame : public DeactivateAtEndOfFrame {
 public:
  void OnEnable() override { Run(); }
};

/// Takes an object out of another scene, and has no use for the rest of it.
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
