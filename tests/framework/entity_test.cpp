// Tests what happens when components are added and removed, and when entities are deleted.

#include "framework/entity.h"

#include <gtest/gtest.h>

#include "framework/engine/internal_systems.h"
#include "framework/engine_world.h"
#include "framework/exceptions.h"

using namespace game;

namespace {

struct Alpha : PlainComponent {
  int Value = 0;
};
struct Zeta : PlainComponent {};
struct Ghost : PlainComponent {};
// With this marker, adding a second component of the type is ignored instead of raising an error.
struct Tolerant : PlainComponent, TolerantComponentMarker {};
class SideGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
REGISTER(SideGroup);

std::string trace;
// Puts spaces between words but none at the end, so a test can compare the whole sequence as one
// string.
void Note(std::string_view word) { trace += (trace.empty() ? "" : " ") + std::string(word); }
std::string Taken() { return std::exchange(trace, {}); }

struct PairNode : Node {
  Has<Alpha> First;
  Has<Zeta> Second;
};
struct AloneNode : Node {
  Has<Alpha> First;
  // The node exists while Ghost is absent, so adding that component removes the node and removing
  // it brings the node back.
  Lacks<Ghost> Visible;
};
struct EmptyHandedNode : Node {
  // Has no required component, so even an entity without components matches.
  Lacks<Alpha> First;
};

class PairSystem : public EntityLookup {
 public:
  PairSystem() {
    On<&PairSystem::Appear>();
    OnLate<&PairSystem::AppearLate>();
    On<&PairSystem::Vanish>();
    On<&PairSystem::Team>();
  }
  void Appear(ComponentAddedEvent&, PairNode& node) { Note("added"); }
  void AppearLate(ComponentAddedEvent&, PairNode& node) { Note("late"); }
  // Reads the value of the component that is being removed, which proves that it is still
  // reachable in removal handlers.
  void Vanish(ComponentRemovedEvent&, PairNode& node) { Note("removed" + std::to_string(node.First->Value)); }
  // Needs both the node and the group, so it runs when the later of the two arrives. The entity
  // counts as one of its own mates.
  void Team(ComponentAddedEvent&, AloneNode& node, Joined<SideGroup, NodeList<AloneNode>> mates) {
    Note("team" + std::to_string(mates.size()));
  }
};

/// Records the reported changes, and whether the node index lists the entity at that moment.
struct Listener : IComponentListener, IEntityListener {
  void OnComponentAdded(IEntity&, IComponent& component) override { Note("+" + std::string(ClassOf(component).Name)); }
  void OnComponentRemoving(IEntity& entity, IComponent& component) override {
    // The word gone would appear if the component had already left the entity at the time of the
    // report.
    Note("-" + std::string(ClassOf(component).Name) + (entity.HasComponent(ClassOf(component)) ? "" : "gone"));
  }
  void OnComponentChanged(IEntity&, IComponent& component) override {
    Note("~" + std::string(ClassOf(component).Name));
  }
  void OnNodeAdded(IEntity& entity, const NodeDescription& description) override {
    Report("node", entity, description);
  }
  void OnNodeRemoved(IEntity& entity, const NodeDescription& description) override {
    Report("nodeless", entity, description);
  }
  void OnEntityDeleted(IEntity&) override { Note("deleted"); }
  void Report(std::string word, IEntity& entity, const NodeDescription& description) {
    // Changes of Alpha also affect other nodes, such as AloneNode. Comparing the address of the
    // description keeps those out of the trace.
    if (&description != NodeClassOf<PairNode>().Description) return;
    // A question mark means that the index does not list the entity at that moment. The tests
    // expect none, not even for a removed node.
    Note(word + (IEngine::Select<PairNode>().Contains(entity) ? "" : "?"));
  }
};

}  // namespace

class Components : public testing::Test {
 protected:
  EngineWorld world = EngineWorld::With<PairSystem>();
  IEntity& entity = world.Make<>("x");
  Listener listener;
  void SetUp() override {
    (*world).AddComponentListener(listener);
    // The entity was made before the listener was attached, so its creation is not reported.
    Internal(entity).AddListener(listener);
    Taken();
  }
  void TearDown() override { Taken(); }
};

