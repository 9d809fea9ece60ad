/*
 * Builds the rows of the player lists and ties each to the entity of its player. A row has an
 * entity of its own, whose subject key is the player's id; once an entity with that id exists, the
 * row's buttons are attached to it and the player gets a reference back to the row. Through that
 * reference, changes of the player's markers reach the name, battle and invitation parts of the
 * row. Parts with their own entities receive the subject from the row, which lets the countdown
 * find the start time of its invitation.
 */
#include "menus/players/friend_rows.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friends_panel.h"
#include "menus/players/invitations.h"
#include "menus/players/searchable_entry_list.h"
#include "menus/players/shared_players.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/physics/contact_messages.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"
#include "services/scene/entity_extensions.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/entities/popup_builder.h"
#include "ui/gauges/countdown_bar.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/right_click.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/recycling_list.h"
#include "ui/looks/ui_surface.h"
#include "ui/popups/text_message.h"
#include "ui/popups/toast_panel.h"
#include "ui/text/color_tags.h"
#include "ui/text/localization.h"
#include "ui/text/state_captions.h"
#include "ui/text/text_label_adapter.h"

namespace game {

REGISTER(EntryOnlineMarker);
REGISTER(EntryInvitationsComponent);
REGISTER(EntryInvitationsChangedEvent);
REGISTER(EntryHintForwardEvent);

// Gives the receiver the same subject as the source, which must have one. The old subject is
// removed first, because a receiver that is shown again may still hold that of an earlier player.
void SharedComponentUtil::ShareSubject(const IEntity& source, const EntityBehaviour& receiver) {
  if (!receiver.Entity) return;  // null while the receiver is hidden
  receiver.Entity->RemoveComponentIfPresent<PopupSubjectGroupComponent>();
  EntityExtensions::AddTo(source.ShareComponentOf<PopupSubjectGroupComponent>(), *receiver.Entity);
}

// Finds the row as the nearest PopupPanel above the component. Both the row and the component's
// own object need an EntityBehaviour, and the row's entity must exist.
void SharedComponentUtil::ShareFromParent(const Component& component) {
  const auto row = component.GetComponentInParent<PopupPanel>()->GetComponent<EntityBehaviour>();
  ShareSubject(*row->Entity, *component.GetComponent<EntityBehaviour>());
}

// Switches the parent of ChildA, so ChildB has to sit under the same parent to follow. The parent
// is activated before the subjects are shared, since ShareSubject skips a receiver that is still
// hidden.
void SharedComponentPair::SetShown(bool shown) {
  ChildA->GetTransform()->Parent()->GetGameObject()->SetActive(shown);
  if (!shown) return;
  for (const auto& child : {ChildA, ChildB}) {
    SharedComponentUtil::ShareSubject(*GetComponent<EntityBehaviour>()->Entity,
                                      *child->GetComponent<EntityBehaviour>());
  }
}

void SharedComponentChild::SetShown(bool shown) {
  Child->GetTransform()->Parent()->GetGameObject()->SetActive(shown);
  // The holder can be switched on while the row above it is hidden. The child then has no entity
  // to receive the subject, so nothing is shared.
  if (shown && Child->ActiveInHierarchy()) SharedComponentUtil::ShareFromParent(*Child->GetTransform());
}

namespace {

// The entity of a row, not of a player: Subject->Key holds the id of the player whom the row
// shows.
struct RowNode : Node {
  Has<EntryRowLinks> Row;
  Has<PopupSubjectGroupComponent> Subject;
};
using PlayerNode = NodeWith<NameTextComponent>;
using ShownNode = NodeWith<EntryViewRefComponent>;

// A player who has both a row and the marker. It matches whichever of the two comes last, so a
// newly linked row also picks up markers that were there before.
template <class Marker>
struct ShownWith : ShownNode {
  Has<Marker> State;
};

/// Links a row to the player's entity, and confirms the user's requests with a message.
class EntryMessageSystem : public EntityLookup {
 public:
  EntryMessageSystem() {
    On<&EntryMessageSystem::LinkRow>();
    On<&EntryMessageSystem::LinkPlayer>();
    On<&EntryMessageSystem::UnlinkRow>();
    On<&EntryMessageSystem::HideActions>();
    On<&EntryMessageSystem::Tell>();
  }

