/*
 * Checks the feed from the text of a line to its place on the screen. AddLine splits a text into
 * pieces and shows it directly, while Post queues it, and surplus old lines are hidden and removed
 * as time runs. LineCount, TargetY and the removal queue must stay in step with the visible lines,
 * also when the feed is cleared in between.
 */
#include "battle/hud/messages/message_feed.h"

#include "battle/hud/feed_lines.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/score/score_feed.h"
#include "platform/machine/screen.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

class MessageFeedTest : public HudTest {
 protected:
  HudMessageFeed& feed = *Widget<HudMessageTemplates>().GetComponent<HudMessageFeed>();
};

TEST_F(MessageFeedTest, LineConsistsOfTextsNamesAndSprites) {
  // The icon number is accepted at 3 and 20 but not at 0 or 21. A token with a bad number or an
  // extra field stays in the line as plain text, so nothing is lost.
  const std::pair<std::string, Lines> cases[] = {
      {"A⟦3:FF0000:N⟧B", {"A", "3 N", "B"}},
      {"plain", {"plain"}},
      {"", {}},
      {"⟦3:ff0000:Jürgen⟧⟦20:00FF00:M⟧", {"3 Jürgen", "20 M"}},
      {"⟦0:FF0000:N⟧", {"⟦0:FF0000:N⟧"}},
      {"⟦21:FF0000:N⟧", {"⟦21:FF0000:N⟧"}},
      {"⟦3:FF0000:N:X⟧", {"⟦3:FF0000:N:X⟧"}},
      {"⟦x:FF0000:N⟧", {"⟦x:FF0000:N⟧"}},
      {"<sprite=flag> taken", {"*"}},
  };
  for (auto& [text, pieces] : cases) {
    feed.AddLine(text);
    EXPECT_EQ(PiecesOf(*feed.View->Lines.back()), pieces) << text;
  }
  EXPECT_FALSE(feed.ParseToken("⟦x:FF0000:N⟧"));
  EXPECT_EQ(feed.ParseToken("⟦3:FF0000:N⟧")->Color, Color::Red);
}

TEST_F(MessageFeedTest, PlayersNamesCannotImitateNameTokens) {
  // Colour channels are clamped, so 1.2 becomes FF and -0.1 becomes 00. Brackets and colons are
  // removed from the name, which leaves one token instead of two.
  std::string token = HudNameFormat::Token(3, Color(1.2f, -0.1f, 0), "A⟧⟦9:00FF00:Boss");
  EXPECT_EQ(token, "⟦3:FF0000:A900FF00Boss⟧");
  EXPECT_EQ(HudNameFormat::Token(0, Color::Red, "A"), "A") << "without an icon it is only a name";
  // Inserted values are not searched again: {a} becomes {b} and stays that way, while the {b} of
  // the pattern becomes B.
  EXPECT_EQ(HudNameFormat::Fill("{a} and {b}, {a}", {{"{a}", "{b}"}, {"{b}", "B"}}), "{b} and B, {b}");
}

TEST_F(MessageFeedTest, OnlyTheLatestFiveLinesAreVisible) {
  for (int i = 1; i <= 5; ++i) feed.Post(ToText(i));
  Run(0.05f);
  EXPECT_TRUE(feed.View->Lines.empty());
  Run(0.5f);
  auto oldest = feed.View->Lines[0];
  EXPECT_FALSE(oldest->Hiding);
  feed.Post("6");
  Run(0.2f);
  EXPECT_TRUE(oldest->Hiding);
  EXPECT_FALSE(feed.View->Lines[1]->Hiding);
  Run(3);
  EXPECT_EQ(LinesOf(feed), (Lines{"2", "3", "4", "5", "6"}));
  EXPECT_EQ(feed.LineCount, 5);
  // Each line moves the content by 24. The removed sixth line is taken back out, which gives 120
  // and not 144.
  EXPECT_EQ(feed.View->ContentPosition().Y, 5 * 24);
}