TEST_F(Components, ChangesAreReportedInOrder) {
  entity.AddComponentOf<Alpha>([](Alpha& alpha) { alpha.Value = 7; });
  EXPECT_EQ(Taken(), "+Alpha");
  entity.AddComponentOf<Zeta>();
  // The node enters the index first, then the listeners are told, then the handlers run and the
  // late ones come last. A listener or handler can therefore already find the entity by its node.
  EXPECT_EQ(Taken(), "node +Zeta added late");
  entity.RemoveComponentOf<Alpha>();
  // Removal goes the other way: the node leaves the index after the listeners and handlers, which
  // can still use it.
  EXPECT_EQ(Taken(), "-Alpha removed7 nodeless");
  Internal(entity).AddComponentInternal(std::make_shared<Alpha>());
  EXPECT_EQ(Taken(), "node added late");  // component listeners are not notified
}

TEST_F(Components, CannotBeAddedTwiceOrRemovedWhenMissing) {
  entity.AddComponentOf<Alpha>();
  auto rejected = std::make_shared<Alpha>();
  EXPECT_THROW(entity.AddComponent(rejected), ComponentAlreadyPresentException);
  EXPECT_THROW(entity.RemoveComponentOf<Zeta>(), ComponentNotFoundException);
  EXPECT_THROW(entity.GetComponentOf<Zeta>(), ComponentNotFoundException);
  EXPECT_THROW(entity.ReplaceComponent(std::make_shared<Zeta>()), ComponentNotFoundException);
  EXPECT_EQ(entity.TryGetComponentOf<Zeta>(), nullptr);

  auto& first = entity.AddComponentOf<Tolerant>();
  // The call is accepted, but the first component stays in place, as the next line checks by
  // address.
  entity.AddComponent(std::make_shared<Tolerant>());
  EXPECT_EQ(&entity.GetComponentOf<Tolerant>(), &first);

  // A refused group must not have the entity as a member.
  entity.JoinGroup<SideGroup>(1);
  // Key 2 makes a different group from key 1, so the entity cannot join it while it is in the
  // first.
  SideGroup& second = world.Make<>().JoinGroup<SideGroup>(2);
  EXPECT_THROW(second.AddTo(entity), ComponentAlreadyPresentException);
  // The one member is the entity that made the group.
  EXPECT_EQ(second.Members.size(), 1u);
}

TEST_F(Components, LoseTheirOwnerWhenReplaced) {
  struct Owned : EcsComponent {};
  auto first = std::make_shared<Owned>(), second = std::make_shared<Owned>();
  entity.AddComponent(first);
  entity.ReplaceComponent(second);
  // A replaced component must let go of its owner, since it could otherwise report changes for an
  // entity it no longer belongs to.
  EXPECT_EQ(first->Owner, nullptr);
  EXPECT_EQ(second->Owner, &entity);
  EXPECT_THROW(entity.ReplaceComponent(nullptr), NullReferenceError);
}

TEST_F(Components, CanBeWrittenUntilTheFrameEndsEvenIfIgnored) {
  entity.AddComponentOf<Tolerant>();
  auto second = std::make_shared<Tolerant>();
  // The weak pointer does not keep the component alive. As the shared pointer is moved into the
  // call below, the test itself holds no reference and expired tells whether the framework still
  // has one.
  std::weak_ptr<Tolerant> dropped = second;
  entity.AddComponent(std::move(second));  // ignored, but the caller of AddComponentOf may still have a reference
  EXPECT_FALSE(dropped.expired());
  (*world).EndFrame();
  EXPECT_TRUE(dropped.expired());
}

