#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

// To every entity, also to those that no feature node matches.
struct ApplicationFocusEvent : EcsEvent {
  bool HasFocus = false;
};
struct ApplicationNoticeEvent : EcsEvent {};  // the game ends

/// Sends the events of each frame and each fixed step, then those that waited for their time.
class FrameTicker : public Behaviour {
 public:
  void Update() override;
  void FixedUpdate() override;
  void OnApplicationFocus(bool hasFocus) override { BroadcastFocus(hasFocus); }
  void OnApplicationQuit() override { BroadcastNotice(); }

  static void BroadcastFocus(bool hasFocus);
  static void BroadcastNotice();

  static inline Injected<IEngineInternal> Engine;

 private:
  static void SendToAllEntities(EcsEvent& event);
};

/// Keeps `FrameClock::Mode`, and sends `AfterFixedStepEvent` when the bodies have moved: at the start of the next fixed
/// step, or of the frame's update.
class PhaseTicker : public Behaviour {
 public:
  int Order() const override { return -10; }  // so that the handlers of a phase find its mode
  void Update() override;
  void FixedUpdate() override;

  static inline Injected<IEngineInternal> Engine;

 private:
  void CompleteFixedStep();
  static void SendAfterFixedStepEvent();

  bool fixedStepPending = false;
};

}  // namespace game
