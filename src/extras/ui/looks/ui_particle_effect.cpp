/*
 * Plays, stops and scales a particle system that may be absent. The scale is set at the start and
 * again whenever the rectangle changes size.
 */
#include "extras/ui/looks/ui_particle_effect.h"

#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"
#include "platform/machine/quality.h"
#include "platform/ui/rect_transform.h"

namespace game {

void UiParticleEffect::Play() {
  if (Particles) Particles->Play();
}
void UiParticleEffect::Stop() {
  if (Particles) Particles->Stop();
}
void UiParticleEffect::FitToWidth() {
  // Half the width becomes the X scale: 400 wide gives 200.
  if (Particles) Particles->GetTransform()->SetLocalScale({GetRectTransform()->Rect().Width * 0.5f, 1, 1});
}
void UiParticleEffect::Start() {
  constexpr int MediumQuality = 3;
  // Below this level, animator layer 1 has no influence.
  if (QualitySettings::GetQualityLevel() < MediumQuality) GetComponent<Animator>()->SetLayerWeight(1, 0);
  FitToWidth();
}

}  // namespace game
