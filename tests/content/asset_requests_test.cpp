/*
 * Follows a request for an asset from the entity that asks to the object in memory, and checks
 * what is cached, shared or cleaned up on the way. Bundles are put on a test server as short
 * texts, Open makes them available, and then a test asks through a request component, an
 * AssetReference or an event for an owner. Until and UntilLoaded keep the world running until the
 * result is there.
 */
#include "content/assets/asset_load.h"
#include "content/pictures/sprite_by_key_image.h"
#include "content/pictures/sprite_set.h"
#include "content_world.h"
#include "net/protocol/protocol.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"

using namespace game;
using testing::ElementsAre;

namespace {

// This class can hold a loaded asset and the next one cannot, which is the difference that the
// test of owners needs.
struct Model : LoadedAssetComponent {};
struct NotAnAsset : PlainComponent {};
REGISTER(Model);
REGISTER(NotAnAsset);

struct ProgressNode : Node {
  Has<BundleProgressComponent> Progress;
};

using AssetRequests = ContentWorld;

}  // namespace

// The catalogue has a bundle of 1,000 bytes and a bundle of 3,000 bytes that depends on it. The server fails once.
TEST_F(AssetRequests, AnImageShowsASpriteFromTheCatalogue) {
  AssetBundle::RegisterMaker("Icons", [](const AssetBundle::Source&) {
    auto set = New<SpriteSet>();
    set->Entries = {{"hull", Sprite::Create(Texture2D::White(), {0, 0, 1, 1}, {0, 0})}};
    set->OnLoaded();
    return set;
  });
  auto& base = server.AddOfSize("a", 1000, "asset Base, Song, Song, la");
  server.AddOfSize("b", 3000, "asset Icons, SpriteSet, Icons", {"a"});
  // The first answer for this bundle is an error, so it has to be asked for again. The second try
  // appears as "a?" in the list of requests below.
  server.Misbehave(base, [](test::HttpAnswer& answer) { answer = test::HttpAnswer::Error(500, "Out of order"); });
  Open();

  auto variant = std::make_shared<SpriteAtlasVariant>();
  variant->SpriteSets = {std::make_shared<AssetReference>("Icons")};
  auto atlas = New<SpriteAtlasRegistry>();
  atlas->Variants = {variant};
  Ref<SpriteByKeyImage> icon;
  GameObject::Create("canvas", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<CanvasScalerBootstrap>()->Registry = atlas;
    canvas.Child("icon", [&](GameObject& object) {
      object.AddComponent<Image>();
      icon = object.AddComponent<SpriteByKeyImage>();
      icon->Key = "hull";
    });
  });
  EXPECT_FALSE(icon->GetComponent<Image>()->Enabled());  // no sprite was loaded yet

  // The test itself asks for nothing: the request comes from the image and the atlas on the
  // canvas.
  ASSERT_TRUE(Until([&] { return !IEngine::Select<ProgressNode>().empty(); }));
  ProgressNode& request = *IEngine::NodesOfType<ProgressNode>().First();
  ASSERT_TRUE(Until([&] { return request.Progress->Progress > 0; }));
  // The total includes the bundle that Icons depends on: 1,000 of 1,000 + 3,000 bytes are 0.25.
  // The dependency is loaded first, so this is the state between the two.
  EXPECT_EQ(request.Progress->Progress, 0.25f);
  EXPECT_EQ(request.Progress->LoadedBytes, 1000);
  EXPECT_THAT(server.Requested(), ElementsAre("a", "a?"));
  ASSERT_TRUE(UntilLoaded(*request.Entity));
  EXPECT_EQ(request.Progress->LoadedBytes, 4000);
  EXPECT_THAT(server.Requested(), ElementsAre("a", "a?", "b"));
  EXPECT_TRUE(icon->GetComponent<Image>()->Sprite());
  EXPECT_TRUE(icon->GetComponent<Image>()->Enabled());

  // After a restart, every bundle is in the cache.
  BundleCache::ResetStatic();
  LoadedBundles::ResetStatic();
  // The old content entity goes before Open is called again, so that the second start begins
  // afresh.
  Engine().DeleteEntity(*content);
  Open();
  EXPECT_TRUE(UntilLoaded(Ask("Icons")));
  // These are the three requests from before the restart, so nothing was downloaded again.
  EXPECT_EQ(server.Requested().size(), 3u);
}

