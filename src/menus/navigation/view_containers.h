#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/ui/event_handlers.h"

namespace game {

class ChildSwitcher;

/// Its children are views. The cancel key reaches all of them.
class ViewContainerComponent : public Behaviour, public IComponent, public ICancelHandler {
 public:
  FIELDS(Behaviour)

  void OnCancel(BaseEventData* data) override;
};
struct ContainerCancelEvent : EcsEvent {
  BaseEventData* Value = nullptr;  // good until the event was handled
};

class MainContainerTag : public Behaviour, public IComponent {};     // the container that takes over the children
class MergingContainerTag : public Behaviour, public IComponent {};  // of these

/// A container that begins with its children hidden.
class ClearedContainer : public Behaviour, public IComponent {
 public:
  Ref<ChildSwitcher> Switcher;
  FIELDS(Behaviour, Switcher)
};

/// Takes an object out of another scene, once.
class SceneLoadTrigger : public Behaviour {
 public:
  std::string SceneName, TargetName;  // "Root/Child"
  FIELDS(Behaviour, SceneName, TargetName)
  void Load();

 private:
  bool isStarted = false;
};

/// Lets the views of a container speak to the systems.
class CallbackBridge : public Behaviour {
 public:
  FIELDS(Behaviour)

  std::function<void(const Boxed&)> Callback;
};
struct ContainerCallbackEvent : EcsEvent {
  Boxed Value;
};

}  // namespace game