  // The player's entity may not exist yet. The row then only records the wanted id, and LinkPlayer
  // makes the link when the player appears.
  void LinkRow(ComponentAddedEvent&, RowNode& row) {
    const EntityId id = row.Subject->Key;
    if (HasEntity(id)) Link(row, GetEntityById(id));
    row.Entity->AddComponentOf<EntityIdComponent>([&](auto& wanted) { wanted.Id = id; });
  }
  // Looks through all rows, because a player has no reference to a row before Link.
  void LinkPlayer(ComponentAddedEvent&, PlayerNode& player, All<NodeList<RowNode>> rows) {
    for (RowNode& row : rows) {
      if (row.Subject->Key == player.Entity->Id()) Link(row, *player.Entity);
    }
  }
  // Reaches the player through the buttons, which may already be destroyed with the row. A row
  // whose player has moved to a newer row was detached by Link, so the newer link stays.
  void UnlinkRow(ComponentRemovedEvent&, RowNode& row) {
    if (!row.Row->Actions) return;
    if (auto player = row.Row->Actions->Entity; player && player->IsAlive()) Unlink(*player);
  }

  /// Hides the buttons of a player whom the server no longer shares.
  void HideActions(ComponentRemovedEvent&, PlayerNode& player, All<NodeList<RowNode>> rows) {
    for (RowNode& row : rows) {
      if (row.Subject->Key == player.Entity->Id() && row.Row->Actions) UiExt::SetActive(row.Row->Actions, false);
    }
  }

  // Only a new friend request and a removal are confirmed; the other requests pass without a
  // message.
  void Tell(AnyOf<EntryRequestEvent, EntryRemoveEvent> sent, UserEntity& user) {
    const EntryRelationRequest& request = sent;
    const char* key = sent.Is<EntryRequestEvent>() ? "friendsRequestSent" : "friendsRemoved";
    TextMessage message;
    // Markup is taken out of the name so that tags in it cannot change the look of the message.
    const std::string name = WithoutMarkup(PartOf<NameTextComponent>(*request.Entity).Text);
    message.Init(FormatText(Localization::Get(key), name));
    ScheduleEventOnNode(message, user);
  }

 private:
  /// Unlinks the player's previous row first: it may exist until the end of the frame.
  static void Link(const RowNode& row, IEntity& player) {
    Unlink(player);
    row.Row->Actions->DetachEntity();
    // The buttons start hidden in the prefab, and HideActions may have hidden them since.
    row.Row->Actions->GetGameObject()->SetActive(true);
    row.Row->Actions->AttachEntity(player);
    // Comes last, because the new component sets off ShowPlayer and the other handlers that fill
    // the row. Unlink above has removed any earlier one.
    player.AddComponentOf<EntryViewRefComponent>([&](auto& view) { view.Row = &*row.Row; });
  }
  static void Unlink(IEntity& player) {
    const auto* view = player.TryGetComponentOf<EntryViewRefComponent>();
    if (!view) return;
    // Copied before the component is removed, since view points into that component.
    const Ref<EntityBehaviour> actions = view->Row->Actions;
    player.RemoveComponentOf<EntryViewRefComponent>();
    if (actions) actions->DetachEntity();
  }
};
INSTALL("MenuFlowInstaller.Install", 6, EntryMessageSystem);

/// Updates a row when the state of its player changes.
class EntryRowViewSystem : public EntityLookup {
 public:
  // The order matters when a player is linked: ShowPlayer first resets the row to offline with its
  // extra parts hidden, then the late handlers apply the markers that the player already has. Run
  // the other way round, the reset would wipe out their work.
  EntryRowViewSystem() {
    On<&EntryRowViewSystem::ShowPlayer>();
    OnLate<&EntryRowViewSystem::ShowOnline>();
    On<&EntryRowViewSystem::ShowOffline>();
    OnLate<&EntryRowViewSystem::ShowPair>();
    On<&EntryRowViewSystem::HidePair>();
    OnLate<&EntryRowViewSystem::ShowSingle>();
    On<&EntryRowViewSystem::ShowWaiting>();
  }

