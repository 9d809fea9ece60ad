/*
 * Tests how the menu moves between states and screens, and how popups work with it. The fixture
 * takes the ScreenStateManager of a menu world and attaches a listener that records state codes.
 * Screens opened by key write their callbacks into a step log, which shows the order of opening,
 * leaving and returning. Other tests read the state, the animator, the back button and the screens
 * and events that the world has counted. The Popups fixture adds background animators and a
 * builder for animated popups.
 */
#include "ui/menu/screen_state_manager.h"

#include "framework/scene/entity_behaviour.h"
#include "menus/garage/item_carousel_screen.h"
#include "model/items/item_components.h"
#include "platform/animation/animator.h"
#include "services/config/language_setting.h"
#include "support/menu_world.h"
#include "ui/animation/clips.h"
#include "ui/animation/popup_background.h"
#include "ui/menu/info_line_view.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/tooltips/tooltip.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Keeps the codes in the order of arrival, so that a repeated or missing notification shows up in
// the comparison.
struct Listener : Behaviour, IScreenStateListener {
  std::vector<int> Codes;
  void OnScreenStateChanged(int code) override { Codes.push_back(code); }
};

struct ScreenStates : testing::Test {
  ScreenStates() {
    listener = GameObject::Create("Listener")->AddComponent<Listener>();
    menu->AddListener(listener);
    // The same listener is added a second time on purpose: the tests expect one code for a change,
    // so a double registration must have no effect.
    menu->AddListener(listener);
  }
  // The callbacks outlive this call, so they capture key by value. They write to steps through
  // this, which ties them to the life of the fixture.
  void Open(const std::string& key, bool remember = true) {
    menu->Navigate({.Key = key,
                    .OnOpen = [=, this] { steps.push_back("open " + key); },
                    .OnReturn = [=, this] { steps.push_back("return " + key); },
                    .OnLeave = [=, this] { steps.push_back("leave " + key); },
                    .OnBack = [=, this] { steps.push_back("back " + key); }},
                   remember);
  }
  // Hands over the log and empties it, so each check sees just the steps since the previous call.
  std::vector<std::string> Steps() { return std::exchange(steps, {}); }
  bool HasBackButton() { return menu->BackButton->ActiveSelf(); }

  // The order of these fields matters: menu is initialised from world, and animator from menu.
  test::MenuWorld world;
  Ref<ScreenStateManager> menu = world.Menu;
  Ref<Animator> animator = menu->GetComponent<Animator>();
  Ref<Listener> listener;
  std::vector<std::string> steps;
};

}  // namespace

TEST_F(ScreenStates, ListenersGetEachStateOnce) {
  // The list includes 99 as a value beyond the others. Each of the 16 values reaches the animator
  // and the listener, but just eight entries appear in the list of screens.
  for (int state : {-21, -20, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5, 6, 7, 99}) {
    menu->SetState(static_cast<ScreenState>(state));
    EXPECT_EQ(animator->GetInteger(ScreenStateManager::StateParameter), state);
  }
  EXPECT_THAT(world.Screens, ElementsAre(21, 20, 23, 22, 0, 1, 24, 30));
  EXPECT_THAT(listener->Codes, ElementsAre(-21, -20, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5, 6, 7, 99));
}

TEST_F(ScreenStates, AHiddenMenuAppliesItsStateWhenItIsShown) {
  menu->GetGameObject()->SetActive(false);
  // While the menu object is inactive the new state is stored at once, but the animator keeps -1.
  // Activating the object brings the animator to 4. The screen, logged as 24, appears twice in
  // total.
  menu->SetState(ScreenState::RoomList);
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  EXPECT_EQ(animator->GetInteger(ScreenStateManager::StateParameter), -1);
  menu->GetGameObject()->SetActive(true);
  EXPECT_EQ(animator->GetInteger(ScreenStateManager::StateParameter), 4);
  EXPECT_THAT(world.Screens, ElementsAre(24, 24));
}

// The caller changes both counters itself and then tells the menu. With two overlays open, the
// first release leaves one, so the flag stays on; the second brings the count to 0 and clears it.
TEST_F(ScreenStates, TheOverlayFlagIsClearedByTheLastOverlay) {
  auto open = [&] {
    ++menu->OverlayCountA, ++menu->OverlayCountB;
    menu->SetOverlayShown(true);
  };
  auto close = [&] {
    --menu->OverlayCountA, --menu->OverlayCountB;
    menu->ReleaseOverlay();
    return animator->GetBool(ScreenStateManager::OverlayFlag);
  };
  open();
  open();
  EXPECT_TRUE(close());
  EXPECT_FALSE(close());
  EXPECT_THAT(listener->Codes, ElementsAre(5, 5, -1, -1));
  open();
  // This extra decrement takes the counter from 1 to 0, and close then takes it to -1.
  // ReleaseOverlay must bring it back to 0, or the next overlay would start from a wrong count.
  --menu->OverlayCountA, --menu->OverlayCountB;
  EXPECT_FALSE(close()) << "the overlay was closed twice";
  EXPECT_EQ(menu->OverlayCountA, 0);
}

