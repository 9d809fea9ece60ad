#pragma once

#include "framework/framework.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"

namespace game {

// Animator controllers that most prefabs use, and the names of their parameters.
inline constexpr std::string_view ShownFlag = "Shown";
inline constexpr std::string_view ShowTrigger = "Show";
inline constexpr std::string_view HideTrigger = "Hide";

/// Fades in when the flag is set. Fades out when the flag is cleared, then calls `finishHide`. If the flag is set again
/// during the fade-out, the object fades in and `finishHide` is not called.
template <class T>
Controller PopupClips(void (T::*finishHide)()) {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.3f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0).AtEnd(finishHide);
  // Used if the flag is cleared before the fade-in starts.
  clips.State("Unseen").From("Hidden").Unless(ShownFlag).AtEnd(finishHide);
  return clips;
}

/// Fades in each time the flag is set. There is no fade-out: the caller hides the object.
inline Controller FadeInClips() {
  Controller clips;
  clips.State("Rest").Unless(ShownFlag);
  clips.State("Shown", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  return clips;
}

/// Fades in on `ShowTrigger`. Fades out on `HideTrigger`, then deactivates the object.
inline Controller PanelClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.3f).On(ShowTrigger).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).On(HideTrigger).Write(&CanvasGroup::Alpha, 1, 0).Deactivate();
  return clips;
}

/// Plays for some seconds each time the trigger is set, then calls `atEnd`.
template <class T>
Controller PlayOnceClips(std::string_view trigger, float seconds, void (T::*atEnd)()) {
  Controller clips;
  clips.State("Rest");
  clips.State("Play", seconds).On(trigger).AtEnd(atEnd).Then("Rest");
  return clips;
}

}  // namespace game
