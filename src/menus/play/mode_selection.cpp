/*
 * Builds the screen on which the player chooses a battle mode, and carries a pick from the click
 * to the mode's entity. A card is created once both the screen and the mode exist, and it then
 * lives as a component on the mode's entity. A click reaches the screen and the mode in one event,
 * and if nothing blocks it and the user's level fits, the mode gets PickedComponent. The play
 * button takes another path, which selects a mode from the user's battles and level. The handlers
 * of the party buttons share the menu's MenuEntity and the user's PendingActionComponent.
 */
#include "menus/play/mode_selection.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/play/attention_badges.h"
#include "menus/play/play_panel.h"
#include "model/battle/battle_search.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/text/state_captions.h"

namespace game {

REGISTER(ConditionalPickEvent);
REGISTER(MenuActionRelayEvent);
REGISTER(ActionForwardEvent);
REGISTER(ConfirmForwardEvent);
REGISTER(CancelForwardEvent);
REGISTER(EntityChosenEvent);
REGISTER(PendingEntityIdEvent);
REGISTER(ChoiceMarkerComponent);
REGISTER(PendingActionComponent);

// Attaches the event to two entities, because PickFromScreen asks for a screen node and a mode
// node at once. Screen and the attached entity must therefore be set before a click, which AddCard
// does.
void ModeCard::Pick() {
  ScreenPickEvent event;
  EngineAccess::NewEvent(event).Attach(Screen).Attach(GetComponent<EntityBehaviour>()->Entity).Schedule();
}

namespace {

/// Says that a mode is locked, or names the required level while the badge with the level is visible.
class LockReason : public Behaviour, public Receives<AttentionShown>, public Receives<AttentionHidden> {
 public:
  Ref<Text> Words;
  FIELDS(Behaviour, Words)

  void Awake() override { Say("navLocked"); }
  void On(const AttentionShown&) override { Say("navFromLevel"); }
  void On(const AttentionHidden&) override { Say("navLocked"); }

 private:
  void Say(std::string_view key) { Words->SetContent(Localization::Get(key)); }
};

}  // namespace

Ref<GameObject> ModeCardPrefab() {
  return GameObject::Prefab("ModeCard", [](GameObject& object) {
    Ui::Fill(object);
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<LayoutElement>()->SetPreferredWidth(400);
    auto card = object.AddComponent<ModeCard>();
    auto button = Ui::Action(object, "Pick", {}, card, &ModeCard::Pick);
    // The title is the button's own caption, so Describe replaces the text that the button was
    // created with.
    card->Title = button->GetComponentInChildren<Text>(true);
    card->Title->SetFontSize(TextSize::Title);
    Ui::Span(*card->Title->GetGameObject(), {0, 0.2f}, {1, 0.45f});
    card->Icon = Ui::Icon(object, "Icon");
    card->Icon->GetComponent<Image>()->SetColor(UiSurface::Text);
    Ui::Place(*card->Icon->GetGameObject(), {0.5f, 0.65f}, {}, {96, 96});
    const Ref<Text> lock = Ui::Label(object, "Lock");
    lock->SetAlignment(TextAnchor::MiddleCenter);
    lock->SetColor(UiSurface::Warning);
    card->Lock = lock->GetGameObject();
    Ui::Span(*card->Lock, {0, 0.05f}, {1, 0.2f});
    object.AddComponent<LockReason>()->Words = lock;
    const auto level = WidgetTree::NumberedIcon(object, "Level", "level", 10);
    level->GetComponent<Image>()->SetColor(UiSurface::Warning);
    // Hidden at first, which agrees with LockReason: its Awake writes the general text, and the
    // level is named only after AttentionShown.
    level->GetGameObject()->SetActive(false);
    // Vertically centred on the lock line, which spans 0.05 to 0.2 of the card: (0.05 + 0.2) / 2 =
    // 0.125. The offset of 72 puts the badge to the right of the middle.
    Ui::Place(*level->GetGameObject(), {0.5f, 0.125f}, {72, 0}, {40, 40});
    object.AddComponent<IconBadgeView>()->Icon = level;
  });
}

void BuildModeScreen(GameObject& screen) {
  Ui::Place(*Ui::Title(screen, "Title", "navChooseMode")->GetGameObject(), {0, 1}, {332, -56}, {600, 48});
  const Ref<GameObject> cards = Ui::Row(screen, "Modes");
  // Without forced expansion the cards can keep their preferred width of 400. Three of them take
  // 1200 of the 1520 units below, which leaves 320 for the gaps.
  cards->GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
  cards->GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleCenter);
  Ui::Place(*cards, {0.5f, 0.5f}, {0, 40}, {1520, 320});
  screen.AddComponent<MenuScreenComponent>()->Cards = cards->GetTransform();
  Ui::Row(screen, "Rooms", [](GameObject& rooms) {
    Ui::Place(rooms, {0.5f, 0.5f}, {0, -172}, {808, 56});
    auto list = EntityEvents::AddButton<GuardedOpenEvent>(rooms, "List", "navRooms");
    // Must be on the button's own object, because GuardedOpen accepts the click only for a node
    // with this component and changes the caption through it.
    auto caption = list->GetGameObject()->AddComponent<ToggleCaption>();
    caption->Caption = list->GetComponentInChildren<Text>(true);
    caption->OnKey = {"navRooms"};
    caption->OffKey = {"navLocked"};
    const auto create = EntityEvents::AddButton<StateMinus21RequestEvent>(rooms, "New", "navNewRoom");
    ButtonLook::WithIcon(list, "door");
    ButtonLook::WithIcon(create, "plus");
    // Two buttons of 400 fill 800 of the row's 808 units, so only 8 remain between them. A wider
    // button needs a wider row.
    for (const auto& button : {list, create}) button->GetComponent<LayoutElement>()->SetPreferredWidth(400);
  });
}

