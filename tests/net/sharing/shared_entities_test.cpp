// Tests what the client and the server tell each other, over a real connection.

#include "framework/entities/entity_builder.h"
#include "framework/entities/template_registry.h"
#include "support/network_test.h"

using namespace game;

namespace {

struct Health : EcsComponent, SharedMarker {
  std::int32_t Points = 0;
  std::optional<std::string> Title;
  FIELDS(EcsComponent, Points, Title)
};
struct Paint : PlainComponent, SharedMarker {
  std::string Color;
  FIELDS(PlainComponent, Color)
};
// Without SharedMarker a component stays on the client, and adding one sends nothing.
struct LocalNote : PlainComponent {};
struct HitEvent : EcsEvent, SharedMarker {
  std::int32_t Damage = 0;
  std::optional<std::shared_ptr<IEntity>> Shooter;
  FIELDS(EcsEvent, Damage, Shooter)
};
struct LocalEvent : EcsEvent {};
// An enum class without a stated type is as wide as an int. An event with this field cannot be
// sent, and the step that tries it throws.
enum class WideGear { One };
struct UnwritableEvent : EcsEvent, SharedMarker {
  WideGear Gear{};
  FIELDS(EcsEvent, Gear)
};
class CrewGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
// An entity that is shared with this template and an empty name is called "Tank".
struct TankTemplate : IEntityTemplate {
  TemplateId Id{77};
};
REGISTER(Health);
REGISTER(Paint);
REGISTER(HitEvent);
REGISTER(UnwritableEvent);
REGISTER(CrewGroup);

// What HealthSystem has seen, in order. It is global because the engine creates the system, so a
// test has no object to ask.
std::string trace;
// Empties the trace as well, so each check sees only what happened since the last one.
std::string Taken() { return std::exchange(trace, {}); }
// Runs inside each handled hit. The event is passed by reference, so a test can change it or throw
// from here.
std::function<void(HitEvent&, IEntity&)> onHit;

class HealthSystem : public EntityLookup {
 public:
  struct HealthNode : Node {
    Has<Health> Value;
  };
  HealthSystem() {
    On<&HealthSystem::Appear>();
    On<&HealthSystem::Vanish>();
    On<&HealthSystem::Hit>();
    On<&HealthSystem::Hear>();
  }
  void Appear(ComponentAddedEvent& event, HealthNode& node) { trace += FormatText("+{0} ", node.Value->Points); }
  // The component can still be read while it is being removed, so the trace shows its last value.
  void Vanish(ComponentRemovedEvent& event, HealthNode& node) { trace += FormatText("-{0} ", node.Value->Points); }
  // Runs once for each target that has a Health, so an event for two such entities leaves two
  // entries.
  void Hit(HitEvent& event, Each<HealthNode> node) {
    // The entry is written before onHit runs, so a hit whose action throws is still in the trace.
    trace += FormatText("hit{0} ", event.Damage);
    if (onHit) onHit(event, *node->Entity);
  }
  void Hear(ServerNotifyEvent& event) { trace += "heard "; }
};

// Creates an object and sets one field, which is chosen by a member pointer.
template <class T>
std::shared_ptr<T> Made(auto T::* field, auto value) {
  auto object = std::make_shared<T>();
  (*object).*field = value;
  return object;
}
std::shared_ptr<Health> Points(int points) { return Made<Health>(&Health::Points, points); }
std::shared_ptr<HitEvent> Damage(int damage) { return Made<HitEvent>(&HitEvent::Damage, damage); }

class SharedEntities : public NetworkTest {
 protected:
  SharedEntities() {
    engine.RegisterSystem<HealthSystem>();
    Start();
    // Drops whatever starting has left in the trace.
    Taken();
    // Wraps the handler of NetworkTest instead of replacing it. The old one is copied into before
    // and runs first, then the client's commands are recorded.
    server.OnConnect = [this, before = server.OnConnect](ServerClient& client) {
      before(client);
      client.OnCommand = [this](INetCommand& command) {
        // Twelve letters are enough to tell the commands apart: ComponentAddCommand becomes
        // "ComponentAdd" and ComponentChangeCommand "ComponentCha".
        heard += std::string(ClassOf(command).Name.substr(0, 12)) + " ";
      };
    };
  }
  // The actions refer to local variables of a test, so they must not outlive it.
  ~SharedEntities() override { onHit = nullptr; }