TEST_F(ScreenStates, CountersUseThePluralFormOfTheNumber) {
  world.SetText("many", "new items");
  world.SetText("one", "new item");
  // The pattern uses {count} twice, so every occurrence has to be replaced and not just the first.
  world.SetText("badge", "{count} {word}, {count}!");
  menu->PluralKeyMany = {"many"};
  menu->PluralKeyOne = {"one"};
  menu->CounterBadgeKey = {"badge"};
  auto badge = world.Add("Badge", [&](GameObject& object) {
    menu->CounterBadge = object.AddComponent<InfoLineView>();
    object.Child("Text", [](GameObject& text) { text.AddComponent<Text>(); });
  });
  // The number 1 takes the "one" text and 12 the "many" text. The second argument changes the
  // height, from -170 to -187, while x has to stay as it was.
  menu->ShowCounterBadge(1, false);
  const auto place = [&] { return badge->GetComponent<RectTransform>()->AnchoredPosition(); };
  const float x = place().X;
  EXPECT_EQ(badge->GetComponentInChildren<Text>()->Content(), "1 new item, 1!");
  EXPECT_EQ(place(), Vector2(x, -170));
  menu->ShowCounterBadge(12, true);
  EXPECT_EQ(badge->GetComponentInChildren<Text>()->Content(), "12 new items, 12!");
  EXPECT_EQ(place(), Vector2(x, -187));

  menu->CounterNotice = world.Add("Notice", [](GameObject& object) {
    object.AddComponent<TooltipSource>()->Key = {"badge"};
    object.SetActive(false);
  });
  // The notice starts hidden and its pattern comes from the key on its TooltipSource. The call
  // must fill in the text as well as show the object.
  menu->ShowCounterNotice(2);
  EXPECT_TRUE(menu->CounterNotice->ActiveSelf());
  EXPECT_EQ(menu->CounterNotice->GetComponent<TooltipSource>()->Text, "2 new items, 2!");
}

TEST_F(ScreenStates, OpeningAKnownScreenShortensTheHistory) {
  Open("A");
  Open("B");
  Open("C");
  EXPECT_THAT(Steps(), ElementsAre("open A", "leave A", "open B", "leave B", "open C"));
  // Opening the current screen again runs its open function without leaving it first.
  Open("C");
  EXPECT_THAT(Steps(), ElementsAre("open C"));
  // A is already in the history, so the history is cut back to it: C is left, B is passed over
  // without a callback, and nothing remains to go back to.
  Open("A");
  EXPECT_THAT(Steps(), ElementsAre("leave C", "open A"));
  EXPECT_FALSE(menu->HasHistory());
}

TEST_F(ScreenStates, BackCallsTheFunctionsOfBothScreensInOrder) {
  Open("A");
  // This screen and B are opened without being remembered, so going back from B skips "forgotten"
  // and lands on A.
  Open("forgotten", false);
  Open("B", false);
  Steps();
  menu->SetState(ScreenState::RoomList);
  menu->RefreshBackButton();
  EXPECT_TRUE(HasBackButton());
  // Back does nothing while the menu is locked, which the empty log shows, but GoBack still goes
  // through.
  menu->Lock();
  menu->Back();
  EXPECT_THAT(Steps(), IsEmpty());
  menu->GoBack();  // as the back button does
  EXPECT_THAT(Steps(), ElementsAre("leave B", "back B", "return A", "open A"));
  EXPECT_FALSE(HasBackButton());
  Open("C");
  EXPECT_FALSE(menu->HasHistory()) << "A is not added to the history";
}

TEST_F(ScreenStates, BackReturnsToACoveredScreenFirst) {
  menu->GoToState(ScreenState::OtherPlayers, true);
  menu->GoToState(ScreenState::RoomForm, true);
  // RoomList is not remembered, yet the RoomForm it covers is. The first Back therefore returns to
  // RoomForm and leaves one entry, and the second reaches OtherPlayers.
  menu->GoToState(ScreenState::RoomList, false);
  menu->Back();
  EXPECT_EQ(menu->State(), ScreenState::RoomForm);
  EXPECT_TRUE(menu->HasHistory());
  menu->Back();
  EXPECT_EQ(menu->State(), ScreenState::OtherPlayers);
}

