/*
 * Tests the arc effect of a weapon: which of its parts run, which way the stream flows and where
 * the points of its line lie. The fixture puts the weapon into the team group of a side, gives it
 * a holder with a prefab built here and keeps the instance that the holder makes. The tests then
 * add and remove the firing state and the current target in different orders and read the arc.
 * Most checks follow such a change directly, without a frame, so the effect has to react to the
 * change itself.
 */
#include "fx/beams/arc_shot.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/battle_progress.h"
#include "fx/beams/beam_weapon_world.h"
#include "fx/beams/effect_companion.h"
#include "fx/effect_world.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

namespace {

class ArcShotTest : public BeamWeaponTest {
 protected:
  // The muzzle is away from the origin, so points have to come out in world space: along the line,
  // Z runs from 60 to 70.
  static constexpr Vector3 Place{80, 0, 60};

  ArcShotTest() : BeamWeaponTest(Place) {
    IEntity& side = world.Engine().CreateEntity("Side");
    side.AddOwnGroup<TeamGroupComponent>();
    side.AddComponentOf<TeamScoreComponent>();
    ownSide = side.Id();
    // The side's entity id is the group key, so a target that joins with the same id is a friend
    // and one with ownSide + 1 belongs to another side.
    weapon.JoinGroup<TeamGroupComponent>(ownSide);
    Ref<ArcShotEffectHolder> holder = GameObject::Create("Part")->AddComponent<ArcShotEffectHolder>();
    // The prefab has to be set before the holder is added to the weapon, because the instance is
    // read right afterwards.
    holder->Prefab = GameObject::Prefab("Arc", &BuildArc);
    weapon.AddComponent(holder);
    arc = holder->Instance;
  }

  static void BuildArc(GameObject& object) {
    Ref<ArcShotEffect> effect = object.AddComponent<ArcShotEffect>();
    for (Ref<ParticleSystem>* side : {&effect->SideA, &effect->SideB}) {
      object.Child("Side", [&](GameObject& end) {
        *side = end.AddComponent<ParticleSystem>();
        end.AddComponent<ParticleSystemRenderer>();
        end.AddComponent<Light>();
        end.AddComponent<EffectCompanion>();
      });
    }
    effect->Lines = {AddLine(object)};
    // For a target 10 m away, a length of 4 gives the texture scale 10 / 4 = 2.5, and a scroll
    // speed of 0.5 gives an offset of -0.5 after one second.
    effect->TextureLengths = {4};
    effect->ScrollSpeeds = {0.5f};
    // Both directions share a material, so the tests tell them apart by the light colour, the
    // direction and the marker.
    effect->ForwardParticleMaterial = effect->ReverseParticleMaterial = Textured();
    effect->ForwardLineMaterial = effect->ReverseLineMaterial = Textured();
    effect->ForwardLightColor = Color::Red;
    effect->ReverseLightColor = Color::Green;
  }

  /// Aims at a vehicle of this side, 10 m ahead.
  void Aim(std::optional<EntityId> side) {
    IEntity& target = world.Engine().CreateEntity("Target");
    if (side) target.JoinGroup<TeamGroupComponent>(*side);
    Ref<Rigidbody> body = GameObject::Create("Body")->AddComponent<Rigidbody>();
    // A kinematic body is not moved by gravity, so the target stays at 10 m while frames run.
    body->IsKinematic = true;
    body->GetTransform()->SetPosition(Place + Vector3(0, 0, 10));
    target.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
    // A target from an earlier call may still be there. Removing it first also makes each new
    // target arrive as an added component.
    weapon.RemoveComponentIfPresent<CurrentTarget>();
    weapon.AddComponentOf<CurrentTarget>([&](CurrentTarget& aim) { aim.Target.emplace().Entity = target.Share(); });
  }

  EntityId ownSide;
  Ref<ArcShotEffect> arc;
};

}  // namespace

TEST_F(ArcShotTest, StreamFlowsToEnemiesAndBackFromFriends) {
  struct Case {
    std::optional<EntityId> Side;
    float Direction;
    Color Light;
  };
  world.Frame();
  weapon.AddComponentOf<TriggerFiringState>();
  // A target without a team group counts as an enemy, like one of another side.
  for (auto& [side, direction, light] :
       {Case{ownSide + 1, 1, Color::Red}, Case{ownSide, -1, Color::Green}, Case{std::nullopt, 1, Color::Red}}) {
    Aim(side);
    EXPECT_TRUE(arc->Lines[0]->Enabled);
    EXPECT_EQ(arc->Direction, direction);
    EXPECT_EQ(arc->End.Lamp->Color, light);
    EXPECT_EQ(weapon.HasComponentOf<ArcForwardMarker>(), direction > 0);
  }
}

TEST_F(ArcShotTest, StreamHasBothEndsIfItsTargetWasThereFirst) {
  // Here the target is set before the trigger is pressed, the reverse of the other tests, and both
  // ends still have to start.
  for (EntityId side : {ownSide, ownSide + 1}) {
    Aim(side);
    weapon.AddComponentOf<TriggerFiringState>();
    EXPECT_TRUE(arc->Start.System->IsPlaying());
    EXPECT_TRUE(arc->End.System->IsPlaying());
    weapon.RemoveComponentOf<TriggerFiringState>();
  }
}

TEST_F(ArcShotTest, StreamRipplesUntilTheTriggerIsReleased) {
  world.Frame();
  weapon.AddComponentOf<TriggerFiringState>();
  Aim(ownSide);
  LineRenderer& line = *arc->Lines[0];
  // 10 m in steps of 0.5 m are 20 segments, which need 21 points.
  ASSERT_EQ(line.PositionCount(), 21);
  for (int i = 0; i < 21; ++i) {
    EXPECT_NEAR(line.GetPosition(i).Z, 60 + 0.5f * static_cast<float>(i), 0.01f);
    EXPECT_LE(std::fabs(line.GetPosition(i).Y), 0.1f);
  }
  EXPECT_FLOAT_EQ(line.SharedMaterial()->MainTextureScale().X, 2.5f);
  world.Run(1);
  EXPECT_NEAR(line.SharedMaterial()->MainTextureOffset().X, -0.5f, 0.02f);
  // The far control point may stray about 1 m from the target, and the middle one must have left
  // the exact centre at 5 m.
  EXPECT_LE(Vector3::Distance(arc->Points[2], Place + Vector3(0, 0, 10)), 1.01f);
  EXPECT_GT(Vector3::Distance(arc->Points[1], Place + Vector3(0, 0, 5)), 0);
  Object::Destroy(Camera::Main()->GetGameObject());  // the camera is destroyed with the map
  world.Run(0.1f);
  EXPECT_EQ(line.GetPosition(0), Place) << "no noise, which is drawn across the view";

  // Without a target the far end and the line stop, but the muzzle end plays until the trigger is
  // released.
  weapon.RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(line.Enabled || arc->End.System->IsPlaying());
  EXPECT_TRUE(arc->Start.System->IsPlaying());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(arc->Start.System->IsPlaying());
}
