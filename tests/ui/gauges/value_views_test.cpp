/*
 * Checks how values are turned into what the player sees, from plain number helpers to whole
 * panels. The helpers for numerals, suffixes and clamped fills are called directly; the views are
 * built in a navigation world, given values and read back through their texts, fills, colours and
 * events. Animated views need time to pass between the call and the check. The league tests share
 * a panel and two step entities, between which the panel works out the distance still to go.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/home/level_progress_bars.h"
#include "menus/lists/selectable_name_list.h"
#include "menus/navigation/navigation_world.h"
#include "menus/navigation/tab_group.h"
#include "menus/results/next_step_preview.h"
#include "menus/results/value_delta_panel.h"
#include "model/battle/mode_rules.h"
#include "model/user/level_progress.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/clamped_fill_bar.h"
#include "ui/gauges/fill_bar.h"
#include "ui/gauges/moving_bars.h"
#include "ui/input/delayed_text_event.h"
#include "ui/looks/entity_looks.h"
#include "ui/looks/tint_group.h"
#include "ui/numbers/delta_counter_view.h"
#include "ui/numbers/numerals.h"
#include "ui/numbers/value_rows.h"

namespace game {
namespace {

TEST(Numerals, RomanOnesAreWrittenAndReadBack) {
  // The cases cover the subtractive pairs: 1994 is M, CM, XC and IV. Each one is converted both
  // ways.
  const std::pair<int, const char*> cases[] = {{1, "I"},    {4, "IV"},  {9, "IX"},
                                               {14, "XIV"}, {40, "XL"}, {1994, "MCMXCIV"}};
  for (auto [number, text] : cases) {
    EXPECT_EQ(RomanNumerals::ToRoman(number), text);
    EXPECT_EQ(RomanNumerals::FromRoman(text), number);
  }
  // Roman numerals have no zero, so it yields an empty text.
  EXPECT_EQ(RomanNumerals::ToRoman(0), "");
}

TEST(Numerals, TheTeensHaveNoSuffixOfTheirOwn) {
  const OrdinalSuffixes suffixes{"st", "nd", "rd", "th"};
  std::string all;
  // The last digit decides, except that 11, 12, 13 and 111 take "th" although 1 and 21 take "st".
  // Zero and negative numbers take "th" as well.
  for (int number : {1, 21, 101, 11, 12, 13, 111, 22, 23, 0, -1}) all += suffixes.For(number) + " ";
  EXPECT_EQ(all, "st st st th th th th nd rd th th ");
}

TEST(ClampedFill, PartialValuesKeepAwayFromTheEnds) {
  // With a margin of 0.05, 0.01 is raised to 0.05 and 0.99 lowered to 0.95, so a bar that has just
  // begun or is nearly done doesn't look empty or full. Exactly 0 and 1 are kept, and values
  // outside are limited to them.
  const std::pair<float, float> cases[] = {{0.01f, 0.05f}, {0.99f, 0.95f}, {0, 0},      {1, 1},
                                           {1.5f, 1},      {-0.2f, 0},     {0.5f, 0.5f}};
  for (auto [value, fill] : cases) EXPECT_FLOAT_EQ(ClampedFillBar::Clamp(value, 0.05f), fill) << value;
}

struct ValueViews : testing::Test, NavigationWorld {};

TEST_F(ValueViews, ARatingIsRoundedToTheEvenNeighbour) {
  SetText("rating", "Rating");
  auto row = Make<RatingRow>([](RatingRow& made, GameObject& object) {
    made.Name = Ui::Label(object, "Name");
    made.Value = Ui::Label(object, "Value");
    made.Icon = Ui::Icon(object, "Icon");
    made.Caption = {"rating"};
  });
  // Both halves are needed: 2.5 gives 2, where rounding up would give 3, and 3.5 gives 4, where
  // rounding down would give 3.
  row->Set("Ann", "", 2.5);
  EXPECT_TRUE(row->Value->Content().ends_with(" 2")) << row->Value->Content();
  row->Set("Ann", "", 3.5);
  EXPECT_TRUE(row->Value->Content().ends_with(" 4"));
}

TEST_F(ValueViews, ACountThatIsInterruptedGoesOnFromItsEnd) {
  auto counter =
      Make<DeltaCounterView>([](auto& made, GameObject& object) { made.Label = Ui::Label(object, "Label"); });
  counter->SetBase(100);
  counter->SetValue(100);
  counter->AnimateTo(200);
  Pass(0.3f);
  EXPECT_GT(counter->Current, 100);
  EXPECT_LT(counter->Current, 200);
  counter->AnimateTo(150);
  // The interrupted count jumps to its target, 200, and the new one runs down from there to 150.
  EXPECT_EQ(counter->Current, 200);
  Pass(2);
  // The label holds the distance from the base: 150 less 100 is 50.
  EXPECT_EQ(counter->Label->Content(), "50");
}

TEST_F(ValueViews, AGainOverTwoLevelsRunsTheBarTwice) {
  SetText("gain", "+{0}");
  auto bar = Make({400, 40}, [](GameObject& object) { return LevelProgressBarView::Build(object, "Bar"); });
  const std::int32_t thresholds[] = {0, 100, 200, 400, 800};
  // A gain of 200 that ends at 250 began at 50, so it passes the thresholds 100 and 200, and the
  // level-up trigger must be written twice.
  bar->Show(200, thresholds, LevelProgress(250, thresholds), {"gain"});
  bar->Finish();
  Pass(5);
  EXPECT_EQ(bar->GainText->Content(), "+200");
  EXPECT_EQ(std::ranges::count(bar->Animator->Writes(), LevelProgressBarView::LevelUpTrigger,
                               [](auto& write) { return std::string_view(write.Name); }),
            2);
  // 250 lies 50 into the level from 200 to 400, which is a quarter of it.
  EXPECT_NEAR(bar->Bar->SecondFill->FillAmount(), 0.25f, 0.01f);

  // 900 is beyond the last threshold, 800, and there the gain text is empty.
  bar->Show(50, thresholds, LevelProgress(900, thresholds), {"gain"});
  EXPECT_EQ(bar->GainText->Content(), "");
}

TEST_F(ValueViews, ATintGoesToTheMembersOfTheNearestGroup) {
  auto group = Make<TintGroup>(), other = Make<TintGroup>();
  auto image = Ui::Add<Image>(*group->GetGameObject(), "Member",
                              [](Image& made) { made.GetGameObject()->AddComponent<TintMember>(); });
  group->Colour = {0.2f, 0.4f, 0.6f, 0.5f};
  Frames(2);
  // The tint's alpha is its strength: at 0.5 the red is halfway between 1 and 0.2, which is 0.6.
  // The alpha of the image itself stays 1.
  EXPECT_EQ(image->Color(), (Color{0.6f, 0.7f, 0.8f, 1}));

  // After the move the member must follow the new group and leave the list of the old one, or both
  // would colour it.
  image->GetTransform()->SetParent(other->GetTransform(), false);
  group->Colour = Color::Red;
  other->Colour = Color::Green;
  Frames(2);
  EXPECT_EQ(image->Color(), Color::Green);
  EXPECT_THAT(group->Members, IsEmpty());
}

TEST_F(ValueViews, ATabsUnderlineRunsTowardsTheNewTab) {
  std::vector<Ref<SelectableTab>> tabs;
  auto group = Make<TabGroup>([&](auto&, GameObject& object) {
    for (int i = 0; i < 3; ++i) {
      tabs.push_back(Ui::Add<SelectableTab>(object, "Tab", [](SelectableTab& tab) {
        tab.GetGameObject()->AddComponent<Animator>();
        tab.Indicator = tab.GetGameObject()->AddComponent<Image>();
      }));
    }
  });
  const auto origins = [&] { return std::pair(tabs[0]->Indicator->FillOrigin(), tabs[2]->Indicator->FillOrigin()); };
  group->Select(2);
  // Of the two tabs the left one gets origin 1 and the right one 0, so the line leaves one tab on
  // the side facing the other. The way back therefore expects the same pair.
  EXPECT_EQ(origins(), std::pair(1, 0));
  // There are three tabs, so index 3 doesn't exist, and the selection stays on the last one.
  group->Select(3);
  EXPECT_TRUE(tabs[2]->Selected);
  group->Select(0);
  EXPECT_EQ(origins(), std::pair(1, 0));
  EXPECT_FALSE(tabs[2]->Selected);
}

TEST_F(ValueViews, TypingRestartsTheWaitForTheText) {
  auto input = Make({300, 40}, [](GameObject& object) { return Ui::Input(object, "Input"); });
  input->GetGameObject()->AddComponent<DelayedTextEvent>()->Bind(User);
  // The pauses add up to 0.8 seconds, but the second text starts the wait anew. After it both
  // changes are reported by a single event.
  for (const char* text : {"a", "ab"}) {
    input->SetText(text);
    Pass(0.4f);
  }
  EXPECT_EQ(Count("TextSettledEvent"), 0);
  Pass(2);
  EXPECT_EQ(Count("TextSettledEvent"), 1);
}

TEST_F(ValueViews, ANameIsSelectedAmongTheNewRowsAndFiltered) {
  auto list = Make({400, 300}, [](GameObject& object) { return BuildSelectableNameList(object); });
  list->Show();
  list->Fill({{"b", "Old"}, {"x", "Older"}});
  // The key "b" occurs in both fills, so the selection has to find the new row with "Belgium", not
  // the one it replaced.
  list->Fill({{"a", "Austria"}, {"b", "Belgium"}, {"c", "Australia"}});
  list->SelectAndScrollTo("b");
  EXPECT_EQ(list->Selected.Label, "Belgium");
  // The filter ignores case and keeps the order of the rows.
  list->SearchField->SetText("AUS");
  EXPECT_THAT(TextsIn(list->Scroll->Content), ElementsAre("Austria", "Australia"));
}

TEST_F(ValueViews, AClosedModeIsOpenToWhoHasThePrivilege) {
  AvailabilityRule rule;
  // Mode 0 has no entry and is open to everybody; mode 1 opens with the tester marker and mode 2
  // with the full one.
  rule.Modes = {{1, 1}, {2, 2}};
  const auto allowed = [&] { return std::vector{rule.Allows(0, User), rule.Allows(1, User), rule.Allows(2, User)}; };
  EXPECT_THAT(allowed(), ElementsAre(true, false, false));
  User.AddComponentOf<TesterPrivilegeMarker>();
  EXPECT_THAT(allowed(), ElementsAre(true, true, false));
  User.AddComponentOf<FullPrivilegeMarker>();
  EXPECT_THAT(allowed(), ElementsAre(true, true, true));
}

struct League : testing::Test, NavigationWorld {
  League() : NavigationWorld({"StepLookupSystem"}) {}
  IEntity& Step(int level, double value) {
    return With(Of<StepLevelComponent>(level, value), IconKeyComponent(), StepRewardComponent());
  }
  // Members are initialised in this order, after the world they are built in, so panel and steps
  // are ready when a test begins.
  Ref<ValueDeltaPanel> panel = Make({600, 60}, &ValueDeltaPanel::Build);
  IEntity &bronze = Step(1, 0), &silver = Step(2, 500);
};

TEST_F(League, TheValueCountsFromWhatItWas) {
  // The value is cut to 120, not rounded to 121.
  panel->Show(bronze, 120.7, 0, false, -30, false);
  panel->AnimateDelta();
  EXPECT_EQ(TextOf("Delta"), "-30");
  Pass(1);
  EXPECT_EQ(TextOf("Value"), "120");
  panel->Show(bronze, 120, 0, false, 0, false);
  panel->AnimateDelta();
  // A difference of 0 hides its label, which the Show before had filled.
  EXPECT_FALSE(Shown("Delta"));
}

TEST_F(League, OnlyALargerOverrideMovesTheNextStep) {
  panel->Show(bronze, 120.7, 0, false, 0, false);
  panel->SetOverride(silver.Id(), 400);
  // The override of 400 is below silver's own 500 and is ignored: 500 less 120 is 380. The
  // override of 600 is larger and gives 480.
  EXPECT_EQ(panel->Preview->Info.Delta, 380);
  panel->SetOverride(silver.Id(), 600);
  EXPECT_EQ(panel->Preview->Info.Delta, 480);
  // Clearing the events limits the count to the Show that follows. With its flag set, that call
  // displays 12 in place of 700.
  Events.clear();
  panel->Show(silver, 700, 12, true, 0, false);
  EXPECT_EQ(Count("IntTagRecord"), 0);
  EXPECT_EQ(TextOf("Value"), "12");
}

}  // namespace
}  // namespace game
