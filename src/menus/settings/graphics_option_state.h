#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/node.h"
#include "framework/template.h"
#include "menus/settings/graphics_presets.h"
#include "ui/dropdowns/option_entities.h"

namespace game {

/// The dropdowns of the graphics page. The first ten have the same order as `GraphicsPreset::Levels`.
enum class GraphicsChoice {
  DecorationLevel,
  DetailLevel,
  PostEffectsLevel,
  SimpleLighting,
  AnisotropicFiltering,
  ShadowQuality,
  ParticleQuality,
  TextureQuality,
  EffectLimitLevel,
  VSyncCount,
  GlobalShaderFloat,
  Quality,
  DisplayMode,
  Resolution,
  FrameRate
};
NAMES(GraphicsChoice, DecorationLevel, DetailLevel, PostEffectsLevel, SimpleLighting, AnisotropicFiltering,
      ShadowQuality, ParticleQuality, TextureQuality, EffectLimitLevel, VSyncCount, GlobalShaderFloat, Quality,
      DisplayMode, Resolution, FrameRate)

constexpr bool IsLevel(GraphicsChoice choice) { return choice <= GraphicsChoice::VSyncCount; }
constexpr bool IsOption(GraphicsChoice choice) { return choice <= GraphicsChoice::GlobalShaderFloat; }
constexpr auto LevelOption(GraphicsChoice choice) { return GraphicsPreset::Levels[static_cast<int>(choice)]; }

/// On the graphics page: the applied entry and the preset's entry of each dropdown.
struct GraphicsOptionState : PlainComponent {
  struct Indexes {
    int Selected = 0, Preset = 0;
  };

  Indexes& operator[](GraphicsChoice choice) { return indexes[static_cast<int>(choice)]; }
  int CurrentModeIndex() const { return Screen::FullScreen() ? fullScreenModeIndex : windowedModeIndex; }
  int PresetModeIndex = 0;
  bool HasNewLevels = false;  // the player's own levels were restored, and the dropdowns must show them
  void SetModeIndexes(int fullScreenIndex, int windowedIndex);
  void UpdateResolutionIndexes();
  Indexes Of(GraphicsChoice choice);  // also for dropdowns whose entry depends on the window or the settings

 private:
  int fullScreenModeIndex = 0, windowedModeIndex = 0;
  std::array<Indexes, static_cast<int>(GraphicsChoice::FrameRate)> indexes;
};

/// An entry of a graphics dropdown from the configuration: a value, and the settings that belong to it.
struct GraphicsOptionRecord : PlainComponent {
  float Value = 0;
  std::string Caption;  // key of the text
  bool DecorationExtra = true, DecorationObjects = false, DecorationShadows = false;
  float DetailParamA = 0, DetailDistance = 0, DetailParamB = 0, DetailParamC = 0;
  bool DetailShadows = false;
  int EngineValue = 0;  // filtering mode or texture limit
  GraphicsPreset::Shadows Shadow;
  FIELDS(PlainComponent, Value, Caption, DecorationExtra, DecorationObjects, DecorationShadows, DetailParamA,
         DetailDistance, DetailParamB, DetailParamC, DetailShadows, EngineValue, Shadow)

  int Level() const { return TruncToInt32(Value); }
};
struct GraphicsOptionTemplate : IEntityTemplate {
  static constexpr std::string_view RecordKey = "option";
  TemplateId Id{0x7801, "", Append};
  Declares<GraphicsOptionRecord> Record{RecordKey, DeclareOptions::AutoAdd};
};

struct ResolutionOptionSize : PlainComponent {
  int Width = 0, Height = 0;
  FIELDS(PlainComponent, Width, Height)
};

/// Names the choice of the dropdown on the same object, and owns the entities of its entries.
class GraphicsDropdown : public Behaviour, public IComponent {
 public:
  GraphicsChoice Choice = {};
  FIELDS(Behaviour, Choice)
  std::vector<std::shared_ptr<IEntity>> Options;
  bool WasFullScreen = false;  // screen mode at the last check; only used for the display mode

  IEntity& AddOption(IEntity& option, std::string_view caption);
  void Publish(IEntity& dropdown) const;  // called when all entries are added
};

// The nodes that the systems of the graphics page share.
struct GraphicsDropdownNode : Node {
  Has<GraphicsDropdown> Dropdown;
};
struct FilledDropdownNode : GraphicsDropdownNode {
  Has<DropdownOptionList> List;
};
struct SelectedDropdownNode : FilledDropdownNode {
  Has<DropdownSelection> Selection;
};
struct OptionStateNode : Node {
  Has<GraphicsOptionState> State;
};

}  // namespace game
