// Buttons, windows and cards of the home screen that are visible only while the server has content for them.

#include <algorithm>

#include "account/notices/entity_card.h"
#include "account/notices/notice_cards.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/competitions/timed_entry_rules.h"
#include "menus/daily/card_states.h"
#include "menus/home/notice_indicator.h"
#include "menus/home/notice_screen.h"
#include "menus/home/spawned_views.h"
#include "menus/items/item_highlight.h"
#include "menus/items/item_ui.h"
#include "menus/navigation/home_areas.h"
#include "menus/navigation/leave_hook.h"
#include "menus/play/message_flow.h"
#include "menus/play/party_card.h"
#include "menus/play/play_panel.h"
#include "menus/rewards/grant_panel.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_track.h"
#include "menus/savings/savings_group.h"
#include "menus/savings/savings_views.h"
#include "menus/store/offers/offer_panel.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/layout_rebuilder.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/control_look.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/growing_scroll.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_base.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

using SaverNode = NodeWith<PoolMemberComponent>;
using TrackNode = NodeWith<TrackEntryComponent>;
using GrantNode = NodeWith<GrantMarker>;
using RewardNode = NodeWith<RewardItemComponent>;
using PartyNode = NodeWith<PartyMarker>;
using InvitationNode = NodeWith<MessageNoteComponent>;
// The name is part of the node, so an item without a name text gets neither a button nor a view in
// the list.
struct DetailedItemNode : NodeWith<DetailRecordComponent> {
  Has<ItemTextComponent> Name;
};
// A notice needs its name and its lines as well as the filter before it counts for the button.
struct TimedNoticeNode : NodeWith<NoticeFilter> {
  Has<NameTextComponent> Name;
  Has<NoticeLinesComponent> Lines;
};

/// Shows a button while at least one entity of `Kind` exists. When the last entity is removed, its window closes.
template <class Kind>
class ActivityButton : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Button;
  Ref<PopupBase> Window;
  Ref<Text> Count;  // optional; shows the number of entities
  FIELDS(Behaviour, Button, Window, Count)

  void Open() { Window->Show(ItemUi::Background()); }
  // Takes the number of entities left after the change. At 0 the button disappears, although a
  // count text would still be set.
  void Show(std::size_t count) const {
    Button->SetActive(count > 0);
    if (Count) Count->SetContent(FormatNumber(count));
  }
};

/// Creates a view for each entity of `Kind`, as a child of its object. The view becomes part of that entity.
template <class Kind>
class EntityShelf : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)

  void Add(IEntity& entity) { views.Add(entity.Id(), SpawnPlace::Spawn(entity, Prefab, GetGameObject())); }
  // The map entry goes first, so that an id is forgotten even if its view no longer exists.
  void Remove(EntityId id) {
    const Ref<GameObject> view = views.At(id);
    views.Remove(id);
    if (!view) return;  // the view was destroyed with the menu
    // The entity lives on without the view, so the view lets go of it before it is discarded.
    view->GetComponent<EntityBehaviour>()->DetachEntity();
    SceneObjectUtil::Discard(view);
  }
  void Clear() {
    // Remove changes the map during the loop, so this relies on Keys() giving a list of its own.
    for (EntityId id : views.Keys()) Remove(id);
  }

 private:
  // Keyed by the id of the entity, so that a view can be found when the entity loses its
  // component. A reference can be null after the menu was destroyed.
  OrderedMap<EntityId, Ref<GameObject>> views;
};

/// Shows the name of its entity on a button that selects the entity. The first button is selected automatically.
class EntityChoice : public Behaviour, public IComponent, public IAttachHook {
 public:
  FIELDS(Behaviour)

  void OnAttach(IEntity& entity) override {
    GetComponentInChildren<Text>(true)->SetContent(EntityLooks::NameOf(entity));
  }
};

struct ChooseNextEvent : EcsEvent {};  // to the `EntityChoice` that replaces a removed one

