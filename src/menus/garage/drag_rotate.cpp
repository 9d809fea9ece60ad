/*
 * Turns drags, spins and other input into `RotateByEvent`s, and reports when an object has been
 * left alone. A drag turns the object directly and measures its speed. The release adds
 * `SpinningMarker`, and from then on each frame slows the object and turns it further, until the
 * marker is removed. `DragSpeedComponent` carries the speed from the drag to the spin. A separate
 * system keeps a timer for each object, which dragging starts again and a click cancels.
 */
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "menus/garage/rotation.h"
#include "platform/ui/event_data.h"
#include "ui/input/pointer_events.h"

namespace game {
namespace {

/// Turns an object with the pointer that drags it. After a fast drag the object spins on and slows down.
class DragRotateSystem : public EntityLookup {
 public:
  static constexpr float MaxSpeed = 1080;   // degrees/s
  static constexpr float MinAmount = 0.1f;  // degrees in one frame; a smaller turn ends the spin

  struct ObjectNode : Node {
    Has<DragRotateSettings> Settings;
    Has<DragSpeedComponent> Drag;
  };
  // `Spin` matches only while the marker is present, so adding and removing the marker starts and
  // ends the spin.
  struct SpinningNode : Node {
    Has<DragRotateSettings> Settings;
    Has<DragSpeedComponent> Drag;
    Has<SpinningMarker> Spinning;
  };

  DragRotateSystem();
  void MarkDragging(PointerBeginDragEvent& event, ObjectNode& object);
  void StopForDrag(PointerBeginDragEvent& event, ObjectNode& object);
  void OnDrag(PointerDragEvent& event, ObjectNode& object);
  void OnDragEnd(PointerEndDragEvent& event, ObjectNode& object);
  void Spin(FrameEvent& event, SpinningNode& object);
  void StopWithObject(ComponentRemovedEvent& event, ObjectNode& object);
  void UnmarkDragging(ComponentRemovedEvent& event, ObjectNode& object);

 private:
  void Rotate(const Node& object, float amount);
  static void Stop(IEntity& object);
};

/// Sends `RotateIdleEvent` when the player has not dragged the object for a while.
class RotateTimerSystem : public EntityLookup {
 public:
  struct ObjectNode : Node {
    Has<RotateTimerSettings> Settings;
  };
  struct WaitingNode : Node {
    Has<RotateTimerSettings> Settings;
    Has<RotateTimerComponent> Timer;
  };
  struct ScaleNode : Node {
    Has<RotateInputScale> Scale;
  };

  RotateTimerSystem();
  void Start(ComponentAddedEvent& event, ObjectNode& object);
  void Restart(PointerDragEvent& event, WaitingNode& object);
  void CancelForDrag(PointerBeginDragEvent& event, WaitingNode& object);
  void CancelForClick(PointerClickEvent& event, WaitingNode& object);
  void CancelWithObject(ComponentRemovedEvent& event, WaitingNode& object);
  void TellIdle(RotateTimerEvent& event, ObjectNode& object);
  void ScaleInput(RotateInputEvent& event, ScaleNode& object);

