/*
 * Asks the server about a clicked player and opens a menu of actions at the pointer when the
 * answer arrives. The click handlers lead to `RequestPopup`, which stores the click on the user's
 * entity and then sends the lookup. `OnAnswer` joins the stored click with the answer into a
 * `TargetPopupData`, from which `SetContent` fills the popup and the buttons build their requests.
 * The stored click also marks that an answer is still wanted, so closing the popup or leaving the
 * menu removes it.
 */
#include "menus/players/target_popup.h"

#include "account/chat/chat_message.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/popup_menu.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_tree.h"
#include "ui/input/pointer_events.h"
#include "ui/menu/screen_events.h"

namespace game {

REGISTER(TargetPopupsOffMarker);
REGISTER(TargetLookupEvent);
REGISTER(TargetLookupAnswer);
REGISTER(TargetActionRequestA);
REGISTER(TargetActionRequestB);
REGISTER(TargetActionRequestC);

Ref<GameObject> TargetActionPopup::Prefab() {
  const auto prefab = Ui::Prefab<TargetActionPopup>("TargetMenu", [](TargetActionPopup& popup, GameObject& object) {
    const Ref<TargetActionPopup> self(&popup);
    PopupMenu::Make(object);
    const Ref<Button> status = PopupMenu::AddEntry(object, "Status", {}, "friend"),
                      befriend = PopupMenu::AddEntry(object, "Befriend", "entryBefriend", "plus"),
                      block = PopupMenu::AddEntry(object, "Block", {}, "close"),
                      report = PopupMenu::AddEntry(object, "Report", "targetReport", "warning"),
                      copy = PopupMenu::AddEntry(object, "Copy", "copyName", "players");
    // Both entries send the same friend request; the status entry sends it once more.
    for (const auto& ask : {status, befriend}) ask->OnClick.Wire(self, &TargetActionPopup::ActionB);
    block->OnClick.Wire(self, &TargetActionPopup::ActionA);
    report->OnClick.Wire(self, &TargetActionPopup::ActionC);
    copy->OnClick.Wire(self, &TargetActionPopup::CopyText);
    popup.StatusPanel = status->GetGameObject();
    popup.OptionalObject = befriend->GetGameObject();
    popup.Caption = block->GetComponentInChildren<Text>(true);
    popup.CopyButton = copy->GetGameObject();
    popup.StatusAText = {"targetAskAgain"};
    popup.StatusBText = {"entryAskedForPlace"};
    // Captions and confirmations for blocking come in pairs: the plain text is for a player who
    // isn't blocked, the `Alt` text for one who is.
    popup.CaptionText = {"targetBlock"};
    popup.CaptionAltText = {"targetUnblock"};
    popup.ActionADoneText = {"targetBlocked"};
    popup.ActionADoneAltText = {"targetUnblocked"};
    popup.ActionBDoneText = {"entryBefriended"};
    popup.ActionCDoneText = {"targetReported"};
    popup.CopiedText = {"copied"};
    popup.FloatingTextPrefab = FadingTextPrefab();
  });
  return prefab->GetGameObject();
}

void TargetActionPopup::SetContent(const Boxed& boxed) {
  // Throws for other data before anything in the popup has changed.
  data = boxed.As<TargetPopupData>();
  SetStatus(data.StatusA, data.StatusB);
  // Without a name to copy, the entry is hidden.
  CopyButton->SetActive(!data.CopyText.empty());
  OptionalObject->SetActive(!data.HideOption);
  SetCaption(data);
  // Must follow the calls that show and hide entries, because the height depends on which are
  // visible.
  if (GetComponent<VerticalLayoutGroup>()) PopupMenu::Fit(*this);
  // The popup can get new content while a check is pending. Without this, the old chain of checks
  // would go on beside the new one.
  CancelInvoke();
  InvokeAfter(RecheckInterval, &TargetActionPopup::Recheck);
}

// Fills the status entry from two flags. With only `a`, it shows `StatusAText` in white and can be
// clicked; with only `b`, `StatusBText` in gray and locked. With neither it is hidden. If both are
// set, `a` decides the text, but `b` still decides the colour and the lock.
void TargetActionPopup::SetStatus(bool a, bool b) {
  StatusPanel->SetActive(a || b);
  // The `true` includes inactive children, so the label is found even if the panel has just been
  // hidden.
  auto label = StatusPanel->GetComponentInChildren<Text>(true);
  label->SetContent(a ? StatusAText.Text() : b ? StatusBText.Text() : "");
  label->SetColor(b ? Color::Gray : Color::White);
  StatusPanel->GetComponentInChildren<Selectable>(true)->SetInteractable(!b);
}

void TargetActionPopup::SetCaption(const TargetPopupData& shown) {
  Caption->SetContent((shown.Alternate ? CaptionAltText : CaptionText).Text());
}

/// Hides the popup if the pointer is outside. Otherwise checks again later.
void TargetActionPopup::Recheck() {
  // Hiding ends the chain of checks, because the next one is scheduled only below. With the
  // default interval, a popup under the pointer is checked again after 10 seconds.
  if (IsPointerOutside()) return HideTooltip();
  InvokeAfter(RecheckInterval, &TargetActionPopup::Recheck);
}

// Sends an event of type `E` about the player shown, on the user's entity, and closes the popup.
// `E` needs the fields of `TargetActionRequest`. The done text appears at once and doesn't wait
// for a reply, so it confirms that the request was scheduled, not that it succeeded.
template <class E>
void TargetActionPopup::Request(std::string_view doneText) {
  E request;
  request.TargetId = data.TargetId;
  request.Kind = data.Kind;
  request.SecondId = data.SecondId;
  EngineAccess::NewEvent(request).Attach(data.Entity).Schedule();
  ShowFloatingText(doneText);
  HideTooltip();
}
void TargetActionPopup::ActionA() {
  // `Alternate` is the state before the click: a player who was blocked gets the text for an ended
  // block.
  Request<TargetActionRequestA>((data.Alternate ? ActionADoneAltText : ActionADoneText).Text());
}
void TargetActionPopup::ActionB() { Request<TargetActionRequestB>(ActionBDoneText.Text()); }
void TargetActionPopup::ActionC() { Request<TargetActionRequestC>(ActionCDoneText.Text()); }

void TargetActionPopup::CopyText() {
  // Works locally with the name from the answer; no request is sent.
  Clipboard::Text = data.CopyText;
  ShowFloatingText(CopiedText.Text());
  HideTooltip();
}

// Releasing Tab closes the popup in addition to the keys of the base class.
bool TargetActionPopup::ClosesByKey() const { return Input::GetKeyUp(KeyCode::Tab) || PointerPopup::ClosesByKey(); }

namespace {

/// Asks the server about a player who was clicked, and shows the popup when the answer arrives.
class TargetPopupRequestSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  // Matches the user only while a click is stored. Removing the component is therefore enough to
  // make `OnAnswer` skip a late answer.
  struct AskingNode : Node {
    Has<CurrentUserComponent> User;
    Has<TargetPopupRequestComponent> Request;
  };
  struct NameNode : Node {
    Has<TargetNameView> View;
  };
  struct MemberNode : Node {
    Has<TargetMemberView> View;
  };
  // Matches when the member's row and the current user are on the same entity, that is, the user's
  // own row.
  struct OwnMemberNode : MemberNode {
    Has<CurrentUserComponent> User;
  };
  struct LabelNode : Node {
    Has<TargetLabelView> View;
  };
  struct RoomNode : Node {
    Has<RoomSettingsComponent> Room;
  };