namespace {

using UserNode = NodeWith<CurrentUserComponent>;

// The unlocked marker outweighs the locked one: an entity with both is open, and so is an entity
// with neither. Used for modes and, in GuardedOpen, for the user.
bool IsLocked(const IEntity& entity) {
  return entity.HasComponentOf<LockedMarkerComponent>() && !entity.HasComponentOf<UnlockedMarkerComponent>();
}

/// Whether the user's level allows the mode. The client has to check, because the server accepts every mode.
bool AdmitsUser(const IEntity& mode) {
  struct LevelNode : UserNode {
    Has<SourceLevelComponent> Level;
  };
  const auto users = IEngine::Select<LevelNode>();
  // As long as there is no user with a level, each mode counts as allowed.
  return users.empty() || LevelRangesComponent::Admit(mode, PartOf<SourceLevelComponent>(users.First()).Value);
}

// An entity counts as a mode here only if it has all three components. One without an order, for
// example, gets no card and cannot be picked.
struct ModeNode : Node {
  Has<EntryRangeComponent> Range;
  Has<EntryThresholdComponent> Threshold;
  Has<EntryOrderComponent> Order;
};

// Sorts by ascending order value, and modes with equal values keep their order from the list. The
// pointers lead into the given list, so the result must not outlive it.
std::vector<ModeNode*> InOrder(const NodeList<ModeNode>& modes) {
  std::vector<ModeNode*> sorted;
  for (ModeNode& mode : modes) sorted.push_back(&mode);
  std::ranges::stable_sort(sorted, {}, [](ModeNode* mode) { return mode->Order->Order; });
  return sorted;
}

/// Chooses the mode for the play button.
class EntrySelectionSystem : public EntityLookup {
 public:
  struct SourceNode : UserNode {
    Has<SourceLevelComponent> Level;
    Has<SourceBalanceComponent> Balance;
    Has<SourceModeComponent> Mode;
  };

  // AnnounceSelection reads the Selected that SelectEntry writes into the same event, so it is
  // registered for the late phase and must not run first.
  EntrySelectionSystem() {
    On<&EntrySelectionSystem::SelectEntry>();
    OnLate<&EntrySelectionSystem::AnnounceSelection>();
  }

