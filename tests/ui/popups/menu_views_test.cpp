/*
 * Tests menu views in a world that has run the menu installers. A test makes a view with Make,
 * joins it to an entity with With, sends events with Send and lets frames pass, then reads labels,
 * bars, animator parameters or notes. NoteSystem records the links and texts that are sent and
 * answers the queries about objects. Some tests need less of this and call meshes, grids, the
 * cursor or the angle functions directly.
 */
#include <gmock/gmock.h>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/extras/state_machine.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/home/balance_counters.h"
#include "menus/home/user_level_view.h"
#include "menus/items/item_price_view.h"
#include "menus/items/item_view_model.h"
#include "menus/navigation/link_kind.h"
#include "menus/players/pointer_hint.h"
#include "menus/rewards/level_rewards.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/member_limit.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "model/scenes/loading_status.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/audio/video_player.h"
#include "platform/core/testing.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "services/loop/game_time.h"
#include "services/math/angle_stepper.h"
#include "services/math/float_tuples.h"
#include "support/menu_world.h"
#include "ui/animation/clips.h"
#include "ui/animation/reversible_animation.h"
#include "ui/gauges/fill_bar.h"
#include "ui/gauges/ping_pong_driver.h"
#include "ui/gauges/sliced_segment_bar.h"
#include "ui/layout/grid_cell_fitter.h"
#include "ui/looks/cursor_skin.h"
#include "ui/looks/edge_decoration_spawner.h"
#include "ui/looks/gradient_effect.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/menu/view_queries.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/numbers/prices.h"
#include "ui/popups/overlay_counter.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/progress_popup.h"
#include "ui/popups/stateful_panel.h"
#include "ui/text/dual_text_label.h"
#include "ui/text/text_change_tracker.h"

using namespace game;
using testing::ElementsAre;

namespace {

/// Notes what others are told.
struct NoteSystem : EntityLookup {
  // Shared by the whole process, so the notes of one test would show up in the next if the fixture
  // did not clear them.
  static inline std::vector<std::string> Notes;
  NoteSystem() {
    On<&NoteSystem::NoteLink>();
    On<&NoteSystem::NoteText>();
    On<&NoteSystem::AnswerPair>();
  }
  void NoteLink(OpenLinkEvent& event, Node&) { Notes.emplace_back(event.Kind->Name); }
  void NoteText(TextChangedEvent& event, Node&) { Notes.push_back(event.Current + FormatText(" {0}", event.Elapsed)); }
  // The answer travels back in the event itself: 2 for an object named "Pair" and 1 for another
  // name.
  void AnswerPair(MenuPairMessage& event) { event.Count = event.First->Name() == "Pair" ? 2 : 1; }
};

struct MenuViews : testing::Test {
  // The member world already exists when this body runs, so notes made while the systems were set
  // up are dropped too.
  MenuViews() { NoteSystem::Notes.clear(); }
  template <class T>
  Ref<T> Make(const GameObject::Build& build = {}) {
    return world
        .Add("View",
             [&](GameObject& object) {
               // The order matters to callers: the common components come first, then T, and build
               // last, so build can fetch all three.
               object.AddComponent<Animator>();
               object.AddComponent<CanvasGroup>();
               object.AddComponent<T>();
               if (build) build(object);
             })
        ->template GetComponent<T>();
  }
  template <class E>
  void Send(IEntity& entity) {
    world.Engine().ScheduleEventOfType<E>(entity);
  }
  IEntity& With(const Ref<Behaviour>& view) {
    IEntity& entity = world.Entity("View");
    // The cast crosses from Behaviour to IComponent, so a view has to derive from both; for one
    // that does not, the pointer is null.
    entity.AddComponent(KeepBehaviour(view, dynamic_cast<IComponent*>(&*view)));
    return entity;
  }
  // Gives the names in the order they were written, repeats included, so a test can tell how often
  // a trigger was set.
  std::vector<std::string> Triggers(const Ref<Behaviour>& view) {
    std::vector<std::string> names;
    for (auto& write : view->GetComponent<Animator>()->Writes()) names.push_back(write.Name);
    return names;
  }

