/*
 * Runs the controls of the room that the user has entered: the buttons to play, watch, choose a
 * side or leave, the roster's buttons to start and change sides, and the rows with the rules. A
 * choice is sent to the room or to a side; the buttons then stay disabled until the server
 * refuses, the room becomes ready or a timer runs out. A refusal is shown in a label whose text
 * was picked when the choice was sent. The lower part builds these controls into the roster of the
 * room list screen, and the systems find them there through their components.
 */
#include "menus/rooms/room_choice.h"

#include "account/chat/chat_input.h"
#include "framework/system.h"
#include "menus/navigation/deferred_relays.h"
#include "menus/results/team_scores.h"
#include "menus/rooms/member_level_check.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/rooms/roster_panel.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "platform/ui/button.h"
#include "platform/ui/event_system.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/buttons/send_on_click.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/first_click.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/localized_text_view.h"
#include "ui/text_input/text_focus.h"

namespace game {
namespace {

// Clicks on the buttons of a room.
struct ChoicePanelConfirmEvent : EcsEvent {};
struct ChoicePanelConfirmFirstSideEvent : EcsEvent {};
struct ChoicePanelConfirmSecondSideEvent : EcsEvent {};
struct ChoicePanelConfirmWithFlagEvent : EcsEvent {};
struct ChoicePanelForwardEvent : EcsEvent {};
struct ChoiceOverdueEvent : EcsEvent {};
struct RosterStartEvent : EcsEvent {};
struct RosterChangeSideEvent : EcsEvent {};

// The room that the user is in. The systems below extend this node with the components that they
// need.
struct RoomNode : NodeWith<RoomSettingsComponent> {
  Has<RoomGroupComponent> Group;
};

void Enable(const Ref<GameObject>& button, bool isEnabled) {
  UiExt::SetButtonInteractable(*button->GetTransform(), isEnabled);
}

class ChoicePanelSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<ChoicePanel>;
  // A room that still offers a choice. Gaining the permission component opens the panel, and
  // losing it closes the panel.
  struct OpenRoomNode : RoomNode {
    Has<JoinPermissionComponent> Permission;
  };
  struct SideNode : NodeWith<RoomSideMarker> {
    Has<TeamComponent> Side;
  };
  // Matches once a side has the marker for being full, so its added and removed events mean
  // "became full" and "has a place again".
  struct FullSideNode : SideNode {
    Has<SideFullMarker> Full;
  };
  using ThePanel = All<PanelNode>;
  using TheRoom = All<OpenRoomNode>;
  using Sides = All<NodeList<SideNode>>;

  ChoicePanelSystem() {
    On<&ChoicePanelSystem::Show>();
    On<&ChoicePanelSystem::OfferSide>();
    On<&ChoicePanelSystem::CloseSide>();
    On<&ChoicePanelSystem::ReopenSide>();
    On<&ChoicePanelSystem::Close>();
    On<&ChoicePanelSystem::HideAll>();
    On<&ChoicePanelSystem::Confirm>();
    On<&ChoicePanelSystem::ConfirmSide>();
    On<&ChoicePanelSystem::ConfirmWithFlag>();
    On<&ChoicePanelSystem::Forward>();
  }

  // Brings the panel to its full state from any starting point. It runs when the panel or the room
  // appears, whichever comes last, and again after a refusal or an overdue answer, to make the
  // buttons usable once more.
  void Show(AnyOf<When<ComponentAddedEvent, PanelNode>, When<ComponentAddedEvent, OpenRoomNode>,
                  When<RoomChoiceRefusedEvent, OpenRoomNode>, When<ChoiceOverdueEvent, PanelNode>>,
            ThePanel node, TheRoom room, Sides sides) {
    const ChoicePanel& panel = *node->Its;
    // The pending timer would otherwise run this method again later, although the wait is already
    // over.
    EndWait();
    // The previous room may have had another mode, so its buttons must go before the right ones
    // are shown.
    panel.DisableAndHideAll();
    if (!ModeRules::HasSides(room->Its->Settings.Mode)) {
      Enable(panel.ButtonA, IsAllowed(*room));
      // With a single button to play, the arrow keys lead to it in both directions.
      ShowChoices(panel, panel.ButtonA, panel.ButtonA);
    } else {
      // Offers the sides that are known already; a side that arrives later comes through
      // `OfferSide`.
      for (SideNode& side : sides) Offer(panel, side, *room);
      ShowChoices(panel, panel.ButtonB, panel.ButtonC);
    }
    panel.ButtonD->SetActive(true);
    // The button to watch is enabled even if the room does not allow joining; `ConfirmWithFlag`
    // sends the permission along instead.
    Enable(panel.ButtonD, true);
  }

