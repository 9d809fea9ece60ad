/*
 * Loads localized text files from the install folder and shows them, either page by page in a
 * popup or at full length in a panel. Both build the address with TextDocuments::Url and wait for
 * the request in a coroutine. The popup loads anew at each opening and returns to its loading
 * state once hidden, while the panel loads once at its start.
 */
#include "ui/popups/text_document.h"

#include "platform/core/game_object.h"
#include "platform/machine/web.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/mesh_text.h"
#include "services/application/app_platform.h"

namespace game {

// The file name itself comes from the language table, so each language can name its own file.
// Folder "help" and the name "intro" give a path that ends in documents/help/intro.txt.
std::string TextDocuments::Url(std::string_view folder, const LocalizedKey& fileNameKey) {
  auto path = AppPlatform::CombinePaths(
      {AppPlatform::InstallFolderFile(), "documents", std::string(folder), fileNameKey.Text() + ".txt"});
  // Windows paths contain backslashes, but a URL separates its parts with slashes.
  return "file://" + ReplaceAll(path.string(), "\\", "/");
}

void WebTextPopup::Open() {
  PopupBase::Open();
  // Open can run again while a file is still loading. Stopping that coroutine keeps two loads from
  // writing to the same text.
  StopCoroutine(loading);
  loading = StartCoroutine(Load());
}

Routine WebTextPopup::Load() {
  auto file = WebRequest::Get(TextDocuments::Url(Folder, FileNameKey));
  file->Send();
  co_await file;
  Text->SetContent(file->Text());
  Text->SetPageToDisplay(1);
  LoadingIndicator->SetActive(false);
  co_await NextFrame();  // the page count is known after one frame
  ShowContent(true);
  UpdatePager();
}

void WebTextPopup::ShowContent(bool isThere) {
  FirstContent->SetActive(isThere);
  SecondContent->SetActive(isThere);
}

// Restores the state that Load expects, so the next opening shows the indicator instead of the
// previous document.
void WebTextPopup::FinishHide() {
  PopupBase::FinishHide();
  Text->SetContent("");
  ShowContent(false);
  LoadingIndicator->SetActive(true);
}

// On page 1 of 3 only the next button shows, on page 2 both, and on page 3 only the previous one.
// Call it after each change of page.
void WebTextPopup::UpdatePager() {
  const int page = Text->PageToDisplay(), count = Text->PageCount();
  PagerLabel->SetContent(FormatText("{0} {1} / {2}", PagerFormatKey.Text(), page, count));
  PreviousButton->SetActive(page > 1);
  NextButton->SetActive(page < count);
}

void WebTextPopup::NextPage() {
  Text->SetPageToDisplay(std::min(Text->PageToDisplay() + 1, Text->PageCount()));
  UpdatePager();
}

void WebTextPopup::PreviousPage() {
  Text->SetPageToDisplay(std::max(Text->PageToDisplay() - 1, 1));
  UpdatePager();
}

void TextDocumentPanel::Start() { StartCoroutine(Load()); }

Routine TextDocumentPanel::Load() {
  auto file = WebRequest::Get(TextDocuments::Url(Folder, FileNameKey));
  file->Send();
  co_await file;
  Text->SetContent(file->Text());
  // The fitter makes the text object as high as its content, because the panel has no pages.
  Text->GetGameObject()->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
}

}  // namespace game
