/*
 * Keeps the list of daily entries, its highlight and its reward cards in step with the entities,
 * and plays new progress on the home screen. When the value of an entry changes, its progress is
 * updated and a separate copy of the entry is made for the home screen. Timed begin, step and end
 * events then show these copies one after another. The key ties things together: it orders the
 * entries, finds the slot for a replacement and finds the copy of an entry that leaves. Reward
 * cards are tied to their reward by a group instead.
 */
#include <algorithm>

#include "framework/engine/event_scheduler.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/daily/daily_entries.h"
#include "menus/daily/daily_entry_views.h"
#include "menus/navigation/popup_backgrounds.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/popup_background.h"
#include "ui/building/ui_ext.h"
#include "ui/lists/entry_value_event.h"
#include "ui/menu/animated_list_view.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_moments.h"
#include "ui/menu/screen_events.h"
#include "ui/popups/popup_base.h"
#include "ui/popups/popup_events.h"
#include "ui/text/localization.h"

namespace game {

// Decides where the daily rewards are shown, and reveals their progress.

namespace {

// The common part of a daily entry and of its copy for the home screen, so that `SortByFallingKey`
// can order both.
struct KeyedNode : Node {
  Has<EntryKeyComponent> Place;
  Has<EntryProgressComponent> Progress;
};
// The marker separates real entries from the copies, which have a key and progress but no
// `DailyEntryMarker`. Handlers for `EntryNode` therefore do not react to a copy.
struct EntryNode : KeyedNode {
  Has<DailyEntryMarker> Daily;
};
using Entries = All<NodeList<EntryNode>>;
using HostNode = NodeWith<EntryListHost>;

// The highest key comes first. The sort is stable, so nodes with equal keys keep their order.
template <class N>
void SortByFallingKey(std::vector<N*>& nodes) {
  std::ranges::stable_sort(nodes, std::greater(), [](N* node) { return node->Place->Key; });
}

// Two paths share this class. The list path gives entries a slot and a view while the panel
// exists. The home screen path works on the copies from `CreateRevealEntity`, which
// `StaggeredReveal` puts on a timetable.
class EntryRevealSystem : public EntityLookup {
 public:
  struct ReplacedNode : EntryNode {
    Has<EntryReplacedMarker> Replaced;
  };
  struct RevealNode : KeyedNode {
    Has<EntryRevealMarker> Reveal;
  };
  using PanelNode = NodeWith<EntryPanelView>;
  using ViewNode = NodeWith<EntryAnimatorView>;
  using Slots = All<NodeList<NodeWith<EntrySlotView>>>;
  using PopupNode = NodeWith<PopupOpenMarker>;

  EntryRevealSystem() {
    On<&EntryRevealSystem::ShowPanelWhenAny>();
    On<&EntryRevealSystem::ShowPanelForEntry>();
    On<&EntryRevealSystem::HidePanelWithLastEntry>();
    On<&EntryRevealSystem::SelectEntries>();
    On<&EntryRevealSystem::EndReveal>();
    On<&EntryRevealSystem::DeleteReveals>();
    On<&EntryRevealSystem::ReplaceEntry>();
    On<&EntryRevealSystem::PlaceNewEntry>();
    On<&EntryRevealSystem::PlaceReveal>();
    On<&EntryRevealSystem::DropReveal>();
    On<&EntryRevealSystem::ReleaseView>();
    On<&EntryRevealSystem::PlayEntryTrigger>();
    OnLate<&EntryRevealSystem::UpdateEntryProgress>();  // late, so that the bar already has its new maximum
    On<&EntryRevealSystem::StaggeredReveal>();
    On<&EntryRevealSystem::RemoveShownValue>();
    On<&EntryRevealSystem::ClearPanel>();
    On<&EntryRevealSystem::OpenListModal>();
    On<&EntryRevealSystem::OpenListModalFrom>();
    On<&EntryRevealSystem::OfferList>();
    OnLate<&EntryRevealSystem::CreateRevealEntity>().After<&EntryRevealSystem::UpdateEntryProgress>();
  }

