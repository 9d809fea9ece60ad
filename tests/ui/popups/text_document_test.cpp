/*
 * Follows localized documents from files on disk to the text that a popup or a panel shows. The
 * fixture writes the configuration and the documents, starts the framework and creates a menu.
 * Tests switch language with Speak, show a view and advance the runtime, because loading does not
 * finish within the call that starts it.
 */
#include "ui/popups/text_document.h"

#include "framework/framework_test.h"
#include "platform/animation/animator.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/canvas.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "ui/menu/screen_state_manager.h"

using namespace game;

namespace {

struct TextDocument : testing::Test {
  TextDocument() {
    YamlServiceStep().Start(nullptr);
    ConfigRepositoryStep().Start(nullptr);
    Speak("en");
    Write("documents/popups/rules-en.txt", "one\ntwo\nthree");
    // The German rules differ between the popups and panels folders, so a view that reads from the
    // wrong one shows the wrong word.
    Write("documents/popups/rules-de.txt", "eins");
    Write("documents/panels/rules-de.txt", "ganz");
    FrameworkComposition::Compose();
    Injected<IEngineInternal>()->Start();
    GameObject::Create("menu", [](GameObject& menu) {
      menu.AddComponent<Animator>();
      menu.AddComponent<ScreenStateManager>();
    });
  }
  // The registry is shared by the whole process, so it is emptied here to keep these services out
  // of the next test.
  ~TextDocument() override { ServiceRegistry::Reset(); }

  void Write(const std::filesystem::path& name, std::string_view text) {
    Directory::Create((config / name).parent_path());
    File::WriteAllText(config / name, text);
  }
  // Changes the language by rewriting config.yml, where the rules key names a file for that
  // language, and loading it into a new repository. The registry is reset before the new
  // repository goes in, which is why the YAML service has to be registered again as well.
  void Speak(const std::string& language) {
    // Single quotes keep a backslash literal in YAML, so the page text is loaded with a backslash
    // and an n. The lookup has to turn them into a line break.
    Write("localization/config.yml",
          "rules: {text: rules-" + language + "}\npage: {text: 'Page\\n'}\nnone: {}\nplain: text");
    auto repository = std::make_shared<ConfigRepository>();
    repository->LoadFrom(config);
    ServiceRegistry::Reset();
    ServiceRegistry::Instance().Register<IYamlService>(std::make_shared<YamlService>());
    ServiceRegistry::Instance().Register<IConfigProvider>(repository);
  }
  Runtime runtime;
  const std::filesystem::path config = Application::DataPath().parent_path() / "content/config";
};

}  // namespace

TEST_F(TextDocument, KeysReturnTheTextsOfTheLanguage) {
  EXPECT_EQ(Localization::Get("rules"), "rules-en");
  EXPECT_EQ(LocalizedKey{"page"}.Text(), "Page\n");
  // An unknown key and an entry without text both give an empty string, whereas an entry that is a
  // plain string instead of a map throws.
  EXPECT_EQ(LocalizedKey{"unknown"}.Text(), "");
  EXPECT_EQ(Localization::Get("none"), "");
  EXPECT_THROW(Localization::Get("plain"), InvalidCastError);
}

TEST_F(TextDocument, ThePopupShowsADocumentPageByPage) {
  Ref<WebTextPopup> popup;
  GameObject::Create("canvas", [&](GameObject& canvas) {
    canvas.AddComponent<Canvas>();
    canvas.Child("popup", [&](GameObject& object) {
      // The popup starts inactive, so its parts and keys can be filled in before the first Show.
      object.SetActive(false);
      popup = object.AddComponent<WebTextPopup>();
      object.Child("text", [&](GameObject& o) {
        popup->Text = o.AddComponent<MeshText>();
        popup->Text->GetRectTransform()->SetSizeDelta({500, 17});  // high enough for one line
      });
      object.Child("pager", [&](GameObject& o) { popup->PagerLabel = o.AddComponent<Text>(); });
      for (auto* part : {&popup->PreviousButton, &popup->NextButton, &popup->FirstContent, &popup->SecondContent,
                         &popup->LoadingIndicator}) {
        *part = object.Child("part");
      }
      popup->FirstContent->SetActive(false);
      popup->SecondContent->SetActive(false);
    });
  });
  popup->FileNameKey.Key = "rules";
  popup->PagerFormatKey.Key = "page";

  popup->Show();
  EXPECT_TRUE(popup->LoadingIndicator->ActiveSelf());
  runtime.Advance(0.5f, 0.1f);
  EXPECT_EQ(popup->Text->Content(), "one\ntwo\nthree");
  EXPECT_FALSE(popup->LoadingIndicator->ActiveSelf());
  EXPECT_TRUE(popup->FirstContent->ActiveSelf() && popup->SecondContent->ActiveSelf());
  // Folds the pager into one string, in which < and > stand for the visible buttons around the
  // label.
  auto state = [&] {
    return std::string(popup->PreviousButton->ActiveSelf() ? "<" : "") + popup->PagerLabel->Content() +
           (popup->NextButton->ActiveSelf() ? ">" : "");
  };
  // Three lines at one line a page make three pages. The first page has no button back and the
  // last has none forward.
  EXPECT_EQ(state(), "Page\n 1 / 3>");
  popup->NextPage();
  EXPECT_EQ(state(), "<Page\n 2 / 3>");
  popup->NextPage();
  // This call goes one past the last page and must stay on page 3.
  popup->NextPage();
  EXPECT_EQ(state(), "<Page\n 3 / 3");
  popup->PreviousPage();
  EXPECT_EQ(state(), "<Page\n 2 / 3>");

  // Hiding returns the popup to its loading state, so the next Show does not begin with the old
  // document.
  popup->Hide();
  EXPECT_FALSE(popup->GetGameObject()->ActiveSelf());
  EXPECT_EQ(popup->Text->Content(), "");
  EXPECT_TRUE(popup->LoadingIndicator->ActiveSelf());
  EXPECT_FALSE(popup->FirstContent->ActiveSelf());
  Speak("de");
  popup->Show();
  runtime.Advance(0.5f, 0.1f);
  EXPECT_EQ(popup->Text->Content(), "eins");

  Speak("fr");  // there is no file for this language
  // Showing the popup again makes it look up the file name anew. The missing file must leave the
  // text empty and not throw.
  popup->Hide();
  popup->Show();
  runtime.Advance(0.5f, 0.1f);
  EXPECT_EQ(popup->Text->Content(), "");
}

TEST_F(TextDocument, ThePanelShowsTheWholeDocument) {
  Speak("de");
  Ref<TextDocumentPanel> panel;
  // Show is not called here: the panel loads its document by itself, so its key and Text are set
  // while the object is being built.
  GameObject::Create("panel", [&](GameObject& object) {
    panel = object.AddComponent<TextDocumentPanel>();
    panel->FileNameKey.Key = "rules";
    panel->Text = object.AddComponent<Text>();
  });
  runtime.Advance(0.5f, 0.1f);
  EXPECT_EQ(panel->Text->Content(), "ganz");
}