  // Brings the row to a plain state, so that nothing of a player shown before remains.
  void ShowPlayer(ComponentAddedEvent&, ShownNode& player) {
    const EntryRowLinks& row = *player.Its->Row;
    row.NameLabel->SetText(EntityLooks::NameOf(*player.Entity));
    Dress(row, false);
    row.Pair->SetShown(false);
    row.Single->SetShown(false);
  }
  void ShowOnline(ComponentAddedEvent&, ShownWith<EntryOnlineMarker>& player) { SetOnline(player, true); }
  void ShowOffline(ComponentRemovedEvent&, ShownWith<EntryOnlineMarker>& player) { SetOnline(player, false); }
  void ShowPair(ComponentAddedEvent&, ShownWith<EntryInBattleMarker>& player) { SetPairShown(player, true); }
  void HidePair(ComponentRemovedEvent&, ShownWith<EntryInBattleMarker>& player) { SetPairShown(player, false); }
  // Friends get the invitation part. Showing it passes the row's subject to the countdown, which
  // lets StartBar run.
  void ShowSingle(ComponentAddedEvent&, ShownWith<AcceptedEntryMarker>& player) {
    player.Its->Row->Single->SetShown(true);
  }
  void ShowWaiting(ComponentAddedEvent&, NodeWith<MarkedComponent>&, Self<ShownNode>,
                   Self<NodeWith<LocalizedStateLabel>> label) {
    label->Its->ShowSpecial();
  }

 private:
  // The row may be gone when the marker is removed, so the reference is tested first.
  static void SetOnline(const ShownNode& player, bool isOnline) {
    if (player.Its->Row) Dress(*player.Its->Row, isOnline);
  }
  // An inactive row is left alone: its children have no entities to share the subject with.
  static void SetPairShown(const ShownNode& player, bool isShown) {
    const Ref<EntryRowLinks>& row = player.Its->Row;
    if (row && row->IsActiveAndEnabled()) row->Pair->SetShown(isShown);
  }
  // A missing label means that there is nothing left to dress. The page option applies only to
  // labels with a Tmp text, and the online mark only to rows that ask for it.
  static void Dress(const EntryRowLinks& row, bool isOnline) {
    if (!row.NameLabel) return;
    row.NameLabel->SetColor(isOnline ? row.OnlineColour : row.OfflineColour);
    if (row.NameLabel->Tmp) row.NameLabel->SetTmpOption(isOnline ? row.OnlinePage : row.OfflinePage);
    if (row.ShowsOnlineMark && row.OnlineMark) row.OnlineMark->SetActive(isOnline);
  }
};
INSTALL("MenuFlowInstaller.Install", 5, EntryRowViewSystem);

// Runs the bar of each invited player. StartBar serves a countdown that has just received its
// subject, StartBars goes through all countdowns when the user's invitations change.
class EntryCountdownSystem : public EntityLookup {
 public:
  // The subject is not there from the start: it comes from the row when SharedComponentChild is
  // shown.
  struct CountdownNode : Node {
    Has<EntryCountdownView> View;
    Has<PopupSubjectGroupComponent> Subject;
  };
  // Requires the marker of the current user, so that invitations on another entity do not drive
  // the bars.
  struct InvitationsNode : NodeWith<EntryInvitationsComponent> {
    Has<CurrentUserComponent> IsOwn;
  };

  EntryCountdownSystem() {
    On<&EntryCountdownSystem::StartBar>();
    On<&EntryCountdownSystem::StartBars>();
  }

  void StartBar(ComponentAddedEvent&, CountdownNode& countdown, All<InvitationsNode> invitations) {
    Show(countdown, *invitations);
  }
  void StartBars(EntryInvitationsChangedEvent&, InvitationsNode& invitations, All<NodeList<CountdownNode>> countdowns) {
    for (CountdownNode& countdown : countdowns) Show(countdown, invitations);
  }

