/*
 * Runs startup steps with prepared answers and files, and checks how each one ends: by its
 * callback or by an event. Run attaches a step to a new object, starts it and advances the
 * simulated time, while the callback counts in done. The steps take their input from the shared
 * current settings, so a test sets these before it runs a step. The lists of events and the number
 * of expected errors show how a failure is reported.
 */
#include "content/assets/asset_memory_cache.h"
#include "content/assets/catalogue_fetch_step.h"
#include "content/bundles/bundle_catalog.h"
#include "net/downloads/client_settings.h"
#include "net/downloads/client_settings_step.h"
#include "services/config/endpoint_settings.h"
#include "services/services_test.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct StartupSteps : ServicesTest {
  template <class Step>
  Ref<Step> Run() {
    // Without this reset, a callback from an earlier run would count for this step too.
    done = 0;
    auto step = GameObject::Create("step")->AddComponent<Step>();
    static_cast<ILoadStep&>(*step).Start([this] { ++done; });
    runtime.Advance(0.5f, 0.1f);
    return step;
  }
  int done = 0;
};

// The damaged variants are made by replacing "maps" and "Size": 5 in this text, so both must stay
// in it exactly as written.
const std::string catalogue = R"({"Bundles": [{"Name": "maps", "Crc": 7, "Size": 5,
    "Assets": [{"Name": "Harbour", "Path": "Harbour.prefab", "TypeCode": 0}]}]})";

}  // namespace

TEST_F(StartupSteps, ClientSettingsAreLoadedOrReportAnError) {
  EndpointSettings::Current() = std::make_shared<EndpointSettings>();
  EndpointSettings::Current()->DataUrl = "http://start.test/settings";
  struct Case {
    WebAnswer Answer;
    std::vector<std::string> Events;
    int Errors;
  };
  // The first body starts with a UTF-8 byte order mark, which must not spoil the first key. An
  // empty body counts as invalid settings. A refusal sends an event but logs no error, so the five
  // cases add up to three errors.
  const Case cases[] = {{{.Body = "\xEF\xBB\xBFhost: example\nbundleBaseUrl: http://bundles"}, {}, 0},
                        {{.Body = ""}, {"ClientSettingsInvalidEvent"}, 1},
                        {{.Body = "host: [1"}, {"ClientSettingsInvalidEvent"}, 1},
                        {{.Code = 503}, {"ClientSettingsRefusedEvent"}, 0},
                        {{.Code = 0}, {"ClientSettingsUnreachableEvent"}, 1}};
  int errors = 0;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Answer.Body + std::to_string(c.Answer.Code));
    Web().Answer("http://start.test/settings?fresh=*", c.Answer);
    events.clear();
    Run<ClientSettingsStep>();
    EXPECT_EQ(events, c.Events);
    // Either the callback comes once or an event is sent, but not both: done is 1 without events
    // and 0 with one.
    EXPECT_EQ(done, c.Events.empty());
    errors += c.Errors;
  }
  test::ExpectErrors(errors);
  // The first case set this value, and the four failures after it must leave it in place.
  EXPECT_EQ(ClientSettings::Current()->BundleBaseUrl, "http://bundles");
  // The query differs from request to request, so a cache cannot answer with old settings.
  EXPECT_NE(Web().Requests()[0].Url, Web().Requests()[1].Url);

  ClientSettingsStep::SkipDownload() = true;
  Run<ClientSettingsStep>();
  EXPECT_EQ(done, 1);
  // The skipped download still finishes the step, but adds no sixth request.
  EXPECT_EQ(Web().Requests().size(), std::size(cases));
}

TEST_F(StartupSteps, CatalogueIsLoadedFromTheBaseUrl) {
  ClientSettings::Current() = std::make_shared<ClientSettings>();
  ClientSettings::Current()->BundleBaseUrl = "file://{install}/packed";
  Write("content/catalogue.json", catalogue);
  auto content = Run<CatalogueFetchStep>()->BundleEntity;
  EXPECT_EQ(done, 1);
  EXPECT_EQ(content->GetComponentOf<CatalogComponent>().Catalog->Asset("Harbour").Bundle->Size, 5);
  // The placeholder became the content folder, and a folder for the platform with a closing slash
  // was added.
  EXPECT_EQ(content->GetComponentOf<BundleBaseUrlComponent>().Url,
            "file://" + (folder / "content/packed/linux/").string());
  EXPECT_TRUE(content->HasComponentOf<AssetMemoryCache>());
}

// Each damaged catalogue must end the step with an event. Otherwise the game would wait forever.
TEST_F(StartupSteps, DamagedCatalogueSendsAnEvent) {
  ClientSettings::Current() = std::make_shared<ClientSettings>();
  auto renamed = [](const char* name) { return ReplaceAll(catalogue, "maps", name); };
  // The texts are empty, cut off, of the wrong type, or hold a null bundle, a negative size or a
  // name that would lead out of its folder.
  const std::string damaged[] = {"",
                                 "{\"Bundles\": [",
                                 "[]",
                                 "{\"Bundles\": [null]}",
                                 ReplaceAll(catalogue, "\"Size\": 5", "\"Size\": -5"),
                                 renamed("../../maps"),
                                 renamed("..")};
  for (const std::string& text : damaged) {
    SCOPED_TRACE(text);
    Write("content/catalogue.json", text);
    events.clear();
    Run<CatalogueFetchStep>();
    EXPECT_EQ(done, 0);
    EXPECT_THAT(events, ElementsAre("CatalogueFailedEvent"));
  }
  File::Delete(folder / "content/catalogue.json");
  events.clear();
  Run<CatalogueFetchStep>();
  EXPECT_THAT(events, ElementsAre("CatalogueFailedEvent"));
  // Two errors are expected for each of the seven texts and for the missing file, 16 in all.
  test::ExpectErrors(2 * (std::size(damaged) + 1));

  // Run would start the step at once, but the flag must be set before Start. The file is deleted
  // by now and done is still 0, so success here comes from the flag alone.
  auto step = GameObject::Create("step")->AddComponent<CatalogueFetchStep>();
  step->UseEmptyCatalogue = true;
  static_cast<ILoadStep&>(*step).Start([this] { ++done; });
  runtime.Frame(0.1f);
  EXPECT_EQ(done, 1);
  EXPECT_THAT(step->BundleEntity->GetComponentOf<CatalogComponent>().Catalog->Bundles, IsEmpty());
}
