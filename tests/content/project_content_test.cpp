/*
 * Packs the bundles of the project, serves them from a local web server and loads each asset of
 * the catalogue through a running engine. The packer writes the files and the catalogue, the
 * catalogue is read back, and the content entity joins it with the address of the server. One icon
 * on a canvas follows the way to the screen before the loop asks for the assets one by one.
 */
#include "content/bundles/bundle_packer.h"
#include "content/pictures/game_sprites.h"
#include "content/pictures/sprite_by_key_image.h"
#include "content_world.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"

using namespace game;

/// The folder "content" of this project, from wherever the tests run.
static std::filesystem::path ProjectContent() {
  // Walks up from the running binary. The root folder is its own parent, which ends the loop, so a
  // search without a match reaches the error below.
  for (auto folder = std::filesystem::read_symlink("/proc/self/exe"); folder != folder.parent_path();
       folder = folder.parent_path()) {
    if (File::Exists(folder / "content/README.md")) return folder / "content";
  }
  throw IoError("the tests stand outside of the project");
}

using ProjectContentTest = ContentWorld;

// From the sources of the bundles over a web server to the screen.
TEST_F(ProjectContentTest, EverythingCanBeLoaded) {
  const auto folder = Application::TemporaryPath();
  BundlePacker packer;
  packer.AddAll(ProjectContent() / "bundles");
  packer.Write(folder / "packed", folder / "catalogue.json");
  test::HttpServer web;
  test::ServeFolder(web, "/bundles", folder / "packed");

  auto catalogue = std::make_shared<BundleCatalog>();
  catalogue->LoadJson(File::ReadAllText(folder / "catalogue.json"));
  Injected<IEngineInternal>()->Start();
  content = Engine().CreateEntity("content").Share();
  content->AddComponentOf<AssetMemoryCache>();
  content->AddComponentOf<BundleBaseUrlComponent>([&](auto& url) { url.Url = web.Url("/bundles/"); });
  content->AddComponentOf<CatalogComponent>([&](auto& component) { component.Catalog = catalogue; });

  Ref<SpriteByKeyImage> icon;
  GameObject::Create("canvas", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();
    canvas.Child("icon", [&](GameObject& object) {
      object.AddComponent<Image>();
      icon = object.AddComponent<SpriteByKeyImage>();
      icon->Key = "wrench";
    });
  });
  // Stops the test on failure, because the next line reads the rectangle of the sprite.
  ASSERT_TRUE(Until([&] { return icon->GetComponent<Image>()->Sprite(); }));
  EXPECT_EQ(icon->GetComponent<Image>()->Sprite()->Rect(), Rect(0, 0, 64, 64));

  for (auto& bundle : catalogue->Bundles) {
    for (auto& asset : bundle->Assets) {
      IEntity& request = Ask(asset->Name);
      ASSERT_TRUE(UntilLoaded(request)) << asset->Name;
      bool isScene = LoadedBundles::GetAssetBundle(*bundle)->IsStreamedSceneAssetBundle();
      // Exactly one of the two must hold: a bundle with scenes leaves the loaded asset empty,
      // another bundle has to deliver one.
      EXPECT_NE(static_cast<bool>(request.GetComponentOf<LoadedAssetComponent>().Asset), isScene) << asset->Name;
    }
  }
}