// Connects the kinds of entities with their buttons and shelves. The template handlers exist once
// per kind, and come in pairs: one for a button or shelf that appears when entities are there
// already, and one for entities that come later. The remaining handlers keep one choice selected
// in windows with a list.
class HomeActivitySystem : public EntityLookup {
 public:
  template <class Kind>
  using ButtonNode = NodeWith<ActivityButton<Kind>>;
  template <class Kind>
  using ShelfNode = NodeWith<EntityShelf<Kind>>;
  using ChoiceNode = NodeWith<EntityChoice>;
  struct ChosenNode : ChoiceNode {
    Has<ListSelectedComponent> Chosen;
  };
  using Choices = All<NodeList<ChoiceNode>>;

  HomeActivitySystem() {
    // Kinds with just a button have windows that fill themselves. Parties and invitations have
    // just a shelf, because their cards lie directly on the home screen.
    FollowWithButtons<SaverNode, TrackNode, GrantNode, RewardNode, DetailedItemNode, TimedNoticeNode>();
    FollowWithShelves<PartyNode, InvitationNode, GrantNode, RewardNode, DetailedItemNode, TimedNoticeNode>();
    On<&HomeActivitySystem::AddChoice>();
    On<&HomeActivitySystem::ShowChosen>();
    On<&HomeActivitySystem::ShowUnchosen>();
    On<&HomeActivitySystem::ReplaceChosen>();
    On<&HomeActivitySystem::ChooseNext>();
    On<&HomeActivitySystem::EndPreview>();
  }

  // Sets the first state of a new button, including hiding it when there are no entities.
  template <class Kind>
  void SwitchButton(ComponentAddedEvent&, ButtonNode<Kind>& home, All<NodeList<Kind>> entities) {
    home.Its->Show(entities.size());
  }
  template <class Kind>
  void ShowButton(ComponentAddedEvent&, Kind&, All<ButtonNode<Kind>> home, All<NodeList<Kind>> entities) {
    home->Its->Show(entities.size());
  }
  template <class Kind>
  void HideButtonWithLast(ComponentRemovedEvent&, Kind&, All<ButtonNode<Kind>> home, All<NodeList<Kind>> entities) {
    // The entity that is being removed is still in the list, so it is subtracted. With one entity
    // in the list, 0 are left: the button is hidden and the window closes.
    const std::size_t left = entities.size() - 1;
    home->Its->Show(left);
    if (left == 0) home->Its->Window->Close();
  }

  // Called once per entity that exists when the shelf appears. AddView takes care of those that
  // come afterwards.
  template <class Kind>
  void FillShelf(ComponentAddedEvent&, ShelfNode<Kind>& shelf, Each<All<Kind>> entity) {
    shelf.Its->Add(*entity->Entity);
  }
  // The entities stay when the menu goes, so their views have to be detached from them here.
  template <class Kind>
  void ClearShelf(ComponentRemovedEvent&, ShelfNode<Kind>& shelf) {
    shelf.Its->Clear();
  }
  template <class Kind>
  void AddView(ComponentAddedEvent&, Kind& entity, All<ShelfNode<Kind>> shelf) {
    shelf->Its->Add(*entity.Entity);
  }
  template <class Kind>
  void RemoveView(ComponentRemovedEvent&, Kind& entity, All<ShelfNode<Kind>> shelf) {
    shelf->Its->Remove(entity.Entity->Id());
  }

