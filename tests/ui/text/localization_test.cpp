/*
 * Checks how counted nouns, numbers and palette colors come out for the player. The language is a
 * static setting that NameOf(FormFor), SelectText and NumberText read, so a test switches it
 * before asking; tests that set none expect the English results from a new Runtime. Palette
 * entries must pass through Rebuild before ApplyTo, TryGetColor or a tint can use them.
 */
#include <cmath>

#include "platform/core/testing.h"
#include "services/config/language_setting.h"
#include "support/menu_world.h"
#include "ui/looks/color_palette.h"
#include "ui/numbers/number_text.h"
#include "ui/text/plural_forms.h"

using namespace game;

TEST(PluralForms, EachLanguageHasItsOwnPluralRule) {
  Runtime runtime;
  // The position of a letter in the results is the position of its count here. In Russian 1, 21
  // and 101 give O and 2, 4, 22 and 102 give F, but 111 and 112 end the same way and give M. In
  // Polish 1 gives O while 21 gives M.
  const std::vector<int> counts{1, 21, 101, 111, 2, 4, 22, 102, 112, 0, 5, 11, 12, 14, 25, -1, -3};
  auto forms = [&](std::string_view language) {
    LanguageSetting::Set(language);
    std::string letters;
    for (int count : counts) letters += NameOf(PluralForms::FormFor(count)).substr(0, 1);
    return letters;
  };
  EXPECT_EQ(forms(LanguageSetting::Russian), "OOOMFFFFMMMMMMMMM");
  EXPECT_EQ(forms(LanguageSetting::English), "OMMMMMMMMMMMMMMMM");
  EXPECT_EQ(forms(LanguageSetting::German), "OMMMMMMMMMMMMMMMM");
  EXPECT_EQ(forms(LanguageSetting::Polish), "OMMMFFFFMMMMMMMMM");
  EXPECT_EQ(forms(LanguageSetting::Turkish), "MMMMMMMMMMMMMMMMM");
}

TEST(PluralForms, InvalidFormsAreReturnedUnchanged) {
  Runtime runtime;
  // The text of a form ends at its second colon, so ":x" is dropped.
  EXPECT_EQ(PluralForms::SelectText("One:coin:x Many:coins", 1), "coin");
  EXPECT_EQ(PluralForms::SelectText("One:coin Many:coins", 5), "coins");
  // Count 5 needs Many, which the first text lacks. The others have a double space, a part without
  // a colon, a lower-case name, a repeated form and no forms at all.
  for (const char* broken :
       {"One:coin", "One:coin  Many:coins", "One:coin Many", "one:coin Many:coins", "Many:a Many:b", ""}) {
    EXPECT_EQ(PluralForms::SelectText(broken, 5), broken);
    // A count of one in every pass also shows that TakeLoggedErrors empties the log.
    EXPECT_EQ(TakeLoggedErrors().size(), 1u) << broken;
  }
}

TEST(NumberText, NumbersAreFormattedForTheLanguage) {
  Runtime runtime;
  EXPECT_EQ(NumberText::FormatInt(-1234567), "-1,234,567");
  EXPECT_EQ(NumberText::FormatDouble(3), "3");
  EXPECT_EQ(NumberText::FormatDouble(3.5), "3.50");
  // A whole number this large, beyond the range of a 32-bit int, keeps its two decimals, unlike 3
  // above.
  EXPECT_EQ(NumberText::FormatDouble(5e9), "5,000,000,000.00");
  LanguageSetting::Set(LanguageSetting::Turkish);
  EXPECT_EQ(NumberText::FormatLong(1234567), "1.234.567");
}

TEST(ColorPalette, EntriesReplaceOnlyTheirOwnChannels) {
  Runtime runtime;
  auto palette = New<ColorPalette>();
  // Both entries hold the same color, so the different results below come from the override flags
  // alone.
  palette->Entries = {{.Color = {1, 0, 0, 0.5f}, .Id = 1, .OverrideAlpha = true},
                      {.Color = {1, 0, 0, 0.5f}, .Id = 2, .OverrideRgb = true}};
  palette->Rebuild();
  const Color color{0.2f, 0.4f, 0.6f, 1};
  EXPECT_EQ(palette->ApplyTo(1, color), Color(0.2f, 0.4f, 0.6f, 0.5f));
  EXPECT_EQ(palette->ApplyTo(2, color), Color(1, 0, 0, 1));
  // No entry has the id 3: Resolve gives back the color passed in, and Color falls back to white.
  EXPECT_EQ((PaletteColorRef{palette, 3}.Resolve(color)), color);
  EXPECT_EQ((PaletteColorRef{palette, 3}.Color()), Color::White);
  // NaN marks a channel that the entry leaves alone. It is unequal even to itself, hence isnan
  // instead of a comparison.
  EXPECT_TRUE(std::isnan(palette->TryGetColor(1).R));
  EXPECT_EQ(palette->TryGetColor(1).A, 0.5f);
  palette->Entries[1].Id = 1;
  EXPECT_THROW(palette->Rebuild(), DuplicateKeyError);
}

TEST(ColorPalette, TintsGraphicsOnceAtTheStart) {
  test::MenuWorld world;
  auto palette = New<ColorPalette>();
  palette->Entries = {{.Color = {0, 1, 0, 1}, .Id = 1, .OverrideRgb = true}};
  palette->Rebuild();
  Ref<Image> inner;
  auto outer = world.Add("Panel", [&](GameObject& panel) {
    panel.AddComponent<Image>();
    inner = panel.Child("Icon")->AddComponent<Image>();
    auto tint = panel.AddComponent<PaletteGraphicTint>();
    tint->Palette = palette;
    tint->Id = 1;
    tint->IncludeChildren = true;
  });
  world.Frame();
  EXPECT_EQ(inner->Color(), Color(0, 1, 0, 1));
  EXPECT_EQ(outer->GetComponent<Image>()->Color(), Color(0, 1, 0, 1));
  // The tint removes itself after coloring the panel and its child.
  EXPECT_FALSE(outer->GetComponent<PaletteGraphicTint>());
}