TEST_F(MessageFeedTest, LatestFiveLinesAreInsideTheScreen) {
  for (HudMessageFeed* each : {&feed, &*Widget<HudScoreFeed>().Feed}) {
    for (int i = 0; i < 7; ++i) each->Post("Look, ⟦3:FF0000:Anna⟧ has won");
    Run(5);
    ASSERT_EQ(each->View->Lines.size(), 5u);
    // Holds the bottom edge of the line before, starting at the top of the screen, so no line may
    // overlap the one above it.
    float above = static_cast<float>(Screen::Height());
    for (auto& line : each->View->Lines) {
      const auto corners = line->Root->GetWorldCorners();  // in pixels
      EXPECT_TRUE(corners[0].X >= 0 && corners[2].X <= static_cast<float>(Screen::Width()));
      EXPECT_LE(corners[2].Y, above);
      above = corners[0].Y;
      // Holds the right end of the last piece, so the words must follow each other from left to
      // right. The minimum width of 10 pixels catches collapsed texts.
      float reached = 0;
      for (std::string_view words : {"Look, ", "Anna", " has won"}) {
        for (auto& text : line->GetComponentsInChildren<Text>()) {
          if (text->Content() != words) continue;
          const auto place = text->GetRectTransform()->GetWorldCorners();
          EXPECT_GT(place[0].X, reached - 0.1f) << words;
          EXPECT_GT(place[2].X, place[0].X + 10) << words;
          reached = place[2].X;
        }
      }
      EXPECT_TRUE(reached > 0 && reached <= static_cast<float>(Screen::Width()));
    }
    EXPECT_GT(above, static_cast<float>(Screen::Height()) * 0.75f);
  }
  const auto total = Widget<HudScoreFeed>().Counter->Text->GetRectTransform()->GetWorldCorners();
  EXPECT_TRUE(total[0].X >= 0 && total[2].Y <= static_cast<float>(Screen::Height()));
}

TEST_F(MessageFeedTest, LineThatEndsWhileTheFeedIsClearedIsIgnored) {
  for (int i = 0; i < 7; ++i) feed.Post("line");
  Run(0.5f);
  auto line = feed.View->Lines[0];
  feed.Clear();
  // The line outlives the clearing through this handle, and its late reports must neither queue a
  // removal nor move the scroll target.
  line->NotifyHidden();
  line->ReportHeight();
  Run(0.1f);
  EXPECT_TRUE(feed.RemovalQueue.empty());
  EXPECT_EQ(feed.TargetY, 0);
}

TEST_F(MessageFeedTest, FeedScrollsWithinASecondAndStopsAtTheEnd) {
  feed.AddLine("A");
  feed.TargetY = 100;
  float last = 0;
  for (int i = 0; i < 10; ++i) {
    // Ten frames of 0.11 make 1.1 seconds, just over the second allowed. The height must grow in
    // each frame until it meets the target, without passing it.
    Frame(0.11f);
    float height = feed.View->ContentPosition().Y;
    EXPECT_TRUE(height > last || height == feed.TargetY);
    EXPECT_LE(height, feed.TargetY);
    last = height;
  }
  EXPECT_EQ(last, feed.TargetY);
}

TEST_F(MessageFeedTest, FeedWorksAgainAfterClearing) {
  feed.AddLine("A");
  // A removal is still pending when the feed is cleared. If it survived, it could upset the count
  // of 1 and the target of 24 expected for the new line.
  feed.EnqueueRemoval(feed.View->Lines[0]);
  feed.Clear();
  EXPECT_EQ(feed.View->ContentPosition(), Vector2(0, 0));
  feed.AddLine("B");
  Run(2);
  EXPECT_EQ(feed.LineCount, 1);
  EXPECT_EQ(feed.TargetY, 24);
}

}  // namespace
}  // namespace game
