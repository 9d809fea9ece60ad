/*
 * Checks how long a copied particle effect stays active when an entity's state requests it. Each
 * test puts a ParticleCopyRequest and PartsShownMarker on an entity, then adds ClockedParticleCopy
 * or FadeDeadline to start a copy. Time running out or the state component being removed must
 * switch that copy off, without touching a copy that belongs to the other state.
 */
#include "fx/particles/particle_copies.h"

#include "battle/vehicle/body/combined_parts.h"
#include "fx/effect_timer.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;
using test::Named;

TEST(ParticleCopies, LastAsLongAsTheStateOfTheirEntity) {
  EffectWorld world;
  world.AddMap();
  Ref<ParticleSystem> source = GameObject::Create("Aura")->AddComponent<ParticleSystem>();
  source->Main.Duration = 3;
  // The shorter time wins: a state of 10 s is cut to the source's duration of 3 s, while a state
  // of 1 s ends the copy after 1 s.
  for (auto [left, seconds] : {std::pair(10.0f, 3.0f), {1.0f, 1.0f}}) {
    IEntity& entity = world.Engine().CreateEntity("State");
    Ref<ParticleCopyRequest> copy = GameObject::Create("Part")->AddComponent<ParticleCopyRequest>();
    copy->Source = source;
    copy->LocalPositionSource = copy->Parent = source->GetTransform();
    entity.AddComponent(copy);
    entity.AddComponentOf<PartsShownMarker>();
    if (left == 1) {  // as on a wreck
      entity.AddComponentOf<FadeDeadline>([&](auto& wreck) { wreck.EndTime = GameTime::Now() + left; });
    } else {
      entity.AddComponentOf<ClockedParticleCopy>([&](auto& state) { state.Duration = left; });
    }
    Ref<GameObject> aura = Named("Aura (copy)").at(0);
    EXPECT_TRUE(aura->GetComponent<ParticleSystem>()->IsPlaying());
    // Looks 0.1 s before and 0.1 s after the expected end, for example at 2.9 s and 3.1 s.
    world.Run(seconds - 0.1f);
    EXPECT_TRUE(aura->ActiveSelf());
    world.Run(0.2f);
    EXPECT_FALSE(aura->ActiveSelf());
    if (left == 1) continue;
    entity.RemoveComponentOf<ClockedParticleCopy>();
    entity.AddComponentOf<ClockedParticleCopy>([](auto& state) { state.Duration = 10; });
    // Looked up again because the new state may be served by a different object than the first
    // one.
    aura = Named("Aura (copy)").at(0);
    world.Run(0.5f);
    EXPECT_TRUE(aura->ActiveSelf());
    // Only 0.5 s of the new copy have passed, so it can only stop because its state was removed.
    entity.RemoveComponentOf<ClockedParticleCopy>();
    EXPECT_FALSE(aura->ActiveSelf()) << "its state ended early";
  }
}

TEST(ParticleCopies, EndOfAFireDoesNotPutOutTheWreck) {
  for (const float burnt : {0.5f, 4.0f}) {  // seconds; after 4 s, the pool reuses the first copy for the wreck
    SCOPED_TRACE(burnt);
    EffectWorld world;
    world.AddMap();
    Ref<ParticleSystem> source = GameObject::Create("Fire")->AddComponent<ParticleSystem>();
    source->Main.Duration = 3;
    IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
    Ref<ParticleCopyRequest> copy = GameObject::Create("Part")->AddComponent<ParticleCopyRequest>();
    copy->Source = source;
    copy->LocalPositionSource = copy->Parent = source->GetTransform();
    vehicle.AddComponent(copy);
    vehicle.AddComponentOf<PartsShownMarker>();
    vehicle.AddComponentOf<ClockedParticleCopy>([](auto& fire) { fire.Duration = 3; });
    world.Run(burnt);
    // EndTime is a point in time, unlike Duration, so the current time has to be added.
    vehicle.AddComponentOf<FadeDeadline>([](auto& wreck) { wreck.EndTime = GameTime::Now() + 3.0f; });
    const Ref<GameObject> onWreck = copy->CopyOnWreck;
    // The fire ends after the wreck has its copy. In the 4 s case both states have used the same
    // pooled object, so the late end of the fire must not switch it off.
    vehicle.RemoveComponentOf<ClockedParticleCopy>();
    EXPECT_TRUE(onWreck->ActiveSelf());
    vehicle.RemoveComponentOf<FadeDeadline>();
    EXPECT_FALSE(onWreck->ActiveSelf());
  }
}
