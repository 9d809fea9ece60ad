/*
 * Steps through the phases of a fade, at most one phase per update, from `Begin` to the
 * destruction of its own object.
 */
#include "extras/ui/layout/canvas_group_fader.h"

#include "platform/ui/canvas_group.h"

namespace game {

// `Begin` must come after this, because the phase is reset here. A duration of 2 gives a rate of
// -0.5.
void CanvasGroupFader::Start() {
  Rate = -1 / FadeDuration;
  Group->Alpha = 1;
  State = Phase::Idle;
}

void CanvasGroupFader::Update() {
  const float alpha = Group->Alpha;
  if (State == Phase::Begun) {
    State = Phase::HidePending;
  } else if (State == Phase::HidePending) {
    Target->GetGameObject()->SetActive(false);
    State = Phase::Fading;
  } else if (State == Phase::Fading) {
    const float next = alpha + Time::DeltaTime() * Rate;
    if (next > 0) {
      Group->Alpha = next;
    } else {  // also reached if the fade takes no time
      Object::Destroy(GetGameObject());
    }
  }
}

}  // namespace game
