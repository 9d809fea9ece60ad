#include "app/launcher/window_display_memory.h"

#include <algorithm>

#include "platform/machine/application.h"
#include "platform/machine/preferences.h"
#include "platform/machine/screen.h"

namespace game {

void WindowDisplayMemory::Restore() {
  if (Application::Platform() != RuntimePlatform::LinuxPlayer) return;
  Application::Quitting().AddListener(&WindowDisplayMemory::Save);
  Application::FocusChanged().AddListener(&WindowDisplayMemory::OnFocusChanged);
  const std::string name = PlayerPrefs::GetString(PreferenceKey);
  if (name.empty() || name == Screen::MainWindowDisplayInfo().Name) return;
  auto displays = Screen::GetDisplayLayout();
  auto found = std::find_if(displays.begin(), displays.end(), [&](auto& display) { return display.Name == name; });
  if (found == displays.end()) return;
  Screen::MoveMainWindowTo(*found, {0, 0});
  Application::WriteLine("Moving the window to its last display, " + name);
}

void WindowDisplayMemory::Save() { PlayerPrefs::SetString(PreferenceKey, Screen::MainWindowDisplayInfo().Name); }

void WindowDisplayMemory::OnFocusChanged(bool hasFocus) {
  if (!hasFocus) Save();
}

}  // namespace game
