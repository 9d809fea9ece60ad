#include "menus/navigation/screen_stack.h"

#include "menus/navigation/navigation_world.h"
#include "menus/navigation/scene_behaviours.h"
#include "menus/navigation/view_containers.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "ui/animation/animator_switches.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

template <int>
class Page : public Behaviour {};
struct LateMarker : PlainComponent {};

class ToPageThree : public ScreenRedirect {
 public:
  TypedEntityRef Target() const override { return {ClassOf<Page<3>>(), 1}; }
};

class ScreenStack : public testing::Test, protected NavigationWorld {
 protected:
  ScreenStack() : NavigationWorld({"ScreenStackSystem", "ScreenRequestSystem"}) {
    navigator = Add("Navigator", [&](GameObject& object) {
      Ui::Fill(object);
      const auto pages = ScreenStackTree::BuildNavigator(object);
      (a = ScreenStackTree::AddPage(*pages, "A"))->AddComponent<Page<1>>();
      (b = ScreenStackTree::AddPage(*pages, "B"))->AddComponent<Page<2>>();
      ScreenStackTree::AddLink(*a, "ToB", "b");
      b->AddComponent<ScreenOverlayTag>();
    });
    Watch<TextLinkEvent>([](auto& link, IEntity&) {
      link.ScreenType = link.Text == "a" ? &ClassOf<Page<1>>() : link.Text == "b" ? &ClassOf<Page<2>>() : nullptr;
    });
  }

  void Open(const char* key) {
    KeyRequestEvent request;
    request.Key = key;
    Send(request, User);
    Pass(0.5f);
  }
  std::vector<TypedEntityRef>& History() {
    return EntityOf(navigator).GetComponentOf<ScreenHistoryComponent>().History;
  }
  static int Direction(const Ref<GameObject>& page) { return page->GetComponent<Animator>()->GetInteger("Direction"); }

  Ref<GameObject> navigator, a, b;
};

TEST_F(ScreenStack, LeadsForwardAndBackInOppositeDirections) {
  Open("a");
  Push("ToB");
  EXPECT_TRUE(EntityOf(a).HasComponentOf<ScreenHiddenMarker>());
  Pass(0.5f);
  EXPECT_TRUE(Shown("Overlay/B") && !Shown("A"));
  EXPECT_EQ(Direction(a), 2);
  ASSERT_EQ(History().size(), 1u);
  EXPECT_EQ(History()[0].Kind, 3);

  Send(ScreenBackRequestEvent(), User);
  EXPECT_EQ(Count("ScreenChangedEvent"), 0);
  Pass(0.5f);
  EXPECT_EQ(Count("ScreenChangedEvent"), 1);
  EXPECT_TRUE(Shown("Normal/A") && !Shown("B"));
  EXPECT_EQ(Direction(b), 3);
  EXPECT_THAT(History(), IsEmpty());
  Push("PageBack");
  EXPECT_EQ(Count("ScreenBackEvent"), 1);
}

TEST_F(ScreenStack, RemembersNeitherTheShownPageNorOneThatDoesNotWantIt) {
  a->GetComponent<ScreenHistoryPolicy>()->RememberInHistory = false;
  for (const char* key : {"a", "a", "b", "b"}) Open(key);
  EXPECT_THAT(History(), IsEmpty());
  EXPECT_FALSE(EntityOf(navigator).HasComponentOf<PendingOpenMarker>());
  test::ExpectErrors(1);
  for (const char* key : {"a", "b", "a", "nowhere"}) Open(key);
  EXPECT_EQ(History().size(), 1u) << "the same page twice on top";
  EXPECT_TRUE(Shown("A"));
}

TEST_F(ScreenStack, AnEntityMadeForAPageJoinsItAndEndsWithIt) {
  Open("a");
  const auto subject = Entity("Subject").Share();
  TypedEntityRefOf<Page<2>, 0> request;
  request.Bind(subject, true);
  Send(request, User);
  EXPECT_EQ(subject->GetComponentOf<ScreenGroupComponent>().Key, EntityOf(b).Id());
  Pass(0.5f);

  auto redirect = a->AddComponent<ToPageThree>();
  Send(ScreenBackRequestEvent(), User);
  EXPECT_TRUE(subject->IsAlive() && History().size() == 1) << "the redirect leads to no page";
  Object::DestroyImmediate(redirect);
  Send(ScreenBackRequestEvent(), User);
  EXPECT_FALSE(subject->IsAlive());
  EXPECT_EQ(Direction(a), 1);
}

TEST_F(ScreenStack, BeginsAnewWhenItIsShownAgain) {
  Open("a");
  navigator->SetActive(false);
  navigator->SetActive(true);
  EXPECT_FALSE(Shown("A"));
  Open("a");
  EXPECT_TRUE(Shown("A"));
}

class Containers : public testing::Test, protected NavigationWorld {
 protected:
  Containers()
      : NavigationWorld({"ViewContainerSystem", "RaycastToggleSystem", "ViewNameSystem", "ChildViewBindingSystem",
                         "ViewLayoutSystem", "PanelFocusSystem", "OpenDialogQuerySystem"}) {}

  template <class... Parts>
  Ref<GameObject> View(const char* name, const GameObject::Build& build = {}) {
    return Add(name, [&](GameObject& object) {
      Ui::OwnEntity(object);
      (object.AddComponent<Parts>(), ...);
      if (build) build(object);
    });
  }
};

