#include <gtest/gtest.h>

#include "app/game_run.h"
#include "app/practice/practice_player.h"
#include "app/practice/self_drive.h"
#include "audio/reverb_blend.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "fx/pose_effects.h"
#include "fx/pose_points.h"
#include "fx/vehicle_model/damage_screen.h"
#include "fx/vehicle_model/model_objects.h"
#include "fx/vehicle_model/part_effect_state.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/transparency_fade.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

struct DrivingNode : Node {
  Has<DriveInputComponent> Own;
  Has<ControlEnabledComponent> Control;
};

struct ResultNode : Node {
  Has<OutcomeRecord> Outcome;
};

std::vector<Ref<Transform>> Cases() {
  auto all = Object::FindObjectsOfType<Transform>();
  std::erase_if(all, [](const Ref<Transform>& place) { return place->Name() != "ShellCase (copy)"; });
  return all;
}

}  // namespace

TEST(EffectsRoad, WhatTheServerSaysOfAVehicleIsSeenAndHeard) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(run.Until(&test::GameRun::IsConnected));
  ASSERT_TRUE(run.Until([] { return IEngine::Select<DrivingNode>().size() == 1; }));
  IEntity& vehicle = *IEngine::NodesOfType<DrivingNode>()[0].Entity;

  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& served = server.Get(vehicle.Id());
  server.Change<HealthComponent>(served, [](auto& health) { health.Value = 200; });
  server.Send(std::make_shared<HealthChangedEvent>(), {&served});
  server.Add(served, std::make_shared<BurstEffectOn>());
  server.Add(served, std::make_shared<HullEffectOn>());
  server.Share(6001, {std::make_shared<EffectPoseComponent>(), std::make_shared<EffectKindComponent>(),
                      std::make_shared<FadeOutProgress>()});  // of which this map knows no look
  run.Run(1);
  EXPECT_FLOAT_EQ(Camera::Main()->GetComponent<DamageScreen>()->Value, 0.8f);
  EXPECT_GE(vehicle.GetComponentOf<ReverbBlend>().Blend(), 1);
  EXPECT_TRUE(vehicle.GetComponentOf<AttachedBurstEffect>().AttachedParticles.at(0)->IsPlaying());
  EXPECT_EQ(vehicle.GetComponentOf<AttachedPrefabFadeEffect>().Fade->Value, 1);

  server.Change<HealthComponent>(served, [](auto& health) { health.Value = 1000; });
  Press(KeyCode::Space);
  EXPECT_TRUE(run.Until([] { return !Cases().empty(); }));
  Release(KeyCode::Space);
  run.Run(3);
  for (const Ref<Transform>& shell : Cases()) EXPECT_GT(shell->Position().Y, -0.5f) << "it lies on the ground";

  machine.Now += 300;  // time is up
  ASSERT_TRUE(run.Until([] { return !IEngine::Select<ResultNode>().empty(); }));
  const Vector3 view = Camera::Main()->GetTransform()->Position();
  const Vector3 place =
      vehicle.GetComponentOf<SceneObjectComponent>().GameObject->GetTransform()->InverseTransformPoint(view);
  const std::vector<PosePoint>& points = Camera::Main()->GetComponent<PosePointList>()->Points;
  EXPECT_TRUE(std::any_of(points.begin(), points.end(), [&](const PosePoint& point) {
    return Vector3::Distance(point.Offset, place) < 0.5f;
  })) << place.ToText();
}