  // The host can arrive before or after the entries. This method covers the entries that are there
  // already, and `ShowPanelForEntry` the later ones.
  void ShowPanelWhenAny(ComponentAddedEvent&, HostNode& host, Entries entries) {
    host.Its->Content->SetActive(!entries.empty());
  }
  void ShowPanelForEntry(ComponentAddedEvent&, EntryNode&, All<HostNode> host) { host->Its->Content->SetActive(true); }
  // The leaving entry still counts in `entries` here. With 2 entries the content stays visible.
  // With 1 entry it is hidden, and an open list shows its empty note.
  void HidePanelWithLastEntry(ComponentRemovedEvent&, EntryNode&, All<HostNode> host, Entries entries,
                              All<Optional<PanelNode>> panel) {
    host->Its->Content->SetActive(entries.size() > 1);
    if (panel) panel->Its->EmptyNote->SetActive(entries.size() == 1);
  }

  // Two entries can share a key, one with `EntryAlternateMarker` and one without, and the list
  // shows one of them. With the keys 5, 5 (alternate) and 3 and `AlternateShown()` false, it
  // chooses the plain 5 and the 3, creates their slots in this order and sends the focus to the 5.
  void SelectEntries(ComponentAddedEvent&, PanelNode& panel, All<HostNode> host, Entries entries) {
    const bool alternate = host->Its->AlternateShown();
    std::vector<EntryNode*> chosen;
    for (EntryNode& entry : entries) {
      // The count includes the entry itself, so 1 means that no other entry has this key.
      const auto sharing = std::count_if(entries.begin(), entries.end(),
                                         [&](EntryNode& other) { return other.Place->Key == entry.Place->Key; });
      if (sharing == 1 || (sharing == 2 && entry.Entity->HasComponentOf<EntryAlternateMarker>() == alternate))
        chosen.push_back(&entry);
    }
    panel.Its->EmptyNote->SetActive(chosen.empty());
    SortByFallingKey(chosen);
    for (EntryNode* entry : chosen) CreateSlot(*panel.Its, *entry);
    // A second loop, so that all views exist before the first one shows its gain.
    for (EntryNode* entry : chosen) UpdateProgress(*entry, alternate);
    // In the next frame, because the list creates the cards of its entries later.
    if (!chosen.empty()) NewEventOfType<EntryFocusEvent>().AttachNode(*chosen.front()).ScheduleDelayed(0);
  }

  // A copy without a view was not shown, because `PlaceReveal` found the home screen hidden or
  // covered. It stays for the next run of `StaggeredReveal`.
  void EndReveal(EntryRevealEndEvent&, RevealNode& reveal) {
    if (reveal.Entity->HasComponentOf<EntryAnimatorView>()) DeleteEntityWithEvent(*reveal.Entity);
  }
  // The views of the copies are children of the host's `Reveals` object, so the copies go with the
  // host.
  void DeleteReveals(ComponentRemovedEvent&, HostNode&, Each<All<RevealNode>> reveal) {
    DeleteEntityWithEvent(*reveal->Entity);
  }

  // The successor takes the slot with the same key before the old entry is deleted. The search can
  // also find the replaced entry itself, which must not get a view again. Without an open list
  // there is no slot to pass on, and only the deletion is left.
  void ReplaceEntry(ComponentAddedEvent&, ReplacedNode& replaced, Entries entries, All<Optional<PanelNode>> panel,
                    Slots slots) {
    auto first = std::find_if(entries.begin(), entries.end(),
                              [&](EntryNode& entry) { return entry.Place->Key == replaced.Place->Key; });
    if (panel && first != entries.end() && first->Entity != replaced.Entity) PlaceEntryView(*first, slots, *panel->Its);
    DeleteEntityWithEvent(*replaced.Entity);
  }

