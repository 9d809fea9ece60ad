/*
 * Moves a battle result through its pages with one state number and a few animator flags.
 * `Configure` stores what is known about the battle and opens the first page, or goes straight to
 * the last one if nothing was earned. `Advance` then moves on, and `Complete` ends on the table,
 * where the stored flags decide which parts appear.
 */
#include "menus/results/result_pages.h"

#include "menus/navigation/tab_group.h"
#include "menus/results/result_card.h"
#include "platform/animation/animator.h"

namespace game {

void StateCardWidget::SetFlag(std::string_view name, bool value) const {
  GetComponent<Animator>()->SetBool(name, value);
}

void StateCardWidget::SetState(std::int32_t state) {
  State = state;
  GetComponent<Animator>()->SetInteger(StateParameter, state);
}

void StateCardWidget::HideAll() {
  SetState(Hidden);
  for (const auto& extra : Extras) {
    if (extra) extra->SetActive(false);
  }
}

void StateCardWidget::RefreshParts() {
  SetFlag(PartsFlag, true);
  const bool isOrdinary = !FlagA && !FlagB && !FlagC;
  PartOne->SetActive(isOrdinary);
  PartTwo->SetActive(isOrdinary && !FlagD && FlagE);
  // Parts three and four exclude each other: the fourth replaces the third only if the user played
  // and earned nothing.
  PartThree->SetActive(FlagB || !FlagA);
  PartFour->SetActive(FlagA && !FlagB);
}

void StateCardWidget::Configure(bool hasNoEarnings, bool isSpectator, bool isNewPlayer, bool cannotRematch,
                                bool hasPlayed) {
  FlagA = hasNoEarnings, FlagB = isSpectator, FlagC = isNewPlayer, FlagD = cannotRematch, FlagE = hasPlayed;
  PartOne->SetActive(!isSpectator && !isNewPlayer);  // the tabs
  if (hasNoEarnings) return Complete();
  Offer();
  *IndexedInfoRow::SuppressExtra = 0;
}

void StateCardWidget::ResetToOffer() {
  if (State == Offered) return;  // the page is already open, and `Offer` would hide its tabs
  Offer();
  ++*IndexedInfoRow::SuppressExtra;
}

void StateCardWidget::Offer() {
  HideVisible();
  HideParts();
  SetState(Offered);
  Tabs->Select(Offered);
}

void StateCardWidget::Advance() {
  if (!FlagB) return SetInProgress();
  // A spectator skips the earnings. `HideVisible` must come last, because `Complete` may call
  // `ShowVisible`.
  Complete();
  HideVisible();
}

void StateCardWidget::SetInProgress() {
  SetState(InProgress);
  Tabs->Select(InProgress);
}

void StateCardWidget::Complete() {
  SetState(Completed);
  RefreshParts();
  if (FlagA) return;
  ShowVisible();
  Tabs->Select(Completed);
}

}  // namespace game