  // The new choice is in the list already, so a size of 1 means that it is the first. Later ones
  // leave the selection as it is. The event is scheduled instead of being sent in the middle of
  // the handling of this one.
  void AddChoice(ComponentAddedEvent&, ChoiceNode& choice, Choices choices) {
    choice.Entity->JoinGroup<CardGroupComponent>(ChoiceGroup);
    if (choices.size() == 1) NewEventOfType<RowSelectedEvent>().AttachNode(choice).ScheduleDelayed(0);
  }
  void ShowChosen(ComponentAddedEvent&, ChosenNode& choice) { SetChosen(*choice.Its, true); }
  void ShowUnchosen(ComponentRemovedEvent&, ChosenNode& choice) { SetChosen(*choice.Its, false); }
  /// Removes the entity from the choices with its button. The entity outlives the window.
  void ReplaceChosen(ComponentRemovedEvent&, ChoiceNode& leaving, Choices choices) {
    // Has to be read before the next line removes the component.
    const bool wasChosen = leaving.Entity->HasComponentOf<ListSelectedComponent>();
    // The entity may get a button again when the window is opened another time. It must not come
    // back selected or still in the group.
    leaving.Entity->RemoveComponentIfPresent<ListSelectedComponent>();
    leaving.Entity->RemoveComponentIfPresent<CardGroupComponent>();
    // The leaving entity is still among the choices and has to be skipped. If A is chosen and
    // leaves A, B and C, the choice goes to B. If B leaves while A is chosen, nothing else
    // changes.
    const auto next =
        std::find_if(choices.begin(), choices.end(), [&](ChoiceNode& other) { return other.Entity != leaving.Entity; });
    if (wasChosen && next != choices.end()) NewEventOfType<ChooseNextEvent>().AttachNode(*next).ScheduleDelayed(0);
  }
  // The step in between needs a ChoiceNode, so an entity that has lost its button during the delay
  // is not selected. This matters when the window closes and its buttons go one after another.
  void ChooseNext(ChooseNextEvent&, ChoiceNode& choice) { ScheduleEventOfTypeOnNode<RowSelectedEvent>(choice); }

  /// Stops previewing the chosen item on the turntable when the window closes.
  void EndPreview(ComponentRemovedEvent&, AnyOf<ShelfNode<DetailedItemNode>, ShelfNode<TimedNoticeNode>>) {
    EventDispatch::ScheduleNew<PreviewKindEvent>();
  }

 private:
  static constexpr EntityId ChoiceGroup = 1;  // one group is enough, because only one window is open

  // Does nothing if the button is already gone, which can happen while the view is being taken
  // down.
  static void SetChosen(const EntityChoice& choice, bool isChosen) {
    if (const auto button = choice.GetComponentInChildren<Button>()) ControlLook::SetChosen(*button, isChosen);
  }

