/*
 * Runs load steps that need a prepared environment: the remote status check, scene loading,
 * template registration and the start-up services. The fixture registers an engine, YAML and
 * protocol services and an endpoint address, Start passes a step a callback that counts in done,
 * and frames are advanced to let delayed work finish. The start-up services run before
 * engine->Start(), and the tests then create entities to see the effects. Registry and endpoint
 * settings are global, so the destructor clears them.
 */
#include <gtest/gtest.h>

#include "app/start/startup_services_step.h"
#include "extras/content/assets/content_order.h"
#include "extras/content/assets/scene_set_loader.h"
#include "extras/services/scene/scene_list_loader.h"
#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "net/downloads/client_settings_step.h"
#include "net/downloads/remote_status_step.h"
#include "net/protocol/protocol.h"
#include "net/protocol/vector3_codec.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/boot/engine_state.h"
#include "services/boot/template_registration.h"
#include "services/config/endpoint_settings.h"
#include "services/config/yaml_service.h"
#include "services/logging/layout.h"
#include "services/loop/game_time.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

class StatusObserver : public EntityLookup {
 public:
  StatusObserver() {
    On<&StatusObserver::Hear<StatusBlockedEvent>>();
    On<&StatusObserver::Hear<StatusInvalidEvent>>();
    On<&StatusObserver::Hear<StatusUnreachableEvent>>();
  }
  // One handler for three event types; the class name of the event tells them apart.
  template <class E>
  void Hear(E& event) {
    Heard += ClassOf(event).Name;
  }
  std::string Heard;
};

class LoadStepsTest : public testing::Test {
 protected:
  // The arguments go into the runtime on construction, before a step can read them;
  // LoadStepsWithSwitch uses this to pass a switch.
  explicit LoadStepsTest(std::vector<std::string> arguments = {}) : runtime({.Arguments = std::move(arguments)}) {
    ServiceRegistry::Reset();
    auto& services = ServiceRegistry::Instance();
    services.Register<IEngineService>(engine);
    services.Register<IEngineInternal>(engine);
    services.Register<IYamlService>(std::make_shared<YamlService>());
    ProtocolSetup::RegisterService();
    EndpointSettings::Current() = std::make_shared<EndpointSettings>();
    EndpointSettings::Current()->StatusUrl = "http://status.test/now";
  }
  ~LoadStepsTest() override {
    ServiceRegistry::Reset();
    EndpointSettings::Current() = nullptr;
  }
  void Start(ILoadStep& step) {
    step.Start([this] { ++done; });
  }
  // Adds a new step on each call, and five frames of 0.1 s give the request time to be answered.
  void CheckStatus() {
    Start(*GameObject::Create("status")->AddComponent<RemoteStatusStep>());
    for (int i = 0; i < 5; ++i) runtime.Frame(0.1f);
  }

  Runtime runtime;
  std::shared_ptr<Engine> engine =
      std::make_shared<Engine>(std::make_shared<TemplateRegistry>(), std::make_shared<GroupRegistry>());
  int done = 0;
};

}  // namespace

TEST_F(LoadStepsTest, EachServiceStatusSendsItsEvent) {
  struct Case {
    WebAnswer Answer;
    const char* Event;
    int Done, Errors;
  };
  // In the body, code 0 is normal and 3 is blocked. An HTTP 503 also reports blocked, but without
  // completing the step. An empty or broken body is invalid, and HTTP code 0 counts as
  // unreachable. The last three cases log one error each.
  const Case cases[] = {{{.Body = "code: 0"}, "", 1, 0},
                        // The event is sent, but the start-up continues.
                        {{.Body = "code: 3"}, "StatusBlockedEvent", 1, 0},
                        {{.Code = 503}, "StatusBlockedEvent", 0, 0},
                        {{.Body = ""}, "StatusInvalidEvent", 0, 1},
                        {{.Body = "code: [1"}, "StatusInvalidEvent", 0, 1},
                        {{.Code = 0}, "StatusUnreachableEvent", 0, 1}};
  StatusObserver& observer = engine->RegisterSystem<StatusObserver>();
  engine->Start();
  int errors = 0;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Answer.Body);
    done = 0;
    Web().Answer("http://status.test/now?fresh=0.*", c.Answer);
    CheckStatus();
    EXPECT_EQ(std::exchange(observer.Heard, {}), c.Event);
    EXPECT_EQ(done, c.Done);
    errors += c.Errors;
  }
  EXPECT_EQ(Web().Requests().size(), std::size(cases));  // no request is repeated
  test::ExpectErrors(errors);
}

TEST_F(LoadStepsTest, StatusIsNotRequestedAgainWhenDownloadsAreSkipped) {
  ClientSettingsStep::SkipDownload() = true;
  CheckStatus();
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(Web().Requests().empty());
}

struct LoadStepsWithSwitch : LoadStepsTest {
  LoadStepsWithSwitch() : LoadStepsTest({"game", "-no-status-check"}) {}
};
TEST_F(LoadStepsWithSwitch, DoesNotRequestTheStatus) {
  CheckStatus();
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(Web().Requests().empty());
}

