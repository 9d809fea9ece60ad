/*
 * Collects frame times during a battle and turns them into one report when the outcome is known.
 * An entity with the settings and the measurements is created with the battle and deleted with it,
 * so each battle starts from nothing. Every frame after the warm-up adds to its statistics. The
 * report joins these with data about the machine, the graphics settings and the session's
 * latencies, is written to the log, and is then sent on the user's entity.
 */
#include "devtools/performance/performance_report.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/world/battle_progress.h"
#include "devtools/performance/latency_probe.h"
#include "framework/engine/engine.h"
#include "framework/entities/debug_text.h"
#include "framework/entities/entity_builder.h"
#include "framework/entities/template_registry.h"
#include "framework/system.h"
#include "framework/template.h"
#include "model/battle/battle.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/core/profiler.h"
#include "platform/machine/quality.h"
#include "platform/machine/system_info.h"
#include "services/loop/game_time.h"

namespace game {

REGISTER(ReportConfig);
REGISTER(ReportStats);
REGISTER(PerformanceReportEvent);

namespace {

// Both components are added automatically, so an entity made from this template matches StatsNode
// without further steps.
struct PerformanceStatsTemplate : IEntityTemplate {
  TemplateId Id{0x7E01};
  Declares<ReportConfig> Config{"report", DeclareOptions::AutoAdd};
  Declares<ReportStats> Stats{DeclareOptions::AutoAdd};
};

void RegisterPerformanceTemplate(IEngineService& engine) { engine.Templates().Register<PerformanceStatsTemplate>(); }

void AddMachine(PerformanceReport& report) {
  report.GpuName = SystemInfo::GraphicsDeviceName;
  report.GraphicsApi = NameOf(*SystemInfo::GraphicsDeviceType);
  report.GpuMemoryMb = SystemInfo::GraphicsMemorySize;
  // Four hexadecimal digits each, padded with zeros: vendor 171 and device 205 give "00AB:00CD".
  report.GpuIds = FormatText("{0:X4}:{1:X4}", *SystemInfo::GraphicsDeviceVendorID, *SystemInfo::GraphicsDeviceID);
  report.GpuVersion = SystemInfo::GraphicsDeviceVersion;
  report.SystemMemoryMb = SystemInfo::SystemMemorySize;
  report.ReservedMemory = Profiler::TotalReservedMemory();
  report.AllocatedMemory = Profiler::TotalAllocatedMemory();
  report.ManagedHeap = Profiler::ManagedMemory();
}

void AddSettings(PerformanceReport& report, const GameSettings& settings) {
  const std::vector<std::string> qualityNames = QualitySettings::Names();
  // This is the level that was detected for the machine, while QualityName below is the level in
  // use. The two can differ.
  report.SettingsProfile = settings.DetectedQuality.Name;
  report.QualityName = At(qualityNames, QualitySettings::GetQualityLevel());
  report.Resolution = settings.Resolution.ToText();
  report.Windowed = !Screen::FullScreen();
  // The numbered fields get their meaning only from these assignments. Exchanging two of the same
  // type would still compile, but would change what the report says.
  report.SettingsFlag1 = settings.CustomGraphics;
  report.SettingsFlag2 = settings.CustomEffect1;
  report.SettingsFlag3 = settings.CustomEffect2;
  report.SettingsValue1 = settings.DecorationLevel;
  report.SettingsValue2 = settings.DetailLevel;
  report.SettingsValue3 = settings.PostEffectsLevel;
  report.SettingsValue4 = settings.AnisotropicFiltering;
  report.SettingsValue5 = settings.ShadowQuality;
  report.SettingsValue6 = settings.TextureQuality;
  report.SettingsValue7 = settings.ParticleQuality;
  report.SettingsValue8 = settings.VSyncCount;
}

void AddMeasured(PerformanceReport& report, ReportStats& stats, const LatencySamples& latency) {
  // Counts from the creation of the stats, so the warm-up is included. Full minutes only: 470
  // seconds give 7.
  report.PlayMinutes = TruncToInt32((GameTime::Now().Seconds - stats.StartTime) / 60);
  // The histogram is weighted by time, not by frames: 90 seconds with 8 vehicles outweigh 60
  // seconds with 10, whatever the frame rates were.
  report.TopCategory = stats.CategoryTime.Mode();
  report.FrameTimeMode = stats.FrameTimes.Mode();
  report.FrameTimeMean = stats.FrameTimes.RoundedMean();
  report.FrameTimeStdDev = stats.FrameTimes.StdDev();
  report.FrameTimeMinWindow = stats.FrameTimes.MinWindowMean();
  report.FrameTimeMaxWindow = stats.FrameTimes.MaxWindowMean();
  report.SlowFrames = stats.FrameTimes.OverLimitCount();
  report.LatencyMean = static_cast<std::int32_t>(latency.Mean());
  report.LatencyMedian = latency.Median();
}

/// Measures the frames of each battle, and sends a report when the battle is decided.
class PerformanceReportSystem : public EntityLookup {
 public:
  static constexpr int CategoryCount = 50;

