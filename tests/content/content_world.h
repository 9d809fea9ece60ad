/*
 * Gives content tests a small game world: services, an engine with the systems that load content,
 * and a local server. The constructor sets up services and systems; a test then adds bundles to
 * `server` and calls Open(), which hands the catalogue to the engine. Ask() only creates a request
 * entity and does not wait; Until() runs the frames in which the work is done. The names of sent
 * events collect in `events`.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "content/assets/asset_memory_cache.h"
#include "content/assets/asset_request.h"
#include "content/assets/catalogue_fetch_step.h"
#include "content/bundles/bundle_cache.h"
#include "content/bundles/bundle_jobs.h"
#include "content/bundles/bundle_task.h"
#include "content/bundles/loaded_bundles.h"
#include "framework/engine/composition.h"
#include "platform/core/assets.h"
#include "platform/core/testing.h"
#include "platform/machine/files.h"
#include "platform/machine/system_info.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "services/loop/frame_tickers.h"
#include "support/content_server.h"
#include "support/expected_errors.h"

namespace game {

/// A simple asset for tests: `asset Songs/A, Song, Song, la la`.
struct Song : DataAsset {
  std::string Text;
  FIELDS(DataAsset, Text)
};

/// Has the systems that load content, and a server on this machine. Add bundles and systems, then call Open().
class ContentWorld : public testing::Test, private IEventListener {
 protected:
  ContentWorld() {
    YamlServiceStep().Start(nullptr);
    ConfigRepositoryStep().Start(nullptr);
    FrameworkComposition::Compose();
    CatalogueFetchStep::RegisterSystems();
    Injected<IEngineService>()->AddEventListener(*this);
    // The last field of an asset line becomes the text of the song: `asset A, Song, Song, 1` gives
    // "1".
    AssetBundle::RegisterMaker("Song", [](const AssetBundle::Source& source) {
      auto song = New<Song>();
      song->Text = source.Argument;
      return song;
    });
    GameObject::Create("frames")->AddComponent<FrameTicker>();
  }
  // Clears static state that would otherwise reach the next test. The body runs before the members
  // `runtime` and `server` are destroyed.
  ~ContentWorld() override {
    BundleCache::ResetStatic();
    LoadedBundles::ResetStatic();
    ServiceRegistry::Reset();
  }

  /// Starts the engine and creates the content entity, like the start-up does.
  void Open() {
    if (!Injected<IEngineInternal>()->IsRunning()) Injected<IEngineInternal>()->Start();
    auto catalogue = std::make_shared<BundleCatalog>();
    // The catalogue passes through JSON, so the cache gets entries of its own. Changes to an entry
    // returned by server.Add() reach it only if they are made before this point, and Bundle()
    // returns a different object.
    catalogue->LoadJson(server.Catalogue.ToJson());
    content = Engine().CreateEntity("content").Share();
    content->AddComponentOf<AssetMemoryCache>();
    content->AddComponentOf<BundleBaseUrlComponent>([&](auto& url) { url.Url = server.BaseUrl(); });
    content->AddComponentOf<CatalogComponent>([&](auto& component) { component.Catalog = catalogue; });
  }

  IEntity& Ask(const std::string& name, int priority = 0, int policy = 0) {
    IEntity& request = Engine().CreateEntity("request " + name);
    request.AddComponentOf<AssetRequestComponent>(
        [&](auto& component) { component.Reference = std::make_shared<AssetReference>(name); });
    request.AddComponentOf<AssetLoadOptions>([&](auto& options) {
      options.Priority = priority;
      options.CachePolicy = policy;
    });
    return request;
  }
  /// Waits for the server. The game's clocks run faster than the server's clock.
  template <class Condition>
  bool Until(const Condition& condition) {
    // Gives up after 20,000 frames, which are 100 seconds of game time and at least 10 of real
    // time. The condition is called once more after the loop, so it must bear being repeated.
    for (int i = 0; i < 20'000 && !condition(); ++i) {
      runtime.Frame(0.005f);
      usleep(500);
    }
    return static_cast<bool>(condition());
  }
  bool UntilLoaded(const IEntity& request) {
    return Until([&] { return request.HasComponentOf<LoadedAssetComponent>(); });
  }
  static std::string TextIn(const Ref<Object>& asset) { return asset ? Cast<Song>(*asset).Text : "none"; }
  static std::string TextOf(const IEntity& request) {
    return TextIn(request.GetComponentOf<LoadedAssetComponent>().Asset);
  }

  IEngine& Engine() { return Injected<IEngineService>()->GetEngine(); }
  // To be called only after Open(), because `content` is null before it.
  BundleCache& Cache() { return *content->GetComponentOf<BundleCacheComponent>().Cache; }
  BundleEntry& Bundle(std::string_view name) { return *Cache().Catalog->FindBundle(name); }

  test::ContentServer server;
  Runtime runtime;
  std::shared_ptr<IEntity> content;
  std::vector<std::string> events;  // names of the sent events, in order

 private:
  void OnEvent(EcsEvent& event, std::span<IEntity* const>) override { events.emplace_back(ClassOf(event).Name); }
};

}  // namespace game
