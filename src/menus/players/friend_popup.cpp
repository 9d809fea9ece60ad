/*
 * Opens a menu of actions for an entry and sends the chosen one as an event to the entry's entity.
 * `ShowPopup` collects what is possible from components and two queries and packs it into
 * `EntryPopupData`; `SetContent` switches the buttons accordingly and stores the entity that the
 * click handlers use. `RemoveEntry` is separate from the menu: it reacts to a removed entry by
 * cancelling it for the user and taking it out of the list.
 */
#include "menus/players/friend_popup.h"

#include "account/chat/chat_message.h"
#include "framework/system.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/friends_panel.h"
#include "menus/players/popup_menu.h"
#include "model/user/current_user.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/input/right_click.h"
#include "ui/menu/view_queries.h"

namespace game {

REGISTER(EntryRemovedEvent);
REGISTER(EntryProfileEvent);
REGISTER(EntryWatchEvent);
REGISTER(EntryInviteEvent);
REGISTER(EntryPlaceRequestEvent);
REGISTER(EntryActionRequest);
REGISTER(EntryInBattleMarker);
REGISTER(CanInviteMarker);

void EntryActionPopup::Awake() {
  PointerPopup::Awake();
  Action1->OnClick.AddListener(this, &EntryActionPopup::ShowProfile);
  Action2->OnClick.AddListener(this, &EntryActionPopup::SendAndHide<EntryWatchEvent>);
  Action3->OnClick.AddListener(this, &EntryActionPopup::SendAndHide<EntryInviteEvent>);
  Action4->OnClick.AddListener(this, &EntryActionPopup::SendAndHide<EntryMessageEvent>);
  Action5->OnClick.AddListener(this, &EntryActionPopup::InviteToRoom);
  Action6->OnClick.AddListener(this, &EntryActionPopup::AskForPlace);
}

// `Action1` is not switched, so the profile is offered for every entry. `Fit` comes last because
// it has to work with the final set of visible buttons.
void EntryActionPopup::SetContent(const Boxed& boxed) {
  const auto& data = boxed.As<EntryPopupData>();
  Entity = data.Entity;
  Action4->GetGameObject()->SetActive(data.ShowAction4);
  Action3->GetGameObject()->SetActive(data.ShowAction3);
  Action5->GetGameObject()->SetActive(data.ShowAction5);
  // Being visible and being clickable are separate: a room answer with `First` true and `Second`
  // false shows the button but disables it.
  Action5->SetInteractable(data.Action5Enabled);
  Action6->GetGameObject()->SetActive(data.ShowAction6);
  Action2->GetGameObject()->SetActive(data.ShowAction2);
  PopupMenu::Fit(*this);
}

// The template is defined in this source file, so a use with a new event type in another source
// file would not link.
template <class E>
void EntryActionPopup::SendAndHide() {
  EngineAccess::SendEventToBoundEntity<E>(Entity);
  HideTooltip();
}

void EntryActionPopup::ShowProfile() {
  // Without an entity nothing is sent, but the menu still closes.
  if (Entity) {
    EntryProfileEvent event;
    event.Id = Entity->Id();
    EngineAccess::SendEvent(event, *Entity);
  }
  HideTooltip();
}

// The confirming text appears only when a request was sent; without an entity the menu just
// closes.
void EntryActionPopup::InviteToRoom() {
  if (Entity) {
    EntryActionRequest request;
    request.Target = Entity->Id();
    request.Kind = 3;
    EngineAccess::SendEvent(request, *Entity);
    ShowFloatingText(Action5DoneText.Text());
  }
  HideTooltip();
}

// The note replaces the button before the event is sent, so the button cannot be clicked again
// while the popup closes.
void EntryActionPopup::AskForPlace() {
  ShowConfirm();
  SendAndHide<EntryPlaceRequestEvent>();
}

void EntryActionPopup::ShowConfirm() {
  Action6->GetGameObject()->SetActive(false);
  ConfirmObject->SetActive(true);
}

// Does nothing unless the button or its note is on screen. `ActiveInHierarchy` also covers the
// parents, so a popup that is itself hidden is left as it is.
void EntryActionPopup::ShowFallback() {
  auto last = Action6->GetGameObject();
  if (!last->ActiveInHierarchy() && !ConfirmObject->ActiveInHierarchy()) return;
  last->SetActive(false);
  ConfirmObject->SetActive(false);
  MainPanel->SetActive(true);
}

Ref<GameObject> EntryPopupPrefab() {
  return Ui::Prefab<EntryActionPopup>(
             "EntryPopup",
             [](EntryActionPopup& popup, GameObject& object) {
               using Menu = PopupMenu;
               Menu::Make(object);
               // The popup is its own main panel, so `ShowFallback` activates the whole object.
               popup.MainPanel = &object;
               popup.Action1 = Menu::AddEntry(object, "Profile", "entryProfile", "friend");
               popup.Action2 = Menu::AddEntry(object, "Watch", "entryWatch", "eye");
               popup.Action3 = Menu::AddEntry(object, "Invite", "entryInvite", "target");
               popup.Action4 = Menu::AddEntry(object, "Message", "entryMessage", "chat");
               popup.Action5 = Menu::AddEntry(object, "InviteToRoom", "entryInviteToRoom", "door");
               popup.Action6 = Menu::AddEntry(object, "AskForPlace", "entryAskForPlace", "plus");
               popup.ConfirmObject = Menu::AddNote(object, "Asked", "entryAskedForPlace");
               // Stays hidden until `ShowConfirm` swaps it with `Action6`.
               popup.ConfirmObject->SetActive(false);
               popup.Action5DoneText = {"entryInvitedToRoom"};
               popup.FloatingTextPrefab = PointerPopup::FadingTextPrefab();
             })
      ->GetGameObject();
}

namespace {

class EntryPopupSystem : public EntityLookup {
 public:
  struct EntryNode : Node {
    Has<EntryPopupView> View;
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct OnlineFriendNode : Node {
    Has<AcceptedEntryMarker> Friend;
    Has<EntryOnlineMarker> Online;
  };
  struct ListNode : Node {
    Has<TimedEntryPanel> List;
  };
  EntryPopupSystem() {
    On<&EntryPopupSystem::ShowPopup>();
    On<&EntryPopupSystem::AllowInvitation>();
    On<&EntryPopupSystem::RemoveEntry>();
  }

