/*
 * Runs small tutorials in a simulated menu and checks what the player sees, which buttons work and
 * which events go out. A test adds a tutorial with its steps, gives the steps triggers or objects
 * of their own, lets time pass with Run, and acts through clicks. Step ids follow the tutorial's
 * id, so tutorial 10 with two steps has 11 and 12. Told returns what was reported since its
 * previous call, for example "11" at a start, "11 done" at an end and "10 id" after the last step,
 * so the order of the checks matters.
 */
#include "battle/hud/gauges/two_layer_bar.h"
#include "battle/hud/score/count_up.h"
#include "content/pictures/sprite_by_key_image.h"
#include "extras/tutorial/level_gain_view.h"
#include "menus/items/item_info_dialog.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_world.h"
#include "menus/items/snap_item_selector.h"
#include "menus/store/offers/offer_components.h"
#include "model/vehicle/shown_vehicle.h"
#include "tutorial/menu_steps.h"
#include "tutorial/tutorial_queries.h"
#include "tutorial/tutorial_world.h"
#include "ui/layout/sideways_slide.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/view_queries.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"

using namespace game;

namespace {

using namespace test;

// The two buttons stand for the rest of the menu. Tests read from `store->Interactable()` whether
// a tutorial has locked it.
class Tutorials : public WithTutorials<ItemTest> {
 protected:
  // The listener keeps the name as a pointer, so the text must outlive the button. The calls here
  // pass literals.
  Ref<Button> AddButton(const char* name, float x) {
    Ref<Button> button = Ui::AddButton(*Canvas, name);
    Ui::Place(*button->GetGameObject(), {0, 1}, {x, -100}, {100, 40});
    button->OnClick.AddListener([this, name] { clicked.emplace_back(name); });
    return button;
  }

  // The object starts hidden, so IsActive tells a test whether the step has opened its question.
  Ref<AnswerStep> AddQuestion(int stepId) {
    return AddCustom<AnswerStep>(stepId, 0, [](AnswerStep& made) {
      made.GetGameObject()->SetActive(false);
      Ui::OwnEntity(*made.GetGameObject());
    });
  }

