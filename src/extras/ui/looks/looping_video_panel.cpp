/*
 * Plays a clip into a render texture of the clip's size, which the material uses as its main
 * texture.
 */
#include "extras/ui/looks/looping_video_panel.h"

#include "platform/audio/video_player.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"

namespace game {

void LoopingVideoPanel::Start() {
  // Without a clip or a material no texture is created, so OnDestroy has to check for one.
  if (!Clip || !TargetMaterial) return;
  Texture = New<RenderTexture>(Clip->Width, Clip->Height, 0);
  TargetMaterial->SetMainTexture(Texture);
  auto player = GetGameObject()->AddComponent<VideoPlayer>();
  player->Clip = Clip;
  player->Loop = true;
  player->TargetTexture = Texture;
  player->Play();
}

void LoopingVideoPanel::OnDestroy() {
  if (Texture) Texture->Release();
}

}  // namespace game