  // Tries two rules in turn. If the weight of the user's mode component is not 0, the first mode
  // whose threshold is above the number of battles wins: with thresholds 5, 10 and 20 and 7
  // battles, that is the one with 10. With 20 battles no threshold is greater, so the second rule
  // decides by level, as it does for a weight of 0. The first rule ignores the level, which is why
  // AnnounceSelection checks it afterwards.
  void SelectEntry(EntrySelectionEvent& event, Node&, All<SourceNode> source, All<NodeList<ModeNode>> candidates) {
    const std::vector<ModeNode*> modes = InOrder(candidates);
    auto found = modes.end();
    if (source->Mode->Weight != 0) {
      // A user without an entry for battles counts as having played 0, so the lookup may return
      // null here.
      const std::int64_t* played = source->Balance->Amounts.Find(SourceBalanceComponent::BattlesKey);
      found = std::ranges::find_if(modes,
                                   [&](ModeNode* mode) { return mode->Threshold->Threshold > (played ? *played : 0); });
    }
    if (found == modes.end()) {
      const int level = source->Level->Value;
      // Both ends of the range belong to it: a range of 3 to 5 accepts level 5. Where ranges
      // overlap, the mode that comes first in the order wins.
      found = std::ranges::find_if(
          modes, [&](ModeNode* mode) { return mode->Range->Min <= level && level <= mode->Range->Max; });
    }
    // Null tells the late handler that neither rule found a mode, and then nothing is announced.
    event.Selected = found == modes.end() ? nullptr : (*found)->Entity->Share();
  }

  /// Sends nothing during a search, because the server would take the event as a pick of another mode.
  void AnnounceSelection(EntrySelectionEvent& event, Node&, All<NodeList<RunningSearchNode>> searches) {
    if (!event.Selected || !searches.empty()) return;
    // The notice is sent even if the user's level is too low for the mode. Only the activation
    // depends on the level.
    ScheduleEventOfType<EntrySelectedNoticeEvent>(*event.Selected);
    if (AdmitsUser(*event.Selected)) ScheduleEventOfType<EntryActivatedEvent>(*event.Selected);
  }
};
INSTALL("ModeSelectionInstaller.Install", 1, EntrySelectionSystem);

/// Adds a card for each mode to the screen of the modes.
class ModeCardSystem : public EntityLookup {
 public:
  using ScreenNode = NodeWith<MenuScreenComponent>;
  using CardNode = NodeWith<ModeCard>;
  struct ShownModeNode : ModeNode {
    Has<ModeCard> Card;
  };
  template <class T>
  struct CardNodeWith : CardNode {
    Has<T> Data;
  };

  // The screen and the modes can appear in either order, so both arrivals fill the screen. Locks,
  // names and icons can also change later, and each such change updates just the card concerned.
  ModeCardSystem() {
    On<&ModeCardSystem::FillScreen>();
    On<&ModeCardSystem::FillForMode>();
    On<&ModeCardSystem::ClearScreen>();
    On<&ModeCardSystem::RemoveCard>();
    On<&ModeCardSystem::RefreshCard>();
    On<&ModeCardSystem::ShowLock>();
    On<&ModeCardSystem::Unlock>();
    On<&ModeCardSystem::LockAgain>();
  }

  void FillScreen(ComponentAddedEvent&, ScreenNode& screen, All<NodeList<ModeNode>> modes) { Fill(screen, modes); }
  void FillForMode(ComponentAddedEvent&, ModeNode&, All<ScreenNode> screen, All<NodeList<ModeNode>> modes) {
    Fill(*screen, modes);
  }

  // Takes the cards off the modes when the screen goes. Otherwise the modes would still own a
  // card, and Fill would add none to the next screen.
  void ClearScreen(ComponentRemovedEvent&, ScreenNode&, Each<All<CardNode>> card) {
    if (auto holder = card->Its->GetComponent<EntityBehaviour>()) holder->DetachEntity();
  }
  void RemoveCard(ComponentRemovedEvent&, ShownModeNode& mode) {
    const Ref<ModeCard> card = &*mode.Card;
    if (!card) return;
    // The object survives until the end of the frame, and the mode may come back before that. The
    // flag lets Fill tell this dying card from a usable one.
    card->IsLeaving = true;
    Object::Destroy(card->GetGameObject());
  }

