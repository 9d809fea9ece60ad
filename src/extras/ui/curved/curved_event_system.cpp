/*
 * Publishes the event system through a static reference once its base class has awoken.
 */
#include "extras/ui/curved/curved_event_system.h"

namespace game {

PerRun<Ref<CurvedEventSystem>> CurvedEventSystem::Instance;

void CurvedEventSystem::Awake() {
  EventSystem::Awake();
  Instance = Ref<CurvedEventSystem>(this);
}

}  // namespace game