TEST_F(AssetRequests, AReferenceIsFilledOnceAndAlsoFromMemory) {
  server.Add("songs", "asset A, Song, Song, la la");
  Open();
  int calls = 0;
  auto ask = [&] {
    auto reference = std::make_shared<AssetReference>("A");
    // Counts a call only if the text is right, so the number checks the content as well.
    reference->OnLoaded = [&](const Ref<Object>& asset) { calls += TextIn(asset) == "la la"; };
    EXPECT_TRUE(UntilLoaded(AssetReference::Load(reference)));
    return reference;
  };
  auto reference = ask();
  EXPECT_EQ(calls, 1);
  // Setting the same name keeps the asset; another name drops it, because it would no longer fit.
  reference->SetName("A");
  EXPECT_TRUE(reference->Asset());
  reference->SetName("B");
  EXPECT_FALSE(reference->Asset());

  ASSERT_TRUE(UntilLoaded(Ask("A", 0, 1)));  // this asset stays in memory
  // Forgets the events of the first loads. If no BundlesLoadedEvent follows, the next answer came
  // from memory.
  events.clear();
  ask();
  EXPECT_EQ(calls, 2);
  EXPECT_THAT(events, testing::Not(testing::Contains("BundlesLoadedEvent")));
}

TEST_F(AssetRequests, OwnersGetTheRequestedComponent) {
  server.Add("songs", "asset A, Song, Song, la la\nasset B, Song, Song, lo lo");
  Open();
  IEntity& owner = Engine().CreateEntity("owner");
  OwnedAssetRequest wish;
  wish.Name = "A";
  wish.ComponentType = &ClassOf<Model>();
  Engine().ScheduleEvent(wish, owner);
  // The event is handled before ScheduleEvent returns, so the entity of the request can be read
  // from it at once.
  auto request = wish.RequestEntity;
  ASSERT_TRUE(Until([&] { return owner.HasComponentOf<Model>(); }));
  EXPECT_EQ(TextIn(owner.GetComponentOf<Model>().Asset), "la la");
  // The request has its own entity, which is removed once the owner has the component.
  EXPECT_FALSE(request->IsAlive());

  wish.ComponentType = &ClassOf<NotAnAsset>();
  // A class that cannot hold an asset is refused when the request is made, not after the load.
  EXPECT_THROW(Engine().ScheduleEvent(wish, owner), InvalidCastError);
  EXPECT_FALSE(owner.HasComponentOf<NotAnAsset>());

  wish.Name = "B";  // an owner that is deleted meanwhile causes no error
  wish.ComponentType = &ClassOf<Model>();
  owner.RemoveComponentOf<Model>();
  Engine().ScheduleEvent(wish, owner);
  request = wish.RequestEntity;
  // The request outlives its owner for a while and then goes by itself.
  Engine().DeleteEntity(owner);
  EXPECT_TRUE(request->IsAlive());
  EXPECT_TRUE(Until([&] { return !request->IsAlive(); }));
}

TEST_F(AssetRequests, TheServerCanRequestAssets) {
  server.Add("maps", "asset Harbour, Song, Song, waves");
  Open();
  auto asked = std::make_shared<AssetRequestComponent>();
  asked->Reference = std::make_shared<AssetReference>("Harbour");
  // The component takes the way it would take over the network: one protocol writes it as the
  // server, and another one, which was told the two classes it has to build, reads it.
  Protocol sender(ProtocolSide::Server), receiver;
  for (auto* type : {&ClassOf<AssetRequestComponent>(), &ClassOf<AssetReference>()}) receiver.Register(*type);
  ProtocolBuffer buffer;
  sender.WriteObject(buffer, asked);
  // Writing leaves the position at the end of the buffer, and reading has to begin at the start.
  buffer.Rewind();

  IEntity& map = Engine().CreateEntity("map");
  map.AddComponent(std::dynamic_pointer_cast<AssetRequestComponent>(receiver.ReadObject(buffer)));
  map.AddComponentOf<AssetLoadOptions>();
  ASSERT_TRUE(UntilLoaded(map));
  EXPECT_EQ(TextOf(map), "waves");
}

