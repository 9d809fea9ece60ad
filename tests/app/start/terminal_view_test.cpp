/*
 * Checks that control characters are replaced by question marks before a text is shown in a
 * terminal, while line breaks, tabs and other characters stay.
 */
#include "app/start/terminal_view.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(TerminalView, ControlCharactersAreReplaced) {
  // One question mark stands for a whole character: the two bytes C2 9B give one. The literal is
  // split after them, because the 2 would otherwise be read as part of the hex number.
  for (const auto& [text, shown] :
       std::initializer_list<std::pair<std::string_view, std::string_view>>{{"a\n\tb", "a\n\tb"},
                                                                            {"\x1B]0;title\x07", "?]0;title?"},
                                                                            {"code: \x1B[2J", "code: ?[2J"},
                                                                            {"\x7F\r", "??"},
                                                                            {"\xC2\x9B"
                                                                             "2J \xC2\xA0ä€",
                                                                             "?2J \xC2\xA0ä€"},
                                                                            {"\xC2", "\xC2"}}) {
    EXPECT_EQ(TerminalView::Harmless(text), shown);
  }
}

}  // namespace
}  // namespace game
