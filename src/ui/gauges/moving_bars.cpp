/*
 * Animates bars whose parts meet at moving edges. AnimateTo stores the new target at once and
 * hands a Move routine to ValueTween::Run, which replaces the running one; Move calls Show every
 * frame. The stored values let OnEnable replay the animation from 0, also for a target that was
 * set while the object was inactive.
 */
#include "ui/gauges/moving_bars.h"

#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/layout/reveal_clip.h"
#include "ui/looks/ui_surface.h"

namespace game {

static float Finite(float value) { return std::isfinite(value) ? value : 0; }  // 0 divided by 0 is not a number

void ValueTween::Run(Routine way) {
  StopCoroutine(running);
  // An inactive object cannot run coroutines, so the handle stays empty and OnEnable starts the
  // animation later.
  running = GetGameObject()->ActiveInHierarchy() ? StartCoroutine(std::move(way)) : Coroutine();
}

void RevealPairTween::AddParts(GameObject& bar) {
  auto add = [&](std::string_view name, const Color& color) {
    const Ref<Image> part = Ui::Picture(bar, name);
    part->SetColor(color);
    Ui::Span(*part->GetGameObject(), {0, 0.4f}, {1, 0.6f});
    return part->GetGameObject()->AddComponent<RectRevealClip>();
  };
  Lower = add("Reached", FillBar::FullColor);
  Upper = add("Rest", FillBar::RestColor);
}

void RevealPairTween::AnimateTo(float target) {
  target = Finite(target);
  // Takes the old value as its start, so it must come before the assignment below.
  Run(Move(value, target));
  value = target;
}

void RevealPairTween::SetImmediate(float target) {
  value = Finite(target);
  Show(value);
}

Routine RevealPairTween::Move(float from, float to) {
  float shown = from;
  for (float elapsed = 0; elapsed < Duration && !Mathf::Approximately(shown, to); elapsed += Time::DeltaTime()) {
    shown = from + (to - from) * Share(elapsed);
    Show(shown);
    co_await NextFrame();
  }
  // The last frame of the loop usually falls short of the end of the curve; this lands exactly on
  // the target.
  Show(to);
}

void RevealPairTween::Show(float split) {
  Lower->SetEnd(split);
  Upper->SetStart(split);
}

void PairBar::AnimateTo(float first, float second) {
  first = Finite(first);
  second = Finite(second);
  // Going from 0.2 to the pair 0.5 and 0.8, the first edge runs from 0.2 to 0.5 while the second
  // runs from 0.5 to 0.8.
  Run(Move(value, first, first, second));
  value = first;
  secondValue = second;
}

Routine PairBar::Move(float fromFirst, float toFirst, float fromSecond, float toSecond) {
  for (float elapsed = 0; elapsed < Duration; elapsed += Time::DeltaTime()) {
    float share = Share(elapsed);
    Show(fromFirst + (toFirst - fromFirst) * share, fromSecond + (toSecond - fromSecond) * share);
    co_await NextFrame();
  }
  Show(toFirst, toSecond);
}

void RevealBar::Show(float first, float second) {
  Primary->SetEnd(first);
  Secondary->SetStart(first);
  Secondary->SetEnd(second);
  if (Rest) Rest->SetStart(second);
}
Ref<Graphic> RevealBar::PartA() const { return Primary->GetComponent<Graphic>(); }
Ref<Graphic> RevealBar::PartB() const { return Secondary->GetComponent<Graphic>(); }

void DualFillBar::AddFills() {
  UiSurface::Control(*GetGameObject());
  // Added first because later siblings are drawn on top: only the stretch beyond the first value
  // stays visible.
  SecondFill = FillBar::AddFill(*GetGameObject(), "Gain", {1, 0.75f, 0.3f});
  FirstFill = FillBar::AddFill(*GetGameObject(), "Before", FillBar::FullColor);
}

void DualFillBar::Show(float first, float second) {
  FirstFill->SetFillAmount(first);
  SecondFill->SetFillAmount(second);
}

}  // namespace game
