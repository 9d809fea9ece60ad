/*
 * Checks the pool that keeps entities after their deletion so that they can be used again under
 * the same id. An entity is created inactive, activated, deleted from the engine and then
 * released, after which it can be activated once more. Released entities that stay unused are
 * purged during later releases, depending on their age and on references from outside. Time comes
 * from the clock of the fixture, which the tests set by hand.
 */
#include "framework/entities/entity_pool.h"

#include "framework/exceptions.h"
#include "framework/framework_test.h"

using namespace game;

namespace {

class PoolGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct Lamp : PlainComponent {
  int Blinks = 0;
};
struct LampNode : Node {
  Has<Lamp> Light;
};
struct FlashEvent : EcsEvent {};
struct BlinkSystem : EntityLookup {
  BlinkSystem() {
    On<&BlinkSystem::Blink>();
    On<&BlinkSystem::Flash>();
  }
  // Adds 10 where a frame adds 1, so the value of Blinks tells which handler ran and how often.
  void Flash(FlashEvent&, LampNode& node) { node.Light->Blinks += 10; }
  void Blink(FrameEvent&, LampNode& node) { ++node.Light->Blinks; }
};
struct DroneTemplate : IEntityTemplate {
  TemplateId Id{77};
};

class EntityPoolTest : public FrameworkTest {
 protected:
  EntityPoolTest() {
    // The template and the system are registered before Start, because a running engine refuses
    // new systems.
    engine.Templates().Register<DroneTemplate>();
    engine.RegisterSystem<BlinkSystem>();
    Start();
  }
  void Delete(IEntity& entity) {
    EntityId id = entity.Id();
    world.DeleteEntity(entity);
    // Ends the frame between deletion and release, so that the entity has left the engine
    // completely before the pool gets it back.
    Frame::Ended().Invoke();
    pool.Release(id);
  }
  EntityPool pool{engine};
};

}  // namespace

TEST_F(EntityPoolTest, ReusesAReleasedEntity) {
  IEntity& entity = pool.Create(77, "drones/one", 5);
  EXPECT_EQ(entity.Name(), "drones/one");
  EXPECT_EQ(Internal(entity).Config()->Path(), "drones/one");
  EXPECT_EQ(Internal(entity).Config()->Template->Id(), 77);
  // A created entity is known to the pool but not to the engine until it is activated.
  EXPECT_FALSE(EntityLookup::HasEntity(5));
  EXPECT_FALSE(EntityLookup::HasEntity(-1)) << "-1 means no entity";
  EXPECT_EQ(pool.TryGetEntity(5), &entity);
  EXPECT_FALSE(pool.IsActive(5));

  // The second round uses the same object again. Adding the lamp would throw if the one from the
  // first round were still there.
  for (int i = 0; i < 2; ++i) {
    pool.Activate(5);
    EXPECT_TRUE(pool.IsActive(5));
    EXPECT_EQ(&EntityLookup::GetEntityById(5), &entity);
    EXPECT_TRUE(entity.HasComponentOf<EntityRegisteredComponent>());
    entity.AddComponentOf<Lamp>();
    EXPECT_TRUE(world.Select<LampNode>().Contains(entity));
    Delete(entity);
    Frame::Ended().Invoke();
    EXPECT_FALSE(world.Select<LampNode>().Contains(entity));
  }
}

TEST_F(EntityPoolTest, ActivatingALiveEntityKeepsItsGroups) {
  IEntity& entity = pool.Create(5);
  entity.AddOwnGroup<PoolGroup>();
  pool.Activate(5);
  pool.Release(5);  // the entity is still registered with the engine
  // The release did not take the entity out of the engine, so it cannot be registered again. The
  // failed call must leave the group index intact, which the last line checks by adding a
  // component.
  EXPECT_THROW(pool.Activate(5), EntityAlreadyRegisteredException);
  entity.AddComponentOf<Lamp>();
  EXPECT_EQ((world.GroupNodesOfType<PoolGroup, LampNode>(entity).size()), 1u);
}

TEST_F(EntityPoolTest, ComponentsAddedWhileReleasedWorkAfterActivation) {
  IEntity& entity = pool.Create(5);
  pool.Activate(5);
  Delete(entity);
  Lamp& lamp = entity.AddComponentOf<Lamp>();
  PoolGroup& group = entity.AddOwnGroup<PoolGroup>();
  pool.Activate(5);
  EntityRoot::Current().Dispatch<FrameFirstHandler>(FrameEvent::Instance());
  // The lamp was added while the entity was outside the engine. Exactly one blink shows that
  // activation registered it once, not twice.
  EXPECT_EQ(lamp.Blinks, 1);
  Delete(entity);
  EXPECT_TRUE(group.Members.empty());
}

