/*
 * Turns clicks on the rows of a room list into a choice in two steps. The first click remembers
 * the row's id and schedules an event that opens the details and starts the delay; a second click
 * on the same row schedules the matched event, which marks the row as chosen and sends a message.
 * Expiry hides the parts again and forgets the row. Other handlers fill the texts and the running
 * mark when their components change, and Build creates the objects that the handlers work on.
 */
#include "extras/menus/rooms/echo_rows.h"

#include "extras/ui/text/dual_text_label.h"
#include "extras/ui/text/text_lines.h"
#include "framework/system.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/popups/text_message.h"

namespace game {
namespace {

class PanelEchoSystem : public EntityLookup {
 public:
  using RowNode = NodeWith<EchoRow>;
  template <class T>
  struct RowWith : RowNode {
    Has<T> Data;
  };

  PanelEchoSystem() {
    On<&PanelEchoSystem::Echo>();
    On<&PanelEchoSystem::ShowFrame>();
    On<&PanelEchoSystem::ShowChosen>();
    On<&PanelEchoSystem::SendMessage>();
    On<&PanelEchoSystem::ExpireLater>();
    On<&PanelEchoSystem::HideAll>();
    On<&PanelEchoSystem::ShowRunning>();
    On<&PanelEchoSystem::FillLabelOnce>();
    On<&PanelEchoSystem::ShowRange>();
  }

  // A click either completes a pair or starts a new one. Clicks on A and A match; with A, B, B the
  // second click replaces A by B, and the third one matches.
  void Echo(RowSelectedEvent&, RowNode& row) {
    if (!Match(row)) Remember(row);
  }

  void ShowFrame(EchoRememberedEvent&, RowNode& row) {
    row.Its->Frame->SetActive(true);
    row.Its->Hint->SetActive(true);
  }
  void ShowChosen(EchoMatchedEvent&, RowNode& row) {
    row.Its->Hint->SetActive(false);
    row.Its->Chosen->SetActive(true);
  }
  void SendMessage(EchoMatchedEvent&, RowWith<EchoTextComponent>& row) {
    TextMessage message;
    message.Init(row.Data->Text + ": " + ToText(row.Data->Kind));
    ScheduleEventOnNode(message, row);
  }

  void ExpireLater(EchoRememberedEvent&, RowWith<EchoDelayComponent>& row) {
    // The delay counts from the first click. A row without an EchoDelayComponent never gets this
    // event, so its details stay open.
    NewEventOfType<EchoExpiredEvent>().AttachNode(row).ScheduleDelayed(row.Data->Seconds);
  }
  void HideAll(EchoExpiredEvent&, RowNode& node) {
    const EchoRow& row = *node.Its;
    for (const auto& part : {row.Frame, row.Hint, row.Chosen, row.Running, row.Warning}) part->SetActive(false);
    // By now the user may have clicked another row for the first time. That row's id must survive,
    // or its second click would not match.
    if (RememberedId == node.Entity->Id()) RememberedId = Nobody;  // the row's next click counts as the first one again
  }

  // One handler serves both directions: adding the marker shows the part, removing it hides the
  // part.
  void ShowRunning(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, RowWith<ProgressStartedMarker>& row) {
    if (row.Its->Running) row.Its->Running->SetActive(change.Is<ComponentAddedEvent>());
  }
  void FillLabelOnce(ComponentAddedEvent&, RowWith<EchoTextComponent>& row) {
    // Text that the label already has wins over the component's text.
    if (row.Its->Name->FrontText().empty()) row.Its->Name->SetText(row.Data->Text);
  }

  void ShowRange(ComponentAddedEvent&, RowWith<EchoRangeComponent>& node) {
    const EchoRow& row = *node.Its;
    const IntRange& range = node.Data->Range;
    const std::string first = row.LevelsKey.Text() + ToText(range.Start);
    // A range that starts and ends at 5 shows "5" after the localized prefix; one from 5 to 8
    // shows "5-8".
    row.Levels->Show(range.Last() == range.Start ? first : first + "-" + ToText(range.Last()));
    // A row whose progress has started gets its levels but no warning. Otherwise "too low" is
    // tested first and returns, so at most one of the two warnings is set.
    if (node.Entity->HasComponentOf<ProgressStartedMarker>()) return;
    if (!node.Data->IsNotBelow) return row.WarningText->SetValue(row.TooLowKey.Text());
    if (!node.Data->IsNotAbove) row.WarningText->SetValue(row.TooHighKey.Text());
  }