  // Serves entries that arrive while the list is open. `PlaceEntryView` ignores an entry that
  // already has a view, for example from `SelectEntries`.
  void PlaceNewEntry(ComponentAddedEvent&, EntryNode& entry, All<PanelNode> panel, Slots slots) {
    PlaceEntryView(entry, slots, *panel->Its);
  }
  /// Creates the view only while the player sees the home screen. Otherwise the entry waits.
  void PlaceReveal(EntryRevealBeginEvent&, RevealNode& reveal, All<HostNode> host, All<NodeList<PopupNode>> popups) {
    if (reveal.Entity->HasComponentOf<EntryAnimatorView>()) return;  // the home screen was opened a second time
    if (!host->Its->Reveals->GetGameObject()->ActiveInHierarchy() || !popups.empty()) return;
    AttachEntryView(EntryRevealPrefab(), *host->Its->Reveals, *reveal.Entity);
  }
  /// Removes the copy on the home screen when the reward is claimed or replaced.
  void DropReveal(ComponentRemovedEvent&, EntryNode& entry, Each<All<RevealNode>> reveal) {
    if (reveal->Place->Key == entry.Place->Key) DeleteEntityWithEvent(*reveal->Entity);
  }
  // The object of the view can be destroyed before its component leaves the entity, so the `Ref`
  // is tested before `Release`.
  void ReleaseView(ComponentRemovedEvent&, ViewNode& view) {
    if (const Ref<EntryAnimatorView> alive = &*view.Its) alive->Release();
  }

  // Matches only an entity with a view, so a copy that `PlaceReveal` has left waiting plays
  // nothing.
  void PlayEntryTrigger(EntryRevealStepEvent&, ViewNode& view) { view.Its->Play(EntryAnimatorView::RevealTrigger); }

  // The cards of the entry react too: `EntryFocusEvent` leads to
  // `EntryCardSystem::PlayCardTrigger`.
  void UpdateEntryProgress(EntryValueEvent&, EntryNode& entry, All<HostNode> host) {
    UpdateProgress(entry, host->Its->AlternateShown());
    ScheduleEventOfTypeOnNode<EntryFocusEvent>(entry);
  }

  /// Reveals the entries in turn: each entry ends when the next one starts. When the list's host arrives, the home
  /// screen may be visible already.
  void StaggeredReveal(AnyOf<When<HomeScreenShownEvent, Node>, When<RelayEventC, Node>,
                             When<ComponentAddedEvent, HostNode>, When<ComponentRemovedEvent, PopupNode>>,
                       All<HostNode>, All<NodeList<RevealNode>> reveals) {
    std::vector<RevealNode*> sorted;
    for (RevealNode& reveal : reveals) sorted.push_back(&reveal);
    SortByFallingKey(sorted);
    // Without the cancelling, an old end event could delete a copy in the middle of its new turn.
    // `exchange` also empties the list for the new steps.
    for (const ScheduledEvent& earlier : std::exchange(steps, {})) earlier.Task().Cancel();
    // With the keys 7 and 4, the 7 begins at delay 1 and ends at 2, and the 4 begins at 2 and ends
    // at 3. The step has the same delay as the begin and is scheduled after it, because it needs
    // the view that the begin creates.
    for (float start = 1; RevealNode * reveal : sorted) {
      steps.push_back(NewEventOfType<EntryRevealBeginEvent>().AttachNode(*reveal).ScheduleDelayed(start));
      steps.push_back(NewEventOfType<EntryRevealStepEvent>().AttachNode(*reveal).ScheduleDelayed(start));
      steps.push_back(NewEventOfType<EntryRevealEndEvent>().AttachNode(*reveal).ScheduleDelayed(++start));
    }
  }

  void RemoveShownValue(ComponentRemovedEvent&, PanelNode&, Each<All<EntryNode>> entry) {
    entry->Entity->RemoveComponentIfPresent<EntryShownValueComponent>();
  }

