
/*
 * Checks that a weapon steps through the named points of its model in turn, and that an entity
 * without such points is left alone.
 */
#include "extras/battle/weapons/barrels/named_points.h"

#include <gmock/gmock.h>

#include "battle/weapons/firing/fire_events.h"
#include "devtools/tools_world.h"
#include "support/menu_world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST(NamedPoints, FireInTurn) {
  test::ToolsWorld world{"NamedPointCycler"};
  const auto& told = world.Watch("MuzzleIndexEvent");
  const auto model = GameObject::Create("Muzzle");
  for (const char* name : {"Muzzle", "Barrel", "Muzzle"}) model->Child(name)->Child("Muzzle");
  IEntity &weapon = world.Entity(), &bare = world.Entity();
  weapon.AddComponent(model->AddComponent<NamedPointRoot>());
  bare.AddComponent(GameObject::Create("Bare")->AddComponent<NamedPointRoot>());
  const NamedPoints& named = weapon.GetComponentOf<NamedPoints>();
  // Six objects here are called "Muzzle", but only three count: as many as the root and its two
  // matching children, without the grandchildren.
  ASSERT_EQ(named.Points.size(), 3u);
  EXPECT_EQ(named.Points[0], model->GetTransform());

  for (IEntity* entity : {&weapon, &weapon, &bare, &weapon}) {
    world.Engine().ScheduleEventOfType<MuzzleAdvanceEvent>(*entity);
  }
  // Four requests give three messages: the bare entity sends none, and the weapon's third step
  // goes from 2 back to 0.
  EXPECT_THAT(told, ElementsAre(EndsWith("=1)"), EndsWith("=2)"), EndsWith("=0)")));
  // Numbers wrap around the three points: 7 - 2 * 3 = 1, and -1 + 3 = 2, where a plain % would
  // leave -1.
  for (auto [number, index] : {std::pair(7, 1), {-1, 2}}) {
    MuzzleIndexEvent select;
    select.Index = number;
    weapon.ScheduleEvent(select), bare.ScheduleEvent(select);
    EXPECT_EQ(named.Index, index);
  }
}

}  // namespace
}  // namespace game