TEST_F(ScreenStates, BackWithoutAHistoryGoesHome) {
  // The toggle shows the back button although no history exists, so the button does not depend on
  // the history alone. The second toggle leads home, as does Back with an empty history.
  menu->ToggleStateMinus5Entry();
  EXPECT_TRUE(HasBackButton());
  EXPECT_FALSE(menu->HasHistory());
  menu->ToggleStateMinus5Entry();
  EXPECT_EQ(menu->State(), ScreenState::Home);
  menu->ResetHistory();
  menu->Back();
  EXPECT_EQ(menu->State(), ScreenState::Home);
}

TEST_F(ScreenStates, ASecondToggleGoesHome) {
  menu->GoHome();
  menu->GoHomeOrOpenAlternate();
  EXPECT_EQ(menu->State(), ScreenState::VehicleOverview);
  menu->GoHomeOrOpenAlternate();
  EXPECT_EQ(menu->State(), ScreenState::Home);
  EXPECT_EQ(world.Count("HomeScreenShownEvent"), 3);
  // The suppression covers the next call: it changes the screen again, but the count stays at 3.
  menu->SuppressNextHomeEvent();
  menu->GoHomeOrOpenAlternate();
  EXPECT_EQ(world.Count("HomeScreenShownEvent"), 3);
  menu->ToggleStateThreeEntry();
  EXPECT_EQ(menu->State(), ScreenState::Store);
  EXPECT_FALSE(HasBackButton());
  menu->ToggleStateThreeEntry();
  EXPECT_EQ(menu->State(), ScreenState::Home);
}

TEST_F(ScreenStates, BackIsIgnoredWhileABattleIsLoading) {
  menu->GoHome();
  menu->GoToState(ScreenState::RoomList, true);
  // In this state Back must not change anything. Reopen then returns to RoomList, the screen that
  // was open before.
  menu->EnterState7();
  menu->Back();
  EXPECT_EQ(menu->State(), ScreenState::EnteringBattle);
  menu->Reopen();
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
}

TEST_F(ScreenStates, NamedScreensAreShownWhileTheyAreOpen) {
  auto screen = world.Add("Album", [](GameObject& object) {
    object.AddComponent<Animator>();
    object.SetActive(false);
  });
  menu->RegisterNamedScreen("album", screen->GetComponent<Animator>());
  menu->OpenNamedScreen("album", true);
  EXPECT_EQ(menu->State(), ScreenState::NamedScreen);
  EXPECT_TRUE(screen->ActiveSelf());
  EXPECT_TRUE(screen->GetComponent<Animator>()->GetBool(ShownFlag));
  // Names are case-sensitive: "Album" was not registered, so it throws although "album" is known.
  EXPECT_THROW(menu->OpenNamedScreen("Album", true), ArgumentError);
  menu->GoHome();
  EXPECT_FALSE(screen->GetComponent<Animator>()->GetBool(ShownFlag));
}

TEST_F(ScreenStates, ItemsOpenInTheCarousel) {
  // The provider is registered before the carousel is built and used, since services are looked up
  // in one shared registry.
  ServiceRegistry::Instance().Register<ItemModelProvider>(std::make_shared<ItemModelProvider>());
  const auto items = world.Add("Carousel", &BuildItemCarousel)->GetComponent<ItemCarouselScreen>();
  items->DefaultItemA = std::make_shared<ItemViewModel>();
  items->DefaultItemA->SetMarketEntity(world.Entity("Hull").Share());
  menu->GoHome();
  items->OpenItemEntryA();
  EXPECT_THAT(world.Screens, ElementsAre(0, 2));
  // Opening the item leaves an action pending. By the time Back has led home, one
  // ItemSelectedEvent must have been sent.
  EXPECT_TRUE(items->PendingAction);
  menu->Back();
  EXPECT_EQ(world.Count("ItemSelectedEvent"), 1);
  EXPECT_EQ(menu->State(), ScreenState::Home);
}

TEST_F(ScreenStates, GoingHomeWithoutAMenuSendsARequest) {
  menu->ClearHistoryAndGoHome();
  EXPECT_EQ(world.Count("MenuEntityRequest"), 0);
  // The call looks for the manager on the lobby entity. While it is there no request is needed;
  // once it is removed, the same call sends a MenuEntityRequest instead.
  world.Lobby->RemoveComponentOf<ScreenStateManager>();
  menu->ClearHistoryAndGoHome();
  EXPECT_EQ(world.Count("MenuEntityRequest"), 1);
}

