#pragma once

#include "devtools/performance/sample_statistics.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct ReportConfig : PlainComponent {
  int WarmupSeconds = 0;  // frames at the start of a battle are not measured
  int FrameLimitMs = 0;   // frames that take this long or longer are slow
  int WindowSeconds = 0;
  FIELDS(PlainComponent, WarmupSeconds, FrameLimitMs, WindowSeconds)
};

/// Holds the measurements of a battle.
struct ReportStats : PlainComponent {
  float StartTime = 0;
  WindowedStats FrameTimes;     // in milliseconds
  ValueHistogram CategoryTime;  // milliseconds for each number of vehicles in the battle
};

struct ReportMeasure {
  std::string Name;
  std::int32_t Value = 0;
  RECORD(Name, Value)
};

/// Reports how a battle ran on this machine. Frame times and latencies are in milliseconds.
struct PerformanceReport : Described {
  std::string SourceText;  // name of the player
  std::string GpuName, GraphicsApi;
  std::int32_t GpuMemoryMb = 0;
  std::string SettingsProfile;  // the quality level that suits this machine
  std::string QualityName, Resolution;
  std::string ConfigName;  // configuration of the map
  std::int32_t PlayMinutes = 0;
  std::int32_t TopCategory = 0;  // the most frequent number of vehicles
  std::int32_t FrameTimeMode = 0, FrameTimeMean = 0, FrameTimeStdDev = 0, FrameTimeMinWindow = 0,
               FrameTimeMaxWindow = 0, SlowFrames = 0;
  std::string GpuIds, GpuVersion;
  std::int32_t LatencyMean = 0;
  bool SettingsFlag1 = false;  // custom graphics
  bool Windowed = false;
  // Levels of decoration, details, post effects, filtering, shadows, textures and particles.
  std::int32_t SettingsValue1 = 0, SettingsValue2 = 0, SettingsValue3 = 0, SettingsValue4 = 0, SettingsValue5 = 0,
               SettingsValue6 = 0, SettingsValue7 = 0;
  bool SettingsFlag2 = false, SettingsFlag3 = false;  // occlusion, glow
  std::int32_t SettingsValue8 = 0;                    // vertical synchronisation
  std::int32_t LatencyMedian = 0;
  std::int32_t SystemMemoryMb = 0;
  std::int64_t ReservedMemory = 0, AllocatedMemory = 0, ManagedHeap = 0;  // bytes
  std::vector<ReportMeasure> Measures;  // always empty, but part of the server's format
  std::vector<std::int32_t> Counters;
  FIELDS(Described, SourceText, GpuName, GraphicsApi, GpuMemoryMb, SettingsProfile, QualityName, Resolution, ConfigName,
         PlayMinutes, TopCategory, FrameTimeMode, FrameTimeMean, FrameTimeStdDev, FrameTimeMinWindow,
         FrameTimeMaxWindow, SlowFrames, GpuIds, GpuVersion, LatencyMean, SettingsFlag1, Windowed, SettingsValue1,
         SettingsValue2, SettingsValue3, SettingsValue4, SettingsValue5, SettingsValue6, SettingsValue7, SettingsFlag2,
         SettingsFlag3, SettingsValue8, LatencyMedian, SystemMemoryMb, ReservedMemory, AllocatedMemory, ManagedHeap,
         Measures, Counters)
};

struct PerformanceReportEvent : EcsEvent, SharedMarker {
  PerformanceReport Report;
  FIELDS(EcsEvent, Report)
};

}  // namespace game
