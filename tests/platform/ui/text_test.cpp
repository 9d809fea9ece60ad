/*
 * Checks the measuring, line breaking, shrinking, placing and meshes of texts, and the choice of
 * fonts for single characters. Most tests change the content or the box of the fixture's text and
 * read its characters or preferred size directly, because these do not wait for a canvas update.
 * The page count and the mesh do need an update. The last two tests depend on the fonts installed
 * on the machine and are skipped where these are missing.
 */
#include "platform/ui/text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "platform/core/game_object.h"
#include "platform/graphics/mesh.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"
#include "platform/ui/typeface.h"

using namespace platform;

namespace {

class TextTest : public testing::Test {
 protected:
  TextTest() {
    text = GameObject::Create("text")->AddComponent<MeshText>();
    // At size 100, a digit is 63.62 wide and a line is 120 high, so the box of 200 by 240 holds
    // two lines of three digits.
    text->SetFontSize(100);
    text->GetRectTransform()->SetSizeDelta({200, 240});
  }
  Runtime runtime;
  Ref<MeshText> text;
};

}  // namespace

TEST_F(TextTest, IsAsWideAsItsLetters) {
  struct Case {
    std::string Text;
    float Width, Height;
  };
  constexpr float digit = 63.62f, boldDigit = 69.58f;
  // A size in percent refers to the enclosing size: 50% of 200 is 100, so the widths are 2 + 1 + 1
  // digits. The largest letter sets the line height, 240. A "<" that starts no tag is measured as
  // a letter.
  const Case cases[] = {{"", 0, 0},
                        {"8", digit, 120},
                        {"1", digit, 120},
                        {"W", 98.88f, 120},
                        {"i", 27.78f, 120},
                        {"Щ", 109.38f, 120},
                        {"88\n8", 2 * digit, 240},
                        {"<b>8</b><color=#FF0000>8</color>", boldDigit + digit, 120},
                        {"<size=200>8<size=50%>8</size></size>8", 4 * digit, 240},
                        {"<link=\"7\">8</link>", digit, 120},
                        {"8<8", 2 * digit + 83.79f, 120}};
  for (const Case& c : cases) {
    EXPECT_NEAR(text->GetPreferredValues(c.Text).X, c.Width, 0.02f) << c.Text;
    EXPECT_NEAR(text->GetPreferredValues(c.Text).Y, c.Height, 0.02f) << c.Text;
  }
  EXPECT_EQ(text->Content(), "") << "measuring another text does not change the shown one";
  text->SetContent("<b>8</b>");
  // The tags now count as ordinary letters, which makes the text much wider than a single digit.
  text->SetRichText(false);
  EXPECT_GT(text->PreferredWidth(), 300);
  EXPECT_EQ(text->WriteCount(), 1);
}

TEST_F(TextTest, MeasuresLongTextsQuickly) {
  const std::clock_t start = std::clock();
  // Any "<" could start a tag. Searching the rest of the text anew for each of the million would
  // take quadratic time.
  EXPECT_GT(text->GetPreferredValues(std::string(1 << 20, '<')).X, 1e6f);
  EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC) << "a time that grows with the square takes minutes";
}

TEST_F(TextTest, BreaksLinesAtBlanks) {
  text->SetContent("888 888 88888 8");  // the words are 191, 191, 318 and 64 wide
  // No two of these words fit into 320 together, which makes four lines. In 420, they fit in
  // pairs.
  text->GetRectTransform()->SetSizeDelta({320, 240});
  EXPECT_FLOAT_EQ(text->PreferredHeight(), 480);
  text->GetRectTransform()->SetSizeDelta({420, 240});
  EXPECT_FLOAT_EQ(text->PreferredHeight(), 240);
  text->SetLineBreaks(false);
  EXPECT_FLOAT_EQ(text->PreferredHeight(), 120);

  text->SetLineBreaks(true);
  text->SetBreaksWords(true);
  text->SetContent("8 8888888888");  // the long word starts on its own line and is broken at the end of the line
  // The long word is 636 wide. Six of its digits fit into 420 and four remain, so there are three
  // lines with the first word.
  EXPECT_FLOAT_EQ(text->PreferredHeight(), 360);
  // Positions count from the centre of the box, so its right edge is at 210.
  for (const TextCharacter& letter : text->Characters()) EXPECT_LE(letter.CursorPosition.X + letter.Width, 210.1f);
}

