/*
 * Implements small views that turn values into icons and texts: an icon with a formatted value, an
 * icon with number and level, and an icon with a state mark. Callers push values in through the
 * setters; only the user's level is fetched by the view itself.
 */
#include "ui/entities/icon_views.h"

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "model/user/current_user.h"
#include "model/user/level_progress.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

const std::string& IconValueLabel::IconKey() const { return Icon->Key; }
void IconValueLabel::SetIconKey(std::string_view key) { Icon->SetKey(key); }
void IconValueLabel::SetValue(int value) {
  Value = value;
  Text->SetContent(FormatText(Format, value));
}

void IconView::SetSpriteKey(std::string_view key) {
  if (!Icon) {
    std::string path;
    // Icon is null here, so the path starts at LevelIcon and climbs through at most four objects,
    // child first.
    auto place = LevelIcon->GetTransform();
    for (int level = 0; level < 4 && place; ++level, place = place->Parent())
      path += (level ? " < " : "") + place->Name();
    Debug::LogError("This view has no icon: " + path);
  }
  Icon->SetKey(key);
}

void IconView::OnEnable() {
  if (ShowsUserLevel) ShowUserLevel();
}
void IconView::ShowUserLevel() {
  // A stored level of 0 is shown as 1. Without a user the icon keeps its last level.
  if (CurrentUser::Entity()) SetLevel(CurrentUser::Progress().Level + 1);
}
void IconView::SetLevel(int level) { ShowNumberIcon(*LevelIcon, level); }
void IconView::SetNumber(int number) { ShowNumberIcon(*NumberIcon, number); }

void StateIconView::AddStateIcon() {
  StateIcon = Ui::Icon(*Icon->GetGameObject(), "State");
  // Names and Keys run in parallel, and the setters below choose by position: 0, 1 or 3.
  // Reordering the entries changes what they show.
  StateIcon->Names = {"none", "alternate", "unused", "active"};
  StateIcon->Keys = {"", "clock", "", "check"};
  StateIcon->GetComponent<Image>()->SetColor(UiSurface::Own);
  Ui::Place(*StateIcon->GetGameObject(), {1, 0}, {-4, 4}, {12, 12});
}
void StateIconView::SetActiveIcon(bool value) {
  if (StateIcon) StateIcon->SetByIndex(value ? 3 : 0);
}
void StateIconView::SetAlternateIcon(bool value) {
  if (StateIcon && value) StateIcon->SetByIndex(1);
}

}  // namespace game
