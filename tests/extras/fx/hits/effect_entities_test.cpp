/*
 * Builds an explosion entity step by step and checks that its object moves below the effects root
 * and that the entity is deleted in time.
 */
#include "extras/fx/hits/effect_entities.h"

#include "fx/effect_world.h"
#include "fx/hits/impact_effects.h"
#include "model/scenes/scene_constants.h"

using namespace game;
using test::EffectWorld;

TEST(EffectEntities, ExplosionWithAnEntityIsPlacedBelowTheEffectsThenDeleted) {
  EffectWorld world;
  // Shared ownership lets the test ask for IsAlive after the engine has deleted the entity.
  const std::shared_ptr<IEntity> kept = world.Engine().CreateEntity("Explosion").Share();
  IEntity& entity = *kept;
  Ref<GameObject> object = GameObject::Create("Explosion");
  Ref<ImpactEffectPrefab> explosion = object->AddComponent<ImpactEffectPrefab>();
  explosion->Particles = object->AddComponent<ParticleSystem>();
  explosion->Particles->Main.StartLifetime = 1;
  entity.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = object; });
  // The scene object is set before this, and its parent changes at once.
  entity.AddComponent(object->AddComponent<EffectsRootMember>());
  EXPECT_EQ(object->GetTransform()->Parent()->Name(), SceneConstants::EffectsRootName);
  entity.AddComponent(explosion);
  world.Run(0.7f);
  EXPECT_TRUE(entity.IsAlive());
  world.Run(0.2f);
  EXPECT_FALSE(entity.IsAlive());
}
