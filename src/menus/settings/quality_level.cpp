/*
 * Defines the quality levels and picks one for the player's graphics device. `Detect` looks up the
 * normalised device name in a configured table and remembers the resulting level, which
 * `DetectedLevel` then returns. It also notes whether the device is a low-end one, which decides
 * the direction in which `DefaultResolution` ranks the sizes.
 */
#include "menus/settings/quality_level.h"

#include "framework/needs/config.h"
#include "menus/settings/nearest.h"
#include "platform/machine/machine.h"

namespace game {

// Each `Value` equals the index in the array, which `ValidateEngineNames` relies on when it
// compares positions.
constinit const std::array<QualityLevel, 6> QualityLevel::All{
    {{"Lowest", 0}, {"Low", 1}, {"Medium", 2}, {"High", 3}, {"Higher", 4}, {"Highest", 5}}};

// Ignores case, so "HIGH" finds the level with value 3. An unknown name throws. The returned
// reference points into the static table and stays valid.
const QualityLevel& QualityLevel::FromName(std::string_view name) {
  const std::string wanted = ToLower(name);
  for (const QualityLevel& level : All) {
    if (ToLower(level.Name) == wanted) return level;
  }
  throw ArgumentError(FormatText("there is no quality level \"{0}\"", wanted));
}

void QualityLevel::ValidateEngineNames() {
  const std::vector<std::string> names = QualitySettings::Names();
  for (std::ptrdiff_t i = 0; i < std::ssize(names); ++i) {
    const QualityLevel& level = At(All, i);
    // Name and position must both match, here including case: the engine's name at index 2 has to
    // be "Medium".
    if (level.Name == names[i] && level.Value == i) continue;
    throw Error(FormatText("the engine does not have the quality level {0} at {1}", level.Name, level.Value));
  }
}

std::string GraphicsDeviceProfile::NormaliseName(std::string_view name) {
  // The noise is removed before trimming, so that spaces it leaves at the ends go too, and before
  // lowering, so it is matched against the original case.
  return ToLower(Trim(ReplaceAll(name, DeviceNameNoise, "")));
}

OrderedMap<std::string, std::string> GraphicsDeviceProfile::ReadDeviceTable() const {
  const auto document = ConfigProvider->GetConfig(DeviceTablePath);
  OrderedMap<std::string, std::string> table;
  // The keys get the same normalisation as the device name in `Detect`; otherwise the lookup would
  // miss.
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
    // Caps the listed level. If `MaxLevel` had the value 3, a listed 5 would become 3, while a
    // listed 2 would stay 2.
    detected = MaxLevel.Value < listed.Value ? MaxLevel : listed;
  }
}

// `Detect` must have run before, or this throws.
const QualityLevel& GraphicsDeviceProfile::DetectedLevel() const {
  if (!detected) ThrowNullReference("detected quality level");
  return *detected;
}

Resolution GraphicsDeviceProfile::DefaultResolution(const std::vector<Resolution>& offered) const {
  // The sign reverses the ranking: 1280x720 and 1920x1080 score 2000 and 3000 on a low-end device,
  // but -2000 and -3000 on others, so the two kinds of device prefer opposite ends of the list.
  return Nearest(offered,
                 [this](const Resolution& size) { return (IsLowEndDevice ? 1 : -1) * (size.Width + size.Height); });
}

}  // namespace game
