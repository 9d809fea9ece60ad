/*
 * Counts results up on screen in step with an animation. Play stores the goal, resets the end
 * report and fires the trigger; each Update then reads the animated share and derives the numbers
 * from it, so no view keeps its own clock. The listener hears of the end once per Play.
 */
#include "battle/hud/score/count_up.h"

#include "content/pictures/number_icons.h"
#include "ui/numbers/number_text.h"

namespace game {

// Base and gain start at the same fraction, so no gain is visible yet. BaseTotal stays fixed
// during the count, even across levels.
void LevelProgressBar::Init(const LevelProgress& progress) {
  BaseTotal = progress.Total;
  Bar->SetBase(progress.Fraction());
  Bar->SetGain(progress.Fraction());
  UpdateTexts(progress);
}

void LevelProgressBar::Show(const LevelProgress& progress) {
  if (progress == ShownProgress) return;
  UpdateTexts(progress);
  Bar->SetGain(progress.Fraction());
  ShownProgress = progress;
}

void LevelProgressBar::UpdateTexts(const LevelProgress& progress) {
  InLevelText->SetContent(NumberText::FormatInt(progress.InLevel));
  SpanText->SetContent(NumberText::FormatInt(progress.Span));
  std::int64_t gain = progress.Total - BaseTotal;
  // Without a gain the text is empty, which avoids a "+0".
  GainText->SetContent(gain > 0 ? std::string(GainPrefix) + NumberText::FormatLong(gain) : "");
}

void AnimatedResultView::Begin(const Ref<ICountUpListener>& listener) {
  // A fresh latch allows the next count to report its end again.
  completion = {};
  completion.Target = listener;
  completion.Done = !listener;  // without a listener, there is no end to report
  isPlaying = true;
}

void LevelCountUp::Play(const Ref<ICountUpListener>& listener, std::int64_t start, std::int64_t end,
                        std::vector<std::int32_t> table) {
  Begin(listener);
  // The table moves into the member first, because the progress is computed from the member here
  // and in each later frame.
  thresholds = std::move(table);
  LevelProgress progress(start, thresholds);
  currentLevel = progress.Level;
  startTotal = start;
  endTotal = end;
  Bar->Init(progress);
  ShowIcons(progress);
  GetComponent<Animator>()->SetTrigger(PlayTrigger);
}

LevelProgress LevelCountUp::AnimatedProgress() const {
  // From 100 to 300 at a share of 0.5, 100 points are counted and the total is 200. Fractions are
  // cut off.
  std::int64_t counted = TruncToInt64(static_cast<float>(endTotal - startTotal) * Progress());
  return {startTotal + counted, thresholds};
}

// Levels count from 0 but icons from 1: level 4 shows icon 5 and next to it icon 6. At the highest
// level the next icon is left as it is.
void LevelCountUp::ShowIcons(const LevelProgress& progress) {
  ShowNumberIcon(*CurrentLevelIcon, std::int64_t{progress.Level} + 1);
  if (!progress.IsMax) ShowNumberIcon(*NextLevelIcon, std::int64_t{progress.Level} + 2);
}

void LevelCountUp::Update() {
  if (!isPlaying) return;
  LevelProgress progress = AnimatedProgress();
  if (progress.Level != currentLevel) {
    GetComponent<Animator>()->SetTrigger(LevelUpTrigger);
    currentLevel = progress.Level;
    // The old base belonged to the previous level. In the new one, everything up to the current
    // points is gain, so the base drops to 0.
    Bar->ResetBase();
  }
  Bar->Show(progress);
  // Compares totals, not shares, so the end is reported once the last point is counted. With equal
  // start and end this happens in the first Update.
  completion.FinishWhenReached(static_cast<float>(progress.Total), static_cast<float>(endTotal));
}

void AmountCountUp::Play(const Ref<ICountUpListener>& listener, std::int64_t amount) {
  Begin(listener);
  Amount = amount;
  PlusText->SetContent("");
  GetComponent<Animator>()->SetTrigger(PlayTrigger);
}

void AmountCountUp::Update() {
  if (!isPlaying) return;
  // There is nothing to count, so the end is reported without waiting for the animation.
  if (Amount < 1) return completion.FinishOnce();
  float progress = Progress();
  // The counter runs down while the text runs up: for 200 at a share of 0.25, it shows 150 beside
  // "+50".
  Counter->SetBase(TruncToInt64((1 - progress) * static_cast<float>(Amount)));
  std::int64_t counted = TruncToInt64(static_cast<float>(Amount) * progress);
  PlusText->SetContent(std::string(LevelProgressBar::GainPrefix) + NumberText::FormatLong(counted));
  completion.FinishWhenReached(progress, 1);
}

}  // namespace game
