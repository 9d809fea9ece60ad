/*
 * Makes two refresh requests in a row and expects them to be merged into one event.
 */
#include "extras/devtools/entities/session_refresh.h"

#include <gmock/gmock.h>

#include "devtools/tools_world.h"
#include "model/session.h"
#include "support/menu_world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(SessionRefresh, SeveralRequestsSendOneEvent) {
  test::ToolsWorld world{"PendingRequest"};
  const auto& sent = world.Watch("SessionRefreshEvent");
  world.Entity().AddComponentOf<SessionComponent>();
  // No time passes between the calls, so both are pending when the world runs.
  PendingRequest::Request();
  PendingRequest::Request();
  world.Run(0.1f);
  EXPECT_EQ(sent.size(), 1u);
}

}  // namespace
}  // namespace game
