/*
 * Runs the paint studio, from the controls to the paint on the vehicle and to the files of a
 * preset. NewPaint creates a paint and opens the editor with its values; from then on, each Update
 * reads the controls and writes them into the paint. Saving writes the files first, then hands the
 * paint to the preset library and returns to the list. While the editor panel is active, a paint
 * must exist, because SetPaintValues writes to it without a test.
 */
#include "devtools/studio/paint_editor.h"

#include "platform/machine/files.h"
#include "services/files/file_transaction.h"

namespace game {

Ref<VehiclePaint> PaintEditor::CreatePaint() {
  // Discards a paint that was not saved, so the editor holds at most one.
  DestroyPaint();
  Paint = GameObject::Create("EditedPaint")->AddComponent<VehiclePaint>();
  ShowPaint(Paint);
  return Paint;
}

void PaintEditor::DestroyPaint() {
  if (Paint) Destroy(Paint->GetGameObject());
  Paint = nullptr;
}

void PaintEditor::ClearTextures() {
  // Keeps the paint's values and drops only its pictures. StudioPanels calls this before the
  // textures are loaded again, so the paint does not hold on to old ones.
  if (Paint) SetPaintValues(PaintValues::Of(*Paint), std::nullopt, std::nullopt);
}

void PaintEditor::SetPaintValues(const PaintValues& values, std::optional<TextureEntry> pattern,
                                 std::optional<TextureEntry> mask) {
  PatternEntry = std::move(pattern);
  MaskEntry = std::move(mask);
  values.WriteTo(*Paint);
  Paint->PatternTexture = PatternEntry ? PatternEntry->Texture : nullptr;
  Paint->SecondTexture = MaskEntry ? MaskEntry->Texture : nullptr;
  ShowPaint(Paint);
}

/// Writes the preset and copies of its pictures into a new folder. If this fails, the folder is deleted.
std::filesystem::path PaintEditor::WritePreset() const {
  // Declared outside the try block, so that the handler can see whether a folder was created and
  // must be deleted.
  std::filesystem::path folder;
  const auto keep = [&](const std::optional<TextureEntry>& entry) -> std::string {
    // An empty name in the preset stands for no picture.
    if (!entry) return "";
    if (!File::Exists(folder / entry->FileName())) File::Copy(entry->Path, folder / entry->FileName());
    return entry->FileName();
  };
  try {
    folder = PresetLibrary::CreatePresetFolder();
    const PaintPreset preset{PaintValues::Of(*Paint), keep(PatternEntry), keep(MaskEntry)};
    File::WriteAllText(folder / PaintPreset::FileName, preset.ToYaml());
    return folder;
  } catch (const platform::Error& error) {
    Debug::LogWarning("Cannot save the paint: " + error.Message());
    if (!folder.empty()) Guarded({}, [&] { FileSystemUtil::DeleteTree(folder); });
    return {};
  }
}

bool PaintEditor::SavePreset() {
  const std::filesystem::path folder = WritePreset();
  // Nothing in the paint has changed yet, so the user can go on editing and try again.
  if (folder.empty()) return false;
  // Copies, because the next reload of the library destroys its textures.
  if (PatternEntry) Paint->PatternTexture = Instantiate(PatternEntry->Texture);
  if (MaskEntry) Paint->SecondTexture = Instantiate(MaskEntry->Texture);
  ShowPaint(Paint);
  // Paint becomes null in the same step. Otherwise the next CreatePaint would destroy a paint that
  // the library now owns.
  Presets->Add(folder.string(), std::exchange(Paint, nullptr));
  return true;
}

std::vector<Ref<Selectable>> EditorView::Selectables() const {
  // Only controls without rules of their own. The pickers and toggles are left out, because their
  // EnableControls decides which parts may be used.
  return {ColourField, PatternSlider->Slider, SaveButton, BackButton, ReloadButton};
}

void EditorView::DisableAll() {
  for (const Ref<Selectable>& control : Selectables()) control->SetInteractable(false);
  Mask->DisableControls();
  Pattern->DisableControls();
  OptionA->DisableControls();
  OptionB->DisableControls();
}

void EditorView::EnableAll() {
  for (const Ref<Selectable>& control : Selectables()) control->SetInteractable(true);
  Mask->EnableControls();
  Pattern->EnableControls();
  OptionA->EnableControls();
  OptionB->EnableControls();
}

void EditorView::Show(const PaintValues& values) {
  // The field holds the colour without the leading "#", for example ff0000 for red. Read puts the
  // sign back before parsing.
  ColourField->SetText(ToLower(ColorUtility::ToHtmlStringRGB(values.Color)));
  Pattern->SetMode(values.PatternMode);
  Pattern->Dropdown->SetValue(0);
  Mask->SetValue(values.MaskValue);
  Mask->Dropdown->SetValue(0);
  OptionB->SetOn(values.OptionBEnabled);
  OptionB->SetValue(values.OptionBValue);
  OptionA->SetOnAndRefresh(values.OptionAEnabled);
  OptionA->SetValue(values.OptionAValue);
  PatternSlider->SetValue(values.PatternValue);
}

std::optional<PaintValues> EditorView::Read() const {
  Color color;
  // A colour that cannot be parsed, such as one half typed, counts as white and does not stop the
  // other values from being read.
  if (!ColorUtility::TryParseHtmlString("#" + ColourField->Text(), color)) color = Color::White;
  try {
    return PaintValues{.Color = Color32(color),
                       .PatternMode = Pattern->Mode(),
                       .MaskValue = Mask->Value(),
                       .PatternValue = PatternSlider->Value(),
                       .OptionAEnabled = OptionA->IsOn(),
                       .OptionAValue = OptionA->Value(),
                       .OptionBEnabled = OptionB->IsOn(),
                       .OptionBValue = OptionB->Value()};
  } catch (const FormatError&) {
    // The mask's text is not a number, for example a lone minus sign. StudioPanels::Update then
    // skips this frame, and the paint keeps its last values.
    return std::nullopt;
  }
}

void PanelSwitcher::OpenEditor(const VehiclePaint& paint) {
  // The controls must take over the paint's values, because once the editor is active, Update
  // overwrites the paint with whatever they show.
  Editor->Show(PaintValues::Of(paint));
  SetEditing(true);
}

void PanelSwitcher::SetEditing(bool edits) {
  Editor->GetGameObject()->SetActive(edits);
  List->GetGameObject()->SetActive(!edits);
}

void StudioPanels::Start() {
  ShowList();
  Textures->BeforeLoad.AddListener(Switcher->Editor, &EditorView::DisableAll);
  Textures->BeforeLoad.AddListener(Editor, &PaintEditor::ClearTextures);
  Textures->AfterLoad.AddListener(this, &StudioPanels::EnableEditorControls);
  // Comes after the listeners above, so that the first load also disables the controls and enables
  // them again.
  Textures->Load();
  // The choice may be disabled here; the first Changed event from the library then enables it.
  PresetChoice().SetInteractable(Presets->IsLoaded);
  Presets->Changed.AddListener(this, &StudioPanels::EnablePresetChoice);
}

void StudioPanels::Update() {
  const EditorView& view = *Switcher->Editor;
  // With the editor closed there may be no paint to write to, for example after saving.
  if (!view.GetGameObject()->ActiveSelf()) return;
  if (const std::optional<PaintValues> values = view.Read()) {
    Editor->SetPaintValues(*values, view.Pattern->SelectedEntry(), view.Mask->SelectedEntry());
  }
}

void StudioPanels::SaveAndClose() {
  if (!Editor->SavePreset()) return;  // if saving fails, the editor stays open
  ShowList();
  Switcher->List->Presets->SelectLast();
}

void StudioPanels::PresetChosen() {
  const int index = PresetChoice().Value() - 1;
  // Option 0 gives index -1 and shows nothing new; option 3 shows paint 2. This changes only what
  // the vehicle wears, not the paint being edited.
  if (const auto* paints = Presets->LoadedPaints(); paints && index >= 0) Editor->ShowPaint(At(*paints, index));
}

}  // namespace game
