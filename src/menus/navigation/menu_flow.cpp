/*
 * Moves the player through the menu by keys, opens the dialogs of its panels and signs the player
 * out. The key handlers look at the input once per frame and share helpers that tell whether a
 * text field, a key binding row or a tutorial has a claim on the key. The dialogs of both systems
 * open through ShowDialog, which hands over the animators of the first background; those of later
 * backgrounds are merged into that one for this purpose. Signing out changes the saved preferences
 * and then signals the session.
 */
#include "menus/navigation/menu_flow.h"

#include <algorithm>

#include "account/login/sign_in.h"
#include "battle/input/key_binding_screen.h"
#include "framework/system.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/navigation/screen_stack.h"
#include "model/session.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/input.h"
#include "platform/machine/locale.h"
#include "platform/machine/preferences.h"
#include "platform/ui/event_system.h"
#include "platform/ui/input_field.h"
#include "platform/ui/pointer_reach.h"
#include "platform/ui/rect_transform.h"
#include "services/application/app_platform.h"
#include "services/application/input_names.h"
#include "ui/lists/virtual_list.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/pointer_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/text_input/text_focus.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

Ref<DialogPopup> DialogOpener::GetDialog() const { return Dialog ? Dialog : GetComponent<DialogPopup>(); }

namespace {

constexpr std::string_view DefaultRegion = "US";

void ShowDialog(const DialogOpener& opener, const PopupBackgrounds& backgrounds) {
  opener.GetDialog()->Show(AnimatorsOf(backgrounds));
}

/// Handles the keys and buttons that navigate through the menu.
class ScreenHotkeySystem : public EntityLookup {
 public:
  struct MenuNode : Node {
    Has<ScreenStateManager> Manager;
  };
  using NavigatorNode = NodeWith<ScreenHistoryComponent>;
  using UserNode = NodeWith<CurrentUserComponent>;
  using BlockingNode = NodeWith<PopupOpenMarker>;
  struct OpenerNode : Node {
    Has<MenuDialogOpener> Opener;
  };

  ScreenHotkeySystem() {
    On<&ScreenHotkeySystem::OnHomeKeyGoHome>();
    On<&ScreenHotkeySystem::OnHomeKeyClearHistory>();
    On<&ScreenHotkeySystem::OnBackKey>();
    On<&ScreenHotkeySystem::OnArrowKey>();
    On<&ScreenHotkeySystem::OnReopen>();
    On<&ScreenHotkeySystem::OnShowDialog>();
    On<&ScreenHotkeySystem::OnAddBackgroundAnimators>();
    On<&ScreenHotkeySystem::OnQuit>();
  }

  /// Closes all windows and opens the home screen. A window that requires an answer stays open, and so does the screen.
  void OnHomeKeyGoHome(FrameEvent&, MenuNode& menu) {
    if (!IsHomeKeyPressed()) return;
    BackOverride::CloseAll();
    // Asked after CloseAll, so it sees just what is left open. Asked before, a window about to
    // close would still count and keep the menu from going home.
    if (!BackOverride::IsTaken() && IEngine::Select<BlockingNode>().empty()) menu.Manager->ClearHistoryAndGoHome();
  }
  /// Clears the history of a navigator. The menu clears its own history when it opens the home screen.
  void OnHomeKeyClearHistory(FrameEvent&, NavigatorNode& navigator) {
    if (IsHomeKeyPressed()) ScheduleEventOfTypeOnNode<HistoryClearedEvent>(navigator);
  }
  void OnBackKey(FrameEvent&, MenuNode& menu, All<NodeList<BlockingNode>> blocking) {
    // Sent before the returns below, so a press of the mouse is reported whether or not the back
    // button is down or taken.
    if (IsPressedOutsidePopups()) ScheduleEventOfTypeOnNode<MenuPointerEvent>(menu);
    if (!InputNames::Button2Down() || (IsKeyTaken() && !IsForWindowOfField())) return;
    // A taken override leads on towards Back even without history or with popups open. Otherwise
    // there must be a history and no open popup: with one screen of history and one popup, nothing
    // happens.
    if (!BackOverride::IsTaken() && (!menu.Manager->HasHistory() || !blocking.empty())) return;
    if (IsGuided()) return;
    menu.Manager->Back();
  }

  /// Without a selected control, an arrow key selects the one nearest to the middle of the screen. Controls of the
  /// bar and the footer come last, because they leave the screen.
  void OnArrowKey(FrameEvent&, MenuNode& menu) {
    const Ref<EventSystem> system = EventSystem::Current();
    if (!system || !system->SendNavigationEvents || system->CurrentSelectedGameObject() || !IsArrowForControls())
      return;
    const auto middleOf = [](const Component& place) {
      const Ref<RectTransform> rect = place.GetComponent<RectTransform>();
      return rect->TransformPoint(rect->Rect().Center());
    };
    auto controls = Object::FindObjectsOfType<Selectable>();
    std::erase_if(controls, [](const Ref<Selectable>& control) {
      return !control->IsInteractable() || control->Navigation().Mode == NavigationMode::None;
    });
    const Ref<RectTransform> root = menu.Manager->GetComponent<RectTransform>();
    const Rect area = root->Rect();
    std::ranges::stable_sort(controls, {}, [&, middle = middleOf(*menu.Manager)](const Ref<Selectable>& control) {
      const Vector3 place = middleOf(*control);
      // Back into the space of the menu's rectangle, in which `area` is given too, so the height
      // can be compared with its edges less the bar and the footer.
      const float height = root->InverseTransformPoint(place).Y;
      const bool isAtEdge =
          height > area.YMax() - MenuScene::BarHeight || height < area.YMin() + MenuScene::FooterHeight;
      // Pairs compare their first part first, and false comes before true. A control at (false,
      // 500) therefore sorts before one in the bar at (true, 10), though it is farther away.
      return std::pair(isAtEdge, Vector3::Distance(place, middle));
    });
    // Reach is tested in sorted order and the search stops at the first hit, so the controls after
    // it are not tested. Without a hit, nothing is selected.
    const auto nearest = std::ranges::find_if(
        controls, [](const Ref<Selectable>& control) { return PointerReach::Includes(*control->GetGameObject()); });
    if (nearest != controls.end()) (*nearest)->Select();
  }

