/*
 * Turns the byte counts of loading bundles into a moving bar. DownloadProgressSource sums them
 * into a DownloadProgress and invokes its listeners; TimedFillRelay, subscribed in Start, hands
 * each state to TimedFillBar::Tick. Tick mixes real bytes with elapsed time and passes the fill to
 * ProgressBarView, which moves the marker and label to match.
 */
#include "ui/gauges/download_bar.h"

#include "content/bundles/load_progress.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(TimedFillBar);
REGISTER(DownloadProgressSource);

void DownloadProgressSource::Report(const BundleLoadProgress& bundles) {
  DownloadProgress state{.StartTime = bundles.StartTime,
                         .TotalBytes = bundles.TotalBytes,
                         .Pending = static_cast<int>(bundles.Pending.size())};
  for (const auto& [bundle, bytes] : bundles.Progress) {
    state.DownloadedBytes += bytes;
    // Bytes of the other bundles count as both downloaded and cached, so LoadedMiB and TotalMiB
    // can subtract them again.
    if (bundles.UncachedProgress.Contains(bundle)) continue;
    state.CachedBytes += bytes;
    state.CachedTotalBytes += static_cast<float>(bundle->Size);
  }
  Progressed.Invoke(state);
}

void ProgressBarView::SetValue(float value) const {
  Bar->SetFill(value);
  Refresh();
}

void ProgressBarView::Refresh() const {
  const Rect bar = Bar->GetComponent<RectTransform>()->Rect();
  // For a bar with X -100 and width 200, a fill of 0.25 puts the end at -50.
  const float shown = Bar->GetComponent<Image>()->FillAmount(), x = bar.X + bar.Width * shown;
  MoveToX(x, *Marker, 1);
  if (!Label) return;
  ShowPercent(shown);
  RectTransform& label = *Label->GetComponent<RectTransform>();
  MoveToX(x, label, label.Rect().Width / 2);
}

void ProgressBarView::ShowPercent(float fraction) const {
  // Rounds up, so a fill of 0.001 already reads 1%.
  Label->SetContent(FormatText("{0}%", TruncToInt32(std::ceil(fraction * 100))));
  if (fraction >= 1) Label->GetComponent<Animator>()->SetBool(CompleteFlag, true);
}

void ProgressBarView::MoveToX(float x, RectTransform& target, float halfWidth) const {
  const Rect bar = Bar->GetComponent<RectTransform>()->Rect();
  // Limits the centre, not the edges: on a bar from -100 to 100, a half width of 30 keeps it
  // between -70 and 70.
  target.SetAnchoredPosition(
      {Mathf::Clamp(x, bar.X + halfWidth, bar.X + bar.Width - halfWidth), target.AnchoredPosition().Y});
}

Ref<TimedFillBar> TimedFillBar::Build(GameObject& parent) {
  return Ui::Add<TimedFillBar>(parent, "Progress", [](TimedFillBar& timed) {
    GameObject& object = *timed.GetGameObject();
    UiSurface::Control(object);
    const Ref<Image> fill = FillBar::AddFill(object, "Fill", FillBar::FullColor);
    fill->SetFillAmount(0);
    timed.Bar = object.AddComponent<ProgressBarView>();
    timed.Bar->Bar = fill->GetGameObject()->AddComponent<ClampedFillBar>();
    timed.Bar->Marker = Ui::Place(*Ui::Child(object, "Marker"), {0.5f, 0.5f}, {}, {2, 30});
    timed.Bar->Label = Ui::Label(object, "Percent");
    Controller& clips = timed.Bar->Label->GetGameObject()->AddComponent<Animator>()->Controller;
    clips.State("Running");
    clips.State("Complete").When(ProgressBarView::CompleteFlag).Write([](GameObject& label, float) {
      label.GetComponent<Text>()->SetColor(UiSurface::Own);
    });
    Ui::Place(*timed.Bar->Label->GetGameObject(), {0.5f, 1}, {0, 15}, {60, 30});
  });
}

void TimedFillBar::Tick(const DownloadProgress& state) const {
  const float share = Mathf::Clamp01((Time::RealtimeSinceStartup() - state.StartTime) / Duration);
  const float early = share * Gain;
  // With 1 of 3 MiB loaded after 1 of 2 seconds and a Gain of 1 MiB, this is (1 + 0.5) / (3 + 1) =
  // 0.375. While the total is unknown, time alone moves the bar.
  const float fill = state.TotalBytes > 0 ? (state.DownloadedBytes + early) / (state.TotalBytes + Gain) : share;
  // The bar only moves forward here; Reset takes it back to 0 for another download.
  if (fill * MaxFill > Bar->Value()) Bar->SetValue(fill * MaxFill);
  if (state.Pending == 0) Bar->SetValue(1);
}

void TimedFillRelay::Start() {
  GetComponent<DownloadProgressSource>()->Progressed.AddListener(this, &TimedFillRelay::Pass);
}

}  // namespace game
