// Removes and restores a vehicle, its gun and the map, each while the others stay.

#include "fx/exchange_road.h"

#include <gtest/gtest.h>

#include "battle/hud/markers/target_markers.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/beams/beam_effect.h"
#include "fx/beams/targeting_display.h"
#include "fx/particles/particle_groups.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/part_effects.h"
#include "model/vehicle/model_parts.h"
#include "net/movement/movement_packet.h"
#include "practice/practice_player.h"
#include "render/materials/paint_shader.h"

using namespace game;

// The second round matters most: the gun was hidden at the end of the first, so it passes only if
// removing the destroyed state also makes the renderer visible again and resets the burning.
TEST_F(ExchangeRoad, VehicleBurnsEachTimeItIsDestroyed) {
  for (int death = 1; death <= 2; ++death) {
    SCOPED_TRACE(death);
    Add<DestroyedComponent>(vehicle);
    EXPECT_TRUE(Look(gun)->Enabled);
    // Only the first 11 characters, the length of "TurretWreck", are compared, so the material's
    // name may have any ending.
    EXPECT_EQ(NameOfLook(gun).substr(0, 11), "TurretWreck");
    EXPECT_EQ(Effect(gun), 1);
    run.Run(5.5f);
    EXPECT_FALSE(Look(gun)->Enabled);
    Remove<DestroyedComponent>(vehicle);
  }
}

// A late player receives a vehicle that is already destroyed. This is imitated by putting the
// destroyed component into the list before the vehicle is shared again, so the client never sees
// it arrive separately.
TEST_F(ExchangeRoad, WreckLooksBurntToLatePlayersAndRegainsItsColours) {
  const EntityId other = vehicle + 5;
  const auto hullColours = Colours(other), turretColours = Colours(other + 100);
  // The component comes once before and once after the vehicle's other components, because the
  // result must not depend on their order.
  for (bool isNamedFirst : {true, false}) {
    SCOPED_TRACE(isNamedFirst);
    // The gun leaves before its vehicle and returns after it, so it has to find out on arrival
    // that its vehicle is a wreck.
    const Components weapon = Take(other + 100);
    Components parts = Take(other);
    parts.insert(isNamedFirst ? parts.begin() : parts.end(), std::make_shared<DestroyedComponent>());
    GiveBack(other, parts);
    GiveBack(other + 100, weapon);
    EXPECT_EQ(NameOfLook(other).substr(0, 5), "Wreck");
    EXPECT_EQ(NameOfLook(other + 100).substr(0, 11), "TurretWreck");
    const Ref<GameObject> fire = GameObject::Find("WreckFire (copy)");
    EXPECT_TRUE(fire && fire->GetComponent<ParticleSystem>()->ParticleCount() > 0);
    Remove<DestroyedComponent>(other);
    // The colours were recorded before the first exchange, so this also shows that nothing of the
    // wreck's look was saved as the original.
    EXPECT_EQ(Colours(other), hullColours);
    EXPECT_EQ(Colours(other + 100), turretColours);
  }
}

// Here the vehicle stays and only guns come and go. A new gun must take over the state its vehicle
// already has, first as a wreck and then as a ghost.
TEST_F(ExchangeRoad, ReplacedGunLooksLikeItsVehicle) {
  const EntityId other = vehicle + 5;
  const auto colours = Colours(other + 100);
  Add<DestroyedComponent>(other);
  GiveBack(other + 100, Take(other + 100));
  EXPECT_EQ(NameOfLook(other + 100).substr(0, 11), "TurretWreck");
  EXPECT_TRUE(EntityLookup::GetEntityById(other + 100).GetComponentOf<ParticleGroup>().Particles.at(0)->IsPlaying());
  // A second gun made of the same components joins the same vehicle and leaves again, which must
  // not reset the look of the first.
  GiveBack(other + 1100, server.Get(other + 100).Components());
  Take(other + 1100);
  EXPECT_EQ(NameOfLook(other + 100).substr(0, 11), "TurretWreck") << "the other gun still shows it";
  Add<GhostComponent>(other);
  Remove<GhostComponent>(other);
  EXPECT_EQ(NameOfLook(other + 100).substr(0, 11), "TurretWreck");
  // This addition runs no game time, unlike `Add`, so the ghost state is still fresh when the
  // destroyed state is removed in the next line. The gun must regain its colours and be half
  // visible as well.
  server.Add(server.Get(other), std::make_shared<GhostComponent>());
  Remove<DestroyedComponent>(other);
  EXPECT_EQ(Colours(other + 100), colours);
  EXPECT_EQ(std::pair(Effect(other), Effect(other + 100)), std::pair(0.5f, 0.5f));
  GiveBack(other + 100, Take(other + 100));
  EXPECT_EQ(std::pair(Effect(other), Effect(other + 100)), std::pair(0.5f, 0.5f));
  Remove<GhostComponent>(other);
  // Together with the 0.2 seconds inside `Remove` this gives the fade 0.8 seconds to return from
  // 0.5 to 1.
  run.Run(0.6f);
  EXPECT_EQ(std::pair(Effect(other), Effect(other + 100)), std::pair(1.0f, 1.0f));
}

