/*
 * Loads folders of YAML files into a tree of nodes and checks which files count, how their values
 * are merged and how paths find a document. One test builds its trees in memory; the others write
 * files below content/config and load them through the scanner or the repository. Lookups go by
 * the path of the folder, not by the name of a file.
 */
#include "services/config/config_tree.h"

#include "services/config/config_folder.h"
#include "services/services_test.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class ConfigTree : public ServicesTest {
 protected:
  std::shared_ptr<ConfigNode> Load(std::optional<std::vector<std::string>> tags = {}) {
    return ConfigScanner().Load(folder / "content/config", ConfigFileFilter(std::move(tags)));
  }
};

}  // namespace

TEST_F(ConfigTree, VariantsOfTheGivenTagsAreMerged) {
  WriteConfig("a/b/config.yml", "name: plain\nlist: [1]\nmap: {x: 1}");
  WriteConfig("a/b/config_de.yml", "name: deutsch\nlist: [2]\nmap: {y: 2}");
  WriteConfig("a/b/config_de_low.yml", "name: klein");
  WriteConfig("a/b/config_fr.yml", "name: francais");
  // This file and the next would fail to parse, so the load succeeds only if their names keep them
  // out.
  WriteConfig("a/b/notes.txt", "no configuration: [");
  WriteConfig("a/b/config.yml~", "neither: [");
  Directory::Create(folder / "content/config/empty");
  auto name = [](const std::shared_ptr<ConfigNode>& root) { return root->GetChild("a/b")->Value->GetString("name"); };
  EXPECT_EQ(name(Load()), "plain");
  // A variant needs all the tags in its name: "low" alone does not select config_de_low.yml.
  EXPECT_EQ(name(Load({{"low"}})), "plain");
  EXPECT_EQ(name(Load({{"de"}})), "deutsch");
  // Both tags match although the file name has them the other way round, and config_de_low.yml
  // wins over config_de.yml. Lists are joined to 1, 2, and maps keep the keys of both.
  auto root = Load({{"low", "de"}});
  EXPECT_EQ(name(root), "klein");
  EXPECT_EQ(root->GetChild("a/b")->Value->GetListOf<int>("list"), (std::vector{1, 2}));
  EXPECT_THAT(root->GetChild("a/b")->Value->Get("map")->Keys(), ElementsAre("x", "y"));
  EXPECT_FALSE(root->GetChild("empty")->HasValue());
}

TEST_F(ConfigTree, ABrokenFileStopsTheLoadAndIsNamed) {
  auto path = WriteConfig("a/b/config.yml", "fine: 1\nbroken: [");
  try {
    Load();
    FAIL();
  } catch (const Error& error) {
    // The outer error names the folder in the tree, the inner one the file and the position.
    EXPECT_EQ(error.Message(), "a/b");
    EXPECT_THAT(DescribeError(error.Inner()), HasSubstr(path.string() + ", line 2, column "));
  }
}

TEST_F(ConfigTree, PathsFindDocuments) {
  WriteConfig("a/b/config.yml", "n: 1");
  WriteConfig("a/b/c/d/config.yml", "n: 2");
  Repository().LoadFrom(folder / "content/config");
  auto document = Repository().GetConfig("a/b");
  for (auto path : {"/a/b/", "a/b/x/..", "a/b/x/y/../.."}) EXPECT_EQ(Repository().GetConfig(path), document) << path;
  // A document must lie at the exact path: "a" has only children, case counts, and the empty part
  // in a//b is not skipped. Climbing above the root, as below, is an error and not a miss.
  for (auto path : {"", "/", "a", "a/c", "A/b", "a//b"}) EXPECT_FALSE(Repository().HasConfig(path)) << path;
  EXPECT_THROW(Repository().GetConfig("a"), ConfigNotFoundException);
  EXPECT_THROW(Repository().HasConfig("a/../.."), ArgumentError);
  EXPECT_THAT(Repository().ListPaths("a/*"), ElementsAre("a/b/c/d"));
  EXPECT_TRUE(Repository().ListPaths("a").empty());
  EXPECT_TRUE(Repository().ListPaths("/*").empty());
}

TEST_F(ConfigTree, ResultsStayCachedWhenTheRootChanges) {
  WriteConfig("known/config.yml", "n: 1");
  WriteConfig("missed/config.yml", "n: 1");
  // Asking before the load stores the miss, which then outlasts the load.
  EXPECT_FALSE(Repository().HasConfig("missed"));
  Repository().LoadFrom(folder / "content/config");
  EXPECT_FALSE(Repository().HasConfig("missed"));
  auto known = Repository().GetConfig("known");
  EXPECT_THROW(Repository().LoadFrom(folder / "nowhere"), ConfigFolderMissingException);
  Repository().Root = std::make_shared<ConfigNode>();
  EXPECT_EQ(Repository().GetConfig("known"), known);
}

TEST_F(ConfigTree, MergingAddsOnlyWhatIsMissing) {
  auto make = [](std::initializer_list<std::pair<const char*, const char*>> documents) {
    auto root = std::make_shared<ConfigNode>();
    for (auto [path, text] : documents) {
      root->GetOrCreateChild(path).Value = std::dynamic_pointer_cast<ConfigData>(Injected<IYamlService>()->Parse(text));
    }
    return root;
  };
  auto root = make({{"x", "from: here"}});
  // The tree being merged into wins, unlike ConfigData::Merge, where the added text wins: x stays
  // "here", while x/y and z/w are taken over.
  root->Merge(make({{"x", "from: there"}, {"x/y", "from: there"}, {"z/w", "from: there"}}));
  EXPECT_EQ(root->GetChild("x")->Value->GetString("from"), "here");
  EXPECT_EQ(root->GetChild("x/y")->Value->GetString("from"), "there");
  EXPECT_EQ(root->GetChild("z/w")->Value->GetString("from"), "there");
}
