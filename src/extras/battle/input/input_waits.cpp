/*
 * Polls the input service once per update and finishes each wait when its condition is met; the
 * test of `Finished` keeps a wait from finishing twice.
 */
#include "extras/battle/input/input_waits.h"

#include "battle/input/input_service.h"

namespace game {

void ActionOrTimeoutWait::Update() {
  if (Finished) return;
  Elapsed += Time::DeltaTime();
  // The action is tested first, but either condition ends the wait in the same way.
  if (Input->IsActionTriggered(Action) || Elapsed >= Duration) Finish();
}

void AnyAxisWait::Update() {
  if (Finished) return;
  if (std::any_of(Actions.begin(), Actions.end(), [](auto action) { return Input->ActionValue(action) != 0; })) {
    Finish();
  }
}

void ActionHeldWait::Update() {
  if (!Finished && Input->IsActionHeld(Action)) Finish();
}

}  // namespace game
