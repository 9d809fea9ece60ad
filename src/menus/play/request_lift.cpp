#include <algorithm>

#include "account/notices/request_notices.h"
#include "menus/play/play_panel.h"
#include "menus/players/countdown_marker.h"
#include "platform/ui/rect_transform.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

/// Requests of other players appear where the footer also shows the button for a found battle, and the invitation into
/// the leader's battle. Moves the requests up while one of these objects is visible.
class RequestLift : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Below;
  FIELDS(Behaviour, Below)

  void LateUpdate() override {
    const bool isTaken = std::ranges::any_of(Below, [](auto& object) { return object->ActiveInHierarchy(); });
    GetComponent<RectTransform>()->SetAnchoredPosition({0, isTaken ? MenuScene::FooterHeight : 0});
  }
};

void LiftRequests(MenuScene& scene) {
  GameObject& requests = *scene.Popups->GetComponentInChildren<NoticeTexts>(true)->GetGameObject();
  requests.AddComponent<RequestLift>()->Below = {
      scene.Panels->GetComponentInChildren<TimedPanelView>(true)->ActionObject,
      scene.Popups->GetComponentInChildren<CountdownTextComponent>(true)->GetGameObject()};
  requests.GetTransform()->SetAsLastSibling();  // in front of all other popups, because a request expires
}
MENU_PART(890, LiftRequests);

}  // namespace
}  // namespace game