  std::vector<std::string> clicked;
  const Ref<Button> play = AddButton("Play", 100), store = AddButton("Store", 300);
};

TEST_F(Tutorials, StepsRunInOrderAndAllowOnlyTheirOwnButton) {
  // This button is off before the tutorial starts. It must still be off at the end, so unlocking
  // has to restore the earlier state and not switch on all buttons.
  Ref<Button> off = AddButton("Off", 500);
  off->SetInteractable(false);
  IEntity& tutorial = AddTutorial(10, 2);
  // Step 12 gets its trigger before step 11, which shows that the order comes from the tutorial
  // and not from the triggers.
  AddTrigger(12, [&](auto& trigger) {
    trigger.Kind = StepKind::WaitForButton;
    trigger.Button = play;
    trigger.Targets = {play->GetGameObject()};
  });
  AddTrigger(11);
  Run(0.5f);
  EXPECT_EQ(Said(), "Step 11");
  EXPECT_EQ(overlay->StepPanel->PageLabel->Content(), "1 / 2");
  EXPECT_TRUE(TutorialRunningQueryEvent::Ask());
  ClickOn(play);
  Continue();
  EXPECT_EQ(Said(), "Step 12");
  Run(1);
  ClickOn(store);
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12"));

  ClickOn(play);
  EXPECT_THAT(Told(), ElementsAre("12 done", "10 id"));
  EXPECT_TRUE(tutorial.HasComponentOf<TutorialCompletedComponent>());
  EXPECT_FALSE(TutorialRunningQueryEvent::Ask() || TutorialOverlay::IsActive());
  EXPECT_EQ(TutorialCountQuery::Ask(), 1);
  // A highlighted button has a Canvas of its own while its step runs. It must be gone when the
  // step is done.
  EXPECT_FALSE(play->GetComponent<platform::Canvas>() || off->Interactable());
  ClickOn(store);
  // Four clicks were made, but Play during step 11 and Store during step 12 were blocked. One
  // click on each button remains.
  EXPECT_THAT(clicked, ElementsAre("Play", "Store"));
}

TEST_F(Tutorials, FirstClickCompletesTheTextAndALaterOneTheStep) {
  AddTutorial(10, 1);
  // The text is long enough that 0.2 seconds cannot show all of it, so the first click has
  // something left to complete.
  steps[11]->GetComponentOf<TutorialStepComponent>().Text = std::string(500, 'x');
  AddTrigger(11);
  Run(0.2f);
  EXPECT_LT(Said().size(), 500u);
  ClickOn(store);
  EXPECT_EQ(Said(), std::string(500, 'x'));
  ClickOn(store);
  EXPECT_THAT(Told(), ElementsAre("11")) << "clicks in the first second are ignored";
  Run(0.2f);
  ClickOn(store);
  EXPECT_THAT(Told(), ElementsAre("11 done", "10 id"));
}

TEST_F(Tutorials, TutorialsRunOneAtATimeAfterTheirPrerequisites) {
  // Tutorial 20 has to wait for 10. No tutorial 990 exists here, and that prerequisite must not
  // hold 20 back for good.
  AddTutorial(20, 1).AddComponentOf<TutorialPrerequisitesComponent>().Prerequisites = {10, 990};
  AddTutorial(10, 1);
  AddTutorial(30, 1);
  AddTutorial(40, 1).AddComponentOf<TutorialCompletedComponent>();
  // Step 41 belongs to a tutorial that is already completed, and step 19 to none. Both triggers
  // must switch themselves off.
  auto finished = AddTrigger(41), unknown = AddTrigger(19);
  // Step 21 comes first but waits for tutorial 10, so 11 starts. Step 31 has no prerequisite, but
  // waits because another tutorial is running.
  for (int step : {21, 11, 31}) {
    AddTrigger(step);
    Run(0.1f);
  }
  EXPECT_FALSE(IsActive(finished) || IsActive(unknown));
  EXPECT_THAT(Told(), ElementsAre("11"));
  Continue();
  Continue();
  Continue();
  // When tutorial 10 is done, both 20 and 30 may run. The test leaves open which of them is first.
  EXPECT_THAT(Told(),
              testing::UnorderedElementsAre("11 done", "10 id", "21", "21 done", "20 id", "31", "31 done", "30 id"));
}

TEST_F(Tutorials, StepWaitsUntilNothingPreventsIt) {
  AddTutorial(10, 1);
  const Item gun = SellWeapon("Gun");
  Own(gun);
  auto trigger = AddTrigger(11, [&](auto& made) {
    made.ActivationMode = StepActivation::Manual;
    made.GetGameObject()->template AddComponent<StepStateCondition>()->ExpectedValue = Id(gun);
  });
  IEntity& panel = Entity("Panel");
  // Each pair puts an obstacle in place and removes it. The first has nothing to put, because the
  // gun lacks its FlaggedMarker from the start, and removing the obstacle means adding the marker.
  const std::pair<std::function<void()>, std::function<void()>> obstacles[] = {
      {[] {}, [&] { gun->Owned().AddComponentOf<FlaggedMarker>(); }},
      {[&] { user.AddComponentOf<TutorialsDisabledComponent>(); },
       [&] { user.RemoveComponentOf<TutorialsDisabledComponent>(); }},
      {[&] { panel.AddComponent(Add("Panel")->AddComponent<TutorialBlocker>()); },
       [&] { Engine().DeleteEntity(panel); }},
      {[&] { Menu->SetState(ScreenState::EnteringBattle); }, [&] { Menu->SetState(ScreenState::Home); }}};
  // No time passes between a removal and the next obstacle, so the step has no free frame in which
  // it could start. Activate is called again for each obstacle.
  for (auto& [put, remove] : obstacles) {
    put();
    trigger->Activate();
    Run(0.1f);
    EXPECT_THAT(Told(), IsEmpty());
    remove();
  }
  // With the last obstacle gone, the delay alone decides: nothing is reported after 0.9 seconds,
  // and the step has started after 1.1.
  trigger->GetGameObject()->AddComponent<DelayedTutorialTrigger>()->Delay = 1;
  Run(0.9f);
  EXPECT_THAT(Told(), IsEmpty());
  Run(0.2f);
  EXPECT_THAT(Told(), ElementsAre("11"));
}

TEST_F(Tutorials, PlayerCanContinueOrLeaveATutorial) {
  AddTutorial(10, 2);
  AddTrigger(11);
  AddTrigger(12);
  Run(2);
  PressButton("Cancel");
  Run(0.5f);
  // A click on the message must leave the dialog open, or Stay could not be clicked next.
  ClickOn("LeaveDialog/Body/Message");
  ClickOn("LeaveDialog/Body/Stay");
  Run(0.5f);
  EXPECT_EQ(Said(), "Step 11");
  // Staying closes the dialog but returns to a running step, so the menu remains locked.
  EXPECT_FALSE(Shows("LeaveDialog") || store->Interactable());
  EXPECT_EQ(overlay->PanelCanvas->GetComponent<CanvasGroup>()->Alpha, 1);
  Leave();
  // Leaving ends step 12 too, although only step 11 was on the screen, and the tutorial counts as
  // completed.
  EXPECT_THAT(Told(), testing::IsSupersetOf({"11 done", "12", "12 done", "10 id"}));
  EXPECT_FALSE(TutorialRunningQueryEvent::Ask() || overlay->IsShown || Shows("LeaveDialog"));
  ClickOn(store);
  EXPECT_THAT(clicked, ElementsAre("Store"));
}

TEST_F(Tutorials, StepCanUseAPopupThatThePreviousStepOpens) {
  Ref<DialogPopup> question = ItemInfoDialog::Build(*Ui::Child(*Canvas, "Question"));
  // As the first child, the popup cannot owe its clicks to being the last object on the canvas.
  question->GetTransform()->SetSiblingIndex(0);
  play->OnClick.AddListener([=] { question->Show(); });
  AddTutorial(10, 2);
  AddTrigger(11, [&](auto& trigger) { trigger.Kind = StepKind::WaitForButton, trigger.Button = play; });
  AddTrigger(12, [&](auto& trigger) {
    trigger.Kind = StepKind::WaitForButton;
    trigger.Button = question->FirstButton;
    trigger.Targets = {question->GetGameObject()};
  });
  Run(0.5f);
  // This runs the listeners without a click on the screen. The same press opens the question and
  // completes step 11, so step 12 starts while its popup is opening.
  play->OnClick.Invoke();
  Run(1);
  EXPECT_EQ(Said(), "Step 12");
  // The popup is a target of step 12, so the panel has to be fully visible although a popup is
  // open.
  EXPECT_EQ(overlay->PanelCanvas->GetComponent<CanvasGroup>()->Alpha, 1);
  ClickOn(question->FirstButton);
  Run(0.5f);
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done", "10 id"));
}

TEST_F(Tutorials, PopupThatOpensDuringAStepGetsTheClicks) {
  AddTutorial(10, 1);
  AddTrigger(11);
  Run(2);
  Ref<DialogPopup> question = ItemInfoDialog::Build(*Ui::Child(*Canvas, "Question"));
  question->GetTransform()->SetSiblingIndex(0);
  question->Show();
  Run(0.5f);
  ClickOn(question->FirstButton);
  EXPECT_FALSE(question->IsOpen);
  // The click closed the popup and did not count for the step, which still needs its own click to
  // end.
  EXPECT_THAT(Told(), ElementsAre("11"));
  Continue();
  EXPECT_THAT(Told(), ElementsAre("11 done", "10 id"));
}

TEST_F(Tutorials, StepWaitsUntilAnOpenPopupCloses) {
  Ref<DialogPopup> question = ItemInfoDialog::Build(*Ui::Child(*Canvas, "Question"));
  question->GetTransform()->SetSiblingIndex(0);
  question->Show();
  AddTutorial(10, 1);
  AddTrigger(11);
  Run(2);
  // Here the popup was open before the step. The overlay pauses, and closing the popup resumes it
  // without a new trigger.
  EXPECT_TRUE(overlay->IsPaused);
  ClickOn(question->FirstButton);
  Run(0.5f);
  EXPECT_FALSE(question->IsOpen || overlay->IsPaused);
  Continue();
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "10 id"));
}

