#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

enum class DeviceEntryKind { Standalone, Steam };
NAMES(DeviceEntryKind, Standalone, Steam)

/// The data about this machine that the server gets.
struct DeviceReport {
  std::string DeviceModel, DeviceName, DeviceUniqueId, DeviceType;
  std::string GraphicsDeviceName, GraphicsDeviceVendor, GraphicsDeviceVersion;
  int GraphicsDeviceId = 0;
  std::string GraphicsDeviceType;
  int GraphicsDeviceVendorId = 0, GraphicsMemorySize = 0, GraphicsShaderLevel = 0;
  std::string OperatingSystem;
  int SystemMemorySize = 0;
  std::string ProcessorType;
  int ProcessorCount = 0, ProcessorFrequency = 0;
  bool SupportsLocationService = false;
  int QualityLevel = 0;
  std::string CurrentResolution;
  float Dpi = 0;
  std::string EntryKind, FileDigest;
  RECORD(DeviceModel, DeviceName, DeviceUniqueId, DeviceType, GraphicsDeviceName, GraphicsDeviceVendor,
         GraphicsDeviceVersion, GraphicsDeviceId, GraphicsDeviceType, GraphicsDeviceVendorId, GraphicsMemorySize,
         GraphicsShaderLevel, OperatingSystem, SystemMemorySize, ProcessorType, ProcessorCount, ProcessorFrequency,
         SupportsLocationService, QualityLevel, CurrentResolution, Dpi, EntryKind, FileDigest)

  static DeviceReport OfThisMachine(DeviceEntryKind entry);  // throws IoError if `DigestedFile` is missing
  static std::filesystem::path DigestedFile();               // its digest identifies the content of the installation
};

struct DeviceReportEvent : EcsEvent, SharedMarker {
  std::string Json;
  FIELDS(EcsEvent, Json)
};

/// Writes lines to the standard output, from which test tools follow the state of the game.
struct StatusLine {
  static constexpr std::string_view Tag = "[status] ";
  static void Write(std::string_view text);
};

}  // namespace game
