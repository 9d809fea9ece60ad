/*
 * Connects the end of an animation clip to a stored callback. AddFading builds the clips; HideThen
 * stores the action and starts the fade-out, whose end calls Run.
 */
#include "ui/animation/callback_relay.h"

#include "platform/animation/animator.h"
#include "ui/animation/clips.h"

namespace game {

void CallbackRelay::Run() {
  // The copy keeps the function alive if the action replaces `Action` while it runs.
  if (auto action = Action) action();
}
void CallbackRelay::RunOnce() {
  if (auto action = std::exchange(OneTimeAction, nullptr)) action();
}

Ref<GameObject> CallbackRelay::AddFading(const Ref<GameObject>& object) {
  object->AddComponent<CallbackRelay>();
  object->AddComponent<CanvasGroup>();
  Controller& clips = object->AddComponent<Animator>()->Controller;
  clips.State("Shown", 0.2f).On(ShowTrigger).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Hiding", 0.2f).On(HideTrigger).Write(&CanvasGroup::Alpha, 1, 0).AtEnd(&CallbackRelay::Run);
  return object;
}

void CallbackRelay::HideThen(const Ref<GameObject>& object, std::function<void()> action) {
  auto relay = object->GetComponent<CallbackRelay>();
  relay->Action = std::move(action);
  auto animator = object->GetComponent<Animator>();
  if (!animator->IsActiveAndEnabled()) return relay->Run();
  // A show trigger that is still pending could start the fade-in again.
  animator->ResetTrigger(ShowTrigger);
  animator->SetTrigger(HideTrigger);
}

}  // namespace game
