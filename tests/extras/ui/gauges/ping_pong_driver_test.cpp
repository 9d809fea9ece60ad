#include "extras/ui/gauges/ping_pong_driver.h"

#include "ui/menu_views.h"

namespace game {
namespace {

struct PingPong : MenuViews {};

TEST_F(PingPong, ASweepGetsFaster) {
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
    if ((driver->Value() - last) * static_cast<float>(direction) < 0) {
      turns.push_back(std::round(time * 10) / 10);
      direction = -direction;
    }
    last = driver->Value();
  }
  EXPECT_THAT(turns, testing::Pointwise(testing::FloatNear(0.11f), {2.0f, 3.5f, 4.5f, 5.5f}));
}

}  // namespace
}  // namespace game