// The reverse case: the gun stays while its vehicle is exchanged. Effects set on the new vehicle
// must still reach the old gun.
TEST_F(ExchangeRoad, GunKeepsItsEffectsOnANewVehicle) {
  GiveBack(vehicle, Take(vehicle));
  Add<TurretEffectOn>(vehicle);
  run.Run(1);
  EXPECT_EQ(EntityLookup::GetEntityById(gun).GetComponentOf<MaterialFadeEffect>().Fade->Value, 1);
  Add<DestroyedComponent>(vehicle);
  EXPECT_EQ(NameOfLook(gun).substr(0, 11), "TurretWreck");
}

TEST_F(ExchangeRoad, EffectThatEndsBeforeItsVehicleAppearsDoesNotPlay) {
  const EntityId other = vehicle + 5;
  const Components weapon = Take(other + 100);
  Components parts = Take(other);
  parts.insert(parts.end(), {std::make_shared<HullEffectOn>(), std::make_shared<TurretEffectOn>(),
                             std::make_shared<BurstEffectOn>()});
  // Shared directly rather than with `GiveBack`, whose 0.5 seconds for each entity would leave the
  // effects on for longer than the 0.45 seconds wanted here.
  server.Share(other, parts);
  server.Share(other + 100, weapon);
  run.Run(0.45f);
  server.Remove<HullEffectOn>(server.Get(other));
  server.Remove<TurretEffectOn>(server.Get(other));
  server.Remove<BurstEffectOn>(server.Get(other));
  run.Run(2);
  const IEntity& hull = EntityLookup::GetEntityById(other);
  // Makes sure that the vehicle has appeared by now; otherwise the zeros below would prove
  // nothing.
  ASSERT_TRUE(hull.HasComponentOf<PartsShownMarker>());
  EXPECT_EQ(hull.GetComponentOf<AttachedPrefabFadeEffect>().Fade->Value, 0);
  EXPECT_EQ(EntityLookup::GetEntityById(other + 100).GetComponentOf<MaterialFadeEffect>().Fade->Value, 0);
  const auto& burst = hull.GetComponentOf<AttachedBurstEffect>();
  EXPECT_EQ(burst.PaintMaterial->GetColor(PaintShaderIds::ExtraColor), burst.SavedExtraColor);
}

// Both effects end around the time of destruction, one just before it and one while the wreck is
// shown. The materials that return afterwards must not keep the values they had when they were
// replaced.
TEST_F(ExchangeRoad, ReturningVehicleHasNoOldEffects) {
  const EntityId other = vehicle;
  // Looks the material up at each call, because destruction replaces it in between.
  auto value = [&](PropertyId property) { return Look(other)->SharedMaterial()->GetFloat(property); };
  auto heat = std::make_shared<FanOutInput>();
  heat->Value = 0.8f;
  server.Add(server.Get(other), heat);
  Add<MaterialEffectOn>(other);
  run.Run(0.5f);
  EXPECT_NEAR(value(PaintShaderIds::FadeProgress), 0.8f, 0.1f);
  EXPECT_GT(value(CurveMaterialBase::FirstValueId), 0.3f);
  // No game time passes before the destroyed component is added, so the effect has no time to fade
  // out first.
  server.Remove<MaterialEffectOn>(server.Get(other));
  Add<DestroyedComponent>(other);
  Remove<FanOutInput>(other);
  Remove<DestroyedComponent>(other);
  EXPECT_EQ(value(PaintShaderIds::FadeProgress), 0);
  EXPECT_EQ(value(CurveMaterialBase::FirstValueId), 0);
}

