/*
 * Connects the panel for a room's code with the room and the current user. A click on the counter
 * sends a request on the room if the user can pay, and once the room carries RoomOpenMarker its id
 * is shown and copied. An entered code goes out on the user, where the refusals also arrive. The
 * panel's own methods at the end change only widgets and the clipboard, and they need the
 * references that Build fills in.
 */
#include "menus/rooms/room_code_panel.h"

#include "framework/system.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/cursor.h"
#include "platform/ui/ui.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"
#include "ui/numbers/resource_counter.h"
#include "ui/text_input/form_keys.h"
#include "ui/text_input/input_field_adapter.h"
#include "ui/text_input/text_focus.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

class RoomCodeSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<RoomCodePanel>;
  using RoomNode = NodeWith<RoomCodePriceComponent>;
  // Matches a room only while it has both the price and the marker, so its added event also tells
  // that a priced room has just opened.
  struct OpenRoomNode : RoomNode {
    Has<RoomOpenMarker> IsOpen;
  };
  struct UserNode : NodeWith<CurrentUserComponent> {
    Has<PrimaryBalanceComponent> Balance;
  };

  RoomCodeSystem() {
    On<&RoomCodeSystem::ShowPanel>();
    On<&RoomCodeSystem::ShowNewRoom>();
    // Runs late because a room that arrives already open also triggers ShowNewRoom, whose
    // ShowDefault must not come after the id is set here.
    OnLate<&RoomCodeSystem::ShowIdAndCopy>();
    On<&RoomCodeSystem::ForgetRoom>();
    On<&RoomCodeSystem::CopyOrCheck>();
    On<&RoomCodeSystem::EnterCode>();
    On<&RoomCodeSystem::ShowRefusal>();
    On<&RoomCodeSystem::ShowUnknown>();
    On<&RoomCodeSystem::ShowEntry>();
    On<&RoomCodeSystem::HideEntry>();
  }

  // Starts without a room, which also empties the entry, then changes to the counter if the room
  // was there before the panel.
  void ShowPanel(ComponentAddedEvent&, PanelNode& panel, All<Optional<RoomNode>> room) {
    panel.Its->ShowRoom(false);
    if (room) ShowCounter(*panel.Its, *room);
  }

  void ShowNewRoom(ComponentAddedEvent&, RoomNode& room, All<PanelNode> panel) { ShowCounter(*panel->Its, room); }

  void ShowIdAndCopy(ComponentAddedEvent&, OpenRoomNode& room, All<PanelNode> panel) {
    // CopyCode reads the number back from the counter, so the id has to be set first.
    panel->Its->Counter->SetValue(room.Entity->Id());
    panel->Its->CopyCode();
  }

  void ForgetRoom(ComponentRemovedEvent&, RoomNode&, All<PanelNode> panel) { panel->Its->ShowRoom(false); }

  // An open room only has its code copied again. Otherwise the price is compared with the balance:
  // price 100 and balance 70 leave 30 missing, so the shortfall goes to the user, while balance
  // 100 gives 0 and the request goes out. The marker is not set here, so the id appears only when
  // the marker arrives on the room.
  void CopyOrCheck(RoomCodeCopyOrCheckEvent&, PanelNode& panel, All<RoomNode> room, All<UserNode> user) {
    if (room->Entity->HasComponentOf<RoomOpenMarker>()) return panel.Its->CopyCode();
    ShortfallEvent shortfall;
    shortfall.Amount = room->Its->Price - user->Balance->Amount;
    if (shortfall.Amount <= 0) return ScheduleEventOfTypeOnNode<RoomOpenRequestEvent>(*room);
    ScreenStateManager::Instance()->ClearHistoryAndGoHome();
    ScreenStateManager::Instance()->OpenStateThreeEntry();
    ScheduleEventOnNode(shortfall, *user);
  }

  // Text that does not parse as a 64-bit integer is not sent and gets the same message as a code
  // the server does not know. After sending, the entry stays open for a refusal to appear in it.
  void EnterCode(RoomCodeEnterEvent&, PanelNode& panel, All<UserNode> user) {
    RoomCodeEnteredEvent entered;
    if (!TryParseInt64(panel.Its->Input->Text(), entered.Code)) return panel.Its->ShowMessage(panel.Its->UnknownKey);
    ScheduleEventOnNode(entered, *user);
  }

  void ShowRefusal(RoomRefusedEvent& event, UserNode&, All<PanelNode> panel) {
    panel->Its->ShowMessage(event.IsFull ? panel->Its->FullKey : panel->Its->StartedKey);
  }
  void ShowUnknown(RoomUnknownEvent&, UserNode&, All<PanelNode> panel) {
    panel->Its->ShowMessage(panel->Its->UnknownKey);
  }
  void ShowEntry(RoomCodeShowEntryEvent&, PanelNode& panel) { panel.Its->ShowEntry(); }
  void HideEntry(RoomCodeHideEntryEvent&, PanelNode& panel) { panel.Its->HideEntry(); }

 private:
  static void ShowCounter(RoomCodePanel& panel, const RoomNode& room) {
    panel.ShowRoom(true);
    panel.Counter->ShowDefault();
    const bool isOpen = room.Entity->HasComponentOf<RoomOpenMarker>();
    if (isOpen) panel.Counter->SetValue(room.Entity->Id());
    // An open room has nothing left to pay, so it gets -1 in place of a price, as in CopyCode.
    panel.Counter->SetAmount(isOpen ? -1 : static_cast<std::int32_t>(room.Its->Price));
  }
};
INSTALL("SettingsInstaller.Install", 500, RoomCodeSystem);