  test::MenuWorld world{[](IEngineService& engine) {
    for (const char* list : {"MenuFolderInstaller.Install", "MenuScreensInstaller.Install", "MenuFlowInstaller.Install",
                             "MenuFeaturesInstaller.RegisterTemplates", "MenuFeaturesInstaller.RegisterSystems"}) {
      Installers::Run(list, engine);
    }
    // Registered after the menu's own systems.
    engine.RegisterSystem<NoteSystem>();
  }};
};

}  // namespace

TEST_F(MenuViews, ABadgeCountsDownInItsLargestUnits) {
  auto badge = Make<ValueBadge>([](GameObject& object) {
    object.GetComponent<ValueBadge>()->Text = object.AddComponent<Text>();
    object.GetComponent<ValueBadge>()->Template = "in {time}";
  });
  struct Case {
    float Seconds;
    int Parts;
    const char* Text;
  };
  // No unit texts are set in this test, so the badge writes d, h, m and s. 90061 seconds are one
  // day, one hour, one minute and one second, of which MaxParts keeps the largest.
  for (auto& [seconds, parts, text] : {Case{90061, 2, "in 1d 1h"}, Case{59, 2, "in 59s"}, Case{3600, 2, "in 1h 0s"},
                                       Case{90061, 4, "in 1d 1h 1m 1s"}, Case{90061, 0, "in "}}) {
    badge->MaxParts = parts;
    // The badge takes the moment at which it ends, so the duration is added to the present time.
    badge->SetValue(GameTime::Now().Seconds + seconds);
    badge->UpdateCountdown();
    EXPECT_EQ(badge->Text->Content(), text);
  }
  // A moment equal to now already counts as expired.
  badge->SetValue(GameTime::Now().Seconds);
  badge->UpdateCountdown();
  EXPECT_FALSE(badge->GetGameObject()->ActiveSelf());
  badge->ShowWhenExpired = true;
  badge->UpdateCountdown();
  EXPECT_TRUE(badge->GetGameObject()->ActiveSelf());
  // ShowWhenExpired is still true here; a badge without a value hides all the same.
  badge->Clear();
  badge->UpdateCountdown();
  EXPECT_FALSE(badge->GetGameObject()->ActiveSelf());
}

TEST_F(MenuViews, CountersFollowTheBalance) {
  auto counter = Make<SecondaryCounterView>([](GameObject& object) {
    auto view = object.GetComponent<SecondaryCounterView>();
    view->Counter = object.AddComponent<AnimatedCounterText>();
    view->Counter->Text = object.AddComponent<Text>();
    // The reserved part is taken off the balance: 300 - 100 shows 200, and later 150 - 100 shows
    // 50.
    view->Reserved = 100;
  });
  IEntity& user = world.Entity("User");
  user.AddComponentOf<SecondaryBalanceComponent>([](auto& balance) { balance.Amount = 300; });
  user.AddComponentOf<CurrentUserComponent>();
  // The user is complete before the view joins, and the view must pick up the balance without an
  // event.
  With(counter);
  // The counter is animated, so it needs time to reach the number.
  world.Run(0.5f);
  EXPECT_EQ(counter->Counter->Text->Content(), "200");
  user.GetComponentOf<SecondaryBalanceComponent>().Amount = 150;
  // Writing the amount alone is a plain field change; the event makes the counter follow it.
  Send<BalanceChangedEvent>(user);
  world.Run(0.5f);
  EXPECT_EQ(counter->Counter->Text->Content(), "50");
}

TEST_F(MenuViews, TheListOfLevelsOpensBesideTheNewOne) {
  auto popup = BuildLevelRewardsPopup(*world.Add("Popups"));
  world.Entity("User").AddComponentOf<LevelRewardsComponent>([](auto& rewards) {
    rewards.Level = 20;
    for (int level = 1; level <= 30; ++level) rewards.All.push_back({.Level = level});
  });
  world.Run(0.5f);
  // The expected 0.6 is a little under 20 / 30, about 0.67, so the position is not the plain share
  // of levels.
  EXPECT_FLOAT_EQ(popup->LevelList->GetComponent<ScrollRect>()->HorizontalNormalizedPosition(), 0.6f);
}

