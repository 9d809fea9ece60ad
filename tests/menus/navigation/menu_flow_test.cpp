/*
 * Tests how keys, popups and sign-in events move the player between menu screens. The fixture
 * installs the menu screen systems into a test world and offers helpers that build dialogs and
 * open them through a button. Tests simulate a key or click, advance the world, because input and
 * animations take effect over frames, and compare open dialogs with the state of the screen
 * manager. The recurring rule is that one press closes popups before it navigates.
 */
#include "menus/navigation/menu_flow.h"

#include "account/login/sign_in.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/navigation/screen_stack.h"
#include "menus/navigation/store_tabs.h"
#include "model/session.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/machine/locale.h"
#include "platform/machine/preferences.h"
#include "platform/machine/testing.h"
#include "support/menu_world.h"
#include "ui/animation/clips.h"
#include "ui/animation/popup_background.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/dialog_popup.h"
#include "ui/tutorial/tutorial_overlay.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct MenuFlow : testing::Test {
  // Runs a frame after the press so that the button is seen; two calls are therefore two separate
  // presses.
  void PressBack() {
    PressButton("Cancel");
    world.Frame();
  }
  // Builds a dialog with its buttons, message and clips. The caller's build runs last and can rely
  // on all of these parts; afterwards the object is made inactive, so it starts out closed.
  Ref<DialogPopup> AddDialog(const GameObject::Build& build = {}) {
    return world
        .Add("Dialog",
             [&](GameObject& object) {
               object.AddComponent<EntityBehaviour>()->EnableScoped = true;
               object.AddComponent<CanvasGroup>();
               object.AddComponent<Animator>()->Controller = PopupClips(&DialogPopup::FinishHide);
               auto dialog = object.AddComponent<DialogPopup>();
               dialog->FirstButton = object.Child("No")->AddComponent<Button>();
               dialog->SecondButton = object.Child("Yes")->AddComponent<Button>();
               dialog->MessageText = object.Child("Message")->AddComponent<Text>();
               if (build) build(object);
               object.SetActive(false);
             })
        ->GetComponent<DialogPopup>();
  }
  // Opens a dialog the way a menu button does: the trigger in the child sends Event, and Opener on
  // the parent panel holds the dialog to show. Event and Opener have to belong together, or
  // nothing opens.
  template <class Event, class Opener>
  void OpenByButton(const Ref<DialogPopup>& dialog) {
    auto panel = world.Add("Panel", [&](GameObject& object) {
      object.AddComponent<EntityBehaviour>()->EnableScoped = true;
      object.AddComponent<Opener>()->Dialog = dialog;
      object.Child("Button", [](GameObject& button) { button.AddComponent<EntityEventTrigger<Event>>(); });
    });
    // The type of panel depends on the template parameters through the lambda, so the template
    // keyword is required here.
    panel->template GetComponentInChildren<EntityEventTrigger<Event>>()->Send();
  }

  // Must be declared before menu, which is initialised from it.
  test::MenuWorld world{[](IEngineService& engine) { Installers::Run("MenuScreensInstaller.Install", engine); }};
  Ref<ScreenStateManager> menu = world.Menu;
};

}  // namespace

TEST_F(MenuFlow, BackKeyClosesPopupsInTurn) {
  menu->GoHome();
  menu->GoToState(ScreenState::RoomList, true);
  const auto first = AddDialog(), second = AddDialog(), third = AddDialog();
  for (const auto& dialog : {first, second, third}) dialog->Show();
  // Closes the middle dialog out of turn; the back key then has to skip it and go from the third
  // to the first.
  second->Close();
  PressBack();
  EXPECT_TRUE(first->IsOpen && !third->IsOpen);
  PressBack();
  EXPECT_FALSE(first->IsOpen);
  // The press that closed the last popup must not also leave the screen.
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  // Lets the closing animations end, so that the next press is free to navigate.
  world.Run(1);
  PressBack();
  EXPECT_EQ(menu->State(), ScreenState::Home);
}

TEST_F(MenuFlow, BackKeyClosesPopupsBeforeItNavigates) {
  menu->GoHome();
  auto notice = AddDialog();
  notice->Show();
  PressBack();
  EXPECT_FALSE(notice->IsOpen) << "the popup closes although there is no earlier screen";
  menu->GoToState(ScreenState::RoomList, true);
  auto dialog = AddDialog();
  OpenByButton<ScreenHotkeyShowDialogEvent, MenuDialogOpener>(dialog);
  EXPECT_TRUE(dialog->IsOpen);
  PressBack();
  EXPECT_FALSE(dialog->IsOpen);
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  world.Run(1);

  dialog->Show();
  BackOverride::Leave(*dialog);  // the dialog requires an answer
  // The press is used up: the dialog stays and the screen behind it does not change either.
  PressBack();
  EXPECT_TRUE(dialog->IsOpen);
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  dialog->Close();

  auto overlay = GameObject::Create("Tutorial")->AddComponent<TutorialOverlay>();
  // The overlay alone holds back navigation here, since the dialog has just been closed.
  overlay->BackAllowed = false;
  PressBack();
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  overlay->BackAllowed = true;
  PressBack();
  EXPECT_EQ(menu->State(), ScreenState::Home);
}

