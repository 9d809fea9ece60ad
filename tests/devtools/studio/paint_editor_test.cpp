/*
 * Drives the paint editor through its buttons, fields and dropdowns and checks the vehicle's
 * material, the saved files and the loaded libraries. Pictures and presets are written to the
 * studio's folder before the scene loads, because loading reads them. A saved paint is checked by
 * loading the scene again, which leaves the files as the link between both runs. Damaged input is
 * written the same way to see what is skipped and what is loaded in part.
 */
#include "devtools/studio/paint_editor.h"

#include "devtools/studio/studio_test.h"
#include "platform/ui/testing.h"
#include "platform/ui/text.h"
#include "render/materials/paint_shader.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

class PaintEditorTest : public StudioTest {
 protected:
  void Press(std::string_view button) {
    Click(GameObject::Find(button));
    runtime.Advance(0.15f, 0.05f);
  }
  // The field must be active before typing, as the typed text goes to the active one.
  void Enter(const Ref<InputField>& field, std::string_view text) {
    field->ActivateInputField();
    Type(text);
    runtime.Advance(0.1f, 0.05f);
  }
  // Reads the material on the mounted part, so it shows what reached the vehicle and not what the
  // editor holds.
  static Color32 ShownColor() {
    const auto look = VehiclePartRenderers::FindInPartB(The<StudioVehicle>().MountedPart);
    return Color32(VehiclePaintUtil::FindPaintMaterial(look)->GetColor(PaintShaderIds::PaintColor));
  }
  static Color32 PixelOf(const Ref<Texture>& texture) { return Color32(Cast<Texture2D>(*texture).GetPixel(0, 0)); }
  // Writes a valid preset with one piece of text replaced. By default just the entry's name
  // changes, which leaves the preset valid.
  static void WritePreset(const std::string& folder, std::string_view from = "any", std::string_view to = "other") {
    constexpr std::string_view text =
        "any: {color: 102030, pattern: '', patternMode: Odd, mask: , maskValue: 1.5, patternValue: 0.25, "
        "optionA: TRUE, optionAValue: 0.5, optionB: false, optionBValue: 0}";
    File::WriteAllText(InStudio("presets/" + folder + "/preset.yml"), ReplaceAll(text, from, to));
  }
};

TEST_F(PaintEditorTest, ASavedPaintIsLoadedAtTheNextStart) {
  // The space, the percent sign and the upper-case ending must survive loading, saving and
  // listing.
  WritePicture("images/spots 100%.PNG");
  LoadStudio();
  Press("New paint");
  const EditorView& view = The<EditorView>();
  Enter(view.ColourField, "FF8000");
  EXPECT_EQ(ShownColor(), Color32(255, 128, 0));
  // The value stays locked as long as no mask is chosen.
  EXPECT_FALSE(view.Mask->ValueField->Interactable());
  view.Pattern->Dropdown->SetValue(1);
  view.Pattern->ModeDropdown->SetValue(2);
  view.Mask->Dropdown->SetValue(1);
  Enter(view.Mask->ValueField, "2.5");
  Click(view.OptionB->Toggle);
  Settle();
  // The click lands in the middle of the slider and sets the 0.5 that is read back after the
  // restart.
  Click(view.OptionB->Slider);
  Settle();
  Press("Save");

  const Dropdown& choice = *The<PresetDropdown>().Dropdown;
  EXPECT_EQ(choice.Value(), 1);
  // The option's text is the preset's folder, which receives its own copy of the picture.
  EXPECT_THAT(Directory::Files(choice.Options[1].Text),
              ElementsAre(EndsWith("preset.yml"), EndsWith("spots 100%.PNG")));

  LoadStudio();
  ASSERT_EQ(The<PresetLibrary>().Paints.size(), 1u);
  const VehiclePaint& paint = *The<PresetLibrary>().Paints[0];
  EXPECT_EQ(PixelOf(paint.PatternTexture), Color32(51, 204, 128, 255));
  // The mask's channels are rearranged: green, 204, fills the three colours and red, 51, becomes
  // alpha.
  EXPECT_EQ(PixelOf(paint.SecondTexture), Color32(204, 204, 204, 51));
  EXPECT_EQ(std::tuple(paint.IntValue, paint.SecondTextureFloat, paint.HasOptionalFloatA, paint.HasOptionalFloatB,
                       paint.OptionalFloatB),
            std::tuple(2, 2.5f, false, true, 0.5f));
  The<PresetDropdown>().Dropdown->SetValue(1);
  // Entry 0 stands for no preset, and choosing it leaves the last paint on the vehicle.
  The<PresetDropdown>().Dropdown->SetValue(0);
  EXPECT_EQ(ShownColor(), Color32(255, 128, 0));
}

