/*
 * Shows a hint bubble at a given place and ties it to two kinds of limit. The hint itself only
 * positions, captions and hides its bubble; two systems decide when. The first answers attempts to
 * go over a fixed count with the hint and a switched label, and puts the label back when either
 * the count or the hint goes away. The second shows or hides a slot as members and requests come
 * and go, and hides the hint together with the slot.
 */
#include "ui/core/pointer_hint.h"

#include "framework/system.h"
#include "platform/machine/input.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/core/label_views.h"
#include "ui/core/tooltip.h"
#include "ui/core/user_level_view.h"

namespace game {

void HintBubble::Show(bool isModal) {
  IsModal = isModal;
  GetGameObject()->SetActive(true);
}

void PointerHint::SetMode(int mode) {
  // Any mode other than 0 and 1 keeps the target that the bubble had before.
  if (mode == 0) Bubble->Target = AnchorA;
  if (mode == 1) Bubble->Target = AnchorB;
}

void PointerHint::ShowAt(const Vector3& position, const Vector2& pivot, int mode) {
  SetMode(mode);
  Label->SetContent((mode == 0 ? CaptionA : CaptionB).Text());
  for (auto& rectangle : {GetComponent<RectTransform>(), Bubble->GetComponent<RectTransform>()}) {
    rectangle->SetPivot(pivot);
    rectangle->SetPosition(position);
  }
  Bubble->Show(false);
}

void PointerHint::Update() {
  // A press on the hint itself does not close it; a left or right press elsewhere does.
  if (!PointerOver && (Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1))) Hide();
}

namespace {

constexpr int MostAllowed = 4;

/// Says why there cannot be one more.
class LimitHintSystem : public EntityLookup {
 public:
  struct CountNode : Node {
    Has<CountLimitComponent> Count;
  };
  struct LabelNode : Node {
    Has<ServiceTextLabel> Label;
  };
  struct HintNode : Node {
    Has<PointerHint> Hint;
  };
  struct AnchorNode : Node {
    Has<PointerHintAnchor> Anchor;
  };
  LimitHintSystem() {
    On<&LimitHintSystem::ShowHint>();
    On<&LimitHintSystem::SwitchLabel>();
    On<&LimitHintSystem::Lock>();
    On<&LimitHintSystem::Unlock>();
    On<&LimitHintSystem::ReleaseWithCount>();
    On<&LimitHintSystem::ReleaseWithHint>();
  }

  // At a count of 4 the hint appears beside the anchor; at 3 nothing happens here, and SwitchLabel
  // offers the tooltip instead.
  void ShowHint(CountLimitEvent&, CountNode& count, All<HintNode> hint, All<AnchorNode> anchor) {
    if (count.Count->Count >= MostAllowed) hint->Hint->ShowAt(anchor->Anchor->Position(), {0, 1}, 1);
  }
  void SwitchLabel(CountLimitEvent&, CountNode& count, All<LabelNode> label) {
    // The label stays in its inactive state until the count or the hint is removed, see Release.
    if (count.Count->Count >= MostAllowed) return label->Label->SetActiveState(false);
    if (auto tooltip = label->Label->GetComponentInChildren<TooltipSource>()) {
      tooltip->ShowTooltip(Input::MousePosition());
    }
  }
  // The hint goes too, since it explains a button that cannot be pressed while locked.
  void Lock(LimitLockEvent&, CountNode&, All<LabelNode> label, All<HintNode> hint) {
    label->Label->SetInteractable(false);
    hint->Hint->Hide();
  }
  void Unlock(LimitUnlockEvent&, CountNode&, All<LabelNode> label) { label->Label->SetInteractable(true); }
  // The label is optional here, because it may already be gone when the count or the hint is
  // removed.
  void ReleaseWithCount(ComponentRemovedEvent&, CountNode&, All<Optional<LabelNode>> label) { Release(label); }
  void ReleaseWithHint(ComponentRemovedEvent&, HintNode&, All<Optional<LabelNode>> label) { Release(label); }

 private:
  static void Release(const All<Optional<LabelNode>>& label) {
    if (label) label->Label->SetActiveState(true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LimitHintSystem);

/// Offers a place while there is one.
class LimitSlotSystem : public EntityLookup {
 public:
  struct SlotNode : Node {
    Has<LimitSlotView> View;
    Has<MemberLimitComponent> Limit;
  };
  struct LabelNode : Node {
    Has<LimitExtraMarker> Extra;
    Has<LocalizedStateLabel> Label;
  };
  struct HintNode : Node {
    Has<PointerHint> Hint;
  };
  struct MemberNode : Node {
    Has<LimitMemberMarker> Member;
  };
  struct RequestNode : Node {
    Has<LimitRequestMarker> Request;
  };
  using Members = All<NodeList<MemberNode>>;
  using Requests = All<NodeList<RequestNode>>;
  using Hint = All<Optional<HintNode>>;
  using Slot = All<Optional<SlotNode>>;

  LimitSlotSystem() {
    On<&LimitSlotSystem::OnMemberAdded>();
    On<&LimitSlotSystem::OnMemberRemoved>();
    On<&LimitSlotSystem::OnRequestAdded>();
    On<&LimitSlotSystem::OnRequestRemoved>();
    On<&LimitSlotSystem::OnExtraAdded>();
    On<&LimitSlotSystem::OnExtraRemoved>();
  }

  // One place is kept out of the count: with a limit of 4 the slot shows at 2 members and
  // disappears at 3.
  void OnMemberAdded(ComponentAddedEvent&, MemberNode&, Slot slot, Members members, Hint hint) {
    if (slot) SetVisible(std::ssize(members) < slot->Limit->Limit - 1, *slot->View, hint);
  }
  void OnMemberRemoved(ComponentRemovedEvent&, MemberNode&, Slot slot, Members members, Hint hint) {
    // With a limit of 4 and 3 members, one of them leaving, 3 <= 3 shows the slot again. The 2 who
    // stay would also pass the test in OnMemberAdded, so both agree.
    if (slot) SetVisible(std::ssize(members) <= slot->Limit->Limit - 1, *slot->View, hint);  // who leaves still counts
  }
  void OnRequestAdded(ComponentAddedEvent&, RequestNode&, Slot slot, Requests requests) {
    if (slot && !requests.empty()) slot->View->Slot->SetActive(true);
  }
  void OnRequestRemoved(ComponentRemovedEvent&, RequestNode&, Slot slot, Requests requests) {
    // The request being removed is still in the list, so a size of 1 means that none will be left.
    if (slot && requests.size() == 1) slot->View->Slot->SetActive(false);
  }
  void OnExtraAdded(ComponentAddedEvent&, LabelNode& label) { label.Label->SetExtraVisible(true); }
  void OnExtraRemoved(ComponentRemovedEvent&, LabelNode& label) { label.Label->SetExtraVisible(false); }

 private:
  static void SetVisible(bool visible, LimitSlotView& view, const Hint& hint) {
    view.Slot->SetActive(visible);
    // A hint left open would point at a slot that is no longer there.
    if (!visible && hint) hint->Hint->Hide();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LimitSlotSystem);

}  // namespace
}  // namespace game
