// Components that a server can share, but that the practice server does not.

#include "app/scenes/error_reporter.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/beam_weapon.h"
#include "fx/exchange_road.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/carried_part.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "fx/weapons/muzzle_effects.h"
#include "model/vehicle/model_objects.h"

using namespace game;

// Two guns sit on one vehicle, and only the first has the gauge components. The second is armed
// with gun + 1000 as an id of its own, so it does not take the place of the first. What counts is
// that no error is shown after firing.
TEST_F(ExchangeRoad, ChargingGunFiresNextToAGunWithAnotherTurret) {
  const auto aim = Make<BarrelShotSettings>([](auto& shot) { shot.Range = 200; });
  Arm(vehicle, 6, "BoltTurret",
      {aim, Make<WeaponGaugeValue>(), Make<WeaponGaugeLimit>([](auto& gauge) { gauge.Value = 0.8f; }),
       Make<FitWindowComponent>([](auto& window) { window.End = window.Rate = 1; })});
  Arm(vehicle, 1, "PracticeTurret", {aim}, gun + 1000);
  Fire(3);
  EXPECT_FALSE(ErrorReporter::Shown());
}

// The first half follows the player's own gun: at each shot the seed known to the client must
// equal the frame stamp on the server, and it must change from one shot to the next. The second
// half lets the server fire the gun of another vehicle and checks that the client takes over its
// stamp as the seed.
TEST_F(ExchangeRoad, EachClientDrawsTheFanOfTheShooter) {
  const EntityId other = vehicle + 3;
  test::DriveElsewhere(run, server, other);
  for (EntityId each : {vehicle, other}) {
    Arm(each, 5, "PelletTurret",
        {Make<AimSettings>([](auto& aim) { aim.Range = 80; }), Make<FrameStampComponent>(),
         Make<SpreadPattern>([](auto& spread) { spread.SpreadX = spread.SpreadY = 3, spread.Count = 8; })});
  }
  // A gun has the id of its vehicle plus 100, so this takes the vehicle and looks up the gun.
  auto seed = [](EntityId of) { return Known(of + 100).GetComponentOf<SpreadPattern>().Seed; };

  std::vector<int> seeds;
  const auto answer = server.OnEvent;
  // Wraps the handler instead of replacing it, so the server still answers each event after the
  // check. The wrapper refers to locals of this test, so the old handler must be back before the
  // test ends; that happens ahead of the ASSERT, which can leave early.
  server.OnEvent = [&](EcsEvent& event, const std::vector<EntityPointer>& targets) {
    if (dynamic_cast<BarrelDirectionEvent*>(&event)) {
      seeds.push_back(server.Get(gun).GetComponentOf<FrameStampComponent>().Frame);
      EXPECT_EQ(seeds.back(), seed(vehicle)) << "the server knows the seed before the shot";
    }
    answer(event, targets);
  };
  Fire(1.5f);
  server.OnEvent = answer;
  ASSERT_GE(seeds.size(), 2u);
  EXPECT_NE(seeds[0], seeds[1]);

  // The stamp goes out before the shot, so the client can already know it when the shot arrives.
  server.Change<FrameStampComponent>(server.Get(other + 100), [](auto& stamp) { stamp.Frame = 1234; });
  server.Send(Make<BarrelDirectionEvent>([](auto& shot) { shot.Direction = Vector3::Forward; }),
              {&server.Get(other + 100)});
  run.Run(0.1f);
  EXPECT_EQ(seed(other), 1234);
}

