/*
 * Chooses a quality level by looking up the name of the graphics device in a configured table.
 * Detect must run before DetectedLevel, and before DefaultResolution too, which reads the low-end
 * flag that Detect sets.
 */
#include "menus/settings/graphics_device_profile.h"

#include "framework/needs/config.h"
#include "platform/machine/machine.h"
#include "services/math/nearest.h"

namespace game {

// Used for the table keys and for the reported name, so that both match: " Fast(R) Card " becomes
// "fast card". The noise is removed before lowering, since its capital R would not be found
// afterwards.
std::string GraphicsDeviceProfile::NormaliseName(std::string_view name) {
  return ToLower(Trim(ReplaceAll(name, DeviceNameNoise, "")));
}

OrderedMap<std::string, std::string> GraphicsDeviceProfile::ReadDeviceTable() const {
  const auto document = ConfigProvider->GetConfig(DeviceTablePath);
  OrderedMap<std::string, std::string> table;
  for (const std::string& device : document->Keys()) table.Add(NormaliseName(device), document->GetString(device));
  return table;
}

void GraphicsDeviceProfile::Detect() {
  const auto table = ReadDeviceTable();
  const std::string device = NormaliseName(*SystemInfo::GraphicsDeviceName);
  if (!table.Contains(device)) {
    Application::WriteLine(
        FormatText("Unknown graphics device \"{0}\", quality: {1}", device, UnlistedDeviceLevel.Name));
    detected = UnlistedDeviceLevel;
  } else if (table.At(device) == LowEndMarker) {
    detected = LowEndLevel;
    IsLowEndDevice = true;
    Application::WriteLine(FormatText("Low-end graphics device, quality: {0}", LowEndLevel.Name));
  } else {
    const QualityLevel& listed = QualityLevel::FromName(table.At(device));
    // The table can lower the level below MaxLevel but not raise it above.
    detected = MaxLevel.Value < listed.Value ? MaxLevel : listed;
  }
}

const QualityLevel& GraphicsDeviceProfile::DetectedLevel() const {
  if (!detected) ThrowNullReference("detected quality level");
  return *detected;
}

Resolution GraphicsDeviceProfile::DefaultResolution(const std::vector<Resolution>& offered) const {
  // For 1280x720 and 1920x1080 the scores are 2000 and 3000 on a low-end device, otherwise -2000
  // and -3000. The lowest score is thus the smallest size or the largest.
  return Nearest(offered,
                 [this](const Resolution& size) { return (IsLowEndDevice ? 1 : -1) * (size.Width + size.Height); });
}

}  // namespace game
