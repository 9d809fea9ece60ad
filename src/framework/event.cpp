/*
 * Describes events as text and holds the one shared object behind each `Instance()`; since every
 * call returns the same object, a field such as `DeltaTime` keeps its last value until someone
 * writes it again.
 */
#include "framework/event.h"

#include "framework/entities/debug_text.h"

namespace game {
namespace {

template <class E>
E& Shared() {
  // Created at the first call, once for each E.
  static E instance;
  return instance;
}

}  // namespace

std::string EcsEvent::ToText() const { return DebugText::DescribeObject(*this); }

EarlyFrameEvent& EarlyFrameEvent::Instance() { return Shared<EarlyFrameEvent>(); }
FrameEvent& FrameEvent::Instance() { return Shared<FrameEvent>(); }
LateFrameEvent& LateFrameEvent::Instance() { return Shared<LateFrameEvent>(); }
FixedUpdateEvent& FixedUpdateEvent::Instance() { return Shared<FixedUpdateEvent>(); }
AfterFixedStepEvent& AfterFixedStepEvent::Instance() { return Shared<AfterFixedStepEvent>(); }
ComponentAddedEvent& ComponentAddedEvent::Instance() { return Shared<ComponentAddedEvent>(); }
ComponentRemovedEvent& ComponentRemovedEvent::Instance() { return Shared<ComponentRemovedEvent>(); }

}  // namespace game
