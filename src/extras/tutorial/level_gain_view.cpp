/*
 * Animates the growth of a total and the level changes it causes. Show stores the range and sets
 * both bars to the starting state, then Update turns elapsed time into a progress value for Step.
 * Step derives the level from the current total and hands a change to ShowLevelUp. The button base
 * class at the end connects its button to OnClick.
 */
#include "extras/tutorial/level_gain_view.h"

#include "battle/hud/gauges/two_layer_bar.h"
#include "battle/hud/score/count_up.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace game {

void LevelProgressView::Show(std::function<void()> onDone, std::int64_t from, std::int64_t to,
                             std::vector<std::int32_t> levelThresholds) {
  completionAction = std::move(onDone);
  // Must be computed before the thresholds are moved into the member below.
  const LevelProgress start(from, levelThresholds);
  isRunning = !start.IsMax;
  GetGameObject()->SetActive(isRunning);
  if (!isRunning) return;
  level = startLevel = start.Level;
  thresholds = std::move(levelThresholds);
  fromTotal = from;
  toTotal = to;
  elapsed = 0;
  LevelBar->Init(start);
  Bar->SetBase(ShareOfLevels());
  // The gain starts level with the base, so no growth is visible until a level is reached.
  Bar->SetGain(Bar->BaseValue);
  LevelLabel->SetContent(FormatNumber(level));
  GetComponent<Animator>()->SetTrigger(StartTrigger);
  GainLabel->GetGameObject()->SetActive(false);
}

void LevelProgressView::Update() {
  if (!isRunning) return;
  elapsed += Time::DeltaTime();
  Step(elapsed < Duration ? elapsed / Duration : 1);
}

void LevelProgressView::Step(float progress) {
  // The difference is scaled and truncated: from 100 to 250 at progress 0.5 gives 175. At the end
  // the exact target is used, because a float cannot hold every large total.
  const std::int64_t total =
      progress < 1 ? fromTotal + TruncToInt64(static_cast<float>(toTotal - fromTotal) * progress) : toTotal;
  LevelProgress reached(total, thresholds);
  // Compares with the level shown last, so a step that crosses several thresholds triggers a
  // single animation for the highest one.
  if (reached.Level != level) ShowLevelUp(reached.Level);
  reached.ClampToSpan();
  LevelBar->Show(reached);
  // The flag is cleared before the action is called, so the action runs once per Show. If both
  // totals are equal, this happens at the first step.
  if (total == toTotal && std::exchange(isRunning, false) && completionAction) completionAction();
}

void LevelProgressView::ShowLevelUp(int newLevel) {
  level = newLevel;
  GetComponent<Animator>()->SetTrigger(LevelUpTrigger);
  LevelLabel->SetContent(FormatNumber(level));
  LevelBar->ResetBase();
  // Only the gain layer moves, while the base keeps the starting share. With 10 thresholds, going
  // from level 3 to 5 leaves the base at 0.3 and sets the gain to 0.5.
  Bar->SetGain(ShareOfLevels());
  GainLabel->GetGameObject()->SetActive(true);
  GainLabel->SetContent(std::string(LevelProgressBar::GainPrefix) + FormatNumber(level - startLevel));
}

void ButtonBinder::Awake() {
  if (!Button) Button = GetComponent<platform::Button>();
  Button->OnClick.AddListener(this, &ButtonBinder::OnClick);
}

}  // namespace game