  // Each fold registers one handler for all the listed kinds before the next handler follows.
  template <class... Kinds>
  void FollowWithButtons() {
    (On<&HomeActivitySystem::SwitchButton<Kinds>>(), ...);
    (On<&HomeActivitySystem::ShowButton<Kinds>>(), ...);
    (On<&HomeActivitySystem::HideButtonWithLast<Kinds>>(), ...);
  }
  template <class... Kinds>
  void FollowWithShelves() {
    (On<&HomeActivitySystem::FillShelf<Kinds>>(), ...);
    (On<&HomeActivitySystem::ClearShelf<Kinds>>(), ...);
    (On<&HomeActivitySystem::AddView<Kinds>>(), ...);
    (On<&HomeActivitySystem::RemoveView<Kinds>>(), ...);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, HomeActivitySystem);

// A click sends the same RowSelectedEvent to the entity that AddChoice schedules for the first
// button, so both ways of selecting take the same path.
Ref<GameObject> EntityChoicePrefab() {
  return Ui::Prefab("EntityChoice", [](GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<LayoutElement>()->SetPreferredHeight(56);
    object.AddComponent<EntityChoice>();
    EntityEvents::AddButton<RowSelectedEvent>(object, "Choose");
  });
}

// The type parameter decides which entities appear; the same prefab can serve several kinds.
template <class Kind>
void MakeShelf(GameObject& object, const Ref<GameObject>& prefab) {
  object.AddComponent<EntityShelf<Kind>>()->Prefab = prefab;
}

/// Adds a window and the button that opens it. Returns the parent object for the window's content.
template <class Kind>
GameObject& AddActivity(MenuScene& scene, std::string_view name, std::string_view icon) {
  // Set inside the callback below and dereferenced at the end, so the callback has to run before
  // AddPopupWindow returns.
  Ref<GameObject> body;
  const auto window = AddPopupWindow<PopupBase>(*scene.Popups, name, {960, 480}, [&](PopupBase& popup, auto& object) {
    // Without forced expansion, the title and the close button keep their heights and the body,
    // which is flexible, takes the rest.
    object.template GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    BoxLayout::KeepHeight(*Ui::Title(object, "Title", FormatText("nav{0}", name))->GetGameObject(), 48);
    body = Ui::Child(object, "Body");
    body->AddComponent<LayoutElement>()->SetFlexibleHeight(1);
    const auto close = Ui::Action(object, "Close", "navClose", Ref(&popup), &PopupBase::Close);
    close->GetGameObject()->template AddComponent<LayoutElement>()->SetPreferredHeight(50);
  });
  GameObject& buttons = HomeScreen::Activities(scene);
  // The component sits on the object that holds the buttons, not on the button itself, so it stays
  // active while its button is hidden. There is one per kind, which is how MarkPrizes and
  // LinkRewardNote find theirs.
  const auto activity = buttons.AddComponent<ActivityButton<Kind>>();
  // The text key is made from the name: Season uses navSeason, here and in the title. A new
  // activity needs a text under that key.
  const Ref<Button> open = Ui::Action(buttons, name, FormatText("nav{0}", name), activity, &ActivityButton<Kind>::Open);
  // The window lies among the popups and not below the button, so it has to be closed explicitly
  // when the button's screen is left.
  open->GetGameObject()->AddComponent<LeaveHook>()->Left.Wire(window, &PopupBase::Close);
  // The object that AsActivity returns is the one that is shown and hidden. LinkRewardNote also
  // expects a Button component on it.
  activity->Button = HomeScreen::AsActivity(open, icon)->GetGameObject();
  activity->Window = window;
  return *body;
}

/// Arranges the panels of a window in a row, and fits the window to their size.
GameObject& LineUp(GameObject& body) {
  BoxLayout::Line(body)->SetChildAlignment(TextAnchor::UpperLeft);
  // Expects a body from AddActivity, whose direct parent is the window.
  GameObject& window = *body.GetTransform()->Parent()->GetGameObject();
  FitHeight(window);
  window.GetComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
  return body;
}

/// Arranges panels in a row that scrolls if it is too wide for the screen.
GameObject& LineUpPanels(GameObject& body) {
  constexpr float mostWidth = 1296;  // room for three panels and part of a fourth
  // LineUp makes the window follow the width of its content, so the row needs a limit of its own
  // at which it starts to scroll.
  return GrowingScroll::BuildLine(*Ui::Child(LineUp(body), "Panels"), mostWidth);
}

void BuildOffers(GameObject& body) {
  // The list takes 30 percent of the width and the panel starts at 32 percent. In a body of 900
  // units that is 270 for the list, a gap of 18 and 612 for the panel.
  GameObject& items = GrowingScroll::BuildRows(Ui::Area(body, "Side", {0, 0}, {0.3f, 1}));
  MakeShelf<DetailedItemNode>(items, EntityChoicePrefab());
  Object::Instantiate(OfferPanelPrefab(), Ui::Area(body, "Offer", {0.32f, 0}, {1, 1}).GetTransform());
}

void BuildNews(GameObject& body) {
  constexpr float height = 640;  // room for the picture of a notice
  const auto window = WidgetTree::RectOf(body.GetTransform()->Parent());
  // Changes the height alone: the window from AddActivity goes from 960 by 480 to 960 by 640.
  window->SetSizeDelta({window->SizeDelta().X, height});
  const auto screen = Object::Instantiate(NoticeScreenPrefab(), body.GetTransform())->GetComponent<NoticeScreen>();
  // The shelf is put on the list of the notice screen itself, so the choices appear inside that
  // screen.
  MakeShelf<TimedNoticeNode>(*screen->Items->GetGameObject(), EntityChoicePrefab());
}

// Each kind gets a column of its own in the stack. NoticesAboveCards relies on this depth: the
// children of the stack are shelves, and their children are cards.
template <class Kind>
void AddCardShelf(GameObject& stack, std::string_view name, const Ref<GameObject>& prefab) {
  Ui::Column(stack, name, [&](GameObject& shelf) {
    HomeScreen::MakeSlot(shelf);
    MakeShelf<Kind>(shelf, prefab);
  });
}

/// Shows on the button how many prizes can be taken.
void MarkPrizes(GameObject& buttons) {
  // The activity for the prizes must have been added before, since it is dereferenced at once.
  const auto activity = buttons.GetComponent<ActivityButton<RewardNode>>();
  Ui::Child(*activity->Button, "Waiting", [&](GameObject& plate) {
    constexpr float size = 20;
    // The plate lies on top of the button, so it must not take a place in the button's layout.
    plate.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    // With a size of 20, both offsets are -12, half the plate and 2 more, which leaves a small
    // margin to the upper right corner.
    Ui::Place(plate, {1, 1}, {-size / 2 - 2, -size / 2 - 2}, {size, size});
    plate.AddComponent<Image>()->SetColor(UiSurface::Main);
    // Once Count is set, ActivityButton::Show keeps the number up to date.
    const Ref<Text> number = activity->Count = Ui::Label(plate, "Number");
    number->SetFontSize(TextSize::Note);
    number->SetColor(UiSurface::TextOnMain);
    number->SetAlignment(TextAnchor::MiddleCenter);
  });
}

/// Opens the rewards that the note in the footer means: the prizes or, if there are none, the daily tasks.
class RewardShortcut : public Behaviour {
 public:
  Ref<Button> Prizes, Tasks;
  FIELDS(Behaviour, Prizes, Tasks)

