/*
 * Asks whether the storage has room for an item before the request to take it goes to the server.
 * Check schedules a RemainingAnswer on the item, AnswerRemaining fills in the free space, and
 * CheckCount then picks one of three ways: send CountProceedEvent, show a popup, or open a dialog.
 * While the dialog is open, the item waits in CountCheckScreen::Item until Proceed receives the
 * second button.
 */
#include "menus/items/count_check.h"

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/items/item_ui.h"
#include "model/user/current_user.h"
#include "services/boot/engine_access.h"
#include "ui/animation/clips.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/number_labels.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/localized_text_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/text_popup.h"

namespace game {

REGISTER(CountCapComponent);
REGISTER(CountUsedComponent);
REGISTER(RequiredCountComponent);
REGISTER(CountProceedEvent);

namespace {

/// Checks whether there is enough storage space before the player takes an item.
class CountCheckSystem : public EntityLookup {
 public:
  using ItemNode = NodeWith<RequiredCountComponent>;
  using ScreenNode = NodeWith<CountCheckScreen>;
  struct UserNode : NodeWith<CurrentUserComponent> {
    Has<CountCapComponent> Limit;
    Has<CountUsedComponent> Used;
  };

  CountCheckSystem() {
    On<&CountCheckSystem::AnswerRemaining>();
    // Late, so that AnswerRemaining has already replaced the initial 0 in Value. A 0 that is read
    // too early would look like a full storage.
    OnLate<&CountCheckSystem::CheckCount>();
    On<&CountCheckSystem::Proceed>();
  }

  void AnswerRemaining(RemainingAnswer& room, Node&, All<UserNode> user) {
    room.Value = user->Limit->Limit - user->Used->Used;
  }

  void CheckCount(RemainingAnswer& room, ItemNode& item, All<ScreenNode> node) {
    CountCheckScreen& screen = *node->Its;
    // With a limit of 100 and 95 used, Value is 5: an item with Count 5 proceeds, and one with
    // Count 8 gets the dialog. This test stands before the one for a full storage, so an item with
    // Count 0 proceeds even when nothing is left.
    if (room.Value >= item.Its->Count) return ScheduleEventOfTypeOnNode<CountProceedEvent>(item);
    if (room.Value <= 0) return screen.GetComponentInChildren<LocalizedTextPopup>(true)->Show();
    screen.Item = item.Entity->Share();
    screen.GetComponentInChildren<LocalizedCountLabel>(true)->SetCount(room.Value);
    screen.GetComponentInChildren<DialogPopup>(true)->Show();
  }

  void Proceed(DialogSecondButtonEvent&, NodeWith<CountCheckDialog>&, All<ScreenNode> screen) {
    // The exchange empties Item, so the screen does not hold on to an item that the player has
    // already confirmed.
    EngineAccess::SendEventToBoundEntity<CountProceedEvent>(std::exchange(screen->Its->Item, nullptr));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CountCheckSystem);

/// Adds the popups of the check in front of the windows in which the player takes items.
void AddCountCheck(MenuScene& scene) { Ui::Child(*scene.Popups, "CountCheck", &CountCheckScreen::Build); }
MENU_PART(650, AddCountCheck);

}  // namespace

void CountCheckScreen::Check(IEntity& item) { EventDispatch::ScheduleNew<RemainingAnswer>(&item); }

Ref<CountCheckScreen> CountCheckScreen::Build(GameObject& object) {
  Ui::OwnEntity(object);
  Ref<GameObject> noRoom = Instantiate(TextPopupPrefab(), object.GetTransform());
  noRoom->AddComponent<LocalizedTextPopup>()->Key = {"items.counts.no_room"};
  Ui::Child(object, "LittleRoom", [](GameObject& popup) {
    MakePopup(popup)->Controller = PopupClips(&DialogPopup::FinishHide);
    Ui::OwnEntity(popup);
    // Proceed asks for this marker, which ties it to the buttons of this dialog.
    popup.AddComponent<CountCheckDialog>();
    auto dialog = popup.AddComponent<DialogPopup>();
    GameObject& body = ItemUi::DialogBody(popup);
    auto count = popup.AddComponent<LocalizedCountLabel>();
    count->Text = Ui::Label(body, "Text");
    count->FormatKey = {"items.counts.little_room"};
    dialog->SecondButton = Ui::MakeMain(Ui::AddButton(body, "Confirm", "items.confirm"));
    dialog->FirstButton = Ui::AddButton(body, "Cancel", "items.purchase.cancel");
  });
  return object.AddComponent<CountCheckScreen>();
}

}  // namespace game
