/*
 * Builds the objects of the interface in code, in layers. Child creates an object that fills its
 * parent and then runs the callback, which can therefore replace the default rectangle. Texts,
 * pictures, rows and controls are all made through Child. Buttons, checkboxes and input fields
 * also get a preferred height and a ControlLook that paints their state. Input and Checkbox only
 * create the child and leave the rest to MakeInput and MakeCheckbox, which also work on an
 * existing object.
 */
#include "ui/building/ui_tree.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/toggle.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/toggle_mark.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// Reuses a RectTransform that is already there, so an object can be placed more than once.
Ref<RectTransform> RectangleOf(GameObject& object) {
  auto rectangle = object.GetComponent<RectTransform>();
  return rectangle ? rectangle : object.AddComponent<RectTransform>();
}

Ref<Text> Sized(const Ref<Text>& text, float size) {
  text->SetFontSize(size);
  return text;
}

/// Sets the preferred height of a control in a column.
void AskForHeight(GameObject& control) {
  const auto size = control.AddComponent<LayoutElement>();
  size->SetPreferredHeight(48);
  size->SetFlexibleHeight(0);  // does not grow, even if its content could
}

/// Adds the text of a control. The text changes its colour with the state of the control.
Ref<Text> AddWords(GameObject& control, std::string_view key, TextAnchor anchor, float spaceAtEnd) {
  AskForHeight(control);
  Ref<Text> text = Ui::Label(control, "Label", key);
  text->SetAlignment(anchor);
  // The space at the end differs by control: a checkbox keeps room there for its switch.
  Ui::Inset(*text->GetGameObject(), Gap::Inside, spaceAtEnd);
  ControlLook::AddTo(control, {text});
  return text;
}

template <class Layout>
Ref<GameObject> Lined(GameObject& parent, std::string_view name, const Ui::Build& build) {
  return Ui::Child(parent, name, [&](GameObject& object) {
    auto layout = object.AddComponent<Layout>();
    layout->SetSpacing(Gap::Small);
    if (build) build(object);
    constexpr int inside = static_cast<int>(Gap::Inside);
    // Tested after `build`, because the callback may be what adds the image.
    if (object.GetComponent<Image>()) layout->SetPadding({inside, inside, inside, inside});
  });
}

}  // namespace

Ref<RectTransform> Ui::Fill(GameObject& object) {
  auto rectangle = RectangleOf(object);
  rectangle->SetAnchorMin({0, 0});
  rectangle->SetAnchorMax({1, 1});
  // With the anchors on the parent's corners, a size delta of zero means exactly the parent's
  // size.
  rectangle->SetSizeDelta({0, 0});
  return rectangle;
}

Ref<RectTransform> Ui::Place(GameObject& object, Vector2 anchor, Vector2 position, Vector2 size) {
  auto rectangle = RectangleOf(object);
  // Equal anchors make the size absolute instead of relative to the parent. ToggleMark uses anchor
  // (1, 0.5), position (-56, 0) and width 112, so its right edge touches that of the toggle.
  rectangle->SetAnchorMin(anchor);
  rectangle->SetAnchorMax(anchor);
  rectangle->SetAnchoredPosition(position);
  rectangle->SetSizeDelta(size);
  return rectangle;
}

void Ui::Span(GameObject& object, Vector2 low, Vector2 high) {
  // Fill sets the size delta to zero, so the object ends exactly at the anchors that follow.
  auto rectangle = Fill(object);
  rectangle->SetAnchorMin(low);
  rectangle->SetAnchorMax(high);
}

void Ui::Inset(GameObject& object, float left, float right) {
  auto rectangle = Fill(object);
  rectangle->SetOffsetMin({left, 0});
  // The offset is measured from the right edge towards the right, so a margin of 12 has to become
  // -12.
  rectangle->SetOffsetMax({-right, 0});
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
    // Switched off before `build` runs, so the callback adds its components to an inactive object.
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
    // Lets a click on the words reach the control behind them.
    label.RaycastTarget = false;
    label.SetFontSize(TextSize::Plain);
    label.SetColor(UiSurface::Text);
    label.SetAlignment(TextAnchor::MiddleLeft);
    if (!key.empty()) label.GetGameObject()->AddComponent<Caption>()->Key = {std::string(key)};
  });
}

Ref<Text> Ui::Note(GameObject& parent, std::string_view name, std::string_view key) {
  Ref<Text> note = Sized(Label(parent, name, key), TextSize::Note);
  note->SetColor(UiSurface::QuietText);
  return note;
}

Ref<Text> Ui::Heading(GameObject& parent, std::string_view name, std::string_view key) {
  return Sized(Label(parent, name, key), TextSize::Button);
}

Ref<Text> Ui::Title(GameObject& parent, std::string_view name, std::string_view key) {
  return Sized(Label(parent, name, key), TextSize::Title);
}

Ref<Text> Ui::Figure(GameObject& parent, std::string_view name) {
  const Ref<Text> figure = Sized(Label(parent, name), TextSize::Figure);
  figure->SetLineBreaks(false);  // keeps the digits of a number on one line
  return figure;
}

