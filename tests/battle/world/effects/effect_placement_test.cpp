/*
 * Spawns an effect through a small subclass and checks that the hook receives the audio source of
 * the spawned copy, active and at the requested position.
 */
#include "battle/world/effects/effect_placement.h"

#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;

namespace {

class Bell : public EffectSpawner {
 public:
  FIELDS(EffectSpawner)
  Ref<AudioSource> Heard;
  void OnEffectSpawned(const Ref<AudioSource>& sound) override { Heard = sound; }
};

}  // namespace

TEST(EffectSpawner, PassesOnTheSoundOfItsEffect) {
  EffectWorld world;
  world.AddMap();
  Ref<Bell> bell = GameObject::Create("Bell")->AddComponent<Bell>();
  bell->EffectPrefab =
      GameObject::Prefab("Ring", [](GameObject& object) { object.AddComponent<AudioSource>(); })->GetTransform();
  bell->SpawnAt({1, 2, 3});
  // Stops the test here on a null sound, because the next lines dereference it.
  ASSERT_TRUE(bell->Heard);
  EXPECT_EQ(bell->Heard->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_TRUE(bell->Heard->GetGameObject()->ActiveSelf());
}