  // The client's entity. It has to exist, because the pointer is not checked.
  IEntity& Entity(EntityId id) { return *Entities().TryGetEntity(id); }

  std::string heard;
};

}  // namespace

TEST_F(SharedEntities, EntitiesFollowTheServersChanges) {
  Connect();
  // Both entities get a CrewGroup with the key 7, which makes them members of one group.
  auto& tank = remote->Share(7, {Points(100), std::make_shared<CrewGroup>(7)}, "tank");
  auto& gun = remote->Share(8, {std::make_shared<CrewGroup>(7)});
  Settle();
  EXPECT_EQ(Taken(), "+100 ");
  EXPECT_TRUE(Entities().IsActive(7));
  EXPECT_EQ(Entity(7).Name(), "tank");
  EXPECT_TRUE(Entity(7).IsInSameGroup<CrewGroup>(Entity(8)));
  EXPECT_EQ(Entity(7).GetComponentOf<CrewGroup>().Members.size(), 2u);

  Health* health = &Entity(7).GetComponentOf<Health>();
  remote->Change<Health>(tank, [](Health& h) { h.Points = 60, h.Title = "hurt"; });
  remote->Add(gun, Points(5));
  remote->Send(Damage(40), {&tank, &gun});
  remote->Remove<Health>(gun);
  Settle();
  // The order matches the order of sending: the gun has its Health before the hit and loses it
  // afterwards. The change of the tank adds no entry, as it neither adds nor removes a component.
  EXPECT_EQ(Taken(), "+5 hit40 hit40 -5 ");
  EXPECT_EQ(&Entity(7).GetComponentOf<Health>(), health);  // the same object with new values
  EXPECT_EQ(health->Points, 60);
  EXPECT_EQ(health->Title, "hurt");

  remote->Unshare(7);
  Settle();
  // 60 rather than 100, because the entity leaves with its changed value.
  EXPECT_EQ(Taken(), "-60 ");
  EXPECT_FALSE(Entities().IsActive(7));
  EXPECT_EQ(heard, "");  // no change was sent back to the server
}

TEST_F(SharedEntities, CommandsForADeletedEntityAreIgnored) {
  Connect();
  auto& tank = remote->Share(7, {Points(100)});
  Settle();
  // Only the client deletes the entity. The server still has it and goes on sending commands for
  // it.
  world.DeleteEntity(Entity(7));
  remote->Change<Health>(tank, [](Health& health) { health.Points = 60; });
  remote->Add(tank, std::make_shared<Paint>());
  remote->Remove<Health>(tank);
  remote->Send(Damage(40), {&tank});
  remote->Unshare(7);
  // The same id is shared anew and must work again, so +5 is the only entry after the deletion.
  remote->Share(7, {Points(5)});
  EXPECT_NO_THROW(Settle());
  EXPECT_EQ(Taken(), "+100 -100 +5 ");
}

