/*
 * Turns each change of a loading status into a progress report and invokes the panel's own event
 * with it. The status value is passed on as the number of downloaded bytes.
 */
#include "framework/system.h"
#include "model/scenes/loading_status.h"
#include "ui/gauges/download_bar.h"

namespace game {

namespace {

/// Forwards the progress of a panel's own request to the panel.
class DownloadProgressSystem : public EntityLookup {
 public:
  struct PanelNode : Node {
    Has<LoadingStatusComponent> Status;
    Has<LoadingPercentComponent> Share;
    Has<DownloadProgressSource> Source;
  };

  DownloadProgressSystem() { On<&DownloadProgressSystem::Report>(); }

  void Report(LoadingChangedEvent&, PanelNode& panel) {
    const double bytes = static_cast<double>(panel.Status->Value), percent = panel.Share->Percent;
    // The total is worked out from the share: 30 bytes at 25 percent give 30 * 100 / 25 = 120. At
    // 0 percent it is reported as 0, which avoids a division by zero.
    panel.Source->Progressed.Invoke({.StartTime = panel.Source->StartTime,
                                     .DownloadedBytes = static_cast<float>(bytes),
                                     .TotalBytes = static_cast<float>(percent > 0 ? bytes * 100 / percent : 0),
                                     .Pending = percent < 100 ? 1 : 0});
  }
};
INSTALL("NoticesInstaller.Install", 500, DownloadProgressSystem);

}  // namespace

}  // namespace game