TEST_F(EntityPoolTest, DelayedEventsAreCancelledWhenTheEntityIsDeleted) {
  IEntity& entity = pool.Create(5);
  auto& scheduler = Injected<IEngineInternal>()->Scheduler();
  for (int life = 1; life <= 2; ++life) {
    pool.Activate(5);
    Lamp& lamp = entity.AddComponentOf<Lamp>();
    world.NewEventOfType<FlashEvent>().Attach(entity).ScheduleDelayed(life == 1 ? 1 : 0.5f);
    world.NewEventOfType<FlashEvent>().Attach(entity).SchedulePeriodic(2);
    if (life == 1) {
      Delete(entity);
      // This event is scheduled while the entity is released. It must not reach the second life,
      // in which the entity has the same id and address.
      world.NewEventOfType<FlashEvent>().Attach(entity).ScheduleDelayed(0.5f);
      continue;
    }
    scheduler.Tick(1);
    // Only the event delayed by 0.5 in the second life may arrive. If the events scheduled before
    // the second activation had survived, the value would be higher.
    EXPECT_EQ(lamp.Blinks, 10);
    scheduler.Tick(2);
    // The clock is now at 3, so the periodic event of the second life has fired once, at 2. Its
    // next turn would be at 4.
    EXPECT_EQ(lamp.Blinks, 20);
  }
}

TEST_F(EntityPoolTest, RefusesCallsThatDoNotFitTheState) {
  IEntity& entity = pool.Create(5);
  EXPECT_THROW(pool.Create(5), EntityAlreadyRegisteredException);
  // The failed creation must not occupy id 6, which the following checks still treat as unknown.
  EXPECT_THROW(pool.Create(78, "unknown template", 6), TemplateNotFoundException);
  EXPECT_THROW(pool.Activate(6), EntityNotRegisteredException);
  // The entity exists but is not active, so there is nothing to release.
  EXPECT_THROW(pool.Release(5), EntityNotRegisteredException);
  pool.Activate(5);
  EXPECT_THROW(pool.Activate(5), EntityAlreadyActiveException);
  EXPECT_EQ(pool.TryGetEntity(5), &entity);
  EXPECT_EQ(pool.TryGetEntity(6), nullptr);
}

TEST_F(EntityPoolTest, RemovesEntitiesAMinuteAfterTheirRelease) {
  for (EntityId id : {1, 2, 3}) {
    pool.Create(id);
    pool.Activate(id);
  }
  Clocks().Now = 30;
  Delete(*pool.TryGetEntity(1));
  Clocks().Now = 90;  // after exactly a minute, the entity is kept
  Delete(*pool.TryGetEntity(2));
  EXPECT_NE(pool.TryGetEntity(1), nullptr);
  Clocks().Now = 149;
  Clocks().Level = 0;  // a scene is loaded
  pool.Create(4);
  pool.Activate(4);
  // This release starts no purge, so entity 1 stays although it was released 119 seconds ago.
  Delete(*pool.TryGetEntity(4));  // the last purge was 59 seconds ago
  EXPECT_NE(pool.TryGetEntity(1), nullptr);
  Clocks().Now = 150;
  Delete(*pool.TryGetEntity(3));
  // The purge runs again 60 seconds after the one at 90. Entity 1 has been released for 120
  // seconds and goes; entity 2 has been released for exactly 60 and stays.
  EXPECT_EQ(pool.TryGetEntity(1), nullptr);
  EXPECT_NE(pool.TryGetEntity(2), nullptr);
}

TEST_F(EntityPoolTest, AReferencedEntityIsReusedEvenAfterAMinute) {
  for (EntityId id : {1, 2}) {
    pool.Create(id);
    pool.Activate(id);
  }
  Delete(*pool.TryGetEntity(1));
  // This reference from outside keeps the entity in the pool through the purge. Without it the id
  // could later belong to a second object while the old one is still in use.
  const std::shared_ptr<IEntity> spokenOf = pool.TryGetEntity(1)->Share();
  Clocks().Now = 100;
  // The age of entity 1 is checked during this release, not by a timer.
  Delete(*pool.TryGetEntity(2));
  EXPECT_EQ(pool.TryGetEntity(1), spokenOf.get());
}
