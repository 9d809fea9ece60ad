#pragma once

#include "devtools/studio/editor_controls.h"
#include "devtools/studio/preset_library.h"
#include "devtools/studio/studio_vehicle.h"

namespace game {

/// Edits a paint. The editor owns the paint until it is saved; then the library owns it.
class PaintEditor : public Behaviour {
 public:
  Ref<StudioVehicle> Vehicle;
  Ref<PresetLibrary> Presets;
  FIELDS(Behaviour, Vehicle, Presets)

  Ref<VehiclePaint> Paint;
  std::optional<TextureEntry> PatternEntry, MaskEntry;

  Ref<VehiclePaint> CreatePaint();
  void DestroyPaint();
  void ClearTextures();
  void ShowPaint(const Ref<VehiclePaint>& paint) { Vehicle->ApplyPaint(paint); }
  void SetPaintValues(const PaintValues& values, std::optional<TextureEntry> pattern, std::optional<TextureEntry> mask);
  bool SavePreset();  // false if the files cannot be written, which is logged

 private:
  std::filesystem::path WritePreset() const;  // returns the preset's folder, or an empty path after an error
};

/// Holds the controls for editing a paint.
class EditorView : public Behaviour {
 public:
  Ref<InputField> ColourField;
  Ref<PatternPicker> Pattern;
  Ref<MaskPicker> Mask;
  Ref<SliderField> PatternSlider;
  Ref<ToggleSlider> OptionA, OptionB;
  Ref<Selectable> SaveButton, BackButton, ReloadButton;
  FIELDS(Behaviour, ColourField, Pattern, Mask, PatternSlider, OptionA, OptionB, SaveButton, BackButton, ReloadButton)

  std::vector<Ref<Selectable>> Selectables() const;
  void DisableAll();
  void EnableAll();
  void Show(const PaintValues& values);     // resets the choice of pictures
  std::optional<PaintValues> Read() const;  // nullopt while the text of the mask's value is not a number
};

/// Lets the player choose a saved paint.
class PresetListView : public Behaviour {
 public:
  Ref<PresetDropdown> Presets;
  FIELDS(Behaviour, Presets)
};

/// Shows either the editor or the list of paints.
class PanelSwitcher : public Behaviour {
 public:
  Ref<EditorView> Editor;
  Ref<PresetListView> List;
  FIELDS(Behaviour, Editor, List)

  void ShowList() { SetEditing(false); }
  void OpenEditor(const VehiclePaint& paint);

 private:
  void SetEditing(bool edits);
};

/// Connects the panels with the libraries and the paint. The paint is updated from the editor's controls in every
/// frame.
class StudioPanels : public Behaviour {
 public:
  Ref<PanelSwitcher> Switcher;
  Ref<PaintEditor> Editor;
  Ref<TextureLibrary> Textures;
  Ref<PresetLibrary> Presets;
  FIELDS(Behaviour, Switcher, Editor, Textures, Presets)

  void Start() override;
  void Update() override;

  void NewPaint() { Switcher->OpenEditor(*Editor->CreatePaint()); }
  void SaveAndClose();
  void ShowList() { Switcher->ShowList(); }
  void PresetChosen();
  void ReloadTextures() { Textures->Load(); }
  void EnablePresetChoice() { PresetChoice().SetInteractable(true); }
  void EnableEditorControls() { Switcher->Editor->EnableAll(); }

 private:
  Dropdown& PresetChoice() const { return *Switcher->List->Presets->Dropdown; }
};

}  // namespace game
