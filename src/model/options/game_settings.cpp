/*
 * Keeps the player's graphics and display choices in fields and in PlayerPrefs, and passes the
 * display choices on to Screen. The Set overloads write both places and find the preference key in
 * tables that pair an option with its key; the loading and preset variants also fill Preset.
 * LoadQualityLevel has to run before the options are loaded, because it may delete the stored
 * values that they read. LoadResolution restores size and window mode, ApplyResolution puts them
 * on the screen, and KeepWindowMode records the window for the next start.
 */
#include "model/options/game_settings.h"

#include <algorithm>

#include "model/options/graphics_flags.h"
#include "platform/graphics/shader.h"
#include "platform/machine/machine.h"
#include "services/math/nearest.h"

namespace game {
namespace {

using Keys = SettingsKeys;

// The member pointer names a field without an object, so KeyOf can compare it with the option that
// a caller passes.
template <class T>
struct StoredOption {
  T GraphicsOptions::* Option;
  std::string_view Key;
};

// A new int option needs a row here before Set or Load can take it, because KeyOf relies on
// finding it. The same holds for floats and bools in the next two tables.
constexpr StoredOption<int> levelOptions[] = {{&GraphicsOptions::DecorationLevel, Keys::DecorationLevelKey},
                                              {&GraphicsOptions::DetailLevel, Keys::DetailLevelKey},
                                              {&GraphicsOptions::SimpleLighting, Keys::SimpleLightingKey},
                                              {&GraphicsOptions::PostEffectsLevel, Keys::PostEffectsLevelKey},
                                              {&GraphicsOptions::AnisotropicFiltering, Keys::AnisotropicFilteringKey},
                                              {&GraphicsOptions::EffectLimitLevel, Keys::EffectLimitLevelKey},
                                              {&GraphicsOptions::VSyncCount, Keys::VSyncCountKey},
                                              {&GraphicsOptions::ShadowQuality, Keys::ShadowQualityKey},
                                              {&GraphicsOptions::TextureQuality, Keys::TextureQualityKey},
                                              {&GraphicsOptions::ParticleQuality, Keys::ParticleQualityKey}};
constexpr StoredOption<float> numberOptions[] = {{&GraphicsOptions::DetailDistance, Keys::DetailDistanceKey},
                                                 {&GraphicsOptions::DetailParamA, Keys::DetailParamAKey},
                                                 {&GraphicsOptions::DetailParamB, Keys::DetailParamBKey},
                                                 {&GraphicsOptions::DetailParamC, Keys::DetailParamCKey},
                                                 {&GraphicsOptions::GlobalShaderFloat, Keys::GlobalShaderFloatKey}};
constexpr StoredOption<bool> switchOptions[] = {{&GraphicsOptions::DecorationExtra, Keys::DecorationExtraKey},
                                                {&GraphicsOptions::DecorationObjects, Keys::DecorationObjectsKey},
                                                {&GraphicsOptions::DecorationShadows, Keys::DecorationShadowsKey},
                                                {&GraphicsOptions::DetailShadows, Keys::DetailShadowsKey}};

// CheckVersion deletes these. Simple lighting, the effect limit, VSync and the global shader float
// are not listed, so their stored values survive a new version.
constexpr std::string_view keysOfOneVersion[] = {
    Keys::QualityLevelKey,         Keys::TextureQualityKey,    Keys::ParticleQualityKey, Keys::ShadowQualityKey,
    Keys::AnisotropicFilteringKey, Keys::PostEffectsLevelKey,  Keys::DecorationLevelKey, Keys::DecorationExtraKey,
    Keys::DecorationObjectsKey,    Keys::DecorationShadowsKey, Keys::DetailLevelKey,     Keys::DetailDistanceKey,
    Keys::DetailParamAKey,         Keys::DetailParamBKey,      Keys::DetailParamCKey,    Keys::DetailShadowsKey};

template <class T, std::size_t Count>
std::string_view KeyOf(const StoredOption<T> (&options)[Count], T GraphicsOptions::* option) {
  return std::ranges::find(options, option, &StoredOption<T>::Option)->Key;
}

void StoreSize(int width, int height) {
  PlayerPrefs::SetInt(Keys::ResolutionWidthKey, width);
  PlayerPrefs::SetInt(Keys::ResolutionHeightKey, height);
}

}  // namespace

GameSettings& GameSettings::Existing() {
  if (!*Instance) ThrowNullReference("game settings");
  return **Instance;
}

void GameSettings::Set(int GraphicsOptions::* option, int value) {
  this->*option = value;
  PlayerPrefs::SetInt(KeyOf(levelOptions, option), value);
}

void GameSettings::Set(float GraphicsOptions::* option, float value) {
  this->*option = value;
  PlayerPrefs::SetFloat(KeyOf(numberOptions, option), value);
}

// Stores the inverse, 0 for true and 1 for false, to match keys that end in "Off". Code that reads
// these keys has to invert the number again.
void GameSettings::Set(bool GraphicsOptions::* option, bool value) {
  this->*option = value;
  PlayerPrefs::SetInt(KeyOf(switchOptions, option), value ? 0 : 1);
}

// Stores the value even when it came from the fallback. If the first start stores fallback 2 and a
// later one passes 3, the option stays 2 and only the preset becomes 3, until the key is deleted.
void GameSettings::Load(int GraphicsOptions::* option, int fallback) {
  SetWithPreset(option, PlayerPrefs::GetInt(KeyOf(levelOptions, option), fallback), fallback);
}

// Fills the field, the preset and the preference, but does not pass the value to the shaders;
// SetGlobalShaderFloat does that.
void GameSettings::LoadGlobalShaderFloat(float fallback) {
  SetWithPreset(&GameSettings::GlobalShaderFloat, PlayerPrefs::GetFloat(Keys::GlobalShaderFloatKey, fallback),
                fallback);
}

void GameSettings::SetGlobalShaderFloat(float value) {
  Set(&GameSettings::GlobalShaderFloat, value);
  Shader::SetGlobalFloat(GlobalShaderFloatProperty, value);
}

void GameSettings::SetGlobalShaderFloatWithPreset(float value, float preset) {
  Preset.GlobalShaderFloat = preset;
  SetGlobalShaderFloat(value);
}

// Writes the marker together with the level, because LoadQualityLevel takes a stored level as it
// stands only if the marker exists.
void GameSettings::SetQualityLevelIndex(int level) {
  QualityLevelIndex = level;
  PlayerPrefs::SetInt(Keys::QualityLevelKey, level);
  PlayerPrefs::SetInt(Keys::QualityLevelMarkerKey, level);
}

void GameSettings::CheckVersion(int version) {
  if (PlayerPrefs::GetInt(Keys::SettingsVersionKey) == version) return;
  for (std::string_view key : keysOfOneVersion) PlayerPrefs::DeleteKey(key);
  // Takes the keys by position, so inserting or reordering entries in GraphicsFlagsKeys changes
  // which switches are reset.
  for (std::string_view key : std::span(GraphicsFlagsKeys).first<7>()) PlayerPrefs::DeleteKey(key);
  PlayerPrefs::SetInt(Keys::SettingsVersionKey, version);
}

void GameSettings::LoadQualityLevel(const QualityLevel& detected, bool configuredFlag) {
  DetectedQuality = detected;
  ConfiguredFlag = configuredFlag;
  // Has to come before the read below. After a version change the stored level is gone, the read
  // gives -1, and the detected level is used and stored.
  CheckVersion(Version);
  const int stored = PlayerPrefs::GetInt(Keys::QualityLevelKey, -1);
  // With six engine levels, 0 to 5 are accepted; 6, or the -1 of a missing key, leads to the
  // detected level.
  if (stored < 0 || stored >= static_cast<int>(QualitySettings::Names().size())) {
    SetQualityLevelIndex(detected.Value);
  } else if (PlayerPrefs::HasKey(Keys::QualityLevelMarkerKey)) {
    QualityLevelIndex = stored;
  } else {
    ++QualityLevelIndex;  // levels stored before this key existed are one lower
  }
  QualitySettings::SetQualityLevel(QualityLevelIndex, true);
}

int GameSettings::IndexOfResolution(int width, int height) const {
  auto found = std::ranges::find_if(AvailableResolutions, [=](const platform::Resolution& size) {
    return size.Width == width && size.Height == height;
  });
  return found == AvailableResolutions.end() ? -1 : static_cast<int>(found - AvailableResolutions.begin());
}

// Compares the sum of the differences in width and height. For 1900x1000, 1920x1080 is 20 + 80 =
// 100 away and 1600x900 is 300 + 100 = 400 away, so the first wins. The result refers to an
// element of AvailableResolutions, so changing that list can invalidate it.
const Resolution& GameSettings::NearestResolution(int width, int height) const {
  return Nearest(AvailableResolutions, [=](const platform::Resolution& size) {
    return std::abs(std::int64_t{size.Width} - width) + std::abs(std::int64_t{size.Height} - height);
  });
}

/// Adds the size of a window that the player has resized to the available resolutions.
static void OfferDrawnWindow(GameSettings& settings) {
  const int width = PlayerPrefs::GetInt(Keys::WindowWidthKey), height = PlayerPrefs::GetInt(Keys::WindowHeightKey);
  if (!settings.Windowed || width <= 0 || height <= 0 || PlayerPrefs::GetInt(Keys::MaximizedKey) != 0) return;
  // Sets only the field. The stored width and height keep the size that SetResolution wrote, and
  // the window's own size stays under its separate keys.
  settings.Resolution = {width, height, 0, 0};
  if (settings.IndexOfResolution(width, height) >= 0) return;
  std::vector<Resolution>& sizes = settings.AvailableResolutions;
  // Inserts before the first larger size, by width and then by height, so that an ascending list
  // stays ascending: 1280x800 goes between 1280x720 and 1366x768. If no size is larger, it goes to
  // the end.
  const auto larger = std::ranges::find_if(
      sizes, [=](const Resolution& size) { return std::pair(size.Width, size.Height) > std::pair(width, height); });
  sizes.insert(larger, settings.Resolution);
}

void GameSettings::LoadResolution(std::vector<platform::Resolution> available, const platform::Resolution& fallback) {
  AvailableResolutions = std::move(available);
  DefaultResolution = fallback;
  // Has to be read before SetResolution, which writes both keys. Afterwards the check would be
  // true even on a first start, and LoadWindowed would never use StartWindowed.
  const bool isStored = PlayerPrefs::HasKey(Keys::ResolutionWidthKey) && PlayerPrefs::HasKey(Keys::ResolutionHeightKey);
  SetResolution(isStored && !AvailableResolutions.empty()
                    ? NearestResolution(PlayerPrefs::GetInt(Keys::ResolutionWidthKey),
                                        PlayerPrefs::GetInt(Keys::ResolutionHeightKey))
                    : fallback);
  // OfferDrawnWindow reads Windowed, so the mode has to be known first.
  Windowed = LoadWindowed(isStored);
  OfferDrawnWindow(*this);
}

// The first rule that applies decides: full screen while the resolution is unconfirmed,
// StartWindowed if no size was stored, then the pending mode, and last the current state of the
// screen.
bool GameSettings::LoadWindowed(bool isResolutionStored) const {
  if (NeedsResolutionConfirm()) return false;
  if (!isResolutionStored) return StartWindowed;
  if (!PlayerPrefs::HasKey(Keys::PendingWindowedKey)) return !Screen::FullScreen();
  const bool windowed = PlayerPrefs::GetInt(Keys::PendingWindowedKey) != 0;
  // The pending mode counts for one load. StorePendingWindowed has to write it again for the next
  // start.
  PlayerPrefs::DeleteKey(Keys::PendingWindowedKey);
  return windowed;
}

void GameSettings::SetResolution(const platform::Resolution& value) {
  Resolution = value;
  StoreSize(value.Width, value.Height);
}

void GameSettings::SetResolutionAndMode(int width, int height, bool windowed) {
  StoreSize(width, height);
  // Forgets the size that the player gave the window. Otherwise ApplyResolution would prefer it to
  // the size chosen here.
  for (std::string_view key : {Keys::WindowWidthKey, Keys::WindowHeightKey, Keys::MaximizedKey})
    PlayerPrefs::DeleteKey(key);
  Screen::SetResolution(width, height, !windowed);
}

// In windowed mode a stored window size takes precedence over Resolution. The size is set before
// maximizing, because the stored one belongs to the restored window.
void GameSettings::ApplyResolution() const {
  const int width = PlayerPrefs::GetInt(Keys::WindowWidthKey), height = PlayerPrefs::GetInt(Keys::WindowHeightKey);
  const bool isDrawn = Windowed && width > 0 && height > 0;
  isDrawn ? Screen::SetResolution(width, height, false)
          : Screen::SetResolution(Resolution.Width, Resolution.Height, !Windowed);
  if (Windowed) Screen::SetMaximized(PlayerPrefs::GetInt(Keys::MaximizedKey) != 0);
}

void GameSettings::StorePendingWindowed() const { PlayerPrefs::SetInt(Keys::PendingWindowedKey, Windowed ? 1 : 0); }

// Full screen stores only the mode, and a maximized window only the mode and the maximized state,
// so the last normal window size remains for later.
void GameSettings::KeepWindowMode() {
  if (NeedsResolutionConfirm()) return;  // the player has not confirmed this window yet
  Windowed = !Screen::FullScreen();
  StorePendingWindowed();
  if (!Windowed) return;
  PlayerPrefs::SetInt(Keys::MaximizedKey, Screen::IsMaximized() ? 1 : 0);
  if (Screen::IsMaximized()) return;  // keeps the stored size for the restored window
  PlayerPrefs::SetInt(Keys::WindowWidthKey, Screen::Width());
  PlayerPrefs::SetInt(Keys::WindowHeightKey, Screen::Height());
}

bool GameSettings::NeedsResolutionConfirm() { return !PlayerPrefs::HasKey(Keys::ResolutionConfirmedKey); }

int GameSettings::TargetFrameRate() { return PlayerPrefs::GetInt(Keys::TargetFrameRateKey, NoFrameRateLimit); }

// Stores first, because ApplyTargetFrameRate reads the value back from the preferences; no field
// holds it.
void GameSettings::SetTargetFrameRate(int value) {
  PlayerPrefs::SetInt(Keys::TargetFrameRateKey, value);
  ApplyTargetFrameRate();
}

void GameSettings::ApplyTargetFrameRate() { Application::SetTargetFrameRate(TargetFrameRate()); }

bool GameSettings::IsVSyncOff() { return *QualitySettings::VSyncCount == 0; }

}  // namespace game