  TargetPopupRequestSystem() {
    On<&TargetPopupRequestSystem::OnName>();
    On<&TargetPopupRequestSystem::OnSender>();
    On<&TargetPopupRequestSystem::OnMember>();
    On<&TargetPopupRequestSystem::OnLabel>();
    On<&TargetPopupRequestSystem::OnAnswer>();
    On<&TargetPopupRequestSystem::OnClose>();
    On<&TargetPopupRequestSystem::OnOtherScreen>();
    On<&TargetPopupRequestSystem::OnMenuGone>();
    On<&TargetPopupRequestSystem::KeepTooltipsBack>();
    On<&TargetPopupRequestSystem::LockOwnRow>();
  }

  void OnName(PointerClickEvent&, NameNode& name, All<UserNode> user) {
    // The view supplies both ids itself, because there may be no entity for this player.
    RequestPopup(*user->Entity, {.Prefab = name.View->Prefab,
                                 .Mode = TargetSource::Name,
                                 .TargetId = name.View->TargetId,
                                 .SecondId = name.View->SecondId});
  }
  void OnSender(ChatLineClicked& click, Node&, All<UserNode> user) {
    if (!click.AsksAboutSender()) return;
    // A chat line brings no prefab of its own, so the standard menu is used, and 0 says that there
    // is no room.
    RequestPopup(
        *user->Entity,
        {.Prefab = TargetActionPopup::Prefab(), .Mode = TargetSource::Name, .TargetId = click.SenderId, .SecondId = 0});
  }
  void OnMember(PointerClickEvent&, MemberNode& member, All<UserNode> user, All<Optional<RoomNode>> room) {
    // The marker holds back clicks on member rows; names, chat lines and labels don't test it.
    if (user->Entity->HasComponentOf<TargetPopupsOffMarker>()) return;
    RequestPopup(*user->Entity, {.Prefab = member.View->Prefab,
                                 .Mode = TargetSource::Member,
                                 .TargetId = member.Entity->Id(),
                                 .SecondId = room ? room->Entity->Id() : 0});
  }
  void OnLabel(PointerClickEvent&, LabelNode& label, All<UserNode> user, All<Optional<RoomNode>> room) {
    // A label may have no player set, and then there is nothing to ask about.
    if (!label.View->Target) return;
    RequestPopup(*user->Entity, {.Prefab = label.View->Prefab,
                                 .Mode = TargetSource::Label,
                                 .TargetId = label.View->Target->Id(),
                                 .SecondId = room ? room->Entity->Id() : 0});
  }