  void OnReopen(LobbyReadyEvent&, UserNode& user, All<MenuNode> menu) {
    // The region is sent just for a user that has none yet. An empty region from the system
    // becomes US, so the event carries a value in either case.
    if (!user.Entity->HasComponentOf<UserRegionComponent>()) {
      UserRegionEvent event;
      event.Region = Locale::Region();
      if (event.Region.empty()) event.Region = DefaultRegion;
      ScheduleEventOnNode(event, user);
    }
    menu->Manager->Reopen();
    ScheduleEventOfTypeOnNode<ScreenReopenedEvent>(*menu);
  }

  void OnShowDialog(ScreenHotkeyShowDialogEvent&, OpenerNode& panel, PopupBackgrounds backgrounds) {
    ShowDialog(*panel.Opener, backgrounds);
  }

  /// Adds the animators of every further background to the first one.
  void OnAddBackgroundAnimators(ComponentAddedEvent&, NodeWith<BackgroundAnimators>& added,
                                PopupBackgrounds backgrounds) {
    // AnimatorsOf reads the first background alone, so the animators of the others have to be in
    // its list to reach a dialog. If the first has 2 and the added one 3, the first ends with 5
    // and the added one keeps its 3.
    BackgroundAnimators& first = *backgrounds[0].Its;
    if (&first == &*added.Its) return;
    const auto more = added.Its->Animators;
    first.Animators.insert(first.Animators.end(), more.begin(), more.end());
  }

  void OnQuit(ScreenHotkeyQuitEvent&, Node&) { AppPlatform::Quit(); }

 private:
  static bool IsPressedOutsidePopups() {
    if (!Input::GetMouseButtonDown(0) && !Input::GetMouseButtonDown(1)) return false;
    auto popup = PointerPopup::Shown();
    return !popup || popup->IsPointerOutside();
  }
  /// Returns whether an arrow key is pressed that scrolls no list. While no control is selected, lists use the arrow
  /// keys of their direction.
  static bool IsArrowForControls() {
    const float across = InputNames::Axis0(), along = InputNames::Axis1();
    // A reachable vertical list claims the key when `along` is not 0. With `across` at -1 and
    // `along` at 0, that list does not count, and the key is free for the controls.
    return (across != 0 || along != 0) &&
           std::ranges::none_of(Object::FindObjectsOfType<VirtualListView>(), [&](const Ref<VirtualListView>& list) {
             return (list->Vertical ? along : across) != 0 && PointerReach::Includes(*list->GetGameObject());
           });
  }
  static bool IsHomeKeyPressed() { return Input::GetKeyDown(KeyCode::Home) && !IsKeyTaken() && !IsGuided(); }
  /// Returns whether a tutorial keeps the player on the current screen.
  static bool IsGuided() {
    const auto overlay = TutorialOverlay::Instance();
    return overlay && overlay->HoldsMenu();
  }
  /// Returns whether the key press closes a window whose input field has the focus but no new text.
  static bool IsForWindowOfField() {
    const auto field = InputField::LeftUntouched();
    const auto window = field ? field->GetComponentInParent<PopupBase>() : nullptr;
    // The window must hold the override itself. If another window holds it, the key press stays
    // with the field.
    return window && BackOverride::IsTakenBy(*window);
  }
  static bool IsKeyTaken() { return TextFocus::IsEditingText() || KeyBindingRow::IsAnyListening(); }
};
INSTALL("MenuScreensInstaller.Install", 500, ScreenHotkeySystem);

class SignOutSystem : public EntityLookup {
 public:
  using DialogNode = NodeWith<SignOutDialog>;
  using SessionNode = NodeWith<SessionComponent>;
  struct OpenerNode : Node {
    Has<SignOutDialogOpener> Opener;
  };
  SignOutSystem() {
    On<&SignOutSystem::OnSignOut>();
    On<&SignOutSystem::OnShowDialog>();
  }
  void OnSignOut(DialogSecondButtonEvent&, DialogNode&, All<SessionNode> session) {
    // Written before the signal is scheduled, so whatever handles it finds the preferences already
    // changed.
    PlayerPrefs::DeleteKey(SignInPreferences::SavedSecret);
    PlayerPrefs::SetInt(SignInPreferences::SteamSuppressed, 1);
    PlayerPrefs::SetInt(SignInPreferences::Remember, 0);
    ScheduleEventOfTypeOnNode<SignedOutSignal>(*session);
  }
  void OnShowDialog(SignOutShowDialogEvent&, OpenerNode& panel, PopupBackgrounds backgrounds,
                    All<Optional<NodeWith<GuestMarker>>> guest) {
    ShowDialog(*panel.Opener, backgrounds);
    // Set at each opening, because the same dialog serves guests and others, and the marker may
    // have changed since the last time.
    panel.Opener->GetDialog()->SetMessage(Localization::Get(guest ? "leaveSignOutAsGuest" : "leaveSignOutQuestion"));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, SignOutSystem);

}  // namespace
}  // namespace game