  void OfferSide(ComponentAddedEvent&, SideNode& side, ThePanel panel, TheRoom room) {
    Offer(*panel->Its, side, *room);
  }
  void CloseSide(ComponentAddedEvent&, FullSideNode& side, ThePanel panel) { EnableSide(*panel->Its, side, false); }
  void ReopenSide(ComponentRemovedEvent&, FullSideNode& side, ThePanel panel, TheRoom room) {
    // A place on the side is not enough: the room must also allow joining.
    EnableSide(*panel->Its, side, IsAllowed(*room));
  }

  // `RoomReadyEvent` is accepted for any entered room, even one without the permission component.
  void Close(AnyOf<When<RoomReadyEvent, RoomNode>, When<ComponentRemovedEvent, OpenRoomNode>>, ThePanel panel) {
    EndWait();
    panel->Its->DisableAndHideAll();
  }
  void HideAll(ComponentRemovedEvent&, PanelNode& panel) { panel.Its->DisableAndHideAll(); }

  void Confirm(ChoicePanelConfirmEvent&, PanelNode& panel, TheRoom room) { Choose(panel, RoomJoinEvent(), *room); }
  void ConfirmSide(AnyOf<ChoicePanelConfirmFirstSideEvent, ChoicePanelConfirmSecondSideEvent> click, PanelNode& panel,
                   Sides sides) {
    const int team = click.Is<ChoicePanelConfirmFirstSideEvent>() ? 1 : 2;
    for (SideNode& side : sides) {
      // The choice goes to the side's entity, not to the room. If no side has this team, nothing
      // is sent and the buttons stay enabled.
      if (side.Side->Team == team) Choose(panel, RoomJoinEvent(), side);
    }
  }
  void ConfirmWithFlag(ChoicePanelConfirmWithFlagEvent&, PanelNode& panel, TheRoom room) {
    ChoiceFlagEvent watch;
    watch.Flag = IsAllowed(*room);
    watch.Key = ChoiceFlagEvent::WatchKey;
    Choose(panel, std::move(watch), *room);
  }
  // Needs no permission and starts no wait, so the user can leave while another choice is still
  // unanswered.
  void Forward(ChoicePanelForwardEvent&, PanelNode&, All<RoomNode> room) {
    ScheduleEventOfTypeOnNode<RoomLeaveEvent>(*room);
  }

 private:
  static bool IsAllowed(const OpenRoomNode& room) { return room.Permission->Allowed; }

  static void Offer(const ChoicePanel& panel, const SideNode& side, const OpenRoomNode& room) {
    EnableSide(panel, side, !side.Entity->HasComponentOf<SideFullMarker>() && IsAllowed(room));
  }
  static void EnableSide(const ChoicePanel& panel, const SideNode& side, bool isOn) {
    const int team = side.Side->Team;
    // Other team numbers are skipped here, because `ButtonFor` throws for them.
    if (team == 1 || team == 2) Enable(panel.ButtonFor(team), isOn);
  }

  /// Shows the buttons to play. The arrow keys lead to them from the button to watch.
  static void ShowChoices(const ChoicePanel& panel, const Ref<GameObject>& above, const Ref<GameObject>& below) {
    above->SetActive(true);
    below->SetActive(true);
    const auto events = EventSystem::Current();
    // Moving the selection would take the focus from a text field while the user is typing, for
    // instance in the chat.
    if (events && !TextFocus::IsEditingText()) {
      // Cleared first, so that the next call changes the selection even if `below` was selected
      // already.
      events->SetSelectedGameObject(nullptr);
      events->SetSelectedGameObject(below);
    }
    SetUpDown(*panel.ButtonD->GetComponent<Selectable>(), above->GetComponent<Selectable>(),
              below->GetComponent<Selectable>());
  }
  static void SetUpDown(Selectable& selectable, const Ref<Selectable>& up, const Ref<Selectable>& down) {
    // Works on a copy and writes it back, so that the other navigation values, such as the
    // explicit mode set in `Build`, are kept.
    platform::Navigation navigation = selectable.Navigation();
    navigation.Up = up;
    navigation.Down = down;
    selectable.SetNavigation(navigation);
  }