TEST_F(ExchangeRoad, VehicleThatFreezesWhileBecomingSolidEndsSolid) {
  const EntityId other = vehicle + 5;
  Add<GhostComponent>(other);
  Remove<GhostComponent>(other);
  // Confirms that the fade is still under way after 0.2 seconds, so the next effect really
  // interrupts it.
  EXPECT_LT(Effect(other), 1);
  Add<MaterialEffectOn>(other);
  run.Run(1);
  EXPECT_EQ(std::pair(Effect(other), Effect(other + 100)), std::pair(1.0f, 1.0f));
}

// The second gun shares the first one's components and so belongs to the same vehicle. Fading out
// and back must work with both present.
TEST_F(ExchangeRoad, VehicleWithTwoGunsVanishesAndReappears) {
  server.Share(gun + 1000, server.Get(gun).Components());
  run.Run(0.5f);
  // The queue is recorded before the fade, as the material has to return to exactly this value.
  // `FadeRenderQueue` and `FadeRange` stay on the vehicle; removing the progress alone must bring
  // it back.
  const int queue = Look(gun)->SharedMaterial()->RenderQueue();
  Add<FadeRenderQueue>(vehicle);
  Add<FadeRange>(vehicle);
  Add<FadeOutProgress>(vehicle);
  EXPECT_EQ(Look(gun)->SharedMaterial()->RenderQueue(), 3000);
  Remove<FadeOutProgress>(vehicle);
  EXPECT_EQ(Look(gun)->SharedMaterial()->RenderQueue(), queue);
}

TEST_F(ExchangeRoad, InvalidPartsAreOnlyLogged) {
  const EntityId other = vehicle + 5;
  // Pointers to members choose which part name is replaced in each round.
  for (auto part : {&VehiclePartsComponent::Hull, &VehiclePartsComponent::TurretView}) {
    Components all = Take(other);
    for (auto& component : all) {
      if (auto* parts = dynamic_cast<VehiclePartsComponent*>(component.get())) {
        // The name is changed in a copy, which then takes the original's place in the list, so the
        // original component stays as it was.
        auto wrong = std::make_shared<VehiclePartsComponent>(*parts);
        (*wrong).*part = part == &VehiclePartsComponent::Hull ? "PracticeTurret" : "PracticeFlag";
        component = wrong;
      }
    }
    GiveBack(other, all);
    Add<DestroyedComponent>(other);
    // The gun itself was never unshared, yet without valid parts it must have no renderer, and
    // destroying the vehicle must cope with that.
    EXPECT_FALSE(EntityLookup::GetEntityById(other + 100).HasComponentOf<PartRendererComponent>());
    Remove<DestroyedComponent>(other);
  }
}

// Markers and the beam must work again after the map has been taken away and given back while the
// vehicles stay.
TEST_F(ExchangeRoad, TargetMarkersAppearOnEachMap) {
  const EntityId other = vehicle + 5, map = vehicle - 199;
  test::DriveElsewhere(run, server, other);
  Add<BeamSightSettings>(gun);
  // Sends the target's position anew at each attempt, 15 units ahead of the vehicle's current
  // place and 1.7 above it, so the target stays in view even if the vehicle moves. Exactly one
  // pool may exist, so a pool left from the previous map makes this fail.
  auto isMarked = [&] {
    return run.Until(
        [&] {
          const Rigidbody& body = *EntityLookup::GetEntityById(vehicle).GetComponentOf<RigidbodyComponent>().Rigidbody;
          auto movement = std::make_shared<MovementReceivedEvent>();
          MovementState state;
          state.Position = body.Position() + body.Rotation() * Vector3(0, 1.7f, 15);
          state.Orientation = body.Rotation();
          movement->Packet.State = state;
          server.Send(movement, {&server.Get(other)});
          const auto pools = IEngine::NodesOfType<NodeWith<TargetMarkerPool>>();
          return pools.size() == 1 && !pools[0].Its->Views.empty() &&
                 pools[0].Its->Views[0]->State == TargetMarkerState::Primary;
        },
        300);
  };
  // Fetched anew at each use, so that the last check sees the beam that exists after the map's
  // return.
  auto beam = [&] { return EntityLookup::GetEntityById(gun).GetComponentOf<BeamSightComponent>().Beams.at(0); };
  EXPECT_TRUE(isMarked());
  EXPECT_TRUE(beam()->IsActiveAndEnabled());
  const Components all = Take(map);
  run.Run(1);
  GiveBack(map, all);
  run.Run(3);
  EXPECT_TRUE(isMarked());
  EXPECT_TRUE(beam()->IsActiveAndEnabled());
}
