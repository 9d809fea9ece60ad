#include "battle/weapons/weapon_kinds.h"

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/weapon_test.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

using namespace game;

namespace {

struct WeaponBuildersTest : WeaponTest<MuzzleIndexEvent> {
  IEntity& Build(std::uint8_t kind) {
    IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
    vehicle.AddOwnGroup<VehicleGroupComponent>();
    vehicle.AddComponentOf<TargetMarkerComponent>();
    IEntity& weapon = world.Engine().CreateEntity("Weapon");
    weapon.JoinGroup<VehicleGroupComponent>(vehicle);
    Give<WeaponKindComponent>(&weapon, [=](auto& component) { component.Kind = kind; });
    return weapon;
  }
};

/// Which of A to L it has.
template <class... Markers>
std::string LettersOf(const IEntity& weapon) {
  std::string letters;
  char letter = 'A';
  ((weapon.HasComponentOf<Markers>() ? letters += letter : letters, ++letter), ...);
  return letters;
}

}  // namespace

TEST_F(WeaponBuildersTest, EachKindHasItsParts) {
  struct Row {
    std::string_view Letters, Flags;
    bool Pierces = false, SeesTargetsOnly = false;
  };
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
    if (kind == 4) targeting = weapon.TryGetComponentOf<AltRayTargeting>();
    ASSERT_TRUE(targeting);
    EXPECT_EQ(targeting->Filter->Self->Id(), weapon.GetComponentOf<VehicleGroupComponent>().Key);
    EXPECT_EQ(targeting->Engine.Owner, targeting->Filter->Self);
    EXPECT_EQ(targeting->Filter->StopAtTarget(weapon), !row.Pierces);
    EXPECT_EQ(targeting->Filter->LayerMask, GameLayerMasks[row.SeesTargetsOnly ? 7 : 9]);
  }
  EXPECT_FALSE(Build(12).HasComponentOf<RayTargeting>()) << "nobody knows such a weapon";
}

TEST_F(WeaponBuildersTest, BarrelsFireInTurn) {
  test::BattleVehicle tank = world.Add({});
  auto& muzzles = tank.Weapon->GetComponentOf<MuzzlePoints>();
  for (float x : {-0.5f, 0.7f}) {
    Ref<GameObject> muzzle = tank.Turret()->Child("Muzzle");
    muzzle->GetTransform()->SetLocalPosition({x, 0.1f, 2});
    muzzles.Points.push_back(muzzle->GetTransform());
  }
  Send<MuzzleAdvanceEvent>(tank.Weapon);
  Send<MuzzleAdvanceEvent>(tank.Weapon);
  Send<MuzzleAdvanceEvent>(tank.Weapon);
  std::vector<int> indices;
  for (const MuzzleIndexEvent& event : Heard<MuzzleIndexEvent>::Events) indices.push_back(event.Index);
  EXPECT_EQ(indices, (std::vector{1, 2, 0}));

  for (auto [sent, index] : {std::pair{7, 1}, {-1, 2}, {std::numeric_limits<int>::min(), 1}}) {
    MuzzleIndexEvent event;
    event.Index = sent;
    Send(tank.Weapon, event);
    EXPECT_EQ(muzzles.CurrentIndex, index) << sent;
  }

  Transform& barrel = *tank.Turret()->GetTransform();
  barrel.SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
  const BarrelPose pose(muzzles, tank.Weapon->GetComponentOf<SceneObjectComponent>());
  EXPECT_EQ(pose.MuzzlePosition(), Vector3(12, 0.1f, 0.5f));
  EXPECT_EQ(pose.AxisPoint(), Vector3(10, 0.1f, 0.5f));
  EXPECT_EQ(pose.PointAlongBarrel(0.5f), Vector3(11, 0.1f, 0.5f));
  EXPECT_EQ(pose.Left(), Vector3(0, 0, 1));
  const IndexedTransformList list{muzzles};
  EXPECT_EQ(list.CurrentPosition(), pose.MuzzlePosition());
  EXPECT_EQ(list.CurrentLocalOffset(), pose.AxisPoint());
  EXPECT_EQ(list.Centre(), pose.MuzzleCentre());

  muzzles.Points.clear();
  EXPECT_THROW(Send<MuzzleAdvanceEvent>(tank.Weapon), DivideByZeroError);
  EXPECT_THROW(pose.MuzzlePosition(), IndexError);
  EXPECT_THROW(pose.MuzzleCentre(), NullReferenceError);
}
