/*
 * Puts small marks in the corner of the store button and decides which of them is visible. The
 * flags are one object for all indicators, while Set and Select redraw only the indicator they are
 * called on; another one catches up at its own Refresh, for example when it is enabled. At most
 * one mark shows: the icon comes before the urgent mark, and that before the news mark.
 */
#include "menus/store/offers/store_indicator.h"

#include <algorithm>

#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/tooltips/tooltip.h"

namespace game {

namespace {

/// Adds a mark with a tooltip. A click on the mark also clicks the button.
Ref<GameObject> AddMark(GameObject& marks, std::string_view name, std::string_view key, const Color& color) {
  const Ref<Image> mark = Ui::Picture(marks, name);
  mark->SetColor(color);
  mark->RaycastTarget = true;
  mark->GetGameObject()->AddComponent<TooltipSource>()->Key = {std::string(key)};
  return mark->GetGameObject();
}

void BuildIndicator(MenuScene& scene) {
  StoreIndicator::Build(*scene.Bar->GetTransform()->Find("Store")->GetGameObject());
}
MENU_PART(600, BuildIndicator);

}  // namespace

Ref<StoreIndicator> StoreIndicator::Build(GameObject& button) {
  const Ref<GameObject> corner = Ui::Child(button, "StoreMarks", [](GameObject& marks) {
    constexpr float size = 20, dot = 10;
    // Keeps a layout on the button from moving the marks out of the corner.
    marks.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    // The offset from the corner {1, 1} is -20 / 2 - 2 = -12 on both axes: half the size and a
    // margin of 2.
    Ui::Place(marks, {1, 1}, {-size / 2 - 2, -size / 2 - 2}, {size, size});
    Ui::OwnEntity(marks);
    const Ref<StoreIndicator> indicator = marks.AddComponent<StoreIndicator>();
    indicator->MarkAObject = AddMark(marks, "News", "store.news", UiSurface::Main);
    Ui::Place(*indicator->MarkAObject, {0.5f, 0.5f}, {}, {dot, dot});
    indicator->MarkCObject = AddMark(marks, "Urgent", "store.urgent", UiSurface::Warning);
    indicator->MarkCObject->AddComponent<SpriteByKeyImage>()->Key = "clock";
    indicator->IconImage = AddMark(marks, "Icon", "store.news", UiSurface::Main)->AddComponent<SpriteByKeyImage>();
  });
  return corner->GetComponent<StoreIndicator>();
}

// Returns a reference to the shared flags. Writing through it redraws nothing until Refresh is
// called.
StoreIndicator::State& StoreIndicator::Flags() {
  static PerRun<State> flags;
  return flags;
}

void StoreIndicator::Set(bool State::* flag, bool value) const {
  Flags().*flag = value;
  Refresh();
}

// Switching off and an unknown key take the same path through Icons.end(). For example, "sale"
// shows the sprite "special", while a key outside the list hides the icon and lets the other marks
// return.
void StoreIndicator::Select(std::string_view key, bool on) const {
  const auto icon = on ? std::ranges::find(Icons, key, &StoreIndicatorIcon::Key) : Icons.end();
  if (icon != Icons.end()) IconImage->SetKey(icon->Sprite);
  Set(&State::IconOn, icon != Icons.end());
}

void StoreIndicator::Refresh() const {
  // OnEnable calls this too, and Build adds the component before it creates the marks, so they may
  // still be null.
  if (!MarkAObject || !MarkCObject || !IconImage) return;
  const State& flags = Flags();
  const bool showsMarks = flags.Enabled && !flags.IconOn;
  // The icon does not depend on Enabled; a level that is too low hides only the other two marks.
  UiExt::SetActive(*IconImage, flags.IconOn);
  MarkCObject->SetActive(showsMarks && flags.MarkC);
  MarkAObject->SetActive(showsMarks && flags.MarkA && !flags.MarkC);
}

REGISTER(StoreIconComponent);
REGISTER(StoreNewsComponent);
REGISTER(StoreLevelComponent);
REGISTER(StoreModeComponent);

}  // namespace game
