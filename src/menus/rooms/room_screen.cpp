#include "account/notices/request_events.h"
#include "framework/system.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/navigation/leave_hook.h"
#include "menus/navigation/screen_stack.h"
#include "menus/players/friend_popup.h"
#include "menus/players/player_picker.h"
#include "menus/rooms/invite_list.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/rooms/roster_panel.h"
#include "model/rooms/battle_room_settings.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/number_labels.h"

namespace game {
namespace {

/// Shows the list of rooms or, while the player is in a room, the room's roster.
class RoomScreen : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Rooms, Roster;
  FIELDS(Behaviour, Rooms, Roster)

  void Show(bool isInRoom) {
    Rooms->SetActive(!isInRoom);
    Roster->SetActive(isInRoom);
  }
};

class BareRosterPage : public Behaviour {};  // an empty page, so that the whole roster is visible

/// Makes the back key close this page first, instead of leaving the screen.
class PageOverRoster : public Behaviour {
 public:
  Ref<Button> Back;
  FIELDS(Behaviour, Back)

  void Close() {
    BackOverride::Leave(*this);
    Back->OnClick.Invoke();
  }
  void OnEnable() override { BackOverride::Take(this, &PageOverRoster::Close); }
  void OnDisable() override { BackOverride::Leave(*this); }
};
constexpr std::string_view InviteLink = "page:invite";

struct RoomLeftEvent : EcsEvent {};

class RoomScreenSystem : public EntityLookup {
 public:
  using RoomNode = NodeWith<RoomSettingsComponent>;
  using ScreenNode = NodeWith<RoomScreen>;
  using TheManager = All<NodeWith<ScreenStateManager>>;

  static constexpr float LongestAnswer = 30;  // seconds; a room that opens later does not answer the request

  RoomScreenSystem() {
    On<&RoomScreenSystem::NoteForm>();
    On<&RoomScreenSystem::NoteRequest>();
    On<&RoomScreenSystem::NoteAnswer>();
    On<&RoomScreenSystem::ForgetRequest>();
    On<&RoomScreenSystem::Open>();
    On<&RoomScreenSystem::Enter>();
    On<&RoomScreenSystem::Leave>();
    On<&RoomScreenSystem::ShowList>();
    On<&RoomScreenSystem::OpenFirstPage>();
    On<&RoomScreenSystem::ResolvePage>();
  }

  void NoteRequest(AnyOf<RoomCodeEnteredEvent, TimedEntryChoiceEvent, EntryActionRequest>, Node&, TheManager menu) {
    Note(menu->Its->State());
  }
  /// Notes the screen of the form instead of the visible screen, because the form is sent after a pause.
  void NoteForm(BattleRoomRequestEvent&, Node&) { Note(ScreenState::RoomForm); }
  /// An accepted invitation opens the room from any screen.
  void NoteAnswer(RequestAnswerEvent& answer, Node&) {
    if (answer.Accepted) requestScreen.reset();
  }
  void ForgetRequest(AnyOf<RoomRefusedEvent, RoomUnknownEvent>, Node&) { requestScreen.reset(); }

  void Open(ComponentAddedEvent&, ScreenNode& screen, All<Optional<RoomNode>> room) {
    screen.Its->Show(static_cast<bool>(room));
  }

  /// Shows the new room, unless the player has left the screen where it was requested. New rules of a known room are
  /// only shown where they were requested.
  void Enter(ComponentAddedEvent&, RoomNode& room, TheManager menu, All<Optional<ScreenNode>> screen) {
    const ScreenState shown = menu->Its->State();
    const auto requested = std::exchange(requestScreen, std::nullopt);
    const bool isAnswer = requested && Time::UnscaledTime() < requestTime + LongestAnswer;
    const bool isKnown = std::exchange(left, 0) == room.Entity->Id();
    if (isAnswer ? !screen && requested != shown : isKnown) return;
    BackOverride::CloseAll();  // a window may be open when an invitation is accepted
    screen ? screen->Its->Show(true) : menu->Its->GoToState(ScreenState::RoomList, false);
  }

