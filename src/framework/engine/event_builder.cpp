/*
 * Collects the targets of an event and sends it through the current `EntityRoot`.
 */
#include "framework/engine/event_builder.h"

#include "framework/engine/entity_root.h"
#include "framework/exceptions.h"

namespace game {

EventBuilder& EventBuilder::Attach(IEntity* target) {
  if (!target) throw NullEventTargetException();
  return Attach(*target);
}

void EventBuilder::AttachMore(IEntity& target) {
  // The fifth target moves the first four over, because `Targets` reads only one list.
  if (many.empty()) many.assign(few.begin(), few.end());
  many.push_back(&target);
}

void EventBuilder::Schedule() { EntityRoot::Current().NotifyListenersAndSend(*event, Targets()); }

}  // namespace game