TEST_F(MenuViews, ANewLevelShowsItsRewardsOnly) {
  auto popup = BuildLevelRewardsPopup(*world.Add("Popups"));
  world.SetText("levelContainer", "New");
  auto item = [&](const char* name) -> IEntity& {
    IEntity& made = world.Entity(name);
    made.AddComponentOf<ItemTextComponent>([&](auto& text) { text.Name = name; });
    made.AddComponentOf<ItemIconComponent>();
    return made;
  };
  IEntity& crate = item("Crate");
  // This marker sets the crate apart from the coins: its row starts with the "levelContainer"
  // text, and closing the popup opens the "container" link.
  crate.AddComponentOf<CategoryMarker5>();
  IEntity& coins = item("Coins");
  IEntity& user = world.Entity("User");
  // Gives the user the reward for one level together with the full list of levels 4 to 6. Closing
  // the popup takes the component away again, so the next call adds a fresh one.
  auto rise = [&](int level, IEntity& reward, int count) {
    user.AddComponentOf<LevelRewardsComponent>([&](auto& rewards) {
      rewards.Level = level;
      rewards.Gained = {{level, reward.Id(), count}};
      rewards.All = {{4, coins.Id(), 10}, {5, crate.Id(), 1}, {6, coins.Id(), 20}};
    });
  };
  auto close = [&] {
    // Hiding has two halves: this call starts it, and FinishHide, called by hand after a short
    // run, completes it.
    popup->CloseAndNotify();
    world.Run(0.1f);
    popup->FinishHide();
  };

  rise(5, crate, 1);
  EXPECT_TRUE(popup->GetGameObject()->ActiveSelf());
  auto rows = popup->GetComponentsInChildren<LevelRewardRow>(true);
  ASSERT_EQ(rows.size(), 3u);
  // The rows follow the list of levels, so index 1 is level 5, the one just reached.
  EXPECT_EQ(rows[1]->Description->Content(), "New Crate x 1");
  EXPECT_EQ(rows[0]->Decor->Third->Color(), Color::White) << "reached";
  EXPECT_EQ(rows[1]->Decor->Third->Color(), Color::Gray);
  EXPECT_EQ(rows[2]->Decor->First->Color(), Color::Gray);
  EXPECT_FALSE(rows[0]->Decor->Second->GetGameObject()->ActiveSelf());
  close();
  EXPECT_THAT(NoteSystem::Notes, ElementsAre("container"));
  EXPECT_FALSE(user.HasComponentOf<LevelRewardsComponent>());

  rise(6, coins, 20);
  world.Run(0.5f);
  // Inactive objects are included, so a reward view that was merely hidden after level 5 would
  // make the count 2.
  auto views = popup->GetComponentsInChildren<LevelRewardView>(true);
  ASSERT_EQ(views.size(), 1u) << "those of the level before are gone";
  EXPECT_EQ(views[0]->Counter->Text->Content(), "20");
  close();
  // The notes are not cleared between the two closings, so a second link would appear as a second
  // element.
  EXPECT_THAT(NoteSystem::Notes, ElementsAre("container")) << "coins cannot be looked at";
  // Level 6 has been shown by now, and a lower level must not open the popup again.
  rise(4, coins, 10);
  EXPECT_FALSE(popup->GetGameObject()->ActiveSelf()) << "a level from before";
}

TEST_F(MenuViews, PricesShowForWhatCanBeBought) {
  auto view = Make<ItemPriceView>([](GameObject& object) {
    auto prices = object.GetComponent<ItemPriceView>();
    // Both labels get a holder of their own, so one price can be hidden together with its
    // surroundings while the other stays.
    for (auto* label : {&prices->PrimaryLabel, &prices->SecondaryLabel}) {
      object.Child("Holder", [&](GameObject& holder) {
        holder.Child("Label", [&](GameObject& made) {
          auto text = made.AddComponent<Text>();
          *label = made.AddComponent<AmountLabel>();
          (*label)->Text = text;
        });
      });
    }
  });
  ItemViewModel item;
  item.SetMarketEntity(world.Entity("Hull").Share());
  // The primary price is left without an amount, and its label is expected to be hidden.
  item.MarketEntity()->AddComponentOf<PrimaryPriceComponent>();
  item.MarketEntity()->AddComponentOf<SecondaryPriceComponent>([](auto& price) { price.Price = 50; });
  item.DiscountPercent = 10;
  view->Show(item);
  // Looks at the whole chain of parents, so it does not matter whether the label or its holder was
  // switched off.
  EXPECT_FALSE(view->PrimaryLabel->GetGameObject()->ActiveInHierarchy());
  // Ten percent off 50 is 45, written before the full price.
  EXPECT_EQ(view->SecondaryLabel->Text->Content(), "45 / 50");
  // An item that is already owned has no price to show, so the whole view goes away.
  item.OwnedItem = world.Entity("Owned").Share();
  view->Show(item);
  EXPECT_FALSE(view->GetGameObject()->ActiveSelf());
}

