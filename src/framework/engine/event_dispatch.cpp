/*
 * Sends an event through the engine if there is one, and otherwise returns false.
 */
#include "framework/engine/event_dispatch.h"

namespace game {

bool EventDispatch::Schedule(EcsEvent& event, IEntity* target) {
  if (!engine) return false;
  engine->GetEngine().ScheduleEvent(event, target ? *target : Injected<IEngineInternal>()->SharedTarget());
  return true;
}

}  // namespace game