 private:
  // Find gives null for a player without an invitation, which stops the bar. If only id 42 has a
  // start time of 1000, the row of 42 runs from 1000 and the row of 43 stands still.
  static void Show(const CountdownNode& countdown, const InvitationsNode& invitations) {
    const std::int64_t* start = invitations.Its->StartTimes.Find(countdown.Subject->Key);
    start ? countdown.View->Bar->StartFrom(*start) : countdown.View->Bar->SetRunning(false);
  }
};
INSTALL("MenuFlowInstaller.Install", 13, EntryCountdownSystem);

/// Places the children in a line. Each gets its preferred width.
void LineUp(GameObject& row) {
  const auto layout = row.AddComponent<HorizontalLayoutGroup>();
  layout->SetSpacing(Gap::Small);
  // Forced expansion would spread spare width over all children. Without it the spare width goes
  // to the child with a flexible width, which in a row is the name.
  layout->SetChildForceExpandWidth(false);
}

// E is the event that a click sends. The object is returned so that a view can switch the whole
// button.
template <class E>
Ref<GameObject> AddAction(GameObject& row, std::string_view name, std::string_view key, std::string_view icon) {
  return ButtonLook::IconOnly(EntityEvents::AddButton<E>(row, name, key), icon)->GetGameObject();
}

// All buttons sit under one EntityBehaviour, which Link attaches to the player, so their events
// arrive at the player's entity without naming the player.
void BuildActions(GameObject& object) {
  LineUp(object);
  object.AddComponent<EntityBehaviour>();
  auto view = object.AddComponent<EntryActionsView>();
  view->RequestObject = AddAction<EntryRequestActionEvent>(object, "Add", "friendsAdd", "plus");
  const Ref<Button> invite =
      ButtonLook::IconOnly(EntityEvents::AddButton<InvitationWantedEvent>(object, "Invite", "entryInvite"), "target");
  const auto state = invite->GetGameObject()->AddComponent<LocalizedStateLabel>();
  state->Label = invite->GetComponentInChildren<Text>(true);
  // The caption is the same in these three states, so the words stay while the state changes.
  state->NormalCaption = state->InactiveCaption = state->SpecialCaption = {"entryInvite"};
  state->SelectableObject = invite->GetGameObject();
  state->Group = invite->GetGameObject()->AddComponent<CanvasGroup>();
  state->Graphics = {state->Label};
  const Ref<SpriteByKeyImage> comesAlong =
      WidgetTree::Sign(*invite->GetGameObject(), "InParty", "check", UiSurface::Own);
  // Keeps the sign out of the button's layout: it takes no width and can be placed freely over the
  // button.
  comesAlong->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  Ui::Place(*comesAlong->GetGameObject(), {1, 0}, {-10, 10}, {16, 16});
  (state->Extra = comesAlong->GetGameObject())->SetActive(false);
  object.AddComponent<InvitationView>()->Button = state;
  // The click sends a question event here, not EntryRemoveActionEvent, which is the one that
  // Forward turns into a removal request.
  view->AcceptedObject = AddAction<EntryPanelActionAskRemoveEvent>(object, "Remove", "friendsRemove", "close");
  // With a caption, which tells requests from friends.
  view->AwaitingObject =
      ButtonLook::WithIcon(EntityEvents::AddButton<EntryCancelActionEvent>(object, "Cancel", "friendsCancel"), "close")
          ->GetGameObject();
  // Both answers share one parent, so that Switch can show or hide them with a single object.
  view->PendingObject = Ui::Child(object, "Answer", [](GameObject& row) {
    LineUp(row);
    const auto accept = EntityEvents::AddButton<EntryPanelActionAcceptEvent>(row, "Accept", "friendsAccept");
    ButtonLook::WithIcon(Ui::MakeMain(accept), "check");
    AddAction<EntryPanelActionDeclineEvent>(row, "Decline", "friendsDecline", "close");
  });
  // Not part of the view, so this button stays whatever the relation is.
  AddAction<EntryMenuEvent>(object, "More", "entryMore", "more");
  object.AddComponent<EntryPopupView>()->PopupPrefab = EntryPopupPrefab();
  // These start hidden and appear only when Switch finds their marker. The request button is left
  // to OfferRequest.
  for (const auto& part : {view->AcceptedObject, view->AwaitingObject, view->PendingObject}) part->SetActive(false);
}

// Builds the countdown with the running part hidden, so nothing moves until Show finds a start
// time. The stopped part is an empty object.
void BuildInvitation(GameObject& object) {
  auto bar = object.AddComponent<EntryCountdownView>()->Bar = object.AddComponent<CountdownBar>();
  bar->Slider = FillBar::AddSlider(object, "Running");
  bar->RunningObject = bar->Slider->GetGameObject();
  bar->RunningObject->SetActive(false);
  bar->StoppedObject = Ui::Child(object, "Stopped");
  bar->FinishedObject = Ui::Hidden(object, "Finished");
  // The countdown needs an entity of its own to receive the row's subject.
  Ui::OwnEntity(object);
}

Ref<GameObject> EntryRowPrefab() {
  return GameObject::Prefab("EntryRow", [](GameObject& object) {
    // Inactive while it is being built, so that components do not wake before their fields are
    // set.
    object.SetActive(false);
    Ui::Fill(object);
    Ui::OwnEntity(object);
    // ShareFromParent looks for this panel to find the row from one of its children.
    object.AddComponent<PopupPanel>();
    LineUp(object);
    auto row = object.AddComponent<EntryRowLinks>();
    const Ref<GameObject> name = Ui::AddButton(object, "Name")->GetGameObject();
    // The name takes the width that the other parts leave, which pushes them to the right end.
    name->GetComponent<LayoutElement>()->SetFlexibleWidth(1);
    name->GetComponentInChildren<Text>(true)->SetAlignment(TextAnchor::MiddleLeft);
    row->NameLabel = name->AddComponent<TextLabelAdapter>();
    row->NameLabel->Primary = name->GetComponentInChildren<Text>(true);
    // Tags in a player's name are shown as plain characters instead of being applied.
    row->NameLabel->Primary->SetRichText(false);
    row->OnlineMark = Ui::HiddenLabel(object, "Online", "friendsOnline")->GetGameObject();
    row->Pair = object.AddComponent<SharedComponentPair>();
    Ui::Hidden(object, "Battle", [&](GameObject& battle) {
      battle.AddComponent<LayoutElement>()->SetPreferredWidth(104);
      row->Pair->ChildA = Ui::Label(battle, "Caption", "friendsInBattle")->GetGameObject();
      Ui::OwnEntity(*row->Pair->ChildA);
      // Must be a sibling of ChildA, because SetShown switches their common parent.
      row->Pair->ChildB = Ui::Child(battle, "Map", &Ui::OwnEntity);
    });
    row->Single = object.AddComponent<SharedComponentChild>();
    Ui::Hidden(object, "Invitation", [&](GameObject& holder) {  // a thin bar at the bottom of the row
      holder.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
      // Covers the lowest 8 percent of the row: at the cell's height of 48 that is just under 4
      // units.
      Ui::Span(holder, {0, 0}, {1, 0.08f});
      row->Single->Child = Ui::Child(holder, "Countdown", &BuildInvitation);
    });
    // Stays hidden until Link has found the player's entity.
    row->Actions = Ui::Hidden(object, "Actions", &BuildActions)->GetComponent<EntityBehaviour>();
    name->AddComponent<RightClickEventSender>()->Holder = row->Actions;
    // The trigger sits on the object of the buttons, so a click on the name sends the same event
    // to the same player as the "More" button.
    name->GetComponent<Button>()->OnClick.Wire(
        row->Actions->GetGameObject()->AddComponent<EntityEventTrigger<EntryMenuEvent>>(),
        &EntityEventTrigger<EntryMenuEvent>::Send);
    // Has to follow the building of both parts, as it connects the invite button with the bar in
    // the other branch of the row.
    row->Actions->GetComponent<InvitationView>()->Countdown = row->Single->Child->GetComponent<CountdownBar>();
  });
}

}  // namespace

// The cell holds only the frame and its animation. The row is handed to the panel as a prefab,
// with the cell itself as the parent for its content.
Ref<SearchableEntryCell> EntryCellPrefab() {
  return Ui::Prefab<SearchableEntryCell>("EntryCell", [](SearchableEntryCell& cell, GameObject& object) {
    Ui::Place(object, {0, 1}, {0, 0}, {732, 48});
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = SearchableEntryCell::UnfoldingClips();
    cell.Content = object.AddComponent<ToastPanel>();
    cell.Content->ContentPrefab = EntryRowPrefab();
    cell.Content->Parent = object.GetTransform();
  });
}

}  // namespace game
