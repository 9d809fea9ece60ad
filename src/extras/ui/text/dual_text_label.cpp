/*
 * Shows one text in capitals on the two faces of a label and connects the labels to events. Text
 * changes and messages both go through `Show`, which picks the plain or the animated setter. A
 * view with a pending request stays silent until it is cleared, and forwarding sends its next text
 * back to its own node as an animated text change. Group views are reset with the shared list of
 * names.
 */
#include "extras/ui/text/dual_text_label.h"

#include "extras/ui/animation/animated_group_view.h"
#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/menu/text_change_tracker.h"
#include "ui/popups/text_message.h"

namespace game {

REGISTER(ShownGroupsComponent);

void DualTextLabel::SetText(std::string_view text) {
  std::string capitals = ToUpper(text, Culture::Current());
  Front->SetContent(capitals);
  Back->SetContent(capitals);
}

// The first call has no earlier text to turn away from, so it fills both faces. Later calls change
// the front at once, but the back only if the animator is initialized and its layer 0 is not in
// the turning state. Otherwise the back keeps its former text until another call writes it.
void DualTextLabel::SetTextAnimated(std::string_view text) {
  if (!std::exchange(isStarted, true)) return SetText(text);
  std::string capitals = ToUpper(text, Culture::Current());
  Front->SetContent(capitals);
  if (Animator->IsInitialized() && !Animator->GetCurrentAnimatorStateInfo(0).IsName(TurningState)) {
    Back->SetContent(capitals);
  }
}

const std::string& DualTextLabel::FrontText() const { return Front->Content(); }
const std::string& DualTextLabel::BackText() const { return Back->Content(); }
// `UseAnimator` is tested first, so the animator reference may be empty while it is off.
bool DualTextLabel::IsAnimatorReady() const { return UseAnimator && Animator->IsInitialized(); }

void DualTextLabel::ShowByAnimatorFlag(const Ref<platform::Animator>& animator) {
  auto parameters = animator->Parameters();
  // The parameter is looked for by name before its value is read. An animator without it hides the
  // object, just as one with the flag on does.
  bool hasFlag = std::any_of(parameters.begin(), parameters.end(), [](auto& p) { return p.Name == HiddenFlag; });
  animator->GetGameObject()->SetActive(hasFlag && !animator->GetBool(HiddenFlag));
}

namespace {

class DualTextLabelSystem : public EntityLookup {
 public:
  struct LabelNode : Node {
    Has<DualTextLabel> Label;
  };
  using GroupNode = NodeWith<AnimatedGroupView>;
  using NamesNode = NodeWith<ShownGroupsComponent>;
  using RequestNode = NodeWith<LabelRequestView>;

  DualTextLabelSystem() {
    On<&DualTextLabelSystem::ShowText>();
    On<&DualTextLabelSystem::ShowMessage>();
    On<&DualTextLabelSystem::Pulse>();
    On<&DualTextLabelSystem::PulseAgain>();
    On<&DualTextLabelSystem::ResetGroup>();
    On<&DualTextLabelSystem::ResetShownGroup>();
    On<&DualTextLabelSystem::Clear>();
    On<&DualTextLabelSystem::Request>();
    On<&DualTextLabelSystem::Forward>();
    On<&DualTextLabelSystem::ShowHint>();
    On<&DualTextLabelSystem::ShowMore>();
  }
  void ShowText(TextChangedEvent& event, LabelNode& label) { Show(*label.Label, event.Current, event.Animate); }
  void ShowMessage(TextMessage& message, LabelNode& label) {
    // A message animates only with its flag set and an animator present, because the animated
    // setter uses the animator from its second call on.
    Show(*label.Label, message.Text, message.Flag && label.Label->Animator);
  }
  void Pulse(LabelPulseEvent&, LabelNode& label) {
    if (label.Label->IsAnimatorReady()) label.Label->Animator->SetTrigger(DualTextLabel::PulseTrigger);
  }
  void PulseAgain(LabelSecondPulseEvent&, LabelNode& label) {
    label.Label->Animator->SetTrigger(DualTextLabel::SecondPulseTrigger);
  }

  // This and `ResetShownGroup` cover both orders of arrival: new names reset the groups that
  // exist, and a new group takes the names that exist.
  void ResetGroup(ComponentAddedEvent&, NamesNode& names, Each<All<GroupNode>> group) {
    group->Its->ResetAll(names.Its->Names);
  }
  void ResetShownGroup(ComponentAddedEvent&, GroupNode& group, All<NamesNode> names) {
    group.Its->ResetAll(names->Its->Names);
  }

  void Clear(DualTextLabelClearEvent&, RequestNode& label) { label.Its->IsRequested = false; }
  void Request(DualTextLabelRequestEvent&, RequestNode& label) {
    // `exchange` returns the former value, so only the first request after a clear sends the
    // event. Request, request, clear, request sends two.
    if (!std::exchange(label.Its->IsRequested, true)) ScheduleEventOfType<LabelTextWantedEvent>(*label.Entity);
  }
  void Forward(DualTextLabelForwardEvent&, RequestNode& label) {
    TextChangedEvent next;
    next.Current = label.Its->NextText;
    next.Animate = true;
    ScheduleEventOnNode(next, label);
  }
  // The flags are applied when the view is added, so set them before that for them to count here.
  void ShowHint(ComponentAddedEvent&, RequestNode& label) { Show(label.Its->Hint, label.Its->ShowsHint); }
  void ShowMore(ComponentAddedEvent&, RequestNode& label) { Show(label.Its->More, label.Its->ShowsMore); }

 private:
  static void Show(DualTextLabel& label, std::string_view text, bool turnsOver) {
    turnsOver ? label.SetTextAnimated(text) : label.SetText(text);
  }
  static void Show(const Ref<GameObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
  }
};
INSTALL("MenuFolderInstaller.Install", 1, DualTextLabelSystem);

}  // namespace
}  // namespace game