  // Leaves the stored request in place after opening the popup, because `OnClose` needs it to find
  // and hide the popup. If players 12 and 15 are clicked in turn, the stored id is 15 and the
  // answer about 12 is dropped.
  void OnAnswer(TargetLookupAnswer& answer, AskingNode& user) {
    const TargetPopupRequestComponent& request = *user.Request;
    if (answer.TargetId != request.TargetId) return;  // the answer is about a player clicked earlier
    TargetPopupData data{.StatusA = answer.StatusA,
                         .StatusB = answer.StatusB,
                         .Alternate = answer.Alternate,
                         .HideOption = answer.HideOption,
                         .TargetId = answer.TargetId,
                         .Entity = user.Entity->Share(),
                         .Kind = request.Mode,
                         .SecondId = request.SecondId,
                         .CopyText = answer.CopyText};
    TooltipPresenter::Instance()->ShowAt(request.ScreenPosition, data, request.Prefab, false);
  }

  // Serves both stages of a request: before the answer it cancels the wait, afterwards it hides
  // the open popup.
  void OnClose(MenuPointerEvent&, Node&, All<AskingNode> user) {
    if (user->Request->Frame == Time::FrameCount()) return;  // this click has just sent the request
    user->Entity->RemoveComponentOf<TargetPopupRequestComponent>();
    PointerPopup::HideTooltip();
  }

  /// Cancels the request when the screen changes, because the answer may arrive later.
  void OnOtherScreen(ScreenEvent&, Node&, All<AskingNode> user) {
    user->Entity->RemoveComponentOf<TargetPopupRequestComponent>();
  }

  /// Cancels the request when a battle begins, because the answer must not open the popup there.
  void OnMenuGone(ComponentRemovedEvent&, MenuEntity&, All<AskingNode> user) {
    user->Entity->RemoveComponentOf<TargetPopupRequestComponent>();
  }

  // Uses `|=` so that a block set by another handler survives when no popup is shown.
  void KeepTooltipsBack(PointerBlockQuery& query, Node&) { query.Blocked |= static_cast<bool>(PointerPopup::Shown()); }

  /// Disables the user's own row, because there are no actions for it.
  void LockOwnRow(ComponentAddedEvent&, OwnMemberNode& own) {
    if (auto control = own.View->GetComponent<Selectable>()) control->SetInteractable(false);
  }

 private:
  // What a click handler knows about the click. `StoreRequest` adds the pointer position and the
  // frame.
  struct Request {
    Ref<GameObject> Prefab;
    TargetSource Mode;
    EntityId TargetId, SecondId;
  };
  void RequestPopup(IEntity& user, const Request& request) {
    // A click on the user's own name is ignored, and a request stored earlier stays as it was.
    if (request.TargetId == user.Id()) return;
    // Stored before the lookup is scheduled, because `OnAnswer` needs the component to accept the
    // answer.
    StoreRequest(user, request);
    TargetLookupEvent lookup;
    lookup.TargetId = request.TargetId;
    ScheduleEvent(lookup, user);
  }
  static void StoreRequest(IEntity& user, const Request& request) {
    // One component serves all clicks. Every field is overwritten below, so nothing of an earlier
    // click remains.
    user.AddComponentIfAbsent<TargetPopupRequestComponent>();
    auto& stored = user.GetComponentOf<TargetPopupRequestComponent>();
    // Kept from the moment of the click, because the pointer may have moved by the time the answer
    // opens the popup.
    stored.ScreenPosition = Input::MousePosition();
    stored.Prefab = request.Prefab;
    stored.Mode = request.Mode;
    stored.TargetId = request.TargetId;
    stored.SecondId = request.SecondId;
    // `OnClose` compares this with the current frame to leave a request alone that was made by the
    // same click.
    stored.Frame = Time::FrameCount();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TargetPopupRequestSystem);

}  // namespace
}  // namespace game
