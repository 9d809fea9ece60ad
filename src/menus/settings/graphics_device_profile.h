#pragma once

#include "framework/injected.h"
#include "model/options/quality_level.h"
#include "platform/machine/screen.h"

namespace game {

class IConfigProvider;

/// Finds the quality level and the resolution that suit the graphics device.
class GraphicsDeviceProfile : public Behaviour {
 public:
  static constexpr std::string_view LowEndMarker = "low-end";  // replaces the level in the device table
  static constexpr std::string_view DeviceNameNoise = "(R)";

  std::string DeviceTablePath = "graphics/devices";
  FIELDS(Behaviour, DeviceTablePath)
  QualityLevel MaxLevel = QualityLevel::All[4];
  QualityLevel UnlistedDeviceLevel = QualityLevel::All[4];
  QualityLevel LowEndLevel = QualityLevel::All[0];
  bool IsLowEndDevice = false;

  virtual void Detect();
  virtual const QualityLevel& DetectedLevel() const;  // throws NullReferenceError before `Detect`
  virtual Resolution DefaultResolution(const std::vector<Resolution>& offered) const;
  static std::string NormaliseName(std::string_view name);

  static inline Injected<IConfigProvider> ConfigProvider;

 private:
  OrderedMap<std::string, std::string> ReadDeviceTable() const;
  std::optional<QualityLevel> detected;
};

}  // namespace game
