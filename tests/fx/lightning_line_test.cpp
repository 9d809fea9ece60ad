/*
 * Checks the shape and tile animation of a lightning bolt, the lights of a particle flash and an
 * object that reappears after a delay. Each test creates a Runtime first, then builds the
 * component in code, calls it or lets frames pass, and reads the result from the line, light or
 * object.
 */
#include "fx/beams/lightning_line.h"

#include <gtest/gtest.h>

#include "fx/beams/flash_light.h"
#include "fx/timed_reshow.h"
#include "platform/graphics/light.h"
#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/shader.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"
#include "services/math/bit_mask.h"
#include "services/math/game_layers.h"

using namespace game;

namespace {

const std::string BoltShader = Shader::Define({.Name = "Bolt"});

// Each bolt gets its own material, so the texture scale and offset set by one bolt do not carry
// over to the next.
Ref<LightningLine> Bolt() {
  Ref<LightningLine> bolt;
  GameObject::Create("Bolt", [&](GameObject& object) {
    object.AddComponent<LineRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(BoltShader)));
    bolt = object.AddComponent<LightningLine>();
    bolt->EndOffset = {0, 0, 10};
  });
  return bolt;
}

TEST(LightningLine, StaysNearItsWay) {
  Runtime runtime;
  Ref<LightningLine> bolt = Bolt();
  const LineRenderer& line = *bolt->GetComponent<LineRenderer>();
  // Each subdivision doubles the segments, giving 2^n + 1 points: 6 gives 65. The setting is held
  // within 0 and 8, so 9 gives 257 and -1 gives the bare line of 2 points.
  for (auto [subdivisions, points] : {std::pair{9, 257}, {6, 65}, {-1, 2}}) {
    bolt->Subdivisions = subdivisions;
    bolt->Rebuild();
    ASSERT_EQ(line.PositionCount(), points);
    EXPECT_EQ(line.GetPosition(0), Vector3::Zero);
    EXPECT_EQ(line.GetPosition(points - 1), Vector3(0, 0, 10));
    float farthest = 0;
    for (int i = 0; i < points; ++i)
      farthest = std::max(farthest, Vector3::Scale(line.GetPosition(i), {1, 1, 0}).Magnitude());
    // The offsets add up to 1.5 + 0.75 + 0.375 and so on, which stays below 3. Z is removed before
    // measuring, leaving only the distance from the straight line.
    EXPECT_LE(farthest, 3) << "1.5 m in the middle, half as much for each half";
    EXPECT_EQ(farthest > 0.05f, points > 2);
  }
  bolt->EndOffset = {};
  bolt->Subdivisions = 4;
  bolt->Rebuild();
  // Four subdivisions give 17 points, so index 8 is the middle, where the bend would be largest. A
  // bolt without length must not bend at all.
  EXPECT_EQ(line.GetPosition(8), Vector3::Zero);
}

TEST(LightningLine, GoesThroughItsTiles) {
  Runtime runtime;
  // Two rows by two columns give tiles 0 to 3, and each frame of 0.06 s moves one tile on.
  // PingPong turns round at 3 and at 0, NextTile goes from 3 back to 0, and None stays at 0.
  for (auto [mode, tiles] : {std::pair{LightningLine::PingPong, std::vector{1, 2, 3, 2, 1, 0, 1}},
                             {LightningLine::NextTile, std::vector{1, 2, 3, 0, 1, 2, 3}},
                             {LightningLine::None, std::vector{0, 0, 0, 0, 0, 0, 0}}}) {
    Ref<LightningLine> bolt = Bolt();
    bolt->TileRows = bolt->TileColumns = 2;
    bolt->FrameMode = mode;
    std::vector<int> seen;
    for (std::size_t i = 0; i < tiles.size(); ++i) {
      runtime.Frame(0.06f);
      seen.push_back(bolt->Frame());
    }
    EXPECT_EQ(seen, tiles);
    if (mode != LightningLine::NextTile) continue;
    const Material& material = *bolt->GetComponent<LineRenderer>()->SharedMaterial();
    EXPECT_EQ(material.MainTextureScale(), Vector2(0.5f, 0.5f));
    EXPECT_EQ(material.MainTextureOffset(), Vector2(0.5f, 0.5f));
    bolt->Paused = true;
    runtime.Frame(0.06f);
    // Without the pause, this frame would have gone from tile 3 back to 0.
    EXPECT_EQ(bolt->Frame(), 3);
  }
}

