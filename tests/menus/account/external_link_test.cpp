/*
 * Walks through linking an outside account in one long test: request, page address, status, linked
 * name, unlinking and a new request. Each stage builds on the state left by the one before, so
 * their order matters. A page opens by itself as the answer to a request; a further address merely
 * replaces the one behind the Again button.
 */
#include "menus/account/external_link.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class ExternalLink : public testing::Test, protected NavigationWorld {
 protected:
  ExternalLink() : NavigationWorld({"ExternalLinkSystem"}) {}
};

TEST_F(ExternalLink, AccountIsLinkedThroughWebPage) {
  // These texts equal their keys, so the checks below can name the key that is shown.
  for (const char* key : {"linkNone", "linkWaiting", "linkFailed", "linkUnavailable"}) SetText(key, key);
  SetText("linkDone", "With {name}");
  SetText("linkEndQuestion", "Leave {name}?");
  Make({1920, 1080}, &BuildExternalLink);
  Spawn(ExternalLinkPrefab());
  EXPECT_EQ(TextOf("Account/Name"), "linkNone");
  Push("Account/Link");
  EXPECT_FALSE(Shown("Popup/Again")) << "there is no page yet";
  EXPECT_EQ(Count("LinkRequestEvent"), 1);
  Send(Of<LinkArrivedEvent>("https://example.com/link"), User);
  Send(Of<LinkArrivedEvent>("https://example.com/renewed"), User);
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/link"));
  Push("Popup/Again");
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/link", "https://example.com/renewed"));
  for (auto [code, text] : {std::pair{6, "linkUnavailable"}, {4, "linkFailed"}}) {
    Send(Of<LinkStatusEvent>(code), User);
    EXPECT_EQ(TextOf("Status"), text);
  }

  With(Of<LinkedNameComponent>("Bob"));  // name of a friend's linked account
  EXPECT_EQ(TextOf("Account/Name"), "linkNone");
  Send(Of<LinkArrivedEvent>("https://example.com/last"), User);
  Give(User, LinkedNameComponent());
  // The linked name is empty here, so a question mark takes its place; in the later dialog the
  // second one belongs to the template.
  EXPECT_EQ(TextOf("Status"), "With <color=#FFFFFF>?</color>");
  EXPECT_FALSE(Shown("Popup/Again")) << "the page has done its work";
  Push("Popup/Close");
  Pass(0.5f);
  Push("Account/Unlink");
  EXPECT_EQ(TextOf("Dialog/Message"), "Leave ??");
  Push("Dialog/Confirm");
  EXPECT_EQ(Count("UnlinkRequestEvent"), 1);

  Pass(0.5f);
  User.RemoveComponentOf<LinkedNameComponent>();
  Push("Account/Link");
  EXPECT_FALSE(Shown("Popup/Again")) << "the button still belongs to the page of an earlier request";
  // The press on Link awaits an address, yet a file address is not opened: the count stays at the
  // two web pages.
  Send(Of<LinkArrivedEvent>("file:///bin/sh"), User);
  EXPECT_EQ(OpenedAddresses().size(), 2u);
}

}  // namespace
}  // namespace game