  void Open() {
    const Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
    // The buttons and the windows they open belong to the home screen, so the menu goes there
    // before a button is triggered.
    if (menu->State() != ScreenState::Home) menu->ClearHistoryAndGoHome();
    // ActivityButton switches the prize button off at a count of 0, so its state tells whether
    // prizes are waiting. ActiveSelf ignores the parents, so the answer does not depend on whether
    // the home screen is visible yet.
    const Ref<Button>& waiting = Prizes->GetGameObject()->ActiveSelf() ? Prizes : Tasks;
    // Invokes the click of the button, so the window opens as if the player had pressed it. If
    // neither button is active, nothing happens.
    if (waiting->GetGameObject()->ActiveSelf()) waiting->OnClick.Invoke();
  }
  /// The invisible note ignores clicks.
  void Update() override {
    // The note is faded through its alpha, so the value is checked in each frame instead of
    // waiting for a message.
    const Ref<CanvasGroup> note = GetComponent<CanvasGroup>();
    note->BlocksRaycasts = note->Alpha > 0;
  }
};

void LinkRewardNote(MenuScene& scene) {
  GameObject& note = *scene.Panels->GetComponentInChildren<NoticeIndicator>(true)->GetGameObject();
  GameObject& buttons = HomeScreen::Activities(scene);
  const auto shortcut = note.AddComponent<RewardShortcut>();
  // Needs the prize button, so BuildActivities calls this after adding that activity.
  shortcut->Prizes = buttons.GetComponent<ActivityButton<RewardNode>>()->Button->GetComponent<Button>();
  // Found by its name, so a child called Open has to exist among the activities by now.
  shortcut->Tasks = buttons.GetTransform()->Find("Open")->GetComponent<Button>();
  const Ref<Button> open = Ui::Action(note, "Open", {}, shortcut, &RewardShortcut::Open);
  // The button covers the whole note. Its image is fully transparent, so the note below stays
  // visible.
  open->GetComponent<Image>()->SetColor(Color::Clear);
  Ui::Fill(*open->GetGameObject());
}

void BuildActivities(MenuScene& scene) {
  GameObject& cards = HomeScreen::AddCards(scene);
  // Invitations are added first and therefore come before the party in the stack.
  AddCardShelf<InvitationNode>(cards, "Invitations", NoteCard::Prefab());
  AddCardShelf<PartyNode>(cards, "Party", PartyCard::Prefab());

  CountdownListView::Build(LineUp(AddActivity<TrackNode>(scene, "Season", "flag")));
  MakeShelf<GrantNode>(LineUpPanels(AddActivity<GrantNode>(scene, "Grants", "gift")), GrantPanelPrefab());
  MakeShelf<RewardNode>(LineUpPanels(AddActivity<RewardNode>(scene, "Prizes", "prize")), ItemRewardPanelPrefab());
  MarkPrizes(HomeScreen::Activities(scene));
  LinkRewardNote(scene);
  BuildOffers(AddActivity<DetailedItemNode>(scene, "Specials", "special"));
  GameObject& savings = LineUp(AddActivity<SaverNode>(scene, "Savings", "savings"));
  const Ref<GameObject> panel = Object::Instantiate(SavingsPanelPrefab(), savings.GetTransform());
  BoxLayout::KeepWidth(*panel, 1000);
  // The close button is a sibling of the body, made by AddActivity under this name. Renaming it
  // there would leave the panel without it.
  panel->GetComponent<CompletionPanelView>()->OnObjectB = savings.GetTransform()->Parent()->Find("Close");
  BuildNews(AddActivity<TimedNoticeNode>(scene, "News", "news"));
}
MENU_PART(640, BuildActivities);  // in front of the turntable, behind the dialogs that these windows open

/// Ends the list of notices above the cards, which are in the same column.
class NoticesAboveCards : public Behaviour {
 public:
  Ref<Transform> Cards;
  Ref<RectTransform> View;
  FIELDS(Behaviour, Cards, View)

