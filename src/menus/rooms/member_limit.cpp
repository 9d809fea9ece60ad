/*
 * Keeps the controls for inviting players in step with the size of the party and the room. One
 * system reacts to the party's member count: it shows a hint at the limit and switches the labels
 * that invite. The other shows a free slot while the room has a place, and marks requests that are
 * still open. Parties, rooms, labels and slots can appear in any order, so both systems work out
 * the state again when a view appears, besides reacting to changes.
 */
#include "menus/rooms/member_limit.h"

#include <algorithm>

#include "framework/engine/entity.h"
#include "framework/system.h"
#include "menus/account/user_level_view.h"
#include "menus/players/pointer_hint.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "ui/popups/popup_events.h"
#include "ui/text/state_captions.h"

namespace game {

REGISTER(CountLimitComponent);
REGISTER(CountLimitEvent);
REGISTER(LimitLockEvent);
REGISTER(LimitUnlockEvent);
REGISTER(LimitRequestMarker);
REGISTER(LimitExtraMarker);

namespace {

// A party of 4 is full; with 3 members the labels still invite.
constexpr int MostAllowed = 4;

/// Shows a hint when the party is full, and disables the labels that invite more players.
class LimitHintSystem : public EntityLookup {
 public:
  struct CountNode : Node {
    Has<CountLimitComponent> Count;
  };
  struct LabelNode : Node {
    Has<ServiceTextLabel> Label;
    // The label on the user's own card has no anchor, so it stays enabled when the party is full.
    Has<PointerHintAnchor> Anchor;
  };
  struct HintNode : Node {
    Has<PointerHint> Hint;
  };
  struct AnchorNode : Node {
    Has<PointerHintAnchor> Anchor;
  };
  using EachLabel = Each<All<LabelNode>>;  // one label on each party card

  LimitHintSystem() {
    On<&LimitHintSystem::ShowHint>();
    On<&LimitHintSystem::SwitchLabel>();
    On<&LimitHintSystem::Lock>();
    On<&LimitHintSystem::Unlock>();
    On<&LimitHintSystem::ReleaseNewLabel>();
    On<&LimitHintSystem::ReleaseWithCount>();
    On<&LimitHintSystem::ReleaseWithHint>();
  }

  void ShowHint(CountLimitEvent&, CountNode& count, All<HintNode> hint, Each<All<AnchorNode>> anchor,
                All<NodeList<NodeWith<PopupOpenMarker>>> windows) {
    // Below the limit the hint is hidden whether or not a window is open. At the limit with an
    // open window, the hint is left as it is.
    if (count.Count->Count < MostAllowed) return hint->Hint->Hide();
    // An open window covers the party card, and the hint would cover the window.
    if (windows.empty()) hint->Hint->ShowAt(anchor->Anchor->Position(), {0, 1}, 1);
  }
  void SwitchLabel(CountLimitEvent&, CountNode& count, EachLabel label) {
    label->Label->SetActiveState(count.Count->Count < MostAllowed);
  }
  // Locking goes through `SetInteractable`, while the member count goes through `SetActiveState`.
  // Unlocking therefore does not touch the state that the count has set.
  void Lock(LimitLockEvent&, CountNode&, EachLabel label, All<HintNode> hint) {
    label->Label->SetInteractable(false);
    hint->Hint->Hide();
  }
  void Unlock(LimitUnlockEvent&, CountNode&, EachLabel label) { label->Label->SetInteractable(true); }
  void ReleaseNewLabel(ComponentAddedEvent&, LabelNode& label, All<NodeList<CountNode>> counts) {
    // Without a party there is no count to reach the limit, so `none_of` is true and the label is
    // active.
    label.Label->SetActiveState(std::ranges::none_of(counts, [](const CountNode& count) {
      return count.Count->Count >= MostAllowed;  // the label did not exist yet when the count changed
    }));
  }
  // Once the party is gone, no limit applies, and no further count event would switch the labels
  // back.
  void ReleaseWithCount(ComponentRemovedEvent&, CountNode&, EachLabel label) { label->Label->SetActiveState(true); }
  void ReleaseWithHint(ComponentRemovedEvent&, HintNode&, EachLabel label) { label->Label->SetActiveState(true); }
};
INSTALL("MenuScreensInstaller.Install", 500, LimitHintSystem);

/// Shows a free place while the room has one.
class LimitSlotSystem : public EntityLookup {
 public:
  using SlotNode = NodeWith<LimitSlotView>;
  using RoomNode = NodeWith<RoomSettingsComponent>;
  struct LabelNode : Node {
    Has<LimitExtraMarker> Extra;
    Has<LocalizedStateLabel> Label;
  };
  struct HintNode : Node {
    Has<PointerHint> Hint;
  };
  using MemberNode = NodeWith<RoomMemberComponent>;
  using RequestNode = NodeWith<LimitRequestMarker>;
  using Members = All<NodeList<MemberNode>>;
  using Requests = All<NodeList<RequestNode>>;
  using Hint = All<Optional<HintNode>>;
  using Slot = Each<All<SlotNode>>;  // one slot on each party card

