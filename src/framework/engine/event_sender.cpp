/*
 * Builds the handler lists of an event class on its first send and stores them by type_info
 * address, so that later sends skip the registry.
 */
#include "framework/engine/event_sender.h"

namespace game {

const EventStep& EventSender::BuildStep(const std::type_info& type) {
  const ClassInfo& eventType = FindClass(type);
  made.push_back(
      std::make_unique<EventStep>(EventStep{registry.HandlersForEvent(ClassOf<FirstPhaseHandler>(), eventType),
                                            registry.HandlersForEvent(ClassOf<LatePhaseHandler>(), eventType)}));
  return *(steps[&type] = made.back().get());
}

}  // namespace game