  // Sends the choice first, then the general notice that a choice was made, both to the same
  // target. After that all buttons are disabled, and a new wait begins whose end leads back to
  // `Show`.
  void Choose(PanelNode& panel, EcsEvent&& choice, const Node& target) {
    ScheduleEventOnNode(choice, target);
    ScheduleEventOfTypeOnNode<RoomChoiceMadeEvent>(target);
    panel.Its->DisableAll();
    // The old timer must be cancelled before `overdue` is overwritten, or it could no longer be
    // stopped and would enable the buttons too early.
    EndWait();
    overdue = NewEventOfType<ChoiceOverdueEvent>().AttachNode(panel).ScheduleDelayed(AnswerWait::Ordinary);
  }
  void EndWait() {
    // The exchange leaves `overdue` empty, so calling this again without a new wait does nothing.
    if (const ScheduledEvent dropped = std::exchange(overdue, {})) dropped.Task().Cancel();
  }

  ScheduledEvent overdue;  // enables the buttons again if the server does not answer a choice
};
INSTALL("MenuScreensInstaller.Install", 500, ChoicePanelSystem);

/// Disables the button that changes the user's side while the other side is full.
class SideChange : public Behaviour {
 public:
  struct MemberNode : NodeWith<RoomMemberComponent> {
    Has<TeamComponent> Side;
  };
  struct SideNode : NodeWith<RoomSideMarker> {
    Has<TeamComponent> Side;
  };
  struct FreeSideNode : SideNode {
    Lacks<SideFullMarker> HasRoom;
  };

  FIELDS(Behaviour)
  bool IsOutdated = true;  // checked in the next frame, because a leaving member still exists in this one

  // Returns a side that has a place and is not the user's own. The result is null if there is no
  // current user, if the user has no side yet, or if the other side is full.
  static IEntity* OtherSide() {
    const auto user = CurrentUser::Entity();
    for (MemberNode& member : IEngine::NodesOfType<MemberNode>()) {
      if (!user || member.Its->UserId != user->Id()) continue;
      for (FreeSideNode& side : IEngine::NodesOfType<FreeSideNode>()) {
        if (side.Side->Team != member.Side->Team) return side.Entity;
      }
    }
    return nullptr;
  }

  // Members and sides may have changed while the button was hidden and not updated.
  void OnEnable() override { IsOutdated = true; }
  void Update() override {
    // Resets the flag as it reads it, so the search through members and sides runs once after a
    // change and not in every frame.
    if (std::exchange(IsOutdated, false)) GetComponent<Button>()->SetInteractable(OtherSide() != nullptr);
  }
};

/// Tells the server which button of the roster was clicked.
class RosterButtonSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<RosterPanel>;
  struct FullSideNode : SideChange::SideNode {
    Has<SideFullMarker> IsFull;
  };

  RosterButtonSystem() {
    On<&RosterButtonSystem::NoteEntry>();
    On<&RosterButtonSystem::Start>();
    On<&RosterButtonSystem::ChangeSide>();
    On<&RosterButtonSystem::CheckSideChange>();
  }

  void NoteEntry(ComponentAddedEvent&, RoomNode&) { entry.Happened(); }

  void Start(RosterStartEvent&, PanelNode& panel, All<RoomNode> room) {
    if (entry.MayBeDoubled()) return;  // the click was meant for "Create", which had the same place
    // The answer is filled in before the call returns, so it can be used right away.
    MemberCheckEvent levels;
    ScheduleEventOnNode(levels, *room);
    // A room without a required level has no handler for the check, and the answer stays false.
    // The second condition lets such a room start anyway.
    if (levels.Answer || !room->Entity->HasComponentOf<RequiredLevelComponent>())
      return ScheduleEventOfTypeOnNode<RoomStartEvent>(*room);
    const auto refusal = panel.Its->GetComponentInChildren<LocalizedTextView>(true);
    // Replaces whatever text the label had; the next wish to join or watch sets its own in
    // `NameRefusal`.
    refusal->Key = {"roomMemberLevel"};
    refusal->Show();
  }
  void ChangeSide(RosterChangeSideEvent&, PanelNode&) {
    // Looks for the side again at the click, because the button's state can be a frame old and the
    // side may have filled up.
    if (IEntity* side = SideChange::OtherSide()) ScheduleEventOfType<RoomSideChangeEvent>(*side);
  }
  // The marker for a full side is not part of `SideNode`, so `FullSideNode` is listed as well to
  // notice when a side fills up or gets a place.
  void CheckSideChange(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>,
                       AnyOf<SideChange::MemberNode, SideChange::SideNode, FullSideNode>, Each<All<PanelNode>> panel) {
    // Only sets the flag. Searching here would still find a member or marker that is just being
    // removed.
    if (const auto button = panel->Its->GetComponentInChildren<SideChange>(true)) button->IsOutdated = true;
  }