TEST_F(MenuViews, AnOverlayStaysUntilNobodyNeedsIt) {
  auto overlay = Make<OverlayCounterView>();
  IEntity& entity = With(overlay);
  auto isShown = [&] { return overlay->GetComponent<Animator>()->GetBool(ShownFlag); };
  // Shows and hides are counted: two shows and one hide leave 1, so the overlay stays until the
  // second hide brings the count to 0.
  Send<OverlayShownEvent>(entity);
  Send<OverlayShownEvent>(entity);
  Send<OverlayHiddenEvent>(entity);
  EXPECT_TRUE(isShown());
  Send<OverlayHiddenEvent>(entity);
  EXPECT_FALSE(isShown());
  // One hide too many must not push the count to -1, or the next show would reach just 0 and leave
  // the overlay hidden.
  Send<OverlayHiddenEvent>(entity);
  Send<OverlayShownEvent>(entity);
  EXPECT_TRUE(isShown());
}

TEST_F(MenuViews, APanelShowsItsState) {
  auto panel = Make<StatefulPanelView>();
  IEntity& entity = With(panel);
  // The entity got no such component from the test; it comes with the panel.
  EXPECT_TRUE(entity.HasComponentOf<StateMachineComponent>());
  // Adding a state's marker component is enough to set the trigger of that state, with no event
  // sent.
  entity.AddComponentOf<PanelWaitingMarker>();
  EXPECT_THAT(Triggers(panel), ElementsAre("Waiting"));
}

TEST_F(MenuViews, LoadingShowsItsProgress) {
  auto view = Make<ProgressPopupView>([](GameObject& object) {
    object.GetComponent<ProgressPopupView>()->Bar =
        object.Child("Bar", [](GameObject& bar) { bar.AddComponent<Image>(); })->AddComponent<FillBar>();
  });
  With(view);
  IEntity& loading = world.Entity("Loading");
  loading.AddComponentOf<LoadingPercentComponent>();
  loading.AddComponentOf<LoadingStatusComponent>();
  loading.GetComponentOf<LoadingPercentComponent>().Percent = 40;
  Send<LoadingChangedEvent>(loading);
  // The percentage becomes a share of the bar: 40 / 100.
  EXPECT_FLOAT_EQ(view->Bar->Fill(), 0.4f);
  // Removing the status is what ends the loading and sets "Finish".
  loading.RemoveComponentOf<LoadingStatusComponent>();
  EXPECT_THAT(Triggers(view), ElementsAre("Highlight", "Highlight", "Finish"));
  // The bar rejects a value just above 1 instead of cutting it down.
  EXPECT_THROW(view->Bar->SetFill(1.0001f), ArgumentError);
}

TEST_F(MenuViews, AnAnimationTurnsBackFromWhereItIs) {
  auto turning = Make<ReversibleAnimation>([](GameObject& object) {
    object.GetComponent<ReversibleAnimation>()->Animator = object.GetComponent<Animator>();
  });
  auto animator = turning->Animator;
  IEntity& entity = With(turning);
  // A time of 1.3 means the animation has run past its end. Turning back has to start from 1, or
  // nothing would move until the extra 0.3 had been played.
  animator->SetState("Turn", 1, 1.3f);
  Send<PlayBackwardEvent>(entity);
  EXPECT_EQ(animator->GetFloat("Speed"), -1);
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 1);
  // A time within the animation is kept, so the turn continues from the same picture.
  animator->SetState("Turn", 1, 0.4f);
  Send<PlayForwardEvent>(entity);
  EXPECT_EQ(animator->GetFloat("Speed"), 1);
  EXPECT_FLOAT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 0.4f);
}