TEST_F(SharedEntities, ClientAndServerCanChangeAComponentAtTheSameTime) {
  Connect();
  auto& tank = remote->Share(7, {Points(100)});
  Settle();
  Entity(7).RemoveComponentOf<Health>();  // the server also removes it before the message arrives
  remote->Remove<Health>(tank);
  EXPECT_NO_THROW(Settle());
  EXPECT_EQ(Taken(), "+100 -100 ");

  Entity(7).AddComponent(Points(1));  // both sides add one; the server's component is kept
  remote->Add(tank, Points(2));
  EXPECT_NO_THROW(Settle());
  // The client's own component is removed before the server's is added, so the system sees a
  // complete exchange.
  EXPECT_EQ(Taken(), "+1 -1 +2 ");

  Entity(7).RemoveComponentOf<Health>();
  remote->Change<Health>(tank, [](Health& health) { health.Points = 3; });
  EXPECT_NO_THROW(Settle());
  // A change for a component that the client no longer has adds it with the new value.
  EXPECT_EQ(Taken(), "-2 +3 ");
}

TEST_F(SharedEntities, EntityCanChangeItsGroup) {
  Connect();
  auto& tank = remote->Share(7, {std::make_shared<CrewGroup>(1)});
  remote->Share(8, {std::make_shared<CrewGroup>(1)});
  remote->Share(9, {std::make_shared<CrewGroup>(2)});
  Settle();
  // This changes the entity on the server only. The clients learn of it through SendChange.
  tank.ReplaceComponent(std::make_shared<CrewGroup>(2));
  remote->SendChange(tank, ClassOf<CrewGroup>());
  Settle();
  EXPECT_EQ(Entity(8).GetComponentOf<CrewGroup>().Members.ToList(), std::vector{&Entity(8)});
  // Entity 7 joined last, so it comes after 9.
  EXPECT_EQ(Entity(7).GetComponentOf<CrewGroup>().Members.ToList(), (std::vector{&Entity(9), &Entity(7)}));
}

TEST_F(SharedEntities, ChangesOfAFrameAreSentAsOneBlock) {
  Connect();
  remote->Share(7, {Points(100)});
  remote->Share(9, {Points(50)});
  Settle();
  // The server does not know this entity, so neither its components nor events for it alone may be
  // sent.
  IEntity& local = world.CreateEntity("local");
  std::vector<EntityPointer> targets;
  std::int32_t damage = 0;
  remote->OnEvent = [&](EcsEvent& event, const std::vector<EntityPointer>& to) {
    damage = Cast<HitEvent>(event).Damage;
    targets = to;
  };
  // Changes the event in the client's own handler. The server must still receive 3.
  onHit = [](HitEvent& event, IEntity&) { event.Damage = 0; };

  HitEvent hit;
  hit.Damage = 3;
  hit.Shooter = Entity(9).Share();
  // The server can be told of two of these three targets. The local one is left out.
  world.NewEvent(hit).Attach(Entity(7)).Attach(local).Attach(Entity(9)).Schedule();
  world.ScheduleEvent(LocalEvent(), Entity(7));
  world.ScheduleEvent(hit, local);
  Entity(7).AddComponentOf<Paint>([](Paint& paint) { paint.Color = "red"; });
  Entity(7).AddComponentOf<LocalNote>();
  local.AddComponentOf<Paint>();
  Entity(7).GetComponentOf<Health>().Points = 99;
  // Writing the field alone sends nothing. This call marks the component as changed.
  Entity(7).GetComponentOf<Health>().NotifyChanged();
  Entity(9).RemoveComponentOf<Health>();
  Settle();

  // One command each for the hit, the Paint, the changed Health and the removed Health of entity
  // 9. LocalEvent, LocalNote and everything that concerns only the local entity are missing.
  EXPECT_EQ(heard, "SendEventCom ComponentAdd ComponentCha ComponentRem ");
  EXPECT_EQ(damage, 3);  // the value when the event was sent
  ASSERT_EQ(targets.size(), 2u);
  EXPECT_EQ(targets[0].get(), &remote->Get(7));
  EXPECT_EQ(targets[1].get(), &remote->Get(9));
  EXPECT_EQ(remote->Get(7).GetComponentOf<Paint>().Color, "red");
  EXPECT_EQ(remote->Get(7).GetComponentOf<Health>().Points, 99);
  EXPECT_FALSE(remote->Get(9).HasComponentOf<Health>());

  heard.clear();
  // With this component the entity's changes stay on the client, so the removal of Paint is not
  // heard.
  Entity(7).AddComponentOf<LocalOnlyComponent>();
  Entity(7).RemoveComponentOf<Paint>();
  // Deleting a shared entity on the client is not reported either. The server still has it and can
  // unshare it later.
  world.DeleteEntity(Entity(9));
  Settle();
  EXPECT_EQ(heard, "");
  remote->Unshare(9);
  Settle();
  EXPECT_FALSE(Entities().IsActive(9));

  remote->Unshare(7);  // the following messages arrive too late
  Entity(7).RemoveComponentOf<Health>();
  Entity(7).AddComponentOf<Paint>();
  world.ScheduleEvent(hit, Entity(7));
  Settle();
  EXPECT_EQ(heard, "");
  EXPECT_TRUE(Client().IsConnected());
}

