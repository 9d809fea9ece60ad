/*
 * Fills the views of daily reward entries: bars, day counters, badges, texts, reward icons and
 * animator flags. Many handlers run when components are added, and the components that a node
 * requires or lacks decide which handler takes an entry. A gain takes a longer path: the bar first
 * shows the value kept in EntryShownValueComponent, then a progress, reveal or focus event
 * animates it to the current value. A reveal step also schedules the focus event, which sets the
 * Focused flag and plays the pulse.
 */
#include "framework/nodes/latest_node.h"
#include "framework/system.h"
#include "menus/daily/daily_entries.h"
#include "menus/daily/daily_entry_views.h"
#include "model/items/entity_looks.h"
#include "platform/ui/text.h"
#include "ui/lists/entry_value_event.h"
#include "ui/text/server_text.h"

namespace game {

namespace {

/// Writes the data of a daily reward into its views.
class EntryProgressViewSystem : public EntityLookup {
 public:
  using ViewNode = NodeWith<EntryAnimatorView>;
  struct BarNode : Node {
    Has<EntryProgressComponent> Progress;
    Has<EntryBarView> Bar;
  };
  // An entry matches only while it still has a gain to show, since AnimateGain removes
  // EntryShownValueComponent.
  struct GainNode : BarNode {
    Has<EntryShownValueComponent> Shown;
  };
  struct ProgressNode : ViewNode {
    Has<EntryProgressComponent> Progress;
  };
  struct DayNode : ViewNode {
    Has<EntryStateComponent> State;
    Has<EntryTimeComponent> Begin;
  };
  struct BadgeNode : Node {
    Has<EntryStateComponent> State;
    Has<EntryBadgeView> View;
  };
  struct PluralNode : Node {
    Has<EntryPluralComponent> Plural;
    Has<EntryProgressComponent> Progress;
    Has<EntryTextView> View;
  };
  template <class ViewClass>
  struct RangeNode : Node {
    Has<EntryKeyComponent> Place;
    Has<EntryRangeTableComponent> Table;
    Has<ViewClass> View;

    // Null when the table has no row for the entry's key, so callers must check the result before
    // they read it.
    const EntryRangeRow* Row() const { return Table->RowOf(Place->Key); }
  };
  struct AmountNode : RangeNode<EntryTextView> {
    Has<EntryTextComponent> Format;
    // Keeps entries with a count out of ShowRangeAmount. Their format is filled with two values by
    // ShowRangeAmountAndCount, and both handlers would otherwise write the same label.
    Lacks<EntryCountComponent> Uncounted;
  };
  template <class ViewClass>
  struct CountNode : RangeNode<ViewClass> {
    Has<EntryTextComponent> Format;
    Has<EntryCountComponent> Counted;
  };
  struct TitleNode : CountNode<EntryTextView> {
    // An entry with EntryPluralComponent gets its title from ShowPluralCount, so it must not match
    // here as well. DetailNode takes it instead and writes to the detail view.
    Lacks<EntryPluralComponent> Untitled;
  };
  struct DetailNode : CountNode<EntryDetailTextView> {
    Has<EntryPluralComponent> Title;
  };
  struct RewardNode : Node {
    Has<EntryRewardItemsComponent> Reward;
    Has<EntryIconView> View;
  };
  struct LineNode : ViewNode {
    Has<EntryRewardKindComponent> Kinds;
    Has<EntryLabelsComponent> Words;
  };
  struct ValueNode : Node {
    Has<EntryShownValueComponent> Shown;
    Has<EntryValueBadge> View;
  };

  EntryProgressViewSystem() {
    On<&EntryProgressViewSystem::ShowMaximum>();
    On<&EntryProgressViewSystem::ChangeMaximum>();
    On<&EntryProgressViewSystem::ShowCurrent>();
    // Registered as late so that it follows ShowCurrent, which handles the same event and puts the
    // current value on the bar. In the other order the bar would start at the end value and the
    // gain would not be visible.
    OnLate<&EntryProgressViewSystem::ShowValueBeforeGain>();
    On<&EntryProgressViewSystem::MarkReachedWhenEqual>();
    On<&EntryProgressViewSystem::ShowDayNumber>();
    On<&EntryProgressViewSystem::ShowDayNumbers>();
    On<&EntryProgressViewSystem::ShowBadge>();
    On<&EntryProgressViewSystem::HideBadge>();
    On<&EntryProgressViewSystem::ClearBusyOfOthers>();
    On<&EntryProgressViewSystem::ShowPluralCount>();
    On<&EntryProgressViewSystem::ShowRangeAmount>();
    On<&EntryProgressViewSystem::ShowRangeAmountAndCount>();
    On<&EntryProgressViewSystem::ShowRangeReward>();
    On<&EntryProgressViewSystem::ShowEntryReward>();
    On<&EntryProgressViewSystem::ShowRewardLine>();
    On<&EntryProgressViewSystem::AnimateGain>();
    On<&EntryProgressViewSystem::FocusLater>();
    On<&EntryProgressViewSystem::PlayPulse>();
    On<&EntryProgressViewSystem::MarkReached>();
    On<&EntryProgressViewSystem::MarkFocused>();
    On<&EntryProgressViewSystem::ShowBadgeValue>();
  }

