/*
 * Tests how an impact becomes particles: a table picks a surface variant by the object that was
 * hit and the brightness of a mask, and the variant turns the impact speed into a particle. A last
 * test emits into a system that is already full. EmittedParticles reads back what was emitted.
 */
#include "battle/world/effects/surface_effects.h"

#include "battle/world/effects/particle_emission.h"
#include "fx/effect_world.h"
#include "fx/particles/particle_groups.h"
#include "platform/graphics/testing.h"
#include "platform/machine/quality.h"

using namespace game;

namespace {

Ref<SurfaceEffectVariant> Variant(int kind) {
  return GameObject::Create("Variant",
                            [&](GameObject& object) {
                              auto variant = object.AddComponent<SurfaceEffectVariant>();
                              variant->Kind = kind;
                              variant->Particles = object.AddComponent<ParticleSystem>();
                            })
      ->GetComponent<SurfaceEffectVariant>();
}

}  // namespace

TEST(SurfaceEffectTable, FindsTheSurfaceByObjectAndMask) {
  Runtime runtime;
  auto sand = Variant(2), snow = Variant(3), rock = Variant(5), other = Variant(5);
  Ref<GameObject> hill = GameObject::Create("Hill"), stone = hill->Child("Stone"), pebble = stone->Child("Pebble");
  Ref<Texture2D> half = New<Texture2D>(1, 1);
  half->SetPixel(0, 0, {0, 1, 0, 1});  // has a brightness of 0.587
  auto table = GameObject::Create("Table")->AddComponent<SurfaceEffectTable>();
  // The mask reads 0.587 everywhere. On the hill that misses sand, 0 to 0.5, and meets snow, whose
  // bounds are both 0.587 and so must count as inside. On the stone it misses 0.6 to 1.
  table->Entries = {{hill->GetTransform(), {{0, 0.5f, half, sand}, {0.587f, 0.587f, half, snow}, {0, 0, {}, rock}}},
                    {stone->GetTransform(), {{0.6f, 1, half, sand}}}};
  table->Init();
  QualitySettings::SetQualityLevel(2);
  EXPECT_EQ(table->Default, rock);  // the first surface of the default kind

  EXPECT_EQ(table->Select(hill->GetTransform(), {}), snow);
  EXPECT_EQ(table->Select(pebble->GetTransform(), {}), rock);
  table->Default = other;
  // The stone has surfaces of its own, but none for this brightness.
  EXPECT_EQ(table->Select(stone->GetTransform(), {}), other);
  // One step up from the pebble is the stone. This shows once the range of the stone is widened to
  // 0 to 1 below and the pebble gets sand.
  table->SearchParents = 1;
  EXPECT_EQ(table->Select(pebble->GetTransform(), {}), other);
  table->Entries[1].Variants[0].MinLuminance = 0;
  // Init chooses the default anew, so the variant assigned by hand gives way to rock, as the query
  // without an object shows.
  table->Init();
  EXPECT_EQ(table->Select(pebble->GetTransform(), {}), sand);
  EXPECT_EQ(table->Select({}, {}), rock);
  QualitySettings::SetQualityLevel(1);
  EXPECT_EQ(table->Select(pebble->GetTransform(), {}), rock);

  table->Entries.push_back(table->Entries[0]);
  EXPECT_THROW(table->Init(), DuplicateKeyError);
}

TEST(SurfaceEffectVariant, TheImpactSpeedDecidesTheParticles) {
  Runtime runtime;
  auto variant = Variant(1);
  variant->MinSpeed = 2;
  variant->FullSpeed = 6;
  variant->Size = {4, 4};
  variant->Lifetime = {3, 3};
  variant->Colors = {Color::White, Color::White};
  variant->InheritVelocity = 0.5f;
  // Speed 2 equals MinSpeed and emits nothing. Speed 4 is halfway from 2 to 6 and gives three
  // quarters of size 4, that is 3; its velocity is 4 * 0.5 = 2. Speed 60 is capped at the full
  // values.
  variant->EmitImpact({1, 2, 3}, {2, 0, 0});
  EXPECT_TRUE(EmittedParticles().empty());
  variant->EmitImpact({1, 2, 3}, {4, 0, 0});
  variant->EmitImpact({1, 2, 3}, {0, 0, 60});
  ASSERT_EQ(EmittedParticles().size(), 2u);
  const Particle &half = EmittedParticles()[0].Particle, &full = EmittedParticles()[1].Particle;
  EXPECT_EQ(half.StartSize, 3);
  EXPECT_EQ(half.StartColor.A, 143);  // 255 · 0.75²
  EXPECT_EQ(half.Velocity, Vector3(2, 0, 0));
  EXPECT_EQ(half.Position, Vector3(1, 2, 3));
  EXPECT_EQ(full.StartSize, 4);
  EXPECT_EQ(full.StartColor.A, 255);
}

TEST(ParticleEmitUtil, AFullSystemStillEmitsAParticle) {
  Runtime runtime;
  auto system = GameObject::Create("Dust")->AddComponent<ParticleSystem>();
  system->Main.MaxParticles = 2;
  Particle particle;
  particle.StartLifetime = 1;
  particle.Rotation3D.Z = 90;
  for (int i = 0; i < 5; ++i) ParticleEmitUtil::EmitParticle(system, particle);
  EXPECT_EQ(system->ParticleCount(), 5);
  // The limit must read 2 although five particles are alive, so emitting may not leave a raised
  // limit behind.
  EXPECT_EQ(system->Main.MaxParticles, 2);
  EXPECT_NEAR(EmittedParticles()[0].Particle.Rotation3D.Z, 90, 1e-4f);
}