  /// Detaches the views at once, because the list may open again in the same frame.
  void ClearPanel(ComponentRemovedEvent&, PanelNode& panel) {
    // The container can be destroyed before the panel leaves its entity. Then there is nothing to
    // detach.
    const Ref<GameObject> slots = panel.Its->SlotContainer;
    if (!slots) return;
    for (const auto& view : slots->GetComponentsInChildren<EntryAnimatorView>(true))
      view->GetComponent<EntityBehaviour>()->DetachEntity();
    SceneObjectUtil::DestroyChildren(slots->GetTransform());
  }

  void OpenListModal(EntryRevealOpenListModalEvent&, HostNode& host, PopupBackgrounds backgrounds) {
    ShowModal(*host.Its->List(), backgrounds);
  }

  /// Hides the button if the list is empty, as before the first battle, or already open behind the popup.
  void OfferList(ComponentAddedEvent&, NodeWith<EntryListOpener>& opener, Entries entries,
                 All<Optional<PanelNode>> openList) {
    UiExt::SetActive(*opener.Its->Popup->GetTransform()->Find(EntryListOpener::ButtonName),
                     !entries.empty() && !openList);
  }

  // The popup is only hidden while the list is open over it. The callback closes it together with
  // the list, so the player does not come back to it.
  void OpenListModalFrom(EntryRevealOpenListModalFromEvent&, NodeWith<EntryListOpener>& opener, All<HostNode> host,
                         PopupBackgrounds backgrounds) {
    const Ref<PopupBase> popup = opener.Its->Popup;
    UiExt::SetActive(*popup, false);
    const Ref<AnimatedListView> list = host->Its->List();
    // The lambda copies both references, because it runs after this method has returned.
    // `exchange` empties the list of dimmed animators, so that they are not handled twice.
    list->CloseCallback = [popup, list] {
      BackOverride::Leave(*list);
      popup->Close();
      PopupBackground::Set(std::exchange(list->DimmedAnimators, {}), true);
    };
    ShowModal(*list, backgrounds);
  }

  // The copy can be shown and deleted while the entry itself lives on. Creating it starts no
  // steps: it waits until one of the events of `StaggeredReveal` occurs.
  void CreateRevealEntity(EntryValueEvent&, EntryNode& entry) {
    if (!entry.Progress->HasNews()) return;
    IEntity& reveal = CreateEntity("EntryReveal");
    Copy<EntryPluralComponent, EntryRewardItemsComponent, EntryKeyComponent, EntryProgressComponent,
         EntryRewardComponent>(*entry.Entity, reveal);
    // If the progress went from 3 to 8, the copy starts with a shown value of 3.
    reveal.AddComponentOf<EntryShownValueComponent>([&](auto& shown) { shown.Value = entry.Progress->Previous; });
    // The marker comes last, so the copy already has its key, progress and shown value when it
    // becomes a `RevealNode`.
    reveal.AddComponentOf<EntryRevealMarker>();
  }

 private:
  // Components that the source lacks are skipped. The target gets its own component objects and
  // does not share those of the source.
  template <class... Components>
  static void Copy(const IEntity& source, IEntity& target) {
    auto copy = [&]<class T>(const T* component) {
      if (component) target.AddComponent(std::make_shared<T>(*component));
    };
    (copy(source.TryGetComponentOf<Components>()), ...);
  }

  static void ShowModal(AnimatedListView& list, const PopupBackgrounds& backgrounds) {
    list.Modal = true;
    list.Alternate = false;  // only the result of a battle shows the alternate entries
    list.Show(AnimatorsOf(backgrounds));
  }

  // Does nothing without news. In the alternate view it first records the previous value, in the
  // existing component or in a new one, so that the value is there when
  // `EntryProgressChangedEvent` arrives.
  void UpdateProgress(EntryNode& entry, bool alternate) {
    if (!entry.Progress->HasNews()) return;
    auto fill = [&](EntryShownValueComponent& shown) { shown.Value = entry.Progress->Previous; };
    if (auto* shown = entry.Entity->TryGetComponentOf<EntryShownValueComponent>(); alternate && shown) {
      fill(*shown);
    } else if (alternate) {
      entry.Entity->AddComponentOf<EntryShownValueComponent>(fill);
    }
    ScheduleEventOfTypeOnNode<EntryProgressChangedEvent>(entry);
  }

