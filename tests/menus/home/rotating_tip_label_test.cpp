/*
 * Checks when a rotating tip gives way to the next: after its configured interval, or on being
 * hidden once it has been seen for long enough.
 */
#include "menus/home/rotating_tip_label.h"

#include "menus/navigation/navigation_world.h"
#include "platform/core/testing.h"

namespace game {
namespace {

class RotatingTips : public testing::Test, protected NavigationWorld {};

struct TipsNode : HandMadeNode {
  void ReadField(std::string_view, const FieldKind&, void* field) override {
    *static_cast<std::vector<std::string>*>(field) = {"\nA\n\n", "B"};
  }
};

TEST_F(RotatingTips, TipChangesAtIntervalAndWhenHiddenAfterTwoSeconds) {
  auto tips = std::make_shared<TipsNode>();
  tips->Texts.Add("seconds", "5");
  Config().Documents.Add("tips", std::make_shared<HandMadeNode>());
  Config().Documents.At("tips")->Nodes.Add("tips", tips);
  // One number is drawn for each tip: 0.1 gives the first of the two, 0.9 the second.
  Random::Script({0.1f, 0.9f, 0.1f});
  auto label = Make<RotatingTipLabel>([](auto&, GameObject& object) { object.AddComponent<Text>(); });
  auto afterShowing = [&](float seconds) {
    Pass(seconds);
    label->GetGameObject()->SetActive(false);
    label->GetGameObject()->SetActive(true);
    return TextOf("Widget");
  };
  EXPECT_EQ(afterShowing(1.5f), "\nA");
  EXPECT_EQ(afterShowing(2.5f), "B");
  // The change comes at 5 seconds; hiding after another 0.5 must not cause a second one.
  EXPECT_EQ(afterShowing(5.5f), "\nA");
}

}  // namespace
}  // namespace game
