/*
 * Tests a range of small menu views and the systems behind them: labels, captions, sounds, badges,
 * popups and party slots. A typical test builds a view with its own entity, changes components or
 * sends an event, and then reads a label, an animator flag, a counter or the events sent. The
 * fixture starts the systems of all these tests together, so a test can be affected by systems it
 * does not aim at.
 */
#include "audio/menu_sounds.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/behaviour_events.h"
#include "menus/home/attention_badges.h"
#include "menus/home/level_progress_view.h"
#include "menus/navigation/entity_rows.h"
#include "menus/navigation/menu_widgets.h"
#include "menus/navigation/navigation_world.h"
#include "menus/navigation/view_containers.h"
#include "menus/play/battle_search.h"
#include "menus/play/mode_selection.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_popups.h"
#include "menus/rewards/row_list_panel.h"
#include "menus/rooms/row_list_view.h"
#include "menus/upgrades/item_details_screen.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "platform/audio/audio_source.h"
#include "platform/audio/testing.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/animated_panel.h"
#include "ui/input/pointer_events.h"
#include "ui/looks/entity_looks.h"
#include "ui/menu/screen_events.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

class SmallViews : public testing::Test, protected NavigationWorld {
 protected:
  SmallViews()
      : NavigationWorld({"RowChildResetSystem", "EntryEventSystem", "DecimalNumberLabelSystem", "ViewBindingSystem",
                         "CaptionCopySystem", "CaptionFormatSystem", "ClickSoundSystem", "ViewLayoutSystem",
                         "ViewNameSystem", "ItemPopupSystem", "RewardBadgeSystem", "BadgeQuerySystem",
                         "MenuBadgeFlowSystem", "MenuSelectionFlowSystem"}) {}

  template <class T>
  Ref<T> View(const char* name, const std::function<void(T&, GameObject&)>& build = {}) {
    // Filled inside the builder, because `Add` returns the object and not the behaviour.
    Ref<T> view;
    Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      view = object.AddComponent<T>();
      if (build) build(*view, object);
    });
    return view;
  }
  template <class T>
  IEntity& EntityOf(const Ref<T>& view) {
    // This template hides the one in the base class. Without the qualifier the call would find
    // this template again.
    return NavigationWorld::EntityOf(view->GetGameObject());
  }
};

TEST_F(SmallViews, ANumberFollowsItsEntity) {
  auto label =
      View<DecimalNumberLabel>("Number", [](auto& made, auto& object) { made.Label = Ui::Label(object, "T"); });
  Give(EntityOf(label), Of<PointsComponent>(1200));
  EXPECT_EQ(label->Label->Content(), "1200");
  // Writing the field in place notifies nobody, so the event below is sent to make the label read
  // the new value.
  EntityOf(label).GetComponentOf<PointsComponent>().Points = 7;
  Send(LevelChangedEvent(), EntityOf(label));
  EXPECT_EQ(label->Label->Content(), "7");
}

TEST_F(SmallViews, TheUserHearsWhatIsShownAndChosen) {
  // Both watchers fill one list, so the test also checks that the view's name comes before the
  // entry's id.
  std::vector<std::string> heard;
  Watch<ViewNameEvent>([&](auto& event, IEntity&) { heard.push_back(event.Name); });
  Watch<EntityIdEvent>([&](auto& event, IEntity&) { heard.push_back(ToText(event.EntityId)); });
  View<NamedViewTag>("Garage");
  IEntity& entry = With();
  Send(EntryEventSendEntityIdEvent(), entry);
  EXPECT_THAT(heard, ElementsAre("Garage", ToText(entry.Id())));
}

