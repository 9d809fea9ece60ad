/*
 * Builds the prefab with the default keys and axes of the camera actions. A local helper puts them
 * all in the "Camera" group, and in the start context unless another is named. Follow and free
 * camera actions share the one `BindingSet`.
 */
#include "battle/camera/modes/camera_bookmarks.h"
#include "battle/input/action_names.h"
#include "battle/input/input_start.h"

namespace game {

Ref<GameObject> CameraBindings() {
  using enum KeyCode;
  using enum InputAxisId;
  return GameObject::Prefab("CameraBindings", [](GameObject& object) {
    BindingSet& bindings = *object.AddComponent<BindingSet>();
    // The defaults keep the table short: an entry with keys only gets no axes, and an entry that
    // names an axis passes an empty key list.
    const auto add = [&](std::string_view action, std::vector<KeyCode> keys, std::vector<InputAxisId> axes = {},
                         std::string_view context = InputContexts::Start) {
      bindings.Add("Camera", action, std::move(keys), std::move(axes), context);
    };
    using Camera = CameraActions;
    add(Camera::ZoomOut, {Q, PageUp});
    add(Camera::ZoomIn, {E, PageDown});
    add(Camera::Wheel, {}, {MouseWheel});
    add(Camera::Sideways, {}, {MouseX});
    add(Camera::UpDown, {}, {MouseY});
    add(Camera::Boost, {LeftShift});
    add(Camera::Slow, {LeftControl});
    add(Camera::PreviousTarget, {Comma});
    add(Camera::NextTarget, {Period});
    add(Camera::SwitchMode, {M});
    add(Camera::Screenshot, {F12});
    add(Camera::Bookmark, {RightControl});
    // The input service ignores keys without a binding.
    for (std::size_t i = 0; i < CameraBookmarkKeys.size(); ++i) {
      // The index becomes part of the action name, so the first key belongs to "CameraBookmark0".
      // Reordering `CameraBookmarkKeys` changes which bookmark a key stands for.
      add("CameraBookmark" + std::to_string(i), {CameraBookmarkKeys[i]});
    }

    using Fly = FreeCameraActions;
    add(Fly::Forward, {W});
    add(Fly::Back, {S});
    add(Fly::Left, {A});
    add(Fly::Right, {D});
    add(Fly::Up, {R});
    add(Fly::Down, {F});
    add(Fly::YawLeft, {LeftArrow});
    add(Fly::YawRight, {RightArrow});
    add(Fly::PitchUp, {UpArrow});
    add(Fly::PitchDown, {DownArrow});
    add(Fly::ToggleLevel, {L});
    // Bound once per context, so that these three actions also work in the mouse look context.
    for (std::string_view context : {InputContexts::Start, InputContexts::MouseLook}) {
      add(Fly::MouseLook, {Mouse1}, {}, context);
      add(Fly::SecondUp, {Home}, {}, context);
      add(Fly::SecondDown, {End}, {}, context);
    }

    add(InputActionNames::FreeCursor, {LeftAlt});
    add(InputActionNames::ToggleCursor, {Insert});
  });
}

}  // namespace game
