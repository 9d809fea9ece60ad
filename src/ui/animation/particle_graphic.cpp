/*
 * Draws a particle system as a canvas mesh, rebuilt from the live particles after Update marks it
 * dirty.
 */
#include "ui/animation/particle_graphic.h"

#include "platform/graphics/particles.h"
#include "platform/ui/vertex_helper.h"

namespace game {

void ParticleGraphic::Update() {
  // The first frame without particles still redraws, which clears the last squares; the work is
  // skipped from the second empty frame on.
  if (std::exchange(isEmpty, Particles->ParticleCount() == 0) && isEmpty) return;
  SetVerticesDirty();
}

void ParticleGraphic::OnPopulateMesh(VertexHelper& mesh) {
  mesh.Clear();
  std::vector<Particle> shown(static_cast<std::size_t>(Particles->ParticleCount()));
  Particles->GetParticles(shown);
  for (const Particle& particle : shown) {
    Color32 color = particle.StartColor;
    // Alpha falls with the life left: 200 with 1 s of 4 s left gives 50.
    color.A =
        static_cast<std::uint8_t>(static_cast<float>(color.A) * particle.RemainingLifetime / particle.StartLifetime);
    const float size = particle.StartSize;
    mesh.AddRect({particle.Position.X - size / 2, particle.Position.Y - size / 2, size, size}, {0, 0, 1, 1}, color);
  }
}

}  // namespace game
