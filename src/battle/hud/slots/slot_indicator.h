#pragma once

#include "battle/hud/gauges/animated_value.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/looks/color_palette.h"

namespace game {

/// One charge of a slot.
struct ChargePip : Behaviour {
  Ref<Graphic> Fill;
  Ref<GameObject> Root;
  FIELDS(Behaviour, Fill, Root)

  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  void SetFill(float share);

 private:
  void SetShown(bool isShown);
};

/// Shows the remaining seconds, while the AnimatedValue on the same object runs from 1 to 0.
class SlotCountdownText : public Behaviour {
 public:
  using Requires = Needs<Text, AnimatedValue>;
  static constexpr std::string_view Format = "{0:0.0}";

  FIELDS(Behaviour)
  float Duration = 0;

  void SetDuration(float seconds);
  void Clear() { GetComponent<Text>()->SetContent(""); }
  void Update() override;
};

/// Shows one slot: its icon, key, charges and remaining cooldown.
class HudSlotIndicator : public Behaviour, public IComponent {
 public:
  // Parameters of the slot's animator.
  static constexpr std::string_view ChargesParameter = "Charges", AvailableFlag = "Available", MarkedFlag = "Marked",
                                    ExtraFlag = "Extra", ScaledFlag = "Scaled", SpeedParameter = "Speed",
                                    StartTrigger = "Start", SecondResetTrigger = "SecondReset", IdleTrigger = "Idle",
                                    UseTrigger = "Use", DeniedTrigger = "Denied", TimedTrigger = "Timed";
  static constexpr std::string_view OverlayFlag = "Overlay";  // parameter of the overlay's animator
  static constexpr int MaxPips = 300;                         // limited, because the count comes from the server

  Ref<SlotCountdownText> CountdownText;
  PaletteColorRef IconColorA, IconColorB;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> KeyHintText, StockText;
  Ref<Animator> Overlay;
  Color PlainColor = {1, 0.15f, 0, 0.74f}, TimerStartColor = {1, 0.15f, 0, 0.74f},
        TimerEndColor = {0.3f, 0.9f, 0.5f, 0.74f}, ScaledColor = {0.3f, 0.6f, 1, 0.74f};
  Ref<Image> TimerFill;
  Ref<GameObject> PipContainer;
  Ref<ChargePip> PipPrefab;
  std::vector<Ref<ChargePip>> Pips;
  FIELDS(Behaviour, CountdownText, IconColorA, IconColorB, Icon, KeyHintText, StockText, Overlay, PlainColor,
         TimerStartColor, TimerEndColor, ScaledColor, TimerFill, PipContainer, PipPrefab, Pips)
  int PipCount = 0, Charges = 0;
  bool ChargesRose = false;  // whether the last change increased the charges
  bool ScaledMode = false;   // whether the cooldown runs faster or slower than normal
  float RateFactor = 1;

  void SetIconKey(std::string_view key) { Icon->SetKey(key); }
  void SetKeyHint(std::string_view text) { KeyHintText->SetContent(text); }
  void SetStock(std::int64_t count) { StockText->SetContent(FormatText("×{0}", count)); }
  void SetIconColorA() { SetIconColor(IconColorA); }
  void SetIconColorB() { SetIconColor(IconColorB); }
  void BuildPips(int count);
  void SetCharges(int count);
  void StartCooldown(float seconds, bool isAvailable);
  void StartScaledCooldown(float seconds, bool isAvailable);
  void SetRate(float rate);  // call it before changing `ScaledMode`
  void StartTimedAnimation(float seconds);
  void EndTimedAnimation();  // shows the rest of the cooldown afterwards
  void ResetTimerTriggers();
  void EndCooldown();
  void SetAvailable(bool on) { GetAnimator()->SetBool(AvailableFlag, on); }
  void SetMarked() { GetAnimator()->SetBool(MarkedFlag, true); }
  void SetExtraFlag(bool on) { GetAnimator()->SetBool(ExtraFlag, on); }
  void ShowScaledMode() { GetAnimator()->SetBool(ScaledFlag, ScaledMode); }
  void SetOverlayFlag(bool on) { Overlay->SetBool(OverlayFlag, on); }
  void TriggerUse() { GetAnimator()->SetTrigger(UseTrigger); }
  void TriggerDenied() { GetAnimator()->SetTrigger(DeniedTrigger); }
  void SetRateFactor(float rate) { RateFactor = rate; }
  void Update() override;

 private:
  Ref<Animator> GetAnimator() const { return GetComponent<Animator>(); }
  void SetIconColor(const PaletteColorRef& colour);
  void Begin(float seconds, bool isAvailable, float rate, const Color& colour);
  void Finish();
  void SetSpeedFor(float seconds);  // `seconds` is the new duration of an animation of one second

  bool isRunning = false;
  float duration = 0, elapsed = 0;  // seconds of the cooldown
  float effectLeft = 0;             // seconds until the end of the slot's effect
};

}  // namespace game
