#pragma once

#include "framework/framework.h"
#include "platform/ui/canvas_group.h"

namespace game {

class LinkedHudGauge;
class NamedSpriteSwitcher;

/// The parts of the player's battle display. `Build` makes the object that part, `Add` gives it children.
struct HudPrefabs {
  static Ref<NamedSpriteSwitcher> AddIcon(GameObject& parent, std::string_view key = {});
  static Ref<LinkedHudGauge> AddSegments(GameObject& object);
  static void CentreTexts(const GameObject& object);  // all below it
  static void BuildSlots(GameObject& object);

  static void BuildNewsFeed(GameObject& object);
  static void BuildScoreFeed(GameObject& object);
  static void BuildPresenter(GameObject& object);
  static void AddPopups(GameObject& canvas);

  static void BuildWarnings(GameObject& object);
  /// What shows only now and then. The group makes way for notifications.
  static void AddNotices(GameObject& canvas, const Ref<CanvasGroup>& yielding);
};

}  // namespace game
