/*
 * Shows a reward track as a strip with one tab for each entry, and below it the status, the reward
 * and the sub-entries of the selected tab. CountdownListSystem reacts to changes in the entries,
 * the player's progress and the end time, and mostly rebuilds the whole panel through Fill. Fill
 * first copies level, counter and thresholds into the view and then selects a tab, which makes
 * OnTabSelected draw the rest from these copies. Values from EntryValueEvent are stored on the
 * entries themselves, so a panel that is opened later still finds them. They refresh only the
 * status, without a rebuild.
 */
#include "menus/rewards/reward_track.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/items/item_text_format.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "platform/ui/image.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/tab_buttons.h"
#include "ui/lists/entry_value_event.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_text.h"

namespace game {
namespace {

// Orders start at 0, so the entries with orders 0, 1 and 2 count as beginner entries.
constexpr int BeginnerEntries = 3, SubEntryButtons = 3;
constexpr float BodyWidth = 496;  // the track shows one entry between two arrows
constexpr std::string_view HighlightOn = "<b>", HighlightOff = "</b>";

// Cuts off the fraction, so 12.9 becomes 12. A caller that must not show too little has to round
// up first, as StatusOf does for missing points.
std::string Whole(double value) { return NumberText::FormatLong(TruncToInt64(value)); }
std::string Highlight(const std::string& text) { return FormatText("{0}{1}{2}", HighlightOn, text, HighlightOff); }
int OrderOf(const IEntity& entry) { return PartOf<TrackEntryComponent>(entry).Order; }

// A tab does not keep its entry alive. The returned pointer does, for as long as the caller uses
// the entry, and an entry that is already gone throws here.
std::shared_ptr<IEntity> EntryOf(const Ref<TabView>& tab) {
  auto entry = tab->Value.lock();
  if (!entry) ThrowNullReference("entry of a tab");
  return entry;
}

void AddItemRow(EntityId id, int count, IconTextList& list) {
  if (!EntityLookup::HasEntity(id)) return;  // the item is no longer sold
  const IEntity& item = EntityLookup::GetEntityById(id);
  const auto& texts = PartOf<ItemTextComponent>(item);
  const std::string name = ItemTextFormat::InCategory(ItemTextFormat::CategoryName(&item), texts.Name);
  // For a count of 3 the row reads "Name x 3" with the description on the next line. Trim removes
  // the line break that is left when the description is empty.
  list.AddEntry(Trim(FormatText("{0}{1}\n{2}", name, count > 1 ? FormatText(" x {0}", count) : "", texts.Description)),
                PartOf<ItemIconComponent>(item).Key);
}

Ref<IconTextList> AddIconTextList(GameObject& parent, std::string_view name) {
  const Ref<GameObject> column = Ui::Column(parent, name);
  BoxLayout::Stack(*column, 0);
  auto list = column->AddComponent<IconTextList>();
  list->RowPrefab = Ui::Prefab<IconTextRow>("IconTextRow", [](IconTextRow& row, GameObject& object) {
    row.Icon = Ui::Icon(object, "Icon");
    row.Text = Ui::Label(object, "Text");
    BoxLayout::KeepHeight(object, 64);
    Ui::Place(*row.Icon->GetGameObject(), {0, 0.5f}, {24, 0}, {48, 48});
    Ui::Inset(*row.Text->GetGameObject(), 64, 0);
  });
  return list;
}

/// On an entry: the values of its last EntryValueEvent. The event may arrive while no panel is visible.
struct TrackValueComponent : PlainComponent {
  // Holds the same number on all entries that have this component, because KeepEntryValue
  // overwrites all of them.
  std::int32_t Counter = 0;
  // Belongs to this entry alone. It can raise the entry's threshold but not lower it, see
  // ValueFor.
  double Value = 0;
};

class CountdownListSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<CountdownListView>;
  using EntryNode = NodeWith<TrackEntryComponent>;
  using ValueNode = NodeWith<TrackValueComponent>;
  using ProgressNode = NodeWith<TrackProgressComponent>;

  CountdownListSystem() {
    On<&CountdownListSystem::FindEntryByOrder>();
    On<&CountdownListSystem::FillPanel>();
    On<&CountdownListSystem::RefillPanel>();
    On<&CountdownListSystem::CountDown>();
    On<&CountdownListSystem::ClearPanel>();
    On<&CountdownListSystem::AddEntry>();
    On<&CountdownListSystem::RemoveEntry>();
    On<&CountdownListSystem::KeepEntryValue>();
    // The order matters: UpdateEntryValue reads the components that KeepEntryValue writes, and
    // would otherwise show the values of the previous event.
    On<&CountdownListSystem::UpdateEntryValue>().After<&CountdownListSystem::KeepEntryValue>();
  }