  std::vector<ScheduledEvent> steps;  // the steps start again when a window over the home screen closes

  // Attaching the entity also makes the view one of its components. `ViewNode` matches by it, and
  // the checks for `EntryAnimatorView` use it to tell that an entry already has a view.
  static EntryAnimatorView& AttachEntryView(const Ref<GameObject>& prefab, Transform& parent, IEntity& entry) {
    Object::Instantiate(prefab, &parent)->GetComponent<EntityBehaviour>()->AttachEntity(entry);
    return entry.GetComponentOf<EntryAnimatorView>();
  }

  // The key on the slot lets `PlaceEntryView` find it for a later entry with the same key.
  static void CreateSlot(const EntryPanelView& panel, EntryNode& entry) {
    const Ref<GameObject> slot = Object::Instantiate(panel.SlotPrefab, panel.SlotContainer->GetTransform());
    slot->GetComponent<EntrySlotView>()->Key = entry.Place->Key;
    EntryAnimatorView& view = AttachEntryView(panel.EntryViewPrefab, *slot->GetTransform(), *entry.Entity);
    // An entry that is revealed and not an alternate one goes straight to its reached state. The
    // others play their appearance, even an alternate entry that has `EntryRevealedMarker`.
    if (!entry.Entity->HasComponentOf<EntryRevealedMarker>() || entry.Entity->HasComponentOf<EntryAlternateMarker>()) {
      view.Play(EntryAnimatorView::AppearTrigger);
    } else {
      view.SetFlag(EntryAnimatorView::ReachedFlag, true);
    }
  }

  // An entry gets at most one view. It goes into the slot with its key, or into a new slot if
  // there is none.
  static void PlaceEntryView(EntryNode& entry, const Slots& slots, const EntryPanelView& panel) {
    if (entry.Entity->HasComponentOf<EntryAnimatorView>()) return;
    panel.EmptyNote->SetActive(false);
    auto slot = std::find_if(slots.begin(), slots.end(), [&](auto& node) { return node.Its->Key == entry.Place->Key; });
    if (slot == slots.end()) return CreateSlot(panel, entry);
    EntryAnimatorView& view = AttachEntryView(panel.EntryViewPrefab, *slot->Its->GetTransform(), *entry.Entity);
    if (entry.Entity->HasComponentOf<EntryRevealedMarker>()) {
      view.SetFlag(EntryAnimatorView::ReachedFlag, true);
    } else {
      view.Play(EntryAnimatorView::ReplaceTrigger);
    }
  }
};
INSTALL("EntryFeatureInstaller.Install", 2, EntryRevealSystem);

// Uses the level of an entry as its key. Because the list sorts by falling key, level 12 comes
// before level 9.
class EntryValueMirrorSystem : public EntityLookup {
 public:
  EntryValueMirrorSystem() { On<&EntryValueMirrorSystem::CopyLevel>(); }

  void CopyLevel(AnyOf<ComponentAddedEvent, LevelChangedEvent>, NodeWith<EntryLevelComponent>& entry) {
    auto fill = [&](EntryKeyComponent& place) { place.Key = entry.Its->Level; };
    if (auto* place = entry.Entity->TryGetComponentOf<EntryKeyComponent>()) return fill(*place);
    entry.Entity->AddComponentOf<EntryKeyComponent>(fill);
  }
};
INSTALL("EntryFeatureInstaller.Install", 1, EntryValueMirrorSystem);

/// Marks the button of the list while there is a new entry.
class EntryHighlightSystem : public EntityLookup {
 public:
  struct NewNode : EntryNode {
    Lacks<EntrySeenMarker> Unseen;
  };
  // Here `EntryHighlightMarker` takes an entry out: `ShowHighlight` does not switch the mark on
  // for it.
  struct ExcludedNode : EntryNode {
    Has<EntryHighlightMarker> Excluded;
  };

