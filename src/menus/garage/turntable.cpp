#include "framework/system.h"
#include "menus/garage/rotation.h"
#include "model/vehicle/shown_vehicle.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/input/pointer_events.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

/// On the area of a screen where the player turns the vehicle by dragging or with the mouse wheel.
struct Turntable : Behaviour, IComponent {};

class TurntableSystem : public EntityLookup {
 public:
  static constexpr float DegreesPerNotch = 15, IdleDelay = 10;  // `IdleDelay` is in seconds
  using TurntableNode = NodeWith<Turntable>;

  TurntableSystem() {
    On<&TurntableSystem::MakeTurnable>();
    On<&TurntableSystem::ForwardWheel>();
    On<&TurntableSystem::Turn>();
  }

  void MakeTurnable(ComponentAddedEvent&, TurntableNode& table) {
    table.Entity->AddComponentOf<DragRotateSettings>();
    table.Entity->AddComponentOf<DragSpeedComponent>();
    table.Entity->AddComponentOf<RotateInputScale>([](RotateInputScale& scale) { scale.Factor = DegreesPerNotch; });
    table.Entity->AddComponentOf<RotateTimerSettings>([](RotateTimerSettings& idle) { idle.Delay = IdleDelay; });
  }
  void ForwardWheel(PointerScrollEvent& scroll, TurntableNode& table) {
    RotateInputEvent input;
    input.Amount = scroll.Data->ScrollDelta.Y;
    ScheduleEventOnNode(input, table);
  }
  void Turn(RotateByEvent& event, TurntableNode&, All<NodeWith<VehicleModelRoot>> vehicle) {
    vehicle->Its->GetTransform()->Rotate({0, -event.Amount, 0});  // the side that faces the player follows the pointer
  }
};
INSTALL("MenuSceneInstaller.Install", 500, TurntableSystem);

void BuildTurntable(MenuScene& scene) {
  Ui::Child(scene.Screen(ScreenState::Home), "Turntable", [](GameObject& area) {
    Ui::Place(area, {0.5f, 0.5f}, {0, 0}, {900, 500});
    Ui::OwnEntity(area);
    area.AddComponent<Image>()->SetColor({0, 0, 0, 0});
    area.AddComponent<UiEventForwarder>();
    area.AddComponent<Turntable>();
  });
}
MENU_PART(50, BuildTurntable);  // built early, so that the area is behind the other parts of the screen

}  // namespace
}  // namespace game
