/*
 * Writes one text in capitals to both faces of a label and drives its animator. A TextChangedEvent
 * chooses between setting both faces at once and the animated way, which may hold the back face
 * behind. The pulse events only set animator triggers and leave the text alone.
 */
#include "ui/core/dual_text_label.h"

#include "framework/system.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/core/text_change_tracker.h"

namespace game {

void DualTextLabel::SetText(std::string_view text) {
  std::string capitals = ToUpper(text, Culture::Current());
  Front->SetContent(capitals);
  Back->SetContent(capitals);
}

void DualTextLabel::SetTextAnimated(std::string_view text) {
  // The first animated call fills both faces, as there is no earlier text to turn away from.
  // SetText does not set isStarted, so an animated call that follows it still counts as the first.
  if (!std::exchange(isStarted, true)) return SetText(text);
  std::string capitals = ToUpper(text, Culture::Current());
  Front->SetContent(capitals);
  // During a turn the back keeps its old text: with "A" on both faces, a new "b" gives front "B"
  // and back "A". The back also stays as it is while the animator is not initialized.
  if (Animator->IsInitialized() && !Animator->GetCurrentAnimatorStateInfo(0).IsName(TurningState)) {
    Back->SetContent(capitals);
  }
}

const std::string& DualTextLabel::FrontText() const { return Front->Content(); }
const std::string& DualTextLabel::BackText() const { return Back->Content(); }
bool DualTextLabel::IsAnimatorReady() const { return UseAnimator && Animator->IsInitialized(); }

void DualTextLabel::ShowByAnimatorFlag(const Ref<platform::Animator>& animator) {
  auto parameters = animator->Parameters();
  bool hasFlag = std::any_of(parameters.begin(), parameters.end(), [](auto& p) { return p.Name == HiddenFlag; });
  // The flag is read only if the animator has such a parameter.
  animator->GetGameObject()->SetActive(hasFlag && !animator->GetBool(HiddenFlag));
}

namespace {

class DualTextLabelSystem : public EntityLookup {
 public:
  struct LabelNode : Node {
    Has<DualTextLabel> Label;
  };
  DualTextLabelSystem() {
    On<&DualTextLabelSystem::ShowText>();
    On<&DualTextLabelSystem::Pulse>();
    On<&DualTextLabelSystem::PulseAgain>();
  }
  void ShowText(TextChangedEvent& event, LabelNode& label) {
    if (event.Animate) {
      label.Label->SetTextAnimated(event.Current);
    } else {
      label.Label->SetText(event.Current);
    }
  }
  void Pulse(LabelPulseEvent&, LabelNode& label) {
    if (label.Label->IsAnimatorReady()) label.Label->Animator->SetTrigger(DualTextLabel::PulseTrigger);
  }
  void PulseAgain(LabelSecondPulseEvent&, LabelNode& label) {
    label.Label->Animator->SetTrigger(DualTextLabel::SecondPulseTrigger);
  }
};
INSTALL("MenuFolderInstaller.Install", 1, DualTextLabelSystem);

}  // namespace
}  // namespace game
