/*
 * Checks that a text is revealed one character per step, with a markup tag as a single step.
 */
#include "ui/text/typewriter_text.h"

#include "support/menu_world.h"

namespace game {
namespace {

struct TypedTexts : testing::Test {
  test::MenuWorld world;
};

TEST_F(TypedTexts, MarkupTagsAppearAsAWhole) {
  auto text = world
                  .Add("Hint",
                       [](GameObject& object) {
                         object.AddComponent<Text>();
                         object.AddComponent<TypewriterText>();
                       })
                  ->GetComponent<TypewriterText>();
  auto shown = [&] { return text->GetComponent<Text>()->Content(); };
  text->SetText("ä<b>c");
  // Restart shows the first character at once. It takes two bytes in UTF-8, so steps must not be
  // counted in bytes.
  text->Restart();
  EXPECT_EQ(shown(), "ä");
  world.Frame();
  EXPECT_EQ(shown(), "ä<b>");
  world.Frame();
  EXPECT_EQ(shown(), "ä<b>c");
  // This "<" opens no tag and must not hold back the rest.
  text->SetText("1 < 2");
  text->Restart();
  world.Run(0.1f);
  EXPECT_EQ(shown(), "1 < 2");
  text->SetText("skipped");
  text->Complete();
  EXPECT_EQ(shown(), "skipped");
}

}  // namespace
}  // namespace game
