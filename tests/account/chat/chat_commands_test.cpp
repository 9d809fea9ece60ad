#include "account/chat/chat_commands.h"

#include <gtest/gtest.h>

using namespace game;

TEST(ChatCommands, AreDistinguishedFromMessages) {
  struct {
    const char* Text;
    const ClassInfo* Event;  // null for a message
    const char* Argument = "";
  } cases[] = {
      {"hello", nullptr},
      {"", nullptr},
      {"/", nullptr},
      {"/nobody Marina", nullptr},
      {"/Talk Marina", nullptr},  // commands are case-sensitive
      {"/clear", &ClassOf<ChatClearEvent>()},
      {"/clear all", nullptr},
      {"/talk Marina", &ClassOf<ChatTalkEvent>(), "Marina"},
      {"/talk", nullptr},
      {"/talk Marina Otto", nullptr},
      {"/talk Marina ", nullptr},  // a space at the end adds an empty argument
      {"/talk  Marina", nullptr},  // two spaces add an empty argument
      {"/talk ", &ClassOf<ChatTalkEvent>(), ""},
      {"/invite Otto", &ClassOf<ChatInviteEvent>(), "Otto"},
      {"/i Otto", &ClassOf<ChatInviteEvent>(), "Otto"},
      {"/ignore Otto", &ClassOf<ChatBlockEvent>(), "Otto"},
  };
  for (auto& expected : cases) {
    std::shared_ptr<EcsEvent> event = std::make_shared<EcsEvent>();  // to be replaced or reset in each case
    EXPECT_EQ(ChatCommands::TryRun(expected.Text, event), expected.Event != nullptr) << expected.Text;
    EXPECT_EQ(event ? &ClassOf(*event) : nullptr, expected.Event) << expected.Text;
    if (auto* withText = dynamic_cast<ChatCommandEvent*>(event.get())) {
      EXPECT_EQ(withText->Text, expected.Argument);
    }
  }
}
