/*
 * Carries signals between containers, their views and the systems, and rearranges the children of
 * containers. A cancel goes from the container to the entity above it as an event, and from there
 * to the direct children. Values from views take the opposite way: the bridge's callback wraps
 * them in an event for the shared target. Separate handlers hide children or move them to the main
 * container, and a trigger requests an object from another scene.
 */
#include "extras/menus/navigation/view_containers.h"

#include <algorithm>

#include "extras/services/scene/scene_routines.h"
#include "framework/engine/engine.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/ui/execute_events.h"
#include "services/boot/engine_access.h"
#include "ui/building/component_util.h"
#include "ui/layout/visibility.h"

namespace game {

void ViewContainerComponent::OnCancel(BaseEventData* data) {
  ContainerCancelEvent event;
  event.Value = data;
  // The search starts at this object and goes up. Without a behaviour that has an entity, the
  // cancel is dropped.
  if (auto holder = GetComponentInParent<EntityBehaviour>(); holder && holder->Entity)
    EngineAccess::SendEvent(event, *holder->Entity);
}

void SceneLoadTrigger::Load() {
  // Sets the flag and tests its old value in one step, so a second call can't add another
  // borrower.
  if (std::exchange(isStarted, true)) return;
  const auto borrower = GetGameObject()->AddComponent<SceneObjectBorrower>();
  borrower->SceneName = SceneName;
  borrower->ObjectPath = TargetName;
}

namespace {

/// Clears and merges containers, and forwards the values that their views send.
class ViewContainerSystem : public EntityLookup {
 public:
  using ContainerNode = NodeWith<ViewContainerComponent>;
  template <class Tag>
  struct TaggedNode : ContainerNode {
    Has<Tag> Role;
  };

  ViewContainerSystem() {
    On<&ViewContainerSystem::ClearContainer>();
    On<&ViewContainerSystem::AttachCallbackBridge>();
    On<&ViewContainerSystem::CancelChildren>();
    On<&ViewContainerSystem::MergeContainers>();
  }

  void ClearContainer(ComponentAddedEvent&, NodeWith<ClearedContainer>& container) {
    const ChildSwitcher& switcher = *container.Its->Switcher;
    for (const Ref<Transform>& child : switcher.GetTransform()->Children()) {
      // Children in Keep are left as they are: an inactive one isn't activated.
      if (std::ranges::count(switcher.Keep, child) == 0) child->GetGameObject()->SetActive(false);
    }
  }

  void AttachCallbackBridge(ComponentAddedEvent&, ContainerNode& container) {
    // An existing bridge is reused. The callback is a static function, so it holds no pointer to
    // this system.
    ComponentUtil::GetOrAdd<CallbackBridge>(container.Its->GetGameObject())->Callback = &ForwardToEngine;
  }

  void CancelChildren(ContainerCancelEvent& event, ContainerNode& container) {
    for (const Ref<Transform>& child : container.Its->GetTransform()->Children()) {
      ExecuteEvents::Execute<ICancelHandler>(child->GetGameObject(), event.Value);
    }
  }

  void MergeContainers(ComponentAddedEvent&, TaggedNode<MergingContainerTag>& source,
                       All<TaggedNode<MainContainerTag>> target) {
    // An entity with both tags would otherwise take in its own children and then be destroyed
    // along with them.
    if (source.Entity == target->Entity) return;
    for (const Ref<Transform>& child : source.Its->GetTransform()->Children())
      child->SetParent(target->Its->GetTransform(), false);
    // Destroying an object also destroys what is below it, so this has to come after the children
    // have moved.
    Object::Destroy(source.Its->GetGameObject());
  }

  static inline Injected<IEngineInternal> Service;

 private:
  static void ForwardToEngine(const Boxed& value) {
    ContainerCallbackEvent event;
    event.Value = value;
    EngineAccess::SendEvent(event, Service->SharedTarget());
  }
};
INSTALL("MenuFolderInstaller.Install", 12, ViewContainerSystem);

}  // namespace
}  // namespace game