  void ShowMaximum(ComponentAddedEvent&, BarNode& entry) {
    entry.Bar->MaximumText->SetContent(EntryBarView::TextOf(entry.Progress->Maximum));
  }

  /// Shows a new maximum at once, with the previous value. The animation of the gain follows.
  void ChangeMaximum(EntryValueEvent&, BarNode& entry) {
    const std::string maximum = EntryBarView::TextOf(entry.Progress->Maximum);
    // Compares the formatted texts, not the numbers. Without this return, an event that leaves the
    // maximum as it was would set the bar back to the previous value.
    if (entry.Bar->MaximumText->Content() == maximum) return;
    entry.Bar->MaximumText->SetContent(maximum);
    entry.Bar->SetImmediate(entry.Progress->Previous, entry.Progress->Maximum);
  }

  /// Skips entries whose gain is being animated, because the animation has already set the text.
  void ShowCurrent(AnyOf<ComponentAddedEvent, EntryProgressChangedEvent>, BarNode& entry) {
    if (entry.Bar->ValueText->Content() == EntryBarView::TextOf(entry.Progress->Current)) return;
    entry.Bar->SetImmediate(entry.Progress->Current, entry.Progress->Maximum);
  }
  void ShowValueBeforeGain(ComponentAddedEvent&, GainNode& entry) {
    entry.Bar->SetImmediate(entry.Shown->Value, entry.Progress->Maximum);
  }

  void AnimateGain(AnyOf<EntryProgressChangedEvent, EntryFocusEvent, EntryRevealStepEvent>, GainNode& entry) {
    // With a shown value of 20 and a current value of 50, the gain text is that of 30 and the bar
    // runs to 50.
    entry.Bar->ShowGain(EntryBarView::TextOf(entry.Progress->Current - entry.Shown->Value));
    entry.Bar->AnimateTo(entry.Progress->Current, entry.Progress->Maximum);
    // Removed last, because the gain text above still reads it. Without the removal, the focus
    // event that follows a reveal step would animate the same gain again.
    entry.Entity->RemoveComponentOf<EntryShownValueComponent>();
  }

  void ShowBadgeValue(ComponentAddedEvent&, ValueNode& entry) {
    entry.View->Label->SetContent(EntryBarView::TextOf(entry.Shown->Value));
  }

  // Covers a clock that arrives after the entries, while ShowDayNumber covers an entry that
  // arrives after the clock. Both are needed because either can come first.
  void ShowDayNumbers(ComponentAddedEvent& event, NodeWith<ClockComponent>&, Each<All<DayNode>> entry,
                      All<NodeList<NodeWith<ClockComponent>>> clocks) {
    ShowDayNumber(event, *entry, clocks);
  }
  void ShowDayNumber(ComponentAddedEvent&, DayNode& entry, All<NodeList<NodeWith<ClockComponent>>> clocks) {
    constexpr float secondsPerDay = 86400;
    const auto* clock = LatestOf(clocks);
    if (!clock || !entry.State->CountsDays()) return;
    const float passed = GameTime::Difference(clock->Its->Now, entry.Begin->Time);
    // Days count from 1 at the begin time, and a begin time still ahead gives 0. With 90000
    // seconds passed, the quotient is cut to 1 and the day is 2.
    const int day = passed < 0 ? 0 : TruncToInt32(passed / secondsPerDay) + 1;
    // A revealed entry shows the day itself, others the one after it: day 2 appears as 2 or as 3.
    entry.Its->ShowCounter(entry.Entity->HasComponentOf<EntryRevealedMarker>() ? day : day + 1);
  }

  void ShowBadge(ComponentAddedEvent&, BadgeNode& entry, All<Optional<NodeWith<EntryListHost>>> host) {
    // The host is optional and is tested first, so without one the badge is hidden and
    // AlternateShown is not called.
    entry.View->Badge->SetActive(host && !entry.State->CountsDays() && host->Its->AlternateShown());
  }
  void HideBadge(EntryViewNoticeEvent&, NodeWith<EntryBadgeView>& entry) { entry.Its->Badge->SetActive(false); }

