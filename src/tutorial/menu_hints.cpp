#include "account/notices/request_notices.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "platform/ui/layout_element.h"
#include "tutorial/menu_steps.h"
#include "tutorial/tutorial_places.h"
#include "tutorial/tutorial_queries.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

/// Allows a hint while a module is in the first slot of its kind and has enough points for its first upgrade.
class FirstUpgradeCondition : public Behaviour, public ITutorialStepCondition {
 public:
  EntityId Module = 0;  // on the market
  std::uint8_t Kind = 0;
  FIELDS(Behaviour, Module, Kind)
  bool IsSatisfied(std::int64_t) override {
    const auto module = std::dynamic_pointer_cast<UpgradableItemViewModel>(Injected<ItemModelProvider>()->Find(Module));
    return module && module->Level() == 0 && KindMatchQueryEvent::Ask(Module, Kind) &&
           UpgradeThresholdQuery::Ask(Module);
  }
};

/// Adds hints to the menu. Each hint is shown when the player sees its place for the first time, until the next click.
void AddMenuHints(MenuScene& scene) {
  const auto add = [](std::int64_t tutorial, GameObject& place, Vector2 anchor, Vector2 position) {
    const Ref<TutorialStepTrigger> trigger = TutorialPlaces(tutorial).AddStep<HintStep>(place, tutorial + 1, "hint");
    Ui::Place(*trigger->GetGameObject(), anchor, position, {});
    trigger->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    trigger->GetGameObject()->AddComponent<HintPause>();
    return trigger;
  };
  add(40, scene.Screen(ScreenState::BattleModes), {0.5f, 0}, {0, 120});
  add(50, scene.Screen(ScreenState::ItemTabs), {0.5f, 0}, {0, 48});
  add(60, scene.Screen(ScreenState::VehicleOverview), {0, 1}, {252, -480});
  constexpr EntityId launcher = 133;  // on the market; its gun can be tilted
  const Ref<TutorialStepTrigger> tilting = add(80, scene.Screen(ScreenState::VehicleOverview), {0, 1}, {252, -480});
  tilting->GetGameObject()->AddComponent<StepStateCondition>()->ExpectedValue = launcher;
  const Ref<TutorialStepTrigger> upgrade = add(90, scene.Screen(ScreenState::VehicleOverview), {0, 1}, {252, -480});
  const auto condition = upgrade->GetGameObject()->AddComponent<FirstUpgradeCondition>();
  condition->Module = 111;  // the module that the tutorial about modules unlocks
  condition->Kind = 1;      // the weapon's slots
  add(70, *scene.Popups->GetComponentInChildren<NoticeTexts>(true)->RequestTemplate, {0.5f, 1}, {0, 120});
}
MENU_PART(801, AddMenuHints);  // after the requests were built, because one hint is next to a request

}  // namespace
}  // namespace game
