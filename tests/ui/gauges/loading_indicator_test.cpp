/*
 * Runs the loading indicator and the loading progress system in a small world: unloading writes
 * two lines at once and two more within three frames, and progress events sent to an entity end up
 * in its components.
 */
#include "ui/gauges/loading_indicator.h"

#include "menus/navigation/navigation_world.h"
#include "model/scenes/loading_status.h"

namespace game {
namespace {

struct LoadingIndicators : testing::Test, NavigationWorld {
  LoadingIndicators() : NavigationWorld({"LoadingProgressSystem"}) {}
};

TEST_F(LoadingIndicators, UnloadingWritesTheMemoryBeforeAndAfter) {
  Make<LoadingIndicator>()->UnloadUnused();
  EXPECT_EQ(WrittenLines().size(), 2u);
  Frames(3);
  EXPECT_EQ(WrittenLines().size(), 4u);
}

TEST_F(LoadingIndicators, ProgressEventsUpdateTheComponentsOfTheEntity) {
  IEntity& entity = Entity("map");
  LoadingProgressEvent news;
  for (float share : {0.25f, 0.5f}) {
    news.Progress = share;
    // The same event is sent twice, so its bytes add up to 10 and then 20, while the share is
    // replaced; 0.5 is stored as 50 percent.
    news.LoadedBytes += 10;
    Send(news, entity);
  }
  EXPECT_EQ(entity.GetComponentOf<LoadingPercentComponent>().Percent, 50);
  EXPECT_EQ(entity.GetComponentOf<LoadingStatusComponent>().Value, 20);
  EXPECT_EQ(Count("LoadingChangedEvent"), 2);
}

}  // namespace
}  // namespace game
