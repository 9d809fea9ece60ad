#pragma once

#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class MeshText;
class Text;
class WebRequest;
}  // namespace platform

namespace game {

/// Finds the files of long texts. Their names depend on the language.
struct TextDocuments {
  static std::string Url(std::string_view folder, const LocalizedKey& fileNameKey);
};

/// Shows a document page by page.
class WebTextPopup : public PopupBase {
 public:
  static constexpr std::string_view Folder = "popups";

  LocalizedKey FileNameKey;
  Ref<platform::Text> PagerLabel;
  LocalizedKey PagerFormatKey;  // text in front of "2 / 5"
  Ref<MeshText> Text;
  Ref<GameObject> PreviousButton, NextButton, FirstContent, SecondContent, LoadingIndicator;
  FIELDS(PopupBase, FileNameKey, PagerLabel, PagerFormatKey, Text, PreviousButton, NextButton, FirstContent,
         SecondContent, LoadingIndicator)

  void Open() override;
  void FinishHide() override;
  void NextPage();
  void PreviousPage();
  void UpdatePager();

 private:
  Routine Load();
  void ShowContent(bool isThere);
  Coroutine loading;
};

/// Shows a whole document without pages.
class TextDocumentPanel : public Behaviour {
 public:
  static constexpr std::string_view Folder = "panels";

  LocalizedKey FileNameKey;
  Ref<platform::Text> Text;
  FIELDS(Behaviour, FileNameKey, Text)

  void Start() override;

 private:
  Routine Load();
};

}  // namespace game
