/*
 * Gives studio tests a running scene and short ways to press keys, find objects and write files.
 * Files needed at the start must be written before LoadStudio.
 */
#pragma once

#include <gmock/gmock.h>

#include "app/scenes/studio_scene.h"
#include "platform/graphics/image_file.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/application/app_platform.h"

namespace game {

/// Has the studio's scene, with its own installation folder.
class StudioTest : public testing::Test {
 protected:
  void LoadStudio() {
    SceneManager::LoadScene(StudioScene);
    Settle();
  }
  // Ten frames, enough for loading to finish in these tests.
  void Settle() { runtime.Advance(0.5f, 0.05f); }
  void Hit(KeyCode key) {
    Tap(key);
    runtime.Advance(0.15f, 0.05f);
  }
  template <class T>
  static T& The() {
    // The argument includes inactive objects. The result is dereferenced unchecked, so one must
    // exist.
    return *Object::FindObjectOfType<T>(true);
  }

  static std::filesystem::path InStudio(std::string_view path) {
    const std::filesystem::path whole = AppPlatform::InstallDirectory() / "studio" / path;
    // Creates the parent folder, so callers can write the file at once.
    Directory::Create(whole.parent_path());
    return whole;
  }
  static void WritePicture(std::string_view path) {
    File::WriteAllBytes(InStudio(path), WritePng({1, 1, true, {Color32(51, 204, 128, 255)}}));
  }

  Runtime runtime;
};

}  // namespace game