TEST_F(Tutorials, MenuIsUnlockedWhenAMessageEndsAtOnce) {
  AddTutorial(10, 2);
  // The highlight ends by itself, so the message of step 12 is open after 1.5 seconds without a
  // click.
  AddCustom<TimedHighlightStep>(11)->Target = play;
  AddCustom<MessageStep>(12);
  Run(1.5f);
  EXPECT_TRUE(Said().empty()) << "the message replaces the panel";
  EXPECT_FALSE(play->GetComponent<platform::Canvas>());
  ClickOn("Message/Close");
  Run(0.5f);

  AddTutorial(20, 1);
  // The completion lies under a hidden parent, which makes the message end at once. The overlay
  // must still disappear and unlock the menu.
  auto hidden = Ui::Hidden(*Canvas, "Hidden");
  auto completion = Ui::Add<StepCompletion>(*hidden, "Completion");
  auto step = Ui::Add<MessageStep>(*Canvas, "Step");
  AddTrigger(21, [&](auto& trigger) {
    trigger.Kind = StepKind::Custom, trigger.CustomStep = step, trigger.Completion = completion;
  });
  Run(0.5f);
  EXPECT_FALSE(overlay->IsShown);
  EXPECT_TRUE(store->Interactable());
}

TEST_F(Tutorials, MenuReturnsAfterAViewOfTheScene) {
  auto slider = GameObject::Create("Slider")->AddComponent<CursorVisibility>();
  Ref<GameObject> hull = GameObject::Create("Hull");
  hull->Tag = ModelTags::Hull;
  AddTutorial(10, 2);
  // Two such steps follow each other, so the second starts with the slider at 3 and the menu at
  // alpha 0. Leaving must bring back 0 and 1, the values from before the first step.
  for (int id : {11, 12}) {
    steps[id]->AddComponentOf<StepTagsComponent>().MarksHull = true;
    AddTrigger(id, [](auto& trigger) { trigger.Kind = StepKind::SceneView, trigger.ViewValue = 3; });
  }
  Run(0.9f);
  Continue();
  EXPECT_EQ(Said(), "Step 12");
  EXPECT_EQ(slider->X, 3);
  EXPECT_EQ(Canvas->GetComponent<CanvasGroup>()->Alpha, 0);
  // Both steps mark the hull, but one mark at a time may hang on it.
  EXPECT_EQ(hull->GetTransform()->ChildCount(), 1);
  Leave();
  EXPECT_EQ(slider->X, 0);
  EXPECT_EQ(Canvas->GetComponent<CanvasGroup>()->Alpha, 1);
  EXPECT_EQ(hull->GetTransform()->ChildCount() + slider->GetTransform()->ChildCount(), 0);
}