TEST_F(ExchangeRoad, FrostChangesShadersOnlyForItsTimeAndNotOnWrecks) {
  auto shaders = [&] {
    return std::pair(Look(vehicle)->SharedMaterial()->Shader(), Look(gun)->SharedMaterial()->Shader());
  };
  // Taken before the effect starts. After its removal both shaders must equal this pair again, so
  // the effect may leave nothing behind on hull or gun.
  const auto painted = shaders();
  Add<MaterialEffectOn>(vehicle);
  run.Run(1.5f);
  EXPECT_NE(shaders().first, painted.first);
  EXPECT_NE(shaders().second, painted.second);
  Remove<MaterialEffectOn>(vehicle);
  run.Run(1.5f);
  EXPECT_EQ(shaders(), painted);

  // A wreck has a look of its own, so its shader differs from the painted one although no effect
  // is on. Hull and gun must still agree with each other.
  Add<DestroyedComponent>(vehicle);
  EXPECT_EQ(NameOfLook(vehicle).substr(0, 5), "Wreck");
  EXPECT_NE(shaders().first, painted.first);
  EXPECT_EQ(shaders().first, shaders().second) << "hull and turret glow alike";
}

TEST_F(ExchangeRoad, RevealedVehicleHasNoCoverAsAWreck) {
  const EntityId other = vehicle + 3;
  // These references are taken once and read until the end, so both components must stay in place
  // while the vehicle is destroyed and restored.
  const auto &hull = Known(other).GetComponentOf<SingleMaterialOverride>(),
             &turret = Known(other + 100).GetComponentOf<SingleMaterialOverride>();
  Add<RevealedMarker>(other);
  // Without this check, a value of 0 further down could also mean that the override had not been
  // in use at all.
  ASSERT_TRUE(turret.OverrideRenderer && turret.OverrideRenderer->Enabled);
  Add<DestroyedComponent>(other);
  // Looks after each of 60 steps of 0.1 s, six seconds in all, so a cover that shows up only for a
  // while is caught too.
  for (int i = 0; i < 60; ++i) {
    run.Run(0.1f);
    ASSERT_EQ(hull.OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat), 0) << i;
  }
  Remove<DestroyedComponent>(other);  // now it gets a new marker
  run.Run(1);
  EXPECT_EQ(hull.OverrideMaterial->GetFloat(PaintShaderIds::EffectFloat), 1);
  EXPECT_FALSE(ErrorReporter::Shown());
}

TEST_F(ExchangeRoad, FlagLiesWhereItWasDroppedLast) {
  const EntityId flag = 987654;
  auto link = [](EntityId owner) {
    return Make<PartOwnerLink>([&](auto& part) { part.Owner = std::make_shared<ServerEntity>(owner); });
  };
  auto place = [](const Vector3& position) {
    return Make<DropPointComponent>([&](auto& drop) { drop.Position = position; });
  };
  const auto model = Make<CarriedPartModel>([](auto& part) { part.Name = "PracticeFlag"; });
  const auto carrier = std::make_shared<VehicleGroupComponent>(vehicle);
  server.Add(server.Get(vehicle), link(vehicle));
  auto at = [&] { return Known(flag).GetComponentOf<SceneObjectComponent>().GameObject->GetTransform(); };

  // The flag arrives with both a group and a drop point. The group wins: the flag hangs on a
  // parent and does not lie at (5, 0, 7).
  GiveBack(flag, {carrier, link(flag), model, place({5, 0, 7})});
  EXPECT_TRUE(at()->Parent()) << "it arrives with its carrier, and with the place where it lay before";
  // The new drop point and the loss of the group reach the client as two changes, and either order
  // must give the same result. The goal is (9, 0, 1) in the first pass and (9, 0, 0) in the
  // second, so a place left over from the first cannot pass.
  for (bool isMovedFirst : {true, false}) {
    SCOPED_TRACE(isMovedFirst);
    const Vector3 next(9, 0, isMovedFirst);
    auto move = [&] { server.Change<DropPointComponent>(server.Get(flag), [&](auto& drop) { drop.Position = next; }); };
    if (isMovedFirst) move();
    server.Remove<VehicleGroupComponent>(server.Get(flag));
    if (!isMovedFirst) move();
    run.Run(0.2f);
    EXPECT_FALSE(at()->Parent());
    EXPECT_EQ(at()->Position(), next);
    // Picks the flag up again, so the next pass also begins with a carried flag.
    server.Add(server.Get(flag), carrier);
    run.Run(0.2f);
    EXPECT_TRUE(at()->Parent());
  }
}