TEST(FlashLight, FlaresUpAndStaysBeforeWalls) {
  Runtime runtime;
  Ref<ParticleFlashLightEffect> flash;
  GameObject::Create("Flash", [&](GameObject& object) {
    object.AddComponent<ParticleSystem>();
    flash = object.AddComponent<ParticleFlashLightEffect>();
    flash->LightA = object.Child("A")->AddComponent<Light>();
    flash->LightB = object.Child("B")->AddComponent<Light>();
    flash->LightB->GetTransform()->SetLocalPosition({0, 0, 10});
    flash->IntensityCurveA = flash->IntensityCurveB = AnimationCurve::Linear(0, 0, 0.2f, 4);
    for (auto& particles : flash->ExtraParticles) particles = object.Child("More")->AddComponent<ParticleSystem>();
  });
  flash->Play();
  runtime.Frame(0);  // nothing shines yet
  runtime.Advance(0.5f, 0.1f);
  // The curve ends at 0.2 s with the value 4, and the light keeps that value afterwards.
  EXPECT_EQ(flash->LightA->Intensity, 4);
  GameObject::Create("Wall", [](GameObject& wall) {
    wall.Layer = GameLayers[16];
    wall.GetTransform()->SetPosition({0, 0, 3.5f});
    wall.AddComponent<BoxCollider>();
  });
  runtime.Frame(0.0625f);
  // The near side of a box 1 deep, centred at 3.5, is at 3, so the light has 7 to go from 10. One
  // frame of 0.0625 s covers a quarter of that: the light glides towards the wall rather than
  // jumping.
  EXPECT_NEAR(flash->LightB->GetTransform()->LocalPosition().Z, 10 - 7 / 4.0f, 0.01f);
  flash->Stop();
  runtime.Advance(0.3f, 0.1f);
  EXPECT_FALSE(flash->LightA->Enabled());
  EXPECT_FALSE(flash->Enabled());

  EffectQualitySettings low;
  low.LightsEnabled = false;
  low.ParticleLimitsA = {10, 20, 30};
  flash->ApplyEffectQuality(low);
  flash->Play();
  runtime.Frame(0.1f);
  EXPECT_FALSE(flash->LightA->Enabled());
  // The limits are matched to the extra particle systems by index, so the third system gets 30.
  EXPECT_EQ(flash->ExtraParticles[2]->Main.MaxParticles, 30);
  // Bits of a 32-bit mask run from 0 to 31, so 32 is the first index that must be refused.
  EXPECT_THROW(flash->AddCollisionLayer(32), BitIndexException);
}

TEST(TimedReshow, ShowsUnlessItIsCancelled) {
  Runtime runtime;
  Ref<TimedReshow> hider = GameObject::Create("Hider")->AddComponent<TimedReshow>();
  // The target is a separate object, so hiding it does not switch off the one that counts the
  // time.
  hider->Target = GameObject::Create("Hidden");
  hider->Hide();
  runtime.Advance(0.9f, 0.1f);
  EXPECT_FALSE(hider->Target->ActiveSelf());
  runtime.Advance(0.3f, 0.1f);
  EXPECT_TRUE(hider->Target->ActiveSelf());
  hider->Hide();
  hider->CancelShow();
  runtime.Advance(2, 0.1f);
  EXPECT_FALSE(hider->Target->ActiveSelf());
}

}  // namespace