  LimitSlotSystem() {
    On<&LimitSlotSystem::OnSlotShown>();
    On<&LimitSlotSystem::OnRequestShown>();
    On<&LimitSlotSystem::OnRoomEntered>();
    On<&LimitSlotSystem::OnMemberAdded>();
    On<&LimitSlotSystem::OnMemberRemoved>();
    On<&LimitSlotSystem::OnRequestAdded>();
    On<&LimitSlotSystem::OnRequestRemoved>();
    On<&LimitSlotSystem::OnExtraAdded>();
    On<&LimitSlotSystem::OnExtraRemoved>();
  }

  // A slot can appear after the room and its members, so its state is worked out from what exists
  // now. If the room comes later, `OnRoomEntered` does the same for each slot.
  void OnSlotShown(ComponentAddedEvent&, SlotNode& slot, All<RoomNode> room, Members members, Hint hint) {
    SetVisible(HasPlace(*room, members), *slot.Its, hint);
  }
  void OnRequestShown(ComponentAddedEvent&, SlotNode& slot, Requests requests) {
    ShowRequest(*slot.Its, !requests.empty());
  }
  void OnRoomEntered(ComponentAddedEvent&, RoomNode& room, Slot slot, Members members, Hint hint) {
    SetVisible(HasPlace(room, members), *slot->Its, hint);
  }
  void OnMemberAdded(ComponentAddedEvent&, MemberNode&, Slot slot, All<RoomNode> room, Members members, Hint hint) {
    SetVisible(HasPlace(*room, members), *slot->Its, hint);
  }
  void OnMemberRemoved(ComponentRemovedEvent&, MemberNode& left, Slot slot, All<RoomNode> room, Members members,
                       Hint hint) {
    // The leaving member is still listed during this event; without leaving it out, a full room
    // would seem to stay full.
    SetVisible(HasPlace(*room, members, left.Entity), *slot->Its, hint);
  }
  void OnRequestAdded(ComponentAddedEvent&, RequestNode&, Slot slot) { ShowRequest(*slot->Its, true); }
  void OnRequestRemoved(ComponentRemovedEvent&, RequestNode&, Slot slot, Requests requests) {
    // The request being removed is still in the list, so a size of 1 means that it was the last.
    // With 2, another player has yet to answer, and the mark stays.
    if (requests.size() == 1) ShowRequest(*slot->Its, false);
  }
  void OnExtraAdded(ComponentAddedEvent&, LabelNode& label) { label.Label->SetExtraVisible(true); }
  void OnExtraRemoved(ComponentRemovedEvent&, LabelNode& label) { label.Label->SetExtraVisible(false); }

 private:
  /// Whether the room has a free place. `left` is leaving, but still in the list of members.
  static bool HasPlace(const RoomNode& room, const Members& members, const IEntity* left = nullptr) {
    auto user = CurrentUser::Entity();
    // Counts the members other than the user and the one who is leaving. Without a current user,
    // everyone else counts.
    const auto others = std::ranges::count_if(members, [&](const MemberNode& member) {
      return member.Entity != left && (!user || member.Its->UserId != user->Id());
    });
    // One place is kept for the user, whether or not the user is already listed as a member. With
    // a limit of 4, two others leave a place (2 < 3), and three others do not (3 < 3 is false). A
    // limit of 0 or 1 leaves no place at all.
    return others < room.Its->Settings.PrimaryLimit - 1;
  }
  static void ShowRequest(const LimitSlotView& view, bool isShown) {
    if (view.Request) view.Request->SetActive(isShown);
  }
  static void SetVisible(bool visible, LimitSlotView& view, const Hint& hint) {
    view.Slot->SetActive(visible);
    // A hint has nothing to point out once the slot is hidden. This system does not show the hint
    // again; it only hides it.
    if (!visible && hint) hint->Hint->Hide();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LimitSlotSystem);

}  // namespace
}  // namespace game