TEST_F(AssetRequests, UrgentAssetsAreLoadedInOneFrame) {
  server.Add("songs", "asset A, Song, Song, la la");
  server.Add("maps", "scene Harbour\n");
  server.Catalogue.AddAsset("maps", "Harbour", "Harbour", "");
  Open();
  IEntity& now = Engine().CreateEntity("now");
  // Added before the request, so the wish for speed is known when the request arrives.
  now.AddComponentOf<LoadNowComponent>();
  now.AddComponentOf<AssetRequestComponent>(
      [](auto& request) { request.Reference = std::make_shared<AssetReference>("A"); });
  now.AddComponentOf<AssetLoadOptions>();
  ASSERT_TRUE(UntilLoaded(now));
  EXPECT_EQ(TextOf(now), "la la");
  EXPECT_FALSE(now.HasComponentOf<BundleLoadComponent>());

  IEntity& map = Ask("Harbour");
  ASSERT_TRUE(UntilLoaded(map));
  // A scene counts as loaded but gives no object, so the asset stays empty.
  EXPECT_FALSE(map.GetComponentOf<LoadedAssetComponent>().Asset);
  // An unknown name fails while the request is made, not later during the load.
  EXPECT_THROW(Ask("Nowhere"), AssetNotFoundException);
}

TEST_F(AssetRequests, ARemovedRequestRemovesItsComponents) {
  server.Add("songs", "asset A, Song, Song, la la");
  Open();
  IEntity& request = Ask("A");
  // Lets the load begin, so that there is something to take back.
  runtime.Frame(0.1f);
  request.RemoveComponentOf<AssetRequestComponent>();
  request.RemoveComponentOf<AssetLoadOptions>();
  EXPECT_FALSE(request.HasComponentOf<BundleLoadComponent>());
  EXPECT_FALSE(request.HasComponentOf<BundleProgressComponent>());
  // The same entity can ask again: nothing from the cancelled request stands in the way.
  request.AddComponentOf<AssetRequestComponent>(
      [](auto& component) { component.Reference = std::make_shared<AssetReference>("A"); });
  request.AddComponentOf<AssetLoadOptions>();
  EXPECT_TRUE(UntilLoaded(request));
}

TEST_F(AssetRequests, UnusedAssetsAreRemovedFromMemory) {
  AssetMemoryCache memory;
  auto song = New<Song>();
  Clocks().Now = 1000;
  // The last argument says how long an asset is kept: 1 for a limited time, 2 until it is removed,
  // and 0 not at all.
  memory.Add("timed", song, 1);
  memory.Add("permanent", song, 2);
  memory.Add("not kept", song, 0);
  EXPECT_TRUE(memory.Contains("timed") && memory.Contains("permanent"));
  EXPECT_FALSE(memory.Contains("not kept"));
  EXPECT_THROW(memory.Get("not kept"), KeyNotFoundError);
  // Removing works only at the level of the entry, so level 1 leaves a permanent asset alone.
  memory.Remove("permanent", 1);
  EXPECT_TRUE(memory.Contains("permanent"));
  memory.Remove("permanent", 2);
  EXPECT_FALSE(memory.Contains("permanent"));
  // "timed" was never removed, but a destroyed object no longer counts as contained.
  Object::DestroyImmediate(song);
  EXPECT_FALSE(memory.Contains("timed"));

  server.Add("songs", "asset A, Song, Song, la la\nasset B, Song, Song, lo lo");
  Open();
  // The last argument is again the level, so A goes to the timed assets and B to the permanent
  // ones.
  ASSERT_TRUE(UntilLoaded(Ask("A", 0, 1)));
  ASSERT_TRUE(UntilLoaded(Ask("B", 0, 2)));
  auto& kept = content->GetComponentOf<AssetMemoryCache>();
  runtime.Frame(299);
  EXPECT_TRUE(kept.Contains("A"));  // the check itself counts as a use
  runtime.Frame(299);
  // Looks into Timed directly, which does not count as a use. The last use is now 299 seconds old;
  // two more make 301, and the asset is gone, so the limit lies between the two.
  EXPECT_TRUE(kept.Timed.Contains("A"));
  runtime.Frame(2);
  EXPECT_FALSE(kept.Timed.Contains("A"));
  EXPECT_TRUE(kept.Permanent.Contains("B"));
}
