/*
 * Builds and controls a panel with a title, a scrolling list of stat lines and a set of
 * sub-panels. ShowList and ShowMessage replace the main content, while the methods for sub-panels
 * go through ShowOnly, which hides the others first. An animator fades the whole panel through
 * triggers, and `ExtraShown` remembers whether the extra panel may come back after HideExtra.
 */
#include "menus/upgrades/stats/item_stats_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/upgrades/stats/stats_panel_texts.h"
#include "menus/upgrades/upgrade_costs.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/growing_scroll.h"

namespace game {
namespace {

Ref<GameObject> StatEntryRowPrefab() {
  return Ui::Prefab<StatEntryRow>("StatEntryRow",
                                  [](StatEntryRow& row, GameObject& object) {
                                    constexpr float height = 48, icon = 32;
                                    row.AddParts(icon);
                                    BoxLayout::KeepHeight(object, height);
                                  })
      ->GetGameObject();
}

// Creates a sub-panel that stays hidden until ShowOnly, or the widget itself, switches it on.
template <class T>
Ref<T> AddSubPanel(GameObject& parent, std::string_view name) {
  return Ui::Add<T>(parent, name, [](T& panel) {
    constexpr float height = 48;
    UiExt::SetActive(panel, false);
    BoxLayout::KeepHeight(*panel.GetGameObject(), height);
    // Only types with a member `Text` get a label. The test depends on the template parameter, so
    // a type without the member skips this line instead of failing to compile.
    if constexpr (requires { panel.Text; }) panel.Text = Ui::Label(*panel.GetGameObject(), "Label");
  });
}

/// Fades in the panel when it gets new content.
Controller PanelClips() {
  Controller clips;
  clips.State("Rest");
  // Each trigger has a state of its own with the same fade, in which the opacity of the panel
  // rises from 0 to 1.
  for (std::string_view trigger :
       {ItemStatsPanel::FirstTrigger, ItemStatsPanel::SecondTrigger, ItemStatsPanel::ThirdTrigger})
    clips.State(trigger, 0.2f).On(trigger).Write(&CanvasGroup::Alpha, 0, 1);
  // Opacity starts and ends at 1 here, so HideAll leaves the panel fully visible, even if it
  // interrupts a fade.
  clips.State("Empty").On(ItemStatsPanel::HideAllTrigger).Write(&CanvasGroup::Alpha, 1, 1);
  return clips;
}

}  // namespace

void StatEntryRow::AddParts(float iconSize) {
  GameObject& line = *GetGameObject();
  BoxLayout::Line(line);
  Icon = Ui::Icon(line, "Icon");
  BoxLayout::KeepSize(*Icon->GetGameObject(), {iconSize, iconSize});
  NameText = Ui::Label(line, "Name");
  // The name takes the free width, which pushes the count and the extra text to the end of the
  // line.
  BoxLayout::TakeRest(*NameText->GetGameObject());
  CountText = Ui::Label(line, "Count");
  ExtraText = Ui::Label(line, "Extra");
  ExtraObject = ExtraText->GetGameObject();
}

// Expects a new row, as Fill creates: a count of 0 switches the count text off, and a later call
// would not switch it on again.
void StatEntryRow::Show(const StatLine& line) {
  NameText->SetContent(line.Name);
  if (line.Count != 0) {
    CountText->SetContent(FormatText("x{0}", line.Count));
  } else {
    CountText->SetEnabled(false);
  }
  ExtraObject->SetActive(!line.Extra.empty());
  if (!line.Extra.empty()) ExtraText->SetContent(line.Extra);
  Icon->SetKey(line.IconKey);
}

void StatEntryListBuilder::Clear() { SceneObjectUtil::DestroyChildren(ListRoot->GetTransform()); }

// Adds rows after the existing ones, so call Clear first to replace the list, as ShowList does.
void StatEntryListBuilder::Fill(const std::vector<StatLine>& lines) {
  for (const StatLine& line : lines) {
    // `true` also finds the row if its object is inactive.
    Instantiate(RowPrefab, ListRoot->GetTransform())->GetComponentInChildren<StatEntryRow>(true)->Show(line);
  }
}

void PanelCountLabel::Set(std::int32_t value, std::int32_t second, bool useSecondSuffix) {
  // The placeholders differ between the formats: in `FormatB`, {0} is `second` and {1} is `value`,
  // while in `FormatA`, {0} is `value`. With value 5 and second 2, `FormatB` receives 2 and then
  // 5.
  Text->SetContent(second != 0 ? FormatText(Culture::Current(), FormatB, second, value)
                               : FormatText(Culture::Current(), FormatA, value));
  // The suffix is appended to the current content, so the text must be set first, and a second
  // call would add another suffix.
  AppendSuffix(useSecondSuffix);
}

void PanelCountLabel::AppendSuffix(bool useSecondSuffix) {
  Text->SetContent(Text->Content() + " " + (useSecondSuffix ? SuffixB : SuffixA).Text());
}

void ChartLabel::Show(double value, std::int32_t count, const Boxed& extra) {
  // Without a count, the value moves from {1} to {0} and the extra from {2} to {1}, so the two
  // formats cannot be exchanged.
  Text->SetContent(count != 0 ? FormatText(Culture::Current(), FormatB, count, value, extra)
                              : FormatText(Culture::Current(), FormatA, value, extra));
}

void CaptionWidget::Show(std::int32_t count) {
  // A count of 0 or less hides the caption, which ShowMessage uses to remove it.
  GetGameObject()->SetActive(count > 0);
  if (count > 0) Text->SetContent(FormatText(CaptionKey.Text(), count));
}

void ItemEntryPanel::Finish() {
  // The copy keeps the function alive if it calls ShowEntity, which replaces `Callback`.
  if (auto callback = Callback) callback();
}

void ToggleRowView::SetValue(std::string_view text) {
  GetGameObject()->SetActive(true);
  GetComponent<Text>()->SetContent(text);
}

Ref<ItemStatsPanel> ItemStatsPanel::Build(GameObject& object) {
  auto panel = object.AddComponent<ItemStatsPanel>();
  BoxLayout::Stack(object, 0);
  // The clips of the animator write the opacity of this group.
  object.AddComponent<CanvasGroup>();
  panel->PanelAnimator = object.AddComponent<Animator>();
  panel->PanelAnimator->Controller = PanelClips();
  panel->DefaultTitleKey = {"statsPanelDefault"};
  panel->RowPrefab = StatEntryRowPrefab();
  panel->TitleText = Ui::Title(object, "Title");
  panel->SubtitleText = Ui::Label(object, "Subtitle");
  panel->SubtitleText->SetColor(UiSurface::QuietText);
  panel->MessageObject = Ui::Label(object, "Message", "statsPanelMessage")->GetGameObject();
  // Four lines and a part of the fifth, so that the player sees that the list scrolls.
  constexpr float mostHeight = 240;
  panel->ListRoot = Ref(&GrowingScroll::BuildColumn(*Ui::Child(object, "List"), mostHeight));
  panel->CountCaption = AddSubPanel<CaptionWidget>(object, "CountCaption");
  panel->CountCaption->CaptionKey = {"statsPanelCount"};
  panel->ChartPanel = AddSubPanel<ChartLabel>(object, "Chart");
  panel->CountPanel = AddSubPanel<PanelCountLabel>(object, "Count");
  panel->EntityPanel = AddSubPanel<ItemEntryPanel>(object, "Entry");
  Ui::Action(*panel->EntityPanel->GetGameObject(), "Seen", "back", panel->EntityPanel, &ItemEntryPanel::Finish);
  // "Extra" and "Info" are empty containers at this point; only their transforms are kept.
  panel->ExtraPanel = Ui::Hidden(object, "Extra")->GetTransform();
  panel->InfoPanel = Ui::Hidden(object, "Info")->GetTransform();
  panel->BackButton = Ui::AddButton(object, "Done", "back");
  UiExt::SetActive(*panel->BackButton, false);
  StatsPanelTexts::AddTo(*panel);
  return panel;
}

void ItemStatsPanel::Open() {
  // The frame is optional, and Build does not set it.
  if (Frame) Frame->SetActive(true);
  PlayTrigger();
}

void ItemStatsPanel::Close() {
  // HideAll also clears `ExtraShown`, so RestoreExtra cannot bring back the extra panel after the
  // panel has been closed.
  HideAll();
  if (Frame) Frame->SetActive(false);
}

// Leaves the sub-panels as they are, so a list can stand together with a chart or a count.
// ShowMessage, in contrast, hides them.
void ItemStatsPanel::ShowList(std::string_view title, std::string_view subtitle, const std::vector<StatLine>& lines) {
  TitleText->SetContent(title);
  SubtitleText->SetContent(subtitle);
  MessageObject->SetActive(false);
  Clear();
  Fill(lines);
}

void ItemStatsPanel::ShowMessage(std::string_view title) {
  HideAll();
  Clear();
  CountCaption->Show(0);
  TitleText->SetContent(title);
  SubtitleText->SetContent("");
  MessageObject->SetActive(true);
}

void ItemStatsPanel::HideAll() {
  ExtraShown = false;
  // The sub-panels have different types, so they are held as components here. The count caption is
  // not among them; ShowOnly and ShowMessage set it separately.
  const Ref<Component> subPanels[] = {ChartPanel, ExtraPanel, InfoPanel, CountPanel, EntityPanel, BackButton};
  for (const Ref<Component>& subPanel : subPanels) UiExt::SetActive(*subPanel, false);
  PanelAnimator->SetTrigger(HideAllTrigger);
}

void ItemStatsPanel::HideExtra() { UiExt::SetActive(*ExtraPanel, false); }

void ItemStatsPanel::RestoreExtra() {
  // HideExtra keeps `ExtraShown`, so the panel returns here. If another sub-panel has been shown
  // in between, HideAll has cleared the flag and nothing happens.
  if (ExtraShown) UiExt::SetActive(*ExtraPanel, true);
}

// Hiding comes first, because the requested sub-panel is itself among those that HideAll switches
// off.
void ItemStatsPanel::ShowOnly(const Component& subPanel, std::int32_t captionCount) {
  HideAll();
  CountCaption->Show(captionCount);
  UiExt::SetActive(subPanel, true);
}

void ItemStatsPanel::ShowChart(std::int32_t count, double value, std::int32_t captionCount, const Boxed& extra) {
  ShowOnly(*ChartPanel, captionCount);
  ChartPanel->Show(value, count, extra);
}

void ItemStatsPanel::ShowCount(std::int32_t count, std::int32_t value, std::int32_t captionCount,
                               bool useSecondSuffix) {
  ShowOnly(*CountPanel, captionCount);
  CountPanel->Set(value, count, useSecondSuffix);
}

void ItemStatsPanel::ShowEntity(std::int64_t id, std::int32_t count, std::function<void()> callback) {
  // The data is complete before the panel becomes visible. The new callback replaces that of the
  // previous entry, and it may be empty, since Finish checks it.
  EntityPanel->Id = id;
  EntityPanel->Count = count;
  EntityPanel->Callback = std::move(callback);
  ShowOnly(*EntityPanel);
}

void ItemStatsPanel::ShowExtra() {
  ShowOnly(*ExtraPanel);
  // This must follow ShowOnly, whose call of HideAll resets the flag.
  ExtraShown = true;
}

void ItemStatsPanel::ShowInfo() { ShowOnly(*InfoPanel); }
void ItemStatsPanel::ShowBackButton() { ShowOnly(*BackButton); }

void ItemStatsPanel::PlayTrigger() { PanelAnimator->SetTrigger(FirstTrigger); }
void ItemStatsPanel::PlayTriggerB() { PanelAnimator->SetTrigger(SecondTrigger); }
void ItemStatsPanel::PlayTriggerC() { PanelAnimator->SetTrigger(ThirdTrigger); }

// Build does not call this, so the button has no action until then. Call it once, because it adds
// a listener and does not replace one.
void ItemStatsPanel::BindBackButton() { BackButton->OnClick.AddListener(this, &ItemStatsPanel::ShowDefault); }

}  // namespace game
