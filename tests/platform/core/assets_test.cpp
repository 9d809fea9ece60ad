/*
 * Checks that assets are made on request, kept as one instance and released again, both from
 * bundles and from `Resources`. The fixture registers a maker that counts its calls in `made`.
 * `Open` writes a bundle as text, requests it and runs the frame that completes the request. Each
 * asset line gives a path, a class, a maker and, if needed, a file for the maker.
 */
#include "platform/core/assets.h"

#include <gtest/gtest.h>

#include "platform/core/checksum.h"
#include "platform/core/testing.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

struct Song : DataAsset {
  std::string Text;
  FIELDS(DataAsset, Text)

  std::string Loud;
  // Appends instead of assigning, so a second notification would show as "LALA".
  void OnLoaded() override { Loud += ToUpper(Text); }
};
REGISTER(Song);

struct AssetsTest : testing::Test {
  AssetsTest() {
    AssetBundle::RegisterMaker("Song", [this](const AssetBundle::Source& source) {
      ++made;
      auto song = New<Song>();
      // The file is empty if the line names none or if its path was refused.
      song->Text = source.File.empty() ? "nowhere" : File::ReadAllText(source.File);
      return song;
    });
  }
  // Returns null if the bundle was refused. A checksum of 0 means that the content is not
  // compared.
  Ref<AssetBundle> Open(std::string_view text, std::uint32_t crc = 0) {
    File::WriteAllText(bundle, text);
    auto request = AssetBundle::LoadFromFileAsync(bundle, crc);
    EXPECT_FALSE(request->IsDone());
    runtime.Frame(0.1f);
    EXPECT_TRUE(request->IsDone());
    return request->AssetBundle;
  }
  Runtime runtime;
  std::filesystem::path bundle = Application::TemporaryPath() / "songs.bundle";
  int made = 0;
};

}  // namespace

TEST_F(AssetsTest, ABundleGivesItsAssets) {
  File::WriteAllText(bundle.parent_path() / "text, long", "la la");
  // The last argument takes the rest of the line, so the file name "text, long" keeps its comma.
  // The blank line between the assets is skipped.
  auto songs = Open("asset Songs/A, Song, Song, text, long\n\r\nasset Songs/B, Song, Song, ../secret\n");
  ASSERT_TRUE(songs);
  EXPECT_FALSE(songs->IsStreamedSceneAssetBundle());
  Ref<Song> song = static_cast<Song*>(songs->LoadAsset("Songs/A", ClassOf<Song>()).Pointer());
  EXPECT_EQ(song->Text, "la la");
  EXPECT_TRUE(song->IsContent());
  // A base class finds the same instance, and the maker is not called again. A class that does not
  // fit gives null instead of an error.
  EXPECT_EQ(songs->LoadAsset("Songs/A", ClassOf<Object>()), song);
  EXPECT_EQ(made, 1);
  EXPECT_FALSE(songs->LoadAsset("Songs/A", ClassOf<GameObject>()));
  EXPECT_FALSE(songs->LoadAsset("Songs/C", ClassOf<Song>()));

  auto request = songs->LoadAssetAsync("Songs/B", ClassOf<Song>());
  EXPECT_FALSE(request->IsDone());
  runtime.Frame(0.1f);
  EXPECT_EQ(dynamic_cast<Song&>(*request->Asset).Text, "nowhere")
      << "an argument cannot lead out of the bundle's folder";

  EXPECT_FALSE(Open("asset Songs/A, Song, Song\n")) << "the bundle is already loaded";
  Ref<Object> other = request->Asset;
  // `true` destroys the loaded assets together with the bundle, while `false` further below leaves
  // them alive.
  songs->Unload(true);
  EXPECT_FALSE(songs || song || other);
  songs = Open("asset Songs/A, Song, Song\nscene Harbour\n");
  EXPECT_TRUE(songs->IsStreamedSceneAssetBundle());
  Ref<Object> kept = songs->LoadAsset("Songs/A", ClassOf<Song>());
  songs->Unload(false);
  EXPECT_TRUE(kept);
}