TEST_F(MenuViews, ALimitIsExplainedWhereItIsReached) {
  world.SetText("full", "Four are enough");
  auto hint = Make<PointerHint>([](GameObject& object) {
    auto made = object.GetComponent<PointerHint>();
    made->Label = object.AddComponent<Text>();
    made->CaptionB = {"full"};
    made->Bubble = object.Child("Bubble", [](GameObject& bubble) { bubble.AddComponent<RectTransform>(); })
                       ->AddComponent<HintBubble>();
  });
  // The bubble starts out visible, so it is hidden before the limit is tested.
  hint->Hide();
  With(hint);
  auto anchor = Make<PointerHintAnchor>(
      [](GameObject& object) { object.GetComponent<PointerHintAnchor>()->Place = object.GetTransform(); });
  With(anchor);
  auto label = Make<ServiceTextLabel>([](GameObject& object) {
    object.GetComponent<ServiceTextLabel>()->InteractiveObject = object.Child("On");
    object.GetComponent<ServiceTextLabel>()->InactiveObject = object.Child("Off");
  });
  With(label);
  IEntity& count = world.Entity("Count");
  count.AddComponentOf<CountLimitComponent>([](auto& limit) { limit.Count = 3; });
  // The event alone is not enough: with a count of 3 the hint stays hidden, and with 4 it opens
  // and the label switches to its inactive object.
  Send<CountLimitEvent>(count);
  EXPECT_FALSE(hint->Bubble->GetGameObject()->ActiveSelf());
  count.GetComponentOf<CountLimitComponent>().Count = 4;
  Send<CountLimitEvent>(count);
  EXPECT_TRUE(hint->Bubble->GetGameObject()->ActiveSelf());
  EXPECT_EQ(hint->Label->Content(), "Four are enough");
  EXPECT_TRUE(label->InactiveObject->ActiveSelf());
  // A press closes the hint unless the pointer is over it, so the first press must leave it open.
  hint->PointerOver = true;
  PressMouse(0);
  world.Frame();
  EXPECT_TRUE(hint->Bubble->GetGameObject()->ActiveSelf());
  // The button is let go and a frame passes, so that the next press counts as a new one.
  ReleaseMouse(0);
  hint->PointerOver = false;
  world.Frame();
  PressMouse(0);
  world.Frame();
  EXPECT_FALSE(hint->Bubble->GetGameObject()->ActiveSelf());
}

TEST_F(MenuViews, ASlotIsOfferedWhileThereIsRoom) {
  auto slot = Make<LimitSlotView>(
      [](GameObject& object) { object.GetComponent<LimitSlotView>()->Slot = object.Child("Slot"); });
  With(slot);
  world.Entity("Room").AddComponentOf<RoomSettingsComponent>([](auto& room) { room.Settings.PrimaryLimit = 5; });
  std::vector<bool> offered;
  std::vector<IEntity*> members;
  for (int i = 0; i < 4; ++i) {
    members.push_back(&world.Entity("Member"));
    members.back()->AddComponentOf<RoomMemberComponent>();
    // Read right after a member is added. With the user, the room holds 2, 3, 4 and then 5 of its
    // 5 places, so the fourth answer is false.
    offered.push_back(slot->Slot->ActiveSelf());
  }
  EXPECT_THAT(offered, ElementsAre(true, true, true, false)) << "the user is the fifth";
  // A member who leaves frees a place, and the slot comes back without an event.
  members.back()->RemoveComponentOf<RoomMemberComponent>();
  EXPECT_TRUE(slot->Slot->ActiveSelf());
}