  // Answers the query that StatusOf sends for the next entry. If two entries share an order, the
  // first one found stays, and if none has it, Entry remains empty.
  void FindEntryByOrder(TrackEntryQuery& query, Node&) {
    for (EntryNode* entry : SortedEntries()) {
      if (entry->Its->Order == query.Order && !query.Entry) query.Entry = entry->Entity->Share();
    }
  }

  void FillPanel(ComponentAddedEvent&, PanelNode& panel, All<Optional<ProgressNode>> player) {
    // A panel can appear before the player's progress is there. It is cleared then, and
    // RefillPanel fills it when the progress is added.
    player ? Fill(*panel.Its, *player->Its) : panel.Its->Clear();
  }
  void RefillPanel(AnyOf<When<LevelChangedEvent, ProgressNode>, When<ComponentAddedEvent, ProgressNode>,
                         When<ComponentAddedEvent, NodeWith<TrackEndComponent>>>,
                   All<ProgressNode> player, Each<All<PanelNode>> panel) {
    Fill(*panel->Its, *player->Its);
  }

  void CountDown(FrameEvent&, PanelNode& panel, All<ProgressNode>, All<NodeList<NodeWith<TrackEndComponent>>> ends) {
    // Without an end the text stays as it is, and with several the first one counts.
    if (!ends.empty()) panel.Its->UpdateCountdown(ends[0].Its->End);
  }

  void ClearPanel(ComponentRemovedEvent&, ProgressNode&, Each<All<PanelNode>> panel) {
    if (panel->Its->ItemList) panel->Its->Clear();  // null while the menu is being destroyed
  }

  void AddEntry(ComponentAddedEvent&, EntryNode&, All<ProgressNode> player, Each<All<PanelNode>> panel) {
    Fill(*panel->Its, *player->Its);
  }
  void RemoveEntry(ComponentRemovedEvent&, EntryNode& entry, All<ProgressNode> player, Each<All<PanelNode>> panel) {
    // The entry can still be among the nodes while its removal is handled, so Fill is told to
    // leave it out. Otherwise it would get a tab again.
    Fill(*panel->Its, *player->Its, entry.Entity);
  }

  void KeepEntryValue(EntryValueEvent& event, EntryNode& entry) {
    // The event can come many times for one entry, so the component is added only the first time
    // and updated after that.
    entry.Entity->AddComponentIfAbsent<TrackValueComponent>();
    entry.Entity->GetComponentOf<TrackValueComponent>().Value = event.Value;
    // The counter is the player's place, so it replaces the counters of all entries.
    for (ValueNode& kept : NodesOfType<ValueNode>()) kept.Its->Counter = event.Counter;
  }
  void UpdateEntryValue(EntryValueEvent&, EntryNode&, Each<All<PanelNode>> panel) {
    // Updates only the numbers and the status line. A call to Fill would also move the player back
    // to the tab of the current entry.
    ShowValues(*panel->Its);
    panel->Its->RefreshStatus();
  }

 private:
  static void ShowValues(CountdownListView& view) {
    for (ValueNode& kept : NodesOfType<ValueNode>()) {
      // Overwritten in each round without harm, as all kept counters are equal.
      view.CounterValue = kept.Its->Counter;
      view.SetThreshold(kept.Entity->Id(), kept.Its->Value);
    }
  }

  static std::vector<EntryNode*> SortedEntries() {
    std::vector<EntryNode*> entries;
    for (EntryNode& entry : NodesOfType<EntryNode>()) entries.push_back(&entry);
    SafeSort(entries, [](EntryNode* a, EntryNode* b) { return a->Its->Order < b->Its->Order; });
    return entries;
  }