TEST_F(MenuFlow, HomeKeyClearsHistoryUnlessPlayerIsTyping) {
  menu->GoHome();
  menu->GoToState(ScreenState::RoomList, true);
  auto field = world
                   .Add("Field",
                        [](GameObject& object) {
                          object.AddComponent<Image>();
                          auto input = object.AddComponent<InputField>();
                          input->TextComponent = object.Child("Text")->AddComponent<Text>();
                        })
                   ->GetComponent<InputField>();
  // While the field has focus, the Home key belongs to the text and must not change the screen.
  field->ActivateInputField();
  Tap(KeyCode::Home);
  world.Run(0.1f);
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  field->DeactivateInputField();
  Tap(KeyCode::Home);
  world.Run(0.1f);
  EXPECT_EQ(menu->State(), ScreenState::Home);
  EXPECT_FALSE(menu->HasHistory());

  world.Entity("Navigator").AddComponentOf<ScreenHistoryComponent>();
  Tap(KeyCode::Home);
  world.Run(0.1f);
  // Counts over the whole test: the earlier presses sent no such event, as the entity with
  // ScreenHistoryComponent did not exist yet.
  EXPECT_EQ(world.Count("HistoryClearedEvent"), 1);
  menu->GoToState(ScreenState::RoomList, true);
  EXPECT_TRUE(menu->HasHistory()) << "the home screen is the earlier screen";
}

// With nothing selected, the first press picks the control nearest the centre that is not covered,
// whatever the arrow's direction: Near is 300 away and Far 400. The second press moves up from
// there to Far.
TEST_F(MenuFlow, AnArrowKeySelectsAControlWhileNoneIsSelected) {
  const auto add = [&](const char* name, Vector2 place, Vector2 size) {
    return world.Add(name, [&](GameObject& object) {
      object.AddComponent<Image>();
      Ui::Place(object, {0.5f, 0.5f}, place, size);
    });
  };
  const auto covered = add("Covered", {0, 0}, {50, 50}), far = add("Far", {0, 400}, {50, 50}),
             near = add("Near", {0, -300}, {50, 50});
  for (const auto& control : {covered, far, near}) control->AddComponent<Button>();
  // Added last, so it lies on top; its 200 by 200 area hides all of Covered, which must never be
  // selected.
  add("Window", {0, 0}, {200, 200});
  world.Frame();
  const auto selected = [] { return EventSystem::Current()->CurrentSelectedGameObject(); };
  for (const Ref<GameObject>& expected : {near, far}) {
    Tap(KeyCode::UpArrow);
    world.Run(0.1f);
    EXPECT_EQ(selected()->Name(), expected->Name());
  }
}

TEST_F(MenuFlow, OneKeyPressClosesAWindowWithAnUntouchedField) {
  Ref<InputField> field;
  const auto dialog = AddDialog([&](GameObject& object) {
    object.Child("Field", [&](GameObject& line) {
      line.AddComponent<Image>();
      field = line.AddComponent<InputField>();
      field->TextComponent = line.Child("Text")->AddComponent<Text>();
    });
  });
  dialog->Show();
  // With text typed, Escape only ends the editing and the window stays open; with none, the same
  // single press closes the window. The order matters, because the second case closes it.
  for (const char* typed : {"x", ""}) {
    world.Run(0.3f);
    field->ActivateInputField();
    platform::Type(typed);
    world.Frame();
    Tap(KeyCode::Escape);
    world.Frame();
    EXPECT_EQ(dialog->IsOpen, typed[0] != 0);
  }
}

TEST_F(MenuFlow, HomeKeyClosesWindowsThatNeedNoAnswer) {
  menu->GoHome();
  menu->GoToState(ScreenState::RoomList, true);
  const auto first = AddDialog(), second = AddDialog();
  for (const auto& dialog : {first, second}) dialog->Show();
  BackOverride::Leave(*first);  // the dialog requires an answer
  Tap(KeyCode::Home);
  world.Run(0.1f);
  // The dialog that needs an answer stays and also keeps the screen from changing, although the
  // other one closes.
  EXPECT_TRUE(first->IsOpen && !second->IsOpen);
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  first->Close();
  second->Show();
  // With no such dialog left, a single press both closes the window and goes home.
  Tap(KeyCode::Home);
  world.Run(0.1f);
  EXPECT_FALSE(second->IsOpen);
  EXPECT_EQ(menu->State(), ScreenState::Home);
}

TEST_F(MenuFlow, DialogClosedBeforeFadeInIsHiddenAtOnce) {
  auto dialog = AddDialog();
  dialog->Show();
  // Closed in the same frame it was shown, before any fade could start; it must not remain as an
  // active object.
  dialog->Close();
  world.Run(0.1f);
  EXPECT_FALSE(dialog->GetGameObject()->ActiveSelf());
}

