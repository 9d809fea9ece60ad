/*
 * Checks when a waiting notice order is released: after the last open popup is gone, and with a
 * delay of frames.
 */
#include "menus/navigation/deferred_relays.h"

#include <gtest/gtest.h>

#include "account/notices/notice_cards.h"
#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

struct DeferredRelays : testing::Test, NavigationWorld {
  DeferredRelays() : NavigationWorld({"DeferredRelaySystem"}) {}
};

TEST_F(DeferredRelays, NoticesContinueWhenLastPopupCloses) {
  IEntity &lower = With(PopupOpenMarker()), &upper = With(PopupOpenMarker());
  With(NoticeOrderComponent());
  Engine().DeleteEntity(upper);
  Frames(2);
  EXPECT_EQ(Count("RelayEventB"), 0);
  Engine().DeleteEntity(lower);
  // Deleting the last popup sends nothing by itself; the event follows within two frames.
  EXPECT_EQ(Count("RelayEventB"), 0);
  Frames(2);
  EXPECT_EQ(Count("RelayEventB"), 1);

  // With the flag off, going home leaves the new order unanswered, so the count stays at 1.
  Lobby->GetComponentOf<RelayFlagComponent>().Enabled = false;
  With(NoticeOrderComponent());
  Menu->GoHome();
  Frames(2);
  EXPECT_EQ(Count("RelayEventB"), 1);
  EXPECT_EQ(Count("RelayEventA"), 0);
}

}  // namespace
}  // namespace game
