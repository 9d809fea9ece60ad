#include "app/launcher/window_sign.h"

#include "platform/graphics/texture.h"
#include "platform/machine/files.h"
#include "platform/machine/window.h"
#include "services/application/app_platform.h"

namespace game {

std::filesystem::path WindowSign::Icon() { return AppPlatform::InstallFolder() / "icon.png"; }

void WindowSign::Show() {
  Window::SetTitle(Name);
  if (!File::Exists(Icon())) return;
  const Ref<Texture2D> picture = New<Texture2D>(1, 1);
  if (picture->LoadImage(File::ReadAllBytes(Icon()))) Window::SetIcon(picture->GetPixels32());
}

}  // namespace game
