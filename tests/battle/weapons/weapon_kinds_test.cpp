/*
 * Checks what a weapon receives when a WeaponKindComponent is added to it: its set of components,
 * its flags, and a ray targeting whose filter fits the kind. Build makes the vehicle and the
 * weapon, and the first test compares each kind with a row of a table. The second one adds the
 * parts of an automatic weapon before or after the kind and expects the same outcome from both
 * orders.
 */
#include "battle/weapons/weapon_kinds.h"

#include "battle/weapons/targeting/target_watch.h"
#include "battle/weapons/weapon_test.h"
#include "framework/scene/entity_behaviour.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

using namespace game;

namespace {

struct WeaponKindsTest : WeaponTest<> {
  // The weapon joins its vehicle's group before it gets the kind, because the targeting that comes
  // with the kind refers to that vehicle. The function in before runs between the two steps, for
  // components that must already be there when the kind arrives.
  IEntity& Build(std::uint8_t kind, const std::function<void(IEntity& weapon)>& before = {}) {
    IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
    vehicle.AddOwnGroup<VehicleGroupComponent>();
    vehicle.AddComponentOf<TargetMarkerComponent>();
    IEntity& weapon = world.Engine().CreateEntity("Weapon");
    weapon.JoinGroup<VehicleGroupComponent>(vehicle);
    if (before) before(weapon);
    Give<WeaponKindComponent>(&weapon, [=](auto& component) { component.Kind = kind; });
    return weapon;
  }
};

/// Returns the letters of the WeaponComponents that the weapon has.
template <class... Markers>
std::string LettersOf(const IEntity& weapon) {
  // The letter moves on for absent components too, so it stands for a place in the list. A weapon
  // with the first, seventh and eighth component gives "AGH".
  std::string letters;
  char letter = 'A';
  ((weapon.HasComponentOf<Markers>() ? letters += letter : letters, ++letter), ...);
  return letters;
}

}  // namespace

TEST_F(WeaponKindsTest, EachKindOfWeaponGetsItsComponents) {
  // Flags holds the first and the second flag as digits. An empty text means that the weapon has
  // no WeaponFlagsComponent at all, which differs from "00", where it has one with both flags off.
  struct Row {
    std::string_view Letters, Flags;
    bool Pierces = false, SeesTargetsOnly = false;
  };
  // Kinds count from 1, so the first row belongs to kind 1 and the eleventh to kind 11.
  const std::vector<Row> rows{{"ABCDEF", ""},
                              {"AGH", "01", true, true},
                              {"AGH", "01", true, true},
                              {"ABDEF", "10"},
                              {"AEFGH", "00", false, true},
                              {"ACDEFIJ", "10", true},
                              {"ACDEFK", ""},
                              {"ABCDEF", "10"},
                              {"ABCEFL", ""},
                              {"ACDEF", "00"},
                              {"ABCEFL", ""}};
  for (std::uint8_t kind = 1; kind <= rows.size(); ++kind) {
    SCOPED_TRACE(static_cast<int>(kind));
    const Row& row = rows[kind - 1];
    IEntity& weapon = Build(kind);
    EXPECT_EQ((LettersOf<WeaponComponentA, WeaponComponentB, WeaponComponentC, WeaponComponentD, WeaponComponentE,
                         WeaponComponentF, WeaponComponentG, WeaponComponentH, WeaponComponentI, WeaponComponentJ,
                         WeaponComponentK, WeaponComponentL>(weapon)),
              row.Letters);
    auto* flags = weapon.TryGetComponentOf<WeaponFlagsComponent>();
    EXPECT_EQ(flags ? std::to_string(flags->FirstFlag) + std::to_string(flags->SecondFlag) : "", row.Flags);
    RayTargeting* targeting = weapon.TryGetComponentOf<RayTargeting>();
    // Kind 4 carries AltRayTargeting instead. It derives from RayTargeting, so the checks below
    // hold for both.
    if (kind == 4) targeting = weapon.TryGetComponentOf<AltRayTargeting>();
    ASSERT_TRUE(targeting);
    // The filter's own entity is the vehicle, not the weapon, and the engine must have the same
    // owner.
    EXPECT_EQ(targeting->Filter->Self->Id(), weapon.GetComponentOf<VehicleGroupComponent>().Key);
    EXPECT_EQ(targeting->Engine.Owner, targeting->Filter->Self);
    EXPECT_EQ(targeting->Filter->StopAtTarget(weapon), !row.Pierces);
    // SeesTargetsOnly leaves out the ghosts, while surfaces stay in both masks.
    EXPECT_EQ(targeting->Filter->LayerMask,
              row.SeesTargetsOnly ? LayerMasks::SurfacesAndTargets : LayerMasks::SurfacesTargetsAndGhosts);
  }
  // A kind outside the table must leave the weapon without targeting and must not fail.
  EXPECT_FALSE(Build(12).HasComponentOf<RayTargeting>()) << "there is no weapon of this kind";
}

TEST_F(WeaponKindsTest, AutomaticWeaponsKeepTheTargetingAndFlagsOfTheirKind) {
  // Gives a weapon what it needs to aim without a player, including a model with a WatcherBody.
  const auto aimByItself = [](IEntity& weapon) {
    weapon.AddComponentOf<AutoTargetingSettings>();
    weapon.AddComponentOf<WatchTiming>();
    weapon.AddComponentOf<SceneObjectComponent>([](auto& model) {
      model.GameObject = GameObject::Create("Guard", [](GameObject& guard) {
        guard.AddComponent<EntityBehaviour>();
        guard.AddComponent<WatcherBody>();
      });
    });
  };
  for (std::uint8_t kind = 1; kind <= 11; ++kind) {
    SCOPED_TRACE(static_cast<int>(kind));
    IEntity& early = Build(kind, aimByItself);
    IEntity& late = Build(kind);
    // This is read before aimByItself touches the weapon, so it tells what the kind alone brings.
    const bool hasFlags = late.HasComponentOf<WeaponFlagsComponent>();
    aimByItself(late);
    for (const IEntity* weapon : {&early, &late}) {
      // Kind 4 must keep its special targeting and the others the usual one, never both, whichever
      // part came first.
      EXPECT_EQ(weapon->HasComponentOf<AltRayTargeting>(), kind == 4);
      EXPECT_EQ(weapon->HasComponentOf<RayTargeting>(), kind != 4);
    }
    const auto flags = [](const IEntity& weapon) { return weapon.GetComponentOf<WeaponFlagsComponent>(); };
    // Kinds 1, 7, 9 and 11 have no flags in the table above, so there is nothing to compare for
    // them.
    if (!hasFlags) continue;
    EXPECT_EQ(flags(early).FirstFlag, flags(late).FirstFlag);
    EXPECT_EQ(flags(early).SecondFlag, flags(late).SecondFlag);
  }
}
