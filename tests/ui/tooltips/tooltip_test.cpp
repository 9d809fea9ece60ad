/*
 * Checks tooltips and the player popups that use the same presenter. A source under the pointer, a
 * trigger or an answered request hands data to TooltipPresenter, whose view creates the content
 * and passes the data to SetContent. ShownContent records that data in a static member, where the
 * tests read it. AnswerSystem answers the queries that decide whether a tooltip may appear and
 * which actions a popup offers. Hover tests depend on simulated time, so the pointer has to be
 * moved before the world runs.
 */
#include "ui/tooltips/tooltip.h"

#include "extras/menus/items/item_name_label.h"
#include "framework/engine/event_dispatch.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/menu_flow.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/target_options.h"
#include "menus/players/target_popup.h"
#include "model/items/item_components.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "support/menu_world.h"
#include "ui/input/pointer_events.h"
#include "ui/input/right_click.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/view_queries.h"
#include "ui/tooltips/tooltip_trigger.h"

using namespace game;

namespace {

// The view creates its content from a prefab, so a test has no instance to ask; a static member
// keeps the last data instead. It outlives the tooltip, so its value alone does not prove that
// something is visible.
struct ShownContent : Behaviour, ITooltipContent {
  static inline Boxed Last;
  void SetContent(const Boxed& content) override { Last = content; }
};

/// Blocks the pointer if `IsBlocked` is set, and answers queries about possible actions.
struct AnswerSystem : EntityLookup {
  static inline bool IsBlocked = false;
  AnswerSystem() {
    On<&AnswerSystem::Block>();
    On<&AnswerSystem::AllowRequest>();
  }
  // The result is added to the query with "or", so a block set by another handler stays.
  void Block(PointerBlockQuery& query) { query.Blocked |= IsBlocked; }
  void AllowRequest(TriFlagQuery& query, Node&) { query.OrFirst(true), query.OrSecond(false), query.OrThird(true); }
};

struct Tooltips : testing::Test {
  Tooltips() {
    // Static members survive from one test to the next and would carry over the previous content
    // or block.
    ShownContent::Last = {};
    AnswerSystem::IsBlocked = false;
    presenter = world
                    .Add("Tooltip",
                         [](GameObject& object) {
                           auto shared = object.AddComponent<TooltipPresenter>();
                           object.Child("View", [&](GameObject& view) {
                             view.AddComponent<RectTransform>();
                             view.AddComponent<Animator>();
                             shared->View = view.AddComponent<TooltipView>();
                             shared->View->Marker = view.Child("Marker");
                             shared->View->DefaultContentPrefab = Content("Text content", 200);
                           });
                         })
                    ->GetComponent<TooltipPresenter>();
    // With the origin in the middle, the edges of this canvas are at 960 and 540 on either side.
    // The placement test counts on these numbers.
    presenter->GetComponent<RectTransform>()->SetSizeDelta({1920, 1080});
    view = presenter->View->GetComponent<RectTransform>();
    view->SetSizeDelta({100, 60});
  }
  static Ref<GameObject> Content(const char* name, float width) {
    auto prefab = GameObject::Prefab(name, [](GameObject& object) {
      object.AddComponent<RectTransform>();
      object.AddComponent<ShownContent>();
    });
    prefab->GetComponent<RectTransform>()->SetSizeDelta({width, 50});
    return prefab;
  }
  template <class Source>
  Ref<Source> AddSource(const char* name, float x, const std::string& text) {
    auto object = world.Add(name, [&](GameObject& made) {
      // The image gives the pointer something to hit.
      made.AddComponent<Image>();
      made.AddComponent<Source>()->Text = text;
    });
    object->template GetComponent<RectTransform>()->SetAnchoredPosition({x, 0});
    // The new object gets one frame before a test moves the pointer to it.
    world.Frame();
    return object->template GetComponent<Source>();
  }
  // Checks Visible first, because Last keeps its value after the tooltip is hidden.
  std::string Shown() { return presenter->Visible ? ShownContent::Last.ToText() : ""; }

  // Declared before the two references below, so the world is destroyed after them.
  test::MenuWorld world{[](IEngineService& engine) {
    Installers::Run("MenuScreensInstaller.Install", engine);
    engine.RegisterSystem<AnswerSystem>();
  }};
  Ref<TooltipPresenter> presenter;
  Ref<RectTransform> view;
};

}  // namespace

