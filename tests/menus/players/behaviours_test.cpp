/*
 * Checks small menu behaviours one at a time: a counted label, filling segments, a key that
 * reaches a panel's target, texts and details of entities, marker colours, an invitation countdown
 * and the copy menu. A test builds just the object it needs on the canvas, gives it an entity
 * where events or components drive it, and then reads what is visible. The bodies share no objects
 * beyond the fixture's world, so they do not depend on one another.
 */
#include "battle/input/action_names.h"
#include "battle/input/input_bindings.h"
#include "menus/navigation/navigation_world.h"
#include "menus/navigation/value_links.h"
#include "menus/players/entry_popup.h"
#include "menus/players/entry_rows.h"
#include "menus/players/menu_behaviours.h"
#include "menus/players/pointer_menus.h"
#include "menus/results/team_colours.h"
#include "menus/rooms/echo_rows.h"
#include "model/groups.h"
#include "platform/core/time.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/counted_labels.h"
#include "ui/gauges/countdown_bar.h"
#include "ui/gauges/moving_bars.h"
#include "ui/input/right_click.h"
#include "ui/looks/reveal_clip.h"
#include "ui/popups/popup_builder.h"
#include "ui/tooltips/tooltip_prefab.h"

namespace game {
namespace {

// Names the systems that the tests below rely on to react to events and components.
struct PanelBehaviours : testing::Test, NavigationWorld {
  PanelBehaviours()
      : NavigationWorld({"CountTextSystem", "AnchoredRefreshSystem", "MarkerGridTestSystem", "TeamColourSystem",
                         "EntryCountdownSystem", "CopyMenuSystem"}) {}
};

// The first call lets the label enter, the second lets it leave and the third does nothing.
// Destroying the label takes both of its counts back out of the counter.
TEST_F(PanelBehaviours, ALabelComesAndGoesOnceAndTakesItsCountsWithIt) {
  auto counter = Make<LabelAnimationCounter>();
  const auto label = Ui::Add<CountedLabelAnimation>(
      *counter->GetGameObject(), "Label", [](auto& made) { made.GetGameObject()->template AddComponent<Animator>(); });
  const auto counts = [&] { return std::pair(counter->Entered, counter->Left); };
  for (auto expected : {std::pair(1, 0), {1, 1}, {1, 1}}) {
    label->Play();
    EXPECT_EQ(counts(), expected);
  }
  // The leave trigger on the animator belongs to the second call; the counts alone would not show
  // that the label was told to disappear.
  EXPECT_TRUE(WasSet(label->GetGameObject(), LabelAnimationCounter::LeaveTrigger));
  Object::DestroyImmediate(label->GetGameObject());
  EXPECT_EQ(counts(), std::pair(0, 0));
}

// The segments fill in order, and the last one only as far as the total reaches.
TEST_F(PanelBehaviours, SegmentsFillOneAfterTheOther) {
  // A total of 25 in steps of 10 fills two segments and half of the third, hence 1, 1 and 0.5 at
  // the end. At 1.5 seconds, half a second after the delay, the first segment alone is full.
  SegmentReveal reveal{.StartFractions = {0, 0.5f, 0}, .Delay = 1, .Total = 25, .Step = 10};
  auto bars = Make<Image>([&](auto&, GameObject& object) {
    for (int i = 0; i < 3; ++i) {
      // The routine works on the bars in this list, so they have to be there before it starts.
      reveal.Bars.push_back(Ui::Add<RevealBar>(object, "Segment", [](RevealBar& bar) {
        for (auto* part : {&bar.Primary, &bar.Rest, &bar.Secondary})
          *part = Ui::Add<RectRevealClip>(*bar.GetGameObject(), "Part");
      }));
    }
  });
  // Reads how far the secondary part of each segment has been revealed, from 0 for empty to 1 for
  // full.
  const auto ends = [&] {
    std::vector<float> values;
    for (auto& bar : reveal.Bars) values.push_back(bar->Secondary->GetEnd());
    return values;
  };
  bars->StartCoroutine(SegmentRevealRoutine(reveal, 0));
  Pass(1.5f);
  EXPECT_THAT(ends(), ElementsAre(1, 0, 0));
  Pass(2);
  EXPECT_THAT(ends(), ElementsAre(1, 1, 0.5f));
}

// The event needs both the bound key and a target. Either one without the other sends nothing.
TEST_F(PanelBehaviours, OnlyTheKeyOfTheOverviewReachesTheTargetOfItsPanel) {
  const auto keys = std::make_shared<InputBindings>();
  ServiceRegistry::Instance().Register<IInputService>(keys);
  keys->RegisterBinding(std::make_shared<InputBinding>(
      InputBinding{.Query = {.Name = "Overlay", .Context = std::string(InputContexts::Start)},
                   .Action = {"Test", std::string(InputActionNames::Overlay)},
                   .Keys = {KeyCode::F1}}));
  // The binding belongs to this context, so the context has to be active before the key is tapped.
  keys->ActivateContext(InputContexts::Start);
  auto panel = Make<KeyActionPanel>();
  // The counts are running totals, and the case that sends comes last: F1 without a target and F2
  // with one must both leave the count at 0.
  for (auto [key, target, sent] : {std::tuple{KeyCode::F1, false, 0}, {KeyCode::F2, true, 0}, {KeyCode::F1, true, 1}}) {
    panel->Target = target ? User.Share() : nullptr;
    TapKey(key);
    EXPECT_EQ(Count("PanelKeyEvent"), sent);
  }
}

// One kind of label serves both components: a count of 12 is written as "12", a name as it stands.
TEST_F(PanelBehaviours, AnEntityShowsItsCountOrItsName) {
  for (bool counted : {true, false}) {
    auto holder = Make<TextHolder>([](TextHolder& made, GameObject& object) {
      Ui::OwnEntity(object);
      made.Label = Ui::Label(object, "Text");
    });
    IEntity& entity = EntityOf(holder->GetGameObject());
    // The text is checked without a frame in between, so it has to be set as the component is
    // added.
    counted ? Give(entity, Of<ShownCountComponent>(12)) : Give(entity, Of<NameTextComponent>("Ann"));
    EXPECT_EQ(holder->Label->Content(), counted ? "12" : "Ann");
  }
}

// The part starts hidden, is shown by the remembered event and hidden again by the expired one,
// both sent to the entity of the row itself.
TEST_F(PanelBehaviours, DetailsOpenBesideASelectedRow) {
  auto part = Make<AnchoredPart>([](AnchoredPart& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.Rect = object.GetComponent<RectTransform>();
    made.Part = Ui::Hidden(object, "Details");
  });
  IEntity& row = EntityOf(part->GetGameObject());
  Send(EchoRememberedEvent(), row);
  EXPECT_TRUE(Shown("Details"));
  Send(EchoExpiredEvent(), row);
  EXPECT_FALSE(Shown("Details"));
}

// Markers with the same name must get the same colour wherever they appear in the grid.
TEST_F(PanelBehaviours, MarkersOfOneKeyHaveOneColour) {
  Add("MarkerGrid");
  Make<TeamColourRegistry>([](auto&, GameObject& object) {
    Ui::OwnEntity(object);
    auto palette = object.AddComponent<TeamPaletteComponent>();
    palette->SameTeamColours = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 0, 1}, {1, 0, 1, 1}};
    palette->OtherTeamColours = {{0, 1, 1, 1}};
  });
  User.AddOwnGroup<PlayerGroupComponent>();
  Give(User, MarkerGridTestComponent());
  Pass(1.5f);
  std::map<std::string, std::set<float>> colours;
  // Folds the red and green shares into one number and gathers the numbers by marker name. A set
  // with more than one number means that one name was drawn in different colours.
  for (auto& marker : Canvas->GetComponentsInChildren<TeamMarkerView>())
    colours[marker->Name()].insert(marker->Picture->Color().R + 2 * marker->Picture->Color().G);
  // Makes sure that the grid was really filled; with no markers the loop below would pass without
  // checking anything.
  EXPECT_EQ(colours.size(), 11u);
  for (auto& [marker, its] : colours) EXPECT_EQ(its.size(), 1u) << marker;
}

