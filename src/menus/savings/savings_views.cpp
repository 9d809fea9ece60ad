/*
 * Builds the savings panel and holds the state of its widgets: the two-layer bar, the member rows,
 * their list and the completion line. Amounts come from outside through setters; the views format
 * them and animate towards them. A click on a row changes the animator's selection flag first and
 * then sends RowSelectedEvent, on which the preview is computed. Confirming exchanges the preview
 * marker for MarkedComponent. The builders at the end create the objects and wire the clicks, and
 * the names they give must match the paths used by RowClips.
 */
#include "menus/savings/savings_views.h"

#include <algorithm>

#include "account/notices/notice_cards.h"
#include "framework/engine/system_target.h"
#include "menus/items/pending_purchase.h"
#include "menus/results/progress_ring.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/slider.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/color_tags.h"
#include "ui/text/plural_forms.h"

namespace game {

// A total of 0 gives 0 instead of a division by zero. The share is not limited to 1: 150 of 100
// gives 1.5.
float DualSliderBar::ShareOf(std::int64_t value, std::int64_t total) {
  return total == 0 ? 0 : static_cast<float>(value) / static_cast<float>(total);
}

// Sets only the targets and the text; Update moves the sliders there over the next frames. A back
// target of 0 removes a preview.
void DualSliderBar::Init(std::int64_t value, std::int64_t total) {
  Value = value;
  Total = total;
  BackTarget = 0;
  FrontTarget = ShareOf(value, total);
  RefreshText(value, total);
}

// The back slider keeps the present value while the front one drops, so the strip between them is
// the gift. With 140 of 200 and a gift of 20, the targets are 0.7 and 0.6. Value stays 140, so a
// repeated preview does not subtract twice.
void DualSliderBar::PreviewDecrease(std::int64_t amount) {
  BackTarget = ShareOf(Value, Total);
  FrontTarget = ShareOf(Value - amount, Total);
  RefreshText(Value - amount, Total);
}

// The targets are kept, so the next Update starts filling both sliders from 0 again.
void DualSliderBar::ResetSliders() {
  FrontSlider->SetValue(0);
  BackSlider->SetValue(0);
}

void DualSliderBar::RefreshText(std::int64_t value, std::int64_t total) {
  ValueText->SetContent(FormatText("{0} / {1}", value, total));
}

// Dividing by the distance turns the interpolation into a constant speed: at a distance of 0.5 and
// a step of 0.1, the factor 0.2 moves the slider by 0.1. A distance of 0 is skipped because it
// cannot be a divisor.
void DualSliderBar::Update() {
  auto move = [&](Slider& slider, float target) {
    const float distance = std::abs(slider.Value() - target);
    if (distance != 0) slider.SetValue(Mathf::Lerp(slider.Value(), target, Time::DeltaTime() * Speed / distance));
  };
  move(*FrontSlider, FrontTarget);
  move(*BackSlider, BackTarget);
}

// Reaches the rows through the event system, whose handler calls ClearSelection on each of them,
// so a row needs no reference to the list.
static void ClearAllSelections() {
  EngineAccess::CallEngineGenericWithArg<PoolClearSelectionEvent>(*SystemTarget::Create());
}

// The shown number stops at the total, so 120 of 100 reads "100 / 100", while IsComplete uses the
// full value.
void ProgressEntryView::SetProgress(std::string_view name, std::int64_t done, std::int64_t total) {
  NameText->SetContent(name);
  const std::string text =
      FormatText("{0} / {1}", std::min(static_cast<float>(done), static_cast<float>(total)), total);
  if (text != ProgressText->Content()) {
    ProgressText->SetContent(text);
    // A changed amount makes the selected row's preview outdated. An equal text leaves the
    // selection alone, so a refresh without changes does not disturb the player.
    ClearSelection();
  }
  IsComplete = done >= total;
  ProgressText->SetColor(IsComplete ? Color::White : IncompleteColor);
  Icon->SetColor(ProgressText->Color());
  CompleteObject->SetActive(IsComplete);
  IncompleteObject->SetActive(!IsComplete);
}

void ProgressEntryView::SetContributors(std::int64_t count, const std::vector<std::string>& names) {
  if (count == 0) return ContributorsText->SetContent("");
  std::string text = FormatText("{0} {1} ", CountText(count), ContributorsKey.Text());
  // The last name is recognised by its address, not by its text, so two contributors with the same
  // name still get a comma between them. Markup is removed because this label, unlike the name
  // label, does not have rich text switched off.
  for (const std::string& name : names) text += WithoutMarkup(name) + (&name == &names.back() ? "" : ", ");
  ContributorsText->SetContent(text);
}

// The mode is the index into both key lists: false takes the texts for giving, true those for
// buying. Both values are kept for the handler that runs after confirmation.
void ProgressEntryView::SetInfo(std::int64_t count, bool mode) {
  InfoCount = count;
  InfoMode = mode;
  InfoText->SetContent(FormatText(At(InfoKeys, mode).Text(), CountText(count)));
  ConfirmText->SetContent(At(ConfirmKeys, mode).Text());
}

// The number is made bold first and then placed in the text for its plural form. Forms other than
// One and Few use the text for many.
std::string ProgressEntryView::CountText(std::int64_t count) const {
  const PluralForm form = PluralForms::FormFor(static_cast<int>(count));
  const LocalizedKey& key = form == PluralForm::One   ? CountKeyOne
                            : form == PluralForm::Few ? CountKeyFew
                                                      : CountKeyMany;
  return FormatText(key.Text(), FormatText("<b>{0}</b>", count));
}

// The animator flag is the only record of the selection, so the look of the row and the logic
// cannot differ.
bool ProgressEntryView::IsSelected() const { return GetComponent<Animator>()->GetBool(SelectedFlag); }

// InfoCount and InfoMode survive, because the transfer reads them after clearing. Removing the
// marker makes Confirm ineffective until the next preview.
void ProgressEntryView::ClearSelection() {
  GetComponent<Animator>()->SetBool(SelectedFlag, false);
  InfoText->SetContent("");
  GetComponent<EntityBehaviour>()->Entity->RemoveComponentIfPresent<PoolPreviewedMarker>();
}

void ProgressEntryView::ToggleSelection() {
  if (IsSelected()) return ClearSelection();
  // Has to come before the flag is set, because it clears this row as well.
  ClearAllSelections();
  GetComponent<Animator>()->SetBool(SelectedFlag, true);
}

// The first row has no line above it and its own height, so this must be updated whenever the
// order or the first row changes.
void ProgressEntryView::SetFirst(bool isFirst) {
  SeparatorObject->SetActive(!isFirst);
  GetComponent<LayoutElement>()->SetPreferredHeight(isFirst ? FirstHeight : Height);
}

// Requires a preview, so that an amount is known. The preview marker is taken away at once, which
// makes a second click do nothing.
void ProgressEntryView::Confirm() {
  IEntity& row = *GetComponent<EntityBehaviour>()->Entity;
  if (!row.HasComponentOf<PoolPreviewedMarker>()) return;
  row.RemoveComponentOf<PoolPreviewedMarker>();
  row.AddComponentIfAbsent<MarkedComponent>();
}

Ref<ProgressEntryView> ProgressEntryList::AddRow() {
  const Ref<ProgressEntryView> row = Instantiate(RowPrefab, Container);
  UiExt::SetActive(*row, true);
  Rows.push_back(row);
  // Runs after the row has been stored, since the height is computed from Rows.
  Relayout();
  return row;
}

void ProgressEntryList::RemoveRow(const Ref<ProgressEntryView>& row) {
  // The row leaves the list before Relayout, so that the next one can become the first.
  std::erase(Rows, row);
  UiExt::SetActive(*row, false);  // at once, because Destroy runs at the end of the frame
  Destroy(row->GetGameObject());
  Relayout();
}

void ProgressEntryList::Relayout() {
  for (const Ref<ProgressEntryView>& row : Rows) row->SetFirst(row == Rows.front());
  // Three rows need FirstHeight + 2 * Height. The signed size matters for an empty list, where the
  // count is -1 instead of a huge number, and the clamp then prevents a negative height.
  const float height = ProgressEntryView::FirstHeight + (std::ssize(Rows) - 1) * ProgressEntryView::Height;
  // The height is set on the container's parent, so beyond MostHeight the visible area stops
  // growing while the container can be scrolled.
  BoxLayout::KeepHeight(*Container->Parent()->GetGameObject(), Mathf::Clamp(height, 0.0f, MostHeight));
}

// Does not call Relayout, so the area keeps its height until the next row is added or removed.
void ProgressEntryList::Clear() {
  SceneObjectUtil::DestroyChildren(Container);
  Rows.clear();
}

// An empty list, 0 of 0, also counts as all done.
void CompletionPanelView::SetCount(int done, int total) {
  CountText->SetContent(done == total ? AllDoneKey.Text() : FormatText(ProgressKey.Text(), done, total));
}

// The reopen button is the counterpart of the two objects: it appears exactly when they are
// hidden.
void CompletionPanelView::SetState(bool on) {
  UiExt::SetActive(*OnObjectA, on);
  UiExt::SetActive(*OnObjectB, on);
  UiExt::SetActive(*ReopenButton, !on);
}

void CompletionPanelView::Broadcast() { ClearAllSelections(); }
void CompletionPanelView::Reopen() {
  // Run closes the surrounding window, if there is one.
  if (!BackOverride::Run()) ScreenStateManager::Instance()->Reopen();
}
void CompletionPanelView::OnEnable() { ReopenButton->OnClick.AddListener(this, &CompletionPanelView::Reopen); }

void CompletionPanelView::OnDisable() {
  // The button can be destroyed before this view when the panel is taken down.
  if (ReopenButton) ReopenButton->OnClick.RemoveListener(this, &CompletionPanelView::Reopen);
}

namespace {

/// Adds a picture at an edge of the row. The row's layout ignores the picture.
Ref<Image> AddEdge(GameObject& row, std::string_view name, Vector2 low, Vector2 high) {
  const Ref<Image> edge = Ui::Picture(row, name);
  edge->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  Ui::Span(*edge->GetGameObject(), low, high);
  return edge;
}

/// Returns clips that show the amount and the buttons only in the selected row.
Controller RowClips() {
  const auto show = [](bool isSelected) {
    return [=](GameObject& row, float) {
      // The paths are the object names given in BuildRow. Renaming or moving one of these objects
      // there breaks the lookup here.
      for (const char* path : {"Line/Info", "Line/Incomplete/Actions"})
        row.GetTransform()->Find(path)->GetGameObject()->SetActive(isSelected);
      ControlLook::SetChosen(*row.GetTransform()->Find("Line/Select"), isSelected);
    };
  };
  Controller clips;
  // Both states depend on the same flag, so setting it is enough to switch the look; no other code
  // has to show or hide these parts.
  clips.State("Rest").Unless(ProgressEntryView::SelectedFlag).Write(show(false));
  clips.State("Selected").When(ProgressEntryView::SelectedFlag).Write(show(true));
  return clips;
}

void BuildRow(ProgressEntryView& row, GameObject& object) {
  const Ref<ProgressEntryView> self(&row);
  Ui::OwnEntity(object);
  BoxLayout::KeepHeight(object, ProgressEntryView::Height);
  object.AddComponent<Animator>()->Controller = RowClips();
  BoxLayout::Stack(object, 0)->SetChildAlignment(TextAnchor::MiddleLeft);
  object.GetComponent<VerticalLayoutGroup>()->SetSpacing(0);
  object.GetComponent<VerticalLayoutGroup>()->SetPadding({static_cast<int>(Gap::Inside), 0, 0, 0});
  GameObject& line = *Ui::Row(object, "Line");
  BoxLayout::Line(line)->SetSpacing(Gap::Inside);
  // Covers the top hundredth of the row's height. Being outside the layout, it can be hidden for
  // the first row without moving the texts.
  row.SeparatorObject = AddEdge(object, "Separator", {0, 0.99f}, {1, 1})->GetGameObject();
  row.SeparatorObject->GetComponent<Image>()->SetColor(UiSurface::Line);
  const Ref<Button> select = Ui::AddButton(line, "Select");
  const auto selected = object.AddComponent<EntityEventTrigger<RowSelectedEvent>>();
  // Wired before the event, so that the handlers of RowSelectedEvent already see the new selection
  // flag.
  select->OnClick.Wire(self, &ProgressEntryView::ToggleSelection);
  select->OnClick.Wire(selected, &EntityEventTrigger<RowSelectedEvent>::Send);
  row.NameText = select->GetComponentInChildren<Text>(true);
  row.NameText->SetRichText(false);  // off, because a player's name may contain markup
  row.Icon = AddEdge(object, "Icon", {0, 0}, {0.005f, 1});
  row.ProgressText = Ui::Label(line, "Progress");
  row.ContributorsText = Ui::Label(object, "Contributors");
  row.InfoText = Ui::Label(line, "Info");
  BoxLayout::KeepSize(*select->GetGameObject(), {280, 48});
  BoxLayout::TakeRest(*row.ProgressText->GetGameObject());
  row.CompleteObject = Ui::Label(line, "Complete", "savingsReady")->GetGameObject();
  row.IncompleteObject = Ui::Row(line, "Incomplete");
  GameObject& actions = *Ui::Row(*row.IncompleteObject, "Actions");
  for (GameObject* part : {&*row.IncompleteObject, &actions}) BoxLayout::Line(*part);
  const Ref<Button> give = Ui::MakeMain(Ui::AddButton(actions, "Give"));
  row.ConfirmText = give->GetComponentInChildren<Text>(true);
  give->OnClick.Wire(self, &ProgressEntryView::Confirm);
  const Ref<Button> cancel = Ui::AddButton(actions, "Cancel", "navCancel");
  cancel->OnClick.Wire(self, &ProgressEntryView::ClearSelection);
  // Cancelling sends the selection event too. Otherwise the row would be cleared but the bar would
  // go on showing the preview.
  cancel->OnClick.Wire(selected, &EntityEventTrigger<RowSelectedEvent>::Send);
  for (const auto& button : {give, cancel}) BoxLayout::KeepWidth(*button->GetGameObject(), 184);
  // The order is fixed by SetInfo: giving at index 0, buying at index 1. ConfirmKeys must follow
  // the same order.
  row.InfoKeys = {{"savingsToGive"}, {"savingsToBuy"}};
  row.ConfirmKeys = {{"savingsGive"}, {"savingsShowPrice"}};
  row.CountKeyOne = {"savingsUnit"};
  row.CountKeyFew = row.CountKeyMany = {"savingsUnits"};
  row.ContributorsKey = {"savingsFrom"};
}

void BuildBar(DualSliderBar& bar) {
  GameObject& line = *bar.GetGameObject();
  Ui::Label(line, "Caption", "savingsOwn");
  GameObject& track = *Ui::Child(line, "Track");
  // Added first, so that the front slider is drawn over it and only the part beyond the front
  // value stays visible.
  bar.BackSlider = FillBar::AddSlider(track, "Before", UiSurface::Main);
  bar.FrontSlider = FillBar::AddSlider(track, "After", FillBar::FullColor, Color::Clear);
  bar.ValueText = Ui::Label(line, "Value");
  BoxLayout::Line(line)->SetSpacing(Gap::Inside);
  BoxLayout::KeepHeight(track, 32);
  BoxLayout::TakeRest(track);
}

void BuildPrice(PluralCountLabel& price) {
  GameObject& object = *price.GetGameObject();
  BoxLayout::Line(object)->SetSpacing(Gap::Small);
  price.CountText = Ui::Label(object, "Count");
  price.ValueText = Ui::Label(object, "Value");
  price.Template = {"savingsToBuy"};
  price.ValueTemplate = {"savingsPrice"};
  price.OneText = {"savingsUnit"};
  price.FewText = price.ManyText = {"savingsUnits"};
  // Hidden until a price is asked for. Code that looks for this label must therefore include
  // inactive children in the search.
  object.SetActive(false);
}

// Children appear from top to bottom in the order in which they are added, so moving a block here
// also moves it on the screen.
void BuildPanel(SavingsPanel& panel, GameObject& object) {
  Ui::OwnEntity(object);
  BoxLayout::Stack(object, 0)->SetSpacing(Gap::Inside);
  CompletionPanelView& completion = *(panel.Completion = object.AddComponent<CompletionPanelView>());
  Ui::Label(object, "About", "savingsAbout")->SetColor(UiSurface::QuietText);
  Ui::Row(object, "Standing", [&](GameObject& line) {
    BoxLayout::Line(line)->SetSpacing(Gap::Inside);
    completion.OnObjectA = line.GetTransform();
    panel.Ring = ProgressRing::Add(line);
    completion.CountText = Ui::Label(line, "Completed");
    panel.Bar = Ui::Add<DualSliderBar>(line, "Balance", &BuildBar);
    BoxLayout::TakeRest(*panel.Bar->GetGameObject());
  });
  panel.List = object.AddComponent<ProgressEntryList>();
  GameObject& members = *WidgetTree::BuildScrollView(*Ui::Child(object, "Members"))->Content->GetGameObject();
  BoxLayout::Stack(members, 0)->SetSpacing(0);
  // Lets the content grow with its rows, while ProgressEntryList::Relayout limits the visible
  // height around it.
  members.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  panel.List->Container = members.GetTransform();
  panel.List->RowPrefab = Ui::Prefab<ProgressEntryView>("SavingsRow", &BuildRow);
  Ui::Add<PluralCountLabel>(object, "Price", &BuildPrice);
  panel.BuyButton = EntityEvents::AddButton<ContributionProgressBuyEvent>(object, "Buy");
  // The code that writes the price fetches this component and the group below from the button, so
  // both have to be present before the first offer is shown.
  panel.BuyButton->GetGameObject()->AddComponent<PurchaseLock>();
  // The group disables the button while the offered amount would exceed the player's limit.
  panel.BuyButton->GetGameObject()->AddComponent<CanvasGroup>();
  completion.OnObjectB = panel.Ring;
  completion.ReopenButton = Ui::AddButton(object, "Back", "navClose");
  completion.ProgressKey = {"savingsProgress"};
  completion.AllDoneKey = {"savingsAllDone"};
}

}  // namespace

// Returns the object and not the view, so a caller that needs the SavingsPanel has to fetch the
// component from it.
Ref<GameObject> SavingsPanelPrefab() { return Ui::Prefab<SavingsPanel>("Savings", &BuildPanel)->GetGameObject(); }

}  // namespace game