TEST_F(Tooltips, ATooltipAppearsWhenThePointerRests) {
  presenter->Delay = 0.3f;
  auto source = AddSource<TooltipSource>("First", -300, "first");
  auto second = AddSource<TooltipSource>("Second", 300, "second");
  Vector2 place = ScreenPointOf(source);
  // Ten frames of 0.1 seconds are far longer than the delay of 0.3, but each one moves the pointer
  // by a pixel and so starts the wait again.
  for (int i = 0; i < 10; ++i) {
    MovePointer(place.X + static_cast<float>(i), place.Y);
    world.Frame(0.1f);
  }
  EXPECT_EQ(Shown(), "") << "the pointer still moves";
  world.Run(0.35f);
  EXPECT_EQ(Shown(), "first");
  MoveTo(second);
  // Half of the full delay is enough here, because another tooltip was showing just before.
  world.Run(0.15f);
  EXPECT_EQ(Shown(), "second") << "the second tooltip has a shorter delay";
  PressMouse(1);
  world.Frame();
  EXPECT_EQ(Shown(), "");
  ReleaseMouse(1);
  MoveTo(source);
  world.Run(0.5f);
  EXPECT_EQ(Shown(), "first");
  // This tooltip belongs to no source, so the pointer leaving the first source must not hide it.
  presenter->ShowAt({}, "menu");
  MoveTo(second);
  world.Frame();
  EXPECT_EQ(Shown(), "menu") << "the first tooltip was replaced";
  presenter->Hide();

  // PointerBlockQuery now reports a block, so even a long rest shows nothing.
  AnswerSystem::IsBlocked = true;
  MoveTo(source);
  world.Run(1);
  EXPECT_EQ(Shown(), "");
  // A TooltipSource does not accept a number as its data.
  EXPECT_THROW(second->SetData(1), InvalidOperationError);

  AnswerSystem::IsBlocked = false;
  Object::DestroyImmediate(presenter->GetGameObject());  // a battle has no tooltips
  // The pointer still rests on a source, which has to cope with the missing presenter.
  world.Run(1);
}

TEST_F(Tooltips, ATooltipStaysInsideTheCanvas) {
  struct Case {
    float X, Y;
    Vector2 Pivot;
    float ShownX;
  };
  // The view is 200 wide and 60 high. At x 760 it ends at 960, exactly on the edge, and still
  // opens to the right with a gap of 10; at 761 the pivot flips and the gap goes. At y -480 it
  // ends at -540 and still opens downward; at -481 it opens upward, again without the gap.
  for (auto& [x, y, pivot, shownX] : {Case{0, 0, {0, 1}, 10}, Case{760, 0, {0, 1}, 770}, Case{761, 0, {1, 1}, 761},
                                      Case{0, -480, {0, 1}, 10}, Case{0, -481, {0, 0}, 0}}) {
    presenter->View->Show({x, y, 0}, "text", {}, true);
    EXPECT_EQ(view->Pivot(), pivot) << x << ", " << y;
    EXPECT_EQ(view->AnchoredPosition(), Vector2(shownX, y));
    EXPECT_EQ(view->SizeDelta().X, 200) << "the tooltip is as wide as its content";
  }
  presenter->View->Show({0, 0, 0}, "text", Content("Wide content", 580), false);
  // This content is 580 wide and the view adds 20. The last argument is false this time, and the
  // marker is off.
  EXPECT_EQ(view->SizeDelta().X, 600);
  EXPECT_FALSE(presenter->View->Marker->ActiveSelf());
}

