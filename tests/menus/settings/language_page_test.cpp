/*
 * Checks that picking another language only asks for confirmation and that the setting changes
 * when the player confirms.
 */
#include "menus/settings/language_page.h"

#include "menus/settings/settings_pages.h"
#include "services/config/language_setting.h"
#include "ui/cards/card_strip.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using LanguagePages = SettingsPages;

TEST_F(LanguagePages, NewLanguageNeedsConfirmation) {
  LanguageSetting::Set("de");
  Open(&BuildLanguagePage);
  const auto strip = page->GetComponent<LanguagePage>()->Strip;
  // The order matters because the lines below use card 0 for English and card 1 for German.
  ASSERT_THAT(ShownTexts(strip), ElementsAre("English", "Deutsch"));
  EXPECT_TRUE(strip->IsSelected(*strip->Entities()[1]));
  // Returning to the current language withdraws the question, and picking English again brings it
  // back.
  for (int card : {0, 1, 0}) {
    ClickOn(strip->CardObject(*strip->Entities()[card]));
    EXPECT_EQ(Shows("Confirmation"), card == 0);
  }
  EXPECT_EQ(LanguageSetting::Current(), "de");
  ClickOn("Confirmation/Confirm");
  EXPECT_EQ(LanguageSetting::Current(), "en");
  EXPECT_EQ(Count("MajorSettingChangedEvent"), 1);

  Lobby->AddComponentOf<LanguageModeComponent>().Mode = 1;
  // The mode is read when the page opens again, which then offers three cards.
  Reopen();
  EXPECT_EQ(IEngine::Select<NodeWith<LanguageCard>>().size(), 3u);
  EXPECT_FALSE(Shows("Confirmation"));
}

}  // namespace