  void RefreshCard(ComponentAddedEvent&,
                   AnyOf<CardNodeWith<NameTextComponent>, CardNodeWith<IconKeyComponent>> changed) {
    // Both alternatives derive from CardNode, so the handler needs no case for the component that
    // was added.
    CardNode& mode = changed;
    Describe(*mode.Its, *mode.Entity);
  }

  void ShowLock(ComponentAddedEvent&,
                AnyOf<CardNodeWith<LockedMarkerComponent>, CardNodeWith<UnlockedMarkerComponent>> changed) {
    CardNode& mode = changed;
    // Evaluates both markers again, because a locked marker that arrives on an unlocked mode must
    // not lock the card.
    SetLocked(*mode.Its, IsLocked(*mode.Entity));
  }
  // Without the locked marker a mode is open whatever the other marker says, so nothing has to be
  // checked.
  void Unlock(ComponentRemovedEvent&, CardNodeWith<LockedMarkerComponent>& mode) { SetLocked(*mode.Its, false); }
  void LockAgain(ComponentRemovedEvent&, CardNodeWith<UnlockedMarkerComponent>& mode) {
    // Looks at the locked marker alone, since the unlocked one is just being removed and must no
    // longer count.
    SetLocked(*mode.Its, mode.Entity->HasComponentOf<LockedMarkerComponent>());
  }

 private:
  // Can be called repeatedly: modes that already have a card keep it, and only the missing cards
  // are added.
  static void Fill(ScreenNode& screen, const NodeList<ModeNode>& modes) {
    for (ModeNode* mode : InOrder(modes)) {
      const auto* former = mode->Entity->TryGetComponentOf<ModeCard>();
      // Takes the dying card off the mode, so that the check below finds none and a new card is
      // created.
      if (former && former->IsLeaving) former->GetComponent<EntityBehaviour>()->DetachEntity();
      if (!mode->Entity->HasComponentOf<ModeCard>()) AddCard(screen, *mode->Entity);
      // Moving each card to the end in sorted order leaves the whole row sorted. If cards 1 and 3
      // exist and mode 2 arrives, the new card is first added after 3, and then 1, 2 and 3 move to
      // the end one after the other.
      mode->Entity->GetComponentOf<ModeCard>().GetTransform()->SetAsLastSibling();
    }
  }

  static void SetLocked(const ModeCard& card, bool isLocked) {
    if (!card.Lock) return;  // the card is being destroyed
    card.Lock->SetActive(isLocked);
    // Includes inactive children, so the button is found while the card is hidden as well.
    // PickFromScreen checks the lock again for clicks that still arrive.
    card.GetComponentInChildren<Button>(true)->SetInteractable(!isLocked);
    card.Icon->GetComponent<Image>()->SetColor(isLocked ? UiSurface::QuietText : UiSurface::Text);
  }

  static void Describe(ModeCard& card, const IEntity& mode) {
    const auto* name = mode.TryGetComponentOf<NameTextComponent>();
    // Falls back to the entity's name until a name component arrives, when RefreshCard calls this
    // again. The title is read back from the object's name, so the two stay equal.
    card.SetName(name ? name->Text : mode.Name());
    card.Title->SetContent(card.Name());
    const auto* icon = mode.TryGetComponentOf<IconKeyComponent>();
    // A missing icon component and an empty key are treated alike: both give the default icon.
    card.Icon->SetKey(icon && !icon->Key.empty() ? icon->Key : "target");
  }

