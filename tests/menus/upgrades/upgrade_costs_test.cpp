/*
 * Builds buy buttons with a coin view or a gem view, feeds them price and balance figures, and
 * compares the resulting text and clickability. A second part checks when the highlight appears.
 */
#include "menus/upgrades/upgrade_costs.h"

#include "menus/upgrades/module_world.h"
#include "ui/input/entity_event_trigger.h"

using namespace game;
using namespace test;
namespace {

class UpgradeCosts : public ModuleTest {};

TEST_F(UpgradeCosts, AButtonShowsWhetherItsPriceCanBePaid) {
  // The view type cannot be deduced from the argument, which is why the calls below name it
  // through operator().
  auto line = [&]<class View>(const UpgradeRequirement& requirement) {
    const auto button = Make([](GameObject& object) {
      return ShowCostOn<View>(*EntityEvents::AddButton<UpgradeScreenUnlockEvent>(object, "Buy"), "upgradeBuy");
    });
    const auto view = button->template GetComponent<View>();
    view->SetRequirement(requirement);
    // A hidden button is reported before its text is read, since its text does not matter.
    if (!button->ActiveSelf()) return std::string("hidden");
    return FormatText("{0}|{1}", view->MainText->Content(), button->template GetComponent<Button>()->Interactable());
  };
  struct Case {
    UpgradeRequirement Requirement;
    const char *Primary, *Secondary;
  };
  for (const Case& c : {Case{{-1, 3, 3, 1, 1, 9, 9}, "hidden", "hidden"},
                        {{6, 3, 0, 0, 0, 9, 9}, "Fully upgraded|True", "hidden"},
                        {{1, 2, 3, 1, 1, 9, 9}, "Not enough points|False", "Not enough points|True"},
                        {{1, 3, 3, 500, 50, 499, 50},
                         "Upgrade for <color=#FF5A4D>500</color> coins|True",
                         "Upgrade for 50 gems|True"}}) {
    EXPECT_EQ(line.operator()<RequirementView>(c.Requirement), c.Primary);
    EXPECT_EQ(line.operator()<RequirementViewCompact>(c.Requirement), c.Secondary);
  }

  const auto view = Make([](GameObject& object) {
                      return ShowCostOn<RequirementView>(
                          *EntityEvents::AddButton<UpgradeScreenUnlockEvent>(object, "Buy"), "upgradeBuy");
                    })->GetComponent<RequirementView>();
  // Both passes use the same view, so the highlight must also go off again, even though a coin is
  // still missing.
  for (const auto& [steps, isMissing] : {std::pair(3, true), {0, false}}) {
    view->SetRequirement({1, 3, steps, 500, 50, 499, 50});
    EXPECT_EQ(IsActive(view->HighlightRoot->GetComponent<RequirementHighlight>()->First), isMissing);
  }
}

}  // namespace