  using BattleNode = NodeWith<BattleComponent>;
  using DecidedNode = NodeWith<OutcomeRecord>;
  struct StatsNode : Node {
    Has<ReportConfig> Config;
    Has<ReportStats> Stats;
  };
  using VehicleNode = NodeWith<PartsShownMarker>;
  struct UserNode : Node {
    Has<CurrentUserComponent> IsCurrent;
    Has<NameTextComponent> Name;
  };
  struct MapNode : Node {
    Has<MapRootComponent> Root;
    Has<SceneRequestComponent> Scene;
  };
  struct LatencyNode : Node {
    Has<LatencyStats> Stats;
  };

  PerformanceReportSystem() {
    On<&PerformanceReportSystem::CreateStatsEntity>();
    On<&PerformanceReportSystem::DeleteStatsEntity>();
    On<&PerformanceReportSystem::OnStatsAdded>();
    On<&PerformanceReportSystem::OnFrame>();
    On<&PerformanceReportSystem::OnReportRequest>();
  }

  void CreateStatsEntity(ComponentAddedEvent&, BattleNode&) {
    CreateEntityWithTemplateType<PerformanceStatsTemplate>("performance");
  }
  void DeleteStatsEntity(ComponentRemovedEvent&, BattleNode&, All<StatsNode> run) { DeleteEntity(*run->Entity); }

  // Runs before any frame is measured, because InWarmup needs the start time and the statistics
  // need the limit and the window from the configuration.
  void OnStatsAdded(ComponentAddedEvent&, StatsNode& run) {
    run.Stats->StartTime = GameTime::Now().Seconds;
    run.Stats->FrameTimes = WindowedStats(run.Config->FrameLimitMs, run.Config->WindowSeconds);
    run.Stats->CategoryTime = ValueHistogram(CategoryCount);
  }

  void OnFrame(FrameEvent& frame, StatsNode& run, All<NodeList<VehicleNode>> vehicles) {
    if (InWarmup(run)) return;
    // Fractions of a millisecond are cut off: a delta of 0.0167 counts as 16, both as a frame time
    // and as a weight below.
    const int milliseconds = TruncToInt32(frame.DeltaTime * 1000);
    run.Stats->FrameTimes.Add(milliseconds);
    run.Stats->CategoryTime.AddWeighted(static_cast<int>(vehicles.size()), milliseconds);
  }

  void OnReportRequest(ComponentAddedEvent&, DecidedNode&, All<UserNode> user, All<StatsNode> run, All<MapNode> map,
                       All<LatencyNode> latency) {
    // A battle that is decided during the warm-up has no measured frames, so it sends no report.
    if (InWarmup(*run)) return;
    PerformanceReportEvent event;
    event.Report.SourceText = user->Name->Text;
    event.Report.ConfigName = ConfigName(*map);
    AddMachine(event.Report);
    AddSettings(event.Report, GameSettings::Existing());
    // The latencies belong to the session and are not reset here between battles, unlike the frame
    // times.
    AddMeasured(event.Report, *run->Stats, *latency->Stats);
    Logger->Format(LogLevel::Info, "{0}: {1}", "Performance", DebugText::DescribeObject(event.Report, "; "));
    ScheduleEventOnNode(event, *user);
  }

 private:
  // With a warm-up of 30 seconds and a start at 100, this is true until just before 130. At 130
  // exactly, measuring begins.
  static bool InWarmup(const StatsNode& run) {
    return static_cast<float>(run.Config->WarmupSeconds) > GameTime::Now().Seconds - run.Stats->StartTime;
  }

  /// Returns the name of the map's configuration, or of its scene if there is none.
  static std::string ConfigName(const MapNode& map) {
    // An entity may have no configuration, or one without a path. The path of the scene is used in
    // both cases.
    const std::shared_ptr<EntityConfig>& config = Internal(*map.Entity).Config();
    const std::string path = config && config->HasPath() ? config->Path() : map.Scene->ScenePath;
    // Keeps what follows the last slash: "maps/winter/dunes" gives "dunes". A path without a
    // slash, or with its only slash at the start, stays whole.
    const std::size_t separator = path.rfind('/');
    return separator == path.npos || separator == 0 ? path : path.substr(separator + 1);
  }
};

}  // namespace

INSTALL("ExtensionInstaller.Install", 499, RegisterPerformanceTemplate);
INSTALL("ExtensionInstaller.Install", 500, PerformanceReportSystem);

}  // namespace game