  // Attaches the entity last, so that the card is already described, locked and linked to its
  // screen when it becomes a component of the mode.
  static void AddCard(ScreenNode& screen, IEntity& mode) {
    auto card = Object::Instantiate(ModeCardPrefab(), screen.Its->Cards)->GetComponent<ModeCard>();
    Describe(*card, mode);
    SetLocked(*card, IsLocked(mode));
    card->Screen = screen.Entity->Share();
    card->GetComponent<EntityBehaviour>()->AttachEntity(mode);
  }
};
INSTALL("ModeSelectionInstaller.Install", 500, ModeCardSystem);

/// Marks the picked mode, forwards the player's answers to the server, and changes the screen.
class MenuSelectionFlowSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<PanelStateComponent>;
  using CaptionNode = NodeWith<ToggleCaption>;
  using SearchNode = NodeWith<SearchComponent>;
  using OfflineNode = NodeWith<OfflineComponent>;
  template <class Marker>
  struct MarkedUserNode : UserNode {
    Has<Marker> Mark;
  };

  MenuSelectionFlowSystem() {
    On<&MenuSelectionFlowSystem::PickFromScreen>();
    On<&MenuSelectionFlowSystem::PickOnCondition>();
    On<&MenuSelectionFlowSystem::RelayAction>();
    On<&MenuSelectionFlowSystem::ForwardAction>();
    On<&MenuSelectionFlowSystem::ChooseEntity>();
    On<&MenuSelectionFlowSystem::SendPendingEntityId>();
    On<&MenuSelectionFlowSystem::ForgetParty>();
    On<&MenuSelectionFlowSystem::ConfirmAndClear>();
    On<&MenuSelectionFlowSystem::EnterScreenSeven>();
    On<&MenuSelectionFlowSystem::ReopenAndClear>();
    On<&MenuSelectionFlowSystem::EnterScreenMinus21>();
    On<&MenuSelectionFlowSystem::GuardedOpen>();
    On<&MenuSelectionFlowSystem::ShowOpen>();
    On<&MenuSelectionFlowSystem::CancelAndClear>();
    On<&MenuSelectionFlowSystem::UpdatePanel>();
  }

  void PickFromScreen(ScreenPickEvent&, NodeWith<MenuScreenComponent>& screen, ModeNode& mode) {
    if (!screen.Its->Busy && !IsLocked(*mode.Entity)) TryPick(*mode.Entity, *screen.Entity);
  }
  void PickOnCondition(ConditionalPickEvent& event, ModeNode& mode) {
    // Unlike a click on a card, this path looks neither at the lock nor at Busy. The level and
    // PickBlockedComponent still count, because TryPick checks them.
    if (!event.Condition) return;
    if (!event.Target) ThrowNullReference("target of a pick");
    TryPick(*mode.Entity, *event.Target);
  }

  // Both requests become the same event, so the receiver cannot tell which of the two buttons was
  // clicked.
  void RelayAction(AnyOf<ActionRequestEvent, SecondaryActionRequestEvent>, Node& panel) {
    ScheduleEventOfTypeOnNode<MenuActionRelayEvent>(panel);
  }
  void ForwardAction(ActionShortcutEvent&, Node& panel) { ScheduleEventOfTypeOnNode<ActionForwardEvent>(panel); }

  void ChooseEntity(ChooseRequestEvent&, Node& chooser, All<UserNode> user) {
    // PartyCard shows the button under the same condition. The check here also covers a marker
    // that was lost between drawing and click.
    if (!user->Entity->HasComponentOf<UnlockedMarkerComponent>()) return;
    // Remembers whose panel was used. PartyCard then offers to ask again instead of to choose, and
    // SendPendingEntityId takes the id from here.
    Menu().MenuEntity = chooser.Entity->Share();
    EntityChosenEvent chosen;
    chosen.EntityId = chooser.Entity->Id();
    chosen.Marked = chooser.Entity->HasComponentOf<ChoiceMarkerComponent>();
    ScheduleEventOnNode(chosen, *user);
  }
  void SendPendingEntityId(PendingIdRequestEvent&, Node&, All<UserNode> user) {
    if (!Menu().MenuEntity) return;
    PendingEntityIdEvent pending;
    pending.EntityId = Menu().MenuEntity->Id();
    ScheduleEventOnNode(pending, *user);
  }

  void ForgetParty(ComponentRemovedEvent&, NodeWith<PartyMarker>& party, All<NodeWith<ScreenStateManager>> menu) {
    std::shared_ptr<IEntity>& chosen = menu->Its->MenuEntity;
    // Clears the choice only if it is the party that ends. The removal of another party must not
    // discard it. The variable is a reference, so the assignment changes the menu itself.
    if (chosen.get() == party.Entity) chosen = nullptr;
  }

