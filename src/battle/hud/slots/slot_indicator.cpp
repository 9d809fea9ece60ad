/*
 * Runs the display of a slot: charges as pips, and a cooldown as a shrinking fill, a countdown
 * text and an animation. Begin stores the duration, and Update advances the elapsed time each
 * frame until the cooldown is over. Text and animation are shared with the slot's effect, whose
 * remaining time is in effectLeft: while it runs it takes them over, and EndTimedAnimation hands
 * them back to the rest of the cooldown.
 */
#include "battle/hud/slots/slot_indicator.h"

#include "platform/ui/rect_transform.h"

namespace game {

void ChargePip::SetFill(float share) { Fill->GetRectTransform()->SetAnchorMax({share, 1}); }
void ChargePip::SetShown(bool isShown) {
  Root->SetActive(isShown);
  SetFill(isShown ? 1 : 0);
}

void SlotCountdownText::SetDuration(float seconds) {
  Duration = seconds;
  GetComponent<Text>()->SetContent(FormatText(Culture::Current(), Format, seconds));
}

// A value of 0.25 with a Duration of 8 shows 2.0. At zero nothing is written, so once Finish has
// set Duration to 0, the cleared text stays empty.
void SlotCountdownText::Update() {
  float left = GetComponent<AnimatedValue>()->Value * Duration;
  if (left > 0) GetComponent<Text>()->SetContent(FormatText(Culture::Current(), Format, left));
}

void HudSlotIndicator::SetIconColor(const PaletteColorRef& colour) {
  Icon->GetComponent<Image>()->SetColor(PaletteColorRef::ColorChecked(colour));
}

void HudSlotIndicator::BuildPips(int count) {
  for (const Ref<ChargePip>& old : std::exchange(Pips, {})) Destroy(old->GetGameObject());
  PipCount = std::min(count, MaxPips);
  // A slot with a single charge gets no pips, but its PipCount is still 1.
  if (count < 2) return;
  for (int i = 0; i < PipCount; ++i) Pips.push_back(Instantiate(PipPrefab, PipContainer->GetTransform()));
}

void HudSlotIndicator::SetCharges(int count) {
  // Compared before Charges is overwritten; HudSlotCooldownSystem reads the result afterwards.
  ChargesRose = Charges < count;
  Charges = count;
  GetAnimator()->SetInteger(ChargesParameter, count);
  for (int i = 0; i < static_cast<int>(Pips.size()); ++i) {
    Pips[i]->SetFill(1);
    if (i < count)
      Pips[i]->Show();
    else
      Pips[i]->Hide();
  }
}

void HudSlotIndicator::SetSpeedFor(float seconds) {
  GetAnimator()->SetFloat(SpeedParameter, seconds > 0 ? 1 / seconds : 1);
}

void HudSlotIndicator::StartCooldown(float seconds, bool isAvailable) { Begin(seconds, isAvailable, 1, PlainColor); }
void HudSlotIndicator::StartScaledCooldown(float seconds, bool isAvailable) {
  Begin(seconds, isAvailable, RateFactor, ScaledColor);
  ScaledMode = true;
}

void HudSlotIndicator::Begin(float seconds, bool isAvailable, float rate, const Color& colour) {
  TimerFill->SetColor(colour);
  auto animator = GetAnimator();
  if (!(seconds > 0)) {  // the cooldown is already over
    animator->SetBool(AvailableFlag, isAvailable);
    return Finish();
  }
  animator->ResetTrigger(IdleTrigger);
  animator->SetTrigger(StartTrigger);
  animator->SetBool(AvailableFlag, isAvailable);
  // 10 seconds at rate 2 give an animation of 5 seconds, so a speed of 0.2, while the text still
  // counts down from 10.
  SetSpeedFor(seconds / rate);
  CountdownText->SetDuration(seconds);
  duration = seconds;
  elapsed = 0;
  isRunning = true;
  // First shows how long the slot's effect lasts, then the cooldown.
  if (effectLeft > 0) StartTimedAnimation(effectLeft);
}

void HudSlotIndicator::Finish() {
  isRunning = false;
  TimerFill->SetFillAmount(0);
  CountdownText->Duration = 0;
  CountdownText->Clear();
}

// ScaledMode still holds the mode before the change: if it is true, the cooldown goes back to
// normal speed and the plain colour, otherwise it takes the new rate and the scaled colour.
void HudSlotIndicator::SetRate(float rate) {
  RateFactor = rate;
  float seconds = CountdownText->Duration;
  // The countdown of a running effect keeps its speed.
  if (!(effectLeft > 0)) SetSpeedFor(ScaledMode ? seconds : seconds / rate);
  TimerFill->SetColor(ScaledMode ? PlainColor : ScaledColor);
}

void HudSlotIndicator::StartTimedAnimation(float seconds) {
  if (!(seconds > 0)) {
    if (!isRunning) Finish();
    return;
  }
  effectLeft = seconds;
  CountdownText->SetDuration(seconds);
  GetAnimator()->SetTrigger(TimedTrigger);
  SetSpeedFor(seconds);
}

void HudSlotIndicator::EndTimedAnimation() {
  if (!(std::exchange(effectLeft, 0.0f) > 0)) return;
  // With duration 10 and elapsed 4, 6 seconds are left. At RateFactor 2 they pass in 3, which the
  // animation speed below has to match; the lower bound there avoids a division by zero at rate 0.
  const float left = isRunning ? duration - elapsed : 0;  // seconds at the normal rate
  if (!(left > 0)) return GetAnimator()->SetTrigger(IdleTrigger);
  CountdownText->SetDuration(left);
  GetAnimator()->SetTrigger(StartTrigger);
  SetSpeedFor(left / std::max(RateFactor, 0.01f));
}

void HudSlotIndicator::ResetTimerTriggers() {
  auto animator = GetAnimator();
  animator->ResetTrigger(StartTrigger);
  animator->ResetTrigger(SecondResetTrigger);
  animator->SetTrigger(IdleTrigger);
}

void HudSlotIndicator::EndCooldown() {
  ResetTimerTriggers();
  Finish();
  // Finish has emptied the countdown, so an effect that is still running starts its own again with
  // the time it has left.
  if (effectLeft > 0) StartTimedAnimation(effectLeft);
}

void HudSlotIndicator::Update() {
  // Checked before the subtraction, because EndTimedAnimation does nothing once effectLeft is
  // zero.
  if (effectLeft > 0 && effectLeft <= Time::DeltaTime()) EndTimedAnimation();
  effectLeft = std::max(effectLeft - Time::DeltaTime(), 0.0f);
  if (!isRunning) return;
  elapsed += Time::DeltaTime() * RateFactor;
  float progress = elapsed / duration;
  float left = Mathf::Clamp01(1 - progress);
  // The pip at index Charges is the one being refilled: with 1 charge of 3, that is the second.
  // The fill amount is compared before it is set below, so the pip is skipped while the progress
  // stands still.
  if (PipCount > 0 && Charges >= 0 && Charges < static_cast<int>(Pips.size()) && TimerFill->FillAmount() != left) {
    At(Pips, Charges)->SetFill(progress);
  }
  if (!ScaledMode) TimerFill->SetColor(Color::Lerp(TimerStartColor, TimerEndColor, progress));
  TimerFill->SetFillAmount(left);
  if (elapsed >= duration) isRunning = false;
}

}  // namespace game