TEST_F(Tutorials, AMessageHasASecondPageWhileTheStoreHasAnOffer) {
  AddTutorial(10, 2);
  AddCustom<MessageStep>(11);
  AddCustom<MessageStep>(12);
  Run(1);
  EXPECT_THAT(ShownTexts(overlay->MessagePanel),
              ElementsAre("Well done! The garage is yours now.", "What do I do now?", "Close"));
  // The offer appears while the first message is open. That message can still be closed as before,
  // and the next one has the button More, which leads to the page with Confirm.
  Entity("Offer").AddComponentOf<SpecialOfferMarker>();
  ClickOn("Message/Close");
  Run(0.5f);
  ClickOn("Message/More");
  ClickOn("Message/Confirm");
  Run(0.5f);
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done", "10 id"));
  // Step 11 ended with Close and step 12 with Confirm, so there is one event of each kind.
  EXPECT_EQ(Count("MessageClosedEvent"), 1);
  EXPECT_EQ(Count("MessageConfirmedEvent"), 1);
  EXPECT_TRUE(store->Interactable());
}

TEST_F(Tutorials, StepsWithoutATaskForThePlayerEndByThemselves) {
  const Item owned = SellHull("Owned"), missing = SellHull("Missing");
  Own(owned);
  AddTutorial(10, 4);
  AddCustom<InstantStep>(11);
  AddCustom<NoticeStep>(12, Id(owned));
  AddCustom<ConditionalHighlightStep>(13, Id(owned))->Target = play;
  // Another user owns this hull, so it still counts as not owned by the player, and step 14 has
  // something to highlight.
  Own(missing, {}, &Entity("Stranger"));
  AddCustom<ConditionalHighlightStep>(14, Id(missing))->Target = store;
  Run(0.5f);
  // Step 13 is done at once because the player owns its item. Step 14 is still running, and ends
  // by itself during the next second.
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done", "13", "13 done", "14"));
  EXPECT_THAT(Requests(), testing::Contains("TutorialItemNoticeEvent, own Owned").Times(1));
  EXPECT_TRUE(store->GetComponent<platform::Canvas>());
  Run(1);
  EXPECT_THAT(Told(), ElementsAre("14 done", "10 id"));
  EXPECT_TRUE(!overlay->IsShown && store->Interactable());
}

