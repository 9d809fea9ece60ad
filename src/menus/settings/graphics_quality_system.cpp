/*
 * Keeps the graphics options, the engine's quality settings and the dropdowns of the graphics page
 * in step. An added GraphicsDropdown is filled by FillDropdown; for entries from the configuration
 * this goes on through events: OptionPathsSystem delivers the paths, BuildOptions makes the
 * entities, and SetUpOption snaps the setting to an entry and publishes the list. When the flags
 * or the quality level change, TakeFlags applies the preset of the level, while ApplyOwnChoices
 * applies the player's levels if custom graphics are on. Both ways store through StoreLevel, and
 * GraphicsOptionState receives the indexes for the dropdowns.
 */
#include "menus/settings/graphics_quality_system.h"

#include <algorithm>

#include "framework/needs/config.h"
#include "platform/machine/quality.h"
#include "platform/machine/system_info.h"
#include "services/math/nearest.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/localization.h"

namespace game {
namespace {

using Record = GraphicsOptionRecord;

void StoreDecoration(GameSettings& settings, const auto& current, const auto& preset, bool presetExtra) {
  settings.EnableDecorationExtraWithPreset(presetExtra);
  settings.SetWithPreset(&GameSettings::DecorationShadows, current.DecorationShadows, preset.DecorationShadows);
  settings.SetWithPreset(&GameSettings::DecorationObjects, current.DecorationObjects, preset.DecorationObjects);
}

void StoreDetails(GameSettings& settings, const auto& current, const auto& preset) {
  settings.SetWithPreset(&GameSettings::DetailDistance, current.DetailDistance, preset.DetailDistance);
  settings.SetWithPreset(&GameSettings::DetailParamA, current.DetailParamA, preset.DetailParamA);
  settings.SetWithPreset(&GameSettings::DetailParamB, current.DetailParamB, preset.DetailParamB);
  settings.SetWithPreset(&GameSettings::DetailParamC, current.DetailParamC, preset.DetailParamC);
  settings.SetWithPreset(&GameSettings::DetailShadows, current.DetailShadows, preset.DetailShadows);
}

// A higher limit means smaller textures, so the larger of the two wins and a choice can't exceed
// what the memory allows. With 512 megabytes TextureLimitOf gives 2, so a limit of 0 becomes 2 and
// a limit of 3 stays.
void LimitTextures(int limit) {
  QualitySettings::MasterTextureLimit = std::max(limit, GraphicsPreset::TextureLimitOf(SystemInfo::GraphicsMemorySize));
}

/// Options whose levels are stored when a quality level is applied. Other options only change temporarily: custom
/// graphics restore the player's own choices.
constexpr std::array levelKeeps{&GraphicsOptions::EffectLimitLevel, &GraphicsOptions::VSyncCount,
                                &GraphicsOptions::DecorationLevel, &GraphicsOptions::DetailLevel};

void StoreLevel(int GraphicsOptions::* option, int value, int preset) {
  GameSettings& settings = GameSettings::Existing();
  if (settings.CustomGraphics || std::ranges::find(levelKeeps, option) != levelKeeps.end())
    return settings.SetWithPreset(option, value, preset);
  // Changes the values in memory without SetWithPreset, so the stored choice survives and can be
  // loaded again when custom graphics are turned on.
  settings.*option = value;
  settings.Preset.*option = preset;
}

void StoreEntry(GraphicsChoice choice, const Record& current, const Record& preset) {
  GameSettings& settings = GameSettings::Existing();
  // A choice that isn't a level is taken for GlobalShaderFloat, so callers must pass one for which
  // IsOption is true.
  if (!IsLevel(choice)) return settings.SetGlobalShaderFloatWithPreset(current.Value, preset.Value);
  StoreLevel(LevelOption(choice), current.Level(), preset.Level());
  // VSyncCount, filtering, textures and shadows also act on the engine at once. For the levels
  // under default, storing the number is all that happens here.
  switch (choice) {
    case GraphicsChoice::DecorationLevel:
      return StoreDecoration(settings, current, preset, preset.DecorationExtra);
    case GraphicsChoice::DetailLevel:
      return StoreDetails(settings, current, preset);
    case GraphicsChoice::VSyncCount:
      QualitySettings::VSyncCount = current.Level();
      return;
    case GraphicsChoice::AnisotropicFiltering:
      QualitySettings::AnisotropicFiltering = current.EngineValue;
      return;
    case GraphicsChoice::TextureQuality:
      return LimitTextures(current.EngineValue);
    case GraphicsChoice::ShadowQuality:
      return current.Shadow.Apply();
    default:
      return;
  }
}

/// Sets an option and its preset to the nearest entries, including the settings that belong to the entries.
GraphicsOptionState::Indexes SnapToEntries(GraphicsChoice choice, const std::vector<Record>& entries) {
  // Returns a reference into entries, not a copy, because the index below is computed from its
  // address. With values 0, 1 and 2 and a stored level of 4, the distances are 4, 3 and 2, so the
  // last entry wins and the level becomes 2. The list must not be empty.
  auto nearestTo = [&](const GraphicsOptions& options) -> const Record& {
    const float wanted = IsLevel(choice) ? static_cast<float>(options.*LevelOption(choice)) : options.GlobalShaderFloat;
    return Nearest(entries, [wanted](const Record& entry) { return std::fabs(entry.Value - wanted); });
  };
  const Record &current = nearestTo(GameSettings::Existing()), &preset = nearestTo(GameSettings::Existing().Preset);
  StoreEntry(choice, current, preset);
  return {static_cast<int>(&current - entries.data()), static_cast<int>(&preset - entries.data())};
}

}  // namespace

OptionPathsSystem::OptionPathsSystem() { On<&OptionPathsSystem::Deliver>(); }
INSTALL("SettingsInstaller.Install", 4, OptionPathsSystem);

// The dropdowns and ApplyOwnChoices both get their entries from here, so an index means the same
// entry in both. ShadowQuality is looked up under graphics/options/shadowquality.
std::vector<std::string> OptionPathsSystem::PathsOf(GraphicsChoice choice) {
  return Config->ListPaths(FormatText("graphics/options/{0}/*", ToLower(NameOf(choice))));
}

void OptionPathsSystem::Deliver(OptionPathsRequestEvent& request, GraphicsDropdownNode& dropdown) {
  for (const std::string& path : PathsOf(dropdown.Dropdown->Choice)) request.AddOptionEntity(path);
  ScheduleEventOfTypeOnNode<OptionPathsDeliveredEvent>(dropdown);
}

// A handler is connected by its line here; its parameters say which event and nodes it needs.
GraphicsQualitySystem::GraphicsQualitySystem() {
  On<&GraphicsQualitySystem::OnGraphicsFlags>();
  On<&GraphicsQualitySystem::OnPanelShown>();
  On<&GraphicsQualitySystem::OnMenuShown>();
  On<&GraphicsQualitySystem::ApplyLevel>();
  On<&GraphicsQualitySystem::FillDropdown>();
  On<&GraphicsQualitySystem::BuildOptions>();
  On<&GraphicsQualitySystem::SetUpOption>();
  On<&GraphicsQualitySystem::ReleaseDropdown>();
}
INSTALL("SettingsInstaller.Install", 4, GraphicsQualitySystem);

void GraphicsQualitySystem::ApplyQualityPreset() {
  if (const GraphicsPreset* preset = GraphicsPreset::Of(QualitySettings::GetQualityLevel()))
    ApplyGraphicsParameters(*preset);
}

// Applies a preset to the engine and stores its levels next to those advised for the detected
// device. If level 3 is set on a device detected as 2, ShadowQuality is stored as 2 with preset 1.
// Without an advised preset the applied one serves as both.
void GraphicsQualitySystem::ApplyGraphicsParameters(const GraphicsPreset& preset) {
  const GraphicsOptions& options = preset.Options;
  preset.Shadow.Apply();
  LimitTextures(preset.MasterTextureLimit);
  QualitySettings::AnisotropicFiltering = options.AnisotropicFiltering;
  QualitySettings::VSyncCount = options.VSyncCount;
  levelIndexes = options;
  GameSettings& settings = GameSettings::Existing();
  const GraphicsPreset* advised = GraphicsPreset::Of(settings.DetectedQuality.Value);
  presetIndexes = advised ? advised->Options : options;
  for (auto option : GraphicsPreset::Levels) StoreLevel(option, options.*option, presetIndexes.*option);
  StoreDecoration(settings, options, presetIndexes, true);
  StoreDetails(settings, options, presetIndexes);
}

// With custom graphics on, just the flags are taken and the levels stay as they are; otherwise the
// preset replaces them. The state is null when the menu opens, as the graphics page may not exist
// then.
void GraphicsQualitySystem::TakeFlags(const GraphicsFlags& flags, GraphicsOptionState* state) {
  GameSettings& settings = GameSettings::Existing();
  settings.CustomGraphics = flags.Custom;
  settings.CustomEffect1 = flags.Occlusion;
  settings.CustomEffect2 = flags.Glow;
  settings.CustomEffect3 = flags.Fringe;
  settings.CustomEffect4 = flags.Grain;
  settings.CustomEffect5 = flags.Vignette;
  if (settings.CustomGraphics) return;
  ApplyQualityPreset();
  if (!state) return;
  for (GraphicsChoice choice : AllOf<GraphicsChoice>()) {
    if (IsLevel(choice)) (*state)[choice] = {levelIndexes.*LevelOption(choice), presetIndexes.*LevelOption(choice)};
  }
}

void GraphicsQualitySystem::ApplyOwnChoices(GraphicsOptionState* state) {
  for (GraphicsChoice choice : AllOf<GraphicsChoice>()) {
    if (!IsLevel(choice)) continue;
    std::vector<Record> entries;
    // Reads the entries straight from the configuration, because the dropdowns and their entities
    // may not exist yet.
    for (const std::string& path : OptionPathsSystem::PathsOf(choice)) {
      entries.push_back(
          *OptionPathsSystem::Config->GetConfig(path)->Get(GraphicsOptionTemplate::RecordKey)->GetObjectOf<Record>());
    }
    const GraphicsOptionState::Indexes indexes = SnapToEntries(choice, entries);
    if (state) (*state)[choice] = indexes;
  }
}

void GraphicsQualitySystem::OnGraphicsFlags(OptionComponentChangedEvent<GraphicsFlags>&, FlagsNode& flags,
                                            All<OptionStateNode> panel) {
  GameSettings& settings = GameSettings::Existing();
  // Must be read before TakeFlags overwrites it: the player's levels are restored just when the
  // flag goes from off to on.
  const bool wasCustom = settings.CustomGraphics;
  TakeFlags(*flags.Flags, &*panel->State);
  if (wasCustom || !settings.CustomGraphics) return;
  // While custom graphics were off, the preset replaced levels such as ShadowQuality in memory.
  // This loads the player's values again, with the preset's value as default; ApplyOwnChoices then
  // brings them to the engine and to the dropdown indexes.
  for (auto option : GraphicsPreset::Levels) settings.Load(option, settings.Preset.*option);
  ApplyOwnChoices(&*panel->State);
  panel->State->HasNewLevels = true;
}

void GraphicsQualitySystem::OnPanelShown(ComponentAddedEvent&, OptionStateNode& panel, All<FlagsNode> flags) {
  TakeFlags(*flags->Flags, &*panel.State);
  panel.State->UpdateResolutionIndexes();
}

/// Applies the stored graphics settings when the menu opens. Most of them are not applied at start-up, and the player
/// may never open the graphics page.
void GraphicsQualitySystem::OnMenuShown(ComponentAddedEvent&, MenuNode&, All<FlagsNode> flags) {
  GameSettings& settings = GameSettings::Existing();
  settings.SetGlobalShaderFloat(settings.GlobalShaderFloat);
  TakeFlags(*flags->Flags, nullptr);
  if (flags->Flags->Custom) ApplyOwnChoices();
}

void GraphicsQualitySystem::ApplyLevel(MajorSettingChangedEvent&, GraphicsDropdownNode&, All<FlagsNode> flags,
                                       All<OptionStateNode> panel) {
  // Comes first, because TakeFlags finds the preset by the engine's quality level. The change also
  // overwrites engine values such as shadows and filtering, so the player's choices are applied
  // again below.
  QualitySettings::SetQualityLevel(GameSettings::Existing().QualityLevelIndex, true);
  TakeFlags(*flags->Flags, &*panel->State);
  if (flags->Flags->Custom) ApplyOwnChoices();
}

void GraphicsQualitySystem::FillDropdown(ComponentAddedEvent&, GraphicsDropdownNode& dropdown,
                                         All<OptionStateNode> panel) {
  const GraphicsChoice choice = dropdown.Dropdown->Choice;
  if (choice == GraphicsChoice::Quality) BuildQualityLevelOptions(dropdown);
  if (choice == GraphicsChoice::DisplayMode) BuildDisplayModeOptions(dropdown, *panel->State);
  if (IsOption(choice) || choice == GraphicsChoice::FrameRate) ResetOptionList(dropdown);
}

void GraphicsQualitySystem::BuildQualityLevelOptions(GraphicsDropdownNode& dropdown) {
  const std::vector<std::string> names = QualitySettings::Names();
  for (int level = 0; level < std::ssize(names); ++level) {
    const GameSettings& settings = GameSettings::Existing();
    const bool isOffered = settings.ConfiguredFlag || settings.QualityLevelIndex == level;
    // The last level is left out unless the configuration offers it or it is in use, so that the
    // current level keeps its entry. Leaving out the end doesn't shift the indexes of the others.
    if (level == QualityLevel::All.back().Value && !isOffered) continue;
    CreateModeOption(*dropdown.Dropdown, "settings" + names[level], level);
  }
  dropdown.Dropdown->Publish(*dropdown.Entity);
}

void GraphicsQualitySystem::BuildDisplayModeOptions(GraphicsDropdownNode& dropdown, GraphicsOptionState& state) {
  CreateModeOption(*dropdown.Dropdown, "settingsFullScreen", 0);
  CreateModeOption(*dropdown.Dropdown, "settingsWindowed", 1);
  state.SetModeIndexes(0, 1);
  dropdown.Dropdown->Publish(*dropdown.Entity);
}

void GraphicsQualitySystem::CreateModeOption(GraphicsDropdown& dropdown, std::string_view captionKey, int value) {
  dropdown.AddOption(CreateEntity("option"), Localization::Get(captionKey)).AddComponentOf<OptionValue>().Value = value;
}

void GraphicsQualitySystem::ResetOptionList(GraphicsDropdownNode& dropdown) {
  dropdown.Entity->AddComponentIfAbsent<MemberEntityList>();
  dropdown.Entity->AddComponentIfAbsent<MemberPathList>();
  auto& paths = dropdown.Entity->GetComponentOf<MemberPathList>().Paths;
  paths.clear();
  OptionPathsRequestEvent request;
  // Deliver calls this for each path. It refers to the list in the component, so that list must
  // stay in place until the event is handled.
  request.AddOptionEntity = [&](const std::string& path) { paths.push_back(path); };
  ScheduleEventOnNode(request, dropdown);
}

void GraphicsQualitySystem::BuildOptions(OptionPathsDeliveredEvent&, MemberListNode& dropdown) {
  BuildMemberEntities<GraphicsOptionTemplate>(*this, dropdown);
}

void GraphicsQualitySystem::SetUpOption(MembersBuiltEvent&, GraphicsDropdownNode& dropdown,
                                        Self<MemberListNode> members, All<OptionStateNode> panel) {
  for (const auto& option : members->EntityList->Entities) {
    const Record& record = option->GetComponentOf<Record>();
    dropdown.Dropdown->AddOption(
        *option, record.Caption.empty() ? FormatNumber(record.Value) : Localization::Get(record.Caption));
  }
  // FrameRate also gets its entries here but isn't an option, so nothing is snapped for it. The
  // records are read in the order of the dropdown, so the index that SnapToEntries returns fits
  // its entries.
  if (const GraphicsChoice choice = dropdown.Dropdown->Choice; IsOption(choice)) {
    std::vector<Record> entries;
    for (const auto& option : dropdown.Dropdown->Options) entries.push_back(option->GetComponentOf<Record>());
    (*panel->State)[choice] = SnapToEntries(choice, entries);
  }
  dropdown.Dropdown->Publish(*dropdown.Entity);
}

void GraphicsQualitySystem::ReleaseDropdown(ComponentRemovedEvent&, GraphicsDropdownNode& dropdown) {
  // The exchange empties Options before the entities are deleted, so the dropdown doesn't hold
  // deleted entries meanwhile.
  for (const auto& option : std::exchange(dropdown.Dropdown->Options, {})) DeleteEntityWithEvent(*option);
}

}  // namespace game
