/*
 * Tests how a navigator opens pages by key, goes back, keeps its history and cleans up after a
 * page. The fixture builds a navigator with pages A and B, and a watcher turns the keys "a" and
 * "b" into page classes. `Open` sends a key and waits half a second for the move, and `History`
 * reads the list kept on the navigator's entity.
 */
#include "menus/navigation/screen_stack.h"

#include "extras/menus/navigation/view_containers.h"
#include "menus/navigation/navigation_world.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "ui/animation/animator_switches.h"

namespace game {
namespace {

// The number makes each page a separate type, which is how a request names its page.
template <int>
class Page : public Behaviour {};

// Points to `Page<3>`, which the fixture puts on no page, so the redirect has nowhere to go.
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
      // The tag places B under "Overlay", while A is found under "Normal".
      b->AddComponent<ScreenOverlayTag>();
    });
    // The event arrives by reference, so the class written here answers the request. An unknown
    // key such as "nowhere" gets null.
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

TEST_F(ScreenStack, PagesMoveInOppositeDirectionsForwardAndBack) {
  Open("a");
  Push("ToB");
  EXPECT_TRUE(EntityOf(a).HasComponentOf<ScreenHiddenMarker>());
  Pass(0.5f);
  EXPECT_TRUE(Shown("Overlay/B") && !Shown("A"));
  // A page left on the way forward gets direction 2, and one left on the way back gets 3, as B
  // does below.
  EXPECT_EQ(Direction(a), 2);
  ASSERT_EQ(History().size(), 1u);
  EXPECT_EQ(History()[0].Kind, 3);

  Send(ScreenBackRequestEvent(), User);
  // The change is announced after the move has had its time, not while the request is handled.
  EXPECT_EQ(Count("ScreenChangedEvent"), 0);
  Pass(0.5f);
  EXPECT_EQ(Count("ScreenChangedEvent"), 1);
  EXPECT_TRUE(Shown("Normal/A") && !Shown("B"));
  EXPECT_EQ(Direction(b), 3);
  EXPECT_THAT(History(), IsEmpty());
  // The history is empty now, so this press has no earlier page to return to.
  Push("PageBack");
  EXPECT_EQ(Count("ScreenBackEvent"), 1);
}

TEST_F(ScreenStack, HistoryOmitsCurrentPageAndPagesThatOptOut) {
  a->GetComponent<ScreenHistoryPolicy>()->RememberInHistory = false;
  for (const char* key : {"a", "a", "b", "b"}) Open(key);
  EXPECT_THAT(History(), IsEmpty());
  EXPECT_FALSE(EntityOf(navigator).HasComponentOf<PendingOpenMarker>());
  test::ExpectErrors(1);
  // B is left twice here but is remembered once. A has opted out, and "nowhere" names no page,
  // which accounts for the expected error and leaves A shown.
  for (const char* key : {"a", "b", "a", "nowhere"}) Open(key);
  EXPECT_EQ(History().size(), 1u) << "opening the current page adds nothing";
  EXPECT_TRUE(Shown("A"));
}

TEST_F(ScreenStack, EntityMadeForAPageIsDeletedWithThePage) {
  Open("a");
  // The shared pointer keeps the object readable, so `IsAlive` can still be asked after the engine
  // deletes the entity.
  const auto subject = Entity("Subject").Share();
  TypedEntityRefOf<Page<2>, 0> request;
  request.Bind(subject, true);
  Send(request, User);
  EXPECT_EQ(subject->GetComponentOf<ScreenGroupComponent>().Key, EntityOf(b).Id());
  Pass(0.5f);

  auto redirect = a->AddComponent<ToPageThree>();
  Send(ScreenBackRequestEvent(), User);
  EXPECT_TRUE(subject->IsAlive() && History().size() == 1) << "the redirect leads to no page";
  // Removed at once, because the next request follows without a frame in between.
  Object::DestroyImmediate(redirect);
  Send(ScreenBackRequestEvent(), User);
  EXPECT_FALSE(subject->IsAlive());
  EXPECT_EQ(Direction(a), 1);
}

TEST_F(ScreenStack, NavigatorStartsWithoutPageWhenShownAgain) {
  Open("a");
  navigator->SetActive(false);
  navigator->SetActive(true);
  EXPECT_FALSE(Shown("A"));
  // A was the open page before the navigator was hidden. It must not still count as current, or
  // this request would show nothing.
  Open("a");
  EXPECT_TRUE(Shown("A"));
}

}  // namespace
}  // namespace game