/// Answers the questions that steps send to all systems.
struct PromptGiver : game::IEventListener {
  // Questions stay unanswered while this is null.
  Ref<StepPrompt> Prompt;
  void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
    if (auto* question = dynamic_cast<MenuPairMessage*>(&event); question && Prompt) question->Object = Prompt;
  }
};
PromptGiver giver;  // global, because the engine may send events until it is destroyed

TEST_F(Tutorials, StepWaitsForThePromptThatAnswersItsQuestion) {
  Injected<IEngineService>()->AddEventListener(giver);
  AddTutorial(10, 3);
  AddCustom<QueryStep>(11);
  AddCustom<HookedStep>(12);  // gets no answer
  Run(0.5f);
  // Step 12 ends by itself when nobody answers its question, so a tutorial cannot get stuck there.
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 done"));
  auto prompt = Ui::Add<StepPrompt>(*Canvas, "Prompt");
  prompt->Text = Ui::Label(*prompt->GetGameObject(), "Text");
  giver.Prompt = prompt;
  AddCustom<HookedStep>(13);
  Run(0.5f);
  EXPECT_EQ(prompt->Text->Content(), "Step 13");
  EXPECT_THAT(Told(), ElementsAre("13"));
  // With a prompt, the step lasts until Finish is called, and time alone does not end it.
  prompt->Finish();
  EXPECT_THAT(Told(), ElementsAre("13 done", "10 id"));
  // The listener outlives this test, so it must not keep a prompt from a canvas that is gone.
  giver.Prompt = nullptr;
}

TEST_F(Tutorials, StepMovesASelectorToItsItem) {
  const ItemList hulls{SellHull("Light"), SellHull("Heavy")};
  auto selector = Make([](GameObject& object) { return SnapItemSelector::Build(object, ItemTilePrefab()); });
  selector->SetItems(hulls);
  // The selection starts on the other hull, so the check below can only pass if the step moves it.
  selector->SelectEntity(hulls[0], true);
  Run(0.1f);
  AddTutorial(10, 1);
  AddCustom<CarouselSelectStep>(11, Id(hulls[1]))->Selector = selector;
  Run(1);
  EXPECT_EQ(selector->SelectedView()->Item, hulls[1]);
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "10 id"));
  EXPECT_TRUE(store->Interactable());
}

TEST_F(Tutorials, StepIgnoresTheServersAnswerToAnotherStep) {
  AddTutorial(10, 2);
  auto step = AddQuestion(11);
  // With this flag the matching answer ends the step. Without it, the answer brings up the panel,
  // as the next test shows.
  step->CompleteOnAnswer = true;
  Run(0.5f);
  TutorialAnswerEvent answer;
  answer.StepId = 12;
  user.ScheduleEvent(answer);
  // The answer names step 12, so step 11 goes on. The entry "11 id" comes from the question and
  // not from an answer.
  EXPECT_THAT(Told(), ElementsAre("11", "11 id"));
  EXPECT_FALSE(store->Interactable());
  answer.StepId = 11;
  user.ScheduleEvent(answer);
  EXPECT_THAT(Told(), ElementsAre("11 done"));
  // Step 12 has no trigger here, so the menu is free although the tutorial is not completed.
  EXPECT_TRUE(store->Interactable() && !IsActive(step));
}

