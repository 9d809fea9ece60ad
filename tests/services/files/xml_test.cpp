/*
 * Checks that parsing reports malformed and too deeply nested documents as a FormatError, and that
 * it still reads a valid one.
 */
#include "services/files/xml.h"

#include <gmock/gmock.h>

using namespace game;

TEST(XmlElement, RefusesInvalidAndDeeplyNestedDocuments) {
  std::string deep;
  // So many levels would exhaust the stack of a recursive parser without a limit.
  for (int i = 0; i < 100'000; ++i) deep += "<a>";
  for (int i = 0; i < 100'000; ++i) deep += "</a>";
  const std::pair<std::string, const char*> cases[] = {{"<a>\n <b></a>", "line 2, column"},
                                                       {deep, "200 nested elements"}};
  for (const auto& [text, problem] : cases) {
    EXPECT_THAT([&] { XmlElement::Parse(text); }, testing::ThrowsMessage<FormatError>(testing::HasSubstr(problem)));
  }
  EXPECT_EQ(XmlElement::Parse("<a><b>x</b></a>").TextOf("b"), "x");
}
