#include "app/chat_commands.h"

#include <gtest/gtest.h>

using namespace game;

TEST(ChatCommands, TellCommandsFromMessages) {
  struct {
    const char* Text;
    const ClassInfo* Event;  // none: a message
    const char* Argument = "";
  } cases[] = {
      {"hello", nullptr},
      {"", nullptr},
      {"/", nullptr},
      {"/nobody Hornet", nullptr},
      {"/Talk Hornet", nullptr},  // letter case counts
      {"/clear", &ClassOf<ChatClearEvent>()},
      {"/clear all", nullptr},
      {"/talk Hornet", &ClassOf<ChatTalkEvent>(), "Hornet"},
      {"/talk", nullptr},
      {"/talk Hornet Wasp", nullptr},
      {"/talk Hornet ", nullptr},  // a blank at the end is another, empty word,
      {"/talk  Hornet", nullptr},  // and so are two in a row
      {"/talk ", &ClassOf<ChatTalkEvent>(), ""},
      {"/invite Wasp", &ClassOf<ChatInviteEvent>(), "Wasp"},
      {"/i Wasp", &ClassOf<ChatInviteEvent>(), "Wasp"},
      {"/ignore Wasp", &ClassOf<ChatBlockEvent>(), "Wasp"},
  };
  for (auto& expected : cases) {
    std::shared_ptr<EcsEvent> event = std::make_shared<EcsEvent>();  // forgotten in any case
    EXPECT_EQ(ChatCommands::TryRun(expected.Text, event), expected.Event != nullptr) << expected.Text;
    EXPECT_EQ(event ? &ClassOf(*event) : nullptr, expected.Event) << expected.Text;
    if (auto* withText = dynamic_cast<ChatCommandEvent*>(event.get())) EXPECT_EQ(withText->Text, expected.Argument);
  }
}
