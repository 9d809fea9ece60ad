/*
 * Sends a click to two entities that carry a LinkComponent and checks that just the https address
 * ends up among the opened ones.
 */
#include "ui/input/link_opener.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/value_forwarding.h"
#include "ui/input/pointer_events.h"

namespace game {
namespace {

struct WebLinks : testing::Test, NavigationWorld {
  WebLinks() : NavigationWorld({"LinkedValuesSystem", "LinkedRefSystem", "LinkOpener"}) {
    Watch<LinkedValuesEvent>([this](auto& event, IEntity&) { sent.emplace_back(event.First, event.Second); });
  }
  IEntity& Value(int value) { return With(Of<ForwardedValueComponent>(value)); }

  std::vector<std::pair<std::int64_t, std::int64_t>> sent;
};

TEST_F(WebLinks, OnlyWebAddressesAreOpened) {
  for (const char* url : {"file:///bin/sh", "https://example.com/rules"})
    Send(PointerClickEvent(), With(Of<LinkComponent>(url)));
  // ElementsAre compares the whole list, so the file address, although clicked first, must leave
  // no entry at all.
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/rules"));
}

}  // namespace
}  // namespace game
