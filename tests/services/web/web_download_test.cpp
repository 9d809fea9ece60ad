/*
 * Tests downloads on two levels against simulated web answers. The WebDownloads cases poll a
 * WebDownload directly and check retries, the timeout and disposal. The EntityDownloads cases put
 * a request component on an entity, let the engine's system run the download in its frames, and
 * read the outcome from the events that a listener has recorded. The live downloads form one list
 * shared by all of them, and several cases end by checking that it is empty.
 */
#include "services/web/web_download.h"

#include "framework/framework_test.h"
#include "net/downloads/bundle_cache_settings.h"
#include "net/downloads/web_download_system.h"
#include "net/downloads/web_request.h"
#include "platform/machine/testing.h"
#include "platform/machine/web.h"
#include "platform/runtime/runtime.h"
#include "services/loop/frame_tickers.h"
#include "services/scene/scene_release.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

struct WebDownloads : testing::Test {
  // Polls before each frame and stops at the first true. The default of 50 frames of 0.1 s gives a
  // download 5 s, retries included; false means that it is still running.
  bool Ends(WebDownload& download, int frames = 50) {
    for (int i = 0; i < frames; ++i) {
      if (download.Poll()) return true;
      runtime.Frame(0.1f);
    }
    return false;
  }
  Runtime runtime;
  const std::string url = "http://server.test/a";
};

// Is a separate base so that the runtime is created before the FrameworkTest base and destroyed
// after it.
struct World {
  Runtime runtime;
};
/// Records how the downloads of entities end.
class DownloadListener : public EntityLookup {
 public:
  DownloadListener() {
    On<&DownloadListener::Hear<WebDownloadSucceededEvent>>();
    On<&DownloadListener::Hear<WebDownloadFailedEvent>>();
    On<&DownloadListener::Hear<WebDownloadInterruptedEvent>>();
  }
  template <class Event>
  void Hear(Event& event, Node& node) {
    // Gives entries such as "good WebDownloadSucceededEvent", so one list shows both the entity
    // and the outcome in the order of arrival.
    Heard.push_back(node.Entity->Name() + " " + std::string(ClassOf(event).Name));
  }
  std::vector<std::string> Heard;
};

struct EntityDownloads : World, FrameworkTest {
  EntityDownloads() {
    engine.RegisterSystem<WebDownloadSystem>();
    Start();
    GameObject::Create("frames")->AddComponent<FrameTicker>();
  }
  IEntity& Ask(const std::string& name, bool isSilent = false) {
    IEntity& entity = world.CreateEntity(name);
    entity.AddComponentOf<WebRequestComponent>([&](WebRequestComponent& request) {
      request.Url = "http://server.test/" + name;
      request.Silent = isSilent;
    });
    return entity;
  }
  // Is initialised before the constructor body runs, so the listener is registered before the
  // engine starts.
  DownloadListener& listener = engine.RegisterSystem<DownloadListener>();
};

}  // namespace

TEST_F(WebDownloads, TriesThreeTimes) {
  Web().Answer("*", {.Code = 404, .Body = "?"});
  WebDownload download(WebRequest::Get(url));
  EXPECT_TRUE(Ends(download));
  EXPECT_EQ(download.Error(), "404 Not Found");
  EXPECT_EQ(download.StatusCode(), 404);
  // The first request and two retries make three. The impatient download below has no retries left
  // and adds just one.
  EXPECT_EQ(Web().Requests().size(), 3u);

  WebDownload impatient(WebRequest::Get(url));
  impatient.RetriesLeft = 0;
  EXPECT_TRUE(Ends(impatient));
  EXPECT_EQ(Web().Requests().size(), 4u);

  Web().Answer("*", {.Body = "hello", .PieceSize = 1});
  WebDownload good(WebRequest::Get(url));
  EXPECT_TRUE(Ends(good));
  EXPECT_EQ(good.Error(), "");
  EXPECT_EQ(std::string(good.Bytes().begin(), good.Bytes().end()), "hello");
}

TEST_F(WebDownloads, FailAfterThirtySecondsWithoutProgress) {
  Web().Answer("*", {.Body = "hello", .Frames = 1000});
  WebDownload download(WebRequest::Get(url));
  for (std::size_t attempt = 1; attempt <= 3; ++attempt) {
    // Exactly 30 s is still within the limit, and the next 0.1 s exceeds it. The first two times
    // this starts a new request, which gets its own 30 s; the third time it ends the download.
    runtime.Frame(30);
    EXPECT_FALSE(download.Poll());
    EXPECT_EQ(Web().Requests().size(), attempt);
    runtime.Frame(0.1f);
    EXPECT_EQ(download.Poll(), attempt == 3);
  }
  EXPECT_EQ(download.Error(), WebDownload::TimeoutMessage);
  EXPECT_EQ(Web().Requests().size(), 3u);
}

