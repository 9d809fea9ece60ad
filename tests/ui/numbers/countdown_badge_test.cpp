/*
 * Checks how ValueBadge writes the time left until a given moment, and when it hides. The unit
 * names come from the "countdown" texts set here.
 */
#include "ui/numbers/countdown_badge.h"

#include "services/loop/game_time.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct ValueBadges : MenuViews {};

TEST_F(ValueBadges, ABadgeShowsOnlyTheLargestUnits) {
  auto badge = Make<ValueBadge>([](GameObject& object) {
    object.GetComponent<ValueBadge>()->Text = object.AddComponent<Text>();
    object.GetComponent<ValueBadge>()->Template = "in {time}";
  });
  for (auto [unit, text] : {std::pair("days", "T"), {"hours", "h"}, {"minutes", "m"}, {"seconds", "s"}})
    world.SetText(FormatText("countdown.{0}", unit), text);
  struct Case {
    float Seconds;
    int Parts;
    const char* Text;
  };
  // 90061 is 86400 + 3600 + 60 + 1, one of each unit, so MaxParts alone decides how many appear.
  // 3600 leaves out the minutes but still writes 0s, and no parts leave the template around an
  // empty time.
  for (auto& [seconds, parts, text] : {Case{90061, 2, "in 1T 1h"}, Case{59, 2, "in 59s"}, Case{3600, 2, "in 1h 0s"},
                                       Case{90061, 4, "in 1T 1h 1m 1s"}, Case{90061, 0, "in "}}) {
    badge->MaxParts = parts;
    // The value is a moment on the game clock and not a duration.
    badge->SetValue(GameTime::Now().Seconds + seconds);
    badge->UpdateCountdown();
    EXPECT_EQ(badge->Text->Content(), text);
  }
  badge->SetValue(GameTime::Now().Seconds);
  badge->UpdateCountdown();
  EXPECT_FALSE(badge->GetGameObject()->ActiveSelf());
  badge->ShowWhenExpired = true;
  badge->UpdateCountdown();
  EXPECT_TRUE(badge->GetGameObject()->ActiveSelf());
  // Clearing hides the badge even though ShowWhenExpired is still set.
  badge->Clear();
  badge->UpdateCountdown();
  EXPECT_FALSE(badge->GetGameObject()->ActiveSelf());
}

}  // namespace
}  // namespace game
