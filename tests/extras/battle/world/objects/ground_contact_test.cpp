/*
 * Checks that a watched body causes ground contact events when it is close enough to the ground. A
 * small system counts the events, and each round uses a new stone at another height.
 */
#include "extras/battle/world/objects/ground_contact.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_body.h"
#include "framework/system.h"
#include "support/battle_world.h"

using namespace game;

namespace {

struct ContactLogSystem : EntityLookup {
  ContactLogSystem() { On<&ContactLogSystem::Note>(); }
  void Note(GroundContactEvent&, Node&) { ++Heard; }
  // Static, because the engine creates the system and the test has no object to ask.
  static inline int Heard;
};

}  // namespace

TEST(GroundContactTest, BodiesAreNotifiedWhenTheyTouchTheGround) {
  test::BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<ContactLogSystem>(); }};
  world.LevelGround();
  for (auto [height, isNear] : {std::pair(0.01f, true), {0.03f, false}}) {
    IEntity& stone = world.Engine().CreateEntity("Stone");
    Ref<Rigidbody> body = GameObject::Create("Stone")->AddComponent<Rigidbody>();
    // A kinematic body does not fall, so it keeps the height under test. It has no collider
    // either, so the contact cannot come from a collision.
    body->IsKinematic = true;
    body->GetTransform()->SetPosition({20, height, 0});
    stone.AddComponentOf<RigidbodyComponent>([&](auto& own) { own.Rigidbody = body; });
    stone.AddComponentOf<GroundContactWatch>();
    ContactLogSystem::Heard = 0;
    world.Run(0.05f);
    EXPECT_EQ(ContactLogSystem::Heard > 0, isNear) << height;
    // Otherwise the near stone would go on sending events during the next round.
    world.Engine().DeleteEntity(stone);
  }
}
