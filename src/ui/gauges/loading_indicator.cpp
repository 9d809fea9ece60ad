/*
 * Frees unused assets with a log of the reserved memory, and separately records loading progress
 * on entities. UnloadUnused starts the operation and a coroutine that waits for it. The system
 * reacts to LoadingProgressEvent, writes the entity's components and then announces the change.
 */
#include "ui/gauges/loading_indicator.h"

#include "content/assets/asset_request.h"
#include "framework/system.h"
#include "model/scenes/loading_status.h"
#include "platform/machine/application.h"

namespace game {

void LoadingIndicator::UnloadUnused() {
  unload = Resources::UnloadUnusedAssets();
  // WaitRoutine reads `unload`, so the operation must be stored before the coroutine starts.
  StartCoroutine(WaitRoutine());
}

std::int64_t LoadingIndicator::ReservedMemory() { return Profiler::TotalReservedMemory(); }

Routine LoadingIndicator::WaitRoutine() {
  auto report = [](std::string_view moment) {
    Application::WriteLine(FormatText("{0} at {1}", moment, FormatDate(WallClock::Local(), "yyyy-MM-dd HH:mm:ss")));
    Application::WriteLine(FormatText("Reserved memory: {0}", ReservedMemory()));
  };
  // An operation that is already done skips the first report and the wait, and logs only the end.
  if (!unload->IsDone()) {
    report("Unloading assets");
    co_await unload;
  }
  if (unload->IsDone()) report("Assets unloaded");
}

namespace {

/// Stores the loading progress of an entity's content in components of the entity.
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
    // Reuses an existing status, so repeated events overwrite it instead of adding another.
    if (auto* status = entity.TryGetComponentOf<LoadingStatusComponent>()) {
      fill(*status);
    } else {
      entity.AddComponentOf<LoadingStatusComponent>(fill);
    }
    entity.GetComponentOf<LoadingPercentComponent>().Percent = event.Progress * 100;
    // Scheduled after both components are written, so its handlers can read the new values.
    ScheduleEventOfType<LoadingChangedEvent>(entity);
  }
};
INSTALL("MenuExtrasInstaller.Install", 500, LoadingProgressSystem);

}  // namespace

}  // namespace game