TEST_F(ExchangeRoad, SightOnlyFadesTheFlamesOfItsOwnGun) {
  const EntityId other = vehicle + 3;
  test::DriveElsewhere(run, server, other);
  const Rigidbody& body = *Known(vehicle).GetComponentOf<RigidbodyComponent>().Rigidbody;
  for (EntityId each : {vehicle, other}) {
    Arm(each, 2, "SprayTurret",
        {Make<ConeAimSettings>([](auto& aim) { aim.Range = 20; }),
         Make<WeaponCharge>([](auto& full) { full.Value = 1; }), Make<StreamChargeRates>(), Make<ConeFanSettings>(),
         Make<SightSettings>()});
  }
  // Puts the other vehicle 14 units ahead of the player and turns it round to face him, within the
  // aim range of 20.
  Place(other, body.Position() + body.Rotation() * Vector3(0, 0, 14), body.Rotation() * Quaternion::Euler(0, 180, 0));
  server.Add(server.Get(other + 100), std::make_shared<TriggerFiringState>());
  auto opacity = [](EntityId of) {
    const auto& flames = Known(of + 100).GetComponentOf<MuzzleParticleSettings>().Particles;
    return flames->Main.StartColor.Color.A;
  };
  run.Run(0.5f);
  // Measured before the sight is used, as the scale for both guns: the player's flames must fall
  // below a fifth of it, while the other's stay within 0.1.
  const float full = opacity(other);
  Press(KeyCode::LeftShift);
  Fire(1);
  EXPECT_LT(opacity(vehicle), 0.2f * full);
  EXPECT_NEAR(opacity(other), full, 0.1f);
  Release(KeyCode::LeftShift);
}

TEST_F(ExchangeRoad, GuideBeamOfABotStartsAtItsMuzzleAndPointsAlongItsGun) {
  const EntityId bot = vehicle + 3;
  Arm(bot, 11, "LauncherTurret", {Make<AimSettings>([](auto& aim) { aim.Range = 200; })});
  server.Add(server.Get(bot + 100), std::make_shared<TriggerFiringState>());
  run.Run(1);
  const IEntity& weapon = Known(bot + 100);
  const Ref<BeamEffect> beam = weapon.GetComponentOf<BeamGroup>().First();
  EXPECT_GT(beam->Alpha, 0);
  const MuzzlePoints& muzzles = weapon.GetComponentOf<MuzzlePoints>();
  // The start is compared with the muzzle from CurrentSeen, the direction with the one from
  // Current. For unit vectors, a dot product above 0.999 means an angle of less than about 2.6
  // degrees.
  EXPECT_LT(Vector3::Distance(beam->StartLines[0]->GetPosition(0), muzzles.CurrentSeen()->Position()), 1.6f);
  EXPECT_GT(Vector3::Dot(weapon.GetComponentOf<BeamGroup>().LastDirection, muzzles.Current()->Forward()), 0.999f);
}

TEST_F(ExchangeRoad, HiddenVehicleReappearsWithoutAnotherFade) {
  Add<FadeRenderQueue>(vehicle);
  Add<FadeRange>(vehicle);
  Add<RendererHiddenMarker>(vehicle);
  // The fade-out begins and ends while the hidden marker is on, so its end must not switch the
  // renderers on. Only removing the marker does that, and it must not leave a VanishingComponent
  // behind.
  Add<FadeOutProgress>(vehicle);
  Remove<FadeOutProgress>(vehicle);
  EXPECT_FALSE(Look(vehicle)->Enabled || Look(gun)->Enabled);
  Remove<RendererHiddenMarker>(vehicle);
  EXPECT_TRUE(Look(vehicle)->Enabled && Look(gun)->Enabled);
  EXPECT_FALSE(Known(vehicle).HasComponentOf<VanishingComponent>());
}