namespace {

// Both backgrounds start with their flag on, but the animator of resting is disabled. This lets a
// test tell whether a popup touches a disabled animator when it restores the backgrounds.
struct Popups : ScreenStates {
  Popups() {
    for (auto* background : {&moving, &resting}) {
      *background = world.Add("Screen")->AddComponent<Animator>();
      (*background)->SetBool(PopupBackground::Flag, true);
    }
    resting->SetEnabled(false);
  }
  // The popup is left inactive, so Show has to activate it. The entity is optional because a popup
  // must also work without one; tests that look at markers or popup events ask for it.
  template <class P>
  Ref<P> Make(bool hasEntity) {
    return world
        .Add("Popup",
             [&](GameObject& object) {
               object.AddComponent<CanvasGroup>();
               object.AddComponent<Animator>()->Controller = PopupClips(&P::FinishHide);
               object.AddComponent<P>();
               if (hasEntity) object.AddComponent<EntityBehaviour>()->EnableScoped = true;
               object.SetActive(false);
             })
        ->template GetComponent<P>();
  }
  bool IsMoving(const Ref<Animator>& screen) { return screen->GetBool(PopupBackground::Flag); }
  Ref<Animator> moving, resting;
};

}  // namespace

TEST_F(Popups, TheBackActionClosesADialogBeforeItLeavesTheScreen) {
  menu->GoHome();
  menu->GoToState(ScreenState::RoomList, true);
  auto dialog = Make<DialogPopup>(false);
  auto button = [&] { return world.Add("Button")->AddComponent<Button>(); };
  dialog->FirstButton = button();
  dialog->Show({moving, resting});
  EXPECT_FALSE(IsMoving(moving));
  world.Run(0.5f);
  EXPECT_EQ(dialog->GetComponent<CanvasGroup>()->Alpha, 1);

  // The flag is cleared by hand, so that it would visibly come back on if closing the dialog
  // restored the disabled animator too.
  resting->SetBool(PopupBackground::Flag, false);
  menu->Back();
  EXPECT_TRUE(IsMoving(moving));
  EXPECT_FALSE(IsMoving(resting));
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  // Closing takes time: the dialog object is inactive after its fade-out has run. Only then does
  // the next Back leave the screen.
  world.Run(0.5f);
  EXPECT_FALSE(dialog->GetGameObject()->ActiveSelf());
  menu->Back();
  EXPECT_EQ(menu->State(), ScreenState::Home);
  EXPECT_FALSE(menu->HasHistory());
  EXPECT_FALSE(HasBackButton());
  // The dialog adds no screen and no state code of its own; the entries are home, RoomList and
  // home again.
  EXPECT_THAT(world.Screens, ElementsAre(0, 24, 0));
  EXPECT_THAT(listener->Codes, ElementsAre(-1, 4, -1));
}

TEST_F(Popups, APopupIsMarkedWhileItIsOpen) {
  auto popup = Make<PopupBase>(true);
  popup->Show({moving});
  // The entity is read after Show, because Make leaves the object inactive until then.
  auto entity = popup->GetComponent<EntityBehaviour>()->Entity;
  EXPECT_TRUE(entity->HasComponentOf<PopupOpenMarker>());
  popup->CloseAndNotify();
  EXPECT_EQ(world.Count("PopupClosedEvent"), 1);
  EXPECT_FALSE(entity->HasComponentOf<PopupOpenMarker>());

  // The marker is already gone, but the earlier fade-out is still running. Its end must not hide
  // the popup that has just been reopened.
  popup->Show({moving});  // during the fade-out
  world.Run(1);
  EXPECT_TRUE(popup->GetGameObject()->ActiveSelf());
  EXPECT_TRUE(entity->HasComponentOf<PopupOpenMarker>());
  // The object is switched off directly, without a close call, and the background must still get
  // its flag back.
  popup->GetGameObject()->SetActive(false);
  EXPECT_TRUE(IsMoving(moving)) << "hiding the popup restores the background";
}

TEST_F(Popups, ADialogSendsTheEventOfThePressedButton) {
  auto dialog = Make<DialogPopup>(true);
  dialog->FirstButton = world.Add("No")->AddComponent<Button>();
  dialog->SecondButton = world.Add("Yes")->AddComponent<Button>();
  dialog->TitleText = world.Add("Title")->AddComponent<Text>();
  // An empty title hides the whole title object, and a later text has to show it again.
  dialog->SetTitle("");
  EXPECT_FALSE(dialog->TitleText->GetGameObject()->ActiveSelf());
  dialog->SetTitle("Leave?");
  EXPECT_TRUE(dialog->TitleText->GetGameObject()->ActiveSelf());
  // Without arguments the dialog has no background to hold still, which must be accepted.
  dialog->Show();
  world.Frame();
  // Invoking the button stands for a press. It must close the dialog and send the event of this
  // button alone.
  dialog->SecondButton->OnClick.Invoke();
  EXPECT_FALSE(dialog->IsOpen);
  EXPECT_EQ(world.Count("DialogSecondButtonEvent"), 1);
  EXPECT_EQ(world.Count("DialogFirstButtonEvent"), 0);
}