 private:
  FirstClick entry;
};
INSTALL("MenuScreensInstaller.Install", 500, RosterButtonSystem);

/// Shows the rules of a room, and whether the user can start its battle.
class RoomRulesSystem : public EntityLookup {
 public:
  struct RowNode : NodeWith<RosterPanel> {
    Has<RoomRulesRow> Rules;
  };
  struct OwnedRoomNode : RoomNode {
    Has<RoomOwnerMarker> Owned;
  };
  struct StartedRoomNode : RoomNode {
    Has<ProgressStartedMarker> Started;
  };
  using TheRow = All<RowNode>;

  RoomRulesSystem() {
    On<&RoomRulesSystem::PrepareActionRow>();
    On<&RoomRulesSystem::ShowRowTexts>();
    On<&RoomRulesSystem::EnableAction>();
    On<&RoomRulesSystem::HideAction>();
    On<&RoomRulesSystem::HideRow>();
    On<&RoomRulesSystem::NameRefusal>();
    On<&RoomRulesSystem::ShowTextView>();
  }

  void PrepareActionRow(ComponentAddedEvent&, RowNode& row, All<RoomNode> room) {
    RefusalOf(row)->GetGameObject()->SetActive(false);  // the message is from an earlier visit
    // The component may be left from an earlier roster. Removing it first means that it is added
    // afresh, pointing to the panel that is now visible.
    room->Entity->RemoveComponentIfPresent<RoomShownComponent>();
    room->Entity->AddComponentOf<RoomShownComponent>([&](auto& shown) { shown.Panel = &*row.Its; });
  }

  // Any of these parts can arrive last, and ownership or a started battle can be added later, so
  // every arrival rewrites the whole row.
  void ShowRowTexts(ComponentAddedEvent&, AnyOf<RowNode, RoomNode, OwnedRoomNode, StartedRoomNode>, TheRow row,
                    All<RoomNode> room) {
    const RoomRulesRow& rules = *row->Rules;
    const BattleRoomSettings& settings = room->Its->Settings;
    const IEntity& entity = *room->Entity;
    rules.Status->SetActive(true);
    row->Its->SetExtraVisible(true);
    // The first value says whether the user owns the room, the second whether its battle has yet
    // to start.
    row->Its->SetActionState(entity.HasComponentOf<RoomOwnerMarker>(), !entity.HasComponentOf<ProgressStartedMarker>());
    // A limit of 10 gives "10" followed by the translated suffix.
    rules.CountText->SetContent(FormatText("{0} {1}", settings.SecondaryLimit, rules.SuffixKey.Text()));
    rules.FirstText->SetContent((settings.FlagA ? rules.KeyOne : rules.KeyTwo).Text());
    rules.BorderText->SetContent((settings.FlagB ? rules.KeyOne : rules.KeyTwo).Text());
    // The keys are swapped compared with the two lines above: the row's caption is about having no
    // modules, while `FlagC` is true when modules count.
    rules.SecondText->SetContent((settings.FlagC ? rules.KeyTwo : rules.KeyOne).Text());
  }

  void EnableAction(ComponentRemovedEvent&, StartedRoomNode& room, TheRow row) {
    // Passes true instead of asking for the marker, because a component still exists while its
    // removal is handled. `HideAction` passes false for the owner for the same reason.
    row->Its->SetActionState(room.Entity->HasComponentOf<RoomOwnerMarker>(), true);
  }
  void HideAction(ComponentRemovedEvent&, OwnedRoomNode&, TheRow row) { row->Its->SetActionState(false, true); }
  void HideRow(ComponentRemovedEvent&, RoomNode&, TheRow row) {
    row->Rules->Status->SetActive(false);
    row->Its->SetActionState(false, true);
    row->Its->SetExtraVisible(false);
  }
  // The refusal itself does not say what was refused, so the text is chosen when the wish is sent.
  // `ShowTextView` then only has to show it.
  void NameRefusal(AnyOf<ChoiceFlagEvent, RoomJoinEvent> wish, Node&, TheRow row) {
    RefusalOf(*row)->Key = {wish.Is<ChoiceFlagEvent>() ? "roomNobodyToWatch" : "roomRefused"};
  }
  void ShowTextView(RoomChoiceRefusedEvent&, RoomNode&, TheRow row) { RefusalOf(*row)->Show(); }

