#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace game {

class ChildSwitcher;

/// A container whose children are views. Forwards the cancel key to all of them.
class ViewContainerComponent : public Behaviour, public IComponent, public ICancelHandler {
 public:
  FIELDS(Behaviour)

  void OnCancel(BaseEventData* data) override;
};
struct ContainerCancelEvent : EcsEvent {
  BaseEventData* Value = nullptr;  // only valid while the event is handled
};

// On a container that receives the children of every container with a MergingContainerTag.
class MainContainerTag : public Behaviour, public IComponent {};
// On a container that gives its children to the container with the MainContainerTag.
class MergingContainerTag : public Behaviour, public IComponent {};

/// A container that hides its children when it appears, except those in the switcher's `Keep`.
class ClearedContainer : public Behaviour, public IComponent {
 public:
  Ref<ChildSwitcher> Switcher;
  FIELDS(Behaviour, Switcher)
};

/// Moves an object from another scene below this object. Only the first call of `Load` has an effect.
class SceneLoadTrigger : public Behaviour {
 public:
  std::string SceneName, TargetName;  // `TargetName` is a path such as "Root/Child"
  FIELDS(Behaviour, SceneName, TargetName)
  void Load();

 private:
  bool isStarted = false;
};

/// Lets the views of a container send values to the systems.
class CallbackBridge : public Behaviour {
 public:
  FIELDS(Behaviour)

  std::function<void(const Boxed&)> Callback;
};
struct ContainerCallbackEvent : EcsEvent {
  Boxed Value;
};

}  // namespace game
