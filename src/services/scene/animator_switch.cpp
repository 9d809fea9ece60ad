/*
 * Passes button actions on to parameters of the animator on the same object. ToggleExclusive also
 * uses a reference shared by all instances to keep track of the one opened last.
 */
#include "services/scene/animator_switch.h"

#include "platform/animation/animator.h"

namespace game {

Ref<AnimatorSwitch>& AnimatorSwitch::Current() {
  static PerRun<Ref<AnimatorSwitch>> current;
  return current;
}

Animator& AnimatorSwitch::GetAnimator() const { return *GetComponent<Animator>(); }

void AnimatorSwitch::Show() { GetAnimator().SetBool(ShownFlag, true); }
void AnimatorSwitch::Hide() { GetAnimator().SetBool(ShownFlag, false); }
void AnimatorSwitch::Pulse() { GetAnimator().SetTrigger(PulseTrigger); }
void AnimatorSwitch::Close() { Object::Destroy(GetGameObject()); }

void AnimatorSwitch::ToggleExclusive() {
  Animator& animator = GetAnimator();
  // Read before any change, since it decides between opening and closing.
  const bool opens = !animator.GetBool(OpenFlag);
  // Only opening affects another instance. Closing leaves Current() as it is, so it can refer to
  // one that is closed already.
  if (opens && Current() && Current() != this) Current()->GetAnimator().SetBool(OpenFlag, false);
  animator.SetBool(OpenFlag, opens);
  if (opens) Current() = Ref<AnimatorSwitch>(this);
}

}  // namespace game