TEST_F(Tutorials, QuestionAfterAHighlightKeepsTheMenuLocked) {
  AddTutorial(10, 2);
  AddCustom<TimedHighlightStep>(11)->Target = play;
  AddQuestion(12);
  Run(2);
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "12", "12 id"));
  // The end of the highlight must not unlock the menu, because the question follows directly.
  EXPECT_FALSE(store->Interactable());
  TutorialAnswerEvent answer;
  answer.StepId = 12;
  user.ScheduleEvent(answer);
  Run(0.5f);
  ASSERT_EQ(Said(), "Step 12");
  Continue();
  EXPECT_THAT(Told(), ElementsAre("12 done", "10 id"));
  EXPECT_TRUE(store->Interactable());
}

TEST_F(Tutorials, LeavingATutorialClosesItsOpenQuestion) {
  AddTutorial(10, 1);
  auto question = AddQuestion(11);
  Run(0.5f);
  // If the question had never opened, the check after Leave would prove nothing.
  ASSERT_TRUE(IsActive(question));
  Leave();
  EXPECT_FALSE(IsActive(question));
  EXPECT_TRUE(store->Interactable());
}

TEST_F(Tutorials, StepWithItsOwnObjectReturnsToThePanel) {
  AddTutorial(10, 1);
  auto step = AddCustom<PanelReturnStep>(11, 0, [](auto& made) { made.GetGameObject()->SetActive(false); });
  Run(0.5f);
  EXPECT_TRUE(IsActive(step));
  // The step gives up its own object and goes on in the common panel. It is still the same step,
  // so "11" is reported once.
  step->ReturnToPanel();
  Run(0.5f);
  ASSERT_EQ(Said(), "Step 11");
  Continue();
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "10 id"));
}

TEST_F(Tutorials, StoreStepLocksTheMenuUntilItsCompletionEnds) {
  AddTutorial(10, 1);
  auto step = Ui::Hidden(*Canvas, "Step")->AddComponent<HomeTabStep>();
  auto completion = Ui::Add<StepCompletion>(*Canvas, "Completion");
  // Finish starts this delay of one second: the menu is still locked after 0.9 seconds and free
  // after 1.1.
  completion->Delay = 1;
  AddTrigger(11, [&](auto& trigger) {
    trigger.Kind = StepKind::Custom, trigger.CustomStep = step, trigger.Completion = completion;
  });
  Run(0.5f);
  EXPECT_TRUE(IsActive(step));
  completion->Finish();
  Run(0.9f);
  EXPECT_FALSE(store->Interactable());
  Run(0.2f);
  EXPECT_TRUE(store->Interactable() && !IsActive(completion));
}

TEST_F(Tutorials, ViewStepUsesItsOwnSettings) {
  auto slider = GameObject::Create("Slider")->AddComponent<CursorVisibility>();
  AddTutorial(10, 1);
  auto step = AddCustom<ViewStep>(11);
  step->ViewValue = 2;
  step->Anchor = Canvas->GetComponent<RectTransform>();
  Run(0.9f);
  // The slider follows the ViewValue of the step itself, and goes back to 0 when the step ends.
  EXPECT_EQ(slider->X, 2);
  EXPECT_FALSE(overlay->Blocker->ActiveSelf());
  Continue();
  EXPECT_EQ(slider->X, 0);
  EXPECT_THAT(Told(), ElementsAre("11", "11 done", "10 id"));
}

TEST_F(Tutorials, ClickStartsAWaitingStepAndAnEarlyEndShowsNoPanel) {
  AddTutorial(10, 1);
  auto completion = Ui::Add<StepCompletion>(*Canvas, "Completion");
  AddTrigger(11, [&](auto& trigger) {
    trigger.ActivationMode = StepActivation::AutomaticOrClick;
    // The test ends long before 20 seconds, so only the click can start the step. The panel would
    // follow 2 seconds later, but the completion ends the step before that.
    trigger.ActivationDelay = 20, trigger.PanelDelay = 2, trigger.Completion = completion;
  });
  Run(0.5f);
  EXPECT_THAT(Told(), IsEmpty());
  ClickOn(play);
  EXPECT_THAT(Told(), ElementsAre("11"));
  completion->OnClick();
  EXPECT_THAT(Told(), ElementsAre("11 done", "10 id"));
  // Three seconds go past the panel's delay, so a panel that was still waiting would show up here.
  Run(3);
  EXPECT_TRUE(Said().empty() && store->Interactable());
}