 private:
  // The argument includes inactive objects, which is needed because the message is hidden until
  // something is refused.
  static Ref<LocalizedTextView> RefusalOf(const RowNode& row) {
    return row.Rules->GetComponentInChildren<LocalizedTextView>(true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RoomRulesSystem);

void AddRules(RosterPanel& roster) {
  const auto rules = roster.GetGameObject()->AddComponent<RoomRulesRow>();
  // The rules go into the object two levels above the caption of the mode, so this depends on how
  // the roster nests that caption.
  GameObject& list = *roster.ModeCaption->GetTransform()->Parent()->Parent()->GetGameObject();
  rules->Status = Ui::Column(list, "Settings", [&](GameObject& settings) {
    BoxLayout::Stack(settings, 0)->SetSpacing(4);
    rules->CountText = RosterPanel::AddRule(settings, "Time", "settingsTime");
    rules->FirstText = RosterPanel::AddRule(settings, "FriendlyFire", "settingsFriendlyFire");
    rules->BorderText = RosterPanel::AddRule(settings, "DeadlyBorder", "settingsDeadlyBorder");
    rules->SecondText = RosterPanel::AddRule(settings, "NoModules", "settingsNoModules");
  });
}

Ref<GameObject> AddScores(GameObject& parent, RosterPanel& roster) {
  const Ref<GameObject> line = Ui::Row(parent, "Scores", [&](GameObject& row) {
    BoxLayout::Line(row);
    Ui::Label(row, "Caption", "roomScore")->SetColor(UiSurface::QuietText);
    const Ref<GameObject> scores = Ui::Child(row, "Sides");
    BoxLayout::KeepWidth(*scores, 160);
    const auto view = TeamScoreView::Build(*scores);
    view->FirstText->SetColor(UiSurface::Foe);
    view->SecondText->SetColor(UiSurface::Friend);
    // The labels are also handed to the roster, in its lists for the first and the second side's
    // colours.
    roster.FirstColours.push_back(view->FirstText);
    roster.SecondColours.push_back(view->SecondText);
  });
  BoxLayout::KeepHeight(*line, 24);
  return line;
}

// The label must be below the object with `RoomRulesRow`, because `RefusalOf` searches the
// children of that component.
void AddRefusal(GameObject& parent) {
  const Ref<Text> refusal = Ui::HiddenLabel(parent, "Refusal");
  refusal->SetColor(UiSurface::Warning);
  refusal->SetAlignment(TextAnchor::MiddleRight);
  const auto view = refusal->GetGameObject()->AddComponent<LocalizedTextView>();
  view->Label = refusal;
  view->Key = {"roomRefused"};
}

void AddToRoomScreen(MenuScene& scene) {
  // The roster's screen can be inactive while the menu is built, so the search includes inactive
  // objects.
  AddRoomControls(*scene.Screen(ScreenState::RoomList).GetComponentInChildren<RosterPanel>(true));
}
MENU_PART(500, AddToRoomScreen);

}  // namespace

REGISTER(RoomSideMarker);
REGISTER(SideFullMarker);
REGISTER(JoinPermissionComponent);
REGISTER(RoomJoinEvent);
REGISTER(ChoiceFlagEvent);
REGISTER(RoomChoiceMadeEvent);
REGISTER(RoomLeaveEvent);
REGISTER(RoomStartEvent);
REGISTER(RoomSideChangeEvent);
REGISTER(RoomReadyEvent);
REGISTER(RoomChoiceRefusedEvent);

template <class Event>
static Ref<Button> AddChoice(GameObject& panel, std::string_view name, std::string_view key, std::string_view icon) {
  return ButtonLook::WithIcon(EntityEvents::AddButton<Event>(panel, name, key), icon);
}

// Builds the row of buttons. The button to leave is not kept in a field, so `DisableAll` and
// `DisableAndHideAll` do not touch it and it stays usable.
Ref<ChoicePanel> ChoicePanel::Build(GameObject& object) {
  auto panel = object.AddComponent<ChoicePanel>();
  const auto line = object.AddComponent<HorizontalLayoutGroup>();
  line->SetSpacing(Gap::Small);
  line->SetChildForceExpandWidth(false);
  AddChoice<ChoicePanelForwardEvent>(object, "Leave", "roomLeave", "door");
  const Ref<Button> watch = AddChoice<ChoicePanelConfirmWithFlagEvent>(object, "Watch", "roomWatch", "eye");
  // With explicit navigation the arrow keys follow the targets that `ShowChoices` sets, not the
  // positions on the screen.
  watch->SetNavigation({.Mode = NavigationMode::Explicit});
  panel->ButtonD = watch->GetGameObject();
  panel->ButtonA =
      Ui::MakeMain(EntityEvents::AddButton<ChoicePanelConfirmEvent>(object, "Play", "roomReady"))->GetGameObject();
  BoxLayout::KeepWidth(*panel->ButtonA, 240);
  panel->ButtonC =  // added first, because the roster shows the second side on the left
      AddChoice<ChoicePanelConfirmSecondSideEvent>(object, "SecondSide", "roomSecondSide", "target")->GetGameObject();
  panel->ButtonB =
      AddChoice<ChoicePanelConfirmFirstSideEvent>(object, "FirstSide", "roomFirstSide", "target")->GetGameObject();
  // Starts with no choice on offer; `Show` brings out the buttons once there is a room.
  panel->DisableAndHideAll();
  Ui::OwnEntity(object);
  return panel;
}

// Throws for any side but 1 and 2, so callers must check the number first, as `EnableSide` does.
const Ref<GameObject>& ChoicePanel::ButtonFor(int side) const {
  if (side != 1 && side != 2)
    throw ArgumentError(FormatText("there is no button for side {0}, only for 1 and 2", side));
  return side == 1 ? ButtonB : ButtonC;
}

void ChoicePanel::DisableAll() const {
  for (const auto& button : {ButtonA, ButtonB, ButtonC, ButtonD}) {
    // A button that is not set is skipped, so a panel need not have all four.
    if (button) Enable(button, false);
  }
}

void ChoicePanel::DisableAndHideAll() const {
  // Disabled as well as hidden, so a button that is shown again stays disabled until it is
  // offered.
  DisableAll();
  for (const auto& button : {ButtonA, ButtonB, ButtonC, ButtonD}) {
    if (button) button->SetActive(false);
  }
}

void AddRoomControls(RosterPanel& roster) {
  GameObject& object = *roster.GetGameObject();
  SendOnClick<RosterStartEvent>(*roster.ActionButton->GetGameObject());
  SendOnClick<RosterChangeSideEvent>(*roster.SecondSideSwitch);
  // Must be on the same object as the button, because `SideChange` looks for the `Button` next to
  // itself.
  roster.SecondSideSwitch->AddComponent<SideChange>();
  AddRules(roster);
  const Ref<Transform> actions = roster.ActionButton->GetTransform()->Parent();
  const Ref<GameObject> choice = Ui::Child(*actions->GetGameObject(), "Choice");
  ChoicePanel::Build(*choice);
  choice->GetTransform()->SetAsFirstSibling();
  const auto home = EntityEvents::AddButton<HomeButtonClickedEvent>(*actions->GetGameObject(), "Home", "navHome");
  // Moved to the front after the panel, so the order is the home button, the choices, then the
  // roster's own button.
  ButtonLook::IconOnly(home, "home")->GetTransform()->SetAsFirstSibling();

  RosterAreas areas;
  RosterRows::Build(areas.States.Add(object, "States"));
  // The top 40 units go to the chat input; the column below is placed in what remains, so this cut
  // has to come first.
  areas.Controls.CutTop(40).Place(*ChatInputView::Build(object)->GetGameObject());
  Ui::Column(object, "Controls", [&](GameObject& column) {
    areas.Controls.Place(column);
    const auto lines = column.GetComponent<VerticalLayoutGroup>();
    lines->SetChildForceExpandHeight(false);
    lines->SetChildAlignment(TextAnchor::LowerRight);
    roster.SideParts.push_back(AddScores(column, roster));
    AddRefusal(column);
    // Added last, so it stands below the scores and the refusal. The false keeps its local
    // placement instead of its place on the screen, leaving the position to the column.
    roster.ActionDecor->GetTransform()->SetParent(column.GetTransform(), false);
  });
}

}  // namespace game