  void ShowPopup(EntryMenuEvent&, EntryNode& entry, All<Optional<UserNode>> user) {
    const bool isFriend = entry.Entity->HasComponentOf<AcceptedEntryMarker>();
    const bool canInvite = user && user->Entity->HasComponentOf<CanInviteMarker>();
    // Both queries carry their answers in the event itself. Handlers must fill them before
    // `ScheduleEventOnNode` returns, because the fields are read right below.
    EntryFlagQuery invitable;
    TriFlagQuery room;
    ScheduleEventOnNode(invitable, entry);
    ScheduleEventOnNode(room, entry);
    // The battle invitation needs a positive answer and a current user, and then either friendship
    // or the user's `CanInviteMarker`. A player who is no friend gets the button if the answer is
    // true and the user has the marker; with a false answer even a friend does not.
    EntryPopupData data{.Entity = entry.Entity->Share(),
                        .ShowAction4 = isFriend,
                        .ShowAction3 = invitable.Answer && user && (isFriend || canInvite),
                        .ShowAction5 = room.First,
                        .Action5Enabled = room.Second,
                        .ShowAction6 = room.Third,
                        .ShowAction2 = entry.Entity->HasComponentOf<EntryInBattleMarker>()};
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), data, entry.View->PopupPrefab, false);
  }

  // Matches entries that have both the friend and the online marker. For other entries this
  // handler leaves the answer untouched.
  void AllowInvitation(EntryFlagQuery& query, OnlineFriendNode&) { query.Answer = true; }

  void RemoveEntry(EntryRemovedEvent& event, UserNode& user, All<Optional<ListNode>> list) {
    // The entity may no longer exist when the message arrives. Then no cancel event is sent, but
    // the list can still drop the entry, because it needs only the id.
    if (HasEntity(event.Id)) {
      EntryCancelEvent cancelled;
      cancelled.Entity = GetEntityById(event.Id).Share();
      ScheduleEventOnNode(cancelled, user);
    }
    if (list) list->List->RemoveEntry(event.Id, true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, EntryPopupSystem);

}  // namespace
}  // namespace game