TEST_F(Components, ChangeTheNodesThatExcludeThem) {
  entity.AddComponentOf<Alpha>();
  EXPECT_TRUE(IEngine::Select<AloneNode>().Contains(entity));
  entity.AddComponentOf<Ghost>();
  EXPECT_FALSE(IEngine::Select<AloneNode>().Contains(entity));
  entity.RemoveComponentOf<Ghost>();
  EXPECT_TRUE(IEngine::Select<AloneNode>().Contains(entity));
  EXPECT_FALSE(IEngine::Select<EmptyHandedNode>().Contains(entity));
  EXPECT_TRUE(IEngine::Select<EmptyHandedNode>().Contains(world.Make<>()));
}

TEST_F(Components, AddedEventWaitsForTheGroup) {
  entity.AddComponentOf<Alpha>();
  // Alpha completes the node, but Team needs a joined group as well and is not called yet.
  EXPECT_EQ(Taken(), "+Alpha");
  // Joining the group completes the arguments of Team, so the handler runs now, with the entity as
  // the single mate.
  entity.JoinGroup<SideGroup>(5);
  EXPECT_EQ(Taken(), "+SideGroup team1");
  IEntity& mate = world.Make<>();
  mate.JoinGroup<SideGroup>(5);
  Taken();
  mate.AddComponentOf<Alpha>();
  // Here the group was joined first and the component completes the node. Team runs once, for the
  // new mate and not again for the entity that was already there.
  EXPECT_EQ(Taken(), "+Alpha team2");
}

TEST_F(Components, AreReplacedInExistingNodes) {
  entity.AddComponentOf<Alpha>();
  auto& node = IEngine::NodeOfEntity<AloneNode>(entity);
  auto next = std::make_shared<Alpha>();
  next->Value = 3;
  Taken();
  entity.ReplaceComponent(next);
  // The reference to the node was taken before the replacement and stays valid. The node shows the
  // new component.
  EXPECT_EQ(node.First->Value, 3);
  // A replacement is neither a removal nor an addition, so neither the listeners nor the handlers
  // hear of it.
  EXPECT_EQ(Taken(), "");
  EXPECT_THROW(IEngine::NodeOfEntity<PairNode>(entity), EntityNodeMismatchException);
}

TEST_F(Components, AreReadableUntilTheFrameEnds) {
  // The comma expression adds the component before the node is requested; without it the node
  // would not exist yet.
  auto& node = IEngine::NodeOfEntity<AloneNode>((entity.AddComponentOf<Alpha>(), entity));
  entity.RemoveComponentOf<Alpha>();
  EXPECT_EQ(node.First->Value, 0);
  (*world).EndFrame();
  // When the frame has ended, a node kept for too long raises an error on access instead of giving
  // an old value.
  EXPECT_THROW(void(node.First->Value), NullReferenceError);
}

TEST_F(Components, ReportChangesToTheirOwner) {
  struct Ammo : EcsComponent {};
  Ammo loose;
  loose.NotifyChanged();  // has no effect without an owner
  auto& ammo = entity.AddComponentOf<Ammo>();
  auto next = std::make_shared<Ammo>();
  entity.ReplaceComponent(next);
  Taken();
  // The new component received its owner through the replacement, so its change is reported for
  // the entity.
  next->NotifyChanged();
  EXPECT_EQ(Taken(), "~Ammo");
  world->DeleteEntity(entity);
  // Deleting the entity clears the owner too, so a component held from outside no longer points to
  // it.
  EXPECT_EQ(next->Owner, nullptr);
  EXPECT_NE(&ammo, next.get());
}

namespace {

struct CountEvent : EcsEvent {
  // Carries the result back: Send returns the event after the handlers have filled it in.
  int Mates = 0;
};
class CountSystem : public EntityLookup {
 public:
  CountSystem() { On<&CountSystem::Count>(), On<&CountSystem::Left>(); }
  void Count(CountEvent& event, Node& target, Joined<SideGroup, NodeList<AloneNode>> mates) {
    event.Mates = static_cast<int>(mates.size());
  }
  struct MemberNode : Node {
    Has<SideGroup> Side;
  };
  void Left(ComponentRemovedEvent&, MemberNode& member) {
    // The list is fetched once before the loop. Each event starts a search through the group while
    // the removal of a member is still in progress.
    for (IEntity* entity : member.Side->Members.ToList()) ScheduleEventOfType<CountEvent>(*entity);
  }
};

}  // namespace

