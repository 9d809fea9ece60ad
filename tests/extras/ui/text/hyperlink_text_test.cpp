/*
 * Checks that clicking a link in a text underlines it and opens its address, using simulated
 * pointer positions and button presses.
 */
#include "extras/ui/text/hyperlink_text.h"

#include "ui/widget_world.h"

namespace game {
namespace {

TEST(HyperlinkText, UnderlinesAndOpensTheLinkUnderThePointer) {
  WidgetWorld world;
  const std::string link = "<link=https://example.org/a>rules</link>";
  auto text = world.Make<MeshText>([&](auto& made, GameObject& object) {
    made.SetContent(link + " and more");
    object.AddComponent<HyperlinkText>();
  });
  auto clickAt = [&](float x) {
    MovePointer(x, 540 + 50 - 8);
    PressMouse(0);
    world.Frame();
    ReleaseMouse(0);
    world.Frame();
  };
  clickAt(960 - 200 + 10);
  EXPECT_EQ(text->Content(), "<u>" + link + "</u> and more");
  // This point is 20 units left of the first and misses the link, so the underline goes and no
  // second address is opened.
  clickAt(960 - 200 - 10);
  EXPECT_EQ(text->Content(), link + " and more");
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.org/a"));
}

}  // namespace
}  // namespace game