 private:
  // Must differ from the id of every real entity, or the first click on that entity would count as
  // a match.
  static constexpr EntityId Nobody = -1;

  void Remember(RowNode& row) {
    Logger->Format(LogLevel::Debug, "First click on the room row {0}", row.Entity->ToText());
    ScheduleEventOfTypeOnNode<EchoRememberedEvent>(row);
    RememberedId = row.Entity->Id();
  }
  bool Match(RowNode& row) {
    const bool differs = RememberedId != row.Entity->Id();
    Logger->Format(LogLevel::Debug, "Click on the room row {0}, a different row than before: {1}", row.Entity->ToText(),
                   differs);
    if (differs) return false;
    ScheduleEventOfTypeOnNode<EchoMatchedEvent>(row);
    // Forgetting the row here makes a third click on it start a new pair instead of matching
    // again.
    RememberedId = Nobody;
    return true;
  }

  EntityId RememberedId = Nobody;
};
INSTALL("MenuScreensInstaller.Install", 500, PanelEchoSystem);

// Opens and closes the details beside a row on the same events that drive the row's own parts.
class AnchoredRefreshSystem : public EntityLookup {
 public:
  using PartNode = NodeWith<AnchoredPart>;

  AnchoredRefreshSystem() {
    On<&AnchoredRefreshSystem::RefreshAndShow>();
    On<&AnchoredRefreshSystem::Hide>();
  }

  void RefreshAndShow(EchoRememberedEvent&, PartNode& part) {
    // The position is set before the part becomes active, so the part does not appear at an
    // outdated place first.
    Refresh(*part.Its->Rect);
    part.Its->Part->SetActive(true);
  }
  void Hide(EchoExpiredEvent&, PartNode& part) { part.Its->Part->SetActive(false); }

 private:
  /// Computes the position from the anchors again.
  static void Refresh(RectTransform& rect) { rect.SetAnchoredPosition(rect.AnchoredPosition()); }
};
INSTALL("MenuScreensInstaller.Install", 500, AnchoredRefreshSystem);

}  // namespace

REGISTER(EchoTextComponent);
REGISTER(EchoDelayComponent);
REGISTER(EchoRangeComponent);

// HideAll and the other handlers use these parts directly, so a row needs them set. OwnEntity
// therefore comes last, when the references are filled.
Ref<EchoRow> EchoRow::Build(GameObject& object) {
  auto row = object.AddComponent<EchoRow>();
  row->Frame = Ui::Hidden(object, "Frame", [](GameObject& frame) { frame.AddComponent<Image>(); });
  Ui::Row(object, "Line", [&](GameObject& line) {
    row->Name = Ui::Add<DualTextLabel>(line, "Name", [](DualTextLabel& name) {
      name.Front = Ui::Label(*name.GetGameObject(), "Front");
      name.Back = Ui::HiddenLabel(*name.GetGameObject(), "Back");
    });
    const Ref<Text> levels = Ui::HiddenLabel(line, "Levels");
    row->Levels = levels->GetGameObject()->AddComponent<TextReveal>();
    row->Levels->Label = levels;
    row->Warning = Ui::HiddenLabel(line, "Warning")->GetGameObject();
    // The text component sits on the Warning object itself, so when HideAll deactivates that
    // object, the warning text goes with it.
    row->WarningText = row->Warning->AddComponent<ToggleRowView>();
    row->Running = Ui::HiddenLabel(line, "Running", "roomRunning")->GetGameObject();
    row->Hint = Ui::HiddenLabel(line, "Hint", "roomClickAgain")->GetGameObject();
    row->Chosen = Ui::HiddenLabel(line, "Chosen", "roomJoined")->GetGameObject();
  });
  Ui::OwnEntity(object);
  return row;
}

}  // namespace game