  void ConfirmAndClear(ConfirmRequestEvent&, Node&, All<UserNode> user) { Answer<ConfirmForwardEvent>(*user); }
  void CancelAndClear(CancelRequestEvent&, Node&, All<UserNode> user) { Answer<CancelForwardEvent>(*user); }
  // Puts the question off: the buttons disappear with the component, but no answer event is
  // scheduled.
  void ReopenAndClear(ReopenClearRequestEvent&, Node&, All<UserNode> user) {
    Menu().Reopen();
    user->Entity->RemoveComponentIfPresent<PendingActionComponent>();
  }

  void EnterScreenSeven(StateSevenRequestEvent&, Node&) { Menu().EnterState7(); }
  void EnterScreenMinus21(StateMinus21RequestEvent&, Node&) { Menu().GoToStateMinus21(); }

  void GuardedOpen(GuardedOpenEvent&, CaptionNode& caption, All<UserNode> user) {
    const bool isOpen = !IsLocked(*user->Entity);
    // For a locked user the click changes only the caption, and the screen stays as it is.
    caption.Its->Set(isOpen);
    if (isOpen) Menu().GoToState(ScreenState::RoomList, false);
  }
  /// Shows the normal caption of the button. The caption says "locked" only after a click.
  void ShowOpen(
      AnyOf<When<ComponentAddedEvent, CaptionNode>, When<ComponentAddedEvent, MarkedUserNode<UnlockedMarkerComponent>>,
            When<ComponentRemovedEvent, MarkedUserNode<LockedMarkerComponent>>>,
      All<CaptionNode> caption) {
    caption->Its->Set(true);
  }

  void UpdatePanel(AnyOf<When<ComponentAddedEvent, SearchNode>, When<ComponentRemovedEvent, SearchNode>,
                         When<ComponentAddedEvent, UserNode>, When<ComponentAddedEvent, OfflineNode>,
                         When<ComponentRemovedEvent, OfflineNode>>,
                   All<PanelNode> panel) {
    ScheduleEventOfTypeOnNode<PanelUpdateEvent>(*panel);
  }

 private:
  static ScreenStateManager& Menu() { return *ScreenStateManager::Instance(); }

  // Returns true only if the mode was picked. The target receives the activation and can be
  // another entity than the mode: the screen after a click, or the entity named by
  // ConditionalPickEvent.
  bool TryPick(IEntity& entity, IEntity& target) {
    if (entity.HasComponentOf<PickBlockedComponent>()) return false;
    if (!AdmitsUser(entity)) {
      ScheduleEventOfType<EntrySelectedNoticeEvent>(entity);  // opens the screen with the other modes
      return false;
    }
    const bool isSearching = !NodesOfType<SearchNode>().empty();
    for (const auto& picked : NodesOfType<NodeWith<PickedComponent>>()) {
      // Removes the component from the clicked mode, too. The server receives only added components, so it would miss
      // a repeated click. During a search, the clicked mode keeps the component.
      if (picked.Entity != &entity || !isSearching) picked.Entity->RemoveComponentOf<PickedComponent>();
    }
    // Outside a search, a second click on mode A finds the component removed by the loop and adds
    // it anew, so the server notices. During a search A still has it and nothing is added. A click
    // on B moves the component from A to B in both cases.
    entity.AddComponentIfAbsent<PickedComponent>();
    ScheduleEventOfType<EntryActivatedEvent>(target);
    return true;
  }

  template <class E>
  void Answer(const UserNode& user) {
    // The event goes out before the marker is removed. PartyCard shows its answer buttons only
    // while the marker exists, so one answer also hides them.
    ScheduleEventOfTypeOnNode<E>(user);
    user.Entity->RemoveComponentIfPresent<PendingActionComponent>();
  }
};
INSTALL("ModeSelectionInstaller.Install", 2, MenuSelectionFlowSystem);

}  // namespace

}  // namespace game
