/*
 * Gives a label whole and fractional seconds and reads back its texts: without a minutes text the
 * seconds hold the whole time, with one the time is split.
 */
#include "battle/hud/timers/countdown_label.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "platform/ui/text.h"

using namespace game;

TEST(CountdownLabel, UpdatesOnlyWhenTheWholeSecondChanges) {
  Runtime runtime;
  auto text = [](const char* name) { return GameObject::Create(name)->AddComponent<platform::Text>(); };
  auto label = GameObject::Create("label")->AddComponent<CountdownLabel>();
  label->SecondsText = text("seconds");
  label->SetSeconds(125);
  EXPECT_EQ(label->SecondsText->Content(), "125");

  label->MinutesText = text("minutes");
  const int writes = label->SecondsText->WriteCount();
  // Both values have 61 as their whole second, shown as 1 and 01, so the second call must write
  // nothing.
  label->SetSeconds(61.9f);
  label->SetSeconds(61.2f);
  EXPECT_EQ(label->SecondsText->Content(), "01");
  EXPECT_EQ(label->MinutesText->Content(), "1");
  EXPECT_EQ(label->SecondsText->WriteCount(), writes + 1);
  label->Reset();
  label->SetSeconds(0);
  EXPECT_EQ(label->SecondsText->Content(), "00");
}