// The bar stands still while no start time is known for the player and runs once one has been
// entered.
TEST_F(PanelBehaviours, AnInvitationRunsOut) {
  auto view = Make<EntryCountdownView>([](EntryCountdownView& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.Bar = Ui::Add<CountdownBar>(object, "Bar", [](CountdownBar& bar) {
      GameObject& parts = *bar.GetGameObject();
      bar.Slider = Ui::Add<Slider>(parts, "Slider");
      bar.RunningObject = Ui::Child(parts, "Running");
      bar.StoppedObject = Ui::Child(parts, "Stopped");
      bar.FinishedObject = Ui::Child(parts, "Finished");
    });
  });
  IEntity& player = Named("Bob");
  Give(User, EntryInvitationsComponent());
  // The view learns through this group which player it belongs to; the start time is then looked
  // up under that player's id.
  EntityOf(view->GetGameObject()).JoinGroup<PopupSubjectGroupComponent>(player);
  EXPECT_TRUE(Shown("Stopped") && !Shown("Running"));
  User.GetComponentOf<EntryInvitationsComponent>().StartTimes[player.Id()] = WallClock::Local();
  // The time was written straight into the map inside the component, so this event is what tells
  // the view about it.
  Send(EntryInvitationsChangedEvent(), User);
  Frames(2);
  EXPECT_TRUE(Shown("Running") && !Shown("Stopped"));
}

// Opening the menu on a label hands the label's text to the popup.
TEST_F(PanelBehaviours, ATextIsCopiedFromTheMenuOfItsLabel) {
  BuildTooltip(*Ui::Child(*Canvas, "Tooltip"));
  auto source = Make<CopyMenuSource>([](CopyMenuSource& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.Label = Ui::Label(object, "Address");
    made.Label->SetContent("host:1");
    made.PopupPrefab = GameObject::Prefab("CopyMenu", [](GameObject& menu) {
      Ui::Fill(menu);
      auto popup = menu.AddComponent<CopyPopup>();
      popup->FloatingTextPrefab = PointerPopup::FadingTextPrefab();
      // One button stands in for all three, since the test looks at the text and pushes nothing.
      popup->CopyAllButton = popup->CopyHeadButton = popup->CopyTailButton = Ui::AddButton(menu, "Copy");
    });
  });
  Send(EntryMenuEvent(), EntityOf(source->GetGameObject()));
  // The popup is looked up after two frames, when the menu has been opened from its prefab.
  Frames(2);
  EXPECT_EQ(Object::FindObjectOfType<CopyPopup>()->Text, "host:1");
}

}  // namespace
}  // namespace game
