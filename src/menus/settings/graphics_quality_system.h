#pragma once

#include "framework/entities/member_list.h"
#include "framework/system.h"
#include "menus/settings/graphics_option_state.h"
#include "model/options/graphics_flags.h"
#include "model/options/option_events.h"

namespace game {

class ScreenStateManager;

/// To a dropdown whose entries are defined in the configuration.
struct OptionPathsRequestEvent : EcsEvent {
  std::function<void(const std::string& path)> AddOptionEntity;
};
struct OptionPathsDeliveredEvent : EcsEvent {};

/// Finds the configuration files that define the entries of the dropdowns.
class OptionPathsSystem : public EntityLookup {
 public:
  OptionPathsSystem();
  static std::vector<std::string> PathsOf(GraphicsChoice choice);
  void Deliver(OptionPathsRequestEvent& request, GraphicsDropdownNode& dropdown);

  static inline Injected<IConfigProvider> Config;
};

/// Applies a quality level, or the player's own choices, to the engine and the settings. Also fills the dropdowns.
class GraphicsQualitySystem : public EntityLookup {
 public:
  struct FlagsNode : Node {
    Has<GraphicsFlags> Flags;
  };
  struct MenuNode : Node {
    Has<ScreenStateManager> Menu;
  };

  GraphicsQualitySystem();

  void ApplyQualityPreset();  // applies the preset of the engine's quality level
  void ApplyGraphicsParameters(const GraphicsPreset& preset);
  void OnGraphicsFlags(OptionComponentChangedEvent<GraphicsFlags>& event, FlagsNode& flags, All<OptionStateNode> panel);
  void OnPanelShown(ComponentAddedEvent& event, OptionStateNode& panel, All<FlagsNode> flags);
  void OnMenuShown(ComponentAddedEvent& event, MenuNode& menu, All<FlagsNode> flags);
  void ApplyLevel(MajorSettingChangedEvent& event, GraphicsDropdownNode& quality, All<FlagsNode> flags,
                  All<OptionStateNode> panel);

  void FillDropdown(ComponentAddedEvent& event, GraphicsDropdownNode& dropdown, All<OptionStateNode> panel);
  void BuildOptions(OptionPathsDeliveredEvent& event, MemberListNode& dropdown);
  void SetUpOption(MembersBuiltEvent& event, GraphicsDropdownNode& dropdown, Self<MemberListNode> members,
                   All<OptionStateNode> panel);
  void ReleaseDropdown(ComponentRemovedEvent& event, GraphicsDropdownNode& dropdown);

 private:
  void TakeFlags(const GraphicsFlags& flags, GraphicsOptionState* state);
  static void ApplyOwnChoices(GraphicsOptionState* state = nullptr);
  void BuildQualityLevelOptions(GraphicsDropdownNode& dropdown);
  void BuildDisplayModeOptions(GraphicsDropdownNode& dropdown, GraphicsOptionState& state);
  void CreateModeOption(GraphicsDropdown& dropdown, std::string_view captionKey, int value);
  void ResetOptionList(GraphicsDropdownNode& dropdown);

  GraphicsOptions levelIndexes, presetIndexes;
};

}  // namespace game
