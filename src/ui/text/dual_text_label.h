#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

// To the entity of a label; its text comes with a TextChangedEvent.
struct LabelPulseEvent : EcsEvent {};
struct LabelSecondPulseEvent : EcsEvent {};

// From buttons, to the same entity.
struct DualTextLabelRequestEvent : EcsEvent {};
struct DualTextLabelClearEvent : EcsEvent {};
struct DualTextLabelForwardEvent : EcsEvent {};
/// Somebody is to give the label another text; not sent again until the request is cleared.
struct LabelTextWantedEvent : EcsEvent {};

/// From the server, on a label's entity: the groups of animated views that are to show, by their names.
struct ShownGroupsComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

/// One text on a front and a back, so that an animation can turn it over.
class DualTextLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view TurningState = "Turning", HiddenFlag = "Hidden";
  static constexpr std::string_view PulseTrigger = "Pulse", SecondPulseTrigger = "SecondPulse";

  Ref<platform::Animator> Animator;
  Ref<Text> Front, Back;
  bool UseAnimator = false;
  FIELDS(Behaviour, Animator, Front, Back, UseAnimator)

  void SetText(std::string_view text);
  void SetTextAnimated(std::string_view text);  // the back follows when the label is not being turned
  const std::string& FrontText() const;
  const std::string& BackText() const;
  bool IsAnimatorReady() const;
  static void ShowByAnimatorFlag(const Ref<platform::Animator>& animator);  // hidden without the flag

 private:
  bool isStarted = false;
};

/// Beside a label that can be asked for another text.
class LabelRequestView : public Behaviour, public IComponent {
 public:
  std::string NextText;        // to which the label turns
  Ref<GameObject> Hint, More;  // each may be none; shown with the view if its flag is set
  bool ShowsHint = true, ShowsMore = false;
  FIELDS(Behaviour, NextText, Hint, More, ShowsHint, ShowsMore)
  bool IsRequested = false;

  void SetShowsHint(bool value) { ShowsHint = value; }
  void SetShowsMore(bool value) { ShowsMore = value; }
};

}  // namespace game