TEST_F(Tooltips, ATriggerShowsANameWithANumberOrTheNameOfItsEntity) {
  world.SetText("name", "Plate");
  world.SetText("template", "{count} points");
  auto trigger = AddSource<TooltipTrigger>("Module", 0, "");
  auto palette = New<ColorPalette>();
  // The palette has no entries, so the lookup of id 0 falls back to white, the #FFFFFF expected
  // below.
  trigger->NameColour = {palette, 0};
  trigger->NameKey = {"name"};
  trigger->TemplateKeyA = {"template"};
  trigger->RichContentPrefab = Content("Rich content", 100);
  auto data = trigger->GetGameObject()->AddComponent<TooltipTriggerData>();
  data->RichMode = true;
  // The number replaces {count} in the template, giving "3 points".
  data->Number = 3;
  MoveTo(trigger);
  world.Run(0.1f);
  EXPECT_EQ(ShownContent::Last.As<TitledText>()[0], "<color=#FFFFFF>Plate</color>");
  EXPECT_EQ(ShownContent::Last.As<TitledText>()[1], "3 points");

  // The pointer has to leave first, so that coming back counts as a new hover with the changed
  // data.
  MovePointer(5, 5);
  world.Run(0.1f);
  // Without the rich mode the text comes from the entity, whose ItemTextComponent holds the name.
  data->RichMode = false;
  data->Entity = world.Entity("Item").Share();
  data->Entity->AddComponentOf<ItemTextComponent>([](auto& text) { text.Name = "Loader"; });
  MoveTo(trigger);
  world.Run(0.3f);
  EXPECT_EQ(Shown(), "Loader");
  presenter->ShowAt({}, std::string("All about it"));
  world.Engine().ScheduleEventOfType<TooltipRequestEvent>(*data->Entity);
  EXPECT_EQ(Shown(), "All about it") << "the name does not replace another tooltip";

  auto label = world
                   .Add("Label",
                        [](GameObject& object) {
                          auto text = object.AddComponent<Text>();
                          object.AddComponent<ItemNameLabel>()->Text = text;
                        })
                   ->GetComponent<ItemNameLabel>();
  auto item = std::make_shared<ItemViewModel>();
  // The label takes its text from the market entity of the item, not from the item itself.
  item->SetMarketEntity(data->Entity);
  label->Bind(item);
  EXPECT_EQ(label->Text->Content(), "Loader");
  // Bind takes its argument as untyped data, so a wrong type is found only when it runs.
  EXPECT_THROW(label->Bind("Loader"), InvalidCastError);
}

TEST_F(Tooltips, AnEntryShowsOnlyThePossibleActions) {
  world.Entity("User").AddComponentOf<CurrentUserComponent>();
  IEntity& other = world.Entity("Ben");
  other.AddComponentOf<AcceptedEntryMarker>();
  other.AddComponentOf<EntryOnlineMarker>();
  auto row = world.Add("Row", [&](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<EntryPopupView>()->PopupPrefab = EntryPopupPrefab();
    object.AddComponent<RightClickEventSender>();
  });
  row->GetComponent<EntityBehaviour>()->AttachEntity(other);
  world.Frame();
  // The left button must not open the popup; the right one does, below.
  Click(row, 0);
  world.Run(0.1f);
  EXPECT_FALSE(presenter->Visible);
  Click(row, 1);
  world.Run(0.1f);
  ASSERT_TRUE(presenter->Visible);
  auto popup = presenter->View->CurrentContent->GetComponent<EntryActionPopup>();
  auto isOffered = [](const Ref<Button>& action) { return action->GetGameObject()->ActiveSelf(); };
  EXPECT_FALSE(isOffered(popup->Action2)) << "the player is not in a battle";
  EXPECT_TRUE(isOffered(popup->Action3));
  EXPECT_TRUE(isOffered(popup->Action4));
  EXPECT_FALSE(popup->Action5->Interactable());

  popup->ShowFallback();
  EXPECT_FALSE(isOffered(popup->Action6));
  // Invoke runs the listeners directly, so it works although the button is hidden. The action
  // sends its request, shows the confirmation and closes the tooltip.
  popup->Action6->OnClick.Invoke();
  EXPECT_EQ(world.Count("EntryPlaceRequestEvent"), 1);
  EXPECT_TRUE(popup->ConfirmObject->ActiveSelf());
  EXPECT_FALSE(presenter->Visible);

  Click(row, 1);
  world.Run(0.1f);
  // The popup was closed and opened again, so its component is read anew from the current content.
  popup = presenter->View->CurrentContent->GetComponent<EntryActionPopup>();
  // Action5 was not interactable in the first popup, and Invoke does not go through a click, so
  // this tests the listener and not the button state.
  popup->Action5->OnClick.Invoke();
  EXPECT_EQ(world.Count("EntryActionRequest"), 1);
  world.Run(2);  // the floating text disappears
  Click(row, 1);
  world.Run(0.1f);
  EXPECT_TRUE(presenter->Visible);
  // Escape closes the popup without choosing an action.
  Tap(KeyCode::Escape);
  world.Run(0.1f);
  EXPECT_FALSE(presenter->Visible);
}

