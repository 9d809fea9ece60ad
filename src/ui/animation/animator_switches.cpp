/*
 * Lets scene objects drive an animator on their own object or one held in a field. The classes
 * turn a start, an enable, a click or a plain call into a flag or a trigger. AnimatorSwitch also
 * shares one reference between all switches, so that opening one can close the one opened before
 * it.
 */
#include "ui/animation/animator_switches.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"

namespace game {

Routine DelayedTrigger::Run() {
  co_await Seconds(Delay);
  Animator->SetTrigger(TriggerName);
}

void AnimatorBoolOnEnable::Set(bool value) {
  if (Animator && !Parameter.empty()) Animator->SetBool(Parameter, value);
}

void AnimatorBoolSetter::SetOn() { GetComponent<Animator>()->SetBool(ShownFlag, true); }
void AnimatorBoolSetter::SetOff() { GetComponent<Animator>()->SetBool(ShownFlag, false); }
void AnimatorTriggerA::Fire() { GetComponent<Animator>()->SetTrigger(ShowTrigger); }
void AnimatorTriggerB::Fire() { GetComponent<Animator>()->SetTrigger(HideTrigger); }

void OneShotAnimatorButton::Start() { Button->OnClick.AddListener(this, &OneShotAnimatorButton::OnClick); }

// The listener removes itself first, so later clicks do not reach this method.
void OneShotAnimatorButton::OnClick() {
  Button->OnClick.RemoveListener(this, &OneShotAnimatorButton::OnClick);
  Animator->SetBool(ClickedFlag, true);
}

void TriggeredAnimationView::Replay() {
  UiExt::SetActive(Animator, false);
  UiExt::SetActive(Animator, true);
}

void TriggeredAnimationView::FireTrigger() {
  if (Animator->GetGameObject()->ActiveSelf()) Animator->SetTrigger(Trigger);
}

void FlagAnimator::SetFlag(bool flag) {
  Flag = flag;
  GetComponent<Animator>()->SetBool(FlagParameter, flag);
}

Ref<AnimatorSwitch>& AnimatorSwitch::Current() {
  static PerRun<Ref<AnimatorSwitch>> current;
  return current;
}

Animator& AnimatorSwitch::GetAnimator() const { return *GetComponent<Animator>(); }

void AnimatorSwitch::Show() { GetAnimator().SetBool(ShownFlag, true); }
void AnimatorSwitch::Hide() { GetAnimator().SetBool(ShownFlag, false); }
void AnimatorSwitch::Pulse() { GetAnimator().SetTrigger(PulseTrigger); }
void AnimatorSwitch::Close() { Object::Destroy(GetGameObject()); }

// `Current` changes only on opening. If A is open and B is toggled, A's flag is cleared, B's is
// set and B becomes current. Toggling B again clears its flag but leaves it current, so the next
// opening of A clears a flag that is already off.
void AnimatorSwitch::ToggleExclusive() {
  Animator& animator = GetAnimator();
  const bool opens = !animator.GetBool(OpenFlag);
  if (opens && Current() && Current() != this) Current()->GetAnimator().SetBool(OpenFlag, false);
  animator.SetBool(OpenFlag, opens);
  if (opens) Current() = Ref<AnimatorSwitch>(this);
}

}  // namespace game
