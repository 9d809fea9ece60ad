/*
 * Turns the engine's update callbacks into events for the entities. FrameTicker sends the early,
 * normal and late events of a frame, the events of a fixed step, and notices about focus and
 * quitting. PhaseTicker runs before it, switches FramePhase, and sends the event that follows a
 * fixed step once the next callback arrives. The event objects are shared instances, so their data
 * must be set before dispatch.
 */
#include "services/loop/frame_tickers.h"

#include "framework/engine/engine.h"
#include "framework/needs/clock.h"
#include "platform/physics/drawn_poses.h"

namespace game {

void FrameTicker::Update() {
  const float deltaTime = Time::DeltaTime();
  EarlyFrameEvent::Instance().DeltaTime = deltaTime;
  FrameEvent::Instance().DeltaTime = deltaTime;
  LateFrameEvent::Instance().DeltaTime = deltaTime;

  EntityRoot& root = Engine->Root();
  root.Dispatch<EarlyFrameFirstHandler>(EarlyFrameEvent::Instance());
  root.Dispatch<EarlyFrameLateHandler>(EarlyFrameEvent::Instance());
  root.Dispatch<FrameFirstHandler>(FrameEvent::Instance());
  root.Dispatch<FrameLateHandler>(FrameEvent::Instance());
  root.Dispatch<LateFrameFirstHandler>(LateFrameEvent::Instance());
  root.Dispatch<LateFrameLateHandler>(LateFrameEvent::Instance());

  // Ticks last, so delayed work runs after this frame's handlers.
  Engine->Scheduler().Tick(Time::Now());
}

void FrameTicker::FixedUpdate() {
  FixedUpdateEvent::Instance().DeltaTime = Time::FixedDeltaTime();
  EntityRoot& root = Engine->Root();
  root.Dispatch<FixedUpdateHandler>(FixedUpdateEvent::Instance());
  root.Dispatch<LateFixedUpdateHandler>(FixedUpdateEvent::Instance());
}

void FrameTicker::BroadcastFocus(bool hasFocus) {
  static ApplicationFocusEvent event;
  event.HasFocus = hasFocus;
  SendToAllEntities(event);
}

void FrameTicker::BroadcastNotice() {
  static ApplicationNoticeEvent event;
  SendToAllEntities(event);
}

void FrameTicker::SendToAllEntities(EcsEvent& event) {
  for (const std::shared_ptr<IEntity>& entity : Engine->Registry().AllEntities()) {
    // A handler may have removed this entity since the loop began, so its registration is checked
    // again just before sending.
    if (Engine->Registry().HasEntity(entity->Id())) EntityRoot::Current().SendToEntity(event, *entity);
  }
}

// The phase changes even if a handler of the last fixed step's event throws.
void PhaseTicker::Update() {
  ScopeExit next([] { FramePhase::EnterUpdate(); });
  CompleteFixedStep();
}

void PhaseTicker::FixedUpdate() {
  // The guard runs after CompleteFixedStep, so the flag it sets belongs to the step now beginning.
  // With two fixed steps in a frame, the second call sends the event of the first step, and Update
  // sends that of the second.
  ScopeExit next([this] {
    FramePhase::EnterFixedUpdate();
    fixedStepPending = true;
  });
  CompleteFixedStep();
}

void PhaseTicker::CompleteFixedStep() {
  if (!fixedStepPending) return;
  FramePhase::EnterAfterFixedStep();
  // Cleared before the handlers run, so an exception from one of them does not make Update send
  // the same event again.
  fixedStepPending = false;
  // Must be a named object: it lives until the handlers below have finished, whereas a temporary
  // would be destroyed at once.
  const StepPoses asTheStepLeftThem;
  SendAfterFixedStepEvent();
}

void PhaseTicker::SendAfterFixedStepEvent() {
  EntityRoot& root = Engine->Root();
  root.Dispatch<AfterFixedStepFirstHandler>(AfterFixedStepEvent::Instance());
  root.Dispatch<AfterFixedStepLateHandler>(AfterFixedStepEvent::Instance());
}

}  // namespace game