TEST_F(MenuViews, ALabelTurnsToItsNewText) {
  auto label = Make<DualTextLabel>([](GameObject& object) {
    auto made = object.GetComponent<DualTextLabel>();
    made->Animator = object.GetComponent<Animator>();
    made->Front = object.Child("Front")->AddComponent<Text>();
    made->Back = object.Child("Back")->AddComponent<Text>();
  });
  IEntity& entity = With(label);
  // Sends the text as an event to the label's entity, the way other systems would.
  auto show = [&](const char* text) {
    TextChangedEvent event;
    event.Current = text;
    event.Animate = true;
    world.Engine().ScheduleEvent(event, entity);
  };
  show("one");
  // A label at rest receives the new text on its back, in capitals, and then turns to it.
  EXPECT_EQ(label->BackText(), "ONE");
  // While the label is turning, a new text goes to the front and the back keeps what it had.
  label->Animator->SetState(DualTextLabel::TurningState, 1, 0);
  show("two");
  EXPECT_EQ(label->FrontText(), "TWO");
  EXPECT_EQ(label->BackText(), "ONE");
  label->Animator->SetState("Rest", 1, 0);
  show("two");
  EXPECT_EQ(label->BackText(), "TWO");
}

TEST_F(MenuViews, TheScreenIsToldByNameWhenItChanges) {
  // The tracker keeps its state outside the fixture, so an earlier test could otherwise decide
  // whether the first screen counts as a change.
  TextChangeTracker::Reset();
  world.Menu->SetState(ScreenState::RoomList);
  // Setting the same screen again must add no note, which is why two notes are expected after
  // three calls.
  world.Menu->SetState(ScreenState::RoomList);
  world.Run(2.5f);
  world.Menu->SetState(ScreenState::Home);
  ASSERT_EQ(NoteSystem::Notes.size(), 2u);
  EXPECT_EQ(NoteSystem::Notes[0], "Room List 0");
  // The elapsed time is compared by its first digit, since the exact length depends on the frames
  // that were run.
  EXPECT_EQ(NoteSystem::Notes[1].substr(0, 6), "Home 2");
}

TEST_F(MenuViews, QuestionsReachWhoeverKnowsTheAnswer) {
  auto view = Make<BusQueries>();
  view->Value = 1;
  // NoteSystem counts 2 for "Pair", which is several and so not current; "Single" counts 1 and is
  // current.
  EXPECT_TRUE(view->HasSeveral(world.Entity("Pair").Share()));
  EXPECT_FALSE(view->IsCurrent(world.Entity("Pair").Share()));
  EXPECT_TRUE(view->IsCurrent(world.Entity("Single").Share()));
  // No registered system fills in this count, so it keeps its starting value of 0.
  EXPECT_EQ(view->CountFor(1), 0) << "nobody answers";
}

TEST_F(MenuViews, DecorationsNeedNoSecondPrefab) {
  // With no prefab nothing may be spawned, a single one must be enough, and three allow a choice.
  for (int count : {0, 1, 3}) {
    std::vector<Ref<GameObject>> prefabs;
    for (int i = 0; i < count; ++i) {
      prefabs.push_back(GameObject::Prefab("Flower" + std::to_string(i),
                                           [](GameObject& object) { object.AddComponent<RectTransform>(); }));
    }
    // Fixed numbers make the spawner repeatable; they are set anew in each round.
    Random::Script({0, 0.5, 0.5, 0, 0.5, 0.5});
    auto edge = Make<EdgeDecorationSpawner>(
        [&](GameObject& object) { object.GetComponent<EdgeDecorationSpawner>()->Prefabs = prefabs; });
    world.Frame();
    int spawned = edge->GetTransform()->ChildCount();
    EXPECT_EQ(spawned > 0, count > 0);
    // Two decorations from three prefabs must differ. With a single prefab a repeat is allowed, so
    // the names are not compared there.
    if (count == 3 && spawned == 2) {
      EXPECT_NE(edge->GetTransform()->GetChild(0)->Name(), edge->GetTransform()->GetChild(1)->Name());
    }
  }
}

