/*
 * Plays a queue of marks on a ring of up to three segments, each beginning where the previous one
 * ends. Update moves the fills towards their targets and turns segments and hands to fit. Once
 * nothing moves, TakeNextMark empties the ring and loads the next targets, or calls OnComplete
 * when the queue is empty.
 */
#include "ui/gauges/radial_progress_view.h"

#include "platform/ui/image.h"

namespace game {
namespace {

void TurnWorld(const Ref<Image>& segment, float degrees) {
  segment->GetTransform()->SetRotation(Quaternion::Euler({0, 0, degrees}));
}
void TurnLocally(const Ref<Graphic>& hand, float degrees) {
  hand->GetTransform()->SetLocalRotation(Quaternion::Euler({0, 0, degrees}));
}

}  // namespace

void RadialProgressView::SetFirstTarget(float value) {
  Target1 = value;
  Target2 = Target3 = 0;
}

void RadialProgressView::ScheduleUpdate(float seconds) {
  // Drops an earlier pending Resume, so only the latest delay counts.
  CancelInvoke();
  InvokeAfter(seconds, &RadialProgressView::Resume);
}

bool RadialProgressView::Move(const Ref<Image>& fill, float target) const {
  target = Mathf::Clamp01(target);  // the fill amount cannot leave this range
  float current = fill->FillAmount(), distance = std::fabs(target - current);
  if (distance == 0) return false;
  // With Speed 0.5, a frame of 0.1 seconds and a distance of 0.2, the share is 0.05 / 0.2 = 0.25.
  // A share of 1 sets the exact target, so the next call finds distance 0.
  float share = Mathf::Clamp01(Time::DeltaTime() * Speed / distance);
  fill->SetFillAmount(share == 1 ? target : current + (target - current) * share);
  return true;
}

void RadialProgressView::Update() {
  if (!Running) return;
  bool isMoving = Move(Fill1, Target1);
  isMoving |= Move(Fill2, Target2);
  // A fill of 0.25 ends at -90 degrees, where the second segment starts.
  float end = Fill1->FillAmount() * -360;
  TurnWorld(Fill2, end);
  TurnLocally(Hand1, -end);
  if (Fill3 && Hand2) {
    isMoving |= Move(Fill3, Target3);
    end -= Fill2->FillAmount() * 360;
    TurnWorld(Fill3, end);
    TurnLocally(Hand2, -end);
  }
  if (!isMoving) TakeNextMark();
}

void RadialProgressView::TakeNextMark() {
  if (marks.empty()) {
    // Cleared before the call, so it runs once and may set a new OnComplete itself.
    if (auto done = std::exchange(OnComplete, nullptr)) done();
    return;
  }
  RadialProgressMark mark = marks.front();
  marks.erase(marks.begin());
  Reset();
  Target1 = mark.Target1;
  Target2 = mark.Target2;
  Target3 = mark.Target3;
}

void RadialProgressView::Reset() {
  for (auto& fill : {Fill1, Fill2, Fill3}) {
    if (fill) fill->SetFillAmount(0);
  }
  for (auto& fill : {Fill2, Fill3}) {
    if (fill) TurnWorld(fill, 0);
  }
  for (auto& hand : {Hand1, Hand2}) {
    if (hand) TurnLocally(hand, 0);
  }
}

}  // namespace game
