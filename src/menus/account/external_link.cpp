/*
 * Links the user's account with one from outside the game through a web page, and ends that link
 * again. Button events become requests on the user's entity; the answers reach the same entity as
 * a page address, a status code or an added `LinkedNameComponent`, and the system passes them on
 * to the popup. Whether that component is present decides what the labels show, so they do not
 * change when a request is merely sent. `BuildExternalLink` must have run first, because the
 * handlers find the popup and the dialog through its root object.
 */
#include "menus/account/external_link.h"

#include "framework/system.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/settings/settings_screen.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/machine/application.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"
#include "ui/text/color_tags.h"

namespace game {

REGISTER(LinkedNameComponent);
REGISTER(LinkRequestEvent);
REGISTER(UnlinkRequestEvent);
REGISTER(LinkArrivedEvent);
REGISTER(LinkStatusEvent);

// An empty `Url` means that no page has arrived yet. Clearing it makes the next address count as
// the first one, which opens by itself.
void ExternalLinkPopup::Reset() {
  Url.clear();
  StatusText->SetContent(WaitingKey.Text());
  BusyObject->SetActive(true);
  AgainObject->SetActive(false);
}

// Codes 1, 2, 3 and 6 have their own text. Other values, such as 0 or 4, fall back to the general
// one, so an unknown code still tells the player something.
const LocalizedKey& ExternalLinkPopup::KeyFor(int code) const {
  switch (code) {
    case 1:
      return StatusKey1;
    case 2:
      return StatusKey2;
    case 3:
      return StatusKey3;
    case 6:
      return StatusKey6;
    default:
      return StatusKeyOther;
  }
}

// Ends the waiting. `Url` is left as it is; only `Reset` empties it.
void ExternalLinkPopup::ShowResult(std::string_view text) {
  StatusText->SetContent(text);
  BusyObject->SetActive(false);
  AgainObject->SetActive(false);  // the page no longer works
}

void ExternalLinkPopup::ShowStatus(int code) { ShowResult(KeyFor(code).Text()); }

void ExternalLinkPopup::ShowName(std::string_view name) {
  // The tags go around the name before it is put into the sentence, so only the name is coloured,
  // wherever a translation places it.
  const std::string coloured = FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(NameColor.Color()), name);
  ShowResult(ReplaceAll(LinkedKey.Text(), LinkedNamePlaceholder, coloured));
}

// After this method or `ShowPlaceholder`, exactly one of the two buttons is active: the one to
// unlink here, the one to link there.
void LinkedNameLabel::SetName(std::string_view name) {
  Label->SetContent(name);
  PlaceholderObject->SetActive(false);
  NameObject->SetActive(true);
}

void LinkedNameLabel::ShowPlaceholder() {
  Label->SetContent(PlaceholderKey.Text());
  PlaceholderObject->SetActive(true);
  NameObject->SetActive(false);
}

void LinkedNameDialog::ShowWithName(std::string_view name, std::vector<Ref<Animator>> background) {
  SetMessage(ReplaceAll(MessageKey.Text(), LinkedNamePlaceholder, name));
  Show(std::move(background));
}

