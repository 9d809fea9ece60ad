#pragma once

#include "framework/collections/flat_map.h"
#include "framework/engine/entity_root.h"
#include "framework/handlers/engine_registry.h"

namespace game {

/// Lists the handlers of an event class, followed by those of its base classes. Created when the event is first sent.
struct EventStep {
  HandlerList First, Late;
};

class EventSender {
 public:
  explicit EventSender(EngineRegistry& registry) : registry(registry) {}

  const EventStep& GetStep(const EcsEvent& event) {
    auto** found = steps.Find(&typeid(event));
    return found ? **found : BuildStep(typeid(event));
  }
  void Clear() { steps.Clear(); }  // call after handlers were added or sorted

 private:
  const EventStep& BuildStep(const std::type_info& type);

  EngineRegistry& registry;
  FlatMap<const std::type_info*, EventStep*> steps;
  std::vector<std::unique_ptr<EventStep>> made;  // kept, because unfinished sends may still use old steps
};

}  // namespace game