TEST_F(LoadStepsTest, AListOfScenesIsLoadedOneByOne) {
  for (const char* name : {"a", "b", "c"}) SceneManager::Define(name, [=] { GameObject::Create(name); });
  auto loader = GameObject::Create("loader")->AddComponent<SceneListLoader>();
  // An unknown scene costs one error but does not stop the list: c is still loaded and Progress
  // reaches 1.
  loader->SceneNames = {"a", "unknown", "c"};
  test::ExpectErrors(1);
  Start(*loader);
  runtime.Advance(0.3f, 0.1f);
  EXPECT_GT(loader->Progress, 0);
  EXPECT_EQ(done, 0);
  runtime.Advance(0.5f, 0.1f);
  EXPECT_EQ(loader->Progress, 1);
  EXPECT_EQ(done, 1);
  // The loader's own object is still there, so the scenes were added to the present ones, not put
  // in their place.
  EXPECT_TRUE(GameObject::Find("a") && GameObject::Find("c") && GameObject::Find("loader"));
}

TEST_F(LoadStepsTest, ASceneSetIsLoadedFromTheContent) {
  engine->Start();
  for (const char* name : {"a", "b"}) SceneManager::Define(name, [=] { GameObject::Create(name); });
  auto object = GameObject::Create("loader");
  // The second loader gets no target and no content. Its request is left unanswered, which shows
  // that an answer to one does not complete the other.
  auto loader = object->AddComponent<SceneSetLoader>(), other = object->AddComponent<SceneSetLoader>();
  loader->Target = object->Child("target");
  loader->Target->SetActive(false);
  loader->Content = std::make_shared<AssetReference>();
  Start(*loader);
  Start(*other);
  EXPECT_TRUE(loader->Target->ActiveSelf());

  struct RequestNode : Node {
    Has<AssetRequestComponent> Request;
    Has<SceneSetRequestTag> Tag;
  };
  auto requests = IEngine::NodesOfType<RequestNode>();
  ASSERT_EQ(requests.size(), 2u);
  EXPECT_EQ(requests[0].Request->Reference, loader->Content);
  auto set = New<SceneSetAsset>();
  set->Entries = {{.SceneName = "a"}, {.Enabled = false, .SceneName = "b"}};
  IEntity& request = *requests[0].Entity;
  runtime.Frame(0.1f);
  request.AddComponentOf<LoadedAssetComponent>([&](auto& loaded) { loaded.Asset = set; });
  runtime.Frame(0.1f);
  // One frame after the asset arrives the step is not finished; the second frame completes it.
  EXPECT_EQ(done, 0);
  runtime.Frame(0.1f);
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(GameObject::Find("a"));
  // Entries that are not enabled are skipped.
  EXPECT_FALSE(GameObject::Find("b"));
  EXPECT_FALSE(loader->Enabled());
  EXPECT_FALSE(other->Done);
}

static int templateLists = 0;
// Adds 1 before the engine runs and 100 while it runs, so a count of 1 proves a single call at the
// right time.
static void AddTemplates(IEngineService&) { templateLists += EngineState::IsRunning() ? 100 : 1; }
INSTALL("TemplateRegistrationModule", 500, &AddTemplates);

TEST_F(LoadStepsTest, NamedContentIsLoadedFirst) {
  templateLists = 0;
  auto module = GameObject::Create("module")->AddComponent<TemplateRegistrationModule>();
  module->Initialize();
  EXPECT_EQ(templateLists, 1);
  Start(*module);
  EXPECT_EQ(done, 1);

  StartupServicesStep step;
  Start(step);
  engine->Start();
  IEntity& entity = engine->GetEngine().CreateEntity("content");
  entity.AddComponentOf<ContentNamesComponent>();
  EXPECT_EQ(entity.GetComponentOf<AssetLoadOptions>().Priority, 100);
  EXPECT_EQ(entity.GetComponentOf<AssetLoadOptions>().CachePolicy, 2);
  EXPECT_TRUE(entity.HasComponentOf<LoadNowComponent>());
  // The scene set tag on top of the content names marks the content as local only.
  entity.AddComponentOf<SceneSetRequestTag>();
  EXPECT_TRUE(entity.HasComponentOf<LocalOnlyComponent>());
}

TEST_F(LoadStepsTest, StartupRegistersClockCodecsAndUserName) {
  EXPECT_FALSE(Injected<ITimeSource>());
  // Before this step no time source can be injected; after it the clock reads 0.
  StartupServicesStep step;
  Start(step);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(GameTime::Now().Seconds, 0);
  EXPECT_TRUE(dynamic_cast<Vector3Codec*>(&Injected<IProtocol>()->GetCodec<Vector3>()));
  engine->Start();
  IEntity& user = engine->GetEngine().CreateEntity("user");
  // The log context follows this entity: its id appears with CurrentUserComponent, its name with
  // NameTextComponent, and both are cleared when it is deleted.
  user.AddComponentOf<CurrentUserComponent>();
  EXPECT_EQ(LogContext::UserEntityId, user.Id());
  user.AddComponentOf<NameTextComponent>([](auto& name) { name.Text = "Marina"; });
  EXPECT_EQ(*LogContext::UserText, "Marina");
  engine->GetEngine().DeleteEntity(user);
  EXPECT_EQ(LogContext::UserEntityId, 0);
  EXPECT_EQ(*LogContext::UserText, "");
}