  /// Waits for the next frame, because the room gets its new rules at once when the owner changes them.
  void Leave(ComponentRemovedEvent&, RoomNode& room, TheManager menu) {
    left = room.Entity->Id();
    NewEventOfType<RoomLeftEvent>().AttachNode(*menu).ScheduleDelayed(0);
  }
  void ShowList(RoomLeftEvent&, Node&, All<Optional<RoomNode>> room, All<Optional<ScreenNode>> screen) {
    left = 0;
    if (!room && screen) screen->Its->Show(false);
  }

  void OpenFirstPage(ComponentAddedEvent&, NodeWith<ScreenHistoryComponent>& navigator) {
    TypedEntityRefHolder request(ClassOf<BareRosterPage>(), 0);
    ScheduleEventOnNode(request, navigator);
  }

  void ResolvePage(TextLinkEvent& link, Node&) {
    if (link.Text == InviteLink) link.ScreenType = &ClassOf<InviteList>();
  }

 private:
  void Note(ScreenState screen) {
    requestScreen = screen;
    requestTime = Time::UnscaledTime();
  }

  EntityId left = 0;                         // room that was left in this frame
  std::optional<ScreenState> requestScreen;  // where the player has asked for a room
  float requestTime = 0;
};
INSTALL("MenuScreensInstaller.Install", 500, RoomScreenSystem);

void BuildRoomScreen(MenuScene& scene) {
  GameObject& object = scene.Screen(ScreenState::RoomList);
  UiSurface::Page(object);
  auto screen = object.AddComponent<RoomScreen>();
  screen->Rooms = Ui::Hidden(object, "Rooms", [](GameObject& rooms) {
    TimedEntriesPanel::Build(rooms);
    Ui::OwnEntity(rooms);
  });
  screen->Roster = Ui::Hidden(object, "Roster", &RosterPanel::Build);
}
MENU_PART(400, BuildRoomScreen);

void AddRosterPages(MenuScene& scene) {
  const auto roster = scene.Screen(ScreenState::RoomList).GetComponentInChildren<RosterPanel>(true);
  GameObject& navigator = Ui::Area(*roster->GetGameObject(), "Popups", {0.3f, 0.2f}, {0.7f, 0.9f});
  GameObject& pages = *ScreenStackTree::BuildNavigator(navigator);
  ScreenStackTree::AddPage(pages, "Bare")->AddComponent<BareRosterPage>();

  GameObject& invite = *ScreenStackTree::AddPage(pages, "Invite");
  UiSurface::Window(invite);
  UiSurface::Frame(invite, UiSurface::QuietText);
  InviteList::Build(invite);
  const InviteAreas areas;
  const Ref<Text> title = Ui::Heading(invite, "Title", "room.inviteFriends");
  areas.Title.Place(*title->GetGameObject());
  const Ref<Text> count = Ui::Label(invite, "Count");
  count->SetAlignment(TextAnchor::MiddleRight);
  count->SetColor(UiSurface::QuietText);
  areas.Title.Place(*count->GetGameObject());
  const auto number = invite.GetComponent<InviteList>()->CountLabel =
      count->GetGameObject()->AddComponent<NumberLabel>();
  number->Text = count;
  const Ref<Button> search = EntityEvents::AddButton<PlayerPickerOpenEvent>(invite, "FindFriend", "picker.search");
  areas.Search.Place(*search->GetGameObject());
  search->GetGameObject()->AddComponent<LeaveHook>()->Left.Wire(
      scene.Popups->GetComponentInChildren<PlayerPickerPopup>(true), &PlayerPickerPopup::Close);
  const Ref<Transform> back = navigator.GetTransform()->Find("PageBack");
  back->SetParent(invite.GetTransform(), false);
  invite.AddComponent<PageOverRoster>()->Back = back->GetComponent<Button>();
  for (const auto& side : {roster->FirstList, roster->SecondList})
    ScreenStackTree::MakeLink(*side->AddButton->GetGameObject(), InviteLink);
  ScreenStackTree::MakeLink(*roster->JoinButton->GetGameObject(), InviteLink);
}
MENU_PART(510, AddRosterPages);  // in front of the room's controls

}  // namespace
}  // namespace game
