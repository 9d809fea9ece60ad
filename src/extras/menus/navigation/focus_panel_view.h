#pragma once

#include "framework/framework.h"

namespace platform {
class CanvasGroup;
class Selectable;
}  // namespace platform

namespace game {

/// A panel with an optional first field. FocusFirstField selects the field in a later frame.
class FocusPanelView : public Behaviour {
 public:
  bool ShowsHeader = true, ShowsBackground = true, ShowsBackButton = true, ShowsNotices = true;
  std::vector<std::string> Entries;
  std::int32_t Page = 1;
  Ref<Selectable> FirstField;
  FIELDS(Behaviour, ShowsHeader, ShowsBackground, ShowsBackButton, ShowsNotices, Entries, Page, FirstField)

  void DisableRaycasts();
  void EnableRaycasts();
  void AddDefaultEntry() { Entries.emplace_back("Default"); }
  void FocusFirstField() { StartCoroutine(Focus()); }

  void Awake() override;

 private:
  Routine Focus();

  Ref<CanvasGroup> canvasGroup;
};

}  // namespace game