TEST_F(WebDownloads, DisposeAllEndsEveryDownload) {
  // Starts from an empty list, so that the count of 2 below covers only the downloads of this
  // test.
  WebDownload::DisposeAll();
  WebDownload first(WebRequest::Get(url)), second(WebRequest::Get(url));
  EXPECT_EQ(WebDownload::Live().size(), 2u);
  WebDownload::DisposeAll();
  // A download may be disposed of again after DisposeAll has ended it.
  first.Dispose();
  EXPECT_TRUE(WebDownload::Live().empty());
}

TEST_F(EntityDownloads, SendAnEventForSuccessOrFailure) {
  Web().Answer("*/good", {.Body = "picture"});
  Web().Answer("*/refused", {.Code = 403, .Body = "?"});
  // The connection breaks after the first of two pieces of 5 bytes, so this one counts as
  // interrupted, while a refusal with a status code counts as failed.
  Web().Answer("*/broken", {.Body = "0123456789", .PieceSize = 5, .FailAfter = 5});
  Web().Answer("*/quiet", {.Code = 403});
  IEntity& good = Ask("good");
  for (const char* name : {"refused", "broken"}) Ask(name);
  IEntity& quiet = Ask("quiet", true);
  EXPECT_TRUE(good.HasComponentOf<WebDownloadComponent>());
  while (good.HasComponentOf<WebDownloadComponent>() && listener.Heard.size() < 2) runtime.Frame(0.1f);
  // Success is announced again as long as the component stays on the entity, so the same event is
  // heard twice. The event sent below says that the result was taken, and this removes the
  // component.
  EXPECT_EQ(listener.Heard,
            (std::vector<std::string>{"good WebDownloadSucceededEvent", "good WebDownloadSucceededEvent"}));
  IEngine& sender = world;
  sender.ScheduleEventOfType<WebDownloadTakenEvent>(good);
  EXPECT_FALSE(good.HasComponentOf<WebDownloadComponent>());

  listener.Heard.clear();
  // Leaves time for the retries of the failing downloads. Each failure is announced once, and the
  // silent one not at all.
  runtime.Advance(2, 0.1f);
  EXPECT_EQ(listener.Heard,
            (std::vector<std::string>{"refused WebDownloadFailedEvent", "broken WebDownloadInterruptedEvent"}));
  EXPECT_FALSE(quiet.HasComponentOf<WebDownloadComponent>());
  EXPECT_TRUE(WebDownload::Live().empty());
  test::ExpectErrors(3);
}

TEST_F(EntityDownloads, EndWhenTheRequestOrTheSceneIsRemoved) {
  IEntity& first = Ask("a");
  first.RemoveComponentOf<WebRequestComponent>();
  EXPECT_FALSE(first.HasComponentOf<WebDownloadComponent>());
  world.DeleteEntity(Ask("b"));
  EXPECT_TRUE(WebDownload::Live().empty());
  Ask("c");
  Ask("d");
  // Ends the downloads of both entities, although the event is sent to the shared target and not
  // to them.
  world.ScheduleEventOfType<SceneReleaseEvent>(Injected<IEngineInternal>()->SharedTarget());
  EXPECT_TRUE(WebDownload::Live().empty());
}

TEST_F(EntityDownloads, CachedFilesAreNotRequestedAgain) {
  Web().Answer("*", {.Body = "picture"});
  auto fetch = [&](bool useCache) {
    WebRequestComponent request("http://server.test/a", Hash128{1, 2}, 0);
    request.UseCache = useCache;
    auto download = WebDownloadSystem::CreateDownload(request);
    while (!download->Poll()) runtime.Frame(0.1f);
  };
  fetch(true);
  fetch(true);
  EXPECT_EQ(Web().Requests().size(), 2u);  // no caching until the settings enable it
  BundleCacheSettings::PreloadEnabled() = true;
  // The first download with caching enabled still makes the third request and fills the cache; the
  // next one is answered from there. Without UseCache the file is requested again, which makes
  // four.
  fetch(true);
  fetch(true);
  EXPECT_EQ(Web().Requests().size(), 3u);
  fetch(false);
  EXPECT_EQ(Web().Requests().size(), 4u);
}
