/*
 * Checks tabs and icon buttons made by ButtonLook. A tab is tied to its page and follows whether
 * that page is active, so the test opens pages directly and clicks nothing. An icon button keeps
 * its text key for a tooltip instead of showing the words.
 */
#include "ui/buttons/button_look.h"

#include "content/pictures/sprite_by_key_image.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_world.h"

namespace {

float WidthOf(const Ref<Component>& part) { return WidgetTree::RectOf(part)->Rect().Width; }

TEST(ButtonLook, TheTabOfTheOpenPageHasABar) {
  WidgetWorld world;
  world.SetText("short", "Keys");
  world.SetText("long", "Linked account");
  std::vector<Ref<GameObject>> pages;
  std::vector<Ref<Button>> tabs;
  world.Make({1200, 600}, [&](GameObject& screen) {
    const Ref<GameObject> row = ButtonLook::AddTabRow(screen);
    for (const char* key : {"short", "long"}) {
      pages.push_back(Ui::Hidden(screen, key));
      // The page must exist before its tab, which is given the page just added.
      tabs.push_back(ButtonLook::Tab(Ui::AddButton(*row, key, key), {pages.back()}));
    }
    ButtonLook::WithIcon(tabs[1], "door");
    return row;
  });
  const auto text = [&](int tab) { return tabs[tab]->GetComponentInChildren<Text>(); };
  EXPECT_FLOAT_EQ(WidthOf(tabs[0]), text(0)->PreferredWidth() + 48);
  // The icon makes the tab 32 wider than its text and the usual 48 would.
  EXPECT_FLOAT_EQ(WidthOf(tabs[1]), text(1)->PreferredWidth() + 48 + 24 + 8) << "the tab also has an icon";

  const auto isChosen = [&](int tab) {
    const Ref<Transform> bar = tabs[tab]->GetTransform()->Find("ChosenBar");
    return bar && IsShown(bar);
  };
  // Opening the pages in turn also proves that the bar leaves the first tab when its page closes.
  for (int open : {0, 1}) {
    pages[open]->SetActive(true);
    pages[1 - open]->SetActive(false);
    world.Frames(2);
    EXPECT_TRUE(isChosen(open));
    EXPECT_FALSE(isChosen(1 - open));
  }
}

TEST(ButtonLook, AnIconButtonShowsItsTextAsTooltip) {
  WidgetWorld world;
  const Ref<Button> button = world.Make({100, 50}, [](GameObject& object) {
    return ButtonLook::IconOnly(Ui::AddButton(object, "Quit", "leaveQuit"), "quit");
  });
  EXPECT_THAT(TextsIn(button), IsEmpty());
  // The key itself is compared, as no text was set for it in this world.
  EXPECT_EQ(button->GetComponent<TooltipSource>()->Key.Key, "leaveQuit");
  EXPECT_EQ(button->GetComponentInChildren<SpriteByKeyImage>()->Key, "quit");
}

}  // namespace
