/*
 * Checks that a model's sound effect is played from a copy of its prefab, at the model's position,
 * and is put away afterwards.
 */
#include "extras/audio/players/entity_sound.h"

#include "fx/effect_world.h"
#include "platform/animation/legacy_animation.h"
#include "platform/audio/testing.h"

using namespace game;
using test::EffectWorld;
using test::Named;

TEST(EntitySound, ModelPlaysASoundOnceWhereItAppears) {
  EffectWorld world;
  world.AddMap();
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPosition({4, 5, 6});
  Ref<SoundEffectComponent> effect = model->AddComponent<SoundEffectComponent>();
  effect->Source = GameObject::Prefab("Whoosh", [](GameObject& object) {
                     object.AddComponent<AudioSource>()->Clip = New<AudioClip>("Whoosh", 1.0f);
                   })->GetComponent<AudioSource>();
  IEntity& entity = world.AddModel(model);
  entity.AddComponent(effect);
  // The lookup by name fails here if no copy was made.
  Ref<GameObject> sound = Named("Whoosh (copy)").at(0);
  EXPECT_EQ(sound->GetTransform()->Position(), Vector3(4, 5, 6));
  EXPECT_TRUE(sound->GetComponent<AudioSource>()->IsPlaying());
  world.Run(1.6f);
  // The clip lasts one second. Afterwards the copy is switched off but not destroyed, so it can
  // still be asked.
  EXPECT_FALSE(sound->ActiveSelf());
}
