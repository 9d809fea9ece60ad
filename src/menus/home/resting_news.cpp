#include "framework/engine/iengine.h"
#include "menus/navigation/home_areas.h"
#include "menus/navigation/menu_flow.h"
#include "menus/store/banner_views.h"
#include "platform/animation/animator.h"
#include "ui/animation/popup_background.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

/// Changes the banners only while no window covers them.
class RestingBanners : public Behaviour {
 public:
  void OnEnable() override {
    Begin(false);
    GetComponent<BannerCarousel>()->ResetTimer();  // the banner was hidden on other screens, so its time starts again
  }
  /// Starts the banners when no window is open. Windows that opened before the banners do not notify them.
  void Update() override {
    if (!hasBegun && IEngine::Select<NodeWith<PopupOpenMarker>>().empty()) Begin(true);
  }

  static Controller Clips() {
    Controller clips;
    clips.State("Moving").When(PopupBackground::Flag);
    clips.State("Resting").Unless(PopupBackground::Flag).Write([](GameObject& section, float) {
      const auto banners = section.GetComponent<BannerCarousel>();
      if (!banners->Sliding) banners->ResetTimer();
    });
    return clips;
  }

 private:
  void Begin(bool value) {
    hasBegun = value;
    GetComponent<Animator>()->SetBool(PopupBackground::Flag, value);
  }

  bool hasBegun = false;
};

void LetBannersRest(MenuScene& scene) {
  const auto resting = scene.Menu->GetGameObject()->AddComponent<BackgroundAnimators>();
  for (const auto& banners : HomeScreen::Offers(scene).GetComponentsInChildren<BannerCarousel>(true)) {
    const Ref<Animator> animator = banners->GetGameObject()->AddComponent<Animator>();
    animator->Controller = RestingBanners::Clips();
    banners->GetGameObject()->AddComponent<RestingBanners>();
    resting->Animators.push_back(animator);
  }
}
MENU_PART(815, LetBannersRest);

}  // namespace
}  // namespace game