TEST_F(MenuViews, ASweepGetsFaster) {
  auto driver = Make<PingPongDriver>();
  driver->StartPeriod = 2;
  driver->PeriodStep = 0.5f;
  driver->Begin();
  std::vector<float> turns;
  float last = 1, time = 0;
  int direction = -1;
  while (turns.size() < 4) {
    world.Frame(0.01f);
    time += 0.01f;
    // The product is negative when the value moves against the expected direction, which marks a
    // turn. The sweep starts by falling from 1, hence the starting values of last and direction.
    if ((driver->Value() - last) * static_cast<float>(direction) < 0) {
      turns.push_back(std::round(time * 10) / 10);
      direction = -direction;
    }
    last = driver->Value();
  }
  // The gaps between the turns are 2, 1.5, 1 and 1 s: each sweep is 0.5 s shorter until 1 s is
  // reached. The tolerance covers the frame step and the rounding to tenths.
  EXPECT_THAT(turns, testing::Pointwise(testing::FloatNear(0.11f), {2.0f, 3.5f, 4.5f, 5.5f}));
}

TEST_F(MenuViews, ABarOfAnyBorderIsDrawn) {
  auto texture = New<Texture2D>(10, 10);
  auto bar = Make<SlicedSegmentBar>();
  auto palette = New<ColorPalette>();
  for (auto* colour : {&bar->ColourFull, &bar->ColourCurrent, &bar->ColourEmpty, &bar->FrameColour})
    *colour = {palette, 0};
  bar->GetComponent<RectTransform>()->SetSizeDelta({100, 20});
  bar->SegmentCount = 4;
  bar->CurrentWidthFactor = 1;
  bar->SegmentSpacing = 4;
  struct Case {
    Vector4 Border;
    int Quads;
  };
  // Each segment has its inside and two rows, the first and the last a cap.
  for (auto& [border, quads] : {Case{{5, 5, 5, 5}, 4 * 3 + 2}, Case{{10, 10, 10, 10}, 4 * 3}}) {
    bar->Sprite = Sprite::Create(texture, {0, 0, 10, 10}, {0.5f, 0.5f}, 100, border);
    VertexHelper mesh;
    bar->OnPopulateMesh(mesh);
    // The mesh has four vertices to a quad, so the first border needs at least 14 * 4 = 56 and the
    // second 12 * 4 = 48.
    EXPECT_GE(mesh.CurrentVertCount(), quads * 4);
    float right = -1000;
    for (auto& vertex : mesh.Vertices()) {
      right = std::fmax(right, vertex.Position.X);
      // A border of 10 on a sprite 10 wide leaves no middle, and a division by that width would
      // give coordinates that are not finite.
      EXPECT_TRUE(std::isfinite(vertex.Uv0.X));
    }
    // The bar is 100 wide and centred on 0, so its segments and the gaps between them have to end
    // exactly at 50.
    EXPECT_FLOAT_EQ(right, 50);
  }
  // Without a sprite the bar draws nothing, not even plain quads.
  bar->Sprite = nullptr;
  VertexHelper mesh;
  bar->OnPopulateMesh(mesh);
  EXPECT_EQ(mesh.CurrentVertCount(), 0);
}

TEST_F(MenuViews, AGradientColoursFromLeftToRight) {
  auto effect = Make<GradientEffect>();
  VertexHelper mesh;
  mesh.AddRect({0, 0, 10, 10}, {0, 0, 1, 1}, Color32(255, 255, 255));
  effect->ModifyMesh(mesh);
  // The left edge at 0 takes the start colour and the right edge at 10 the end colour.
  for (auto& vertex : mesh.Vertices()) EXPECT_EQ(vertex.Color.R, vertex.Position.X == 0 ? 0 : 255);
  VertexHelper line;
  // A width of 0 would make the share along the gradient 0 / 0.
  line.AddRect({3, 0, 0, 10}, {0, 0, 1, 1}, Color32(255, 255, 255));
  effect->ModifyMesh(line);
  EXPECT_EQ(line.Vertices()[0].Color.R, 0) << "no extent: its start";
}

