#include "battle/hud/markers/follower_content.h"

#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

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
                              Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {144, 36})->SetPivot({0.5f, 0});
                              HudPrefabs::AddBox(object, "Box");
                              object.AddComponent<EntityBehaviour>();
                              auto content = object.AddComponent<FollowerContent>();
                              content->PlayerName = Ui::Label(object, "Name");
                              content->PlayerName->SetRichText(false);
                              content->PlayerName->SetAlignment(TextAnchor::MiddleCenter);
                              UiArea rest = UiArea().Inset(4, 2);
                              rest.CutTop(22).Place(*content->PlayerName->GetGameObject());
                              rest.CutBottom(3);
                              const UiArea line = rest.CutBottom(6).Inset(4, 0);
                              const Ref<Image> track = Ui::Picture(object, "Track");
                              track->SetColor(UiSurface::Ground);
                              line.Place(*track->GetGameObject());
                              content->Health = Ui::Add<HudLayerFader>(object, "Health", [&](HudLayerFader& bar) {
                                line.Place(*bar.GetGameObject());
                                auto fill = bar.GetGameObject()->AddComponent<Image>();
                                fill->SetType(ImageType::Filled);
                                fill->SetFillMethod(FillMethod::Horizontal);
                                bar.Margin = 0.02f;
                              });
                            })
      ->GetComponent<EntityBehaviour>();
}

namespace {

class FollowerContentSystem : public EntityLookup {
 public:
  using ContentNode = NodeWith<FollowerContent>;
  struct VehicleNode : Node {
    Has<HealthComponent> Health;
    Has<HealthRangeComponent> Range;
  };
  using PlayerNode = NodeWith<NameComponent>;

  FollowerContentSystem() {
    On<&FollowerContentSystem::FillContent>();
    On<&FollowerContentSystem::ShowHealth>();
  }

  void FillContent(ComponentAddedEvent&, ContentNode& content, OfSameVehicle<VehicleNode> vehicle,
                   Joined<PlayerGroupComponent, Optional<PlayerNode>> player) {
    if (player) ShowName(*content.Its, player->Its->Name);
    if (const auto follower = content.Its->GetComponentInParent<ScreenFollower>()) {
      content.Its->PlayerName->SetColor(follower->Color());
      content.Its->Health->GetComponent<Image>()->SetColor(follower->Color());
    }
    content.Its->Health->SetValue(HealthShare(*vehicle));
  }
  void ShowHealth(HealthChangedEvent&, VehicleNode& vehicle, OfSameVehicle<NodeList<ContentNode>> contents) {
    for (ContentNode& content : contents) content.Its->Health->SetValue(HealthShare(vehicle));
  }

 private:
  /// Shows the name, and widens the box for a long one.
  static void ShowName(const FollowerContent& content, const std::string& name) {
    constexpr float margins = 8, mostWidth = 224;
    content.PlayerName->SetContent(name);
    const Ref<RectTransform> box = content.GetComponent<RectTransform>();
    const Vector2 size = box->SizeDelta();
    const float wanted = std::ceil(content.PlayerName->PreferredWidth()) + margins;
    box->SetSizeDelta({Mathf::Clamp(wanted, size.X, mostWidth), size.Y});
  }
  static float HealthShare(const VehicleNode& vehicle) {
    return vehicle.Range->Value > 0 ? vehicle.Health->Value / vehicle.Range->Value : 0;
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, FollowerContentSystem);

}  // namespace
}  // namespace game
