/*
 * Checks the timing of MaterialSweep, which moves a progress value through the materials of two
 * targets, plays a sound and sends an event at the end. The fixture gives the hull a counter
 * component, and a small system raises it for each SweptEvent, so the tests can read how often a
 * sweep has finished. Time advances in frames of 0.125 s, which floats represent exactly, so the
 * expected values do not drift.
 */
#include "render/sweeps/material_sweep.h"

#include "framework/engine/engine.h"
#include "framework/system.h"
#include "render/scenery.h"

using namespace test;

namespace {

struct SweptEvent : EcsEvent {};
struct SweptCount : PlainComponent {
  int Value = 0;
};

class SweptCountSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<SweptCount> Count;
  };
  SweptCountSystem() { On<&SweptCountSystem::Count>(); }
  void Count(SweptEvent&, PartNode& part) { ++part.Count->Value; }
};

class Sweeping : public testing::Test {
 protected:
  Sweeping() {
    engine.RegisterSystem<SweptCountSystem>();
    engine.Start();
    IEntity& hull = engine.GetEngine().CreateEntity("Hull");
    // Points into the hull's component, which belongs to the engine. It is valid as long as that
    // component stays on the entity.
    stops = &hull.AddComponentOf<SweptCount>().Value;
    turret->GetTransform()->SetLocalEulerAngles({0, 90, 0});
    sweep->Sound = GameObject::Create("Sound")->AddComponent<AudioSource>();
    sweep->Sound->Clip = New<AudioClip>("Sweep", 100);
    // The hull is the first target and the turret the second. The 3 becomes the horizontal texture
    // scale, and the turret's 90 degrees become the angle of -Pi / 2.
    sweep->Init({hull.Share(), Shown(nullptr)},
                {engine.GetEngine().CreateEntity("Turret").Share(), turret, turret->GetTransform(), 3},
                turret->GetTransform());
    sweep->FinishWith<SweptEvent>();
  }
  float ProgressAfter(float seconds) {
    runtime.Advance(seconds, 0.125f);
    return turret->Material()->GetFloat(MaterialSweep::ProgressId);
  }

  Runtime runtime;
  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  Ref<Renderer> turret = Shown(nullptr);
  Ref<MaterialSweep> sweep = GameObject::Create("Sweep")->AddComponent<MaterialSweep>();
  const int* stops;
};

}  // namespace

TEST_F(Sweeping, RunsBackAndForthBetweenEqualPauses) {
  const Ref<Shader> shader = Shader::Find(Shader::Define({.Name = "Sweeping"}));
  // Three runs of 1 s fit into 3.5 s. The remaining 0.5 s are split into four pauses of 0.125 s:
  // before, between and after the runs.
  sweep->Play(shader, 3.5f);
  EXPECT_EQ(turret->Material()->Shader(), shader);
  EXPECT_EQ(turret->Material()->GetTextureScale(MaterialSweep::TextureId), Vector2(3, 1));
  EXPECT_NEAR(turret->Material()->GetFloat(MaterialSweep::AngleId), -Mathf::Pi / 2, 1e-4);
  // Each sample lies 0.25 s inside a run. The first run falls from 1 to 0, the second rises and
  // the third falls again: 0.75, 0.25, 0.75.
  EXPECT_FLOAT_EQ(ProgressAfter(0.125f + 0.25f), 0.75f);
  EXPECT_FLOAT_EQ(ProgressAfter(1.125f), 0.25f);
  EXPECT_FLOAT_EQ(ProgressAfter(1.125f), 0.75f);
  EXPECT_EQ(ProgressAfter(0.875f), 0);
  EXPECT_TRUE(sweep->Enabled() && sweep->Sound->IsPlaying() && *stops == 0);
  ProgressAfter(1);
  EXPECT_TRUE(!sweep->Enabled() && !sweep->Sound->IsPlaying() && *stops == 1);
}

TEST_F(Sweeping, LoopsUntilItIsStopped) {
  sweep->DurationOverride = 1.25f;
  sweep->LoopDelay = 0.5f;
  sweep->PlayLooping(nullptr);
  // One round is a run of 1 s with two pauses of 0.125 s. The delay of 0.5 s and one more frame
  // follow before the next round starts.
  EXPECT_EQ(ProgressAfter(1.25f + 0.125f + 0.5f), 0);
  EXPECT_FLOAT_EQ(ProgressAfter(0.125f + 0.25f), 0.75f);
  sweep->TargetB.Entity = nullptr;
  sweep->Stop<SweptEvent>();
  EXPECT_EQ(ProgressAfter(3), 0);
  // Neither the finished rounds nor the stop raise the hull's counter.
  EXPECT_EQ(*stops, 0);
}

TEST_F(Sweeping, EndsWithAnyCycleTimeAndDuration) {
  // Covers a duration shorter than one run, a cycle of zero, runs shorter than a frame that fill
  // the whole duration, and a negative duration. Each must end once, which gives the count of
  // four.
  for (auto [cycle, duration] : {std::pair(1.0f, 0.5f), {0, 1}, {0.1f, 0.9f}, {1, -1}}) {
    sweep->CycleTime = cycle;
    sweep->Play(nullptr, duration);
    ProgressAfter(4);
    EXPECT_FALSE(sweep->Enabled()) << cycle;
  }
  EXPECT_EQ(*stops, 4);
}