TEST_F(TextTest, LettersShrinkIfTheTextIsTooWide) {
  struct Case {
    std::string Text;
    bool BreaksLines;
    std::u32string Shown;
    float FontSize;
  };
  // A word of four digits is 254.5 wide at size 100, so it fits into 200 at size 200 / 2.545 =
  // 78.6. Seven digits would need about 45, so the size stops at 60 and the line is cut with an
  // ellipsis. The cut ends at the line break, and the next line is still shown.
  const Case cases[] = {{"888", true, U"888", 100},  // 191 wide, and 200 are available
                        {"8 8888", true, U"8 8888", 200 / 2.545f},
                        {"8888", false, U"8888", 200 / 2.545f},
                        {"8888888", true, U"888\u2026", 60},  // smaller letters would be unreadable
                        {"8888888\n8", false, U"888\u20268", 60}};
  for (const Case& c : cases) {
    text->SetContent(c.Text);
    text->SetLineBreaks(c.BreaksLines);
    std::u32string shown;
    for (const TextCharacter& character : text->Characters()) {
      shown += character.Code;
      EXPECT_NEAR(character.Look.FontSize, c.FontSize, 0.1f) << c.Text;
      EXPECT_LE(character.CursorPosition.X + character.Width, 100.01f) << c.Text;  // right edge of the character
    }
    EXPECT_EQ(shown, c.Shown) << c.Text;
  }
}

TEST_F(TextTest, PlacesItsCharacters) {
  text->SetContent("88");
  text->SetAlignment(TextAnchor::LowerRight);
  auto characters = text->Characters();
  ASSERT_EQ(characters.size(), 2u);
  EXPECT_NEAR(characters[1].CursorPosition.X + characters[1].Width, 100, 1e-3f);
  // The box reaches down to -120 and the line is 120 high, so its upper edge is at 0.
  EXPECT_NEAR(characters[1].CursorPosition.Y, 0, 1e-3f) << "the upper edge of the line";
  EXPECT_EQ(text->Vertices().size(), 8u);
}

TEST_F(TextTest, PlacesSomeScriptsFromRightToLeft) {
  const auto shown = [&](std::string_view content) {  // in the order from left to right
    text->SetContent(content);
    std::vector<TextCharacter> characters = text->Characters();
    // The characters are sorted by their place, so the line reads as it is seen and not as it is
    // stored.
    std::ranges::stable_sort(characters, {}, [](const TextCharacter& c) { return c.CursorPosition.X; });
    std::string line;
    for (const TextCharacter& c : characters) line += ToText(c.Code);
    return line;
  };
  // The box is wide enough that no line break or shrinking affects the order.
  text->GetRectTransform()->SetSizeDelta({5000, 240});
  // The first letter decides the direction of the whole line. Here it is Latin, so the Hebrew
  // words are reversed together and the final mark stays at the right. In the next case it is
  // Hebrew, so the line starts at the right, while the number keeps the order of its digits.
  EXPECT_EQ(shown("Ben: \u05d0\u05d1 \u05d2!"), "Ben: \u05d2 \u05d1\u05d0!");
  EXPECT_EQ(shown("\u05d0 (17) ok"), "ok (17) \u05d0");
  EXPECT_EQ(shown("\u05d0 ok 17"), "ok 17 \u05d0");
  EXPECT_EQ(shown("a \u05d0 (\u05d1)"), "a (\u05d1) \u05d0");
  EXPECT_EQ(shown("plain (17)"), "plain (17)");
}