 private:
  ScheduledEvent Schedule(const Node& object, float delay);
};

DragRotateSystem::DragRotateSystem() {
  On<&DragRotateSystem::MarkDragging>();
  On<&DragRotateSystem::StopForDrag>();
  On<&DragRotateSystem::OnDrag>();
  On<&DragRotateSystem::OnDragEnd>();
  On<&DragRotateSystem::Spin>();
  On<&DragRotateSystem::StopWithObject>();
  On<&DragRotateSystem::UnmarkDragging>();
}
INSTALL("MenuSceneInstaller.Install", 500, DragRotateSystem);

void DragRotateSystem::MarkDragging(PointerBeginDragEvent&, ObjectNode& object) {
  object.Entity->AddComponentIfAbsent<DraggingMarker>();
}
// Covers an object that leaves in the middle of a drag, before `OnDragEnd` has removed the marker.
void DragRotateSystem::UnmarkDragging(ComponentRemovedEvent&, ObjectNode& object) {
  object.Entity->RemoveComponentIfPresent<DraggingMarker>();
}
// Ends the old spin at once, so that the spin and the new drag do not turn the object together.
void DragRotateSystem::StopForDrag(PointerBeginDragEvent&, ObjectNode& object) { Stop(*object.Entity); }
void DragRotateSystem::StopWithObject(ComponentRemovedEvent&, ObjectNode& object) { Stop(*object.Entity); }
void DragRotateSystem::Stop(IEntity& object) { object.RemoveComponentIfPresent<SpinningMarker>(); }

// Does not turn the object itself but sends it the angle as an event.
void DragRotateSystem::Rotate(const Node& object, float amount) {
  RotateByEvent rotate;
  rotate.Amount = amount;
  ScheduleEventOnNode(rotate, object);
}

void DragRotateSystem::OnDrag(PointerDragEvent& event, ObjectNode& object) {
  const float amount = event.Data->Delta.X * object.Settings->Sensitivity;
  DragSpeedComponent& drag = *object.Drag;
  const int frame = Time::FrameCount();
  // The first drag event of a frame moves the sum of the last frame to `SpeedBefore`, but only if
  // that frame directly precedes this one. With two events of 3 degrees in a frame of 0.02 s,
  // `Speed` is 150 + 150 = 300, and the next frame starts with 300 as `SpeedBefore`.
  if (drag.LastDragFrame != frame) {
    drag.SpeedBefore = drag.LastDragFrame == frame - 1 ? drag.Speed : 0;
    drag.Speed = 0;
  }
  drag.LastDragFrame = frame;
  // The pointer can move several times in one frame, so the speeds are added up.
  if (Time::DeltaTime() > 0) drag.Speed += amount / Time::DeltaTime();
  Rotate(object, amount);
}

void DragRotateSystem::OnDragEnd(PointerEndDragEvent&, ObjectNode& object) {
  // Comes before the early return, because the drag has ended whether or not the object spins on.
  object.Entity->RemoveComponentIfPresent<DraggingMarker>();
  // Do not spin if the pointer rested before the release.
  if (Time::FrameCount() - object.Drag->LastDragFrame > 1) return Stop(*object.Entity);
  float& speed = object.Drag->Speed;
  // If the player releases the object in the middle of a frame, the pointer has moved for only a part of the frame. Use
  // the speed of the previous frame if it was higher.
  const float before = object.Drag->SpeedBefore;
  // The product is positive only if both speeds have the same direction. With 600 before and 150
  // now, the spin starts with 600. With -600 before, the player has turned back, and 150 stays.
  const bool isCut = object.Drag->LastDragFrame == Time::FrameCount() && before * speed > 0;
  if (isCut && std::abs(before) > std::abs(speed)) speed = before;
  if (speed > MaxSpeed) speed = MaxSpeed;
  object.Entity->AddComponentIfAbsent<SpinningMarker>();
}

// The exponential makes the slowing independent of the frame rate: two frames of 0.01 s reduce the
// speed as much as one of 0.02 s. With a damping of 2, a speed of 300 and 0.02 s, the speed falls
// to about 288 and the object turns by about 5.8 degrees.
void DragRotateSystem::Spin(FrameEvent&, SpinningNode& object) {
  object.Drag->Speed *= std::exp(-Time::DeltaTime() * object.Settings->Damping);
  const float amount = Time::DeltaTime() * object.Drag->Speed;
  std::abs(amount) < MinAmount ? Stop(*object.Entity) : Rotate(object, amount);
}

RotateTimerSystem::RotateTimerSystem() {
  On<&RotateTimerSystem::Start>();
  On<&RotateTimerSystem::Restart>();
  On<&RotateTimerSystem::CancelForDrag>();
  On<&RotateTimerSystem::CancelForClick>();
  On<&RotateTimerSystem::CancelWithObject>();
  On<&RotateTimerSystem::TellIdle>();
  On<&RotateTimerSystem::ScaleInput>();
}
INSTALL("MenuSceneInstaller.Install", 500, RotateTimerSystem);

// Keep the returned handle, because the timer is cancelled through it.
ScheduledEvent RotateTimerSystem::Schedule(const Node& object, float delay) {
  return NewEventOfType<RotateTimerEvent>().AttachNode(object).ScheduleDelayed(delay);
}

void RotateTimerSystem::Start(ComponentAddedEvent&, ObjectNode& object) {
  object.Entity->RemoveComponentIfPresent<RotateTimerComponent>();  // a cancelled timer can still be present
  object.Entity->AddComponentOf<RotateTimerComponent>(
      [&](RotateTimerComponent& timer) { timer.Pending = Schedule(object, object.Settings->Delay); });
}

// Cancels before the handle is overwritten, or the old timer would still fire. With a delay of 5 s
// and drags at 2 s and 4 s, the idle event comes at 9 s.
void RotateTimerSystem::Restart(PointerDragEvent&, WaitingNode& object) {
  object.Timer->Pending.Task().Cancel();
  object.Timer->Pending = Schedule(object, object.Settings->Delay);
}

// The component stays, so that the next `PointerDragEvent` still matches `WaitingNode` and starts
// the timer again.
void RotateTimerSystem::CancelForDrag(PointerBeginDragEvent&, WaitingNode& object) {
  object.Timer->Pending.Task().Cancel();
}
void RotateTimerSystem::CancelForClick(PointerClickEvent&, WaitingNode& object) {
  object.Timer->Pending.Task().Cancel();
}
void RotateTimerSystem::CancelWithObject(ComponentRemovedEvent&, WaitingNode& object) {
  object.Timer->Pending.Task().Cancel();
}

// Does not start a new timer, so one wait gives one event.
void RotateTimerSystem::TellIdle(RotateTimerEvent&, ObjectNode& object) {
  ScheduleEventOfTypeOnNode<RotateIdleEvent>(object);
}

// Independent of the timer. An amount of 4 with a factor of 0.5 is sent on as 2, and no spin
// follows.
void RotateTimerSystem::ScaleInput(RotateInputEvent& event, ScaleNode& object) {
  RotateByEvent rotate;
  rotate.Amount = event.Amount * object.Scale->Factor;
  ScheduleEventOnNode(rotate, object);
}

}  // namespace
}  // namespace game