TEST_F(SharedEntities, RefusedChangeHasNoEffectOnTheServer) {
  Connect();
  auto& tank = remote->Share(7, {Points(100)});
  Settle();
  int refused = 0;
  // The counter is already 1 at the first comparison, so this refuses every command and counts
  // them at the same time.
  remote->Allows = [&](INetCommand&) { return ++refused == 0; };
  Entity(7).GetComponentOf<Health>().Points = 1;
  Entity(7).GetComponentOf<Health>().NotifyChanged();
  Settle();
  EXPECT_EQ(refused, 1);
  EXPECT_EQ(tank.GetComponentOf<Health>().Points, 100);
}

TEST_F(SharedEntities, EntityGetsItsTemplateFromTheServer) {
  engine.Templates().Register<TankTemplate>();
  auto config = std::make_shared<EntityConfig>();
  config->Template = engine.Templates().TemplateFor(77);
  config->PathText = "tanks/heavy";
  Connect();
  remote->Share(1, {}, "", config);
  remote->Share(2, {}, "text", config);
  Settle();
  // Entity 1 came with an empty name and takes that of its template. Entity 2 keeps its own.
  EXPECT_EQ(Entity(1).Name(), "Tank");
  EXPECT_EQ(Entity(2).Name(), "text");
  EXPECT_EQ(Internal(Entity(1)).Config()->Template, config->Template);
  EXPECT_EQ(Internal(Entity(1)).Config()->PathText, "tanks/heavy");
}

TEST_F(SharedEntities, EventWithADuplicateTargetIsHandledOnce) {
  Connect();
  auto& target = remote->Share(7, {Points(1)});
  Settle();
  int hits = 0;
  onHit = [&](HitEvent&, IEntity&) { ++hits; };
  remote->Send(Damage(1), {&target, &target});
  Settle();
  EXPECT_EQ(hits, 1);
  EXPECT_TRUE(Client().IsConnected());
}

// The order of the targets does not matter for equality, but their number and identity do.
TEST_F(SharedEntities, CommandsWithTheSameEntitiesAreEqual) {
  auto a = std::make_shared<ServerEntity>(1), b = std::make_shared<ServerEntity>(2);
  SendEventCommand first, second;
  first.Entities = {a, b};
  second.Entities = {b, a};
  EXPECT_TRUE(first == second);
  second.Entities = {b};
  EXPECT_FALSE(first == second);
}

TEST_F(SharedEntities, EventCanReferToAnEntityBeforeItIsShared) {
  Connect();
  auto& target = remote->Share(7, {Points(1)});
  auto hit = Damage(1);
  // The client has never heard of entity 12 when the event arrives.
  hit->Shooter = std::make_shared<ServerEntity>(12);
  IEntity* shooter = nullptr;
  onHit = [&](HitEvent& event, IEntity&) { shooter = event.Shooter->get(); };
  remote->Send(hit, {&target});
  Settle();
  // The client makes an inactive entity for the unknown id. Sharing it later activates this same
  // object, so a reference kept from the event stays valid.
  ASSERT_TRUE(shooter);
  EXPECT_EQ(shooter->Id(), 12);
  EXPECT_FALSE(Entities().IsActive(12));
  remote->Share(12, {Points(2)});
  Settle();
  EXPECT_EQ(&Entity(12), shooter);
  EXPECT_TRUE(Entities().IsActive(12));
}