TEST_F(SmallViews, ViewsAreBoundMovedAndTold) {
  auto bound = Make<EntityBoundBehaviour>();
  // Starts disabled, so that being enabled later can be credited to the link.
  bound->SetEnabled(false);
  auto link = View<BoundViewLink>("Link", [&](auto& made, auto&) { made.View = bound; });
  EXPECT_TRUE(bound->Enabled() && bound->Entity.get() == &EntityOf(link));
  link->GetGameObject()->SetActive(false);
  EXPECT_FALSE(bound->Enabled());

  // The host already has a child, so finding the moved view at index 0 shows that it is put in
  // front and not appended.
  auto host = View<LayoutHostComponent>("Host", [](auto&, auto& object) { Ui::Child(object, "Other"); });
  auto moved = View<LayoutViewComponent>("Moved");
  EXPECT_EQ(host->GetTransform()->GetChild(0), moved->GetTransform());

  auto cover = Make<CoverImageView>([](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  // The cover lies outside the owner, and its animator flag has to follow the owner being shown
  // and hidden.
  auto owner = View<OwnedViewComponent>("Owner", [&](auto& made, auto&) { made.View = cover; });
  EXPECT_TRUE(cover->GetComponent<Animator>()->GetBool(ShownFlag));
  owner->GetGameObject()->SetActive(false);
  EXPECT_FALSE(cover->GetComponent<Animator>()->GetBool(ShownFlag));
}

TEST_F(SmallViews, AGroupOfPagesBeginsWithItsFirst) {
  Ref<AnimatedPanelGroup> group;
  View<RowPagesReset>("Pages", [&](auto&, GameObject& object) {
    group = Ui::Add<AnimatedPanelGroup>(object, "Group");
    for (int i = 0; i < 2; ++i) {
      Ui::Add<AnimatedPanel>(*group->GetGameObject(), "Page", [](AnimatedPanel& page) {
        page.GetGameObject()->AddComponent<CanvasGroup>();
        page.GetGameObject()->AddComponent<Animator>();
      });
    }
    // Starts on the second page, so that the index 0 checked below must come from the reset.
    group->CurrentIndex = 1;
  });
  EXPECT_EQ(group->CurrentIndex, 0);
}

TEST_F(SmallViews, CaptionsAreCopiedFormattedAndCleared) {
  // Only the source is given. The `CaptionTextComponent` that `caption` reads has to be added by a
  // system.
  IEntity& entity = With(Of<CaptionSourceComponent>("Storm"));
  const auto caption = [&] { return entity.GetComponentOf<CaptionTextComponent>().Text; };
  EXPECT_EQ(caption(), "Storm");
  // The text becomes empty but its component stays, since `caption` still reads it.
  entity.RemoveComponentOf<CaptionSourceComponent>();
  EXPECT_EQ(caption(), "");
  // The format arrives before its argument. Once both are there, {0} is replaced: "Wind: {0}" with
  // "north" gives "Wind: north".
  Give(entity, Of<CaptionFormatComponent>("Wind: {0}"), Of<CaptionArgumentComponent>("north"));
  EXPECT_EQ(caption(), "Wind: north");
}

TEST_F(SmallViews, AClickIsHeard) {
  auto panel = View<PanelSoundComponent>("Panel", [](auto& made, GameObject& object) {
    made.Sound = object.AddComponent<ClickSound>();
    made.Sound->SourcePrefab = GameObject::Prefab("Click", [](GameObject& sound) {
                                 sound.AddComponent<AudioSource>();
                               })->template GetComponent<AudioSource>();
  });
  Frame();
  // Drops the sounds recorded while the panel was set up, so the count below covers the click
  // alone.
  SoundCalls().clear();
  Send(PointerClickEvent(), EntityOf(panel));
  EXPECT_EQ(std::ranges::count(SoundCalls(), SoundCall::Play, &SoundCall::What), 1);
}

TEST_F(SmallViews, AnItemPopupTellsTheServerAndRewardsAreCounted) {
  auto popup = AddPopupWindow<PopupBase>(*Canvas, "Item", {300, 300},
                                         [](auto&, GameObject& window) { window.AddComponent<ItemPopupTag>(); });
  popup->Show();
  // Gives the window time to open before it is closed.
  Pass(0.5f);
  popup->CloseAndNotify();
  EXPECT_EQ(Count("ItemPopupClosedEvent"), 1);

  auto badge = View<ScreenBadge>("Screen", [](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  // The panel gets an empty entity from the test. Attaching it is what the badge on the other
  // object has to count.
  auto panel = Spawn(ItemRewardPanelPrefab(), &With());
  EXPECT_EQ(badge->BadgeCount, 1);
  // Detaching the entity is enough to lower the count, though the panel itself stays on the
  // canvas.
  panel->GetComponent<EntityBehaviour>()->DetachEntity();
  EXPECT_EQ(badge->BadgeCount, 0);
}

// Keeps shown messages minus hidden ones, so a single hidden message without a shown one gives -1.
class BadgeHolder : public Behaviour, public Receives<AttentionShown>, public Receives<AttentionHidden> {
 public:
  int Shown = 0;
  void On(const AttentionShown&) override { ++Shown; }
  void On(const AttentionHidden&) override { --Shown; }
};

TEST_F(SmallViews, AnIconShowsTheLevelThatTheUserLacks) {
  Give(User, Of<LevelComponent>(3));
  // The user has level 3. Rank 3 is reached, so the icon is hidden, while rank 4 is still ahead
  // and is shown.
  for (auto [rank, isShown] : {std::pair{3, false}, {4, true}}) {
    auto badge = View<IconBadgeView>("Badge", [](auto& made, GameObject& object) {
      object.AddComponent<BadgeHolder>();
      made.Icon = Ui::Icon(object, "Icon");
      // Both ranks get a sprite name and key, so a hidden icon is not the result of a missing
      // picture.
      made.Icon->Names = made.Icon->Keys = {"3", "4"};
    });
    Give(EntityOf(badge), Of<BadgeRankComponent>(rank));
    EXPECT_EQ(badge->Icon->GetGameObject()->ActiveSelf(), isShown) << rank;
    EXPECT_EQ(badge->template GetComponent<BadgeHolder>()->Shown, isShown ? 1 : -1);
  }
}

TEST_F(SmallViews, AMembersPlaceShowsHisState) {
  for (auto [key, text] : {std::pair{"room.member.choosing", "choosing"},
                           {"room.member.ready", "ready"},
                           {"room.member.fighting", "fights"}})
    SetText(key, text);
  IEntity& member = Named("Bob");
  const auto slot = Object::Instantiate(EntityStatusSlotView::Prefab(), Canvas->GetTransform());
  // Set before the slot is activated, so the slot already has its member when it starts.
  slot->Entity = member.Share();
  slot->GetGameObject()->SetActive(true);
  const auto after = [&](EcsEvent&& event) {
    Send(event, member);
    return slot->Caption->Content();
  };
  EXPECT_EQ(after(SlotSecondEvent()), "ready");
  EXPECT_EQ(after(SlotThirdEvent()), "fights");
  // This event carries no state of its own: the caption depends on the member's components.
  // Without `ActiveOptionComponent` it is "choosing", and with it the same event gives "ready".
  EXPECT_EQ(after(SlotStateEvent()), "choosing");
  Give(member, ActiveOptionComponent());
  EXPECT_EQ(after(SlotStateEvent()), "ready");
}

TEST_F(SmallViews, TheLeaderOfAPartyPicksThroughTheServer) {
  IEntity& mode = With(EntryRangeComponent(), EntryThresholdComponent(), EntryOrderComponent());
  ConditionalPickEvent pick;
  pick.Target = User.Share();
  Send(pick, mode);
  EXPECT_FALSE(mode.HasComponentOf<PickedComponent>());
  // The same event is sent again with just this field filled, so the condition alone decides
  // whether the mode is picked.
  pick.Condition = User.Share();
  Send(pick, mode);
  EXPECT_TRUE(mode.HasComponentOf<PickedComponent>());
  EXPECT_EQ(Count("EntryActivatedEvent"), 1);
}

}  // namespace
}  // namespace game
