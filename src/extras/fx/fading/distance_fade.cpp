/*
 * Fades effects in and out by their distance from the camera. An entity with the settings and a
 * scene object first gets its material, position and target alpha, which turns it into a faded
 * node. From then on, one frame handler computes the target from the distance, and another moves
 * the material's alpha towards it at a limited speed. TargetAlphaComponent is the link between the
 * two.
 */
#include "extras/fx/fading/distance_fade.h"

#include "battle/camera/camera_component.h"
#include "framework/system.h"
#include "fx/fading/effect_material.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(DistanceFadeSettings);

namespace {

struct EffectPositionComponent : PlainComponent {
  Vector3 Position;
};
struct TargetAlphaComponent : PlainComponent {
  float TargetAlpha = 0;
};

class DistanceFadeSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<DistanceFadeSettings> Settings;
    Has<SceneObjectComponent> Scene;
    // Adding the target alpha ends the match, so an entity is set up once.
    Lacks<TargetAlphaComponent> IsNew;
  };
  struct FadedNode : Node {
    Has<EffectPositionComponent> Place;
    Has<TargetAlphaComponent> Target;
    Has<EffectMaterialComponent> Look;
  };
  struct SettingsNode : Node {
    Has<DistanceFadeSettings> Settings;
  };
  struct ViewerNode : Node {
    Has<CameraComponent> Camera;
  };

  DistanceFadeSystem() {
    On<&DistanceFadeSystem::AttachMaterial>();
    On<&DistanceFadeSystem::ResetTargetAlpha>();
    On<&DistanceFadeSystem::TargetAlphaByDistance>();
    On<&DistanceFadeSystem::MoveAlphaTowardTarget>();
  }

  void AttachMaterial(ComponentAddedEvent&, NewNode& node) {
    EffectMaterialComponent::Attach(*node.Entity, node.Scene->GameObject);
    node.Entity->AddComponentOf<EffectPositionComponent>(
        [&](auto& component) { component.Position = node.Scene->GameObject->GetTransform()->Position(); });
    node.Entity->AddComponentOf<TargetAlphaComponent>();
  }
  void ResetTargetAlpha(ComponentRemovedEvent&, ViewerNode&, All<NodeList<FadedNode>> nodes) {
    // Without a camera there is no distance to measure. Only the target is set, so the effects
    // fade out gradually instead of vanishing.
    for (FadedNode& node : nodes) node.Target->TargetAlpha = 0;
  }
  void TargetAlphaByDistance(FrameEvent&, FadedNode& node, Self<SettingsNode> settings, All<ViewerNode> viewer) {
    const DistanceFadeSettings& fade = *settings->Settings;
    const float distance = Vector3::Distance(viewer->Camera->Camera->GetTransform()->Position(), node.Place->Position);
    // Full alpha up to NearDistance, none from FarDistance on. With 10 and 30, a distance of 15
    // gives 1 - 5 / 20 = 0.75. The two distances must differ, as their difference is the divisor.
    node.Target->TargetAlpha =
        Mathf::Clamp01(1 - (distance - fade.NearDistance) / (fade.FarDistance - fade.NearDistance));
  }
  void MoveAlphaTowardTarget(FrameEvent& event, FadedNode& node, Self<SettingsNode> settings) {
    const float alpha = MaterialAlphaUtil::GetAlpha(node.Look->Material), target = node.Target->TargetAlpha;
    const float step = settings->Settings->FadeSpeed * event.DeltaTime;
    // Never overshoots. From 0.5 with step 0.1, target 0.2 gives 0.4 and target 0.8 gives 0.6,
    // while target 0.45 is within reach and is met exactly through the min.
    MaterialAlphaUtil::SetAlpha(node.Look->Material,
                                alpha - step > target ? alpha - step : std::min(alpha + step, target));
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, DistanceFadeSystem);

}  // namespace game
