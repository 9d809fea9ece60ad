/*
 * Sends a click for two links to the link system and checks that the file address is dropped while
 * the web address is opened.
 */
#include "ui/buttons/link_opener.h"

#include <gtest/gtest.h>

#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "ui/input/pointer_events.h"

namespace game {
namespace {

struct WebLinks : testing::Test, NavigationWorld {
  WebLinks() : NavigationWorld({"LinkOpener"}) {}
};

TEST_F(WebLinks, OnlyWebAddressesAreOpened) {
  for (const char* url : {"file:///bin/sh", "https://example.com/rules"})
    Send(PointerClickEvent(), With(Of<LinkComponent>(url)));
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/rules"));
}

}  // namespace
}  // namespace game