namespace {

void BuildPopup(ExternalLinkPopup& made, GameObject& object) {
  const Ref<ExternalLinkPopup> popup(&made);
  FitHeight(object);
  popup->StatusText = Ui::Label(object, "Status");
  popup->BusyObject = Ui::Child(object, "Busy");
  popup->NameColor.Palette = New<ColorPalette>();
  popup->WaitingKey = {"linkWaiting"};
  popup->LinkedKey = {"linkDone"};
  popup->StatusKey1 = {"linkTaken"};
  popup->StatusKey2 = {"linkRefused"};
  popup->StatusKey3 = {"linkExpired"};
  popup->StatusKey6 = {"linkUnavailable"};
  popup->StatusKeyOther = {"linkFailed"};
  popup->AgainObject =
      EntityEvents::AddButton<ExternalLinkOpenAgainEvent>(object, "Again", "navAgain")->GetGameObject();
  Ui::Action(object, "Close", "navClose", popup, &PopupBase::Close);
}

void BuildDialog(LinkedNameDialog& dialog, GameObject& object) {
  FitHeight(object);
  dialog.MessageKey = {"linkEndQuestion"};
  dialog.MessageText = Ui::Label(object, "Message");
  dialog.FirstButton = Ui::AddButton(object, "Cancel", "navCancel");
  // `Forward` listens to the second button, so the confirming button must be this one. If the two
  // were swapped, `Cancel` would end the link.
  dialog.SecondButton = Ui::AddButton(object, "Confirm", "navConfirm");
}

class ExternalLinkSystem : public EntityLookup {
 public:
  using UserNode = NodeWith<CurrentUserComponent>;
  // Also requires the current user, so a linked name on another user's entity does not reach the
  // handlers.
  struct NameNode : NodeWith<LinkedNameComponent> {
    Has<CurrentUserComponent> User;
  };
  using LabelNode = NodeWith<LinkedNameLabel>;
  using Root = All<NodeWith<ExternalLinkRoot>>;

  ExternalLinkSystem() {
    On<&ExternalLinkSystem::Open>();
    On<&ExternalLinkSystem::OpenArrivedLink>();
    On<&ExternalLinkSystem::OpenAgain>();
    On<&ExternalLinkSystem::ShowStatus>();
    On<&ExternalLinkSystem::ShowLinked>();
    On<&ExternalLinkSystem::Confirm>();
    On<&ExternalLinkSystem::FillNewLabel>();
    On<&ExternalLinkSystem::ShowName>();
    On<&ExternalLinkSystem::ShowPlaceholder>();
    On<&ExternalLinkSystem::Forward>();
  }

  void Open(ExternalLinkOpenEvent&, Node&, All<UserNode> user, Root root, PopupBackgrounds backgrounds) {
    // Runs before the popup shows, so nothing from an earlier attempt appears. The request comes
    // last, because `OpenArrivedLink` ignores pages while the popup is closed.
    PopupOf(root).Reset();
    PopupOf(root).Show(AnimatorsOf(backgrounds));
    ScheduleEventOfTypeOnNode<LinkRequestEvent>(*user);
  }

  /// Opens the first page that the server sends after a request. Later pages only open when the player clicks `Again`.
  /// The platform itself refuses addresses that are not web addresses.
  void OpenArrivedLink(LinkArrivedEvent& event, UserNode&, Root root) {
    ExternalLinkPopup& popup = PopupOf(root);
    // Without the check for an open popup, a late answer would open the browser after the player
    // has given up.
    if (!popup.IsOpen || event.Url.empty()) return;
    // Stores the new address and tests the old one. If it was empty, the page opens now; otherwise
    // the new address only waits for `OpenAgain`.
    const bool isFirst = std::exchange(popup.Url, event.Url).empty();
    popup.AgainObject->SetActive(true);
    if (isFirst) Application::OpenURL(event.Url);
  }
  void OpenAgain(ExternalLinkOpenAgainEvent&, Node&, Root root) {
    if (!PopupOf(root).Url.empty()) Application::OpenURL(PopupOf(root).Url);
  }

  // Needs no check for an open popup: whatever this writes while it is closed, `Reset` replaces at
  // the next opening.
  void ShowStatus(LinkStatusEvent& event, UserNode&, Root root) { PopupOf(root).ShowStatus(event.Code); }
  void ShowLinked(ComponentAddedEvent&, NameNode& linked, Root root) {
    if (PopupOf(root).IsOpen) PopupOf(root).ShowName(linked.Its->NameOrDefault());
  }