TEST_F(Tooltips, OnlyTheLastRequestedPlayerGetsAPopup) {
  auto prefab = GameObject::Prefab("Target popup", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    auto popup = object.AddComponent<TargetActionPopup>();
    popup->StatusPanel = object.Child("Status", [](GameObject& status) {
      status.AddComponent<Text>();
      status.AddComponent<Button>();
    });
    popup->Caption = object.Child("Caption")->AddComponent<Text>();
    popup->OptionalObject = object.Child("Optional");
    popup->CopyButton = object.Child("Copy");
    popup->StatusAText = {"a"};
    // After this many seconds the popup checks again whether the pointer is still over it. The run
    // of 1.2 seconds below is just long enough for one check.
    popup->RecheckInterval = 1;
    popup->FloatingTextPrefab = GameObject::Prefab("Floating text", [](GameObject& text) {
      text.AddComponent<Text>();
      text.AddComponent<Animator>();
    });
  });
  world.SetText("a", "sent");
  IEntity& user = world.Entity("User");
  user.AddComponentOf<CurrentUserComponent>();
  auto name = world.Add("Name", [&](GameObject& object) { object.AddComponent<TargetNameView>()->Prefab = prefab; })
                  ->GetComponent<TargetNameView>();
  IEntity& line = world.Entity("Line");
  line.AddComponent(name);
  auto ask = [&](EntityId id) {
    name->TargetId = id;
    world.Engine().ScheduleEventOfType<PointerClickEvent>(line);
  };
  // The answer goes to the user's entity, not to the clicked line, so the id is what ties it to a
  // request.
  auto answer = [&](EntityId id) {
    TargetLookupAnswer event;
    event.TargetId = id;
    event.CopyText = "Ben#4";
    event.StatusA = event.StatusB = true;
    world.Engine().ScheduleEvent(event, user);
  };
  MovePointer(900, 500);
  world.Frame();
  // A click on the user's own name must not start a lookup.
  ask(user.Id());
  EXPECT_EQ(world.Count("TargetLookupEvent"), 0);
  // The second request replaces the first, so the late answer for 41 is dropped and the one for 42
  // opens the popup.
  ask(41);
  ask(42);
  answer(41);
  EXPECT_FALSE(presenter->Visible);
  answer(42);
  ASSERT_TRUE(presenter->Visible);
  auto popup = presenter->View->CurrentContent->GetComponent<TargetActionPopup>();
  // StatusA selects the caption with the key "a", which reads "sent", and the button is disabled.
  EXPECT_EQ(popup->StatusPanel->GetComponent<Text>()->Content(), "sent");
  EXPECT_FALSE(popup->StatusPanel->GetComponent<Button>()->Interactable());
  popup->CopyText();
  EXPECT_EQ(*Clipboard::Text, "Ben#4");
  EXPECT_FALSE(presenter->Visible);

  // Copying closed the popup but did not forget the request, so another answer for 42 is still
  // accepted.
  answer(42);
  MovePointer(5, 5);
  world.Run(1.2f);
  EXPECT_FALSE(presenter->Visible) << "the pointer has left the popup";
  answer(42);
  ASSERT_TRUE(EventDispatch::ScheduleNew<PointerBlockQuery>().Blocked) << "no tooltip may replace the popup";
  // A click elsewhere closes the popup and also drops the request, unlike copying or moving the
  // pointer away.
  Click(world.Canvas);
  world.Run(0.1f);
  answer(42);
  EXPECT_FALSE(presenter->Visible) << "no answer is expected";
  ask(43);
  // Opening a screen between the request and its answer cancels the request.
  world.Engine().ScheduleEventOfType<ScreenEvent>(line);
  answer(43);
  EXPECT_FALSE(presenter->Visible) << "the user has opened another screen";
}

TEST_F(Tooltips, APlayerCanBeBlockedOrUnblocked) {
  IEntity& user = world.Entity("User");
  user.AddComponentOf<CurrentUserComponent>();
  user.AddComponentOf<BlockListComponent>();
  IEntity& other = world.Entity("Ben");
  other.AddComponent(world.Add("Row")->AddComponent<TargetOptionsView>());
  // The options are worked out at the click, so each check clicks again to see the latest state of
  // the entities.
  auto options = [&] {
    world.Engine().ScheduleEventOfType<PointerClickEvent>(other);
    return ShownContent::Last.As<TargetPopupOptions>();
  };
  EXPECT_TRUE(options().Option7);
  // The block list holds the id of the other player, which swaps Option7 for Option8.
  user.GetComponentOf<BlockListComponent>().Ids.Add(other.Id());
  EXPECT_TRUE(options().Option8);
  EXPECT_FALSE(options().Option7);
  // The id is still in the block list, but the marker takes precedence: Option8 goes and Option3
  // is offered.
  other.AddComponentOf<AcceptedEntryMarker>();
  EXPECT_FALSE(options().Option8);
  EXPECT_TRUE(options().Option3);
  user.AddComponentOf<SilencedMarker>();
  EXPECT_FALSE(options().Option3) << "a silenced user cannot write to other players";
}
