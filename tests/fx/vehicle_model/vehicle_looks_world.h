/*
 * Puts a battle world together for tests of how vehicles look, with a chosen set of systems rather
 * than all of them. The world member is built first, and the constructor then adds the ground, the
 * screen options and a map. Tests add vehicles to that world and read each part's renderer, effect
 * value and paint through the static helpers.
 */
#pragma once

#include <gtest/gtest.h>

#include "framework/system.h"
#include "fx/screen/damage_screen.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "render/materials/paint_shader.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"

namespace test {

using namespace game;

/// Vehicles with all of their visible parts and effects.
class VehicleLooksTest : public testing::Test {
 protected:
  VehicleLooksTest() {
    world.LevelGround();
    world.Options().AddComponentOf<ScreenEffectOptions>();
    IEntity& map = world.Engine().CreateEntity("Map");
    Ref<GameObject> root = GameObject::Create("Map");
    // Both components point to the same root object, so the map's scene object and its root agree.
    map.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = root; });
    map.AddComponentOf<MapRootComponent>([&](auto& component) { component.Root = root; });
  }

  // The entity must already have its PartRendererComponent with a renderer in it, since the result
  // is dereferenced unchecked. Effect and Paint rely on this too.
  static Renderer& Look(IEntity* entity) { return *entity->GetComponentOf<PartRendererComponent>().Renderer; }
  static float Effect(IEntity* entity) { return Look(entity).Material()->GetFloat(PaintShaderIds::EffectFloat); }
  // Searches for the material that carries the paint, whereas Effect simply reads the renderer's
  // main one.
  static Color Paint(IEntity* entity) {
    return VehiclePaintUtil::FindPaintMaterial(Ref<Renderer>(&Look(entity)))->GetColor(PaintShaderIds::PaintColor);
  }

  BattleWorld world{&InstallLooks};

 private:
  static void InstallLooks(IEngineService& engine) {
    InstallChosen(engine, {"ModelBindSystem",       "PartRendererSystem",   "MaterialSwapSystem",
                           "VehicleRendererSystem", "EffectMaterialSystem", "TimedColourFadeSystem",
                           "RendererFadeSystem",    "BurstSwitchSystem",    "PartFadeSystem",
                           "AttachedFadeSystem",    "AnimatorBindSystem",   "ClipFitSystem",
                           "AppearEffectSystem",    "DamageScreenSystem",   "ConditionReverbSystem",
                           "CameraRigSystem",       "SoundPointSystem",     "EntityObjectSystem",
                           "ValueFanOutSystem",     "SideColourSystem",     "GameSceneSetup.RegisterTemplates"});
  }
};

}  // namespace test