  // Rebuilds the panel from nothing. The leaving entry is null except on removal, and then matches
  // no entry.
  static void Fill(CountdownListView& view, const TrackProgressComponent& player, const IEntity* leaving = nullptr) {
    auto entries = SortedEntries();
    std::erase_if(entries, [=](EntryNode* entry) { return entry->Entity == leaving; });
    view.Clear();
    std::shared_ptr<IEntity> current;
    for (EntryNode* entry : entries) {
      auto tab = view.Strip()->AddTab(*entry->Entity);
      tab->Value = entry->Entity->Share();
      WidgetTree::Lend(tab, *entry->Entity);
      // Stays null if the player's current entry is not among the tabs. Then no tab shows the
      // marker, and each status is worked out as for an entry that is not the current one.
      if (entry->Entity->Id() == player.CurrentEntry) current = entry->Entity->Share();
    }
    view.Level = player.Level;
    view.EntryCount = static_cast<int>(entries.size());
    // Reset first, because ShowValues changes nothing when no values have been kept, and an old
    // counter would remain.
    view.CounterValue = 0;
    ShowValues(view);
    if (auto* timer = NodesOfType<NodeWith<TrackEndComponent>>().First()) view.UpdateCountdown(timer->Its->End);
    if (entries.empty()) return;
    // Has to come after the level, the entry count and the values are set, since selecting a tab
    // makes StatusOf and OnTabSelected read them.
    view.SelectTabFor(current, player.Progress);
    // Goes back to the first sub-entry after each rebuild. It needs a selected tab, so it follows
    // SelectTabFor.
    view.SelectSubEntry(0);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CountdownListSystem);

}  // namespace

REGISTER(TrackEntryComponent);
REGISTER(TrackSubEntriesComponent);
REGISTER(TrackProgressComponent);
REGISTER(TrackEndComponent);

void IconTextRow::SetIcon(std::string_view key) { Icon->SetKey(key); }

Ref<IconTextRow> IconTextList::AddEntry(std::string_view text, std::string_view iconKey) {
  auto row = Instantiate(RowPrefab, GetTransform());
  row->Text->SetContent(text);
  row->SetIcon(iconKey);
  // Activated last, so the row does not appear before its text and icon are set.
  UiExt::SetActive(row, true);
  return row;
}

void IconTextList::Clear() { SceneObjectUtil::DestroyChildren(GetTransform()); }

Ref<CountdownListView> CountdownListView::Build(GameObject& object) {
  auto view = object.AddComponent<CountdownListView>();
  Ui::Column(object, "Body", [&](GameObject& body) {
    const auto lines = BoxLayout::Stack(body, 0);
    lines->SetSpacing(Gap::Inside);
    lines->SetChildForceExpandWidth(false);
    BoxLayout::KeepWidth(body, BodyWidth);
    view->LevelCaption = Ui::Heading(body, "Level");
    view->CountdownText = Ui::Label(body, "Countdown");
    view->CountdownText->SetColor(UiSurface::QuietText);
    GameObject& track = *Ui::Child(body, "Track");
    BoxLayout::KeepSize(track, {BodyWidth, 60});
    // Strip finds this object later by its type, so no reference is kept here.
    TabStrip::Build(track)->SlideSpeed = 12;  // fast, because only one entry is visible at a time
    const Ref<Text> here = Ui::Label(body, "Current", "track.here");
    view->CurrentMarker = here;
    view->StatusText = Ui::Label(body, "Status");
    Ui::Label(body, "Reward", "track.reward")->SetColor(UiSurface::QuietText);
    view->ItemList = AddIconTextList(body, "Items");
    view->SubItemsPanel = Ui::Column(body, "More");
    BoxLayout::Stack(*view->SubItemsPanel, 0);
    Ui::Label(*view->SubItemsPanel, "Title", "track.more")->SetColor(UiSurface::QuietText);
    view->SubItemList = AddIconTextList(*view->SubItemsPanel, "Items");
    view->SubEntrySelector = Ui::Child(body, "Selector");
    BoxLayout::KeepHeight(*view->SubEntrySelector, 48);
  });
  // Runs from 2 down to 0, which makes the child order the reverse of the button order.
  // ShowSubEntries and ActivateSubEntryToggle convert the index accordingly, so all three have to
  // change together. The positions are 32, 104 and 176 for the indexes 0, 1 and 2.
  for (int index = SubEntryButtons - 1; index >= 0; --index) {
    auto button = Ui::Action(*view->SubEntrySelector, FormatNumber(index + 1), {}, view,
                             &CountdownListView::SelectSubEntry, index);
    GameObject& tab = *button->GetGameObject();
    button->GetComponentInChildren<Text>(true)->SetContent(FormatNumber(index + 1));
    // Each button is created before the one on its left, so the first button is the last child.
    Ui::Place(tab, {0, 0.5f}, {32 + 72 * static_cast<float>(index), 0}, {64, 48});
    tab.AddComponent<TabButton>()->Indicator = Ui::Hidden(tab, "Selected", [](GameObject& bar) {
      bar.AddComponent<Image>()->SetColor(UiSurface::Main);
      bar.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom, 0, 4);
    });
  }
  return view;
}

