/*
 * Checks the notice screen from the outside: choosing a notice fills the texts and refreshes the
 * views below the screen, the read button sends its events, and the screen's entity is marked
 * while there are items.
 */
#include "menus/home/notice_screen.h"

#include "account/notices/entity_card.h"
#include "menus/competitions/timed_entry_rules.h"
#include "menus/navigation/navigation_world.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

struct CountingView : NoticeView {
  int Refreshes = 0;
  void Refresh() override { ++Refreshes; }
};

struct FreshCards : IEntityCards {
  virtual ~FreshCards() = default;
  // Builds a new model on every call and keeps none, so callers must not expect the same model
  // twice for one entity.
  std::shared_ptr<EntityCardModel> ModelFor(IEntity& entity) override {
    return std::make_shared<EntityCardModel>(entity);
  }
};

class Notices : public testing::Test, protected NavigationWorld {
 protected:
  Notices() : NavigationWorld({"NoticeHandlerSystem"}) {
    ServiceRegistry::Instance().Register<IEntityCards>(std::make_shared<FreshCards>());
  }

  // Members are initialised before the constructor body runs, so the screen is spawned before
  // FreshCards is registered and must not count on it while spawning.
  const Ref<GameObject> Screen = Spawn(NoticeScreenPrefab());
};

TEST_F(Notices, SelectingNoticeShowsItAndRefreshesViews) {
  const Ref<CountingView> view = Ui::Add<CountingView>(*Screen, "View");
  NoticeFilter::Dispatch(Named("Storm", NoticeFilter(), Of<NoticeLinesComponent>(std::vector<std::string>{"Hold on"})));
  EXPECT_EQ(TextOf("Title"), "STORM");
  EXPECT_EQ(TextOf("Body"), "Hold on");
  EXPECT_EQ(view->Refreshes, 1);
}

TEST_F(Notices, ReadButtonNotifiesServer) {
  std::vector<int> screens;
  Watch<ScreenEvent>([&](ScreenEvent& event, IEntity&) { screens.push_back(event.Code); });
  Push("Read");
  EXPECT_EQ(Count("NoticesOpenedEvent"), 1);
  EXPECT_THAT(screens, ElementsAre(25));
}

TEST_F(Notices, ScreenIsMarkedOnlyIfItHasItems) {
  EXPECT_FALSE(EntityOf(Screen).HasComponentOf<NoticesPresentMarker>());
  Ui::Child(*Shown("Items"), "One");
  // The item came after the screen had opened; reopening it makes the screen look at its items
  // again.
  Screen->SetActive(false);
  Screen->SetActive(true);
  Frames(2);
  EXPECT_TRUE(EntityOf(Screen).HasComponentOf<NoticesPresentMarker>());
}

}  // namespace
}  // namespace game
