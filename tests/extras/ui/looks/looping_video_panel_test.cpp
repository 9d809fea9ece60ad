/*
 * Plays a short film on a panel and checks the chain from clip to render texture to material.
 */
#include "extras/ui/looks/looping_video_panel.h"

#include "platform/audio/video_player.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/shader.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct LoopingVideos : SmallViews {};

TEST_F(LoopingVideos, AFilmPlaysUntilThePanelIsDestroyed) {
  auto panel = Make<LoopingVideoPanel>([](auto& made, auto&) {
    // The film lasts 2 s, so the 3.5 s of this test reach past its end and show that it repeats.
    made.Clip = New<VideoClip>("film", 320, 200, 2.0f);
    made.TargetMaterial = New<Material>(Shader::Find(Shader::Define({.Name = "Test/Film"})));
  });
  world.Run(0.5f);
  // The texture takes its width from the clip, and the material must show that same texture.
  EXPECT_EQ(panel->Texture->Width(), 320);
  EXPECT_EQ(panel->TargetMaterial->MainTexture(), panel->Texture);
  EXPECT_TRUE(panel->GetComponent<VideoPlayer>()->IsPlaying());
  world.Run(3);
  EXPECT_TRUE(panel->GetComponent<VideoPlayer>()->IsPlaying()) << "over and over";
}

}  // namespace
}  // namespace game
