/*
 * Loads the PNG and JPG files of a folder one after another, and makes a pattern and a mask from
 * each. Load lists the files and starts the first request, Update converts a finished picture and
 * starts the next, and RequestNext ends the load when no file is left. PresetLibrary uses the same
 * request and conversion functions for its own pictures.
 */
#include "devtools/studio/texture_library.h"

#include "platform/machine/files.h"
#include "services/application/app_platform.h"

namespace game {

void TextureLibrary::Load() {
  IsLoaded = false;
  Clear();
  BeforeLoad.Invoke();
  Folder = AppPlatform::InstallDirectory() / FolderName;
  Directory::Create(Folder);
  Files = Directory::Files(Folder);
  std::erase_if(Files, [](const std::filesystem::path& file) {
    // Lower case lets ".PNG" through as well; ".jpeg" is left out.
    const std::string extension = ToLower(file.extension().string());
    return extension != ".png" && extension != ".jpg";
  });
  Index = 0;
  RequestNext();
}

void TextureLibrary::Update() {
  if (!Request || !Request->IsDone() || IsLoaded) return;
  // An unreadable file adds to neither list, so Patterns and Masks stay in step with each other
  // but can be shorter than Files.
  if (const Ref<Texture2D> picture = PictureOf(*Request)) {
    Patterns.push_back({Files[Index], CopyTexture(*picture)});
    Masks.push_back({Files[Index], MaskFromChannels(*picture)});
    // Both entries have textures of their own by now.
    Destroy(picture);
  }
  ++Index;
  RequestNext();
}

void TextureLibrary::RequestNext() {
  // With an empty folder, Load gets here with Index 0 and finishes at once.
  Request = Index < std::ssize(Files) ? RequestPicture(Files[Index]) : nullptr;
  if (Request) return;
  IsLoaded = true;
  AfterLoad.Invoke();
}

void TextureLibrary::Clear() {
  for (std::vector<TextureEntry>* entries : {&Patterns, &Masks}) {
    for (const TextureEntry& entry : std::exchange(*entries, {})) Destroy(entry.Texture);
  }
}

std::shared_ptr<WebRequest> TextureLibrary::RequestPicture(const std::filesystem::path& file) {
  std::shared_ptr<WebRequest> request = AppPlatform::CreateTextureDownloadHandler("file://" + file.string());
  request->Send();
  return request;
}

Ref<Texture2D> TextureLibrary::PictureOf(const WebRequest& finished) {
  // The size is only a start value, as LoadImage resizes the texture.
  Ref<Texture2D> picture = New<Texture2D>(1, 1);
  const bool hasArrived = finished.Result() == WebResult::Success;
  if (hasArrived && picture->LoadImage(finished.Bytes())) return picture;
  Debug::LogWarning(
      FormatText("Cannot load the picture {0}: {1}", finished.Url(), hasArrived ? "invalid file" : finished.Error()));
  return nullptr;
}

Ref<Texture2D> TextureLibrary::CopyTexture(const Texture2D& source) {
  // Size, format and mipmaps must match the source, because its raw bytes are copied as they are.
  Ref<Texture2D> copy = New<Texture2D>(source.Width(), source.Height(), source.Format(), source.MipmapCount() > 1);
  copy->SetRawData(source.RawData());
  copy->Apply();
  return copy;
}

Ref<Texture2D> TextureLibrary::MaskFromChannels(const Texture2D& source) {
  std::vector<Color> pixels = source.GetPixels();
  // Green becomes the grey value and red the alpha: R = 1, G = 0.25 gives (0.25, 0.25, 0.25) with
  // alpha 1. Blue and the old alpha are dropped.
  for (Color& pixel : pixels) pixel = {pixel.G, pixel.G, pixel.G, pixel.R};
  Ref<Texture2D> mask = New<Texture2D>(source.Width(), source.Height(), TextureFormat::ARGB32, true, true);
  mask->SetPixels(pixels);
  mask->Apply();
  return mask;
}

}  // namespace game