TEST_F(MenuViews, ThePointerChangesOverButtonsThatWork) {
  auto arrow = New<Texture2D>(8, 8), hand = New<Texture2D>(8, 8);
  CursorSkin::SetDefault(arrow, {});
  CursorSkin::Register(CursorKind::Button, hand, {2, 1});
  CursorSkin::Reset();
  auto button = world.Add("Button", [](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<Button>();
    object.AddComponent<HoverCursor>();
  });
  auto over = [&](bool isInteractable) {
    button->GetComponent<Button>()->SetInteractable(isInteractable);
    // The pointer leaves the button and a frame passes before it returns, so the button sees a new
    // entry with its changed setting.
    MovePointer(1, 1);
    world.Frame();
    MoveTo(button);
    world.Frame();
    return Cursor::Texture();
  };
  world.Frame();
  EXPECT_EQ(over(false), arrow);
  EXPECT_EQ(over(true), hand);
  EXPECT_EQ(Cursor::Hotspot(), Vector2(2, 1));
  // The button vanishes under a resting pointer, and the arrow must return at once, without
  // another frame.
  button->SetActive(false);
  EXPECT_EQ(Cursor::Texture(), arrow);
}

TEST_F(MenuViews, GridCellsFillTheirContainer) {
  auto grid = world.Add("Grid", [](GameObject& object) {
    object.AddComponent<GridLayoutGroup>()->SetConstraint(GridConstraint::FixedColumnCount);
    object.AddComponent<GridCellFitter>();
    object.GetComponent<GridLayoutGroup>()->SetSpacing({10, 0});
  });
  grid->GetComponent<GridCellFitter>()->Container = world.Add("Room")->GetComponent<RectTransform>();
  grid->GetComponent<GridCellFitter>()->Container->SetSizeDelta({500, 100});
  // The gaps come off first: (500 - 2 * 10) / 3 = 160, and (500 - 3 * 10) / 4 = 117.5, which is
  // rounded down to 117.
  for (auto [columns, width] : {std::pair(3, 160.0f), std::pair(4, 117.0f)}) {
    grid->GetComponent<GridLayoutGroup>()->SetConstraintCount(columns);
    grid->GetComponent<GridCellFitter>()->Refresh();
    EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->CellSize().X, width);
  }
}

TEST(MathExt, AnglesMoveTheShorterWay) {
  // From 350 to 0 it is 10 degrees upwards across the full turn, so a step of 5 gives 355; from 10
  // to 350 it is 20 downwards, which gives 5.
  EXPECT_EQ(MathExt::MoveTowardsAngle(350, 0, 5), 355);
  EXPECT_EQ(MathExt::MoveTowardsAngle(10, 350, 5), 5);
  // The target is 2 degrees away, less than the step, so the result is the target itself and not
  // 363.
  EXPECT_EQ(MathExt::MoveTowardsAngle(358, 0, 5), 0);
  Vector2 vector;
  Float2::SetComponent(vector, 1, 3);
  EXPECT_EQ(vector, Vector2(0, 3));
  // The indices are 0 for X and 1 for Y; a third one is refused.
  EXPECT_THROW(Float2::SetComponent(vector, 2, 3), IndexError);
}

TEST_F(MenuViews, ACounterForShowKeepsChanging) {
  auto driver = Make<RandomCounterDriver>([](GameObject& object) {
    object.AddComponent<Animator>();
    auto counter = object.AddComponent<DeltaCounterView>();
    counter->Label = object.AddComponent<Text>();
    object.GetComponent<RandomCounterDriver>()->Counter = counter;
  });
  // The driver waits before its first change, so the target is still 0 after 1.9 s.
  world.Run(1.9f);
  EXPECT_EQ(driver->Counter->Target, 0);
  for (int round = 0; round < 2; ++round) {
    const std::int64_t before = driver->Counter->Target;
    // Long enough to contain a change in both rounds, so the driver must go on after its first
    // one.
    world.Run(9.2f);
    EXPECT_NE(driver->Counter->Target, before);
  }
}

TEST_F(MenuViews, ALevelReachedInABattleIsShownWhenTheMenuIsBack) {
  // Without the screen state the lobby is in the condition it has during a battle, and a reward
  // that arrives then must not open the popup.
  world.Lobby->RemoveComponentOf<ScreenStateManager>();
  world.Entity("User").AddComponentOf<LevelRewardsComponent>([](auto& rewards) { rewards.Level = 3; });
  auto popup = BuildLevelRewardsPopup(*world.Add("Popups"));
  EXPECT_FALSE(popup->IsOpen);
  // The return of the menu alone must open the popup, as the reward component was added before and
  // no event follows.
  world.Lobby->AddComponent(world.Menu);
  EXPECT_TRUE(popup->IsOpen);
}
