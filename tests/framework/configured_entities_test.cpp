/*
 * Checks entities that are described by configuration documents instead of being created by code.
 * The tests follow a path from its document to an id, from a list of paths to loaded entities, and
 * from the path list of an owner to its member entities. Documents are added to the configuration
 * of the fixture before the call that reads them.
 */
#include "framework/entities/configured_entities.h"

#include "framework/entities/entity_pool.h"
#include "framework/entities/member_list.h"
#include "framework/framework_test.h"

using namespace game;

namespace {

struct SideTemplate : IEntityTemplate {
  TemplateId Id{30};
};

class ConfiguredEntitiesTest : public FrameworkTest {
 protected:
  ConfiguredEntitiesTest() { engine.Templates().Register<SideTemplate>(); }
};

}  // namespace

TEST_F(ConfiguredEntitiesTest, IdsAreConfiguredOrCalculatedFromThePath) {
  config->Documents.Add("sides/red", HandMadeNode::Of({{"id", "-12"}}));
  EXPECT_EQ(ConfigEntityIds::IdForPath("sides/red"), -12);
  // The id is the same on every machine.
  EXPECT_EQ(ConfigEntityIds::IdForPath("a"), static_cast<std::int32_t>(0xE40C292C));
  // Backslashes and slashes at the ends are normalised, so this spelling finds the document of
  // sides/red.
  EXPECT_EQ(ConfigEntityIds::IdForPath("/sides\\red/"), -12);
  // An id that is not a number raises an error instead of falling back to the calculated id.
  config->Documents.Add("sides/odd", HandMadeNode::Of({{"id", "red"}}));
  EXPECT_THROW(ConfigEntityIds::IdForPath("sides/odd"), FormatError);
}

TEST_F(ConfiguredEntitiesTest, ListedEntitiesAreCreatedAndFoundByPath) {
  ServiceRegistry::Instance().Register(std::make_shared<EntityPool>(engine));
  Start();
  ConfiguredEntityLoader& loader = *Injected<ConfiguredEntityLoader>();
  loader.Load();  // does nothing without a list

  auto list = std::make_shared<HandMadeNode>();
  for (const char* path : {"sides/red", "sides/missing", "sides/blue"}) {
    // The value 30 is the id of SideTemplate, which the fixture registers.
    list->Lists["list"].push_back(HandMadeNode::Of({{"path", path}, {"value", "30"}}));
  }
  config->Documents.Add("entities", list);
  config->Documents.Add("sides/red", HandMadeNode::Of({{"id", "12"}}));
  config->Documents.Add("sides/blue", HandMadeNode::Of({}));
  loader.Load();
  EXPECT_EQ(EntityLookup::GetEntityById(12).Name(), "sides/red");
  // The listed path without a document is skipped without stopping the load: red, blue and the
  // shared target make 3.
  EXPECT_EQ(Injected<IEngineInternal>()->Registry().AllEntities().size(), 3u);  // including the shared target

  auto blue = documents->Read<std::shared_ptr<IEntity>>(std::string("sides/blue"));
  EXPECT_EQ(blue->Name(), "sides/blue");
  EXPECT_THROW(documents->Read<std::shared_ptr<IEntity>>(std::string("sides/missing")), KeyNotFoundError);
}

TEST_F(ConfiguredEntitiesTest, MembersAreCreatedFromThePathsOfANode) {
  struct MemberNode : Node {
    Has<MemberGroup> Group;
    // Keeps the owner out, since it has the path list itself. Join therefore runs for the created
    // members.
    Lacks<MemberPathList> Member;
  };
  class Settings : public EntityLookup {
   public:
    Settings() {
      On<&Settings::Built>();
      On<&Settings::Join>();
    }
    void Built(MembersBuiltEvent&, MemberListNode& node) { Seen.push_back(node.EntityList->Entities.size()); }
    // Takes effect at the next call of BuildMemberEntities.
    void Join(ComponentAddedEvent&, MemberNode&) { Paths->push_back("later"); }
    std::vector<std::size_t> Seen;
    std::vector<std::string>* Paths = nullptr;
  };
  auto& settings = engine.RegisterSystem<Settings>();
  Start();
  IEntity& owner = world.CreateEntity("owner");
  auto& members = owner.AddComponentOf<MemberEntityList>().Entities;
  auto& paths = owner.AddComponentOf<MemberPathList>().Paths;
  // Join writes through this pointer, so it must be set before the first build that creates
  // members.
  settings.Paths = &paths;
  MemberListNode& node = world.NodeOfEntity<MemberListNode>(owner);

  BuildMemberEntities<SideTemplate>(world, node);
  EXPECT_EQ(members.size(), 0u);
  paths = {"same", "same"};
  // Two members are created and each one appends a path, giving 4 paths. The appended ones are not
  // built in this call, so the member list has 2 entries.
  BuildMemberEntities<SideTemplate>(world, node);
  ASSERT_EQ(members.size(), 2u);
  // A repeated path gives separate entities that share the path.
  EXPECT_NE(members[0], members[1]);
  EXPECT_EQ(Internal(*members[1]).Config()->Path(), "same");
  EXPECT_EQ(paths.size(), 4u);
  BuildMemberEntities<SideTemplate>(world, node);
  // The event is sent even for an empty build, and the member list is replaced each time: 0, then
  // 2, then 4 entries.
  EXPECT_EQ(settings.Seen, (std::vector<std::size_t>{0, 2, 4}));
  // The owner belongs to its own group, so the count is 1 + 2 + 4 = 7.
  EXPECT_EQ(owner.GetComponentOf<MemberGroup>().Members.size(), 7u);  // members of earlier calls stay in the group
}
