/*
 * Checks that a ghost vehicle reports when it no longer overlaps others and can then turn solid. A
 * small listening system collects the exit events, while the layers before and after show which
 * colliders take part in contacts.
 */
#include "battle/vehicle/contacts/zone_exit.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/part_layers.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

// The node asks for the drive input, so exits of vehicles without it are not recorded.
struct ExitSystem : EntityLookup {
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  ExitSystem() { On<&ExitSystem::Count>(); }
  void Count(ZoneExitEvent& event, OwnNode&) { Exits.push_back(event.Value); }
  // The engine creates the system itself, so the test reads the events through a static list and
  // must clear it first.
  static inline std::vector<std::int64_t> Exits;
};

}  // namespace

TEST(ZoneExit, AGhostReportsThatItHasLeftOtherVehicles) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<ExitSystem>(); });
  world.LevelGround();
  BattleVehicle other = world.Add({.Position = {1, 0, 2}});
  EXPECT_EQ(LayersOf(other), (PartLayers{20, 18, 15, 17, true}));
  ExitSystem::Exits.clear();
  BattleVehicle own = world.Add({.IsOwn = true, .IsGhost = true});
  // As a ghost it has its main collider switched off and its named part on layer 24 instead of 18.
  EXPECT_EQ(LayersOf(own), (PartLayers{20, 24, 15, 2, false}));
  world.Run(2);
  EXPECT_TRUE(ExitSystem::Exits.empty()) << "it stands inside another one";
  EXPECT_LT(own.Position().Magnitude(), 0.05f);
  EXPECT_LT((other.Position() - Vector3(1, 0, 2)).Magnitude(), 0.05f);

  other.Body().SetPosition({20, 0, 2});
  world.Run(1);
  EXPECT_EQ(ExitSystem::Exits, std::vector<std::int64_t>{1}) << "once for each revision";
  own.Vehicle->RemoveComponentOf<GhostComponent>();
  EXPECT_EQ(LayersOf(own), (PartLayers{20, 18, 15, 2, true}));
  EXPECT_FALSE(own.Vehicle->HasComponentOf<TriggerBodyComponent>());
  other.Body().SetPosition({2.95f, 0, 0});  // the bounds overlap, but the hulls do not
  Vector3 place = own.Position();
  world.Run(1);
  EXPECT_LT((own.Position() - place).Magnitude(), 0.01f);
}
