#pragma once

#include "framework/framework.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace game {

class HudTimerView;
class LinkedHudGauge;
class NamedSpriteSwitcher;

/// The parts of the player's battle display. `Build` makes the object that part, `Add` gives it children.
struct HudPrefabs {
  /// As `Ui::Place`, but the position leads from the corner of the parent to the same corner of the object.
  static Ref<RectTransform> Place(GameObject& object, Vector2 corner, Vector2 position, Vector2 size);
  // Behind what has to be read.
  static Ref<Image> MakeBox(GameObject& object);
  static Ref<Image> MakePanel(GameObject& object);  // a box that no marker covers
  static Ref<Image> AddBox(GameObject& parent, std::string_view name);
  static Ref<HudTimerView> AddClock(GameObject& parent, std::string_view name, float size);
  static Ref<NamedSpriteSwitcher> AddIcon(GameObject& parent, std::string_view key = {});
  static Ref<LinkedHudGauge> AddSegments(GameObject& object);
  static void CentreTexts(const GameObject& object);  // all below it
  static void BuildSlots(GameObject& object);

  static void BuildNewsFeed(GameObject& object);
  static void BuildScoreFeed(GameObject& object);
  static void BuildPresenter(GameObject& object);
  static void AddPopups(GameObject& canvas);

  static void BuildElementRow(GameObject& row);  // of what lasts for a while
  static void BuildWarnings(GameObject& object);
  /// What shows only now and then. The group makes way for notifications.
  static void AddNotices(GameObject& canvas, const Ref<CanvasGroup>& yielding);
};

}  // namespace game
