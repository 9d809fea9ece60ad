#pragma once

#include "framework/framework.h"
#include "platform/ui/event_handlers.h"
#include "ui/text_input/input_field_adapter.h"

namespace game {

struct TextFocus {
  static bool IsEditingText();  // keys belong to an input field
  static bool& IsTakenByConsole();
};

/// Gives its input field the keyboard, unless another field has it.
class InputFocusKeeper : public Behaviour {
 public:
  bool TakesFocusBack = false;  // after the field was left
  FIELDS(Behaviour, TakesFocusBack)
  void Start() override { StartCoroutine(Select()); }
  static void SelectIfFlagged(const Ref<GameObject>& field);

 private:
  Routine Select();
};

/// A double click into a field that has been selected for a while selects all of its text again.
class InputRefocusOnDoubleClick : public Behaviour, public IPointerClickHandler {
 public:
  static constexpr float MinGap = 0.05f, MaxGap = 0.3f;  // seconds between the clicks

  Ref<InputFieldAdapter> Adapter;
  FIELDS(Behaviour, Adapter)

  void OnPointerClick(PointerEventData* data) override;
  void Update() override;

 private:
  float sinceFirstClick = 0, selectedFor = 0;
  bool firstClickPending = false;
};

/// A click on its button selects the field below it.
class FocusChildOnClick : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override;
};

}  // namespace game