Ref<ResourceCounterView> AddCounter(GameObject& parent) {
  Ref<GameObject> object = EntityEvents::AddButton<RoomCodeCopyOrCheckEvent>(parent, "Own")->GetGameObject();
  auto counter = object->AddComponent<ResourceCounterView>();
  // Taken before the price label below exists, so the search cannot find that one instead.
  counter->ValueText = object->GetComponentInChildren<Text>(true);
  counter->DefaultValueKey = {"roomOpen"};
  counter->DefaultHintKey = {"roomOpenHint"};
  counter->HintKey = {"roomCopyHint"};
  counter->Hint = object->AddComponent<TooltipSource>();
  const Ref<GameObject> cost = Ui::Child(*object, "Cost");
  const Ref<SpriteByKeyImage> coin = WidgetTree::Sign(*cost, "Coin", "coin", UiSurface::Coins);
  Ui::Place(*coin->GetGameObject(), {0, 0.5f}, {Gap::Inside + 12, 0}, {24, 24});
  const Ref<Text> price = Ui::Label(*cost, "Price");
  Ui::Inset(*price->GetGameObject(), Gap::Inside + 32, Gap::Inside);
  counter->Amount = price->GetGameObject()->AddComponent<AmountLabel>();
  counter->Amount->CompareWith(AmountLabel::Primary);
  return counter;
}

}  // namespace

// These are the panel's types with SharedMarker; the click events have none and are not registered
// here.
REGISTER(RoomCodePriceComponent);
REGISTER(RoomOpenMarker);
REGISTER(RoomOpenRequestEvent);
REGISTER(RoomCodeEnteredEvent);
REGISTER(RoomRefusedEvent);
REGISTER(RoomUnknownEvent);

Ref<RoomCodePanel> RoomCodePanel::Build(GameObject& object) {
  Ui::OwnEntity(object);
  ComponentUtil::GetOrAdd<VerticalLayoutGroup>(Ref<GameObject>(&object));
  auto panel = object.AddComponent<RoomCodePanel>();
  panel->Counter = AddCounter(object);
  panel->JoinObject = EntityEvents::AddButton<RoomCodeShowEntryEvent>(object, "Join", "roomJoin")->GetGameObject();
  // The lambda captures locals by reference and fills the column before panel->Entry is assigned,
  // so it must use its own parameter.
  panel->Entry = Ui::Column(object, "Entry", [&](GameObject& entry) {
    entry.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    panel->Input = InputFieldAdapter::Build(*Ui::Child(entry, "Field"), "roomCodeOfFriend");
    panel->Input->GetGameObject()->AddComponent<InputFocusKeeper>();
    panel->EnterButton = EntityEvents::AddButton<RoomCodeEnterEvent>(entry, "Enter", "room.join");
    // Submitting the field acts on the enter button, which therefore has to be created first.
    panel->Input->GetGameObject()->AddComponent<TmpHotkeyButton>()->SubmitTarget = panel->EnterButton;
    EntityEvents::AddButton<RoomCodeHideEntryEvent>(entry, "Cancel", "settingsCancel");
    panel->Message = Ui::Label(entry, "Message");
    panel->Message->SetColor(UiSurface::Warning);
  });
  return panel;
}

// Counter and join button exclude each other. The entry closes in both cases, so no typed code or
// message carries over.
void RoomCodePanel::ShowRoom(bool isInRoom) {
  UiExt::SetActive(*Counter, isInRoom);
  JoinObject->SetActive(!isInRoom);
  HideEntry();
}

// Keeps the typed text and the message, which ShowMessage relies on; only HideEntry clears them.
void RoomCodePanel::ShowEntry() {
  Entry->SetActive(true);
  JoinObject->GetComponent<Button>()->SetInteractable(false);  // the input below has its own button to join
  EnterButton->SetInteractable(true);
  Input->FocusNextFrame();
}

void RoomCodePanel::HideEntry() {
  Entry->SetActive(false);
  JoinObject->GetComponent<Button>()->SetInteractable(true);
  Input->SetText("");
  Message->SetContent("");
}

// Reopens the entry with the rejected code still in the field, so that the player can correct it.
void RoomCodePanel::ShowMessage(const LocalizedKey& key) {
  Message->SetContent(key.Text());
  ShowEntry();
}

void RoomCodePanel::CopyCode() {
  Clipboard::Text = FormatNumber(Counter->Value);
  Counter->SetAmount(-1);
}

}  // namespace game
