#include "ui/building/ui_tree.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/looks/toggle_mark.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

Ref<RectTransform> RectangleOf(GameObject& object) {
  auto rectangle = object.GetComponent<RectTransform>();
  return rectangle ? rectangle : object.AddComponent<RectTransform>();
}

/// What a control is drawn on, with a text in its middle.
Ref<Text> AddFace(GameObject& control, std::string_view label, std::string_view key, TextAnchor anchor) {
  UiSurface::Control(control);
  Ref<Text> text = Ui::Label(control, label, key);
  text->SetAlignment(anchor);
  return text;
}

template <class Layout>
Ref<GameObject> Lined(GameObject& parent, std::string_view name, const Ui::Build& build) {
  return Ui::Child(parent, name, [&](GameObject& object) {
    object.AddComponent<Layout>();
    if (build) build(object);
  });
}

}  // namespace

void Caption::Awake() { GetComponent<Text>()->SetContent(Key.Text()); }

Ref<RectTransform> Ui::Fill(GameObject& object) {
  auto rectangle = RectangleOf(object);
  rectangle->SetAnchorMin({0, 0});
  rectangle->SetAnchorMax({1, 1});
  rectangle->SetSizeDelta({0, 0});
  return rectangle;
}

Ref<RectTransform> Ui::Place(GameObject& object, Vector2 anchor, Vector2 position, Vector2 size) {
  auto rectangle = RectangleOf(object);
  rectangle->SetAnchorMin(anchor);
  rectangle->SetAnchorMax(anchor);
  rectangle->SetAnchoredPosition(position);
  rectangle->SetSizeDelta(size);
  return rectangle;
}

void Ui::Span(GameObject& object, Vector2 low, Vector2 high) {
  auto rectangle = Fill(object);
  rectangle->SetAnchorMin(low);
  rectangle->SetAnchorMax(high);
}

GameObject& Ui::Area(GameObject& parent, std::string_view name, Vector2 low, Vector2 high) {
  return *Child(parent, name, [&](GameObject& area) { Span(area, low, high); });
}

void Ui::OwnEntity(GameObject& object) { object.AddComponent<EntityBehaviour>()->EnableScoped = true; }

Ref<GameObject> Ui::Child(GameObject& parent, std::string_view name, const Build& build) {
  return parent.Child(std::string(name), [&](GameObject& object) {
    Fill(object);
    if (build) build(object);
  });
}

Ref<GameObject> Ui::Hidden(GameObject& parent, std::string_view name, const Build& build) {
  return Child(parent, name, [&](GameObject& object) {
    object.SetActive(false);
    if (build) build(object);
  });
}

Ref<GameObject> Ui::Row(GameObject& parent, std::string_view name, const Build& build) {
  return Lined<HorizontalLayoutGroup>(parent, name, build);
}

Ref<GameObject> Ui::Column(GameObject& parent, std::string_view name, const Build& build) {
  return Lined<VerticalLayoutGroup>(parent, name, build);
}

Ref<Text> Ui::Label(GameObject& parent, std::string_view name, std::string_view key) {
  return Add<Text>(parent, name, [&](Text& label) {
    label.RaycastTarget = false;
    label.SetAlignment(TextAnchor::MiddleLeft);
    if (!key.empty()) label.GetGameObject()->AddComponent<Caption>()->Key = {std::string(key)};
  });
}

Ref<Button> Ui::AddButton(GameObject& parent, std::string_view name, std::string_view key) {
  return Add<Button>(parent, name,
                     [&](Button& button) { AddFace(*button.GetGameObject(), "Label", key, TextAnchor::MiddleCenter); });
}

Ref<InputField> Ui::Input(GameObject& parent, std::string_view name, std::string_view key, int limit) {
  return Add<MeshInputField>(parent, name, [&](InputField& input) {
    GameObject& object = *input.GetGameObject();
    input.CharacterLimit = limit;
    input.TextComponent = AddFace(object, "Text", {}, TextAnchor::MiddleLeft);
    input.TextComponent->SetRichText(false);
    input.SetPlaceholder(Label(object, "Placeholder", key));
  });
}

Ref<Toggle> Ui::Checkbox(GameObject& parent, std::string_view name, std::string_view key, bool isOn) {
  return Add<Toggle>(parent, name, [&](Toggle& toggle) {
    AddFace(*toggle.GetGameObject(), "Label", key, TextAnchor::MiddleCenter);
    toggle.SetIsOn(isOn);
    ToggleMark::AddTo(toggle);
  });
}

Ref<SpriteByKeyImage> Ui::Icon(GameObject& parent, std::string_view name) {
  return Picture(parent, name)->GetGameObject()->AddComponent<SpriteByKeyImage>();
}

Ref<Text> Ui::HiddenLabel(GameObject& parent, std::string_view name, std::string_view key) {
  const Ref<Text> label = Label(parent, name, key);
  label->GetGameObject()->SetActive(false);
  return label;
}

Ref<Image> Ui::Picture(GameObject& parent, std::string_view name) {
  return Add<Image>(parent, name, [](Image& image) { image.RaycastTarget = false; });
}

Ref<GameObject> Ui::Prefab(std::string_view name, const Build& build) {
  return GameObject::Prefab(std::string(name), [&](GameObject& root) {
    Fill(root);
    build(root);
  });
}

void Ui::ThrowNameTaken(std::string_view prefab) {
  throw InvalidOperationError(FormatText("two prefabs are named \"{0}\"", prefab));
}

}  // namespace game
