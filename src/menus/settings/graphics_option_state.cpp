/*
 * Supplies the current and default index of each graphics choice and gathers the option entities
 * of a dropdown. Quality and display mode are worked out on each request, while other choices come
 * from stored pairs, which are only as fresh as their last update.
 */
#include "menus/settings/graphics_option_state.h"

#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/install.h"

namespace game {
namespace {

void RegisterOptionTemplate(IEngineService& engine) { engine.Templates().Register<GraphicsOptionTemplate>(); }

}  // namespace

REGISTER(GraphicsOptionRecord);
INSTALL("SettingsInstaller.Install", 10, RegisterOptionTemplate);

void GraphicsOptionState::SetModeIndexes(int fullScreenIndex, int windowedIndex) {
  fullScreenModeIndex = fullScreenIndex;
  windowedModeIndex = windowedIndex;
  // The preset follows how the game started, so a later change of mode does not move the default.
  PresetModeIndex = GameSettings::Existing().StartWindowed ? windowedIndex : fullScreenIndex;
}

// Must run again after the resolution or its default changes, because Of returns the stored pair.
void GraphicsOptionState::UpdateResolutionIndexes() {
  const GameSettings& settings = GameSettings::Existing();
  (*this)[GraphicsChoice::Resolution] = {
      settings.IndexOfResolution(settings.Resolution.Width, settings.Resolution.Height),
      settings.IndexOfResolution(settings.DefaultResolution.Width, settings.DefaultResolution.Height)};
}

GraphicsOptionState::Indexes GraphicsOptionState::Of(GraphicsChoice choice) {
  const GameSettings& settings = GameSettings::Existing();
  if (choice == GraphicsChoice::Quality) return {settings.QualityLevelIndex, settings.DetectedQuality.Value};
  if (choice == GraphicsChoice::DisplayMode) return {CurrentModeIndex(), PresetModeIndex};
  return (*this)[choice];
}

IEntity& GraphicsDropdown::AddOption(IEntity& option, std::string_view caption) {
  option.AddComponentOf<OptionLabel>([&](OptionLabel& label) { label.Caption = caption; });
  Options.push_back(option.Share());
  return option;
}

// Hands over the options gathered so far, so it belongs after the last AddOption.
void GraphicsDropdown::Publish(IEntity& dropdown) const {
  dropdown.AddComponentOf<DropdownOptionList>([&](DropdownOptionList& list) { list.Entities = Options; });
}

}  // namespace game