Ref<Button> Ui::AddButton(GameObject& parent, std::string_view name, std::string_view key) {
  const Ref<GameObject> object = Child(parent, name, [&](GameObject& button) {
    ClickedControls::Add<Button>(button);
    UiSurface::Control(button);
    Sized(AddWords(button, key, TextAnchor::MiddleCenter, Gap::Inside), TextSize::Button);
  });
  return object->GetComponent<Button>();
}

Ref<Button> Ui::MakeMain(const Ref<Button>& button) {
  // ControlLook recognises a main button by comparing its colour with UiSurface::Main, so a
  // slightly different colour would lose the special look of a disabled main button. The button
  // must have an Image.
  button->GetComponent<Image>()->SetColor(UiSurface::Main);
  // ControlLook takes these as the texts' own colours on its next Update, because they differ from
  // what it showed last.
  for (auto& text : button->GetComponentsInChildren<Text>(true)) text->SetColor(UiSurface::TextOnMain);
  return button;
}

Ref<InputField> Ui::Input(GameObject& parent, std::string_view name, std::string_view key, int limit) {
  Ref<InputField> input;
  // The result leaves the callback through a captured local, which relies on Child running the
  // callback before it returns.
  Child(parent, name, [&](GameObject& object) { input = MakeInput(object, key, limit); });
  return input;
}

Ref<MeshInputField> Ui::MakeInput(GameObject& object, std::string_view key, int limit) {
  const auto input = object.AddComponent<MeshInputField>();
  input->CharacterLimit = limit;
  // The object's own surface serves as the border: the picture "Inside" covers everything but a
  // thin edge.
  UiSurface::Control(object)->SetColor(UiSurface::Line);
  const Ref<Image> inside = Picture(object, "Inside");
  inside->SetColor(UiSurface::Ground);
  inside->GetRectTransform()->SetSizeDelta({-4, -4});  // leaves a border of 2 units
  // Cuts off text that is longer than the field. The text and the placeholder must be children of
  // this picture for the mask to apply to them.
  inside->GetGameObject()->AddComponent<Mask>();
  input->TextComponent = Label(*inside->GetGameObject(), "Text");
  // Typed tags appear as plain characters and do not format the text.
  input->TextComponent->SetRichText(false);
  const Ref<Text> placeholder = Label(*inside->GetGameObject(), "Placeholder", key);
  placeholder->SetColor(UiSurface::QuietText);
  input->SetPlaceholder(placeholder);
  for (const auto& text : {input->TextComponent, placeholder}) Inset(*text->GetGameObject(), Gap::Inside, Gap::Inside);
  AskForHeight(object);
  // No words are passed, so the look changes the surface and transparency but leaves the colours
  // of both texts alone.
  ControlLook::AddTo(object);
  return input;
}

Ref<Toggle> Ui::Checkbox(GameObject& parent, std::string_view name, std::string_view key, bool isOn) {
  Ref<Toggle> toggle;
  Child(parent, name, [&](GameObject& object) { toggle = MakeCheckbox(object, key, isOn); });
  return toggle;
}

Ref<Toggle> Ui::MakeCheckbox(GameObject& object, std::string_view key, bool isOn) {
  // Takes clicks everywhere in the rectangle, not only on the text.
  object.AddComponent<Image>()->SetColor(Color::Clear);
  const auto toggle = ClickedControls::Add<Toggle>(object);
  // ToggleMark first paints in Start, so the switch begins with the value set here.
  toggle->SetIsOn(isOn);
  // Reserves the width of the switch at the right edge, so that long words do not run beneath it.
  AddWords(object, key, TextAnchor::MiddleLeft, ToggleMark::Width);
  ToggleMark::AddTo(*toggle);
  return toggle;
}

Ref<SpriteByKeyImage> Ui::Icon(GameObject& parent, std::string_view name) {
  const Ref<Image> picture = Picture(parent, name);
  // Keeps the proportions of the sprite when the rectangle has another shape.
  picture->SetPreserveAspect(true);
  // The component has no key yet; the caller sets it on the returned reference.
  return picture->GetGameObject()->AddComponent<SpriteByKeyImage>();
}

Ref<Text> Ui::HiddenLabel(GameObject& parent, std::string_view name, std::string_view key) {
  const Ref<Text> label = Label(parent, name, key);
  // Hides only the label's own object. The caller can show it again through the returned text.
  label->GetGameObject()->SetActive(false);
  return label;
}

Ref<Image> Ui::Picture(GameObject& parent, std::string_view name) {
  // Keeps decoration, such as the bar or lock of a control, from catching clicks meant for the
  // control.
  return Add<Image>(parent, name, [](Image& image) { image.RaycastTarget = false; });
}

Ref<GameObject> Ui::Prefab(std::string_view name, const Build& build) {
  return GameObject::Prefab(std::string(name), [&](GameObject& root) {
    Fill(root);
    // Unlike in Child, the callback is required here, as it is called without a test.
    build(root);
  });
}

// The typed Prefab ends here when the prefab it receives has no T on its root, although its own
// callback would have added one.
void Ui::ThrowNameTaken(std::string_view prefab) {
  throw InvalidOperationError(FormatText("two prefabs are named \"{0}\"", prefab));
}

}  // namespace game
