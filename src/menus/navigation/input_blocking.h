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

// To the engine's shared target.
struct InputBlockedEvent : EcsEvent {};
struct InputUnblockedEvent : EcsEvent {};

/// Makes an object catch the pointer, or let it through, and tells the systems.
struct RaycastBlockNotifier {
  static void BlockAndNotify(const Component& component);
  static void UnblockAndNotify(const Component& component);

  static inline Injected<IEngineInternal> Service;
};

/// Switches off the clicks of an object, or all of it.
struct CanvasGroupUtility {
  static Ref<CanvasGroup> GetOrAdd(const Ref<GameObject>& object);
  static void DisableRaycasts(const Component& component);
  static void Deactivate(const Component& component) { component.GetGameObject()->SetActive(false); }
};

}  // namespace game
