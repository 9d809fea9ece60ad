/*
 * Allows an object only if no handler denies the query and the object's own switch is open.
 */
#include "extras/devtools/entities/query_gate.h"

#include "framework/engine/engine.h"

namespace game {

bool QueryGate::IsAllowed(const Ref<GameObject>& object) {
  GateQueryEvent query;
  EngineService->SharedTarget().ScheduleEvent(query);
  return !query.Denied && object->GetComponent<GateSwitch>()->IsOpen;
}

}  // namespace game