class CancelCounter : public Behaviour, public ICancelHandler {
 public:
  int Cancels = 0;
  void OnCancel(BaseEventData*) override { ++Cancels; }
};

TEST_F(Containers, MergeAndHandOnTheCancelKey) {
  auto main = View<ViewContainerComponent, MainContainerTag>("Main");
  auto merged = View<ViewContainerComponent, MergingContainerTag>(
      "Other", [](GameObject& object) { object.Child("Child")->AddComponent<CancelCounter>(); });
  Frame();
  EXPECT_FALSE(merged);
  main->GetComponent<ViewContainerComponent>()->OnCancel(nullptr);
  EXPECT_EQ(Shown("Main/Child")->GetComponent<CancelCounter>()->Cancels, 1);
  main->GetComponent<CallbackBridge>()->Callback(3);
  EXPECT_EQ(Count("ContainerCallbackEvent"), 1);
}

TEST_F(Containers, ChildrenAreLinkedOrJoinTheGroup) {
  Ref<GameObject> linked, hidden, independent;
  auto parent = View<BoundViewComponent>("Parent", [&](GameObject& object) {
    linked = Ui::Child(object, "Linked", &Ui::OwnEntity);
    hidden = Ui::Hidden(object, "Hidden", &Ui::OwnEntity);
    (independent = Ui::Child(object, "Independent", &Ui::OwnEntity))->AddComponent<IndependentViewTag>();
  });
  const auto prepare = [](IEntity& page, std::shared_ptr<IComponent> component) {
    page.AddComponentOf<PreparedComponent>([&](auto& prepared) { prepared.Prepared = std::move(component); });
  };
  prepare(EntityOf(parent), std::make_shared<PopupOpenMarker>());
  EntityOf(parent).JoinGroup<ScreenGroupComponent>(77);
  Send(ScreenChangedEvent(), EntityOf(parent));
  EXPECT_EQ(EntityOf(linked).GetComponentOf<ParentViewLink>().Parent, parent->GetComponent<EntityBehaviour>());
  EXPECT_EQ(hidden->GetComponents<ParentViewLink>().size(), 1u);
  EXPECT_EQ(EntityOf(independent).GetComponentOf<ScreenGroupComponent>().Key, 77);
  EXPECT_FALSE(parent->GetComponent<ParentViewLink>());
  EXPECT_FALSE(EngineQuery::Ask()) << "the prepared marker counts as an open dialog";

  IEntity &late = Entity("late"), &empty = Entity("empty");
  prepare(late, std::make_shared<LateMarker>());
  prepare(empty, nullptr);
  for (IEntity* page : {&late, &empty}) page->JoinGroup<ScreenGroupComponent>(77);
  EXPECT_TRUE(EntityOf(independent).HasComponentOf<LateMarker>());
  EXPECT_TRUE(late.HasComponentOf<PopupOpenMarker>());
}

TEST_F(Containers, BlockingReachesEveryPanel) {
  auto panel = View<>("Panel", [](GameObject& object) {
    object.AddComponent<PanelInputComponent>()->Group = object.AddComponent<CanvasGroup>();
  });
  auto cover = Add("Cover");
  RaycastBlockNotifier::UnblockAndNotify(*cover->GetTransform());
  EXPECT_FALSE(panel->GetComponent<CanvasGroup>()->BlocksRaycasts ||
               cover->GetComponent<CanvasGroup>()->BlocksRaycasts);
  RaycastBlockNotifier::BlockAndNotify(*cover->GetTransform());
  EXPECT_TRUE(panel->GetComponent<CanvasGroup>()->BlocksRaycasts && cover->GetComponent<CanvasGroup>()->BlocksRaycasts);
}

TEST_F(Containers, OnlyTheLastFocusedPanelGivesTheFocusBack) {
  auto group = Make<CanvasGroup>();
  auto animation = Make<TriggeredAnimationView>(
      [](auto& view, GameObject& object) { view.Animator = object.AddComponent<Animator>(); });
  auto focused = [&] {
    return View<FocusPanel>("Panel", [&](GameObject& object) {
      object.GetComponent<FocusPanel>()->Group = group;
      object.GetComponent<FocusPanel>()->View = animation;
    });
  };
  auto first = focused(), second = focused();
  first->SetActive(false);
  EXPECT_FALSE(group->BlocksRaycasts);
  second->SetActive(false);
  EXPECT_TRUE(group->BlocksRaycasts);
  EXPECT_TRUE(EngineQuery::Ask());
}

TEST_F(Containers, PicturesCoverTheirFrame) {
  for (auto [picture, size] : {std::pair<Vector2, Vector2>{{10, 10}, {400, 400}}, {{80, 10}, {800, 100}}}) {
    auto cover = Make<CoverImageView>(
        [](auto& view, GameObject& object) { view.Image = object.Child("Picture")->AddComponent<Image>(); });
    cover->Image->SetSprite(Sprite::Create(New<Texture2D>(80, 10), {0, 0, picture.X, picture.Y}, {}));
    cover->Fit();
    EXPECT_EQ(cover->Image->GetRectTransform()->SizeDelta(), size);
  }
}

TEST_F(Containers, TheFirstFieldIsSelectedInALaterFrame) {
  auto panel =
      Make<FocusPanelView>([](auto& view, GameObject& object) { view.FirstField = Ui::AddButton(object, "Field"); });
  panel->FocusFirstField();
  EXPECT_FALSE(EventSystem::Current()->CurrentSelectedGameObject());
  Frames(2);
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), Shown("Field"));
}

}  // namespace
}  // namespace game
