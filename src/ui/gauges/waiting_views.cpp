/*
 * Drives the widgets that show a wait: locked buttons, moving marks, countdowns and the release of
 * unused assets. The timers advance in Update, by frame time or by the wall clock, whereas the
 * marks and the busy panel change only when they are called. At the end, an entity system turns
 * loading progress events into components and announces the change with an event of its own.
 */
#include "ui/gauges/waiting_views.h"

#include "content/assets/asset_request.h"
#include "framework/system.h"
#include "model/scenes/loading_status.h"
#include "platform/machine/application.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"

namespace game {

void BusyPanel::SetBusy(bool busy) {
  UiExt::SetActive(*Spinner, busy);
  Busy = busy;
  GetComponent<CanvasGroup>()->Alpha = busy ? 0.6f : 1;
  if (auto button = GetComponent<Selectable>()) button->SetInteractable(!busy);
}

void BusyPanel::SetStep(std::uint8_t step) {
  // The sum is an int, so the modulo brings it back into the range of a byte: 0 is shown as 1, and
  // 255 as 0.
  Caption->SetContent(FormatText("{0} {1}", CaptionKey.Text(), (step + 1) % 256));
}

void LoadingIndicator::UnloadUnused() {
  // The operation must be stored before the coroutine starts, because WaitRoutine reads it from
  // the field.
  unload = Resources::UnloadUnusedAssets();
  StartCoroutine(WaitRoutine());
}

std::int64_t LoadingIndicator::ReservedMemory() { return Profiler::TotalReservedMemory(); }

Routine LoadingIndicator::WaitRoutine() {
  auto report = [](std::string_view moment) {
    Application::WriteLine(FormatText("{0} at {1}", moment, FormatDate(WallClock::Local(), "yyyy-MM-dd HH:mm:ss")));
    Application::WriteLine(FormatText("Reserved memory: {0}", ReservedMemory()));
  };
  // An operation that is already done skips the wait, and only the last report is written.
  if (!unload->IsDone()) {
    report("Unloading assets");
    co_await unload;
  }
  if (unload->IsDone()) report("Assets unloaded");
}

void LoadingTimer::Update() {
  Total += Time::DeltaTime();
  if (Limit <= Total) Finish();
}

void ProgressFill::SetProgress(float value) {
  Value = value;
  // With a width of 200, the value 0.25 puts the mark at X = 50.
  Fill->SetAnchoredPosition({GetComponent<RectTransform>()->Rect().Width * value, Fill->AnchoredPosition().Y});
  UiExt::SetActive(*Fill, value != 0 && value != 1);
}

void CurveProgressFill::SetProgress(float value) {
  ProgressFill::SetProgress(value);
  // The base call has set X, so the offsets change only in Y. The top curve is negated because the
  // upper edge moves inwards by going down: 5 gives -5.
  Fill->SetOffsetMax({Fill->OffsetMax().X, -TopCurve.Evaluate(value)});
  Fill->SetOffsetMin({Fill->OffsetMin().X, BottomCurve.Evaluate(value)});
}

void TimeLeftLabel::Begin(std::int64_t duration) {
  Button->SetInteractable(false);
  startTime = WallClock::Local();
  Duration = duration;
  Display->SetPreferredHeight(80);
  UiExt::SetActive(*Label, true);
}

void TimeLeftLabel::Hide() {
  Button->SetInteractable(true);
  Display->SetPreferredHeight(50);
  UiExt::SetActive(*Label, false);
}

void TimeLeftLabel::Refresh() {
  constexpr std::int64_t ticksPerSecond = 10'000'000;
  // The division drops fractions of a second. With a duration of 60, 1 is left after 59.9 s, and 0
  // after 60 s.
  const std::int64_t left = Duration - (WallClock::Local() - startTime) / ticksPerSecond;
  if (left > 0) {
    SetRemaining(left);
  } else if (Label->GetGameObject()->ActiveSelf()) {
    // The check for an active label lets this run once at the end, so the button is not enabled
    // again in each later frame.
    Hide();
  }
}

void TimeLeftLabel::SetRemaining(std::int64_t seconds) {
  remaining = seconds;
  const std::string text = ReplaceAll(Localization::Get(TemplateKey), Placeholder, platform::ToText(seconds));
  // Refresh comes here in every frame, but the text changes about once a second, so an equal text
  // is not set again.
  if (Label->Content() != text) Label->SetContent(text);
}

void CountdownText::Tick() {
  if (Remaining <= 0) return;
  if (Label && !Format.Key.empty()) Label->SetContent(FormatText(Format.Text(), Remaining));
  Remaining -= Time::DeltaTime();
  if (Remaining > 0) return;
  // Zero is stored before the event, so a listener can call Begin and keep the new time. Otherwise
  // the first check stops later ticks, and the event is not repeated.
  Remaining = 0;
  OnFinished.Invoke();
}

namespace {

/// Keeps on an entity how far its content has been loaded.
class LoadingProgressSystem : public EntityLookup {
 public:
  LoadingProgressSystem() { On<&LoadingProgressSystem::OnProgress>(); }

  void OnProgress(LoadingProgressEvent& event, Node& node) {
    IEntity& entity = *node.Entity;
    entity.AddComponentIfAbsent<LoadingPercentComponent>();
    auto fill = [&](LoadingStatusComponent& status) {
      status.Subject = event.Reference;
      status.Value = event.LoadedBytes;
    };
    if (auto* status = entity.TryGetComponentOf<LoadingStatusComponent>()) {
      fill(*status);
    } else {
      entity.AddComponentOf<LoadingStatusComponent>(fill);
    }
    // Progress is a fraction: 0.25 becomes 25 percent. The event is scheduled after both
    // components hold their new values.
    entity.GetComponentOf<LoadingPercentComponent>().Percent = event.Progress * 100;
    ScheduleEventOfType<LoadingChangedEvent>(entity);
  }
};
INSTALL("MenuExtrasInstaller.Install", 500, LoadingProgressSystem);

}  // namespace

}  // namespace game
