/*
 * Tests small text and feedback widgets in a simulated world: counters, captions, a segmented bar,
 * links, popups, a focus panel and a one-shot button. A widget's parts are wired in the Make
 * callback; the test then changes its state by calls, clicks or elapsed frames and checks what is
 * shown. Where timing matters, the world is run for part of the way and the state in between is
 * checked.
 */
#include "platform/machine/cursor.h"
#include "ui/animation/animated_focus_panel.h"
#include "ui/animation/animator_switches.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/gauges/moving_bars.h"
#include "ui/gauges/segmented_progress_bar.h"
#include "ui/looks/reveal_clip.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/requirement_labels.h"
#include "ui/numbers/reward_caption.h"
#include "ui/popups/notice_popups.h"
#include "ui/text/keyed_text_tables.h"
#include "ui/text/link_text.h"
#include "ui/widget_world.h"

namespace {

TEST(RequirementCounter, StaysUnmetUntilItIsReset) {
  WidgetWorld world;
  auto counter = world.Make<RequirementCounter>([](auto& made, GameObject& object) {
    made.Texts = {Ui::Label(object, "Text")};
    made.Markers = {Ui::Child(object, "Marker")};
  });
  counter->SetHave(3);
  // Reset sets the requirement but keeps the 3 already held, hence 3 / 5.
  counter->Reset(5);
  EXPECT_THAT(TextsIn(counter), ElementsAre("3 / 5"));
  EXPECT_EQ(counter->Texts[0]->Color(), counter->ShortColour);
  // Lowering the requirement updates the colour at once, but AllMet stays false until Reset
  // evaluates it again.
  counter->SetRequired(3);
  EXPECT_EQ(counter->Texts[0]->Color(), counter->EnoughColour);
  EXPECT_FALSE(counter->AllMet);
  counter->Reset(3);
  EXPECT_TRUE(counter->AllMet);
  // The counter has a single text and marker, so 0 is its only valid index.
  EXPECT_THROW(counter->SetHaveAt(1, 2), IndexError);
}

TEST(AmountCaption, ShowsAmountAndProgress) {
  WidgetWorld world;
  world.SetText("amount", "{0} coins");
  world.SetText("more", " and more");
  auto caption = world.Make<AmountCaption>([](auto& made, GameObject& object) {
    made.AmountCaptionText = Ui::Label(object, "Amount");
    made.ProgressCaptionText = Ui::Label(object, "Progress");
    made.ProgressClip = Ui::Add<RectRevealClip>(object, "Clip");
    made.AmountFormatKey = {"amount"};
    made.SuffixKey = {"more"};
  });
  caption->SetAmount(5, false);
  // A total of 0 must give 0 and not a failed division, 9 of 4 is capped at 1, and 1 of 4 gives
  // 0.25. The last pair is also the one seen in the caption below.
  for (auto [done, total, share] : {std::tuple(0, 0, 0.0f), std::tuple(9, 4, 1.0f), std::tuple(1, 4, 0.25f)}) {
    caption->SetProgress(done, total);
    EXPECT_EQ(caption->ProgressClip->GetEnd(), share);
  }
  EXPECT_THAT(TextsIn(caption), ElementsAre("5 coins and more", "1 / 4"));
}

TEST(KeyedTextTables, ChooseATableAndBreakLines) {
  // Both tables hold the key a with different texts, so the result tells which was read. The key b
  // is in neither and gives an empty text.
  KeyedTextTables texts{{{{"a", "first"}}, {{"a", "one\\ntwo"}}}};
  EXPECT_EQ(texts.Get("a", 1), "one\ntwo");
  EXPECT_EQ(texts.Get("b", 0), "");
}

TEST(SegmentedProgressBar, FillsTheGainSegmentBySegment) {
  WidgetWorld world;
  auto bar = world.Make<SegmentedProgressBar>([](auto& made, GameObject& object) {
    made.Label = Ui::Label(object, "Label");
    for (int i = 0; i < 5; ++i) {
      made.Segments.push_back(Ui::Add<RevealBar>(object, "Segment", [](RevealBar& segment) {
        for (auto* clip : {&segment.Primary, &segment.Rest, &segment.Secondary}) {
          *clip = Ui::Add<Image>(*segment.GetGameObject(), "Part")->GetGameObject()->AddComponent<RectRevealClip>();
        }
      }));
    }
  });
  // The new value is 250, a segment holds 100 and the gain is 60. Five segments make the total of
  // 500, and the value before the gain was 190, which fills the first segment and 0.9 of the
  // second.
  bar->Setup(250, 100, 60);
  EXPECT_THAT(bar->PreviousFills, ElementsAre(1, 0.9f, 0, 0, 0));
  EXPECT_EQ(bar->Label->Content(), "250 / 500");
  // The value 250 fills segment 1 and ends inside segment 2, so they get the full and the current
  // colour. Segment 3 lies beyond it and stays white.
  EXPECT_EQ(bar->Segments[1]->PartA()->Color(), SegmentedProgressBar::FullColour);
  EXPECT_EQ(bar->Segments[2]->PartB()->Color(), SegmentedProgressBar::CurrentColour);
  EXPECT_EQ(bar->Segments[3]->PartA()->Color(), Color::White);

  auto reach = [&](int segment) { return bar->Segments[segment]->Secondary->GetEnd(); };
  bar->StartFillAnimation();
  // Segments fill one after the other: segment 1 has to complete its missing 0.1 before segment 2
  // begins. Segment 2 then stops at (250 - 200) / 100 = 0.5.
  world.Run(0.55f);
  EXPECT_EQ(std::pair(reach(1), reach(2)), std::pair(1.0f, 0.0f));
  world.Run(0.35f);
  EXPECT_EQ(reach(2), 0.5f);
  // The segment size is a divisor, so 0 is rejected by throwing.
  EXPECT_THROW(bar->Setup(1, 0, 0), DivideByZeroError);
}

TEST(HyperlinkText, UnderlinesAndOpensTheLinkUnderThePointer) {
  WidgetWorld world;
  const std::string link = "<link=https://example.org/a>rules</link>";
  auto text = world.Make<MeshText>([&](auto& made, GameObject& object) {
    made.SetContent(link + " and more");
    object.AddComponent<HyperlinkText>();
  });
  // Runs a frame after the press and another after the release, so that the text sees them as
  // separate states.
  auto clickAt = [&](float x) {
    MovePointer(x, 540 + 50 - 8);
    PressMouse(0);
    world.Frame();
    ReleaseMouse(0);
    world.Frame();
  };
  // The text's left edge is at 960 - 200, so this click lands 10 inside, on the link. The next one
  // lands 10 outside: the underline goes away and no second address is opened.
  clickAt(960 - 200 + 10);
  EXPECT_EQ(text->Content(), "<u>" + link + "</u> and more");
  clickAt(960 - 200 - 10);
  EXPECT_EQ(text->Content(), link + " and more");
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.org/a"));
}

TEST(NoticePopup, GivesTheBackActionBackUnlessAnotherHasIt) {
  WidgetWorld world;
  auto notice = world.Make<NoticePopup>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Detail = Ui::Label(object, "Detail");
  });
  notice->Show(false);
  EXPECT_FALSE(IsShown(notice->Detail));
  world.Menu->Back();
  EXPECT_FALSE(IsShown(notice));
  EXPECT_FALSE(BackOverride::IsTaken());

  notice->Show(true);
  // The hold moves to an action that is not the notice's own, and hiding the notice must not
  // release it.
  BackOverride::Take(world.Menu, [] {});
  notice->Hide();
  EXPECT_TRUE(BackOverride::IsTaken());
}