TEST_F(TextTest, ShowsPagesAndReportsNewMeshes) {
  int told = 0;
  MeshText::TextChanged().AddListener([&](Ref<Object> changed) { told += changed == text; });
  text->SetContent("888 888 888 888 888");
  EXPECT_EQ(text->PageCount(), 0);
  UpdateCanvases();
  EXPECT_EQ(text->PageCount(), 3) << "each page has two lines";
  EXPECT_EQ(told, 1);
  // The first page has two lines of three digits and the blank after them, with four vertices for
  // each character. The last page has three digits and no blank.
  EXPECT_EQ(text->Mesh()->VertexCount(), 4 * 8);
  text->SetPageToDisplay(3);
  text->RenderMode = 0;
  auto drawn = text->GetCanvasRenderer()->GetMesh();
  text->ForceMeshUpdate();
  EXPECT_EQ(text->Mesh()->VertexCount(), 4 * 3);
  EXPECT_EQ(text->GetCanvasRenderer()->GetMesh(), drawn) << "with `RenderMode` 0, the renderer keeps the old mesh";
  EXPECT_EQ(told, 2);
}

TEST_F(TextTest, FindsItsLinks) {
  text->SetContent("88 <link=home>88</link>\n<link=shop>888</link>");
  auto links = text->Links();
  ASSERT_EQ(links.size(), 2u);
  EXPECT_EQ(links[0].Id, "home");
  EXPECT_EQ(links[1].Text, "888");
  // The box covers 300 to 700 and 380 to 620, and the lines meet at 500. The first point hits the
  // digits before the first link, the second one the link behind them, and the third one the link
  // in the lower line.
  text->GetRectTransform()->SetSizeDelta({400, 240});
  text->GetTransform()->SetPosition({500, 500, 0});
  EXPECT_EQ(text->FindIntersectingLink({310, 600}, {}), -1);
  EXPECT_EQ(text->FindIntersectingLink({470, 600}, {}), 0);
  EXPECT_EQ(text->FindIntersectingLink({310, 400}, {}), 1);
}

TEST_F(TextTest, ItsMeshCanBeRead) {
  auto plain = GameObject::Create("plain")->AddComponent<Text>();
  plain->SetContent("888");
  UpdateCanvases();
  EXPECT_EQ(plain->GetCanvasRenderer()->VertexCount(), 12);
  EXPECT_EQ(plain->GetCanvasRenderer()->GetMesh()->VertexCount(), 12);
}

TEST_F(TextTest, LettersThatTheFontLacksComeFromAnotherFont) {
  if (std::system("fc-list ':charset=65e5' | grep -q .") != 0)
    GTEST_SKIP() << "no font of this machine has Japanese letters";
  const auto drawn = [](char32_t code) { return Typeface::Draw(code, LetterFace::Regular, 20, 0).Coverage; };
  // A character that no font has serves as the reference: an equal picture would mean that the
  // letter was not found either.
  EXPECT_NE(drawn(U'\u65e5'), drawn(U'\uf8fe')) << "no font has the second character";
}

TEST_F(TextTest, UnknownCharactersDoNotChangeTheFontOfOthers) {
  // The command names the best match even if that font lacks the character, so the test looks at
  // the name of the file.
  if (std::system("fc-match ':charset=2312' file | grep -q Mono") != 0)
    GTEST_SKIP() << "no font of this machine has U+2312";
  const auto drawn = [](char32_t code) { return Typeface::Draw(code, LetterFace::Regular, 20, 0).Coverage; };
  // These must be drawn before the known characters, since the test is about their effect on later
  // choices of a font.
  for (char32_t i = 0; i < 20; ++i) drawn(U'\U000F0000' + 256 * i);
  EXPECT_NE(drawn(U'\u2312'), drawn(U'\uf8fe')) << "U+2312 is an arc";
  if (std::system("fc-match ':charset=23b7' file | grep -q DejaVu") == 0)
    EXPECT_NE(drawn(U'\u23b7'), drawn(U'\uf8fe')) << "U+23B7 is in another font than U+2312";
}
