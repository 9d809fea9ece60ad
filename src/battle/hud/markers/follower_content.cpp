#include "battle/hud/markers/follower_content.h"

#include "battle/hud/hud_nodes.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/player.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"

namespace game {

void HudLayerFader::Awake() {
  group = GetComponent<CanvasGroup>();
  wakeAlpha = group->Alpha;
}

void HudLayerFader::SetValue(float value) {
  if (isRunning) {
    pendingValue = value;
  } else {
    SetFill(value);
  }
}

void HudLayerFader::SendToBack() {
  group->Alpha = 0;
  GetTransform()->SetAsFirstSibling();
}

void HudLayerFader::BringToFront() {
  group->Alpha = wakeAlpha;
  GetTransform()->SetAsLastSibling();
}

void HudLayerFader::StartTimed(float seconds) {
  pendingValue = Value();
  duration = seconds;
  isRunning = true;
  progress = 0;
}

void HudLayerFader::Update() {
  ClampedFillBar::Update();
  if (!isRunning) return;
  progress = duration > 0 ? progress + Clock->DeltaTime() / duration : 1;
  isRunning = progress < 1;
  SetFill(isRunning ? progress : pendingValue);
}

Ref<EntityBehaviour> FollowerContentPrefab() {
  return GameObject::Prefab("FollowerContent",
                            [](GameObject& object) {
                              Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {120, 30});
                              object.AddComponent<EntityBehaviour>();
                              auto content = object.AddComponent<FollowerContent>();
                              content->PlayerName = Ui::Label(object, "Name");
                              content->PlayerName->SetRichText(false);
                              content->Health = Ui::Add<HudLayerFader>(object, "Health", [](HudLayerFader& bar) {
                                Ui::Place(*bar.GetGameObject(), {0.5f, 0}, {0, 0}, {120, 6});
                                bar.GetGameObject()->AddComponent<Image>()->SetType(ImageType::Filled);
                                bar.Margin = 0.02f;
                              });
                            })
      ->GetComponent<EntityBehaviour>();
}

namespace {

class FollowerContentSystem : public EntityLookup {
 public:
  using ContentNode = HudNodes::Marked<FollowerContent>;
  struct VehicleNode : Node {
    Has<HealthComponent> Health;
    Has<HealthRangeComponent> Range;
  };
  using PlayerNode = HudNodes::Marked<NameComponent>;

  FollowerContentSystem() {
    On<&FollowerContentSystem::FillContent>();
    On<&FollowerContentSystem::ShowHealth>();
  }

  void FillContent(ComponentAddedEvent&, ContentNode& content, OfSameVehicle<VehicleNode> vehicle,
                   Joined<PlayerGroupComponent, Optional<PlayerNode>> player) {
    if (player) content.Mark->PlayerName->SetContent(player->Mark->Name);
    content.Mark->Health->SetValue(HealthShare(*vehicle));
  }
  void ShowHealth(HealthChangedEvent&, VehicleNode& vehicle, OfSameVehicle<NodeList<ContentNode>> contents) {
    for (ContentNode& content : contents) content.Mark->Health->SetValue(HealthShare(vehicle));
  }

 private:
  static float HealthShare(const VehicleNode& vehicle) {
    return vehicle.Range->Value > 0 ? vehicle.Health->Value / vehicle.Range->Value : 0;
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, FollowerContentSystem);

}  // namespace
}  // namespace game
