#pragma once

#include "framework/framework.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"

namespace game {

// The controllers that most prefabs share, and the names of their parameters.
inline constexpr std::string_view ShownFlag = "Shown";
inline constexpr std::string_view ShowTrigger = "Show";
inline constexpr std::string_view HideTrigger = "Hide";

/// Fades in while the flag is set and out when it is cleared, then calls. Setting it again on the way out fades in
/// again, without the call.
template <class T>
Controller PopupClips(void (T::*finishHide)()) {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.3f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).AtEnd(finishHide);
  clips.State("Unseen").From("Hidden").Unless(ShownFlag).AtEnd(finishHide);  // closed before it began to fade in
  return clips;
}

/// Fades in each time the flag is set. Whoever sets it hides the object himself.
inline Controller FadeInClips() {
  Controller clips;
  clips.State("Rest").Unless(ShownFlag);
  clips.State("Shown", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  return clips;
}

/// Fades in and out by triggers, and switches the object off at the end.
inline Controller PanelClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.3f).On(ShowTrigger).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).On(HideTrigger).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  return clips;
}

/// Runs once each time the trigger is set, with a call at the end.
template <class T>
Controller PlayOnceClips(std::string_view trigger, float seconds, void (T::*atEnd)()) {
  Controller clips;
  clips.State("Rest");
  clips.State("Play", seconds).On(trigger).AtEnd(atEnd).Then("Rest");
  return clips;
}

}  // namespace game
