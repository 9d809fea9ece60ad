/*
 * Scripts the random draws of a frame and measures its real duration.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "framework/install.h"
#include "model/battle/battle.h"
#include "platform/core/testing.h"
#include "support/battle_world.h"

using namespace game;

TEST(FrameHitchSimulator, DelaysSomeFrames) {
  test::BattleWorld world([](IEngineService& engine) { Installers::Run("FrameHitches", engine); });
  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  auto milliseconds = [&](std::initializer_list<double> draws) {
    Random::Script(draws);
    auto start = std::chrono::steady_clock::now();
    world.Frame();
    return (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1);
  };
  // Both limits are the second draw times 500 ms: 0.4 gives 200 and 0.99 gives 495. A first draw
  // of 0.02 must cause the wait, 0.031 must not.
  EXPECT_GE(milliseconds({0.02, 0.4}), 200);
  EXPECT_LT(milliseconds({0.031, 0.99}), 495);
}