TEST(Groups, MembersWithTheSameKeyShareOneGroup) {
  auto world = EngineWorld::With<CountSystem>();
  IEntity &a = world.Make<Alpha>("a"), &b = world.Make<Alpha>("b"), &c = world.Make<Alpha>("c");
  SideGroup& side = a.AddOwnGroup<SideGroup>();
  // The temporary group has the same key as the group of a, so b joins the existing one and the
  // temporary is not used as its component.
  SideGroup(a).AddTo(b);
  c.AddComponent(std::make_shared<SideGroup>(a));
  EXPECT_EQ(&b.GetComponentOf<SideGroup>(), &side);
  EXPECT_EQ(&c.GetComponentOf<SideGroup>(), &side);
  EXPECT_TRUE(b.IsInSameGroup<SideGroup>(c));
  // An entity without the group gives false and not an error.
  EXPECT_FALSE(b.IsInSameGroup<SideGroup>(world.Make<>()));
  EXPECT_EQ((IEngine::GroupNodesOfType<SideGroup, AloneNode>(a).size()), 3u);

  // The removal handler sends an event that reads the group. The removed entity must not stay in the group's index.
  b.RemoveComponentOf<SideGroup>();
  // Three members minus b leaves 2. Deleting c below has the same effect as removing its group and
  // leaves 1.
  EXPECT_EQ(world.Send(CountEvent(), {&a}).Mates, 2);
  world->DeleteEntity(c);
  EXPECT_EQ(world.Send(CountEvent(), {&a}).Mates, 1);
  EXPECT_EQ(side.Members.ToList(), std::vector<IEntity*>{&a});
  // Alpha is a component but not a group, and this call checks that when the program runs.
  EXPECT_THROW(IEngine::GroupNodesChecked<AloneNode>(a, ClassOf<Alpha>()), NotAGroupTypeException);
}

namespace {

class DeathSystem : public EntityLookup {
 public:
  struct AlphaNode : Node {
    Has<Alpha> Part;
  };
  struct ZetaNode : Node {
    Has<Zeta> Part;
  };
  DeathSystem() { On<&DeathSystem::LoseZeta>(), On<&DeathSystem::LoseAlpha>(), On<&DeathSystem::Step>(); }
  // The word late would mean that the entity had already lost its registration when its removal
  // handlers ran.
  void LoseZeta(ComponentRemovedEvent&, ZetaNode& node) { Note(HasEntity(node.Entity->Id()) ? "zeta" : "late"); }
  void LoseAlpha(ComponentRemovedEvent&, AlphaNode& node) { Note("alpha" + std::to_string(node.Part->Value)); }
  void Step(FrameEvent&, AlphaNode& node) { Note("step"); }
};

}  // namespace

TEST(Deletion, RunsTheRemovalHandlersFirst) {
  auto world = EngineWorld::With<DeathSystem>();
  IEntity& entity = world.Make<Zeta, Alpha>();
  EntityId id = entity.Id();
  Taken();
  world.Dispatch<FrameFirstHandler>(FrameEvent::Instance());
  world->DeleteEntity(entity);
  world.Dispatch<FrameFirstHandler>(FrameEvent::Instance());
  // The single step comes from the frame before the deletion; the second frame finds no node.
  // Alpha is removed before Zeta although Zeta was added first.
  EXPECT_EQ(Taken(), "step alpha0 zeta");
  EXPECT_FALSE(EntityLookup::HasEntity(id));
  EXPECT_THROW(EntityLookup::GetEntityById(id), KeyNotFoundError);
  EXPECT_THROW(world->DeleteEntity(entity), EntityNotRegisteredException);
}

