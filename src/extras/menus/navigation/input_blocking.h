#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/injected.h"

namespace platform {
class CanvasGroup;
}  // namespace platform

namespace game {

class IEngineInternal;

class PanelInputComponent : public Behaviour, public IComponent {
 public:
  Ref<CanvasGroup> Group;
  FIELDS(Behaviour, Group)
};

// Sent to the engine's shared target when an object blocks the pointer, or lets it through again.
struct InputBlockedEvent : EcsEvent {};
struct InputUnblockedEvent : EcsEvent {};

/// Lets an object block the pointer or let it through, and notifies the systems.
struct RaycastBlockNotifier {
  static void BlockAndNotify(const Component& component);
  static void UnblockAndNotify(const Component& component);

  static inline Injected<IEngineInternal> Service;
};

/// Disables the clicks on an object, or deactivates the whole object.
struct CanvasGroupUtility {
  static Ref<CanvasGroup> GetOrAdd(const Ref<GameObject>& object);
  static void DisableRaycasts(const Component& component);
  static void Deactivate(const Component& component) { component.GetGameObject()->SetActive(false); }
};

}  // namespace game
