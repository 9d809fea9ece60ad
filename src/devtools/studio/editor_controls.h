#pragma once

#include "devtools/studio/paint_preset.h"
#include "devtools/studio/texture_library.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"

namespace game {

/// A slider with a toggle that enables it.
class ToggleSlider : public Behaviour {
 public:
  Ref<platform::Toggle> Toggle;
  Ref<platform::Slider> Slider;
  FIELDS(Behaviour, Toggle, Slider)

  bool IsOn() const { return Toggle->IsOn(); }
  float Value() const { return Slider->Value(); }
  void SetOn(bool on) { Toggle->SetIsOn(on); }
  void SetOnAndRefresh(bool on);  // also enables or disables the slider, unless all controls are disabled
  void SetValue(float value) { Slider->SetValue(value); }
  void DisableControls();
  void EnableControls();
};

class SliderField : public Behaviour {
 public:
  Ref<platform::Slider> Slider;
  FIELDS(Behaviour, Slider)

  float Value() const { return Slider->Value(); }
  void SetValue(float value) { Slider->SetValue(value); }
};

/// Lets the player choose a picture of the library. A second control is enabled only while a picture is chosen.
class StudioPicturePicker : public Behaviour {
 public:
  Ref<platform::Dropdown> Dropdown;
  Ref<TextureLibrary> Library;
  FIELDS(Behaviour, Dropdown, Library)

  bool Ready = false;

  void Start() override;
  void Fill();
  void Reset();
  std::optional<TextureEntry> SelectedEntry() const;
  void DisableControls();
  void EnableControls();

 private:
  virtual const std::vector<TextureEntry>& Entries() const = 0;
  virtual Selectable& SecondControl() const = 0;
};

class PatternPicker : public StudioPicturePicker {
 public:
  Ref<platform::Dropdown> ModeDropdown;
  FIELDS(StudioPicturePicker, ModeDropdown)

  PatternMode Mode() const;
  void SetMode(PatternMode mode);

 private:
  const std::vector<TextureEntry>& Entries() const override { return Library->Patterns; }
  Selectable& SecondControl() const override { return *ModeDropdown; }
};

class MaskPicker : public StudioPicturePicker {
 public:
  static constexpr std::string_view DefaultValue = "0";

  Ref<InputField> ValueField;
  FIELDS(StudioPicturePicker, ValueField)

  float Value();  // throws FormatError while the text is not a number
  void SetValue(float value) { ValueField->SetText(platform::ToText(value)); }

 private:
  const std::vector<TextureEntry>& Entries() const override { return Library->Masks; }
  Selectable& SecondControl() const override { return *ValueField; }
};

/// Reports each press of the left or right mouse button, anywhere on the screen.
class AnyClickEvent : public Behaviour {
 public:
  EngineEvent<> Event;
  bool Disabled = false;
  FIELDS(Behaviour, Event, Disabled)

  void Update() override;
};

}  // namespace game
