/*
 * Implements the reusable controls of the paint studio. The pickers follow the texture library:
 * they are emptied and disabled before a load, and filled and enabled after it. Subclasses supply
 * the list of entries and the second control, while the base class handles the choice. Ready
 * guards the time between, when no entry may be read.
 */
#include "devtools/studio/editor_controls.h"

#include <algorithm>

#include "devtools/studio/preset_library.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/input.h"

namespace game {
namespace {

// The position in this array is the option's number in the mode dropdown, so both must keep the
// same order.
constexpr std::array ModeOptions{PatternMode::None, PatternMode::Tiled, PatternMode::Stretched};

Ref<Sprite> ThumbnailOf(const Ref<Texture2D>& texture) {
  const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  return Sprite::Create(texture, whole, {0.5f, 0.5f});
}

}  // namespace

void ToggleSlider::SetOnAndRefresh(bool on) {
  SetOn(on);
  // A toggle that cannot be used means that DisableControls was called; the slider must then stay
  // disabled too.
  if (Toggle->Interactable()) EnableControls();
}

void ToggleSlider::DisableControls() {
  Toggle->SetInteractable(false);
  Slider->SetInteractable(false);
}

void ToggleSlider::EnableControls() {
  Toggle->SetInteractable(true);
  Slider->SetInteractable(IsOn());
}

void StudioPicturePicker::Start() {
  Library->BeforeLoad.AddListener(this, &StudioPicturePicker::Reset);
  Library->AfterLoad.AddListener(this, &StudioPicturePicker::Fill);
  // If the library was loaded before this listener was added, AfterLoad has already passed, so the
  // options are filled here.
  if (Library->IsLoaded) Fill();
}

void StudioPicturePicker::Fill() {
  Dropdown->ClearOptions();
  Dropdown->Options.push_back({std::string(NothingChosen)});
  for (const TextureEntry& entry : Library->Patterns) {
    Dropdown->Options.push_back({entry.FileName(), ThumbnailOf(entry.Texture)});
  }
  Dropdown->SetValue(0);
  Dropdown->RefreshShownValue();
  EnableControls();
  Ready = true;
}

void StudioPicturePicker::Reset() {
  Ready = false;
  Dropdown->ClearOptions();
  DisableControls();
}

std::optional<TextureEntry> StudioPicturePicker::SelectedEntry() const {
  if (!Ready || Dropdown->Value() <= 0) return std::nullopt;
  // Option 0 stands for no picture, so option 1 is entry 0.
  return At(Entries(), Dropdown->Value() - 1);
}

void StudioPicturePicker::DisableControls() {
  Dropdown->SetInteractable(false);
  SecondControl().SetInteractable(false);
}

void StudioPicturePicker::EnableControls() {
  Dropdown->SetInteractable(true);
  SecondControl().SetInteractable(Dropdown->Value() != 0);
}

PatternMode PatternPicker::Mode() const {
  const int option = ModeDropdown->Value();
  // Option 0, or one outside the array, gives None.
  return option > 0 && option < std::ssize(ModeOptions) ? ModeOptions[option] : PatternMode::None;
}

void PatternPicker::SetMode(PatternMode mode) {
  const auto option = std::ranges::find(ModeOptions, mode);
  // A mode that is not in the array leaves the dropdown unchanged.
  if (option != ModeOptions.end()) ModeDropdown->SetValue(static_cast<int>(option - ModeOptions.begin()));
}

float MaskPicker::Value() {
  // Writes the default into the field itself, so the user sees the number that is used.
  if (ValueField->Text().empty()) ValueField->SetText(DefaultValue);
  return ParseFloat(ValueField->Text());
}

void AnyClickEvent::Update() {
  // Pressing both buttons in the same frame invokes the event once.
  if (!Disabled && (Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1))) Event.Invoke();
}

}  // namespace game
