/*
 * Checks that a group exists once for each class and key, however entities come to join it, and
 * that nodes can be looked up among its members. Most tests work on entities of a started
 * framework; the last one uses a bare registry to reach its limit.
 */
#include "framework/group.h"

#include "framework/exceptions.h"
#include "framework/framework_test.h"

using namespace game;

namespace {

class CrewGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
REGISTER(CrewGroup);
// Left out of REGISTER, so the registry refuses to create it although it is a real group.
class UnlistedGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Has a constructor with a number, like a group, but is not a group.
struct Trap : Described {
  // Counts constructions, so the test can show that the class is refused before an object is made.
  explicit Trap(std::int64_t) { ++Made; }
  static inline int Made = 0;
};
REGISTER(Trap);

struct Hat : PlainComponent {};
struct HatNode : Node {
  Has<Hat> Worn;
};

class GroupTest : public FrameworkTest {
 protected:
  GroupTest() { Start(); }
  // Names the members of the entity's crew that wear a hat; empty if the entity has no crew.
  std::vector<std::string> HatsIn(IEntity& member) {
    std::vector<std::string> names;
    for (HatNode& node : world.GroupNodesOfType<CrewGroup, HatNode>(member)) names.push_back(node.Entity->Name());
    return names;
  }
};

using List = std::vector<std::string>;

}  // namespace

TEST_F(GroupTest, HasOneObjectForEachClassAndKey) {
  IGroupRegistry& groups = *Injected<IGroupRegistry>();
  auto crew = groups.GetOrCreate(ClassOf<CrewGroup>(), 5);
  EXPECT_EQ(groups.GetOrCreate<CrewGroup>(5), crew);
  EXPECT_NE(groups.GetOrCreate<CrewGroup>(6), crew);
  EXPECT_EQ(groups.GetShared(std::make_shared<CrewGroup>(5)), crew);

  IEntity& a = world.CreateEntity("a");
  IEntity& b = world.CreateEntity("b");
  // The entity gets the registered group with key 5, not the new object passed here.
  a.AddComponent(std::make_shared<CrewGroup>(5));
  CrewGroup(5).AddTo(b);
  EXPECT_EQ(&a.GetComponentOf<CrewGroup>(), crew.get());
  EXPECT_EQ(&b.GetComponentOf<CrewGroup>(), crew.get());
  EXPECT_EQ(crew->Members.ToList(), (std::vector<IEntity*>{&a, &b}));
  EXPECT_TRUE(a.IsInSameGroup<CrewGroup>(b));
}

TEST_F(GroupTest, RefusesOtherClassesFromTheNetwork) {
  IGroupRegistry& groups = *Injected<IGroupRegistry>();
  EXPECT_THROW(groups.GetOrCreate(ClassOf<Trap>(), 1), GroupConstructorMissingException);
  EXPECT_THROW(groups.GetOrCreate(ClassOf<UnlistedGroup>(), 1), GroupConstructorMissingException);
  EXPECT_EQ(Trap::Made, 0);
}

TEST_F(GroupTest, FindsMembersThatMatchANode) {
  IEntity& a = world.CreateEntity("a");
  IEntity& b = world.CreateEntity("b");
  a.AddComponentOf<Hat>();
  a.AddOwnGroup<CrewGroup>();
  b.JoinGroup<CrewGroup>(a);
  // The other member has no hat yet, so it does not match the node.
  EXPECT_EQ(HatsIn(a), List{"a"});
  b.AddComponentOf<Hat>();
  EXPECT_EQ(HatsIn(a), (List{"a", "b"}));
  a.RemoveComponentOf<Hat>();
  EXPECT_EQ(HatsIn(a), List{"b"});
  a.AddComponentOf<Hat>();
  CrewGroup& crew = a.GetComponentOf<CrewGroup>();
  crew.RemoveFrom(b);
  EXPECT_EQ(HatsIn(a), List{"a"});
  EXPECT_EQ(HatsIn(b), List{});
  crew.AddTo(b);
  // The group loses the member at once, without waiting for the end of the frame.
  world.DeleteEntity(a);
  EXPECT_EQ(HatsIn(b), List{"b"});
  EXPECT_EQ(crew.Members.ToList(), std::vector{&b});
  EXPECT_THROW(crew.MembersMatching(NodeDescription::Empty()), EmptyDescriptionException);
}

TEST(GroupRegistry, LimitsGroupsAndRemovesThoseWithoutMembers) {
  GroupRegistry groups;
  std::vector<std::shared_ptr<GroupComponent>> held;
  // The pointers keep the groups alive, since none of them has a member.
  for (EntityId key = 0; key < 500'000; ++key) held.push_back(groups.GetOrCreate<CrewGroup>(key));
  EXPECT_THROW(groups.GetOrCreate<CrewGroup>(-1), InvalidOperationError);
  // At the limit only new keys are refused; a group that exists is still returned.
  EXPECT_EQ(groups.GetOrCreate<CrewGroup>(7), held[7]);
  // Keeps keys 0 to 7 and releases the other 499,992 groups, which makes room for a new key.
  held.resize(8);
  EXPECT_EQ(groups.GetOrCreate<CrewGroup>(-1)->Key, -1);
  EXPECT_EQ(groups.GetOrCreate<CrewGroup>(7), held[7]);
}
