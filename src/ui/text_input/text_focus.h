#pragma once

#include "framework/framework.h"
#include "platform/ui/event_handlers.h"
#include "ui/text_input/input_field_adapter.h"

namespace game {

struct TextFocus {
  static bool IsEditingText();  // whether an input field or the console receives the keys
  static bool& IsTakenByConsole();
};

/// Selects its input field at the start, unless another field is selected.
class InputFocusKeeper : public Behaviour {
 public:
  bool TakesFocusBack = false;  // `SelectIfFlagged` selects the field again
  FIELDS(Behaviour, TakesFocusBack)
  void Start() override { StartCoroutine(Select()); }
  static void SelectIfFlagged(const Ref<GameObject>& field);

 private:
  Routine Select();
};

/// Selects the whole text of a field that is already selected, when the player double-clicks the field.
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

/// Selects the input field below a button when the button is clicked.
class FocusChildOnClick : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override;
};

}  // namespace game
