#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/core/behaviour.h"
#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/core/transform.h"

namespace platform {

/// Functions and private members that the files of this folder share.
struct ObjectAccess {
  // object.cpp
  static void DestroyNow(Object& object);                   // calls OnDisable and OnDestroy before it returns
  static void Supersede(Object& old, Object& replacement);  // references to `old` refer to `replacement` afterwards
  static void RequireOwnGame(const Object& object);         // throws if the object belongs to another game
  static void EndRun();                                     // destroys everything, and frees objects that no Hold keeps
  static bool& IsRunActive();
  static bool IsMakingPrefab;  // assets created now count as content of the game

  /// Runs one call of a walk. Keeps the walk's first exception for its caller, and logs later ones.
  template <class Call>
  static void KeepFirst(std::exception_ptr& first, Object* context, const Call& call) {
    try {
      call();
    } catch (...) {
      if (first) {
        Debug::LogException(std::current_exception(), context);
      } else {
        first = std::current_exception();
      }
    }
  }

  // game_object.cpp
  static void Wake(GameObject& tree);  // after the walk, throws the first exception of a callback
  static void Deactivate(GameObject& tree);
  static void TellMove(Transform& transform);  // informs the components of the object
  static bool& TellsMoves(Transform& t) { return t.tellsMoves; }
  static void SwitchOff(GameObject& object);              // only this object, not its children
  static void Detach(GameObject& object);                 // removes it from its parent or its scene
  static void Build(const std::function<void()>& build);  // the outermost call wakes everything that was created in it
  static void Fill(GameObject& object, const std::function<void()>& fill);  // destroys the object if `fill` throws
  // Wakes or deactivates an object after its place in the tree has changed.
  static void ActivityChanged(GameObject& object);
  static void WakeWhenBuilt(GameObject& object);
  static GameObject* NewObject(std::string name);
  static void Attach(GameObject& object, Component& component);
  static void ReplaceTransform(GameObject& object, Transform* replacement);
  static void WakeComponent(Component& component);
  static void DropPrefabs();
  static std::vector<GameObject*> Tree(GameObject& root);  // depth-first

  // Copies the pose of a transform, or the enabled flag of a behaviour.
  static void CopyState(Component& to, Component& from);

  // behaviour.cpp
  static void WakeBehaviour(Behaviour& behaviour, std::exception_ptr& firstError);
  static void EnableBehaviour(Behaviour& behaviour, std::exception_ptr& firstError);
  static void DisableBehaviour(Behaviour& behaviour);
  static void EndBehaviour(Behaviour& behaviour);  // calls OnDestroy if the behaviour was ever awake
  static void TellParentChange(GameObject& object, void (Behaviour::*callback)());
  static void StopRoutines(Behaviour& behaviour);
  static void CallAfter(float seconds, std::function<void()> call);
  static void StartBehaviour(Behaviour& behaviour);
  static void CallRunning(int list);
  static std::uint64_t WakeNumber(const Behaviour& behaviour) { return behaviour.wakeNumber; }
  static void ForgetDisabled();  // removes disabled behaviours from the lists of the frame
  static void ForgetCalls();
  static void CallQuit();

  // scene.cpp
  static int ActiveScene();
  static int KeptScene() { return -1; }
  static void EnterScene(GameObject& root, int scene);
  static void LeaveScene(GameObject& root);
  static int RootIndex(const GameObject& root);
  static void SetRootIndex(GameObject& root, int index);
  static std::vector<GameObject*> AllRoots();  // of all scenes and of the objects that survive scene loads
  static void ForgetScenes();

  static void ForgetLog();  // debug.cpp

  // Private members of the classes, for the functions above.
  static GameObject& Owner(const Component& c) { return *c.gameObject; }
  static void SetOwner(Component& c, GameObject& owner) {
    c.gameObject = &owner;
    c.exactClass = &ClassOf(c);  // cached, because it is read often
  }
  static bool& Activated(Component& c) { return c.isActivated; }
  static void CallActivated(Component& c) { c.Activated(); }
  static void CallDeactivated(Component& c) { c.Deactivated(); }
  static bool IsSingle(const Component& c) { return c.IsSingle(); }
  static Transform* TransformFor(const Component& c) { return c.MakeTransform(); }
  static Behaviour* AsBehaviour(Component& c) { return c.IsBehaviour() ? static_cast<Behaviour*>(&c) : nullptr; }
  static Transform& TransformOf(const GameObject& o) { return *o.transform; }
  static Transform* ParentOf(const Transform& t) { return t.parent; }
  static std::vector<Transform*>& ChildrenOf(Transform& t) { return t.children; }
  static GameObject* ParentOf(const GameObject& o) {
    return o.transform->parent ? &Owner(*o.transform->parent) : nullptr;
  }
  static bool& IsActivated(GameObject& o) { return o.isActivated; }
  static bool& IsAwake(GameObject& o) { return o.isAwake; }
  static bool& IsDying(GameObject& o) { return o.isDying; }
  static bool& IsPrefab(GameObject& o) { return o.isPrefab; }
  static bool& IsActive(GameObject& o) { return o.isActive; }
  static int& SceneId(GameObject& o) { return o.sceneId; }
  static unsigned& PlaceInScene(GameObject& o) { return o.placeInScene; }
  static std::vector<Component*>& Components(GameObject& o) { return o.components; }
};

}  // namespace platform
