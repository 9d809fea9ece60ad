/*
 * Repaints a control on each Update from its current state. Update works out whether the control
 * is chosen, disabled or pointed at, then sets the transparency, the surface colour, the colours
 * of the words and the two marks. The pointer handlers only set flags that the next Update reads.
 * Temporary colours overwrite those set by other code, so each Paint keeps the own colour apart
 * from the shown one.
 */
#include "ui/building/control_look.h"

#include <algorithm>

#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/toggle.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

Color UnderPointer(const Color& own) {
  return own == UiSurface::Raised ? UiSurface::Hovered : Color::Lerp(own, UiSurface::Text, 0.1f);
}

Color Pressed(const Color& own) {
  return own == UiSurface::Raised ? UiSurface::Line : Color::Lerp(own, UiSurface::Text, 0.2f);
}

// The colours of a main button are unreadable when the button is faint. Disabled main buttons get the usual colours.
Color SurfaceWhenOff(const Color& own) { return own == UiSurface::Main ? UiSurface::Raised : own; }
Color WordsWhenOff(const Color& own) {
  // The sum runs from 0 to 3. A grey of 0.3 gives 0.9 and counts as dark; a grey of 0.5 gives 1.5
  // and does not.
  const bool isDark = own.R + own.G + own.B < 1.2f;  // only main buttons have dark text
  return isDark ? UiSurface::Text : own;
}

void BuildBar(GameObject& bar) {
  using Edge = RectTransform::Edge;
  // Changes only the vertical axis, so the bar keeps the full width that it got from Ui::Child.
  bar.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(Edge::Bottom, 0, ControlLook::BarHeight);
  bar.GetComponent<Image>()->SetColor(UiSurface::Main);
}

void BuildLock(GameObject& lock) {
  Ui::Place(lock, {1, 1}, {-Gap::Inside, -Gap::Inside}, {16, 16});
  lock.GetComponent<Image>()->SetColor(UiSurface::QuietText);
  lock.AddComponent<SpriteByKeyImage>()->SetKey("lock");
}

}  // namespace

Ref<ControlLook> ControlLook::AddTo(GameObject& control, std::vector<Ref<Graphic>> words) {
  const auto look = control.AddComponent<ControlLook>();
  look->Words = std::move(words);
  return look;
}

void ControlLook::SetChosen(const Component& control, bool value) {
  if (const auto look = control.GetComponent<ControlLook>()) look->IsChosen = value;
}

Controller ControlLook::ClipsFor(std::string_view flag) {
  const auto choose = [](bool isChosen) {
    // The look is used without a null test, so the animated object must have a ControlLook.
    return [=](GameObject& object, float) { object.GetComponent<ControlLook>()->IsChosen = isChosen; };
  };
  Controller clips;
  // Both states write the value, so clearing the flag also takes the choice back.
  clips.State("Rest").Unless(flag).Write(choose(false));
  clips.State("Chosen").When(flag).Write(choose(true));
  return clips;
}

Controller ControlLook::WarningClips(std::string_view flag) {
  const auto paint = [](const Color& color) {
    return [=](GameObject& object, float) { object.GetComponent<Graphic>()->SetColor(color); };
  };
  Controller clips;
  clips.State("Fine").Unless(flag).Write(paint(UiSurface::Line));
  clips.State("Refused").When(flag).Write(paint(UiSurface::Warning));
  return clips;
}

Color ControlLook::Paint::OwnOf(const Graphic& graphic) {
  // A colour other than the last shown one must come from other code and becomes the own colour.
  // Without this memory, a hover tint would be blended again on each Update. Call this before
  // Show, which overwrites `shown`.
  if (graphic.Color() != shown) own = graphic.Color();
  return own;
}

void ControlLook::Paint::Show(Graphic& graphic, const Color& color) { graphic.SetColor(shown = color); }

bool ControlLook::IsPointedAt() const {
  if (!control->Enabled()) return false;  // a disabled control ignores the pointer
  const Ref<EventSystem> system = EventSystem::Current();
  return isUnderPointer || (system && system->ShowsSelection && system->CurrentSelectedGameObject() == GetGameObject());
}

/// Whether the control looks chosen. A toggle in a group is chosen while it is on; any other toggle shows a switch
/// instead.
bool ControlLook::IsNowChosen() {
  const auto* toggle = dynamic_cast<const Toggle*>(&*control);
  // A page inside an inactive parent does not count as visible, and empty references are skipped.
  return IsChosen || (toggle && toggle->IsOn() && toggle->Group()) ||
         std::ranges::any_of(Pages, [](const Ref<GameObject>& page) { return page && page->ActiveInHierarchy(); });
}

void ControlLook::Update() {
  // The search is repeated until a Selectable turns up, so the control may be added after its
  // look. Nothing is painted before that.
  if (!control) control = GetComponent<Selectable>();
  if (!control) return;
  // A chosen control never counts as off, so the button of the current page can be
  // non-interactable without turning faint.
  const bool isChosen = IsNowChosen(), isOff = !isChosen && !control->IsInteractable(), isPointedAt = IsPointedAt();
  Fade(isOff);
  if (const auto surface = GetComponent<Graphic>()) {
    const Color own = face.OwnOf(*surface);
    // Being off wins over the pointer, and a press shows only while the control is pointed at.
    face.Show(*surface, isOff          ? SurfaceWhenOff(own)
                        : !isPointedAt ? own
                        : isPressed    ? Pressed(own)
                                       : UnderPointer(own));
  }
  const bool isQuiet = IsLocked || (IsTab && !isChosen && !isPointedAt);
  // Words is public and can change in length, so the paints are matched to it by index each time.
  words.resize(Words.size());
  for (std::size_t i = 0; i < words.size(); ++i) {
    if (!Words[i]) continue;
    const Color own = words[i].OwnOf(*Words[i]);
    words[i].Show(*Words[i], isQuiet ? UiSurface::QuietText : isOff ? WordsWhenOff(own) : own);
  }
  ShowMark(bar, isChosen && HasBar, "ChosenBar", &BuildBar);
  ShowMark(lock, IsLocked, "Lock", &BuildLock);
}

/// Makes a disabled control faint. Some controls set their own transparency, which is kept.
void ControlLook::Fade(bool isOff) {
  auto group = GetComponent<CanvasGroup>();
  if (!group && isOff) group = GetGameObject()->AddComponent<CanvasGroup>();
  // Switches only between exactly 1 and Faint. A control that set its own alpha to 0.7 matches
  // neither and stays at 0.7.
  if (group && group->Alpha == (isOff ? 1 : Faint)) group->Alpha = isOff ? Faint : 1;
}

void ControlLook::ShowMark(Ref<GameObject>& mark, bool isShown, std::string_view name, void (*build)(GameObject&)) {
  if (isShown && !mark) {
    mark = Ui::Picture(*GetGameObject(), name)->GetGameObject();
    // Keeps a layout group on the control from moving the mark away from where `build` puts it.
    mark->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    build(*mark);
  }
  if (mark) mark->SetActive(isShown);
}

}  // namespace game