TEST(LockingNotice, HoldsTheBackActionUntilItsButtonIsClicked) {
  WidgetWorld world;
  auto notice = world.Make<LockingNotice>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Text = Ui::Label(object, "Text");
    made.CloseButton = Ui::AddButton(object, "Close");
  });
  world.Menu->GoHome();
  // With Home behind RoomList, the state after Back tells whether the notice swallowed it.
  world.Menu->GoToState(ScreenState::RoomList, true);
  notice->Show();
  world.Menu->Back();
  EXPECT_EQ(world.Menu->State(), ScreenState::RoomList);
  world.ClickOn(notice->CloseButton);
  world.Menu->Back();
  EXPECT_EQ(world.Menu->State(), ScreenState::Home);
}

TEST(ColoredValueMessage, AsksFirstAndThenColoursTheValue) {
  WidgetWorld world;
  world.SetText("renamed", "{value}, or {value}");
  auto popup = world.Make<ColoredValueMessage>([](auto& made, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>();
    made.InputField = Ui::Add<InputField>(*(made.InputState = Ui::Child(object, "Input")), "Field");
    made.MessageText = Ui::Label(*(made.MessageState = Ui::Child(object, "Message")), "Text");
    made.ConfirmButton = Ui::Add<Button>(object, "Confirm");
    made.MessageKey = {"renamed"};
    made.ValueColour = {New<ColorPalette>(), 1};
    made.ValueColour.Palette->Entries = {{Color::Red, 1, true, true}};
    made.ValueColour.Palette->Rebuild();
  });
  // Before Show is called the popup is asking: its field has the focus and, with nothing entered,
  // it cannot be confirmed.
  EXPECT_TRUE(popup->InputField->IsFocused());
  EXPECT_FALSE(popup->ConfirmButton->Interactable());
  popup->Show("Ann");
  EXPECT_THAT(TextsIn(popup), ElementsAre("<color=#FF0000>Ann</color>, or <color=#FF0000>Ann</color>"));
  EXPECT_FALSE(IsShown(popup->InputState));
}

TEST(AnimatedFocusPanel, WaitsForItsControlAndForgetsItWhenHidden) {
  WidgetWorld world;
  auto panel = world.Make<AnimatedFocusPanel>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.OpenFocus = Ui::Hidden(object, "Open")->AddComponent<Button>();
  });
  // The first pass hides the panel while it still waits for its control, so the control's later
  // appearance must neither open the panel nor select anything. The second pass shows that the
  // abandoned wait does not stop a new one from completing.
  for (bool hidesAgain : {true, false}) {
    // The first pass leaves the control active, so it is switched off again to make the panel
    // wait.
    UiExt::SetActive(panel->OpenFocus, false);
    panel->Show();
    world.Frames(3);
    if (hidesAgain) panel->Hide();
    UiExt::SetActive(panel->OpenFocus, true);
    world.Frame();
    EXPECT_EQ(panel->GetComponent<Animator>()->GetBool(ShownFlag), !hidesAgain);
    EXPECT_EQ(static_cast<bool>(EventSystem::Current()->CurrentSelectedGameObject()), !hidesAgain);
  }
}

TEST(OneShotAnimatorButton, CountsOnlyTheFirstClick) {
  WidgetWorld world;
  auto shot = world.Make<OneShotAnimatorButton>([](auto& made, GameObject& object) {
    made.Animator = object.AddComponent<Animator>();
    made.Button = Ui::AddButton(object, "Button");
  });
  world.ClickOn(shot->Button, 0, 2);
  // A single recorded write means that the repeated click did not reach the animator.
  EXPECT_EQ(shot->Animator->Writes().size(), 1u);
}

}  // namespace
