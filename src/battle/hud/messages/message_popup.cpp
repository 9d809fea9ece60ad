/*
 * Routes announcements to popups and shows them one at a time. An announcement picks a popup, by
 * its code or as the one for texts, and schedules a HudPopupMessageEvent on the entity of that
 * popup. The event fills and shows the popup and closes the others. Show sets the texts at once
 * but starts the animation at the end of the frame, and the animation in turn calls SpawnExtra and
 * DestroyExtra.
 */
#include "battle/hud/messages/message_popup.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "ui/animation/clips.h"

namespace game {

REGISTER(HudTextAnnouncementEvent);
REGISTER(HudCodedAnnouncementEvent);
REGISTER(AnnouncementCodeComponent);

void HudTagSource::ApplyTo(IEntity& entity) const {
  if (!Tag || Tag->empty()) return;
  entity.AddComponentOf<HudTagComponent>([&](auto& component) { component.Tag = *Tag; });
}

// Value 50 with code 100 counts to 50 and puts 100 into the detail; `text` is used only if the
// code is not above 0. An empty title keeps the old one, while an empty detail is hidden.
void HudMessagePopup::Show(int value, int code, std::string_view text) {
  if (std::string title = TitleKey.Text(); !title.empty()) TitleText->SetContent(title);
  Counter->GetGameObject()->SetActive(true);
  value != 0 || code != 0 ? Counter->AnimateTo(value) : Counter->SetImmediate(0);
  Counter->GetGameObject()->SetActive(value != 0 || code != 0);  // announcements with a text have no number
  if (code > 0) {
    DetailText->SetContent(FormatText(DetailKey.Text(), code));
    DetailText->GetGameObject()->SetActive(true);
  } else {
    if (!text.empty()) DetailText->SetContent(FormatText(DetailKey.Text(), text));
    DetailText->GetGameObject()->SetActive(!text.empty());
  }
  // A second call in the same frame replaces the first, so the trigger is set once.
  StopPending();
  pendingShow = StartCoroutine(ShowAtEndOfFrame());
}

Routine HudMessagePopup::ShowAtEndOfFrame() {
  co_await EndOfFrame();
  Animator->SetTrigger(ShowTrigger);
}

void HudMessagePopup::Close() {
  // Without this, a Show from the same frame would open the popup again after it was closed.
  StopPending();
  Animator->SetTrigger(HideTrigger);
}

void HudMessagePopup::StopPending() {
  StopCoroutine(pendingShow);
  pendingShow = {};
}

void HudMessagePopup::SpawnExtra() {
  // Removes an extra object left from an earlier showing, so that the popup has at most one.
  DestroyExtra();
  if (ExtraPrefab && !KeepPrefab) ExtraInstance = Instantiate(ExtraPrefab);
}
void HudMessagePopup::DestroyExtra() {
  if (ExtraInstance) Destroy(ExtraInstance);
  ExtraInstance = {};
}

void HudMessagePopup::OnDisable() {
  // The animation may not get to DestroyExtra once the popup is disabled, and the extra object
  // would remain.
  StopPending();
  DestroyExtra();
}

namespace {

class HudMessageTextSystem : public EntityLookup {
 public:
  struct PopupNode : Node {
    Has<HudMessagePopup> Popup;
  };
  struct TableNode : Node {
    Has<PopupTableComponent> Table;
  };
  struct TaggedPopupNode : PopupNode {
    Has<HudTagSource> Source;
  };
  struct ExtraPopupNode : PopupNode {
    Has<PopupExtraPrefab> Extra;
  };
  struct SuppressionNode : Node {
    Has<PopupSuppression> Suppression;
  };
  struct TextTargetNode : Node {
    Has<TextPopupComponent> Target;
  };
  struct CodeNode : Node {
    Has<AnnouncementCodeComponent> Announcement;
  };
  struct DefaultTargetNode : Node {
    Has<DefaultPopupComponent> Target;
  };

  HudMessageTextSystem() {
    On<&HudMessageTextSystem::FillTable>();
    On<&HudMessageTextSystem::TagPopup>();
    On<&HudMessageTextSystem::SetExtraPrefab>();
    On<&HudMessageTextSystem::CloseOthers>();
    On<&HudMessageTextSystem::CloseOlder>();
    On<&HudMessageTextSystem::ShowMessage>();
    On<&HudMessageTextSystem::AnnounceText>();
    On<&HudMessageTextSystem::AnnounceCode>();
  }

  void FillTable(ComponentAddedEvent&, TableNode& node) {
    popupByCode.clear();
    for (const PopupOfCode& entry : node.Table->Entries) popupByCode.Add(entry.Code, entry.Popup);
  }
  void TagPopup(ComponentAddedEvent&, TaggedPopupNode& popup) { popup.Source->ApplyTo(*popup.Entity); }
  void SetExtraPrefab(ComponentAddedEvent&, ExtraPopupNode& popup) { popup.Popup->ExtraPrefab = popup.Extra->Prefab; }

  // Only one popup is visible at a time.
  void CloseOthers(HudPopupMessageEvent&, PopupNode& shown, Each<All<PopupNode>> other) {
    // `other` runs over the shown popup too, which must stay open.
    if (shown.Entity != other->Entity) other->Popup->Close();
  }
  void CloseOlder(ComponentAddedEvent&, PopupNode& added, Each<All<PopupNode>> other) {
    if (added.Entity->Id() != other->Entity->Id()) other->Popup->Close();
  }
  void ShowMessage(HudPopupMessageEvent& message, PopupNode& popup, Self<SuppressionNode> state) {
    if (!state->Suppression->Suppressed) popup.Popup->Show(message.Value, message.Code, message.Text);
  }

  void AnnounceText(HudTextAnnouncementEvent& announcement, Node&, All<TextTargetNode> display) {
    SendPopupMessage(display->Target->Popup, 0, 0, announcement.Text);
  }
  void AnnounceCode(HudCodedAnnouncementEvent& announcement, CodeNode& source, All<DefaultTargetNode> display) {
    int code = source.Announcement->Code;
    Ref<GameObject>* target = popupByCode.Find(code);
    // With only code 100 in the table, code 30 is dropped here and code 41 goes to the default
    // popup.
    if (!target && code <= PopupTableComponent::LastTableCode) return;
    SendPopupMessage(target ? *target : display->Target->Popup, announcement.Value, code, "");
  }

 private:
  void SendPopupMessage(const Ref<GameObject>& popup, int value, int code, std::string_view text) {
    HudPopupMessageEvent message;
    message.Value = value;
    message.Code = code;
    message.Text = text;
    // The popup object itself must have an EntityBehaviour that already has its entity.
    ScheduleEvent(message, *popup->GetComponent<EntityBehaviour>()->Entity);
  }

  OrderedMap<int, Ref<GameObject>> popupByCode;
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 63, HudMessageTextSystem);

}  // namespace game