Ref<TabStrip> CountdownListView::Strip() {
  // The listener is added once, on first use. Code that needs the strip should go through this
  // method, or a tab could be selected before anyone listens.
  if (!tabStrip) {
    tabStrip = GetComponentInChildren<TabStrip>(true);
    tabStrip->OnTabSelected.AddListener(this, &CountdownListView::OnTabSelected);
  }
  return tabStrip;
}

void CountdownListView::Clear() {
  Strip()->ClearTabs();
  ItemList->Clear();
  for (const auto& text : {StatusText, CountdownText, LevelCaption}) text->SetContent("");
  // Made transparent and not inactive, so its line keeps its height and the texts below do not
  // move between tabs.
  CurrentMarker->SetColor(Color::Clear);
  // Hides the sub-items together with their rows, which stay in SubItemList until ShowSubEntries
  // clears them.
  SubItemsPanel->SetActive(false);
  SubEntrySelector->SetActive(false);
}

void CountdownListView::DetachFromStrip() {
  // Checks the field and does not call Strip, which would look up the strip and add the listener
  // only to remove it again.
  if (tabStrip) tabStrip->OnTabSelected.RemoveListener(this, &CountdownListView::OnTabSelected);
}

void CountdownListView::SelectTabFor(std::shared_ptr<IEntity> current, double playerProgress) {
  // Both fields are set before the selection, because the status drawn by OnTabSelected compares
  // against them.
  currentEntry = std::move(current);
  progress = playerProgress;
  Strip()->SelectByValue(currentEntry.get());
}

void CountdownListView::OnTabSelected(const Ref<TabView>& tab) {
  auto entry = EntryOf(tab);
  ShowStatus(*entry);
  ShowItems(*entry);
  ShowSubEntries(*entry);
  // Depends on the entry that the player has reached, not on the selected tab, so the caption
  // stays the same while the player looks through the track.
  bool isBeginner = currentEntry && OrderOf(*currentEntry) < BeginnerEntries;
  LevelCaption->SetContent(FormatText(LevelFormat.Text(), Level) + (isBeginner ? LevelSuffix.Text() : ""));
}

double CountdownListView::ValueFor(const IEntity& entry) const {
  double threshold = PartOf<TrackEntryComponent>(entry).Threshold;
  auto* raised = thresholds.Find(entry.Id());
  // The larger number wins: with a threshold of 100, a kept value of 140 gives 140 and a kept
  // value of 80 gives 100.
  return raised ? std::max(threshold, *raised) : threshold;
}

// Distinguishes three cases: an entry other than the player's shows the missing points, the last
// entry shows progress and counter, and any other current entry shows the way to the next one.
std::string CountdownListView::StatusOf(IEntity& entry) const {
  if (&entry != currentEntry.get()) {
    double missing = ValueFor(entry) - progress;
    // Rounded up, so that a small remainder does not read as 0: a value of 200 and a progress of
    // 120.5 leave 79.5, shown as 80. An entry whose value is already reached has no status.
    return missing > 0 ? FormatText(RemainingFormat.Text(), Highlight(Whole(std::ceil(missing)))) : "";
  }
  // Assumes that orders run from 0 without gaps. With five entries, the last one has order 4.
  if (OrderOf(entry) == EntryCount - 1) {
    return FormatText(LastEntryProgressFormat.Text(), Highlight(Whole(progress))) + "\n" +
           FormatText(LastEntryCounterFormat.Text(), Highlight(Whole(CounterValue)));
  }
  TrackEntryQuery next;
  next.Order = OrderOf(entry) + 1;
  // The handler, FindEntryByOrder, fills in the result before this call returns.
  EngineAccess::SendEvent(next, entry);
  std::string name;
  if (next.Entry) {
    const auto& texts = PartOf<ItemTextComponent>(*next.Entry);
    name = texts.Description.empty() ? texts.Name : texts.Description;
  }
  // One highlight covers both numbers: it opens before the progress and closes after the value of
  // the next entry, so the format has to name them in this order. If no next entry is found, the
  // value is 0 and the name is empty.
  return FormatText(NextEntryFormat.Text(), std::string(HighlightOn) + Whole(progress),
                    Whole(next.Entry ? ValueFor(*next.Entry) : 0).append(HighlightOff),
                    name + " " + NextEntrySuffix.Text());
}