  void ShowPluralCount(ComponentAddedEvent&, PluralNode& entry) {
    const float maximum = entry.Progress->Maximum;
    // The maximum is used twice: as the number in the text and to choose the word form that goes
    // with it.
    entry.View->Label->SetContent(ServerText::Fill(entry.Plural->Format, maximum, entry.Plural->PluralWord(maximum)));
  }
  void ShowRangeAmount(ComponentAddedEvent&, AmountNode& entry) {
    const EntryRangeRow* row = entry.Row();
    // A key without a row clears the label, so no earlier text stays visible.
    entry.View->Label->SetContent(row ? ServerText::Fill(entry.Format->Text, row->Amount) : "");
  }
  /// Writes the title, or the details of an entry that has another title.
  void ShowRangeAmountAndCount(ComponentAddedEvent&, AnyOf<TitleNode, DetailNode> counted) {
    counted.Visit([](auto& entry) {
      const EntryRangeRow* row = entry.Row();
      entry.View->Label->SetContent(row ? ServerText::Fill(entry.Format->Text, row->Amount, entry.Counted->Count) : "");
    });
  }

  void ShowRangeReward(ComponentAddedEvent&, RangeNode<EntryIconView>& entry) {
    if (const EntryRangeRow* row = entry.Row()) ShowRewardItem(*entry.View, row->Items);
  }
  void ShowEntryReward(ComponentAddedEvent&, RewardNode& entry) {
    // Items can be absent, so it is tested before it is dereferenced. The view then keeps what it
    // shows.
    if (entry.Reward->Items) ShowRewardItem(*entry.View, *entry.Reward->Items);
  }

  void ShowRewardLine(ComponentAddedEvent&, LineNode& entry) {
    if (entry.Kinds->Rewards.empty()) return;
    // Only the first reward is named, even if there are several.
    const auto& [kind, value] = *entry.Kinds->Rewards.begin();
    const bool isPart = kind == EntryRewardKindComponent::PartKind;
    // The meaning of the value depends on the kind: for PartKind its low byte is an
    // EntryRewardPart, so 0x0102 gives part 2. For other kinds it is the id of an entity, and the
    // caption stays as it is if none is found.
    const IEntity* item = isPart ? nullptr : EntityLooks::Find(value);
    if (!isPart && !item) return;
    const std::string name = isPart ? ToText(static_cast<EntryRewardPart>(value & 0xFF)) : EntityLooks::NameOf(*item);
    entry.Its->ShowCaption(ServerText::Fill(entry.Words->Format, ServerText::At(entry.Words->Labels, kind), name));
  }

  void MarkReachedWhenEqual(ComponentAddedEvent&, ProgressNode& entry) {
    // An entry without news is marked at once. One with news gets the flag from MarkReached at its
    // reveal step.
    if (!entry.Progress->HasNews()) entry.Its->SetFlag(EntryAnimatorView::ReachedFlag, true);
  }
  void MarkReached(EntryRevealStepEvent&, ViewNode& entry) { entry.Its->SetFlag(EntryAnimatorView::ReachedFlag, true); }
  void MarkFocused(EntryFocusEvent&, ViewNode& entry) { entry.Its->SetFlag(EntryAnimatorView::FocusedFlag, true); }
  void PlayPulse(EntryFocusEvent&, ViewNode& entry) { entry.Its->Play(EntryAnimatorView::PulseTrigger); }

  void ClearBusyOfOthers(EntryViewBusyEvent&, Node& busy, Each<All<ViewNode>> view) {
    // Leaves at most the sender of the event busy; the sender's own flag is not touched here.
    if (view->Entity != busy.Entity) view->Its->SetFlag(EntryAnimatorView::BusyFlag, false);
  }

  void FocusLater(EntryRevealStepEvent& event, Node& entry) {
    // The delay comes from the reveal step, so the focus effects start that much later than the
    // Reached flag.
    NewEventOfType<EntryFocusEvent>().AttachNode(entry).ScheduleDelayed(event.Delay);
  }

 private:
  static void ShowRewardItem(EntryIconView& view, const ItemCounts& items) {
    if (items.empty()) return;
    // Only the first item is shown. The checks on both sides of this line return before anything
    // is written, so the view is not left half filled.
    const auto& [id, count] = *items.begin();
    const IEntity* item = EntityLooks::Find(id);
    if (!item) return;
    const std::string name = EntityLooks::NameOf(*item);
    // Three of an item named Gem give the label "3" and the counted text "× Gem". A single one
    // gives the label "Gem" and clears the counted text.
    view.Label->SetContent(count > 1 ? ToText(count) : name);
    view.CountedText->SetContent(count > 1 ? "× " + name : "");
    // An item without an icon leaves the view's present icon in place.
    if (const std::string icon = EntityLooks::IconOf(*item); !icon.empty()) view.SetIcon(icon);
  }
};
INSTALL("EntryFeatureInstaller.Install", 3, EntryProgressViewSystem);

}  // namespace

}  // namespace game
