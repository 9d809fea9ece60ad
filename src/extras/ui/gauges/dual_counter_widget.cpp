/*
 * Passes counts, fill and flags on to the texts, bar and animators it refers to, and remembers the
 * counts and State. Reset affects only the counts.
 */
#include "extras/ui/gauges/dual_counter_widget.h"

#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/gauges/fill_bar.h"

namespace game {

void DualCounterWidget::SetCountA(std::int32_t count) { TextA->SetContent(platform::ToText(CountA = count)); }
void DualCounterWidget::SetCountB(std::int32_t count) { TextB->SetContent(platform::ToText(CountB = count)); }

void DualCounterWidget::Reset() {
  SetCountA(0);
  SetCountB(0);
}

float DualCounterWidget::Fill() const { return Bar->Fill(); }
void DualCounterWidget::SetFill(float value) { Bar->SetFill(value); }
// FlagA stays as it is, so a later ApplyFlags overrides this state in the animator.
void DualCounterWidget::SetState(bool flag) { SetBool(FirstFlag, State = flag); }

// Changes to FlagA and FlagB reach the animator only through this call.
void DualCounterWidget::ApplyFlags() {
  SetBool(FirstFlag, FlagA);
  SetBool(SecondFlag, FlagA);
  SetBool(ThirdFlag, FlagB);
}

void DualCounterWidget::SetBool(std::string_view name, bool flag) {
  TextB->GetComponent<Animator>()->SetBool(name, flag);
}
void DualCounterWidget::PlayTrigger() { TriggerAnimator->SetTrigger(Trigger); }

}  // namespace game
