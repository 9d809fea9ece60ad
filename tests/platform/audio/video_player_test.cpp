/*
 * Checks when a video is prepared, when it may play and how it loops. Preparing needs a clip and a
 * frame but no active object, while playing needs an active object as well.
 */
#include <gtest/gtest.h>

#include "platform/audio/audio.h"
#include "platform/core/time.h"
#include "platform/graphics/render_texture.h"
#include "platform/runtime/runtime.h"

using namespace platform;

TEST(VideoPlayer, IsPreparedWhileInactiveAndPlaysLater) {
  Runtime runtime;
  auto screen = GameObject::Create("Screen", [](GameObject& o) {
    o.AddComponent<VideoPlayer>();
    o.SetActive(false);
  });
  auto player = screen->GetComponent<VideoPlayer>();
  // The request outlives the frame without a clip: once a clip is set, the next frame prepares it
  // without a second call.
  player->Prepare();
  runtime.Frame(0.1f);
  EXPECT_FALSE(player->IsPrepared()) << "there is no clip yet";
  player->Clip = New<VideoClip>("Film", 640, 480, 1.f);
  runtime.Frame(0.1f);
  EXPECT_TRUE(player->IsPrepared());
  player->Play();
  EXPECT_FALSE(player->IsPlaying()) << "the object is inactive";
  screen->SetActive(true);
  player->Play();
  EXPECT_TRUE(player->IsPlaying()) << "a prepared video plays at once";
  // A new clip ends the playback of the old one.
  player->Clip = New<VideoClip>("Other", 640, 480, 1.f);
  EXPECT_FALSE(player->IsPlaying());
}

TEST(VideoPlayer, LoopsByTheUnscaledClock) {
  Runtime runtime;
  // With game time stopped, only the unscaled clock can move the video.
  Time::SetTimeScale(0);
  int ends = 0;
  auto screen = New<RenderTexture>(640, 480, 0);
  auto player = GameObject::Create("Screen", [&](GameObject& o) {
                  auto made = o.AddComponent<VideoPlayer>();
                  made->Clip = New<VideoClip>("Film", 640, 480, 1.f);
                  made->PlayOnAwake = made->Loop = true;
                  made->TargetTexture = screen;
                })->GetComponent<VideoPlayer>();
  player->LoopPointReached.AddListener([&](const Ref<VideoPlayer>& ended) {
    // The second end destroys the player from within its own event, so the player must not go on
    // using itself after the call.
    if (++ends == 2) Object::DestroyImmediate(ended->GetGameObject());
  });
  // Of the five frames, the four after the first give 2 seconds, which are two rounds of the clip
  // of 1 second.
  runtime.Advance(2.5f, 0.5f);  // the first frame prepares the video
  EXPECT_EQ(ends, 2);
  // A reference to a destroyed object tests as false.
  EXPECT_FALSE(player);
  EXPECT_TRUE(screen->IsCreated()) << "the video was drawn into the texture";
}