  EntryHighlightSystem() {
    On<&EntryHighlightSystem::ShowHighlight>();
    On<&EntryHighlightSystem::ShowHighlightAgain>();
    On<&EntryHighlightSystem::ExcludeEntry>();
    On<&EntryHighlightSystem::HideHighlight>();
    On<&EntryHighlightSystem::RefreshHighlight>();
  }

  // While the list is open the player can see the entry at once, so it counts as seen and the mark
  // stays as it is.
  void ShowHighlight(ComponentAddedEvent&, EntryNode& entry, All<HostNode> host) {
    if (host->Its->List()->IsActiveAndEnabled()) return entry.Entity->AddComponentIfAbsent<EntrySeenMarker>();
    if (!entry.Entity->HasComponentOf<EntryHighlightMarker>()) host->Its->Highlight->SetActive(true);
  }
  // The entries can be there before the host, so each unseen entry is handled as if it had just
  // arrived.
  void ShowHighlightAgain(ComponentAddedEvent& event, HostNode&, All<HostNode> host, Each<All<NewNode>> entry) {
    ShowHighlight(event, *entry, host);
  }
  // The marker can arrive after its entry has switched the mark on. With two unseen entries, the
  // first marker leaves the mark on because of the other entry, and the second one hides it.
  void ExcludeEntry(ComponentAddedEvent&, ExcludedNode&, All<HostNode> host, All<NodeList<NewNode>> entries) {
    const bool hasNews = std::any_of(entries.begin(), entries.end(), [](const NewNode& entry) {
      return !entry.Entity->HasComponentOf<EntryHighlightMarker>();
    });
    if (!hasNews) host->Its->Highlight->SetActive(false);
  }
  /// Hides the mark when the list appears, which also happens after a battle.
  void HideHighlight(ComponentAddedEvent&, NodeWith<EntryPanelView>&, All<HostNode> host, Entries entries) {
    host->Its->Highlight->SetActive(false);
    // Entries that are seen no longer match `NewNode`, so `ShowHighlightAgain` does not bring the
    // mark back for them.
    for (EntryNode& entry : entries) entry.Entity->AddComponentIfAbsent<EntrySeenMarker>();
  }
  void RefreshHighlight(ComponentRemovedEvent&, EntryNode& leaving, All<HostNode> host, Entries entries) {
    for (EntryNode& other : entries) {
      if (other.Entity != leaving.Entity && other.Entity->HasComponentOf<EntryHighlightMarker>()) return;
    }
    host->Its->Highlight->SetActive(false);
  }
};
INSTALL("EntryFeatureInstaller.Install", 5, EntryHighlightSystem);

// Passes a notice about an entry on as an event that carries both the current user and the entry,
// so that a receiver can match the two together.
class EntryPairNotifySystem : public EntityLookup {
 public:
  EntryPairNotifySystem() { On<&EntryPairNotifySystem::Relay>(); }

  void Relay(EntryViewNoticeEvent&, EntryNode& entry, All<NodeWith<CurrentUserComponent>> user) {
    NewEventOfType<EntryRelayEvent>().AttachNode(*user).AttachNode(entry).Schedule();
  }
};
INSTALL("EntryFeatureInstaller.Install", 6, EntryPairNotifySystem);

/// Creates and fills the cards of rewards.
class EntryCardSystem : public EntityLookup {
 public:
  using DataNode = NodeWith<EntryCardData>;
  using ContainerNode = NodeWith<EntryCardContainerView>;
  using CardNode = NodeWith<EntryCardView>;
  struct AmountNode : DataNode {
    Has<EntryBarView> Bar;
  };

