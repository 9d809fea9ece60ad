/*
 * Plays a ring with two fills and a hand through simulated time, halting it midway and resuming
 * it, and counts how often it reports completion.
 */
#include "ui/gauges/radial_progress_view.h"

#include "support/menu_world.h"

namespace game {
namespace {

struct RadialProgress : testing::Test {
  test::MenuWorld world;
};

TEST_F(RadialProgress, ARingPlaysItsRoundsInOrder) {
  auto ring = world
                  .Add("Ring",
                       [](GameObject& object) {
                         auto view = object.AddComponent<RadialProgressView>();
                         view->Fill1 = object.Child("1")->AddComponent<Image>();
                         view->Fill2 = object.Child("2")->AddComponent<Image>();
                         view->Fill1->SetFillAmount(0);
                         view->Fill2->SetFillAmount(0);
                         view->Hand1 = object.Child("Hand")->AddComponent<Image>();
                       })
                  ->GetComponent<RadialProgressView>();
  int completed = 0;
  ring->OnComplete = [&] { ++completed; };
  ring->SetFirstTarget(0.5f);
  ring->Target2 = 1.5f;  // limited to 1
  ring->AddMark(0.25f, 0, 0);
  world.Run(0.25f);
  EXPECT_NEAR(ring->Fill1->FillAmount(), 0.25f, 0.01f);
  // The hand follows the fill: a quarter of the ring is 90 degrees.
  EXPECT_NEAR(ring->Hand1->GetTransform()->LocalEulerAngles().Z, 90, 4);
  // With the flag cleared, a whole second passes without moving the fill; ScheduleUpdate sets it
  // going again.
  ring->ClearFlag();
  world.Run(1);
  EXPECT_NEAR(ring->Fill1->FillAmount(), 0.25f, 0.01f);
  ring->ScheduleUpdate(0.5f);
  world.Run(2.5f);
  // At the end the fills match the mark's figures, 0.25 and 0, not the targets 0.5 and 1.
  EXPECT_EQ(ring->Fill1->FillAmount(), 0.25f);
  EXPECT_EQ(ring->Fill2->FillAmount(), 0);
  EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace game
