/*
 * Runs thousands of frames of a component that uses many parts of the platform, and checks that
 * memory use levels off. `Busybody` notes the allocated memory once after a warm-up and again in
 * each frame, then quits the application, which lets `Run` return. The test compares the two
 * values and checks that the records kept for tests have stayed empty.
 */
#include <gtest/gtest.h>

#include "platform/animation/animation.h"
#include "platform/audio/testing.h"
#include "platform/core/testing.h"
#include "platform/graphics/graphics.h"
#include "platform/graphics/testing.h"
#include "platform/machine/machine.h"
#include "platform/machine/testing.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

// Memory that is allocated once, such as a cache, must settle in the first 500 frames, because the
// comparison covers the 4500 after them.
constexpr int WarmFrames = 500, AllFrames = 5000;

Ref<GameObject> SparkPrefab() {
  return GameObject::Prefab("Spark", [](GameObject& o) {
    o.AddComponent<Rigidbody>();
    o.AddComponent<SphereCollider>();
    o.AddComponent<Text>()->SetContent("+1");
  });
}

/// In each frame, does everything that could make the platform store data.
struct Busybody : Behaviour {
  using Requires = Needs<Canvas, Image, Camera, AudioSource, Animator, ParticleSystem>;
  std::int64_t WarmMemory = 0, LastMemory = 0;

  void Update() override {
    Debug::Log("frame");
    Graphics::Blit({}, {});
    GetComponent<AudioSource>()->Play();
    New<AudioMixer>()->TransitionToSnapshots({}, {}, 1);
    GetComponent<Animator>()->SetBool("Shown", true);
    GetComponent<ParticleSystem>()->Emit(1);
    Screen::SetResolution(1280, 720, false);
    WebRequest::Get("https://game.example/news")->Send();
    GetComponent<Image>()->SetEnabled(!GetComponent<Image>()->Enabled());
    // Game time advances 0.02 s per frame, so a spark lives for about five frames and the number
    // alive stays small.
    Destroy(Instantiate(SparkPrefab(), GetTransform()), 0.1f);
    ReleaseDestroyedTemporary();

    LastMemory = Profiler::TotalAllocatedMemory();
    if (Time::FrameCount() == WarmFrames) WarmMemory = LastMemory;
    if (Time::FrameCount() == AllFrames) Application::Quit();
  }

  // Destroys the texture before giving it back, so the release receives an object that is already
  // gone.
  static void ReleaseDestroyedTemporary() {
    auto temporary = RenderTexture::GetTemporary(4, 4);
    DestroyImmediate(temporary);
    RenderTexture::ReleaseTemporary(temporary);
  }
};

}  // namespace

TEST(LongRun, MemoryUseDoesNotGrow) {
  Runtime runtime;
  QualitySettings::VSyncCount = 0;
  // Without vertical sync and with a very high target rate, the frames hardly wait for real time.
  Application::SetTargetFrameRate(1'000'000);
  Time::SetCaptureDeltaTime(0.02f);
  Hold<Busybody> busybody(GameObject::Create("Busybody")->AddComponent<Busybody>());
  runtime.Run();

  // The limit is 4 * 4500 = 18000 bytes; one lost 8-byte pointer per frame would already make
  // 36000.
  EXPECT_LT(busybody.Memory()->LastMemory - busybody.Memory()->WarmMemory, 4 * (AllFrames - WarmFrames))
      << "memory grows by half a pointer or more in each frame";
  EXPECT_EQ(LogLines().size(), 0);
  EXPECT_EQ(DrawLog::Records().size(), 0);
  EXPECT_EQ(SoundCalls().size(), 0);
  EXPECT_EQ(SnapshotTransitions().size(), 0);
  EXPECT_EQ(EmittedParticles().size(), 0);
  EXPECT_EQ(ResolutionCalls().size(), 0);
  EXPECT_EQ(Web().Requests().size(), 0);
  EXPECT_EQ(OpenTemporaries(), 0);
}
