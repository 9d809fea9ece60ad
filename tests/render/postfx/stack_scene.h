/*
 * Provides the fixture that joins a camera, a driver and a new profile, with helpers that switch
 * on models and change their settings between frames.
 */
#pragma once

#include "render/postfx/fx_scene.h"
#include "render/postfx/post_fx_driver.h"

namespace test {

/// A camera with a driver. All models of its profile are disabled.
class StackScene : public FxScene {
 protected:
  // The members below are built before this body runs, so both objects exist here.
  StackScene() { driver->Profile = profile; }

  template <class M>
  M& On() {
    // The reference returned points into the profile, so a test can keep it and change settings
    // between frames.
    profile->Get<M>().SetEnabled(true);
    return profile->Get<M>();
  }
  void Show(int debugView) { profile->Get<DebugViewFxModel>().Settings.Mode = debugView; }
  // Changes a copy and hands it back, so that the new settings go through validation.
  void Grade(const std::function<void(GradingSettings&)>& change) {
    GradingSettings settings = On<GradingFxModel>().Settings();
    change(settings);
    profile->Get<GradingFxModel>().SetSettingsAndValidate(settings);
  }

  Ref<PostFxProfile> profile = New<PostFxProfile>();
  Ref<PostFxDriver> driver = view->AddComponent<PostFxDriver>();
};

}  // namespace test
