/*
 * Sends yes-or-no questions as events and reads the answers at once.
 */
#include "ui/tutorial/tutorial_questions.h"

#include "framework/engine/event_dispatch.h"

namespace game {

bool TutorialRunningQueryEvent::Ask() { return EventDispatch::ScheduleNew<TutorialRunningQueryEvent>().Running; }

bool ObtainThresholdQuery::Ask(EntityId module) {
  ObtainThresholdQuery query;
  query.Id = module;
  EventDispatch::Schedule(query);
  // Stays false if no system answers.
  return query.Reached;
}

}  // namespace game