TEST_F(MenuFlow, BackgroundsOfAllScreensPauseTogether) {
  std::vector<Ref<Animator>> screens;
  for (const char* name : {"First", "Second"}) {
    world.Add(name, [&](GameObject& object) {
      object.AddComponent<EntityBehaviour>()->EnableScoped = true;
      screens.push_back(object.AddComponent<Animator>());
      // Each background starts out moving, so a flag that is false at the end was cleared by the
      // dialog.
      screens.back()->SetBool(PopupBackground::Flag, true);
      object.AddComponent<BackgroundAnimators>()->Animators = {screens.back()};
    });
  }
  // The opening panel belongs to neither screen, so the pause has to reach them from outside.
  OpenByButton<ScreenHotkeyShowDialogEvent, MenuDialogOpener>(AddDialog());
  for (auto& screen : screens) EXPECT_FALSE(screen->GetBool(PopupBackground::Flag));
}

TEST_F(MenuFlow, LobbyOpensMenuAndSendsRegion) {
  IEntity& user = world.Entity("User");
  user.AddComponentOf<CurrentUserComponent>();
  user.AddComponentOf<NameTextComponent>();
  // The region is the part between the underscore and the dot, here "AT"; the plain "C" locale has
  // none and gives an empty text.
  setenv("LC_ALL", "de_AT.UTF-8", 1);
  EXPECT_EQ(Locale::Region(), "AT");
  setenv("LC_ALL", "C", 1);
  EXPECT_EQ(Locale::Region(), "");
  world.Engine().ScheduleEventOfType<LobbyReadyEvent>(user);
  EXPECT_THAT(world.Screens, ElementsAre(0));
  EXPECT_EQ(world.Count("ScreenReopenedEvent"), 1);
  EXPECT_EQ(world.Count("UserRegionEvent"), 1);
  // Once the user has a region component, entering the lobby again sends no second region event.
  user.AddComponentOf<UserRegionComponent>();
  world.Engine().ScheduleEventOfType<LobbyReadyEvent>(user);
  EXPECT_EQ(world.Count("UserRegionEvent"), 1);
}

TEST_F(MenuFlow, SignOutDeletesSavedPassword) {
  world.Entity("Session").AddComponentOf<SessionComponent>();
  PlayerPrefs::SetString(SignInPreferences::SavedLogin, "ann");
  PlayerPrefs::SetString(SignInPreferences::SavedSecret, "secret");
  auto dialog = AddDialog([](GameObject& object) { object.AddComponent<SignOutDialog>(); });
  OpenByButton<SignOutShowDialogEvent, SignOutDialogOpener>(dialog);
  world.Frame();
  // The second button is "Yes" in AddDialog, the one that confirms.
  dialog->SecondButton->OnClick.Invoke();
  EXPECT_EQ(world.Count("SignedOutSignal"), 1);
  EXPECT_EQ(PlayerPrefs::GetString(SignInPreferences::SavedSecret), "");
  // Only the password is forgotten; the login name stays for the next sign-in.
  EXPECT_EQ(PlayerPrefs::GetString(SignInPreferences::SavedLogin), "ann");
  EXPECT_EQ(PlayerPrefs::GetInt(SignInPreferences::SteamSuppressed), 1);
}

TEST_F(MenuFlow, TabCanBeSelectedBeforePanelExists) {
  // The choice is kept until a panel exists: no screen is reported now, and page 3 is the one
  // shown when the panel starts.
  MenuTabsPanel::SelectTab(3);
  EXPECT_THAT(world.Screens, IsEmpty());
  std::vector<Ref<AnimatedPanel>> pages;
  auto tabs = world.Add("Tabs", [&](GameObject& object) {
    object.AddComponent<MenuTabsPanel>();
    for (int i = 0; i < 8; ++i) {
      object.Child("Page", [&](GameObject& page) {
        page.AddComponent<CanvasGroup>();
        page.AddComponent<Animator>();
        pages.push_back(page.AddComponent<AnimatedPanel>());
      });
    }
  });
  world.Frame();
  EXPECT_THAT(world.Screens, ElementsAre(16));
  for (auto& page : pages) EXPECT_EQ(page->GetGameObject()->ActiveSelf(), page == pages[3]);
  for (int tab : {0, 1, 2, 4, 5, 6, 7}) MenuTabsPanel::SelectTab(tab);
  // One screen number per selection, after the 16 from the start; tabs 0 and 7 both report 14.
  EXPECT_THAT(world.Screens, ElementsAre(16, 14, 29, 15, 17, 31, 32, 14));
  // The eight pages have indices 0 to 7. The failed call must not report a screen.
  EXPECT_THROW(MenuTabsPanel::SelectTab(8), IndexError);
  EXPECT_EQ(world.Screens.size(), 8u);
  MenuTabsPanel::SelectTab(4);
  // The selection of tab 4 made the ninth report, and reopening the panel makes the tenth.
  for (bool isOpen : {false, true}) tabs->SetActive(isOpen);
  EXPECT_EQ(world.Screens.size(), 10u) << "the same page appears again";
}
