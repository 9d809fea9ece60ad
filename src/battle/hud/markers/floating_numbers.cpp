#include "battle/hud/markers/floating_numbers.h"

#include <algorithm>

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/hit_indicator.h"
#include "battle/hud/markers/screen_follower.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/font.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(FloatingNumberEvent);

const Ref<Camera>& WorldLabel::Camera() {
  if (!cachedCamera) cachedCamera = platform::Camera::Main();
  return cachedCamera;
}

namespace {

class FloatingNumberSystem : public EntityLookup {
 public:
  using ObjectNode = NodeWith<SceneObjectComponent>;

  FloatingNumberSystem() {
    On<&FloatingNumberSystem::Spawn>();
    OnLate<&FloatingNumberSystem::FaceCamera>();
  }

  void Spawn(FloatingNumberEvent& number, ObjectNode& object, All<NodeWith<FloatingNumberHolder>> holder,
             All<NodeWith<HudDisplaySettings>> settings) {
    if (!settings->Its->FloatingNumbers) return;
    const Ref<Transform> canvas = holder->Its->GetTransform();
    const Vector3 offset = number.Offset == Vector3::Zero ? number.Offset + Vector3::Up : number.Offset;
    auto label = Object::Instantiate(holder->Its->LabelPrefab, canvas);
    label->GetTransform()->SetPose(object.Its->GameObject->GetTransform()->TransformPoint(offset),
                                   Camera::Main()->GetTransform()->Rotation());
    WorldLabelScaler::MatchScreenPixels(*canvas, *label->GetTransform(), *Camera::Main());
    auto text = label->GetComponentInChildren<Text>();
    text->SetContent(ToText(number.Value));
    if (number.Emphasis) {
      text->SetFontStyle(FontStyle::Bold);
      label->GetComponent<Animator>()->SetTrigger(WorldLabel::EmphasisTrigger);
    }
    if (number.Accent) label->GetComponent<Animator>()->SetTrigger(WorldLabel::AccentTrigger);
  }

  void FaceCamera(LateFrameEvent&, NodeWith<WorldLabel>& label, All<NodeWith<WorldCanvasComponent>> canvas) {
    const Camera& camera = *label.Its->Camera();
    label.Its->GetTransform()->SetRotation(camera.GetTransform()->Rotation());
    WorldLabelScaler::MatchScreenPixels(*canvas->Its->GetTransform(), *label.Its->GetTransform(), camera);
    DrawBeforeHull(*label.Its->GetTransform(), camera.GetTransform()->Position());
  }

 private:
  /// Moves the number's box towards the camera, so that its vehicle does not hide it. The size on the screen stays the
  /// same.
  static void DrawBeforeHull(const Transform& label, const Vector3& eye) {
    constexpr float hull = 4;  // metres
    Transform& box = *label.GetChild(0);
    const Vector3 place = label.TransformPoint({box.LocalPosition().X, box.LocalPosition().Y, 0});
    const float share = std::min(hull / std::max(Vector3::Distance(place, eye), hull), 0.5f);
    box.SetPosition(Vector3::Lerp(place, eye, share));
    box.SetLocalScale(Vector3::One * (1 - share));
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, FloatingNumberSystem);

Controller NumberClips() {
  Controller clips;
  const auto rise = [&](std::string_view name, float seconds) -> ControllerState& {
    return clips.State(name, seconds)
        .Write([](GameObject& label, float t) {
          constexpr float besideTheName = 112;
          label.GetTransform()->GetChild(0)->GetComponent<RectTransform>()->SetAnchoredPosition(
              {besideTheName, 60 * t});
          label.GetComponent<CanvasGroup>()->Alpha = std::min(2 - 2 * t, 1.0f);
        })
        .AtEnd(&WorldLabel::Finish);
  };
  rise("Plain", 1);
  rise("Emphasised", 1.5f).On(WorldLabel::EmphasisTrigger);
  rise("Accented", 1.5f).On(WorldLabel::AccentTrigger);
  return clips;
}

void BuildFloatingNumbers(GameObject& canvas) {
  canvas.AddComponent<FloatingNumberHolder>()->LabelPrefab =
      GameObject::Prefab("FloatingNumber", [](GameObject& object) {
        object.AddComponent<RectTransform>();
        object.AddComponent<CanvasGroup>();
        object.AddComponent<WorldLabel>();
        object.AddComponent<Animator>()->Controller = NumberClips();
        Ui::Child(object, "Box", [](GameObject& box) {
          Ui::Place(box, {0.5f, 0.5f}, {0, 0}, {64, 28});
          HudPrefabs::MakeBox(box);
          const Ref<Text> number = Ui::Heading(box, "Number");
          number->SetColor(UiSurface::Main);
          number->SetAlignment(TextAnchor::MiddleCenter);
        });
        Ui::OwnEntity(object);
      });
}
const bool isPart = HudCanvases::InWorld(&BuildFloatingNumbers, 20);

}  // namespace
}  // namespace game