namespace {

/// Removes the other component when one is removed, and can delete the entity.
class PartnerSystem : public EntityLookup {
 public:
  PartnerSystem() { On<&PartnerSystem::LoseZeta>(), On<&PartnerSystem::LoseAlpha>(); }
  void LoseAlpha(ComponentRemovedEvent&, DeathSystem::AlphaNode& node) {
    Note("alpha");
    // Removes the partner while the first removal is still running. The handler of the partner
    // then asks for the first component again, and that nested call must not start its handlers a
    // second time.
    node.Entity->RemoveComponentIfPresent<Zeta>();
  }
  void LoseZeta(ComponentRemovedEvent&, DeathSystem::ZetaNode& node) {
    Note("zeta");
    node.Entity->RemoveComponentIfPresent<Alpha>();
    // During a deletion this asks for the same entity to be deleted again, from inside its own
    // removal handlers.
    if (DeletesEntity) DeleteEntity(*node.Entity);
  }
  static inline bool DeletesEntity = false;
};

}  // namespace

TEST(Deletion, FinishesWhenHandlersRemoveEachOthersComponents) {
  auto world = EngineWorld::With<PartnerSystem>();
  IEntity& entity = world.Make<Zeta, Alpha>();
  entity.RemoveComponentOf<Alpha>();
  // Each handler runs once although each one removes the component of the other. A repeated word
  // would show that a component under removal was removed again.
  EXPECT_EQ(Taken(), "alpha zeta");
  EXPECT_FALSE(entity.HasComponentOf<Zeta>());

  PartnerSystem::DeletesEntity = true;
  IEntity& second = world.Make<Zeta, Alpha>();
  world->DeleteEntity(second);
  // The nested call to delete adds no further calls of the handlers, and the outer deletion still
  // completes.
  EXPECT_EQ(Taken(), "alpha zeta");
  EXPECT_FALSE(second.IsAlive());
  // The flag is static and would otherwise change later tests that use this system.
  PartnerSystem::DeletesEntity = false;
}

TEST(Deletion, FreesCyclesButKeepsReferencedEntities) {
  struct Friend : PlainComponent {
    std::shared_ptr<IEntity> Other;
  };
  std::weak_ptr<IEntity> first, second;
  std::shared_ptr<IEntity> survivor;
  {
    auto world = EngineWorld::With<>();
    IEntity &a = world.Make<Friend>(), &b = world.Make<Friend>();
    // The two entities now own each other. Reference counts alone would not free them, so the
    // components have to be dropped at some point.
    a.GetComponentOf<Friend>().Other = b.Share();
    b.GetComponentOf<Friend>().Other = a.Share();
    // These are weak pointers, so they show when the entities are freed without keeping them
    // alive.
    first = a.Share(), second = b.Share();
    survivor = world.Make<Alpha>().Share();
    world->DeleteEntity(a);
    (*world).EndFrame();
    EXPECT_FALSE(first.expired());  // b still has a reference to the first entity
  }
  // When the world goes out of scope, the components of b are dropped, which breaks the cycle even
  // though b was not deleted.
  EXPECT_TRUE(first.expired());
  EXPECT_TRUE(second.expired());
  EXPECT_FALSE(survivor->IsAlive());  // exists longer than its engine, but without components
  EXPECT_FALSE(survivor->HasComponentOf<Alpha>());
  // The entity object can be used after its engine is gone, but changing its components needs a
  // running engine.
  EXPECT_THROW(survivor->AddComponentOf<Alpha>(), EngineNotRunningException);
}

TEST(Deletion, OfACopyKeepsTheComponentsOfTheOriginal) {
  auto world = EngineWorld::With<>();
  IEntity& original = world.Make<Alpha>("original");
  IEntity& copy = world->CopyEntity("copy", original);
  // The copy holds the same component object as the original, not a duplicate.
  EXPECT_EQ(&copy.GetComponentOf<Alpha>(), &original.GetComponentOf<Alpha>());
  // Ids are given out in sequence, so the copy follows directly after the original.
  EXPECT_EQ(copy.Id(), original.Id() + 1);
  world->DeleteEntity(copy);
  (*world).EndFrame();
  // Deleting the copy must not clear the shared component, or this access through the original
  // would fail.
  EXPECT_EQ(original.GetComponentOf<Alpha>().Value, 0);
}