  void Confirm(ExternalLinkConfirmEvent&, Node&, All<NameNode> linked, Root root, PopupBackgrounds backgrounds) {
    root->Its->GetComponentInChildren<LinkedNameDialog>(true)->ShowWithName(linked->Its->NameOrDefault(),
                                                                            AnimatorsOf(backgrounds));
  }
  // Only sends the request. The labels keep the name until the component is removed from the user.
  void Forward(DialogSecondButtonEvent&, NodeWith<LinkedNameDialog>&, All<UserNode> user) {
    ScheduleEventOfTypeOnNode<UnlinkRequestEvent>(*user);
  }

  // Handles a label that appears after the link is known. `ShowName` handles the labels that exist
  // when the name arrives.
  void FillNewLabel(ComponentAddedEvent&, LabelNode& label, All<Optional<NameNode>> linked) {
    linked ? label.Its->SetName(linked->Its->NameOrDefault()) : label.Its->ShowPlaceholder();
  }
  void ShowName(ComponentAddedEvent&, NameNode& linked, Each<All<LabelNode>> label) {
    label->Its->SetName(linked.Its->NameOrDefault());
  }
  void ShowPlaceholder(ComponentRemovedEvent&, NameNode&, Each<All<LabelNode>> label) { label->Its->ShowPlaceholder(); }

 private:
  // `true` includes inactive objects, so the popup is also found before it is shown.
  static ExternalLinkPopup& PopupOf(const Root& root) {
    return *root->Its->GetComponentInChildren<ExternalLinkPopup>(true);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, ExternalLinkSystem);

void AddLinkPage(MenuScene& scene) {
  BuildExternalLink(*scene.Popups);
  SettingsScreen::Of(scene.Screen(ScreenState::Settings)).AddPage("Link", [](GameObject& page) {
    Ui::Column(page, "Linked", [](GameObject& box) {
      Ui::Place(box, {0, 1}, {Gap::Edge, -Gap::Groups}, {600, 0})->SetPivot({0, 1});
      UiSurface::Window(box);
      BoxLayout::Stack(box);
      FitHeight(box);
      Ui::Label(box, "What", "linkWhat");
      Object::Instantiate(ExternalLinkPrefab(), box.GetTransform());
    });
  });
}
MENU_PART(560, AddLinkPage);

}  // namespace

Ref<ExternalLinkRoot> BuildExternalLink(GameObject& parent) {
  return Ui::Add<ExternalLinkRoot>(parent, "ExternalLink", [](ExternalLinkRoot& root) {
    GameObject& object = *root.GetGameObject();
    Ui::OwnEntity(object);
    AddPopupWindow<ExternalLinkPopup>(object, "Popup", {700, 300}, &BuildPopup);
    AddPopupWindow<LinkedNameDialog>(object, "Dialog", {700, 300}, &BuildDialog);
  });
}

Ref<GameObject> ExternalLinkPrefab() {
  return Ui::Prefab<LinkedNameLabel>(
             "ExternalLink",
             [](LinkedNameLabel& label, GameObject& object) {
               Ui::OwnEntity(object);
               BoxLayout::KeepHeight(object, 48);
               Ui::Row(object, "Account", [&](GameObject& row) {
                 // Spare width must go to the name alone. The buttons keep 240 each and replace
                 // one another, so the row does not shift; in a box 600 wide, at most 360 remain
                 // for the name.
                 row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
                 label.Label = Ui::Label(row, "Name");
                 // The name comes from outside the game, so tags in it appear as plain characters.
                 label.Label->SetRichText(false);
                 BoxLayout::TakeRest(*label.Label->GetGameObject());
                 label.PlaceholderKey = {"linkNone"};
                 label.PlaceholderObject =
                     EntityEvents::AddButton<ExternalLinkOpenEvent>(row, "Link", "linkBegin")->GetGameObject();
                 label.NameObject =
                     EntityEvents::AddButton<ExternalLinkConfirmEvent>(row, "Unlink", "linkEnd")->GetGameObject();
                 for (const auto& button : {label.PlaceholderObject, label.NameObject})
                   BoxLayout::KeepWidth(*button, 240);
               });
             })
      ->GetGameObject();
}

}  // namespace game