void CountdownListView::ShowStatus(IEntity& entry) {
  CurrentMarker->SetColor(&entry == currentEntry.get() ? Color::White : Color::Clear);
  StatusText->SetContent(StatusOf(entry));
}

void CountdownListView::RefreshStatus() {
  // With no tabs there is no current one to read, for example after Clear.
  if (Strip()->TabCount() > 0) ShowStatus(*EntryOf(Strip()->CurrentTab()));
}

void CountdownListView::ShowItems(const IEntity& entry) {
  ItemList->Clear();
  AddItemRow(PartOf<TrackEntryComponent>(entry).RewardId, 1, *ItemList);
}

void CountdownListView::ShowSubEntries(const IEntity& entry) {
  SubItemList->Clear();
  auto* component = entry.TryGetComponentOf<TrackSubEntriesComponent>();
  const int count = component ? static_cast<int>(component->SubEntries.size()) : 0;
  Debug::Log(FormatText("Entry {0} of the reward track has {1} sub-entries", entry, count));
  if (count > 0) {
    // The chosen index is kept when the player changes tabs. If the third sub-entry was chosen and
    // the new entry has only two, the choice falls back to the first and its button is marked.
    if (SubEntryIndex >= count) ActivateSubEntryToggle(SubEntryIndex = 0);
    for (auto& item : At(component->SubEntries, SubEntryIndex)) AddItemRow(item.EntityId, item.Count, *SubItemList);
  }
  // A single sub-entry leaves nothing to choose, so its items are shown without buttons.
  SubEntrySelector->SetActive(count >= 2);
  // Button 0 is child 2. With two sub-entries, children 2 and 1 are shown and child 0 is hidden.
  for (int index = 0; index < SubEntryButtons; ++index)
    SubEntrySelector->GetTransform()->GetChild(SubEntryButtons - 1 - index)->GetGameObject()->SetActive(index < count);
  // Goes by the rows and not by the count, because AddItemRow skips items that do not exist, and a
  // title without rows would remain.
  SubItemsPanel->SetActive(SubItemList->GetTransform()->ChildCount() > 0);
}

void CountdownListView::SelectSubEntry(int index) {
  // Set before ShowSubEntries, which reads the index and may reset it to 0. The button is marked
  // from the field afterwards, so it matches what is shown.
  SubEntryIndex = index;
  if (Strip()->TabCount() > 0) ShowSubEntries(*EntryOf(Strip()->CurrentTab()));
  ActivateSubEntryToggle(SubEntryIndex);
}

void CountdownListView::ActivateSubEntryToggle(int index) {
  auto toggles = GetComponentsInChildren<TabButton>(true);
  // Inactive buttons are included, as the selector may be hidden and the reversed index needs the
  // full number. An index without a button marks nothing.
  if (index < std::ssize(toggles)) At(toggles, std::ssize(toggles) - 1 - index)->Select();
}

std::string CountdownListView::RemainingText(GameTime end) const {
  // Held at 0 once the end has passed, so the text does not turn negative.
  const std::int64_t left = TruncToInt64(std::max(0.0f, end - GameTime::Now()));
  const std::int64_t numbers[] = {left / 86400, left / 3600 % 24, left / 60 % 60, left % 60};
  const LocalizedKey* units[] = {&DaysUnit, &HoursUnit, &MinutesUnit, &SecondsUnit};
  // Picks the largest unit that is not 0, but at most minutes, so that a smaller unit can follow.
  // 93784 seconds give 1 day and 2 hours, 7384 give 2 hours and 3 minutes, and 45 give 0 minutes
  // and 45 seconds.
  const int first = numbers[0] > 0 ? 0 : numbers[1] > 0 ? 1 : 2;
  return FormatText("{0}{1}{2}{3}{4}", CountdownPrefix.Text(), numbers[first], units[first]->Text(), numbers[first + 1],
                    units[first + 1]->Text());
}

void CountdownListView::UpdateCountdown(GameTime end) { CountdownText->SetContent(RemainingText(end)); }

}  // namespace game
