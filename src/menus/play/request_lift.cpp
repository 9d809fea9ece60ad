#include "account/notices/request_notices.h"
#include "menus/play/play_panel.h"
#include "platform/ui/rect_transform.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

/// Requests of other players appear where the footer shows the button for a found battle. Moves them up while the
/// button is visible.
class RequestLift : public Behaviour {
 public:
  Ref<GameObject> Ready;
  FIELDS(Behaviour, Ready)

  void LateUpdate() override {
    GetComponent<RectTransform>()->SetAnchoredPosition({0, Ready->ActiveInHierarchy() ? MenuScene::FooterHeight : 0});
  }
};

void LiftRequests(MenuScene& scene) {
  GameObject& requests = *scene.Popups->GetComponentInChildren<NoticeTexts>(true)->GetGameObject();
  requests.AddComponent<RequestLift>()->Ready =
      scene.Panels->GetComponentInChildren<TimedPanelView>(true)->ActionObject;
}
MENU_PART(810, LiftRequests);

}  // namespace
}  // namespace game
