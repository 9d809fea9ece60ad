#pragma once

#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineInternal;

// Sent to every entity.
struct ApplicationFocusEvent : EcsEvent {
  bool HasFocus = false;
};
struct ApplicationNoticeEvent : EcsEvent {};  // the game is about to quit

/// Sends the events of each frame and each fixed step, then the delayed events that are due.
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

/// Updates `FrameClock::Mode`. Sends `AfterFixedStepEvent` after the bodies have moved: at the start of the next fixed
/// step or of the frame's update.
class PhaseTicker : public Behaviour {
 public:
  int Order() const override { return -10; }  // before FrameTicker, so that handlers see the right mode
  void Update() override;
  void FixedUpdate() override;

  static inline Injected<IEngineInternal> Engine;

 private:
  void CompleteFixedStep();
  static void SendAfterFixedStepEvent();

  bool fixedStepPending = false;
};

}  // namespace game
