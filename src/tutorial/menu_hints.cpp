#include "tutorial/menu_steps.h"
#include "tutorial/tutorial_places.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

/// Each stands beside what it tells of when the player comes there first, and goes with his next click.
void AddMenuHints(MenuScene& scene) {
  const auto add = [&](std::int64_t tutorial, ScreenState screen, Vector2 anchor, Vector2 position) {
    const Ref<TutorialStepTrigger> trigger =
        TutorialPlaces(tutorial).AddStep<HintStep>(scene.Screen(screen), tutorial + 1, "hint");
    Ui::Place(*trigger->GetGameObject(), anchor, position, {});
  };
  add(40, ScreenState::BattleModes, {0.5f, 0}, {0, 120});
  add(50, ScreenState::ItemTabs, {0.5f, 0}, {0, 48});
  add(60, ScreenState::VehicleOverview, {0, 1}, {256, -480});
}
MENU_PART(800, AddMenuHints);

}  // namespace
}  // namespace game