TEST_F(AssetsTest, AnInvalidBundleIsRefused) {
  const std::string good = "asset A, Song, Song\n";
  // The checksum covers the exact bytes of the text, including the line break.
  std::uint32_t crc = Crc32(std::span(reinterpret_cast<const std::uint8_t*>(good.data()), good.size()));
  EXPECT_FALSE(Open(good, crc + 1));
  EXPECT_FALSE(Open("asset A, Song\n"));
  EXPECT_FALSE(Open("<html>"));
  EXPECT_TRUE(Open(good, crc));
  auto missing = AssetBundle::LoadFromFileAsync("/none");
  runtime.Frame(0.1f);
  EXPECT_TRUE(missing->IsDone() && !missing->AssetBundle);

  // Both lines have a valid form, so the bundle opens. The unknown maker and the wrong class show
  // only when the asset is loaded.
  auto odd = Open("asset A, Song, Unknown\nasset B, GameObject, Song\n");
  EXPECT_THROW(odd->LoadAsset("A", ClassOf<Song>()), KeyNotFoundError);
  EXPECT_THROW(odd->LoadAsset("B", ClassOf<Song>()), InvalidCastError);
  // The direct call throws, but the request ends without an asset and reports its error, which is
  // the one expected below.
  auto request = odd->LoadAssetAsync("A", ClassOf<Song>());
  runtime.Frame(0.1f);
  EXPECT_TRUE(request->IsDone() && !request->Asset);
  test::ExpectErrors(1);
}

TEST_F(AssetsTest, ResourcesAreMadeOnceAndWhenNeeded) {
  // The function is stored and not called until the first `Load`.
  Resources::Add("a", [this] { return ++made, New<Song>(); });
  Resources::Add("b", New<Song>());
  EXPECT_EQ(made, 0);
  Ref<Song> song = Resources::Load<Song>("a");
  EXPECT_TRUE(song && song == Resources::Load<Song>("a") && song->IsContent());
  EXPECT_FALSE(Resources::Load<GameObject>("a") || Resources::Load("c"));

  Resources::UnloadUnusedAssets();
  runtime.Frame(0.1f);
  // The reference in `song` keeps "a" alive, and "b" counts as the second object.
  EXPECT_EQ(LiveObjects<Song>(), 2);
  song = nullptr;
  auto unload = Resources::UnloadUnusedAssets();
  runtime.Frame(0.1f);
  EXPECT_TRUE(unload->IsDone());
  // Without the reference "a" is released, as its function can make it again. "b" was given as a
  // finished object and stays. The next load of "a" raises `made` to 2.
  EXPECT_EQ(LiveObjects<Song>(), 1);
  EXPECT_TRUE(Resources::Load("b"));
  EXPECT_TRUE(Resources::Load("a"));
  EXPECT_EQ(made, 2);
}

TEST_F(AssetsTest, DataAssetsAreNotifiedOnceAfterLoading) {
  auto sing = [] {
    auto song = New<Song>();
    song->Text = "la";
    return song;
  };
  Resources::Add("made", sing);
  Resources::Add("given", sing());
  File::WriteAllText(bundle.parent_path() / "text", "la");
  auto songs = Open("asset A, Song, Song, text");
  // The second round loads everything again and must not notify again.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Resources::Load<Song>("made")->Loud, "LA");
    EXPECT_EQ(Resources::Load<Song>("given")->Loud, "LA");
    EXPECT_EQ(Cast<Song>(*songs->LoadAsset("A", ClassOf<Song>())).Loud, "LA");
  }
  // `Loud` is not in `FIELDS`, so the copy gets it from its own notification.
  EXPECT_EQ(Object::Instantiate(sing())->Loud, "LA");
}
