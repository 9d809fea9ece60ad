/*
 * Feeds a loading screen until its bundles are open. StartTracking collects the needed bundles
 * that are not loaded yet, and from then on LoadTickWantedComponent drives a loop: adding it
 * schedules a delayed tick, and the tick updates the progress, shows it and asks for the next one
 * through Continue. The loop ends when no bundle is pending. A stall check in the tick writes a
 * report when the bar stops moving.
 */
#include "content/bundles/load_progress_system.h"

#include "content/bundles/bundle_task.h"
#include "content/bundles/load_progress.h"
#include "content/bundles/loaded_bundles.h"
#include "platform/machine/application.h"

namespace game {

BundleLoadProgressSystem::BundleLoadProgressSystem() {
  // Late, so that requests which the battle cancels are already removed.
  OnLate<&BundleLoadProgressSystem::StartTracking>();
  On<&BundleLoadProgressSystem::ScheduleTick>();
  On<&BundleLoadProgressSystem::Tick>();
}
INSTALL("MenuExtrasInstaller.Install", 1, BundleLoadProgressSystem);

void BundleLoadProgressSystem::Continue(IEntity& screen) {
  // ScheduleTick reacts to the adding of the component, so one that is still there has to be
  // removed first.
  screen.RemoveComponentIfPresent<LoadTickWantedComponent>();
  screen.AddComponentOf<LoadTickWantedComponent>();
}

void BundleLoadProgressSystem::StartTracking(ComponentAddedEvent&, ScreenNode& screen,
                                             All<NodeList<RequestNode>> requests) {
  OrderedSet<BundleRef> missing;
  for (RequestNode& request : requests) {
    for (const BundleRef& bundle : request.Load->Needed) {
      if (!LoadedBundles::IsLoaded(bundle)) missing.Add(bundle);
    }
  }
  // The stall clock belongs to the system and starts anew with each screen.
  lastBarValue = 0;
  lastBarChangeTime = Time::RealtimeSinceStartup();
  screen.Entity->AddComponent(std::make_shared<BundleLoadProgress>(missing));
  Continue(*screen.Entity);
}

void BundleLoadProgressSystem::ScheduleTick(ComponentAddedEvent&, WantedNode& screen) {
  NewEventOfType<LoadTickEvent>().AttachNode(screen).ScheduleDelayed(screen.Screen->TickDelay);
}

void BundleLoadProgressSystem::Tick(LoadTickEvent&, TickNode& screen, All<NodeList<RequestNode>> requests,
                                    All<NodeList<JobNode>> jobs) {
  auto progress = screen.Entity->ShareComponentOf<BundleLoadProgress>();
  OrderedSet<BundleRef> wanted;
  for (RequestNode& request : requests) {
    for (const BundleRef& bundle : request.Load->Needed) wanted.Add(bundle);
  }
  for (const BundleRef& bundle : progress->Pending.Values()) {
    if (LoadedBundles::IsLoaded(bundle)) {
      progress->MarkLoaded(bundle);
    } else if (!wanted.Contains(bundle)) {
      // No request needs the bundle any more. Its size still counts in TotalBytes: if one of two
      // bundles of 100 bytes is loaded and the other is dropped at 0, the screen is complete at a
      // share of 0.5.
      progress->Untrack(bundle);
    }
  }
  for (JobNode& job : jobs) {
    const BundleRef& bundle = *job.Job->Bundle;
    if (job.Job->Request && progress->Pending.Contains(bundle)) {
      progress->SetFraction(bundle, job.Job->Request->Progress);
    }
  }
  // Shown before the stall check, which reads the bar's new value.
  screen.Screen->Show(progress);

  IEntity& entity = *screen.Entity;
  if (progress->IsComplete()) {
    Logger->Info("All bundles are loaded");
    entity.RemoveComponentIfPresent<LoadTickWantedComponent>();
    return entity.AddComponentIfAbsent<BundlesReadyComponent>();
  }
  if (entity.HasComponentOf<BundlesReadyComponent>()) return;
  if (CheckStall(screen.Screen->BarValue(), *progress, jobs)) Logger->Info("Bundles are still being loaded");
  Continue(entity);
}

// Returns false only in the tick that writes the report, and true while the bar moves or the
// interval is not over.
bool BundleLoadProgressSystem::CheckStall(float barValue, const BundleLoadProgress& progress,
                                          const NodeList<JobNode>& jobs) {
  const float now = Time::RealtimeSinceStartup();
  if (barValue != std::exchange(lastBarValue, barValue)) {  // true for NaN, too
    lastBarChangeTime = now;
    return true;
  }
  // A bar that stays still is reported once per interval, as the clock restarts with each report.
  if (!(now - lastBarChangeTime > StallDumpInterval)) return true;
  lastBarChangeTime = now;
  Application::WriteLine(FormatText("No progress for {0} seconds.", StallDumpInterval));
  Application::WriteLine("Missing bundles:");
  for (const BundleRef& bundle : progress.Pending) Application::WriteLine(bundle->FileName());
  Application::WriteLine("Workers:");
  for (JobNode& job : jobs) {
    // The fraction is cut, not rounded: 0.999 gives 99.
    int percent = job.Job->Request ? TruncToInt32(job.Job->Request->Progress * 100) : 0;
    Application::WriteLine(FormatText("{0} at {1} %", (*job.Job->Bundle)->FileName(), percent));
  }
  return false;
}

}  // namespace game
