/*
 * Makes a vehicle's hull and guns light up for a moment when it is hit. The hull's renderer is
 * first taken into a RendererHolder, which an entity needs before a hit can give it a FlashStart.
 * While that component exists, each frame writes the intensity to the materials and remembers them
 * in it. Removing it, for whatever reason, is the one way a flash ends, and EndFlash then darkens
 * the remembered materials.
 */
#include "fx/hits/hit_flash.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/hits/hit_source.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/material.h"
#include "services/loop/game_time.h"

namespace game {

namespace {

/// The vehicle that was hit. The weapon gets the same event, but it has no body.
struct HitNode : Node {
  Has<RigidbodyComponent> Body;
};

class HitFlashSystem : public EntityLookup {
 public:
  struct HullNode : Node {
    Has<HullRendererComponent> Hull;
  };
  struct NewHullNode : HullNode {
    Lacks<RendererHolder> IsNew;
  };
  struct HolderNode : Node {
    Has<RendererHolder> Holder;
  };
  struct FlashingNode : HolderNode {
    Has<FlashStart> Start;
  };
  struct GunNode : Node {  // the vehicle's turret
    Has<MuzzlePoints> IsGun;
    Has<PartRendererComponent> Look;
  };
  HitFlashSystem() {
    On<&HitFlashSystem::TakeHull>();
    On<&HitFlashSystem::ForgetHull>();
    On<&HitFlashSystem::StartFlash>();
    On<&HitFlashSystem::UpdateFlash>();
    On<&HitFlashSystem::ResetColor>();
    On<&HitFlashSystem::EndFlash>();
  }

  void TakeHull(ComponentAddedEvent&, NewHullNode& vehicle) {
    vehicle.Entity->AddComponentOf<RendererHolder>([&](auto& holder) { holder.Renderer = vehicle.Hull->Renderer; });
  }
  void ForgetHull(ComponentRemovedEvent&, HullNode& vehicle) {
    // The flash goes first, while the holder is still there, because FlashingNode needs both
    // components for the cleanup to match.
    vehicle.Entity->RemoveComponentIfPresent<FlashStart>();
    vehicle.Entity->RemoveComponentIfPresent<RendererHolder>();
  }

  // A running flash continues to its end. With hits every 0.1 s, restarting would never let the
  // phase pass 0.1 / 0.5 = 0.2, and the intensity would stay that low.
  void StartFlash(ImpactEvent&, HitNode& node, Self<HolderNode>, AmongTargets<All<NodeList<Node>>> targets) {
    if (!HitSource::IsOther(*node.Entity, targets)) return;
    // Does not restart a running flash. Otherwise, continuous hits would keep it dark.
    if (node.Entity->HasComponentOf<FlashStart>()) return;
    node.Entity->AddComponentOf<FlashStart>([](FlashStart& flash) { flash.StartTime = GameTime::Now().Seconds; });
  }
  void UpdateFlash(FrameEvent&, FlashingNode& node) {
    const float elapsed = GameTime::Now().Seconds - node.Start->StartTime;
    const float phase = elapsed / (HitFlash::Duration * 0.5f);
    // Without a hull renderer the flash is given up early; EndFlash still reaches the materials
    // remembered from earlier frames.
    if (!node.Holder->Renderer) return node.Entity->RemoveComponentOf<FlashStart>();
    std::vector<Ref<Material>> materials{node.Holder->Renderer->Material()};
    // Collected anew in each frame, since the turret or its renderer can change during a flash.
    for (GunNode& gun : GroupNodesOfType<VehicleGroupComponent, GunNode>(*node.Entity)) {
      if (gun.Look->Renderer) materials.push_back(gun.Look->Renderer->Material());
    }
    // The remembered list starts empty, so the first frame also comes through here and stores the
    // materials. Darkening has to come before the assignment, which overwrites the old list, and
    // before the loop below, which lights up those still in use.
    if (materials != node.Start->Materials) {  // resets the old materials, because they can be used again
      Darken(*node.Start);
      node.Start->Materials = materials;
    }
    for (const Ref<Material>& material : materials) {
      if (!material) continue;
      material->SetColor(HitFlash::ColorProperty, HitFlash::FlashColor);
      // Rises to 1 at half the duration and falls back to 0: at 0.75 s the phase is 1.5 and the
      // intensity 0.5.
      material->SetFloat(HitFlash::IntensityProperty, phase <= 1 ? phase : std::max(0.0f, 2 - phase));
    }
    if (elapsed > HitFlash::Duration) node.Entity->RemoveComponentOf<FlashStart>();
  }
  void EndFlash(ComponentRemovedEvent&, FlashingNode& node) { Darken(*node.Start); }
  void ResetColor(AnyOf<When<ComponentAddedEvent, HolderNode>, When<ComponentRemovedEvent, FlashingNode>>,
                  Self<HolderNode> node) {
    // The renderer may be gone by the time the flash is removed.
    if (!node->Holder->Renderer) return;
    node->Holder->Renderer->Material()->SetColor(HitFlash::ColorProperty, HitFlash::FlashColor);
  }

 private:
  static void Darken(const FlashStart& flash) {
    for (const Ref<Material>& material : flash.Materials) {
      if (material) material->SetFloat(HitFlash::IntensityProperty, 0);
    }
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HitFlashSystem);

}  // namespace game