  void LateUpdate() override {
    std::vector<Ref<Transform>> shown;
    // Hidden cards are left out, so they do not take room away from the notices.
    for (const auto& shelf : Cards->Children())
      std::ranges::copy_if(shelf->Children(), std::back_inserter(shown),
                           [](const auto& card) { return card->GetGameObject()->ActiveSelf(); });
    // The rebuild is costly, so it runs only when the number of visible cards differs from that of
    // the last frame. The exchange stores the new number at the same time.
    if (std::exchange(cardCount, shown.size()) != shown.size())  // new cards have no position yet
      LayoutRebuilder::ForceRebuildLayoutImmediate(WidgetTree::RectOf(Cards));
    const auto room = WidgetTree::RectOf(GetGameObject());
    // Without cards the edge stays at the bottom of the room, and the view gets the whole height.
    float bottom = room->Rect().YMin();
    for (const auto& card : shown) {
      // Corner 1 is the upper left one. It is converted to the space of the room, because the
      // cards have another parent.
      const Vector3 top = room->InverseTransformPoint(WidgetTree::RectOf(card)->GetWorldCorners()[1]);
      bottom = std::max(bottom, top.Y + Gap::Small);
    }
    // Keeps the view from getting a negative height when the cards reach above the room.
    bottom = std::min(bottom, room->Rect().YMax());
    // The offset counts from the lower edge. If the room goes from -300 to 300 and the highest
    // card with its gap ends at -92, the view starts 208 above the bottom.
    const Vector2 edge(0, bottom - room->Rect().YMin());
    // Writing the same value again would mark the layout as changed in each frame.
    if (View->OffsetMin() != edge) View->SetOffsetMin(edge);
  }

 private:
  std::size_t cardCount = 0;
};

void AddNotices(MenuScene& scene) {
  const Ref<NoticeCardList> notices = NoticeCardList::Build(HomeScreen::Offers(scene));
  // The notices take the height that offers and banners leave free.
  notices->GetGameObject()->AddComponent<LayoutElement>()->SetFlexibleHeight(1);
  const auto limit = notices->GetGameObject()->AddComponent<NoticesAboveCards>();
  // The column of cards is looked up by name, so it has to be on the home screen before this part
  // is built.
  limit->Cards = scene.Screen(ScreenState::Home).GetTransform()->Find("Cards");
  limit->View = notices->View;
}
MENU_PART(820, AddNotices);  // below offers and banners

}  // namespace
}  // namespace game
