/*
 * Checks that snapshots of a hit keep their data after the hit is cleared for its next use, and
 * that the events made from positions and snapshots carry the right time and text.
 */
#include "battle/weapons/hits/hit_snapshot.h"

#include <gtest/gtest.h>

#include "battle/weapons/hits/hit_list_event.h"
#include "extras/battle/weapons/hits/position_events.h"
#include "framework/engine_world.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(HitSnapshot, KeepsItsDataWhenTheHitIsReused) {
  Runtime runtime;
  auto world = EngineWorld::With<>();
  std::shared_ptr<IEntity> tank = world.Make<>("tank").Share(), driver = world.Make<>("driver").Share();
  TargetHit hit;
  hit.Init(tank, driver);
  // Differs from the local point, which is the one that the snapshot has to take.
  hit.Point = {9, 9, 9};
  hit.LocalPoint = {1, 2, 3};
  hit.ObjectPosition = {4, 5, 6};
  hit.Direction = Vector3::Forward;
  hit.Distance = 7;

  const std::vector<HitSnapshot> hits = SnapshotMapper::MapAll(std::vector{&hit});
  // Everything checked below must have been copied before this call.
  hit.Reset();
  ASSERT_EQ(hits.size(), 1u);
  EXPECT_EQ(hits[0].Entity, tank);
  EXPECT_EQ(hits[0].Owner, driver);
  EXPECT_EQ(hits[0].Point, Vector3(1, 2, 3));
  EXPECT_EQ(hits[0].Position, Vector3(4, 5, 6));
  EXPECT_EQ(hits[0].Direction, Vector3::Forward);
  EXPECT_EQ(hits[0].Distance, 7);
  // A missing hit is an error and is not skipped.
  EXPECT_THROW(SnapshotMapper::MapAll(std::vector<TargetHit*>{&hit, nullptr}), NullReferenceError);

  // Moves the clock to 1.5 s, which the event has to record as 1500 ms.
  runtime.Frame(1.5f);
  const HitListEvent event(hits, {});
  EXPECT_EQ(event.CreatedMs, 1500);
  EXPECT_NE(event.ToText().find("tank"), std::string::npos);
  EXPECT_EQ(TwoPositionEvent({1, 2, 3}, {}).ToText(), FormatText("from {0} to {1}", Vector3(1, 2, 3), Vector3::Zero));
}
