/*
 * Keeps the two sets of reasons behind the panel's visibility and hands the outcome to its
 * animator. Adding or removing a reason ends in Refresh, which judges both sets anew, so a
 * repeated reason or the removal of an absent one does no harm.
 */
#include "battle/hud/messages/message_presenter.h"

#include "ui/animation/clips.h"

namespace game {

REGISTER(HudAnnouncementEvent);
REGISTER(HudHintEvent);

void HudMessagePresenter::AddRequest(std::string_view reason, bool flag) {
  Requests.emplace(reason);
  Refresh(flag);
}
void HudMessagePresenter::RemoveRequest(std::string_view reason, bool flag) {
  if (auto found = Requests.find(reason); found != Requests.end()) Requests.erase(found);
  Refresh(flag);
}
void HudMessagePresenter::AddBlock(std::string_view reason, bool flag) {
  Blocks.emplace(reason);
  Refresh(flag);
}
void HudMessagePresenter::RemoveBlock(std::string_view reason, bool flag) {
  if (auto found = Blocks.find(reason); found != Blocks.end()) Blocks.erase(found);
  Refresh(flag);
}
void HudMessagePresenter::ClearReasons() {
  Requests.clear();
  Blocks.clear();
}

void HudMessagePresenter::Refresh(bool flag) {
  auto animator = GetComponent<Animator>();
  // With the animator off, just the sets change; OnEnable calls Refresh through Reapply, so the
  // animator catches up later.
  if (!animator || !animator->IsActiveAndEnabled()) return;
  animator->SetBool(ModeFlag, flag);
  animator->SetBool(ShownFlag, !IsHidden());
}

void HudMessagePresenter::Initialise() {
  GetComponent<CanvasGroup>()->Alpha = 0;
  ClearReasons();
}

void AnimatorFlagsView::Apply() {
  auto animator = GetComponent<Animator>();
  animator->SetBool(HudMessagePresenter::ModeFlag, FlagB);
  animator->SetBool(SecondFlag, FlagA);
  animator->SetBool(ShownFlag, FlagA);
}

}  // namespace game