  EntryCardSystem() {
    On<&EntryCardSystem::CreateCard>();
    On<&EntryCardSystem::CreateCards>();
    On<&EntryCardSystem::RemoveCard>();
    On<&EntryCardSystem::ClearCards>();
    On<&EntryCardSystem::FillCard>();
    On<&EntryCardSystem::ShowItem>();
    On<&EntryCardSystem::ShowAmount>();
    On<&EntryCardSystem::PlayCardTrigger>();
  }

  // Reward and container can arrive in either order. This method serves a reward that comes
  // second, and `CreateCards` a container that comes second.
  void CreateCard(ComponentAddedEvent&, DataNode& owner, All<ContainerNode> container) {
    AddCard(*owner.Entity, *container->Its);
  }
  void CreateCards(ComponentAddedEvent&, ContainerNode& container, Each<All<DataNode>> owner) {
    AddCard(*owner->Entity, *container.Its);
  }
  void RemoveCard(ComponentRemovedEvent&, DataNode&, Each<Joined<EntryGroupComponent, CardNode>> card) {
    if (const Ref<EntryCardView> view = &*card->Its) view->DestroySelf();
  }
  void ClearCards(ComponentRemovedEvent&, ContainerNode& container) {
    if (container.Its->Container) container.Its->Clear();
  }

  void FillCard(ComponentAddedEvent&, CardNode& card, Joined<EntryGroupComponent, DataNode> owner) {
    const EntryCardData& data = *owner->Its;
    card.Its->Title->SetContent(ReplaceAll(data.TitleFormat, EntryCardData::CountPlaceholder, ToText(data.Amount)));
    card.Its->SetIcon(data.IconKey);
    UiExt::SetNumber(*card.Its->Count, data.Amount);
    // The amount is shown once. If the title has the placeholder, the amount stands in the title
    // and the separate number is hidden.
    UiExt::SetActive(*card.Its->Count, data.TitleFormat.find(EntryCardData::CountPlaceholder) == std::string::npos);
    card.Its->Caption->SetContent(Localization::Get("navReward"));
    const IEntity* item =
        data.Kind == 2 ? LatestWith<EntryCardContainerMarker>(card) : LatestWith<EntryCardItemMarker>(card);
    card.Its->ShowReward(data.Kind, data.Value, item ? item->Id() : 0);
  }
  /// Fills the card again, because its item can arrive after the card.
  void ShowItem(ComponentAddedEvent& event, AnyOf<NodeWith<EntryCardItemMarker>, NodeWith<EntryCardContainerMarker>>,
                Each<Joined<EntryGroupComponent, CardNode>> card, Joined<EntryGroupComponent, DataNode> owner) {
    FillCard(event, *card, owner);
  }

  void ShowAmount(ComponentAddedEvent&, AmountNode& entry) {
    UiExt::SetNumber(*entry.Bar->MaximumText, entry.Its->Amount);
  }
  void PlayCardTrigger(EntryFocusEvent&, DataNode&, Each<Joined<EntryGroupComponent, CardNode>> card) {
    card->Its->Play();
  }

 private:
  // Goes through the whole group and keeps the last member with `Part`. The result is null if
  // there is none, and `FillCard` then passes the id 0.
  template <class Part>
  static const IEntity* LatestWith(const CardNode& card) {
    const IEntity* latest = nullptr;
    for (Node& member : GroupNodesOfType<EntryGroupComponent, NodeWith<Part>>(*card.Entity)) latest = member.Entity;
    return latest;
  }
  // The group links a reward to its cards and is created with the first card. `FillCard`,
  // `RemoveCard` and `PlayCardTrigger` find their partner through it.
  static void AddCard(IEntity& owner, EntryCardContainerView& container) {
    if (!owner.HasComponentOf<EntryGroupComponent>()) owner.AddOwnGroup<EntryGroupComponent>();
    container.AddCard()->GetComponent<EntityBehaviour>()->JoinGroup<EntryGroupComponent>(owner);
  }
};
INSTALL("EntryFeatureInstaller.Install", 7, EntryCardSystem);

}  // namespace

}  // namespace game
