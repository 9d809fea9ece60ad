/*
 * Gives objects small effects, mostly by passing a call on to another component of the same
 * object. Two routines act later: one sets an animator trigger after its delay, the other selects
 * its control at the end of the frame.
 */
#include "ui/looks/screen_effects.h"

#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"
#include "platform/machine/quality.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/input_field.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_rect.h"

namespace game {

void UiParticleEffect::Play() {
  // Particles are optional; without them, playing, stopping and fitting do nothing.
  if (Particles) Particles->Play();
}
void UiParticleEffect::Stop() {
  if (Particles) Particles->Stop();
}
void UiParticleEffect::FitToWidth() {
  // Half the width becomes the horizontal scale: a rectangle 200 wide gives 100.
  if (Particles) Particles->GetTransform()->SetLocalScale({GetRectTransform()->Rect().Width * 0.5f, 1, 1});
}
void UiParticleEffect::Start() {
  constexpr int MediumQuality = 3;
  // Below quality level 3, layer 1 of the animator gets weight 0 and has no effect.
  if (QualitySettings::GetQualityLevel() < MediumQuality) GetComponent<Animator>()->SetLayerWeight(1, 0);
  FitToWidth();
}

Routine DelayedTrigger::Run() {
  co_await Seconds(Delay);
  Animator->SetTrigger(TriggerName);
}

// 1 is the top of the list, 0 the bottom.
void ScrollToTop::Scroll() { GetComponent<ScrollRect>()->SetVerticalNormalizedPosition(1); }

// LateUpdate follows the Updates of the frame, so turns made there are undone before drawing.
void WorldRotationLock::LateUpdate() { GetTransform()->SetRotation(Quaternion::Identity); }

float CanvasGroupAlpha::Alpha() const { return GetComponent<CanvasGroup>()->Alpha; }
void CanvasGroupAlpha::SetAlpha(float value) { GetComponent<CanvasGroup>()->Alpha = value; }

void AnimatorPresetApplier::ApplyAll() {
  auto animator = GetComponent<Animator>();
  for (auto& preset : Presets) preset->Apply(animator);
}

Routine InputFocusKeeper::Select() {
  co_await EndOfFrame();
  auto system = EventSystem::Current();
  auto selected = system ? system->CurrentSelectedGameObject() : Ref<GameObject>();
  // Checked only after the wait, so a field selected during this frame keeps the keyboard.
  if (selected && selected->GetComponent<InputField>()) co_return;
  GetComponent<Selectable>()->Select();
}

void InputFocusKeeper::SelectIfFlagged(const Ref<GameObject>& field) {
  auto keeper = field->GetComponent<InputFocusKeeper>();
  if (keeper && keeper->TakesFocusBack) field->GetComponent<Selectable>()->Select();
}

}  // namespace game
