#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

// To a DualTextLabel: plays an animation. A TextChangedEvent changes the text.
struct LabelPulseEvent : EcsEvent {};
struct LabelSecondPulseEvent : EcsEvent {};

// From buttons, to an entity with a LabelRequestView.
struct DualTextLabelRequestEvent : EcsEvent {};
struct DualTextLabelClearEvent : EcsEvent {};
struct DualTextLabelForwardEvent : EcsEvent {};
/// Asks other systems for a new text of the label. Not sent again until a DualTextLabelClearEvent clears the request.
struct LabelTextWantedEvent : EcsEvent {};

/// Names the groups that every AnimatedGroupView shows. Set by the server.
struct ShownGroupsComponent : PlainComponent, SharedMarker {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

/// Shows one text on a front and a back, so that an animation can turn the label over.
class DualTextLabel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view TurningState = "Turning", HiddenFlag = "Hidden";
  static constexpr std::string_view PulseTrigger = "Pulse", SecondPulseTrigger = "SecondPulse";

  Ref<platform::Animator> Animator;
  Ref<Text> Front, Back;
  bool UseAnimator = false;
  FIELDS(Behaviour, Animator, Front, Back, UseAnimator)

  void SetText(std::string_view text);
  void SetTextAnimated(std::string_view text);  // leaves the back as it is while the label turns over
  const std::string& FrontText() const;
  const std::string& BackText() const;
  bool IsAnimatorReady() const;
  /// Shows the object if the animator has the flag `HiddenFlag` and the flag is off.
  static void ShowByAnimatorFlag(const Ref<platform::Animator>& animator);

 private:
  bool isStarted = false;
};

/// On the same object as a label that can change its text on request.
class LabelRequestView : public Behaviour, public IComponent {
 public:
  std::string NextText;        // text that the label shows next
  Ref<GameObject> Hint, More;  // optional; visible if `ShowsHint` or `ShowsMore` is set
  bool ShowsHint = true, ShowsMore = false;
  FIELDS(Behaviour, NextText, Hint, More, ShowsHint, ShowsMore)
  bool IsRequested = false;

  void SetShowsHint(bool value) { ShowsHint = value; }
  void SetShowsMore(bool value) { ShowsMore = value; }
};

}  // namespace game
