/*
 * Checks what belonging to a side does to hits, contacts, linked objects and names. Each test
 * makes bare entities in a battle world, gives them a side and reads markers or flags from them.
 * Hits and told contacts are there as soon as the event has been sent, while markers and names
 * need a frame to follow. The world also runs a small system that writes down who was told of a
 * hostile contact.
 */
#include "battle/teams/team_relations.h"

#include <gtest/gtest.h>

#include "battle/teams/hostility.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "support/battle_world.h"

using namespace game;

namespace {

struct ContactLogSystem : EntityLookup {
  ContactLogSystem() { On<&ContactLogSystem::Note>(); }
  void Note(HostileContactEvent&, Node& node) { Told.push_back(node.Entity->Id()); }
  // Static because the engine creates the system and the test has no instance to ask. The list
  // outlives a world, so clear it before use.
  static inline std::vector<EntityId> Told;
};

class TeamRelationsTest : public testing::Test {
 protected:
  IEntity& Make(int side) {  // 0: neutral
    IEntity& entity = world.Engine().CreateEntity("Thing");
    if (side) entity.JoinGroup<TeamGroupComponent>(side);
    entity.AddComponentOf<TargetMarkerComponent>();
    return entity;
  }
  test::BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<ContactLogSystem>(); }};
};

}  // namespace

TEST_F(TeamRelationsTest, ShotsDoNotHitTheOwnSide) {
  IEntity &shooter = Make(1), &friendly = Make(1), &hostile = Make(2), &neutral = Make(0);
  // Sized in advance because the ray keeps pointers to the elements; growing the vector later
  // would leave them dangling.
  std::vector<TargetHit> hits(3);
  RayTargetingResult ray;
  int next = 0;
  for (IEntity* entity : {&friendly, &hostile, &neutral}) {
    hits[next].Set(entity->Share(), entity->Share());
    ray.TargetHits.push_back(&hits[next++]);
  }
  TargetingData pass;
  pass.Results = {&ray};
  ResolveHitsEvent resolve(pass);
  shooter.ScheduleEvent(resolve);
  EXPECT_FALSE(hits[0].IsValid);
  EXPECT_TRUE(hits[1].IsValid);
  // A neutral entity shares no side with the shooter, so its hit stays valid like that on an
  // enemy.
  EXPECT_TRUE(hits[2].IsValid);
}

TEST_F(TeamRelationsTest, EntitiesAreMarkedWhileTheyTouchAnEnemy) {
  IEntity &watcher = Make(1), &friendly = Make(1), &hostile = Make(2);
  auto& near = watcher.AddComponentOf<ContactsComponent>();
  // Replaces both lists, runs a frame and reads the marker. The calls build on each other: a false
  // after a true also proves that the marker is taken off again.
  auto hasMet = [&](std::vector<ContactRecord> contacts, std::vector<ContactRecord> further) {
    near.Contacts = std::move(contacts);
    near.FurtherContacts = std::move(further);
    world.Frame();
    return watcher.HasComponentOf<HostileContactMarker>();
  };
  EXPECT_FALSE(hasMet({}, {}));
  // Neither the watcher itself nor a friend counts as an enemy.
  EXPECT_FALSE(hasMet({{watcher.Share()}, {friendly.Share()}}, {}));
  // One enemy is enough, also behind a friend in the list.
  EXPECT_TRUE(hasMet({{friendly.Share()}, {hostile.Share()}}, {}));
  EXPECT_FALSE(hasMet({}, {{friendly.Share()}}));
  EXPECT_TRUE(hasMet({}, {{hostile.Share()}}));
  // The frames above may have told somebody already.
  ContactLogSystem::Told.clear();
  for (IEntity* each : {&watcher, &hostile}) TeamRelations::TellUnlessSame<HostileContactEvent>(*each, watcher);
  // The watcher is skipped, being compared with itself, so only the enemy's id is left.
  EXPECT_EQ(ContactLogSystem::Told, std::vector{hostile.Id()});
  hostile.RemoveComponentOf<TargetMarkerComponent>();
  EXPECT_FALSE(hasMet({{hostile.Share()}}, {})) << "it is no target";
}

TEST_F(TeamRelationsTest, ObjectsOfAVehicleShowItsSide) {
  world.LevelGround();
  IEntity &friendly = Make(1), &hostile = Make(2), &sign = Make(0);
  auto& link = sign.AddComponentOf<ContactLinkComponent>();
  // Links the sign to an entity, runs a frame and returns whether it is marked as friendly and as
  // hostile, in this order.
  auto shows = [&](std::shared_ptr<IEntity> entity) {
    link.Entity = std::move(entity);
    world.Frame();
    return std::pair(sign.HasComponentOf<FriendlyContactMarker>(), sign.HasComponentOf<HostileContactMarker>());
  };
  for (IEntity* vehicle : {&friendly, &hostile})
    vehicle->AddComponentOf<TeamComponent>([&](auto& side) { side.Team = vehicle == &friendly ? 1 : 2; });
  EXPECT_EQ(shows(friendly.Share()), std::pair(true, false)) << "a spectator sees side 1 as friends";
  EXPECT_EQ(shows(hostile.Share()), std::pair(false, true));
  IEntity& player = Make(2);  // has lost the only vehicle
  player.AddComponentOf<LocalPlayerComponent>();
  // The same vehicle that was a friend to the spectator is hostile now, because the player's side
  // 2 counts even without a vehicle.
  EXPECT_EQ(shows(friendly.Share()), std::pair(false, true));
  player.RemoveComponentOf<LocalPlayerComponent>();

  // From here on the side comes from the player's own vehicle, as no entity is marked as the local
  // player by this test any more.
  world.Add({.IsOwn = true, .Side = 1});
  EXPECT_EQ(shows(friendly.Share()), std::pair(true, false));
  EXPECT_EQ(shows(hostile.Share()), std::pair(false, true));
  // Without a linked entity, the marker from the line before must go as well.
  EXPECT_EQ(shows(nullptr), std::pair(false, false));
}

TEST_F(TeamRelationsTest, NamesOfPlayersHaveASignWhileOthersAreNearby) {
  IEntity& person = Make(1);
  person.AddComponentOf<LocalPlayerComponent>();
  IEntity& other = Make(2);
  for (IEntity* player : {&person, &other}) {
    player->AddComponentOf<NameComponent>([](auto& name) { name.Name = "Ada"; });
    // The player is near itself here, which must not earn its own name a sign.
    player->AddComponentOf<ContactsComponent>([&](auto& near) { near.Contacts = {{person.Share()}}; });
  }
  world.Frame();
  // The second frame shows that a name which has its sign does not get another one.
  world.Frame();
  EXPECT_EQ(other.GetComponentOf<NameComponent>().Name, "▲ Ada");
  EXPECT_EQ(person.GetComponentOf<NameComponent>().Name, "Ada");
  other.GetComponentOf<ContactsComponent>().Contacts.clear();
  world.Frame();
  // The sign goes with the contact, and the name is left as it was given.
  EXPECT_EQ(other.GetComponentOf<NameComponent>().Name, "Ada");
}