TEST_F(PaintEditorTest, SavedPaintsRemainAfterANewPaintAndAReload) {
  // Even with the wall clock set, the two saves below must end up in separate folders.
  Clocks().Wall = WallClock::Now();
  WritePicture("images/spots.png");
  LoadStudio();
  const EditorView& view = The<EditorView>();
  for (int i = 0; i < 2; ++i) {
    Press("New paint");
    view.Pattern->Dropdown->SetValue(1);
    Settle();
    Press("Save");
  }
  EXPECT_EQ(Directory::Folders(InStudio("presets")).size(), 2u);

  Press("New paint");
  view.Pattern->Dropdown->SetValue(1);
  Settle();
  const Ref<Texture> old = The<PaintEditor>().Paint->PatternTexture;
  The<StudioPanels>().ReloadTextures();
  // IsSet tells a cleared reference from one whose object was destroyed, so the paint must have
  // let go of the texture at once.
  EXPECT_FALSE(The<PaintEditor>().Paint->PatternTexture.IsSet());
  EXPECT_TRUE(view.Mask->Dropdown->Options.empty());
  // Nothing can be saved or changed until the new textures have arrived.
  EXPECT_FALSE(view.SaveButton->Interactable() || view.OptionA->Toggle->Interactable());
  Settle();
  EXPECT_FALSE(old);
  EXPECT_TRUE(view.SaveButton->Interactable());
  EXPECT_EQ(view.Mask->Dropdown->Options.size(), 2u);
  // Saved paints have textures of their own, which the reload must not destroy.
  for (const Ref<VehiclePaint>& saved : The<PresetLibrary>().Paints) {
    ASSERT_TRUE(saved);
    EXPECT_EQ(PixelOf(saved->PatternTexture), Color32(51, 204, 128, 255));
  }
}

TEST_F(PaintEditorTest, UnfinishedValuesAreIgnored) {
  LoadStudio();
  Press("New paint");
  const EditorView& view = The<EditorView>();
  // One bad value holds back the whole change: with "-" as the number even a good colour is not
  // applied. An empty number counts as 0 and lets the colour through.
  for (auto [colour, number, shown] : std::initializer_list<std::tuple<const char*, const char*, Color32>>{
           {"F", "1", {255, 255, 255}}, {"FF8000", "-", {255, 255, 255}}, {"FF8000", "", {255, 128, 0}}}) {
    view.ColourField->SetText(colour);
    view.Mask->ValueField->SetText(number);
    Settle();
    EXPECT_EQ(ShownColor(), shown);
  }
  The<PanelSwitcher>().OpenEditor(*The<PaintEditor>().Paint);
  EXPECT_EQ(view.ColourField->Text(), "ff8000");
  EXPECT_EQ(view.Mask->ValueField->Text(), "0");
}

TEST_F(PaintEditorTest, FilesThatAreNotPicturesAreIgnored) {
  File::WriteAllText(InStudio("images/a.jpg"), "no picture");
  WritePicture("images/b.txt");
  WritePicture("images/gone.png");
  WritePicture("images/z.png");
  // The file exists, but its request fails, and loading must still finish.
  Web().Answer("*gone.png", {.Code = 0});
  LoadStudio();
  const TextureLibrary& library = The<TextureLibrary>();
  EXPECT_TRUE(library.IsLoaded);
  ASSERT_EQ(std::tuple(library.Patterns.size(), library.Masks.size()), std::tuple(1u, 1u));
  EXPECT_EQ(library.Masks[0].FileName(), "z.png");
}

TEST_F(PaintEditorTest, DamagedPresetsDoNotStopTheOthers) {
  // This picture lies outside the preset folders and is the target of f-outside below.
  WritePicture("presets/secret.png");
  WritePicture("presets/a-empty/lonely.png");
  WritePreset("b-no-yaml", "}", "");
  WritePreset("c-no-entry", "optionB:", "optionC:");
  WritePreset("d-no-number", "1.5", "much");
  WritePreset("e-no-picture", "''", "lost.png");
  WritePreset("f-outside", "''", "../secret.png");
  WritePreset("g-good");
  WritePreset("h-no-colour", "102030", "reddish");
  WritePreset("i-bad-picture", "''", "preset.yml");
  LoadStudio();
  const PresetLibrary& library = The<PresetLibrary>();
  // A missing entry, number or picture file drops the whole preset. An unreadable colour or
  // picture only leaves that value empty.
  ASSERT_THAT(library.Folders, ElementsAre(EndsWith("g-good"), EndsWith("h-no-colour"), EndsWith("i-bad-picture")));
  const VehiclePaint& good = *library.Paints[0];
  // 102030 is read as hexadecimal, 16, 32, 48. The mode Odd gives -1, and TRUE is accepted in
  // capitals.
  EXPECT_EQ(std::tuple(good.Color, good.IntValue, good.Float, good.HasOptionalFloatA),
            std::tuple(Color32(16, 32, 48), -1, 0.25f, true));
  EXPECT_EQ(library.Paints[1]->Color, Color32(0, 0, 0, 0));
  EXPECT_FALSE(library.Paints[2]->PatternTexture);
  EXPECT_TRUE(The<PresetDropdown>().Dropdown->Interactable());
  // Three presets and the entry for none.
  EXPECT_EQ(The<PresetDropdown>().Dropdown->Options.size(), 4u);
}

}  // namespace
}  // namespace game