TEST_F(SharedEntities, ComponentsArriveOneByOneInSplitMode) {
  // Switched on before the entity arrives, so that its components come separately.
  Client().SetSplitComposite(true);
  Connect();
  remote->Share(7, {Points(3), std::make_shared<Paint>()});
  remote->Notify(Points(1));
  Settle();
  EXPECT_EQ(Taken(), "heard +3 ");  // a notice is handled before the rest of its block
  EXPECT_TRUE(Entity(7).HasComponentOf<Paint>());
}

TEST_F(SharedEntities, FailedCommandDoesNotStopTheOthers) {
  Connect();
  auto& tank = remote->Share(7, {Points(1)});
  Settle();
  Taken();
  onHit = [](HitEvent& event, IEntity&) {
    if (event.Damage == 2) throw InvalidOperationError("no");
  };
  for (int damage : {1, 2, 3}) remote->Send(Damage(damage), {&tank});
  int failures = 0;
  // Steps by hand, because the error leaves Step and has to be caught for the loop to go on. The
  // limit of 200 rounds ends the test if a hit never arrives.
  for (int i = 0; i < 200 && trace != "hit1 hit2 hit3 "; ++i) {
    try {
      Step();
      usleep(100);
    } catch (const Error&) {
      ++failures;
    }
  }
  EXPECT_EQ(Taken(), "hit1 hit2 hit3 ");
  EXPECT_EQ(failures, 1);
  EXPECT_TRUE(Client().IsConnected());

  // The first event cannot be written and makes the step throw, but the second must still reach
  // the server.
  world.ScheduleEvent(UnwritableEvent(), Entity(7));
  world.ScheduleEvent(*Damage(4), Entity(7));
  EXPECT_THROW(Step(), Error);
  Settle();
  EXPECT_EQ(heard, "SendEventCom ");
}

TEST_F(SharedEntities, CommandsWaitWhenTheTimeOfTheFrameIsUp) {
  Connect();
  auto& tank = remote->Share(7, {Points(1)});
  Settle();
  Taken();
  // The test moves the wall time itself from here on, so the result does not depend on the speed
  // of the machine.
  Clocks().Wall = WallClock::Now();
  // The clock counts in units of 100 ns: 60000 of them are 6 ms.
  onHit = [](HitEvent&, IEntity&) { Clocks().Wall += 60000; };  // each event takes 6 ms
  budgetMs = 10;
  pendingDelayMs = 1000;
  for (int damage : {1, 2, 3}) remote->Send(Damage(damage), {&tank});
  // Splits the hits into two blocks, 1 to 3 and 4 to 7.
  remote->EndBlock();
  for (int damage : {4, 5, 6, 7}) remote->Send(Damage(damage), {&tank});
  Until([] { return !trace.empty(); });
  // 6 ms have passed after the first hit and 12 ms after the second, which is over the budget of
  // 10 ms. The rest waits.
  EXPECT_EQ(Taken(), "hit1 hit2 ");
  Step();
  // The budget covers the frame and not the block: hit 3 ends the first block and hit 4 begins the
  // second.
  EXPECT_EQ(Taken(), "hit3 hit4 ");
  Clocks().Wall += 20000000;  // longer than the allowed delay
  Step();
  // 20000000 units are 2 s, more than the allowed 1000 ms. All waiting commands now run, although
  // they take 18 ms.
  EXPECT_EQ(Taken(), "hit5 hit6 hit7 ");
}
