#include "account/chat/chat_commands.h"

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
      {"/nobody Marina", nullptr},
      {"/Talk Marina", nullptr},  // letter case counts
      {"/clear", &ClassOf<ChatClearEvent>()},
      {"/clear all", nullptr},
      {"/talk Marina", &ClassOf<ChatTalkEvent>(), "Marina"},
      {"/talk", nullptr},
      {"/talk Marina Otto", nullptr},
      {"/talk Marina ", nullptr},  // a blank at the end is another, empty word,
      {"/talk  Marina", nullptr},  // and so are two in a row
      {"/talk ", &ClassOf<ChatTalkEvent>(), ""},
      {"/invite Otto", &ClassOf<ChatInviteEvent>(), "Otto"},
      {"/i Otto", &ClassOf<ChatInviteEvent>(), "Otto"},
      {"/ignore Otto", &ClassOf<ChatBlockEvent>(), "Otto"},
  };
  for (auto& expected : cases) {
    std::shared_ptr<EcsEvent> event = std::make_shared<EcsEvent>();  // forgotten in any case
    EXPECT_EQ(ChatCommands::TryRun(expected.Text, event), expected.Event != nullptr) << expected.Text;
    EXPECT_EQ(event ? &ClassOf(*event) : nullptr, expected.Event) << expected.Text;
    if (auto* withText = dynamic_cast<ChatCommandEvent*>(event.get())) {
      EXPECT_EQ(withText->Text, expected.Argument);
    }
  }
}