TEST_F(Tutorials, FrameCoversItsTargetAndTestersCanSkipSteps) {
  AddTutorial(10, 1);
  AddTrigger(11, [&](auto& trigger) { trigger.FrameTarget = store->template GetComponent<RectTransform>(); });
  Run(0.5f);
  const Ref<RectTransform> frame = overlay->Frame->GetComponent<RectTransform>();
  EXPECT_TRUE(overlay->Frame->IsActiveAndEnabled());
  EXPECT_EQ(frame->GetWorldCorners(), store->GetComponent<RectTransform>()->GetWorldCorners());
  // The first pass taps Escape without the argument, and the check at the start of the second pass
  // shows that the tutorial survived it. With the argument, the same key ends the step.
  for (const char* argument : {"", "-skiptutorialsteps"}) {
    EXPECT_TRUE(TutorialOverlay::IsActive());
    ApplicationData().Arguments = {"game", argument};
    Tap(KeyCode::Escape);
    Run(1);
  }
  EXPECT_FALSE(TutorialOverlay::IsActive());

  // The second call has no target and must hide the frame that the first one left on.
  for (const Ref<RectTransform>& target : {store->template GetComponent<RectTransform>(), Ref<RectTransform>()}) {
    overlay->Show(std::make_shared<TutorialStepData>(), false, {}, target);
    EXPECT_EQ(overlay->Frame->IsActiveAndEnabled(), static_cast<bool>(target));
  }
}

TEST_F(Tutorials, LevelViewCountsThroughTheLevelsAndEndsOnce) {
  auto view = Make([](GameObject& object) {
    object.AddComponent<Animator>();
    auto made = object.AddComponent<LevelProgressView>();
    made->Bar = Ui::Add<TwoLayerBar>(object, "Levels");
    made->LevelBar = Ui::Add<LevelProgressBar>(object, "Level");
    made->LevelBar->Bar = Ui::Add<TwoLayerBar>(object, "Points");
    for (auto& bar : {made->Bar, made->LevelBar->Bar}) bar->Build();
    for (auto* label : {&made->LevelLabel, &made->GainLabel, &made->LevelBar->InLevelText, &made->LevelBar->SpanText,
                        &made->LevelBar->GainText})
      *label = Ui::Label(object, "Text");
    return made;
  });
  int ended = 0;
  // The last list holds the points at which each level is reached. 150 points have passed 100,
  // which is level 1, and 350 have passed 300, which is level 3, so the gain is "+2". Three of
  // four levels fill the bar to 0.75.
  view->Show([&] { ++ended; }, 150, 350, {100, 200, 300, 400});
  Run(0.2f);
  EXPECT_EQ(view->LevelLabel->Content(), "1");
  EXPECT_FALSE(IsActive(view->GainLabel));
  Run(3);
  EXPECT_EQ(view->LevelLabel->Content() + view->GainLabel->Content(), "3+2");
  EXPECT_EQ(view->Bar->GainValue, 0.75f);
  EXPECT_EQ(ended, 1);
  // 400 points have already reached the last level. There is nothing to gain, so the view does not
  // stay open.
  view->Show({}, 400, 500, {100, 200, 300, 400});
  EXPECT_FALSE(IsActive(view));
}

TEST_F(Tutorials, BadgeShowsItsRewardWhenItsPanelAppears) {
  const Item reward = SellHull("Hull");
  auto badge = Make([&](GameObject& panel) {
    Ui::OwnEntity(panel);
    // The badge gets neither item nor count itself. It takes both from this owner on its panel,
    // and opens without a call to Show.
    auto owner = panel.AddComponent<TutorialBadgeOwner>();
    owner->ItemId = Id(reward);
    owner->Count = 3;
    return Ui::Add<TutorialBadge>(panel, "Badge", [](TutorialBadge& made) {
      GameObject& object = *made.GetGameObject();
      MakePopup(object);
      made.Icon = Ui::Icon(object, "Icon");
      made.CountLabel = Ui::Label(object, "Count");
    });
  });
  EXPECT_TRUE(badge->IsOpen);
  EXPECT_EQ(badge->Icon->Key, "icon Hull");
  EXPECT_THAT(ShownTexts(badge), ElementsAre("x3"));
}

}  // namespace
